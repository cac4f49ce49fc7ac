using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The boards of a countdown: each day belongs to a school.</summary>
internal static class CountdownPictures
{
    private const string Folder = "UIs/00_Images/Event/UICountdown/";

    private static readonly (string School, string Scene, string[] Students)[] days =
    [
        ("Highcourt", "Harbour", ["Juno", "Tomo"]),
        ("Fernhollow", "Park", ["Kaya", "Pell"]),
        ("Glasswick", "HarbourDusk", ["Isolde", "Mirae", "Ren"]),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        for (var i = 0; i < days.Length; i++)
        {
            var (school, scene, students) = days[i];
            var (color, left) = (Styles.Color("school", school), days.Length - i);
            drawn.Add(() => add($"{Folder}Img_UICountdown_{school}_Line", 1480, 832, canvas =>
            {
                canvas.Save();
                Pictures.Scene(canvas, scene, 1480);
                canvas.Restore();
            }));
            drawn.Add(() => add($"{Folder}Students_{school}", 1600, 900, canvas =>
            {
                foreach (var who in RecruitPictures.Group(students))
                    Pictures.Place(canvas, who.Student, who.Mood, who.Middle * 2, 900, 256, who.Height, who.Scale);
            }));
            drawn.Add(() => add($"{Folder}Img_UICountdown_{school}_Deco_1", 900, 832,
                canvas => canvas.Fill("M0 0 L820 0 L560 832 L0 832Z", color.Alpha(0.88))));
            drawn.Add(() => add($"{Folder}Img_UICountdown_{school}_Deco_2", 400, 400, canvas => Pictures.Emblem(canvas, school, 400)));
            drawn.Add(() => add($"{Folder}Imgfont_UICountdown_{school}_School", 800, 130,
                canvas => canvas.Write(school.ToUpperInvariant(), 10, 100, 96, Palette.White, width: 780)));
            foreach (var (language, words) in new[] { ("Kr", $"{left}일 전"), ("Jp", $"あと{left}日") })
                drawn.Add(() => add($"{Folder}Imgfont_UICountdown_{school}_{language}", 800, 300, canvas =>
                    canvas.Write(words, 20, 220, 210, Palette.Sun, outline: 10, outlineColor: Palette.Navy, width: 760)));
        }
    }
}
