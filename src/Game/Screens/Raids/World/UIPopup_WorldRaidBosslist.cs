/*
 * Lists the world raid's bosses with their health, time left and number of fighters. SetInfo has
 * to give the season before SetData picks the groups to show, sorts them by state and hands their
 * ids to the rows. Each row looks up season, group and state for itself, and keeps the state for
 * its button and for health messages. A new boss list from the server refreshes the rows, while
 * the choice and order of bosses change with the next SetData.
 */
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

/// <summary>All bosses of the season that have come, the shared ones first.</summary>
public sealed class UIPopup_WorldRaidBosslist : UIBase
{
    [Bind] public UIWorldRaidBosslistScrollViewController ScrollView = null!;
    [Bind] public UIWorldRaidEnterParcel EnterParcel = null!;

    private WorldRaidSeasonInfo? seasonInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<WorldRaidBossListResponseMessage>(_ => ScrollView.Refresh());
    }

    public void SetInfo(WorldRaidSeasonInfo currentSeasonInfo) => seasonInfo = currentSeasonInfo;

    public void SetData(List<long> displayGroupIds)
    {
        if (seasonInfo is not WorldRaidSeasonInfo season)
            return;
        var raids = DataManager.Need<WorldRaidData>();
        ScrollView.ClearItems();
        // Ids without a group are dropped, and so are bosses at place 0. Order compares the pairs
        // by place and then by group id: a world boss 5, a scenario boss 2 and a world boss 3 come
        // out as 3, 5, 2.
        ScrollView.AddItems(displayGroupIds.Select(id => raids.TryGetGroupInfo(id, out var group) ? group : null).OfType<WorldRaidBossGroupInfo>()
            .Select(group => (Place: PlaceOf(season, group), group.GroupId)).Where(static boss => boss.Place > 0).Order()
            .Select(boss => new UIWorldRaidBosslistInfo(season.SeasonId, boss.GroupId)));
        ScrollView.ResetScroll();
        EnterParcel.SceneObject.SetActive(!season.HideWorldRaidTicketUI);
        if (!season.HideWorldRaidTicketUI)
            EnterParcel.SetData(season);
    }

    /// <summary>0 for one that isn't listed.</summary>
    private static int PlaceOf(WorldRaidSeasonInfo season, WorldRaidBossGroupInfo group) =>
        ZorvAccount.Instance.WorldRaidObject.GetCurrentBossAppearState(season, group) switch
        {
            BossAppearState.World => 1,
            BossAppearState.Scenario => 2,
            BossAppearState.Clear => DataManager.Need<WorldRaidData>().ContainScenarioBoss(group.GroupId) ? 3 : 4,
            _ => 0,
        };

    public override void Sample() => SetInfo(WorldRaidSamples.Fill());

    public override void SampleOpened() => SetData([1, 2, 3]);
}

/// <summary>
/// Carries ids and not the data itself, so a row looks up the boss's present state each time it is
/// set.
/// </summary>
public sealed record UIWorldRaidBosslistInfo(long SeasonId, long GroupId);

public sealed class UIWorldRaidBosslistScrollViewController : ScrollViewController<UIWorldRaidBosslistInfo>;

public sealed class UIWorldRaidBosslist : ScrollViewElement<UIWorldRaidBosslistInfo>
{
    [Bind] public Label RemainTime = null!, NameLabel = null!, HPLabel = null!, HPRateLabel = null!;
    [Bind] public Picture BossPortrait = null!;
    [Bind] public Slider HPGauge = null!;
    [Bind] public ZorvButton ShortcutButton = null!;
    [Bind] public SceneObject HpSet = null!, TimeTag = null!, LastBossTag = null!, ClearTag = null!, Dim = null!;
    [Bind] public SceneObject UserTag_Little = null!, UserTag_Middle = null!, UserTag_High = null!, UserTag_VeryHigh = null!;

