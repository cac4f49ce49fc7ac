/*
 * Edits the nickname, the callname or the comment in one popup with three inputs, of which Show
 * turns on one. AccountTextInput holds the common course: fill in the present text when enabled,
 * then on confirm close, refuse or send. The subclasses give the limit, the check and the request,
 * and each hears its own answer. The popup closes through End when the server has accepted the
 * text.
 */
namespace Zorv.Screens;

/// <summary>Asks for one short text of the account: a name or a comment.</summary>
public sealed class UIPopup_Input : UIBase
{
    public enum InputType
    {
        Nickname,
        Callname,
        Comment,
    }

    [Bind] public UIPopup_Input_Nickname nickname = null!;
    [Bind] public UIPopup_Input_Callname callname = null!;
    [Bind] public UIPopup_Input_Comment comment = null!;

    /// <summary>
    /// Turning an input on runs its OnEnable, which fills in the present text and the limit, so
    /// nothing has to be passed along here.
    /// </summary>
    public void Show(InputType type)
    {
        nickname.SceneObject.SetActive(type == InputType.Nickname);
        callname.SceneObject.SetActive(type == InputType.Callname);
        comment.SceneObject.SetActive(type == InputType.Comment);
    }

    public override void Sample() => Show(InputType.Nickname);
}

/// <summary>One text: what it is now, what may be written, and what sends it.</summary>
public abstract class AccountTextInput : Behaviour
{
    [Bind] public TextInput input = null!;
    [Bind] public ZorvButton confirmButton = null!;

    protected static AccountInfo Account => ZorvAccount.Instance.AccountInfo;

    protected abstract string Current { get; }

    protected abstract int Limit { get; }

    protected override void OnCreate() => confirmButton.onClick.Add(OnClickConfirmButton);

    /// <summary>
    /// The assignment runs from left to right, so the limit of this input is in place before its
    /// text is set.
    /// </summary>
    protected override void OnEnable() => (input.Limit, input.Value) = (Limit, Current);

    private void OnClickConfirmButton()
    {
        // An unchanged text closes the popup before the check, so it costs no request and isn't
        // refused even if it wouldn't pass as a new one. A null in the account counts as empty,
        // because Current turns it into "".
        if (input.Value == Current)
            UIManager.Instance.Close<UIPopup_Input>();
        else if (!IsAllowed(input.Value))
            Refuse();
        else
            Send(input.Value);
    }

    protected abstract bool IsAllowed(string text);

    protected abstract void Refuse();

    protected abstract void Send(string text);

    /// <summary>A refusal of the server keeps what was typed.</summary>
    protected static void End(NetworkResponseMessage answer)
    {
        if (answer.Error == WebAPIErrorCode.None)
            UIManager.Instance.Close<UIPopup_Input>();
    }
}

public sealed class UIPopup_Input_Nickname : AccountTextInput
{
    protected override string Current => Account.Nickname ?? "";

    protected override int Limit => ConstData.CommonData.NicknameLength;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<AccountNicknameResponseMessage>(End);
    }

    protected override bool IsAllowed(string text) => AccountService.IsValidNickname(text);

    protected override void Refuse() => UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");

    /// <summary>
    /// The ends are trimmed only now, after the check has seen the text as typed: " Mina ", if
    /// allowed, is sent as "Mina".
    /// </summary>
    protected override void Send(string text) => NetworkTaskManager.Send(new AccountNicknameNetworkTask { Nickname = text.Trim() });
}

public sealed class UIPopup_Input_Callname : AccountTextInput
{
    protected override string Current => Account.Callname ?? "";

    /// <summary>
    /// The callname shares the nickname's length limit, so a change of that constant moves both.
    /// </summary>
    protected override int Limit => ConstData.CommonData.NicknameLength;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<AccountCallnameResponseMessage>(End);
    }

    protected override bool IsAllowed(string text) => AccountService.IsValidCallname(text);

    protected override void Refuse() => UIManager.Instance.OpenMessagePopup("AccountCallnameWrongForm");

    protected override void Send(string text) => NetworkTaskManager.Send(new AccountCallnameNetworkTask { Callname = text });
}

public sealed class UIPopup_Input_Comment : AccountTextInput
{
    protected override string Current => Account.Comment ?? "";

    protected override int Limit => ConstData.CommonData.AccountCommentMaxLength;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<AccountSetRepresentCharacterIdAndCommentResponseMessage>(End);
    }

    /// <summary>
    /// The limit itself still passes: with a limit of 20, a text of 20 is sent and one of 21
    /// refused. An empty comment passes too, and UIAccountInfo then shows its default message.
    /// </summary>
    protected override bool IsAllowed(string text) => text.Length <= Limit;

    protected override void Refuse() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountCommentLengthOverLimit", null));

    /// <summary>
    /// The request carries comment and character together, so the present character goes along to
    /// stay as it is.
    /// </summary>
    protected override void Send(string text) => NetworkTaskManager.Send(new AccountSetRepresentCharacterIdAndCommentNetworkTask
    {
        Req = new() { Comment = text, RepresentCharacterServerId = Account.RepresentCharacterServerId },
    });
}
