using System.Numerics;

namespace Zorv.Presentation;

/// <summary>What effects, cameras and cut-ins share about drawing.</summary>
public static class RenderUtility
{
    public enum CameraFindType
    {
        None,
        MainCameraTag,
        FxCameraTag,

        /// <summary>On the object itself or the nearest one above it.</summary>
        Parent = 101,
        GameMain = 201,
        Current,
    }

    public static Camera? FindCamera(Component? thisComp, CameraFindType findMode) => findMode switch
    {
        CameraFindType.MainCameraTag => Camera.Main,
        CameraFindType.FxCameraTag => FindFxCamera(),
        CameraFindType.Parent => thisComp == null ? null : thisComp.SceneObject.GetComponentInParent<Camera>(),
        CameraFindType.GameMain => UIManager.IsAlive ? UIManager.Instance.GameCamera : null,
        CameraFindType.Current => UIManager.IsAlive ? UIManager.Instance.CurrentCamera : null,
        _ => null,
    };

    public static Camera? FindFxCamera() => Scenes.FindAll<Camera>().Find(static camera => camera.SceneObject.Tag == "FxCamera");

    /// <summary>Each material becomes one copy, shared as it was before. Answers with the copies.</summary>
    public static Material[]? InstantiateMaterials(Renderer[]? renderers)
    {
        if (renderers is null or { Length: 0 })
            return null;
        var copies = new Dictionary<Material, Material>();
        foreach (var renderer in renderers)
        {
            var source = renderer.CurrentMaterial;
            if (!copies.TryGetValue(source, out var copy))
                copies[source] = copy = Copy(source);
            renderer.Material = copy;
        }
        return [.. copies.Values];
    }

    public static Material[]? InstantiateMaterials(Renderer? renderer) => renderer == null ? null : InstantiateMaterials([renderer]);

    /// <summary>A copy is not copied again.</summary>
    public static Material? InstantiateMaterial(Renderer? renderer)
    {
        if (renderer == null)
            return null;
        var source = renderer.CurrentMaterial;
        if (source.Name.Contains(Material.InstanceMark.TrimStart(), StringComparison.Ordinal))
            return source;
        return renderer.Material = Copy(source);
    }

    private static Material Copy(Material source)
    {
        var copy = source.Copy();
        copy.Name = source.Name + Material.InstanceMark;
        return copy;
    }

    /// <summary>How much a camera sees from its lower to its upper edge, that far ahead.</summary>
    public static float GetFrustumHeight(Camera? cam, float planeDistance) =>
        cam == null ? 0 : (planeDistance + planeDistance) * MathF.Tan(cam.FieldOfView * 0.008726646f);

    /// <summary>Rows of pixels, each mixed from its four neighbours. A side of one pixel repeats it.</summary>
    public static Vector4[] ResizeBilinear(Vector4[] pixels, int width, int height, int targetWidth, int targetHeight)
    {
        var made = new Vector4[targetWidth * targetHeight];
        var (across, down) = ((width - 1f) / targetWidth, (height - 1f) / targetHeight);
        for (var i = 0; i < targetHeight; i++)
            for (var j = 0; j < targetWidth; j++)
            {
                var (x, y) = (across * j, down * i);
                var (left, top) = ((int)x, (int)y);
                made[i * targetWidth + j] = Vector4.Lerp(Vector4.Lerp(At(left, top), At(left + 1, top), x - left),
                    Vector4.Lerp(At(left, top + 1), At(left + 1, top + 1), x - left), y - top);
            }
        return made;

        Vector4 At(int x, int y) => pixels[Math.Min(y, height - 1) * width + Math.Min(x, width - 1)];
    }
}
