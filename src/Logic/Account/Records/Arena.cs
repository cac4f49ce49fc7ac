/*
 * Keeps what the arena knows of a player's season, of battles and of the teams that fought them. A
 * team is built from an echelon by looking up its members through the current player, and each
 * member is a copy of the character's levels with weapon and gear attached. History and damage
 * reports then answer from one account's point of view: who won, which side was its own and which
 * the opponent's. Both reports treat an account that is not the attacker as the defender, so they
 * are meant to be asked about a participant.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class ArenaPlayerInfoDB
{
    public long CurrentSeasonId { get; set; }
    public long PlayerGroupId { get; set; }
    public long CurrentRank { get; set; }
    public long SeasonRecord { get; set; }
    public long AllTimeRecord { get; set; }
    public long CumulativeTimeReward { get; set; }
    public DateTime TimeRewardLastUpdateTime { get; set; }
    public DateTime BattleEnterActiveTime { get; set; }
    public DateTime DailyRewardActiveTime { get; set; }
}

public class ArenaBattleDB
{
    public long ArenaBattleServerId { get; set; }
    public long Season { get; set; }
    public long Group { get; set; }
    public DateTime BattleStartTime { get; set; }
    public DateTime BattleEndTime { get; set; }
    public long Seed { get; set; }
    public ArenaUserDB? AttackingUserDB { get; set; }
    public ArenaUserDB? DefendingUserDB { get; set; }
    public BattleSummary? BattleSummary { get; set; }
}

public class ArenaUserDB
{
    public long AccountServerId { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public string? NickName { get; set; }
    public long Rank { get; set; }
    public long Level { get; set; }
    public long Exp { get; set; }
    public ArenaTeamSettingDB TeamSettingDB { get; set; } = new();
    public AccountAttachmentDB? AccountAttachmentDB { get; set; }

    /// <summary>Opponents that are no players have the key of a localised text for a nickname.</summary>
    public string? UserName =>
        XXHashService.CalculateHash(NickName) is var key && DataManager.Get<LocalizeEtcData>() is LocalizeEtcData texts
        && texts.HasData(key)
        ? texts.GetName(key) : NickName;
}

public class ArenaTeamSettingDB
{
    public EchelonType EchelonType { get; set; }
    public long LeaderCharacterId { get; set; }
    public List<ArenaCharacterDB> MainCharacters { get; set; } = [];
    public List<ArenaCharacterDB> SupportCharacters { get; set; } = [];
    public ArenaCharacterDB? TSSCharacterDB { get; set; }
    public long MapId { get; set; }

    /// <summary>
    /// The support list is asked when the main list is null, not when it is empty: four main and
    /// two support members give 4.
    /// </summary>
    [JsonIgnore] public int SquadCount => MainCharacters?.Count ?? SupportCharacters?.Count ?? 0;

    /// <summary>
    /// One member in either list is enough. Unlike the count above, this needs both lists to exist.
    /// </summary>
    public bool CanBattle() => MainCharacters.Count + SupportCharacters.Count > 0;

    /// <summary>
    /// Takes over the members of one of the account's echelons. One that is not owned ends it: what came before stays, and so does an old
    /// support team.
    /// </summary>
    public void Sync(EchelonDB? echelonDB)
    {
        // Leaves before the first assignment, so without an echelon or the character table the old
        // team stays whole.
        if (echelonDB is null || DataManager.Get<CharacterData>() is null)
            return;
        // A support unit that isn't found becomes null and doesn't stop the rest, unlike a missing
        // member.
        TSSCharacterDB = Player.Current.FindTSS(echelonDB.TSSServerId) is CharacterDB unit ? ArenaCharacterDB.CreateFromDB(unit) : null;
        // A new list, because filling appends; whoever still holds the old list keeps it
        // unchanged.
        MainCharacters = [];
        // With main slots 11, 12, 13 and 12 not owned, the team ends up with 11 alone: 13 is not
        // looked up, and the support list is not replaced.
        if (!TryFill(MainCharacters, echelonDB.MainSlotServerIds))
            return;
        SupportCharacters = [];
        TryFill(SupportCharacters, echelonDB.SupportSlotServerIds);
    }

    /// <summary>
    /// Adds members in slot order and stops with false at the first id that the player doesn't own.
    /// Id 0 is an empty slot and is skipped, so the places close up: 11, 0, 12 gives two members at
    /// positions 0 and 1.
    /// </summary>
    private static bool TryFill(List<ArenaCharacterDB> team, List<long> serverIds)
    {
        // Depends on the thread: the caller must already work for the player who owns the echelon.
        var player = Player.Current;
        foreach (var id in serverIds.Where(id => id != 0))
        {
            if (player.FindCharacter(id) is not CharacterDB owned)
                return false;
            var member = ArenaCharacterDB.CreateFromDB(owned);
            // Weapon and gear are found by the character's server id, not by one of their own, and
            // may be null.
            member.WeaponDB = player.FindWeapon(id);
            member.GearDB = player.FindGear(id);
            team.Add(member);
        }
        return true;
    }
}

public class ArenaCharacterDB
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public int StarGrade { get; set; }
    public int Level { get; set; }
    public int PublicSkillLevel { get; set; }
    public int ExSkillLevel { get; set; }
    public int PassiveSkillLevel { get; set; }
    public int ExtraPassiveSkillLevel { get; set; }
    public int LeaderSkillLevel { get; set; }
    public List<EquipmentDB> EquipmentDBs { get; set; } = [];
    public Dictionary<long, long>? FavorRankInfo { get; set; }
    public WeaponDB? WeaponDB { get; set; }
    public GearDB? GearDB { get; set; }

    public ArenaCharacterDB()
    {
    }

    /// <summary>
    /// A null character leaves an empty record instead of failing. The equipment goes into a list
    /// of its own, though its elements are the ones passed in, and null equipment becomes an empty
    /// list.
    /// </summary>
    public ArenaCharacterDB(CharacterDB? characterDB, IEnumerable<CharacterDB> characterDBs, IEnumerable<EquipmentDB>? equipmentDBs,
        WeaponDB? weaponDB, GearDB? gearDB)
    {
        if (characterDB is null)
            return;
        TakeLevels(characterDB);
        ServerId = characterDB.ServerId;
        EquipmentDBs = [.. equipmentDBs ?? []];
        FavorRankInfo = CharacterDBService.BuildFavorRankInfo(characterDBs, characterDB);
        WeaponDB = weaponDB;
        GearDB = gearDB;
    }

    /// <summary>Without a server id, equipment, weapon or gear.</summary>
    public static ArenaCharacterDB CreateFromDB(CharacterDB characterDB)
    {
        var record = new ArenaCharacterDB();
        record.TakeLevels(characterDB);
        return record;
    }

    /// <summary>
    /// Shared by the constructor and the factory so that both copy the same levels. The server id
    /// is left out on purpose of the factory's contract; the constructor adds it.
    /// </summary>
    private void TakeLevels(CharacterDB characterDB)
    {
        UniqueId = characterDB.UniqueId;
        StarGrade = characterDB.StarGrade;
        Level = characterDB.Level;
        PublicSkillLevel = characterDB.PublicSkillLevel;
        ExSkillLevel = characterDB.ExSkillLevel;
        PassiveSkillLevel = characterDB.PassiveSkillLevel;
        ExtraPassiveSkillLevel = characterDB.ExtraPassiveSkillLevel;
        LeaderSkillLevel = characterDB.LeaderSkillLevel;
    }
}

/// <summary>
/// Wraps one battle; the members that are derived from it are not serialized, and they give null or
/// a default value when there is no battle.
/// </summary>
public class ArenaHistoryDB
{
    public ArenaBattleDB? ArenaBattleDB { get; set; }

    [JsonIgnore] public DateTime BattleEndTime => ArenaBattleDB?.BattleEndTime ?? default;
    [JsonIgnore] public BattleSummary? BattleSummary => ArenaBattleDB?.BattleSummary;
    [JsonIgnore] public ArenaUserDB? AttackingUserDB => ArenaBattleDB?.AttackingUserDB;
    [JsonIgnore] public ArenaUserDB? DefendingUserDB => ArenaBattleDB?.DefendingUserDB;

    /// <summary>Without a result the defender holds.</summary>
    [JsonIgnore]
    public long WinnerAccountServerId =>
        (BattleSummary?.Winner == GroupTag.Group01 ? AttackingUserDB : DefendingUserDB)?.AccountServerId ?? 0;

    /// <summary>
    /// Without a battle the winner's id is 0, so an account with any other id has not won.
    /// </summary>
    public bool IsWinner(long accountId) => accountId == WinnerAccountServerId;

    public bool IsAttacker(long accountId) => ArenaBattleDB?.AttackingUserDB?.AccountServerId == accountId;

    /// <summary>
    /// An id that took no part also gets the defender here, since the test asks about the attacker
    /// alone.
    /// </summary>
    public ArenaUserDB? MyArenaUserDB(long accountId) =>
        IsAttacker(accountId) ? ArenaBattleDB?.AttackingUserDB : ArenaBattleDB?.DefendingUserDB;

    public ArenaUserDB? OpponentArenaUserDB(long accountId) =>
        IsAttacker(accountId) ? ArenaBattleDB?.DefendingUserDB : ArenaBattleDB?.AttackingUserDB;

    /// <summary>
    /// Group01 is the attacker's side, as it is where the winner is determined; the two must stay
    /// in step.
    /// </summary>
    public GroupSummary? MyGroupSummary(long accountId) =>
        IsAttacker(accountId) ? BattleSummary?.Group01Summary : BattleSummary?.Group02Summary;

    public GroupSummary? OpponentGroupSummary(long accountId) =>
        IsAttacker(accountId) ? BattleSummary?.Group02Summary : BattleSummary?.Group01Summary;
}

/// <summary>
/// Unlike the history, this stores the winner's id itself and doesn't work it out from a battle
/// result. The sides are told apart in the same way.
/// </summary>
public class ArenaDamageReportDB
{
    public long ArenaBattleServerId { get; set; }
    public long WinnerAccountServerId { get; set; }
    public ArenaUserDB? AttackerUserDB { get; set; }
    public ArenaUserDB? DefenderUserDB { get; set; }
    public DateTime BattleEndTime { get; set; }
    public Dictionary<long, long>? AttackerDamageReport { get; set; }
    public Dictionary<long, long>? DefenderDamageReport { get; set; }

    public bool IsWinner(long accountId) => accountId == WinnerAccountServerId;

    public bool IsAttacker(long accountId) => AttackerUserDB?.AccountServerId == accountId;

    public ArenaUserDB? MyArenaUserDB(long accountId) => IsAttacker(accountId) ? AttackerUserDB : DefenderUserDB;

    public ArenaUserDB? OpponentArenaUserDB(long accountId) => IsAttacker(accountId) ? DefenderUserDB : AttackerUserDB;

    public Dictionary<long, long>? MyDamageReport(long accountId) => IsAttacker(accountId) ? AttackerDamageReport : DefenderDamageReport;

    public Dictionary<long, long>? OpponentDamageReport(long accountId) =>
        IsAttacker(accountId) ? DefenderDamageReport : AttackerDamageReport;
}
