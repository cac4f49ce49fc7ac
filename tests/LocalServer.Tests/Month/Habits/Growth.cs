/*
 * Spends gold and materials on the characters: team levels first, then levels for the others, then
 * stars, then skills, equipment and weapons in an order that turns with the day. The steps ask
 * whether an action is possible, send its task and look records up again by id, since tasks change
 * what the account holds. Gold is shared by nearly all of it, so the order of the steps decides
 * who gets it. Shortages go to Player.Lack and progress to Player.Step.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The team grows evenly: levels first, then stars, then by turns skills, what they wear and weapons, as the badges tell.</summary>
internal sealed class Growth : Habit
{
    /// <summary>
    /// Both are compared with the gold held before an action, not with what remains after its
    /// price, so a single purchase may still end below them.
    /// </summary>
    private const int GoldForTheRest = 25_000, GoldToKeep = 20_000;
    /// <summary>
    /// Tried in this order for the team and backwards for the others, so the two start from
    /// opposite ends of the stock.
    /// </summary>
    private static readonly long[] Reports = [10, 11, 12, 13];

    public override void Buy()
    {
        Player.SaveTeam(EchelonType.Adventure);
        Levels();
        // Bosses ask for more than one team.
        foreach (var other in Account.CharacterInventory.All.Except(MonthTests.Team).OrderByDescending(static one => one.Level).ToList())
            while (MonthTests.Gold > GoldForTheRest && Account.CharacterInventory.Find(other.ServerId)!.Level < Account.AccountInfo.Level
                && Feed(other.ServerId, Reports.Reverse(), isInTeam: false))
            {
            }
        // The list is copied first, because the tasks in the loop may change the inventory it
        // comes from.
        foreach (var one in Account.CharacterInventory.All.ToList())
            while (RedDotService.CanCharacterTranscendence(one))
                Player.Do<CharacterTranscendenceNetworkTask>(task => task.TargetCharacterId = one.ServerId);
        if (MonthTests.Team.Exists(static one => one.StarGrade < 5))
            Player.Lack("pieces");
        // Gold never reaches for all of it: each evening begins with something else, and with the student that knows least.
        Action<CharacterObject>[] ways = [one => Teach(one.ServerId), one => Equip(one.ServerId), Arm];
        // On a day whose number leaves 1 when divided by 3, the order is Equip, Arm, Teach. One
        // way is offered to the whole team before the next begins.
        for (var i = 0; i < ways.Length; i++)
            foreach (var member in MonthTests.Team.OrderBy(static one => one.DB.ExSkillLevel + one.DB.PublicSkillLevel
                + one.DB.PassiveSkillLevel + one.DB.ExtraPassiveSkillLevel))
                ways[(i + Player.Clock.DayOfYear) % ways.Length](member);
    }

    public void Levels()
    {
        // The lowest member is fed up to the account's level, or until Feed gives up, before the
        // next one gets anything.
        foreach (var member in MonthTests.Team.OrderBy(static one => one.Level))
            while (Account.CharacterInventory.Find(member.ServerId)!.Level < Account.AccountInfo.Level
                && Feed(member.ServerId, Reports, isInTeam: true))
            {
            }
    }

    /// <summary>As many of one kind as fit without waste.</summary>
    private bool Feed(long student, IEnumerable<long> reports, bool isInTeam)
    {
        var record = Account.CharacterInventory.Find(student)!.DB;
        foreach (var report in reports)
        {
            if (Account.ItemInventory.FindItem(report) is not ItemObject stack
                || !DataManager.Need<ItemData>().TryGetData(report, out var row))
                continue;
            var count = stack.StackCount;
            // Halved until no experience is left over at the account's level: a stack of 40 is
            // tried as 40, 20, 10, 5, 2 and 1. The result may be less than the most that would
            // fit; the callers' loops feed again to make up for it.
            while (count > 0 && (!CharacterDBService.TryGetLevelAndExpAfterFeed(record, row.StackableFunction * count,
                Account.AccountInfo.Level, out _, out _, out var over) || over > 0))
                count /= 2;
            if (count == 0)
                continue;
            // Halved again until the gold suffices. Reaching 0 here ends the whole search with
            // gold as the lack, while a kind that fails on waste only makes way for the next kind.
            while (count > 0 && MonthTests.Gold < CharacterDBService.LevelUpCurrencyRequired(row.StackableFunction * count))
                count /= 2;
            if (count == 0)
                return Lacks("gold");
            // Kept from before the feeding, because experience can be added without a new level,
            // and only a new level counts as a step.
            var level = record.Level;
            Player.Do<CharacterExpNetworkTask>(task =>
                (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (student, new() { [stack.ServerId] = count }));
            if (isInTeam && Account.CharacterInventory.Find(student)!.Level > level)
                Player.Step("reports");
            // Says that a feed was sent, not that a level was gained. The callers' loops go on as
            // long as this is true.
            return true;
        }
        return Lacks("reports");

        bool Lacks(string what)
        {
            // A shortage is told for the team only; for the others it just ends the feeding.
            if (isInTeam)
                Player.Lack(what);
            return false;
        }
    }

    private void Equip(long id)
    {
        var member = Account.CharacterInventory.Find(id)!;
        for (var slot = 0; slot < member.CharacterExcel.EquipmentSlotLength; slot++)
        {
            // Fills only an open, empty slot, with the highest tier of its category. A slot that
            // already holds a piece keeps it, even if a better one lies in the inventory.
            if (!member.IsLockEquipSlot(slot) && !member.IsEquipped(slot)
                && Account.EquipmentInventory.All.Where(other => other is { HasRow: true, IsBounded: false }
                    && other.Category == member.GetEquipmentItemCategory(slot)).MaxBy(static piece => piece.Tier) is EquipmentObject piece)
                Player.Do<EquipmentEquipNetworkTask>(task =>
                    (task.CharacterId, task.Slot, task.EquipServerId) = (id, slot, piece.ServerId));
            // The worn piece is looked up anew each round, as the last task changed it. Renew is
            // tried only when Raise returns false, so levels come before tiers.
            while (Worn(id, slot) is EquipmentObject worn && MonthTests.Gold > GoldToKeep && (Raise(worn) || Renew(worn)))
            {
            }
        }
    }

    private static EquipmentObject? Worn(long student, int slot) =>
        Account.EquipmentInventory.Find(Account.CharacterInventory.Find(student)!.GetEquipmentItemServerId(slot));

    /// <summary>With pieces of which there are more than students, then with stones.</summary>
    private bool Raise(EquipmentObject worn)
    {
        if (!worn.CanLevelUp())
            return false;
        // Ids from 1000 up come first, then the smaller last three digits: 2001, then 1003, then
        // 4. The first whose gold price can be paid is used, one per call.
        var all = FoodForPieces().OrderByDescending(static piece => piece.UniqueId >= 1000).ThenBy(static piece => piece.UniqueId % 1000)
            .ToList();
        if (all.Find(static piece => EquipmentDBService.LevelUpCurrencyRequired(piece.LevelUpFeedExp) <= MonthTests.Gold)
            is not EquipmentObject food)
        {
            // With food in the list, getting here means that each piece costs more gold than is
            // held.
            Player.Lack(all.Count == 0 ? "stones" : "gold");
            return false;
        }
        var level = worn.Level;
        Player.Do<EquipmentLevelUpNetworkTask>(task =>
            (task.TargetServerId, task.Ingredients) = (worn.ServerId, new() { [food.ServerId] = 1 }));
        if (Account.EquipmentInventory.Find(worn.ServerId)!.Level > level)
            Player.Step("stones");
        return true;
    }

    /// <summary>Stones, and pieces of which there is more than one.</summary>
    public static IEnumerable<EquipmentObject> FoodForPieces() => Account.EquipmentInventory.All.Where(static piece =>
        piece is { IsBounded: false, IsLocked: false } && (piece.UniqueId is >= 1 and <= 4 || piece.UniqueId >= 1000) && Spare(piece) > 0);

    /// <summary>
    /// From id 1000 up, one of the stack is held back: a stack of 3 spares 2, and a stack of 1
    /// spares none and so is no food. Lower ids may be used up.
    /// </summary>
    public static long Spare(EquipmentObject food) => food.UniqueId >= 1000 ? food.StackCount - 1 : food.StackCount;

    /// <summary>
    /// Both bounds are exclusive, so ids 11 to 49 count, and the stones 1 to 4 stay out.
    /// </summary>
    public static IEnumerable<EquipmentObject> WeaponParts() =>
        Account.EquipmentInventory.All.Where(static piece => piece.UniqueId is > 10 and < 50);

    private bool Renew(EquipmentObject worn)
    {
        if (!worn.CanTranscendence())
            return false;
        // The piece itself could rise here, so a refusal is reported as missing ingredients. A
        // piece that fails the check above is passed over without a report.
        if (!RedDotService.CanEquipmentTranscendence(worn))
        {
            LackFor(worn.EquipmentExcel.RecipeId);
            return false;
        }
        // Read before the task, because the piece may point to another recipe once its tier has
        // changed, and StepFor should name what this step used.
        var recipe = worn.EquipmentExcel.RecipeId;
        Player.Do<EquipmentItemTierNetworkTask>(task => task.TargetEquipmentId = worn.ServerId);
        StepFor(recipe);
        return true;
    }

    private void Teach(long id)
    {
        foreach (var slot in new[] { SkillSlot.ExSkill01, SkillSlot.PublicSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01 })
        {
            var member = Account.CharacterInventory.Find(id)!;
            if (MonthTests.Gold < GoldToKeep)
                return;
            // The request names the level to be reached, so a skill at 3 asks for 4. Each slot
            // rises by one level at most per call.
            var level = CharacterDBService.GetSkillLevel(member.DB, slot) + 1;
            var recipe = member.GetSkillIngredient(slot);
            // If this says no but CanLevelUpSkill would allow the level, the ingredients are
            // reported as lacking. A slot refused by both is skipped without a word.
            if (RedDotService.CanSkillLevelUp(member, slot, new()))
            {
                Player.Do<CharacterSkillLevelUpNetworkTask>(task =>
                    task.Req = new() { TargetCharacterDBId = id, SkillSlot = slot, Level = level });
                StepFor(recipe);
            }
            else if (CharacterDBService.CanLevelUpSkill(member.DB, slot, level))
                LackFor(recipe);
        }
    }

    /// <summary>Each thing by its own name: plenty of the next better one doesn't replace it.</summary>
    private void LackFor(long recipe)
    {
        // Names only the ingredients held in a smaller amount than needed; a recipe without data
        // reports nothing.
        if (DataManager.Need<RecipeData>().TryGetIngredientData(recipe, out var price))
            foreach (var thing in price.IngredientParcelInfos.Where(static thing => Account.GetCurrentAssetCount(thing) < thing.Amount))
                Player.Lack(thing.Key.Id == (long)CurrencyTypes.Gold && thing.Key.Type == ParcelType.Currency
                    ? "gold" : Uses.Kind(thing.Key));
    }

    private void StepFor(long recipe)
    {
        foreach (var thing in DataManager.Need<RecipeData>().GetIngredientData(recipe).IngredientParcelInfos)
            Player.Step(Uses.Kind(thing.Key));
    }

    private void Arm(CharacterObject member)
    {
        if (RedDotService.CanWeaponMount(member))
            Player.Do<CharacterUnlockWeaponNetworkTask>(task => task.TargetCharacterId = member.ServerId);
        // Each round reads the weapon anew and does one thing. Transcendence goes first and
        // restarts the round; otherwise one part is fed, lowest id first. The loop ends when there
        // is no weapon, no further level, too little gold or no part.
        while (Account.WeaponListInfo.Find(member.ServerId) is WeaponObject weapon)
        {
            if (RedDotService.CanWeaponTranscendence(weapon))
            {
                Player.Do<CharacterWeaponTranscendenceNetworkTask>(task => task.TargetCharacterId = member.ServerId);
                continue;
            }
            if (!weapon.CanLevelUp() || MonthTests.Gold < GoldToKeep)
                return;
            var part = WeaponParts().MinBy(static piece => piece.UniqueId);
            if (part == null)
            {
                Player.Lack("weapon parts");
                return;
            }
            var level = weapon.Level;
            Player.Do<CharacterWeaponExpGrowthNetworkTask>(task =>
                (task.TargetCharacterId, task.ConsumeIdAndCounts) = (member.ServerId, new() { [part.UniqueId] = 1 }));
            if (Account.WeaponListInfo.Find(member.ServerId)!.Level > level)
                Player.Step("weapon parts");
        }
    }
}
