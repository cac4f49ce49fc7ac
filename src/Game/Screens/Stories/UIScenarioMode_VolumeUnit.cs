/*
 * Fills the cards on a page of stories and opens what a card stands for when it is clicked. A
 * volume card takes a type, a replay type and an id, and works out its texts, state and picture
 * from the scenario data and the player's history; the state decides whether a click does
 * anything. A student card leads either to that student's chapters or straight into a story told
 * at an event. Cards are used again for page after page, so a new filling has to replace what the
 * last one left.
 */
namespace Zorv.Screens;

/// <summary>A volume: what it is called, how far the player is, and what it waits for.</summary>
public class UIScenarioMode_VolumeUnit : Behaviour
{
    private const string EventPictures = "UIs/01_Common/27_EventContent/Enter_Parcel/Event_";

    [Bind] public Label title = null!;
    [Bind] public Picture image = null!;
    [Bind(Optional = true)] public Label? info;
    [Bind(Optional = true)] public SceneObject? normal;
    [Bind(Optional = true)] public SceneObject? newObject;
    [Bind] public SceneObject lockObject = null!;
    [Bind(Optional = true)] public SceneObject? notOpenObject;
    [Bind(Optional = true)] public List<UIScenarioMode_Condition> conditions = [];

    private ZorvButton? button;

    public virtual ScenarioModeTypes Type { get; private set; }

    public virtual ScenarioModeReplayTypes ReplayType { get; private set; }

    public virtual long VolumeId { get; private set; }

    public bool IsOpened { get; protected set; }

    public bool CanWatch { get; protected set; }

    protected static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    protected static ScenarioHistoryObject History => ZorvAccount.Instance.ScenarioHistory;

    private ZorvButton Button => button ??= GetComponentInChildren<ZorvButton>(includeInactive: true)!;

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId)
    {
        Type = type;
        ReplayType = replayType;
        VolumeId = volumeId;
        Show();
    }

    protected void Show()
    {
        // Undoes what SetEmpty and BlockInput may have done to the card on an earlier page.
        normal?.SetActive(true);
        Button.isColliderEnabled = true;
        title.Text = UIService.GetScenarioModeVolumeTitle(Type, ReplayType, VolumeId);
        info?.Text = UIService.GetScenarioModeVolumeInfoText(Type, ReplayType, VolumeId);
        // State before picture: SetImage darkens by IsOpened, which would otherwise still be that
        // of the previous volume.
        SetState();
        SetImage();
    }

    /// <summary>A place on the page without a volume.</summary>
    public void SetEmpty()
    {
        Type = ScenarioModeTypes.None;
        ReplayType = ScenarioModeReplayTypes.None;
        VolumeId = 0;
        // OnClick stops at this, so an empty place does nothing when touched.
        IsOpened = false;
        normal?.SetActive(false);
    }

    /// <summary>While the page is turned.</summary>
    public void BlockInput() => Button.isColliderEnabled = false;

    private void SetImage()
    {
        // Only Sub reads its first episode here, and needs at least one; for other types the row
        // stays empty and the TSS case can't apply.
        var first = Type == ScenarioModeTypes.Sub ? Data.GetExcels(Type, VolumeId, false)!.First() : default;
        if (Type == ScenarioModeTypes.Replay && ReplayType is ScenarioModeReplayTypes.Event or ScenarioModeReplayTypes.EventMeetup)
            StoryPictures.SetFile(image, $"{EventPictures}{VolumeId}_{GameSetting.Language}");
        else if (Type == ScenarioModeTypes.Replay)
            StoryPictures.Set(image, $"Replay_Contents_{(ScenarioContentType)VolumeId}");
        else if (!first.IsEmpty && first.SubType == ScenarioModeSubTypes.TSS)
            UIService.SetEchelonCharacterTexture(image, DataManager.Need<CharacterData>().GetCharacterData(first.NeedTSS).TextureEchelon);
        else
            StoryPictures.Set(image, $"{Type}_Volume_{VolumeId}");
        image.Color = IsOpened ? Color.White : Styles.ParseColor("slate");
    }

    protected virtual void SetState()
    {
        if (Type == ScenarioModeTypes.Replay)
        {
            // A replay counts as opened and watchable at once; only the lock depends on the
            // history, and meetups go without it.
            IsOpened = true;
            CanWatch = true;
            Mark(isNew: false, isLocked: ReplayType is not ScenarioModeReplayTypes.EventMeetup
                && !History.GroupCheckByVolumeId(ReplayType, VolumeId));
            return;
        }
        ScenarioModeExcel[] episodes = [.. Data.GetExcels(Type, VolumeId, false)!];
        var (first, last) = (episodes[0], episodes[^1]);
        IsOpened = first.Open;
        CanWatch = IsOpened && ZorvAccount.Instance.CanWatchScenarioMode(first);
        // With episodes 11, 12 and 13, having reached 12 marks the volume as new, having reached
        // 13 doesn't. If none is cleared, the first episode decides: watchable means new,
        // otherwise the volume is locked and its conditions are listed. A volume that isn't open
        // gets neither mark.
        var reached = GetLastModeId();
        var isReached = reached != 0 || CanWatch;
        Mark(IsOpened && isReached && reached != last.ModeId, IsOpened && !isReached);
        if (IsOpened && !isReached)
            UIService.ScenarioModeConditionSetup(conditions, first);
    }

    private void Mark(bool isNew, bool isLocked)
    {
        newObject?.SetActive(isNew);
        lockObject.SetActive(isLocked);
        // Reads IsOpened, so SetState has to assign it before it calls this.
        notOpenObject?.SetActive(!IsOpened);
    }

    protected long GetLastModeId() => History.GetLastClearedModeIdFromSameVolume(Type, VolumeId);

    /// <summary>The next episode, after the last that was watched, begins a chapter.</summary>
    public static bool IsNewChapter(long lastWatchedModeIdInVolume, ScenarioModeExcel firstExcelInVolume, out long newChapterId)
    {
        newChapterId = firstExcelInVolume.ChapterId;
        // After nothing watched, an unknown episode, or one whose row lists no cleared modes, the
        // answer is the volume's first chapter.
        if (lastWatchedModeIdInVolume == 0 || !Data.TryGetModeExcel(lastWatchedModeIdInVolume, out var row) || row.ClearedModeIdLength == 0)
            return true;
        // If 12 in chapter 1 was the last and 13 in chapter 2 follows, the result is true with
        // chapter 2; with 13 in chapter 1 as well it is false. After the final episode it is false
        // too, and newChapterId stays that of the first.
        var next = Data.GetExcels(row.ModeType, row.VolumeId, false)!.SkipWhile(other => other.ModeId != lastWatchedModeIdInVolume).Skip(1)
            .FirstOrDefault();
        if (next.IsEmpty)
            return false;
        newChapterId = next.ChapterId;
        return row.ChapterId != newChapterId;
    }

    public virtual void OnClick()
    {
        if (!IsOpened || !CanWatch)
            return;
        if (ReplayType == ScenarioModeReplayTypes.EventMeetup)
            UIManager.Instance.OpenAsync<UIScenarioMode_EventMeetup>(screen => screen.EventContentId = VolumeId);
        else
            new ScenarioChapterUIOpener(Type, ReplayType, VolumeId).OpenUI();
    }
}

