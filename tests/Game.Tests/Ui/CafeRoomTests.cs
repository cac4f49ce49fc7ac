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
        Manager.GetAsync<Screens.UICafe>(static screen => screen!.SampleLoading());
        World.Frames(60);
        cafe = Open<Screens.UICafe>();
        var root = cafe.GetComponent<ScreenStage>()!.Root;
        furniture = root.GetComponentInChildren<CafeFurnitureLoader>()!;
        students = root.GetComponentInChildren<CafeCharacterLoader>()!;
        terrain = root.GetComponentInChildren<CafeTerrain>()!;
    }

    private Vector2 PixelOf(Vector3 place)
    {
        var pixel = Manager.CurrentCamera!.WorldToScreen(place);
        return new(pixel.X, pixel.Y);
    }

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

    [Fact]
    public void A_piece_follows_the_finger_from_cell_to_cell()
    {
        while (Manager.OpenUIList is [.., var popup] && popup != cafe)
        {
            World.Frames(200);
            popup.OnBack();
            World.Frames(60);
        }
        var input = cafe.InputHandler!;
        input.TryDeployFurnitureFromInventory(11);
        World.Until(() => cafe.SelectedFurnitureServerId != FurnitureObject.InvalidId, 5);
        var piece = furniture.FindVisual(input.SelectedFurniture)!;
        var text = $"{input.CurrentState} {piece.FurnitureObject.Position} ok={furniture.CanDeployAsset(piece)}";
        World.Frames(30);
        input.RotateFurniture();
        text += $" | turned {piece.FurnitureObject.Position} {piece.FurnitureObject.RotationDegree} ok={furniture.CanDeployAsset(piece)}";
        foreach (var cell in new[] { (14, 14), (10, 10), (15, 8), (15, 8), (5, 5) })
        {
            Drag(PixelOf(piece.Transform.Position), PixelOf(terrain.PlaceOf(cell)));
            text += $" | {cell} {piece.FurnitureObject.Position} ok={furniture.CanDeployAsset(piece)}";
        }
        Assert.Fail(text + string.Join("\n", World.Lines));
    }
}
