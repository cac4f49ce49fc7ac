/*
 * Carries the data of the school dungeon calls as pairs of plain packets: listing the stage
 * history, entering a battle, reporting its result and retreating. Both packets of a pair return
 * the same Protocol value, so that value tells the call but not the direction. The three battle
 * requests name their stage by StageUniqueId, which is what ties an entry to its later result or
 * retreat.
 */
namespace Zorv.Network;

public class SchoolDungeonListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_List;
}

public class SchoolDungeonListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_List;
    public List<SchoolDungeonStageHistoryDB>? SchoolDungeonStageHistoryDBList { get; set; }
}

public class SchoolDungeonEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_EnterBattle;
    public long StageUniqueId { get; set; }
}

public class SchoolDungeonEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_EnterBattle;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class SchoolDungeonBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_BattleResult;
    public long StageUniqueId { get; set; }
    public bool PassCheckCharacter { get; set; }
    public BattleSummary? Summary { get; set; }
}

public class SchoolDungeonBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_BattleResult;
    /// <summary>
    /// One entry of the type that the list response holds many of, so a reader that keeps that list
    /// has a single entry to bring up to date.
    /// </summary>
    public SchoolDungeonStageHistoryDB? SchoolDungeonStageHistoryDB { get; set; }
    public List<CharacterDB>? LevelUpCharacterDBs { get; set; }
    public List<ParcelInfo>? FirstClearReward { get; set; }
    public List<ParcelInfo>? ThreeStarReward { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class SchoolDungeonRetreatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_Retreat;
    public long StageUniqueId { get; set; }
}

public class SchoolDungeonRetreatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SchoolDungeon_Retreat;
    public ParcelResultDB? ParcelResultDB { get; set; }
}
