/*
 * Changes what stands in the lobby and runs the scene of a memory. ChangeLobbySpine saves the
 * choice, ends any running scene and starts CoChange, which fetches and builds the container, puts
 * the character in and then either plays the scene or goes on to the opening sequence. While a
 * scene plays the icons are hidden; its clips, the watching routine or the skip button give them
 * back through SetActiveLobbyIcons, which then does the opening steps that CoChange left out. The
 * flag isSceneRunning makes sure that this happens once per scene.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What the lobby shows: a student in the common room, or a memory with its own scene.</summary>
public sealed partial class UILobby
{
    /// <summary>A scene that reports no end is over this many seconds after it should be.</summary>
    private const float PatienceWithScenes = 1;

    [Bind(Optional = true)] public ZorvButton? RotateSpineButton, PrevCharacterSpineButton, NextCharacterSpineButton, MemoryLobbySkipButton;

    /// <summary>Hidden while the scene of a memory plays.</summary>
    [Bind(Optional = true)] public SceneObject[] SpineIntroDisableList = [];

    /// <summary>
    /// Filled by PlayTimeLineIfAvailable in CoChange; the watch reads its progress and the skip
    /// moves it to its end.
    /// </summary>
    private TimelineDirector? memoryLobbyDirector;
    /// <summary>
    /// The running CoChange and the running CoWatchScene. Each is stopped before another lobby is
    /// set up, so that two never work on the same container.
    /// </summary>
    private Routine? changing, sceneWatch;

    /// <summary>A scene plays and has not given the icons back yet.</summary>
    private bool isSceneRunning;

    /// <summary>
    /// True from the tap on skip until the player answers or the scene ends, so that a scene which
    /// ends by itself can take the open question with it.
    /// </summary>
    private bool isOnMemoryLobbySkipPopup;

    public UILobbyContainer? Container { get; private set; }

    public LobbySpineLoadInfo LobbySpineLoadInfo { get; set; } = new();

    public IRandomService MemoryRandom { get; } = new PseudoRandom();

    private static LobbyCharacterSelectData Chosen => ClientSaveDataRepository.Instance.Get<LobbyCharacterSelectData>();

    /// <summary>`comeAntherScene` tells that the lobby itself opens.</summary>
    public void ChangeLobbySpine(LobbySpineLoadInfo loadInfo, bool comeAntherScene)
    {
        // Without music of its own the new lobby leaves the current music playing.
        if (loadInfo.BgmExcel is BGMExcel music)
            BGMPlayer.Instance.Play(music, 0, loadInfo.Memory);
        var isRandom = ClientSaveDataRepository.Instance.Get<ClientOption>().RandomLobby;
        // The && binds tighter: Always records every change, OnceADay only the first entry after
        // login on a day that has no record yet.
        if (isRandom == RandomLobby.Always || isRandom == RandomLobby.OnceADay && UIManager.IsFirstEnterLobbyAfterLogin
            && !Chosen.HasBeenRandomToday())
            Chosen.RecordRandomLobbyTime();
        // Remembered and saved before anything loads, so the choice stands even if its pictures
        // can't be had.
        LobbySpineLoadInfo = loadInfo;
        SaveLobbyCharacterSelectData(loadInfo);
        SetSpineButtons();
        // Must come before the new change starts. The old watch would otherwise give the icons
        // back, and play the opening, in the middle of it.
        EndScene();
        StopRoutine(changing);
        changing = StartRoutine(CoChange(loadInfo, comeAntherScene, keeps: isRandom == RandomLobby.Never));
    }

    /// <summary>Whatever can't be loaded, the player has a lobby at the end.</summary>
    private IEnumerator CoChange(LobbySpineLoadInfo info, bool comeAntherScene, bool keeps)
    {
        var isShown = false;
        // Keeps input back while the lobby is half built. It is released just before the opening
        // animation, and once more in the finally block for the ways out that never get there.
        var hold = InputProtecter.Hold(InputLayer.Temp1);
        try
        {
            // What stands there stays until then.
            yield return UILobbyContainer.CoFetch(info);
            // The container is kept only when random lobbies are off and the path is the same;
            // otherwise it is removed and built anew.
            if (Container != null && !(keeps && Container.ContainerPath == info.ContainerPath))
            {
                Container.SceneObject.SetActive(false);
                Destroy(Container.SceneObject);
                Container = null;
            }
            if (Container == null)
                yield return CoMakeContainer(info);
            var container = Container!;
            var character = container.SpineCharacter;
            // A memory brings its own character through InitSpine. The common room loads one,
            // unless random lobbies are off and the same character already stands there. In the
            // remaining cases the present one is used again.
            if (info.Memory && character == null)
            {
                yield return new Answer(container.InitSpine);
            }
            else if (!info.Memory && (!keeps || character == null || container.CharacterId != info.CharacterId))
            {
                var load = new Answer<SpineCharacter?>(done => LoadCharacter(container, info.CharacterId, done));
                yield return load;
                character = load.Value;
            }
            // InitSpine reports only that it is done, so the character has to be read from the
            // container again.
            if (info.Memory)
                character = container.SpineCharacter;
            container.Init(info, character, comeAntherScene);
            container.ResetSpineLayer();

            // The director may sit on an inactive object and is searched for there too. The
            // service has the last word on whether this scene may play.
            var canPlay = info.Memory && container.GetComponentInChildren<TimelineDirector>(includeInactive: true) != null
                && UILobbyService.CanPlayTimeLine(UILobbyService.SceneNameOf(container));
            hold.Dispose();
            isShown = true;
            if (UILobbyService.CanDirectPlayLobbyAnimation(info, canPlay, comeAntherScene))
                StartRoutine(CoOpenAnimation(false, OnEndOpenAnimation, false));
            // When a scene takes over, OnOpened and the opening sequence are not lost:
            // SetActiveLobbyIcons(true) runs them at its end.
            if (UILobbyService.PlayTimeLineIfAvailable(container, canPlay, out memoryLobbyDirector, BeginScene))
                yield break;
            if (comeAntherScene)
                container.OnOpened();
            PlayOpeningSequence();
        }
        finally
        {
            hold.Dispose();
            // Reached when the change broke off before the lobby was shown. Opening windows is
            // allowed again and the animation counts as ended, so the lobby doesn't stay locked.
            if (!isShown)
            {
                UIManager.CanInputLayer[InputLayer.UIOpen] = true;
                IsAnimationEnd = true;
            }
        }
    }

    private static void LoadCharacter(UILobbyContainer container, long characterId, Action<SpineCharacter?> loaded)
    {
        var parent = container.SpineParent == null ? container.SceneObject : container.SpineParent;
        // A character missing from the table still has to be answered with null, or CoChange would
        // wait forever.
        if (DataManager.Get<CharacterData>()?.HasCharacterData(characterId) == true)
            UIService.LoadPortraitSpineCharacterAsync(characterId, parent, container.BGTexture, loaded, false, false);
        else
            loaded(null);
    }

    /// <summary>The scene that is asked for, else the common room, else an empty place.</summary>
    private IEnumerator CoMakeContainer(LobbySpineLoadInfo info)
    {
        // Stays null when neither path loads; Create is then called without a template.
        UILobbyContainer? template = null;
        foreach (var path in new[] { info.ContainerPath, UILobbyService.CommonContainer })
        {
            var load = new Answer<UILobbyContainer?>(done => ResourceService.LoadAsync(path, done));
            yield return load;
            template = load.Value;
            if (template != null)
                break;
        }
        Container = UILobbyContainer.Create(template, this);
    }

    private static void SaveLobbyCharacterSelectData(LobbySpineLoadInfo info)
    {
        var chosen = Chosen;
        // No list gives null and an unknown character gives -1; both fail the pattern, and nothing
        // is saved. Otherwise `at` is the place shared by the three lists.
        if (chosen.CharacterIds?.IndexOf(info.CharacterId) is not (>= 0 and var at))
            return;
        chosen.CurrCharacterId = info.CharacterId;
        // A comparison with null is false, so a list that is missing or too short is skipped
        // instead of failing.
        if (at < chosen.CurrSpineIndexes?.Count)
            chosen.CurrSpineIndexes[at] = info.SpineIndex;
        if (at < chosen.IsMemorials?.Count)
            chosen.IsMemorials[at] = info.Memory;
        ClientSaveDataRepository.Instance.Save(chosen);
    }

    public void SetSpineButtons()
    {
        var chosen = Chosen;
        Utility.SetActive(PrevCharacterSpineButton, chosen.MultiSelected);
        Utility.SetActive(NextCharacterSpineButton, chosen.MultiSelected);
        Utility.SetActive(RotateSpineButton, UILobbyService.CanRotateLobbySpine(chosen.CurrCharacterId));
    }

    /// <summary>
    /// Takes a function so that the next choice is worked out only when there are several
    /// characters to step through.
    /// </summary>
    private void Step(Func<LobbySpineLoadInfo> next)
    {
        if (Chosen.MultiSelected)
            ChangeLobbySpine(next(), false);
    }

    /// <summary>The player has picked others.</summary>
    public void ChageSelectCharacters(LobbyCharacterSelectData curr)
    {
        if (curr.CharacterIds is not { Count: > 0 } ids)
            return;
        ClientSaveDataRepository.Instance.Save(curr);
        SetSpineButtons();
        // When the character now shown is among the new ones, the lobby stays as it is. Otherwise
        // the first takes over, in pose 0 and as a memory.
        if (ids.Contains(curr.CurrCharacterId))
            return;
        curr.CurrCharacterId = ids[0];
        if (curr.CurrSpineIndexes is { Count: > 0 } poses)
            poses[0] = 0;
        if (curr.IsMemorials is { Count: > 0 } memorials)
            memorials[0] = true;
        ChangeLobbySpine(UILobbyService.DefaultLobbySpineLoadInfo(), false);
    }

    // The scene of a memory.

    private void BeginScene()
    {
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        isSceneRunning = true;
        SetActiveLobbyIcons(false);
        sceneWatch = StartRoutine(CoWatchScene());
    }

    /// <summary>Its end gives the icons back when none of its clips did.</summary>
    private IEnumerator CoWatchScene()
    {
        // The director arrives as an out argument of the call that was given BeginScene; waiting a
        // frame lets that call finish first.
        yield return null;
        // The limit uses unscaled time, so a scene that stalls still ends: one of 12 seconds is
        // given up after 13. The loop also stops when the director stops playing or reaches its
        // duration.
        var longest = Time.UnscaledNow + (memoryLobbyDirector == null ? 0 : memoryLobbyDirector.Duration) + PatienceWithScenes;
        while (memoryLobbyDirector is { State: DirectorState.Playing } scene && scene != null && scene.Time < scene.Duration
            && Time.UnscaledNow < longest)
            yield return null;
        // Does nothing when a clip or the skip was quicker, since the flag is down by then.
        SetActiveLobbyIcons(true);
    }

    /// <summary>
    /// For a lobby about to be replaced: the icons come back, but without the opening steps of
    /// SetActiveLobbyIcons, which belong to the new lobby.
    /// </summary>
    private void EndScene()
    {
        StopRoutine(sceneWatch);
        if (!isSceneRunning)
            return;
        isSceneRunning = false;
        ShowIcons(true);
    }

    /// <summary>
    /// The skip button is the reverse of the icons: seen only while they are hidden.
    /// </summary>
    private void ShowIcons(bool isShown)
    {
        Show(SpineIntroDisableList, isShown);
        Utility.SetActive(MemoryLobbySkipButton, !isShown);
    }

    /// <summary>Called by the scene's own clips, too. A scene may be skipped and give them back as well: the first counts.</summary>
    public void SetActiveLobbyIcons(bool active)
    {
        // Clips, watch and skip may each report the end. The first lowers the flag, and the others
        // return here, so the opening isn't played twice.
        if (active && !isSceneRunning)
            return;
        isSceneRunning = !active;
        ShowIcons(active);
        if (Container != null && Container.ChatDialog != null)
            Container.ChatDialog.DialogEnable = active;
        if (!active)
            return;
        // The scene has ended with the skip question still open, and there is nothing left to
        // skip.
        if (isOnMemoryLobbySkipPopup)
            UIManager.Instance.Close<UIPopup_System>();
        isOnMemoryLobbySkipPopup = false;
        StartRoutine(CoOpenAnimation(false, OnEndOpenAnimation, false));
        CheckOpenConditions();
        if (Container != null)
            Container.OnOpened();
        PlayOpeningSequence();
    }

    private void OnClickMemoryLobbySkip()
    {
        // Set before the window opens, since the scene may end while it is still loading.
        // Cancelling only lowers the flag; the scene has gone on meanwhile.
        isOnMemoryLobbySkipPopup = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancel(ScreenLooks.Localize("SCENARIO_SKIP_QUESTION"), MemoryLobbySkip,
                () => isOnMemoryLobbySkipPopup = false));
    }

    public void MemoryLobbySkip()
    {
        // Lowered first, so that SetActiveLobbyIcons doesn't try to close the window whose answer
        // led here.
        isOnMemoryLobbySkipPopup = false;
        // Moved to its end rather than stopped, and the character is sent to its idle pose, so the
        // memory stands as it would after its scene.
        if (memoryLobbyDirector != null)
            memoryLobbyDirector.Time = memoryLobbyDirector.Duration;
        if (Container != null && Container.SpineCharacter != null)
            Container.SpineCharacter.SkipToIdleImmediately();
        SetActiveLobbyIcons(true);
    }

    public void OnFavorScenarioFinished()
    {
        if (Container != null && Container.ChatDialog != null)
            Container.ChatDialog.ReturnToIdleSpines();
    }
}
