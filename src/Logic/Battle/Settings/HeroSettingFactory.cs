/*
 * Builds HeroSetting objects for four sources: computer-made opponents, a stage's placements,
 * summons during a battle, and player or arena records. Each path picks the character's AI, then
 * fills the skill level table in runs of slots through SetLevels, and adds equipment where the
 * source has it. The record overloads all end in the long Create, which takes plain values, and
 * then add their favor data or formation line. Character data must be loaded before any of them is
 * called.
 */
namespace Zorv.Battles;

/// <summary>Makes combatants from records, from a stage's placements, or from nothing but a character id.</summary>
public static class HeroSettingFactory
{
    /// <summary>
    /// Matches the runs of ten in SkillSlot. A larger number would write into the slots of the next
    /// kind.
    /// </summary>
    private const int SlotsPerKind = 10;

    private static CharacterData Characters => DataManager.Get<CharacterData>()!;

    private static void SetLevels(HeroSetting hero, SkillSlot first, int count, int level)
    {
        // ExSkill01 with count 3 writes slots 11, 12 and 13. The indexer replaces what is there,
        // so a later call wins, and a count of 0 writes nothing. A count above 10 would reach the
        // next kind.
        for (var i = 0; i < count; i++)
            hero.SkillLevelTable![first + i] = level;
    }

    /// <summary>Made by the computer: skill levels end where their groups do.</summary>
    public static HeroSetting Create(long heroId, int grade, int level, int exSkillLevel, int publicSkillLevel, int passiveSkillLevel,
        int extraPassiveSkillLevel, int weaponStarGrade, int gearTier)
    {
        var hero = new HeroSetting(heroId, Characters.GetCharacterData(heroId).CharacterAIId) { Grade = grade, Level = level };
        // The star grade and gear tier only choose which skill list applies. The hero gets no
        // WeaponSetting or GearSetting from them.
        var skills = Characters.GetCharacterSkillListData(heroId, weaponStarGrade, gearTier, false);
        SetLevels(hero, SkillSlot.NormalAttack01, SlotsPerKind, 1);
        // Without a skill list these four kinds get no entries, and GetSkillLevel then answers 1
        // for them.
        if (!skills.IsEmpty)
        {
            // The parameters run ex, public, passive, extra passive, while the record overload has
            // public after extra passive. All are ints, so the compiler won't catch a swap.
            Capped(SkillSlot.ExSkill01, exSkillLevel, skills.GetExSkillGroupIdArray());
            Capped(SkillSlot.Passive01, passiveSkillLevel, skills.GetPassiveSkillGroupIdArray());
            Capped(SkillSlot.ExtraPassive01, extraPassiveSkillLevel, skills.GetExtraPassiveSkillGroupIdArray());
            Capped(SkillSlot.PublicSkill01, publicSkillLevel, skills.GetPublicSkillGroupIdArray());
        }
        SetLevels(hero, SkillSlot.LeaderSkill01, SlotsPerKind, 1);
        return hero;

        void Capped(SkillSlot first, int skillLevel, string[] groups)
        {
            // The first group's maximum serves for all ten slots: a wanted level of 10 with a
            // maximum of 5 writes 5 to each. A kind without groups is skipped, which also keeps
            // groups[0] valid.
            if (groups.Length > 0)
                SetLevels(hero, first, SlotsPerKind, Math.Min(skillLevel, DataManager.Get<SkillData>()!.GetMaxSkillLevel(groups[0])));
        }
    }

