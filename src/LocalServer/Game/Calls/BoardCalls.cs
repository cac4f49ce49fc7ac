/*
 * Runs the board game of an event: laying out the map, walking, encounters, items, revival and the
 * step to the next map. Sync creates the board, and the other calls fetch it through Board, which
 * throws if there is none. Board also ties the board's events to the ledger of the current call,
 * so rules that charge or reward while they run reach the right purse. An encounter started by
 * Move is answered through Choose, in as many inputs as it needs, and ends in Dispose; the box
 * that ends a map goes through ClearThema instead.
 */
namespace Zorv.LocalServer;

/// <summary>
/// The dice journey. The client names steps, choices and slots; the board's own rules, run here, say what becomes of them. What an
/// encounter
/// takes and gives goes through the ledger in the same call, so that a purse that can't pay leaves the board as it was.
/// </summary>
internal static class BoardCalls
{
    public static void Register(GameServer server)
    {
        server.On<MiniGameTableBoardSyncRequest, MiniGameTableBoardSyncResponse>(Sync);
        server.On<MiniGameTableBoardMoveRequest, MiniGameTableBoardMoveResponse>(Move);
        server.On<MiniGameTableBoardEncounterInputRequest, MiniGameTableBoardEncounterInputResponse>(Choose);
        server.On<MiniGameTableBoardClearThemaRequest, MiniGameTableBoardClearThemaResponse>(ClearThema);
        server.On<MiniGameTableBoardUseItemRequest, MiniGameTableBoardUseItemResponse>(UseItem);
        server.On<MiniGameTableBoardResurrectRequest, MiniGameTableBoardResurrectResponse>(Resurrect);
    }

    /// <summary>
    /// Called for its check alone; the season it finds is dropped.
    /// </summary>
    private static void RequireSeason(ServerCall call, long eventId) =>
        Arcade.Season(call, EventContentType.MiniGameTBG, eventId, WebAPIErrorCode.MiniGameTableBoardInvalidSeason);

    /// <summary>
    /// Fetches the board for a change, so calls that only read shouldn't come through here.
    /// </summary>
    private static TBGBoardSaveDB Board(ServerCall call, long eventId)
    {
        RequireSeason(call, eventId);
        var board = Arcade.Change(call).Boards.GetValueOrDefault(eventId)
            ?? throw new GameError(WebAPIErrorCode.MiniGameTableBoardSaveNotExist, $"The board of event {eventId} wasn't begun.");
        // A new handler replaces the old one in each call, because the lambdas hold on to this
        // call's ledger. It must be in place before any rule runs that may charge or reward.
        board.EventHandler = new()
        {
            onPayCostRequired = cost => call.Ledger.Pay(cost),
            // A flight from an enemy gives back what was paid, past the purse's usual limit; all else is a reward.
            onReceiveRewardAsParcel = parcels =>
            {
                // The encounter is looked at when the reward arrives, not when the handler is
                // made, so one begun later in the call counts.
                if (board.Encounter is TBGBattleEncounterDB)
                    call.Ledger.Refund(parcels);
                else
                    call.Ledger.Give(parcels);
            },
        };
        return board;
    }

