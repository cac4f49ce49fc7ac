/*
 * Shows a title, a message and up to two buttons, and reports the player's choice as an index.
 * Initialize and InitConfirm turn text keys into localized text and hand over to
 * InitializeByInput, which stores the callback that Close later answers. Both button handlers and
 * the back action end in Close, so a new way to leave the popup should go through it too.
 */
namespace Zorv.Ui;

/// <summary>A plain message with up to two buttons.</summary>
public class UIPopup : UIBase
{
    [Bind] public Label TextTitle = null!;
    [Bind] public Label TextMessage = null!;
    [Bind] public Label[] ButtonSet = [];
    [Bind(Optional = true)] public Grid? Grid;

    private Action<int>? onCloseCallback;
    /// <summary>
    /// Index reported when the popup is left without a button; Close puts it in place of -1.
    /// </summary>
    private int defaultCloseIndex;

    private static string Text(string key) => ScreenLooks.Localize(key);

    /// <summary>`layout` is the number of buttons.</summary>
    public void Initialize(int layout, string titleTextKey, string messageTextKey, Action<int>? buttonCallback, int touchElsewhereIndex,
        string button1TextKey = "", string button2TextKey = "") =>
        InitializeByInput(layout, Text(titleTextKey), Text(messageTextKey), buttonCallback, touchElsewhereIndex, Text(button1TextKey),
            Text(button2TextKey));

    public void InitializeByInput(int layout, string title, string message, Action<int>? buttonCallback, int touchElsewhereIndex,
        string button1Text = "", string button2Text = "")
    {
        onCloseCallback = buttonCallback;
        defaultCloseIndex = touchElsewhereIndex;
        TextTitle.Text = title;
        TextMessage.Text = message;
        string[] texts = [button1Text, button2Text];
        for (var i = 0; i < ButtonSet.Length && i < texts.Length; i++)
        {
            if (i < layout)
                ButtonSet[i].Text = texts[i];
            // Switches the label's parent object, on as well as off, so a second call with another
            // layout shows the right set. Layout 1 leaves index 0 on and index 1 off.
            ButtonSet[i].Transform.Parent!.SceneObject.SetActive(i < layout);
        }
        // Comes after the switching, so that the grid arranges the final set of buttons.
        if (Grid != null)
            Grid.Reposition();
    }

    public void InitConfirm(string titleTextKey, string messageTextkey, object messageArg, Action<int>? buttonCallback,
        int touchElsewheereIndex, string? button1TextKey = null) =>
        InitializeByInput(1, Text(titleTextKey),
            string.Format(System.Globalization.CultureInfo.CurrentCulture, Text(messageTextkey), messageArg), buttonCallback,
            touchElsewheereIndex, Text(string.IsNullOrEmpty(button1TextKey) ? "BUTTON_OK" : button1TextKey));

    public virtual void Close(int index)
    {
        // With a default index of 1, OnBack passes -1 and the callback receives 1, just as from
        // the second button. The callback runs before the manager is asked to close the popup.
        onCloseCallback?.Invoke(index == -1 ? defaultCloseIndex : index);
        UIManager.Instance.Close<UIPopup>();
    }

    public void CloseButton1() => Close(0);

    public void CloseButton2() => Close(1);

    public override void OnBack() => Close(-1);

    public override void OnClosed() => UIManager.Instance.UIStack.Remove(this);

    public override void Sample()
    {
        if (GameSetting.Language == Language.Jp)
            InitializeByInput(2, "お知らせ", "新しい便りが届きました。", null, 0, "確認", "あとで");
        else
            InitializeByInput(2, "안내", "새로운 소식이 도착했습니다.", null, 0, "확인", "나중에");
    }
}
