/*
 * Leads from a selected tile to the request that starts its battle. EnterConquestBattle finds the
 * unit, runs the checks in turn and packs the choice into a ConquestEntry, which the story, the
 * choice of team and the request then pass along. The steps are chained by callbacks, so the team
 * is chosen only when the story hands on, and the request goes out only when a team is confirmed
 * or fixed. RequestBattle picks the network task by the kind of enemy and by whether the map is
 * the main story's.
 */
namespace Zorv.Accounts;

// From a tile of the map into the battle for it.
public sealed partial class ConquestContentObject
{
    /// <summary>Each check that fails tells why. What the map shows is asked of its screen.</summary>
    public void EnterConquestBattle(UIBase myUI, UIBase? uiConquest, ConquestTile? selectedTileData, bool useConquestManageEchelon)
    {
        // The pattern also names the tile, its enemy and the unit's row for the steps below. A
        // missing screen, an empty selection, a tile without a conquest unit or a unit without a
        // row ends the entry silently.
        if (uiConquest == null || selectedTileData is not { Unit: ConquestUnit enemy } tile
            || !DataManager.Need<ConquestData>().TryGetUnitExcel(enemy.ConquestUnitId, out var unit))
            return;
        // This cast throws for a screen of another type, so callers must pass the conquest map or
        // null.
        var map = (UIConquest)uiConquest;
        var eventId = map.ConquestEventContentId;
        // The managed price needs both the flag and the popup for removing an erosion; from
        // another screen the flag still travels in the entry, but the cost is asked as unmanaged.
        // Cost comes before the end of the event, so a player who is short hears only about that.
        if (!CanPay(EntryCost(tile, unit, useConquestManageEchelon && myUI is UIPopup_Conquest_RemoveErosionUnit))
            || IsOver(eventId, myUI, uiConquest))
            return;
        // What the map shows is read here once, so the callbacks further on work with this choice
        // and not with what the map shows by then.
        var entry = new ConquestEntry(eventId, map.CurrentStageDifficulty, map.IsMainStory, tile, unit, useConquestManageEchelon);
        // The mailbox is looked at only once the inventory check returns true. The way forward
        // closes myUI itself before the story begins.
        if (ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(Leave))
            ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(() =>
            {
                Leave();
                PlayEntryStory(entry, () => ChooseTeam(entry));
            }, Leave);

        void Leave() => UIManager.Instance.Close(myUI);
    }

    private sealed record ConquestEntry(long EventContentId, StageDifficulty Difficulty, bool IsMainStory, ConquestTile Tile,
        ConquestUnitExcel Unit, bool UseManageEchelon);

    // Checks.

    public ParcelInfo EntryCost(ConquestTile tile, ConquestUnitExcel unit, bool isManaged) =>
        ConquestService.EntryCost(GetTileDB(tile.TileUniqueId), tile, unit, isManaged);

    /// <summary>Tells what is short, or where action points are sold.</summary>
    public static bool CanPay(ParcelInfo cost)
    {
        // Holding exactly the price is enough: 10 held against a cost of 10 passes, 9 doesn't.
        if (ZorvAccount.Instance.GetCurrentAssetCount(cost) >= cost.Amount)
            return true;
        if (cost.Key is { Type: ParcelType.Currency, Id: (long)CurrencyTypes.ActionPoint })
            UIShop_Popup_Ap.OpenApPopup();
        else
            MissingCost.Tell("UI_MESSAGE_NOT_ENOUGH_CURRENCY", cost);
        return false;
    }

