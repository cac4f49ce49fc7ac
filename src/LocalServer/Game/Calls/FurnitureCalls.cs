/*
 * Moves furniture between the player's stock and the cafe's room. Both live in Books.Furniture: a
 * piece in the room has a record with its place, while those put away share a stack per kind.
 * Deploy splits a piece off its stack, checks it against the room and places it; PutAway is the
 * way back. Presets and templates are both lists of places that Furnish rebuilds with what the
 * player owns. KeepEarnings is called before pieces enter or leave the room, and the handlers that
 * change the room answer with CafeCalls.Shown.
 */
namespace Zorv.LocalServer;

/// <summary>How the cafe's room is furnished: piece by piece, as it was kept in a slot, or as a template shows it.</summary>
internal static class FurnitureCalls
{
    /// <summary>
    /// The longest name a slot may have, in the measure of Texts.Checked.
    /// </summary>
    private const int NameLength = 24;

    public static void Register(GameServer server)
    {
        server.On<CafeDeployFurnitureRequest, CafeDeployFurnitureResponse>(Deploy);
        server.On<CafeRelocateFurnitureRequest, CafeRelocateFurnitureResponse>(static (call, request) =>
        {
            var piece = Standing(call, request.FurnitureDB?.ServerId ?? 0);
            // Interiors such as the floor aren't moved but replaced, which Deploy does.
            // KeepEarnings isn't called here, since the same pieces stay in the room.
            if (CafeService.IsInterior(piece) || !IsFree(call, piece, request.FurnitureDB!))
                throw new GameError(WebAPIErrorCode.CafeRelocateFail, $"The piece {piece.ServerId} can't stand there.");
            Place(call, piece, request.FurnitureDB!);
            return new() { CafeDB = CafeCalls.Shown(call) };
        });
        server.On<CafeRemoveFurnitureRequest, CafeRemoveFurnitureResponse>(static (call, request) =>
        {
            CafeCalls.KeepEarnings(call);
            // An id named twice is handled once; the second time its piece would no longer be
            // standing and the call would fail. Without a list nothing is removed.
            foreach (var id in (request.FurnitureServerIds ?? []).Distinct())
                PutAway(call, Standing(call, id));
            return new() { CafeDB = CafeCalls.Shown(call) };
        });
        server.On<CafeRemoveAllFurnitureRequest, CafeRemoveAllFurnitureResponse>(static (call, _) =>
        {
            Clear(call);
            return new() { CafeDB = CafeCalls.Shown(call) };
        });
        server.On<CafeListPresetRequest, CafeListPresetResponse>(static (call, _) =>
            new() { CafePresetDBs = Layouts(call).ConvertAll(static layout => layout.Slot) });
        server.On<CafeRenamePresetRequest, CafeRenamePresetResponse>(static (call, request) =>
        {
            Layout(call, request.SlotId).Slot.PresetName = Texts.Checked(request.PresetName, NameLength,
                WebAPIErrorCode.CafeRenamePresetFail);
            return new();
        });
        server.On<CafeClearPresetRequest, CafeClearPresetResponse>(static (call, request) =>
        {
            var layout = Layout(call, request.SlotId);
            layout.Slot.PresetName = "";
            layout.Slot.IsEmpty = true;
            layout.Pieces.Clear();
            return new();
        });
        server.On<CafeUpdatePresetFurnitureRequest, CafeUpdatePresetFurnitureResponse>(static (call, request) =>
        {
            var layout = Layout(call, request.SlotId);
            layout.Slot.IsEmpty = false;
            // Clones are kept, so that moving or putting away the real pieces later doesn't alter
            // the layout.
            layout.Pieces = [.. call.Read(Books.Furniture).Where(CafeService.IsDeployed).Select(static piece => piece.Clone())];
            return new();
        });
        server.On<CafeApplyPresetRequest, CafeApplyPresetResponse>(static (call, request) =>
        {
            var layout = Layout(call, request.SlotId);
            // Without this check an empty slot would clear the room, as Furnish starts by doing
            // so.
            if (layout.Slot.IsEmpty)
                throw new GameError(WebAPIErrorCode.CafePresetIsEmpty, $"Nothing is kept in the slot {request.SlotId}.");
            Furnish(call, layout.Pieces);
            return new() { CafeDB = CafeCalls.Shown(call) };
        });
        server.On<CafeApplyTemplateRequest, CafeApplyTemplateResponse>(ApplyTemplate);
    }

