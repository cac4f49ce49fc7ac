/*
 * Sends 10,000 random calls to the server's strategy maps and checks that it accepts none that the
 * rules told here forbid. In each round Look copies the server's state, Next draws a request and
 * judges it by that copy, and guest.Refusal sends it. The check goes one way only: a refused call
 * passes even if it was allowed, while an accepted one must have been allowed. After an accepted
 * call the state is read again, and each team must have a possible action count and stand on a
 * valid tile.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>A changed client on a strategy map. What it may do is told here once more, from the outside.</summary>
public sealed class MapRandomTests : IDisposable
{
    private static readonly long[] Stages = [1011105, 1012105, 1013105];

    private readonly Guest guest = MapTests.Ready();
    /// <summary>
    /// The fixed seed repeats the same draws as long as the server answers the same, so a failing
    /// round can be reached again by its number.
    /// </summary>
    private readonly Random random = new(7);
    private long stage = Stages[0];

    /// <summary>Teams wait for their start, or walk; none of both when nothing is under way.</summary>
    private CampaignMainStageSaveDB? deploying, running;

    private IDisposable? tables;

    public void Dispose()
    {
        // The tables come from the guest's server, so they are given back before the guest goes.
        // They are null if the test never took them.
        tables?.Dispose();
        guest.Dispose();
    }

    /// <summary>
    /// Takes copies, so that the verdict rests on the state before the call. A save of another
    /// stage counts as none, because the requests name only the current stage.
    /// </summary>
    private void Look() => guest.Do(call =>
    {
        var book = call.Read(Books.Stages);
        deploying = (book.Deploying as CampaignMainStageSaveDB)?.Clone();
        running = (book.Entered as CampaignMainStageSaveDB)?.Clone();
        if (deploying?.StageUniqueId != stage)
            deploying = null;
        if (running?.StageUniqueId != stage)
            running = null;
    });

    private T Any<T>(IReadOnlyList<T> of) => of[random.Next(of.Count)];

    /// <summary>Mostly somebody that is there.</summary>
    private long Team() => random.Next(8) == 0 ? random.Next(-2, 12) : random.Next(1, 3);

    /// <summary>Every other one makes sense.</summary>
    private HexLocation Tile(long team)
    {
        // One time in twelve the tile is any pair from -9 to 8, which may lie off the map.
        if (random.Next(12) == 0)
            return new HexLocation(random.Next(-9, 9), random.Next(-9, 9), 0);
        if (random.Next(2) == 0 && running?.EchelonInfos.GetValueOrDefault(team) is HexaUnit unit
            && Map.FindTile(unit.Location)?.Unit is HexaUnit walker)
        {
            // MovableTiles is filled by this call, so it has to come before the list is read.
            walker.BuildMovementMap(Map);
            if (walker.MovableTiles.Count > 0)
                return Any(walker.MovableTiles).Location;
        }
        var starts = deploying?.StrategyObjects.Values.Where(static thing => thing.IsStart).ToArray() ?? [];
        return starts.Length > 0 && random.Next(2) == 0 ? Any(starts).Location : Any(Info.HexaTileMap!.hexaTileList).Location;
    }

    private CampaignStageInfo Info => DataManager.Need<CampaignData>().GetStageInfo(stage)!;

    /// <summary>
    /// Builds a new map on each read, with the tile states of the running save applied. Whoever
    /// compares tiles must keep one map, as CanMove does.
    /// </summary>
    private HexaTileMap Map => CampaignService.CloneHexaTileMapAndApplyTileStates(Info, running)!;

    private bool IsFree => running is { CampaignState: CampaignState.PlayerPhase } && !CampaignService.HasEncounter(running);

    /// <summary>A call, and whether the rules let it be.</summary>
    private (RequestPacket Request, bool IsAllowed) Next()
    {
        var team = Team();
        var tile = Tile(team);
        var unit = running?.EchelonInfos.GetValueOrDefault(team);
        // Values 9 to 12 have no case, and 0 and 8 fall through when their condition fails. They
        // all end in a move, which makes moves the most frequent call.
        switch (random.Next(13))
        {
            // True means that the test holds nothing against the server accepting the call, not
            // that it must be accepted.
            case 0 when running == null || random.Next(20) == 0:
                return (new CampaignEnterMainStageRequest { StageUniqueId = stage }, true);
            case 1 or 2:
                var isStart = deploying?.StrategyObjects.Values.Any(thing => thing.IsStart && thing.Location == tile) == true;
                // Counts the teams that would stay beside this one. A team on the chosen tile is
                // left out, as its place is taken over: with a limit of 2, one team elsewhere
                // still allows another.
                var others = deploying?.EchelonInfos.Values.Count(other => other.EntityId != team && other.Location != tile) ?? 0;
                // The client claims 99 actions and 99 mobility. The check after each accepted call
                // catches a count above the team's maximum.
                return (new CampaignDeployEchelonRequest
                {
                    StageUniqueId = stage,
                    DeployedEchelons = [new HexaUnit { EntityId = team, IsPlayer = true, Location = tile, ActionCount = 99,
                        Mobility = 99 }],
                }, isStart && team is 1 or 2 && isStart && others < Info.MaxEchelonCount);
            case 3:
                return (new CampaignConfirmMainStageRequest { StageUniqueId = stage }, true);
            case 4:
                return (new CampaignEndTurnRequest { StageUniqueId = stage }, running != null && !CampaignService.HasEncounter(running));
            case 5:
                return (new CampaignPortalRequest { StageUniqueId = stage, EchelonEntityId = team },
                    IsFree && unit != null && CampaignService.FindPortalExit(running, team) != null);
            case 6:
                var met = CampaignService.FindEncounter(running);
                // Enemy and team are each taken from the waiting fight half the time,
                // independently, so half-right pairs come up too.
                var enemy = met is (_, HexaUnit opponent) && random.Next(2) == 0 ? opponent.EntityId : 10001 + random.Next(5);
                team = met is (HexaUnit own, _) && random.Next(2) == 0 ? own.EntityId : team;
                // The team may just have changed, so its unit is looked up again for the verdict.
                unit = running?.EchelonInfos.GetValueOrDefault(team);
                return (new CampaignEnterTacticRequest { StageUniqueId = stage, EchelonIndex = team, EnemyIndex = enemy },
                    unit != null && running!.EnemyInfos.ContainsKey(enemy) && CampaignService.HasEncounter(running));
            case 7:
                // A summary needs a team that exists, so the number is held to 1 or 2 whatever was
                // drawn.
                var front = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!
                    .First(known => known.EchelonType == EchelonType.Adventure && known.EchelonNumber == Math.Clamp(team, 1, 2));
                return (new CampaignTacticResultRequest { Summary = StageTests.Fought(stage, front, random.Next(3) > 0) }, running != null);
            case 8 when random.Next(10) == 0:
                return (new CampaignRetreatRequest { StageUniqueId = stage }, running != null);
            default:
                return (new CampaignMapMoveRequest { StageUniqueId = stage, EchelonEntityId = team, DestPosition = tile },
                    CanMove(unit, tile));
        }
    }

    private bool CanMove(HexaUnit? unit, HexLocation tile)
    {
        if (!IsFree || unit == null)
            return false;
        var map = Map;
        if (map.FindTile(tile) is not HexaTile target || map.FindTile(unit.Location)?.Unit is not HexaUnit walker)
            return false;
        walker.BuildMovementMap(map);
        return walker.MovableTiles.Contains(target) && (unit.ActionCount > 0);
    }

    [Fact]
    public void No_call_goes_further_than_the_rules()
    {
        // Next reads the tables outside guest.Do, so they stay in use for the whole test.
        tables = guest.Server.Tables.Use();
        // Counts accepted calls by type. Next can build nine types and the end asks for nine, so a
        // server that refuses everything can't pass.
        var accepted = new Dictionary<string, int>();
        for (var i = 0; i < 10_000; i++)
        {
            // Entering costs action points; new ones from round 0 on keep entries possible.
            if (i % 500 == 0)
                guest.Give(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 500);
            if (i % 200 == 0)
                stage = Any(Stages);
            Look();
            var (request, isAllowed) = Next();
            var code = guest.Refusal(request);
            // Even a senseless request must be refused with a proper code.
            Assert.NotEqual(WebAPIErrorCode.InternalServerError, code);
            if (code != WebAPIErrorCode.None)
                continue;
            Assert.True(isAllowed, $"{i}: {JsonService.SerializePlainObject(request)} with {running?.CampaignState} {running?.CurrentTurn}");
            accepted[request.GetType().Name] = accepted.GetValueOrDefault(request.GetType().Name) + 1;
            Look();
            foreach (var team in (running?.EchelonInfos ?? []).Values)
                Assert.True(team.ActionCount >= 0 && team.ActionCount <= team.ActionCountMax
                    && Map.FindTile(team.Location)?.IsValidTile() == true);
        }
        // The random player has tried everything that there is.
        Assert.True(accepted.Count >= 9, string.Join(' ', accepted));
    }
}
