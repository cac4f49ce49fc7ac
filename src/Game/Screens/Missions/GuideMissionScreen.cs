/*
 * Runs the screen of a guide mission season; subclasses decide how many tabs there are, which are
 * open and which is chosen first. Initialize names the season, Co_Loading builds tabs and loads
 * pictures and character, and OnOpened repeats that loading if the season has changed since.
 * Server answers set a stale flag, and Update turns it into one refresh of lists and marks. Tab
 * numbers start at 1 and match a mission's LoginCount, while the arrays of tabs and marks start at
 * 0. A mission with LoginCount 0 stands for the season itself and stays out of the tab lists.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A season of guide missions: what its open tabs ask for, and what the whole book is worth.</summary>
public abstract class GuideMissionScreen : UIBase
{
    [Bind] public ButtonActivator receiveAllButton = null!;
    [Bind(Optional = true)] public SpineChatDialogContainer? spineChatDialogContainer;
    [Bind(Optional = true)] public Picture? backgroundTexture, titleTexture;
    [Bind(Optional = true)] public Label? titleLabel;
    [Bind] public UIMissionScrollController scrollController = null!;
    [Bind] public UIGuideMissionReward guideMissionReward = null!;

    /// <summary>On each tab, in their order.</summary>
    [Bind] public UIGuideMissionDayTab[] tabMarks = [];

    /// <summary>
    /// loadedSeason is the season for which loading last ran; CoShow compares it with seasonInfo to
    /// see whether loading must run again.
    /// </summary>
    private GuideMissionSeasonInfo? seasonInfo, loadedSeason;

    /// <summary>For which the tabs were built; null at each opening.</summary>
    private (long Season, long LoginCount)? built;

    /// <summary>An answer is told several times; the lists are drawn once a frame.</summary>
    private bool isStale;

    protected static MissionObject Missions => ZorvAccount.Instance.Mission;

    /// <summary>
    /// For use where a season must be present; code that may run without one tests seasonInfo
    /// first.
    /// </summary>
    protected GuideMissionSeasonInfo Season => seasonInfo ?? throw new InvalidOperationException("The screen was opened without a season.");

    protected abstract TabController<long> TabBar { get; }

    /// <summary>Days are counted; steps ask for stories and stages.</summary>
    protected abstract bool IsOpen(long tab);

    /// <summary>
    /// Gives the number of the tab to choose after the tabs are built, counted from 1.
    /// </summary>
    protected abstract long FindTab(long loginCount);

    protected abstract long CountTabs();

    protected override void OnCreate()
    {
        base.OnCreate();
        receiveAllButton.onClick.Add(() => Missions.RequestMissionRewards(MissionCategory.GuideMission, Season.Id));
        // Choosing a tab also reports the one switched off, which is ignored. Changes before
        // Initialize are ignored too, since OnTabChosen reads Season, which throws without one.
        TabBar.OnChanged += (on, tab) =>
        {
            if (on && seasonInfo != null)
                OnTabChosen(tab);
        };
        this.Hear<MissionListResponseMessage>(_ => isStale = true);
        this.Hear<MissionMultipleRewardResponseMessage>(message => ShowReward(message.ParcelResult));
        this.Hear<MissionRewardResponseMessage>(message =>
        {
            ShowReward(message.ParcelResult);
            // The season itself is over now.
            if (Missions.Find(message.MisisonId) is { LoginCount: 0 })
                Missions.RequestGuideMissionSeasons(true);
        });
    }

    private void ShowReward(ParcelResultDB? result)
    {
        // Drawing waits for Update, so several answers in one frame cost a single refresh.
        isStale = true;
        if (spineChatDialogContainer is { ChatDialog: ChatDialog chat })
            chat.StartDialog(DialogCondition.Idle, true);
        UIMissionSpineCharacter.ShowRewardUI(result);
    }

    /// <summary>
    /// This stores the season without drawing anything. Called before loading, it lets Co_Loading
    /// do the work; called later, it leaves that to CoShow.
    /// </summary>
    public void Initialize(GuideMissionSeasonInfo season)
    {
        seasonInfo = season;
        guideMissionReward.SeasonInfo = season;
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return CoLoadSeason();
    }

    private IEnumerator CoLoadSeason()
    {
        // Noted before the null test, so that a screen without a season counts as loaded and
        // CoShow does not run this again.
        loadedSeason = seasonInfo;
        if (seasonInfo == null)
            yield break;
        // What has opened since the last visit is chosen now.
        built = null;
        // Tabs and lists are filled first, as they need no pictures; the slower loads follow.
        RefreshMissionList();
        yield return CoLoadSeasonWidgets();
        yield return CoLoadSpineCharacter();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        StartRoutine(CoShow());
    }

    private IEnumerator CoShow()
    {
        // A caller that names the season only now has it loaded before the player's eyes.
        if (loadedSeason != seasonInfo)
            yield return CoLoadSeason();
        if (spineChatDialogContainer != null)
            spineChatDialogContainer.OnOpened();
        // This also fills the lists again, so what changed between loading and opening is shown.
        if (seasonInfo != null)
            ResetScroll();
    }

    private IEnumerator CoLoadSeasonWidgets()
    {
        if (!DataManager.Need<MissionData>().TryGetGuideSeasonExcel(Season.Id, out var row))
            yield break;
        // Once is enough: beside a drawn title the label keeps the place's name.
        if (titleTexture == null)
            Utility.SetText(titleLabel, ScreenLooks.Localize(row.TitleLocalizeCode));
        // A screen without one of the pictures gets null in its place, which the loop skips. The
        // title is drawn per language, so its address ends in the language's name.
        Answer?[] loads = [Load(backgroundTexture, row.BackgroundImage), Load(titleTexture, $"{row.TitleImage}_{GameSetting.Language}")];
        foreach (var load in loads)
            if (load != null)
                yield return load;

        static Answer? Load(Picture? picture, string address) =>
            picture == null ? null : new Answer(done => picture.Load(address, "", _ => done()));
    }

    private IEnumerator CoLoadSpineCharacter()
    {
        // The test reads as: no container, or a character already present that is the right one.
        // In both cases nothing is loaded.
        if (spineChatDialogContainer is not SpineChatDialogContainer container || container.SpineCharacter != null
            && container.CharacterId == Season.SpineCharacterId)
            yield break;
        container.ClearSpineCharacter();
        // The old character is cleared and the new id set before InitSpine is run.
        container.CharacterId = Season.SpineCharacterId;
        yield return new Answer(container.InitSpine);
    }

    // The lists.

    protected override void Update()
    {
        // Without a season the flag stays set, so the refresh is put off, not lost.
        if (!isStale || seasonInfo == null)
            return;
        // Cleared before the work, so that a mark set during the refresh is kept for the next
        // frame.
        isStale = false;
        RefreshMissionList();
    }

    private void RefreshMissionList()
    {
        // Season and login count together tell whether the tabs are out of date. If the count goes
        // from 2 to 3 they are built again and FindTab chooses anew; with both unchanged the
        // player's tab is left alone. A null in built differs from any pair and forces the
        // building.
        var now = (Season.Id, LoginCount: Missions.GetGuideMissionLoginCount(Season.Id));
        if (built != now)
        {
            built = now;
            var count = CountTabs();
            // Position 0 is tab 1, hence i + 1 in the lookup. Tabs and marks share positions, so
            // there must be a mark for each tab.
            for (var i = 0; i < TabBar.Tabs.Length; i++)
            {
                TabBar.Tabs[i].SceneObject.SetActive(i < count);
                tabMarks[i].SceneObject.SetActive(i < count);
                if (i < count && DataManager.Need<MissionData>().TryGetGuideMissionOpenStageConditionInfo(Season.Id, i + 1, out var tab))
                    tabMarks[i].SetName(TabBar.Tabs[i], tab.TabLocalizeCode);
            }
            TabBar.SetTab(FindTab(now.LoginCount));
        }
        // Called even when the tabs were just set, so the lists are filled whether or not SetTab
        // reported a change.
        RefreshItems();
        guideMissionReward.Refresh();
    }

    /// <summary>The season's own mission is in no list: it has a place of its own.</summary>
    private void RefreshItems()
    {
        // Must come before CurrentMissionContent is read, or the list would be that of an earlier
        // refresh.
        Missions.RefreshCurrentMissions(Season);
        var all = Missions.CurrentMissionContent;
        // The button looks at all tabs, not just the chosen one, because its request claims for
        // the whole season.
        receiveAllButton.IsActive = all.Exists(static mission =>
            mission is { LoginCount: > 0, IsActive: true, IsVisible: true, Complete: true, IsHistory: false });
        scrollController.ClearItems();
        scrollController.AddItems(all.Where(mission => mission.LoginCount == TabBar.Current));
        for (var i = 0; i < tabMarks.Length; i++)
            tabMarks[i].Refresh(IsOpen(i + 1), all.FindAll(mission => mission.LoginCount == i + 1));
    }

    protected virtual void OnTabChosen(long tab) => ResetScroll();

    /// <summary>
    /// The items go in before the scroll is reset, so the reset works on the new list.
    /// </summary>
    private void ResetScroll()
    {
        RefreshItems();
        scrollController.ResetScroll();
    }

    /// <summary>Some way into the season.</summary>
    protected void Sample(long season)
    {
        SampleAccount.Fill();
        Missions.Initialize();
        Missions.SyncGuideMissionSeasons(
            new() { GuideMissionSeasonDBs = [new() { SeasonId = season, LoginCount = 3, StartDate = ServerClock.Now.AddDays(-2) }] });
        // Missions of tab 0 are left out, so the sample marks just those behind tabs.
        List<GuideMissionInfo> missions = [.. DataManager.Need<MissionData>().GetGuideMissionsBySeason(season)
            .Where(static mission => mission.TabNumber > 0)];
        // Each fourth mission is left unfinished with a progress of 1: of the first eight, those
        // at positions 3 and 7. The first three then go into the history, so claimed, claimable
        // and unfinished rows can be seen together.
        Missions.SyncProgressMissions(
            [.. missions.Select(static (mission, i) =>
                new MissionProgressDB { MissionUniqueId = mission.Id, Complete = i % 4 != 3,
                    ProgressParameters = new() { [0] = i % 4 == 3 ? 1 : mission.CompleteConditionCount } })], true, false);
        Missions.SyncHistoryMissions([.. missions.Take(3).Select(static mission => mission.Id)], false);
        Initialize(DataManager.Need<MissionData>().GetGuideSeason(season)!);
    }
}

/// <summary>What waits behind a tab: something to claim, nothing more, or its opening.</summary>
public sealed class UIGuideMissionDayTab : Behaviour
{
    [Bind] public SceneObject redDot = null!, clearTag = null!, disableObject = null!;

    public void SetName(ZorvToggle tab, string textKey)
    {
        // Inactive labels are included, since a toggle may hide the label of the state it is not
        // in.
        foreach (var label in tab.GetComponentsInChildren<Label>(includeInactive: true))
            label.Text = ScreenLooks.Localize(textKey);
    }

    public void Refresh(bool isOpen, List<MissionContentBase> missions)
    {
        disableObject.SetActive(!isOpen);
        redDot.SetActive(isOpen && missions.Exists(static mission => mission is { IsVisible: true, Complete: true, IsHistory: false }));
        // TrueForAll is true for an empty list, so an open tab without missions carries the tag as
        // well.
        clearTag.SetActive(isOpen && missions.TrueForAll(static mission => mission.IsHistory));
    }
}
