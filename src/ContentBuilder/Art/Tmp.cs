/*
 * Draws contact sheets of the art and writes each as an image to outFile. Figures and Moves render
 * their cells in parallel into an array, where every round fills its own slot, and then lay them
 * out on one canvas. Skeletons builds the art assets first, then pieces four characters together
 * from their atlas page and the start of a clip.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;
namespace Zorv.ContentBuilder;
public static class Tmp
{
    public static void Figures(string outFile)
    {
        var all = Character.All.Value.OrderBy(w => w.IsEnemy).ToArray();
        // Two cells for a character: i / 2 picks the character, and an even or odd i the turn of
        // 0.35 or 2.6 radians. The sheet has room for 8 by 4 cells, which is 16 characters.
        var parts = new SKImage[all.Length * 2];
        Parallel.For(0, parts.Length, i =>
        {
            var f = new Figure(all[i / 2]);
            var tex = Render.Texture(f.Paint);
            var r = new Render(250, 400, new(0, 0.95f, 5f), new(0, 0.74f, 0), 17.5f);
            r.Draw(f.Solid, tex, Matrix4x4.CreateRotationY(i % 2 == 0 ? 0.35f : 2.6f));
            parts[i] = r.Finish();
            if (i % 2 == 0) Console.WriteLine($"{all[i / 2].Id} {f.Solid.Triangles.Count / 3} triangles {f.Solid.Corners.Count}");
        });
        File.WriteAllBytes(outFile, Shapes.Picture(2000, 1600, canvas =>
        {
            canvas.Clear(Palette.Sky);
            for (int i = 0; i < parts.Length; i++) canvas.DrawImage(parts[i], i % 8 * 250, i / 8 * 400, SKSamplingOptions.Default);
        }));
    }
    public static void Moves(string outFile)
    {
        var all = Character.All.Value.OrderBy(w => w.IsEnemy).ToArray();
        // A loop shorter than 1, or a move longer than 0.9 that is no loop, gets four moments; a
        // longer loop gets 0, a shorter move 0.22 and 1. A loop of 0.6 thus takes four cells, a
        // plain move of 0.5 two.
        var list = Poses.All.SelectMany(m => (m.IsLoop && m.Length < 1 || m.Length > 0.9f && !m.IsLoop ? new[] { 0f, 0.25f, 0.5f, 0.75f } : m.IsLoop ? [0f] : [0.22f, 1f]).Select(t => (m, t))).ToArray();
        var parts = new SKImage[list.Length];
        Parallel.For(0, parts.Length, i =>
        {
            var who = all[Array.IndexOf(Poses.All, list[i].m) % all.Length];
            var f = new Figure(who);
            var tex = Render.Texture(f.Paint);
            var r = new Render(200, 260, new(0, 1.0f, 5f), new(0, 0.72f, 0), 20f);
            r.Draw(f.Solid, tex, Matrix4x4.CreateRotationY(0.7f), Poses.Skin(list[i].m.At(list[i].t), Weapons.Reach(who.Word("weapon", "none"))));
            parts[i] = r.Finish();
        });
        // Adding 9 rounds the rows up: 23 cells give 32 / 10 = 3 rows, 840 high.
        File.WriteAllBytes(outFile, Shapes.Picture(2000, (parts.Length + 9) / 10 * 280, canvas =>
        {
            canvas.Clear(Palette.Sky);
            for (int i = 0; i < parts.Length; i++) { canvas.DrawImage(parts[i], i % 10 * 200, i / 10 * 280, SKSamplingOptions.Default); canvas.Write($"{list[i].m.Name} {list[i].t}", i % 10 * 200 + 10, i / 10 * 280 + 272, 17, Palette.Ink); }
        }));
    }
    public static void Skeletons(string outFile)
    {
        var assets = ArtBuilder.Build();
        File.WriteAllBytes(outFile, Shapes.Picture(2000, 1100, canvas =>
        {
            canvas.Clear(Palette.Sky);
            int n = 0;
            foreach (var (id, clip) in new[] { ("Ren", "00"), ("Tomo", "06"), ("Saffi", "02"), ("Lanternking", "Idle") })
            {
                var a = assets.First(x => x.Kind == "skeleton" && x.Address.EndsWith("_" + id, StringComparison.Ordinal));
                var data = SkeletonData.Read(File.ReadAllText(a.File));
                using var page = SKImage.FromEncodedData(assets.First(x => x.Address == data.Pages[0]).File);
                var show = data.Slots.Select(s => s.Attachment).ToArray();
                // The clip's first attachment replaces the slot's own; a null name leaves the slot
                // undrawn.
                foreach (var t in data.FindClip(clip)!.Slots) show[t.Slot] = t.Attachments![0].Name;
                var at = new Vector2[data.Bones.Count];
                // Adds up positions from the root, so a parent has to stand before its children in
                // the list. Turns and scales are left out.
                for (int b = 0; b < at.Length; b++) at[b] = data.Bones[b].Position + (data.Bones[b].Parent < 0 ? default : at[data.Bones[b].Parent]);
                for (int s = 0; s < data.Slots.Count; s++)
                {
                    if (show[s] == null) continue;
                    var at2 = data.Skins[0].Find(s, show[s]!)!; var r = data.FindRegion(at2.Region ?? at2.Name)!;
                    // A mesh gets its middle from corners 0 and 1 across and from corners 0 and 2
                    // in height, which relies on that order of its corners.
                    var c = at[data.Slots[s].Bone] + (at2.IsMesh ? new Vector2((at2.Weights![0][1] + at2.Weights[1][1]) / 2, (at2.Weights[0][2] + at2.Weights[2][2]) / 2) : at2.Position);
                    // The skeleton counts y upwards and the canvas downwards, so y is taken from
                    // 1080. The columns are 500 wide.
                    float X = 250 + n * 500 + c.X, Y = 1080 - c.Y;
                    canvas.DrawImage(page, new SKRect(r.Uv.X * page.Width, r.Uv.Y * page.Height, r.Uv.Z * page.Width, r.Uv.W * page.Height), new SKRect(X - r.Size.X / 2, Y - r.Size.Y / 2, X + r.Size.X / 2, Y + r.Size.Y / 2), new SKSamplingOptions(SKFilterMode.Linear));
                }
                n++;
            }
        }));
    }
}