/// <summary>A student whose stories were seen.</summary>
public sealed class UIScenarioMode_VolumeUnitFavor : Behaviour
{
    [Bind] public SceneObject active = null!;
    [Bind] public Picture portrait = null!;
    [Bind] public Label sort = null!;

    private long characterId;
    private EventContentMeetupData? eventContentMeetupData;

    /// <summary>A student met at an event, and the one story told there.</summary>
    public void SetMeetup(EventContentMeetupData? meetup)
    {
        // SetData clears the stored meetup, so the new one has to be assigned after it. Without a
        // meetup the id is 0.
        SetData(meetup?.CharacterId ?? 0);
        eventContentMeetupData = meetup;
    }

    public void SetData(long characterId)
    {
        this.characterId = characterId;
        eventContentMeetupData = null;
        // An id that isn't found switches the card off and leaves the old portrait and name in
        // place; OnClick checks the same object.
        var isKnown = DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row);
        active.SetActive(isKnown);
        if (!isKnown)
            return;
        GetComponent<ZorvButton>()!.isColliderEnabled = true;
        UIService.SetCharacterCollectionTexture(portrait, row.CollectionTexturePath);
        sort.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId);
    }

    public void BlockInput() => GetComponent<ZorvButton>()!.isColliderEnabled = false;

    public void OnClick()
    {
        if (!active.ActiveSelf)
            return;
        // The meetup tells the two uses apart. Without one, the student's id is passed as the
        // volume id of the Favor chapters; with one, its scenario groups are played in a row, and
        // nothing happens if no story is found for it.
        if (eventContentMeetupData is not EventContentMeetupData meetup)
            UIManager.Instance.OpenAsync<UIScenarioMode_Chapter>(beforeLoading: screen =>
                screen.SetData(ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Favor, characterId));
        else if (DataManager.Need<EventContentData>().TryGetMeetupScenarioInfos(meetup.Id, out var story))
            TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous([.. story.ScenarioGroupId],
                static () => UIManager.Instance.Close(nameof(UIScenarioNew)), 0, true);
    }
}
