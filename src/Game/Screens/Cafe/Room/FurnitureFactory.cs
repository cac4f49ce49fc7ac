/*
 * Builds the visual of a piece of furniture in two steps. CoCreate, a coroutine run by the
 * terrain, loads the templates one after another into a dictionary keyed by address, and Build
 * then assembles them by subcategory. Floors and wallpapers are put together from parts under an
 * empty root, while backgrounds and ordinary pieces are a single model. The finished model gets an
 * initialized FurnitureVisual before the callback receives it.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Builds what stands in the cafe: a model on its cells, or a theme out of several parts.</summary>
public static class FurnitureFactory
{
    public const string PropTag = "GroundProp";

    /// <summary>`done` gets the piece once all of it has come, or null when its model doesn't.</summary>
    public static void CreateFurnitureVisual(CafeTerrain terrain, FurnitureObject furniture, Action<FurnitureVisual?> done) =>
        terrain.StartRoutine(CoCreate(terrain, furniture, done));

    private static IEnumerator CoCreate(CafeTerrain terrain, FurnitureObject furniture, Action<FurnitureVisual?> done)
    {
        var row = furniture.FurnitureExcel;
        var parts = new Dictionary<string, Template>();
        // Without a row there is nothing to load, and the callback still gets its null. Callers
        // that count answers, as CafeFurnitureLoader does, rely on that.
        string?[] addresses = !furniture.HasRow ? [] : furniture.SubCategory == FurnitureSubCategory.Wallpaper
            ? [row.Prefab, row.SubPrefab, row.PrefabExpand, row.SubExpandPrefab, row.CornerPrefab] : [row.Prefab];
        // An address named for two parts is loaded once; both find it, since parts are looked up
        // by address.
        foreach (var address in addresses.Where(static address => !string.IsNullOrEmpty(address)).Distinct())
        {
            var loaded = new Answer<Template?>(answer => ResourceService.LoadAsync(address, answer));
            yield return loaded;
            // A part that fails to load is simply left out. Only the main prefab decides below
            // whether there is a piece at all.
            if (loaded.Value != null)
                parts[address!] = loaded.Value;
        }
        done(parts.ContainsKey(furniture.HasRow ? row.Prefab ?? "" : "") ? Build(terrain, furniture, parts) : null);
    }

    private static FurnitureVisual? Build(CafeTerrain terrain, FurnitureObject furniture, Dictionary<string, Template> parts)
    {
        SceneObject model;
        switch (furniture.SubCategory)
        {
            case FurnitureSubCategory.Floor:
                model = BuildFloor(terrain, furniture.FurnitureExcel, parts);
                break;
            case FurnitureSubCategory.Wallpaper:
                model = BuildWalls(terrain, furniture.FurnitureExcel, parts);
                break;
            case FurnitureSubCategory.Background:
                model = parts[furniture.FurnitureExcel.Prefab].Create(terrain.ThemeRoot);
                break;
            default:
                // An interior kind without a case above can't be built, and is reported like a
                // model that didn't load.
                if (furniture.IsInterior)
                    return null;
                model = parts[furniture.FurnitureExcel.Prefab].Create(terrain.FurnitureRoot);
                PrepareBody(model, furniture);
                break;
        }
        var visual = model.AddComponent<FurnitureVisual>();
        visual.Initialize(terrain, furniture);
        return visual;
    }

    /// <summary>Touches find it, and students walk around it; carpets they cross, and what hangs is over their heads.</summary>
    private static void PrepareBody(SceneObject model, FurnitureObject furniture)
    {
        model.Tag = PropTag;
        foreach (var group in model.GetComponentsInChildren<ColliderCombination>(includeInactive: true))
        {
            group.SceneObject.Tag = PropTag;
            // The tag is already set, so decorations keep it and only go without an obstacle, as
            // do groups without a box.
            if (furniture.IsFloorDecoration || furniture.IsWallDecoration || group.GetComponent<BoxCollider>() is not BoxCollider body)
                continue;
            var obstacle = group.GetOrAddComponent<NavObstacle>();
            obstacle.Center = body.Center;
            obstacle.Size = body.Size;
            obstacle.Refresh();
        }
    }

    private static SceneObject BuildFloor(CafeTerrain terrain, FurnitureExcel row, Dictionary<string, Template> parts)
    {
        var root = new SceneObject($"{row.Id}", terrain.ThemeRoot);
        var (across, along) = (CountOf(terrain.GridSize, row.SizeWidth), CountOf(terrain.GridSize, row.SizeHeight));
        // Each part sits at the middle of its first cell: with parts 4 cells wide and cells of
        // 0.6, the second is at 4 * 0.6 + 0.3 = 2.7. Height is kept at 0, and only the last row
        // along z casts shadows.
        for (var i = 0; i < across; i++)
            for (var j = 0; j < along; j++)
                Add(root, parts, row.Prefab, $"floor_{i}_0_{j}",
                    new Vector3(i * row.SizeWidth, 0, j * row.SizeHeight) * terrain.CellSize + terrain.CellOffset with { Y = 0 },
                    castsShadow: j == along - 1);
        return root;
    }

    /// <summary>
    /// A size below 1 gives no parts instead of a division by zero. The remainder is dropped: 10
    /// cells with parts of 4 give 2.
    /// </summary>
    private static int CountOf(int cells, int size) => size < 1 ? 0 : cells / size;

    /// <summary>One piece a wall, pieces that lengthen it, and the corner.</summary>
    private static SceneObject BuildWalls(CafeTerrain terrain, FurnitureExcel row, Dictionary<string, Template> parts)
    {
        var root = new SceneObject($"{row.Id}", terrain.ThemeRoot);
        var half = terrain.CellSize / 2;
        Add(root, parts, row.Prefab, "RightWall", new(0, 0, half), castsShadow: true);
        Add(root, parts, row.SubPrefab, "LeftWall", new(half, 0, 0), castsShadow: true);
        // Fills what the first piece leaves of the wall. With 12 cells and both widths 4 there are
        // (12 - 4) / 4 = 2 on each side, at 2.7 and 5.1 for cells of 0.6.
        for (var i = 1; i <= CountOf(terrain.GridSize - row.SizeWidth, row.ExpandWidth); i++)
        {
            var far = half + terrain.CellSize * i * row.ExpandWidth;
            Add(root, parts, row.PrefabExpand, $"RightExpand_{i}", new(0, 0, far), castsShadow: true);
            Add(root, parts, row.SubExpandPrefab, $"LeftExpand_{i}", new(far, 0, 0), castsShadow: true);
        }
        // A quarter of a cell behind the origin on both axes, so -0.15 for cells of 0.6.
        Add(root, parts, row.CornerPrefab, "Corner", new(-half / 2, 0, -half / 2), castsShadow: false);
        return root;
    }

    /// <summary>Simple themes name fewer parts.</summary>
    private static void Add(SceneObject root, Dictionary<string, Template> parts, string? address, string name, Vector3 place,
        bool castsShadow)
    {
        // Also skips a named part whose template didn't load, so the rest of the theme still
        // stands.
        if (string.IsNullOrEmpty(address) || !parts.TryGetValue(address, out var template))
            return;
        var part = template.Create(root.Transform);
        part.Name = name;
        part.Transform.LocalPosition = place;
        // Only the first renderer found is set; others in the part keep their own setting.
        if (part.GetComponentInChildren<Renderer>(includeInactive: true) is Renderer first)
            first.CastsShadow = castsShadow;
    }
}
