/*
 * Opens and runs the lobby of a world raid season. Initialize picks the season, Co_Loading fetches
 * its data and builds its place, and OnOpened chooses the info panel and tells any unheard stories
 * before RefreshOnEnter fills the zones and starts the arrival animation. After that, answers from
 * the server lead to Refresh, which updates the same zones without setting their balloons again.
 * The place object is kept between openings and replaced only when a season names a different
 * prefab. OnClosed ends the health loop that RefreshOnEnter started.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Where the whole city fights: the season's place with its bosses, whose health falls while one looks.</summary>
public sealed partial class UIWorldRaidLobby : UIBase
{
    private const string UsualPanel = "Season_Common", UsualGround = "UIs/01_Common/38_WorldRaid/Location_WorldRaid_BG_814";

    [Bind] public ScrollView LocationScrollView = null!;
    [Bind] public Picture CurrentSeasonLobbyBG = null!;
    [Bind] public SceneObject LobbyBGGradient = null!, OpenEventObject = null!;
    [Bind] public ClipPlayer OpenEventAnimation = null!;

    private SceneObject? locationObject;
    private UIWorldRaidSeasonOption? seasonOption;
    /// <summary>
    /// Set by Initialize and used up by the next Co_Loading, which waits a frame if an old place
    /// was given up.
    /// </summary>
    private bool needChangeLocationPrefab;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    public WorldRaidSeasonInfo? SeasonInfo { get; private set; }

    /// <summary>
    /// Holds the closed zones of the place too. Work on what the player can see goes through
    /// OpenedZones instead.
    /// </summary>
    public List<UIWorldRaidZone> WorldRaidZones { get; private set; } = [];

    /// <summary>The season's own, or the usual one.</summary>
    public UIWorldRaidLobbySeasonInfo? CurrentSeasonInfoPrefab { get; private set; }

    /// <summary>
    /// Checked again at each loop, so a zone that opens while the lobby is up is included from the
    /// next refresh on.
    /// </summary>
    private IEnumerable<UIWorldRaidZone> OpenedZones => WorldRaidZones.Where(static zone => zone.IsZoneOpened);

    public override List<string>? needStackUIs => [nameof(UILobby)];

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<WorldRaidLobbyResponseMessage>(_ => RefreshLobbyUI());
        // A boss list answer redraws the zones only if its message asks for a toast; others pass
        // without a refresh here.
        this.Hear<WorldRaidBossListResponseMessage>(message =>
        {
            if (message.IsShowToast)
                Refresh();
        });
    }

    /// <summary>Before it opens. A season with another place gives the old one up.</summary>
    public void Initialize(WorldRaidSeasonInfo seasonInfo)
    {
        // Compared before SeasonInfo is overwritten below. On a first opening there is no place
        // yet, so nothing has to be given up.
        needChangeLocationPrefab = locationObject != null && SeasonInfo?.LobbyPrefabName != seasonInfo.LobbyPrefabName;
        if (needChangeLocationPrefab)
        {
            // The option and the zones belong to the destroyed place, so they are dropped with it.
            // The empty locationObject is what makes Co_Loading build a new one.
            Destroy(locationObject!);
            locationObject = null;
            seasonOption = null;
            WorldRaidZones = [];
        }
        SeasonInfo = seasonInfo;
        Raid.CurrentSeasonInfo = seasonInfo;
    }

    // Loading.

    public override IEnumerator Co_Loading()
    {
        // A shortcut names no season.
        if (SeasonInfo == null && Raid.FindSeason() is WorldRaidSeasonInfo running)
            Initialize(running);
        if (SeasonInfo is WorldRaidSeasonInfo known)
            Raid.SetEnterParcelInfo((long)known.EnterTicket);
        yield return base.Co_Loading();
        // Without a season there is nothing to ask for or build; OnOpened then finds none and
        // shows its popup.
        if (SeasonInfo is not WorldRaidSeasonInfo season)
            yield break;
        // Keeps the destruction of the old place and the creation of the new one out of the same
        // frame.
        if (needChangeLocationPrefab)
            yield return null;
        needChangeLocationPrefab = false;
        yield return NetworkTaskManager.Send(new WorldRaidLobbyNetworkTask { SeasonId = season.SeasonId });
        // The list is asked for only while the season is live, and before the place is built, so
        // the bosses are there when RefreshOnEnter sets the balloons.
        if (season.IsSeasonLivePeriod(ServerClock.Now))
            yield return NetworkTaskManager.Send(new WorldRaidBossListNetworkTask
            {
                SeasonId = season.SeasonId,
                Sync = WorldRaidBossListNetworkTask.SyncType.Manual,
            });
        // A place kept from an earlier opening is used again and only switched on.
        if (locationObject == null)
            yield return CoLoadSeasonLocation(season);
        if (locationObject != null)
            locationObject.SetActive(true);
    }

    private IEnumerator CoLoadSeasonLocation(WorldRaidSeasonInfo season)
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        var load = new Answer<Template?>(done => ResourceService.LoadAsync(season.LobbyPrefabName, done));
        yield return load;
        // A failed load leaves locationObject null, which OnOpened answers with a popup and the
        // way back.
        if (load.Value is not Template template)
            yield break;
        locationObject = template.Create(LocationScrollView.Transform);
        locationObject.SetLayerOfTree(SceneObject.Layer);
        WorldRaidZones = locationObject.Transform.GetComponentsInChildren<UIWorldRaidZone>(includeInactive: true);
        // Of a panel's depth the screen manager keeps the last two digits.
        var depth = LocationScrollView.Panel.Depth;
        // The panels keep their order among themselves but are numbered on from the scroll view's
        // depth: with that at 10, depths 5, 40 and 300 become 11, 12 and 13. OrderBy has read all
        // depths before the first one is changed.
        foreach (var panel in locationObject.Transform.GetComponentsInChildren<Panel>(includeInactive: true).OrderBy(static panel => panel.Depth))
            panel.Depth = ++depth;
        // A place may come without options; it then has no animation player, and the gradient
        // stays off wherever SetSeasonPrefab sets it.
        seasonOption = locationObject.GetComponent<UIWorldRaidSeasonOption>();
        if (seasonOption != null)
            seasonOption.ApplyOptions(this);
    }

    /// <summary>From a battle's end there is nothing below it: the event's own place comes first, if it has one.</summary>
    protected override IEnumerator CreateStackUI()
    {
        // Someone who came by way of the work screen gets it back in between, above the main lobby
        // and below the event's.
        string[] names = Raid.FromUI == WorldRaidObject.FromUIScene.Work ? [nameof(UILobby), nameof(UIWork), nameof(UIEventLobby)]
            : [nameof(UILobby), nameof(UIEventLobby)];
        return EventWays.CoPutUnder(names, SeasonInfo?.EventContentId ?? 0);
    }

    // Opening.

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Catches both a missing season and a place that didn't load. Nothing further is set up,
        // and the popup's answer leads back.
        if (SeasonInfo is not WorldRaidSeasonInfo season || locationObject == null)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("POPUP_TEXT_WORLDRAID_NOPLACE", OnBack));
            return;
        }
        LocationScrollView.ResetPosition();
        SetSeasonPrefab(season);
        ShowEnterScenario(season);
    }

    private void SetSeasonPrefab(WorldRaidSeasonInfo season)
    {
        // A season without a background path leaves both picture and gradient as they are.
        if (season.LobbyBGPath != "")
        {
            UIService.SetUITexture(CurrentSeasonLobbyBG, season.LobbyBGPath, UsualGround);
            LobbyBGGradient.SetActive(seasonOption is { LobbyBGGradient: true });
        }
        var panels = GetComponentsInChildren<UIWorldRaidLobbySeasonInfo>(includeInactive: true);
        // All are hidden first, because the lobby may still show the panel of the season it was
        // opened with before.
        foreach (var panel in panels)
            panel.SceneObject.SetActive(false);
        // A theme panel that is asked for but not found falls back to Season_Common, just as if no
        // theme were used.
        CurrentSeasonInfoPrefab = (season.UseLobbyTheme ? panels.Find(panel => panel.Name == season.LobbyThemePrefabName) : null)
            ?? panels.Find(static panel => panel.Name == UsualPanel);
        if (CurrentSeasonInfoPrefab == null)
            return;
        // Switched on before Initialize, so the panel is active when it sets itself up.
        CurrentSeasonInfoPrefab.SceneObject.SetActive(true);
        CurrentSeasonInfoPrefab.Initialize(this);
    }

    /// <summary>
    /// What hasn't been heard yet: on arrival, and whatever has become true meanwhile. The stories call for help, so the next season tells them
    /// to players that come when all is over.
    /// </summary>
    private void ShowEnterScenario(WorldRaidSeasonInfo season)
    {
        if (season.IsOver(ServerClock.Now))
        {
            RefreshOnEnter(season);
            return;
        }
        // The arrival story's key is put in front of the keys whose condition is open, and each
        // key then gives its groups only if it still needs playing. If the arrival story was heard
        // and one condition has opened since, only that condition's groups remain.
        long[] groups =
        [
            .. season.ConditionScenarioGroups
                .Where(told => Raid.CheckOpenCondition(season.SeasonId, told.ScenarioOutputConditionId, out _).Condition == OpenCondition.Open)
                .Select(static told => told.ConditionScenarioGroupid).Prepend(season.WorldRaidLobbyEnterScenario)
                .SelectMany(key => WorldRaidObject.NeedPlayWorldRaidScenario(key, season.SeasonId, out var row)
                    ? row!.Value.GetScenarioGroupIdArray() : []),
        ];
        if (groups.Length == 0)
        {
            RefreshOnEnter(season);
            return;
        }
        // The groups are fixed before the stories start, so the ones recorded as heard are the
        // ones that were played. RefreshOnEnter is handed on as the last step, since the zones are
        // still to be filled.
        PlayStoryOnOpen(groups, () =>
        {
            foreach (var group in groups)
                ZorvAccount.Instance.ScenarioHistory.SyncEventReturnSeasonGroupHistoryDB(season.EventContentId, group);
        }, () => RefreshOnEnter(season));
    }

    private void RefreshOnEnter(WorldRaidSeasonInfo season)
    {
        // The operator calls made from here to EndCollectOperatorOrder are gathered, with the
        // season's own arrival call ahead of whatever the zones' refresh leads to.
        Raid.StartCollectOperatorOrder();
        // Outside the live period the lobby still opens, but no health loop runs.
        if (season.IsSeasonLivePeriod(ServerClock.Now))
            StartAutoSync(season);
        Raid.RequestShowOperator(season.MapEnterOperator);
        foreach (var zone in OpenedZones)
        {
            // The balloons are set before the refresh, which works on them. Refresh leaves this
            // step out because they are set by then.
            zone.SetBalloons(season.SeasonId);
            zone.Refresh(true);
        }
        // The lobby asks the zones, which know their bosses only now.
        RefreshLobbyUI();
        // Comes after the zones are filled, as the player works on their balloons. The shortcut
        // popup is passed as the callback, so it waits for the arrival animation.
        if (seasonOption is { AnimationPlayer: UIWorldRaidAniPlayer player } && player != null)
            player.StartPlayOnEnterLobby(() =>
                ZorvAccount.Instance.ContentsShortcut.ShowMoveToScenarioShortcutPopup(ContentType.WorldRaid, season.EventContentId));
        Raid.EndCollectOperatorOrder();
    }

    // While it is open.

    /// <summary>After an answer that came by itself.</summary>
    public override void Refresh()
    {
        // An answer can arrive before the place is built or after its load failed.
        if (locationObject == null)
            return;
        RefreshLobbyUI();
        // Passes false where RefreshOnEnter passes true, so a zone can tell an update from an
        // arrival.
        foreach (var zone in OpenedZones)
            zone.Refresh(false);
        if (seasonOption is { AnimationPlayer: UIWorldRaidAniPlayer player } && player != null)
            player.StartPlayOnRefresh(false, null);
    }

    private void RefreshLobbyUI()
    {
        if (CurrentSeasonInfoPrefab != null)
            CurrentSeasonInfoPrefab.Refresh();
    }

    public void RefreshEnterParcel()
    {
        if (CurrentSeasonInfoPrefab != null)
            CurrentSeasonInfoPrefab.RefreshEnterParcel();
    }

    public UIWorldRaidSeasonOption? GetSeasonOption() => seasonOption;

    public Transform GetLocationPanel() => LocationScrollView.Transform;

    public override void PlayBGM()
    {
        if (SeasonInfo != null)
            PlayBGMByEventId(SeasonInfo.EventContentId);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        UIManager.Instance.Close<UIInformationPopup>();
        UIManager.Instance.Close<UIPopup_Option>();
        UIManager.Instance.Close<UIOperator>();
        // Ends the loop, so a closed lobby sends no more requests, and clears the health values so
        // that the next opening starts from what the server tells.
        StopAutoSync();
        // Goes through WorldRaidZones, not OpenedZones, so balloons in closed zones are brought to
        // their end as well. The place is kept, and a clip cut off halfway would otherwise still
        // stand so at the next opening.
        foreach (var balloon in WorldRaidZones.SelectMany(static zone => zone.Balloons))
            balloon.SetAniCurrentAppearStateLastFrame();
    }

    public override void SampleLoading() => WorldRaidSamples.Fill();
}
