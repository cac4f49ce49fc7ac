/*
 * Defines the codes of the activity log and the head that its records have in common. A new record
 * stamps itself with the time, a derived class sets its code, and the account's details are filled
 * in or copied from another record. Serialized, the head comes before the fields of the derived
 * class. For reuse, Reset blanks the whole head, including the code and both times, which only the
 * constructor fills in here.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>
/// A record gives out both the number, as Code, and the member's name, as SCode. Renaming a member
/// therefore changes the log just as renumbering does, and new codes need a number not yet taken.
/// </summary>
public enum LogCode
{
    None = 0,
    AccountLogin = 1001,
    AccountLogOut = 1002,
    AccountStatusChange = 1004,
    AccountCharacterChange = 1008,
    AccountEquipmentChange = 1009,
    AccountItemChange = 1010,
    AccountFurnitureChange = 1011,
    AccountCharacterWeaponChange = 1012,
    AccountCurrency = 1101,
    AccountCurrencyChange = 1102,
    AccountApCurrencyCharge = 1103,
    AccountGemCurrencyCharge = 1104,
    AccountTicketChange = 1105,
    AccountMonthlyProductFix = 1201,
    Adventure_Default = 2001,
    Adventure_Squad = 2002,
    Adventure_Detail = 2003,
    Adventure_Ground = 2004,
    Adventure_Reward = 2005,
    Adventure_Hero = 2006,
    Adventure_Supporter = 2007,
    Adventure_Deck = 2008,
    Raid_Default = 2021,
    Raid_Squad = 2022,
    Raid_Detail = 2023,
    Raid_Reward = 2024,
    Raid_SeasonReward = 2025,
    Raid_BestRecord = 2026,
    WeekDungeon_Default = 2031,
    WeekDungeon_Squad = 2032,
    WeekDungeon_Detail = 2033,
    WeekDungeon_Reward = 2034,
    Arena_Default = 2041,
    Arena_Squad = 2042,
    Arena_Detail = 2043,
    Arena_Reward = 2044,
    Arena_Performance = 2045,
    SchoolDungeon_Default = 2051,
    SchoolDungeon_Squad = 2052,
    SchoolDungeon_Detail = 2053,
    SchoolDungeon_Reward = 2054,
    Battle_Character = 2500,
    Student_FavorRankChange = 3006,
    Parcel_CharacterChange = 4001,
    Parcel_EquipmentChange = 4003,
    Parcel_ItemChange = 4004,
    Parcel_Item = 4104,
    Parcel_MemoryLobby = 4108,
    Parcel_Furniture = 4113,
    Scenario_Default = 5001,
    Scenario_Skip = 5002,
    Scenario_Select = 5003,
    Scenario_AccountStudent = 5011,
    Scenario_LobbyStudent = 5012,
    Scenario_SpecialLobby = 5013,
    Scenario_AccountStudentChange = 5014,
    Scenario_LobbyStudentChange = 5015,
    Scenario_SpecialLobbyChange = 5016,
    Scenario_Schedule = 5021,
    Scene_Default = 6001,
    Cafe_Default = 6101,
    Cafe_Character = 6102,
    Cafe_ChangeFurniture = 6111,
    Cafe_FurnitureInfo = 6131,
    Goods_Gacha = 7001,
    Goods_Shop = 7002,
    Goods_UseGold = 7003,
    Mission_Default = 7021,
    ItemInfo_Default = 9400,
    ProofToken_Default = 10000,
    ProofToken_QuestionSent = 10001,
    ProofToken_WrongProtocolEncoding = 10002,
    FortuneGacha_Default = 11000,
    TimeAttackDungeon_Default = 12000,
    TimeAttackDungeon_Reward = 12001,
    TimeAttackDungeon_Sweep = 12002,
    Conquest_Default = 13000,
    Conquest_Squad = 13001,
    Conquest_Detail = 13002,
    Conquest_Reward = 13003,
    /// <summary>
    /// Detail comes before Squad here, the reverse of Conquest, so a code can't be worked out from
    /// the offset in another block.
    /// </summary>
    WorldRaid_Default = 14000,
    WorldRaid_Detail = 14001,
    WorldRaid_Squad = 14002,
    Craft_PreReward = 15000,
    Friend_SendRequest = 43000,
    Friend_RequestAccept = 43001,
    Friend_RequestDecline = 43002,
    Friend_Remove = 43003,
    Friend_IdCardBackgroundChange = 43004,
    EliminateRaid_Default = 45001,
    EliminateRaid_Squad = 45002,
    EliminateRaid_Detail = 45003,
    EliminateRaid_Reward = 45004,
    EliminateRaid_SeasonReward = 45005,
    EliminateRaid_BestRecord = 45006,
    AccountAttachment_Emblem = 50001,
    Issue_Default = 90000,
}

/// <summary>
/// LogBase has a text property of the same name. Inside that class and those derived from it the
/// bare name means the property, so the enum needs its namespace there.
/// </summary>
public enum UserType
{
    None = 0,
    GM = 1,
    Tester = 2,
    Bot = 3,
}

/// <summary>Cleared, so that it can be used again.</summary>
public interface IPoolable
{
    /// <summary>
    /// Whatever an implementation leaves uncleared shows up in the object's next use.
    /// </summary>
    public void Reset();
}

/// <summary>The head that every record of the activity log shares.</summary>
public abstract class LogBase : IPoolable
{
    /// <summary>
    /// Code has no setter, so a derived class sets this field; until then the record says None.
    /// </summary>
    protected LogCode _code;
    protected string? _serverTimestamp;
    protected string? _date;

    protected LogBase()
    {
        // The clock is read once, so that the timestamp and the date can't fall on different days
        // around midnight.
        var now = DateTime.Now;
        // The round-trip format keeps the full precision, and for a local time it adds the offset
        // from UTC.
        _serverTimestamp = now.ToString("o", CultureInfo.InvariantCulture);
        _date = now.ToString("yyyy-MM-dd", CultureInfo.CurrentCulture);
    }

    /// <summary>
    /// Json.NET treats a property without an order as -1, so -2 puts the head before what derived
    /// classes add. A new property of the head needs the same order to stay with it.
    /// </summary>
    [JsonProperty(Order = -2)] public LogCode Code => _code;
    [JsonProperty(Order = -2)] public string SCode => _code.ToString();
    [JsonProperty(Order = -2)] public string? ServerTimestamp => _serverTimestamp;
    [JsonProperty(Order = -2)] public string? Date => _date;
    [JsonProperty(Order = -2)] public string? RegionId { get; set; }
    [JsonProperty(Order = -2)] public string? ServerName { get; set; }
    [JsonProperty(Order = -2)] public long ShardId { get; set; }
    [JsonProperty(Order = -2)] public long AccountId { get; set; }
    [JsonProperty(Order = -2)] public int VIPLevel { get; set; }
    [JsonProperty(Order = -2)] public string? NickName { get; set; }
    [JsonProperty(Order = -2)] public long AccountLevel { get; set; }
    [JsonProperty(Order = -2)] public long AccountExp { get; set; }
    [JsonProperty(Order = -2)] public string? AccessIP { get; set; }
    [JsonProperty(Order = -2)] public string? CountryCode { get; set; }
    [JsonProperty(Order = -2)] public string? MarketId { get; set; }
    [JsonProperty(Order = -2)] public string? UserType { get; set; }
    [JsonProperty(Order = -2)] public string? AdvertisementId { get; set; }
    [JsonProperty(Order = -2)] public string? OSType { get; set; }
    [JsonProperty(Order = -2)] public string? OSVersion { get; set; }

    /// <summary>
    /// An override that clears its own fields has to call this one too, or the head keeps its old
    /// values.
    /// </summary>
    public virtual void Reset()
    {
        _code = LogCode.None;
        _serverTimestamp = null;
        _date = null;
        // Copying from null sets the rest of the head to null or 0, so clearing and copying share
        // one list of properties.
        Copy(null, this);
    }

    /// <summary>
    /// The target keeps its own code and times; only the details of server, account and device are
    /// overwritten.
    /// </summary>
    public void CopyBaseInfoTo(LogBase dst) => Copy(this, dst);

    /// <summary>
    /// A property added to the head needs a line here as well; without it, Reset would keep the old
    /// value and a copy would lack it.
    /// </summary>
    private static void Copy(LogBase? from, LogBase to)
    {
        to.RegionId = from?.RegionId;
        to.ServerName = from?.ServerName;
        // For numbers, a null source gives null through the ?. operator, which ?? turns into 0.
        to.ShardId = from?.ShardId ?? 0;
        to.AccountId = from?.AccountId ?? 0;
        to.VIPLevel = from?.VIPLevel ?? 0;
        to.NickName = from?.NickName;
        to.AccountLevel = from?.AccountLevel ?? 0;
        to.AccountExp = from?.AccountExp ?? 0;
        to.AccessIP = from?.AccessIP;
        to.CountryCode = from?.CountryCode;
        to.MarketId = from?.MarketId;
        to.UserType = from?.UserType;
        to.AdvertisementId = from?.AdvertisementId;
        to.OSType = from?.OSType;
        to.OSVersion = from?.OSVersion;
    }
}
