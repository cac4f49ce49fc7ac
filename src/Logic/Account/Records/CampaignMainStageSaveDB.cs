/*
 * Keeps the progress of a hex map battle: turn, units, strategy objects, withdrawals and tile
 * states, with variants for event and story stages. Queries look units up by id or cell, and
 * resolve echelon numbers on the map to the current player's echelons. Each variant overrides
 * where its stage information comes from, and the echelon lookup in the base class follows that
 * override. Cloning takes two steps in order: a copy constructor takes over references, then
 * DeepCopy replaces them with separate copies.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum CampaignState
{
    BeforeStart = 0,
    BeginPlayerPhase = 1,
    PlayerPhase = 2,
    EndPlayerPhase = 3,
    BeginEnemyPhase = 4,
    EnemyPhase = 5,
    EndEnemyPhase = 6,
    Win = 7,
    Lose = 8,
}

/// <summary>A hexagonal campaign map in progress.</summary>
public class CampaignMainStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.CampaignMainStage;
    public CampaignState CampaignState { get; set; }
    public int CurrentTurn { get; set; }
    public int EnemyClearCount { get; set; }
    public int LastEnemyEntityId { get; set; }
    public int TacticRankSCount { get; set; }
    [OmitEmpty] public Dictionary<long, HexaUnit> EnemyInfos { get; set; } = [];
    [OmitEmpty] public Dictionary<long, HexaUnit> EchelonInfos { get; set; } = [];
    [OmitEmpty] public Dictionary<long, List<long>> WithdrawInfos { get; set; } = [];
    [OmitEmpty] public Dictionary<long, Strategy> StrategyObjects { get; set; } = [];
    [OmitEmpty] public Dictionary<long, List<ParcelInfo>> StrategyObjectRewards { get; set; } = [];
    [OmitEmpty] public List<long> StrategyObjectHistory { get; set; } = [];
    [OmitEmpty] public Dictionary<long, List<long>> ActivatedHexaEventsAndConditions { get; set; } = [];
    [OmitEmpty] public Dictionary<long, List<long>> HexaEventDelayedExecutions { get; set; } = [];
    [OmitEmpty] public Dictionary<int, HexaTileState> TileMapStates { get; set; } = [];
    [OmitEmpty] public List<HexaDisplayInfo> DisplayInfos { get; set; } = [];
    [OmitEmpty] public List<HexaUnit> DeployedEchelonInfos { get; set; } = [];

    private const int EchelonsOfAMap = 4;

    public CampaignMainStageSaveDB()
    {
    }

    /// <summary>Shares every collection with its source; `Clone` then gives each its own.</summary>
    public CampaignMainStageSaveDB(CampaignMainStageSaveDB? other)
    {
        if (other is null)
            return;
        AccountServerId = other.AccountServerId;
        CreateTime = other.CreateTime;
        StageUniqueId = other.StageUniqueId;
        LastEnterStageEchelonNumber = other.LastEnterStageEchelonNumber;
        StageEntranceFee = other.StageEntranceFee;
        CampaignState = other.CampaignState;
        CurrentTurn = other.CurrentTurn;
        EnemyClearCount = other.EnemyClearCount;
        LastEnemyEntityId = other.LastEnemyEntityId;
        TacticRankSCount = other.TacticRankSCount;
        EnemyInfos = other.EnemyInfos;
        EchelonInfos = other.EchelonInfos;
        WithdrawInfos = other.WithdrawInfos;
        StrategyObjects = other.StrategyObjects;
        StrategyObjectRewards = other.StrategyObjectRewards;
        StrategyObjectHistory = other.StrategyObjectHistory;
        ActivatedHexaEventsAndConditions = other.ActivatedHexaEventsAndConditions;
        HexaEventDelayedExecutions = other.HexaEventDelayedExecutions;
        TileMapStates = other.TileMapStates;
        DisplayInfos = other.DisplayInfos;
        DeployedEchelonInfos = other.DeployedEchelonInfos;
    }

    /// <summary>
    /// Variants override this to build their own type; the inherited version would return a plain
    /// campaign save and lose their type and extra fields.
    /// </summary>
    public virtual CampaignMainStageSaveDB Clone()
    {
        var copy = new CampaignMainStageSaveDB(this);
        DeepCopy(copy);
        return copy;
    }

    /// <summary>
    /// Runs on the source and writes into the copy, whose scalar fields the constructor has already
    /// filled. A collection added to this class needs a line both there and here, or clones will
    /// lose it or share it.
    /// </summary>
    protected void DeepCopy(CampaignMainStageSaveDB? copy)
    {
        if (copy is null)
            return;
        copy.EchelonInfos = Each(EchelonInfos, unit => unit.Clone());
        copy.WithdrawInfos = Each(WithdrawInfos, List);
        copy.EnemyInfos = Each(EnemyInfos, unit => unit.Clone());
        copy.StrategyObjects = Each(StrategyObjects, obj => obj.Clone());
        if (StrategyObjectRewards is { Count: > 0 })
            copy.StrategyObjectRewards = Each(StrategyObjectRewards, list => list == null ? null! : [.. list.Select(info => info.Clone())]);
        copy.StrategyObjectHistory = List(StrategyObjectHistory);
        copy.ActivatedHexaEventsAndConditions = Each(ActivatedHexaEventsAndConditions, List);
        copy.HexaEventDelayedExecutions = Each(HexaEventDelayedExecutions, List);
        copy.TileMapStates = Each(TileMapStates, state => state.Clone());
        copy.DisplayInfos = DisplayInfos?.ConvertAll(info => info.Clone())!;
        copy.DeployedEchelonInfos = DeployedEchelonInfos?.ConvertAll(unit => unit.Clone())!;
        // The copy constructor doesn't take this sum over, so only a full clone carries it.
        copy.TacticClearTimeMscSum = TacticClearTimeMscSum;

        // Null lists stay null, so a clone keeps the difference between null and empty.
        static List<long> List(List<long> ids) => ids == null ? null! : [.. ids];
        static Dictionary<TKey, TValue> Each<TKey, TValue>(Dictionary<TKey, TValue>? source,
            Func<TValue, TValue> clone) where TKey : notnull =>
            source?.ToDictionary(pair => pair.Key, pair => clone(pair.Value))!;
    }

    /// <summary>None when the tables have no such stage.</summary>
    public virtual CampaignStageInfo? GetStageInfo() => DataManager.Need<CampaignData>().GetStageInfo(StageUniqueId);

    /// <summary>
    /// Advances the saved counter before returning it, so the first id after 0 is 1, and each call
    /// uses up an id even if no enemy is then placed.
    /// </summary>
    public int GetNextEnemyEntityId() => ++LastEnemyEntityId;

    public bool IsDeployedEchelon(long echelonEntityId) => EchelonInfos.ContainsKey(echelonEntityId);

    /// <summary>
    /// Throws when the echelon isn't on the map, so check IsDeployedEchelon first, as
    /// DeployedEchelons does.
    /// </summary>
    public bool IsFixedEchelon(long echelonEntityId) => EchelonInfos[echelonEntityId].IsFixedEchelon;

    /// <summary>
    /// Fixed echelons count here, unlike in GetDeployedServerIdList, so a character can be deployed
    /// by this test and still be missing from that list.
    /// </summary>
    public bool IsDeployedCharacter(long characterServerId) =>
        DeployedEchelons(withFixed: true).Any(echelon => echelon.ContainsCharacter(characterServerId));

    /// <summary>The player's own characters on the map.</summary>
    public List<long> GetDeployedServerIdList() =>
        [.. DeployedEchelons(withFixed: false).SelectMany(echelon => echelon.AllCharacterServerIds)];

    /// <summary>
    /// Yields lazily: the player and the stage are looked up when the caller starts to enumerate,
    /// not when this is called.
    /// </summary>
    private IEnumerable<EchelonDB> DeployedEchelons(bool withFixed)
    {
        var player = Player.Current;
        // The type in the stage table wins, and the save's own type serves only when the stage
        // isn't found. An event sub stage therefore searches the event echelons, and a type not
        // listed falls to Adventure.
        var type = (GetStageInfo()?.ContentType ?? ContentType) switch
        {
            ContentType.StoryStrategyStage => EchelonType.StoryStrategyStage,
            ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                or ContentType.EventContentStoryStage => EchelonType.EventContent,
            _ => EchelonType.Adventure,
        };
        // Echelon numbers start at 1 and double as keys of EchelonInfos, so keys 1 to 4 are tried
        // and the results come in number order.
        for (var number = 1; number <= EchelonsOfAMap; number++)
        {
            if (!IsDeployedEchelon(number))
                continue;
            // The player's own echelons are found by type and number, fixed ones by number alone.
            // A fixed echelon that isn't wanted becomes null and is skipped, as is one the player
            // doesn't have.
            var echelon = !IsFixedEchelon(number) ? player.FindEchelon(type, number) : withFixed ? player.FindFixedEchelon(number) : null;
            if (echelon != null)
                yield return echelon;
        }
    }

    public bool HasWithdrawRecord(long characterServerId) => WithdrawInfos.Values.Any(ids => ids.Contains(characterServerId));

    public bool HasWithdrawRecord(IEnumerable<long> characterServerIds) => characterServerIds.Any(HasWithdrawRecord);

    /// <summary>
    /// Compares the unit's own EntityId instead of using the dictionary key, and gives null when
    /// nothing matches or the dictionary is null.
    /// </summary>
    public HexaUnit? FindHexaUnitFromAlly(long entityId) => EchelonInfos?.Values.FirstOrDefault(unit => unit.EntityId == entityId);

    public HexaUnit? FindHexaUnitFromEnemy(long entityId) => EnemyInfos?.Values.FirstOrDefault(unit => unit.EntityId == entityId);

    /// <summary>
    /// Allies are searched first, so an ally wins if both sides hold the same id.
    /// </summary>
    public HexaUnit? FindHexaUnit(long entityId) => FindHexaUnitFromAlly(entityId) ?? FindHexaUnitFromEnemy(entityId);

    public HexaUnit? FindHexaUnit(HexLocation location) =>
        EchelonInfos.Values.Concat(EnemyInfos.Values).FirstOrDefault(unit => unit.Location == location);

    /// <summary>
    /// Works by dictionary key on both sides, so the caller needn't know which side the unit is on;
    /// an unknown id changes nothing.
    /// </summary>
    public void RemoveUnit(long entityId)
    {
        EchelonInfos.Remove(entityId);
        EnemyInfos.Remove(entityId);
    }

    public Strategy? FindStrategyObject(long entityId) => StrategyObjects.GetValueOrDefault(entityId);

    public Strategy? FindStrategyObject(HexLocation location) => StrategyObjects.Values.FirstOrDefault(obj => obj.Location == location);

    /// <summary>
    /// Judged by an EndBattle entry among the display infos, not by CampaignState, so clearing that
    /// list also clears this answer.
    /// </summary>
    public bool IsCampaignEnd() => DisplayInfos is not null && DisplayInfos.Any(info => info.Type == HexaDisplayType.EndBattle);
}

public class EventContentMainStageSaveDB : CampaignMainStageSaveDB
{
    public override ContentType ContentType => ContentType.EventContentMainStage;
    [OmitEmpty] public Dictionary<long, long> SelectedBuffDict { get; set; } = [];
    public long CurrentAppearedBuffGroupId { get; set; }

    /// <summary>
    /// Derived from the group on offer, where 0 means none; setting that id is what opens or closes
    /// the popup.
    /// </summary>
    [JsonIgnore] public bool IsBuffSelectPopupOpen => CurrentAppearedBuffGroupId > 0;

    public EventContentMainStageSaveDB()
    {
    }

    /// <summary>
    /// Overloads are chosen by the argument's static type. A save typed as the base class lands
    /// here and starts with no selected buffs, even if it is an event save at run time.
    /// </summary>
    public EventContentMainStageSaveDB(CampaignMainStageSaveDB? other) : base(other)
    {
    }

    /// <summary>The buff group on offer is not taken over.</summary>
    public EventContentMainStageSaveDB(EventContentMainStageSaveDB other) : base(other) =>
        SelectedBuffDict = new(other.SelectedBuffDict ?? []);

    public override CampaignMainStageSaveDB Clone()
    {
        // The argument is typed as this class, so the overload that copies the selected buffs is
        // used; the group on offer has to be set separately.
        var copy = new EventContentMainStageSaveDB(this) { CurrentAppearedBuffGroupId = CurrentAppearedBuffGroupId };
        DeepCopy(copy);
        return copy;
    }

    public override CampaignStageInfo? GetStageInfo() =>
        DataManager.Need<EventContentData>().TryGetStageInfo(StageUniqueId, out var stage) ? stage : null;

    /// <summary>
    /// Allows one buff per group. With group 5 on offer, choosing buff 12 stores 5 to 12 and resets
    /// the offer to 0, so a second call returns false. If the group already has a buff, nothing
    /// changes and the offer stays.
    /// </summary>
    public bool TrySelectBuff(long buffId)
    {
        if (CurrentAppearedBuffGroupId < 1 || !SelectedBuffDict.TryAdd(CurrentAppearedBuffGroupId, buffId))
            return false;
        CurrentAppearedBuffGroupId = 0;
        return true;
    }

    public bool TrySetCurrentAppearedBuffGroupId(long newBuffGroupId)
    {
        // A group whose buff is already chosen can't be offered again, and the current offer is
        // kept.
        if (SelectedBuffDict.ContainsKey(newBuffGroupId))
            return false;
        // -1 is taken as no group and stored as 0, which closes the popup and still returns true.
        CurrentAppearedBuffGroupId = newBuffGroupId == -1 ? 0 : newBuffGroupId;
        return true;
    }
}

public class StoryStrategyStageSaveDB : CampaignMainStageSaveDB
{
    public override ContentType ContentType => ContentType.StoryStrategyStage;

    public StoryStrategyStageSaveDB()
    {
    }

    public StoryStrategyStageSaveDB(CampaignMainStageSaveDB? other) : base(other)
    {
    }

    public override CampaignMainStageSaveDB Clone()
    {
        var copy = new StoryStrategyStageSaveDB(this);
        DeepCopy(copy);
        return copy;
    }

    /// <summary>
    /// Looks in the scenario tables instead of the campaign ones, and gives null when the stage
    /// isn't there.
    /// </summary>
    public override CampaignStageInfo? GetStageInfo() =>
        DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(StageUniqueId, out var stage) ? stage : null;
}
