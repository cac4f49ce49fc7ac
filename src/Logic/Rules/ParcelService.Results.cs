/*
 * Works out what an operation gave, in three separate jobs. AddParcelResult merges two results
 * into one, with the Join helpers deciding for each collection whether entries are strung
 * together, replaced or summed. HandleFavorExpParcel computes a new favour rank and leaves the
 * character itself unchanged. ConvertCharacterToSecretStone does write to its argument: it fills
 * the item copies up to their caps and reports what fitted and what did not.
 */
namespace Zorv.Rules;

public static partial class ParcelService
{
    /// <summary>
    /// Two results as one: the higher account level, the later currencies, records of the second over those of the first.
    /// </summary>
    public static ParcelResultDB AddParcelResult(ParcelResultDB? first, ParcelResultDB? second)
    {
        // With only one result given, that very object comes back and not a copy, so changing it
        // changes the argument.
        if (first is null || second is null)
            return first ?? second ?? new ParcelResultDB();
        // The order of the arguments matters: the later result belongs second. The first account
        // stays only if it is found higher, so a tie goes to the second. Experience is summed.
        return new ParcelResultDB
        {
            AccountDB = first.AccountDB is AccountDB account && account.IsLevelOrExpHigherThan(second.AccountDB) ? account
                : second.AccountDB,
            AcademyLocationDBs = Join(first.AcademyLocationDBs, second.AcademyLocationDBs),
            AccountCurrencyDB = second.AccountCurrencyDB ?? first.AccountCurrencyDB,
            CharacterDBs = Join(first.CharacterDBs, second.CharacterDBs),
            WeaponDBs = Join(first.WeaponDBs, second.WeaponDBs),
            TSSCharacterDBs = Join(first.TSSCharacterDBs, second.TSSCharacterDBs),
            EquipmentDBs = Join(first.EquipmentDBs, second.EquipmentDBs),
            RemovedEquipmentIds = Join(first.RemovedEquipmentIds, second.RemovedEquipmentIds),
            ItemDBs = Join(first.ItemDBs, second.ItemDBs),
            RemovedItemIds = Join(first.RemovedItemIds, second.RemovedItemIds),
            FurnitureDBs = Join(first.FurnitureDBs, second.FurnitureDBs),
            RemovedFurnitureIds = Join(first.RemovedFurnitureIds, second.RemovedFurnitureIds),
            IdCardBackgroundDBs = Join(first.IdCardBackgroundDBs, second.IdCardBackgroundDBs),
            EmblemDBs = Join(first.EmblemDBs, second.EmblemDBs),
            MemoryLobbyDBs = Join(first.MemoryLobbyDBs, second.MemoryLobbyDBs),
            CharacterNewUniqueIds = Join(first.CharacterNewUniqueIds, second.CharacterNewUniqueIds),
            SecretStoneCharacterIdAndCounts = JoinCounts(first.SecretStoneCharacterIdAndCounts, second.SecretStoneCharacterIdAndCounts),
            DisplaySequence = Join(first.DisplaySequence, second.DisplaySequence),
            ParcelForMission = Join(first.ParcelForMission, second.ParcelForMission),
            ParcelResultStepInfoList = Join(first.ParcelResultStepInfoList, second.ParcelResultStepInfoList),
            GachaResultCharacters = Join(first.GachaResultCharacters, second.GachaResultCharacters),
            BaseAccountExp = first.BaseAccountExp + second.BaseAccountExp,
            AdditionalAccountExp = first.AdditionalAccountExp + second.AdditionalAccountExp,
        };
    }

    /// <summary>
    /// Keeps the order and any duplicates, and gives an empty list for two nulls.
    /// </summary>
    private static List<T> Join<T>(List<T>? first, List<T>? second) => [.. first ?? [], .. second ?? []];

    private static Dictionary<long, T> Join<T>(Dictionary<long, T>? first, Dictionary<long, T>? second)
    {
        // Starts from a copy, so the dictionary of the first result stays as it was while the
        // second is laid over it.
        var joined = new Dictionary<long, T>(first ?? []);
        foreach (var (id, record) in second ?? [])
            joined[id] = record;
        return joined;
    }

