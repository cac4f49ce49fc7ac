/*
 * Plays two neighbouring episodes of the main story through the client's own tasks and checks what
 * the account holds afterwards. The first episode has no battle and must pay once and open the
 * second. The second is cleared only by a battle summary that follows an entry, and can be skipped
 * once it has been seen.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Episodes of the story browser, settled by the server.</summary>
[Collection(World.Collection)]
public sealed class EpisodeTests : PlayedByCalls
{
    private const long First = 101, Second = 102;

    /// <summary>
    /// Read afresh at each use, so a sum kept earlier can be compared with it.
    /// </summary>
    private static long Gems => Account.GetCurrentAssetCount(new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.Gem, 1));

    [Fact]
    public void An_episode_pays_once_and_opens_the_next()
    {
        Enter();
        var episodes = DataManager.Need<ScenarioModeData>().GetExcels(ScenarioModeTypes.Main)!.ToDictionary(static row => row.ModeId);
        var (first, second) = (episodes[First], episodes[Second]);
        Assert.Equal((true, false), (Account.CanWatchScenarioMode(first), Account.CanWatchScenarioMode(second)));
        var before = Gems;
        Run<ScenarioClearNetworkTask>(static task => task.Id = First);
        Assert.Equal((before + 40, true, true), (Gems, Account.ScenarioHistory.Cleared(First), Account.CanWatchScenarioMode(second)));
        // What asks for the first story hears of it.
        Run<MissionRewardNetworkTask>(static task => task.Request.MissionUniqueId = 3011);
        // The mission adds 50 to the 40 of the first clear, so the repeated clear below must leave
        // the start plus 90.
        before += 50;
        Run<ScenarioClearNetworkTask>(static task => task.Id = First);
        Assert.Equal(before + 40, Gems);
        // A battle is believed when it was entered, by the team that was sent there, once.
        var battle = StageTests.Fought(Second,
            play.Ask<EchelonListRequest, EchelonListResponse>(new())!.EchelonDBs!.Find(static team =>
                team.EchelonType == EchelonType.Scenario)!);
        // Sends the second episode's end with the given summary, or with none.
        ScenarioClearNetworkTask Tell(BattleSummary? summary) =>
            Run<ScenarioClearNetworkTask>(task => (task.Id, task.BattleSummary) = (Second, summary));
        Tell(null);
        // The same summary is refused here and believed after the entry, so the entry alone makes
        // the difference.
        Tell(battle);
        Assert.False(Account.ScenarioHistory.Cleared(Second));
        Run<ScenarioEnterNetworkTask>(static task => task.ScenarioModeId = Second);
        Tell(battle);
        Assert.True(Account.ScenarioHistory.Cleared(Second));
        // Seen again, it may be skipped.
        before = Gems;
        // An empty summary is enough for an episode already cleared, and the gems must stay as
        // they were.
        Assert.True(Tell(new BattleSummary()).IsAnswered);
        Assert.Equal(before, Gems);
    }
}
