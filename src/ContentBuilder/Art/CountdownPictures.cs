/*
 * Queues the pictures for two countdown boards, seven for each day of a board. Nothing is drawn
 * here: each step is put into `drawn` as an action, which hands a name, a size and a painter to
 * `add` once the caller runs it. The days left are not written in the tables but follow from a
 * row's place.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The boards of a countdown: each day belongs to a school.</summary>
internal static class CountdownPictures
{
    /// <summary>
    /// Rows stand in the order of the countdown, the last being one day before the end. A row added
    /// at the end raises the number of each row above it.
    /// </summary>
    private static readonly (string School, string Scene, string[] Students)[] days =
    [
        ("Highcourt", "Harbour", ["Juno", "Tomo"]),
        ("Fernhollow", "Park", ["Kaya", "Pell"]),
        ("Glasswick", "HarbourDusk", ["Isolde", "Mirae", "Ren"]),
    ];

    private static readonly (string School, string Scene, string[] Students)[] daysOfSecond =
    [
        ("Kestrelgate", "Park", ["Wen", "Saffi"]),
        ("Islemere", "HarbourDusk", ["Oriel", "Isolde"]),
        ("Brightwater", "Harbour", ["Kaya", "Ren", "Tomo"]),
    ];

    /// <summary>
    /// The second outline mirrors the first across a picture 900 wide: 820 becomes 80, and 560
    /// becomes 340.
    /// </summary>
    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        Add(drawn, add, "UICountdown", days, "M0 0 L820 0 L560 832 L0 832Z");
        Add(drawn, add, "UICountdown_2nd", daysOfSecond, "M80 0 L900 0 L900 832 L340 832Z");
    }

    private static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add, string board,
        (string School, string Scene, string[] Students)[] days, string side)
    {
        var folder = $"UIs/00_Images/Event/{board}/";
        for (var i = 0; i < days.Length; i++)
        {
            var (school, scene, students) = days[i];
            // With three rows the first has 3 days left and the last 1. Both values belong to this
            // turn of the loop, so the queued actions keep their own.
            var (color, left) = (Styles.Color("school", school), days.Length - i);
            drawn.Add(() => add($"{folder}Img_{board}_{school}_Line", 1480, 832, canvas =>
            {
                canvas.Save();
                Pictures.Scene(canvas, scene, 1480);
                canvas.Restore();
            }));
            drawn.Add(() => add($"{folder}Students_{school}", 1600, 900, canvas =>
            {
                // The middles are doubled for this picture: 400 lands at 800, half of its width.
                foreach (var who in RecruitPictures.Group(students))
                    Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2, 900, 256, who.Height, who.Scale);
            }));
            drawn.Add(() => add($"{folder}Img_{board}_{school}_Deco_1", 900, 832,
                canvas => canvas.Fill(side, color.Alpha(0.88))));
            drawn.Add(() => add($"{folder}Img_{board}_{school}_Deco_2", 400, 400, canvas => Pictures.Emblem(canvas, school, 400)));
            drawn.Add(() => add($"{folder}Imgfont_{board}_{school}_School", 800, 130,
                canvas => canvas.Write(school.ToUpperInvariant(), 10, 100, 96, Palette.White, width: 780)));
            // The number is set into the words of each language, so the first of three days reads
            // "3일 전" and "あと3日".
            foreach (var (language, words) in new[] { ("Kr", $"{left}일 전"), ("Jp", $"あと{left}日") })
                drawn.Add(() => add($"{folder}Imgfont_{board}_{school}_{language}", 800, 300, canvas =>
                    canvas.Write(words, 20, 220, 210, Palette.Sun, outline: 10, outlineColor: Palette.Navy, width: 760)));
        }
    }
}
