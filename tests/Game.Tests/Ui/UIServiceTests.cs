/*
 * Checks the texts, colours, icons and reward lists that UIService makes for the screens. The
 * constructor pins ServerClock.Source to one instant and Dispose puts the earlier clock back,
 * because the clock is static and would leak into other tests. Table rows are written in memory by
 * the tests that need them and must be loaded before UIService is asked.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection("Static game data")]
public sealed class UIServiceTests : IDisposable
{
    /// <summary>
    /// Time left is measured from this instant: 1.23:59:00 counts as 1 day because the rest is cut
    /// off, while ten minutes and a span already past both give the under-an-hour text with a 1.
    /// </summary>
    private static readonly DateTime Now = new(2026, 3, 5, 12, 0, 0);
    private readonly TablesInMemory tables = new();
    /// <summary>
    /// Field initializers run before the constructor body, so this holds the clock as it was before
    /// the pinning.
    /// </summary>
    private readonly Func<DateTime> clock = ServerClock.Source;

    public UIServiceTests() => ServerClock.Source = () => Now;

    public void Dispose()
    {
        ServerClock.Source = clock;
        tables.Dispose();
    }

    private static ParcelInfo Parcel(ParcelType type, long id, long amount = 1) => new(type, id, amount);

    // Without a text table, a text is its key.
    [Theory]
    [InlineData("1.23:59:00", "1Time_Day")]
    [InlineData("23:59:00", "23Time_Hour")]
    [InlineData("00:10:00", "1Time_UnderHour")]
    [InlineData("-3.00:00:00", "1Time_UnderHour")]
    public void The_time_left_is_told_in_its_largest_whole_unit(string left, string expected) =>
        Assert.Equal(expected, UIService.GetRemainTimeMessage(Now + TimeSpan.Parse(left, null)));

    [Fact]
    public void Values_find_their_texts()
    {
        Assert.Equal(("UI_Raid_Hardcore", "UI_Raid_Filter_HardCore"),
            (UIService.GetRaidDifficultyText(Difficulty.Hardcore), UIService.GetRaidDifficultyFilterText(Difficulty.Hardcore)));
        // Too few colours only the owned count red, while enough colours the whole fraction
        // yellow. The last call shows the required amount, not the 11,999 owned.
        Assert.Equal(("[FF0000]3[-]/5", "[FFFF00]5/5", "[FF0000]12,000"),
            (UIService.SetStackCountMaterialApplyTextColor(3, 5), UIService.SetStackCountMaterialApplyTextColor(5, 5),
                UIService.SetRequierMaterialApplyTextColor(11999, 12000)));
        // The whole day is dropped, not turned into 24 hours.
        Assert.Equal("02:03:04", UIService.TimeSpanString(new TimeSpan(1, 2, 3, 4)));
        // Part seconds round up, so 44.2 reads 45.
        Assert.Equal("00:45", UIService.BattleTime(TimeSpan.FromSeconds(44.2)));
        Assert.Equal("UI_MESSAGE_NOT_ENOUGH_CURRENCY", UIService.GetNotEnoughMessage(false, false));
        Assert.Equal("Skill_Deck_EX", UIService.GetSkillTypeText(SkillSlot.ExSkill01));
        Assert.True(UIService.IsRemainExpirationTime(Now, Now));
    }

    [Fact]
    public void A_price_shows_its_icon_only_when_it_has_one()
    {
        tables.With("Currency", new { ID = 1L, CurrencyType = "Gold", SpriteName = "coin" }).Load<CurrencyData>();
        var sprite = new SceneObject("icon").AddComponent<Sprite>();
        UIService.SetParcelInfoCostSprite(sprite, new ParcelInfo(CurrencyTypes.Gold, 5));
        Assert.Equal(("coin", true), (sprite.SpriteName, sprite.Enabled));
        // Gem has no row, so the icon is only switched off and keeps the name left by the call
        // before; a parcel that is no currency clears the name as well.
        UIService.SetParcelInfoCostSprite(sprite, new ParcelInfo(CurrencyTypes.Gem, 5));
        Assert.Equal(("coin", false), (sprite.SpriteName, sprite.Enabled));
        UIService.SetParcelInfoCostSprite(sprite, Parcel(ParcelType.Equipment, 1));
        Assert.Equal(("", false), (sprite.SpriteName, sprite.Enabled));
    }

    [Fact]
    public void A_known_student_becomes_her_stones_and_a_new_one_is_revealed_once()
    {
        tables.WithConstants().With("Character",
            new { Id = 10L, TacticEntityType = "Student", SecretStoneItemId = 7L, SecretStoneItemAmount = 30 },
            new { Id = 11L, SquadType = "TSS" }).Load<CharacterData>();
        var result = new ParcelResultDB
        {
            DisplaySequence = [Parcel(ParcelType.Item, 3), Parcel(ParcelType.Character, 11), Parcel(ParcelType.Character, 10),
                Parcel(ParcelType.Currency, 5)],
            CharacterNewUniqueIds = [11],
        };
        var shown = UIService.ParcelResultDBToParcelInfos(result);
        Assert.Equal([10, 11, 5, 3], shown.Select(parcel => parcel.Key.Id));
        // Changes the list in place: student 10 is not among the new ids, so she becomes 30 of
        // item 7, and the list is put in order again.
        UIService.ConvertCharactersToStones(shown, result.CharacterNewUniqueIds);
        Assert.Equal([(ParcelType.Character, 11, 1), (ParcelType.Currency, 5, 1), (ParcelType.Item, 3, 1), (ParcelType.Item, 7, 30)],
            shown.Select(parcel => (parcel.Key.Type, parcel.Key.Id, parcel.Amount)));
        // Reveals keep the order of DisplaySequence and leave out the item and the currency; 11 is
        // told apart as a TSS by its squad type.
        Assert.Equal([new(ParcelType.TSS, 11, true), new(ParcelType.Character, 10, false)], UIService.GenerateRewardConfirmDatas(result)!);
        var twice = UIService.GenerateRewardConfirmDatas([Parcel(ParcelType.Character, 10)],
            [Parcel(ParcelType.Character, 10), Parcel(ParcelType.Character, 10)]);
        // Only the first of two equal characters counts as new.
        Assert.Equal([true, false], twice.Select(reveal => reveal.isNew));
    }
}
