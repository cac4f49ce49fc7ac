/*
 * Checks which dialog lines a character may say: by season, on the player's birthday, without
 * repeating the last group, and during an event. Rows go into in-memory tables,
 * CharacterDialogData is loaded from them, and each test reads back group ids to see which row was
 * chosen. The birthday is held on the account singleton, not in the tables, so Dispose has to
 * reset it as well.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class CharacterDialogTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose()
    {
        // The account outlives the test, and a birthday left on it would put birthday lines first
        // in later tests.
        ZorvAccount.Instance.AccountInfo.BirthDay = default;
        tables.Dispose();
    }

    private static object Line(long group, string condition = "Idle", string anniversary = "None", string start = "", string end = "") =>
        new
        {
            CharacterId = 7L,
            GroupId = group,
            DialogCategory = "Cafe",
            DialogCondition = condition,
            Anniversary = anniversary,
            StartDate = start,
            EndDate = end
        };

    [Theory]
    [InlineData("12/20", "1/5", "2024-01-02", true, "the season runs across the year")]
    [InlineData("12/20", "1/5", "2024-12-25", true, "its first half")]
    [InlineData("12/20", "1/5", "2024-01-10", false, "after it")]
    [InlineData("2/20", "2/29", "2023-02-28", true, "the leap day ends a season in every year")]
    [InlineData("2/20", "2/29", "2023-03-01", false, "and not a day later")]
    [InlineData("", "3/1", "2023-02-01", false, "half a season is none")]
    public void Lines_have_a_season(string start, string end, string today, bool expected, string why)
    {
        tables.With("CharacterDialog", Line(1, start: start, end: end));
        // The line must come back in or out of season, since the test can run on any day. The
        // season is judged separately below, against the date passed in.
        var line = tables.Load<CharacterDialogData>().GetDialogList(DialogCategory.Cafe, 7, DialogCondition.Idle, 0)![0];
        Assert.True(expected == CharacterDialogData.CheckSeasonDate(line, true, DateTime.Parse(today)), why);
    }

    [Fact]
    public void A_birthday_comes_first_and_only_on_its_day()
    {
        // Group 20 has two birthday rows and must still show up as one entry. Groups 40 and 50
        // belong to another condition, so they must stay out of the idle list.
        tables.With("CharacterDialog", Line(10), Line(20, anniversary: "UserBDay"), Line(30), Line(20, anniversary: "UserBDay"),
            Line(40, "Enter", "UserBDay"), Line(50, "Enter"));
        var dialogs = tables.Load<CharacterDialogData>();
        long[] Groups() => [.. dialogs.GetAllIdleDialogList(DialogCategory.Cafe, 7)!.Select(group => group[0].GroupId)];
        Assert.Equal([10, 30], Groups());
        // Going back twenty years keeps the month and day, so this shows that the year of birth
        // plays no part.
        ZorvAccount.Instance.AccountInfo.BirthDay = DateTime.Today.AddYears(-20);
        Assert.Equal([20, 10, 30], Groups());
        // Group 40 is passed as the one just said and group 50 is free, yet 40 comes again: a
        // birthday line goes before the rule against repeats.
        Assert.Equal(40, dialogs.GetDialogList(DialogCategory.Cafe, 7, DialogCondition.Enter, 40)![0].GroupId);
    }

    [Fact]
    public void What_was_just_said_is_not_said_again_while_there_is_more()
    {
        tables.With("CharacterDialog", Line(10), Line(20), Line(30), Line(60, "Exit"));
        var dialogs = tables.Load<CharacterDialogData>();
        // The pick is random, so sixty draws make it next to certain that both 10 and 30 turn up,
        // while 20, passed as the last group, must not.
        var played = Enumerable.Range(0, 60)
            .Select(_ => dialogs.GetDialogList(DialogCategory.Cafe, 7, DialogCondition.Idle, 20)![0].GroupId).Distinct().Order();
        Assert.Equal([10, 30], played);
        // Exit has a single group, so it is repeated rather than leaving the character silent.
        Assert.Equal(60, dialogs.GetDialogList(DialogCategory.Cafe, 7, DialogCondition.Exit, 60)![0].GroupId);
        Assert.Null(dialogs.GetDialogList(DialogCategory.Cafe, 8, DialogCondition.Idle, 0));
    }

    [Theory]
    [InlineData(5, 3, 1)]
    [InlineData(5, 4, 2)]
    [InlineData(6, 3, 3)]
    [InlineData(6, 4, 4)]
    public void An_event_without_lines_of_its_own_uses_the_common_ones(long eventId, long day, long group)
    {
        static object Event(long group, long eventId, string detail, long value) => new
        {
            CharacterId = 7L,
            OriginalCharacterId = 7L,
            EventID = eventId,
            GroupId = group,
            DialogCategory = "Cafe",
            DialogCondition = "Idle",
            DialogConditionDetail = detail,
            DialogConditionDetailValue = value,
        };
        // The rows run from the widest to the narrowest, so taking the first one would fail. Event
        // 5 uses its day row (1) on day 3 and its general row (2) on day 4. Event 6 has no rows
        // and falls back to those with EventID 0: 3 on day 3, 4 on day 4.
        tables.With("CharacterDialogEvent", Event(4, 0, "None", 0), Event(3, 0, "Day", 3), Event(2, 5, "None", 0), Event(1, 5, "Day", 3));
        var lines = tables.Load<CharacterDialogData>()
            .GetDialogListEvent(eventId, 7, DialogCategory.Cafe, DialogCondition.Idle, DialogConditionDetail.Day, day, 0);
        Assert.Equal(group, lines!.Single().GroupId);
    }
}
