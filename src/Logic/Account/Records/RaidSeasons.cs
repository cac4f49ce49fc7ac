/*
 * Holds the season-level records of raids: lobby state, rankings, reward history and the teams
 * used. They are plain data without checks; the logic here is copying. `RaidUserDB.Clone` makes a
 * shallow copy, and the overrides then replace the members that would otherwise stay shared, down
 * through `RaidTeamSettingDB` to the single `RaidCharacterDB`. A derived type that gains a mutable
 * reference member must extend its override in the same way.
 */
namespace Zorv.Accounts;

/// <summary>
/// The collections and the running raid start as null, so a reader must allow for null as well as
/// empty. The dates come in two sets, for `SeasonId` and for `NextSeasonId`.
/// </summary>
public abstract class RaidLobbyInfoDB
{
    public long SeasonId { get; set; }
    public int Tier { get; set; }
    public long Ranking { get; set; }
    public long BestRankingPoint { get; set; }
    public long TotalRankingPoint { get; set; }
    public long ReceivedRankingRewardId { get; set; }
    public bool CanReceiveRankingReward { get; set; }
    public RaidDB? PlayingRaidDB { get; set; }
    public List<long>? ReceiveRewardIds { get; set; }
    public List<long>? ParticipateCharacterServerIds { get; set; }
    public Dictionary<string, Difficulty>? PlayableHighestDifficulty { get; set; }
    public Dictionary<long, long>? SweepPointByRaidUniqueId { get; set; }
    public DateTime SeasonStartDate { get; set; }
    public DateTime SeasonEndDate { get; set; }
    public DateTime SettlementEndDate { get; set; }
    public long NextSeasonId { get; set; }
    public DateTime NextSeasonStartDate { get; set; }
    public DateTime NextSeasonEndDate { get; set; }
    public DateTime NextSettlementEndDate { get; set; }
}

public class SingleRaidLobbyInfoDB : RaidLobbyInfoDB;

public class EliminateRaidLobbyInfoDB : RaidLobbyInfoDB
{
    public List<string>? OpenedBossGroups { get; set; }
    public Dictionary<string, long>? BestRankingPointPerBossGroup { get; set; }
}

public class RaidGiveUpDB
{
    public long Ranking { get; set; }
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
}

public abstract class RaidUserDB : ICloneable
{
    public long AccountId { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public long Level { get; set; }
    public string? Nickname { get; set; }
    public int Tier { get; set; }
    public long Rank { get; set; }
    public long BestRankingPoint { get; set; }
    public double BestRankingPointDetail { get; set; }
    public AccountAttachmentDB? AccountAttachmentDB { get; set; }

    /// <summary>
    /// Reaches the virtual `Clone`, so a caller holding an `ICloneable` also gets the derived
    /// type's deeper copy.
    /// </summary>
    object ICloneable.Clone() => Clone();

    public virtual RaidUserDB Clone()
    {
        // `MemberwiseClone` creates an object of the runtime type, which is why the casts in the
        // overrides succeed. It copies references as they are, so the attachment needs a copy of
        // its own.
        var copy = (RaidUserDB)MemberwiseClone();
        copy.AccountAttachmentDB = AccountAttachmentDB?.Clone();
        return copy;
    }
}

public class SingleRaidUserDB : RaidUserDB
{
    public RaidTeamSettingDB RaidTeamSettingDB { get; set; } = new();

    public override RaidUserDB Clone()
    {
        var copy = (SingleRaidUserDB)base.Clone();
        // Without this, the copy and the source would edit one team. The team's `Clone` leaves out
        // `TryNumber`, so a source with 3 there yields a copy with 0.
        copy.RaidTeamSettingDB = RaidTeamSettingDB?.Clone()!;
        return copy;
    }
}

public class EliminateRaidUserDB : RaidUserDB
{
    public Dictionary<string, long> BossGroupToRankingPoint = [];

    public override RaidUserDB Clone()
    {
        var copy = (EliminateRaidUserDB)base.Clone();
        // Keys are strings and values numbers, so a new dictionary over the same entries shares
        // nothing that can change.
        copy.BossGroupToRankingPoint = BossGroupToRankingPoint == null ? null! : new(BossGroupToRankingPoint);
        return copy;
    }
}

public class RaidTeamSettingDB
{
    public long AccountId { get; set; }
    public long TryNumber { get; set; }
    public EchelonType EchelonType { get; set; }
    /// <summary>
    /// `Clone` copies both lists character by character and turns a null list into an empty one.
    /// The elements themselves must not be null.
    /// </summary>
    public List<RaidCharacterDB> MainCharacterDBs { get; set; } = [];
    public List<RaidCharacterDB> SupportCharacterDBs { get; set; } = [];

    /// <summary>Without the number of the attempt.</summary>
    public RaidTeamSettingDB Clone() => new()
    {
        AccountId = AccountId,
        EchelonType = EchelonType,
        MainCharacterDBs = [.. (MainCharacterDBs ?? []).Select(character => character.Clone())],
        SupportCharacterDBs = [.. (SupportCharacterDBs ?? []).Select(character => character.Clone())],
    };

    public static RaidTeamSettingDB Clone(RaidTeamSettingDB raidTeamSettingDB) => raidTeamSettingDB.Clone();
}

public class RaidCharacterDB
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public int StarGrade { get; set; }
    public int Level { get; set; }
    public int SlotIndex { get; set; }
    public long AccountId { get; set; }
    public bool IsAssist { get; set; }
    public bool HasWeapon { get; set; }

    /// <summary>
    /// A shallow copy is enough because the members are numbers and flags; a list or other mutable
    /// object added here would be shared between copies.
    /// </summary>
    public RaidCharacterDB Clone() => (RaidCharacterDB)MemberwiseClone();

    public static RaidCharacterDB Clone(RaidCharacterDB raidCharacterDB) => raidCharacterDB.Clone();
}

public class RaidRankingInfo
{
    public long SeasonId { get; set; }
    public long AccountId { get; set; }
    public long Ranking { get; set; }
    public long Score { get; set; }
    public double ScoreDetail { get; set; }
}

public class EliminateRaidAdditionalRankingInfo
{
    /// <summary>
    /// Null until filled, unlike `BossGroupToRankingPoint` in `EliminateRaidUserDB`, which starts
    /// empty.
    /// </summary>
    public Dictionary<string, long>? BossGroupToScore;
}

public class RaidSeasonHistoryDB
{
    public long SeasonServerId { get; set; }
    public DateTime ReceiveDateTime { get; set; }
    public long SeasonRewardGauage { get; set; }
}

public class RaidSeasonManageDB
{
    public long SeasonId { get; set; }
    public DateTime SeasonStartDate { get; set; }
    public DateTime SeasonEndDate { get; set; }
    public DateTime SeasonSettlementEndDate { get; set; }
    public DateTime UpdateDate { get; set; }
}

/// <summary>
/// Keeps a single last received reward id for an account, content type and season, not a list of
/// the rewards taken.
/// </summary>
public class RaidSeasonPointRewardHistoryDB
{
    public ContentType ContentType { get; set; }
    public long AccountId { get; set; }
    public long SeasonId { get; set; }
    public long LastReceivedSeasonRewardId { get; set; }
    public DateTime SeasonRewardReceiveDate { get; set; }
}

public class RaidSeasonRankingHistoryDB
{
    public ContentType ContentType { get; set; }
    public long AccountId { get; set; }
    public long SeasonId { get; set; }
    public long Ranking { get; set; }
    public long BestRankingPoint { get; set; }
    public int Tier { get; set; }
    public DateTime ReceivedDate { get; set; }
}
