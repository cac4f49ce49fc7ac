/*
 * Answers questions about the player by passing them on to the ZorvAccount singleton, the game
 * settings, the clock and the asset host. It keeps no state: properties and lookups read their
 * source when asked, so they follow the account as it changes. The lookups hand out the record
 * inside the object found, or null where there is none.
 */
using System.Runtime.CompilerServices;

namespace Zorv.Accounts;

/// <summary>The account answers what tables, records and rules ask of the player.</summary>
internal sealed class AccountPlayer : IPlayer
{
#pragma warning disable CA2255 // Whoever uses any of the client, be it a test, works for its account.
    /// <summary>
    /// The runtime calls this by itself before other code of the module is used, so Player.Default
    /// is set without a start-up call.
    /// </summary>
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Answer() => Player.Default = new AccountPlayer();

    private static ZorvAccount Account => ZorvAccount.Instance;

    public Language Language => GameSetting.Language;

    /// <summary>Records are also written where no game runs: without the server's clock.</summary>
    public DateTime Time => ClientTimeWatch.IsAlive ? ClientTimeWatch.Instance.CurrentTime : DateTime.Now;

    public DateTime BirthDay => Account.AccountInfo.BirthDay;

    public (string? Nickname, string? CallName) Names => (Account.AccountInfo.Nickname, AssetHost.CallName());

    public AccountCurrencyDB? Currencies => Account.CurrencyInfo.DBCache;

    public bool HasCleared(long scenarioModeId) => Account.ScenarioHistory.Cleared(scenarioModeId);

    public CharacterDB? FindCharacter(long serverId) => Account.CharacterInventory.Find(serverId)?.DB;

    /// <summary>
    /// Takes the wearer's server id, not the weapon's: what a character wears is filed under the
    /// character.
    /// </summary>
    public WeaponDB? FindWeapon(long characterServerId) => Account.WeaponListInfo.Find(characterServerId)?.DB;

    public GearDB? FindGear(long characterServerId) => Account.GearListInfo.Find(characterServerId)?.DB;

    public CharacterDB? FindTSS(long serverId) => Account.TSSInventory.Find(serverId)?.DB;

    public EchelonDB? FindEchelon(EchelonType type, long number) => Account.EchelonInfo.GetEchelon(type, number)?.DB;

    public EchelonDB? FindFixedEchelon(long number) => Account.EchelonInfo.GetFixedEchelon(number)?.DB;
}
