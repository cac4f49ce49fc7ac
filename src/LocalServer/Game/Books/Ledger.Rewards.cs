/*
 * Turns parcels into changes of the account's books. Give first has Draw settle chance and groups,
 * then hands each result to GiveOne, which picks a giver by the parcel's type. A giver changes its
 * book through the call, writes the record into the shared Note that the answer carries, and in
 * most cases reports deeds for missions. What GiveOne returns is the part that found no room, and
 * Keep mails it. Givers can set off further gifts: favor ranks call Give again, and a new account
 * level pays currency and shifts the limits of the purse.
 */
namespace Zorv.LocalServer;

/// <summary>What each kind of parcel does to the account that gets it.</summary>
public sealed partial class Ledger
{
    /// <summary>
    /// Groups may lead to groups. Twenty in a row are opened, at depths 0 to 19; one more at depth
    /// 20 is taken for a circle and throws.
    /// </summary>
    private const int MostGroupsInARow = 20;

    /// <summary>
    /// Opens groups of draws and throws the dice for what is only likely. Tells what was given; what doesn't fit comes by mail.
    /// </summary>
    public List<ParcelInfo> Give(IEnumerable<ParcelInfo>? rewards, long times = 1)
    {
        // Everything is drawn before anything is given, so a broken group throws while the books
        // are still untouched by this list.
        var given = Draw(rewards, times);
        // ToList makes the lazy Select run, and with it the giving itself. OfType drops the nulls
        // of parcels that fitted whole.
        var rest = given.Select(GiveOne).OfType<ParcelInfo>().ToList();
        // The full list is shown, with what goes to the mail. Rewards of favor ranks reached on
        // the way were shown by their own Give and so stand before it.
        Show(given);
        Keep(rest);
        return given;
    }

    /// <summary>What neither bag nor purse had room for.</summary>
    private void Keep(List<ParcelInfo> rest)
    {
        // Without this check each gift that fits whole would send an empty mail.
        if (rest.Count > 0)
            Overflow = call.Send(MailType.InventoryFull, rest);
    }

    /// <summary>For what the player's screen shows by itself: no list of rewards opens over it.</summary>
    public void GiveUnseen(ParcelInfo reward) => GiveOne(reward);

    /// <summary>Whether bag and purse hold all of it. What is only drawn when given isn't asked for.</summary>
    public bool HasRoom(IEnumerable<ParcelInfo> rewards) => WithoutRoom(rewards).Count == 0;

    /// <summary>Those of which bag or purse can't hold so many.</summary>
    public List<ParcelInfo> WithoutRoom(IEnumerable<ParcelInfo> rewards) =>
        ParcelService.Total(rewards)
        .FindAll(reward => reward.Amount > (reward.Key.Type == ParcelType.Currency ? Room((CurrencyTypes)reward.Key.Id)
        : ShelfOf(reward.Key.Type)?.Room(reward.Key.Id) ?? long.MaxValue));

    /// <summary>
    /// Appends, so that several gifts in one call follow each other. With nothing given, a sequence
    /// that is null stays null.
    /// </summary>
    private void Show(List<ParcelInfo> given)
    {
        if (given.Count > 0)
            (Note.DisplaySequence ??= []).AddRange(given);
    }

    /// <summary>What a list of rewards comes to this time.</summary>
    public List<ParcelInfo> Draw(IEnumerable<ParcelInfo>? rewards, long times)
    {
        // A certain reward is opened once with its amount multiplied: 2 pieces, 3 times, make one
        // entry of 6. A likely one is rolled anew each time, so 3 times mean three rolls and up to
        // three entries of 2. Null rewards give an empty list.
        var drawn = new List<ParcelInfo>();
        foreach (var reward in rewards ?? [])
            if (reward.Probability == BasisPoint.One)
                Open(reward, times, drawn, 0);
            else
                for (var i = 0; i < times; i++)
                    if (ProbabilityService.IsSuccess(call.Random, reward.Probability))
                        Open(reward, 1, drawn, 0);
        return drawn;
    }

