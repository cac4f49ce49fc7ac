/*
 * Lets the player change sound channels and skill cut-ins during a battle. Each opening clones the
 * stored options and fills the items from the clones. An item reports a change to ChangedOption,
 * which writes it into the clones, and OnClosed saves them, so there is no way to leave without
 * saving.
 */
namespace Zorv.Screens;

/// <summary>What a player wants to change in the middle of a fight: volumes, and how often the great skills are shown whole.</summary>
public sealed class UIPause_Option : UIBase
{
    [Bind(Optional = true)] public ZorvButton? closeButton;

    private List<UIPopup_Option_Item> optionItems = [];
    private ClientOption clientOption = null!;
    private DeviceOption deviceOption = null!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton?.onClick.Set(OnCancel);
        // Inactive items are collected too, so one that is switched on later has been filled as
        // well.
        optionItems = GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        clientOption = ClientSaveDataRepository.Instance.Clone<ClientOption>();
        deviceOption = DeviceSaveDataRepository.Instance.Clone<DeviceOption>();
        // On a first opening the defaults are set before the items are filled, so the items show
        // them.
        if (!clientOption.IsNotFirstOpen)
            clientOption.SetDefaultData();
        foreach (var item in optionItems)
            Fill(item);
    }

    private void Fill(UIPopup_Option_Item item)
    {
        switch (item.OptionType)
        {
            // The guard also checks the item's class; an item whose class does not fit its option
            // type is left as it is.
            case OptionType.BGM or OptionType.FXSound or OptionType.VoiceSound when item is UIPopup_Option_SoundToggle:
                var audio = Channel(item.OptionType);
                item.Initialize(audio.Mute, audio.Volume, ChangedOption);
                break;
            case OptionType.SkillCutIn when item is UIPopup_Option_Toggle:
                item.Initialize(clientOption.SkillCutIn, Enum.GetValues<SkillCutIn>(), ChangedOption);
                break;
        }
    }

    /// <summary>
    /// Returns a reference, so that assigning to the result in ChangedOption replaces the channel
    /// inside deviceOption. Any type other than BGM and FXSound ends at Voice, so callers must
    /// filter first.
    /// </summary>
    private ref DeviceOption.Audio Channel(OptionType type)
    {
        if (type == OptionType.BGM)
            return ref deviceOption.BGM;
        if (type == OptionType.FXSound)
            return ref deviceOption.FXS;
        return ref deviceOption.Voice;
    }

    public void ChangedOption(OptionType optionType, object value, float sliderValue)
    {
        // The value arrives boxed and must be exactly the enum of its option, or the cast throws.
        // For skill cut-ins the slider value is not used.
        if (optionType is OptionType.BGM or OptionType.FXSound or OptionType.VoiceSound)
            Channel(optionType) = new((Mute)value, sliderValue);
        else if (optionType == OptionType.SkillCutIn)
            clientOption.SkillCutIn = (SkillCutIn)value;
    }

    public void OnCancel() => UIManager.Instance.Close(this);

    public override void OnBack() => OnCancel();

    /// <summary>However it is left: what one hears now is what the next start begins with.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        // Null means the screen was never opened, so there is nothing to save. It is cloned after
        // clientOption, so once it is set, both are.
        if (deviceOption == null)
            return;
        // Marks the options as chosen; without it the next opening would put the defaults back
        // over them.
        clientOption.IsNotFirstOpen = true;
        clientOption.Save();
        deviceOption.Save();
    }

    public override void Sample()
    {
        DeviceSaveDataRepository.Instance.Initialize();
        ClientSaveDataRepository.Instance.Initialize();
    }
}
