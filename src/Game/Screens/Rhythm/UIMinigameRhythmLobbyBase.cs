using System.Collections;

namespace Zorv.Screens;

/// <summary>Where songs are chosen. Each season brings its own lobby, which stands within this screen.</summary>
public sealed class UIMinigameRhythmLobbyBase : UIBase
{
    private EventContentSeasonInfo? givenSeason;
    private string contentName = "";
    private bool fromLobbies, fromWorkUI;

    /// <summary>A shortcut names only the screen: then it is the season that runs.</summary>
    private EventContentSeasonInfo seasonInfo => givenSeason ??= DataManager.Need<EventContentData>().SeasonInfos
        .Where(static season => season.EventContentType == EventContentType.MiniGameRhythm)
        .MaxBy(static season => EventContentData.IsEventPlayable(season, ServerClock.Now))!;

    public UIMinigameRhythmLobby? uiMinigameRhythmLobby { get; private set; }

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork), nameof(UIEventLobby)];

    /// <summary>The song that is shown plays instead.</summary>
    public override bool HasBGM => false;

    public void Initialize(EventContentSeasonInfo info, bool fromWork)
    {
        givenSeason = info;
        fromLobbies = true;
        fromWorkUI = fromWork;
    }

    public override IEnumerator Co_Loading()
    {
        yield return AssetLoader.UnloadUnused();
        yield return base.Co_Loading();
        // Points that the last song has brought count from now on.
        yield return NetworkTaskManager.Send(new MiniGameStageListNetworkTask { EventContentId = seasonInfo.EventContentId });
        // The stage may have opened only after the login.
        yield return ZorvAccount.Instance.EventContentMiniGameMission.Co_RequestMissionList(seasonInfo.EventContentId, false);
        yield return PrepareContent();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (uiMinigameRhythmLobby == null)
        {
            UIManager.Instance.OpenMessagePopup("MINIGAME_RHYTHM_LOAD_FAILED");
            return;
        }
        uiMinigameRhythmLobby.Initialize(seasonInfo, fromLobbies);
        fromLobbies = false;
        ScenarioTask.TellOnce(seasonInfo.EventContentId, [seasonInfo.MinigamePrologScenarioGroupId], () =>
        {
            if (this != null && uiMinigameRhythmLobby != null)
                uiMinigameRhythmLobby.OnOpened();
        });
    }

    private IEnumerator PrepareContent()
    {
        var name = seasonInfo.MinigameLobbyPrefabName;
        if (uiMinigameRhythmLobby != null && contentName != name)
            Destroy(uiMinigameRhythmLobby.SceneObject);
        if (uiMinigameRhythmLobby != null && contentName == name)
            yield break;
        // The lobby holds what a song is made of, so it stays when a song clears the other screens away.
        var load = new Answer<UIMinigameRhythmLobby?>(done => ResourceService.LoadAsync(name, done, addToDic: false));
        yield return load;
        if (load.Value == null)
            yield break;
        contentName = name;
        uiMinigameRhythmLobby = SceneObject.Instantiate(load.Value, Transform);
        uiMinigameRhythmLobby.SceneObject.SetLayerOfTree(SceneObject.Layer);
        uiMinigameRhythmLobby.BackButton.onClick.Add(OnBack);
    }

    protected override IEnumerator CreateStackUI() =>
        EventWays.CoPutUnder(needStackUIs!.Where(name => name != nameof(UIWork) || fromWorkUI), seasonInfo.EventContentId);

    public override void OnBack()
    {
        base.OnBack();
        ResetBgmIndex();
    }

    public override void Swipe(SwipeDir swipe)
    {
        if (uiMinigameRhythmLobby != null)
            uiMinigameRhythmLobby.Swipe(swipe);
    }

    /// <summary>The same song is shown next time, and heard from its beginning.</summary>
    public void ResetBgmIndex()
    {
        if (uiMinigameRhythmLobby != null)
            uiMinigameRhythmLobby.ResetBgmIndex();
    }

    public override void SampleLoading() => Initialize(RhythmSample.Season, false);
}
