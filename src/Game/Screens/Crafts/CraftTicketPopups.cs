/*
 * Two ways to confirm that tickets are spent on ending a craft: a panel switched on and off inside
 * its screen, and a popup opened over it. Init gives either of them the counts and the action to
 * run; they spend nothing themselves and only call that action.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Asks within its screen whether tickets shall end a craft.</summary>
public sealed class UICraftImmediateCompletePopup : Behaviour
{
    [Bind] public Label RemainTicketLabel = null!, ConsumeCountLabel = null!;
    [Bind] public ZorvButton ImmediateCompleteBtn = null!, CancelBtn = null!, CloseBtn = null!;

    private Action? confirm;

    protected override void OnCreate()
    {
        // The action is read at the click, so the one from the latest Init runs. The panel stays
        // visible; only the other two buttons hide it.
        ImmediateCompleteBtn.onClick.Add(() => confirm?.Invoke());
        CancelBtn.onClick.Add(Hide);
        CloseBtn.onClick.Add(Hide);
    }

    private void Hide() => SceneObject.SetActive(false);

    public void Init(long consumeCount, long hasCount, Action? confirm)
    {
        this.confirm = confirm;
        SceneObject.SetActive(true);
        RemainTicketLabel.Text = RemainText(hasCount);
        ConsumeCountLabel.Text = consumeCount.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Shared with UIPopup_CraftTicketUse, so both show the remaining tickets alike.
    /// </summary>
    public static string RemainText(long hasCount) => $"{ScreenLooks.Localize("UI_GACHABOXUSE_ITEM_AMOUNT")}:{hasCount}";
}

/// <summary>Asks the same over its screen, and says when there are too few.</summary>
public sealed class UIPopup_CraftTicketUse : UIBase
{
    [Bind] public Label messageLabel = null!, remainTicketLabel = null!, consumeCountLabel = null!;
    [Bind] public ZorvButton immediateCompleteBtn = null!, cancelBtn = null!, closeBtn = null!, notEnoughConfirmBtn = null!;
    [Bind] public SceneObject confirmAndCancelBtn = null!, confirmBtn = null!;

    private Action? confirm;

    protected override void OnCreate()
    {
        base.OnCreate();
        immediateCompleteBtn.onClick.Add(() =>
        {
            // Closing is asked for first, so the action runs after the popup has been told to go.
            Close();
            confirm?.Invoke();
        });
        foreach (var button in new[] { cancelBtn, closeBtn, notEnoughConfirmBtn })
            button.onClick.Add(Close);
    }

    private void Close() => UIManager.Instance.Close(this);

    public void Init(string messageKey, long consumeCount, long hasCount, Action? confirm)
    {
        this.confirm = confirm;
        // An exact match is enough: with 3 needed, 3 owned shows confirm and cancel, while 2 owned
        // shows the single button and the shortage text, and messageKey goes unused.
        var isEnough = hasCount >= consumeCount;
        confirmAndCancelBtn.SetActive(isEnough);
        confirmBtn.SetActive(!isEnough);
        messageLabel.Text = ScreenLooks.Localize(isEnough ? messageKey : "Craft_Immediate_Ticket_Not_Enough");
        remainTicketLabel.Text = UICraftImmediateCompletePopup.RemainText(hasCount);
        consumeCountLabel.Text = consumeCount.ToString(CultureInfo.InvariantCulture);
    }
}
