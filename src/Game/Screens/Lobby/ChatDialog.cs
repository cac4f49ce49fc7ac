using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// Lets a screen's character speak: what the dialog tables hold for the occasion, line after line in her balloons, with voice, mouth and
/// face. While she speaks, touches don't interrupt her.
/// </summary>
public class ChatDialog : Behaviour
{
    protected const long NoGroup = long.MinValue;
    private const float PauseAfterVoice = 0.5f, LongestWayIn = 1;

    [Bind] public DialogBox[] DialogBoxes = [];

    /// <summary>What each student said last, on whichever screen: she begins with something else.</summary>
    private static readonly Dictionary<(long CharacterId, DialogCategory Category, bool IsIdle), long> LastSaid = [];

    private SpineCharacter? spineCharacter;
    private Routine? speaking;
    private bool isSpeaking;

    public long CharacterId { get; set; }

    public long prevGroupId { get; set; } = NoGroup;

    public DialogCategory DialogCategory { get; set; }

    /// <summary>What the next start speaks of; after it, whatever comes to her mind.</summary>
    public DialogCondition Condition { get; set; }

    /// <summary>Each is said once, in this order, before chance picks.</summary>
    public List<IReadOnlyList<CharacterDialogInfoBase>> AllIdleDialogs { get; set; } = [];

    /// <summary>Off until somebody is there to speak, and while a scene plays.</summary>
    public bool DialogEnable { get; set; }

    public bool IsPlaying => isSpeaking;

    protected override void OnCreate() => HideBoxes();

    public virtual void Init(DialogCategory dialogCategory, long characterId, DialogCondition condition, SpineCharacter? character)
    {
        if (character != spineCharacter)
            Clear(false);
        else
            Stop();
        spineCharacter = character;
        ChangeDialogCategory(dialogCategory, condition, characterId);
    }

    /// <summary>Without a character's id the speaker stays.</summary>
    public void ChangeDialogCategory(DialogCategory dialogCategory, DialogCondition condition, long characterId = -1)
    {
        DialogCategory = dialogCategory;
        Condition = condition;
        DialogEnable = true;
        if (characterId != -1)
            CharacterId = characterId;
        prevGroupId = LastSaidOf(condition);
        AllIdleDialogs = [.. FindIdleDialogs()];
        HideBoxes();
    }

    protected virtual IEnumerable<IReadOnlyList<CharacterDialogInfoBase>> FindIdleDialogs()
    {
        var all = DataManager.Get<CharacterDialogData>()?.GetAllIdleDialogList(DialogCategory, CharacterId) ?? [];
        if (all.Count < 2 || all[0][0].GroupId != LastSaidOf(DialogCondition.Idle))
            return all;
        return [.. all.Skip(1), all[0]];
    }

    private long LastSaidOf(DialogCondition condition) =>
        LastSaid.GetValueOrDefault((CharacterId, DialogCategory, condition == DialogCondition.Idle), NoGroup);

    /// <summary>Nothing while she speaks; what she was asked to speak of comes next then.</summary>
    public void StartDialog()
    {
        if (!DialogEnable || IsPlaying)
            return;
        var condition = Condition;
        var lines = condition == DialogCondition.Idle && AllIdleDialogs is [var next, ..] ? next : FindLines(condition);
        if (AllIdleDialogs.Count > 0 && ReferenceEquals(lines, AllIdleDialogs[0]))
            AllIdleDialogs.RemoveAt(0);
        Condition = DialogCondition.Idle;
        if (lines is not { Count: > 0 } || !SceneObject.ActiveInHierarchy)
            return;
        Remember(condition, lines[0]);
        isSpeaking = true;
        if (spineCharacter != null)
            spineCharacter.BlockInteraction(this, true);
        speaking = StartRoutine(CoSpeak(lines));
    }

    public void StartDialog(bool overwrite)
    {
        if (overwrite && IsPlaying)
            Clear(false);
        StartDialog();
    }

    public void StartDialog(DialogCondition condition, bool overwrite)
    {
        Condition = condition;
        StartDialog(overwrite);
    }

