namespace Zorv.LocalServer.Tests;

/// <summary>The team grows evenly: levels first, then what they wear, then skills, stars and weapons, as the badges tell.</summary>
internal sealed class Growth : Habit
{
    private const int GoldForTheRest = 50_000, GoldToKeep = 20_000;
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
        foreach (var one in Account.CharacterInventory.All.ToList())
            while (RedDotService.CanCharacterTranscendence(one))
                Player.Do<CharacterTranscendenceNetworkTask>(task => task.TargetCharacterId = one.ServerId);
        if (MonthTests.Team.Exists(static one => one.StarGrade < 5))
            Player.Lack("pieces");
        foreach (var member in MonthTests.Team)
        {
            Arm(member);
            Equip(member.ServerId);
            Teach(member.ServerId);
        }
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
            Player.Lack($"parts for tier {worn.Tier + 1}");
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
                Player.Lack("books");
        }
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
