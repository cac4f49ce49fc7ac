/*
 * Carries the world raid calls: lobby and boss list, entering a battle, its result and collecting
 * a reward. Each request names its season by SeasonId. There is no room id: the enter and result
 * requests both spell out season, group, boss and echelon in full, so the two have to be filled
 * with the same values. Request and response of a call return the same Protocol value.
 */
namespace Zorv.Network;

public class WorldRaidLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WorldRaid_Lobby;
    public long SeasonId { get; set; }
}

public class WorldRaidLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WorldRaid_Lobby;
    public List<WorldRaidClearHistoryDB>? ClearHistoryDBs { get; set; }
    public List<WorldRaidLocalBossDB>? LocalBossDBs { get; set; }
    public List<WorldRaidBossGroup>? BossGroups { get; set; }
}

public class WorldRaidBossListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WorldRaid_BossList;
    public long SeasonId { get; set; }
    /// <summary>
    /// False when left unset, so a request for only the world boss data has to say so explicitly.
    /// </summary>
    public bool RequestOnlyWorldBossData { get; set; }
}

public class WorldRaidBossListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WorldRaid_BossList;
    public List<WorldRaidBossListInfoDB>? BossListInfoDBs { get; set; }
}

public class WorldRaidEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WorldRaid_EnterBattle;
    public long SeasonId { get; set; }
    public long GroupId { get; set; }
    public long UniqueId { get; set; }
    public long EchelonId { get; set; }
    public bool IsPractice { get; set; }
    public bool IsTicket { get; set; }
    /// <summary>
    /// A list, where the time attack dungeon takes a single assist; the response answers with a
    /// list of characters too.
    /// </summary>
    public List<ClanAssistUseInfo>? AssistUseInfos { get; set; }
}

public class WorldRaidEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WorldRaid_EnterBattle;
    public RaidBattleDB? RaidBattleDB { get; set; }
    public List<AssistCharacterDB>? AssistCharacterDBs { get; set; }
}

public class WorldRaidBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WorldRaid_BattleResult;
    public long SeasonId { get; set; }
    public long GroupId { get; set; }
    public long UniqueId { get; set; }
    public long EchelonId { get; set; }
    /// <summary>
    /// This and IsTicket repeat what the enter request said. Both are false by default, so
    /// forgetting to copy them turns a practice or ticket battle into a plain one.
    /// </summary>
    public bool IsPractice { get; set; }
    public bool IsTicket { get; set; }
    public BattleSummary? Summary { get; set; }
    public List<ClanAssistUseInfo>? AssistUseInfos { get; set; }
}

public class WorldRaidBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WorldRaid_BattleResult;
    /// <summary>
    /// The only field of the answer: neither boss state nor clear history comes back here, so those
    /// have to be asked for through the lobby or boss list.
    /// </summary>
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class WorldRaidReceiveRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WorldRaid_ReceiveReward;
    public long SeasonId { get; set; }
}

public class WorldRaidReceiveRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WorldRaid_ReceiveReward;
    public ParcelResultDB? ParcelResultDB { get; set; }
}
