namespace Zorv.Ui;

/// <summary>On a sign that is no thing one can own: a tap tells what it means, the next one closes that again.</summary>
public sealed class WordTooltip : Behaviour, ITouchHandler
{
    /// <summary>Of the sign's name; the text of the same key with "_Text" behind it explains it.</summary>
    [Authored] private string key = "";

    public void OnClick()
    {
        if (GetComponent<Widget>() is Widget sign)
            UIManager.Instance.OpenAsync<UIPopup_Tooltip>(beforeLoading: popup =>
                popup.SetData(ScreenLooks.Localize(key), ScreenLooks.Localize(key + "_Text"), sign));
    }
}
