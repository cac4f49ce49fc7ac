namespace Zorv.Screens;

/// A new account gets its name here.
public sealed class UITitleNicknamePopup : Behaviour
{
    [Bind] public TextInput nicknameInput = null!;
    [Bind] public ZorvButton confirmButton = null!;

    protected override void OnCreate()
    {
        confirmButton.onClick.Add(Confirm);
        nicknameInput.OnSubmit.Add(Confirm);
        nicknameInput.Limit = (int)ConstData.CommonData.NicknameLength;
    }

    public void Confirm()
    {
        var name = nicknameInput.Value = nicknameInput.Value.Trim();
        if (!AccountService.IsValidNickname(name))
            UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");
        else
            TaskManager.Instance.GetOrAddTask<LoginTask>().SetAccountNickname(name);
    }
}
