/*
 * Runs a board game on hexagonal maps and holds its whole state for one player. A board is created
 * with its first theme; moves then lead the piece over the current map, start encounters and
 * charge fees, and the next theme follows once the encounter is disposed of. Payments and rewards
 * leave through the event handler, while the fees are also summed here to find the cheapest clear
 * of a theme. Maps and piece need to be bound to the board again whenever they are replaced or
 * read from storage.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>What one clear of a theme has cost at least, parcel by parcel.</summary>
public class TBGThemaClearRecord
{
    public int ThemaIndex;
    /// <summary>
    /// Holds one entry for each parcel key, with the lowest sum paid so far.
    /// </summary>
    public List<ParcelInfo> SweepCosts = [];
}

/// <summary>
/// The whole board of a player: rounds of themes, each with a map and perhaps a hidden one, the piece, and what it has met. The rules that
/// change it belong to it. The server plays by them; the client only shows what the answers bring.
/// </summary>
public class TBGBoardSaveDB
{
    /// <summary>
    /// Filled at the first successful lookup and kept from then on, so a later change of the event
    /// id would not be noticed. A failed lookup is tried again at the next read.
    /// </summary>
    private TBGSeasonInfo? season;

    /// <summary>
    /// Callbacks may be left null: the rules still run and change the board, but then nobody is
    /// told to charge or to give anything.
    /// </summary>
    public sealed class TBGEventHandler
    {
        public Action<int[], TBGDiceRollResult>? onPlayerDiceRolled;
        public Action<List<ParcelInfo>>? onPayCostRequired;
        public Action<List<ParcelInfo>>? onReceiveRewardAsParcel;

        /// <summary>The item, and the slot it went into: -1 when all were full.</summary>
        public Action<long, int>? onReceiveRewardAsTBGItem;
        public Action? onPortalUsed;
    }

    /// <summary>
    /// Not stored, so a board that was just read has an empty handler; attach the callbacks before
    /// playing on it.
    /// </summary>
    [JsonIgnore] public TBGEventHandler EventHandler { get; set; } = new();
    [JsonProperty("aid")] public long AccountId { get; set; }
    [JsonProperty("ecid")] public long EventContentId { get; set; }

    /// <summary>Counts how often the themes have begun anew.</summary>
    [JsonProperty("rnd")] public int Round { get; set; }
    [JsonProperty("idx")] public int ThemaIndex { get; set; }
    [JsonProperty("map_type")] public TBGThemaType CurrentThemaMapType { get; set; }
    [JsonProperty("map_main")] public TBGHexaMapDB? MainMap { get; set; }
    [JsonProperty("map_hidden")] public TBGHexaMapDB? HiddenMap { get; set; }
    [JsonProperty("usr")] public TBGPlayerDB Player { get; set; } = new();
    [JsonProperty("enc")] public TBGEncounterDB? Encounter { get; set; }
    [JsonProperty("clearlog")] public Dictionary<int, TBGThemaClearRecord> BestClearRecord { get; set; } = [];
    /// <summary>
    /// The fees paid since the theme began, merged by parcel key. Sweeping requires this to be
    /// empty.
    /// </summary>
    [JsonProperty("themacosts")] public List<ParcelInfo> CumultativeCostsInCurrentThema { get; set; } = [];

    /// <summary>
    /// Null for a type without a map, which the rest of the class takes as being in no theme.
    /// </summary>
    [JsonIgnore]
    public TBGHexaMapDB? CurrentMap => CurrentThemaMapType switch
    {
        TBGThemaType.Normal => MainMap,
        TBGThemaType.Hidden => HiddenMap,
        _ => null,
    };

    [JsonIgnore] public TBGSeasonInfo? SeasonInfo => season ??= Rows.TryGetSeasonInfo(EventContentId, out var info) ? info : null;
    [JsonIgnore] public bool HasActiveEncounter => Encounter is { EncounterState: TBGEncounterState.Active };

    [JsonIgnore]
    public bool Sweepable => SeasonInfo != null && Round >= TBGSeasonInfo.InstantClearRound && CumultativeCostsInCurrentThema.Count == 0;

    private static MiniGameTableBoardData Rows => DataManager.Need<MiniGameTableBoardData>();

    /// <summary>Null for an event without a season, or when its first theme can't be laid out.</summary>
    public static TBGBoardSaveDB? CreateNewBoard(IRandomService random, long accountId, long eventContentId)
    {
        var board = new TBGBoardSaveDB { AccountId = accountId, EventContentId = eventContentId, Round = 1 };
        if (board.SeasonInfo == null)
            return null;
        // The piece has to exist before the first theme is entered, because entering sets its
        // location.
        board.Player = TBGPlayerDB.CreatePlayerDB(board);
        if (!board.TryEnterNextThema(random, Rows.GetInitialHexaMapThemaIndex(eventContentId)))
            return null;
        board.ResolveSaveDB();
        return board;
    }

    /// <summary>
    /// Hands this board to the piece and both maps. Call it after replacing any of them, or they
    /// keep working with the board they came from.
    /// </summary>
    public void ResolveSaveDB()
    {
        Player?.ResolveSaveDB(this);
        MainMap?.ResolveSaveDB(this);
        HiddenMap?.ResolveSaveDB(this);
    }

    [OnDeserialized]
    private void OnRead(StreamingContext context) => ResolveSaveDB();

    // Themes.

    /// <summary>The next in order; after the last the first, in a new round.</summary>
    public bool TryEnterNextThema(IRandomService random)
    {
        if (CurrentMap == null)
            return false;
        // A negative index means that no theme follows, and the first one is entered instead.
        var next = Rows.GetNextHexaMapThemaIndex(EventContentId, ThemaIndex);
        if (next >= 0)
            return TryEnterNextThema(random, next);
        if (!TryEnterNextThema(random, Rows.GetInitialHexaMapThemaIndex(EventContentId)))
            return false;
        // Raised after the entry has succeeded, so a failed one leaves both the round and the dice
        // as they were.
        Round++;
        Player.ResetDiceToDefault();
        return true;
    }

    /// <summary>Laid out beside the board first: a theme that can't be played would else leave it without a map.</summary>
    public bool TryEnterNextThema(IRandomService random, int themaIndex)
    {
        // Even a finished encounter blocks the way until it is disposed of, and checking first
        // saves laying out maps in vain.
        if (IsInThema && Encounter != null)
            return false;
        // The maps are built against this draft, which carries just the event, the theme and the
        // round.
        var draft = new TBGBoardSaveDB { EventContentId = EventContentId, ThemaIndex = themaIndex, Round = Round };
        var main = TBGHexaMapDB.CreateHexaMapDB(random, draft, TBGThemaType.Normal);
        if (main == null)
            return false;
        TBGHexaMapDB? hidden = null;
        if (Rows.HasHiddenThemaMap(EventContentId, themaIndex))
        {
            hidden = TBGHexaMapDB.CreateHexaMapDB(random, draft, TBGThemaType.Hidden);
            if (hidden == null)
                return false;
        }
        // The last step that can fail. The start is drawn before the old theme is disposed of, so
        // a map without one leaves the board as it was.
        if (!main.TryGetPlayerStartLocation(random, out var start) || !DisposeThema())
            return false;
        // Set after the disposal, which files the costs under the old index; the other way round
        // they would be credited to the new theme.
        ThemaIndex = themaIndex;
        CurrentThemaMapType = TBGThemaType.Normal;
        MainMap = main;
        HiddenMap = hidden;
        Player.Location = start;
        // The new maps still belong to the draft and are bound to this board here.
        ResolveSaveDB();
        return true;
    }

    public bool DisposeThema()
    {
        if (!IsInThema)
            return true;
        if (Encounter != null)
            return false;
        // A theme that cost nothing leaves no record behind.
        if (CumultativeCostsInCurrentThema.Count > 0)
            KeepBestCosts();
        CumultativeCostsInCurrentThema.Clear();
        CurrentThemaMapType = TBGThemaType.None;
        MainMap = null;
        HiddenMap = null;
        return true;
    }

    private bool IsInThema => CurrentMap != null;

    /// <summary>
    /// Keeps the minimum for each parcel on its own, so a record may combine several clears. With A
    /// 30 and B 10 on record, a clear that paid A 20 and C 5 leaves A 20, B 10 and C 5.
    /// </summary>
    private void KeepBestCosts()
    {
        if (!BestClearRecord.TryGetValue(ThemaIndex, out var record))
        {
            // The list is copied because the caller clears the running one right afterwards.
            BestClearRecord.Add(ThemaIndex, new() { ThemaIndex = ThemaIndex, SweepCosts = [.. CumultativeCostsInCurrentThema] });
            return;
        }
        foreach (var paid in CumultativeCostsInCurrentThema)
        {
            var known = record.SweepCosts.Find(cost => cost.Key == paid.Key);
            if (known != null && known.Amount <= paid.Amount)
                continue;
            if (known != null)
                record.SweepCosts.Remove(known);
            record.SweepCosts.Add(paid.Clone());
        }
    }

    // Moves.

    /// <summary>The cell on which the piece stands afterwards. In front of an enemy it stays where it is.</summary>
    public HexLocation TryMovePlayerByTile(IRandomService random, HexLocation destination, out TBGEncounterDB? startedEncounter,
        out string? errorMessage)
    {
        startedEncounter = null;
        errorMessage = null;
        if (CurrentMap is not TBGHexaMapDB map)
            return Player.Location;
        // Moves go one cell at a time; a longer path has to be walked by repeated calls.
        if (map.GetAllNeighborTiles(Player.Location).All(tile => tile.Location != destination))
        {
            errorMessage = $"tile {destination} is not neighbor of {Player.Location}";
            return Player.Location;
        }
        if (map.TryActiveGetInteractableObjectFromTile(destination, out var found))
        {
            if (found.InteractionType == TBGObjectInteractionType.Portal)
            {
                var other = map.MapType == TBGThemaType.Normal ? HiddenMap : MainMap;
                // Switches the map and puts the piece on a start cell there. That cell remains its
                // place if the portal's own cell has no neighbours on the other map; otherwise the
                // last line overwrites it.
                if (!TryMovePlayerAnotherMapInThema(random, other))
                {
                    errorMessage = $"portal at {destination} has error; failed to move dest map";
                    return Player.Location;
                }
                // The portal's own cell is the same on both maps, unless nothing leads on from there.
                if (!other!.GetAllNeighborTiles(destination).Any())
                    return Player.Location;
            }
            else if (TryInvokeEncounter(found, out startedEncounter) && found.IsBlockingPlayer)
                return Player.Location;
        }
        // Reached for a plain cell, a portal that leads on, an object that doesn't block, and one
        // whose encounter could not start.
        return Player.Location = destination;
    }

    /// <summary>
    /// An answer to a move brings the piece and what it met. The fee was taken on the way, and the object knows it here, too.
    /// </summary>
    public void SyncMove(TBGPlayerDB player, TBGEncounterDB? encounter)
    {
        Player = player;
        Encounter = encounter;
        ResolveSaveDB();
        // Comes last because it looks up the encounter just taken over and marks its object on
        // this board's map.
        PayCostEncounter();
    }

    public bool TryMovePlayerAnotherMapInThema(IRandomService random, TBGHexaMapDB? destination)
    {
        if (HasActiveEncounter || destination == null || !destination.TryGetPlayerStartLocation(random, out var start))
            return false;
        CurrentThemaMapType = destination.MapType;
        Player.Location = start;
        return true;
    }

    /// <summary>
    /// Only looks ahead and changes nothing. True with a null cost means that the path was found
    /// and no sum came of its fees; false means that there is no path.
    /// </summary>
    public bool TryGetPathAndCostForPlayerMove(HexLocation destination, out List<HexLocation> path, out ParcelCost? cost)
    {
        cost = null;
        path = CurrentMap == null ? [] : [.. CurrentMap.FindPathFromTo(Player.Location, destination)];
        if (path.Count == 0)
            return false;
        var costs = new List<ParcelInfo>();
        foreach (var cell in path)
            if (CurrentMap!.TryActiveGetInteractableObjectFromTile(cell, out var found) && found.ObjectInfo?.Cost is ParcelInfo fee)
                costs.Add(fee);
        if (ParcelService.Summarize(costs, true) is List<ParcelInfo> sum)
            cost = new ParcelCost(sum);
        return true;
    }

    // Encounters.

    public bool TryInvokeEncounter(TBGHexaObjectDB objectDB, out TBGEncounterDB? encounter)
    {
        encounter = null;
        // One encounter at a time. A spent object or a negative encounter id starts none.
        if (HasActiveEncounter || !objectDB.Activated || objectDB.ObjectInfo is not TBGObjectInfo info || objectDB.EncounterId < 0)
            return false;
        encounter = TBGEncounterDB.CreateEncounterDB(objectDB, info);
        if (encounter == null)
            return false;
        // Assigned before the payment, which reads the encounter from the board and not from a
        // parameter.
        Encounter = encounter;
        encounter.Initialize(this, objectDB, info);
        PayCostEncounter();
        return true;
    }

    /// <summary>
    /// Does nothing unless the object says that its fee is due. Both marks are set even when the
    /// object has no cost, so it counts as an encounter for item effects all the same.
    /// </summary>
    public void PayCostEncounter()
    {
        if (Encounter == null || CurrentMap?.Objects.GetValueOrDefault(Encounter.InvokerServerId) is not TBGHexaObjectDB invoker
            || !invoker.ShouldPayEncounterCost)
            return;
        if (invoker.ObjectInfo?.Cost is ParcelInfo cost)
            OnPayCostRequired(cost);
        Encounter.ShouldDecreaseItemEffectCounter = true;
        invoker.EncounterCostAlreadyPaid = true;
    }

    public void OnPayCostRequired(ParcelInfo cost)
    {
        EventHandler.onPayCostRequired?.Invoke([cost]);
        // Two fees of 10 for the same key give one entry of 20. The first is cloned, since adding
        // to it directly would raise the cost in the object's own table row.
        if (CumultativeCostsInCurrentThema.Find(paid => paid.Key == cost.Key) is ParcelInfo sum)
            sum.Amount += cost.Amount;
        else
            CumultativeCostsInCurrentThema.Add(cost.Clone());
    }

    /// <summary>
    /// Leaves the mark as it is: a battle that goes on calls this between rounds, and each call
    /// counts the effects down once more.
    /// </summary>
    public void FinalizeEncounter()
    {
        if (Encounter is { ShouldDecreaseItemEffectCounter: true })
            Player.CountItemEffectsDown();
    }

    /// <summary>
    /// Has to follow an encounter that is over, or the theme can be neither left nor ended. The
    /// effects are counted down while the encounter is still known.
    /// </summary>
    public void DisposeEncounter()
    {
        FinalizeEncounter();
        Encounter = null;
    }
}
