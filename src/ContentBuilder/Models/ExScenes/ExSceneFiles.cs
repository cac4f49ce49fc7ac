using System.Globalization;
using System.Numerics;
using System.Text;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Writes a student's own scene: its backdrop, its shapes, and the lines of her template that place and move them.</summary>
public static class ExSceneFiles
{
    /// <summary>How far behind her the backdrop stands, in metres.</summary>
    private const float Behind = 4;

    /// <summary>Half the height that the camera sees at one metre, and the picture's proportions.</summary>
    private const float HalfHeight = 0.306f, Wide = 16 / 9f;

    /// <summary>Of the broadest window, whose corners a tilted view lifts and lowers most.</summary>
    private const float Widest = 2.4f;

    private const int StepsASecond = 20;

    private static string Place(Character who) => "Effect/Sprite/Place_" + who.Id;

    private static string MeshOf(Character who, int thing) => $"Models/Scene_{who.Id}_{thing}";

    public static void Write(Output output, Character who)
    {
        if (ExScenes.Of(who) is not ExScene scene)
            return;
        output.Add(Place(who), "png", Shapes.Picture(ExScenes.Width, ExScenes.Height, scene.Place, scene.Detail));
        foreach (var (i, shape) in Shapes3D(scene))
            output.Add(MeshOf(who, i), "mesh", Carried(ModelFile.ToMesh(Places.Build(shape, []), hasBones: false)).Write());
        var (movement, weapon) = (scene.Movement(who), who.Word("weapon", "none"));
        var clip = Poses.Clip(movement, Weapons.Reach(weapon));
        clip.Name = $"{Animations.GripOf(weapon)}_{movement.Name}";
        clip.Events.AddRange(Mouths.Events(scene.Says).Prepend(Eyelids.Event(0, Lids.Open)));
        output.Text("Animation/" + clip.Name, "clip", clip.Write());
    }

    /// <summary>With a bone, things lie in the students' own light, not in that of the fight's place.</summary>
    private static Mesh Carried(Mesh still) =>
        new([.. still.Vertices.Select(static corner => corner with { Joints = 0, Weights = 255 })], still.Triangles,
            [new MeshJoint("Thing", -1, Vector3.Zero)]);

    public static IEnumerable<string> Needs(Character who, ExScene scene) =>
        [Place(who), "Models/Places_Texture", .. Shapes3D(scene).Select(shape => MeshOf(who, shape.Number)),
            .. scene.Things.Where(static thing => thing.Shape == null).Select(static thing => "Effect/Sprite/" + thing.Sprite).Distinct()];

    /// <summary>Things that are alike share a shape.</summary>
    private static IEnumerable<(int Number, Action<Mason> Shape)> Shapes3D(ExScene scene) =>
        scene.Things.Select(static thing => thing.Shape).OfType<Action<Mason>>().Distinct().Select(static (shape, i) => (i, shape));

    /// <summary>The nodes of the place, for a template's node that shows them all.</summary>
    public static string Nodes(Character who, ExScene scene, string indent)
    {
        var text = new StringBuilder();
        var (at, facing, height, seen) = Backdrop(scene.Views);
        Line($"node CutInGround  at={Words(at, ',')} angles={Words(facing, ',')}");
        // Broader windows see it mirrored at its sides, and above and below them where the view is tilted.
        var rows = seen > height ? 1 : 0;
        for (var row = -rows; row <= rows; row++)
            for (var side = -1; side <= 1; side++)
            {
                var place = $"{Number(side * height * Wide)},{Number(row * height)},0";
                Line($"  node CutInGround{side + 1}{(row == 0 ? "" : row > 0 ? "Above" : "Below")}  at={place} "
                    + $"scale={(side == 0 ? 1 : -1)},{(row == 0 ? 1 : -1)},1");
                Line($"    + SpriteRenderer  Texture={Place(who)} Size={Number(height * Wide)}x{Number(height)}");
            }
        var shapes = Shapes3D(scene).ToDictionary(static known => known.Shape, static known => known.Number);
        for (var i = 0; i < scene.Things.Length; i++)
        {
            var thing = scene.Things[i];
            var turn = thing.Turns.Length > 0 ? thing.Turns[0].Angles : thing.Shape == null ? facing : default;
            var place = thing.Way.Length > 0 ? thing.Way[0].At : default;
            Line($"node CutInThing{i}  at={Words(place, ',')} angles={Words(turn, ',')} scale={Number(thing.Sizes[0].Size)}");
            var color = $"{CutIns.Hex(thing.Color)}{thing.Color.Alpha:X2}";
            // The fight's sun shines from anywhere: shadows would fall on her face.
            Line(thing.Shape != null
                ? $"  + MeshRenderer  Mesh={MeshOf(who, shapes[thing.Shape])} Texture=Models/Places_Texture CastsShadow=false"
                : $"  + SpriteRenderer  Texture=Effect/Sprite/{thing.Sprite} Size=1x1 Color={color}");
        }
        return text.ToString().TrimEnd('\n');

        void Line(string line) => text.Append(indent).Append(line).Append('\n');
    }