    /// <summary>
    /// Sums where Join would replace: {5: 1} and {5: 2, 7: 1} give {5: 3, 7: 1}. The more specific
    /// value type makes a separate name necessary for this.
    /// </summary>
    private static Dictionary<long, int> JoinCounts(Dictionary<long, int>? first, Dictionary<long, int>? second)
    {
        var joined = new Dictionary<long, int>(first ?? []);
        foreach (var (id, count) in second ?? [])
            joined[id] = joined.GetValueOrDefault(id) + count;
        return joined;
    }

    /// <summary>Where a character's favour would stand, with the rewards of every rank that she passes.</summary>
    public static FavorParcelValue HandleFavorExpParcel(CharacterDB characterDB, FavorExpTransaction transaction)
    {
        // Without the table, or without a highest rank for this character and star grade, nothing
        // can be computed and Empty is returned.
        if (DataManager.Get<FavorData>() is not FavorData favor
            || !FavorData.TryGetMaxFavorLevel(characterDB.UniqueId, characterDB.StarGrade, out var highest))
            return FavorParcelValue.Empty;
        // At the top the experience is 0 and the rewards are null, not an empty list, so readers
        // must allow for both.
        if (characterDB.FavorRank >= highest)
            return new FavorParcelValue((int)highest, 0, null);
        favor.Levelup(characterDB.UniqueId, characterDB.StarGrade, characterDB.FavorRank, characterDB.FavorExp, transaction.Amount,
            out var rank, out var exp);
        var rewards = new List<FavorLevelReward>();
        // Rewards are looked up by the rank being left: a rise from 3 to 5 asks for ranks 3 and 4,
        // not 5. Ranks without a reward are skipped.
        for (long passed = characterDB.FavorRank; passed < rank; passed++)
            if (favor.TryGetLevelReward(characterDB.UniqueId, passed, out var reward))
                rewards.Add(reward!);
        return new FavorParcelValue((int)rank, (int)exp, rewards);
    }

    /// <summary>
    /// What a character gives that the account already has, put into the given copies of its items: what still fits, and what must go by
    /// mail. One character at a time: any amount but 0 converts once.
    /// </summary>
    public static void ConvertCharacterToSecretStone(List<ItemDB> itemDBClones, long characterUniqueId, long amount,
        out List<ParcelInfo> fulfillParcelInfos, out List<ParcelInfo> remainderParcelInfos)
    {
        // Both lists are set before the first exit, so a caller gets empty lists and untouched
        // items when there is nothing to convert.
        fulfillParcelInfos = [];
        remainderParcelInfos = [];
        if (amount == 0 || DataManager.Get<ItemData>() is not ItemData items
            || DataManager.Get<CharacterData>() is not CharacterData characters
            || !characters.TryGetCharacterDuplicatedRewardData(characterUniqueId, out var duplicate))
            return;
        foreach (var reward in duplicate!.DuplicateRewards)
        {
            // A reward whose id has no item row is left out of both lists.
            if (!items.TryGetData(reward.Key.Id, out var row))
                continue;
            var stock = itemDBClones.Find(item => item.UniqueId == reward.Key.Id);
            if (stock is null)
            {
                // The new stack joins the caller's list, so a later reward with the same id finds
                // it and adds to it.
                itemDBClones.Add(ItemDBFactory.Create(reward.Key.Id, reward.Amount));
                // A copy goes out, so that a change to the lists can't reach the reward in the
                // table.
                fulfillParcelInfos.Add(reward.Clone());
                continue;
            }
            // What would lie above the cap: 95 held, 10 given and a cap of 100 leave 5 too many.
            // At 0 or less all of it fits.
            var tooMuch = stock.StackCount + reward.Amount - row.StackableMax;
            if (tooMuch <= 0)
            {
                stock.StackCount += reward.Amount;
                fulfillParcelInfos.Add(reward.Clone());
                continue;
            }
            // Must be computed before the stack is set to its cap below, or it would come to 0. In
            // the example 5 are fulfilled, 5 remain and the stack ends at 100.
            fulfillParcelInfos.Add(new ParcelInfo(reward.Key, row.StackableMax - stock.StackCount));
            remainderParcelInfos.Add(new ParcelInfo(reward.Key, tooMuch));
            stock.StackCount = row.StackableMax;
        }
    }
}
