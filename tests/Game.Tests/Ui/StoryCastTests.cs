/*
 * Plays the cast of each story twice and compares the stage. The first pass lets each step settle
 * and writes down what Seen reports; the second hurries through the steps and compares wherever it
 * pauses. Both use the same UIScenarioCharacters, so leftovers of a cut-off fade would show up as
 * a difference.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>The characters on stage in every story of the sample world.</summary>
[Collection(World.Collection)]
public sealed class StoryCastTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>
    /// Frames granted to a step before the stage is read, so that its fades have ended.
    /// </summary>
    private const int Settled = 150;

    /// <summary>Steps follow each other at once, after a frame, or in the middle of a fade.</summary>
    [Theory]
    [MemberData(nameof(StoryPlayTests.Stories), MemberType = typeof(StoryPlayTests))]
    public void Tapped_through_it_shows_whom_a_patient_reader_sees(long group)
    {
        var cast = Open<UIScenarioNew>().characters;
        var steps = DataManager.Need<ScenarioData>().GetScenarioGroup(group)!.ToArray();
        // A story fetches its cast before it begins.
        foreach (var address in steps.SelectMany(static step => step.ControlInfoTable.Values)
            .Select(static info => info.SpineCharacterPrefab).Where(static address => address != "").Distinct())
            Assert.NotNull(ResourceService.LoadSync<PortraitSpineCharacter>(address));
        // Holds the settled picture by step index, for the second pass to compare with.
        var seen = new string[steps.Length];
        for (var i = 0; i < steps.Length; i++)
        {
            cast.InitCharacters(steps[i].ControlInfoTable, steps[i].HashCharacterName);
            World.Frames(Settled);
            seen[i] = Seen(cast);
            // A speaker that no control info of the step names is off stage. Full white is the
            // look of the one who speaks, so nobody on stage may have it then.
            var speaker = steps[i].HashCharacterName;
            if (speaker != "" && steps[i].ControlInfoTable.Values.All(info => info.HashCharacterName != speaker))
                Assert.False(seen[i].Contains($"{Color.White}", StringComparison.Ordinal),
                    $"{i}: {speaker} speaks from off stage, and somebody stands there as if she did: {seen[i]}");
        }
        // Seeded with the story's id, so a failure comes back with the same pauses.
        var random = new Random((int)group);
        cast.HideAll();
        for (var i = 0; i < steps.Length; i++)
        {
            cast.InitCharacters(steps[i].ControlInfoTable, steps[i].HashCharacterName);
            // About three of four steps are left after 0 to 11 frames. The last one always
            // settles, so each story is compared at least once.
            if (random.Next(4) > 0 && i < steps.Length - 1)
            {
                World.Frames(random.Next(12));
                continue;
            }
            World.Frames(Settled);
            Assert.Equal($"{i}: {seen[i]}", $"{i}: {Seen(cast)}");
        }
    }

    /// <summary>
    /// Describes who is visible, with clip, shader, colour and place. Characters with an alpha of
    /// 0.01 or less count as gone, and X is rounded to whole units, so tiny remains of a movement
    /// make no difference.
    /// </summary>
    private static string Seen(UIScenarioCharacters cast)
    {
        var seen = new List<string>();
        foreach (var place in cast.controls)
            foreach (var she in place.GetComponentsInChildren<PortraitSpineCharacter>())
                if (she.InstMaterial is Material look && look.GetColor("_Color") is { A: > 0.01f } color)
                    seen.Add($"{she.Name} {she.GetCurrentMainClipName()} {look.Shader} {color} at {place.Transform.LocalPosition.X:F0}");
        return string.Join(", ", seen);
    }
}