    protected virtual void Remember(DialogCondition condition, CharacterDialogInfoBase line)
    {
        prevGroupId = line.GroupId;
        LastSaid[(CharacterId, DialogCategory, condition == DialogCondition.Idle)] = line.GroupId;
        if (DialogOccasion.IsOfLastBattle(line.LocalizeCVGroup))
            DialogOccasion.Forget();
    }

    protected virtual IReadOnlyList<CharacterDialogInfoBase>? FindLines(DialogCondition condition) =>
        DataManager.Get<CharacterDialogData>()?.GetDialogList(DialogCategory, CharacterId, condition, prevGroupId);

    private IEnumerator CoSpeak(IReadOnlyList<CharacterDialogInfoBase> lines)
    {
        // No balloon before she is seen: the view behind her is still on its way when a screen opens.
        if (spineCharacter != null && spineCharacter.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder place)
            for (var end = Time.UnscaledNow + LongestWayIn; place != null && !place.IsInPlace && Time.UnscaledNow < end;)
                yield return null;
        var gesture = "";
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            var box = Show(line);
            if (spineCharacter != null && (i == 0 || !string.IsNullOrWhiteSpace(line.AnimationName)))
            {
                while (spineCharacter != null && !spineCharacter.SceneObject.ActiveInHierarchy)
                    yield return null;
                if (spineCharacter != null)
                    spineCharacter.PlayTalkAnimation(line.AnimationName);
                gesture = line.AnimationName ?? "";
            }
            yield return CoVoice(line);
            // A story that has begun meanwhile has the word.
            if (IsStoryRunning)
                break;
            if (box != null)
                yield return i < lines.Count - 1 ? box.FadeText() : box.FadeOut();
        }
        if (IsActedOut)
            yield return CoEndGesture(gesture);
        Clear(false);
    }

    /// <summary>A whole figure ends what she does before she stands idle again. A portrait's face changes at once.</summary>
    private IEnumerator CoEndGesture(string clip)
    {
        if (spineCharacter == null || spineCharacter is PortraitSpineCharacter
            || !spineCharacter.TryGetDurationOfClip(clip.ToLowerInvariant(), out var seconds, out var isEndless) || isEndless)
            yield break;
        // One that stays in its last pose is over as well.
        for (var end = Time.Now + seconds; spineCharacter != null && !IsStoryRunning && Time.Now < end
            && clip.Equals(spineCharacter.GetCurrentMainClipName(), StringComparison.OrdinalIgnoreCase);)
            yield return null;
    }

    private static bool IsStoryRunning => TaskManager.IsAlive && TaskManager.Instance.HasTask<ScenarioTask>();

    private DialogBox? Show(CharacterDialogInfoBase line)
    {
        var box = Array.Find(DialogBoxes, box => box.Type == line.DialogType);
        foreach (var other in DialogBoxes)
            if (other != box)
                other.Hide();
        if (box == null)
            return null;
        if (line is CharacterDialogInfo { ApplyPosition: true } placed)
            box.Transform.LocalPosition = new Vector3(placed.PosX, placed.PosY, 0);
        box.Show(LocalizeService.Replace(GameSetting.Language == Language.Kr ? line.LocalizeKR : line.LocalizeJP) ?? "");
        return box;
    }

    /// <summary>As long as the voice lasts, or as the table says for a line with one voice or none.</summary>
    private IEnumerator CoVoice(CharacterDialogInfoBase line)
    {
        var names = AudioService.VoicesOf(line);
        List<SoundClip> voices = [];
        if (SoundManager.Instance.DefaultDialogAudioSource != null)
        {
            var load = new Answer<List<SoundClip>>(done => AudioService.LoadAudioClipsByDialog(names, done));
            yield return load;
            voices = load.Value!;
        }
        if (IsStoryRunning)
            yield break;
        for (var i = 0; i < voices.Count - 1; i++)
            yield return new WaitSeconds(Speak(i));
        var last = voices.Count == 0 ? 0 : Speak(voices.Count - 1) + PauseAfterVoice;
        yield return new WaitSeconds(voices.Count < 2 && (line.Duration > 0 || voices.Count == 0) ? line.Duration / 1000f : last);

        float Speak(int index)
        {
            if (IsActedOut)
                DataManager.Get<SpineLipsyncData>()?.Repository?.TryPlayLipsync(line.AnimationName, names[index], spineCharacter);
            return SoundManager.Instance.PlayVoice(voices[index]);
        }
    }

    /// <summary>With a mouth that follows the voice, and a gesture that ends.</summary>
    protected virtual bool IsActedOut => true;

    /// <summary>One that her movement asks for.</summary>
    public void PlayVoiceEvent(string voiceName)
    {
        if (!string.IsNullOrEmpty(voiceName))
            AudioService.LoadVoiceClipByFileName(voiceName, static clip => SoundManager.Instance.PlayVoice(clip));
    }

    private void Stop()
    {
        if (isSpeaking)
            SoundManager.Instance.StopDialogVoice();
        isSpeaking = false;
        if (spineCharacter != null)
            spineCharacter.BlockInteraction(this, false);
        var running = speaking;
        speaking = null;
        // Last, because the routine itself may be the one that ends.
        StopRoutine(running);
    }

    /// <summary>The student falls silent, and returns to her idle movement or stands still.</summary>
    public void Clear(bool stopTracks)
    {
        var wasSpeaking = isSpeaking;
        HideBoxes();
        if (spineCharacter != null && stopTracks)
            spineCharacter.StopAllTracks(-1);
        else if (wasSpeaking)
            ReturnToIdleSpines();
        Stop();
    }

    public void ReturnToIdleSpines()
    {
        if (spineCharacter != null)
            spineCharacter.ReturnToIdle();
    }

    private void HideBoxes()
    {
        foreach (var box in DialogBoxes)
            box.Hide();
    }

    /// <summary>A character that goes with the screen begins anew when it returns.</summary>
    protected override void OnDisable()
    {
        Clear(true);
        if (spineCharacter != null)
            spineCharacter.ReInitializeOnEnableOnce = true;
    }
}

