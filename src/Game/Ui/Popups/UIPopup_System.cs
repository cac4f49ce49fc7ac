/*
 * Shows one message at a time with one or two buttons and keeps the messages that were covered
 * before their answer came. The initialise operations all end in Initialize or InitializeOkCancel,
 * and both run Begin first, which clears away the last message and stores a way to replay the new
 * one. An answer goes through Leave, the caller's action, HandleCommand and Uncover, in that
 * order, and Uncover reopens the popup for what was covered. Callbacks and commands live in fields
 * that the next message overwrites, so each answer takes its copies before it runs anything.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Ui;

/// <summary>
/// The one popup for messages and confirmations. Its opener calls one of the initialise operations once it has loaded.
/// </summary>
public sealed class UIPopup_System : UIBase
{
    /// <summary>A row of two buttons.</summary>
    [Authored]
    public sealed class OkCancelTypeMember
    {
        public SceneObject ButtonRoot = null!;
        public ZorvButton OkButton = null!, CancelButton = null!;
        public Label OkButtonLabel = null!, CancelButtonLabel = null!;
        public Sprite? OkButtonSpr, CancelButtonSpr;
    }

    private const string DefaultTitle = "POPUP_TITLE_NOTICE", DefaultOk = "BUTTON_OK", DefaultCancel = "BUTTON_CANCEL";

    /// <summary>
    /// Static, so it can be set before the popup exists. SetMessageLabel appends it and OnClosed
    /// empties it.
    /// </summary>
    private static string encryptedUID = "";

    [Bind] public Label TitleLabel = null!;
    [Bind] public Label[] MessageLabels = [];
    [Bind(Optional = true)] public Picture[] Images = [];
    [Bind] public ZorvButton ConfirmButton = null!;
    [Bind] public Label ButtonLabel = null!;
    [Bind] public SceneObject ButtonRoot = null!;
    [Bind] public ZorvButton OkButtonNormal = null!;
    [Bind] public ZorvButton CancelButtonNormal = null!;
    [Bind(Optional = true)] public SceneObject? YellowButtonRoot;
    [Bind(Optional = true)] public ZorvButton? OkButtonYellow;
    [Bind(Optional = true)] public ZorvButton? CancelButtonYellow;
    [Bind(Optional = true)] public ZorvButton? XButton;
    [Bind(Optional = true)] public TouchArea? BlackBgCollider;

    /// <summary>One body for each layout, named after it: TextOnly, ImageBig_ImageFirst and so on.</summary>
    [Bind(Optional = true)] public SceneObject[] PopupTypes = [];

    public string AcceptSprite = "", CancelSprite = "";

    private OkCancelTypeMember normal = null!;
    private OkCancelTypeMember? yellow;
    private bool isOkCancelYellowType, isQuitPopup;
    private Action? okAction, cancelAction;
    /// <summary>
    /// Filled only from a table row, by Complete in SetImage. Begin and each answer empty them, so
    /// a message without a row runs no command.
    /// </summary>
    private Command okCommand, cancelCommand;
    private Routine? imageRoutine;

    /// <summary>
    /// A touch beside the popup closes it as the X does. The cover takes that touch either way. It holds for one opening.
    /// </summary>
    public bool ClosesBesideIt { get; set; } = true;

    /// <summary>What another message has covered before it was answered: somebody may wait for that answer.</summary>
    private readonly List<Action> covered = [];

    /// <summary>
    /// Fills the popup anew with the message it now holds; null when nobody waits for its answer.
    /// Begin moves it into covered when another message comes on top.
    /// </summary>
    private Action? shown;

    private readonly record struct Command(string Name, string TargetUIName, string Method);

    public bool IsQuitPopup => isQuitPopup;

    public override bool IgnoreSetPanelDepth => true;

    /// <summary>
    /// The yellow row counts only if its root and both its buttons are bound; otherwise the normal
    /// row serves even after ChangeOkButtonYellowType.
    /// </summary>
    private OkCancelTypeMember Current => isOkCancelYellowType && yellow != null ? yellow : normal;

    public SceneObject TwoButtonRoot => Current.ButtonRoot;
    public ZorvButton OkButton => Current.OkButton;
    public ZorvButton CancelButton => Current.CancelButton;

    private static string Text(string key) => ScreenLooks.Localize(key);

    /// <summary>
    /// Without the table, or without a text in it, the number itself is shown, so key 1234 reads
    /// "1234".
    /// </summary>
    private static string Text(uint key) => DataManager.Get<LocalizeData>()?.GetText(key) ?? $"{key}";

    protected override void OnCreate()
    {
        base.OnCreate();
        normal = Row(ButtonRoot, OkButtonNormal, CancelButtonNormal);
        if (YellowButtonRoot != null && OkButtonYellow != null && CancelButtonYellow != null)
            yellow = Row(YellowButtonRoot, OkButtonYellow, CancelButtonYellow);
        ConfirmButton.onClick.Add(OnConfirmButtonClicked);
        if (BlackBgCollider != null)
        {
            // The popup itself lies over its middle.
            BlackBgCollider.IsScenery = true;
            BlackBgCollider.AddComponent<TouchListener>().Clicked += () =>
            {
                if (ClosesBesideIt && XButton is { ActiveAndEnabled: true })
                    XButton.onClick.Execute();
            };
        }
        foreach (var row in new[] { normal, yellow })
        {
            row?.OkButton.onClick.Add(OnClickOk);
            row?.CancelButton.onClick.Add(OnClickCancel);
        }

        static OkCancelTypeMember Row(SceneObject root, ZorvButton ok, ZorvButton cancel) => new()
        {
            ButtonRoot = root,
            OkButton = ok,
            CancelButton = cancel,
            OkButtonLabel = LabelOf(ok),
            CancelButtonLabel = LabelOf(cancel),
            OkButtonSpr = ok.GetComponent<Sprite>(),
            CancelButtonSpr = cancel.GetComponent<Sprite>(),
        };

        static Label LabelOf(ZorvButton button) => button.label ?? button.GetComponentInChildren<Label>(includeInactive: true)!;
    }

    // Filling.

    public void Initialize(string title, string message, string button, Action? action)
    {
        // Without an action nobody waits for the answer, so no replay is kept and a later message
        // simply replaces this one. With one, the replay calls this method again with the same
        // arguments.
        Begin(title, message, action == null ? null : () => Initialize(title, message, button, action));
        ButtonLabel.Text = button;
        ConfirmButton.SceneObject.SetActive(true);
        TwoButtonRoot.SetActive(false);
        okAction = action;
        cancelAction = null;
        // With a single button the X counts as OK and runs the same action. Set swaps out the
        // handler that the last message gave the X.
        XButton?.onClick.Set(OnClickOk);
    }

    public void Initialize(string message, Action? action) => Initialize(Text(DefaultTitle), message, Text(DefaultOk), action);

    public void InitializeWithKey(string messageKey, Action? action) => Initialize(Text(messageKey), action);

    public void InitializeWithKey(string titleKey, string messageKey, string buttonKey, Action? action) =>
        Initialize(Text(titleKey), Text(messageKey), Text(buttonKey), action);

    public void InitializeWithKey(uint titleKey, uint messageKey, uint buttonKey, Action? action) =>
        Initialize(Text(titleKey), Text(messageKey), Text(buttonKey), action);

    public void InitializeOkCancel(string title, string message, string okText, string cancelText, Action? ok, Action? cancel)
    {
        Begin(title, message, ok == null && cancel == null ? null : () =>
            InitializeOkCancel(title, message, okText, cancelText, ok, cancel));
        Current.OkButtonLabel.Text = okText;
        Current.CancelButtonLabel.Text = cancelText;
        ConfirmButton.SceneObject.SetActive(false);
        TwoButtonRoot.SetActive(true);
        okAction = ok;
        cancelAction = cancel;
        XButton?.onClick.Set(OnClickCancel);
    }

    public void InitializeOkCancel(string message, Action? ok, Action? cancel) =>
        InitializeOkCancel(Text(DefaultTitle), message, Text(DefaultOk), Text(DefaultCancel), ok, cancel);

    public void InitializeOkCancelWithKey(string messageKey, Action? ok, Action? cancel) =>
        InitializeOkCancel(Text(messageKey), ok, cancel);

    public void InitializeOkCancelWithKey(string titleKey, string messageKey, string okKey, string cancelKey, Action? ok, Action? cancel,
        bool blackBgTouchPopupClose = true)
    {
        ClosesBesideIt = blackBgTouchPopupClose;
        InitializeOkCancel(Text(titleKey), Text(messageKey), Text(okKey), Text(cancelKey), ok, cancel);
    }

    public void InitializeOkCancelWithKey(uint titleKey, uint messageKey, uint okKey, uint cancelKey, Action? ok, Action? cancel) =>
        InitializeOkCancel(Text(titleKey), Text(messageKey), Text(okKey), Text(cancelKey), ok, cancel);

    /// <summary>
    /// The second answer gives something up for good, so nothing but its button may give it: no X, no back key, no touch beside the popup.
    /// </summary>
    public void InitializeChoiceWithKey(string messageKey, string okKey, string cancelKey, Action ok, Action cancel)
    {
        InitializeOkCancelWithKey(DefaultTitle, messageKey, okKey, cancelKey, ok, cancel, blackBgTouchPopupClose: false);
        // Takes the place of the replay that Begin stored, which would bring the message back
        // through InitializeOkCancel with its X showing.
        shown = () => InitializeChoiceWithKey(messageKey, okKey, cancelKey, ok, cancel);
        // Begin shows the X, so it can be hidden only afterwards. The back key and the touch
        // beside the popup both act through an active X, so hiding it stops them as well.
        if (XButton != null)
            XButton.SceneObject.SetActive(false);
    }

    public void InitializeQuitPopup()
    {
        InitializeOkCancelWithKey("Popup_Quit_Application", GameLoop.Quit, null);
        isQuitPopup = true;
        // This one is not waited for.
        shown = null;
    }

    /// <summary>As the table's row of that key describes it.</summary>
    public void InitializeByMessagePopup(string key, object[]? messageArgs)
    {
        isQuitPopup = false;
        if (DataManager.Get<MessagePopupData>()?.GetData(key) is not MessagePopupExcel row)
        {
            Initialize(Text(DefaultTitle), "메시지팝업 내용이 없습니다\n" + key, Text(DefaultOk), null);
            return;
        }
        var message = Text(row.MessageText);
        if (messageArgs != null)
            message = string.Format(CultureInfo.CurrentCulture, message, messageArgs);
        if (row.ButtonTextLength > 1)
        {
            InitializeOkCancel(Text(row.TitleText), message, Text(row.ButtonText(0)), Text(row.ButtonText(1)), null, null);
            SetButtonColor(Current.OkButton, row.Button(0));
            SetButtonColor(Current.CancelButton, row.Button(1));
        }
        else
        {
            Initialize(Text(row.TitleText), message, Text(row.ButtonText(0)), null);
            SetButtonColor(ConfirmButton, row.Button(0));
        }
        // Must come last: Begin stops the image routine, empties the commands and sets the
        // text-only body, so an earlier call would be undone.
        SetImage(row);
    }

    public void InitializeByMessagePopup(string key, object[]? messageArgs, Action? okCallback, Action? cancelCallback)
    {
        // The inner call fills the popup with null actions and so leaves no replay. The callbacks
        // can follow it because the buttons read the fields at the click. The replay is then set
        // to this overload, so that the table's layout, image and commands come back too.
        InitializeByMessagePopup(key, messageArgs);
        okAction = okCallback;
        cancelAction = cancelCallback;
        shown = okCallback == null && cancelCallback == null ? null
            : () => InitializeByMessagePopup(key, messageArgs, okCallback, cancelCallback);
    }

    private void Begin(string title, string message, Action? again)
    {
        // Must read shown before it is replaced below. A message is kept only if somebody waits
        // for it and the popup is still open; a fill made by an answer's action finds shown
        // already null and covers nothing.
        if (shown != null && UIManager.Instance.IsOpened(Name))
            covered.Add(shown);
        shown = again;
        isQuitPopup = false;
        // The message before this one must not finish in it.
        UIManager.Instance.StopRoutine(imageRoutine);
        okCommand = cancelCommand = default;
        TitleLabel.Text = title;
        SetMessageLabel(message);
        ShowBody(MessagePopupLayout.TextOnly, MessagePopupImagePositionType.ImageFirst);
        // A message before this one may have hidden it.
        if (XButton != null)
            XButton.SceneObject.SetActive(true);
        SetButtonColor(ConfirmButton, MessagePopupButtonType.Accept);
        SetButtonColor(Current.OkButton, MessagePopupButtonType.Accept);
        SetButtonColor(Current.CancelButton, MessagePopupButtonType.Cancel);
    }

    public void SetMessageLabel(string message)
    {
        var text = (DataManager.Get<LocalizeInBuildData>()?.ReplacePostposition(message) ?? message) + encryptedUID;
        foreach (var label in MessageLabels)
            if (label != null)
                label.Text = text;
    }

    /// <summary>The number that the player tells the support, under the message of the next popup.</summary>
    public static void SetEncryptedUID(bool setting) =>
        encryptedUID = setting && ZorvAccount.Instance.AccountInfo.EncryptedUID is { Length: > 0 } id ? "\n\n" + id : "";

    /// <summary>
    /// Switches on the body whose name matches and switches off the others. TextOnly ignores the
    /// order; ImageBig with ImageFirst looks for "PopupTypes[ImageBig_ImageFirst]".
    /// </summary>
    private void ShowBody(MessagePopupLayout layout, MessagePopupImagePositionType order)
    {
        foreach (var body in PopupTypes)
            if (body != null)
                body.SetActive(body.Name == (layout == MessagePopupLayout.TextOnly ? "PopupTypes[TextOnly]"
                    : $"PopupTypes[{layout}_{order}]"));
    }

    /// <summary>The yellow row keeps the colours of its template.</summary>
    private void SetButtonColor(ZorvButton button, MessagePopupButtonType type)
    {
        var name = type == MessagePopupButtonType.Cancel ? CancelSprite : AcceptSprite;
        if (isOkCancelYellowType || name == "")
            return;
        button.SetLook(name);
    }

    private void SetImage(MessagePopupExcel row)
    {
        if (row.MessagePopupLayout == MessagePopupLayout.TextOnly)
        {
            foreach (var image in Images)
                Utility.SetActive(image, false);
            Complete();
            return;
        }
        // Until the images are in, the text-only body stays, the X shows and the commands are
        // empty; Complete then sets all three from the row.
        imageRoutine = UIManager.Instance.StartRoutine(LoadImages(row.Image ?? "", Complete));

        void Complete()
        {
            if (XButton != null)
                XButton.SceneObject.SetActive(row.DisplayXButton);
            ShowBody(row.MessagePopupLayout, row.OrderType);
            okCommand = ReadCommand(row, 0);
            // The second command needs both a second button and a second command in the row;
            // otherwise Cancel only closes the popup and runs its action.
            cancelCommand = row.ButtonLength > 1 && row.ButtonCommandLength > 1 ? ReadCommand(row, 1) : default;
        }
    }

    private IEnumerator LoadImages(string address, Action completed)
    {
        // Each picture loads the same address, one after another. After the wait the picture and
        // the popup are checked again, since either may be gone by then.
        foreach (var image in Images)
        {
            if (image == null)
                continue;
            image.SceneObject.SetActive(true);
            var load = new Answer<Texture?>(done => ResourceService.LoadAsync(address, done));
            yield return load;
            if (image != null)
                image.Texture = load.Value;
        }
        if (this != null)
            completed();
    }

    private static Command ReadCommand(MessagePopupExcel row, int side)
    {
        var name = row.ButtonCommandLength > side ? row.ButtonCommand(side) ?? "" : "";
        if (name == "")
            return default;
        // "OpenUI" with the parameter "A|B" gives target "A" and method "B"; with "A" alone the
        // method is empty. Only CloseUI, OpenUI and ReopenUI take a target.
        var parts = (row.ButtonParameterLength > side ? row.ButtonParameter(side) ?? "" : "").Split('|');
        return new Command(name, name is "CloseUI" or "OpenUI" or "ReopenUI" ? parts[0] : "", parts.Length > 1 ? parts[1] : "");
    }

    /// <summary>Before one of the initialise operations; it lasts for one opening.</summary>
    public void ChangeOkButtonYellowType()
    {
        // Must run after Co_Loading, which resets the flag, and before the filling, which writes
        // the button texts to the row that Current returns at that moment.
        isOkCancelYellowType = true;
        normal.ButtonRoot.SetActive(false);
        yellow?.ButtonRoot.SetActive(true);
    }

    // Buttons: the popup closes first, then the caller's action runs, then the row's command. The action may fill the popup anew.

    public void OnConfirmButtonClicked()
    {
        // Copied before anything runs, as the action may fill the popup with a message that has
        // commands of its own.
        var command = okCommand;
        okCommand = cancelCommand = default;
        var rest = Leave();
        okAction?.Invoke();
        HandleCommand(command);
        Uncover(rest);
    }

    public void OnClickOk() => Finish(okAction, okCommand);

    public void OnClickCancel() => Finish(cancelAction, cancelCommand);

    /// <summary>
    /// The arguments carry the old action and command, so the fields can be emptied before the
    /// action runs. Emptied afterwards, they would wipe out a message that the action has just
    /// filled in.
    /// </summary>
    private void Finish(Action? action, Command command)
    {
        var rest = Leave();
        okAction = cancelAction = null;
        okCommand = cancelCommand = default;
        action?.Invoke();
        HandleCommand(command);
        Uncover(rest);
    }

    /// <summary>Closing forgets what was covered, unless it is an answer that closes.</summary>
    private Action[] Leave()
    {
        // Copied before Close, because OnClosed empties the list. shown goes null so that a fill
        // by the action does not take the answered message for a covered one.
        Action[] rest = [.. covered];
        UIManager.Instance.Close(this);
        covered.Clear();
        shown = null;
        return rest;
    }

    private static void Uncover(Action[] rest)
    {
        // During a logout the covered messages are dropped, since Leave has already emptied the
        // list.
        if (rest.Length == 0 || TaskManager.Instance.GetTask<LogoutTask>() != null)
            return;
        UIManager.Instance.OpenAsync<UIPopup_System>(_ =>
        {
            // Oldest first, each laid over the last: with A and B covered under C, answering C
            // replays A, then B, so B is the one to be seen. Begin covers A again if the popup
            // already counts as open, and answering B then brings A back.
            foreach (var message in rest)
                message();
        });
    }

    private void HandleCommand(Command command)
    {
        var manager = UIManager.Instance;
        // Read after the popup has been told to close and the action has run, so top is whatever
        // lies uppermost by then. A default Command has null strings, hence the fallback for the
        // target; its null name matches no case.
        var (target, top) = (command.TargetUIName ?? "", manager.UIStack.Count > 0 ? manager.UIStack[^1] : null);
        switch (command.Name)
        {
            case "Logout":
                AssetHost.Logout();
                break;
            case "CloseUI" when manager.IsLoaded(target):
                manager.Close(target);
                break;
            // OpenUI does nothing when the target is already on top; ReopenUI goes ahead even
            // there, but needs the target loaded.
            case "OpenUI" when target != "" && top?.Name != target:
            case "ReopenUI" when manager.IsLoaded(target):
                manager.OpenAsync(target, command.Method);
                break;
            case "GoToLobby":
                manager.ToLobby(null);
                break;
            case "OnBack":
                top?.OnBack();
                break;
        }
    }

    public override ZorvButton? AnswerToEnter => ConfirmButton;

    public override void OnAndroidBackButton()
    {
        // The X's handler gives the answer: OK for one button, Cancel for two. Without an active X
        // the popup stays open.
        if (XButton is { ActiveAndEnabled: true })
            XButton.onClick.Execute();
        else
            UIManager.Instance.CanNotUseBackButtonToast();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.Close(nameof(UINotice));
        UIManager.Instance.Close(nameof(UIRatioNoticePopup));
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Only here does the popup return to the normal row. Begin leaves the choice alone, so a
        // message filled over a yellow one is yellow too.
        isOkCancelYellowType = false;
        normal.ButtonRoot.SetActive(true);
        yellow?.ButtonRoot.SetActive(false);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // The settings made for one opening end here. If the popup is closed without an answer,
        // the covered messages are lost; an answer has taken its copy in Leave.
        ClosesBesideIt = true;
        encryptedUID = "";
        covered.Clear();
        shown = null;
    }

    public override void SampleOpened() => InitializeOkCancel(ScreenLooks.Localize("POPUP_TITLE_NOTICE"),
        GameSetting.Language == Language.Jp ? "ゲームを終了しますか？" : "게임을 끝내시겠습니까?", ScreenLooks.Localize("BUTTON_OK"),
        ScreenLooks.Localize("BUTTON_CANCEL"), null, null);
}
