/*
 * Fills the labels and covers that describe a song, and holds helpers for the other rhythm
 * screens. A common base writes title, artist, composer and length; the lobby variant adds the
 * player's record, and the start variant adds difficulty and cover from the running game's
 * Setting. The sliding cover is driven from outside, which must pair one cover leaving the centre
 * with another coming in. The static helpers look up difficulty colours and names and lead from
 * the end of a song back to the lobby.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The cover of a song, which slides in from either side of the lobby.</summary>
public sealed class UIMinigameBgmAlbum : Behaviour
{
    /// <summary>
    /// The side positions lie 2700 units from the centre at the same height, so a slide moves the
    /// cover along x alone.
    /// </summary>
    private static readonly Vector3 leftAlbumPos = new(-2700, 24, 0), centerAlbumPos = new(0, 24, 0), rightAlbumPos = new(2700, 24, 0);

    private Picture Texture = null!;
    private TweenPosition Tween = null!;

    protected override void OnCreate()
    {
        Texture = GetComponent<Picture>()!;
        Tween = GetComponent<TweenPosition>()!;
    }

    public void SetData(MiniGameRhythmBgmInfo bgm) => UIService.SetUITexture(Texture, bgm.Excel.StageSelectImagePath, "");

    public void PlayCenterToLeft() => Play(centerAlbumPos, leftAlbumPos);

    public void PlayCenterToRight() => Play(centerAlbumPos, rightAlbumPos);

    public void PlayRightToCenter() => Play(rightAlbumPos, centerAlbumPos);

    public void PlayLeftToCenter() => Play(leftAlbumPos, centerAlbumPos);

    /// <summary>
    /// Places the cover without a tween. A later slide sets its own starting point, so waiting on
    /// the right doesn't hinder coming in from the left.
    /// </summary>
    public void Wait() => Transform.LocalPosition = rightAlbumPos;

    public void Stand() => Transform.LocalPosition = centerAlbumPos;

    /// <summary>
    /// Both ends are set before ResetToBeginning, which puts the tween at its start; the other way
    /// round the cover would begin from the previous slide's position.
    /// </summary>
    private void Play(Vector3 from, Vector3 to)
    {
        Tween.From = from;
        Tween.To = to;
        Tween.ResetToBeginning();
        Tween.PlayForward();
    }
}

/// <summary>The composer of a song, and how long it is.</summary>
public abstract class UIMinigameBgmInfo : UIBase
{
    [Bind] public Label Title = null!;
    [Bind] public Transform ArtistWidget = null!;
    [Bind] public Label ArtistLabel = null!;
    [Bind] public Transform Composer = null!;
    [Bind] public Label ComposerLabel = null!;
    [Bind] public Transform LyricistComposerArranger = null!;
    [Bind] public Label LyricistComposerArrangerLabel = null!;
    [Bind] public Label Length = null!;

    public void SetData(MiniGameRhythmBgmInfo bgm)
    {
        var song = bgm.Excel;
        Title.Text = ScreenLooks.Localize(song.BgmNameText);
        ArtistLabel.Text = ScreenLooks.Localize(song.BgmArtistText);
        // Shown again for the next song that has one.
        ArtistWidget.LocalScale = ArtistLabel.Text == "" ? Vector3.Zero : Vector3.One;
        // One of the two widgets is on, never both. The composer text goes into the label of the
        // one that shows, and the hidden label keeps its old text.
        Composer.SceneObject.SetActive(!song.HasLyricist);
        LyricistComposerArranger.SceneObject.SetActive(song.HasLyricist);
        (song.HasLyricist ? LyricistComposerArrangerLabel : ComposerLabel).Text = ScreenLooks.Localize(song.BgmComposerText);
        Length.Text = TimeService.SecondsToString(song.BgmLength);
    }
}

/// <summary>The same in the lobby, with what the player has reached.</summary>
public sealed class UIMinigameLobbyBgmInfo : UIMinigameBgmInfo
{
    [Bind] public Label Score = null!;
    [Bind] public SceneObject FullComboLabel = null!;

    /// <summary>
    /// Adds the record to the common labels. A missing chart and a chart without history look the
    /// same: score 0 and no full combo label.
    /// </summary>
    public void SetData(MiniGameRhythmBgmInfo bgm, MiniGameRhythmData? stage)
    {
        SetData(bgm);
        var history = stage == null ? null : ZorvAccount.Instance.MinigameRhythmObject.GetHistory(stage);
        Score.Text = $"{history?.HighScore ?? 0:N0}";
        FullComboLabel.SetActive(history is { IsFullCombo: true });
    }
}

/// <summary>The same before the first note, with the chart's difficulty.</summary>
public sealed class UIMinigameStartBgmInfo : UIMinigameBgmInfo
{
    /// <summary>This season has a night of its own.</summary>
    private const long NightSeason = 807;

    /// <summary>
    /// The alpha of these two isn't used; SetData keeps the one each sprite has.
    /// </summary>
    private static readonly Color nightBack = Color.FromBytes(10, 63, 86), nightDeco = Color.FromBytes(11, 79, 106);

    [Bind] public Sprite TitleBg = null!;
    [Bind] public Sprite TitleDeco = null!;
    [Bind] public Sprite DifficultyLabelGeneral = null!;
    [Bind] public Label DifficultyName = null!;
    [Bind] public SceneObject DifficultyLabelSpecial = null!;
    [Bind] public Picture AlbumCoverTexture = null!;

    /// <summary>
    /// Takes no song, but reads the game's Setting, which must be filled before the start animation
    /// calls this.
    /// </summary>
    public void SetData()
    {
        var game = MinigameRhythmLogicManager.Instance;
        DifficultyLabelSpecial.SetActive(game.Setting.IsSpecial);
        DifficultyLabelGeneral.SceneObject.SetActive(!game.Setting.IsSpecial);
        DifficultyName.Text = game.Setting.GameDifficultyText;
        // The table gives the colour, the sprite its own alpha, so a translucent label stays
        // translucent.
        DifficultyLabelGeneral.Color = RhythmLooks.ColorOf(game.Setting.GameDifficulty) with { A = DifficultyLabelGeneral.Color.A };
        // Other seasons leave both sprites in the colours they have.
        if (game.Setting.EventContentId == NightSeason)
        {
            TitleBg.Color = nightBack with { A = TitleBg.Color.A };
            TitleDeco.Color = nightDeco with { A = TitleDeco.Color.A };
        }
        if (game.Setting.BgmInfo != null)
            SetData(game.Setting.BgmInfo);
        UIService.SetUITexture(AlbumCoverTexture, game.Setting.AlbumCoverPath, "");
    }
}

/// <summary>What the screens of the rhythm game share.</summary>
internal static class RhythmLooks
{
    /// <summary>
    /// Takes the first row for the difficulty. A difficulty without a row comes out white, so
    /// callers needn't check for null.
    /// </summary>
    public static Color ColorOf(Difficulty difficulty) =>
        UIManager.Instance.Color.MiniGameDifficultyColor.Find(row => row.difficulty == difficulty)?.Color ?? Color.White;

    /// <summary>
    /// The enum member's name is part of the text key: VeryHard looks up
    /// UI_Raid_Difficulty_VeryHard. Renaming a member would therefore change the key.
    /// </summary>
    public static string NameOf(Difficulty difficulty) => ScreenLooks.Localize($"UI_Raid_Difficulty_{difficulty}");

    /// <summary>The song counts, also when its sheet can't be shown.</summary>
    public static IEnumerator ShowSheet()
    {
        // Open yields until the screen is there or has failed. If Value is set, this routine ends
        // and the sheet carries on. If it is null, the result is sent to the server from here, and
        // the player is led out afterwards.
        var opening = UIManager.Instance.Open<UIMinigameRhythmVictoryBase>();
        yield return opening;
        if (opening.Value != null)
            yield break;
        yield return UIMinigameRhythmVictoryBase.TellServer();
        Leave();
    }

    /// <summary>Back to the lobby from the end of a song.</summary>
    public static void Leave()
    {
        // The lobby may not exist at this point; unloading goes ahead either way.
        if (UIManager.Instance.Get<UIMinigameRhythmLobbyBase>() is UIMinigameRhythmLobbyBase lobby && lobby != null)
            lobby.ResetBgmIndex();
        // Runs on UIManager, so it doesn't depend on the screen that called it staying alive.
        UIManager.Instance.StartRoutine(MinigameRhythmLogicManager.Instance.CoUnloadResources(false));
    }
}