    /// <summary>
    /// Lays out a board only when the event has none; a repeated request returns the stored one
    /// with its progress and draws no new map.
    /// </summary>
    private static MiniGameTableBoardSyncResponse Sync(ServerCall call, MiniGameTableBoardSyncRequest request)
    {
        RequireSeason(call, request.EventContentId);
        if (!Arcade.Read(call).Boards.TryGetValue(request.EventContentId, out var board))
        {
            board = TBGBoardSaveDB.CreateNewBoard(call.Random, call.Account, request.EventContentId)
                ?? throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidData, "The first map can't be laid out.");
            Arcade.Change(call).Boards.Add(request.EventContentId, board);
        }
        return new() { SaveDB = board };
    }

    /// <summary>Step by step, up to the first encounter.</summary>
    private static MiniGameTableBoardMoveResponse Move(ServerCall call, MiniGameTableBoardMoveRequest request)
    {
        var board = Board(call, request.EventContentId);
        // A walk can't name more steps than the map has tiles: on a map of 30 tiles, 31 steps are
        // refused before the first is taken.
        if (board.Player.IsDead || board.HasActiveEncounter || request.Steps is not { Count: > 0 } steps
            || steps.Count > board.CurrentMap?.MapData?.Tiles.Count)
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardPlayerCannotMove, "Nobody can go there now.");
        foreach (var step in steps)
        {
            board.TryMovePlayerByTile(call.Random, step, out var encounter, out var error);
            // One bad step fails the whole request, even if the steps before it were good.
            if (error != null)
                throw new GameError(WebAPIErrorCode.MiniGameTableBoardPlayerCannotMove, error);
            // The remaining steps are dropped: of five steps with an encounter at the third, the
            // last two aren't walked. The answer shows where the player really stands.
            if (encounter != null)
                break;
        }
        return new() { PlayerDB = board.Player, EncounterDB = board.Encounter };
    }

    private static MiniGameTableBoardEncounterInputResponse Choose(ServerCall call, MiniGameTableBoardEncounterInputRequest request)
    {
        var board = Board(call, request.EventContentId);
        if (board.Encounter is not { EncounterState: TBGEncounterState.Active } encounter)
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardNoActiveEncounter, "Nothing waits for a choice.");
        // The client has to name both the object and the stage it saw. A choice sent twice is thus
        // refused once the first has moved the encounter to another stage.
        if (encounter.InvokerServerId != request.ObjectServerId || encounter.EncounterStageCode != request.EncounterStage)
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidEncounterRequest, "The encounter stands elsewhere.");
        var answer = new MiniGameTableBoardEncounterInputResponse { SaveDB = board };
        // These callbacks write into the answer while ProcessInput runs, so they have to be set
        // before it. Without a roll or an item, their fields keep their defaults.
        board.EventHandler.onPlayerDiceRolled = (dices, result) =>
        {
            answer.PlayerDiceResult = [.. dices];
            answer.PlayerDicePlayResult = result;
        };
        board.EventHandler.onReceiveRewardAsTBGItem = (item, slot) =>
        {
            answer.EncounterRewardItemId = item;
            answer.EncounterRewardItemSlot = slot;
        };
        // Kept from before the input, as a change of dice raises no item event here and shows only
        // by comparison.
        var dice = board.Player.DiceId;
        if (!encounter.ProcessInput(call.Random, board, request.SelectedIndex, out var error))
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardProcessEncounterFailed, error ?? "");
        // Other dice lie in no slot.
        if (board.Player.DiceId != dice)
            answer.EncounterRewardItemId = board.Player.DiceId;
        // In other states the encounter stays on the board and waits for the next input.
        if (encounter.EncounterState == TBGEncounterState.Disposing)
            Dispose(call, board);
        // Read after Dispose, so the answer shows what is left and not the encounter that has just
        // ended.
        answer.EncounterDB = board.Encounter;
        return answer;
    }

    /// <summary>Points spent teach as they do in stages, but for what a flight gave back.</summary>
    private static void Dispose(ServerCall call, TBGBoardSaveDB board)
    {
        // Experience is given for the fee of the object that began the encounter, if it has one.
        // This comes before DisposeEncounter because it needs the encounter and its object on the
        // map.
        if (board.Encounter is { ShouldDecreaseItemEffectCounter: true } encounter
            && encounter is not TBGBattleEncounterDB { Stage: TBGBattleEncounterDB.TBGBattleEncounterStage.ExitRunAway }
            && board.CurrentMap!.Objects.GetValueOrDefault(encounter.InvokerServerId)?.ObjectInfo?.Cost is ParcelInfo fee)
            StageBattles.GiveAccountExp(call, [fee], 1);
        board.DisposeEncounter();
    }

    private static MiniGameTableBoardClearThemaResponse ClearThema(ServerCall call, MiniGameTableBoardClearThemaRequest request)
    {
        var board = Board(call, request.EventContentId);
        // ClearThema is asked only of a treasure box, and its refusal ends the call before
        // anything is disposed.
        if (board.Encounter is not TBGTreasureBoxEncounterDB box || !box.ClearThema())
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidClearThemaRequest, "Only the real box ends a map.");
        // The old map's encounter is closed before the next map is entered.
        Dispose(call, board);
        return board.TryEnterNextThema(call.Random) ? new() { SaveDB = board }
            : throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidData, "The next map can't be laid out.");
    }

    private static MiniGameTableBoardUseItemResponse UseItem(ServerCall call, MiniGameTableBoardUseItemRequest request)
    {
        var player = Board(call, request.EventContentId).Player;
        // Slot and item must agree. A slot out of range gives null and is refused like an empty
        // one.
        if (player.Items.ElementAtOrDefault(request.ItemSlotIndex) is not TBGItemDB item || item.UniqueId != request.UsedItemId)
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardItemNotExist, "That isn't carried there.");
        // TryUseItem stands last because it acts: it runs only for a living player and one of the
        // four kinds of item that may be used from here.
        if (player.IsDead || !DataManager.Need<MiniGameTableBoardData>().TryGetItemInfo(item.UniqueId, out var info)
            || info.ItemType is not (TBGItemType.Heal or TBGItemType.HealExpansion or TBGItemType.Defence or TBGItemType.Guide)
            || !player.TryUseItem(item))
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidItemUse, "It can't be used now.");
        return new() { PlayerDB = player };
    }

    private static MiniGameTableBoardResurrectResponse Resurrect(ServerCall call, MiniGameTableBoardResurrectRequest request)
    {
        var board = Board(call, request.EventContentId);
        if (!board.Player.IsDead)
            throw new GameError(WebAPIErrorCode.MiniGameTableBoardInvalidResurrectRequest, "Everybody stands.");
        var cost = board.SeasonInfo!.EchelonRevivalCost;
        // Paid before the player rises, and counted for experience like a fee.
        call.Ledger.Pay([cost]);
        StageBattles.GiveAccountExp(call, [cost], 1);
        // Revival restores all hit points and also adds the dice modifier for a revived ally.
        board.Player.HitPoint = board.Player.MaxHitPoint;
        board.Player.AddDiceProbModifier(TBGProbModifyCondition.AllyRevive);
        return new() { PlayerDB = board.Player };
    }
}
