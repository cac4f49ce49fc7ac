/*
 * Follows speech sounds on their way to mouth movement: timed phones become shapes, optimizers
 * adjust the timing, and the result is written as JSON or scale keyframes. Times are whole
 * hundredths of a second. Phones and Shapes parse short texts into timelines and Told prints them
 * again, so a test row reads as before and after. The last test gives a repository files it can't
 * use.
 */
using System.Globalization;
using Zorv.LipSync;

namespace Zorv.Game.Tests.Presentation;

public class LipSyncTests
{
    /// <summary>"a 0 30, p 30 40".</summary>
    private static List<TimedValue<string>> Phones(string text) => [.. text.Split(", ").Select(static phone => phone.Split(' '))
        .Select(static parts => new TimedValue<string>(int.Parse(parts[1], CultureInfo.InvariantCulture),
            int.Parse(parts[2], CultureInfo.InvariantCulture), parts[0]))];

    /// <summary>
    /// The first character of a value names the shape, and time that no item covers is filled with
    /// X.
    /// </summary>
    private static ContinuousTimestamp<MouthShape> Shapes(string text) => new Timeline<MouthShape>(Phones(text)
        .Select(static item => new TimedValue<MouthShape>(item.TimeRange, MouthShapeExtensions.FromChar(item.Value[0]))))
        .ToContinuousTimestamp(MouthShape.X);

    private static string Told<T>(IEnumerable<TimedValue<T>> shapes) =>
        string.Join(", ", shapes.Select(static item => $"{item.Value} {item.BeginTime} {item.EndTime}"));

    /// <summary>
    /// The result ends 35 after the last phone, so 60 becomes 95. In the third row h takes the
    /// shape of the o after it, E from 90 to 135. With less detail the B of t, only 10 long, is
    /// absorbed by A.
    /// </summary>
    [Theory]
    [InlineData("a 0 30, p 30 40, a 40 60", false, "D 0 12, C 12 18, A 18 30, D 30 60, C 60 66, A 66 95")]
    [InlineData("a 0 30, p 30 40, a 40 60", true, "D 0 12, C 12 18, A 18 30, D 30 60, C 60 66, A 66 95")]
    [InlineData("f 10 30, u 30 60, X 60 90, h 90 110, o 110 135", false, "B 10 30, F 30 60, A 60 90, E 90 135, A 135 170")]
    [InlineData("n 0 15, i 15 30, n 30 45, i 45 60, n 60 75, i 75 90", false, "C 0 30, B 30 90, A 90 125")]
    [InlineData("t 0 10, m 10 33", false, "B 0 10, A 10 68")]
    [InlineData("t 0 10, m 10 33", true, "A 0 68")]
    [InlineData("a 0 10", false, "D 0 10, C 10 16, A 16 45")]
    public void Phones_become_mouth_shapes(string phones, bool lessDetail, string shapes) =>
        Assert.Equal(shapes, Told(MouthAnimator.Animate(Phones(phones), MouthShapeExtensions.basicShapes, lessDetail)));

    [Fact]
    public void A_face_with_more_mouths_shows_them()
    {
        // The same phones gave B and A with the basic set, where G and X stand now.
        Assert.Equal("G 10 30, F 30 60, X 60 90, E 90 135, X 135 170",
            Told(MouthAnimator.Animate(Phones("f 10 30, u 30 60, X 60 90, h 90 110, o 110 135"), MouthShapeExtensions.allShapes, false)));
        // F is missing, the shape that u takes above, and Animate refuses the set.
        var few = new ShapeSet(MouthShape.A, MouthShape.B, MouthShape.C, MouthShape.D, MouthShape.E);
        Assert.Throws<ArgumentException>(() => MouthAnimator.Animate(Phones("u 0 20"), few, false));
    }

    /// <summary>
    /// In the third row A and C have only 10 between them, from 40 to 50: A goes, and C starts at
    /// 42 to last 8. In the last row the short shapes before the long X vanish.
    /// </summary>
    [Theory]
    [InlineData("D 0 20", "D 0 20")]
    [InlineData("X 0 40, A 40 45, C 45 50, X 50 100", "X 0 40, A 40 45, C 45 50, X 50 100")]
    [InlineData("B 0 20, X 20 40, A 40 45, C 45 50, X 50 100", "B 0 20, X 20 42, C 42 50, X 50 100")]
    [InlineData("A 0 5, B 5 8, X 8 100", "X 0 100")]
    public void Short_openings_get_time_or_go(string before, string after) =>
        Assert.Equal(after, Told(new TimingOptimizer(LipSyncTiming.Normal).OptimizeTiming(Shapes(before))));

