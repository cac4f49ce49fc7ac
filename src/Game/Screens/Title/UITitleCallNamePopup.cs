namespace Zorv.Screens;

/// <summary>By which name the students call the player. It may be left empty.</summary>
public sealed class UITitleCallNamePopup : Behaviour
{
    [Bind] public TextInput callnameInput = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private bool isSuggested;

    protected override void OnCreate()
    {
        confirmButton.onClick.Add(Confirm);
        callnameInput.OnSubmit.Add(Confirm);
        callnameInput.Limit = (int)ConstData.CommonData.NicknameLength;
        Suggest();
    }

    /// <summary>The usual name stands there until the player writes: not every one has a Japanese keyboard.</summary>
    private void Suggest()
    {
        callnameInput.Value = AccountService.UsualCallname;
        isSuggested = true;
    }

    /// <summary>A touch on the line makes room for a name of the player's own.</summary>
    protected override void Update()
    {
        if (!isSuggested || !callnameInput.IsFocused)
            return;
        isSuggested = false;
        callnameInput.Value = "";
    }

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
        {
            // Letters of another keyboard: the suggestion is the way on for players that have no other.
            var isForeign = name.Any(static letter => letter is < '\u30A0' or > '\u30FF');
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey("Popup_Katakana_Only", isForeign ? Suggest : Write));
        }
    }
}
