/*
 * Keeps four shared stacks, for sky, surrounding colours, shade and fog, and writes the top entry
 * of each to Lighting. An enabled loader adds an entry for each setting it is ticked for and takes
 * them out when disabled. Callers without a loader can lay the defaults on top through a handle of
 * their own, and give that to the matching release method afterwards. When the active scene
 * changes, what Lighting holds at that moment may become the scene's own entry; this happens only
 * between registering and unregistering the callbacks.
 */
namespace Zorv.Presentation;

/// <summary>
/// Sky, surrounding colours, shade and fog of a place, in force while the component is enabled. Below them lie those that the
/// scene itself came with; cut-ins lay their own over them for a while.
/// </summary>
public sealed class SceneLightingLoader : Behaviour
{
    /// <summary>Light from above, from the sides and from below.</summary>
    public record struct EnvColorSettings(Color SkyColor, Color EquatorColor, Color GroundColor);

    public record struct FogSettings(bool EnableFog, Color FogColor, float FogStartDistance, float FogEndDistance);

    private static readonly EnvColorSettings defaultEnvColors =
        new(new Color(0.5457247f, 0.7230554f, 0.9734455f), Color.White, new Color(0.05922927f, 0.07407738f, 0.1037736f));

    private static readonly Color defaultShadowColor = new(0.42f, 0.478f, 0.627f);
    private static readonly FogSettings defaultFogSettings = new(false, new Color(0.5f, 0.5f, 0.5f), 0, 300);

    public static readonly SettingsStack<Material?> SkyboxStack = new(ApplySkybox);
    public static readonly SettingsStack<EnvColorSettings> EnvColorStack = new(ApplyEnvColors);
    public static readonly SettingsStack<Color> ShadowColorStack = new(ApplyShadowColor);
    public static readonly SettingsStack<FogSettings> FogStack = new(ApplyFogSettings);

    /// <summary>
    /// One entry in each stack stands for the scene. The handles are static so that the next scene
    /// replaces the entry of the last instead of adding to it.
    /// </summary>
    private static object? sceneSkyboxHandle, sceneEnvColorHandle, sceneShadowColorHandle, sceneFogHandle;

    private object? skyboxHandle, envColorHandle, shadowColorHandle, fogHandle;

    public bool useSkybox;
    public Material? skyboxMaterial;

    public bool useEnvColors;
    public Color envSkyColor = Color.White;
    public Color envEquatorColor = Color.White;
    public Color envGroundColor = Color.White;

    public bool useShadowColor;
    public Color shadowColor = defaultShadowColor;

    public bool changeFog;
    public bool enableFog = true;
    public Color fogColor = defaultFogSettings.FogColor;
    public float fogStartDistance;
    public float fogEndDistance = 300;

    protected override void OnEnable()
    {
        // The fields are read only here, so a colour or distance changed while the loader is
        // enabled shows after it has been disabled and enabled again.
        if (useSkybox)
            SkyboxStack.AddToTopAndApply(skyboxMaterial, out skyboxHandle);
        if (useEnvColors)
            EnvColorStack.AddToTopAndApply(new EnvColorSettings(envSkyColor, envEquatorColor, envGroundColor), out envColorHandle);
        if (useShadowColor)
            ShadowColorStack.AddToTopAndApply(shadowColor, out shadowColorHandle);
        if (changeFog)
            FogStack.AddToTopAndApply(new FogSettings(enableFog, fogColor, fogStartDistance, fogEndDistance), out fogHandle);
    }

    protected override void OnDisable()
    {
        // The flags aren't asked again: a handle that was never filled is null and leaves its
        // stack alone, and a flag cleared in the meantime leaves no entry behind.
        SkyboxStack.RemoveAndApplyTop(ref skyboxHandle);
        EnvColorStack.RemoveAndApplyTop(ref envColorHandle);
        ShadowColorStack.RemoveAndApplyTop(ref shadowColorHandle);
        FogStack.RemoveAndApplyTop(ref fogHandle);
    }

    public static void ApplySkybox(Material? material) => Lighting.SkyMaterial = material;

    public static void ApplyEnvColors(EnvColorSettings settings) =>
        Lighting.Ambient = (settings.SkyColor, settings.EquatorColor, settings.GroundColor);

    public static void ApplyShadowColor(Color color) => Lighting.Shade = color;

    public static void ApplyFogSettings(FogSettings settings)
    {
        // The alpha of the colour carries the switch: fog that is off is written with alpha 0,
        // whatever its colour, and OnActiveSceneChanged reads it back by the same rule.
        Lighting.FogColor = settings.FogColor.WithAlpha(settings.EnableFog ? settings.FogColor.A : 0);
        Lighting.FogRange = new(settings.FogStartDistance, settings.FogEndDistance);
    }

    /// <summary>
    /// Asking again with the same handle moves the caller's one entry to the top instead of adding
    /// a second, so one release is enough.
    /// </summary>
    public static void SetEnvColorsToDefault(ref object? handle) => EnvColorStack.MoveToTopAndApply(defaultEnvColors, ref handle);

    public static void SetShadowColorToDefault(ref object? handle) => ShadowColorStack.MoveToTopAndApply(defaultShadowColor, ref handle);

    public static void SetFogSettingsToDefault(ref object? handle) => FogStack.MoveToTopAndApply(defaultFogSettings, ref handle);

    public static void ReleaseEnvColorsHandle(ref object? handle) => EnvColorStack.RemoveAndApplyTop(ref handle);

    public static void ReleaseShadowColorHandle(ref object? handle) => ShadowColorStack.RemoveAndApplyTop(ref handle);

    public static void ReleaseFogSettingsHandle(ref object? handle) => FogStack.RemoveAndApplyTop(ref handle);

    public static void RegisterCallbacksToSceneManager() => Engine.Scenes.ActiveChanged += OnActiveSceneChanged;

    public static void UnregisterCallbacksFromSceneManager() => Engine.Scenes.ActiveChanged -= OnActiveSceneChanged;

    /// <summary>
    /// Whatever light is found before a scene has its objects is its own. A ground that was loaded beside the others has none: its loaders
    /// shine already, and take their light with them when it goes.
    /// </summary>
    public static void OnActiveSceneChanged(Scene from, Scene to)
    {
        // Light is taken over when the old scene is gone or the new one has no objects yet; only
        // an old scene still loaded together with a filled new one leaves the stacks as they are.
        if (from.IsLoaded && to.Roots.Count > 0)
            return;
        var (sky, side, ground) = Lighting.Ambient;
        var (fog, range) = (Lighting.FogColor, Lighting.FogRange);
        // Each entry writes back the value just read, so the light doesn't change here. It lands
        // above whatever is in the stack already, and loaders enabled later lie over it.
        SkyboxStack.MoveToTopAndApply(Lighting.SkyMaterial, ref sceneSkyboxHandle);
        EnvColorStack.MoveToTopAndApply(new EnvColorSettings(sky, side, ground), ref sceneEnvColorHandle);
        ShadowColorStack.MoveToTopAndApply(Lighting.Shade, ref sceneShadowColorHandle);
        FogStack.MoveToTopAndApply(new FogSettings(fog.A > 0, fog, range.X, range.Y), ref sceneFogHandle);
    }
}
