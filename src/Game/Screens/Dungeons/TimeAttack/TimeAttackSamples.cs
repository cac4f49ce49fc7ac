/*
 * Registers pictures of the race lobby, with and without an open room, and of the difficulty
 * popup, and makes up the rooms that they show. Each registration pairs an action that opens the
 * screen with a test of whether it is active. FillRooms writes into the account's own state, so
 * the screens read the samples as they would read real rooms.
 */
namespace Zorv.Screens;

/// <summary>A day of races, for pictures of the screens that tell of it.</summary>
internal static class TimeAttackSamples
{
    public static void Register()
    {
        // The loop variable is new in each round, so each registered action keeps its own isOpen.
        foreach (var isOpen in new[] { false, true })
            Shots.Register(isOpen ? "RaceOpen" : "RaceOffers", () =>
            {
                ScreenShots.Begin();
                SampleAccount.Fill();
                UIManager.Instance.OpenAsync<UITimeAttackLobby>(_ => FillRooms(isOpen),
                    static screen => screen.SelectType(screen.OpenType));
            }, static () => UIManager.Instance.Get<UITimeAttackLobby>() is { SceneObject.ActiveSelf: true });
        Shots.Register("RaceHandicap", static () =>
        {
            ScreenShots.Begin();
            // Index 1 is the second icon, so the sample difficulty needs at least two.
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackEnter>(static popup => popup.Sample(),
                static popup => popup.geasGrid.GetComponentsInChildren<UITimeAttack_GeasIcon>()[1].OnClickShowTooltip());
        }, static () => UIManager.Instance.Get<UIPopup_TimeAttackEnter>() is { SceneObject.ActiveSelf: true });
    }

    /// <summary>One that was played and repeated, and perhaps one that is still open.</summary>
    public static void FillRooms(bool isOpen)
    {
        var now = ServerClock.Now;
        // Between seasons there is no current one, and the rooms get season 0.
        var season = DataManager.Need<TimeAttackDungeonData>().GetCurrentSeasonInfo(now)?.Id ?? 0;
        var rooms = new Dictionary<long, TimeAttackDungeonRoomDB>
        {
            [1] = new()
            {
                SeasonId = season,
                RoomId = 1,
                CreateDate = now,
                RewardDate = now,
                SweepHistoryDates = [now],
                BattleHistoryDBs = [Battle(131000, 10001, 10002, 10003), Battle(118400, 10004, 10005)],
            },
        };
        if (isOpen)
            rooms[2] = new()
            {
                SeasonId = season,
                RoomId = 2,
                CreateDate = now,
                BattleHistoryDBs = [Battle(260000, 10001, 10002, 10003, 10004), Battle(0, 10005, 10006)]
            };
        ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.TimeAttackDungeonTicket] = 2;
        ZorvAccount.Instance.TimeAttackObject.Sync(new TimeAttackDungeonLobbyResponse { SeasonBestRecord = 260000, RoomDBs = rooms });
    }

    /// <summary>
    /// Position in the team decides the details. Of three fighters, the levels are 20, 21 and 22,
    /// the first has a weapon and the third is the assist; a team of two has no assist.
    /// </summary>
    private static TimeAttackDungeonBattleHistoryDB Battle(long points, params long[] team) => new()
    {
        DefaultPoint = points,
        MainCharacterDBs = [.. team.Select(static (id, i) =>
            new TimeAttackDungeonCharacterDB { UniqueId = id, StarGrade = 3, Level = 20 + i, HasWeapon = i == 0, IsAssist = i == 2 })],
    };
}
