/*
 * Collects the geometry of a stage and writes it as small meshes with the shade already in their
 * corner colours. Builders first fill Things, Far, Floor, Moving and Clips. Write then marks the
 * cells of space that things and floors fill, cuts each Solid into pieces, tints corners by how
 * open their surroundings are, and answers with template text. WriteLights goes over the things
 * again and copies what has the colour of a lamp or window. Both need the building to be finished,
 * since later additions reach no mesh. A plain Ground sends everything straight into the given
 * Mason.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// A battle's ground in the making: things of plain colours, and floors that carry the pictures of `Surfaces`. It is cut into
/// pieces, so that a camera draws only those before it, and whatever stands close to something else is a little darker there.
/// </summary>
public sealed class Ground
{
    /// <summary>Length of a piece along the way.</summary>
    private const float Piece = 6;

    /// <summary>Pieces end at these places beside the way and at this height: houses are higher than a battle's camera looks.</summary>
    private static readonly float[] sides = [-9, -4, 2, 24];
    private const float Storey = 3.4f;

    /// <summary>Side of a floor's squares: small enough for the soft shade at a wall's foot.</summary>
    private const float Square = 0.75f;

    private const float Voxel = 0.25f;

    /// <summary>
    /// Both share one list of colours, because their meshes use the same texture.
    /// </summary>
    private readonly Solid things, distant;
    private readonly bool isPlain;
    private readonly Dictionary<string, Solid> floors = [];
    /// <summary>
    /// Empty until Write fills it; before that, Tint would find everything open.
    /// </summary>
    private HashSet<(int, int, int)> filled = [];

    private Ground(Mason things, bool isPlain)
    {
        this.things = things.Solid;
        this.isPlain = isPlain;
        Things = things;
        distant = isPlain ? things.Solid : new Solid { Colors = things.Solid.Colors };
        Far = isPlain ? things : new Mason(distant, Matrix4x4.Identity);
    }

    public Ground(List<SKColor> colors) : this(new Mason(new Solid { Colors = colors }, Matrix4x4.Identity), false)
    {
    }

    /// <summary>For pictures of the gallery, whose floors have one colour each.</summary>
    public static Ground Plain(Mason things) => new(things, true);

    public Mason Things { get; }

    /// <summary>Things that are only seen from far away: they have neither lines around them nor shadows.</summary>
    public Mason Far { get; }

    /// <summary>Level, between two corners.</summary>
    public void Floor(string surface, float left, float near, float right, float far, float height = 0)
    {
        if (isPlain)
        {
            Things.Floor((left + right) / 2, height, (near + far) / 2, right - left, far - near, Surfaces.PlainColor(surface));
            return;
        }
        if (!floors.TryGetValue(surface, out var floor))
            floors[surface] = floor = new Solid();
        // The world's own grid, so that neighbours meet.
        var metres = Surfaces.MetresOf(surface);
        var (xs, zs) = (Steps(left, right), Steps(near, far));
        var first = floor.Corners.Count;
        // Corners go row by row along z, after those of earlier calls for the same surface. The
        // picture's place comes from world x and z, so it runs on from one rectangle to the next.
        foreach (var z in zs)
            foreach (var x in xs)
                floor.Corners.Add(new Corner(new Vector3(x, height, z), Vector3.UnitY, new Vector2(x, -z) / metres, default));
        for (var row = 0; row < zs.Length - 1; row++)
            for (var column = 0; column < xs.Length - 1; column++)
            {
                // a and b are neighbours along x, c and d the same two one row further. With three
                // columns and first 0, row 0 and column 1 give 1, 2, 4 and 5. Both triangles are
                // wound the same way.
                int a = first + row * xs.Length + column, b = a + 1, c = a + xs.Length, d = c + 1;
                floor.Triangles.AddRange([a, c, d, a, d, b]);
            }
    }

    private static float[] Steps(float from, float to)
    {
        // Far away from any fight a floor needs no small squares.
        var square = MathF.Abs(from) > 30 || MathF.Abs(to) > 90 ? 6 : Square;
        var steps = new List<float> { from };
        // Takes the multiples of the square that lie between the ends: from -5.3 to 5.4 these are
        // -5.25, -4.5 and so on up to 5.25. The 0.01 keeps out a sliver, or a second copy of `to`
        // when it is itself a multiple.
        for (var at = (MathF.Floor(from / square) + 1) * square; at < to - 0.01f; at += square)
            steps.Add(at);
        steps.Add(to);
        return [.. steps];
    }

    private readonly List<(string Name, Vector3 At, float Turn, Solid Solid)> moving = [];

    /// <summary>
    /// What these move, as clips are written: "Idle 6 loop = key(Bell1.angles,0:-8/0/0,3:8/0/0,6:-8/0/0)". The first one plays at once, the
    /// others when a stage's script says "prop 1 Ring".
    /// </summary>
    public List<string> Clips { get; } = [];

    /// <summary>A thing that moves by itself, about the place where it hangs or stands.</summary>
    public void Moving(string name, Vector3 at, float turn, Action<Mason> build)
    {
        if (isPlain)
        {
            build(Things.At(at.X, at.Y, at.Z, turn));
            return;
        }
        // Built about its own zero, with place and turn left to the node, so that a clip can turn
        // it about that point.
        var solid = new Solid();
        build(new Mason(solid, Matrix4x4.Identity));
        moving.Add((name, at, turn, solid));
    }

    private void WriteMoving(Output output, string ground, StringBuilder text, List<string> needs)
    {
        if (moving.Count == 0)
            return;
        text.Append("    node Moving\n      + PropAnimationVisual  propKey=1\n      clips  PlayOnCreate=true IsUnscaled=false\n");
        foreach (var clip in Clips)
            text.Append(CultureInfo.InvariantCulture, $"        {clip}\n");
        foreach (var (name, at, turn, solid) in moving)
        {
            var address = $"Models/{ground}_{name}";
            output.Add(address, "mesh", ModelFile.ToMesh(solid, hasBones: false).Write());
            needs.Add(address);
            text.Append(CultureInfo.InvariantCulture, $"""
                      node {name}  at={at.X:0.##},{at.Y:0.##},{at.Z:0.##} angles=0,{turn:0.##},0
                        + MeshRenderer  Mesh={address} Texture=Models/Places_Texture

                """);
        }
    }

    /// <summary>Answers with the lines of a template that shows everything.</summary>
    public string Write(Output output, string name, List<string> needs)
    {
        // Has to come before the first Add, as Tint reads it. Far and moving things are left out,
        // so they darken nothing near them.
        filled = Fill([things, .. floors.Values]);
        var text = new StringBuilder();
        foreach (var (surface, solid) in floors.OrderBy(static floor => floor.Key, StringComparer.Ordinal))
            Add(solid, surface, FormattableString.Invariant(
                $"Texture=Ground/{surface} HasOutline=false CastsShadow=false{(surface is "Water" or "Flood" ? " Material=@Ground/Water_Material" : "")}"), "Ground/" + surface);
        Add(things, "Things", "Texture=Models/Places_Texture", "Models/Places_Texture");
        if (distant.Triangles.Count > 0)
            Add(distant, "Far", "Texture=Models/Places_Texture HasOutline=false CastsShadow=false", "Models/Places_Texture");
        WriteMoving(output, name, text, needs);
        return text.ToString();

        // Cuts a Solid and adds a mesh, a need and a node for each piece. For floors the part is
        // the surface's name, so no surface may be called Things or Far, or it would be coloured
        // like a thing.
        void Add(Solid solid, string part, string look, string picture)
        {
            if (!needs.Contains(picture))
                needs.Add(picture);
            if (part is "Water" or "Flood" && !needs.Contains("Ground/Water_Material"))
                needs.Add("Ground/Water_Material");
            foreach (var (number, mesh) in Cut(solid, part is "Things" or "Far"))
            {
                var address = $"Models/{name}_{part}{number.ToString(CultureInfo.InvariantCulture)}";
                output.Add(address, "mesh", mesh.Write());
                needs.Add(address);
                text.Append(CultureInfo.InvariantCulture, $"    node {part}{number}\n      + MeshRenderer  Mesh={address} {look}\n");
            }
        }
    }

    /// <summary>
    /// What shines there at night: lamps, the ground below them, and some of the windows. It lies over the things that it belongs to.
    /// </summary>
    public string WriteLights(Output output, string name, List<string> needs)
    {
        var solid = new Solid { Colors = things.Colors };
        var pools = new StringBuilder();
        AddLights(things, solid, pools);
        AddLights(distant, solid, pools);
        var text = new StringBuilder();
        foreach (var (number, mesh) in Cut(solid, isThing: true, isLight: true))
        {
            var address = $"Models/{name}_Lights{number.ToString(CultureInfo.InvariantCulture)}";
            output.Add(address, "mesh", mesh.Write());
            needs.Add(address);
            text.Append(CultureInfo.InvariantCulture,
                $"    node Lights{number}\n      + MeshRenderer  Mesh={address} Texture=Models/Places_Texture Material=@{Lanterns.Material} CastsShadow=false\n");
        }
        needs.AddRange([Lanterns.Material, "Effect/Sprite/Disc"]);
        return $"  node Night\n{text}{pools}";
    }

    private static void AddLights(Solid things, Solid solid, StringBuilder pools)
    {
        // Glass and lamps are known by colour alone: whatever is painted with these swatches
        // counts as one.
        Vector2 glass = things.Swatch(Places.Glass), lamp = things.Swatch(Places.Lamp);
        Vector2 window = solid.Swatch(SKColor.Parse("FFDF8E")), shine = solid.Swatch(SKColor.Parse("FFF6DC"));
        var paper = Array.ConvertAll(Places.Lampions, things.Swatch);
        // Each round takes one run of triangles that share a Uv, tested at their first corners.
        // Two lamps built with nothing of another colour between them are one run, with a single
        // pool at their common middle.
        for (int from = 0, to, number = 0; from < things.Triangles.Count; from = to)
        {
            // A window or a lamp follows itself without a break.
            var uv = things.Corners[things.Triangles[from]].Uv;
            for (to = from; to < things.Triangles.Count && things.Corners[things.Triangles[to]].Uv == uv;)
                to += 3;
            var isPaper = paper.Contains(uv);
            // number goes up only for glass, as the test before it stops the rest. Which windows
            // are lit therefore depends on the order of building: those whose Chance is at most
            // 0.45.
            if (uv != glass && uv != lamp && !isPaper || uv == glass && Surfaces.Chance(number++, 7) > 0.45f)
                continue;
            var lit = uv == lamp ? shine : window;
            if (isPaper)
                lit = uv;
            Vector3 low = new(float.MaxValue), high = new(float.MinValue);
            for (var i = from; i < to; i++)
            {
                var corner = things.Corners[things.Triangles[i]];
                low = Vector3.Min(low, corner.Position);
                high = Vector3.Max(high, corner.Position);
                solid.Triangles.Add(solid.Corners.Count);
                // Moved 0.012 out along the normal, so that the light lies over the surface it
                // copies and not in the same plane.
                solid.Corners.Add(corner with { Position = corner.Position + corner.Normal * 0.012f, Uv = lit });
            }
            if (uv == lamp)
                pools.Append(CultureInfo.InvariantCulture, $"""
                        node Pool  at={(low.X + high.X) / 2:0.##},{low.Y - 2.5f:0.##},{(low.Z + high.Z) / 2:0.##} angles=90,0,0
                          + SpriteRenderer  Texture=Effect/Sprite/Disc Size=5.6x5.6 Color=FFD98A70

                    """);
        }
    }

    private IEnumerable<(int Number, Mesh Mesh)> Cut(Solid solid, bool isThing, bool isLight = false)
    {
        var pieces = new SortedDictionary<int, List<int>>();
        for (var i = 0; i < solid.Triangles.Count; i += 3)
        {
            var middle = (solid.Corners[solid.Triangles[i]].Position + solid.Corners[solid.Triangles[i + 1]].Position
                + solid.Corners[solid.Triangles[i + 2]].Position) / 3;
            // A triangle goes whole to the piece that holds its middle. Each row of 6 metres has
            // ten numbers, five strips times two heights. A middle at (0, 1, 3) is past two edges
            // and below the storey, so its side is 4; its row is 183 / 6, rounded down to 30, and
            // its number 304.
            var side = sides.Count(edge => middle.X > edge) * 2 + (middle.Y > Storey ? 1 : 0);
            var number = (int)MathF.Floor((middle.Z + 180) / Piece) * (sides.Length + 1) * 2 + side;
            if (!pieces.TryGetValue(number, out var triangles))
                pieces[number] = triangles = [];
            triangles.AddRange([solid.Triangles[i], solid.Triangles[i + 1], solid.Triangles[i + 2]]);
        }
        foreach (var (number, triangles) in pieces)
        {
            // Leads from a corner's number in the whole Solid to its number in this piece. The
            // conversion below fills corners as it goes, so vertices can only be taken after it.
            var places = new Dictionary<int, ushort>();
            var corners = new List<MeshVertex>();
            var order = triangles.ConvertAll(corner =>
            {
                if (!places.TryGetValue(corner, out var place))
                {
                    // Indices have 16 bits; a piece with more than 65536 corners stops with an
                    // OverflowException instead of wrapping round to wrong corners.
                    places[corner] = place = checked((ushort)corners.Count);
                    var (position, normal, uv, _) = solid.Corners[corner];
                    // Things bring their own colour into the corner, while floors leave it white
                    // for their picture. Lights skip the shade, so WriteLights doesn't depend on
                    // `filled`.
                    corners.Add(new MeshVertex
                    {
                        Position = position,
                        Normal = normal,
                        Uv = uv,
                        Color = ((isThing ? Own(solid, uv) : Color.White) * (isLight ? Color.White : Tint(position, normal, isThing))).ToBytes(),
                        Weights = 255
                    });
                }
                return place;
            });
            MeshVertex[] vertices = [.. corners];
            if (isThing)
                Hull.Close(vertices);
            yield return (number, new Mesh(vertices, [.. order]));
        }
    }

    private static Color Own(Solid solid, Vector2 uv)
    {
        var color = solid.ColorAt(uv);
        return Color.FromBytes(color.Red, color.Green, color.Blue);
    }

    /// <summary>Darker and cooler where little of the sky is seen; floors also change slowly from place to place.</summary>
    private Color Tint(Vector3 position, Vector3 normal, bool isThing)
    {
        var open = Openness(position, normal);
        var shade = Color.Lerp(new Color(0.6f, 0.57f, 0.76f), Color.White, open);
        if (isThing)
            return shade;
        // Two layers of noise, a broad one and a finer one; the 40 moves the second to other grid
        // points. Below a drift of about 0.29 the floor is wholly cool, above about 0.71 wholly
        // warm.
        var drift = Smooth(position.X / 6.5f, position.Z / 6.5f) * 0.65f + Smooth(position.X / 2.3f + 40, position.Z / 2.3f) * 0.35f;
        return shade * Color.Lerp(new Color(0.84f, 0.87f, 0.97f), new Color(1, 1, 0.96f), Math.Clamp(drift * 2.4f - 0.7f, 0, 1));
    }

    private static float Smooth(float x, float y)
    {
        // Blends the Chance of the four grid points around the place. The curve is flat at both
        // ends, so no creases show along the grid: a quarter of the way counts as 0.156, half as
        // 0.5.
        var (left, top) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (across, down) = (x - left, y - top);
        across = across * across * (3 - 2 * across);
        down = down * down * (3 - 2 * down);
        return float.Lerp(float.Lerp(Surfaces.Chance(left, top), Surfaces.Chance(left + 1, top), across),
            float.Lerp(Surfaces.Chance(left, top + 1), Surfaces.Chance(left + 1, top + 1), across), down);
    }

    /// <summary>
    /// 22 directions whose heights go in even steps from 0.955 to -0.955, each turned by about
    /// 137.5 degrees from the last, so that they don't line up.
    /// </summary>
    private static readonly Vector3[] rays = [.. Enumerable.Range(0, 22).Select(static i =>
    {
        // Evenly over a ball.
        var (y, turn) = (1 - (i + 0.5f) / 11, i * 2.3999632f);
        var flat = MathF.Sqrt(1 - y * y);
        return new Vector3(MathF.Cos(turn) * flat, y, MathF.Sin(turn) * flat);
    })];

    /// <summary>
    /// Sends the rays that face away from the surface through the filled cells and weighs each by
    /// its facing. A ray that stays free for 1.7 counts fully; one stopped at the first test counts
    /// 0.36 / 1.7, about 0.21. A corner boxed in on all sides so gets about 0.33, an open one 1.
    /// The normal must have a length, or no ray counts and the division is 0 / 0.
    /// </summary>
    private float Openness(Vector3 position, Vector3 normal)
    {
        const float Reach = 1.7f;
        var (open, all) = (0f, 0f);
        foreach (var ray in rays)
        {
            var facing = Vector3.Dot(ray, normal);
            if (facing < 0.1f)
                continue;
            all += facing;
            var way = 0.36f;
            while (way < Reach && !filled.Contains(Cell(position + normal * 0.12f + ray * way)))
                way += 0.22f;
            open += facing * Math.Min(1, way / Reach);
        }
        return Math.Clamp(0.12f + open / all, 0, 1);
    }

    /// <summary>
    /// Floor is needed because a bare cast rounds towards zero and would put -0.1 and 0.1 into one
    /// cell; here they get -1 and 0.
    /// </summary>
    private static (int, int, int) Cell(Vector3 at) =>
        ((int)MathF.Floor(at.X / Voxel), (int)MathF.Floor(at.Y / Voxel), (int)MathF.Floor(at.Z / Voxel));

    private static HashSet<(int, int, int)> Fill(IEnumerable<Solid> solids)
    {
        var cells = new HashSet<(int, int, int)>();
        foreach (var solid in solids)
            for (var i = 0; i < solid.Triangles.Count; i += 3)
            {
                var (a, b, c) = (solid.Corners[solid.Triangles[i]].Position, solid.Corners[solid.Triangles[i + 1]].Position,
                    solid.Corners[solid.Triangles[i + 2]].Position);
                // Points lie at most 0.175 apart along both edges, less than a cell, so that
                // surfaces come out closed: a longer edge of 1.06 gets 7 steps. From 14 metres on
                // the cap of 80 holds, and the points move farther apart.
                var steps = Math.Clamp((int)(MathF.Max(Vector3.Distance(a, b), Vector3.Distance(a, c)) / (Voxel * 0.7f)) + 1, 1, 80);
                for (var u = 0; u <= steps; u++)
                    for (var v = 0; v <= steps - u; v++)
                        cells.Add(Cell(a + (b - a) * u / steps + (c - a) * v / steps));
            }
        return cells;
    }
}