    /// <summary>Placed by a stage. Null when there is no such character.</summary>
    public static HeroSetting? CreateFromPreset(SpawnCharacterSetting spawn, long groundId, long aiId)
    {
        if (!Characters.TryGetCharacterData(spawn.TemplateId, out var row))
            return null;
        // An aiId of 0 means that the placement names none, so the character's own is used. Level
        // and grade 1 hold only if no ground data is loaded.
        var hero = new HeroSetting(row.Id, aiId == 0 ? row.CharacterAIId : aiId) { Level = 1, Grade = 1 };
        if (DataManager.Get<GroundData>() is GroundData grounds)
        {
            hero.Level = grounds.GetCharacterLevel(groundId, row.TacticEntityType, row.IsNPC);
            hero.Grade = grounds.GetCharacterGrade(groundId, row.TacticEntityType, row.IsNPC);
        }
        hero.SkillLevelTable!.EnsureCapacity(6 * SlotsPerKind);
        foreach (var first in (ReadOnlySpan<SkillSlot>)[SkillSlot.NormalAttack01, SkillSlot.ExSkill01, SkillSlot.Passive01,
            SkillSlot.ExtraPassive01, SkillSlot.PublicSkill01,
            SkillSlot.LeaderSkill01])
            SetLevels(hero, first, SlotsPerKind, 1);
        // These must follow the fill above, which would otherwise set the stage's levels back to
        // 1.
        Overwrite(SkillSlot.ExSkill01, spawn.SkillLevel.ExSkill);
        Overwrite(SkillSlot.PublicSkill01, spawn.SkillLevel.PublicSkill);
        Overwrite(SkillSlot.Passive01, spawn.SkillLevel.PassiveSkill);
        Overwrite(SkillSlot.ExtraPassive01, spawn.SkillLevel.ExtraPassiveSkill);
        return hero;

        void Overwrite(SkillSlot first, List<int>? levels)
        {
            // Levels 5 and 3 for ExSkill01 go to slots 11 and 12, while 13 to 20 keep 1. A null
            // list changes nothing, and entries past the tenth are ignored.
            for (var i = 0; i < Math.Min(levels?.Count ?? 0, SlotsPerKind); i++)
                hero.SkillLevelTable![first + i] = levels![i];
        }
    }

    public static HeroSetting CreateSummoned(Battle battle, string spawnTemplateId, BattleEntity executer, int grade, int skillLevel,
        bool setEquipments, bool setCharacterWeapon, bool setCharacterGear, long aiId)
    {
        var row = Characters.GetCharacterData(spawnTemplateId);
        var hero = new HeroSetting(row.Id, aiId == 0 ? row.CharacterAIId : aiId) { Level = executer.Level, Grade = grade };
        // The "or" belongs to the type pattern, so CanMove and the squad test apply to Summoned
        // and Hallucination alike.
        if (row.CanMove && row.TacticEntityType is TacticEntityType.Summoned or TacticEntityType.Hallucination
            && row.SquadType != SquadType.Support)
        {
            hero.Line = FormationLine.Students;
            // Only a group with formation beacons can give out a place. Otherwise LineIndex stays
            // at -1.
            if (battle.FindGroup(executer.GroupTag) is { FormationBeacons.Count: > 0 } group)
                hero.LineIndex = group.GetNextLineIndex(battle);
        }
        // What the summoner carries is passed on piece by piece as the flags allow, but its favor
        // rank is passed on regardless of them.
        if (executer is ICombatant equipped)
        {
            if (setEquipments)
                hero.EquipmentSettings.AddRange(equipped.Equipments.Select(equipment => equipment.ToEquipmentSetting()));
            if (setCharacterWeapon && equipped.WeaponSetting.IsValid)
            {
                hero.WeaponSetting = equipped.WeaponSetting;
                // Changes the summoner itself, not the new hero: calling this method has an effect
                // beyond its result.
                if (executer is Character character)
                    character.IsPrivateWeapon = true;
            }
            if (setCharacterGear && equipped.GearSetting.IsValid)
                hero.GearSetting = equipped.GearSetting;
            hero.FavorRank = equipped.FavorRank;
        }
        // The one skill level goes to every slot of these kinds, with no cap by skill group as in
        // the computer-made path. Leader skills stay at 1.
        foreach (var first in (ReadOnlySpan<SkillSlot>)[SkillSlot.NormalAttack01, SkillSlot.ExSkill01, SkillSlot.Passive01,
            SkillSlot.ExtraPassive01, SkillSlot.PublicSkill01])
            SetLevels(hero, first, SlotsPerKind, skillLevel);
        SetLevels(hero, SkillSlot.LeaderSkill01, SlotsPerKind, 1);
        return hero;
    }

