/*
 * Ends a song: it plays the clip and music of the result, then leads on to a new try, the lobby or
 * the score sheet. After a victory UIMinigameRhythmResult closes the battle and itself and runs
 * RhythmLooks.ShowSheet; after a defeat it stays until a button is used.
 * UIMinigameRhythmVictoryBase sends the summary while it loads, places the season's sheet within
 * itself and has UIMinigameRhythmVictory fill it. All of them read the song from
 * MinigameRhythmLogicManager.Instance, so its Setting and rhythmSummary have to last until the
 * sheet is filled.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Won or lost. After a defeat the same song can be tried again at once.</summary>
public sealed class UIMinigameRhythmResult : UIBase
{
    private const long VICTORY_BGM_ID = 23, DEFEAT_BGM_ID = 27;

    [Bind] public ZorvButton Retry = null!;
    [Bind] public ZorvButton ToLobby = null!;
    [Bind] public ClipPlayer BattleResultAnimation = null!;
    [Bind] public UILostLeader leader = null!;

    /// <summary>
    /// Has to be set before OnOpened, for it picks the clip and the music and decides whether the
    /// screen closes by itself.
    /// </summary>
    public UIBattleResult.BattleResultType ResultType { get; set; }

    private string ResultAnimationName => ResultType == UIBattleResult.BattleResultType.Victory ? "UIAni_Battle_Result"
        : "UIAni_Battle_Result_Minigame_Defeat";

    public override bool HasBGM => false;

    public void Initialize(UIBattleResult.BattleResultType result) => ResultType = result;

    protected override void OnCreate()
    {
        base.OnCreate();
        Retry.onClick.Add(OnClickRetry);
        ToLobby.onClick.Add(OnClickToLobby);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Hidden on every opening, since only a defeat shows the leader again.
        leader.Hide();
        if (ResultType == UIBattleResult.BattleResultType.Defeat)
            ShowSinger(MinigameRhythmLogicManager.Instance);
        // Run by UIManager and not by this screen, because Show closes this screen halfway and
        // still has the sheet to bring up.
        UIManager.Instance.StartRoutine(Show());
    }

    /// <summary>
    /// The singer is brave once more than half of the notes were judged. Of 200 notes, 100 give 200
    /// &gt; 200 and are not enough, while 101 are. Doubling the index avoids the rounding of a
    /// halved odd total.
    /// </summary>
    private void ShowSinger(MinigameRhythmLogicManager song) =>
        leader.Show("UIs/03_Scenario/02_Character/" + song.Setting.CharacterSpineName,
            isBrave: song.CurrentJudgedNoteIndex * 2 > song.Notes.TotalNoteCount);

    private IEnumerator Show()
    {
        BattleResultAnimation.Stop();
        BattleResultAnimation.Play(ResultAnimationName);
        BGMPlayer.Instance.Play(ResultType == UIBattleResult.BattleResultType.Defeat ? DEFEAT_BGM_ID : VICTORY_BGM_ID);
        yield return BattleResultAnimation.Wait();
        // The screen may be gone by the time the clip ends. After a defeat the routine stops here,
        // and Retry or ToLobby takes over.
        if (this == null || ResultType == UIBattleResult.BattleResultType.Defeat)
            yield break;
        UIManager.Instance.Close<UIMinigameRhythmBattle>();
        UIManager.Instance.Close(this);
        yield return RhythmLooks.ShowSheet();
    }

    /// <summary>
    /// This screen closes before the new try begins, so the rest is a static routine that UIManager
    /// runs and that needs nothing from here.
    /// </summary>
    public void OnClickRetry()
    {
        BGMPlayer.Instance.Stop();
        UIManager.Instance.Close(this);
        UIManager.Instance.StartRoutine(CoRetry());
    }

    private static IEnumerator CoRetry()
    {
        var game = MinigameRhythmLogicManager.Instance;
        // With no battle screen left there is nothing to play the intro on, so Restart does the
        // whole work. Otherwise the screen is used again: the game is prepared, the intro plays,
        // and the notes start only when it has ended.
        if (UIManager.Instance.Get<UIMinigameRhythmBattle>() is not UIMinigameRhythmBattle screen)
        {
            yield return game.Restart();
            yield break;
        }
        game.PrepareGame();
        screen.PlayUIStartAnimation();
        yield return screen.UIIntroOutroAnimation.Wait();
        // The game may have been destroyed during the intro.
        if (game != null)
            game.StartGame();
    }

    public void OnClickToLobby()
    {
        UIManager.Instance.Close(this);
        RhythmLooks.Leave();
    }

    /// <summary>The buttons lead on.</summary>
    public override void OnBack()
    {
    }

    public override void SampleLoading() => RhythmSample.Win();

    /// <summary>
    /// A defeat is the result that stays open to be looked at; a victory would close itself after
    /// its clip.
    /// </summary>
    public override void Sample() => ResultType = UIBattleResult.BattleResultType.Defeat;
}

/// <summary>Tells the server of a song that was won, and holds the season's score sheet.</summary>
public sealed class UIMinigameRhythmVictoryBase : UIBase
{
    /// <summary>
    /// Null until a load has succeeded. Once made, the sheet is kept and only filled anew, while a
    /// failed load is tried again at the next loading.
    /// </summary>
    private UIMinigameRhythmVictory? rhythmVictory;

    public override bool HasBGM => false;

    /// <summary>Automatic play counts for nothing.</summary>
    public static IEnumerator TellServer()
    {
        // The pattern fails for a null summary as well as for automatic play; in both cases
        // nothing is sent and the loading goes on at once.
        var game = MinigameRhythmLogicManager.Instance;
        if (game.rhythmSummary is { IsAutoPlay: false } summary)
            yield return NetworkTaskManager.Send(new MiniGameRhythmSummaryNetworkTask
            {
                EventContentId = game.Setting.EventContentId,
                UniqueId = game.Setting.UniqueId,
                rhythmSummary = summary
            });
    }

    public override IEnumerator Co_Loading()
    {
        yield return TellServer();
        if (rhythmVictory == null)
        {
            var load = new Answer<UIMinigameRhythmVictory?>(static done =>
                ResourceService.LoadAsync(MinigameRhythmLogicManager.Instance.Setting.VictoryUIPrefabName, done));
            yield return load;
            // A prefab that can't be loaded leaves the field null. The loading still finishes, and
            // OnOpened then leaves for want of a sheet.
            if (load.Value != null)
            {
                rhythmVictory = SceneObject.Instantiate(load.Value, Transform);
                rhythmVictory.SceneObject.SetLayerOfTree(SceneObject.Layer);
            }
        }
        // Done at every loading, also for a kept sheet, because its numbers are those of the song
        // before.
        if (rhythmVictory != null)
            yield return rhythmVictory.CoInitialize();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The sheet is all that leads on.
        if (rhythmVictory == null)
            RhythmLooks.Leave();
    }

    /// <summary>The sheet has a button.</summary>
    public override void OnBack()
    {
    }

    public override void SampleLoading() => RhythmSample.Win();
}

/// <summary>How well the song went.</summary>
public sealed class UIMinigameRhythmVictory : Behaviour
{
    [Bind] public Picture AlbumCoverTexture = null!;
    [Bind] public Label MusicTitle = null!;
    [Bind] public SceneObject SpecialDifficultyLabel = null!;
    [Bind] public Sprite NormalDifficultyLabel = null!;
    [Bind] public Label DifficultyName = null!;
    [Bind] public Label CurrentScore = null!;
    [Bind] public Label BestScore = null!;
    [Bind] public Label CriticalCount = null!;
    [Bind] public Label AttackCount = null!;
    [Bind] public Label MissCount = null!;
    [Bind] public Label MaxCombo = null!;
    [Bind] public SceneObject IsBestRecordTexture = null!;
    [Bind] public SceneObject IsFullComboTexture = null!;

    /// <summary>Says why the points of an automatic play don't become the best.</summary>
    [Bind] public SceneObject NotCounted = null!;
    [Bind] public ZorvButton ToLobbyButton = null!;

    protected override void OnCreate() => ToLobbyButton.onClick.Add(OnClickToLobby);

    /// <summary>
    /// Fills the sheet from the current game. The cover is waited for first, and it needs only the
    /// Setting; without a summary the texts and marks stay as they were.
    /// </summary>
    public IEnumerator CoInitialize()
    {
        var game = MinigameRhythmLogicManager.Instance;
        yield return new Answer(done => AlbumCoverTexture.Load(game.Setting.AlbumCoverPath, "", _ => done()));
        if (game.rhythmSummary is not MinigameRhythmSummary song)
            yield break;
        MusicTitle.Text = song.MusicTitle ?? "";
        SpecialDifficultyLabel.SetActive(song.IsSpecial);
        NormalDifficultyLabel.SceneObject.SetActive(!song.IsSpecial);
        var difficulty = (Difficulty)song.PatternDifficulty;
        // Only the tint follows the difficulty; the sprite keeps its own alpha.
        NormalDifficultyLabel.Color = RhythmLooks.ColorOf(difficulty) with { A = NormalDifficultyLabel.Color.A };
        DifficultyName.Text = RhythmLooks.NameOf(difficulty);
        CriticalCount.Text = $"{song.CriticalCount}";
        AttackCount.Text = $"{song.AttackCount}";
        MissCount.Text = $"{song.MissCount}";
        MaxCombo.Text = $"{song.MaxCombo}";
        CurrentScore.Text = $"{song.FinalScore:N0}";
        // The history is that of the lobby, from before this song.
        var histories = ZorvAccount.Instance.MinigameRhythmObject.MiniGameHistoryDBs;
        // A song without a history entry, or a missing list, counts as a best of 0, so a first win
        // above 0 is a record.
        var best = histories?.Find(history => history.UniqueId == game.Setting.UniqueId)?.HighScore ?? 0;
        // With a best of 900,000, a score of 950,000 is a record and stands in both labels. An
        // equal 900,000 is none. An automatic 950,000 leaves the best at 900,000 and shows
        // NotCounted instead.
        var isRecord = !song.IsAutoPlay && song.FinalScore > best;
        BestScore.Text = $"{(isRecord ? song.FinalScore : best):N0}";
        IsBestRecordTexture.SetActive(isRecord);
        NotCounted.SetActive(song.IsAutoPlay);
        IsFullComboTexture.SetActive(song.IsFullCombo);
    }

    public void OnClickToLobby()
    {
        // Switched off first, so that a second tap can't call Leave again. OnEnable switches it
        // back on for the next time the sheet is shown.
        ToLobbyButton.isColliderEnabled = false;
        RhythmLooks.Leave();
    }

    protected override void OnEnable() => ToLobbyButton.isColliderEnabled = true;
}
