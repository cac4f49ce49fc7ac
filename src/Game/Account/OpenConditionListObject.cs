namespace Zorv.Accounts;

/// <summary>Which screens the player may enter yet. Until the account knows its conditions, none is locked.</summary>
public partial class OpenConditionListObject
{
    public static OpenConditionListObject Instance { get; } = new();

    public bool IsUIOpen(string uiName) => true;

    public string GetLockMessage(string uiName) => "";
}
