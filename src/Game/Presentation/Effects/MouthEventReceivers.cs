using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Beside a model's animator: its clips choose the shape of the mouth. All shapes stand in one picture, in rows and columns; 203 is row 2,
/// column 3, and -203 the same turned over.
/// </summary>
public class CharacterMouthEventReceiver : Behaviour
{
    private static readonly int MouthTexId = MaterialProperties.IdOf("_MouthTileTex_ST");
    private static readonly int MouthRowId = MaterialProperties.IdOf("_MouthTileRows"),
        MouthColId = MaterialProperties.IdOf("_MouthTileCols");

    private float MouthRowOffsetUnit, MouthColOffsetUnit;

    public Renderer? MouthRenderer;
    public int MouthMaterialIndex = -1;

    /// <summary>Where the mouth at rest stands; turned over when x is below 0.</summary>
    public Vector2 MouthDefaultUV;

    protected override void OnEnable()
    {
        if (GetMouthMaterial() is not Material material)
            return;
        if (material.GetVector(MouthRowId).X is > 0 and var rows)
            MouthRowOffsetUnit = 1 / rows;
        if (material.GetVector(MouthColId).X is > 0 and var columns)
            MouthColOffsetUnit = 1 / columns;
    }

    protected override void OnDisable() => SetMouthTileToDefault();

    public Material? GetMouthMaterial() => MaterialOf(MouthRenderer, MouthMaterialIndex);

    /// <summary>A renderer has one.</summary>
    private static Material? MaterialOf(Renderer? renderer, int index) => renderer != null && index == 0 ? renderer.CurrentMaterial : null;

    public void SetMouthTile(int rowColIndex) => SetMouthTileInternal(rowColIndex, false);

    public void SetHorizontallyFlippedMouthTile(int rowColIndex) => SetMouthTileInternal(rowColIndex, true);

    private void SetMouthTileInternal(int rowColIndex, bool flipHorizontal)
    {
        var (row, column) = Math.DivRem(Math.Abs(rowColIndex), 100);
        var isFlipped = flipHorizontal || rowColIndex < 0;
        // Turned over, a shape is drawn from its right edge.
        Show(new Vector2(MouthColOffsetUnit * (isFlipped ? column + 1 : column), MouthRowOffsetUnit * row), isFlipped);
    }

    public void SetMouthTileToDefault() => Show(MouthDefaultUV with { X = MathF.Abs(MouthDefaultUV.X) }, MouthDefaultUV.X < 0);

    protected virtual void Show(Vector2 offset, bool isFlipped) => Show(MouthRenderer, MouthMaterialIndex, offset, isFlipped);

    /// <summary>In a material of its own: a shared one would open everybody's mouth.</summary>
    protected static void Show(Renderer? renderer, int materialIndex, Vector2 offset, bool isFlipped)
    {
        if (MaterialOf(renderer, materialIndex) is not Material material)
            return;
        var place = material.TryGet(MouthTexId, out Vector4 now) ? now : new Vector4(1, 1, 0, 0);
        var wanted = new Vector4(isFlipped ? -MathF.Abs(place.X) : MathF.Abs(place.X), place.Y, offset.X, offset.Y);
        if (wanted != place)
            renderer!.OwnMaterial.Set(MouthTexId, wanted);
    }
}

/// <summary>For models whose mouth is drawn several times over.</summary>
public sealed class CharacterMultiMouthEventReceiver : CharacterMouthEventReceiver
{
    [Authored]
    public sealed class RendererInfo
    {
        public Renderer? MouthRenderer;
        public int MaterialIndex;
    }

    /// <summary>The first is the main one again.</summary>
    public RendererInfo[]? mouthInfos;

    protected override void Show(Vector2 offset, bool isFlipped)
    {
        if (mouthInfos is null)
            return;
        base.Show(offset, isFlipped);
        foreach (var info in mouthInfos.AsSpan(Math.Min(1, mouthInfos.Length)))
            Show(info.MouthRenderer, info.MaterialIndex, offset, isFlipped);
    }
}

/// <summary>Fighters' clips bring effects, too, by names of their own.</summary>
public sealed class CharacterAnimationEventReceiver : CharacterMouthEventReceiver
{
    private AnimationEventReceiverWithBones effects = null!;

    public Transform?[] fxParentBones = [];

    /// <summary>Effects that go when she goes.</summary>
    public List<SceneObject> ComplexFxInstanceList => effects.ComplexFxInstanceList;

    protected override void OnEnable()
    {
        base.OnEnable();
        effects = SceneObject.GetOrAddComponent<AnimationEventReceiverWithBones>();
        effects.fxParentBones = fxParentBones;
    }

    public void InstantiateFx(Template? template) => effects.AniEvt_InstantiateFx(template);

    public void InstantiateFxWithInfo(InstantiateFxInfoBase? info) => effects.AniEvt_InstantiateFxWithInfo(info);

    public void ControlFxWithInfo(ControlFxInstanceInfoBase? info) => effects.AniEvt_ControlFxWithInfo(info);

    public void EnableDitherLines() => effects.AniEvt_EnableDitherLines();

    public void DisableDitherLines() => effects.AniEvt_DisableDitherLines();

    public void EnableShadows() => effects.AniEvt_EnableShadows();

    public void DisableShadows() => effects.AniEvt_DisableShadows();
}
