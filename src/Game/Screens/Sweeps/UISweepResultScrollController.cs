/*
 * Plays a list of runs into a scroll view, row after row, with the view following the newest. Play
 * starts a routine that waits, lets ShowUpTo add one run and animates its row; Stop breaks it off
 * and adds the rest at once. Both end in Finish, which tells the caller. SweepCards spreads tagged
 * parcels over a given set of cards, for the rows here as well as for the totals.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One run of a sweep.</summary>
public sealed class SweepResultSlotInfo(int turn, Dictionary<RewardTag, List<ParcelInfo>> rewardDict, ParcelKeyPair target)
{
    /// <summary>From 1.</summary>
    public int turn { get; } = turn;

    public Dictionary<RewardTag, List<ParcelInfo>> rewardDict { get; } = rewardDict;

    /// <summary>How much of what the player is collecting.</summary>
    public long TargetParcelCount { get; } = target.Type == ParcelType.None ? 0
        : rewardDict.Values.SelectMany(static parcels => parcels).Where(parcel => parcel.Key == target)
        .Sum(static parcel => parcel.MultipliedAmount);
}

/// <summary>Runs appear one after another, and the view follows them.</summary>
public sealed class UISweepResultScrollController : ScrollViewController<SweepResultSlotInfo>
{
    /// <summary>Seconds between two runs.</summary>
    public float toNextTime = 0.4f;

    private IReadOnlyList<SweepResultSlotInfo> runs = [];
    private Action<SweepResultSlotInfo>? appeared;
    private Action? finished;

    /// <summary>
    /// The callback doubles as the state: it is set from Play until Finish.
    /// </summary>
    public bool IsPlaying => finished != null;

    public void Play(IReadOnlyList<SweepResultSlotInfo> newRuns, Action<SweepResultSlotInfo> onAppeared, Action onFinished)
    {
        // A playback that is replaced here never calls its own onFinished.
        StopAllRoutines();
        ClearItems();
        ResetScroll();
        runs = newRuns;
        appeared = onAppeared;
        finished = onFinished;
        StartRoutine(CoPlay());
    }

    /// <summary>Whatever has not appeared yet does so at once.</summary>
    public void Stop()
    {
        StopAllRoutines();
        ShowUpTo(runs.Count);
        Finish();
    }

    private IEnumerator CoPlay()
    {
        for (var count = 1; count <= runs.Count; count++)
        {
            yield return new WaitSeconds(toNextTime);
            ShowUpTo(count);
            // Looks for the active row that shows this run, whose index is one less than its
            // number. If there is none, the run is still added, only without its animation.
            UIElements.FirstOrDefault(row => row.SceneObject.ActiveSelf
                && row.myIndex == count - 1)?.GetComponent<UISweepResultSlot>()?.Appear();
        }
        // The last run gets its pause too. With no runs this is the only wait before the end.
        yield return new WaitSeconds(toNextTime);
        Finish();
    }

    private void ShowUpTo(int count)
    {
        // Count is what the view already holds: with 3 shown and a count of 10, runs 4 to 10 are
        // added. If nothing is missing, the list is empty and the view stays put.
        var added = runs.Skip(Count).Take(count - Count).ToList();
        AddItems(added);
        foreach (var run in added)
            appeared?.Invoke(run);
        if (added.Count > 0 && Panel is Panel panel)
            Follow(panel);
    }

    /// <summary>However far the view has come after the runs before, it goes to the last one's lower edge.</summary>
    private void Follow(Panel panel)
    {
        // Half a row is taken off because positions refer to row centres: the third row's centre
        // lies 2 sizes below the first, its lower edge 2.5.
        var end = ScrollView.Transform.ToLocal(WrapContent.Transform.Position).Y - (Count - 0.5f) * ScaledItemSize;
        var hidden = panel.FinalRegion.Bottom + (panel.Clipping == Clipping.Soft ? panel.ClipSoftness.Y : 0) - end;
        // Scrolls only towards later runs. While the rows still fit, hidden is not positive and
        // nothing moves.
        if (hidden > 0)
            ScrollView.SpringTo(ScrollView.Transform.LocalPosition + Vector3.UnitY * hidden, 12);
    }

    private void Finish()
    {
        // Forgotten before it is called, so IsPlaying is already false inside the callback and a
        // second Finish tells nobody.
        var tell = finished;
        finished = null;
        tell?.Invoke();
    }
}

public sealed class UISweepResultSlot : ScrollViewElement<SweepResultSlotInfo>
{
    [Bind] public Label turnLabel = null!;
    [Bind] public Grid grid = null!;
    [Bind] public ClipPlayer appear = null!;

    private List<UISmallParcelCard>? cards;

    public void Appear() => appear.Play();

    public override void SetData(SweepResultSlotInfo info)
    {
        turnLabel.Text = ScreenLooks.Localize("UI_Sweep_Count", info.turn);
        cards ??= grid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        // Sorted because Fill leaves out what exceeds the cards, so the order decides which
        // rewards are seen.
        SweepCards.Fill(cards, info.rewardDict.OrderBy(static rewards => UIParcelCardRewardTag.GetPriority(rewards.Key)));
        grid.Reposition();
    }
}

internal static class SweepCards
{
    /// <summary>False when there are more parcels than cards.</summary>
    public static bool Fill(List<UISmallParcelCard> cards, IEnumerable<KeyValuePair<RewardTag, List<ParcelInfo>>> rewards)
    {
        var parcels = rewards.SelectMany(static reward => reward.Value.Select(parcel => (reward.Key, parcel))).ToList();
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < parcels.Count);
            if (i < parcels.Count)
                cards[i].Init(parcels[i].parcel, parcels[i].Key);
        }
        return parcels.Count <= cards.Count;
    }
}
