/*
 * Plays the students' portraits through the real game loop, with built content and the sample
 * tables, and watches what their skeletons show. Run advances the loop by frames of a sixtieth of
 * a second, so time passes only where a test asks for it. One group of tests follows mouths, faces
 * and arms while lines are played, another leaves a screen halfway and returns. The last asks for
 * greetings by hour and after battles. The game loop is shared state, reset before and after each
 * test.
 */
using Zorv.Accounts;
using Zorv.App;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests;

/// <summary>All students of the world say all that they have to say, as screens let them.</summary>
[Collection("design tables")]
public sealed class SpeechTests : IDisposable
{
    /// <summary>
    /// The loop is cleared before anything is registered, and the asset source is set before a test
    /// loads its first portrait.
    /// </summary>
    public SpeechTests()
    {
        GameLoop.Reset();
        Entry.Register();
        AssetLoader.Source = BuiltContent.First;
        SampleBattle.LoadTables();
    }

    public void Dispose() => GameLoop.Reset();

    [Fact]
    public void Every_mouth_follows_every_line_and_every_face_stays_what_it_was()
    {
        // Faults are gathered over all students and lines, so that one run names each of them.
        var faults = new List<string>();
        // Over the title no student is seen: those lines have no face.
        foreach (var lines in DataManager.GetTable<CharacterDialogExcelTable>().Rows()
            .Where(static line => line.VoiceClipsKrLength > 0 && line.DialogCategory != DialogCategory.UITitle)
            .GroupBy(static line => line.CharacterId))
        {
            Assert.True(DataManager.Need<CharacterData>().TryGetCharacterData(lines.Key, out var row));
            var she = SceneObject.Instantiate(AssetLoader.LoadNow(row.SpineResourceName)
                .As<Template>()!.Root.GetComponent<PortraitSpineCharacter>()!);
            she.PlayUIDefaultAnimation();
            foreach (var line in lines)
                // A player's name is recorded when she has chosen it.
                for (var i = line.VoiceClipsKr(0).StartsWith("CALLNAME", StringComparison.Ordinal) ? 1 : 0; i < line.VoiceClipsKrLength; i++)
                    faults.AddRange(Speak(she, line.AnimationName, line.VoiceClipsKr(i))
                        .Select(fault => $"{row.DevName} {line.AnimationName} {line.VoiceClipsKr(i)}: {fault}"));
            // Removed before the next student comes, so that the portraits don't pile up in the
            // loop.
            EngineObject.DestroyNow(she.SceneObject);
        }
        Assert.Empty(faults);
    }

    [Fact]
    public void A_story_s_face_brings_its_arms_and_the_next_one_takes_them_back()
    {
        var she = SceneObject.Instantiate(AssetLoader.LoadNow("UIs/03_Scenario/02_Character/CharacterSpine_Ren")
            .As<Template>()!.Root.GetComponent<PortraitSpineCharacter>()!);
        var arms = new List<string?>();
        // Faces with a suffix bring arms of their own, plain ones go back to the usual arms. The
        // order covers plain to special, special to special, and special back to plain.
        foreach (var face in (string[])["02", "02_letter", "04_point", "06_letter", "01"])
        {
            she.PlayTalkAnimation(face);
            // Longer than until a blink.
            Run(6);
            arms.Add(she.SkeletonAnimation!.Skeleton!.Slots[she.SkeletonAnimation.Data!.FindSlot("arms")].Attachment?.Name);
        }
        Assert.Equal(["arms", "arms_letter", "arms_point", "arms_letter", "arms"], arms);
    }

    [Theory]
    [InlineData("line")]
    [InlineData("fade in")]
    [InlineData("fade out")]
    public void Left_in_the_middle_she_is_idle_visible_and_to_be_touched_on_return(string what)
    {
        var screen = new SceneObject("screen");
        var she = SceneObject.Instantiate(AssetLoader.LoadNow("UIs/03_Scenario/02_Character/CharacterSpine_Ren")
            .As<Template>()!.Root.GetComponent<PortraitSpineCharacter>()!, screen.Transform);
        var dialog = new SceneObject("dialog", screen.Transform).AddComponent<ChatDialog>();
        // Wires the touch as a screen would: a click on her body starts the dialogue.
        she.BodyTouchCB = dialog.StartDialog;
        dialog.Init(DialogCategory.UILobby, 10001, DialogCondition.Enter, she);
        Run(0.5f);
        ITouchHandler body = she.GetComponentInChildren<SpineCharacterBodyTouch>(includeInactive: true)!;
        if (what == "line")
            body.OnClick();
        else
            she.SetFadeForScenario(what == "fade in" ? PortraitSpineCharacter.ScenarioCharacterFade.FADE_IN
                : PortraitSpineCharacter.ScenarioCharacterFade.FADE_OUT);
        Run(0.1f);
        // After a tenth of a second the line is still being spoken, or the fade is still under way
        // with no line playing. So the screen is really left in the middle.
        Assert.Equal(what == "line", dialog.IsPlaying);

        screen.SetActive(false);
        Run(0.5f);
        screen.SetActive(true);
        Run(0.5f);
        // White is the untinted colour, so a fade that was cut off must leave no trace in the
        // material.
        Assert.Equal((true, true, true, Color.White),
            (she.ActiveAndEnabled, she.IsInteractive(), she.IsIdle(true), she.InstMaterial!.GetColor("_Color")));
        // Being idle isn't enough: a touch has to start a new line as well.
        body.OnClick();
        Assert.True(dialog.IsPlaying);
    }

