/*
 * Draws the mesh that the `SkeletonPlayer` on the same object holds, with one draw call for each
 * part whose page has a picture. `Draw` first asks for the pages if the player's data is another
 * object than last time, then copies the mesh into its own geometry if that is out of date, and
 * then goes through the parts in their order. Page numbers in the parts index `pages`, so these
 * must belong to the same data as the mesh.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Draws the 2D skeleton of its object. `SkeletonPlayer` adds one by itself.</summary>
public sealed class SkeletonRenderer : Renderer
{
    /// <summary>A keyword of the material: only what the panels around it leave free is seen.</summary>
    private static readonly int Framed = MaterialProperties.IdOf("FRAMED");

    private readonly FlatGeometry geometry = new();
    private readonly ClipRegion[] clips = new ClipRegion[QuadBatch.MostClips];
    private readonly PictureLoads pages = new();
    private SkeletonPlayer? player;
    private SkeletonData? data;
    /// <summary>
    /// The mesh version that `geometry` holds; any other number, even a lower one, makes `Draw`
    /// copy again.
    /// </summary>
    private int drawn = -1;

    /// <summary>Of everything it shows.</summary>
    public Color Color { get; set; } = Color.White;

    /// <summary>Shows another picture in place of a page; null shows the page again.</summary>
    public void SetPage(int page, Texture? texture)
    {
        // Has to come first: otherwise the next `Draw` could ask for the pages only after the
        // replacement was set.
        FindPages();
        pages[page] = texture;
    }

    protected override Material UsualMaterial => Material.Skeleton;

    protected internal override void OnCreate() => player = GetComponent<SkeletonPlayer>();

    protected internal override void OnDestroy()
    {
        pages.Release();
        DestroyNow(geometry);
    }

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        if (player == null || player.Skeleton == null || player.Mesh.IndexCount == 0)
            return;
        FindPages();
        var mesh = player.Mesh;
        // An unchanged version isn't enough, as geometry that isn't uploaded has nothing to draw
        // from.
        if (drawn != mesh.Version || !geometry.IsUploaded)
        {
            drawn = mesh.Version;
            geometry.Reserve(mesh.VertexCount);
            for (var i = 0; i < mesh.VertexCount; i++)
                geometry.Vertices[i] = new QuadVertex
                {
                    Position = new Vector3(mesh.Positions[i], 0),
                    Uv = mesh.Uvs[i],
                    Color = mesh.Colors[i]
                };
            geometry.VertexCount = mesh.VertexCount;
            geometry.Upload(device, mesh.Indices.AsSpan(0, mesh.IndexCount));
        }
        var call = new DrawCall { Material = CurrentMaterial, Overrides = Overrides, World = Transform.World, Tint = Color };
        if (call.Material.GetVector(Framed).X > 0 && SceneObject.GetComponentInParent<Panel>() is Panel panel)
        {
            call.Clips = clips;
            call.ClipCount = panel.FindClips(Transform, clips);
        }
        for (var i = 0; i < mesh.Parts.Count; i++)
        {
            var part = mesh.Parts[i];
            if (pages[part.Page] is not Texture page)
                continue;
            call.Texture = page;
            // All parts share one `call`, so null must be written too, or a normal part after an
            // additive one would be added as well.
            call.Blend = part.Blend switch
            {
                SkeletonBlend.Additive => BlendMode.Additive,
                SkeletonBlend.Multiply => BlendMode.Multiply,
                _ => null,
            };
            geometry.DrawTriangles(device, ref call, part.FirstIndex, part.IndexCount);
        }
    }

    private void FindPages()
    {
        // Compares references, so data changed in place doesn't count as new.
        if (player == null || ReferenceEquals(data, player.Data))
            return;
        data = player.Data;
        pages.Ask(data?.Pages ?? []);
    }
}