    /// <summary>
    /// In the first row the short C and B go, and D lasts 20 into the pause that began at 52. The
    /// closing X then runs 35 past the old end, to 135; the second row gains such an X.
    /// </summary>
    [Theory]
    [InlineData("X 0 10, D 10 40, C 40 48, B 48 52, X 52 100", "X 0 10, D 10 72, X 72 135")]
    [InlineData("X 0 10, D 10 40, B 40 60", "X 0 10, D 10 40, B 40 60, X 60 95")]
    public void A_mouth_lingers_into_a_long_pause(string before, string after) =>
        Assert.Equal(after, Told(EndExtender.ExtendEnding(Shapes(before))));

    /// <summary>
    /// A pause of 10 is filled by the shape before it. One of 15 gets a shape that depends on both
    /// neighbours, and stays X between two Bs.
    /// </summary>
    [Theory]
    [InlineData("D 0 20, X 20 30, B 30 50", "D 0 30, B 30 50")]
    [InlineData("D 0 20, X 20 35, B 35 50", "D 0 20, C 20 35, B 35 50")]
    [InlineData("D 0 20, X 20 35, C 35 50", "D 0 20, B 20 35, C 35 50")]
    [InlineData("B 0 20, X 20 35, B 35 50", "B 0 20, X 20 35, B 35 50")]
    public void Short_pauses_dont_close_it(string before, string after) =>
        Assert.Equal(after, Told(PauseOptimizer.AnimatePauses(Shapes(before))));

    /// <summary>
    /// The shape between lasts 6. Depending on the pair it takes its time from the first shape (24
    /// to 30), the second (30 to 36) or half from each (27 to 33). A D of only 14 gives nothing up.
    /// </summary>
    [Theory]
    [InlineData("D 0 30, A 30 100", "D 0 24, C 24 30, A 30 100")]
    [InlineData("D 0 30, B 30 100", "D 0 27, C 27 33, B 33 100")]
    [InlineData("H 0 30, F 30 100", "H 0 30, E 30 36, F 36 100")]
    [InlineData("D 0 14, A 14 100", "D 0 14, A 14 100")]
    public void It_passes_through_shapes_between(string before, string after) =>
        Assert.Equal(after, Told(TweeningOptimizer.InsertTweens(Shapes(before))));

    [Fact]
    public void Neighbours_join_backwards_but_keep_a_boundary_ahead()
    {
        var time = new ContinuousTimestamp<MouthShape>(0, 30, MouthShape.X);
        // A is cut to begin at 0, and C lies outside the range and is dropped. The B put in front
        // of another B stays a segment of its own.
        foreach (var item in Phones("B 20 30, B 10 20, A -5 10, C 30 40, B 10 20"))
            time.Insert(new(item.TimeRange, MouthShapeExtensions.FromChar(item.Value[0])));
        Assert.Equal("A 0 10, B 10 20, B 20 30", Told(time));
        // The end of the range is exclusive, so nothing is found at 30.
        Assert.Equal((MouthShape.Invalid, null), (time.FindValueAt(30), time.FindSegmentAt(30)));
        Assert.Equal("a 0 5, i 5 20", Told(new Timeline<string>(Phones("a 0 10, i 5 20")).ToContinuousTimestamp("X")));
    }

    /// <summary>Whatever a voice tool writes, as long as it has a length, becomes an animation without gaps.</summary>
    [Fact]
    public void Any_list_of_known_phones_can_be_shown()
    {
        // The fixed seed makes the same 2000 lists on each run, so a failure can be repeated.
        var random = new Random(7);
        string[] phones = ["a", "i", "u", "e", "o", "U", "I", "oe", "ei", "N", "X", "m", "n", "l", "r", "y", "w", "f", "h", "s", "ts", "p",
            "b", "t", "k", "kya"];
        for (var run = 0; run < 2000; run++)
        {
            var time = random.Next(-20, 200);
            var line = new List<TimedValue<string>>();
            for (var i = random.Next(1, 14); i > 0; i--)
            {
                // Starts between 6 before and 11 after the previous end, so phones overlap as well
                // as leave gaps. The assignment in the next line moves time to the new end.
                var begin = time + random.Next(-6, 12);
                line.Add(new(begin, time = begin + random.Next(1, 40), phones[random.Next(phones.Length)]));
            }
            var shapes = MouthAnimator.Animate(line, MouthShapeExtensions.basicShapes, random.Next(2) == 0);
            Assert.Equal((line.Min(phone => phone.BeginTime), line.Max(phone => phone.EndTime) + 35),
                (shapes[0].BeginTime, shapes[^1].EndTime));
            for (var i = 1; i < shapes.Count; i++)
                Assert.True(shapes[i].BeginTime == shapes[i - 1].EndTime && shapes[i].Value != shapes[i - 1].Value, Told(line));
        }
    }

