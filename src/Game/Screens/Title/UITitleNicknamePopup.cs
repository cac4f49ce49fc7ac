namespace Zorv.Screens;

/// <summary>A new account gets its name here.</summary>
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

    /// <summary>There is nothing else to do here: the player can write at once.</summary>
    protected override void OnEnable() => Write();

    private void Write() => InterfaceInput.SetFocus(nicknameInput.SceneObject);

    public void Confirm()
    {
        var name = nicknameInput.Value = nicknameInput.Value.Trim();
        if (!AccountService.IsValidNickname(name))
            UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm", [], Write);
        else
            TaskManager.Instance.GetOrAddTask<LoginTask>().SetAccountNickname(name);
    }
}