    /// <summary>
    /// Gives the ledger's own record, which callers may change, and refuses pieces that are in
    /// stock.
    /// </summary>
    private static FurnitureDB Standing(ServerCall call, long serverId) =>
        call.Ledger.Furniture(serverId) is var piece && CafeService.IsDeployed(piece) ? piece
        : throw new GameError(WebAPIErrorCode.CafeRelocateFail, $"The piece {serverId} isn't in the room.");

    private static CafeDeployFurnitureResponse Deploy(ServerCall call, CafeDeployFurnitureRequest request)
    {
        var stack = call.Ledger.Furniture(request.FurnitureDB?.ServerId ?? 0);
        if (CafeService.IsDeployed(stack))
            throw new GameError(WebAPIErrorCode.CafeDeployFail, $"The piece {stack.ServerId} stands in the room already.");
        // The place is tested before the split, so a refusal leaves the stack whole.
        if (!IsFree(call, stack, request.FurnitureDB!))
            throw new GameError(WebAPIErrorCode.CafeDeployFail, $"The piece {stack.ServerId} can't stand there.");
        CafeCalls.KeepEarnings(call);
        var piece = call.Ledger.Split(stack);
        // Looked up before Place, while the old interior still holds its spot. The result is then
        // exchanged for the ledger's record, because PutAway has to work on that one.
        var replaced = CafeService.FindPreviousInterior(CafeCalls.Shown(call), piece);
        if (replaced != null)
            PutAway(call, replaced = call.Ledger.Furniture(replaced.ServerId));
        Place(call, piece, request.FurnitureDB!);
        var cafe = CafeCalls.Shown(call);
        // The client keeps what it isn't told to remove: a theme that went back to its stack has no record any more.
        if (replaced != null && !cafe.FurnitureDBs.Contains(replaced))
        {
            // A stack count of 0 in the answer tells the client that the old record is gone,
            // although its pieces live on in the stack.
            replaced = replaced.Clone();
            replaced.StackCount = 0;
            cafe.FurnitureDBs = [.. cafe.FurnitureDBs, replaced];
        }
        return new() { CafeDB = cafe, NewFurnitureServerId = piece.ServerId };
    }

    /// <summary>The client names a piece and a place; whether the one may stand on the other is settled here.</summary>
    private static bool IsFree(ServerCall call, FurnitureDB piece, FurnitureDB place)
    {
        // The place is tried on a clone, so the real piece keeps its position if the answer is no.
        var wanted = piece.Clone();
        Put(wanted, place);
        // The piece itself is left out, or it could not be moved by less than its own size.
        var standing = call.Read(Books.Furniture).Where(other => other.ServerId != piece.ServerId && CafeService.IsDeployed(other));
        return FurniturePlaces.IsInside(wanted)
            && !standing.Any(other => FurniturePlaces.Meet(wanted, other) || FurniturePlaces.AreRivals(wanted, other));
    }

    private static void Put(FurnitureDB piece, FurnitureDB place)
    {
        piece.Location = place.Location;
        piece.PositionX = place.PositionX;
        piece.PositionY = place.PositionY;
        piece.Rotation = place.Rotation;
    }

    private static void Place(ServerCall call, FurnitureDB piece, FurnitureDB place)
    {
        var pieces = call.Change(Books.Furniture);
        Put(piece, place);
        // The newest piece gets the highest number: after 1, 2 and 5 comes 6. Furnish sorts by it
        // to rebuild a room in the order it was made.
        piece.ItemDeploySequence = pieces.Max(static known => known.ItemDeploySequence) + 1;
    }

    /// <summary>
    /// Clears everything that Place sets, so a piece in stock has no leftover position and its
    /// sequence of 0 doesn't count for the next number.
    /// </summary>
    private static void Store(FurnitureDB piece)
    {
        piece.Location = FurnitureLocation.Inventory;
        piece.PositionX = piece.PositionY = piece.Rotation = piece.ItemDeploySequence = 0;
    }

    /// <summary>Back to others of its kind.</summary>
    private static void PutAway(ServerCall call, FurnitureDB piece)
    {
        var pieces = call.Change(Books.Furniture);
        // With no other of its kind in stock, the piece keeps its record and becomes the stack
        // itself.
        if (pieces.Find(other => other.UniqueId == piece.UniqueId && !CafeService.IsDeployed(other)) is not FurnitureDB stack)
        {
            Store(piece);
            return;
        }
        // A stack of 3 takes in a single piece and counts 4; the piece's record and its server id
        // disappear.
        stack.StackCount += piece.StackCount;
        pieces.Remove(piece);
    }

