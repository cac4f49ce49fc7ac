namespace Zorv.LocalServer.Tests;

/// <summary>A map on which fights are only told.</summary>
internal sealed class GuestWalk : MapWalk
{
    private readonly Guest guest;

    public GuestWalk(Guest guest, long stageId)
    {
        this.guest = guest;
        Stage = Look(() => DataManager.Need<CampaignData>().GetStageInfo(stageId)!);
    }

    /// <summary>Whether the fights are won.</summary>
    public Func<bool> Wins { get; set; } = static () => true;

    protected override T Ask<T>(RequestPacket request) => guest.Ask<T>(request);

    protected override T Look<T>(Func<T> ask)
    {
        using var tables = guest.Server.Tables.Use();
        return ask();
    }

    protected override BattleSummary Meet(HexaUnit team, HexaUnit enemy)
    {
        var front = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!
            .First(known => known.EchelonType == EchelonType.Adventure && known.EchelonNumber == team.EntityId);
        var summary = StageTests.Fought(Stage.UniqueId, front, Wins());
        foreach (var hero in summary.Group01Summary!.Heroes)
            hero.HPRateAfter = 9000;
        return summary;
    }
}

/// <summary>
/// Somebody who plays a strategy map by calls alone, and holds of it what a client holds. The team nearest to the goal goes on
/// towards it.
/// </summary>
internal abstract class MapWalk
{
    /// <summary>What the client knows after each answer.</summary>
    public CampaignMainStageSaveDB Save { get; private set; } = null!;

    public CampaignStageInfo Stage { get; protected init; } = null!;

    /// <summary>With what the last answer said of its end.</summary>
    public HexaDisplayInfo? End { get; private set; }

    public int Fights { get; private set; }

    /// <summary>What a fight has left of the team's cards, for its next one.</summary>
    protected SkillCardHand? Hand { get; set; }

    /// <summary>After each answer.</summary>
    public Action? Answered { get; set; }

    public CampaignState State => Save.CampaignState;

    private long StageId => Stage.UniqueId;

    protected abstract T Ask<T>(RequestPacket request) where T : ResponsePacket;

    /// <summary>With the tables at hand.</summary>
    protected virtual T Look<T>(Func<T> ask) => ask();

    protected abstract BattleSummary Meet(HexaUnit team, HexaUnit enemy);

    /// <summary>Of an answer that may carry more than the map.</summary>
    protected virtual void Keep(CampaignTacticResultResponse answer)
    {
    }

    /// <summary>What the end of the map brings.</summary>
    protected virtual void Gain(StrategyClearRewardInfo reward)
    {
    }

    /// <summary>As the client does when it has shown what came.</summary>
    private void Take(CampaignMainStageSaveDB? save, Strategy? touched = null)
    {
        Save = save!;
        End = Save.DisplayInfos.Find(static info => info.Type == HexaDisplayType.EndBattle);
        Look(() =>
        {
            CampaignService.SettleDisplayInfos(Stage, Save, touched);
            return 0;
        });
        if (End?.StageRewardInfo is StrategyClearRewardInfo reward)
            Gain(reward);
        Answered?.Invoke();
    }

    public MapWalk Enter()
    {
        Take(Ask<CampaignEnterMainStageResponse>(new CampaignEnterMainStageRequest { StageUniqueId = StageId }).SaveDataDB);
        return this;
    }

    public List<HexLocation> Starts => Look(() => Save.StrategyObjects.Values.Where(static thing => thing.Type == StrategyObjectType.Start)
        .Select(static thing => thing.Location).ToList());

    public MapWalk Deploy(params long[] teams)
    {
        foreach (var (i, team) in teams.Index())
            Take(Ask<CampaignDeployEchelonResponse>(new CampaignDeployEchelonRequest
            {
                StageUniqueId = StageId,
                DeployedEchelons = [new HexaUnit { EntityId = team, IsPlayer = true, Location = Starts[i] }],
            }).SaveDataDB);
        return this;
    }

    public MapWalk Confirm()
    {
        Take(Ask<CampaignConfirmMainStageResponse>(new CampaignConfirmMainStageRequest { StageUniqueId = StageId }).SaveDataDB);
        return this;
    }

    public void Move(long team, HexLocation destination)
    {
        var answer = Ask<CampaignMapMoveResponse>(new CampaignMapMoveRequest
        {
            StageUniqueId = StageId,
            EchelonEntityId = team,
            DestPosition = destination
        });
        Take(answer.SaveDataDB, answer.StrategyObject);
        Fight();
    }

    public void EndTurn()
    {
        do
        {
            Take(Ask<CampaignEndTurnResponse>(new CampaignEndTurnRequest { StageUniqueId = StageId }).SaveDataDB);
            Fight();
        }
        while (End == null && State == CampaignState.EnemyPhase);
    }

