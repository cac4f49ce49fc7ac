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
}
