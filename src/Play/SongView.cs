/*
 * Registers a shot for each chart, which looks the chart up in the game's data and starts a
 * routine that plays its song with AutoPlayOn. The shot is ready when a started game carries the
 * UniqueId kept in shown, so that a song still running from an earlier shot isn't taken for this
 * one.
 */
using System.Collections;
using Zorv.Assets;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Minigames;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Songs that play themselves on their stages: "Song_Stroll_Normal" and so on.</summary>
internal static class SongView
{
    /// <summary>The king plays only for the best.</summary>
    private static readonly string[] Charts =
        ["Stroll_Normal", "Stroll_Extreme", "Market_Normal", "Market_Extreme", "Chase_Normal", "Chase_Extreme", "King_Extreme"];

    private static long shown;

    public static void Register()
    {
        foreach (var chart in Charts)
            Shots.Register("Song_" + chart, () => Open(chart), () => MinigameRhythmLogicManager.IsAlive
                && MinigameRhythmLogicManager.Instance is { IsStarted: true } game && game.Setting.UniqueId == shown);
    }

    private static void Open(string chart)
    {
        ScreenShots.Begin();
        UIManager.Instance.Close<UITitleVideoPlay>();
        var games = DataManager.Need<MiniGameData>();
        // The table's first row gives the event whose songs are searched. Each song is paired with
        // each of its difficulties; where no pair fits the chart, both halves come out null.
        var (song, stage) = games.GetBgmInfoList(DataManager.GetTable<MiniGameRhythmBgmExcelTable>().Rows().First().EventContentId)
            .SelectMany(static song => song.DifficultyGameData.Values.Select(stage => (song, stage)))
            .FirstOrDefault(found => found.stage.RhythmFileName == chart);
        if (stage == null)
            return;
        shown = stage.UniqueId;
        UIManager.Instance.StartRoutine(Play(song, stage));
    }

    private static IEnumerator Play(MiniGameRhythmBgmInfo song, MiniGameRhythmData stage)
    {
        // The picture before this one may have left its own song, which would take the new stage away with it.
        if (MinigameRhythmLogicManager.IsAlive)
            yield return MinigameRhythmLogicManager.Instance.CoUnloadResources(true);
        // StartRhythmGame is called on the manager's Instance, so the logic object has to be made
        // and kept first.
        if (ResourceService.Load<SceneObject>("Minigame/Rhythm/Logic") is SceneObject logic)
            Scenes.Keep(SceneObject.Instantiate(logic));
        yield return MinigameRhythmLogicManager.Instance.StartRhythmGame(song, new MinigameRhythmOption { AutoPlayOn = true }, stage, null);
    }
}