    /// <summary>Every meeting, as long as there is one.</summary>
    public void Fight()
    {
        while (End == null && Save.EchelonInfos.Values.SelectMany(team => Save.EnemyInfos.Values
            .Where(enemy => enemy.Location == team.Location).Select(enemy => (team, enemy)))
                .FirstOrDefault() is (HexaUnit team, HexaUnit enemy))
        {
            Fights++;
            Ask<CampaignEnterTacticResponse>(new CampaignEnterTacticRequest
            {
                StageUniqueId = StageId,
                EchelonIndex = team.EntityId,
                EnemyIndex = enemy.EntityId
            });
            var answer = Ask<CampaignTacticResultResponse>(new CampaignTacticResultRequest { Summary = Meet(team, enemy), Hand = Hand });
            Keep(answer);
            Take(answer.SaveDataDB, answer.StrategyObject);
        }
    }

    /// <summary>To the end, whichever it is.</summary>
    public HexaDisplayInfo Play()
    {
        while (End == null)
            PlayTurn();
        return End;
    }

    protected void PlayTurn()
    {
        foreach (var team in Save.EchelonInfos.Keys.ToArray())
            if (End == null && State == CampaignState.PlayerPhase && Save.EchelonInfos.TryGetValue(team, out var unit)
                && unit.ActionCount > 0)
                Go(team);
        if (End == null)
            EndTurn();
    }

    /// <summary>One move nearer to what wins the map; nothing when there is no way.</summary>
    private void Go(long team)
    {
        if (Look(() => Next(Stage, Save, team)) is HexLocation place)
            Move(team, place);
        if (End == null && State == CampaignState.PlayerPhase && Look(() => CampaignService.FindPortalExit(Save, team)) != null)
        {
            Take(Ask<CampaignPortalResponse>(new CampaignPortalRequest { StageUniqueId = StageId, EchelonEntityId = team })
                .CampaignMainStageSaveDB);
            Fight();
        }
    }

    /// <summary>Of the tiles that a team can reach, the nearest to what wins the map, or to a lever when no way leads there.</summary>
    public static HexLocation? Next(CampaignStageInfo stage, CampaignMainStageSaveDB save, long team)
    {
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        var place = save.EchelonInfos[team].Location;
        var unit = map.FindTile(place)!.Unit!;
        var steps = Steps(map, save, Goals(map, save));
        if (!steps.ContainsKey(place))
            steps = Steps(map, save, [.. save.StrategyObjects.Values
                .Where(static thing => thing is { Type: StrategyObjectType.SwitchToggle, Activated: false })
                .Select(static thing => thing.Location)]);
        unit.BuildMovementMap(map);
        return unit.MovableTiles.Where(tile => tile.Unit is not { IsPlayer: true } && steps.ContainsKey(tile.Location))
            .OrderBy(tile => steps[tile.Location]).Select(static tile => (HexLocation?)tile.Location).FirstOrDefault();
    }

    /// <summary>Where the boss stands, or the places to reach.</summary>
    private static HexLocation[] Goals(HexaTileMap map, CampaignMainStageSaveDB save) =>
        save.EnemyInfos.TryGetValue(CampaignService.FindClearTargetBoss(map), out var chief) ? [chief.Location]
            : [.. map.Events.Where(static part => part.HexaCommands.Exists(static command => command is HexaCommandEndBattle))
                .SelectMany(static part => part.HexaConditions.OfType<HexaConditionArriveTile>())
                .Select(static place => place.TileLocation)];

    /// <summary>How many steps each tile is from the nearest of these, portals included.</summary>
    private static Dictionary<HexLocation, int> Steps(HexaTileMap map, CampaignMainStageSaveDB save, HexLocation[] goals)
    {
        var steps = goals.ToDictionary(static place => place, static _ => 0);
        var queue = new Queue<HexLocation>(goals);
        var data = DataManager.Need<CampaignData>();
        while (queue.TryDequeue(out var cell))
        {
            foreach (var neighbour in HexLocation.Directions.Select(direction => cell + direction)
                .Concat(save.StrategyObjects.Values.Where(thing => data.TryGetStrategyObjectData(thing.Id, out var entrance)
                    && CampaignService.FindCounterPartPortalObject(data, save, thing, entrance)?.Location == cell).Select(static thing =>
                        thing.Location)))
                if (map.FindTile(neighbour) is HexaTile tile && tile.IsValidTile() && steps.TryAdd(neighbour, steps[cell] + 1))
                    queue.Enqueue(neighbour);
        }
        return steps;
    }
}
