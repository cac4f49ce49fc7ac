/*
 * Drives material properties from behaviour fields, crops textures to a surface's shape and tints
 * particles by the scene's light. The animating classes share one path: Refresh fetches the
 * material if asked, checks that it has the property, and leaves the writing to the subclass's
 * RefreshValue. That path runs at start, in each update and once more on disable.
 * FxCropTextureToFit keeps the material's first placement to restore it later, while
 * FxParticleMixCharLightColor reads global shader values once for each enable.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Hands a value that an animation moves to a material, whenever it has changed.</summary>
public abstract class FxMaterialAnimateBase : Behaviour
{
    /// <summary>
    /// Holds what GetMaterialInstanceNow was at the last look, so that only its change from false
    /// to true fetches a material: false, true, true, false, true fetches twice.
    /// </summary>
    private bool isGetInstanceConsumed;

    /// <summary>Whose material is changed; without one, `Material`.</summary>
    public Renderer? Renderer;
    public bool IsGetSharedMaterial = true;

    /// <summary>The material is fetched each time that this comes on.</summary>
    public bool GetMaterialInstanceNow;
    public Material? Material;
    public string PropertyName = "";

    protected Material? AnimateMaterial { get; private set; }

    /// <summary>Null until there is a material that knows the value.</summary>
    protected Material? Known => AnimateMaterial != null && AnimateMaterial.Has(PropertyName) ? AnimateMaterial : null;

    /// <summary>
    /// With a Renderer there is no material yet, and nothing is written until
    /// GetMaterialInstanceNow is on. Without one, Material is taken here, so a later change to that
    /// field waits for the next enable.
    /// </summary>
    protected override void OnEnable() => AnimateMaterial = Renderer == null ? Material : null;

    protected override void OnStart() => Refresh();

    protected override void Update() => Refresh();

    protected override void OnDisable()
    {
        // Writes the last animated value before the material is let go. Clearing the flag
        // afterwards makes the next enable fetch again, even if GetMaterialInstanceNow stayed on.
        Refresh();
        AnimateMaterial = null;
        isGetInstanceConsumed = false;
    }

    private void Refresh()
    {
        RefreshMaterial();
        if (Known is Material material)
            RefreshValue(material);
    }

    public void RefreshMaterial()
    {
        if (Renderer == null)
            return;
        // IsGetSharedMaterial counts only at this moment; changing it later has no effect until
        // another fetch.
        if (GetMaterialInstanceNow && !isGetInstanceConsumed)
            AnimateMaterial = IsGetSharedMaterial ? Renderer.CurrentMaterial : Renderer.OwnMaterial;
        isGetInstanceConsumed = GetMaterialInstanceNow;
    }

    /// <summary>Materials notice by themselves when nothing changes.</summary>
    protected abstract void RefreshValue(Material material);
}

public sealed class FxMaterialAnimateColor : FxMaterialAnimateBase
{
    public Color Color = Color.White;

    protected override void RefreshValue(Material material) => material.Set(PropertyName, Color);
}

public sealed class FxMaterialAnimateFloat : FxMaterialAnimateBase
{
    public float Float;

    protected override void RefreshValue(Material material) => material.Set(PropertyName, Float);
}

public sealed class FxMaterialAnimateVector : FxMaterialAnimateBase
{
    public Vector4 Vector;

    protected override void RefreshValue(Material material) => material.Set(PropertyName, Vector);
}

/// <summary>Lets a picture run over its surface.</summary>
public sealed class FxMaterialScrollTextureOffset : FxMaterialAnimateBase
{
    public Vector2 ScrollOffsetPerSec;
    public Vector2 OffsetMin, OffsetMax = Vector2.One;

    protected override void RefreshValue(Material material)
    {
        // The offset is read back from the material, not kept here, so scrolling goes on from
        // wherever the material stands.
        var offset = material.GetTextureOffset(PropertyName) + ScrollOffsetPerSec * Time.Delta;
        // Only the limit that lies in the direction of travel wraps. Between 0 and 1, 1.25 moving
        // up becomes 0.25 and -0.25 moving down becomes 0.75; a value beyond the other limit is
        // left to travel in by itself.
        material.SetTextureOffset(PropertyName, new Vector2(
            CycleValueWithinLimit(offset.X, ScrollOffsetPerSec.X, OffsetMin.X, OffsetMax.X),
            CycleValueWithinLimit(offset.Y, ScrollOffsetPerSec.Y, OffsetMin.Y, OffsetMax.Y)));
    }

    /// <summary>Equal limits leave it free.</summary>
    public static float CycleValueWithinLimit(float value, float direction, float min, float max) =>
        min == max ? value
        : direction > 0 && value > max ? min + (value - max) % (max - min)
        : direction < 0 && value < min ? max - (min - value) % (max - min) : value;
}

/// <summary>Cuts a picture's middle out, so that it fills a surface of any shape without being stretched.</summary>
public sealed class FxCropTextureToFit : Behaviour
{
    private Vector2 originalScale = Vector2.One, originalOffset;
    private Texture? previousTexture;
    private float previousAspect;

    public Material? material;
    public string texName = "_MainTex";

    /// <summary>Width by height of the surface.</summary>
    public float aspect = 1;
    public bool aspectFromTransform;

    private bool IsKnown => material != null && material.Has(texName);

    protected override void OnEnable()
    {
        if (IsKnown)
        {
            originalScale = material!.GetTextureScale(texName);
            originalOffset = material.GetTextureOffset(texName);
        }
        // Forgetting the last texture and aspect makes the Refresh below place the picture anew.
        previousTexture = null;
        previousAspect = 0;
        Refresh();
    }

    protected override void Update() => Refresh();

    protected override void OnDisable()
    {
        if (IsKnown)
            Place(originalScale, originalOffset);
    }

    public void Refresh()
    {
        // A mirrored, negative scale still counts as a positive shape. At a height of 0 the last
        // aspect stays, since there is nothing to divide by.
        if (aspectFromTransform && Transform.LocalScale.Y != 0)
            aspect = MathF.Abs(Transform.LocalScale.X / Transform.LocalScale.Y);
        // Nothing is written while both the texture and the aspect are as they were at the last
        // placing.
        if (!IsKnown || material!.GetTexture(texName) is not Texture texture || ReferenceEquals(texture, previousTexture)
            && aspect == previousAspect)
            return;
        // The surface's aspect divided by the texture's. An aspect of 1 with a 200 by 100 texture
        // gives 0.5, so the scale is (0.5, 1) and the offset (0.25, 0): the middle half of the
        // width is shown.
        var ratio = aspect * texture.Height / texture.Width;
        if (ratio <= 0)
            return;
        // Remembered only after the ratio has passed, so an aspect of 0 is tried again in the next
        // update.
        previousTexture = texture;
        previousAspect = aspect;
        var scale = ratio >= 1 ? new Vector2(1, 1 / ratio) : new Vector2(ratio, 1);
        Place(scale, (Vector2.One - scale) / 2);
    }

    private void Place(Vector2 scale, Vector2 offset)
    {
        material!.SetTextureScale(texName, scale);
        material.SetTextureOffset(texName, offset);
    }
}

/// <summary>Colours an effect by the light that figures stand in, each time it begins.</summary>
public sealed class FxParticleMixCharLightColor : Behaviour
{
    private static readonly int lightToneId = MaterialProperties.IdOf("_ZorvCharLightTone"),
        lightDataId = MaterialProperties.IdOf("_ZorvCharLightData");

    /// <summary>
    /// Runs before the first use of this type, after the ids above are set. Values that a scene has
    /// already given are kept.
    /// </summary>
    static FxParticleMixCharLightColor()
    {
        // White and of full strength until a scene says otherwise.
        if (!MaterialProperties.Global.Has(lightToneId))
            MaterialProperties.Global.Set(lightToneId, Vector4.One);
        if (!MaterialProperties.Global.Has(lightDataId))
            MaterialProperties.Global.Set(lightDataId, Vector4.One);
    }

    protected override void OnEnable()
    {
        // The colour goes into the renderer's overrides, not into its material, and overrides that
        // are already there are kept. Only one particle renderer is coloured.
        if (GetComponentInChildren<ParticleRenderer>() is ParticleRenderer particles)
            (particles.Overrides ??= new MaterialProperties()).Set("_Color", GetLightColor());
    }

    /// <summary>
    /// The tone is multiplied by the data's X and made opaque: tone (1, 0.5, 0.5, 1) with X at 2
    /// gives (2, 1, 1, 1).
    /// </summary>
    public static Vector4 GetLightColor() =>
        MaterialProperties.Global.GetVector(lightToneId) * MaterialProperties.Global.GetVector(lightDataId).X is var light
        ? light with { W = 1 } : default;
}
