/*
 * The menu of a paused battle, from which the player goes on, gives up or tries again. SetPauser
 * names the battle screen that stopped the time; going on, giving up and retrying close the menu
 * through OnBack, and OnClosed then lets that screen run again. Giving up and retrying first ask
 * in a popup and act when it is confirmed.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The battle stands still: go on, or leave it.</summary>
public sealed partial class UIPause : UIBase
{
    [Bind] public ZorvButton ButtonContinue = null!;
    [Bind] public ZorvButton ButtonExit = null!;
    [Bind(Optional = true)] public ZorvButton? ButtonX, ButtonRetry;
    [Bind] public Label StageNameLabel = null!;

    private UIBattle? pauser;

    public override bool HasBGM => false;

    /// <summary>
    /// Looked up at each use, as the battle may be gone by the time a popup is answered; the
    /// callers accept null.
    /// </summary>
    private static ZorvBattleTask? Task => TaskManager.Instance.GetTask<ZorvBattleTask>();

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonContinue.onClick.Add(OnBack);
        ButtonX?.onClick.Add(OnBack);
        ButtonExit.onClick.Add(AskToLeave);
        ButtonRetry?.onClick.Add(AskToRetry);
    }

    /// <summary>Who stopped the time, and lets it run again.</summary>
    public void SetPauser(UIBattle screen)
    {
        pauser = screen;
        StageNameLabel.Text = screen.StageLabel.Text;
    }

    public override void OnBack() => UIManager.Instance.Close(this);

    public override void OnClosed()
    {
        base.OnClosed();
        if (pauser != null)
            pauser.Unpause();
        // Forgotten afterwards, so that one pause is ended once.
        pauser = null;
    }

    private static string ExitMessageKey(BattleTypes type) => type switch
    {
        BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC => "UI_PAUSE_MSG_GIVEUP_CHASER",
        BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift or BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC =>
            "UI_PAUSE_MSG_GIVEUP_WEEKDUNGEON",
        _ => "UI_PAUSE_MSG_GIVEUP",
    };

    /// <summary>
    /// Without a battle the type is None, which leads to the general message.
    /// </summary>
    private void AskToLeave() => Ask(ExitMessageKey(Task?.Battle?.BattleType ?? BattleTypes.None), "UI_PAUSE_BUTTON_GIVEUP", () =>
    {
        // The menu is told to close before the battle receives the surrender.
        OnBack();
        Task?.Handler?.LogicComponent.Enter(static input => input.GiveUp());
    });

    private void AskToRetry() => Ask("UI_PAUSE_BUTTON_RETRY", "BUTTON_OK", () =>
    {
        OnBack();
        TaskManager.Instance.StartRoutine(CoRetry());
    });

    private static void Ask(string message, string yes, Action action) =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", message, yes, "BUTTON_CANCEL", action, null));

    /// <summary>It outlives the menu.</summary>
    private static IEnumerator CoRetry()
    {
        if (Task is not { } flow)
            yield break;
        // The old battle must be unloaded completely before the same task starts it again.
        yield return flow.CoUnloadBattle(true);
        flow.Retry();
    }

    public override void Sample() => StageNameLabel.Text = "1-4  종탑 거리";
}
