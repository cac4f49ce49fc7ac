/*
 * Answers questions about the player out of the books of the call in hand, for code that knows
 * only the NoPlayer type. Records are looked up when asked for and not kept here, so one Caller
 * belongs to one call and to its clock. The Find methods give null when no record matches.
 */
namespace Zorv.LocalServer;

/// <summary>The caller, as tables, records and rules ask for the player.</summary>
internal sealed class Caller(ServerCall call) : NoPlayer
{
    public override DateTime Time => call.Now;

    public override DateTime BirthDay => call.Read(Books.Account).BirthDay;

    /// <summary>
    /// The pattern matches whatever Read returns, so it only names the record to read the book
    /// once; the default is never reached.
    /// </summary>
    public override (string? Nickname, string? CallName) Names =>
        call.Read(Books.Account) is var account ? (account.Nickname, account.CallName) : default;

    public override AccountCurrencyDB? Currencies => call.Read(Books.Purse);

    public override bool HasCleared(long scenarioModeId) =>
        call.Read(Books.Stories).Histories.Exists(history => history.ScenarioUniqueId == scenarioModeId);

    public override CharacterDB? FindCharacter(long serverId) => call.Read(Books.Characters).Find(student => student.ServerId == serverId);

    public override WeaponDB? FindWeapon(long characterServerId) =>
        call.Read(Books.Weapons).Find(weapon => weapon.BoundCharacterServerId == characterServerId);

    public override GearDB? FindGear(long characterServerId) =>
        call.Read(Books.Gears).Find(gear => gear.BoundCharacterServerId == characterServerId);

    public override CharacterDB? FindTSS(long serverId) => call.Read(Books.SupportUnits).Find(unit => unit.ServerId == serverId);

    public override EchelonDB? FindEchelon(EchelonType type, long number) =>
        call.Read(Books.Echelons).Find(team => team.EchelonType == type && team.EchelonNumber == number);
}
