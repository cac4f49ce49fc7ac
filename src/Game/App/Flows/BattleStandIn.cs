/*
 * Runs a whole battle at once inside StartGame, puts the finished battle into a new scene handler,
 * and then opens the result screen, which closes the loading screen once it is there.
 */
namespace Zorv.App;

/// <summary>Fights without a picture, until the battle's scene can be entered.</summary>
internal static class BattleStandIn
{
    public static void StartGame(this ZorvBattleTask task, BattleSetting setting, Action? begun)
    {
        var fight = new HeadlessBattle(setting);
        fight.Start();
        while (!fight.IsOver)
            fight.Step();
        task.Handler = new SceneObject("BattleObject").AddComponent<BattleSceneHandler>();
        task.Handler.Battle = fight.Battle;
        // Called after the handler holds the finished battle, so the callback can already read it.
        begun?.Invoke();
        var summary = fight.Battle.BattleSummary;
        UIManager.Instance.OpenAsync<UIBattleResult>(screen => screen.Initialize(setting.BattleType, summary.IsPlayerWin ? UIBattleResult.BattleResultType.Victory : UIBattleResult.BattleResultType.Defeat,
            setting.StageId, summary.EndTime, null, false), static _ => UIManager.Instance.Close<UILoading>());
    }
}
