/*
 * Describes a raid room, its bosses and the battle in it, and folds battle results into that
 * state. `RaidDB` stores the room and derives boss group, difficulty and total health on request.
 * In `RaidBattleDB` an `Update` overload checks the input and looks up a boss's full health, then
 * `Build` records the damage in `RaidMembers` and recomputes index, health, groggy and phase. The
 * first overload looks up the boss at the stored index, the world raid one the boss at the last
 * index of the results.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class RaidDB
{
    public RaidMemberDescription? Owner { get; set; }
    public ContentType ContentType { get; set; }
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public long SeasonId { get; set; }
    public DateTime Begin { get; set; }
    public DateTime End { get; set; }
    public long PlayerCount { get; set; }
    public List<int>? Tags { get; set; }
    public string SecretCode { get; set; } = "0";
    public RaidStatus RaidState { get; set; }
    public bool IsPractice { get; set; }
    [OmitEmpty] public List<RaidBossDB>? RaidBossDBs { get; set; }
    [OmitEmpty] public Dictionary<long, List<long>>? ParticipateCharacterServerIds { get; set; }
    public bool IsEnterRoom { get; set; }
    public long AccountLevelWhenCreateDB { get; set; }
    public bool ClanAssistUsed { get; set; }

    /// <summary>
    /// -1 stands for a room without an owner; test for it before using the value as an account id.
    /// </summary>
    [JsonIgnore] public long OwnerAccountServerId => Owner?.AccountId ?? -1;
    [JsonIgnore] public string OwnerNickname => Owner?.AccountName ?? "";
    [JsonIgnore] public string? BossGroup => DataManager.Need<RaidData>().GetRaidBossGroup(ContentType, UniqueId);
    [JsonIgnore] public Difficulty BossDifficulty => DataManager.Need<RaidData>().GetDifficulty(ContentType, UniqueId);
    /// <summary>
    /// Adds up the remaining health of the listed bosses: 300 and 500 give 800. A missing list
    /// gives 0 as well, so 0 alone does not prove that the bosses are defeated.
    /// </summary>
    [JsonIgnore] public long SessionHitPoint => RaidBossDBs?.Sum(boss => boss.BossCurrentHP) ?? 0;
    [JsonIgnore] public int LastBossIndex => DataManager.Need<RaidData>().LastBossIndex(ContentType, UniqueId);
}

public class RaidBossDB
{
    public ContentType ContentType { get; set; }
    public int BossIndex { get; set; }
    public long BossCurrentHP { get; set; }
    public long BossGroggyPoint { get; set; }

    public RaidBossDB Clone() => (RaidBossDB)MemberwiseClone();

    public static RaidBossDB Clone(RaidBossDB db) => db.Clone();
}

/// <summary>The battle state of a raid room: the bosses before `RaidBossIndex` are defeated, those after it untouched.</summary>
public class RaidBattleDB
{
    public ContentType ContentType { get; set; }
    public long RaidUniqueId { get; set; }
    public int RaidBossIndex { get; set; }
    public long CurrentBossHP { get; set; }
    public long CurrentBossGroggy { get; set; }
    public long CurrentBossAIPhase { get; set; }
    public string? BIEchelon { get; set; }
    /// <summary>
    /// `Build` does not touch this, even when the health reaches 0; it has to be set separately.
    /// </summary>
    public bool IsClear { get; set; }
    [OmitEmpty] public RaidMemberCollection? RaidMembers { get; set; }
    [OmitEmpty] public List<long>? SubPartsHPs { get; set; }

    public RaidBattleDB()
    {
    }

    public RaidBattleDB(ContentType contentType, long raidUniqueId, RaidBossDB raidBossDB, RaidMemberDescription raidOwner)
    {
        ContentType = contentType;
        RaidUniqueId = raidUniqueId;
        RaidBossIndex = raidBossDB.BossIndex;
        CurrentBossHP = raidBossDB.BossCurrentHP;
        CurrentBossGroggy = raidBossDB.BossGroggyPoint;
        RaidMembers = new RaidMemberCollection(raidOwner);
    }

    /// <summary>
    /// Members are cloned one by one and the part list is copied, so a battle on the clone leaves
    /// the source alone. An empty collection becomes null, and `Update` refuses a battle whose
    /// `RaidMembers` is null.
    /// </summary>
    public RaidBattleDB Clone() => new()
    {
        ContentType = ContentType,
        RaidUniqueId = RaidUniqueId,
        RaidBossIndex = RaidBossIndex,
        CurrentBossHP = CurrentBossHP,
        CurrentBossGroggy = CurrentBossGroggy,
        CurrentBossAIPhase = CurrentBossAIPhase,
        BIEchelon = BIEchelon,
        IsClear = IsClear,
        RaidMembers = RaidMembers is { Count: > 0 } ? new RaidMemberCollection(RaidMembers.Select(member => member.Clone())) : null,
        SubPartsHPs = SubPartsHPs is { Count: > 0 } ? [.. SubPartsHPs] : null,
    };

    public static RaidBattleDB Clone(RaidBattleDB raidBattleDB) => raidBattleDB.Clone();

    /// <summary>
    /// False, and nothing changed, when there is nothing to fold in or the boss is unknown.
    /// The full health is that of the boss met before this battle, even when the battle went on to the next one.
    /// </summary>
    public bool Update(long accountId, RaidBossResultCollection? results, RaidData? raidRepo)
    {
        // `Build` relies on these checks: it uses `RaidMembers` without a null test and takes
        // `LastIndex` from the results.
        if (ContentType is not (ContentType.Raid or ContentType.EliminateRaid) || results is not { Count: > 0 } || raidRepo is null
            || RaidMembers is null)
            return false;
        // Has to run before `Build`, which moves `RaidBossIndex` to the last boss of the results.
        // An answer of -1 means the boss is unknown.
        var maximum = raidRepo.GetRaidBossMaxHP(ContentType, RaidUniqueId, RaidBossIndex);
        return maximum != -1 && Build(accountId, results, maximum, raidRepo.UseRaidBossAIPhaseSync(ContentType, RaidUniqueId));
    }

    /// <summary>The same for the world raid, where the last boss fought counts.</summary>
    public bool Update(long accountId, RaidBossResultCollection? results, WorldRaidData? raidRepo) =>
        ContentType == ContentType.WorldRaid && results is { Count: > 0 } && raidRepo is not null && RaidMembers is not null
            && raidRepo.TryGetLocalBossMaxHP(RaidUniqueId, results.LastIndex, out var maximum)
            && Build(accountId, results, maximum, raidRepo.UseRaidBossAIPhaseSync(RaidUniqueId));

    /// <summary>The boss's hit points follow from the damage of all members together, not from what was left before.</summary>
    private bool Build(long accountId, RaidBossResultCollection results, long currentBossMaxHP, bool phaseSync)
    {
        foreach (var result in results)
        {
            // The loop must finish before the totals below are taken, since they are read from
            // `RaidMembers`.
            RaidMembers!.Update(accountId, result.Index, result.GivenDamage, result.GivenGroggyPoint);
            // A result that lists parts replaces the previous list whole; one without leaves it.
            // Results with [5, 3], nothing and [4, 0] end with [4, 0].
            if (result.SubPartsHPs is { Count: > 0 } parts)
                SubPartsHPs = [.. parts];
        }
        // Set first, because the three values below are taken for this index.
        RaidBossIndex = results.LastIndex;
        // With a full health of 1000, a total damage of 700 leaves 300, and 1200 gives 0 instead
        // of -200.
        CurrentBossHP = Math.Max(0, currentBossMaxHP - RaidMembers!.GetTotalDamage(RaidBossIndex));
        CurrentBossGroggy = RaidMembers.GetTotalGroggy(RaidBossIndex);
        // -1 marks that there is no phase to carry over: either the raid does not sync phases, or
        // no result is found for the last index.
        CurrentBossAIPhase = phaseSync && results.TryGet(RaidBossIndex, out var last) ? last.AIPhase : -1;
        return true;
    }
}

public class RaidDetailDB
{
    public RaidDetailDB(long uniqueId, DateTime endDate) => (RaidUniqueId, EndDate) = (uniqueId, endDate);

    public long RaidUniqueId { get; set; }
    public DateTime EndDate { get; set; }
    /// <summary>
    /// Starts empty, so players can be added without a null check.
    /// </summary>
    [OmitEmpty] public List<RaidPlayerInfoDB> DamageTable { get; set; } = [];
}

public class RaidPlayerInfoDB
{
    public long RaidServerId { get; set; }
    public long AccountId { get; set; }
    public DateTime JoinDate { get; set; }
    public long DamageAmount { get; set; }
    public int RaidEndRewardFlag { get; set; }
    public int RaidPlayCount { get; set; }
    public string? Nickname { get; set; }
    public long CharacterId { get; set; }
    public long? AccountLevel { get; set; }
}

public class RaidParticipateCharactersDB
{
    public long RaidServerId { get; set; }
    public long AccountServerId { get; set; }
    [OmitEmpty] public List<long>? ParticipateCharacterServerIds { get; set; }
}
