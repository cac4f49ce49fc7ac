/*
 * Runs a tutorial step in which a character talks, one line per tap. Enabling the dialog loads the
 * portrait asynchronously; its callback hands portrait and talk to the chat through Init and asks
 * for the first line. Later taps go from OnClick to NextChat, which plays a line as a routine or,
 * after the last, removes the portrait and moves the tutorial task on. Init has to come before
 * NextChat, since it supplies the lines and the sound source.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>A step in which the guide speaks, a line for each tap.</summary>
public sealed class UITutorialCharacterDialog : Behaviour, ITouchHandler
{
    [Bind(Optional = true)] public Widget? spineRenderOrder;
    [Bind] public SceneObject spineParent = null!;

    /// <summary>Below "UIs/".</summary>
    public string characterPath = "03_Scenario/02_Character/CharacterSpine_Mirae";
    public long chatId;
    [Bind] public UITutorialCharacterChat tutorialCharacterChat = null!;

    /// <summary>
    /// Raised on enabling and on disabling, so a load can tell whether its showing still lasts.
    /// Shown as 1, left as 2 and shown again as 3, the first load still carries 1 and discards its
    /// portrait.
    /// </summary>
    private int showing;
    /// <summary>
    /// False until the load has answered: on a second showing the chat still holds the previous
    /// talk, which a tap would otherwise continue.
    /// </summary>
    private bool isReady;

    protected override void OnEnable()
    {
        var current = ++showing;
        tutorialCharacterChat.DeactiveDialogBox();
        Utility.DestroyAllChild(spineParent.Transform);
        Utility.InstanceWithLoadAsync<PortraitSpineCharacter>("UIs/" + characterPath, spineParent.Transform, portrait =>
        {
            // The step was left meanwhile, and perhaps shown again.
            if (current != showing)
            {
                if (portrait != null)
                    Destroy(portrait.SceneObject);
                return;
            }
            // Without a portrait the talk still runs, with text and voice alone.
            if (portrait != null)
                Prepare(portrait);
            isReady = true;
            tutorialCharacterChat.Init(chatId, portrait);
            tutorialCharacterChat.NextChat();
        });
    }

    protected override void OnDisable() => (showing, isReady) = (showing + 1, false);

    private void Prepare(PortraitSpineCharacter portrait)
    {
        if (spineRenderOrder != null && portrait.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
            order.TargetWidget = spineRenderOrder;
        // A battle stands still while she speaks.
        foreach (var player in spineParent.GetComponentsInChildren<SkeletonPlayer>(includeInactive: true))
            player.IsUnscaled = true;
        portrait.PlayUIDefaultAnimation();
    }

    public void OnClick()
    {
        if (isReady)
            tutorialCharacterChat.NextChat();
    }
}

/// <summary>Speaks the lines of one talk: text, movement and voice.</summary>
public sealed class UITutorialCharacterChat : Behaviour
{
    [Bind] public DialogBox dialogBox = null!;
    public SoundSource? audioSource;

    private Routine? routine;
    private PortraitSpineCharacter? spineCharacter;
    private List<TutorialCharacterDialogExcel>? chatList;
    private int currChatCount;

    /// <summary>
    /// Starts the talk from its first line, also when the same chat is used again. A sound source
    /// that is already assigned is kept.
    /// </summary>
    public void Init(long chatId, PortraitSpineCharacter? portrait)
    {
        audioSource = audioSource != null ? audioSource : GetOrAddComponent<SoundSource>();
        spineCharacter = portrait;
        chatList = DataManager.Get<TutorialCharacterDialogData>()?.GetDialgList(chatId);
        currChatCount = 0;
    }

    /// <summary>
    /// Other languages get an empty text here and an empty path below, so their lines load no
    /// voice.
    /// </summary>
    private static string GetChatString(TutorialCharacterDialogExcel line) =>
        GameSetting.Language switch { Language.Jp => line.LocalizeJP, Language.Kr => line.LocalizeKR, _ => "" };

    private static string GetSoundPath(TutorialCharacterDialogExcel line) =>
        GameSetting.Language switch { Language.Jp => line.SoundPathJP, Language.Kr => line.SoundPathKR, _ => "" };

    /// <summary>The next line, or the next step after the last one.</summary>
    public void NextChat()
    {
        // The line's voice is on its way.
        if (chatList == null || routine is { IsDone: false })
            return;
        // The routine ends once the voice starts, not when it has finished, so a tap may come in
        // mid-sentence and cuts it off.
        audioSource!.Stop();
        // The count is the index of the line to speak. With two lines, calls find 0, 1 and then 2,
        // which ends the talk.
        if (currChatCount < chatList.Count)
        {
            routine = StartRoutine(CoDialog(chatList[currChatCount]));
            return;
        }
        if (spineCharacter != null)
            Destroy(spineCharacter.SceneObject);
        TaskManager.Instance.GetTask<TutorialTask>()?.Next(false);
    }

    private IEnumerator CoDialog(TutorialCharacterDialogExcel line)
    {
        dialogBox.Show(GetChatString(line));
        if (spineCharacter != null)
            spineCharacter.PlayTalkAnimation(line.AnimationName);
        if (GetSoundPath(line) is { Length: > 0 } path)
        {
            // Holds the routine until the load answers, during which NextChat ignores taps. A
            // missing clip leaves the line silent but doesn't stop the talk.
            var voice = new Answer<SoundClip?>(done => MediaService.LoadVoiceAsync(path, done));
            yield return voice;
            if (voice.Value != null)
            {
                audioSource!.Clip = voice.Value;
                audioSource.Play();
            }
        }
        // Advanced last, after the voice has been dealt with; until then the count still names the
        // line being spoken.
        currChatCount++;
    }

    public void DeactiveDialogBox() => dialogBox.Hide();

    /// <summary>No other voice speaks meanwhile.</summary>
    protected override void Update()
    {
        // Checked on each update, since another dialogue voice may start at any moment of the
        // talk.
        if (SoundManager.Instance.DefaultDialogAudioSource is { IsPlaying: true })
            SoundManager.Instance.StopDialogVoice();
    }

    protected override void OnDisable()
    {
        DeactiveDialogBox();
        // Still null if the step is left before Init has run and none was assigned.
        if (audioSource != null)
            audioSource.Stop();
    }
}
