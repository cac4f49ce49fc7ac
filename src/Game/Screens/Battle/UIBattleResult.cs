/*
 * Shows the victory or the defeat object with the battle time, then leads out of the battle by
 * itself. Initialize fills the widgets through Show and starts CoLeave, which waits a fixed
 * unscaled time before it calls LeaveBattle.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Tells in one word how the battle ended, and leads on.</summary>
public sealed class UIBattleResult : UIBase
{
    public enum BattleResultType { Victory, Defeat }

    private const float ShownSeconds = 2.2f;

    [Bind] public SceneObject victory = null!;
    [Bind] public SceneObject defeat = null!;
    [Bind] public Label timeLabel = null!;

    public override bool HasBGM => false;

    public void Initialize(BattleTypes battleType, BattleResultType result, long stageId, TimeSpan battleTime, BattleActorComponent? actors, bool skipResult)
    {
        Show(result, battleTime);
        UIManager.Instance.StartRoutine(CoLeave());
    }

    private void Show(BattleResultType result, TimeSpan battleTime)
    {
        victory.SetActive(result == BattleResultType.Victory);
        defeat.SetActive(result == BattleResultType.Defeat);
        timeLabel.Text = battleTime.ToString(@"mm\:ss", System.Globalization.CultureInfo.InvariantCulture);
    }

    private IEnumerator CoLeave()
    {
        yield return new WaitForSecondsUnscaled(ShownSeconds);
        // The routine is started on the UIManager, not on this screen, so it can outlast it.
        // Without this check, a result closed within the 2.2 seconds would still leave the battle.
        if (this != null && UIManager.Instance.IsOpened<UIBattleResult>())
            TaskManager.Instance.GetTask<ZorvBattleTask>()?.LeaveBattle();
    }

    public override void Sample() => Show(BattleResultType.Victory, TimeSpan.FromSeconds(43));
}
