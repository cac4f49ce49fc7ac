/*
 * Drags through a raid ranking of 301 entries with a simulated finger while the server refuses
 * chosen page requests, and checks that the list still ends up complete and in order. The field
 * refused links both sides: the Spoil hook counts it down with each page request, and Scroll
 * confirms the popup that a refusal brings and drags on. The list is first filled from the top,
 * then again from the player's own rank towards both ends. The pause between two jumps and the
 * date on the reward tab are checked last.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The raid's ranking under a finger, with a page that the server refuses on the way.</summary>
[Collection(World.Collection)]
public sealed class RaidRankingRoadTests : PlayerAtHome
{
    private const long Season = 5;
    private const string Boss = "Greatwave_2";

    /// <summary>All rivals and the player.</summary>
    private const int Everybody = 301;

    /// <summary>
    /// A drag from Below to Above lifts the finger and brings later ranks in; the reverse leads
    /// back to the first.
    /// </summary>
    private static readonly Vector2 Below = new(830, 220), Above = new(830, 500);

    /// <summary>
    /// Set to n, it lets the nth page request from then on fail. Below zero it refuses nothing, so
    /// from its starting 0 the first requests pass.
    /// </summary>
    private int refused;

    private static UIPopup_RaidRankDetail Ranking => The<UIPopup_RaidRank>().RaidRank;

    private static long[] Ranks => [.. Ranking.ScrollView.Select(static player => player.Rank)];

    [Fact]
    public void It_holds_everybody_once_from_the_first_place_and_from_the_own_both_ways()
    {
        game.Clock = static () => new DateTime(2026, 3, 6, 3, 30, 0);
        game.Spoil = call => call == Protocol.Raid_OpponentList && --refused == 0
            ? WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost) : null;
        GoHome(static call =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
            WinAll(call);
            // The season's total and the ranking entry get the same 900,000 points, which gives
            // the player a rank without a battle.
            call.Change(Books.Raid).Seasons.Add(new() { SeasonId = Season, Total = 900_000, Best = { [Boss] = 900_000 } });
            call.Change(Books.RaidRanking(ContentType.Raid, Season)).Add(new()
            {
                Account = call.Account,
                Name = "Mina",
                Student = call.Ledger.Representative,
                Points = { [Boss] = 900_000 },
            });
        });
        HearNews();
        Open<UIWork>();
        The<UIWork>().raidButton.Tap();
        Await(static () => UIManager.Instance.OpenUIList is [UIRaidLobby { IsAnimationEnd: true }] && UIManager.CanInputLayer.CanInput);
        The<UIRaidLobby>().SeasonRewardInfo.Tap();
        Await(static () => Stands<UIPopup_RaidRank>() && Ranks.Length > 0);

        refused = 6;
        Scroll(Below, Above, static () => Ranks.Length == Everybody);
        Assert.Equal(Enumerable.Range(1, Everybody).Select(static rank => (long)rank), Ranks);

        // The list runs on a little, and asks whether more is to come: no touch counts meanwhile.
        world.Frames(60);
        Await(static () => Stands<UIPopup_RaidRank>());
        Ranking.MyRank.Tap();
        Await(static () => Ranks is { Length: > 0 and < 100 } && UIManager.CanInputLayer.CanInput);
        // The own rank must lie well inside the 301, or one of the two directions would have
        // hardly any pages left to load and refuse.
        Assert.InRange(ZorvAccount.Instance.RaidObject.RaidLobbyInfo!.Ranking, 40, 260);
        refused = 3;
        Scroll(Above, Below, static () => Ranks[0] == 1);
        // Armed anew, because a countdown that has passed zero doesn't fire again.
        refused = 3;
        Scroll(Below, Above, static () => Ranks.Length == Everybody);
        Assert.Equal(Enumerable.Range(1, Everybody).Select(static rank => (long)rank), Ranks);
        // From 3 the count runs 2, 1, 0 and is refused at 0; a negative value proves that a
        // further request followed the refusal.
        Assert.True(refused < 0);

        // The wait between two jumps ends behind the other tab, too.
        world.Frames(60);
        Await(static () => Stands<UIPopup_RaidRank>());
        Ranking.MyRank.Tap();
        Assert.False(Ranking.CanJump());
        The<UIPopup_RaidRank>().TabController.SetTab(1);
        world.Frames(60);
        Assert.True(Ranking.CanJump());

        // The calendar's last season is told as its own next one, and its rewards have no last day.
        var lobby = ZorvAccount.Instance.RaidObject.RaidLobbyInfo!;
        // With the next season starting on the same day as this one, the label must end after the
        // tilde with no date.
        lobby.NextSeasonStartDate = lobby.SeasonStartDate;
        The<UIPopup_RaidRank>().RaidReward.InitPointRanking();
        Assert.EndsWith("~ ", The<UIPopup_RaidRank>().RaidReward.DateLabel.Text, StringComparison.Ordinal);
    }

    private void Scroll(Vector2 from, Vector2 to, Func<bool> isThere)
    {
        for (var drags = 0; !isThere() && drags < 1000; drags++)
        {
            if (Stands<UIPopup_System>())
                The<UIPopup_System>().Tap("ConfirmButton");
            // Also ends when a popup stands, so a refusal that arrives just now doesn't block the
            // wait; the next round confirms it.
            Await(static () => Stands<UIPopup_RaidRank>() && !UIManager.Instance.IsOpened<UIPopup_System>() || Stands<UIPopup_System>());
            Input.Report(0, TouchPhase.Began, from);
            // Six small moves, one a frame: from Below to Above, step 3 lies halfway at y 360.
            for (var step = 1; step <= 6; step++)
            {
                world.Frames(1);
                Input.Report(0, TouchPhase.Moved, Vector2.Lerp(from, to, step / 6f));
            }
            Input.Report(0, TouchPhase.Ended, to);
            world.Frames(6);
        }
        Assert.True(isThere(), $"{string.Join(',', Ranks)}\n{Story}");
    }
}
