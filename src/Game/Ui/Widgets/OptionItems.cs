using System.Collections;

namespace Zorv.Ui;

/// <summary>One setting in a list of options. Its line in the template names which.</summary>
public abstract class UIPopup_Option_Item : Behaviour
{
    public OptionType OptionType;

    /// <summary>Gets the setting, its new value and, of volumes, the slider's place.</summary>
    protected Action<OptionType, object, float>? onChangedValue;

    /// <summary>What `reference` is depends on the kind of setting: its choices, or a volume.</summary>
    public abstract void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction);
}

/// <summary>One of a few values, each with a toggle, in the order of the enumeration.</summary>
public sealed class UIPopup_Option_Toggle : UIPopup_Option_Item
{
    [Bind] public ZorvToggle[] Toggle = [];

    private readonly Dictionary<ZorvToggle, object> table = [];
    private bool isFilling;

    protected override void OnCreate()
    {
        foreach (var toggle in Toggle)
        {
            // The chosen one can't be switched off: another one is chosen instead.
            toggle.CanTab = _ => !toggle.Value;
            toggle.OnChanged += OnToggle;
        }
    }

    public override void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction)
    {
        if (reference is not IList choices)
            return;
        onChangedValue = changedValueAction;
        table.Clear();
        for (var i = 0; i < Toggle.Length; i++)
        {
            Toggle[i].SceneObject.SetActive(i < choices.Count);
            if (i < choices.Count)
                table[Toggle[i]] = choices[i]!;
        }
        Show(current);
    }

    private void Show(object chosen)
    {
        isFilling = true;
        foreach (var (toggle, choice) in table)
            toggle.Value = Equals(choice, chosen);
        isFilling = false;
    }

    private void OnToggle(ZorvToggle toggle, bool isOn)
    {
        if (isFilling || !isOn || !table.TryGetValue(toggle, out var choice))
            return;
        Show(choice);
        onChangedValue?.Invoke(OptionType, choice, 0);
    }
}

/// <summary>A volume, and a switch that silences it. Both are heard at once.</summary>
public sealed class UIPopup_Option_SoundToggle : UIPopup_Option_Item
{
    [Bind] public ZorvToggle Toggle = null!;
    [Bind] public Slider Slider = null!;
    [Bind(Optional = true)] public Sprite[] Icons = [];

    private Color[]? usual;
    private bool isFilling;

    private Mute Mute => Toggle.Value ? Mute.On : Mute.Off;

    protected override void OnCreate()
    {
        Toggle.OnChanged += (_, _) => OnChanged();
        Slider.OnChange.Add(new EventCall(OnChanged));
    }

    public override void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction)
    {
        onChangedValue = changedValueAction;
        isFilling = true;
        Slider.Value = reference is float volume ? volume : 1;
        Toggle.Value = current is Mute.On;
        isFilling = false;
        ShowIcons();
    }

    private void ShowIcons()
    {
        usual ??= [.. Icons.Select(static icon => icon.Color)];
        for (var i = 0; i < Icons.Length; i++)
            Icons[i].Color = Mute == Mute.On ? Styles.ParseColor("slate") : usual[i];
    }

    private void OnChanged()
    {
        if (isFilling)
            return;
        ShowIcons();
        var level = Mute == Mute.On ? 0 : Slider.Value;
        if (OptionType == OptionType.BGM)
            BGMPlayer.Instance.SetVolume(level);
        else
            SoundManager.Instance.SetVolume(DeviceOption.GetVolumeNameFromOptionType(OptionType), level, true);
        onChangedValue?.Invoke(OptionType, Mute, Slider.Value);
    }
}

/// <summary>A line that explains.</summary>
public sealed class UIPopup_Option_Desc : UIPopup_Option_Item
{
    [Bind(Optional = true)] public Label? descLabel;

    public override void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction)
    {
    }

    public void SetText(string txt) => Utility.SetText(descLabel, txt);
}