    public static HeroSetting Create(CharacterDB db, IEnumerable<EquipmentDB>? equipments, Dictionary<long, long>? favorRankInfo,
        WeaponDB? weapon, GearDB? gear)
    {
        var hero = Create(db.ServerId, db.UniqueId, db.StarGrade, db.Level, db.ExSkillLevel, db.PassiveSkillLevel,
            db.ExtraPassiveSkillLevel, db.PublicSkillLevel, db.LeaderSkillLevel, equipments, weapon, gear);
        // The hero holds the caller's dictionary itself, so later changes to it show here too.
        hero.FavorRankInfo = favorRankInfo;
        hero.FavorRank = db.FavorRank;
        return hero;
    }

    /// <summary>Normal attacks stay without a level, which reads as 1.</summary>
    public static HeroSetting Create(long serverId, long uniqueId, int starGrade, int level, int exSkillLevel, int passiveSkillLevel,
        int extraPassiveSkillLevel, int publicSkillLevel, int leaderSkillLevel, IEnumerable<EquipmentDB>? equipments, WeaponDB? weapon,
        GearDB? gear)
    {
        // An unknown character doesn't fail here: it gets AI id 0, which is below 1 and so leaves
        // the choice to the character's own.
        var hero = new HeroSetting(uniqueId, Characters.GetCharacterData(uniqueId) is { IsEmpty: false } row ? row.CharacterAIId : 0)
        {
            ServerId = serverId,
            Level = level,
            Grade = starGrade,
            Line = FormationLine.Students,
        };
        hero.EquipmentSettings.AddRange((equipments ?? [])
            .Select(item => new EquipmentSetting(item.ServerId, item.UniqueId, item.Level, item.Tier)));
        // No weapon counts as star grade 0 and no gear as tier 0, so the list is the one for a
        // character without those upgrades.
        var skills = Characters.GetCharacterSkillListData(uniqueId, weapon?.StarGrade ?? 0, gear?.Tier ?? 0, false);
        if (!skills.IsEmpty)
        {
            // Writes one level per skill group rather than ten: two groups fill slots 11 and 12,
            // and the rest read as 1. The record's level is taken as it is, without a cap.
            SetLevels(hero, SkillSlot.ExSkill01, skills.ExSkillGroupIdLength, exSkillLevel);
            SetLevels(hero, SkillSlot.Passive01, skills.PassiveSkillGroupIdLength, passiveSkillLevel);
            SetLevels(hero, SkillSlot.ExtraPassive01, skills.ExtraPassiveSkillGroupIdLength, extraPassiveSkillLevel);
            SetLevels(hero, SkillSlot.PublicSkill01, skills.PublicSkillGroupIdLength, publicSkillLevel);
            SetLevels(hero, SkillSlot.LeaderSkill01, skills.LeaderSkillGroupIdLength, leaderSkillLevel);
        }
        // Without a weapon the field keeps its default, whose id 0 makes IsValid false. Gear works
        // the same way.
        if (weapon is not null)
            hero.WeaponSetting = new WeaponSetting(weapon.UniqueId, weapon.StarGrade, weapon.Level);
        if (gear is not null)
            hero.GearSetting = new GearSetting(gear.UniqueId, gear.Tier, gear.Level);
        return hero;
    }

    public static HeroSetting Create(ArenaCharacterDB db)
    {
        var hero = Create(db.ServerId, db.UniqueId, db.StarGrade, db.Level, db.ExSkillLevel, db.PassiveSkillLevel,
            db.ExtraPassiveSkillLevel, db.PublicSkillLevel, db.LeaderSkillLevel, db.EquipmentDBs, db.WeaponDB, db.GearDB);
        hero.FavorRankInfo = db.FavorRankInfo;
        return hero;
    }

    public static HeroSetting CreateTSS(ArenaCharacterDB db)
    {
        var hero = Create(db);
        // Create has put the hero in the Students line without a place. Both values are
        // overwritten, so this must come after it.
        hero.Line = FormationLine.TSS;
        hero.LineIndex = 0;
        return hero;
    }
}
