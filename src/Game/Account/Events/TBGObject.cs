namespace Zorv.Accounts;

/// <summary>The board that the player walks on.</summary>
public sealed class TBGObject : IAccountPart
{
    public TBGBoardSaveDB SaveDB { get; set; } = new();

    public void Forget() => SaveDB = new();
}
