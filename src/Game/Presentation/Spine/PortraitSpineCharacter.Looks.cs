namespace Zorv.Presentation;

/// <summary>How stories show her: clear or over a bad line, in black, dimmed while somebody else speaks, coming and going.</summary>
public sealed partial class PortraitSpineCharacter
{
    private const string Presets = "PortraitShaderPreset/", Fades = "PortraitShaderAnimation/", ColorName = "_Color";

    /// <summary>As dark as 0.41 of a grey, but as the night shades a face.</summary>
    private static readonly Color dimmedColor = new(0.38f, 0.4f, 0.54f);
    private static readonly int PlayTime = MaterialProperties.IdOf("_PlayTime");

    private Routine? fade;
    private ScenarioCharacterFade running;
    private Color shown = Color.White;
    private bool isNoisy;

    public enum ScenarioCharacterFade
    {
        NONE = 0,
        FADE_IN = 1,
        FADE_OUT = 2,
    }

    public void InitForScenario(string face, ScenarioCharacterShapes shape, bool dimmed)
    {
        PlayTalkAnimation(face);
        SetShapeForScenario(shape, dimmed);
    }

    private void SetShapeForScenario(ScenarioCharacterShapes shape, bool dimmed)
    {
        EndFade();
        SetLook(shape.HasFlag(ScenarioCharacterShapes.Signal) ? "Noise" : "ShaderReset");
        Show(shape.HasFlag(ScenarioCharacterShapes.BlackSilhouette) ? Color.Black : dimmed ? dimmedColor : Color.White);
    }

    /// <summary>While another character speaks. A silhouette stays black, and one that is leaving leaves.</summary>
    public void SetDimmedForOtherControl()
    {
        if (running == ScenarioCharacterFade.FADE_OUT)
            return;
        EndFade();
        if (shown != Color.Black)
            Show(dimmedColor);
    }

    public void InitForEliminateRaid() => SetLook("NoiseStencilMask");

    /// <summary>Seen only within the panels that hold her.</summary>
    public void SetExSkillShader() => SetLook("StencilMask");

    private void SetLook(string preset)
    {
        ResourceService.Load<ShaderPresetData>(Presets + preset)?.Apply(InstMaterials, applyShader: true);
        isNoisy = InstMaterial?.Has(PlayTime) == true;
    }

    private void Show(Color color)
    {
        shown = color;
        foreach (var material in InstMaterials)
            material.Set(ColorName, color);
    }

    /// <summary>The portrait hides itself at the end of a fade out.</summary>
    public void SetFadeForScenario(ScenarioCharacterFade wanted)
    {
        if (wanted == ScenarioCharacterFade.NONE)
            return;
        var isIn = wanted == ScenarioCharacterFade.FADE_IN;
        if (isIn)
            SceneObject.SetActive(true);
        if (!SceneObject.ActiveInHierarchy
            || ResourceService.Load<ShaderColorSimpleAnimationData>(Fades + (isIn ? "FadeIn"
                : "FadeOut")) is not ShaderColorSimpleAnimationData colors)
        {
            SceneObject.SetActive(isIn);
            return;
        }
        StopRoutine(fade);
        var now = InstMaterial?.GetColor(ColorName) ?? shown;
        colors.OverrideStartColor(isIn ? shown.WithAlpha(0) : now);
        colors.OverrideEndColor(isIn ? shown : now.WithAlpha(0));
        running = wanted;
        fade = StartRoutine(colors.CoPlay(InstMaterials, null, () =>
        {
            running = ScenarioCharacterFade.NONE;
            if (!isIn)
                SceneObject.SetActive(false);
        }));
    }

    /// <summary>The portrait is seen again as it was set.</summary>
    private void EndFade()
    {
        StopRoutine(fade);
        fade = null;
        running = ScenarioCharacterFade.NONE;
        if (InstMaterials.Count > 0 && InstMaterials[0].GetColor(ColorName) != shown)
            Show(shown);
    }

    protected override void Update()
    {
        if (isNoisy)
            foreach (var material in InstMaterials)
                material.Set(PlayTime, Time.UnscaledNow);
    }
}
