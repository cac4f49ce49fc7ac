/*
 * Pages through the models of a ModelStage faster than they may load, and checks that only the
 * last one asked for stands beside the camera.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class ModelStageTests : ScreenTest
{
    [Fact]
    public void Whoever_pages_fast_sees_one_model_and_the_right_one()
    {
        string[] models = ["Lamp", "Cup", "Bell"];
        foreach (var name in models)
            Screens.Add("Showcase/" + name, "ui", $"node {name}\n");
        var stage = new SceneObject("Shown", Manager.screenRoot.Transform).AddComponent<Picture>().AddComponent<ModelStage>();
        // The last page is 10, and 10 % 3 picks "Cup". The pauses run from 0 to 3 frames, so some
        // calls follow each other within one frame.
        for (var page = 0; page < 11; page++)
        {
            stage.Show("Showcase/" + models[page % 3]);
            World.Frames(page % 4);
        }
        World.Until(() => Standing().Contains("Cup"), 5);
        // Time for a model that was asked for earlier to arrive late and stand there wrongly.
        World.Frames(20);
        Assert.Equal(["Camera", "Cup"], Standing());
        stage.Show("Showcase/Lamp");
        // Clear comes in the same frame as Show, so the lamp must not appear afterwards either.
        stage.Clear();
        World.Frames(20);
        Assert.Equal(["Camera"], Standing());

        IEnumerable<string> Standing()
        {
            var place = Manager.Transform.Find(nameof(ModelStage))!;
            return Enumerable.Range(0, place.ChildCount).Select(i => place.GetChild(i).Name);
        }
    }
}
