namespace Zorv.Accounts;

/// <summary>One matter of the account. As a property of the account it is found by itself; there is no list to enter it in.</summary>
public interface IAccountPart
{
    /// <summary>
    /// Another player enters on the same device: nothing of the last one may stay. How lists are sorted, and what only the tables say, may.
    /// </summary>
    public void Forget();
}
