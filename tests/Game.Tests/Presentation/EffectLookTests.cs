/*
 * Steps a headless battle and watches the tint of a mesh while two status effects come and go on
 * one fighter. The mapping turns the name of an active effect into an index among the switcher's
 * colours, so the colour seen tells which effect rules. A second test gives the parser of those
 * mappings texts it must refuse.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class EffectLookTests : ScreenTest
{
    private const string Groggy = "Test_RaidGroggy", Burn = "Burn";

    [Fact]
    public void A_fighter_looks_as_his_newest_effect_says_until_it_expires()
    {
        Color red = new(1, 0, 0), blue = new(0, 0, 1);
        SampleBattle.LoadTables();
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        run.Start();
        var fighter = run.Battle.PlayerGroup.AliveCharacters[0];
        var figure = new SceneObject("figure");
        var model = figure.AddComponent<MeshRenderer>();
        var looks = figure.AddComponent<ColorPresetSwitcher>();
        looks.Colors = [Color.White, red, blue];
        var mapping = figure.AddComponent<LogicEffectMaterialMapping>();
        // Index 1 is red and 2 is blue; 0 is the white that must return when no effect is left.
        mapping.Mapping = [LogicEffectMaterialMapping.MaterialMapping.Parse(Groggy + ":1"),
            LogicEffectMaterialMapping.MaterialMapping.Parse(Burn + ":2")];
        mapping.Initialize(run.Battle, fighter);

        Give(new StatusAddEffectValue(new StatusAddEffectData
        {
            GroupId = Groggy,
            TemplateId = Groggy,
            Level = 1,
            ApplyRate = 10000,
            Category = LogicEffectCategory.Debuff,
            TargetStatus = HeroStatus.Groggy
        }, 40));
        Give(new DummyEffectValue(1, false, EndCondition.Duration, 20, Burn, Burn, LogicEffectCategory.Debuff, -1, ""));
        Expect(blue, 3);
        Expect(red, 25);
        Expect(Color.White, 45);

        void Give(LogicEffectValue value)
        {
            var source = new EffectSource(fighter, fighter, fighter, value.GroupId, -1, SkillSlot.None, 0, Vec2.Zero, Vec2.Zero, Vec2.Zero,
                null);
            // The step after each push separates the two effects in time, which makes Burn the
            // newer one.
            run.Battle.Push(LogicEffectFactory.CreateFromValue(value, source)!);
            run.Step();
        }

        void Expect(Color color, int within)
        {
            // Stops at the first match, so a limit counts from the step where the previous colour
            // was seen, not from the start.
            for (var i = 0; i < within && model.Color != color; i++)
                run.Step();
            Assert.Equal(color, model.Color);
        }
    }

    /// <summary>
    /// The texts lack the colon, the name and a readable number in turn.
    /// </summary>
    [Theory]
    [InlineData("Burn")]
    [InlineData(":1")]
    [InlineData("Burn:red")]
    public void A_look_without_effect_or_number_is_refused(string text) =>
        Assert.Throws<FormatException>(() => LogicEffectMaterialMapping.MaterialMapping.Parse(text));
}
