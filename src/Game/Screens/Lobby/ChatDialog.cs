using System.Collections;

namespace Zorv.Screens;

/// <summary>Lets a screen's character speak: what the dialog tables hold for the occasion, line after line in her balloons.</summary>
public class ChatDialog : Behaviour
{
    private const long NoGroup = long.MinValue;
    private const float PauseAfterVoice = 0.5f;

    [Bind] public DialogBox[] DialogBoxes = [];

    private SpineCharacter? spineCharacter;
    private Routine? speaking;
    private long prevGroupId = NoGroup;
    private bool DialogEnable;

    public long CharacterId { get; private set; }

    public DialogCategory DialogCategory { get; private set; }

    /// <summary>What the next start speaks of; after it, whatever comes to her mind.</summary>
    public DialogCondition Condition { get; private set; }

    public bool IsPlaying => speaking is { IsDone: false };

    protected override void OnCreate() => HideBoxes();

    public void Init(DialogCategory dialogCategory, long characterId, DialogCondition condition, SpineCharacter? character)
    {
        Clear();
        spineCharacter = character;
        ChangeDialogCategory(dialogCategory, condition, characterId);
    }

    /// <summary>Without a character's id the one who speaks stays.</summary>
    public void ChangeDialogCategory(DialogCategory dialogCategory, DialogCondition condition, long characterId = -1)
    {
        (DialogCategory, Condition, prevGroupId, DialogEnable) = (dialogCategory, condition, NoGroup, true);
        if (characterId != -1)
            CharacterId = characterId;
    }

    /// <summary>Nothing while she speaks.</summary>
    public void StartDialog()
    {
        if (!DialogEnable || IsPlaying)
            return;
        var lines = FindLines(prevGroupId);
        Condition = DialogCondition.Idle;
        if (lines is { Count: > 0 } && SceneObject.ActiveInHierarchy)
            speaking = StartRoutine(CoSpeak(lines));
    }

    public void StartDialog(bool overwrite)
    {
        if (overwrite)
            Clear();
        StartDialog();
    }

    public void StartDialog(DialogCondition condition, bool overwrite)
    {
        Condition = condition;
        StartDialog(overwrite);
    }

    protected virtual IReadOnlyList<CharacterDialogInfoBase>? FindLines(long spokenBefore) =>
        DataManager.Get<CharacterDialogData>()?.GetDialogList(DialogCategory, CharacterId, Condition, spokenBefore);

    private IEnumerator CoSpeak(IReadOnlyList<CharacterDialogInfoBase> lines)
    {
        prevGroupId = lines[0].GroupId;
        if (spineCharacter != null)
            spineCharacter.BlockInteraction(this, true);
        foreach (var line in lines)
        {
            var box = Array.Find(DialogBoxes, box => box.Type == line.DialogType);
            foreach (var other in DialogBoxes)
                if (other != box)
                    other.Hide();
            if (box != null)
                box.Show(LocalizeService.Replace(GameSetting.Language == Language.Kr ? line.LocalizeKR : line.LocalizeJP) ?? "");
            if (spineCharacter != null && line.AnimationName != "")
                spineCharacter.PlayTalkAnimation(line.AnimationName);
            yield return CoVoice(line);
        }
        Release();
        HideBoxes();
    }

    /// <summary>She is idle and can be touched again.</summary>
    private void Release()
    {
        if (spineCharacter == null)
            return;
        spineCharacter.ReturnToIdle();
        spineCharacter.BlockInteraction(this, false);
    }

    /// <summary>As long as the voice lasts, or as the table says for a line without one.</summary>
    private IEnumerator CoVoice(CharacterDialogInfoBase line)
    {
        string[] names = GameSetting.Language == Language.Kr
            ? [.. Enumerable.Range(0, line.VoiceClipsKrLength).Select(line.VoiceClipsKr)]
            : [.. Enumerable.Range(0, line.VoiceClipsJpLength).Select(line.VoiceClipsJp)];
        List<SoundClip>? voices = null;
        AudioService.LoadAudioClipsByDialog(names, clips => voices = clips);
        while (voices == null)
            yield return null;
        for (var i = 0; i < voices.Count - 1; i++)
            yield return new WaitSeconds(Speak(i));
        var last = voices.Count == 0 ? 0 : Speak(voices.Count - 1) + PauseAfterVoice;
        yield return new WaitSeconds(line.Duration > 0 && voices.Count < 2 ? line.Duration / 1000f : last);

        float Speak(int index)
        {
            DataManager.Get<SpineLipsyncData>()?.Repository?.TryPlayLipsync(line.AnimationName, names[index], spineCharacter);
            return SoundManager.Instance.PlayVoice(voices[index]);
        }
    }

    public void PlayVoiceEvent(string voiceName) => AudioService.LoadVoiceClipByFileName(voiceName, static clip => SoundManager.Instance.PlayVoice(clip));

    public void Clear()
    {
        if (IsPlaying)
        {
            SoundManager.Instance.StopDialogVoice();
            StopRoutine(speaking);
            Release();
        }
        HideBoxes();
    }

    private void HideBoxes()
    {
        foreach (var box in DialogBoxes)
            box.Hide();
    }

    /// <summary>Whom the screen takes along begins anew when it returns.</summary>
    protected override void OnDisable()
    {
        Clear();
        if (spineCharacter != null)
            spineCharacter.ReInitializeOnEnableOnce = true;
    }
}

/// <summary>Speaks the lines of an event, which change with its days.</summary>
public sealed class ChatDialogEvent : ChatDialog
{
    private long eventId;
    private DialogConditionDetail conditionDetail;
    private long conditionDetailValue;

    public void Init(DialogCategory dialogCategory, long characterId, DialogCondition condition, EventContentSeasonInfo seasonInfo, SpineCharacter? character)
    {
        Init(dialogCategory, characterId, condition, character);
        eventId = DataManager.Get<EventContentData>()?.TryGetSeasonInfo(seasonInfo.EventContentId, EventContentType.MiniEvent, out var mini) == true
            ? mini.OriginalEventContentId : seasonInfo.EventContentId;
        var now = AssetHost.ServerTime();
        (conditionDetail, conditionDetailValue) = now > seasonInfo.CloseTime ? (DialogConditionDetail.Close, 0)
            : now > seasonInfo.OpenTime ? (DialogConditionDetail.Day, TimeService.GetNumberOfDaysSince(now, seasonInfo.OpenTime, 0))
            : (DialogConditionDetail.None, 0);
    }

    protected override IReadOnlyList<CharacterDialogInfoBase>? FindLines(long spokenBefore) =>
        DataManager.Get<CharacterDialogData>()?.GetDialogListEvent(eventId, CharacterId, DialogCategory, Condition, conditionDetail, conditionDetailValue, spokenBefore);
}
