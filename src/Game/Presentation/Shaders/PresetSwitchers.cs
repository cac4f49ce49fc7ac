namespace Zorv.Presentation;

/// <summary>Tells when a look changes, whether there is such a look or not.</summary>
public abstract class PresetSwitcher : Behaviour, IResourceSwitcher
{
    private Action? onSwitchStart, onSwitchFinished;

    public int defaultIndex;
    public bool SetToDefaultOnEnable = true;

    public abstract int GetPresetCount();

    public void OnSwitchStart(Action? action) => onSwitchStart = action;

    public void OnSwitchFinished(Action? action) => onSwitchFinished = action;

    public void LoadDefaultPreset() => LoadPresetIndex(defaultIndex);

    public void LoadPresetIndex(int index)
    {
        onSwitchStart?.Invoke();
        if (index >= 0 && index < GetPresetCount())
            Switch(index);
        onSwitchFinished?.Invoke();
    }

    protected abstract void Switch(int index);

    protected override void OnEnable()
    {
        if (SetToDefaultOnEnable)
            LoadDefaultPreset();
    }
}

/// <summary>Each look is a set of materials.</summary>
public sealed class MaterialPresetSwitcher : PresetSwitcher
{
    [Authored]
    public sealed class Preset
    {
        public RendererSetting[] RendererSettings = [];
    }

    [Authored]
    public sealed class RendererSetting
    {
        public Renderer? Renderer;
        public Material? Material;
    }

    private readonly Dictionary<Renderer, Material> copies = [];

    public Preset[] presets = [];

    /// <summary>Each renderer gets a copy of its own, so that its values can be changed alone.</summary>
    public bool InstantiateOnSwitch;

    public override int GetPresetCount() => presets.Length;

    protected override void Switch(int index)
    {
        foreach (var setting in presets[index].RendererSettings)
        {
            if (setting.Renderer is not Renderer renderer || renderer == null)
                continue;
            renderer.Material = setting.Material;
            if (!InstantiateOnSwitch)
                continue;
            copies.Remove(renderer, out var before);
            copies[renderer] = renderer.OwnMaterial;
            Destroy(before);
        }
    }

    protected override void OnDestroy()
    {
        foreach (var copy in copies.Values)
            Destroy(copy);
    }
}

/// <summary>
/// Each look is a colour over the model beside it and those below. They keep their materials, so that hits and the last fading still
/// show.
/// </summary>
public sealed class ColorPresetSwitcher : PresetSwitcher
{
    public Color[] Colors = [];

    /// <summary>How strong each colour is, 1 where none stands: above it the model glows.</summary>
    public float[] Strengths = [];

    public override int GetPresetCount() => Colors.Length;

    protected override void Switch(int index)
    {
        foreach (var model in GetComponentsInChildren<MeshRenderer>(includeInactive: true))
            model.Color = (Colors[index] * (index < Strengths.Length ? Strengths[index] : 1)).WithAlpha(Colors[index].A);
    }
}

/// <summary>Each look switches some objects on and others off.</summary>
public sealed class ObjectTogglePresetSwitcher : PresetSwitcher
{
    [Authored]
    public sealed class Preset
    {
        public SceneObject[] EnableObjects = [];
        public SceneObject[] DisableObjects = [];

        /// <summary>An animation may have hidden them by their renderers.</summary>
        public bool AssureRendererOnEnable;
    }

    public Preset[] presets = [];

    public override int GetPresetCount() => presets.Length;

    protected override void Switch(int index)
    {
        SetSceneObjectsActive(presets[index].EnableObjects, true, presets[index].AssureRendererOnEnable);
        SetSceneObjectsActive(presets[index].DisableObjects, false, false);
    }

    public static void SetSceneObjectsActive(SceneObject[] objects, bool enable, bool alsoApplyToRenderer)
    {
        foreach (var node in objects)
        {
            if (node == null)
                continue;
            if (alsoApplyToRenderer && node.GetComponent<Renderer>() is Renderer renderer)
                renderer.Enabled = enable;
            node.SetActive(enable);
        }
    }
}

/// <summary>Others are there while this one is, or while it isn't.</summary>
public sealed class ObjectEnableConstraint : Behaviour
{
    public SceneObject[] syncObjects = [];
    public SceneObject[] inverseSyncObjects = [];

    protected override void OnEnable() => Sync(true);

    protected override void OnDisable() => Sync(false);

    private void Sync(bool isThere)
    {
        ObjectTogglePresetSwitcher.SetSceneObjectsActive(syncObjects, isThere, false);
        ObjectTogglePresetSwitcher.SetSceneObjectsActive(inverseSyncObjects, !isThere, false);
    }
}
