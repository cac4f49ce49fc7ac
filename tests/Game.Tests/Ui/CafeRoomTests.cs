/*
 * Drives the cafe screen with simulated touches and stepped frames, and compares what the room
 * shows with the state of its loaders and terrain. The test framework builds the class anew for
 * every test, so the constructor opens the cafe each time and fills the fields that the tests
 * share. Most tests then call ClosePopups, which leaves the cafe topmost. Gestures pass through
 * PixelOf, which turns a place in the room into a screen position for Input, and frames must run
 * after a report before its effect is checked.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>The cafe's room, furnished as the sample has it.</summary>
[Collection(World.Collection)]
public sealed class CafeRoomTests : SampleScreenTest
{
    private readonly Screens.UICafe cafe;
    private readonly CafeFurnitureLoader furniture;
    private readonly CafeCharacterLoader students;
    private readonly CafeTerrain terrain;

    public CafeRoomTests(SampleWorld sample) : base(sample)
    {
        // The screen is fetched and given its sample state before it is opened, with sixty frames
        // in between for the loading to get on. The loaders looked up below are found under the
        // stage's root, not under the screen itself.
        Manager.GetAsync<Screens.UICafe>(static screen => screen!.SampleLoading());
        World.Frames(60);
        cafe = Open<Screens.UICafe>();
        var root = cafe.GetComponent<ScreenStage>()!.Root;
        furniture = root.GetComponentInChildren<CafeFurnitureLoader>()!;
        students = root.GetComponentInChildren<CafeCharacterLoader>()!;
        terrain = root.GetComponentInChildren<CafeTerrain>()!;
    }

    /// <summary>
    /// Depth is dropped, since touches are reported in two dimensions. The answer holds for the
    /// camera's present position, so it has to be worked out again after the camera or the piece
    /// moves.
    /// </summary>
    private Vector2 PixelOf(Vector3 place)
    {
        var pixel = Manager.CurrentCamera!.WorldToScreen(place);
        return new(pixel.X, pixel.Y);
    }

    /// <summary>
    /// The finger rests for two frames, then moves a tenth of the way per frame and lands exactly
    /// on the target at i = 10, so the code under test sees a movement and not a jump. With equal
    /// ends it is a press held in one place.
    /// </summary>
    private void Drag(Vector2 from, Vector2 to)
    {
        Input.Report(0, TouchPhase.Began, from);
        World.Frames(2);
        for (var i = 1; i <= 10; i++)
        {
            Input.Report(0, TouchPhase.Moved, Vector2.Lerp(from, to, i / 10f));
            World.Frames(1);
        }
        Input.Report(0, TouchPhase.Ended, to);
        World.Frames(3);
    }

    /// <summary>Guests are introduced first.</summary>
    private void ClosePopups()
    {
        // The last in the list is the topmost. The list is read again on each round, so a popup
        // that follows a closed one is closed too; the loop ends when the cafe is on top or
        // nothing is open. The frames before and after OnBack give the opening and closing time to
        // run.
        while (Manager.OpenUIList is [.., var popup] && popup != cafe)
        {
            World.Frames(60);
            popup.OnBack();
            World.Frames(30);
        }
    }

    /// <summary>The guests stand there before the screen does, each time that the player comes or comes back.</summary>
    [Fact]
    public void Who_waits_for_a_greeting_shows_it_from_the_start_and_after_another_screen()
    {
        ClosePopups();
        var waiting = students.Characters.Where(static student => student.IsFirstFavor).Select(static student => student.UniqueId).Order().ToList();
        Assert.NotEmpty(waiting);
        Assert.Equal(waiting, Hearts());
        Open<UITrophyCollection>().OnBack();
        // Coming back is finished when the cafe's animation has ended and input is let through;
        // the hearts are compared after that. On a timeout the message shows the stack of screens.
        Assert.True(World.Until(() => cafe.IsAnimationEnd && UIManager.CanInputLayer.CanInput, 5), Stack);
        Assert.Equal(waiting, Hearts());
    }

    /// <summary>
    /// Sorted by id, so it can be compared with the sorted list of waiting guests whatever the
    /// order of the bubbles. ActiveInHierarchy also leaves out a heart whose parent is switched
    /// off.
    /// </summary>
    private IEnumerable<long> Hearts() => cafe.GetComponentsInChildren<CafeCharacterBubble>()
        .Where(static bubble => bubble.favorGo.SceneObject.ActiveInHierarchy).Select(static bubble => bubble.CharacterId).Order();

    [Fact]
    public void A_piece_follows_the_finger_and_stays_only_where_nothing_else_stands()
    {
        const long Chair = 11;
        ClosePopups();
        // The count is taken before the chair leaves the bag, so it serves both for the one piece
        // more during editing and for the return to the old number after the cancel.
        var (input, count) = (cafe.InputHandler!, furniture.Visuals.Count());
        input.TryDeployFurnitureFromInventory(Chair);
        Assert.True(World.Until(() => cafe.SelectedFurnitureServerId != FurnitureObject.InvalidId, 5));
        World.Frames(30);
        var piece = furniture.FindVisual(input.SelectedFurniture)!;
        // While a piece is being placed the guests are out of the way; the end of the test checks
        // that they are back.
        Assert.Equal((count + 1, false),
            (furniture.Visuals.Count(), students.Characters.Any(static student => student.SceneObject.ActiveSelf)));
        // The middle cell is taken by other furniture and the outer two are free. Going on to (15,
        // 8) shows that a piece which stood in a forbidden place can still be dragged out of it.
        foreach (var (cell, isFree) in new[] { ((14, 14), true), ((10, 10), false), ((15, 8), true) })
        {
            Drag(PixelOf(piece.Transform.Position), PixelOf(terrain.PlaceOf(cell)));
            // The position may differ from the cell by up to one cell.
            Assert.InRange(Vector2.Distance(piece.FurnitureObject.Position, new(cell.Item1, cell.Item2)), 0, 1);
            Assert.Equal((isFree, isFree), (furniture.CanDeployAsset(piece), cafe.bottomCenterMenu.putHere.IsActive));
            if (isFree)
                continue;
            // The grey button takes it nowhere, least of all to the floor behind.
            var button = ScreenDriver.MiddleOf(cafe.bottomCenterMenu.putHere);
            Drag(button, button);
            Assert.InRange(Vector2.Distance(piece.FurnitureObject.Position, new(cell.Item1, cell.Item2)), 0, 1);
        }
        // A second finger ends it where it is; the bag has it again when the player thinks better of it.
        var place = piece.FurnitureObject.Position;
        // Finger 0 holds the piece, then finger 1 comes down before finger 0 is reported at cell
        // (5, 14). That move must not count, so the piece has to be exactly where it was, without
        // the tolerance used above.
        Input.Report(0, TouchPhase.Began, PixelOf(piece.Transform.Position));
        World.Frames(2);
        Input.Report(1, TouchPhase.Began, new(300, 300));
        Input.Report(0, TouchPhase.Moved, PixelOf(terrain.PlaceOf((5, 14))));
        World.Frames(2);
        Input.Report(0, TouchPhase.Ended, default);
        Input.Report(1, TouchPhase.Ended, default);
        World.Frames(2);
        Assert.Equal(place, piece.FurnitureObject.Position);
        input.CancelEdit(CafeInputHandler.CafeInputState.EditReady);
        World.Frames(30);
        Assert.Equal((count, CafeInputHandler.CafeInputState.Default), (furniture.Visuals.Count(), cafe.CurrentState));
        Assert.True(students.Characters.All(static student => student.SceneObject.ActiveSelf));
    }

    /// <summary>So the view never has to move after them.</summary>
    [Fact]
    public void Guests_come_in_behind_the_buttons_only_when_there_is_no_other_place()
    {
        // The test that tells hidden places goes in with the calculation, and the same one judges
        // the cells that come out.
        terrain.CalcAvaliablePoistions([], students.IsHidden);
        var hidden = new List<bool>();
        // Each successful call hands out another cell, so the loop drains the supply. The count
        // below must be the full square of the grid, which shows that hidden cells are put last
        // and not left out.
        while (terrain.TryGetAvaliableDeployPosition(out var cell))
            hidden.Add(students.IsHidden!(terrain.PlaceOf(cell)));
        Assert.Equal(terrain.GridSize * terrain.GridSize, hidden.Count);
        Assert.Contains(true, hidden);
        // False sorts before true, so a list that sorting leaves unchanged has its visible cells
        // first. For example false, false, true passes and false, true, false fails.
        Assert.Equal(hidden.Order(), hidden);
    }

    [Fact]
    public void A_room_that_was_moved_away_comes_back_for_what_is_taken_out()
    {
        const long Chair = 11;
        ClosePopups();
        var camera = UIManager.Instance.CurrentCamera!.Transform;
        var home = camera.Position;
        // The view is shifted by nine units, and taking a piece out must bring it back to exactly
        // the old position.
        camera.Position += new Vector3(0, 9, 0);
        cafe.InputHandler!.TryDeployFurnitureFromInventory(Chair);
        Assert.True(World.Until(() => cafe.SelectedFurnitureServerId != FurnitureObject.InvalidId, 5));
        Assert.Equal(home, camera.Position);
    }

    [Fact]
    public void A_heart_is_seen_over_the_guest_that_waits_to_be_greeted()
    {
        ClosePopups();
        // Neither side is sorted here, so the hearts must also come in the same order as the
        // guests in the loader.
        Assert.Equal(students.Characters.Where(static student => student.IsFirstFavor).Select(static student => student.UniqueId),
            cafe.GetComponentsInChildren<CafeCharacterBubble>().Where(static bubble => bubble.favorGo.SceneObject.ActiveInHierarchy)
                .Select(static bubble => bubble.CharacterId));
    }

    [Fact]
    public void Sunlight_lies_where_the_sun_throws_it_through_a_window()
    {
        const long Window = 25;
        var window = furniture.Visuals.Single(static piece => piece.UniqueId == Window);
        var patch = window.GetComponentInChildren<WindowSunlight>(includeInactive: true)!;
        foreach (var cell in new[] { new Vector2(15.5f, 4.5f), new(8, 3) })
        {
            window.MoveByGridPosition(cell);
            var (from, light) = (window.Transform.Position, Light.Current!.Transform.Forward);
            // Follows the light from the window down to the floor. The factor is the height above
            // the floor divided by the fall per unit of light: at height 2 with light.Y = -0.5 it
            // is 4. The light must point downwards, or the division gives no point on the floor.
            var ground = from + light * ((from.Y - terrain.Transform.Position.Y) / -light.Y);
            Assert.InRange(Vector3.Distance(ground, patch.Transform.Position), 0, 0.05f);
            Assert.True(patch.SceneObject.ActiveInHierarchy);
        }
        // The right wall has the sun before it.
        window.MoveByLocalPosition(new(-0.3f, 2.7f, 6));
        // Moving by local position also changes which wall the window belongs to, and the patch
        // has to go out with that change.
        Assert.Equal((FurnitureLocation.WallRight, false), (window.Location, patch.SceneObject.ActiveInHierarchy));
    }

    [Fact]
    public void A_touched_television_offers_its_film()
    {
        const long Television = 23;
        ClosePopups();
        // The room is closed first, so that the television added below is there when the cafe is
        // opened again.
        Manager.CloseAll();
        var room = ZorvAccount.Instance.CafeInfo.myCafeCache!;
        room.FurnitureDBs.Add(new FurnitureDB
        {
            ServerId = 1,
            UniqueId = Television,
            StackCount = 1,
            Location = FurnitureLocation.Floor,
            PositionX = 12.5f,
            PositionY = 5.5f,
        });
        ZorvAccount.Instance.CafeInfo.SyncCafeInfo(room, true);
        Open<Screens.UICafe>();
        ClosePopups();
        var root = cafe.GetComponent<ScreenStage>()!.Root;
        // A guest that walks by takes the touch.
        foreach (var guest in root.GetComponentsInChildren<CafeCharacter>())
            guest.SceneObject.SetActive(false);
        // Looked up from the root read after the reopening, as the furniture loader was fetched
        // before the television existed. Single also fails if the room holds two of them.
        var piece = root.GetComponentsInChildren<FurnitureVisual>().Single(static piece => piece.UniqueId == Television);
        // Aims 0.6 above the piece's own position, at its body and not at the floor point under
        // it. Press and release share this pixel, so it counts as a tap and not as a drag.
        var screen = PixelOf(piece.Transform.Position + Vector3.UnitY * 0.6f);
        Input.Report(0, TouchPhase.Began, screen);
        World.Frames(2);
        Input.Report(0, TouchPhase.Ended, screen);
        World.Frames(30);
        cafe.GetComponentsInChildren<FunctionalFurnitureBubble>().Single().openButton.Tap();
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_VideoPlay>(), 5));
    }

    [Fact]
    public void Students_go_their_ways_around_the_furniture_and_each_speaks()
    {
        ClosePopups();
        var spoken = new HashSet<long>();
        var faults = new HashSet<string>();
        // Interior pieces and other categories are left out, so standing on those is no fault. The
        // array is taken once, as the furniture stays put during the walk.
        var standing = furniture.Visuals.Where(static piece =>
            piece.FurnitureObject is { Category: FurnitureCategory.Furnitures, IsInterior: false })
            .ToArray();
        var before = new Dictionary<long, Vector3>();
        var stuck = new Dictionary<long, int>();
        var sideways = new Dictionary<long, int>();
        // Ten frames of 0.1 seconds make one round a second, so the students are watched for ten
        // simulated minutes. Turning is checked per frame, the rest once per round.
        for (var second = 0; second < 600; second++)
        {
            for (var frame = 0; frame < 10; frame++)
            {
                // Positions are kept from before the frame, so the difference afterwards is the
                // step of this frame alone.
                var places = students.Characters.ToDictionary(static student => student, static student => student.Transform.Position);
                GameLoop.Frame(0.1f);
                foreach (var (student, place) in places)
                {
                    var step = student.Transform.Position - place;
                    // A dot product under 0.7 means more than about 45 degrees between step and
                    // gaze. The length test comes first, so a step of zero is not normalized, and
                    // tiny shifts do not count as walking.
                    var isAside = !student.IsFurnitureAttachedState && student.MyAnimator.GetBool("CafeMove") && step.Length() > 0.02f
                        && Vector3.Dot(Vector3.Normalize(step), student.Transform.Forward) < 0.7f;
                    // A student needs a moment to turn.
                    sideways[student.UniqueId] = isAside ? sideways.GetValueOrDefault(student.UniqueId) + 1 : 0;
                    // The count falls back to zero on any good frame, so a fault takes six bad
                    // frames in a row, 0.6 seconds.
                    if (sideways[student.UniqueId] > 5)
                        faults.Add($"{student.UniqueId} walks sideways");
                }
            }
            spoken.UnionWith(cafe.GetComponentsInChildren<CafeCharacterBubble>()
                .Where(static bubble => bubble.BubbleType == BubbleType.Monologue)
                .Select(static bubble => bubble.CharacterId));
            foreach (var student in students.Characters)
            {
                if (student.IsFurnitureAttachedState)
                    continue;
                // Turns the world position into cells, the unit of the furniture's corners.
                // LeftTop.Y is the larger edge, and a tenth of a cell on each side is forgiven: a
                // piece from (4, 8) to (6, 6) is entered between 4.1 and 5.9 in X and between 6.1
                // and 7.9 in Z.
                var place = terrain.CharacterRoot.ToLocal(student.Transform.Position) / terrain.CellSize;
                foreach (var piece in standing)
                    if (place.X > piece.FurnitureObject.LeftTop.X + 0.1f && place.X < piece.FurnitureObject.RightBottom.X - 0.1f
                        && place.Z > piece.FurnitureObject.RightBottom.Y + 0.1f && place.Z < piece.FurnitureObject.LeftTop.Y - 0.1f)
                        faults.Add($"{student.UniqueId} stands in {piece.FurnitureObject.Name}");
                // In a student's first round there is no earlier position, so the way is zero and
                // may count as one stuck round. The limit below needs four in a row, so this alone
                // raises no fault.
                var way = student.Transform.Position - before.GetValueOrDefault(student.UniqueId, student.Transform.Position);
                var isWalking = student.MyAnimator.GetBool("CafeMove");
                stuck[student.UniqueId] = isWalking && way.Length() < 0.1f ? stuck.GetValueOrDefault(student.UniqueId) + 1 : 0;
                if (stuck[student.UniqueId] > 3)
                    faults.Add($"{student.UniqueId} walks on the spot");
                before[student.UniqueId] = student.Transform.Position;
            }
        }
        // Faults are gathered in a set and checked at the end, so a failure lists every different
        // one once.
        Assert.Empty(faults);
        // Over the guest that waits to be greeted a heart stays.
        Assert.Equal(students.Characters.Where(static student => !student.IsFirstFavor).Select(static student => student.UniqueId).Order(),
            spoken.Order());
    }
}
