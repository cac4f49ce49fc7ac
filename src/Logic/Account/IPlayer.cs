namespace Zorv.Accounts;

/// <summary>What tables, records and rules ask of the player they work for. In the client the account answers, on the server the caller.</summary>
public interface IPlayer
{
    Language Language { get; }

    /// <summary>The server's time.</summary>
    DateTime Time { get; }

    /// <summary>The default value when it isn't known.</summary>
    DateTime BirthDay { get; }

    /// <summary>Both null before there is an account.</summary>
    (string? Nickname, string? CallName) Names { get; }

    /// <summary>As it was stored; null before the first record.</summary>
    AccountCurrencyDB? Currencies { get; }

    bool HasCleared(long scenarioModeId);

    CharacterDB? FindCharacter(long serverId);

    WeaponDB? FindWeapon(long characterServerId);

    GearDB? FindGear(long characterServerId);

    /// <summary>A support unit.</summary>
    CharacterDB? FindTSS(long serverId);

    EchelonDB? FindEchelon(EchelonType type, long number);

    /// <summary>The team that a stage prescribes.</summary>
    EchelonDB? FindFixedEchelon(long number);
}
