/*
 * Plays whole stories through ScenarioTask and the real story screen, with random taps, chosen
 * answers and missing files. Watch drives a story frame by frame: it notes the steps, lets Look
 * compare the text box with the current step, and lets Fidget tap about. Look gathers its findings
 * in a list that the first test reads at the end, while a story that stops or repeats a step fails
 * at once in Watch. Damaged wraps the asset source, to learn which files a story asks for and then
 * to withhold them one at a time.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Every story of the sample world, watched by a player that can't keep her fingers still.</summary>
[Collection(World.Collection)]
public sealed class StoryPlayTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>
    /// Counted in frames of 1/30 second: 24000 of them are 800 seconds of play, after which a story
    /// counts as stuck.
    /// </summary>
    private const int LongestStory = 60 * 400;

    /// <summary>
    /// Beginnings and endings of addresses, by which the missing-file test sorts what a story has
    /// asked for.
    /// </summary>
    private static readonly string[] Kinds = ["uis/03_scenario/", "effect/", "audio/"], Parts = ["_data", "_clips", "_page", "_patted"];

    /// <summary>
    /// Filled by Look without stopping the story, so one run can report several wrong lines.
    /// </summary>
    private readonly List<string> faults = [];

    /// <summary>
    /// A group has a row for each of its steps, so the ids are made distinct to give one case per
    /// story. StoryCastTests takes its cases from here too.
    /// </summary>
    public static TheoryData<long> Stories =>
        [.. new WorldTables()["ScenarioScriptMain1"].Select(static row => long.Parse($"{row["GroupId"]}")).Distinct()];

    [Theory]
    [MemberData(nameof(Stories))]
    public void Whatever_is_tapped_each_line_is_seen_once_and_the_story_ends(long group)
    {
        // Three fixed seeds give three different but repeatable ways of tapping, the middle one in
        // Japanese.
        foreach (var (language, seed) in new[] { (Language.Kr, 1), (Language.Jp, 2), (Language.Kr, 3) })
        {
            GameSetting.Language = language;
            Watch(group, new Random(seed));
        }
        Assert.Empty(faults);
        // There is no server that hears of the answers.
        Assert.DoesNotContain(World.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal)
            && !line.Contains("NetworkTask"));
    }

    [Theory]
    [InlineData(0, "조정부니까요", "반만요")]
    [InlineData(1, "반만요", "조정부니까요")]
    public void An_answer_leads_to_its_own_lines_and_back_and_the_log_keeps_both(int answer, string own, string other)
    {
        // The line at which both answers have joined again. Waiting for it makes sure that the
        // chosen branch was played to its end and is in the log.
        const string after = "종이 울리면 물이 집에 가요.";
        GameSetting.Language = Language.Kr;
        TaskManager.Instance.AddTask<ScenarioTask>().StartScenarioGroupContinuous([110101], null, 0, true);
        UIScenarioNew? screen = null;
        var chosen = "";
        // The condition doesn't just look, it plays: each call answers or taps once and returns
        // false until the joining line stands in the box.
        Assert.True(World.Until(() =>
        {
            Thread.Sleep(1);
            screen = Manager.Get<UIScenarioNew>();
            if (screen is not { IsStanding: true })
                return false;
            if (screen.script.typeEffect.OriginalText.StartsWith(after, StringComparison.Ordinal))
                return true;
            // The empty string marks that nothing was chosen yet, so one answer is given. Its text
            // is kept before the tap, to be found in the log later.
            if (chosen == "" && screen.selection.SceneObject.ActiveInHierarchy)
            {
                var element = screen.selection.GetComponentsInChildren<UIScenarioSelectionElement>()[answer];
                chosen = element.answer.Text;
                element.OnSelect();
            }
            else if (screen.touchArea.SceneObject.ActiveInHierarchy)
            {
                screen.OnTouch();
            }
            return false;
        }, 120));
        screen!.OnClickShowLog();
        // What lies below it isn't touched.
        Tap(screen.buttons.autoToggle);
        Assert.False(screen.buttons.autoToggle.Value);
        var log = screen.logPanel.GetComponentsInChildren<UIScenarioScriptLogUnit>();
        string[] lines = [.. log.Select(static unit => unit.text.Text)];
        Assert.Contains(chosen, lines);
        Assert.Contains(lines, line => line.StartsWith(own, StringComparison.Ordinal));
        Assert.DoesNotContain(lines, line => line.StartsWith(other, StringComparison.Ordinal));
        // Her greeting was spoken, and can be heard again.
        log.First(static unit => unit.voiceButton.SceneObject.ActiveInHierarchy).OnClickVoiceButton();
        // The story was left in the middle, so its task is taken away by hand.
        TaskManager.Instance.RemoveTask<ScenarioTask>();
    }

    /// <summary>Passes on what there is, but for one file.</summary>
    private sealed class Damaged(AssetSource whole) : AssetSource
    {
        /// <summary>
        /// Addresses that were found and handed out. What the whole source doesn't know, and the
        /// file withheld, are left out.
        /// </summary>
        public HashSet<string> Asked { get; } = [];

        public string Missing { get; set; } = "";

        public override AssetEntry? Find(string address)
        {
            if (whole.Find(address) is not AssetEntry found || address == Missing)
                return null;
            // A HashSet can't bear two writers at once, so additions take turns should files be
            // asked for from several threads.
            lock (Asked)
                Asked.Add(address);
            return found;
        }

        public override IEnumerable<AssetEntry> WithLabel(string label) => whole.WithLabel(label);

        public override byte[] Read(AssetEntry entry) => whole.Read(entry);
    }

    [Fact]
    public void A_missing_file_keeps_no_story_from_its_end()
    {
        // Has to be in place before the first run, which is undamaged and fills Asked with what
        // the rehearsal needs.
        var source = new Damaged(AssetLoader.Source);
        AssetLoader.Source = source;
        Assert.Equal(StoryShots.RehearsalSteps, DataManager.Need<ScenarioData>().GetScenarioGroup(StoryShots.Rehearsal)!.Count());
        Watch(StoryShots.Rehearsal, new Random(5));
        // One of each kind: pictures, portraits and what they are made of, effects, sounds.
        var files = source.Asked.Where(static address => Kinds.Any(kind => address.StartsWith(kind, StringComparison.Ordinal)))
            .Order(StringComparer.Ordinal)
            .GroupBy(static address =>
                (Path.GetDirectoryName(address), Parts.FirstOrDefault(part => address.EndsWith(part, StringComparison.Ordinal))))
                .Select(static kind => kind.First()).ToArray();
        // Files share a kind when folder and ending agree: "effect/a_data" and "effect/b_data"
        // give one entry, the first in ordinal order. The count guards against a list so short
        // that the loop would prove little.
        Assert.True(files.Length > 10);
        foreach (var file in files)
        {
            // What is already loaded would not be asked for again, and the missing file would go
            // unnoticed. So the handles are released, their table emptied and the assets unloaded
            // before the file is withheld.
            foreach (var handle in ResourceService.HandleTable.Values)
                handle.ReleaseAll();
            ResourceService.HandleTable.Clear();
            AssetLoader.UnloadUnused();
            World.Frames(3);
            // Cleared for each file, so that the count below concerns this run alone.
            World.Lines.Clear();
            source.Missing = file;
            Watch(StoryShots.Rehearsal, new Random(5));
            // The loss has to be reported, and once: no line means that it passed in silence, two
            // that it was reported again.
            Assert.True(World.Lines.Count(line => line.Contains(file)) == 1, $"{file}: {string.Join("\n", World.Lines)}");
        }
    }

    /// <summary>
    /// Plays one story to its end and fails if it stalls, shows a step twice or out of order, or
    /// leaves its screen open. The same seed gives the same sequence of draws.
    /// </summary>
    private void Watch(long group, Random random)
    {
        var ends = 0;
        var seen = new List<long>();
        TaskManager.Instance.AddTask<ScenarioTask>().StartScenarioGroupContinuous([group], () => ends++, 0, true);
        // Ends with the first callback or with the frame limit; the check after the loop tells the
        // two apart.
        for (var frame = 0; frame < LongestStory && ends == 0; frame++)
        {
            World.Frames(1, 1 / 30f);
            // Steps are looked at and tapped only while the screen stands and input is open.
            // Frames of loading and fading still count towards the limit.
            if (TaskManager.Instance.GetTask<ScenarioTask>()?.CurrentScenario is not ScenarioScriptInfo step
                || Manager.Get<UIScenarioNew>() is not { IsStanding: true } screen || !UIManager.CanInputLayer.CanInput)
            {
                // Files come in their own time.
                Thread.Sleep(1);
                continue;
            }
            // Noted only when the step changes, so a step standing for many frames appears once,
            // and one that returns appears twice.
            if (seen.Count == 0 || seen[^1] != step.Index)
                seen.Add(step.Index);
            Look(screen, step);
            if (random.Next(4) == 0)
                Fidget(screen, random);
        }
        Assert.True(ends == 1, $"Story {group} stands still at step {seen.LastOrDefault()}: {UIManager.CanInputLayer.GetInputLayerString()} {string.Join("\n", World.Lines)}");
        // Rising without repeats, but gaps are allowed, since an answer skips the lines of the
        // other: 1, 2, 5 passes, 1, 2, 1 and 1, 3, 2 fail.
        Assert.Equal(seen.Distinct().Order(), seen);
        World.Frames(5);
        Assert.False(Manager.IsOpened<UIScenarioNew>());
    }

    /// <summary>What stands in the box is what this step says, with its speaker.</summary>
    private void Look(UIScenarioNew screen, ScenarioScriptInfo step)
    {
        // A hidden box, a step without words and a step with a transition have no text to compare.
        if (!screen.script.SceneObject.ActiveInHierarchy || step.Script == "" || step.Transition != 0)
            return;
        // A step without a speaker must show an empty name, not the one of the step before.
        var speaker = step.HashCharacterName == "" ? "" : DataManager.Need<ScenarioData>().GetScenarioCharacterName(step.HashCharacterName);
        if (screen.script.typeEffect.OriginalText != step.Script || screen.script.charNameText.Text != speaker)
            faults.Add($"step {step.Index}: {screen.script.charNameText.Text}: {screen.script.typeEffect.OriginalText}");
    }

    /// <summary>
    /// Does one thing that the screen allows at this moment. An open log covers the rest, so
    /// closing it comes first and ends the turn.
    /// </summary>
    private static void Fidget(UIScenarioNew screen, Random random)
    {
        if (screen.logPanel.SceneObject.ActiveInHierarchy)
        {
            screen.CloseLog();
            return;
        }
        UIScenarioSelectionElement[] answers = screen.selection.SceneObject.ActiveInHierarchy
            ? [.. screen.selection.GetComponentsInChildren<UIScenarioSelectionElement>()] : [];
        // Draws 0 to 2 go to the menu if it is visible. Other draws, and those when it isn't, fall
        // to the first case that fits, in order: hidden interface, answers, touch zone, touch
        // area. With answers showing, a 7 selects one of them. If nothing fits, nothing is tapped.
        switch (random.Next(12))
        {
            case 0 when screen.buttons.menu.ActiveInHierarchy:
                screen.buttons.autoToggle.Value = !screen.buttons.autoToggle.Value;
                break;
            case 1 when screen.buttons.menu.ActiveInHierarchy:
                screen.OnClickShowLog();
                break;
            case 2 when screen.buttons.menu.ActiveInHierarchy:
                screen.buttons.OnClickHideUIs();
                break;
            case var _ when screen.buttons.IsInterfaceHidden:
                screen.buttons.OnClickShowUIs();
                // As a window of another size has it.
                screen.script.nicknameText.UpdateAnchors();
                Assert.True(screen.script.nicknameText.Transform.LocalPosition.X > screen.script.charNameText.Transform.LocalPosition.X);
                break;
            case var _ when answers.Length > 0:
                // Two fingers at once.
                answers[random.Next(answers.Length)].OnSelect();
                answers[0].OnSelect();
                break;
            case var _ when screen.touchZone.SceneObject.ActiveInHierarchy:
                screen.touchZone.OnClickButton();
                break;
            case var _ when screen.touchArea.SceneObject.ActiveInHierarchy:
                screen.OnTouch();
                break;
        }
    }
}
