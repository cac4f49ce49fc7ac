/*
 * Checks how characters, their weapons, stars and skills grow, and which teams may be saved. Each
 * test registers the rows it needs, loads the data classes that read them and then calls
 * WeaponDBService, CharacterDBService or EchelonDBService with objects made on the spot.
 * LoadCharacters is shared by the tests that need character rows and has to come after these are
 * registered. The amounts are chosen so that a sum shows which rows went into it.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class GrowthRuleTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private void LoadCharacters()
    {
        // CharacterData is loaded with one empty row in this table; the tests of equipment prepare
        // it in the same way.
        tables.With("ObstacleFireLineCheck", new { });
        tables.Load<CharacterData>();
    }

    /// <summary>Levels need 100, 200, 300, 400; the first star ends at level 2, the second at level 3.</summary>
    [Theory]
    [InlineData(1, 1, 0, 99, 1, 99, 0)]
    [InlineData(1, 1, 0, 100, 2, 0, 0)]
    [InlineData(1, 1, 0, 299, 2, 199, 0)]
    [InlineData(1, 1, 0, 350, 2, 199, 51)]
    [InlineData(1, 2, 150, 50, 2, 150, 50)]
    [InlineData(2, 2, 150, 50, 3, 0, 0)]
    [InlineData(7, 3, 250, 50, 3, 250, 50)]
    public void A_weapon_grows_to_its_stars_cap(int star, int level, long exp, long plus, int finalLevel, long finalExp, long over)
    {
        // MaxLevel is read by star: the first star ends at 2, the second at 3. Star 7 has no
        // entry, so that weapon takes nothing and gives all 50 back.
        tables.With("CharacterWeapon",
            new { Id = 1L, MaxLevel = new[] { 2, 3 }, RecipeId = new[] { 5L, 0L }, Unlock = new[] { true, true } })
            .With("CharacterWeaponLevel", new { Level = 1, Exp = 100L, TotalExp = 100L }, new { Level = 2, Exp = 200L, TotalExp = 300L },
                new { Level = 3, Exp = 300L, TotalExp = 600L });
        tables.Load<WeaponData>();
        var weapon = new WeaponDB { UniqueId = 1, StarGrade = star, Level = level, Exp = exp };

        // A weapon that reaches its cap on the way is filled to one point below the next level: of
        // 350, 100 pay for level 2, 199 stay and 51 are left over. One that already stands at the
        // cap takes nothing, so 150 stays 150 and the 50 come back. With the second star the same
        // 50 complete the 200 and lead to level 3.
        WeaponDBService.GetLevelAndExpAfterFeed(weapon, plus, out var newLevel, out var newExp, out var left);
        Assert.Equal((finalLevel, finalExp, over), (newLevel, newExp, left));
        WeaponDBService.ApplyExpFeed(weapon, plus);
        Assert.Equal((finalLevel, finalExp), (weapon.Level, weapon.Exp));
    }

    [Fact]
    public void A_weapon_gets_more_from_its_own_kind_of_parts()
    {
        // Growth values are parts of 10000, so an AR gets one and a half times the experience from
        // kind A and the plain amount from kind B.
        tables.With("Character", new { Id = 1L, WeaponType = WeaponType.AR })
            .With("CharacterWeaponExpBonus", new { WeaponType = WeaponType.AR, WeaponExpGrowthA = 15000, WeaponExpGrowthB = 10000 })
            .With("Equipment", new { Id = 11L, EquipmentCategory = EquipmentCategory.WeaponExpGrowthA },
                new { Id = 21L, EquipmentCategory = EquipmentCategory.WeaponExpGrowthB })
            .With("EquipmentStat", new { EquipmentId = 11L, LevelUpFeedExp = 7L }, new { EquipmentId = 21L, LevelUpFeedExp = 7L });
        LoadCharacters();
        tables.Load<WeaponData>();
        tables.Load<EquipmentItemData>();
        var weapon = new WeaponDB { UniqueId = 1 };
        // Three parts of kind A give 3 * 7 * 1.5 = 31.5, cut to 31. Cutting each part on its own
        // would give only 30, so the rounding has to come after the count.
        Assert.Equal(31 + 7, WeaponDBService.GetTotalExpFromConsumedEquipments(weapon, new() { [11] = 3, [21] = 1 }));
        // One negative count makes the whole sum 0; the three good parts beside it don't count
        // either.
        Assert.Equal(0, WeaponDBService.GetTotalExpFromConsumedEquipments(weapon, new() { [11] = 3, [21] = -5 }));
        // One part of kind A is worth 10.5. It is accepted at 9 and refused at 10, and a part
        // without a row is refused even at 1.
        Assert.True(WeaponDBService.IsValidConsumeRequest(9, weapon, new() { [11] = 1 }));
        Assert.False(WeaponDBService.IsValidConsumeRequest(10, weapon, new() { [11] = 1 }));
        Assert.False(WeaponDBService.IsValidConsumeRequest(1, weapon, new() { [99] = 1 }));
    }

    [Fact]
    public void Pieces_are_counted_to_the_last_star()
    {
        static object Price(long id, int pieces) =>
            new
            {
                Id = id,
                IngredientParcelType = new[] { ParcelType.Item },
                IngredientId = new[] { 1L },
                IngredientAmount = new[] { pieces }
            };
        // RecipeId is read by the star one starts from: entry 0 pays the way from star 1 to 2. The
        // prices 1, 10, 100, 1000 and 10000 leave a digit of their own in the sum, so a recipe too
        // many or too few is seen at once.
        tables.With("Character", new { Id = 1L, DefaultStarGrade = 2, MaxStarGrade = 4 })
            .With("CharacterTranscendence",
                new { CharacterId = 1L, RecipeId = new[] { 11L, 12L, 13L, 0L }, MaxFavorLevel = new[] { 10, 10, 20, 20 } })
            .With("CharacterWeapon", new
            {
                Id = 1L,
                RecipeId = new[] { 21L, 22L, 23L, 24L },
                MaxLevel = new[] { 10, 20, 30, 40 },
                Unlock = new[] { true, true, true, false }
            })
            .With("Item", new { Id = 1L }).With("Recipe", new { Id = 1L, RecipeIngredientId = 31L })
            .With("RecipeIngredient", Price(11, 1), Price(12, 10), Price(13, 100), Price(21, 1000), Price(22, 10000), Price(23, 5),
                Price(24, 5), Price(31, 7));
        LoadCharacters();
        tables.Load<WeaponData>();
        tables.Load<ItemData>();
        tables.Load<RecipeData>();
        // From star 2 to 4 the recipes 12 and 13 are paid, 10 + 100; recipe 11 lies behind
        // already.
        Assert.Equal(110, CharacterDBService.CalcRemainDoviruCountForCharacterMaxGrade(2, 1));
        // Only three stars of the weapon are unlocked, so the way from star 1 ends at 3 and costs
        // 1000 + 10000. Recipe 23 would lead to the locked fourth and is left out.
        Assert.Equal(11000, CharacterDBService.CalcRemainDoviruCountForWeaponMaxGrade(1, 1));
        // The 7 are the price of recipe 1, which comes on top of the stars of character and weapon
        // when the first argument is false.
        Assert.Equal(110 + 11000 + 7, CharacterDBService.CalcRemainDoviruCountForMaxGrade(false, 1, 2, 1));
        Assert.Equal(0, CharacterDBService.CalcRemainDoviruCountForMaxGrade(true, 1, 4, 4));
        // From star 3 the next recipe is 13 and leads to star 4. A grade of 5 lies above the
        // highest star and past the recipes, and is answered with false, not with an exception.
        Assert.True(CharacterDBService.TryGetTranscendenceRecipeIdAndStarGrade(new CharacterDB { UniqueId = 1, StarGrade = 3 },
            out var recipe, out var grade));
        Assert.Equal((13, 4), (recipe, grade));
        Assert.False(CharacterDBService.TryGetTranscendenceRecipeIdAndStarGrade(new CharacterDB { UniqueId = 1, StarGrade = 5 }, out _,
            out _));
    }

    [Fact]
    public void Several_steps_of_a_skill_are_paid_together()
    {
        // A row holds the material for leaving its level, so the last one has none, while
        // RequireCharacterLevel is asked for reaching it: 10, 20 and 30.
        static object Step(long id, int level, long material) =>
            new { Id = id, GroupId = "Ren_Ex", Level = level, RequireLevelUpMaterial = material, RequireCharacterLevel = 10 * level };
        static object Price(long id, int pieces) =>
            new
            {
                Id = id,
                IngredientParcelType = new[] { ParcelType.Item },
                IngredientId = new[] { 7L },
                IngredientAmount = new[] { pieces }
            };
        tables.With("CharacterSkillList", new { CharacterId = 1L, ExSkillGroupId = new[] { "Ren_Ex" } })
            .With("CharacterTranscendence", new { CharacterId = 1L })
            .With("Skill", Step(1, 1, 11), Step(2, 2, 12), Step(3, 3, 0)).With("RecipeIngredient", Price(11, 3), Price(12, 4))
            .With("Item", new { Id = 7L });
        LoadCharacters();
        tables.Load<ItemData>();
        tables.Load<RecipeData>();
        tables.Load<SkillData>();
        var ren = new CharacterDB { UniqueId = 1, Level = 30, ExSkillLevel = 1 };
        // The way from 1 to 3 costs the materials of rows 1 and 2. Both ask for item 7, so they
        // are merged into one entry of 3 + 4 = 7.
        Assert.Equal(7, CharacterDBService.GetSkillLevelUpMaterialParcelInfos(ren, SkillSlot.ExSkill01, 3)!.ItemDBs.Single().StackCount);
        ren.Level = 29;
        // Level 3 of the skill needs a character of level 30. At 29 the whole request gets null,
        // though the step to level 2 alone would be allowed.
        Assert.Null(CharacterDBService.GetSkillLevelUpMaterialParcelInfos(ren, SkillSlot.ExSkill01, 3));
        // The slots ExSkill01 and ExSkill03 share one stored level. A normal attack has none to
        // store: setting 9 changes nothing and it is still read as 1.
        CharacterDBService.SetSkillLevel(ren, SkillSlot.ExSkill03, 3);
        CharacterDBService.SetSkillLevel(ren, SkillSlot.NormalAttack01, 9);
        Assert.Equal((3, 1), (ren.ExSkillLevel, CharacterDBService.GetSkillLevel(ren, SkillSlot.NormalAttack01)));
    }

    /// <summary>
    /// The numbers are ServerIds: 1 is a main character, 2 a supporter, 0 an empty place and 1009
    /// is owned by nobody here. Team numbers run from 1 to the AdventureEchelonCount of 4, so 0 and
    /// 5 stand just outside.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 2, 0, 1, WebAPIErrorCode.None, "one of each in her place")]
    [InlineData(1, 1, 0, 0, 1, WebAPIErrorCode.EchelonAssignCharacterOnOtherEchelon, "the same one twice")]
    [InlineData(2, 0, 0, 0, 1, WebAPIErrorCode.EchelonTypeNotAcceptable, "a supporter in front")]
    [InlineData(1, 0, 1009, 0, 1, WebAPIErrorCode.EchelonTypeNotAcceptable, "a foreign one")]
    [InlineData(1, 0, 0, 2, 1, WebAPIErrorCode.EchelonTypeNotAcceptable, "a character as support vehicle")]
    [InlineData(1, 0, 0, 0, 0, WebAPIErrorCode.EchelonNotFound, "numbers begin at 1")]
    [InlineData(1, 0, 0, 0, 5, WebAPIErrorCode.EchelonNotFound, "there are four")]
    [InlineData(0, 0, 0, 0, 1, WebAPIErrorCode.None, "an empty one")]
    public void Only_an_orderly_team_is_saved(long first, long second, long support, long vehicle, long number, WebAPIErrorCode expected,
        string why)
    {
        tables.WithConstants().With("ConstStrategy", new { AdventureEchelonCount = 4 }).Load<ConstData>();
        tables.With("Character", new { Id = 101L, SquadType = SquadType.Main }, new { Id = 102L, SquadType = SquadType.Support },
            new { Id = 103L, SquadType = SquadType.TSS });
        LoadCharacters();
        CharacterDB[] owned = [new() { ServerId = 1, UniqueId = 101 }, new() { ServerId = 2, UniqueId = 102 },
            new() { ServerId = 3, UniqueId = 103 }];
        var team = new EchelonDB(7)
        {
            EchelonType = EchelonType.Adventure,
            EchelonNumber = number,
            LeaderServerId = first,
            TSSServerId = vehicle
        };
        // Filling the places succeeds even with the same character twice or a foreign one; such
        // teams are only refused by the check that follows.
        Assert.True(team.TryResetMain([first, second, 0, 0]) && team.TryResetSupport([support, 0]));
        Assert.True(expected == EchelonDBService.CheckSaveEchelonRequestValidity(team, owned), why);
    }

    [Fact]
    public void A_team_is_refused_when_it_breaks_a_rule()
    {
        // Of the four cases only the first is refused: the third list holds all of the first and
        // nothing of the second. It passes when one of the first is missing, when one of the
        // second is there, or when the first list is empty.
        Assert.False(EchelonDBService.ContainValidEchelonConstraintList([1, 2], [3], [1, 2]));
        Assert.True(EchelonDBService.ContainValidEchelonConstraintList([1, 2], [3], [1]));
        Assert.True(EchelonDBService.ContainValidEchelonConstraintList([1, 2], [2], [1, 2]));
        Assert.True(EchelonDBService.ContainValidEchelonConstraintList([], [3], [1]));
    }
}
