/*
 * Plays a queue of newly won memorial lobbies on one screen. Callers run Initialize, then
 * AddMemoryLobby for each id, and then open it. Co_Loading prepares the first memory, OnOpened
 * plays it, and each press of the close button goes through OnStopped to the next id or closes the
 * screen. The news panel, UIMemoryLobbyDirecting, is switched off before each load, and its
 * becoming active is the sign that the scene has told its news.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Shows the memories that were won, one after another: each plays its scene, then its news can be closed.</summary>
public sealed class UINewMemoryLobby : UIBase
{
    /// <summary>A scene that never tells its news has told it this many seconds after its end.</summary>
    private const float Patience = 0.5f;

    [Bind] public UIMemoryLobbyDirecting uiDirecting = null!;

    /// <summary>
    /// Ids still to come: the one on screen has already been taken out, so empty means that the
    /// last one is showing.
    /// </summary>
    private readonly Queue<long> lobbies = [];
    private UILobbyContainer? memoryLobby;
    /// <summary>
    /// Set by CoLoadNext and read later by PlayVoice, when the voice is called for.
    /// </summary>
    private MemoryLobbyExcel row;
    private Action? stoppedAction;
    private Routine? playing;

    protected override void OnCreate()
    {
        base.OnCreate();
        uiDirecting.closeButton.onClick.Add(OnStopped);
    }

    public void Initialize(Action? onStopped)
    {
        // Drops ids that were added earlier, so AddMemoryLobby has to come after this call.
        lobbies.Clear();
        stoppedAction = onStopped;
    }

    public void AddMemoryLobby(long id) => lobbies.Enqueue(id);

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return CoLoadNext();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Normally the first memory is loaded by now and only has to play. If none is there but
        // ids remain, the next one is loaded first.
        playing = StartRoutine(memoryLobby == null && lobbies.Count > 0 ? CoNext() : CoPlay());
    }

    /// <summary>One without a scene leaves the last one standing; its news is told all the same.</summary>
    private IEnumerator CoLoadNext()
    {
        uiDirecting.SceneObject.SetActive(false);
        if (!lobbies.TryDequeue(out var id) || DataManager.Get<MemoryLobbyData>()?.TryGet(id, out row) != true)
            yield break;
        uiDirecting.SetData(row.CharacterId);
        var info = UILobbyService.MemoryLobbySpineLoadInfo(row, 0);
        yield return UILobbyContainer.CoFetch(info);
        var load = new Answer<UILobbyContainer?>(done => ResourceService.LoadAsync(info.ContainerPath, done));
        yield return load;
        if (load.Value == null)
            yield break;
        // The old container goes only once the new one has loaded, so the screen doesn't stand
        // empty meanwhile.
        Clear();
        memoryLobby = UILobbyContainer.Create(load.Value, this);
        // Init is handed SpineCharacter, so the spine has to be set up before it.
        yield return new Answer(memoryLobby.InitSpine);
        memoryLobby.Init(info, memoryLobby.SpineCharacter, true);
        memoryLobby.ResetSpineLayer();
        if (memoryLobby.bodyTouch != null)
            memoryLobby.bodyTouch.SceneObject.SetActive(false);
        if (info.BgmExcel is BGMExcel music)
            BGMPlayer.Instance.Play(music, 0, true);
    }

    private IEnumerator CoPlay()
    {
        if (memoryLobby != null && memoryLobby.GetComponentInChildren<TimelineDirector>(includeInactive: true) is TimelineDirector scene)
        {
            scene.Stop();
            scene.Time = 0;
            scene.Play();
            // The wait ends when the scene shows the panel, or at this time at the latest: a scene
            // of 8 seconds started at 100 is given until 108.5.
            var latest = Time.UnscaledNow + scene.Duration + Patience;
            while (!uiDirecting.SceneObject.ActiveSelf && Time.UnscaledNow < latest)
                yield return null;
        }
        PlayUIDIrecting();
    }

    // Called by the scene, too.

    public void PlayVoice()
    {
        // Every language but Japanese gets the Korean clip.
        if (memoryLobby != null && memoryLobby.ChatDialog != null)
            memoryLobby.ChatDialog.PlayVoiceEvent(GameSetting.Language == Language.Jp ? row.AudioClipJp : row.AudioClipKr);
    }

    public void PlayUIDIrecting() => uiDirecting.SceneObject.SetActive(true);

    public void OnStopped()
    {
        // Must end before the next one starts, or the old wait could show the panel over the next
        // memory.
        StopRoutine(playing);
        if (lobbies.Count > 0)
            playing = StartRoutine(CoNext());
        else
            UIManager.Instance.Close(this);
    }

    private IEnumerator CoNext()
    {
        yield return CoLoadNext();
        yield return CoPlay();
    }

    /// <summary>
    /// Moves on even while the close button is still hidden.
    /// </summary>
    public override void OnBack() => OnStopped();

    private void Clear()
    {
        if (memoryLobby != null)
            Destroy(memoryLobby.SceneObject);
        memoryLobby = null;
    }

    public override void OnClosed()
    {
        Clear();
        base.OnClosed();
        // Emptied before the call, so that it runs once, and so that an action which calls
        // Initialize again doesn't lose the new one.
        var action = stoppedAction;
        stoppedAction = null;
        action?.Invoke();
    }

    public override void Sample() => AddMemoryLobby(10003);
}

/// <summary>Whose memory it is. It can be closed once it has been read.</summary>
public sealed class UIMemoryLobbyDirecting : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? myAnimation;
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Label memoryLobbyGetLabel = null!;

    public void SetData(long characterId) =>
        memoryLobbyGetLabel.Text = ScreenLooks.Localize("NewMemoryLobby_Get",
        DataManager.Get<LocalizeEtcData>()?.GetName(ParcelType.Character, characterId));

    /// <summary>
    /// Runs at each activation, so each memory shows its news from the start.
    /// </summary>
    protected override void OnEnable() => StartRoutine(CoShow());

    private IEnumerator CoShow()
    {
        // Hidden for the length of the clip; without a clip the button is back at once.
        closeButton.SceneObject.SetActive(false);
        if (myAnimation is { Clip: AnimationClip clip } animation)
        {
            animation.Play();
            yield return new WaitSeconds(clip.Length);
        }
        closeButton.SceneObject.SetActive(true);
    }
}
