using Zorv.Accounts;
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
    private static readonly string[] Songs = ["Stroll", "Market", "Chase", "King"];

    public static void Register()
    {
        foreach (var song in Songs)
            foreach (var difficulty in new[] { Difficulty.Normal, Difficulty.Extreme })
                Shots.Register($"Song_{song}_{difficulty}", () => Open($"{song}_{difficulty}"),
                    static () => MinigameRhythmLogicManager.Instance.IsStarted);
    }

    private static void Open(string chart)
    {
        ScreenShots.Begin();
        UIManager.Instance.Close<UITitleVideoPlay>();
        var games = DataManager.Need<MiniGameData>();
        var (song, stage) = games.GetBgmInfoList(DataManager.GetTable<MiniGameRhythmBgmExcelTable>().Rows().First().EventContentId)
            .SelectMany(static song => song.DifficultyGameData.Values.Select(stage => (song, stage)))
            .FirstOrDefault(found => found.stage.RhythmFileName == chart);
        if (stage == null)
            return;
        if (ResourceService.Load<SceneObject>("Minigame/Rhythm/Logic") is SceneObject logic)
            Scenes.Keep(SceneObject.Instantiate(logic));
        UIManager.Instance.StartRoutine(MinigameRhythmLogicManager.Instance.StartRhythmGame(song,
            new MinigameRhythmOption { AutoPlayOn = true }, stage, null));
    }
}
