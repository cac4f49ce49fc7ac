/*
 * Looks layers up by name at every read, switches contact between pairs of layers in the physics,
 * and keeps one chosen layer for timelines. Callers of the collision methods speak of ignoring,
 * while the physics stores contact, so the value is turned round on the way in and out.
 */
namespace Zorv.Presentation;

/// <summary>The game's layers by name; -1 for one that has no place.</summary>
public static class Layer
{
    public static int Default => Layers.IndexOf("Default");
    public static int TransparentFX => Layers.IndexOf("TransparentFX");
    public static int IgnoreRaycast => Layers.IndexOf("Ignore Raycast");
    public static int Water => Layers.IndexOf("Water");
    public static int UI => Layers.IndexOf("UI");
    public static int LetterBox => Layers.IndexOf("LetterBox");
    public static int Unit => Layers.IndexOf("Unit");
    public static int Obstacle => Layers.IndexOf("Obstacle");
    public static int Projectile => Layers.IndexOf("Projectile");
    public static int UIBackground => Layers.IndexOf("UIBackground");
    public static int UIAlwaysVisible => Layers.IndexOf("UIAlwaysVisible");
    public static int Map => Layers.IndexOf("Map");
    public static int ScenePPV => Layers.IndexOf("ScenePPV");
    public static int UIOverlay3D => Layers.IndexOf("3DUI Overlay");
    public static int UI3D => Layers.IndexOf("3DUI");
    public static int CutSceneSpecial1 => Layers.IndexOf("CutSceneSpecial1");
    public static int ExSkillCutScene => Layers.IndexOf("ExSkillCutScene");
    public static int ExSkillArea => Layers.IndexOf("ExSkillArea");
    public static int CafeBatchOutline => Layers.IndexOf("CafeBatchOutline");
    public static int HexaMap => Layers.IndexOf("HexaMap");
    public static int HexaGround => Layers.IndexOf("HexaGround");
    public static int HexaTile => Layers.IndexOf("HexaTile");
    public static int PostProcessing => Layers.IndexOf("PostProcessing");
    public static int InGameBackGround => Layers.IndexOf("InGameBackGround");

    /// <summary>Models in screens; only the cameras of their stages see it.</summary>
    public static int Showcase => Layers.IndexOf("Showcase");

    public static void SetLayerCollisionState(int layer1, int layer2, bool ignore) => Physics.SetContact(layer1, layer2, !ignore);

    public static bool IsIgnoreCollision(int layer1, int layer2) => !Physics.HasContact(layer1, layer2);

    /// <summary>Between different layers; bodies of one layer go on meeting as they did.</summary>
    public static void CollisionIgnoreAll(bool isActive)
    {
        // Starting b above a visits each pair once, 496 in all, and leaves out a layer paired with
        // itself. False does not bring back an earlier state: it turns contact on for all these
        // pairs, even those that were set apart one by one.
        for (var a = 0; a < 32; a++)
            for (var b = a + 1; b < 32; b++)
                SetLayerCollisionState(a, b, isActive);
    }
}

/// <summary>One layer, as timelines name it.</summary>
[Authored]
public sealed class SingleRenderLayer
{
    private int m_LayerIndex;

    public int LayerIndex => m_LayerIndex;

    /// <summary>
    /// Layer 5 gives 32. Layer 31 gives a negative number, so test a bit of the mask against zero
    /// with != and not with &gt;.
    /// </summary>
    public int Mask => 1 << m_LayerIndex;

    /// <summary>Anything else than 1 to 31 changes nothing.</summary>
    public void Set(int layerIndex)
    {
        // A shift of an int uses only the lowest five bits of its count, so 32 would come out as
        // the mask of layer 0.
        if (layerIndex is >= 1 and <= 31)
            m_LayerIndex = layerIndex;
    }
}