    /// <summary>It stands across the last view, as large as all views need it; `Seen` is the height that the broadest window needs.</summary>
    private static (Vector3 At, Vector3 Angles, float Height, float Seen) Backdrop(View[] views)
    {
        var last = views[^1];
        var ahead = Vector3.Normalize(last.Target - last.Eye);
        var at = last.Target + ahead * Behind;
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, ahead));
        var up = Vector3.Cross(ahead, right);
        var (height, seen) = (0f, 0f);
        foreach (var view in views)
            for (var corner = 0; corner < 4; corner++)
            {
                var hit = Hit(view, corner, Wide);
                height = MathF.Max(height, 2 * MathF.Max(MathF.Abs(Vector3.Dot(hit, up)), MathF.Abs(Vector3.Dot(hit, right)) / Wide));
                seen = MathF.Max(seen, 2 * MathF.Abs(Vector3.Dot(Hit(view, corner, Widest), up)));
            }
        return (at, CutIns.Angles(last with { Roll = 0 }), height, seen);

        Vector3 Hit(View view, int corner, float wide)
        {
            var toCorner = new Vector3((corner % 2 * 2 - 1) * HalfHeight * wide, (corner / 2 * 2 - 1) * HalfHeight, 1);
            var way = Vector3.Transform(toCorner, Angles.FromEuler(CutIns.Angles(view)));
            return view.Eye + way * (Vector3.Dot(at - view.Eye, ahead) / Vector3.Dot(way, ahead)) - at;
        }
    }

    /// <summary>What moves in the place, as steps of the scene's clip.</summary>
    public static string Steps(Character who, ExScene scene)
    {
        var steps = new StringBuilder();
        var reach = Weapons.Reach(who.Word("weapon", "none"));
        for (var i = 0; i < scene.Things.Length; i++)
        {
            var thing = scene.Things[i];
            var held = thing.Hand == Hand.None ? [] : Held(scene.Movement(who), thing.Hand, reach);
            Add(i, "position", thing.Hand == Hand.None ? thing.Way : [.. held.Select(static key => (key.Second, key.At))]);
            Add(i, "angles", thing.Hand == Hand.Right ? [.. held.Select(static key => (key.Second, key.Angles))] : thing.Turns);
            Add(i, "scale", [.. thing.Sizes.Select(static key => (key.Second, new Vector3(key.Size)))]);
        }
        return steps.ToString();

        void Add(int thing, string what, (float Second, Vector3 Value)[] keys)
        {
            if (keys.Length > 1)
                steps.Append(CultureInfo.InvariantCulture, $" + key(CutInThing{thing}.{what},")
                    .AppendJoin(',', keys.Select(static key => $"{Number(key.Second)}:{Words(key.Value, '/')}")).Append(')');
        }
    }

    /// <summary>Where a hand is and how it is turned, in the steps in which her movement is written.</summary>
    private static (float Second, Vector3 At, Vector3 Angles)[] Held(Movement movement, Hand hand, float reach)
    {
        var (side, grip) = hand == Hand.Right ? ("R", "Bip001_Weapon") : ("L", "Bip001_Weapon_L");
        var count = (int)MathF.Ceiling(CutIns.Length * StepsASecond);
        var keys = new (float Second, Vector3 At, Vector3 Angles)[count + 1];
        for (var i = 0; i <= count; i++)
        {
            var bone = Poses.Skin(movement.At(i / (float)count), reach)[Rig.Find($"Bip001 {side} Hand")];
            var angles = Angles.ToEuler(Quaternion.CreateFromRotationMatrix(bone));
            // The shorter way round.
            if (i > 0)
                angles -= new Vector3(Turns(angles.X - keys[i - 1].Angles.X), Turns(angles.Y - keys[i - 1].Angles.Y),
                    Turns(angles.Z - keys[i - 1].Angles.Z));
            keys[i] = (i * CutIns.Length / count, Vector3.Transform(Rig.At(grip), bone), angles);
        }
        return keys;

        static float Turns(float change) => MathF.Round(change / 360) * 360;
    }

    private static string Words(Vector3 value, char between) =>
        string.Join(between, Number(value.X), Number(value.Y), Number(value.Z));

    private static string Number(float value) => value.ToString("0.###", CultureInfo.InvariantCulture);
}
