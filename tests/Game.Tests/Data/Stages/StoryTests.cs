/*
 * Checks how story scripts are found, how one step of a script is read, and how episodes are
 * ordered. The first and last tests load data classes over rows held in TablesInMemory. The middle
 * one needs no tables: Read hands a script straight to the parser. Script lines are separated by
 * line breaks, and each is a command, a character or a choice.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class StoryTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void A_story_is_read_when_it_is_played()
    {
        static object Line(long group, string text) => new { GroupId = group, ScriptKr = "#na;" + text };
        tables.WithConstants().With("ScenarioScriptMain1", Line(5, "a"), Line(6, "x"), Line(5, "b"))
            .With("ScenarioScriptEvent2", Line(6, "y"))
            .With("ScenarioCharacterName", new { CharacterName = XXHashService.CalculateHash("Ren"), NameKR = "렌", NameJP = "レン" });
        tables.Load<ConstData>();
        var stories = tables.Load<ScenarioData>();
        // The loaded tables are dropped before the first question, so the lines must be fetched
        // from the source when a group is asked for.
        DataManager.ClearFlatTableObject();
        // The index follows the row in the table and not the place in the group: row 0 gives 3 and
        // row 2 gives 5, because the line of group 6 between them counts too.
        Assert.Equal([(3, "a"), (5, "b")], stories.GetScenarioGroup(5)!.Select(line => (line.Index, line.Script)));
        // Split over two tables: the first one that has the group counts.
        Assert.Equal(["y"], stories.GetScenarioGroup(6)!.Select(line => line.Script));
        // An unknown group gives null, while an unknown name below gives a text that says so.
        Assert.Null(stories.GetScenarioGroup(7));
        Assert.Equal("렌", stories.GetScenarioCharacterName("Ren"));
        Assert.Equal("NO NAME in ScennarioCharacterNameExcel : Nobody", stories.GetScenarioCharacterName("Nobody"));
        // A patch may bring other lines.
        tables.With("ScenarioScriptEvent2", Line(6, "z"));
        // Initialize forgets the groups already read; without it the old "y" could still be
        // answered.
        stories.Initialize();
        Assert.Equal(["z"], stories.GetScenarioGroup(6)!.Select(line => line.Script));
    }

    /// <summary>
    /// The callback receives each line that can't be read. A test that passes no list throws those
    /// lines away unseen.
    /// </summary>
    private static ScenarioScriptInfo Read(string script, string translated = "", List<string>? unreadable = null) =>
        ScenarioScriptInfo.FillScriptInfoScript(1, 0, 0, "", 0, 0, 0, "", 1, script, translated, "", line => (unreadable ?? []).Add(line))!;

    [Fact]
    public void A_step_tells_who_stands_where_and_what_is_said()
    {
        // Only Tomo has words, so he is the speaker, though Ren is named first. "#n" inside the
        // words is a line break, and WAIT counts in milliseconds.
        var step = Read("3;Ren;02\n#3;a\n#3;em;Sweat\n#b2;mb1\n1;Tomo;03;Hello#nthere\n#bgshake\n#WAIT;1500\n#all;hide");
        Assert.Equal(("Tomo", "Hello\nthere", 1.5f, true), (step.HashCharacterName, step.Script, step.WaitTimeSecond, step.BgShake));
        // Three lines speak of place 3 but make one key, and the keys keep the order in which the
        // places are first named.
        Assert.Equal([ScenarioCharacterTarget.Front3, ScenarioCharacterTarget.Back2, ScenarioCharacterTarget.Front1,
            ScenarioCharacterTarget.All], step.ControlInfoTable.Keys);

        var question = Read("[s]Yes\n[s2]No\n[ns3]Why\n[sx]Lost\nnothing at all");
        // The number in the brackets is the number of the choice, and none means 0. "[sx]" has no
        // readable number and is left out, and the plain last line doesn't become the script.
        Assert.Equal([(0, "Yes"), (2, "No"), (3, "Why")], question.Selections);
        Assert.Equal((true, false, ""), (question.IsSelection, question.ShowScriptOnSelection, question.Script));

        var zoom = Read("#zmlt;move;100,-200;1580;500").BgZoomInfo!;
        Assert.Equal((new System.Numerics.Vector3(-890, 755, 0), 2, 0.5f), (zoom.Destination, zoom.Scale, zoom.MoveDuration));
        // A command is known in any case, its variants are not.
        Assert.Equal((ScenarioZoomAnchors.Center, false),
            (Read("#ZMLT;move;100,-200;1580;500").BgZoomInfo!.Anchor, Read("#Video;Harbour").VideoInfo!.CanTouch));
        Assert.True(Read("#video;Harbour").VideoInfo!.CanTouch);
        var words = Read("#stm;[10,-20];serial;40;[log Ren]Hi[/log] there").ScreenTextInfo!;
        // The log tag is taken out of the text on screen. Only what it encloses goes to the log,
        // under the name in the tag.
        Assert.Equal(("Hi there", "Hi", "Ren", new System.Numerics.Vector2(10, -20)),
            (words.Text, words.LogText, words.HashCharacterName, words.Position));

        // A line that can't be read costs only itself.
        var unreadable = new List<string>();
        // The four commands before the last line lack a usable value, and each is reported once.
        Assert.Equal("Still here", Read("#fontsize;big\n#3;preset\n#title\n#zmc;instant\n#na;;Still here", unreadable: unreadable).Script);
        Assert.Equal(4, unreadable.Count);
    }

    [Fact]
    public void Episodes_stand_in_order_and_know_all_that_comes_before()
    {
        static object Episode(long id, long volume, long chapter, long episode, bool hide, params long[] before) => new
        {
            ModeId = id,
            ModeType = "Main",
            VolumeId = volume,
            ChapterId = chapter,
            EpisodeId = episode,
            Hide = hide,
            Open = true,
            ClearedModeId = before,
            ScenarioModeRewardId = id,
        };
        // The rows are out of order on purpose of the test: chapter 3 is hidden, 12 names a 0
        // among its prerequisites, 11 names 77, which has no row, and 21 and 22 wait for each
        // other.
        tables.With("ScenarioMode", Episode(14, 1, 4, 1, false, 12), Episode(12, 1, 2, 1, false, 0, 11), Episode(11, 1, 1, 1, false, 77),
            Episode(13, 1, 3, 1, true), Episode(21, 2, 1, 1, false, 22), Episode(22, 2, 1, 2, false, 21))
            .With("ScenarioModeReward", new { ScenarioModeRewardId = 11L, RewardParcelType = "Item", IsDisplayed = false },
                new { ScenarioModeRewardId = 12L, RewardParcelType = "None", IsDisplayed = true });
        var modes = tables.Load<ScenarioModeData>();
        Assert.Equal([1, 2, 4], modes.GetChapterIds(ScenarioModeTypes.Main, 1, false)!);
        // Hidden chapter 3 is stepped over in both directions, and 0 means that there is no
        // further chapter.
        Assert.Equal((4, 0, 2, 0),
            (modes.GetNextChapterId(ScenarioModeTypes.Main, 1, 2), modes.GetNextChapterId(ScenarioModeTypes.Main, 1, 4),
            modes.GetPrevChapterId(ScenarioModeTypes.Main, 1, 4), modes.GetPrevChapterId(ScenarioModeTypes.Main, 1, 1)));
        Assert.True(modes.TryGetPrerequisiteModeIds(14, out var before));
        // The chain is followed to its end: 14 needs 12, 12 needs 11, 11 needs 77. The 0 is
        // dropped, 77 stays though it has no row, and the result is sorted.
        Assert.Equal([11, 12, 77], before);
        Assert.True(modes.TryGetPrerequisiteModeIds(21, out var circle));
        // The walk ends although it leads back to 21, and an episode isn't its own prerequisite.
        Assert.Equal([22], circle);
        // With 11 cleared, chapter 2 is the first with something left to play; with every visible
        // chapter of the volume cleared, the answer is 1.
        Assert.Equal((2, 1), (modes.GetLastChapterByModeId(ScenarioModeTypes.Main, 1, [11]),
            modes.GetLastChapterByModeId(ScenarioModeTypes.Main, 1, [11, 12, 14])));
        Assert.Null(modes.GetExcels(ScenarioModeTypes.Replay));
        // A reward that isn't displayed still counts as a reward, and the list of displayed ones
        // is then empty and not null. For 12 the type None makes it no reward at all, displayed or
        // not.
        Assert.True(modes.TryGetRewards(11, out _) && !modes.TryGetDisplayedRewards(11, out var hidden) && hidden!.Count == 0);
        Assert.False(modes.TryGetRewards(12, out _));
    }
}
