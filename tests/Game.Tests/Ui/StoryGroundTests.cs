/*
 * Checks that a story's background shakes both with and without a zoom, and comes to rest when the
 * next step doesn't shake. Step builds script lines for one known picture and InitBg applies them;
 * shaking and zoom are read from two separate transforms.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>What lies behind the speakers of a story.</summary>
[Collection(World.Collection)]
public sealed class StoryGroundTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Theory]
    [InlineData("#zmc;instant;100,50;1700", true)]
    [InlineData("#zmc;move;100,50;1700;100", true)]
    [InlineData("", false)]
    public void A_place_shakes_however_it_is_looked_at(string zoom, bool isNear)
    {
        var ground = Open<UIScenarioNew>().bgControl;
        // Borrowed from the first rehearsal step that has a background file, so there is a picture
        // to move.
        var place = DataManager.Need<ScenarioData>().GetScenarioGroup(StoryShots.Rehearsal)!
            .First(static step => UIScenarioBgControl.FileOf(step) != "").BGName;
        ground.InitBg(Step("#bgshake\n" + zoom));
        Assert.True(World.Until(() => ground.shakeTween.Transform.LocalPosition != Vector3.Zero, 2));
        World.Frames(30);
        Assert.Equal(isNear, ground.scaleTween.Transform.LocalScale != Vector3.One);
        // The same zoom without the shake. No frame passes before the check, so InitBg itself has
        // to put the ground back.
        ground.InitBg(Step(zoom));
        Assert.Equal(Vector3.Zero, ground.shakeTween.Transform.LocalPosition);

        ScenarioScriptInfo Step(string script) =>
            ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, place, "", 1, script, "", "")!;
    }
}