    /// <summary>
    /// Adds to drawn what one reward comes to, and calls itself for a group with what Pick chose,
    /// one level deeper. No group is left in the list afterwards.
    /// </summary>
    private void Open(ParcelInfo reward, long times, List<ParcelInfo> drawn, int depth)
    {
        var amount = reward.MultipliedAmount * times;
        // These are split into single copies because their givers handle one at a time and ignore
        // amounts. Of 3 copies of a new student, the first joins and the other two become
        // duplicate rewards.
        if (reward.Key.Type is ParcelType.Character or ParcelType.TSS or ParcelType.MemoryLobby)
            for (var i = 0; i < amount; i++)
                drawn.Add(new ParcelInfo(reward.Key, 1));
        else if (reward.Key.Type != ParcelType.GachaGroup)
            drawn.Add(new ParcelInfo(reward.Key, amount));
        else if (depth == MostGroupsInARow)
            throw new DataException($"The group of draws {reward.Key.Id} leads back to itself.");
        else
            for (var i = 0; i < amount; i++)
                Open(Pick(reward.Key.Id), 1, drawn, depth + 1);
    }

    /// <summary>
    /// Chooses one element of the group by weight. The result may be a group again, which Open then
    /// resolves.
    /// </summary>
    private ParcelInfo Pick(long group)
    {
        var shop = DataManager.Need<ShopData>();
        // The weights are relative to each other within the group. An unknown group is treated as
        // one without elements.
        var weights = (shop.GetGachaElementsByGroup(group) ?? [])
            .Select(element => KeyValuePair.Create(element.Id, (long)element.Probability)).ToArray();
        var element = shop.GetGachaElementByUniqueId(GachaService.PickOne(weights, call.Random))
            ?? throw new DataException($"The group of draws {group} is empty.");
        // The dice are thrown only for a real range: 1 to 3 gives 1, 2 or 3, while a minimum of 5
        // with a maximum of 0 gives 5.
        return new ParcelInfo(element.ParcelKey,
            element.AmountMin >= element.AmountMax ? element.AmountMin : call.Random.NextIncludeMax(element.AmountMin, element.AmountMax));
    }

    /// <summary>Tells what there was no room for.</summary>
    private ParcelInfo? GiveOne(ParcelInfo reward)
    {
        var (id, amount) = (reward.Key.Id, reward.Amount);
        // These three need only the id; the amount plays no part, and they never leave a rest.
        switch (reward.Key.Type)
        {
            case ParcelType.Emblem:
                GiveEmblem(id);
                return null;
            case ParcelType.IdCardBackground:
                GiveCardBackground(id);
                return null;
            case ParcelType.CharacterWeapon:
                GiveWeapon(id);
                return null;
        }
        // Whatever is used at once turns into its result here.
        switch (ParcelService.CreateParcel(reward))
        {
            // A parcel that yields nothing counts as given, so no mail is sent for it.
            case null: return null;
            case CurrencyTransaction currencies:
                // With room for 30, a gift of 50 loses 20, which go back under the reward's own
                // key. MasterCoin that the weekly counter cuts off is not part of this sum, so it
                // isn't mailed.
                var lost = currencies.CurrencyValues.Sum(value => GiveCurrency(value.Key, value.Value));
                return lost > 0 ? new ParcelInfo(reward.Key, lost) : null;
            case ConsumableItemBaseDB thing: return Stack(thing);
            // Support units are CharacterDB as well, and only the key tells them apart. This case
            // has to stand before the plain one, or they would join the students.
            case CharacterDB student when reward.Key.Type == ParcelType.TSS:
                GiveSupportUnit(student);
                return null;
            case CharacterDB student: return GiveCharacter(student);
            case MemoryLobbyDB memory:
                GiveMemory(memory);
                return null;
            case AccountExpTransaction exp:
                GiveAccountExp(exp.Amount);
                return null;
            case CharacterExpTransaction exp:
                GiveCharacterExp(exp.TargetCharacterUniqueId, exp.Amount);
                return null;
            case FavorExpTransaction exp:
                GiveFavor(exp.TargetCharacterUniqueId, exp.Amount);
                return null;
            case LocationExpTransaction exp:
                GiveLocationExp(exp.TargetLocationUniqueId, exp.Amount);
                return null;
            // An unknown kind must fail here, since returning null would report it as given.
            default: throw new DataException($"{reward} can't be given, with an amount of {amount}.");
        }
    }

