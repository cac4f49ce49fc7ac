/*
 * Moves the objects of a tree that stand on one layer to another, noting each so that Restore can
 * put it back; one list serves a single change at a time.
 */
namespace Zorv.Presentation;

/// <summary>Moves a tree of objects to another layer for a while.</summary>
public sealed class LayerTemporaryChanger
{
    private readonly List<(int Layer, SceneObject Node)> cachedObjectsLayers = [];

    /// <summary>Only what is on `sourceLayer`.</summary>
    public void ChangeLayerRecursively(Transform tree, int sourceLayer, int targetLayer)
    {
        // Undoing the last change first puts its objects back on their old layer before they are
        // compared with sourceLayer.
        Restore();
        Change(tree, sourceLayer, targetLayer);
    }

    public void Restore()
    {
        foreach (var (layer, node) in cachedObjectsLayers)
            if (node != null)
                node.Layer = layer;
        cachedObjectsLayers.Clear();
    }

    private void Change(Transform node, int sourceLayer, int targetLayer)
    {
        for (var i = 0; i < node.ChildCount; i++)
            Change(node.GetChild(i), sourceLayer, targetLayer);
        if (node.SceneObject.Layer != sourceLayer)
            return;
        cachedObjectsLayers.Add((sourceLayer, node.SceneObject));
        node.SceneObject.Layer = targetLayer;
    }
}