    /// <summary>Floor, wallpaper and background stay: no room is without them.</summary>
    private static void Clear(ServerCall call)
    {
        CafeCalls.KeepEarnings(call);
        // The array is needed because PutAway may remove records from the list that is being
        // searched.
        foreach (var piece in call.Read(Books.Furniture)
            .Where(static piece => CafeService.IsDeployed(piece) && !CafeService.IsInterior(piece)).ToArray())
            PutAway(call, piece);
    }

    /// <summary>What the caller has no more of is left out, and what can't stand there: layouts may be older than the rules.</summary>
    private static void Furnish(ServerCall call, IEnumerable<FurnitureDB> places)
    {
        // Clearing first returns the pieces to stock, so the new layout can use those that stood
        // in the room.
        Clear(call);
        foreach (var place in places.OrderBy(static place => place.ItemDeploySequence))
        {
            // Stock is looked up anew for each place: with two chairs owned, a layout of three
            // gets two and skips the third. A floor that lies there already isn't in stock, so it
            // is skipped too and simply stays.
            if (call.Read(Books.Furniture)
                .Find(known => known.UniqueId == place.UniqueId && !CafeService.IsDeployed(known)) is not FurnitureDB stack
                || !IsFree(call, stack, place))
                continue;
            var piece = call.Ledger.Split(stack);
            // Clear left the old interior in place; it goes only now that its successor is
            // certain. A layout without a wallpaper thus keeps the present one.
            if (CafeService.FindPreviousInterior(CafeCalls.Shown(call), piece) is FurnitureDB old)
                PutAway(call, call.Ledger.Furniture(old.ServerId));
            Place(call, piece, place);
        }
    }

    // Slots.

    /// <summary>Every slot is there, also before anything was kept in it.</summary>
    private static List<CafeLayout> Layouts(ServerCall call)
    {
        var layouts = call.Read(Books.CafeLayouts);
        // Only missing slots are added, at the end: with 2 kept and 5 allowed, the new ones have
        // SlotId 2 to 4 and ServerId 3 to 5.
        for (var slot = layouts.Count; slot < ConstData.CommonData.CafePresetSlotCount; slot++)
            layouts.Add(new CafeLayout { Slot = new CafePresetDB { ServerId = slot + 1, SlotId = slot, PresetName = "", IsEmpty = true } });
        return layouts;
    }

    private static CafeLayout Layout(ServerCall call, int slot)
    {
        // Change comes before the search, as callers edit the layout they get back.
        call.Change(Books.CafeLayouts);
        return Layouts(call).Find(layout => layout.Slot.SlotId == slot)
            ?? throw new GameError(WebAPIErrorCode.CafePresetNotFound, $"There is no slot {slot}.");
    }

    private static CafeApplyTemplateResponse ApplyTemplate(ServerCall call, CafeApplyTemplateRequest request)
    {
        if (!DataManager.Need<CafeData>().TryGetFurnitureTemplateExcel(request.TemplateId, out _, out var elements) || elements == null)
            throw new GameError(WebAPIErrorCode.CafeTemplateNotFound, $"There is no template {request.TemplateId}.");
        // The elements take the shape of a preset's pieces so that Furnish can treat both alike.
        // They are wishes, not possessions: they have no server id, and Furnish finds owned pieces
        // by UniqueId.
        Furnish(call, elements.Select(static element => new FurnitureDB
        {
            UniqueId = element.FurnitureId,
            Location = element.Location,
            PositionX = element.PositionX,
            PositionY = element.PositionY,
            Rotation = element.Rotation,
            ItemDeploySequence = element.Order,
        }).ToArray());
        return new() { CafeDB = CafeCalls.Shown(call) };
    }
}

/// <summary>A slot and what stood in the room when it was kept.</summary>
public sealed class CafeLayout
{
    public CafePresetDB Slot { get; set; } = new();

    /// <summary>
    /// Only kind, place and sequence matter when the layout is applied; the server ids in these
    /// copies aren't looked up, so they may be out of date.
    /// </summary>
    public List<FurnitureDB> Pieces { get; set; } = [];
}
