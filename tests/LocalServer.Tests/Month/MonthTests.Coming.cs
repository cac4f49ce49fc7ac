namespace Zorv.LocalServer.Tests;

// What modes that aren't there yet are meant to bring in a day, by content/NUMBERS.md. It ends by itself with the mode's habit.
public sealed partial class MonthTests
{
    /// <summary>
    /// Gold is for each account level; a casual player's is two thirds of it. Gems are a casual and an eager player's. The things can't be
    /// had or used anywhere else.
    /// </summary>
    private static readonly Mode[] Coming =
    [
        new("Arena", OpenConditionContent.Arena, 500, 10, 20, ["ArenaTicket", "Item 9104"]),
        new("Raids", OpenConditionContent.Raid, 500, 15, 30, ["RaidTicket", "Item 9101", "Item 9102"]),
        new("EliminateRaids", OpenConditionContent.EliminateRaid, 0, 0, 0, ["EliminateTicketA", "EliminateTicketB", "EliminateTicketC"]),
        new("Conquests", OpenConditionContent.EventContent, 250, 15, 25, []),
        new("Fair", OpenConditionContent.EventContent, 250, 15, 25, ["Item 8180", "Item 8181", "Item 8182", "Item 9204"]),
        new("Music", OpenConditionContent.EventMiniGame_1, 0, 12, 16, []),
        new("Games", OpenConditionContent.EventStage_1, 0, 3, 4, []),
    ];

    private sealed record Mode(string Habit, OpenConditionContent Content, int Gold, int CasualGems, int EagerGems, string[] Things);

    private bool IsHere(string habit) => habits.Exists(one => one.GetType().Name == habit);

    private IEnumerable<string> ThingsToCome => Coming.Where(mode => !IsHere(mode.Habit)).SelectMany(static mode => mode.Things);

    private void BringWhatIsComing(bool isEager)
    {
        var modes = Coming.Where(mode => !IsHere(mode.Habit) && IsOpen(mode.Content)).ToList();
        var gold = modes.Sum(static mode => mode.Gold) * Account.AccountInfo.Level * (isEager ? 3 : 2) / 3;
        var gems = modes.Sum(mode => isEager ? mode.EagerGems : mode.CasualGems);
        play.Server.On<CommonCheatRequest, CommonCheatResponse>((call, _) =>
        {
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.Gold, gold), new ParcelInfo(CurrencyTypes.GemBonus, gems)]);
            return new();
        });
        if (modes.Count > 0)
            Ask<CommonCheatRequest, CommonCheatResponse>(new());
    }
}
