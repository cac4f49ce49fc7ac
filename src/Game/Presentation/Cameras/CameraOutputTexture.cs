/*
 * Creates a render texture when the component starts, makes the `Camera` on the same object draw
 * into it, and puts it into the named texture slot of each listed material. Renderers and bare
 * materials take separate lists but end in the same `Show`, which skips entries that can't take
 * the texture. The component owns the texture and destroys it with itself.
 */
namespace Zorv.Presentation;

/// <summary>On a camera: what it sees becomes the picture of chosen renderers and materials.</summary>
public sealed class CameraOutputTexture : Behaviour
{
    [Authored]
    public sealed class OutputRendererInfo
    {
        public Renderer[] Renderers = [];
        public string TextureName = "";
    }

    [Authored]
    public sealed class OutputMaterialInfo
    {
        public Material[] Materials = [];
        public string TextureName = "";
    }

    private Texture? rt;

    /// <summary>
    /// Read once in `OnStart`; later changes don't resize the texture.
    /// </summary>
    public int width = 2, height = 2;

    /// <summary>Four samples for every edge.</summary>
    public bool antiAliasing;

    public OutputRendererInfo[] outputRendererInfos = [];
    public OutputMaterialInfo[] outputMaterialInfos = [];

    protected override void OnStart()
    {
        rt = Texture.Target(width, height, antiAliasing ? TextureKind.SmoothTarget : TextureKind.Target);
        GetComponent<Camera>()!.TargetTexture = rt;
        SetTextureToRendererInfos(rt);
        SetTextureToMaterialInfos(rt);
    }

    protected override void OnDestroy() => DestroyNow(rt);

    /// <summary>
    /// Changes only what the materials show; the camera keeps drawing into `rt`, even if another
    /// texture is passed.
    /// </summary>
    public void SetTextureToRendererInfos(Texture texture)
    {
        foreach (var info in outputRendererInfos)
            foreach (var renderer in info.Renderers)
                if (renderer != null)
                    Show(renderer.CurrentMaterial, info.TextureName, texture);
    }

    public void SetTextureToMaterialInfos(Texture texture)
    {
        foreach (var info in outputMaterialInfos)
            foreach (var material in info.Materials)
                Show(material, info.TextureName, texture);
    }

    private static void Show(Material? material, string name, Texture texture)
    {
        // An empty slot name or a shader without that property leaves the material as it was.
        if (material != null && !string.IsNullOrWhiteSpace(name) && material.Has(name))
            material.Set(name, texture);
    }
}
