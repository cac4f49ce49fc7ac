/*
 * Defines the message pairs for a character's chat: fetching outlines, listing messages, marking
 * them read and completing a favor schedule. Message list and read are addressed by character and
 * both return the outline with its choices, so a client can refresh from either. Outline and favor
 * schedule both return the schedule records.
 */
namespace Zorv.Network;

public class ChirrupOutLineRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Chirrup_OutLine;
}

public class ChirrupOutLineResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Chirrup_OutLine;
    public List<ChirrupOutLineDB>? ChirrupOutLineDBs { get; set; }
    /// <summary>
    /// Maps one long key to a list of ids, so a single key can hold several records. The map itself
    /// may be null, which differs from empty.
    /// </summary>
    public Dictionary<long, List<long>>? FavorScheduleRecords { get; set; }
}

public class ChirrupMessageListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Chirrup_MessageList;
    public long CharacterDBId { get; set; }
}

public class ChirrupMessageListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Chirrup_MessageList;
    public ChirrupOutLineDB? ChirrupOutLineDB { get; set; }
    public List<ChirrupChoiceDB>? ChirrupChoiceDBs { get; set; }
}

public class ChirrupReadRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Chirrup_Read;
    public long CharacterDBId { get; set; }
    public long LastReadMessageGroupId { get; set; }
    /// <summary>
    /// Null means that no choice was made, which keeps a plain read distinct from choosing message
    /// 0.
    /// </summary>
    public long? ChosenMessageId { get; set; }
}

public class ChirrupReadResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Chirrup_Read;
    public ChirrupOutLineDB? ChirrupOutLineDB { get; set; }
    public List<ChirrupChoiceDB>? ChirrupChoiceDBs { get; set; }
}

public class ChirrupFavorScheduleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Chirrup_FavorSchedule;
    public long ScheduleId { get; set; }
}

public class ChirrupFavorScheduleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Chirrup_FavorSchedule;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public Dictionary<long, List<long>>? FavorScheduleRecords { get; set; }
}