    /// <summary>
    /// Put tells how many went onto the shelf. Of 10 with room for 7, 7 are counted for missions
    /// and 3 are returned as the rest.
    /// </summary>
    private ParcelInfo? Stack(ConsumableItemBaseDB thing)
    {
        var put = ShelfOf(thing.Type)!.Put(thing.UniqueId, thing.StackCount);
        if (put > 0)
            CountThing(thing.Type, thing.UniqueId, put);
        return put == thing.StackCount ? null : new ParcelInfo(thing.Key, thing.StackCount - put);
    }

    private void CountThing(ParcelType type, long id, long count)
    {
        switch (type)
        {
            case ParcelType.Item:
                call.Did(MissionCompleteConditionType.Achieve_GetItem, count);
                call.Did(MissionCompleteConditionType.Reset_GetSpecificItemCount, count, id);
                EventSeasons.CountPoints(call, id, count);
                // Each tag is a deed of its own: 4 pieces with two tags report 4 twice.
                foreach (var tag in DataManager.Need<ItemData>().TryGetTags(id, out var tags) ? tags : [])
                    call.Did(MissionCompleteConditionType.Reset_GetItemWithTagCount, count, (long)tag);
                break;
            case ParcelType.Equipment:
                call.Did(MissionCompleteConditionType.Reset_GetEquipmentCount, count);
                foreach (var tag in DataManager.Need<EquipmentItemData>().TryGetTags(id, out var tags) ? tags! : [])
                    call.Did(MissionCompleteConditionType.Reset_GetEquipmentWithTagCount, count, (long)tag);
                break;
            case ParcelType.Furniture:
                // Reported as 1 for this id however many came; the tags below carry the real
                // count.
                call.Did(MissionCompleteConditionType.Reset_GetFurnitureGroupCount, 1, id);
                foreach (var tag in DataManager.Need<CafeData>().GetFurnitureTags(id) ?? [])
                    call.Did(MissionCompleteConditionType.Reset_GetFurnitureWithTagCount, count, (long)tag);
                break;
        }
    }

    /// <summary>A second copy becomes what her row gives for one.</summary>
    private ParcelInfo? GiveCharacter(CharacterDB student)
    {
        var own = call.Change(Books.Characters);
        if (own.Exists(known => known.UniqueId == student.UniqueId))
        {
            // Counts the extra copies by student over the whole call, so two of the same make 2.
            var stones = Note.SecretStoneCharacterIdAndCounts ??= [];
            stones[student.UniqueId] = stones.GetValueOrDefault(student.UniqueId) + 1;
            // Goes through GiveOne and not Give: these things aren't rolled for or added to the
            // displayed list, and each rest is mailed at once. That is why the caller gets null.
            if (DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(student.UniqueId, out var instead))
                foreach (var thing in instead!.DuplicateRewards)
                    if (GiveOne(thing) is ParcelInfo rest)
                        Keep([rest]);
            return null;
        }
        Welcome(student);
        return null;
    }

