using System.Numerics;
using Zorv.App;
using Zorv.Engine;

namespace Zorv.Play;

/// A small moving scene, shown until the game has a first scene of its own.
static class Demo
{
    const string Font = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";

    public static void Register()
    {
        Shots.Register("Demo", Open);
        if (!Scenes.IsKnown(Entry.FirstScene))
            Scenes.Register(Entry.FirstScene, Open);
    }

    static void Open()
    {
        var eye = new SceneObject("Camera").AddComponent<Camera>();
        eye.Orthographic = true;
        eye.Transform.LocalPosition = new Vector3(0, 0, -10);
        for (var i = 0; i < 60; i++)
        {
            var sprite = new SceneObject("Leaf").AddComponent<SpriteRenderer>();
            sprite.Color = Color.Lerp(new Color(0.18f, 0.55f, 0.58f, 0.9f), new Color(0.95f, 0.72f, 0.29f, 0.9f), i / 59f);
            sprite.Size = new Vector2(0.5f);
            sprite.AddComponent<Circling>().Place = i / 60f;
        }
        Write("Hello! こんにちは 안녕하세요 你好", 44);
    }

    static void Write(string text, int size)
    {
        if (!File.Exists(Font))
            return;
        var face = FontFace.Load(File.ReadAllBytes(Font));
        var batch = new QuadBatch { Vertices = new QuadVertex[text.Length * 4], Material = Material.Text, World = Matrix4x4.CreateScale(2f / 720) };
        var pen = -text.EnumerateRunes().Sum(rune => GlyphAtlas.Advance(face, rune.Value, size)) / 2;
        foreach (var rune in text.EnumerateRunes())
        {
            if (!GlyphAtlas.TryGet(face, rune.Value, size, out var glyph))
                continue;
            batch.Texture = glyph.Page;
            var (low, high) = (new Vector2(pen, 0) + glyph.Offset, new Vector2(pen, 0) + glyph.Offset + glyph.Size);
            var corners = batch.Vertices.AsSpan(batch.QuadCount++ * 4, 4);
            var ink = new Color(0.15f, 0.19f, 0.29f).ToBytes();
            corners[0] = new QuadVertex { Position = new(low.X, low.Y, 0), Uv = new(glyph.Uv.X, glyph.Uv.W), Color = ink };
            corners[1] = new QuadVertex { Position = new(high.X, low.Y, 0), Uv = new(glyph.Uv.Z, glyph.Uv.W), Color = ink };
            corners[2] = new QuadVertex { Position = new(high.X, high.Y, 0), Uv = new(glyph.Uv.Z, glyph.Uv.Y), Color = ink };
            corners[3] = new QuadVertex { Position = new(low.X, high.Y, 0), Uv = new(glyph.Uv.X, glyph.Uv.Y), Color = ink };
            pen += glyph.Advance;
        }
        InterfaceRenderer.Add(batch);
    }

    sealed class Circling : Behaviour
    {
        public float Place;

        protected override void Update()
        {
            var angle = (Place + Time.Now / 12) * MathF.Tau;
            Transform.LocalPosition = new Vector3(MathF.Cos(angle) * 6, MathF.Sin(angle) * 3, 0);
            Transform.LocalEuler = new Vector3(0, 0, angle * 90);
        }
    }
}
