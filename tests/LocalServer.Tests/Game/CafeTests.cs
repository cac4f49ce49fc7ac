/*
 * Furnishes a cafe through its requests and checks where pieces may stand, how stacks split and
 * join, what the till holds and who visits. The `Cafe` property asks the server anew at each read,
 * so `Standing` and `Stored` show its present state and not an earlier answer. Such a read also
 * counts as the player looking in, which can bring new visitors. Time passes only when a test
 * moves the clock of its `Guest`, so the order of reads and clock changes is part of what is
 * tested.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>The cafe's room, its guests and its till.</summary>
public sealed class CafeTests : IDisposable
{
    private const long Bench = 1, Machine = 4, Television = 23, Window = 25, Tiles = 32;

    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    private CafeDB Cafe => guest.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!;

    private int Standing => Cafe.FurnitureDBs.Count(CafeService.IsDeployed);

    /// <summary>
    /// `Single` also demands that the stored pieces of one kind share one stack: none or two of
    /// them throw.
    /// </summary>
    private FurnitureDB Stored(long id) =>
        Cafe.FurnitureDBs.Single(piece => piece.UniqueId == id && piece.Location == FurnitureLocation.Inventory);

    /// <summary>
    /// Only the server id tells which piece is meant; the kind is left unset, as the server knows
    /// it from its own books.
    /// </summary>
    private static FurnitureDB At(long serverId, float x, float y, FurnitureLocation location = FurnitureLocation.Floor, float turn = 90) =>
        new() { ServerId = serverId, Location = location, PositionX = x, PositionY = y, Rotation = turn };

    private CafeDeployFurnitureResponse Place(FurnitureDB piece) =>
        guest.Ask<CafeDeployFurnitureResponse>(new CafeDeployFurnitureRequest { FurnitureDB = piece });

    [Fact]
    public void The_room_is_furnished_by_the_players_own_pieces_and_kept_for_later()
    {
        guest.Give(ParcelType.Furniture, Bench, 2);
        // Saved before anything is changed, so that applying slot 1 further down must bring back
        // exactly `before` pieces.
        guest.Ask<CafeUpdatePresetFurnitureResponse>(new CafeUpdatePresetFurnitureRequest { SlotId = 1 });
        var (before, stack) = (Standing, Stored(Bench));
        // One of two leaves its stack.
        var placed = Place(At(stack.ServerId, 15.5f, 15.5f)).NewFurnitureServerId;
        // The placed piece gets an id of its own, while the one left behind keeps the stack's.
        // Later requests must therefore use the id from the answer.
        Assert.NotEqual(stack.ServerId, placed);
        Assert.Equal((before + 1, 1L), (Standing, Stored(Bench).StackCount));
        guest.Ask<CafeRelocateFurnitureResponse>(new CafeRelocateFurnitureRequest { FurnitureDB = At(placed, 17.5f, 8.5f) });
        Assert.Equal((17.5f, 8.5f), Cafe.FurnitureDBs.Where(piece => piece.ServerId == placed)
            .Select(static piece => (piece.PositionX, piece.PositionY)).Single());

        guest.Ask<CafeRemoveFurnitureResponse>(new CafeRemoveFurnitureRequest { FurnitureServerIds = [placed] });
        // The piece joins its old stack again: 1 left and 1 returned make 2.
        Assert.Equal((before, 2L), (Standing, Stored(Bench).StackCount));
        // Floor, wallpaper and background stay.
        guest.Ask<CafeRemoveAllFurnitureResponse>(new CafeRemoveAllFurnitureRequest());
        // The third bench is one that stood in the room from the start: 2 in the stack and 1
        // cleared away make 3.
        Assert.Equal((3, 3L), (Standing, Stored(Bench).StackCount));

        guest.Ask<CafeRenamePresetResponse>(new CafeRenamePresetRequest { SlotId = 1, PresetName = " Morning " });
        // Five slots, counted from 0, so slot 1 is the second name. The blanks around the name are
        // cut off.
        Assert.Equal(["", "Morning", "", "", ""],
            guest.Ask<CafeListPresetResponse>(new CafeListPresetRequest()).CafePresetDBs!.Select(static slot => slot.PresetName));
        guest.Ask<CafeApplyPresetResponse>(new CafeApplyPresetRequest { SlotId = 1 });
        Assert.Equal(before, Standing);
        guest.Ask<CafeApplyTemplateResponse>(new CafeApplyTemplateRequest { TemplateId = 1 });
        Assert.Equal(before, Standing);
        guest.Ask<CafeClearPresetResponse>(new CafeClearPresetRequest { SlotId = 1 });
        // A cleared slot still exists and is told apart from a number that has no slot at all.
        Assert.Equal(WebAPIErrorCode.CafePresetIsEmpty, guest.Refusal(new CafeApplyPresetRequest { SlotId = 1 }));
        Assert.Equal(WebAPIErrorCode.CafePresetNotFound, guest.Refusal(new CafeApplyPresetRequest { SlotId = 9 }));
    }

    [Fact]
    public void A_piece_stands_only_where_it_fits()
    {
        guest.Give(ParcelType.Furniture, Television, 1);
        guest.Give(ParcelType.Furniture, Window, 1);
        guest.Give(ParcelType.Furniture, 101, 1);
        guest.Give(ParcelType.Furniture, 104, 1);
        // The machine was not given above, so the player must own a stored one from the start.
        var (machine, television, window) = (Stored(Machine).ServerId, Stored(Television).ServerId, Stored(Window).ServerId);
        var standing = Cafe.FurnitureDBs.First(CafeService.IsDeployed).ServerId;
        var rival = Stored(104).ServerId;
        // Stands first, so that the piece 104 in the last row meets a rival already in the room.
        Place(At(Stored(101).ServerId, 17.5f, 17.5f));
        // A row passes with whatever error the server gives, and `what` names the row that was let
        // in. The refused pieces must stay stored, as some are used in several rows and placed for
        // good below.
        foreach (var (what, piece) in new (string, FurnitureDB?)[]
        {
            ("stands already", At(standing, 15, 15)), ("beyond the edge", At(machine, 0.5f, 15)), ("behind the corner", At(machine, -1, 1)),
            ("no number", At(machine, float.NaN, 15)), ("not the player's", At(99_999, 15, 15)), ("nothing", null),
            ("on the table", At(machine, 10, 10)), ("floor piece on a wall", At(machine, 15, 3, FurnitureLocation.WallRight)),
            ("wall piece on the floor", At(window, 15.5f, 15.5f)), ("half turned", At(television, 15.5f, 15.5f, turn: 45)),
            ("above the wall", At(window, 15.5f, 6.5f, FurnitureLocation.WallRight)),
            ("over another picture", At(window, 8.5f, 4.5f, FurnitureLocation.WallRight)),
            ("in the bag", At(machine, 1, 1, FurnitureLocation.Inventory)),
            ("second trophy of its rarity", At(rival, 15.5f, 12.5f)),
        })
            Assert.True(guest.Refusal(new CafeDeployFurnitureRequest { FurnitureDB = piece }) != WebAPIErrorCode.None, what);
        // The same machine and window are now accepted elsewhere, which shows that the rows above
        // failed by their places and not by the pieces. For the window on this wall, a height of
        // 4.5 fits where 6.5 did not.
        var before = Standing;
        Place(At(machine, 15, 15));
        Place(At(window, 15.5f, 4.5f, FurnitureLocation.WallRight));
        Assert.Equal(before + 2, Standing);
        // Moving a piece is bound by the same rule as placing it: this spot was already refused as
        // taken by the table.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(new CafeRelocateFurnitureRequest { FurnitureDB = At(machine, 10, 10) }));
    }

    [Fact]
    public void A_new_floor_sends_the_old_one_back_to_its_stack()
    {
        var old = Cafe.FurnitureDBs.Single(static piece => piece.UniqueId == 31);
        // One spare of the old floor makes the stack that the replaced one has to return to.
        guest.Give(ParcelType.Furniture, old.UniqueId, 1);
        guest.Give(ParcelType.Furniture, Tiles, 1);
        var shown = Place(At(Stored(Tiles).ServerId, 0, 0, turn: 0)).CafeDB!.FurnitureDBs;
        // The client drops what has none left.
        Assert.Equal((0L, 2L), (shown.Single(piece => piece.ServerId == old.ServerId).StackCount, Stored(31).StackCount));
        Assert.Equal([Tiles], Cafe.FurnitureDBs.Where(static piece => piece.UniqueId is 31 or Tiles)
            .Where(CafeService.IsDeployed).Select(static piece => piece.UniqueId));
    }

    [Fact]
    public void Hours_are_paid_by_the_comfort_that_they_had()
    {
        // `CafeService` is called here in the test itself and not through a request, so the tables
        // must be in use on this side too.
        using var tables = SampleWorld.Tables.Use();
        // Works out the till as a client does, from the cafe and the time. The division by the
        // multiplier drops fractions of a coin.
        long Gold() => CafeService.GetMultipliedProductionValues(Cafe,
            guest.Now)![CurrencyTypes.Gold] / CafeService.CafeProductionMultiplier;
        // The first look comes before the clock moves, so that the three hours fall to a cafe the
        // server already knows.
        _ = Cafe;
        guest.Now = guest.Now.AddHours(3);
        var earned = Gold();
        guest.Ask<CafeRemoveAllFurnitureResponse>(new CafeRemoveAllFurnitureRequest());
        // No time has passed since `earned` was read, so an emptied or refurnished room must not
        // revalue the hours behind it.
        Assert.Equal(earned, Gold());
        guest.Ask<CafeApplyTemplateResponse>(new CafeApplyTemplateRequest { TemplateId = 1 });
        Assert.Equal(earned, Gold());
        guest.Now = guest.Now.AddHours(3);
        // Three more hours with the template's comfort earn the same again. Rounding may shift it
        // by 2: 100 earned before allows 198 to 202.
        Assert.InRange(Gold(), earned * 2 - 2, earned * 2 + 2);
    }

    [Fact]
    public void Guests_stay_until_the_player_looks_in_again()
    {
        // One minute before the visitors change at 16:00.
        guest.Now = guest.Now.Date.AddHours(15).AddMinutes(59);
        var cafe = Cafe;
        Assert.True(cafe.IsNew);
        // Takes the mark off, so that a new one further down can only come from new visitors.
        Assert.False(guest.Ask<CafeAckResponse>(new CafeAckRequest()).CafeDB!.IsNew);
        var people = cafe.CafeVisitCharacterDBs.Keys.ToArray();
        guest.Now = guest.Now.AddMinutes(1);
        var known = guest.Students.First(student => people.Contains(student.UniqueId));
        // `Refusal` gives `None` for a call that was granted. The hour has struck, but nobody has
        // looked in yet, so the visitor known to the client must still answer.
        Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new CafeInteractWithCharacterRequest { CharacterId = known.UniqueId }));
        var other = guest.Students.First(student => !people.Contains(student.UniqueId));
        // Inviting somebody would mix old and new visitors, so the server first wants the cafe to
        // be read again.
        Assert.Equal(WebAPIErrorCode.CafeCanRefreshVisitCharacter,
            guest.Refusal(new CafeSummonCharacterRequest { CharacterServerId = other.ServerId }));
        Assert.True(Cafe.IsNew);
        // Who comes next is left to chance. If the same student is back, it counts as a new visit
        // and may be greeted again right away.
        if (Cafe.CafeVisitCharacterDBs.ContainsKey(known.UniqueId))
            Assert.Equal(WebAPIErrorCode.None, guest.Refusal(new CafeInteractWithCharacterRequest { CharacterId = known.UniqueId }));
    }

    [Fact]
    public void One_person_comes_in_one_dress_only()
    {
        const long First = 10001, Second = 10002;
        var row = SampleWorld.Rows["Character"].Single(static row => $"{row["Id"]}" == $"{Second}").ToDictionary();
        // Makes two rows of the table the same person, which is what the rule goes by; their
        // character ids stay different.
        row["PersonalityId"] = First;
        using var player = new Guest(SampleWorld.TablesWith("Character", row));
        player.Do(static call =>
        {
            // Gives only what the player lacks, so that neither student is handed out twice.
            foreach (var id in new[] { First, Second })
                if (!call.Read(Books.Characters).Exists(student => student.UniqueId == id))
                    call.Ledger.Give([new ParcelInfo(ParcelType.Character, id, 1)]);
        });
        var other = player.Students.Single(static student => student.UniqueId == Second);
        for (var day = 0; day < 40; day++)
        {
            player.Now = player.Now.AddHours(36);
            var guests = player.Ask<CafeGetInfoResponse>(new CafeGetInfoRequest()).CafeDB!.CafeVisitCharacterDBs;
            Assert.False(guests.ContainsKey(First) && guests.ContainsKey(Second));
            if (!guests.ContainsKey(First))
                continue;
            // Her other dress makes room for the one that is asked for.
            var invited = player.Ask<CafeSummonCharacterResponse>(new CafeSummonCharacterRequest { CharacterServerId = other.ServerId })
                .CafeDB!.CafeVisitCharacterDBs;
            // The invited dress replaces the other one, so the number of visitors stays the same.
            Assert.Equal((guests.Count, false, true), (invited.Count, invited.ContainsKey(First), invited.ContainsKey(Second)));
        }
    }
}
