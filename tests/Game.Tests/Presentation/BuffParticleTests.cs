/*
 * Follows the particles of an effect on a fighter through entering, looping and ending, and checks
 * that ending early leaves no loop behind. Screens supplies three small effects, and a table row
 * tells BuffParticle which one belongs to which phase. Expect runs frames until exactly the named
 * effects are active in the scene.
 */
using Zorv.Game.Tests.Data;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class BuffParticleTests : ScreenTest
{
    [Fact]
    public void What_acts_on_a_fighter_comes_then_stays_and_whatever_shows_ends_with_it()
    {
        foreach (var name in new[] { "Come", "Stay", "Go" })
        {
            // Only Stay loops. Come and Go emit for 0.2 seconds and then run out, which lets the
            // next phase begin or the scene become empty.
            Screens.Add($"Effect/{name}_Data", "particles",
                $$"""{ "Name": "{{name}}", "Emitters": [{ "Duration": 0.2, "Loop": {{(name == "Stay" ? "true" : "false")}}, "Rate": 30, "Life": [0.2, 0.2] }] }""");
            Screens.Add("Effect/" + name, "ui", $"""
                node {name}
                  + ParticleEffect  Data=Effect/{name}_Data

                """);
        }
        using var tables = new TablesInMemory()
            .With("LogicEffectCommonVisual",
                new
                {
                    StringID = XXHashService.CalculateHash("Burn"),
                    ParticleEnterPath = "Effect/Come",
                    ParticleLoopPath = "Effect/Stay",
                    ParticleEndPath = "Effect/Go"
                });
        var fighter = new SceneObject("fighter").AddComponent<CharacterVisual>();
        fighter.BodyBone = fighter.SceneObject;
        var burning = new BuffParticle(fighter, tables.Load<SkillData>().FindLogicEffectCommonVisualExcel("Burn")!.Value);

        burning.StartParticle();
        Expect("Come");
        Expect("Stay");
        burning.EndParticle();
        Expect("Go");
        Expect("");
        // The second round ends while Come still shows, so Go must follow directly. A loop that
        // started late would go on, and the last check after 60 frames would find it.
        burning.StartParticle();
        Expect("Come");
        burning.EndParticle();
        Expect("Go");
        World.Frames(60);
        Expect("");

        // Waiting makes the check independent of exact frames, but it proves that the state is
        // reached, not that it lasts.
        void Expect(string shown) => Assert.True(World.Until(() => Shown == shown, 2), $"'{shown}' is missing, and there is '{Shown}'");
    }

    /// <summary>
    /// With two effects active at once the text holds both names and matches no single one; with
    /// none it is empty.
    /// </summary>
    private static string Shown =>
        string.Join(' ', Scenes.FindAll<ParticleEffect>().Where(static effect => effect.SceneObject.ActiveInHierarchy)
            .Select(static effect => effect.Name));
}
