/*
 * Holds the season's ranking popup with its two panels, and the difficulty filter that can lie
 * over the list. Opening it goes back to the first tab and initializes both panels, while changing
 * tabs only switches which one is shown. In the filter, a click only lights a button; OK reads the
 * lit one back, saves it and calls EndCallback, through which the ranking panel jumps anew.
 */
namespace Zorv.Screens;

/// <summary>The season's ranking and its rewards, for whichever raid the player is in.</summary>
public sealed class UIPopup_RaidRank : UIBase
{
    [Bind] public Label TitleLabel = null!;
    [Bind] public IntTabController TabController = null!;
    [Bind] public UIPopup_RaidRankDetail RaidRank = null!;
    [Bind] public UIPopup_RaidRewardDetail RaidReward = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        TabController.OnChanged += (on, tab) =>
        {
            // Calls for a tab being switched off are passed over, so only the tab switched on
            // decides what is shown.
            if (!on)
                return;
            RaidRank.SceneObject.SetActive(tab == 0);
            RaidReward.SceneObject.SetActive(tab == 1);
        };
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        TitleLabel.Text = ScreenLooks.Localize(ZorvAccount.Instance.PlayingRaidObject.RaidContentType == ContentType.EliminateRaid
            ? "UI_Popup_EliminateRaid_Ranking_Title" : "UI_Popup_Raid_Ranking_Title");
        TabController.SetTab(0);
        // Set by hand as well, so the first view does not depend on SetTab raising OnChanged.
        RaidRank.SceneObject.SetActive(true);
        RaidReward.SceneObject.SetActive(false);
        RaidRank.Initialize();
        RaidReward.Initialize();
    }

    /// <summary>What lies over it closes first.</summary>
    public override void OnAndroidBackButton()
    {
        if (RaidRank.DifficultyFilterPopup is { SceneObject.ActiveInHierarchy: true } filter)
            filter.OnClickCancel();
        else
            base.OnAndroidBackButton();
    }

    /// <summary>
    /// The filter finds this popup through its parents and asks here, so it shares one waiting time
    /// with the other jumps.
    /// </summary>
    public bool CanJump() => RaidRank.CanJump();

    public override void OnClosed()
    {
        RaidRank.OnClosed();
        base.OnClosed();
    }

    public override void Sample() => RaidSamples.Fill();

    public override void SampleOpened() => RaidRank.ScrollView.Sample();
}

/// <summary>Which difficulty's players are listed.</summary>
public sealed class UIPopup_DifficultFilter : Behaviour
{
    [Bind] public UIRaidDifficultyFilterButton[] DifficultyFilters = [];
    [Bind] public ZorvButton OkButton = null!, CancelButton = null!;

    private static RaidDifficultyFilterSaveData Saved => ClientSaveDataRepository.Instance.Get<RaidDifficultyFilterSaveData>();

    /// <summary>
    /// Gets the rank to begin from, which is used only when no difficulty is filtered.
    /// </summary>
    public Action<long>? EndCallback { get; set; }

    protected override void OnCreate()
    {
        foreach (var filter in DifficultyFilters)
            filter.SetCallback(OnClickDifficultyFilter);
        OkButton.onClick.Add(OnClickOK);
        CancelButton.onClick.Add(OnClickCancel);
    }

    /// <summary>
    /// Lights the saved filter's button again, which drops a choice that was clicked earlier but
    /// never confirmed. If no button has the saved filter, the lights stay as they are.
    /// </summary>
    public void OnOpened()
    {
        if (Array.Find(DifficultyFilters, static filter => filter.DifficultyFilter == Saved.Filter) is UIRaidDifficultyFilterButton current)
            OnClickDifficultyFilter(current);
    }

    public void OnClickDifficultyFilter(UIRaidDifficultyFilterButton clickedFilter)
    {
        foreach (var filter in DifficultyFilters)
            filter.SetEnable(filter == clickedFilter);
    }

    public void OnClickOK()
    {
        // Asked before anything is saved, so a refusal keeps the old filter and leaves this popup
        // open with the choice still lit.
        if (GetComponentInParent<UIPopup_RaidRank>() is UIPopup_RaidRank ranking && !ranking.CanJump())
            return;
        // With no button lit, the choice falls back to All.
        var chosen = Array.Find(DifficultyFilters, static filter => filter.IsEnable())?.DifficultyFilter
            ?? RaidDifficultyFilterSaveData.RaidDifficultyFilter.All;
        // An unchanged choice just closes the popup, without loading the list again.
        if (chosen != Saved.Filter)
        {
            Saved.SaveFilter(chosen);
            EndCallback?.Invoke(1);
        }
        SceneObject.SetActive(false);
    }

    public void OnClickCancel() => SceneObject.SetActive(false);
}

public sealed class UIRaidDifficultyFilterButton : Behaviour
{
    public RaidDifficultyFilterSaveData.RaidDifficultyFilter DifficultyFilter;

    /// <summary>Some boss of the present seasons has it.</summary>
    public bool IsLiveDifficulty = true;

    [Bind] public ZorvButton FilterButton = null!;
    [Bind] public SceneObject FilterOnObject = null!;
    [Bind] public Label OnLabel = null!, OffLabel = null!;

    private Action<UIRaidDifficultyFilterButton>? clicked;

    protected override void OnCreate()
    {
        SceneObject.SetActive(IsLiveDifficulty);
        OnLabel.Text = OffLabel.Text = ScreenLooks.Localize($"UI_Raid_Filter_{DifficultyFilter}");
        FilterButton.onClick.Add(OnClickFilter);
    }

    public void SetCallback(Action<UIRaidDifficultyFilterButton> callback) => clicked = callback;

    public void OnClickFilter() => clicked?.Invoke(this);

    public void SetEnable(bool on) => FilterOnObject.SetActive(on);

    /// <summary>
    /// The lit object is the only place where the choice is kept. ActiveSelf ignores the parents,
    /// so the answer holds even while they are hidden.
    /// </summary>
    public bool IsEnable() => FilterOnObject.ActiveSelf;
}