    /// <summary>A student that the account doesn't have yet.</summary>
    internal void Welcome(CharacterDB student)
    {
        // Doesn't look for an earlier copy; the caller must have done so, as GiveCharacter does,
        // or the book would hold her twice.
        var own = call.Change(Books.Characters);
        // The number has to be set before others refer to her: weapons and favor deeds find her by
        // it.
        student.ServerId = call.NextNumber();
        student.IsLocked = false;
        // One 0 for each equipment slot, so the list has its full length from the start.
        student.EquipmentServerIds = [.. new long[ConstData.CommonData.EquipmentSlotOpenLevelLength]];
        own.Add(student);
        Change(student);
        changed.Remove(student);
        (Note.CharacterNewUniqueIds ??= []).Add(student.UniqueId);
        // The test lets everything through for a newcomer; GiveFavor passes one that depends on
        // the rank she had before.
        MessengerCalls.Arrive(call, student, static _ => true);
        // Reports the size of the whole book, not an increase, so she must have been added by now.
        call.Did(MissionCompleteConditionType.Reset_GetCharacterCount, own.Count);
        call.Did(MissionCompleteConditionType.Reset_GetSpecificCharacterCount, 1, student.UniqueId);
        foreach (var tag in DataManager.Need<CharacterData>().GetCharacterTags(student.UniqueId) ?? [])
            call.Did(MissionCompleteConditionType.Reset_GetCharacterWithTagCount, 1, (long)tag);
    }

    private void GiveSupportUnit(CharacterDB unit)
    {
        var own = call.Change(Books.SupportUnits);
        // A second copy is dropped without anything in exchange, unlike that of a student.
        if (own.Exists(known => known.UniqueId == unit.UniqueId))
            return;
        unit.ServerId = call.NextNumber();
        own.Add(unit);
        Put(Note.TSSCharacterDBs ??= [], unit);
    }

    private void GiveMemory(MemoryLobbyDB memory)
    {
        var own = call.Change(Books.Memories);
        if (own.Exists(known => known.MemoryLobbyUniqueId == memory.MemoryLobbyUniqueId))
            return;
        memory.AccountServerId = call.Account;
        own.Add(memory);
        // The client appends them, so only new ones may come.
        (Note.MemoryLobbyDBs ??= []).Add(memory);
        call.Did(MissionCompleteConditionType.Reset_GetMemoryLobbyCount);
    }

    private void GiveEmblem(long id)
    {
        var own = call.Change(Books.Emblems);
        if (own.Exists(known => known.UniqueId == id))
            return;
        var emblem = new EmblemDB(id, call.Now);
        own.Add(emblem);
        (Note.EmblemDBs ??= []).Add(emblem);
    }

    private void GiveCardBackground(long id)
    {
        var own = call.Change(Books.CardBackgrounds);
        if (own.Exists(known => known.UniqueId == id))
            return;
        var background = IdCardBackgroundDBFactory.Create(id);
        // Must come before the Note is written, where this number is the key.
        background.ServerId = call.NextNumber();
        own.Add(background);
        (Note.IdCardBackgroundDBs ??= [])[background.ServerId] = background;
    }

    private void GiveWeapon(long id)
    {
        // A weapon has the same id as the student who bears it. She must be owned already,
        // otherwise the gift throws.
        var bearer = call.Read(Books.Characters).Find(student => student.UniqueId == id)
            ?? throw new GameError(WebAPIErrorCode.CharacterWeaponUnlockConditionFail, $"Nobody can bear the weapon {id}.");
        var own = call.Change(Books.Weapons);
        // One weapon for each bearer; another is dropped silently.
        if (own.Exists(weapon => weapon.BoundCharacterServerId == bearer.ServerId))
            return;
        var weapon = WeaponDBFactory.Create(id, bearer.ServerId);
        own.Add(weapon);
        Change(weapon);
        call.Did(MissionCompleteConditionType.Achieve_GetWeaponCount);
    }

    // Experience.