    private WorldRaidSeasonInfo? seasonInfo;
    private WorldRaidBossGroupInfo? groupInfo;
    /// <summary>
    /// The state at the last SetData. Health messages and the button go by it, so a change shows
    /// when the row is set again.
    /// </summary>
    private BossAppearState currentAppearState;
    private Routine? timer;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        ShortcutButton.onClick.Add(OnClickShortcut);
        this.Hear<WorldBossHpFakeSyncCallBackMessage>(message =>
        {
            // Health sent between two lists counts just for a shared boss that is up, and for this
            // row's group; other messages leave the row alone.
            if (currentAppearState == BossAppearState.World && groupInfo != null && message.TryGetHp(groupInfo.GroupId, out var health))
                SetHp(health);
        });
    }

    /// <summary>Rows are used again for other bosses, so all of it is set.</summary>
    public override void SetData(UIWorldRaidBosslistInfo data)
    {
        var raids = DataManager.Need<WorldRaidData>();
        // Stands before the lookup and its early return, or the former boss's timer would go on
        // writing into this row's label.
        StopRoutine(timer);
        // The single bar makes both lookups run. With a double one, a missing season would skip
        // the second, and the row would keep the group of its former boss.
        if (!raids.TryGetSeasonInfo(data.SeasonId, out seasonInfo) | !raids.TryGetGroupInfo(data.GroupId, out groupInfo)
            || seasonInfo == null || groupInfo == null)
            return;
        currentAppearState = Raid.GetCurrentBossAppearState(seasonInfo, groupInfo);
        var (isUp, isCleared, hasStoryBoss) = (currentAppearState == BossAppearState.World, currentAppearState == BossAppearState.Clear,
            raids.ContainScenarioBoss(groupInfo.GroupId));
        // A boss without a portrait for the list is shown with his parcel's portrait.
        UIService.SetUITexture(BossPortrait,
            groupInfo.WorldBossListPortrait == "" ? groupInfo.WorldBossParcelPortrait : groupInfo.WorldBossListPortrait, "");
        NameLabel.Text = groupInfo.GetWorldBossName();
        HpSet.SetActive(isUp);
        TimeTag.SetActive(isUp);
        RemainTime.SceneObject.SetActive(isUp);
        LastBossTag.SetActive(currentAppearState == BossAppearState.Scenario);
        ClearTag.SetActive(isCleared);
        // A cleared boss who also has a scenario fight stays bright and keeps his button, since he
        // can still be entered; without one he is dimmed and the button goes. A boss in the Ready
        // state has no button either.
        Dim.SetActive(isCleared && !hasStoryBoss);
        ShortcutButton.SceneObject.SetActive(currentAppearState != BossAppearState.Ready && (!isCleared || hasStoryBoss));
        var boss = Raid.GetWorldBossDB(groupInfo.GroupId);
        // The crowd is that of the shared fight, so it counts as 0 unless the boss is up, whatever
        // number is still stored for him.
        WorldRaidTexts.ShowCrowd(isUp ? boss?.Participants ?? 0 : 0, UserTag_Little, UserTag_Middle, UserTag_High, UserTag_VeryHigh);
        // Until the server has told of this boss, his full health from the data is used.
        SetHp(boss?.HP ?? groupInfo.WorldBossHP);
        if (isUp)
            timer = StartRoutine(WorldRaidTexts.CoRemainTimer(RemainTime, seasonInfo, groupInfo.GroupId));
    }

    public void SetHp(long bossHp)
    {
        // Without a group the whole is 0, which is passed on as it is; the share and the rate are
        // left to WorldRaidTexts.
        var whole = groupInfo?.WorldBossHP ?? 0;
        HPLabel.Text = WorldRaidTexts.Number(bossHp);
        HPGauge.Value = WorldRaidTexts.Share(bossHp, whole);
        HPRateLabel.Text = WorldRaidTexts.Rate(bossHp, whole);
    }

    public void OnClickShortcut()
    {
        // A row whose season or group wasn't found does nothing when clicked.
        if (seasonInfo != null && groupInfo != null)
            Raid.OpenBossEnterPopup(seasonInfo, groupInfo, currentAppearState);
    }
}
