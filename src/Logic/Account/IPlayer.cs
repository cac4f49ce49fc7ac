namespace Zorv.Accounts;

/// <summary>
/// What tables, records and rules ask of the player they work for. In the client the account answers, on the server the caller.
/// </summary>
public interface IPlayer
{
    public Language Language { get; }

    /// <summary>The server's time.</summary>
    public DateTime Time { get; }

    /// <summary>The default value when it isn't known.</summary>
    public DateTime BirthDay { get; }

    /// <summary>Both null before there is an account.</summary>
    public (string? Nickname, string? CallName) Names { get; }

    /// <summary>As it was stored; null before the first record.</summary>
    public AccountCurrencyDB? Currencies { get; }

    public bool HasCleared(long scenarioModeId);

    public CharacterDB? FindCharacter(long serverId);

    public WeaponDB? FindWeapon(long characterServerId);

    public GearDB? FindGear(long characterServerId);

    /// <summary>A support unit.</summary>
    public CharacterDB? FindTSS(long serverId);

    public EchelonDB? FindEchelon(EchelonType type, long number);

    /// <summary>The team that a stage prescribes.</summary>
    public EchelonDB? FindFixedEchelon(long number);
}