    /// <summary>Then the player was told, and the screens make way for the event's own.</summary>
    public static bool IsOver(long eventId, UIBase myUI, UIBase uiConquest)
    {
        // An event without a season row counts as not over, and a season still runs at the very
        // moment of its CloseTime.
        if (DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
            season.EventContentId == eventId) is not EventContentSeasonInfo season || season.CloseTime >= ServerClock.Now)
            return false;
        // The screens close only when the popup's callback runs, while true goes back at once so
        // that the caller stops there.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("EventContent_Not_Open", () =>
        {
            UIManager.Instance.Close(myUI);
            UIManager.Instance.Close(uiConquest);
            new EventLobbyUIOpener(season).OpenUI();
            UIManager.CanInputLayer.ForceTouchOn();
        }));
        return true;
    }

    // On the way.

    /// <summary>Before the first battle with that unit. A rerun knows the stories of the first run.</summary>
    private static void PlayEntryStory(ConquestEntry entry, Action next)
    {
        // The record of told stories is kept under the first run's id; an event that has no
        // original uses its own.
        var eventId = DataManager.Need<EventContentData>().TryGetOriginalEventContentId(entry.EventContentId, out var original) ? original
            : entry.EventContentId;
        ScenarioTask.TellOnce(eventId, [entry.Unit.EnterScenarioGroupId], next, resumesMusic: false);
    }

    private void ChooseTeam(ConquestEntry entry)
    {
        var unit = entry.Unit;
        // A unit with a fixed team needs no formation screen: the request goes out at once with
        // team number 1 and nobody borrowed.
        if (UIFormation.IsSkipFormationUIByFixedEchelon(UIFormation.From.Conquest, unit.Id))
        {
            RequestBattle(entry, 1, null);
            HideOperator();
            return;
        }
        // Only a managed entry looks for the team that is stationed on this very tile; otherwise
        // this stays null and the ordinary formation opens.
        var stationed = entry.UseManageEchelon ? ConquestEchelonDBs?.Find(echelon => echelon.TileUniqueId == entry.Tile.TileUniqueId)
            : null;
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            // A stationed record without a team falls through to the ordinary formation. With one,
            // the request repeats the loan saved on the tile; in the other branch the loan is
            // worked out from the formation's assist when the player confirms, since it depends on
            // the team number chosen.
            if (stationed is { EchelonDB: EchelonDB team })
                formation.InitWithEchelonObject(new EchelonObject(team).WithAssist(stationed.AssistUseInfo), UIFormation.From.Conquest,
                    unit.Id, (_, number) => RequestBattle(entry, number, stationed.AssistUseInfo), unit.StageTopography, null, -1, false);
            else
                formation.Init(UIFormation.From.Conquest, unit.Id, (_, number) =>
                    RequestBattle(entry, number,
                        ZorvAccount.Instance.GetClanAssistUseInfo(formation.AssistCharacterObject.FirstOrDefault(), EchelonType.Conquest,
                            number)), unit.StageTopography, null, -1, false);
        }, static _ => HideOperator());

        // Does nothing if the operator's screen isn't there.
        static void HideOperator() => UIManager.Instance.Get<UIOperator>()?.HideAll();
    }

    /// <summary>Each kind of enemy has a call of its own. One that has gone meanwhile isn't fought.</summary>
    private void RequestBattle(ConquestEntry entry, int echelonNumber, ClanAssistUseInfo? lent)
    {
        // The guarded main story case must stand ahead of the plain one, which takes the same four
        // kinds. There is no default: an enemy of another kind, or one whose object no longer
        // lives on the tile, sends nothing.
        switch (entry.Unit.EnemyType)
        {
            case ConquestEnemyType.Normal or ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss or ConquestEnemyType.Challenge
                when entry.IsMainStory:
                Send(new ConquestMainStoryConquerWithBattleStartNetworkTask(), 0);
                break;
            case ConquestEnemyType.Normal or ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss or ConquestEnemyType.Challenge:
                Send(new ConquestConquerWithBattleStartNetworkTask(), 0);
                break;
            // Erosions and unexpected enemies are objects on the tile, so the request names the
            // object's id; ordinary units send 0 in its place.
            case ConquestEnemyType.IndividualErosion or ConquestEnemyType.MassErosion
                when FindAlive(ConquestEventObjectType.Erosion) is ConquestEventObjectDB erosion:
                Send(new ConquestErosionBattleStartNetworkTask { UseManageEchelon = entry.UseManageEchelon }, erosion.ConquestObjectDBId);
                break;
            case ConquestEnemyType.UnexpectedEvent when FindAlive(ConquestEventObjectType.UnexpectedEnemy) is ConquestEventObjectDB enemy:
                Send(new ConquestEventObjectBattleStartNetworkTask(), enemy.ConquestObjectDBId);
                break;
        }

        // Dead objects stay in the list, so type and tile alone could find one that was already
        // beaten.
        ConquestEventObjectDB? FindAlive(ConquestEventObjectType type) =>
            ConquestObjectDBs?.Find(found => found.ObjectType == type && found.IsAlive && found.TileUniqueId == entry.Tile.TileUniqueId);

        // The type arguments follow from the task passed in, which lets tasks with different
        // requests and responses share the same filling. Fields that only one task has, such as
        // UseManageEchelon, are set by the caller beforehand.
        void Send<TRequest, TResponse>(ConquestBattleStartTask<TRequest, TResponse> task,
            long objectId) where TRequest : RequestPacket where TResponse : ResponsePacket, new()
        {
            task.EventContentId = entry.EventContentId;
            task.TileUniqueId = entry.Tile.TileUniqueId;
            task.Difficulty = entry.Difficulty;
            task.ConquestObjectDBId = objectId;
            task.EchelonNumber = echelonNumber;
            task.ClanAssistUseInfo = lent;
            NetworkTaskManager.Request(task);
        }
    }
}
