/*
 * Works out from the clock alone which dungeon type pays double, and keeps no state. Of computes
 * the latest weekend's increase; the request handler sends it only while it is active, and TimesOf
 * turns it into a factor, 1 when the target or the time doesn't fit.
 */
namespace Zorv.LocalServer;

/// <summary>From Friday to Sunday one of the dungeons pays twice, each weekend another.</summary>
internal static class RewardIncreases
{
    private const int GameDayBegins = 4, Days = 3, Times = 2;

    private static readonly EventTargetType[] Targets = [EventTargetType.WeekDungeon, EventTargetType.SchoolDungeon, EventTargetType.Chaser];

    public static void Register(GameServer server) => server.On<EventRewardIncreaseRequest, EventRewardIncreaseResponse>(static (call, _) =>
        new() { EventRewardIncreaseDBs = Of(call.Now) is var increase && increase.IsActive(call.Now) ? [increase] : [] });

    /// <summary>The latest one, which may be over.</summary>
    private static EventRewardIncreaseDB Of(DateTime now)
    {
        // The day turns at 04:00, so Friday 03:00 still counts as Thursday and finds last week's
        // Friday.
        var today = now.AddHours(-GameDayBegins).Date;
        // Days back to Friday: Sunday gives (0-5+7)%7 = 2, Thursday (4-5+7)%7 = 6, Friday 0.
        // Successive Fridays raise the week number by one, which moves Targets on by one.
        var friday = today.AddDays(-(((int)today.DayOfWeek - (int)DayOfWeek.Friday + 7) % 7));
        var begin = friday.AddHours(GameDayBegins);
        return new()
        {
            EventTargetType = Targets[(int)(friday.Ticks / TimeSpan.TicksPerDay / 7 % Targets.Length)],
            Multiplier = BasisPoint.FromLong(Times),
            BeginDate = begin,
            EndDate = begin.AddDays(Days),
        };
    }

    /// <summary>How often its rewards are paid.</summary>
    public static long TimesOf(ServerCall call, EventTargetType target) =>
        Of(call.Now) is var increase && increase.EventTargetType == target && increase.IsActive(call.Now) ? increase.Multiplier.ToLong() : 1;

    public static long TimesOf(ServerCall call, WeekDungeonType type) => TimesOf(call,
        type is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC ? EventTargetType.Chaser
            : EventTargetType.WeekDungeon);
}
