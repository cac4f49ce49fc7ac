namespace Zorv.Screens;

/// <summary>By which name the students call the player. It may be left empty.</summary>
public sealed class UITitleCallNamePopup : Behaviour
{
    /// <summary>Stands there from the start: not every player has a Japanese keyboard. Every student's teacher is called so.</summary>
    private const string Suggestion = "センセイ";

    [Bind] public TextInput callnameInput = null!;
    [Bind] public ZorvButton confirmButton = null!;

    protected override void OnCreate()
    {
        confirmButton.onClick.Add(Confirm);
        callnameInput.OnSubmit.Add(Confirm);
        callnameInput.Limit = (int)ConstData.CommonData.NicknameLength;
        callnameInput.Value = Suggestion;
    }

    protected override void OnEnable() => Write();

    private void Write() => InterfaceInput.SetFocus(callnameInput.SceneObject);

    public void Confirm()
    {
        var name = callnameInput.Value = callnameInput.Value.Trim();
        var login = TaskManager.Instance.GetOrAddTask<LoginTask>();
        if (name == "")
            login.SkipAccountCallname();
        else if (AccountService.IsValidCallname(name))
            login.SetAccountCallname(name);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("Popup_Katakana_Only", Write));
    }
}
