/*
 * Sets up one scene that exercises the renderer, in three variants: plain, with bloom, and with
 * treated backgrounds laid over it. Open builds at once what needs no assets, then gives the load
 * group to Director, whose routine adds effects, boat, portrait and comet when it is done. Batches
 * are handed straight to InterfaceRenderer and belong to no scene object, so the static list
 * remembers them and Director removes them when it is destroyed. Director also turns the shared
 * bloom setting off again.
 */
using System.Numerics;
using Zorv.Engine;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// One look at everything that the engine draws: models, effects, lines, a camera's picture within the interface, clipped
/// batches, and a portrait that stands between two of them.
/// </summary>
internal static class DrawingSheet
{
    private static readonly string[] Effects = ["Explosion", "Heal", "Buff", "Levelup", "Shot", "Area"];
    private static readonly List<QuadBatch> batches = [];
    private static LoadGroup? loads;

    public static void Register()
    {
        Shots.Register("Drawing", static () => Open(hasBloom: false), static () => loads is { IsDone: true });
        Shots.Register("Bloom", static () => Open(hasBloom: true), static () => loads is { IsDone: true });
        // Builds the plain sheet first, so that the two pieces have something behind them to
        // treat.
        Shots.Register("Backgrounds", static () =>
        {
            Open(hasBloom: false);
            var root = UIManager.Instance.screenRoot;
            UIManager.Instance.GameCamera.Enabled = false;
            var panel = new SceneObject("Backgrounds", root.Transform) { Layer = root.SceneObject.Layer }.AddComponent<Panel>();
            // The centres are 1480 apart and each piece is 1300 wide, which leaves a strip of 180
            // between them untreated for comparison.
            Piece<ComputeBlur>(panel, -740);
            Piece<GlitchRGB>(panel, 740).interval = 0;
        }, static () => loads is { IsDone: true });
    }

    /// <summary>A part of the screen whose background is treated.</summary>
    private static T Piece<T>(Panel panel, float left) where T : Component, new()
    {
        var node = new SceneObject(typeof(T).Name, panel.Transform) { Layer = panel.SceneObject.Layer };
        node.Transform.LocalPosition = new Vector3(left, 0, 0);
        node.AddComponent<Picture>().SetSize(new Vector2(1300, 1100));
        return node.AddComponent<T>();
    }

    private static void Open(bool hasBloom)
    {
        // These settings are shared by the whole interface pass, so they are written on every
        // opening, also when bloom is off.
        var bloom = RenderPipeline.InterfacePass.BloomSettings;
        bloom.Enable = hasBloom;
        bloom.Threshold = 0.9f;
        bloom.Intensity = 6;
        // Appear finds the parts by position: the six effects come first and the portrait follows
        // at index 6. Anything new belongs after them, or that index must change too.
        loads = new LoadGroup([.. Effects.Select(static name => AssetLoader.Load("Effect/Common/FX_Common_" + name)),
            AssetLoader.Load("UIs/03_Scenario/02_Character/CharacterSpine_Ren"), AssetLoader.Load("Models/Prop_Boat"),
            AssetLoader.Load("Models/Places_Texture")]);
        var eye = new SceneObject("Camera").AddComponent<Camera>();
        eye.FieldOfView = 30;
        eye.Transform.LocalPosition = new Vector3(0, 2, -12);
        eye.Transform.LookAt(new Vector3(0, 0.5f, 0));
        eye.Background = new Color(0.2f, 0.28f, 0.42f);
        Lighting.FogColor = new Color(0.2f, 0.28f, 0.42f, 0.8f);
        Lighting.FogRange = new Vector2(12, 22);

        var small = new SceneObject("Second camera").AddComponent<Camera>();
        small.Transform.LocalPosition = new Vector3(8, 5, 8);
        small.Transform.LookAt(new Vector3(0, 1, 0));
        // Draws into a texture instead of the window; a box below shows it at 0.64 by 0.36, the
        // same 16:9 shape as 320 by 180.
        small.TargetTexture = Texture.Target(320, 180);

        new SceneObject("Director").AddComponent<Director>().Wait(loads, Effects);

        var line = new SceneObject("Line").AddComponent<LineRenderer>();
        // Sixty points from x -5 to about 4.8, in a wave between heights 2.3 and 2.9. The float
        // divisors matter: whole division would turn it into steps.
        line.Points = [.. Enumerable.Range(0, 60).Select(static i => new Vector3(-5 + i / 6f, 2.6f + MathF.Sin(i / 5f) * 0.3f, 0))];
        line.StartWidth = 0.02f;
        line.EndWidth = 0.3f;
        line.StartColor = new Color(0.95f, 0.72f, 0.29f);
        line.EndColor = new Color(0.91f, 0.45f, 0.35f);

        // Queues set the order of drawing: this box at 3000, the portrait at 3001, the translucent
        // box at 3010 over its lower part.
        Box(new Vector2(0.62f, -0.15f), new Vector2(0.9f, 0.8f), new Color(0.96f, 0.95f, 0.91f), 3000);
        Box(new Vector2(0.62f, -0.62f), new Vector2(0.9f, 0.3f), new Color(0.18f, 0.55f, 0.58f, 0.8f), 3010);
        Box(new Vector2(-1.3f, 0.6f), new Vector2(0.64f, 0.36f), Color.White, 3000).Texture = small.TargetTexture;
        var soft = Box(new Vector2(-1.3f, 0.05f), new Vector2(0.64f, 0.5f), new Color(0.95f, 0.72f, 0.29f), 3000);
        soft.ClipCount = 1;
        // ToRegion moves the middle of the box to the origin, where Half is measured: 0.25 by 0.15
        // to each side, within the box's own 0.32 by 0.25. Softness is given for x only.
        soft.Clips[0] = new ClipRegion
        {
            ToRegion = Matrix3x2.CreateTranslation(1.3f, -0.05f),
            Half = new(0.25f, 0.15f),
            Softness = new(0.08f, 0),
            Incline = 0.1f
        };
        var turned = Box(new Vector2(-1.3f, -0.55f), new Vector2(0.64f, 0.5f), new Color(0.91f, 0.45f, 0.35f), 3000);
        turned.ClipCount = 2;
        // The shift comes first and the turn second, so the square turns by 0.5 radians about the
        // middle of the box. In the other order it would swing about the origin of the screen.
        turned.Clips[0] = new ClipRegion
        {
            ToRegion = Matrix3x2.CreateTranslation(1.3f, 0.55f) * Matrix3x2.CreateRotation(0.5f),
            Half = new(0.2f)
        };
        // Centred 0.05 below the middle of the box, so that the two regions do not share a centre.
        // ClipCount has to match the number of entries filled.
        turned.Clips[1] = new ClipRegion { ToRegion = Matrix3x2.CreateTranslation(1.3f, 0.6f), Half = new(0.3f, 0.15f) };
    }

