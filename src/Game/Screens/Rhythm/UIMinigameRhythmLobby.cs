/*
 * Lets the player pick a song and a difficulty and starts the chart once it is unlocked.
 * Initialize must come first: it loads the season's songs and the saved choice, and OnOpened then
 * adds up the scores that decide which charts are open. Opening, turning and changing tabs all end
 * in SetBgmInfo, which sets the current song and chart that the start button depends on. Starting
 * asks the server, and after its answer a routine on UIManager builds the game object, closes the
 * lobby and runs the song. Two cover pictures swap roles with each turn.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A season's lobby: songs one after the other, their charts, and what the player has reached.</summary>
public sealed class UIMinigameRhythmLobby : Behaviour
{
    /// <summary>
    /// Rebuilt by Initialize. It may be empty, and the code that divides by its count or starts
    /// from it checks for that first.
    /// </summary>
    private readonly List<MiniGameRhythmBgmInfo> bgmList = [];
    private EventContentSeasonInfo seasonInfo = null!;
    /// <summary>
    /// The chart that would be played now; null when the song has no charts, which keeps the start
    /// button disabled.
    /// </summary>
    private MiniGameRhythmData? currentRhythmData;
    /// <summary>
    /// The previous index is the song whose music was last started here. -1 means none, which makes
    /// the next SetBgmInfo start the music even for the same song.
    /// </summary>
    private int currentBgmIndex, previousBgmIndex = -1;
    /// <summary>
    /// isEntering is true from the moment the stage is requested. It blocks turning and a second
    /// request until the request fails or Initialize runs again.
    /// </summary>
    private bool currentAlbumIsCenter = true, isEntering;
    /// <summary>
    /// Summed up in OnOpened over all histories and compared with the amount a chart asks for.
    /// </summary>
    private long totalAccumulatedScore;

    [Bind] public ZorvButton GameStartButton = null!;
    [Bind] public ZorvButton GameStartDisableButton = null!;
    [Bind] public ZorvButton AutoOnButton = null!;
    [Bind] public ZorvButton AutoOffButton = null!;
    [Bind] public ZorvButton BackButton = null!;
    [Bind] public ZorvButton OptionButton = null!;
    [Bind] public ZorvButton PrevButton = null!;
    [Bind] public ZorvButton NextButton = null!;
    [Bind] public ZorvButton MissionButton = null!;
    [Bind] public ZorvButton PlayGuideButton = null!;
    [Bind] public SceneObject MissionReddot = null!;
    [Bind] public SceneObject MusicEqualizerEffect = null!;
    [Bind] public Label TotalAccumulatedScoreLabel = null!;
    [Bind] public Label TotalBestScoreLabel = null!;
    [Bind] public SceneObject SpecialTag = null!;
    [Bind] public SceneObject[] IndiCatorList = [];
    [Bind] public ClipPlayer UILobbyEnteringAni = null!;
    [Bind] public ClipPlayer StartButtonOpenAni = null!;
    [Bind] public UIMinigameBgmAlbum CurrentAlbum = null!;
    [Bind] public UIMinigameBgmAlbum NextAlbum = null!;
    [Bind] public UIMinigameLobbyBgmInfo UIMinigameBgmInfo = null!;
    [Bind] public DifficultyTabController difficultyTabController = null!;

    /// <summary>What plays a song; one is made for each visit to the stage.</summary>
    public SceneObject? MinigameRhythmLogicObject;

    private static MiniGameRhythmSaveData Save => ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>();

    private UIMinigameBgmAlbum centerAlbum => currentAlbumIsCenter ? CurrentAlbum : NextAlbum;

    private UIMinigameBgmAlbum otherAlbum => currentAlbumIsCenter ? NextAlbum : CurrentAlbum;

    /// <summary>
    /// The closing moment itself already counts as over.
    /// </summary>
    private bool IsSeasonOver => ServerClock.Now >= seasonInfo.CloseTime;

    private bool CanStart => currentRhythmData != null && IsReached(currentRhythmData) && !IsSeasonOver;

    /// <summary>
    /// Reaching the exact amount is enough: a chart that asks for 50,000 opens at 50,000.
    /// </summary>
    private bool IsReached(MiniGameRhythmData chart) => totalAccumulatedScore >= chart.OpenStageScoreAmount;

    protected override void OnCreate()
    {
        GameStartButton.onClick.Add(OnClickGameStart);
        GameStartDisableButton.onClick.Add(OnClickGameStartDisable);
        AutoOnButton.onClick.Add(() => SetAuto(true));
        AutoOffButton.onClick.Add(() => SetAuto(false));
        OptionButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_MinigameRhythmOptionNew>());
        PrevButton.onClick.Add(OnClickPrev);
        NextButton.onClick.Add(OnClickNext);
        MissionButton.onClick.Add(OnClickMission);
        PlayGuideButton.onClick.Add(OpenGuide);
        difficultyTabController.OnChanged += OnTabChanged;
    }

    public void Initialize(EventContentSeasonInfo info, bool isFromWorkLobby)
    {
        seasonInfo = info;
        isEntering = false;
        bgmList.Clear();
        bgmList.AddRange(DataManager.Need<MiniGameData>().GetBgmInfoList(info.EventContentId));
        var save = Save;
        // Worked out before the season below is overwritten, or the change of season would go
        // unnoticed.
        var isChanged = save.EventContentId != info.EventContentId || save.bgmIndex < 0 || save.bgmIndex >= bgmList.Count;
        // Another season has other songs, so the remembered difficulty and the list of charts
        // already opened start anew.
        if (save.EventContentId != info.EventContentId)
        {
            save.EventContentId = info.EventContentId;
            save.Difficulty = Difficulty.Normal;
            save.alreadyOpen = [];
        }
        // Also catches an index past the end: with 5 songs a saved 7 falls back to 0. An empty
        // list lands here too, since 0 >= 0.
        if (isChanged)
        {
            save.bgmIndex = 0;
            save.Save();
        }
        // An odd number of turns leaves NextAlbum in the centre, so roles and positions are put
        // back together.
        currentAlbumIsCenter = true;
        currentBgmIndex = save.bgmIndex;
        CurrentAlbum.Stand();
        NextAlbum.Wait();
        ShowAuto(save.RhythmOption!.AutoPlayOn);
    }

    public void OnOpened()
    {
        // A player without any history gets two totals of 0.
        var histories = ZorvAccount.Instance.MinigameRhythmObject.MiniGameHistoryDBs ?? [];
        // Must come before CheckBgmOpen, which decides by this sum what is unlocked.
        totalAccumulatedScore = histories.Sum(static history => history.AccumulatedScore);
        TotalAccumulatedScoreLabel.Text = $"{totalAccumulatedScore:N0}";
        TotalBestScoreLabel.Text = $"{histories.Sum(static history => history.HighScore):N0}";
        MissionReddot.SetActive(ZorvAccount.Instance.EventContentMiniGameMission.ShowRedDotByCategory(seasonInfo.EventContentId,
            MissionCategory.All, false));
        UILobbyEnteringAni.Play();
        // An empty list would lead to a division by zero further on, so the start button is simply
        // disabled.
        if (bgmList.Count > 0)
            CheckBgmOpen();
        else
            ShowStart(false);
        if (UIEventPlayGuide.IsNew(seasonInfo.EventContentId, EventContentType.MiniGameRhythm))
            OpenGuide();
    }

    // Songs.

    /// <summary>A chart that has just opened is shown at once, with a small ceremony.</summary>
    private void CheckBgmOpen()
    {
        var save = Save;
        var known = save.alreadyOpen ??= [];
        // Starts from the saved choice, which stands if nothing has opened.
        var (index, difficulty) = (currentBgmIndex, save.Difficulty);
        var opened = new List<long>();
        for (var i = 0; i < bgmList.Count; i++)
            foreach (var chart in bgmList[i].DifficultyGameData.Values.Where(chart => !known.Contains(chart.UniqueId) && IsReached(chart)))
            {
                opened.Add(chart.UniqueId);
                // A later find replaces an earlier one. A special chart moves to its own song with
                // the saved difficulty, an ordinary one keeps the current song and moves the tab.
                // If a Hard chart of song 0 and then a special chart of song 3 have opened, song 3
                // is shown with the saved difficulty.
                index = chart.IsSpecial ? i : currentBgmIndex;
                difficulty = chart.IsSpecial ? save.Difficulty : chart.StageDifficulty;
            }
        // Comes before SetBgmInfo, which picks the chart by the tab that is on.
        Select(difficulty);
        SetBgmInfo(index, CurrentAlbum);
        // Prepares the waiting cover with the following song; after the last one comes the first,
        // and a lone song follows itself.
        NextAlbum.SetData(bgmList[(index + 1) % bgmList.Count]);
        if (opened.Count == 0)
            return;
        // Remembered and saved so that the ceremony isn't repeated at the next visit.
        known.AddRange(opened);
        save.Save();
        if (CanStart)
            StartRoutine(ShowOpening());
    }

    private IEnumerator ShowOpening()
    {
        GameStartButton.SceneObject.SetActive(true);
        GameStartDisableButton.SceneObject.SetActive(false);
        StartButtonOpenAni.Play();
        yield return StartButtonOpenAni.Wait();
        // Asked again after the clip, because the player may have turned to a locked song or the
        // season may have closed meanwhile.
        ShowStart(CanStart);
    }

    private void Select(Difficulty difficulty)
    {
        var tabs = difficultyTabController.Keys;
        // A difficulty without a tab falls back to the last tab, so the controller needs at least
        // one.
        difficultyTabController[tabs.Contains(difficulty) ? difficulty : tabs[^1]].Value = true;
    }

    /// <summary>
    /// Puts one song on the screen and makes it the current one. The index must lie within bgmList;
    /// the album is whichever cover is in the centre or on its way there.
    /// </summary>
    public void SetBgmInfo(int index, UIMinigameBgmAlbum album)
    {
        currentBgmIndex = index;
        var song = bgmList[index];
        var isSpecial = song.IsSpecial();
        SpecialTag.SetActive(isSpecial);
        difficultyTabController.SceneObject.SetActive(!isSpecial);
        // Set before ShowStart, since CanStart and the button's label both read it. ChartOf takes
        // the chart nearest to the chosen tab by enum number, and of two equally near the first.
        currentRhythmData = ChartOf(song);
        ShowStart(CanStart);
        // Dots beyond the number of songs are hidden. The On and Off children are optional; a dot
        // without them is passed over.
        for (var i = 0; i < IndiCatorList.Length; i++)
        {
            IndiCatorList[i].SetActive(i < bgmList.Count);
            IndiCatorList[i].Transform.Find("On")?.SceneObject.SetActive(i == index);
            IndiCatorList[i].Transform.Find("Off")?.SceneObject.SetActive(i != index);
        }
        // A change of difficulty stays on the same song, so its music plays on instead of starting
        // over.
        if (index != previousBgmIndex)
            BGMPlayer.Instance.Play(DataManager.Need<BGMData>().GetBGMExcel(song.Excel.Bgm), 0, true);
        previousBgmIndex = index;
        UIMinigameBgmInfo.SetData(song, currentRhythmData);
        album.SetData(song);
    }

    /// <summary>A song that lacks the chosen difficulty has another one close by.</summary>
    private MiniGameRhythmData? ChartOf(MiniGameRhythmBgmInfo song) =>
        song.DifficultyGameData.Count == 0 ? null
        : song.IsSpecial() ? song.GetSpecialRhythmData()
        : song.DifficultyGameData.Values.MinBy(chart => Math.Abs(chart.StageDifficulty - difficultyTabController.Current));

    private void ShowStart(bool canStart)
    {
        GameStartButton.SceneObject.SetActive(canStart);
        GameStartDisableButton.SceneObject.SetActive(!canStart);
        // Shows the locked text just for a missing score. When the season is over but the score
        // suffices, the button still says start, and pressing it gives the reason.
        GameStartDisableButton.SetButtonLabel(currentRhythmData == null || IsReached(currentRhythmData) ? ScreenLooks.Localize("UI_Rhythm_Start")
            : ScreenLooks.Localize("UI_Rhythm_Locked", currentRhythmData.OpenStageScoreAmount));
    }

    public void OnTabChanged(bool on, Difficulty difficulty)
    {
        // The tab that goes off is ignored. So is a tab set before any song has been shown,
        // because CheckBgmOpen calls SetBgmInfo itself right after.
        if (on && bgmList.Count > 0 && previousBgmIndex >= 0)
            SetBgmInfo(currentBgmIndex, centerAlbum);
    }

    /// <summary>
    /// Swiping left moves on, the way the cover slides out; directions other than left and right do
    /// nothing.
    /// </summary>
    public void Swipe(SwipeDir swipe)
    {
        if (swipe == SwipeDir.Left)
            OnClickNext();
        else if (swipe == SwipeDir.Right)
            OnClickPrev();
    }

    private void OnClickNext() => Turn(1);

    private void OnClickPrev() => Turn(-1);

    private void Turn(int way)
    {
        // No turning during the entrance clip, without songs, or once a stage has been requested.
        if (UILobbyEnteringAni.IsPlaying() || bgmList.Count == 0 || isEntering)
            return;
        // Off and on again to restart the effect with the new song.
        MusicEqualizerEffect.SetActive(false);
        MusicEqualizerEffect.SetActive(true);
        if (way > 0)
        {
            centerAlbum.PlayCenterToLeft();
            otherAlbum.PlayRightToCenter();
        }
        else
        {
            centerAlbum.PlayCenterToRight();
            otherAlbum.PlayLeftToCenter();
        }
        // The count is added so that going back can't turn negative: with 5 songs, 0 - 1 + 5 gives
        // 4. Going on from 4 gives 10, and the remainder is 0.
        var next = (currentBgmIndex + way + bgmList.Count) % bgmList.Count;
        SetBgmInfo(next, otherAlbum);
        // Flipped last, because centerAlbum and otherAlbum above still mean the roles before the
        // turn.
        currentAlbumIsCenter = !currentAlbumIsCenter;
    }

    // Into a song.

    private void SetAuto(bool isOn)
    {
        // Changes the option without calling Save; SaveCurrentBgmIndex does that before a song
        // starts.
        Save.RhythmOption!.AutoPlayOn = isOn;
        ShowAuto(isOn);
    }

    /// <summary>
    /// The buttons name what a press does, so the one that turns auto play on shows while it is
    /// off.
    /// </summary>
    private void ShowAuto(bool isOn)
    {
        AutoOnButton.SceneObject.SetActive(!isOn);
        AutoOffButton.SceneObject.SetActive(isOn);
    }

    public void OnClickGameStart()
    {
        // With auto play on, the player is asked first, and the stage is requested if they agree.
        if (Save.RhythmOption!.AutoPlayOn)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancel(ScreenLooks.Localize("MINIGAME_RHYTHM_AUTO_INFO"), AskForStage, null));
        else
            AskForStage();
    }

    private void AskForStage()
    {
        // Checked again here, as the season can close while the question is on the screen.
        if (isEntering || !CanStart)
            return;
        isEntering = true;
        // Song and chart are held on to, because the tabs still work while the answer is awaited
        // and could change currentRhythmData.
        var song = bgmList[currentBgmIndex];
        var chart = currentRhythmData!;
        NetworkTaskManager.Send(new MiniGameEnterStageNetworkTask
        {
            EventContentId = seasonInfo.EventContentId,
            UniqueId = chart.UniqueId
        }, task =>
        {
            if (this == null)
                return;
            if (!task.IsAnswered)
            {
                // Without an answer the lobby stays, and the lock is released so the player can
                // try again.
                isEntering = false;
                return;
            }
            BGMPlayer.Instance.Stop();
            // Runs on UIManager because the routine closes the lobby along the way.
            UIManager.Instance.StartRoutine(EnterRhythmGame(song, chart));
        });
    }

    private IEnumerator EnterRhythmGame(MiniGameRhythmBgmInfo song, MiniGameRhythmData chart)
    {
        var loading = UIManager.Instance.Open<UILoading>();
        yield return loading;
        SaveCurrentBgmIndex();
        // The song gets its own copy, apart from the option object in the save data.
        var option = (MinigameRhythmOption)Save.RhythmOption!.Clone();
        // Without anything to play the song with, the loading screen is taken away and the lobby
        // is usable again.
        if (MinigameRhythmLogicObject == null)
        {
            UIManager.Instance.Close<UILoading>();
            isEntering = false;
            yield break;
        }
        var game = SceneObject.Instantiate(MinigameRhythmLogicObject);
        game.SetActive(true);
        // Done before the lobby closes and the game starts, so that the game object outlives a
        // change of scene.
        Scenes.Keep(game);
        UIManager.Instance.Close<UIEventLobby>();
        yield return MinigameRhythmLogicManager.Instance.StartRhythmGame(song, option, chart, seasonInfo);
    }

    public void OnClickGameStartDisable()
    {
        if (StartButtonOpenAni.IsPlaying())
            return;
        // A closed season is named first, even when the score is short as well.
        var text = IsSeasonOver ? "Event_Stage_Enter_Time_End" : "MINIGAME_RHYTHM_OPEN_CONDITION_NOTICE_001";
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.Initialize(ScreenLooks.Localize(text, $"{currentRhythmData?.OpenStageScoreAmount ?? 0:N0}"), null));
    }

    private void OnClickMission()
    {
        SaveCurrentBgmIndex();
        UIManager.Instance.OpenAsync<UIMinigameRhythmMission>(beforeLoading: screen =>
        {
            screen.SetData(seasonInfo);
            // Makes the song's music start again when the lobby is shown after the missions.
            previousBgmIndex = -1;
        });
    }

    private void OpenGuide() => UIEventPlayGuide.Open(seasonInfo.EventContentId, EventContentType.MiniGameRhythm);

    public void SaveCurrentBgmIndex()
    {
        var save = Save;
        save.bgmIndex = currentBgmIndex;
        // A special song hides the tabs, so the tab says nothing about the player's wish and the
        // difficulty saved earlier is kept.
        if (bgmList.Count > 0 && !bgmList[currentBgmIndex].IsSpecial())
            save.Difficulty = difficultyTabController.Current;
        save.Save();
    }

    /// <summary>
    /// Saves the choice and forgets which music was playing, so that the next SetBgmInfo starts it
    /// anew.
    /// </summary>
    public void ResetBgmIndex()
    {
        SaveCurrentBgmIndex();
        previousBgmIndex = -1;
    }
}

public sealed class DifficultyTabController : TabController<Difficulty>
{
    /// <summary>
    /// One tab has to stay chosen, because ChartOf and SaveCurrentBgmIndex read Current without
    /// asking whether there is one.
    /// </summary>
    public override bool AllowNoneSelect => false;
}
