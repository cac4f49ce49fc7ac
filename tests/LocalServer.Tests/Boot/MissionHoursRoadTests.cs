/*
 * Claims a mission's reward before and after the day changes at four, with the list left open,
 * first in the general list and then in an event's, while one field serves as the clock for both.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A list of missions stands open while the day ends: it begins anew, and pays what it offers.</summary>
[Collection(World.Collection)]
public sealed class MissionHoursRoadTests : PlayerAtHome
{
    private const long Fair = 81803, DailyLogin = 1001;

    private DateTime now = new(2026, 3, 12, 3, 59, 30);

    [Fact]
    public void What_was_claimed_yesterday_is_there_again_at_four()
    {
        // The field is read at every call, so a later change of it moves the server's clock as
        // well.
        game.Clock = () => now;
        GoHome(WinAll);
        HearNews();
        Open<UIMission>();
        ClaimOnBothDays(static () => ZorvAccount.Instance.Mission.Find(DailyLogin), static () => The<UIMission>().OnClickReceiveAll());

        Return();
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Fair, EventContentType.Mission, out var season);
        UIManager.Instance.OpenAsync<UIEventMission>(beforeLoading: screen => screen.SetData(season!));
        Await(Stands<UIEventMission>);
        ClaimOnBothDays(
            static () => ZorvAccount.Instance.EventContentMission.GetVisibleMissionContents(Fair, MissionCategory.EventFixed).FirstOrDefault(),
            static () => The<UIEventMission>().fixedMissionWidget.OnClickReceive());
    }

    private void ClaimOnBothDays(Func<MissionContentBase?> find, Action claim)
    {
        for (var day = 0; day < 2; day++)
        {
            Await(() => find() is { Complete: true, IsHistory: false });
            world.Frames(30);
            claim();
            Await(() => find() is { IsHistory: true } && Stands<UIRewardPopup>());
            world.Frames(120);
            The<UIRewardPopup>().Tap("continueButton");
            Await(static () => !UIManager.Instance.IsOpened<UIRewardPopup>() && UIManager.CanInputLayer.CanInput);
            // Moves from 03:59:30 to 04:00:05 of the same date, just past the change of day. The
            // second round leaves the time alone.
            if (day == 0)
                now = now.Date.AddHours(4).AddSeconds(5);
            ClientTimeWatch.TakeServerTime(now.Ticks);
        }
        // From 04:00:05 this goes to 03:59 of the next date, so that the next list can cross four
        // o'clock again.
        now = now.Date.AddDays(1).AddHours(3).AddMinutes(59);
        ClientTimeWatch.TakeServerTime(now.Ticks);
    }
}
