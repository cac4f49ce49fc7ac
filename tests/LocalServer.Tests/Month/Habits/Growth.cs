namespace Zorv.LocalServer.Tests;

/// <summary>The team grows evenly: levels first, then stars, then by turns skills, what they wear and weapons, as the badges tell.</summary>
internal sealed class Growth : Habit
{
    private const int GoldForTheRest = 25_000, GoldToKeep = 20_000;
    private static readonly long[] Reports = [10, 11, 12, 13];

    /// <summary>What a player could choose to let somebody of the team do now, however much the other ways would cost.</summary>
    public static IEnumerable<string> Choices()
    {
        var means = new GrowthMeans();
        foreach (var one in MonthTests.Team)
        {
            if (one.Level < Account.AccountInfo.Level && means.HasCharacterExp)
                yield return "levels";
            if (RedDotService.CanCharacterTranscendence(one, means))
                yield return "stars";
            if (RedDotService.CanSkillLevelUp(one, means))
                yield return "skills";
            if (Enumerable.Range(0, one.CharacterExcel.EquipmentSlotLength).Select(slot => Worn(one.ServerId, slot))
                .Any(worn => RedDotService.IsEquipmentRedDotOn(worn, means)))
                yield return "equipment";
            if (Account.WeaponListInfo.Find(one.ServerId) is WeaponObject weapon ? means.HasWeaponExp && weapon.CanLevelUp()
                || RedDotService.CanWeaponTranscendence(weapon, means) : RedDotService.CanWeaponMount(one))
                yield return "weapons";
        }
    }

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
        foreach (var one in Account.CharacterInventory.All.ToList())
            while (RedDotService.CanCharacterTranscendence(one))
                Player.Do<CharacterTranscendenceNetworkTask>(task => task.TargetCharacterId = one.ServerId);
        if (MonthTests.Team.Exists(static one => one.StarGrade < 5))
            Player.Lack("pieces");
        // Gold never reaches for all of it: each evening begins with something else, and with whoever knows least.
        Action<CharacterObject>[] ways = [one => Teach(one.ServerId), one => Equip(one.ServerId), Arm];
        for (var i = 0; i < ways.Length; i++)
            foreach (var member in MonthTests.Team.OrderBy(static one => one.DB.ExSkillLevel + one.DB.PublicSkillLevel
                + one.DB.PassiveSkillLevel + one.DB.ExtraPassiveSkillLevel))
                ways[(i + Player.Clock.DayOfYear) % ways.Length](member);
    }

    public void Levels()
    {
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
            while (count > 0 && (!CharacterDBService.TryGetLevelAndExpAfterFeed(record, row.StackableFunction * count,
                Account.AccountInfo.Level, out _, out _, out var over) || over > 0))
                count /= 2;
            if (count == 0)
                continue;
            while (count > 0 && MonthTests.Gold < CharacterDBService.LevelUpCurrencyRequired(row.StackableFunction * count))
                count /= 2;
            if (count == 0)
                return Lacks("gold");
            Player.Do<CharacterExpNetworkTask>(task =>
                (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (student, new() { [stack.ServerId] = count }));
            return true;
        }
        return Lacks("reports");

        bool Lacks(string what)
        {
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
            if (!member.IsLockEquipSlot(slot) && !member.IsEquipped(slot)
                && Account.EquipmentInventory.All.Where(other => other is { HasRow: true, IsBounded: false }
                    && other.Category == member.GetEquipmentItemCategory(slot)).MaxBy(static piece => piece.Tier) is EquipmentObject piece)
                Player.Do<EquipmentEquipNetworkTask>(task =>
                    (task.CharacterId, task.Slot, task.EquipServerId) = (id, slot, piece.ServerId));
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
        var food = Account.EquipmentInventory.All.Where(static piece => piece is { IsBounded: false, IsLocked: false }
                && (piece.UniqueId is >= 1 and <= 4 || (piece.UniqueId >= 1000 && piece.StackCount > 1)))
            .OrderByDescending(static piece => piece.UniqueId >= 1000).ThenBy(static piece => piece.UniqueId % 1000).FirstOrDefault();
        if (food == null)
        {
            Player.Lack("stones");
            return false;
        }
        Player.Do<EquipmentLevelUpNetworkTask>(task =>
            (task.TargetServerId, task.Ingredients) = (worn.ServerId, new() { [food.ServerId] = 1 }));
        return true;
    }

    private bool Renew(EquipmentObject worn)
    {
        if (!worn.CanTranscendence())
            return false;
        if (!RedDotService.CanEquipmentTranscendence(worn))
        {
            LackFor(worn.EquipmentExcel.RecipeId);
            return false;
        }
        Player.Do<EquipmentItemTierNetworkTask>(task => task.TargetEquipmentId = worn.ServerId);
        return true;
    }

    private void Teach(long id)
    {
        foreach (var slot in new[] { SkillSlot.ExSkill01, SkillSlot.PublicSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01 })
        {
            var member = Account.CharacterInventory.Find(id)!;
            if (MonthTests.Gold < GoldToKeep)
                return;
            var level = CharacterDBService.GetSkillLevel(member.DB, slot) + 1;
            if (RedDotService.CanSkillLevelUp(member, slot, new()))
                Player.Do<CharacterSkillLevelUpNetworkTask>(task =>
                    task.Req = new() { TargetCharacterDBId = id, SkillSlot = slot, Level = level });
            else if (CharacterDBService.CanLevelUpSkill(member.DB, slot, level))
                LackFor(member.GetSkillIngredient(slot));
        }
    }

    /// <summary>Each thing by its own name: plenty of the next better one doesn't replace it.</summary>
    private void LackFor(long recipe)
    {
        if (DataManager.Need<RecipeData>().TryGetIngredientData(recipe, out var price))
            foreach (var thing in price.IngredientParcelInfos.Where(static thing => Account.GetCurrentAssetCount(thing) < thing.Amount))
                Player.Lack(thing.Key.Id == (long)CurrencyTypes.Gold && thing.Key.Type == ParcelType.Currency
                    ? "gold" : Uses.Kind(thing.Key));
    }

    private void Arm(CharacterObject member)
    {
        if (RedDotService.CanWeaponMount(member))
            Player.Do<CharacterUnlockWeaponNetworkTask>(task => task.TargetCharacterId = member.ServerId);
        while (Account.WeaponListInfo.Find(member.ServerId) is WeaponObject weapon)
        {
            if (RedDotService.CanWeaponTranscendence(weapon))
            {
                Player.Do<CharacterWeaponTranscendenceNetworkTask>(task => task.TargetCharacterId = member.ServerId);
                continue;
            }
            if (!weapon.CanLevelUp() || MonthTests.Gold < GoldToKeep)
                return;
            var part = Account.EquipmentInventory.All.Where(static piece => piece.UniqueId is > 10 and < 50)
                .MinBy(static piece => piece.UniqueId);
            if (part == null)
            {
                Player.Lack("weapon parts");
                return;
            }
            Player.Do<CharacterWeaponExpGrowthNetworkTask>(task =>
                (task.TargetCharacterId, task.ConsumeIdAndCounts) = (member.ServerId, new() { [part.UniqueId] = 1 }));
        }
    }
}
