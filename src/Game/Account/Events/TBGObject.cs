namespace Zorv.Accounts;

<<<<<<< HEAD
/// <summary>The player's board of the dice journey, as the server told it last.</summary>
=======
/// <summary>The board that the player walks on.</summary>
>>>>>>> main
public sealed class TBGObject : IAccountPart
{
    public TBGBoardSaveDB SaveDB { get; set; } = new();

    public void Forget() => SaveDB = new();
<<<<<<< HEAD

    public void SyncSaveDB(TBGBoardSaveDB saveDB) => SaveDB = saveDB;
=======
>>>>>>> main
}