/// <summary>Speaks the lines of an event, which change with its days.</summary>
public sealed class ChatDialogEvent : ChatDialog
{
    private readonly Dictionary<DialogCondition, long> prevGroupIds = [];
    private long eventId;
    private DialogConditionDetail conditionDetail;
    private long conditionDetailValue;

    public void Init(DialogCategory dialogCategory, long characterId, DialogCondition condition, EventContentSeasonInfo seasonInfo,
        SpineCharacter? character)
    {
        eventId = DataManager.Get<EventContentData>()?.TryGetSeasonInfo(seasonInfo.EventContentId, EventContentType.MiniEvent,
            out var mini) == true
            ? mini.OriginalEventContentId : seasonInfo.EventContentId;
        var now = ServerClock.Now;
        (conditionDetail, conditionDetailValue) = now > seasonInfo.CloseTime ? (DialogConditionDetail.Close, 0)
            : now > seasonInfo.OpenTime ? (DialogConditionDetail.Day, TimeService.GetNumberOfDaysSince(now, seasonInfo.OpenTime, 0))
            : (DialogConditionDetail.None, 0);
        Init(dialogCategory, characterId, condition, character);
    }

    protected override IEnumerable<IReadOnlyList<CharacterDialogInfoBase>> FindIdleDialogs() =>
        DataManager.Get<CharacterDialogData>()?.GetAllIdleDialogList(eventId, CharacterId, DialogCategory, conditionDetail,
            conditionDetailValue) ?? [];

    protected override IReadOnlyList<CharacterDialogInfoBase>? FindLines(DialogCondition condition) =>
        DataManager.Get<CharacterDialogData>()?.GetDialogListEvent(eventId, CharacterId, DialogCategory, condition, conditionDetail,
            conditionDetailValue, prevGroupIds.GetValueOrDefault(condition, -1));

    protected override void Remember(DialogCondition condition, CharacterDialogInfoBase line) => prevGroupIds[condition] = line.GroupId;

    protected override bool IsActedOut => false;
}
