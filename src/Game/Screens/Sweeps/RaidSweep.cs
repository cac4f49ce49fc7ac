/*
 * Sweeps a raid boss for tickets and tells the points it will bring. The lobby info's table of
 * points by boss both opens the sweep and feeds the question, and the raid object sends the
 * request.
 */
namespace Zorv.Screens;

/// <summary>A boss that was beaten in this season once more. While a room is open, there is no time for it.</summary>
public sealed class RaidSweep(long stageId, bool isPlaying, Action<long> onSweepCountChanged, ContentType contentType)
    : SweepBase(contentType, stageId, onSweepCountChanged)
{
    private readonly RaidObjectBase raidObject = Account.PlayingRaidObject;

    /// <summary>
    /// Points for one run; 0 if the lobby info, its table or the entry is missing.
    /// </summary>
    private long Points => raidObject.RaidLobbyInfo?.SweepPointByRaidUniqueId?.GetValueOrDefault(StageId) ?? 0;

    /// <summary>
    /// The entry's presence counts, not its value: a boss listed with 0 points is still open.
    /// </summary>
    public override bool IsOpen() =>
        !isPlaying && raidObject.RaidLobbyInfo?.SweepPointByRaidUniqueId?.ContainsKey(StageId) == true;

    protected override void InitCost()
    {
        if (DataManager.Need<RaidData>().GetRaidEnterParcelInfo(ContentType, StageId) is ParcelInfo ticket)
            ParcelCosts.Add(ticket);
    }

    /// <summary>
    /// Points are given for the whole sweep: 1,200 a run for 3 runs reads as 3,600. The ticket
    /// amount stays that of one run.
    /// </summary>
    protected override string? Question(IReadOnlyList<ParcelInfo> prices) => prices is not [var price, ..] ? null
        : ScreenLooks.Localize("UI_InstantClear_RequiredAmount_RaidTicket", NameOf(price), price.Amount, SweepCount, $"{Points * SweepCount:N0}");

    public override void RequestSweep() => raidObject.RequestSweep(StageId, SweepCount);
}
