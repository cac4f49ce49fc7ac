/*
 * Play gathers the materials of the chosen renderers, hands them as one list to the animation
 * asset's routine and starts a separate routine for each shadow change. Enabling calls it if
 * PlayOnAwake is set; otherwise a caller must. Disabling stops all of these routines, and with
 * ResetOnDisable has the asset reset the same list and puts the shadows back.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Plays a shader animation on chosen renderers while it is enabled.</summary>
public sealed class PlayShaderAnimation : Behaviour
{
    private readonly List<Material> materials = [];

    public enum ShadowControlMode
    {
        Ignore,
        Enable,
        Disable,
    }

    [Authored]
    public sealed class MaterialInfo
    {
        public Renderer? Renderer;
        public bool ApplyToAllMaterials = true;
        public int[] MaterialIndexes = [];
        public ShadowControlMode SetShadow;
        public float SetShadowDelay;
        internal bool OriginalShadowMode;
    }

    public ShaderBaseAnimationData? animationData;

    public MaterialInfo[] materialInfos = [];

    public bool PlayOnAwake { get; set; } = true;

    /// <summary>Undoes the animation and what it did to shadows.</summary>
    public bool ResetOnDisable { get; set; }

    protected override void OnEnable()
    {
        if (PlayOnAwake)
            Play();
    }

    public void Play()
    {
        if (animationData == null)
            return;
        materials.Clear();
        foreach (var info in materialInfos)
        {
            if (info.Renderer == null)
                continue;
            // Noted before the routine below can change it, since OnDisable restores from it.
            info.OriginalShadowMode = info.Renderer.CastsShadow;
            if (info.SetShadow != ShadowControlMode.Ignore)
                StartRoutine(CoSetShadow(info.Renderer, info.SetShadow == ShadowControlMode.Enable, info.SetShadowDelay));
            var shared = info.Renderer.SharedMaterials;
            // Indexes that the renderer doesn't have are dropped: with two materials, 0, 2 and -1
            // leave only the first.
            if (info.ApplyToAllMaterials)
                materials.AddRange(shared);
            else
                materials.AddRange(info.MaterialIndexes.Where(index => index >= 0 && index < shared.Length).Select(index => shared[index]));
        }
        StartRoutine(animationData.CoPlay(materials));
    }

    private static IEnumerator CoSetShadow(Renderer renderer, bool isCast, float delay)
    {
        if (delay > 0)
            yield return new WaitSeconds(delay);
        // The renderer may have been destroyed during the delay.
        if (renderer != null)
            renderer.CastsShadow = isCast;
    }

    protected override void OnDisable()
    {
        // Comes first, so that no delayed shadow change or animation step can undo the reset
        // below.
        StopAllRoutines();
        if (!ResetOnDisable || animationData == null)
            return;
        animationData.Reset(materials);
        foreach (var info in materialInfos)
            if (info.SetShadow != ShadowControlMode.Ignore && info.Renderer != null)
                info.Renderer.CastsShadow = info.OriginalShadowMode;
    }
}