    [Fact]
    public void Cues_and_mouths_keep_their_text()
    {
        const string cues = """{"phoneCues":[{"start":0.0,"end":0.129,"value":"m"},{"start":0.129,"end":0.57,"value":"a"}]}""";
        // 0.129 becomes 12: the cue's time is cut off, not rounded to 13.
        Assert.Equal("m 0 12, a 12 57", Told(ConvertPhoneJsonToLipsyncJson.ToTimedPhones(ConvertPhoneJsonToLipsyncJson.ReadCues(cues)!)));
        var json = ConvertPhoneJsonToLipsyncJson.ConvertLine(cues);
        Assert.StartsWith("""{"Items":[{"begin":0,"end":""", json);
        Assert.DoesNotContain(' ', json);
        Assert.Equal(json, JsonListHelper.ToJson(JsonListHelper.FromJson<MouthSegmentData>(json)));
        // TimeToFrame rounds, with halves going to the even frame: 12.5 gives 12 but 13.5 gives
        // 14.
        Assert.Equal((12, 14, 2, 100),
            (LipsyncUtils.TimeToFrame(0.125f), LipsyncUtils.TimeToFrame(0.135f), LipsyncUtils.TimeToFrame(0.025f),
                LipsyncUtils.TimeToFrame(1)));
    }

    [Fact]
    public void The_mouth_opens_as_far_as_its_shapes()
    {
        // Here each shape has keys at its start, 0.08 before its end and 0.01 before its end. C,
        // from 0.12 to 0.3, holds 0.8 until 0.22 and sinks to 0.1 at 0.29. One more key closes the
        // line at 0.5.
        var keys = SpineProcess.ExtractScaleKeyframes([.. Shapes("X 0 12, C 12 30, A 30 40, X 40 50")]);
        Assert.Equal("0:1 0.04:1 0.11:1 0.12:0.8 0.22:0.8 0.29:0.1 0.3:1 0.32:1 0.39:1 0.4:1 0.42:1 0.49:1 0.5:1",
            string.Join(' ', keys.Select(static key => FormattableString.Invariant($"{key.FrameTime}:{key.YScale}"))));
    }

    private static string Cues(int count, string phone = "a") =>
        "{\"phoneCues\":[" + string.Join(',', Enumerable.Range(0, count).Select(i => FormattableString.Invariant(
            $"{{\"start\":{i * 0.1f:F1},\"end\":{i * 0.1f + 0.1f:F1},\"value\":\"{phone}\"}}"))) + "]}";

    /// <summary>The file comes from outside and is read in the login.</summary>
    [Fact]
    public void A_call_name_that_cant_be_used_holds_nobody_up_and_changes_nothing()
    {
        var repository = new LipsyncDataRepository(default);
        // A usable entry comes first, so there is something that a bad file could damage.
        repository.AddLipsyncOverride("CALLNAME1", Cues(3));
        Assert.True(repository.TryGetMouthSegmentKeyFrames("CALLNAME1", out var before));
        // Broken in syntax, structure or content: among them an unknown phone, brackets nested
        // 100,000 deep, an end before its start, and 5000 cues, which make 500 seconds.
        string[] files =
        [
            " ", "{}", "null", "[]", "{", "not json", "{\"phoneCues\":null}", "{\"phoneCues\":[]}", "{\"phoneCues\":[{}]}", Cues(2, "?"),
            new string('[', 100_000),
            "{\"phoneCues\":[{\"start\":1,\"end\":0,\"value\":\"a\"}]}", Cues(5000),
        ];
        var watch = System.Diagnostics.Stopwatch.StartNew();
        foreach (var file in files.Append(""))
            repository.AddLipsyncOverride("CALLNAME1", file);
        // The limit is for the files together, and an exception from one of them would fail the
        // test as well.
        Assert.InRange(watch.Elapsed.TotalSeconds, 0, 10);
        Assert.True(repository.TryGetMouthSegmentKeyFrames("CALLNAME1", out var after));
        Assert.Equal(before, after);
    }
}
