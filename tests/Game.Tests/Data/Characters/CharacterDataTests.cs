/*
 * Checks how the character, weapon and gear accessors pick, add up and limit what their tables
 * hold. A test puts anonymous rows into the in-memory tables, loads an accessor from them and
 * compares its answers with numbers worked out from those rows. Rows must go in before the load
 * that reads them. The fields are made anew for each test, but the accessors and the validator's
 * sink are static, so Dispose has to clear both, and the shared collection keeps these tests from
 * running beside others that use the same state.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class CharacterDataTests : IDisposable
{
    private readonly TablesInMemory tables = new TablesInMemory().WithConstants();
    private readonly List<string> findings = [];

    /// <summary>
    /// The sink is static and would go on adding lines to this test's list after the test has
    /// ended, so it is reset along with the tables.
    /// </summary>
    public void Dispose()
    {
        DataValidator.Sink = null;
        tables.Dispose();
    }

    private static object Student(long id, int personality = 0, string school = "None", string step = "Release") => new
    {
        Id = id,
        SpawnTemplateId = (uint)id,
        TacticEntityType = "Student",
        SquadType = "Main",
        IsPlayableCharacter = true,
        ProductionStep = step,
        PersonalityId = (long)personality,
        School = school,
        WeaponType = "SG",
        Club = "Chess",
        TacticRole = "Tanker",
        ExternalBTId = -1L,
    };

    [Theory]
    [InlineData(2, 1, 21)]
    [InlineData(1, 9, 10)]
    [InlineData(0, 9, 2)]
    [InlineData(0, 1, 0)]
    [InlineData(-1, 9, 0)]
    public void A_better_weapon_counts_more_than_better_gear(int weapon, int gear, long expected)
    {
        // Builds a row whose skill text is a number, so that the test can tell by parsing it which
        // row was chosen.
        static object List(int weapon, int gear, string skill) =>
            new
            {
                CharacterId = 7L,
                MinimumGradeCharacterWeapon = weapon,
                MinimumTierCharacterGear = gear,
                NormalSkillGroupId = new[] { skill }
            };
        // A row fits when neither of its minimums is above what was asked, and the highest weapon
        // minimum then wins before gear is looked at. Weapon 1 with gear 9 fits both (0, 2) and
        // (1, 0) and gives 10. Of two equal rows the first is kept; "later" would make the parse
        // fail. Weapon 0 with gear 1 fits no row, so the result is empty and read as 0.
        tables.With("CharacterSkillList", List(0, 2, "2"), List(1, 0, "10"), List(2, 1, "21"), List(1, 0, "later"));
        var row = tables.Load<CharacterData>().GetCharacterSkillListData(7, weapon, gear, false);
        Assert.Equal(expected, row.IsEmpty ? 0 : long.Parse(row.NormalSkillGroupId(0)));
    }

    [Fact]
    public void Growth_counts_levels_and_star_grades()
    {
        // Levels 1 to 4 cost 10, 20, 30 and 40. The recipe list has a zero in its third place, and
        // the highest star grade comes out as 3, not 4.
        tables.With("CharacterLevel", [.. Enumerable.Range(1, 4).Select(level => new { Level = level, Exp = level * 10L })])
            .With("CharacterTranscendence",
                new { CharacterId = 1L, RecipeId = new[] { 5L, 6L, 0L, 7L }, MaxFavorLevel = new[] { 10L, 20L } });
        var characters = tables.Load<CharacterData>();
        Assert.Equal((3, 4), (characters.MaxStarGrade, characters.GetCharacterMaxLevel()));
        // Going from level 2 with 3 points to level 4 with 4 adds the costs of levels 2 and 3,
        // then 4 - 3, which makes 51. When the target level is the lower one no level cost is
        // added or taken away, and just the difference of the points, 1, remains.
        Assert.Equal((20 + 30 + 4 - 3, 4 - 3), (characters.GetExpDiff(2, 3, 4, 4), characters.GetExpDiff(4, 3, 2, 4)));
        // Grades count from 1, so grade 1 reads the first entry. Grade 0 and a grade past the end
        // of the list give 0 instead of throwing.
        Assert.Equal([0, 10, 20, 0], Enumerable.Range(0, 4).Select(grade => characters.GetMaxFavorLevel(1, grade)));
    }

    [Fact]
    public void Damage_rates_of_one_pair_add_up()
    {
        static object Factor(long rate, string attribute) =>
            new
            {
                DamageFactorGroupId = "Raid",
                BulletType = "Pierce",
                ArmorType = "HeavyArmor",
                DamageRate = rate,
                DamageAttribute = attribute,
                MaxDamageRate = rate
            };
        // Two rows for the same group, bullet and armor are merged: the rates add up to 300 + 200
        // = 500, while the attribute and the maximum of 200 are those of the second row.
        tables.With("BulletArmorDamageFactor", Factor(300, "Resist"), Factor(200, "Weak"));
        var characters = tables.Load<CharacterData>();
        Assert.Equal(new BulletArmorFactor(500, DamageAttribute.Weak, 0, 200, false),
            characters.GetBulletArmorDamageRate("Raid", BulletType.Pierce, ArmorType.HeavyArmor));
        // A pair without a row falls back to the default factor, and a null group name is accepted
        // and gives a rate of 10000.
        Assert.Equal(BulletArmorFactor.Default, characters.GetBulletArmorDamageRate("Raid", BulletType.Pierce, ArmorType.LightArmor));
        Assert.Equal(10000, characters.GetBulletArmorDamageRate(null, BulletType.Pierce, ArmorType.HeavyArmor).DamageRate);
    }

    [Fact]
    public void Lists_of_characters_allow_and_forbid()
    {
        // School, club, weapon and role are the same in each constraint. Of the students below
        // just number 4 matches one of them, through its school, so it tells whether these fields
        // are used besides the ids.
        static object Constraint(long group, bool white, params long[] ids) =>
            new
            {
                GroupId = group,
                IsWhiteList = white,
                CharacterId = ids,
                School = "Aldermoor",
                Club = "Tea",
                WeaponType = "MG",
                Role = "Healer"
            };
        tables.With("Character", Student(1), Student(2), Student(3), Student(4, school: "Aldermoor"), Student(5, step: "ToDo"))
            .With("EchelonConstraint", Constraint(1, true, 1), Constraint(1, true, 2, 5), Constraint(1, false, 2), Constraint(2, false, 3));
        var characters = tables.Load<CharacterData>();
        // The ids are sorted before comparing, so the order in which they are returned is not part
        // of the rule.
        Assert.Equal([1], characters.GetAvailableEchelonConstraintCharacterIds(1).Order());
        Assert.Equal([1, 2], characters.GetAvailableEchelonConstraintCharacterIds(2).Order());
        Assert.Equal([1, 2, 3, 4], characters.GetAvailableEchelonConstraintCharacterIds(3).Order());
    }

    [Fact]
    public void The_checks_name_what_a_character_lacks()
    {
        // Character 1 has no profile text, character 2 is a boss without an ExternalBTId, and
        // character 3 is a hallucination that has one although its kind may not. The TacticSkip
        // rows leave a gap at 3.
        tables.With("Character", Student(1), new { Id = 2L, TacticEntityType = "Boss", ExternalBTId = -1L },
            new { Id = 3L, TacticEntityType = "Hallucination", ExternalBTId = 8L })
            .With("CharacterStat", new { CharacterId = 1L }, new { CharacterId = 2L }, new { CharacterId = 3L })
            .With("CharacterTranscendence", new { CharacterId = 1L }).With("BossExternalBT", new { ExternalBTId = 8L })
            .With("TacticSkip", new { LevelDiff = 1 }, new { LevelDiff = 2 }, new { LevelDiff = 4 });
        var characters = tables.Load<CharacterData>();
        DataValidator.Sink = (_, line) => findings.Add(line);
        // The result is true even though faults are found; they are told through the sink alone,
        // and their wording and order are compared exactly.
        Assert.True(characters.ValidateExcel());
        Assert.Equal(["LocalizeCharProfileExcel LocalizeCharProfile CharacterId: 1 is InvalidData",
            "not exists in LocalizeCharProfileExcel, Character Id key not found. key = 1",
            "캐릭터 id 2 : Boss는 ExternalBTId 값이 있어야 합니다", "캐릭터 id 3 : Hallucination 캐릭터는 BT를 사용할 수 없습니다",
            "TacticSkip table has empty value at 3 in range 1 - 4"], findings);
    }

    [Fact]
    public void Weapons_and_gear_grow_by_their_tables()
    {
        // Grade 2 reads the second MaxLevel entry, 40, and grade 3 lies past the list and gives 0.
        // The true after the gap in Unlock does not raise the highest star grade above 2.
        tables.With("CharacterWeapon",
            new { Id = 1L, Unlock = new[] { true, true, false, true }, RecipeId = new[] { 11L, 12L }, MaxLevel = new[] { 30L, 40L } })
            .With("CharacterWeaponLevel",
                [.. Enumerable.Range(1, 3).Select(level => new { Level = level, Exp = 100L, TotalExp = level * 100L })])
            .With("CharacterWeaponExpBonus", new { WeaponType = "SG", WeaponExpGrowthA = 1, WeaponExpGrowthB = 3, WeaponExpGrowthC = 3 })
            .With("CharacterGear", new { Id = 5L, CharacterId = 1L, Tier = 1L },
                new
                {
                    Id = 6L,
                    CharacterId = 1L,
                    Tier = 2L,
                    StatType = new[] { "MaxHP_Base" },
                    MinStatValue = new[] { 7L },
                    MaxStatValue = new[] { 9L }
                })
            .With("CharacterGearLevel", new { Level = 1L, TierLevelExp = new[] { 10L, 10L } },
                new { Level = 2L, TierLevelExp = new[] { 0L, 10L } });
        var weapons = tables.Load<WeaponData>();
        Assert.Equal((2, 40, 0), (weapons.MaxStarGrade, weapons.GetMaxLevelByStarGrade(1, 2), weapons.GetMaxLevelByStarGrade(1, 3)));
        // A total that exactly equals a level's TotalExp has completed that level: 200 is the
        // total of level 2, so the result is level 3 with nothing left over.
        weapons.GetLevelAndExpFromTotalExp(200, out var level, out var exp);
        Assert.Equal((3, 0), (level, exp));
        Assert.Equal([0, 100, 0], new[] { 0, 3, 4 }.Select(known => weapons.GetRequiredExpToLevelUp(known)));
        // B and C tie at 3, and the earlier of them is taken.
        Assert.Equal(EquipmentCategory.WeaponExpGrowthB, weapons.GetBonusCategoryWeaponType(WeaponType.SG));
        Assert.False(weapons.TryGetTranscendenceRecipeId(1, 0, out _));

        var gear = tables.Load<GearData>();
        // A tier's highest level is one more than the number of its non-zero costs: tier 1 has one
        // cost and reaches 2, tier 2 has two and reaches 3. Tier 3 has no column and gives 0.
        Assert.Equal([2, 3, 0], new[] { 1, 2, 3 }.Select(tier => gear.GetMaxLevelByStarGrade(tier)));
        Assert.True(gear.TryGetGearOptionDatasByCharacterId(1, out var options));
        // Gear without stats still yields an option, with None and 0, so both gear rows of the
        // character appear.
        Assert.Equal([(5, EquipmentOptionType.None, 0), (6, EquipmentOptionType.MaxHP_Base, 9)],
            options!.Select(option => (option.Id, option.StatType, option.MaxStatValue)));
    }
}
