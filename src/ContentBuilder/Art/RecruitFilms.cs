/*
 * Renders short looping mp4 films for some of the recruitment banners. Write starts ffmpeg and
 * lets Draw feed it raw frames, then moves the finished file from the temporary folder into the
 * output. Draw paints the scene once and turns the students that RecruitPictures.OnBanner lays out
 * into LivingStudents, whose Part layers are painted once too, so a frame only places ready images
 * and adds Lights. What moves depends on `time` alone, which runs from 0 towards 1, and has to
 * come back to its first value at 1, or the loop jumps.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Banners that live: the same place and the same students as on the picture; they breathe, blink and look around while lights drift past.
/// A film ends as it begins, so it can go round; its first picture is the banner's own.
/// </summary>
internal static class RecruitFilms
{
    private const int Width = 1280, Height = 720, Rate = 15, Seconds = 5;

    /// <summary>Banners are drawn larger.</summary>
    private const float Scale = Width / 1600f;

    /// <summary>
    /// IsFalling chooses between petals, half of them in front of the students, and glowing sparks
    /// that stay behind them; Drift colours either.
    /// </summary>
    public sealed record Film(string Name, string Scene, string[] Students, SKColor Drift, bool IsFalling);

    /// <summary>
    /// Apart from Recruit_5_Evening, scene and students repeat the entry of the same number in
    /// RecruitPictures.banners. Change them together, or the first frame no longer matches the
    /// still banner.
    /// </summary>
    public static readonly Film[] All =
    [
        new("Recruit_2", "HarbourDusk", ["Ren"], Palette.Sun, false),
        new("Recruit_10", "HarbourStairs", ["Fenna"], Palette.Sky, true),
        new("Recruit_11", "Street", ["Linnet"], Palette.Leaf, true),
        new("Recruit_3", "HarbourNight", ["Oriel", "Isolde", "Saffi"], Palette.Sky, false),
        new("Recruit_5", "Park", ["Mirae", "Pell"], Palette.Rose, true),
        new("Recruit_5_Evening", "ParkDusk", ["Pell"], Palette.Rose, true),
        new("Recruit_8", "ParkDusk", ["Hedda"], Palette.Coral, false),
        new("Recruit_9", "Park", ["Vesna", "Kinu"], Palette.Sun, true),
    ];

    public static void Write(Output output, Film film)
    {
        // The process id keeps two builds that run at once from writing to the same file.
        var file = Path.Combine(Path.GetTempPath(), $"zorv-film-{film.Name}-{Environment.ProcessId}.mp4");
        try
        {
            // Raw frames carry no header, so size, pixel format and rate are told here and must
            // agree with the surface in Draw. The result goes to a file and not to a pipe because
            // faststart moves the index to the front, for which ffmpeg has to seek.
            Ffmpeg.Run(["-f", "rawvideo", "-pix_fmt", "rgba", "-s", $"{Width}x{Height}", "-r", $"{Rate}", "-i", "pipe:0",
                "-an", "-c:v", "libx264", "-preset", "veryfast", "-crf", "25", "-pix_fmt", "yuv420p", "-movflags", "+faststart",
                "-bitexact", file], stream => Draw(film, stream));
            output.Add("Video/" + film.Name, "mp4", File.ReadAllBytes(file));
        }
        finally
        {
            // Runs after a failed encoding as well; File.Delete does not complain when the file
            // was never made.
            File.Delete(file);
        }
    }

    private static void Draw(Film film, Stream stream)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var canvas = surface.Canvas;
        using var place = Layer(Width, Height, canvas => Pictures.Scene(canvas, film.Scene, Width));
        var students = RecruitPictures.OnBanner(film.Students).Select(static (who, i) => new LivingStudent(who, i)).ToArray();
        // 75 frames, so `time` goes from 0 to 74/75. The frame for 1 is left out, as it would show
        // the first one twice when the film goes round.
        for (var frame = 0; frame < Rate * Seconds; frame++)
        {
            // From 0 to 1 and round again.
            var time = (float)frame / (Rate * Seconds);
            canvas.ResetMatrix();
            canvas.Save();
            // A slow zoom: the wave starts at its peak, so `near` is 1 at time 0, 1.04 half way
            // and 1 again at the end. It never falls below 1 and the fixed point lies inside the
            // picture, so the scene covers the whole frame and the last one needs no clearing.
            var near = 1 + 0.02f * (1 - Wave(time + 0.25f));
            canvas.Scale(near, near, Width * 0.6f, Height * 0.6f);
            canvas.DrawImage(place, 0, 0, Smooth);
            canvas.Restore();
            Lights(canvas, film, time, isBehind: true);
            foreach (var student in students)
                student.Draw(canvas, time);
            Lights(canvas, film, time, isBehind: false);
            // One frame is 1280 * 720 * 4 bytes, in the rgba order that ffmpeg was told.
            using var pixels = surface.PeekPixels();
            stream.Write(pixels.GetPixelSpan());
        }
        foreach (var student in students)
            student.Dispose();
    }

    private static SKSamplingOptions Smooth => new(SKFilterMode.Linear);

    /// <summary>
    /// Takes whole turns instead of radians: adding 1 to the argument changes nothing, which is
    /// what closes the loop.
    /// </summary>
    private static float Wave(float turns) => MathF.Sin(turns * MathF.Tau);

    private static SKImage Layer(int width, int height, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        draw(surface.Canvas);
        return surface.Snapshot();
    }

    /// <summary>
    /// Petals that fall, or sparks that rise behind the faces. They come in after the first picture, which has none, and are gone before
    /// the last.
    /// </summary>
    private static void Lights(SKCanvas canvas, Film film, float time, bool isBehind)
    {
        const int count = 22;
        // Fades in over the first eighth of the film and out over the last: at frame 5 it is 5/75
        // * 8, about 0.53, and from frame 10 on it is 1.
        var shown = Math.Clamp(Math.Min(time, 1 - time) * 8, 0, 1);
        for (var i = 0; i < count; i++)
        {
            // Rising sparks all belong to the call behind the students. Of the petals, even ones
            // go behind, small, and odd ones in front, larger.
            if (isBehind != (!film.IsFalling || i % 2 == 0))
                continue;
            // Spread evenly without a pattern that the eye finds.
            var (across, along) = (i * 0.7549f % 1, i * 0.5698f % 1);
            var size = isBehind ? 7 : 12;
            // From 40 above the frame to 40 below it in one film, so the jump back to the start
            // happens out of sight. Sparks use the same way upside down.
            var way = (along + time) % 1 * (Height + 80) - 40;
            var x = across * (Width + 200) - 100 + 40 * Wave(time + along);
            canvas.Save();
            canvas.Translate(x, film.IsFalling ? way : Height - way);
            if (film.IsFalling)
            {
                // The factor of `time` is -1, 0 or 1 full turns, so each petal ends at the angle
                // where it began, and every third does not turn.
                canvas.RotateDegrees((across + time * (i % 3 - 1)) * 360);
                // Invariant, because a decimal comma would be read as a separator in the path text
                // and split one number into two.
                canvas.Fill(FormattableString.Invariant($"O 0 0 {size} {size * 0.55f}"), film.Drift.Lit(0.35).Alpha(0.9 * shown));
            }
            else
            {
                using var glow = new SKPaint
                {
                    IsAntialias = true,
                    BlendMode = SKBlendMode.Plus,
                    Shader = SKShader.CreateRadialGradient(default, size * 1.6f,
                        [film.Drift.Lit(0.4).Alpha(0.8 * shown), film.Drift.WithAlpha(0)], SKShaderTileMode.Clamp),
                };
                canvas.DrawCircle(0, 0, size * 1.6f, glow);
            }
            canvas.Restore();
        }
    }

    /// <summary>A portrait in layers, each drawn once.</summary>
    private sealed class LivingStudent : IDisposable
    {
        /// <summary>
        /// `offset` shifts sway and blinking by the student's place in the drawing order, so that
        /// students on one banner do not move in step.
        /// </summary>
        private readonly float offset, tilt;
        private readonly Part back, body, head, blink, arms;

        public LivingStudent(Standing standing, int order)
        {
            offset = order * 0.31f;
            var (who, mood) = (standing.Student, standing.Mood);
            tilt = float.Parse(who.Word("tilt", "0"), System.Globalization.CultureInfo.InvariantCulture);
            back = new(standing, canvas => Portraits.Back(canvas, who));
            body = new(standing, canvas => Portraits.Body(canvas, who));
            head = new(standing, canvas => Head(canvas, who, mood));
            // Differs from `head` only for a mood with open lids; with other lids the blink shows
            // the same face.
            blink = new(standing, canvas => Head(canvas, who, mood.Lids == Lids.Open ? mood with { Lids = Lids.Closed } : mood));
            arms = new(standing, canvas => Portraits.Arms(canvas, who));
        }

        private static void Head(SKCanvas canvas, Character who, Mood mood)
        {
            Portraits.Head(canvas, who);
            Face.Draw(canvas, who, mood);
            Portraits.Front(canvas, who);
        }

        /// <summary>
        /// Hair behind and head turn around the neck and sink with the breath, while body and arms
        /// stay. The order is back to front: arms must come last to lie over the head.
        /// </summary>
        public void Draw(SKCanvas canvas, float time)
        {
            // All of it is still at the beginning and at the end.
            var sway = (Wave(time + offset) - Wave(offset)) * 1.6f;
            // Between 0 and 3 pixels downwards, two breaths in a film.
            var breath = 1.5f * (1 - Wave(time * 2 + 0.25f));
            back.Draw(canvas, tilt * 0.5f + sway * 0.6f, breath);
            body.Draw(canvas);
            (IsBlinking(time) ? blink : head).Draw(canvas, tilt + sway, breath);
            arms.Draw(canvas);
        }

        /// <summary>
        /// Two blinks a film, since the pattern repeats every half. The first student blinks just
        /// after 0.30, which is frames 23 and 24, and the second from about 0.176. Frame 0 falls
        /// outside the window for up to three students, so the first picture has open eyes.
        /// </summary>
        private bool IsBlinking(float time) => (time + offset * 0.4f) % 0.5f is > 0.30f and < 0.325f;

        public void Dispose()
        {
            foreach (var part in new[] { back, body, head, blink, arms })
                part.Dispose();
        }
    }

    /// <summary>One layer where it stands in the film, cut to what is drawn on it.</summary>
    private sealed class Part : IDisposable
    {
        /// <summary>Beyond the film's edges, for what sways into it.</summary>
        private const int Spare = 40;

        private readonly SKImage image;
        private readonly SKPointI corner;
        private readonly SKPoint neck;

        public Part(Standing standing, Action<SKCanvas> draw)
        {
            var size = standing.Scale * Scale;
            // From portrait to film coordinates: x 256 lands on the student's Middle, y Height
            // half way up. For Ren alone the size is 1.183 * 0.8, about 0.946, so the neck is at
            // about (793.6, 483).
            SKPoint InFilm(float x, float y) => new(standing.Middle * Scale + (x - 256) * size, Height / 2f + (y - standing.Height) * size);
            neck = InFilm(256, 440);
            // The layer keeps the film's origin, so the corner found below is also the place in
            // the film where the cut image is drawn.
            using var whole = Layer(Width + Spare, Height + Spare, canvas =>
            {
                canvas.Translate(InFilm(0, 0));
                canvas.Scale(size);
                draw(canvas);
            });
            using var pixels = whole.PeekPixels();
            var drawn = Drawn(pixels);
            corner = drawn.Location;
            image = whole.Subset(drawn);
        }

        /// <summary>
        /// Finds the bounds of all pixels that are not 0, that is, not fully transparent. Rows are
        /// visited downwards, so the latest row found is always the bottom. Slicing by the width
        /// relies on rows without padding.
        /// </summary>
        private static SKRectI Drawn(SKPixmap picture)
        {
            var pixels = picture.GetPixelSpan<uint>();
            var found = new SKRectI(picture.Width, picture.Height, 0, 0);
            for (var y = 0; y < picture.Height; y++)
            {
                var line = pixels.Slice(y * picture.Width, picture.Width);
                if (line.IndexOfAnyExcept(0u) is >= 0 and var first)
                    found = new(Math.Min(found.Left, first), Math.Min(found.Top, y),
                        Math.Max(found.Right, line.LastIndexOfAnyExcept(0u) + 1), y + 1);
            }
            return found.IsEmpty ? new(0, 0, 1, 1) : found;
        }

        /// <summary>Where it was drawn, which is quick.</summary>
        public void Draw(SKCanvas canvas) => canvas.DrawImage(image, corner.X, corner.Y, SKSamplingOptions.Default);

        public void Draw(SKCanvas canvas, float degrees, float down)
        {
            canvas.Save();
            // Moved before it is turned, so the pivot sinks along with the image and the neck does
            // not slide.
            canvas.Translate(0, down);
            canvas.RotateDegrees(degrees, neck.X, neck.Y);
            canvas.DrawImage(image, corner.X, corner.Y, Smooth);
            canvas.Restore();
        }

        public void Dispose() => image.Dispose();
    }
}
