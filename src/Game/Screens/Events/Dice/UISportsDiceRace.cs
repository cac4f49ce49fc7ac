/*
 * Runs a dice race board: it loads the season's scene, sends a roll or a chosen die to the server
 * and plays back the answer. SetData has to come first; Co_Loading then fetches the account's
 * record, the shows, the board and the piece, and OnOpened needs the last two or offers only the
 * way back. Both kinds of throw end in Play, which syncs the account and refreshes costs at once,
 * then starts CoPlay for the animation. DiceRaceShow plays one clip of a turn, while
 * ConfirmDiceInfo offers the dice paid with items and raises Chosen after a confirmation.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// A board on which a die moves the player's piece. The server has decided all of a turn, and paid it, before the piece moves: what can't
/// be shown counts as shown, and each turn ends with its rewards.
/// </summary>
public sealed class UISportsDiceRace : UIBase
{
    private const float NarrowLens = 7.5f, WideLens = 10, HearingDistance = 12, ListenerMove = 0.2f, Tilt = -38.9f;
    private static readonly Vector3 Seat = new(0, -57.75f, -72.2f);

    /// <summary>The one show whose template has a longer name than the table calls it.</summary>
    private const string SpecialReward = "UIDiceSpecialReward";

    [Bind] public ZorvButton playDiceButton = null!, diceRaceRewardInfoButton = null!;
    [Bind] public SceneObject diceRaceRewardInfoRedDot = null!, eventProductionTransform = null!;
    [Bind] public UIAdmissionDisplay apAdmissionDisplay = null!;
    [Bind] public ConfirmDiceInfo confirmDiceInfo = null!;
    [Bind] public DiceRaceParceUnit parcelTemplate = null!;

    /// <summary>
    /// Keyed by the type as the table writes it, not by template name. A type that failed to load
    /// is missing here, and CoShow passes over it.
    /// </summary>
    private readonly Dictionary<string, DiceRaceShow> shows = [];
    private ScreenStage stage = null!;
    private EventContentSeasonInfo seasonInfo = null!;
    private EventContentDiceRaceInfo? race;
    private List<EventContentDiceRaceEffectExcel> effects = [];
    private ParcelInfo? diceRaceCostParcelInfo;
    private DiceRaceNodeController? board;
    private DiceRacePlayer? pawn;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private static EventContentDiceRaceObject Account => ZorvAccount.Instance.EventContentDiceRaceObject;

    private long Id => seasonInfo.EventContentId;

    protected override void OnCreate()
    {
        base.OnCreate();
        stage = AddComponent<ScreenStage>();
        stage.Camera.Transform.Position = Seat;
        stage.Camera.Transform.LocalEuler = new Vector3(Tilt, 0, 0);
        playDiceButton.onClick.Add(OnClickPlayDiceButton);
        diceRaceRewardInfoButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_DiceRaceReward>(popup => popup.SetData(Id, RefreshAfterRewards)));
        confirmDiceInfo.Chosen += die => NetworkTaskManager.Send(
            new DiceRaceUseItemNetworkTask { EventContentId = Id, DiceRaceResultType = die.DiceRaceResultType },
            task => Play(task.Response?.DiceRaceDB, task.Response?.DiceResults));
    }

    public void SetData(EventContentSeasonInfo seasonInfo)
    {
        this.seasonInfo = seasonInfo;
        // Effects, scenery and music go by the original event's id, while the account's record,
        // the race and its nodes go by Id.
        effects = Events.TryGetDiceRaceEffectInfo(seasonInfo.OriginalEventContentId, out var rows) ? rows : [];
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Screen.Changed += RefreshCameraFOV;
        RefreshCameraFOV();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Screen.Changed -= RefreshCameraFOV;
        // The manager may be gone already when the screen is disabled on shutdown; asking IsAlive
        // first keeps Instance from being touched then.
        if (AudioListenerManager.IsAlive)
            AudioListenerManager.Instance.SetListenerAsUIMode(ListenerMove);
    }

    /// <summary>The narrower the window, the wider the lens: the whole board stays in the picture.</summary>
    private void RefreshCameraFOV()
    {
        var (aspect, narrow, wide) = (Screen.Aspect, ScreenService.MostNarrowAspectRatio, ScreenService.MostWideAspectRatio);
        // Share is 1 at the narrow limit and falls to 0 at the middle of the range, where the
        // clamp then holds it. With limits of 1 and 3, an aspect of 1.5 gives 1 - 0.5 / 1.5 = 0.67
        // and a lens of about 9.17, while 2 to 3 give 7.5. The wide limit itself is treated apart
        // because the formula would divide by zero there.
        var share = aspect < narrow || aspect > wide ? 1 : aspect == wide ? 0 : Math.Clamp(1 - (aspect - narrow) / (wide - aspect), 0, 1);
        stage.Camera.FieldOfView = NarrowLens + share * (WideLens - NarrowLens);
    }

    // Opening.

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Loading can run again on the same screen, so what the last run left is dropped first.
        // The parcel template stays, since the board is given it anew.
        board = null;
        pawn = null;
        Clear(eventProductionTransform);
        Clear(parcelTemplate.Transform.Parent!.SceneObject, keep: parcelTemplate.SceneObject);
        if (seasonInfo == null || !Events.TryGetDiceRaceInfo(Id, out race))
            yield break;
        // The lobby is asked only when the record at hand is missing or belongs to another event,
        // and only with a session; the sample brings a matching record and needs no server.
        if (Account.EventContentDiceRace?.EventContentId != Id && ZorvAccount.Instance.AccountInfo.SessionKey != null)
            yield return Account.Co_RequestEventContentDiceRaceLobby(Id);
        diceRaceCostParcelInfo = DataManager.Need<ShopData>().TryGetValueGoodsCost(race.CostGoodsId, out var cost)
            ? cost.ParcelInfos.FirstOrDefault() : null;
        confirmDiceInfo.SceneObject.SetActive(race.IsUsingFixedDice);
        if (race.IsUsingFixedDice)
            confirmDiceInfo.Initialize(Id);
        yield return CoLoadShows(race.UiDiceRaceEventTypes);
        var original = seasonInfo.OriginalEventContentId;
        yield return stage.Put($"MiniGame/DiceRace/background/DiceRaceBackGround_{original}",
            piece => board = piece?.GetComponent<DiceRaceNodeController>());
        // The piece is created under the board's playerRoot, so the board has to be on the stage
        // first; Initialize in turn needs both.
        if (board != null)
            yield return CoLoadPawn(board, race.DiceRacePawnPrefab);
        if (board != null && pawn != null && Events.TryGetDiceRaceNodeInfo(Id, out var nodes))
            board.Initialize(pawn, (int)(Account.EventContentDiceRace?.Node ?? 0), nodes, parcelTemplate);
    }

    private static void Clear(SceneObject parent, SceneObject? keep = null)
    {
        // Going from the last child down, a removal can't shift the ones still to be visited.
        for (var i = parent.Transform.ChildCount - 1; i >= 0; i--)
            if (parent.Transform.GetChild(i).SceneObject is SceneObject child && child != keep)
                Destroy(child);
    }

    private IEnumerator CoLoadShows(List<string> types)
    {
        shows.Clear();
        // ToList creates all load requests before the first is awaited. Left lazy, each would be
        // created only when the loop reached it.
        var loads = types.Select(type => (type, Load: new Answer<Template?>(done =>
            ResourceService.LoadAsync($"ui/{(type == SpecialReward ? "UIDiceRaceSpecialReward" : type)}_{seasonInfo.OriginalEventContentId}",
                done)))).ToList();
        foreach (var (type, load) in loads)
        {
            yield return load;
            if (load.Value?.Create(eventProductionTransform.Transform).GetComponent<DiceRaceShow>() is not DiceRaceShow show)
                continue;
            show.SceneObject.SetActive(false);
            shows[type] = show;
        }
    }

    private IEnumerator CoLoadPawn(DiceRaceNodeController on, string name)
    {
        var load = new Answer<Template?>(done => ResourceService.LoadAsync("Character/" + name, done));
        yield return load;
        // The board can be destroyed during the wait, so it is checked again before anything is
        // attached.
        if (on == null || load.Value?.Create(on.playerRoot.Transform).GetComponent<CharacterVisual>() is not CharacterVisual figure)
            yield break;
        pawn = figure.TurnIntoPiece().AddComponent<DiceRacePlayer>();
        pawn.Transform.LocalScale = new Vector3(on.pieceScale);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        Refresh();
        // The board had no camera until now.
        foreach (var parcel in GetComponentsInChildren<FloatingUIPositionComponent>())
            parcel.ResetPosition();
        if (board != null && pawn != null)
            AudioListenerManager.Instance.SetListener(stage.Camera.Transform, board.Transform, ListenerMove, HearingDistance);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("UI_DiceRace_NoBoard", OnBack));
    }

    public override void PlayBGM()
    {
        if (seasonInfo != null)
            PlayBGMByEventId(seasonInfo.OriginalEventContentId);
    }

    public override void Refresh()
    {
        diceRaceRewardInfoRedDot.SetActive(Account.DiceRaceLapRewardRedDot(Id, out _, out _));
        if (diceRaceCostParcelInfo is ParcelInfo cost)
            apAdmissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(cost), 1, cost.Amount, cost, 0);
    }

    /// <summary>
    /// Received rewards can include the items that pay for chosen dice, so their counts are read
    /// again too.
    /// </summary>
    private void RefreshAfterRewards()
    {
        Refresh();
        confirmDiceInfo.RefreshSelectItems();
    }

    // A turn.

    private void OnClickPlayDiceButton()
    {
        if (diceRaceCostParcelInfo is not ParcelInfo cost)
            return;
        if (ZorvAccount.Instance.GetCurrentAssetCount(cost) < cost.Amount)
            MissingCost.Explain(cost, playDiceButton.GetComponent<Widget>()!);
        else
            NetworkTaskManager.Send(new DiceRaceRollNetworkTask { EventContentId = Id },
                task => Play(task.Response?.DiceRaceDB, task.Response?.DiceResults));
    }

    private void Play(EventContentDiceRaceDB? record, List<EventContentDiceResult>? results)
    {
        // CoPlay reads results[0] unchecked, so an empty or missing list ends here, before the
        // account is touched.
        if (record == null || results is not { Count: > 0 })
            return;
        Account.Sync(record);
        Refresh();
        confirmDiceInfo.RefreshSelectItems();
        // The answer can arrive after the screen was left. The account is then up to date already
        // and only the playback is dropped.
        if (ActiveAndEnabled)
            StartRoutine(CoPlay(record, results));
    }

    private IEnumerator CoPlay(EventContentDiceRaceDB record, List<EventContentDiceResult> results)
    {
        // Input is blocked for the whole playback. The hold is released before the reward window,
        // which the player has to answer, and again in finally for a turn that breaks off earlier,
        // so Dispose must bear a second call.
        var hold = InputProtecter.Hold(InputLayer.Animation);
        try
        {
            yield return CoOpenAnimation(true, null, false);
            // The dice rows are taken in table order: a throw of 3 uses the third, at index 2. A
            // number without a row gives an empty effect, with no clip name and no voices.
            var dice = effects.Where(static row => row.IsDiceResult).ElementAtOrDefault(results[0].MoveAmount - 1);
            SoundManager.Instance.PlayUISound("EVENT_DICE");
            yield return CoShow("UIDiceRaceResult", results[0].MoveAmount, dice);
            for (var i = 0; i < results.Count; i++)
            {
                // The first result is the throw already shown above; later ones are extra moves,
                // each announced before the piece goes on.
                if (i > 0)
                    yield return CoShow("UIDiceRacePlus", results[i].MoveAmount, default);
                // The two shows go in as functions, so the board can run them in the course of a
                // move. LapCount is the record's, as it stands after the whole turn.
                if (board != null)
                    yield return board.CoMove(results[i].MoveAmount,
                        () => CoShow("UIDiceRaceTrackFinish", record.LapCount, EffectOf(EventContentDiceRaceResultType.LapFinish)),
                        () => CoShow(SpecialReward, 0, EffectOf(EventContentDiceRaceResultType.SpecialReward)));
            }
            // Whatever was shown, the piece stands where the server has it.
            board?.PlaceOn((int)record.Node);
            yield return CoOpenAnimation(false, null, false);
            hold.Dispose();
            // The rewards of all results are shown as one list, and the routine waits until the
            // window calls done.
            yield return new Answer(done => UIService.ShowRewardUI(
                [.. results.SelectMany(static result => result.Rewards ?? [])], null, null, done));
            yield return CoShowPicture();
        }
        finally
        {
            hold.Dispose();
        }
    }

    /// <summary>
    /// Of several matching rows the last wins; none gives an empty effect, which CoShow accepts.
    /// </summary>
    private EventContentDiceRaceEffectExcel EffectOf(EventContentDiceRaceResultType type) =>
        effects.FindLast(row => !row.IsDiceResult && row.EventContentDiceRaceResultType == type);

    private IEnumerator CoShow(string type, long count, EventContentDiceRaceEffectExcel effect)
    {
        if (shows.TryGetValue(type, out var show))
            yield return show.CoPlay(count, effect.IsEmpty ? "" : effect.AniClip, effect.IsEmpty ? [] : effect.GetVoiceClipsArray());
    }

    /// <summary>A turn may bring a piece of the event's collection. Of several the last one is shown.</summary>
    private IEnumerator CoShowPicture()
    {
        var collection = ZorvAccount.Instance.EventContentCollection;
        if (collection.GetAddedCollectionList(Id)?.MaxBy(static piece => piece.ReceiveDate) is not EventContentCollectionDB added)
            yield break;
        // Cleared before anything is shown, so that the next turn doesn't find the same pieces
        // again.
        collection.ClearAddedCollectionList(Id);
        using (InputProtecter.Hold(InputLayer.Animation))
            yield return CoShow("UIDiceRaceEvent", 0, default);
        if (Events.TryGetCollectionInfos(Id, out var infos) && infos.Find(info => info.Id == added.UniqueId) is EventContentCollectionInfo picture)
            UIManager.Instance.OpenAsync<UIEventCGObjectPopup>(popup => popup.SetData(picture, null));
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.DiceRace) is not EventContentSeasonInfo season)
            return;
        SetData(season);
        Account.Sync(new() { EventContentId = season.EventContentId, Node = 5, LapCount = 1 });
    }
}

/// <summary>Something that is shown in the course of a turn. Each event has its own.</summary>
public sealed class DiceRaceShow : Behaviour
{
    [Bind] public ClipPlayer showAnimation = null!;
    [Bind(Optional = true)] public Label? countLabel;
    [Authored] public string completeLocalizeKey = "";

    /// <summary>A clip that isn't there leaves the first; one of the voices speaks.</summary>
    public IEnumerator CoPlay(long count, string clip, string[] voices)
    {
        SceneObject.SetActive(true);
        if (countLabel != null)
            countLabel.Text = ScreenLooks.Localize(completeLocalizeKey, count);
        // Next gives 0 to Length - 1, so each entry has the same chance, and an empty entry means
        // silence this time. The clip doesn't wait for the voice to load.
        if (voices.Length > 0 && voices[Utility.Ran.Next(voices.Length)] is { Length: > 0 } voice)
            AudioService.LoadVoiceClipByFileName(voice, static spoken => SoundManager.Instance.PlayVoice(spoken));
        // Needs at least one clip on the player, as the first is the fallback.
        yield return Utility.Play(showAnimation, showAnimation.Has(clip) ? clip : showAnimation.Clips[0].Name, false, null);
        // The screen may have been destroyed while the clip ran.
        if (this != null)
            SceneObject.SetActive(false);
    }
}

/// <summary>Dice whose number the player chooses, for an item.</summary>
public sealed class ConfirmDiceInfo : Behaviour
{
    [Bind] public ConfirmDiceItem[] confirmDiceItems = [];

    public event Action<EventContentDiceRaceProbInfo>? Chosen;

    protected override void OnCreate()
    {
        // The die is read at the click, so later calls of Initialize need no new wiring. It isn't
        // null then, as SetData hides an item without one.
        foreach (var item in confirmDiceItems)
            item.selectButton.onClick.Add(() => Ask(item.DiceRaceProbInfo!));
    }

    public void Initialize(long eventContentId)
    {
        // Dice that cost no item are left out. With 3 dice and 5 slots, the slots at index 3 and 4
        // get null and hide; dice beyond the last slot aren't shown.
        var dice = DataManager.Need<EventContentData>().TryGetDiceRaceProbInfo(eventContentId, out var rows)
            ? rows.FindAll(static row => row.CostParcelInfo != null) : [];
        for (var i = 0; i < confirmDiceItems.Length; i++)
            confirmDiceItems[i].SetData(i < dice.Count ? dice[i] : null);
    }

    public void RefreshSelectItems()
    {
        foreach (var item in confirmDiceItems)
            item.SetData(item.DiceRaceProbInfo);
    }

    private void Ask(EventContentDiceRaceProbInfo die)
    {
        var text = ScreenLooks.Localize("UI_DiceRace_Popup_FixedDice_Confirm", DataManager.Need<LocalizeEtcData>().GetName(die.CostParcelInfo!),
            die.DiceResult);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(text, () => Chosen?.Invoke(die), null));
    }
}

public sealed class ConfirmDiceItem : Behaviour
{
    [Bind] public ZorvButton selectButton = null!;
    [Bind] public SceneObject disableButton = null!;
    [Bind] public Label[] amountLabels = [], numberLabels = [];

    public EventContentDiceRaceProbInfo? DiceRaceProbInfo { get; private set; }

    public void SetData(EventContentDiceRaceProbInfo? info)
    {
        DiceRaceProbInfo = info;
        SceneObject.SetActive(info != null);
        if (info?.CostParcelInfo is not ParcelInfo cost)
            return;
        var owned = ZorvAccount.Instance.GetCurrentAssetCount(cost);
        // Exactly one of the two buttons shows, and owning just the price is enough.
        selectButton.SceneObject.SetActive(owned >= cost.Amount);
        disableButton.SetActive(owned < cost.Amount);
        foreach (var label in amountLabels)
            label.Text = $"x{owned}";
        foreach (var label in numberLabels)
            label.Text = $"{info.DiceResult}";
    }
}
