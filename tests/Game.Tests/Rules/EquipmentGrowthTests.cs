/*
 * Checks how equipment grows, what may be fed to it and which slot takes it, by calling the static
 * methods of EquipmentDBService with pieces built in memory. The constructor fills the tables with
 * small rows first and loads the data classes after that, since the rules look up levels, feed
 * values and slots there. xUnit makes a new instance for each case, so the rows are built and
 * disposed again around every one. The shared collection keeps these tests from running beside
 * others that use the same static data.
 */
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

/// <summary>
/// A hat of three levels that need 100, 200 and 300; hats give 60 and to hats 90 more, gloves 60, a stone is not for sale.
/// </summary>
[Collection("Static game data")]
public sealed class EquipmentGrowthTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public EquipmentGrowthTests()
    {
        // Growth costs 4 gold per point of experience, and the second slot opens at level 15; the
        // slot cases below stand on both sides of that level.
        tables.LoadConstants(new { EquipmentLvUpCoefficient = 4, EquipmentSlotOpenLevel = new[] { 1, 15 } });
        tables.With("Equipment", new
        {
            Id = 1000L,
            EquipmentCategory = EquipmentCategory.Hat,
            MaxLevel = 3,
            Wear = true,
            NextTierEquipment = 1001L
        }, new { Id = 2000L, EquipmentCategory = EquipmentCategory.Gloves, MaxLevel = 3, Wear = true });
        tables.With("EquipmentLevel", Level(1, 100), Level(2, 200), Level(3, 300));
        // The third row is the stone: its feed values equal the others', so only the Invalid
        // currency can be the reason that it is refused.
        tables.With("EquipmentStat", Feed(1000, EquipmentCategory.Hat, CurrencyTypes.Gold),
            Feed(2000, EquipmentCategory.Gloves, CurrencyTypes.Gold), Feed(3000, EquipmentCategory.Hat, CurrencyTypes.Invalid));
        tables.With("ObstacleFireLineCheck", new { });
        tables.With("Character", new { Id = 10001L, EquipmentSlot = new[] { EquipmentCategory.Hat, EquipmentCategory.Gloves } });
        tables.Load<EquipmentItemData>();
        tables.Load<CharacterData>();
    }

    public void Dispose() => tables.Dispose();

    private static object Level(int level, long exp) => new { Level = level, TierLevelExp = new[] { exp } };

    /// <summary>
    /// The 90 come on top of the 60 when the fed piece has the category of the growing one: a hat
    /// gives a hat 150, gloves give it 60.
    /// </summary>
    private static object Feed(long id, EquipmentCategory category, CurrencyTypes currency) =>
        new
        {
            EquipmentId = id,
            EquipmentCategory = category,
            LevelUpFeedExp = 60L,
            LevelUpFeedAddExp = 90L,
            LevelUpFeedCostCurrency = currency
        };

    private static EquipmentDB Piece(long serverId, long id, long count = 1, int level = 1, long exp = 0, long wornBy = 0,
        bool locked = false) =>
        new()
        {
            ServerId = serverId,
            UniqueId = id,
            StackCount = count,
            Level = level,
            Exp = exp,
            BoundCharacterServerId = wornBy,
            IsLocked = locked
        };

    /// <summary>
    /// What a level needs is taken off before the next begins: 350 pay 100 and 200, reach level 3
    /// and leave 50 over. At the highest level nothing is stored, so the 300 of level 3 are never
    /// asked for. ApplyExpFeed has to end where the calculation said.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 0, 1, 0, 0)]
    [InlineData(1, 30, 69, 1, 99, 0)]
    [InlineData(1, 30, 70, 2, 0, 0)]
    [InlineData(1, 0, 299, 2, 199, 0)]
    [InlineData(1, 0, 300, 3, 0, 0)]
    [InlineData(1, 0, 350, 3, 0, 50)]
    [InlineData(3, 0, 40, 3, 0, 40)]
    public void Levels_take_what_they_need(int level, long exp, long plus, int finalLevel, long finalExp, long over)
    {
        var hat = Piece(1, 1000, level: level, exp: exp);
        Assert.True(EquipmentDBService.TryGetCalcLevelAndExpAfterFeedExp(hat, plus, out var newLevel, out var newExp, out var left));
        Assert.Equal((finalLevel, finalExp, over), (newLevel, newExp, left));
        EquipmentDBService.ApplyExpFeed(hat, plus);
        Assert.Equal((finalLevel, finalExp), (hat.Level, hat.Exp));
    }

    [Fact]
    public void The_way_to_the_highest_level_is_known()
    {
        // 70 are missing to level 2 and 200 more to level 3, which makes 270, and 270 * 4 = 1080
        // gold.
        Assert.True(EquipmentDBService.TryGetRequierdExpCurToMaxLevel(Piece(1, 1000, exp: 30), out var need));
        Assert.Equal(270, need);
        Assert.Equal(1080, EquipmentDBService.LevelUpCurrencyRequired(need));
    }

    /// <summary>
    /// Two hats give 2 * (60 + 90) = 300. A null stands for a refusal, which also has to leave the
    /// gain at 0. The growing hat is a stack of 5 and still can't feed itself.
    /// </summary>
    [Theory]
    [InlineData(2, 2, "2 hats", 300)]
    [InlineData(3, 2, "2 gloves", 120)]
    [InlineData(2, 4, "more than the stack", null)]
    [InlineData(2, 0, "none", null)]
    [InlineData(2, -5, "a negative count", null)]
    [InlineData(1, 1, "the hat that grows", null)]
    [InlineData(4, 1, "a worn one", null)]
    [InlineData(5, 1, "a locked one", null)]
    [InlineData(6, 1, "one that can't be fed", null)]
    [InlineData(9, 1, "a foreign one", null)]
    public void Only_free_pieces_can_be_fed(long serverId, long count, string what, int? exp)
    {
        EquipmentDB[] owned = [Piece(1, 1000, 5), Piece(2, 1000, 3), Piece(3, 2000, 3), Piece(4, 1000, wornBy: 8),
            Piece(5, 1000, locked: true), Piece(6, 3000)];
        var fed = EquipmentDBService.TryGetConsumeExpSumAndOtherInfo(owned[0], owned, new() { [serverId] = count }, out var gain, out _,
            out _);
        Assert.True(fed == exp.HasValue && gain == (exp ?? 0), what);
    }

    [Fact]
    public void Two_stacks_of_one_piece_are_added_up()
    {
        EquipmentDB[] owned = [Piece(1, 1000), Piece(2, 2000, 3), Piece(3, 2000, 3)];
        Assert.True(EquipmentDBService.TryGetConsumeExpSumAndOtherInfo(owned[0], owned, new() { [2] = 2, [3] = 1 }, out var gain,
            out var counts, out _));
        // Both stacks are gloves, so the gain is 3 * 60 = 180, and the counts are kept by the
        // piece's UniqueId, not by its ServerId.
        Assert.Equal((180, 3), (gain, counts![2000]));
        // The same two gloves pass at 149 and are refused at 150, which pins the limit to a single
        // point.
        Assert.True(EquipmentDBService.IsValidConsumeRequest(149, new() { [2] = 2 }, owned));
        Assert.False(EquipmentDBService.IsValidConsumeRequest(150, new() { [2] = 2 }, owned));
    }

    /// <summary>
    /// Slots count from 0, and the character's row wants a hat in slot 0 and gloves in slot 1. The
    /// tried piece has ServerId 7, so a slot that holds 7 already holds this very piece and still
    /// fits, while 6 is another one and blocks it.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 1000, 0, true, "a hat on the head")]
    [InlineData(1, 1, 2000, 0, false, "the slot is still closed")]
    [InlineData(15, 1, 1000, 0, false, "a hat is no glove")]
    [InlineData(15, 1, 2000, 7, true, "the piece that is already there")]
    [InlineData(15, 1, 2000, 6, false, "another piece is there")]
    [InlineData(99, 2, 2000, 0, false, "there is no such slot")]
    public void Slots_open_by_level_and_take_their_kind(int level, int slot, long piece, long worn, bool fits, string why)
    {
        List<long> slots = [0, worn];
        Assert.True(fits == EquipmentDBService.CanEquip(new CharacterDB { UniqueId = 10001, Level = level, EquipmentServerIds = slots },
            slot, Piece(7, piece)), why);
    }
}
