namespace Zorv.LocalServer.Tests;

/// <summary>
/// What a sensible player does in one mode: takes what is free, uses tickets, then points, and buys what is short. A class in a file of
/// its own is enough; the players of a month find it by themselves.
/// </summary>
internal abstract class Habit
{
    public MonthTests Player { get; set; } = null!;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>Nothing is done there before this has opened.</summary>
    public virtual OpenConditionContent Content => OpenConditionContent.None;

    /// <summary>What runs there today, when it takes action points: half of them go to it. 0 otherwise.</summary>
    public virtual long Season => 0;

    protected static List<MissionContentBase> GoalsOf(long minigameEvent) =>
        Account.EventContentMiniGameMission.GetEventContentMissionContainer(minigameEvent)?.MissionContentList
            .FindAll(static goal => goal.IsVisible) ?? [];

    protected void ClaimGoals(long minigameEvent)
    {
        Player.Do<MiniGameMissionListNetworkTask>(task => task.EventContentId = minigameEvent);
        if (GoalsOf(minigameEvent).Exists(static goal => goal is { Complete: true, IsHistory: false }))
            Player.Do<MiniGameMissionMultipleRewardNetworkTask>(task =>
                (task.EventContentId, task.MissionCategory) = (minigameEvent, MissionCategory.All));
    }

    public virtual void TakeFree()
    {
    }

    /// <summary>Fights for real what is new, sweeps what is known.</summary>
    public virtual void UseTickets()
    {
    }

    public virtual void SpendPoints(long points)
    {
    }

    public virtual void Buy()
    {
    }
}
