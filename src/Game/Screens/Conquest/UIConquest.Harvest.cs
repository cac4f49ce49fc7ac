using System.Collections;

namespace Zorv.Screens;

// What the land has earned.
public sealed partial class UIConquest
{
    /// <summary>Between two coins, and at most from the first to the last.</summary>
    private const float CoinPause = 0.09f, LongestPause = 1.1f;

    /// <summary>By which each coin sounds higher than the one before, in half tones.</summary>
    private static readonly int[] scale = [0, 2, 4, 7, 9, 12];

    [Bind] public ClipPlayer calculateShow = null!;

    /// <summary>Coins on their way cover everything.</summary>
    [Bind] public Transform flights = null!;

    private void Collect()
    {
        UnselectTileVisual();
        if (Conquest.ConquestObjectDBs?.Exists(static thing => thing is ConquestErosionDB { IsAlive: true }) == true)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_CONQUESTCALCULATE_EROSIONPENALTY_INFO_TEXT", () => StartRoutine(CoCollect()), null));
        else
            StartRoutine(CoCollect());
    }

    /// <summary>The server pays when all coins are there.</summary>
    private IEnumerator CoCollect()
    {
        using (InputProtecter.Hold(InputLayer.UIDirector))
            yield return CoBringCoins();
        SoundManager.Instance.PlayUISound("CONQUEST_COLLECTED");
        var task = new ConquestReceiveRewardsNetworkTask { EventContentId = seasonInfo.EventContentId, Difficulty = CurrentStageDifficulty };
        yield return NetworkTaskManager.Send(task);
        // One that was refused is still there.
        if (!task.IsAnswered)
            RefreshConquestUI();
    }

    /// <summary>From the camp outwards.</summary>
    private IEnumerator CoBringCoins()
    {
        var camp = Map!.Data.conquestTileList.Find(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Start)?.Location ?? default;
        var coins = calculateTags.Where(static coin => coin.TileVisual != null)
            .OrderBy(coin => HexLocation.Distance(camp, coin.TileVisual!.Data.Location)).ToArray();
        var pause = Math.Min(CoinPause, LongestPause / Math.Max(1, coins.Length));
        foreach (var flight in coins.Select((coin, i) => StartRoutine(CoBring(coin, i * pause, i))).ToArray())
            yield return flight;
    }

    private IEnumerator CoBring(UIHexaTileCalculateReward coin, float delay, int number)
    {
        yield return coin.CoFly(flights, calculateGauge.Transform, delay);
        calculateShow.Play("UIAni_Conquest_Coin");
        var tone = scale[Math.Min(number, scale.Length - 1)] - scale[^1] / 2;
        SoundManager.Instance.PlayUISound("CONQUEST_COIN", MathF.Pow(2, tone / 12f));
    }
}
