using Newtonsoft.Json;

namespace Zorv.Network;

public abstract class BasePacket
{
    public SessionKey? SessionKey { get; set; }

    public abstract Protocol Protocol { get; }

    public long AccountId => SessionKey?.AccountServerId ?? 0;
}

public abstract class RequestPacket : BasePacket
{
    private static int counter;

    /// <summary>Seconds since the last request.</summary>
    public int ClientUpTime { get; set; }

    /// <summary>A call sent again keeps its `Hash`, so that the server answers it once.</summary>
    public bool Resendable { get; set; } = true;

    public long Hash { get; set; }

    public DateTime? ModifiedServerTime__DebugOnly { get; set; }

    public bool ShouldSerializeModifiedServerTime__DebugOnly() => ModifiedServerTime__DebugOnly != null;

    public static long CreateHash(int protocol) => ((long)protocol << 32) | (uint)Interlocked.Increment(ref counter);
}

public abstract class ResponsePacket : BasePacket
{
    public long ServerTimeTicks { get; set; }
    public ServerNotificationFlag ServerNotification { get; set; }
    public List<MissionProgressDB>? MissionProgressDBs { get; set; }

    /// <summary>By event content.</summary>
    public Dictionary<long, List<MissionProgressDB>>? EventMissionProgressDBDict { get; set; }

    public Dictionary<OpenConditionContent, OpenConditionLockReason>? StaticOpenConditions { get; set; }
}

/// <summary>News outside the call.</summary>
[Flags]
public enum ServerNotificationFlag
{
    None = 0,
    NewMailArrived = 4,
    HasUnreadMail = 8,
    NewToastDetected = 16,
    CanReceiveArenaDailyReward = 32,
    CanReceiveRaidReward = 64,
    ServerMaintenance = 256,
    CannotReceiveMail = 512,
    InventoryFullRewardMail = 1024,
    CanReceiveClanAttendanceReward = 2048,
    HasClanApplicant = 4096,
    HasFriendRequest = 8192,
    CheckConquest = 16384,
    CanReceiveEliminateRaidReward = 32768,
}

[WireNamespace("Zorv.NetworkProtocol")]
public class ErrorPacket : ResponsePacket
{
    /// <summary>The reason of a server that can write nothing more. A text of that name tells the player.</summary>
    public const string StorageFull = nameof(StorageFull);

    public override Protocol Protocol => Protocol.Error;
    public string? Reason { get; set; }
    public WebAPIErrorCode ErrorCode { get; set; }
}

[WireNamespace("Zorv.NetworkProtocol")]
public class InventoryFullErrorPacket : ResponsePacket
{
    public override Protocol Protocol => Protocol.Error;
    public WebAPIErrorCode ErrorCode => WebAPIErrorCode.InventoryAlreadyFull;
    public List<ParcelInfo>? ParcelInfos { get; set; }
}

[WireNamespace("Zorv.NetworkProtocol")]
public class MailBoxFullErrorPacket : ResponsePacket
{
    public override Protocol Protocol => Protocol.Error;
    public WebAPIErrorCode ErrorCode => WebAPIErrorCode.MailBoxFull;
}

[WireNamespace("Zorv.NetworkProtocol")]
public class AccountBanErrorPacket : ResponsePacket
{
    public override Protocol Protocol => Protocol.Error;
    public WebAPIErrorCode ErrorCode => WebAPIErrorCode.AccountBanned;
    public string? BanReason { get; set; }
}

public class IrcServerConfig
{
    public string? HostAddress { get; set; }
    public int Port { get; set; }
    public string? Password { get; set; }

    [JsonIgnore] public bool IsValid => !string.IsNullOrWhiteSpace(HostAddress) && Port != 0;
}

/// <summary>One draw: a new character, or the stone that stands for one already owned.</summary>
public class GachaResult(long characterId)
{
    public long CharacterId { get; set; } = characterId;
    public CharacterDB? Character { get; set; }
    public ItemDB? Stone { get; set; }

    public void SetCharacterDB(CharacterDB character) => (Character, Stone) = (character, null);

    public void SetStone(ItemDB stone) => (Character, Stone) = (null, stone);
}

public enum CampaignEndBattle
{
    None = 0,
    Win = 1,
    Lose = 2,
}
