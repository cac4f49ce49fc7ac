/*
 * Leafs through the student pages faster than pictures can load, then lets the loads finish and
 * checks that the one figure left belongs to the student shown.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class PagingTests
{
    /// <summary>Her picture may still be on its way when the next one is asked for.</summary>
    [Fact]
    public void Whoever_leafs_as_fast_as_she_can_sees_one_student_and_the_right_one()
    {
        var trouble = new Trouble(null, default);
        using var device = new Device(trouble, Ending.Of("NewPlayer").Folder);
        string[] deeds = ["tap UITitle.screenEventTrigger", "login", "tap UINotice.closebutton", "tap UILobby.CharacterInventoryButton",
            "tap UICharacterCollection.populator.UIElements[0].units[0].detailButton", "see UICharacterDetail"];
        Assert.Null(new Player(device, trouble).Walk([.. deeds.Select(Road.Read)]));
        var page = UIManager.Instance.Get<UICharacterDetail>()!;
        // Turns the other way at 3, 10, 17, 24 and 31, with zero to three frames between; after
        // leaf 4, for one, the next switch comes in the same frame.
        for (var leaf = 0; leaf < 33; leaf++)
        {
            page.SwitchDisplay(leaf % 7 != 3);
            for (var frame = 0; frame < leaf % 4; frame++)
                GameLoop.Frame(1 / 60f);
        }
        // The sleeps give loading threads at least 0.4 real seconds, which frames alone wouldn't.
        for (var frame = 0; frame < 200; frame++)
        {
            GameLoop.Frame(1 / 60f);
            Thread.Sleep(2);
        }
        var figure = Assert.Single(page.characterInfo.PortraitPos!.SceneObject.GetComponentsInChildren<PortraitSpineCharacter>());
        Assert.Same(page.characterInfo.SpineCharacter, figure);
        var shown = DataManager.Need<CharacterData>().GetCharacterData(page.DetailInfo!.ShowCharacterId);
        Assert.Contains(shown.DevName, figure.SceneObject.Name, StringComparison.OrdinalIgnoreCase);
    }
}
