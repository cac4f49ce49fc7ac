/*
 * Carries the week dungeon calls as request and response pairs that share a Protocol value: the
 * stage list, entering a battle, its result and a retreat. The three battle requests each repeat
 * StageUniqueId, as there is no room or battle id to link them. Entering also returns a Seed and a
 * Sequence for the battle.
 */
namespace Zorv.Network;

public class WeekDungeonListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_List;
}

public class WeekDungeonListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_List;
    /// <summary>
    /// Bare stage ids, kept apart from the history entries below, so a stage can be named here
    /// without having any history.
    /// </summary>
    public List<long>? AdditionalStageIdList { get; set; }
    public List<WeekDungeonStageHistoryDB>? WeekDungeonStageHistoryDBList { get; set; }
}

public class WeekDungeonEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_EnterBattle;
    public long StageUniqueId { get; set; }
    public long EchelonIndex { get; set; }
}

public class WeekDungeonEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_EnterBattle;
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// Neither this nor Sequence is sent back in the result request, so a client that needs them
    /// later must keep them from this response.
    /// </summary>
    public int Seed { get; set; }
    public int Sequence { get; set; }
}

public class WeekDungeonBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_BattleResult;
    public long StageUniqueId { get; set; }
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
}

public class WeekDungeonBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_BattleResult;
    public WeekDungeonStageHistoryDB? WeekDungeonStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class WeekDungeonRetreatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_Retreat;
    public long StageUniqueId { get; set; }
}

public class WeekDungeonRetreatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.WeekDungeon_Retreat;
    public ParcelResultDB? ParcelResultDB { get; set; }
}