    /// <summary>Not shown among rewards: results have a gauge of their own for it.</summary>
    internal void GiveAccountExp(long amount)
    {
        var account = Account;
        // Kept because the account is changed in place; the level-up steps below need the old
        // level.
        var before = account.Level;
        var (level, exp, _) = AccountDBService.CalcLevelAndExpAfterFeedExp(account.Level, account.Exp, amount);
        account.Level = level;
        account.Exp = exp;
        Change(account);
        changed.Remove(account);
        Note.BaseAccountExp += amount;
        if (level == before)
            return;
        // The purse keeps its own copy of the level. This goes before the points are paid: growth
        // up to now is stored by the old limits and the snapshot is dropped, so the payment starts
        // from fresh values.
        ChangeLimits(purse => purse.AccountLevel = level);
        // Covers the whole span from the old to the new level. What the purse can't take is
        // mailed; entries with no loss are filtered out.
        if (AccountDBService.TryGetLevelUpAPRewards(before, level, out var points))
            Keep([.. points.CurrencyValues.Select(value => new ParcelInfo(value.Key, GiveCurrency(value.Key, value.Value)))
                .Where(static lost => lost.Amount > 0)]);
        // Tells the level reached, not how many were gained.
        call.Did(MissionCompleteConditionType.Reset_AccountLevelUp, level);
    }

    /// <summary>
    /// Null when the account lacks the student; experience and favor meant for her then vanish
    /// without mail or error.
    /// </summary>
    private CharacterDB? Owned(long uniqueId) => call.Read(Books.Characters).Find(student => student.UniqueId == uniqueId);

    internal void GiveCharacterExp(long uniqueId, long amount)
    {
        if (Owned(uniqueId) is not CharacterDB student)
            return;
        var before = student.Level;
        CharacterDBService.ApplyExpFeed(student, amount, Account.Level);
        Change(student);
        changed.Remove(student);
        call.Levelled(student, before);
    }

    /// <summary>Ranks that are reached give their rewards at once.</summary>
    private void GiveFavor(long uniqueId, long amount)
    {
        if (Owned(uniqueId) is not CharacterDB student)
            return;
        var before = student.FavorRank;
        CharacterDBService.ApplyFaverRankExpFeed(student, amount);
        Change(student);
        changed.Remove(student);
        // Each rank passed pays: from 3 to 5, the rewards of 4 and 5. Ranks without reward parcels
        // are skipped.
        for (var rank = before + 1; rank <= student.FavorRank; rank++)
            if (DataManager.Need<FavorData>().FindLevelReward(uniqueId, rank) is { RewardParcels.Count: > 0 } reward)
                Give(reward.RewardParcels);
        if (student.FavorRank == before)
            return;
        MessengerCalls.Arrive(call, student, ChirrupDBService.OfBond(before));
        // The same rank is reported twice, under her server number here and under her unique id
        // below, because the two conditions name students differently.
        call.Did(MissionCompleteConditionType.Reset_GetFavorLevel, student.FavorRank, student.ServerId);
        call.Did(MissionCompleteConditionType.Reset_SpecificCharacterAtSpecificFavorRank, student.FavorRank, uniqueId);
    }

    private void GiveLocationExp(long id, long amount)
    {
        var places = call.Change(Books.Places);
        // Experience for a place that the account doesn't have is dropped.
        if (places.Find(known => known.LocationId == id) is not AcademyLocationDB place)
            return;
        var before = place.Rank;
        AcademyService.ApplyLocationExpFeed(place, amount);
        // Told even when the rank stays, since the experience has changed.
        Put(Note.AcademyLocationDBs ??= [], place);
        if (place.Rank == before)
            return;
        // The sum over all places, not just this one: ranks 3, 4 and 5 with the 4 raised to 5 make
        // 13. The purse derives its limits from it.
        var sum = places.Sum(static known => known.Rank);
        ChangeLimits(purse => purse.AcademyLocationRankSum = sum);
        call.Did(MissionCompleteConditionType.Reset_AcademyLocationRankSum, sum);
        call.Did(MissionCompleteConditionType.Reset_AcademyLocationAtSpecificRank, place.Rank, id);
    }
}
