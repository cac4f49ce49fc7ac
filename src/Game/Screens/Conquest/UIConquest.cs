/*
 * Shows a season's conquest map and carries it from loading to closing. Initialize must name the
 * season first; Co_Loading then asks the server, picks difficulty and step from the save, and
 * builds land and background through CoLoadMap. Map stays null unless all of that worked, and
 * OnOpened takes this as the sign to leave. Otherwise OnOpened fills the UI and starts the story,
 * guide and first visit in CoBegin, which ends by handing over to news. OnClosed undoes what
 * belonged to this map, as the screen can be opened again.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A season's land. The player takes it tile by tile; what comes of it is shown on the map, one thing after the other.</summary>
public sealed partial class UIConquest : UIBase
{
    [Bind]
    public ZorvButton BackButton = null!, playGuideButton = null!, previousStep = null!, nextStep = null!, challengeButton = null!,
        ErosionInfoButton = null!;
    [Bind] public Label dropdownStepLabel = null!, conquestGoal = null!, tileCount = null!, boxCount = null!, mapName = null!;
    [Bind] public Label calculateGaugeText = null!, suddenEventGaugeText = null!, calculateHint = null!;
    [Bind] public SceneObject materialGaugeRoot = null!;
    [Bind] public Sprite materialIcon = null!;
    [Bind] public Label materialCount = null!;
    [Bind] public Slider calculateGauge = null!, suddenEventGauge = null!;
    [Bind] public ConquestStepLock stepLockRoot = null!;
    [Bind] public ConquestFloodAlarm erosionAlarmDisplayBar = null!;
    [Bind]
    public SceneObject suddenEventRoot = null!, calculateRoot = null!, TagRoot = null!, hud = null!, gauges = null!,
        ErosionInfoButtonYellowDot = null!;
    [Bind] public HexaUIConquest HexaUIPopup = null!;
    [Bind] public HexaUIConquestUnitInfo HexaUIResourceUnitInfo = null!;
    [Bind] public ClipPlayer Banners = null!;
    [Bind] public Label bannerTitle = null!, bannerText = null!;

    /// <summary>Over land that pays.</summary>
    [Bind] public UIHexaTileCalculateReward HexaTileCalculateReward = null!, HexaTileBase = null!;

    /// <summary>
    /// Made by AddTagUI for units of the current map, and destroyed with it in OnClosed.
    /// </summary>
    private readonly List<HexaUIConquestUnitInfo> tagList = [];
    /// <summary>
    /// Kept from one map to the next: OnClosed only takes their tiles away, and ShowTags hands them
    /// out again. CoBringCoins lets those of calculateTags fly that have a tile.
    /// </summary>
    private readonly List<UIHexaTileCalculateReward> calculateTags = [], baseTags = [];
    private HexaStage stage = null!;
    /// <summary>
    /// Null until Initialize. What may be asked before that, such as IsMainStory and PlayBGM,
    /// checks for it.
    /// </summary>
    private EventContentSeasonInfo seasonInfo = null!;
    /// <summary>
    /// Filled by Co_Loading from the season's content id; the names below are read from it.
    /// </summary>
    private ConquestEventExcel eventExcel;
    /// <summary>
    /// The tile whose menu is open, or null. Select and UnselectTileVisual set it together with the
    /// mark on the tile.
    /// </summary>
    private ConquestTileVisual? selectedTileVisual;
    /// <summary>
    /// Null between maps, and also where the background has no such component, so its users check
    /// first.
    /// </summary>
    private ConquestMapBackgroundVisual? mapBackgroundVisual;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private static ConquestData Data => DataManager.Need<ConquestData>();

    /// <summary>
    /// Null while loading and after a failed load. Set only when the land is fully built.
    /// </summary>
    public ConquestTileMapVisual? Map { get; private set; }

    public ConquestEventExcel EventExcel => eventExcel;

    public long ConquestEventContentId => seasonInfo.EventContentId;

    public ConquestFlood Flood { get; private set; } = null!;

    public StageDifficulty CurrentStageDifficulty { get; private set; } = StageDifficulty.Normal;

    /// <summary>
    /// Counts from 0 within CurrentStageDifficulty, so the two belong together and GoTo changes
    /// both at once.
    /// </summary>
    public int CurrentViewingStep { get; private set; }

    /// <summary>
    /// The highest open step of the current difficulty, or -1 if none is, so that step 0 too counts
    /// as closed.
    /// </summary>
    public int MaxOpenedStep => Conquest.DifficultyStepDict?.GetValueOrDefault(CurrentStageDifficulty, -1) ?? -1;

    public bool IsMainStory => seasonInfo?.EventContentReleaseType == EventContentReleaseType.MainStory;

    public string LocalizeStep => Word(eventExcel.LocalizeStep);

    public string LocalizeTile => Word(eventExcel.LocalizeTile);

    /// <summary>
    /// Seasons of type Event01 use the word for unexpected events, others the one for erosions.
    /// </summary>
    public string LocalizeSudden => Word(eventExcel.ConquestEventType == ConquestEventType.Event01 ? eventExcel.LocalizeUnexpected
        : eventExcel.LocalizeErosions);

    private string LocalizeManage => Word(eventExcel.LocalizeManage);

    public string LocalizeUpgrade => Word(eventExcel.LocalizeUpgrade);

    public string LocalizeTreasureBox => Word(eventExcel.LocalizeTreasureBox);

    private static string Word(string key) => ScreenLooks.Localize(key);

    /// <summary>
    /// Looked up anew at each use, by the season's id, so it needs seasonInfo. Changes to it last
    /// only once Seasons.Save is called, as SaveView does.
    /// </summary>
    private ConquestSaveData Seen => Seasons.GetConquestMainstorySaveDataByEventContentId(seasonInfo.EventContentId);

    private static ConquestSaveDataDict Seasons => ClientSaveDataRepository.Instance.Get<ConquestSaveDataDict>();

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIEventLobby)];

    /// <summary>From a battle's end there is nothing below it: the event's own place comes first, as on the way here.</summary>
    protected override IEnumerator CreateStackUI() => EventWays.CoPutUnder(needStackUIs!, seasonInfo?.EventContentId ?? 0);

    /// <summary>
    /// Connects the buttons and fingers to their handlers. They read the current step when pressed,
    /// so they stay right when the map changes.
    /// </summary>
    protected override void OnCreate()
    {
        base.OnCreate();
        stage = AddComponent<HexaStage>();
        stage.Mover.IsExact = true;
        stage.Stage.Fingers.Tapped += Tap;
        BackButton.onClick.Set(OnBack);
        playGuideButton.onClick.Set(ShowGuide);
        // No range check is needed here: ShowStep ignores a step without a row, such as -1.
        previousStep.onClick.Set(() => ShowStep(CurrentViewingStep - 1));
        nextStep.onClick.Set(() => ShowStep(CurrentViewingStep + 1));
        challengeButton.onClick.Set(SwitchDifficulty);
        ErosionInfoButton.onClick.Set(() => UIManager.Instance.OpenAsync<UIPopup_Conquest_Erosion>(popup => popup.SetData(this)));
        // Must exist before Initialize, which calls Forget on it.
        news = new(this);
        this.Hear<ConquestNormalConquerNetworkMessage>(HandleConquer);
        PreparePopups();
    }

    /// <summary>Before it opens.</summary>
    public void Initialize(EventContentSeasonInfo season)
    {
        seasonInfo = season;
        Flood = new(season);
        news.Forget();
        HexaUIPopup.Initialize(this);
    }

    // Loading.

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Cleared first, so that each early end below leaves it null and OnOpened does not show
        // the former map.
        Map = null;
        if (seasonInfo == null || !Data.TryGetConquestEventExcel(seasonInfo.EventContentId, out eventExcel))
            yield break;
        if (!isSample)
        {
            AbstractNetworkTask ask = IsMainStory ? new ConquestMainStoryGetInfoNetworkTask { EventContentId = seasonInfo.EventContentId }
                : new ConquestGetInfoNetworkTask { EventContentId = seasonInfo.EventContentId };
            // The answer is not looked at here. Whether it brought this season's info is seen from
            // ConquestInfoDB below.
            yield return NetworkTaskManager.Send(ask);
        }
        // Only this season's own land is shown, whatever the account held before.
        if (Conquest.ConquestInfoDB?.EventContentId != seasonInfo.EventContentId)
            yield break;
        // Must come before the lines below, which take difficulty and step from the save.
        if (Conquest.IsFirstEnter)
            Seen.SetDefaultData();
        // A saved difficulty for which the season has no steps gives way to the normal one.
        CurrentStageDifficulty = StepsOf(Seen.StageDifficulty) > 0 ? Seen.StageDifficulty : StageDifficulty.Normal;
        // With three steps, a saved 4 becomes 2. The inner Max keeps the upper bound from being -1
        // when there are no steps, for which Math.Clamp would throw.
        CurrentViewingStep = Math.Clamp(Seen.CurrentViewingStepDict!.GetValueOrDefault(CurrentStageDifficulty), 0, Math.Max(0, StepCount - 1));
        yield return CoLoadMap();
    }

    /// <summary>
    /// A season or difficulty without rows counts as 0 steps.
    /// </summary>
    private int StepsOf(StageDifficulty difficulty) =>
        Data.GetDifficultyToMapExcelData(seasonInfo.EventContentId)?.GetValueOrDefault(difficulty)?.Count ?? 0;

    private int StepCount => StepsOf(CurrentStageDifficulty);

    private ConquestMapExcelData? StepRow(int step) => StepRow(CurrentStageDifficulty, step);

    private ConquestMapExcelData? StepRow(StageDifficulty difficulty, int step) =>
        Data.TryGetConquestMapExcel(seasonInfo.EventContentId, difficulty, step, out var row) ? row : null;

    /// <summary>
    /// Builds the land of the current step. Without a row for the step or a map file it ends early,
    /// and Map stays null.
    /// </summary>
    private IEnumerator CoLoadMap()
    {
        if (StepRow(CurrentViewingStep) is not ConquestMapExcelData step
            || Conquest.MapDataContainer?.GetConquestTileMap(CurrentStageDifficulty, CurrentViewingStep) is not ConquestTileMap land)
            yield break;
        var root = stage.Stage.Root;
        var ground = new Answer<Template?>(done => ResourceService.LoadAsync("Conquest/Background/" + step.ConquestMapBG, done));
        var map = stage.LayGround().AddComponent<ConquestTileMapVisual>();
        // Set before the build, so that units made during it can get their tags.
        map.UnitMade = AddTagUI;
        yield return map.CoBuild(land, CurrentStageDifficulty);
        map.SyncDB();
        // At the first visit the fog goes before the player's eyes.
        yield return map.CoSync(Conquest.IsFirstEnter ? -1 : MaxOpenedStep);
        // Land and background are both awaited before anything is shown. The answer may be null,
        // and the map then goes without a background.
        yield return ground;
        // The stage may have gone during the waits above; Map then stays null.
        if (root == null)
            yield break;
        // Set before ShowBackground and InitCamera, which both read it.
        Map = map;
        if (ground.Value is Template template)
            ShowBackground(template.Create(root));
        InitCamera(true);
        // The step is passed as a function, so the animation can follow when the player moves to
        // another.
        map.StartRoutine(map.CoPlayUnitAnimation(eventExcel, () => CurrentViewingStep));
    }

    /// <summary>What lies far below the map, and all that moves there when the map tells of it.</summary>
    private void ShowBackground(SceneObject ground)
    {
        foreach (var prop in ground.GetComponentsInChildren<IPropAnimationVisual>(includeInactive: true))
            prop.Initialize();
        // Not every background has one. Without it the ground still shows, but there is no fog to
        // set.
        mapBackgroundVisual = ground.GetComponentInChildren<ConquestMapBackgroundVisual>();
        if (mapBackgroundVisual == null)
            return;
        stage.Mover.Background = mapBackgroundVisual.SceneObject;
        // The tiles' positions are handed over grouped by step, because fog is set and removed by
        // step.
        mapBackgroundVisual.Initialize(Map!.ConquestTileVisualList.GroupBy(static tile => tile.Data.Step,
            static tile => tile.Transform.Position));
        // The map's own step, not the account's: at a first visit CoSync was given -1, though the
        // account may already hold an open step.
        mapBackgroundVisual.SetFog(Map.MaxOpenedStep);
    }

    /// <summary>
    /// Fits lens, limits and position to the step in view. An override from cameraSettings goes
    /// before the id in the step's row; if no setting is found, the camera stays as it is.
    /// </summary>
    private void InitCamera(bool jumps)
    {
        if (Map == null || !Data.TryGetConquestCameraSettingData(cameraSettings.GetValueOrDefault(CurrentViewingStep,
            StepRow(CurrentViewingStep)?.CameraSettingId ?? 0), out var row))
            return;
        // The default zoom is given only for a jump. On a glide null is passed in its place.
        stage.SetLens(row.CameraZoomMin, row.CameraZoomMax, jumps ? row.CameraZoomDefault : null, row.CameraAngle);
        // The other steps have views of their own.
        var middle = stage.SetLimits(Map.ConquestTileVisualList.Where(tile => tile.Data.Step == CurrentViewingStep)
            .Select(static tile => tile.Transform.Position),
            new Vector4(row.ConquestMapBoundaryOffsetLeft, row.ConquestMapBoundaryOffsetBottom, row.ConquestMapBoundaryOffsetRight,
                row.ConquestMapBoundaryOffsetTop), shift: new Vector2(row.ConquestMapCenterOffsetX, row.ConquestMapCenterOffsetY));
        // A glide takes time, and CoMoveToStep waits for it by IsTranslating.
        if (jumps)
            stage.Mover.SetPos(middle, false);
        else
            stage.Mover.PlayCameraTranslateAni(middle, false);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (Map == null)
        {
            // The call was refused, which was told, or a file is missing: there is nothing to stay for.
            if (UIManager.Instance.UIStack.Count > 1)
                OnBack();
            else
                BattleExit.ToLobby();
            return;
        }
        // CoBegin later reads from this button whether there is a guide at all, so it must be set
        // before the story starts.
        playGuideButton.SceneObject.SetActive(Data.TryGetPlayGuide(seasonInfo.EventContentId, out _));
        RefreshConquestUI();
        ReopenPopups(isBack);
        // CoBegin waits for the story, as it starts only when TellOnce calls back.
        if (!isSample)
            ScenarioTask.TellOnce(seasonInfo.OriginalEventContentId, [eventExcel.MapEnterScenarioGroupId], () => StartRoutine(CoBegin()));
    }

    /// <summary>A new player reads how it is played before anything moves on the map.</summary>
    private IEnumerator CoBegin()
    {
        if (playGuideButton.SceneObject.ActiveSelf && UIEventPlayGuide.IsNew(seasonInfo.EventContentId, EventContentType.Conquest))
        {
            yield return UIManager.Instance.Open<UIEventPlayGuide>(beforeLoading: guide =>
                guide.SetData(seasonInfo.EventContentId, EventContentType.Conquest));
            // Open ends when the guide is there, not when it has been read, so its closing is
            // waited for here.
            while (UIManager.Instance.IsOpened<UIEventPlayGuide>())
                yield return null;
        }
        if (Conquest.IsFirstEnter)
            using (InputProtecter.Hold(InputLayer.Animation))
            {
                // The land opens before the first visit is cleared. Cleared earlier, a show broken
                // off halfway would not count as a first visit any more.
                yield return news.CoOpenLand();
                Conquest.ClearFirstEnterInfo();
            }
        // Runs at later visits too; the story is offered only when news has finished telling.
        RefreshConquestState(OfferStory);
    }

    /// <summary>Land may have opened a story. Popups that have come back with the map go first.</summary>
    private void OfferStory()
    {
        if (OpenedPopupUIs.Count == 0)
            ZorvAccount.Instance.ContentsShortcut.ShowMoveToScenarioShortcutPopup(ContentType.Conquest, ConquestEventContentId);
    }

    private void ShowGuide() => UIEventPlayGuide.Open(seasonInfo.EventContentId, EventContentType.Conquest);

    /// <summary>
    /// Without a season 0 is passed on.
    /// </summary>
    public override void PlayBGM() => PlayBGMByEventId(seasonInfo?.OriginalEventContentId ?? 0);

    /// <summary>
    /// Clears what hangs on this map, so that the same screen can load another.
    /// </summary>
    public override void OnClosed()
    {
        // First, while the selected tile is still there to lose its mark; it also closes the menu
        // and shows the gauges again.
        UnselectTileVisual();
        foreach (var tag in tagList)
            if (tag != null)
                Destroy(tag.SceneObject);
        tagList.Clear();
        // These stay for the next map, but must let go of the tiles of this one.
        foreach (var tag in calculateTags.Concat(baseTags))
            tag.SetData(null, stage.Camera);
        // Overrides are kept by step number alone, so they would otherwise move the camera on the
        // next map.
        cameraSettings.Clear();
        mapBackgroundVisual = null;
        // The next map brings its own under the same numbers.
        PropAnimationVisualManager.Instance.ClearPropAnimationVisual();
        UIManager.Instance.Close<UIOperator>();
        news.Stop();
        hasEnding = false;
        base.OnClosed();
    }

    /// <summary>
    /// Called through UnitMade for a tile whose unit has been made. The tag is a copy of the bound
    /// template.
    /// </summary>
    private void AddTagUI(ConquestTileVisual tile)
    {
        // Destroyed tags compare equal to null. They are dropped here, so that the list does not
        // grow with dead entries.
        tagList.RemoveAll(static tag => tag == null);
        var tag = SceneObject.Instantiate(HexaUIResourceUnitInfo, TagRoot.Transform);
        tag.SceneObject.SetActive(true);
        tag.Initialize(tile, stage.Camera);
        tagList.Add(tag);
    }

    /// <summary>Where a finger finds a tile: for those that point at one.</summary>
    public Vector2 PixelOf(ConquestTileVisual tile) => stage.PixelOf(tile.Transform.Position);
}
