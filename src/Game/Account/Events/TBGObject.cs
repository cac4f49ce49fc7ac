namespace Zorv.Accounts;

/// <summary>The player's board of the dice journey, as the server told it last.</summary>
public sealed class TBGObject : IAccountPart
{
    public TBGBoardSaveDB SaveDB { get; set; } = new();

    public void Forget() => SaveDB = new();

    public void SyncSaveDB(TBGBoardSaveDB saveDB) => SaveDB = saveDB;
}
