/*
 * Lists the raid rooms for a chosen boss and difficulty. Choosing a boss sets which difficulties
 * can be chosen and selects the highest; a change of difficulty or the refresh button starts
 * CoAskRooms. The answer comes as a message: HandelRaidListMessage fills roomList, and the waiting
 * routine then turns it into rows. Season, boss tab and difficulty tab together say what is asked
 * for, so curSeason must be set before a tab is chosen.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The open rooms of one boss at one difficulty. No button leads here: the screen is opened by its name.</summary>
public sealed class UIRaidLobby_List : UIBase
{
    [Bind] public DifficultyTabController DifficultyTab = null!;
    [Bind] public IntTabController BossTab = null!;
    [Bind] public RaidListScollViewController ScrollView = null!;
    [Bind] public ZorvButton RefreshButton = null!;
    [Bind] public Picture BossPortrait = null!, place = null!;

    /// <summary>Each boss's tab says his name in both of its looks.</summary>
    public Label[] GroupSelectLabel = [], GroupNoneSelectLabel = [];

    /// <summary>
    /// Emptied before each request and filled by the message's handler; it holds rooms, while the
    /// list on the screen holds stage ids.
    /// </summary>
    private readonly List<RaidDB> roomList = [];
    private RaidSeasonInfo? curSeason;
    private Routine? asking;

    private static RaidObject Raid => ZorvAccount.Instance.RaidObject;

    /// <summary>
    /// Null without a season, or when the tab's number is beyond the season's bosses.
    /// </summary>
    private string? Group => curSeason?.OpenRaidBossGroup.ElementAtOrDefault(BossTab.Current);

    protected override void OnCreate()
    {
        base.OnCreate();
        RefreshButton.onClick.Add(OnClickRefresh);
        this.Hear<RaidListResponseMessage>(HandelRaidListMessage);
        // Both arrays follow the order of the tabs, so one index serves the tab, its two labels
        // and the boss's group.
        GroupSelectLabel = [.. BossTab.Tabs.Select(static tab => LabelOf(tab.Activate))];
        GroupNoneSelectLabel = [.. BossTab.Tabs.Select(static tab => LabelOf(tab.Deactivate))];
    }

    /// <summary>
    /// Looks through inactive parts too, as one of a tab's two looks may be hidden. A look without
    /// a label throws, so each tab needs one in both.
    /// </summary>
    private static Label LabelOf(IEnumerable<SceneObject> look) =>
        look.Select(static part => part.GetComponentInChildren<Label>(true)).First(static label => label != null)!;

    /// <summary>Opened by its name, it may come before the raid's lobby has asked for the season.</summary>
    public override IEnumerator Co_Loading()
    {
        ZorvAccount.Instance.ActivateRaidObject(ContentType.Raid);
        yield return base.Co_Loading();
        if (Raid.RaidSeasonInfo == null)
            yield return NetworkTaskManager.Send<RaidLobbyNetworkTask>();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        curSeason = Raid.RaidSeasonInfo;
        var groups = curSeason?.OpenRaidBossGroup ?? [];
        // Tabs without a boss are hidden: with two bosses and three tabs the third goes.
        for (var i = 0; i < BossTab.Tabs.Length; i++)
        {
            var name = groups.ElementAtOrDefault(i);
            BossTab.Tabs[i].SceneObject.SetActive(!string.IsNullOrEmpty(name));
            if (!string.IsNullOrEmpty(name))
                GroupSelectLabel[i].Text = GroupNoneSelectLabel[i].Text = RaidData.GetBossName(name);
        }
        // Taken off before it is put on, so opening the screen again without closing it doesn't
        // attach the handler twice. Both are attached before SetTab, so the first choice can reach
        // them.
        DifficultyTab.OnChanged -= OnDifficultyChanged;
        DifficultyTab.OnChanged += OnDifficultyChanged;
        BossTab.OnChanged -= OnBossChanged;
        BossTab.OnChanged += OnBossChanged;
        BossTab.SetTab(0);
    }

    public override void OnClosed()
    {
        DifficultyTab.OnChanged -= OnDifficultyChanged;
        BossTab.OnChanged -= OnBossChanged;
        base.OnClosed();
    }

    public void OnBossChanged(bool on, int index)
    {
        if (!on)
            return;
        var highest = Raid.RaidLobbyInfo?.PlayableHighestDifficulty?.GetValueOrDefault(Group ?? "") ?? Difficulty.Normal;
        // Difficulties above the highest are disabled. Below, the lock is lifted just where there
        // is one, so a tab's present state isn't disturbed for nothing.
        foreach (var difficulty in DifficultyTab)
            if (difficulty > highest)
                DifficultyTab.SetDisable(difficulty, true);
            else if (DifficultyTab[difficulty].ToggleState == ZorvToggleState.Disable)
                DifficultyTab.SetDisable(difficulty, false);
        // Comes after the tabs were enabled, so the one chosen can be used; the change leads
        // through OnDifficultyChanged to the request for rooms.
        DifficultyTab.SetTab(highest);
        var stage = DataManager.Need<RaidData>().GetStage(ContentType.Raid, Group ?? "", highest);
        UIRaidLobby.ShowPlace(place, stage);
        if (stage != null)
            UIService.SetRaidBossPortraitTexture(BossPortrait, stage.PortraitPath);
    }

    public void OnDifficultyChanged(bool on, Difficulty difficulty)
    {
        if (on)
            OnClickRefresh();
    }

    public void OnClickRefresh()
    {
        // Ends a wait that is still running, so that an older choice doesn't write its rows over
        // the newer one's.
        StopRoutine(asking);
        asking = StartRoutine(CoAskRooms());
    }

    private IEnumerator CoAskRooms()
    {
        roomList.Clear();
        ScrollView.ClearItems();
        yield return NetworkTaskManager.Send<RaidListNetworkTask>(task =>
        {
            task.RaidRoomSortOption = RaidRoomSortOption.HPHigh;
            task.RaidBossGroup = Group;
            task.RaidDifficulty = DifficultyTab.Current;
        });
        ScrollView.ClearItems();
        // Several rooms may be for the same stage, and a row knows just the stage: rooms at stages
        // 7, 7 and 9 make two rows.
        ScrollView.AddItems(StagesToShow().Distinct());
        ScrollView.ResetScroll();
    }

    /// <summary>The rooms' bosses; without a room, the one for whom it would be opened.</summary>
    private IEnumerable<long> StagesToShow() => roomList.Count > 0 ? roomList.Select(static room => room.UniqueId)
        : Group is string group && DataManager.Need<RaidData>().GetStage(ContentType.Raid, group, DifficultyTab.Current) is RaidStageInfo stage
        ? [stage.Id] : [];

    private void HandelRaidListMessage(RaidListResponseMessage told)
    {
        if (told.Response is not RaidListResponse response)
            return;
        roomList.Clear();
        // Rooms the player has made or entered are marked and stand before the others. A list
        // missing from the answer counts as empty.
        foreach (var room in (response.CreateRaidDBs ?? []).Concat(response.EnterRaidDBs ?? []))
        {
            room.IsEnterRoom = true;
            roomList.Add(room);
        }
        roomList.AddRange(response.ListRaidDBs ?? []);
    }

    public override void Sample() => RaidSamples.Fill();
}
