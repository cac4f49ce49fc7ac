/*
 * Runs a play on a strategy map from placing the teams to the last reward, on a save that lives in
 * the caller's stage book. While teams are placed the save waits in `Deploying`; `Confirm` moves
 * it to `Entered`, where moves, portals, turns and fights work on it. Each of these fetches it
 * through `Running`, which refuses a play that is no longer valid, and builds the map anew from
 * stage and save. A fight takes two calls: `EnterFight` notes both sides in the book, and `Settle`
 * reads them back along with the battle's summary. Playing actions finish in `End`, which looks
 * for a record of the battle's end and either answers with the map or settles victory or defeat.
 */
namespace Zorv.LocalServer;

/// <summary>What a call about a strategy map brings back. Each family puts it into packets of its own.</summary>
internal sealed record MapAnswer(CampaignMainStageSaveDB Save)
{
    /// <summary>What lay under the team that moved, and what was in it.</summary>
    public Strategy? Touched { get; init; }
    /// <summary>
    /// Null unless a team arrived somewhere by `Move` or by a fight won in the player's turn; a
    /// change of places leaves it null.
    /// </summary>
    public List<ParcelInfo>? Parcels { get; init; }
    /// <summary>
    /// Set by `Settle` alone, and 0 there after a defeat.
    /// </summary>
    public long Rank { get; init; }
    public bool IsWin { get; init; }
    /// <summary>
    /// Null after a defeat, and also after the victory of a fixed team, whose students get no
    /// experience.
    /// </summary>
    public List<CharacterDB>? Grown { get; init; }

    /// <summary>Records of stories show nothing on the map: the client plays these.</summary>
    public List<long> Stories { get; init; } = [.. Save.DisplayInfos.Where(static info => info.Type == HexaDisplayType.PlayScenario)
        .Select(static info => info.Parameter)];
}

/// <summary>
/// A play on a strategy map, whether of the campaign, an event or the story. The books keep the true save. An answer is a copy from
/// before the action with the records of what came of it, so that the client can show one after the other.
/// </summary>
internal static class MapPlay
{
    private static GameError Refuse(WebAPIErrorCode code, string why) => new(code, why);

    // Before the first turn.

    /// <summary>Nothing is paid so far, and a play that was broken off stays as it is.</summary>
    public static MapAnswer Enter(ServerCall call, CampaignStageInfo stage)
    {
        var book = call.Change(Books.Stages);
        // `book.Objects` holds what earlier victories have recorded in `Win`, so a new save is
        // made with knowledge of them.
        var save = stage.HexaTileMap == null ? null : CampaignService.CreateStrategySave(call.Account, stage, call.Now, book.Objects);
        // The throw comes before the assignment, so a stage without a map leaves an earlier
        // `Deploying` untouched.
        book.Deploying = save ?? throw Refuse(WebAPIErrorCode.CampaignStageEnterFail, $"The stage {stage.UniqueId} has no map.");
        return new(save.Clone());
    }

    /// <summary>
    /// Null when nothing waits, or when what waits belongs to another stage or another content
    /// type: the stage's number alone isn't enough.
    /// </summary>
    private static CampaignMainStageSaveDB? FindDeploying(ServerCall call, CampaignStageInfo stage) =>
        call.Read(Books.Stages).Deploying as CampaignMainStageSaveDB is { } save && save.StageUniqueId == stage.UniqueId
            && save.ContentType == stage.ContentType ? save : null;

    private static CampaignMainStageSaveDB Deploying(ServerCall call, CampaignStageInfo stage)
    {
        // Asked for by `Change` although the result is dropped: the callers go on to alter the
        // save that the book holds.
        call.Change(Books.Stages);
        return FindDeploying(call, stage)
            ?? throw Refuse(WebAPIErrorCode.CampaignStageInvalidSaveData, $"No team waits at the stage {stage.UniqueId}.");
    }