    [Theory]
    [InlineData(7, "CV_Morning")]
    [InlineData(13, "CV_Day")]
    [InlineData(19, "CV_Evening")]
    [InlineData(2, "CV_Night")]
    public void Every_student_greets_by_the_hour_and_after_a_battle_and_never_twice_alike(int hour, string entry)
    {
        // Fixes the player's clock at the given hour, which decides between the four greetings of
        // the day.
        using var player = Player.Use(new Visitor(new DateTime(2026, 3, 5, hour, 0, 0)));
        foreach (var id in DataManager.GetTable<CharacterDialogExcelTable>().Rows().Select(static line => line.CharacterId).Distinct())
        {
            // What was said last and how a battle ended is remembered outside the dialogue object,
            // so it would carry over from the student before.
            DialogOccasion.Forget();
            string[] usual = [.. Enumerable.Range(0, 8).Select(_ => Greet(id))];
            // Among eight greetings exactly two entries may occur, and both must. True sorts after
            // false, so descending order puts the hour's entry first, whichever was said first.
            Assert.Equal([entry, "CV_Greeting"], usual.Distinct().OrderByDescending(said => said == entry));
            // Pairs each greeting with the one after it, so that no two in a row are the same.
            Assert.DoesNotContain(usual.Zip(usual.Skip(1)), static pair => pair.First == pair.Second);
            // The case at two o'clock takes the defeat, the other three a victory.
            DialogOccasion.RememberBattle(hour != 2);
            Assert.Equal(hour != 2 ? "CV_Won" : "CV_Lost", Greet(id));
            // The battle is mentioned once. The greeting after that is one of the usual two again.
            Assert.Contains(Greet(id), usual);
        }
    }

    /// <summary>As when the player comes into the lobby. Gives the entry of what she says.</summary>
    private static string Greet(long id)
    {
        var dialog = new SceneObject("dialog").AddComponent<ChatDialog>();
        dialog.Init(DialogCategory.UILobby, id, DialogCondition.Enter, null);
        dialog.StartDialog();
        // StartDialog leaves the group it chose in prevGroupId, which is read before the object
        // goes and then looked up for its entry.
        var said = dialog.prevGroupId;
        EngineObject.DestroyNow(dialog.SceneObject);
        return DataManager.GetTable<CharacterDialogExcelTable>().Rows().First(line => line.CharacterId == id && line.GroupId == said)
            .LocalizeCVGroup;
    }

    private sealed class Visitor(DateTime time) : NoPlayer
    {
        public override DateTime Time => time;
    }

    /// <summary>
    /// Yields a fault for each thing that goes wrong while she speaks one clip. It goes on after a
    /// fault, and it does its work only as the caller enumerates it.
    /// </summary>
    private static IEnumerable<string> Speak(PortraitSpineCharacter she, string face, string voice)
    {
        she.PlayTalkAnimation(face);
        Run(0.3f);
        // Taken 0.3 seconds into the face, as the state to compare with during and after the line.
        var before = Face(she);
        if (!DataManager.Need<SpineLipsyncData>().Repository!.TryPlayLipsync(face, voice, she))
            yield return "no mouth for that face";
        var tracks = she.SkeletonAnimation!.Tracks!;
        // A clip that isn't found lasts 0 seconds: the loop is skipped, and the count of openings
        // reports it.
        var seconds = tracks.Data.FindClip(voice)?.Duration ?? 0;
        var openings = new HashSet<int>();
        for (var at = 0f; at < seconds; at += 1 / 60f)
        {
            Run(1 / 60f);
            var (mouth, rest) = Face(she);
            // Sorts the mouth's width into steps of a tenth: a scale of 0.57 counts as 5. Any
            // other mouth shape counts as 0.
            openings.Add(mouth == "moutha" ? (int)(she.SkeletonAnimation.Skeleton!.Bones[tracks.Data.FindBone("mouth")].Scale.X * 10) : 0);
            if (rest != before.Others)
                yield return $"{before.Others} became {rest}";
        }
        // Fewer than three different widths means that the mouth hardly moved.
        if (openings.Count < 3)
            yield return $"{openings.Count} openings in {seconds:F1} s";
        Run(0.5f);
        // By now the mouth too must be back to its shape from before the line, not only the other
        // parts.
        if (Face(she) != before)
            yield return $"{before} became {Face(she)}";
        she.ReturnToIdle();
        Run(0.5f);
        if (!she.IsIdle(true))
            yield return "not idle";
    }

    /// <summary>The eyes may blink meanwhile.</summary>
    private static (string? Mouth, string Others) Face(PortraitSpineCharacter she)
    {
        var (data, slots) = (she.SkeletonAnimation!.Data!, she.SkeletonAnimation.Skeleton!.Slots);
        // Kept in two parts, since the mouth may change during a line and the rest may not. An
        // empty slot gives null.
        return (Shown("mouth"), string.Join(' ', Shown("brows"), Shown("cheeks"), Shown("mark")));

        string? Shown(string slot) => slots[data.FindSlot(slot)].Attachment?.Name;
    }

    private static void Run(float seconds)
    {
        // Rounds to whole frames: 0.3 seconds are 18 frames, and one sixtieth is a single frame.
        for (var frames = (int)MathF.Round(seconds * 60); frames > 0; frames--)
            GameLoop.Frame(1 / 60f);
    }
}
