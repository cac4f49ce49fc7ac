namespace Zorv.Accounts;

/// <summary>The player that this thread works for.</summary>
public static class Player
{
    [ThreadStatic] private static IPlayer? own;

    /// <summary>Answers on every thread that works for no player of its own: the client's account.</summary>
    public static IPlayer Default { get; set; } = new NoPlayer();

    public static IPlayer Current => own ?? Default;

    /// <summary>Until the result is disposed, this thread works for that player. No wait may come in between.</summary>
    public static Scope Use(IPlayer player)
    {
        var before = own;
        own = player;
        return new Scope(before);
    }

    public readonly struct Scope(IPlayer? before) : IDisposable
    {
        public void Dispose() => own = before;
    }
}

/// <summary>Owns nothing and reads Korean: tools that only need texts and tables.</summary>
public class NoPlayer : IPlayer
{
    public virtual Language Language => Language.Kr;

    public virtual DateTime Time => DateTime.Now;

    public virtual DateTime BirthDay => default;

    public virtual (string? Nickname, string? CallName) Names => default;

    public virtual AccountCurrencyDB? Currencies => null;

    public virtual bool HasCleared(long scenarioModeId) => false;

    public virtual CharacterDB? FindCharacter(long serverId) => null;

    public virtual WeaponDB? FindWeapon(long characterServerId) => null;

    public virtual GearDB? FindGear(long characterServerId) => null;

    public virtual CharacterDB? FindTSS(long serverId) => null;

    public virtual EchelonDB? FindEchelon(EchelonType type, long number) => null;

    public virtual EchelonDB? FindFixedEchelon(long number) => null;
}