    /// <summary>
    /// Only a team's number and its tile are believed. The team that stood there goes, unless the same call gives her another tile.
    /// </summary>
    public static MapAnswer Deploy(ServerCall call, CampaignStageInfo stage, List<HexaUnit>? units)
    {
        var save = Deploying(call, stage);
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        // Team number to tile. Two entries for one team fail at `TryAdd`; two teams on one tile
        // are caught further down.
        var placed = new Dictionary<long, HexLocation>();
        foreach (var unit in units ?? [])
            if (!placed.TryAdd(unit.EntityId, unit.Location))
                throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, $"The team {unit.EntityId} can't start twice.");
        // Every placement is checked before the first team is removed. The tile must be a start,
        // and a fixed team can't be moved; a number that isn't on the map yet is fine.
        foreach (var (number, place) in placed)
            if (map.FindTile(place)?.Strategy?.Type != StrategyObjectType.Start
                || save.EchelonInfos.GetValueOrDefault(number) is { IsFixedEchelon: true })
                throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, $"The team {number} can't start at {place}.");
        if (placed.Values.Distinct().Count() < placed.Count)
            throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, "Two teams can't start on one tile.");
        // Takes away the teams that move and those whose tile is taken. With team 1 on A and team
        // 2 on B, placing 1 on B removes both and only 1 comes back; placing 1 on B and 2 on A
        // makes them change places. `ToArray` settles the choice before anything is removed.
        foreach (var team in save.EchelonInfos.Values.Where(team => placed.ContainsKey(team.EntityId)
            || placed.ContainsValue(team.Location)).ToArray())
            save.EchelonInfos.Remove(team.EntityId);
        foreach (var (number, place) in placed)
        {
            // A fresh unit is built, so nothing else of what the client sent gets into the save.
            var unit = new HexaUnit { EntityId = number, IsPlayer = true, Location = place };
            SetUp(call, stage, save, unit);
            save.EchelonInfos.Add(number, unit);
        }
        // Counted after the replacement, so a team that only moves isn't counted twice: with a
        // limit of 2 and both on the map, moving one still gives 2. Fixed teams count too.
        return save.EchelonInfos.Count <= stage.MaxEchelonCount ? new(save.Clone())
            : throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, $"No more than {stage.MaxEchelonCount} teams start here.");
    }

    /// <summary>
    /// Fills a unit from the caller's own records. `Deploy` uses it when a team is placed, and
    /// `Start` again when the play begins.
    /// </summary>
    private static void SetUp(ServerCall call, CampaignStageInfo stage, CampaignMainStageSaveDB save, HexaUnit unit)
    {
        // A team may hold students and support units alike, so both books are joined. No
        // `UniqueId` may occur twice among them, since `ToDictionary` throws on a duplicate key.
        var students = call.Read(Books.Characters).Concat(call.Read(Books.SupportUnits)).ToList();
        CampaignService.InitializeHexaUnitProperties(save, unit, StageBattles.Team(call, StageService.GetEchelonType(stage), unit.EntityId),
            students, call.Read(Books.Equipment), students.ToDictionary(static student => student.UniqueId, static student =>
                (long)student.FavorRank),
            call.Read(Books.Weapons), call.Read(Books.Gears));
    }

    public static (MapAnswer Answer, List<EchelonDB> Teams) Withdraw(ServerCall call, CampaignStageInfo stage, List<long>? numbers)
    {
        var save = Deploying(call, stage);
        // Unknown numbers give null, which the pattern doesn't match, so they are passed over
        // without an error, as fixed teams are. The set is filled before the removal below; a lazy
        // query would no longer find the teams.
        var gone = (numbers ?? []).Where(number => save.EchelonInfos.GetValueOrDefault(number) is { IsFixedEchelon: false }).ToHashSet();
        foreach (var number in gone)
            save.EchelonInfos.Remove(number);
        var type = StageService.GetEchelonType(stage);
        // The team records are matched by type as well, because different types can use the same
        // team numbers.
        return (new(save.Clone()), call.Read(Books.Echelons).FindAll(team => team.EchelonType == type
            && gone.Contains(team.EchelonNumber)));
    }

    /// <summary>One call for three things: teams stand ready, and it begins; it goes on where it was; or teams are placed anew.</summary>
    public static MapAnswer Confirm(ServerCall call, CampaignStageInfo stage, Action checkOpen)
    {
        // Asked first, so placed teams win over a play that is still running. A waiting save
        // without any team falls through to the cases below.
        if (FindDeploying(call, stage) is { EchelonInfos.Count: > 0 } ready)
        {
            // A play that merely goes on isn't asked whether the stage is open; only a beginning
            // or a new placing is.
            checkOpen();
            return Start(call, stage, ready);
        }
        if (FindRunning(call, stage) is CampaignMainStageSaveDB running)
            return new(running.Clone());
        // Its map has changed since, or its time is over.
        if (call.Read(Books.Stages).Entered is CampaignMainStageSaveDB stale && stale.StageUniqueId == stage.UniqueId)
            throw Refuse(WebAPIErrorCode.CampaignStageInvalidSaveData, "That play is over.");
        checkOpen();
        return Enter(call, stage);
    }

    private static MapAnswer Start(ServerCall call, CampaignStageInfo stage, CampaignMainStageSaveDB save)
    {
        // Whatever was entered before is given up before the new save takes its place in
        // `Entered`.
        StageBattles.GiveUp(call);
        var book = call.Change(Books.Stages);
        book.Deploying = null;
        // Writes the fee into the save, from which it is paid on the next line. `Win` reads it
        // there again for the account's experience.
        ContentSaveDBService.SetContentSaveDBEntranceFeeAndCreateTime(call.Ledger.Account, save, null, stage.UniqueId, call.Now);
        call.Ledger.Pay(save.StageEntranceFee);
        // Fixed teams aren't made of the caller's records, so they are neither set up again nor
        // listed among the entered ones.
        var own = save.EchelonInfos.Values.Where(static team => !team.IsFixedEchelon).ToArray();
        var type = StageService.GetEchelonType(stage);
        foreach (var unit in own)
        {
            // The team may have changed since it was placed.
            unit.HpInfos = null;
            SetUp(call, stage, save, unit);
        }
        var teams = own.Select(unit => StageBattles.Team(call, type, unit.EntityId)).ToArray();
        // One list of students for each team, while the supporters below go into a single list
        // without the empty slots, which are 0.
        book.EnteredTeams = [.. teams.Select(static team => team.BattleCharacterServerIds)];
        book.EnteredSupporters = [.. teams.SelectMany(static team => team.SupportSlotServerIds).Where(static id => id != 0)];
        book.Entered = save;
        // Remembered so that `FindRunning` can tell when the stage's map is no longer the one this
        // play began on.
        book.EnteredMap = stage.HexaTileMap!.Fingerprint;
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        // Collected before the phase advances, since these stories belong to the beginning.
        var told = CampaignService.GetStartScenarioIds(map, save);
        foreach (var unit in save.EchelonInfos.Values)
            CampaignService.ClearFogOfWar(stage, map, save, null, unit, HexLocation.Invalid);
        CampaignService.AdvancePhase(stage, map, save, out var shown);
        var answer = End(call, stage, save, shown!, false);
        // `with` copies the answer without running its initializers again, so the list is put
        // together by hand: 5 told at the start and 7 from the records give 5, 7.
        return answer with { Stories = [.. told, .. answer.Stories] };
    }

    // Playing.

    private static CampaignMainStageSaveDB? FindRunning(ServerCall call, CampaignStageInfo stage)
    {
        var book = call.Read(Books.Stages);
        // All must hold: same stage, same content type, still open, and an unchanged map.
        // Otherwise the play counts as not running, and `Confirm` tells that apart from one that
        // never was.
        return book.Entered is CampaignMainStageSaveDB save && save.StageUniqueId == stage.UniqueId && save.ContentType == stage.ContentType
            && StageBattles.IsOpen(call, save) && stage.HexaTileMap?.Fingerprint == book.EnteredMap ? save : null;
    }

    private static CampaignMainStageSaveDB Running(ServerCall call, CampaignStageInfo stage)
    {
        // As in `Deploying`, the book is marked as changed because the callers alter the save in
        // it.
        call.Change(Books.Stages);
        return FindRunning(call, stage)
            ?? throw Refuse(WebAPIErrorCode.CampaignStageInvalidSaveData, $"The stage {stage.UniqueId} isn't being played.");
    }

    private static HexaUnit Team(CampaignMainStageSaveDB save, long number)
    {
        // A fight that is still open blocks every team, not just the one that stands in it.
        if (save.CampaignState != CampaignState.PlayerPhase || CampaignService.IsEngaged(save))
            throw Refuse(WebAPIErrorCode.CampaignStageNotPlayerTurn, "It isn't the player's turn.");
        return save.EchelonInfos.GetValueOrDefault(number)
            ?? throw Refuse(WebAPIErrorCode.CampaignStageEchelonNotFound, $"The team {number} isn't on the map.");
    }

    /// <summary>A team of one's own makes room: they change places, which costs nothing.</summary>
    public static MapAnswer Move(ServerCall call, CampaignStageInfo stage, long number, HexLocation destination)
    {
        var save = Running(call, stage);
        var unit = Team(save, number);
        // Asked before the change of places is considered, so a team without an action left can't
        // swap either.
        if (unit.ActionCount < 1)
            throw Refuse(WebAPIErrorCode.CampaignStageActionCountZero, $"The team {number} has moved already.");
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        // `SkipLast` leaves out the destination: an enemy may stand there, which leads to a fight,
        // but not on the way. Going through B to C is refused with an enemy on B and allowed with
        // one on C. The reach is tested first, since the path is then taken as not null.
        if (unit.Location == destination || !CampaignService.CanMoveHexaUnit(map, unit, destination)
            || map.GetPathFromMovementMap(unit, map.FindTile(destination)!)!.SkipLast(1).Any(tile => map.IsThereEnemyUnit(unit, tile)))
            throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, $"The team {number} can't come to {destination}.");
        // Copied before the team moves, so the client still has the old place to start the
        // movement from.
        var shown = save.Clone();
        if (CampaignService.IsPositionSwap(save, unit, destination, out var other))
        {
            CampaignService.SwapHexaUnitPosition(unit, other, map, save, shown);
            return End(call, stage, save, shown, false);
        }
        CampaignService.MoveHexaUnit(unit, stage, map, save, shown, destination, out var touched, out var parcels);
        return End(call, stage, save, shown, false) with { Touched = touched, Parcels = parcels };
    }

    public static MapAnswer Portal(ServerCall call, CampaignStageInfo stage, long number)
    {
        var save = Running(call, stage);
        var unit = Team(save, number);
        // The exit is looked up in the save; the client names only the team, never where it comes
        // out.
        if (CampaignService.FindPortalExit(save, number) is not Strategy exit)
            throw Refuse(WebAPIErrorCode.CampaignStageDataInvalid, $"No portal takes the team {number}.");
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        CampaignService.MoveHexaUnitByPortal(unit, stage, map, save, out var shown, exit.Location);
        return End(call, stage, save, shown!, false);
    }

    /// <summary>Of the player's turn, and of the enemies' when all their moves were shown.</summary>
    public static MapAnswer EndTurn(ServerCall call, CampaignStageInfo stage)
    {
        var save = Running(call, stage);
        // A fight on a shared tile blocks both phases. In the enemies' phase a meeting that is
        // still to come blocks it as well.
        if (CampaignService.IsEngaged(save) || (save.CampaignState == CampaignState.EnemyPhase && CampaignService.HasEncounter(save)))
            throw Refuse(WebAPIErrorCode.CampaignStageNotPlayerTurn, "Somebody has to fight first.");
        CampaignService.AdvancePhase(stage, CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save), save, out var shown);
        // The last turn may be played out: with a limit of 10, the defeat comes when the phase
        // moves on to turn 11. A play that has just ended otherwise keeps its result.
        if (save.CurrentTurn > stage.MaxTurn && !save.IsCampaignEnd())
            Lose(save, shown!);
        call.Ledger.TellPurse();
        return End(call, stage, save, shown!, false);
    }

    /// <summary>
    /// Only adds the record. The defeat is settled when `End` finds it in `shown`.
    /// </summary>
    private static void Lose(CampaignMainStageSaveDB save, CampaignMainStageSaveDB shown) =>
        CampaignService.AddDisplayInfo(save, shown, HexaDisplayType.EndBattle, 0, 0, HexLocation.Zero, (long)CampaignEndBattle.Lose);

    // Fighting.

    /// <summary>Both stand on one tile, or the enemy comes there.</summary>
    public static void EnterFight(ServerCall call, CampaignStageInfo stage, long number, long enemyId)
    {
        var save = Running(call, stage);
        // Different tiles are enough when the enemy's planned move leads to the team's tile. Its
        // movement is carried out later, in `Settle`.
        if (save.EchelonInfos.GetValueOrDefault(number) is not HexaUnit team
            || save.EnemyInfos.GetValueOrDefault(enemyId) is not HexaUnit enemy
            || (team.Location != enemy.Location && CampaignService.FindMoveInfo(save, enemyId)?.Location != team.Location))
            throw Refuse(WebAPIErrorCode.CampaignStageLocationCanNotEngage, $"The team {number} doesn't meet the enemy {enemyId}.");
        var book = call.Change(Books.Stages);
        book.FightingTeam = number;
        book.FightingEnemy = enemyId;
    }

    /// <summary>Health and cards go on to the next fight. What can't be told can't have been won.</summary>
    public static MapAnswer Settle(ServerCall call, CampaignStageInfo stage, BattleSummary? summary, SkillCardHand? hand)
    {
        var save = Running(call, stage);
        var book = call.Change(Books.Stages);
        if (save.EchelonInfos.GetValueOrDefault(book.FightingTeam) is not HexaUnit team
            || save.EnemyInfos.GetValueOrDefault(book.FightingEnemy) is not HexaUnit enemy)
            throw Refuse(WebAPIErrorCode.CampaignStageInvalidSaveData, "No such battle was entered.");
        // Cleared once both sides are fetched, so that the same fight isn't settled again: a
        // repeated call looks for team 0.
        book.FightingTeam = 0;
        // A missing summary has nothing to check and counts as a defeat.
        if (summary != null)
            Check(summary, stage, team);
        var isWin = summary is { IsPlayerWin: true };
        var map = CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save)!;
        // Kept now, because the steps below may change the state and still need to know whose turn
        // the fight belonged to.
        var wasOwnTurn = save.CampaignState == CampaignState.PlayerPhase;
        // In the enemies' phase the enemy was only on its way, so it is put on its tile before the
        // outcome is worked out.
        if (!wasOwnTurn)
            CampaignService.ApplyAIMovementAndClearAIDestination(map, save, null, enemy);
        var rank = 0L;
        List<CharacterDB>? grown = null;
        if (isWin)
        {
            rank = CampaignService.CalcTacticRank(stage.ContentType, summary!);
            // Only those who fought are updated; the others keep their health. The client's value
            // is held between 0 and full.
            foreach (var fighter in summary!.Group01Summary!.Heroes)
                team.HpInfos![fighter.ServerId] = Math.Clamp(fighter.HPRateAfter, 0, BasisPoint.Multiplier);
            team.SkillCardHand = hand;
            save.EnemyClearCount++;
            // Only rank 3 counts here. `Win` compares the sum with the best one in the history.
            save.TacticRankSCount += rank == 3 ? 1 : 0;
            save.RemoveUnit(enemy.EntityId);
            if (!team.IsFixedEchelon)
                grown = StageBattles.GiveStudentsExp(call, summary, stage.TacticRewardExp);
            StageBattles.CountVictory(call, summary);
        }
        else
        {
            // The students are noted before the team leaves the map, as its unit is gone from the
            // save afterwards.
            save.WithdrawInfos[team.EntityId] = [.. team.HpInfos!.Keys];
            save.RemoveUnit(team.EntityId);
        }
        // Taken after the loser is gone but before anything that follows from it, which reaches
        // the copy as records.
        var shown = save.Clone();
        Strategy? touched = null;
        List<ParcelInfo>? parcels = null;
        // The map was built before the fight, so the units are brought up to date before
        // conditions are tested on it.
        CampaignService.UpdateHexLocationFromSaveDBToHexTileMap(map, save);
        // Losing a team ends the play only when it was the last one. After a victory in the
        // player's turn the team arrives on the tile it fought for; in the other cases nobody
        // arrives, and only the map's conditions are looked at.
        if (!isWin && save.EchelonInfos.Count == 0)
            Lose(save, shown);
        else if (isWin && wasOwnTurn)
            CampaignService.Arrive(team, map, save, shown, out touched, out parcels);
        else
            CampaignService.CheckHexaTileMapConditionAndCommand(map, save, shown);
        // After a fight in the enemies' phase the next moves have to be decided, unless the play
        // is over.
        if (!wasOwnTurn && !save.IsCampaignEnd())
            CampaignService.DecideAIDestination(stage, save, shown, enemy.EntityId);
        return End(call, stage, save, shown, true) with { Touched = touched, Parcels = parcels, Rank = rank, IsWin = isWin, Grown = grown };
    }

    /// <summary>Students without health stay out, so any of the others may have fought.</summary>
    private static void Check(BattleSummary summary, CampaignStageInfo stage, HexaUnit team)
    {
        const WebAPIErrorCode Refusal = WebAPIErrorCode.CampaignStageTacticWinnerInvalid;
        StageBattles.Check(summary, stage.BattleDuration, [], Refusal);
        var fighters = summary.Group01Summary?.Heroes.Select(static hero => hero.ServerId).ToArray() ?? [];
        // A student who isn't in the team has no entry and so counts as 0, which fails just like
        // one without health. The comparison of counts refuses a student who is named twice.
        if (summary.StageId != stage.UniqueId || fighters.Distinct().Count() != fighters.Length
            || !Array.TrueForAll(fighters, id => team.HpInfos?.GetValueOrDefault(id) > 0))
            throw Refuse(Refusal, "Another team was sent there.");
    }

    // Leaving.

    /// <summary>What comes back of the fee is told by the answer itself.</summary>
    public static void Retreat(ServerCall call, CampaignStageInfo stage)
    {
        // Called for its refusal only: there must be a running play to leave.
        Running(call, stage);
        StageBattles.GiveUp(call);
    }

    public static MapAnswer Restart(ServerCall call, CampaignStageInfo stage)
    {
        // The old play has to be given up first. `Enter` then makes a save without the old
        // progress, and the play waits for `Confirm` again.
        Retreat(call, stage);
        return Enter(call, stage);
    }

    /// <summary>
    /// Stores what is left, or settles the end. Its record comes first after a fight, where the victory's screen looks for it, else last:
    /// the map shows everything before it.
    /// </summary>
    private static MapAnswer End(ServerCall call, CampaignStageInfo stage, CampaignMainStageSaveDB save, CampaignMainStageSaveDB shown,
        bool isAfterFight)
    {
        // Health isn't told by records.
        foreach (var (number, team) in shown.EchelonInfos)
            if (save.EchelonInfos.GetValueOrDefault(number)?.HpInfos is { } health)
                team.HpInfos = new(health);
        // The end is known only by this record, whether a condition of the map or `Lose` has put
        // it there. Without one the play goes on and the save stays in the book.
        if (shown.DisplayInfos.Find(static info => info.Type == HexaDisplayType.EndBattle) is not HexaDisplayInfo end)
        {
            // A dictionary fills its holes, which a stored one doesn't have: the order decides the turns.
            save.EnemyInfos = new(save.EnemyInfos);
            // With 1, 2 and 3 stored and 2 removed, a new 4 would take the hole and be listed as
            // 1, 4, 3; after the copy it is 1, 3, 4.
            save.StrategyObjects = new(save.StrategyObjects);
            return new(shown);
        }
        shown.DisplayInfos.Remove(end);
        // `Count` is read after the removal, so it is the position behind the last record.
        shown.DisplayInfos.Insert(isAfterFight ? 0 : shown.DisplayInfos.Count, end);
        var isWin = end.Parameter == (long)CampaignEndBattle.Win;
        end.StageRewardInfo = isWin ? Win(call, stage, save) : new();
        // A victory only clears the place, while a defeat goes through `GiveUp`, as a retreat
        // does.
        if (isWin)
            call.Change(Books.Stages).Entered = null;
        else
            StageBattles.GiveUp(call);
        // Read last, so that it holds what the victory or the giving up has changed; null when
        // nothing did.
        end.StageRewardInfo.ParcelResultDB = call.Ledger.Result;
        return new(shown);
    }

    private static StrategyClearRewardInfo Win(ServerCall call, CampaignStageInfo stage, CampaignMainStageSaveDB save)
    {
        // A map of the story has no history, stars or rewards here: the victory is only noted in
        // its book.
        if (stage.ContentType == ContentType.StoryStrategyStage)
        {
            call.Change(Books.Stories).WonMap = stage.UniqueId;
            return new();
        }
        if (stage is EventContentStageInfo ofEvent)
            return EventStageCalls.WinMap(call, ofEvent, save);
        var history = CampaignCalls.HistoryOf(call, stage);
        var (isCleared, hasRanks, isInTurns) = CampaignService.CalcStrategyStarCount(stage, save, true);
        // Read before the flags change and the stage is cleared, to notice below whether the
        // stars' reward came with this very victory.
        var hadStars = history.StarRewardReceive != null;
        // Stars add up over plays: the first and second from one victory and the third from a
        // later one make all three.
        history.Star1Flag |= isCleared;
        history.Star2Flag |= hasRanks;
        history.Star3Flag |= isInTurns;
        history.TacticClearCountWithRankSRecord = Math.Max(history.TacticClearCountWithRankSRecord, save.TacticRankSCount);
        CampaignCalls.CountStars(call);
        var reward = new StrategyClearRewardInfo
        {
            FirstClearReward = CampaignCalls.Clear(call, stage, history, save.CurrentTurn) ?? [],
            CampaignStageHistoryDB = history,
        };
        // Told only when the mark went from empty to set just now, so later victories don't show
        // it again.
        if (!hadStars && history.StarRewardReceive != null)
            reward.ThreeStarReward = [.. CampaignCalls.Rewards(stage, RewardTag.ThreeStar)];
        // What was found in boxes on the way is kept in the save and given here, so only a victory
        // brings it.
        foreach (var (box, parcels) in save.StrategyObjectRewards)
            reward.StrategyObjectRewards![box] = call.Ledger.Give(parcels);
        var objects = call.Change(Books.Stages).Objects;
        // Objects that are known already are left out, so winning again doesn't record them twice.
        foreach (var id in save.StrategyObjectHistory.Where(id => !objects.Exists(known => known.StrategyObjectId == id)).ToArray())
            objects.Add(new() { AccountId = call.Account, StrategyObjectId = id });
        StageBattles.GiveAccountExp(call, save.StageEntranceFee, 1);
        call.Did(MissionCompleteConditionType.Reset_CompleteCampaignStageMinimumTurn, save.CurrentTurn, stage.UniqueId);
        return reward;
    }

    // Healing for money.

    public static (MapAnswer Answer, DailyResetCountDB Counts) Heal(ServerCall call, CampaignStageInfo stage, long number, long student)
    {
        var save = Running(call, stage);
        if (!CampaignService.CanStarategyMapHeal(save, number, student))
            throw Refuse(WebAPIErrorCode.CampaignStageHealNotAcceptable, $"The student {student} doesn't need it.");
        var counters = call.Change(Books.Counters);
        var counter = counters.Find(static known => known.ResetableContentId.Type == ResetContentType.StarategyMapHeal);
        // The first heal creates the counter, so a missing one means that none was ever sold.
        if (counter == null)
            counters.Add(counter = new() { ResetableContentId = new(ResetContentType.StarategyMapHeal, 0) });
        // The count starts again at 0 on a new day. This must come before the price is asked,
        // which depends on it.
        if (!TimeService.IsSameDay(counter.LastUpdateTime, call.Now))
            counter.ContentValue = 0;
        // The price follows from the heals sold before this one: after two today it is asked for
        // 2, and 3 is stored below. No price means that the limit is reached.
        call.Ledger.Pay(CampaignService.StarategyMapHealCost(counter.ContentValue)
            ?? throw Refuse(WebAPIErrorCode.CampaignStageHealLimit, "No more heals are sold today."));
        counter.ContentValue++;
        counter.LastUpdateTime = call.Now;
        // Full health, set only after the payment went through, since `Pay` throws when the money
        // is missing.
        save.EchelonInfos[number].HpInfos![student] = BasisPoint.Multiplier;
        call.Ledger.TellPurse();
        return (new(save.Clone()), HealsOfToday(call));
    }

    public static DailyResetCountDB HealsOfToday(ServerCall call)
    {
        var counts = new DailyResetCountDB(call.Account);
        // A count from an earlier day is left out rather than reset, so asking changes nothing in
        // the books.
        if (call.Read(Books.Counters).Find(static known => known.ResetableContentId.Type == ResetContentType.StarategyMapHeal) is
            { } counter
            && TimeService.IsSameDay(counter.LastUpdateTime, call.Now))
            counts.ResetCount[ResetContentType.StarategyMapHeal] = counter.ContentValue;
        return counts;
    }
}