    /// <summary>
    /// Makes a single quad around its middle and registers it both with the renderer and in the
    /// list for removal. A width of 0.64 about -1.3 reaches from -1.62 to -0.98.
    /// </summary>
    private static QuadBatch Box(Vector2 middle, Vector2 size, Color color, int queue)
    {
        var batch = new QuadBatch { Queue = queue, Vertices = new QuadVertex[4], QuadCount = 1 };
        for (var i = 0; i < 4; i++)
        {
            // Goes round the quad for i from 0 to 3: (0,0), (1,0), (1,1), (0,1). The texture's v
            // runs the other way, so the corner (0,0) gets v 1.
            var corner = new Vector2(i is 1 or 2 ? 1 : 0, i >= 2 ? 1 : 0);
            batch.Vertices[i] = new QuadVertex
            {
                Position = new Vector3(middle + (corner - new Vector2(0.5f)) * size, 0),
                Uv = new(corner.X, 1 - corner.Y),
                Color = color.ToBytes()
            };
        }
        InterfaceRenderer.Add(batch);
        batches.Add(batch);
        return batch;
    }

    private sealed class Director : Behaviour
    {
        protected override void OnDestroy()
        {
            // Without this the boxes would go on being drawn after the scene has gone.
            batches.ForEach(InterfaceRenderer.Remove);
            batches.Clear();
            RenderPipeline.InterfacePass.BloomSettings.Enable = false;
        }

        public void Wait(LoadGroup loads, string[] effects) => StartRoutine(Appear(loads, effects));

        private System.Collections.IEnumerator Appear(LoadGroup loads, string[] effects)
        {
            yield return loads;
            for (var i = 0; i < effects.Length; i++)
            {
                // Three in a row, by whole division: effect 0 stands at (-3.2, -0.6), effect 4 at
                // (-1.4, 1.0). One that is no template leaves its place empty.
                if (loads.Operations[i].As<Template>()?.Create() is SceneObject effect)
                    effect.Transform.LocalPosition = new Vector3(-3.2f + i % 3 * 1.8f, i / 3 * 1.6f - 0.6f, 0);
            }
            var boat = new SceneObject("Boat").AddComponent<MeshRenderer>();
            // The group awaited above holds this address and the next, so both have finished
            // loading by now.
            boat.Mesh = AssetLoader.Load("Models/Prop_Boat").As<Mesh>();
            boat.Texture = AssetLoader.Load("Models/Places_Texture").As<Texture>();
            boat.Transform.LocalPosition = new Vector3(-1, -1.2f, 5);
            boat.Transform.LocalEuler = new Vector3(0, 60, 0);

            if (loads.Operations[effects.Length].As<Template>()?.Create() is SceneObject portrait)
            {
                // The skeleton hangs somewhere below the root, so the whole tree has to move to
                // the interface's layer.
                portrait.SetLayerOfTree(InterfaceRenderer.DefaultLayer);
                portrait.Transform.LocalPosition = new Vector3(0.62f, -0.6f, 0);
                // Brings the portrait down to the small units of the boxes: 900 of its own become
                // 1.
                portrait.Transform.LocalScale = new Vector3(1 / 900f);
                // A copy, because changing the queue on Material.Skeleton itself would move every
                // skeleton that uses it.
                var material = Material.Skeleton.Copy();
                material.Queue = 3001;
                portrait.GetComponentInChildren<SkeletonRenderer>()!.Material = material;
            }

            var comet = new SceneObject("Comet").AddComponent<Trail>();
            comet.AddComponent<Comet>();
        }
    }

    private sealed class Comet : Behaviour
    {
        /// <summary>
        /// An ellipse 4 wide and 0.8 high around height 3.4, gone round in about 1.26 seconds,
        /// which keeps the trail on the same object moving.
        /// </summary>
        protected override void Update() =>
            Transform.LocalPosition = new Vector3(MathF.Cos(Time.Now * 5) * 2, 3.4f + MathF.Sin(Time.Now * 5) * 0.4f, 0);
    }
}
