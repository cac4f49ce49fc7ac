namespace Zorv.Presentation;

/// <summary>Moves a tree of objects to other layers for a while, such as that of a cut-in's camera, and back.</summary>
public sealed class LayerPresetLoader : Behaviour
{
    /// <summary>An object that goes elsewhere than the rest of its tree.</summary>
    [Authored]
    public sealed class Settings
    {
        public SceneObject? TargetObject;
        public int TargetLayer;
        public bool IncludeChildren;
    }

    private readonly Dictionary<SceneObject, Settings> customPresetDic = [];
    private readonly List<(SceneObject Node, int Layer)> previousLayers = [];

    public Transform? root;
    public int defaultTargetLayer = 24;

    /// <summary>What stands on one of these layers stays there.</summary>
    public int ignoreLayerMask;

    public List<Settings> customSettings = [];

    /// <summary>What the camera of the moved tree draws.</summary>
    public int collectedLayerMask;

    public int GetLayerMask() => collectedLayerMask;

    public void LoadLayers()
    {
        FillPresetDicIfDicIsEmpty();
        RestoreLayers();
        root = root == null ? Transform : root;
        ChangeLayersRecursively(root, defaultTargetLayer);
    }

    public void RestoreLayers()
    {
        foreach (var (node, layer) in previousLayers)
            if (node != null)
                node.Layer = layer;
        previousLayers.Clear();
    }

    private void FillPresetDicIfDicIsEmpty()
    {
        if (customPresetDic.Count > 0)
            return;
        foreach (var settings in customSettings)
        {
            if (settings.TargetObject == null)
                continue;
            if (!customPresetDic.TryAdd(settings.TargetObject, settings))
            {
                Log.Warning($"'{Name}' has two layers for '{settings.TargetObject.Name}'; the last one counts.");
                customPresetDic[settings.TargetObject] = settings;
            }
        }
    }

    private void ChangeLayersRecursively(Transform trans, int layer)
    {
        var node = trans.SceneObject;
        var own = layer;
        if (customPresetDic.TryGetValue(node, out var settings))
        {
            own = settings.TargetLayer;
            if (settings.IncludeChildren)
                layer = own;
        }
        if (own != node.Layer && !Layers.Holds(ignoreLayerMask, node.Layer))
        {
            previousLayers.Add((node, node.Layer));
            node.Layer = own;
        }
        for (var i = 0; i < trans.ChildCount; i++)
            ChangeLayersRecursively(trans.GetChild(i), layer);
    }
}
