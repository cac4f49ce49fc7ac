/*
 * Holds the records of clans, friends and lent characters. A lent character is an
 * AssistCharacterDB; ClanAssistUseInfo notes its use in an echelon, and ClanAssistRentHistoryDB
 * tells when it may be rented again. The id of a lent character packs a shard id and a character
 * id into one number, which ClanAssistService encodes and decodes, so it must not be mixed up with
 * a plain character id. The other types carry data, some with constructors that copy it.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>Through which tie a character was lent.</summary>
[Flags]
public enum AssistRelation
{
    None = 0,
    Clan = 1,
    Friend = 2,
}

public class ClanDB
{
    public long ClanDBId { get; set; }
    public string? ClanName { get; set; }
    public string? ClanChannelName { get; set; }
    public string? ClanPresidentNickName { get; set; }
    public long ClanPresidentRepresentCharacterUniqueId { get; set; }
    public string? ClanNotice { get; set; }
    public long ClanMemberCount { get; set; }
    public ClanJoinOption ClanJoinOption { get; set; }
}

public class ClanMemberDB
{
    public long AccountId { get; set; }
    public long AccountLevel { get; set; }
    public string? AccountNickName { get; set; }
    public long ClanDBId { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public long AttendanceCount { get; set; }
    public ClanSocialGrade ClanSocialGrade { get; set; }
    public DateTime JoinDate { get; set; }
    public DateTime SocialGradeUpdateTime { get; set; }
    public DateTime LastLoginDate { get; set; }
    public DateTime GameLoginDate { get; set; }
    public DateTime AppliedDate { get; set; }
    public ClanMemberDescriptionDB? ClanMemberDescriptionDB { get; set; }
    public AccountAttachmentDB? AttachmentDB { get; set; }
}

public class ClanMemberDescriptionDB
{
    public long Exp { get; set; }
    public string? Comment { get; set; }
    public int CollectedCharactersCount { get; set; }
    public long ArenaSeasonBestRanking { get; set; }
    public long ArenaSeasonCurrentRanking { get; set; }

    /// <summary>
    /// Without it Newtonsoft.Json would call the constructor below, whose accountDB would be null
    /// and fail on the first read.
    /// </summary>
    public ClanMemberDescriptionDB()
    {
    }

    /// <summary>
    /// Takes a snapshot: later changes to the account or its characters don't show here. The
    /// characters are only counted, and a null sequence throws.
    /// </summary>
    public ClanMemberDescriptionDB(AccountDB accountDB, IEnumerable<CharacterDB> characterDBs, long bestRanking, long currentRanking)
    {
        Exp = accountDB.Exp;
        Comment = accountDB.Comment;
        CollectedCharactersCount = characterDBs.Count();
        ArenaSeasonBestRanking = bestRanking;
        ArenaSeasonCurrentRanking = currentRanking;
    }
}

public class AssistCharacterDB : CharacterDB
{
    public EchelonType EchelonType { get; set; }
    public int SlotNumber { get; set; }
    public long AccountId { get; set; }
    public AssistRelation AssistRelation { get; set; }
    /// <summary>
    /// The encoded id of the lent character, apart from the ServerId that comes with CharacterDB.
    /// ClanAssistUseInfo and the time attack records identify a lent character by this one.
    /// </summary>
    public long AssistCharacterServerId { get; set; }
    public string? NickName { get; set; }
    public List<EquipmentDB>? EquipmentDBs { get; set; }
    public WeaponDB? WeaponDB { get; set; }
    public GearDB? GearDB { get; set; }
    public bool IsMulligan { get; set; }

    /// <summary>
    /// Null counts as no weapon, and so does one with a star grade or level of 0.
    /// </summary>
    [JsonIgnore] public bool HasWeapon => WeaponDB is { StarGrade: >= 1, Level: > 0 };

    /// <summary>
    /// The same test as for the weapon, with the tier in place of the star grade.
    /// </summary>
    [JsonIgnore] public bool HasGear => GearDB is { Tier: >= 1, Level: > 0 };

    /// <summary>The copy shares the gear; its weapon and equipment are its own.</summary>
    public AssistCharacterDB CloneAssist()
    {
        // Every value is handed over by name, so a property added to this class or to CharacterDB
        // is lost in the copy until it is added here. As GearDB is passed on as it is, a change to
        // the gear shows in both characters. Without equipment the list stays null.
        var copy = CharacterDBFactory.CreateAssist(AssistCharacterServerId, UniqueId, StarGrade, Level, Exp, FavorRank, FavorExp,
            PublicSkillLevel, ExSkillLevel, PassiveSkillLevel, ExtraPassiveSkillLevel, LeaderSkillLevel, IsNew, IsLocked, AccountId,
            NickName, AssistRelation, WeaponDB?.Clone(), GearDB, EquipmentDBs?.ConvertAll(equipment => equipment.Clone()), EchelonType,
            SlotNumber);
        // Set afterwards, because the factory call doesn't take it.
        copy.IsMulligan = IsMulligan;
        return copy;
    }
}

public class ClanAssistSlotDB
{
    public EchelonType EchelonType { get; set; }
    /// <summary>
    /// A long here but an int in AssistCharacterDB and ClanAssistUseInfo, so passing it on to them
    /// needs a cast.
    /// </summary>
    public long SlotNumber { get; set; }
    public long CharacterDBId { get; set; }
    public DateTime DeployDate { get; set; }
    public long TotalRentCount { get; set; }
}

public class ClanAssistRewardInfo
{
    public long CharacterDBId { get; set; }
    public DateTime DeployDate { get; set; }
    public long RentCount { get; set; }
    public List<ParcelInfo>? CumultativeRewardParcels { get; set; }
    public List<ParcelInfo>? RentRewardParcels { get; set; }
}

public class ClanAssistUseInfo
{
    public long CharacterAccountId { get; set; }
    /// <summary>
    /// Encoded with the shard id when it comes from an AssistCharacterDB; read the plain id through
    /// DecodedCharacterDBId.
    /// </summary>
    public long CharacterDBId { get; set; }
    public EchelonType EchelonType { get; set; }
    public int SlotNumber { get; set; }
    public AssistRelation AssistRelation { get; set; }
    public int EchelonSlotType { get; set; }
    public int EchelonSlotIndex { get; set; }
    public bool IsMulligan { get; set; }

    public ClanAssistUseInfo()
    {
    }

    /// <summary>
    /// The other two constructors with parameters run through this one, so a new property has to be
    /// added here and in both of their calls.
    /// </summary>
    public ClanAssistUseInfo(long accountId, long characterDBId, EchelonType echelonType, int slotNumber, int slotType, int slotIndex,
        AssistRelation assistRelation, bool isMulligan)
    {
        CharacterAccountId = accountId;
        CharacterDBId = characterDBId;
        EchelonType = echelonType;
        SlotNumber = slotNumber;
        EchelonSlotType = slotType;
        EchelonSlotIndex = slotIndex;
        AssistRelation = assistRelation;
        IsMulligan = isMulligan;
    }

    /// <summary>
    /// CharacterDBId gets AssistCharacterServerId, not the inherited ServerId, since the decoding
    /// properties below expect the encoded form. The slot type and index describe the place in the
    /// borrower's echelon, which the lent character doesn't know, so the caller supplies them.
    /// </summary>
    public ClanAssistUseInfo(AssistCharacterDB assistDB, int echelonSlotType, int echelonSlotIndex)
        : this(assistDB.AccountId, assistDB.AssistCharacterServerId, assistDB.EchelonType, assistDB.SlotNumber, echelonSlotType,
            echelonSlotIndex, assistDB.AssistRelation, assistDB.IsMulligan)
    {
    }

    public ClanAssistUseInfo(ClanAssistUseInfo assistUseInfo)
        : this(assistUseInfo.CharacterAccountId, assistUseInfo.CharacterDBId, assistUseInfo.EchelonType, assistUseInfo.SlotNumber,
            assistUseInfo.EchelonSlotType, assistUseInfo.EchelonSlotIndex, assistUseInfo.AssistRelation, assistUseInfo.IsMulligan)
    {
    }

    /// <summary>
    /// Worked out from CharacterDBId at each read and kept out of the JSON, so it can't drift from
    /// the id.
    /// </summary>
    [JsonIgnore] public long DecodedShardId => ClanAssistService.DecodeShardIdFromAssistCharacterDBId(CharacterDBId);

    [JsonIgnore] public long DecodedCharacterDBId => ClanAssistService.DecodeCharacterDBIdFromAssistCharacterDBId(CharacterDBId);
}

public class ClanAssistRentHistoryDB
{
    public long AssistCharacterAccountId { get; set; }
    public long AssistCharacterDBId { get; set; }
    public DateTime RentDate { get; set; }

    /// <summary>
    /// The wait ends at a refresh and not after a fixed span: a character rented one hour before
    /// the next refresh is free again after that hour, and the moment of the refresh itself already
    /// counts.
    /// </summary>
    public bool IsRentAvailable(DateTime serverTime) => serverTime >= TimeService.GetNextRefreshDate(RentDate);

    /// <summary>
    /// Expects the plain id in AssistCharacterDBId. Calling it on a copy that it returned would
    /// encode the id a second time. This record itself keeps the plain id.
    /// </summary>
    public ClanAssistRentHistoryDB CloneWithEncodedCharacterDBId(long shardId) => new()
    {
        AssistCharacterAccountId = AssistCharacterAccountId,
        AssistCharacterDBId = ClanAssistService.EncodeAssistCharacterDBId(shardId, AssistCharacterDBId),
        RentDate = RentDate,
    };
}

/// <summary>
/// Made of public fields, not properties. Newtonsoft.Json writes both, but code that looks only for
/// properties finds nothing here.
/// </summary>
public class FriendDB
{
    public long AccountId;
    public int Level;
    public string? Nickname;
    public DateTime LastConnectTime;
    public long RepresentCharacterUniqueId;
    public long FriendCount;
    public AccountAttachmentDB? AttachmentDB;
}

public class FriendIdCardDB
{
    public int Level { get; set; }
    public string? FriendCode { get; set; }
    public string? Comment { get; set; }
    public DateTime LastConnectTime { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public bool SearchPermission { get; set; }
    public bool AutoAcceptFriendRequest { get; set; }
    public long CardBackgroundId { get; set; }
    public bool ShowAccountLevel { get; set; }
    public bool ShowFriendCode { get; set; }
    public bool ShowRaidRanking { get; set; }
    public bool ShowArenaRanking { get; set; }
    public long? RaidRanking { get; set; }
    public long? ArenaRanking { get; set; }
    public int? RaidTier { get; set; }

    /// <summary>
    /// Keeps Newtonsoft.Json from using the copy constructor, which would get null and throw.
    /// </summary>
    public FriendIdCardDB()
    {
    }

    /// <summary>
    /// Copies every property by hand, so a new one has to be added here too. All of them are values
    /// or strings, so the copy can be changed without touching the source. Null is not accepted.
    /// </summary>
    public FriendIdCardDB(FriendIdCardDB db)
    {
        Level = db.Level;
        FriendCode = db.FriendCode;
        Comment = db.Comment;
        LastConnectTime = db.LastConnectTime;
        RepresentCharacterUniqueId = db.RepresentCharacterUniqueId;
        SearchPermission = db.SearchPermission;
        AutoAcceptFriendRequest = db.AutoAcceptFriendRequest;
        CardBackgroundId = db.CardBackgroundId;
        ShowAccountLevel = db.ShowAccountLevel;
        ShowFriendCode = db.ShowFriendCode;
        ShowRaidRanking = db.ShowRaidRanking;
        ShowArenaRanking = db.ShowArenaRanking;
        RaidRanking = db.RaidRanking;
        ArenaRanking = db.ArenaRanking;
        RaidTier = db.RaidTier;
    }
}

public class MultiSweepPresetDB
{
    public long PresetId { get; set; }
    public string? PresetName { get; set; }
    public List<long>? StageIds { get; set; }
}
