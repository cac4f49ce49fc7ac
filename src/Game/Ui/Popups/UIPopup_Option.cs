/*
 * Edits copies of the client and device options and saves them on closing. `OnOpened` clones both
 * and `InitItem` fills each row from them; a row reports a change to `ChangedOption`, which writes
 * it into the copy and, for picture settings, applies it through `GraphicsManager`. `OnClosed`
 * saves the copies and drops them, so both are null while the popup is closed, and the row
 * handlers do nothing then. A new setting needs a case in `InitItem` and a way back in
 * `ChangedOption` or `Switch`.
 */
namespace Zorv.Ui;

public sealed class OptionTabController : TabController<OptionTab>;

/// <summary>The game's settings. Picture and sound follow at once, everything else when it closes, by whatever way.</summary>
public sealed class UIPopup_Option : UIBase
{
    [Bind] public OptionTabController TabController = null!;

    /// <summary>One for each tab, in their order.</summary>
    [Bind] public SceneObject[] pages = [];
    [Bind(Optional = true)] public ZorvButton? SoundResetButton;

    private List<UIPopup_Option_Item> items = [];

    /// <summary>
    /// Set from opening to closing only. `InitItem` and `ChangedOption` use the null to tell that
    /// there is nothing to edit.
    /// </summary>
    public ClientOption? ClientOption { get; private set; }

    public DeviceOption? DeviceOption { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Inactive rows are included because the pages of unselected tabs are hidden, and their
        // rows have to be filled as well.
        items = GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true);
        SoundResetButton?.onClick.Add(OnClickSoundResetButton);
        TabController.Initialize();
        // Tab values count from 1 and pages from 0, so the tab with value 1 shows `pages[0]`. The
        // tab that goes off hides its own page through the same handler.
        TabController.OnChanged += (isOn, tab) => pages[(int)tab - 1].SetActive(isOn);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ClientOption = ClientSaveDataRepository.Instance.Clone<ClientOption>();
        DeviceOption = DeviceSaveDataRepository.Instance.Clone<DeviceOption>();
        // Until the popup has been closed once, the client options start from their defaults;
        // `OnClosed` sets the flag that ends this.
        if (!ClientOption.IsNotFirstOpen)
        {
            // The arena has its own switch for this one, which may have been used before.
            var arena = ClientOption.ArenaBattleSkip;
            ClientOption.SetDefaultData();
            ClientOption.ArenaBattleSkip = arena;
        }
        // Comes after the clones and the defaults, since the rows take their values from them.
        items.ForEach(InitItem);
        TabController.SetTab(OptionTab.Game);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // A second close finds the copies gone and saves nothing.
        if (ClientOption == null || DeviceOption == null)
            return;
        ClientOption.IsNotFirstOpen = true;
        ClientOption.Save();
        DeviceOption.Save();
        ClientOption = null;
        DeviceOption = null;
    }

    private void InitItem(UIPopup_Option_Item item)
    {
        if (ClientOption is not ClientOption client || DeviceOption is not DeviceOption device)
            return;
        // Chooses by the row's own type, so the rows may stand in any order and on any page. A
        // type without a case leaves its row as it is.
        switch (item.OptionType)
        {
            case OptionType.BGM:
                Sound(device.BGM);
                break;
            case OptionType.FXSound:
                Sound(device.FXS);
                break;
            case OptionType.VoiceSound:
                Sound(device.Voice);
                break;
            case OptionType.SkillCutIn:
                Choice(client.SkillCutIn);
                break;
            case OptionType.SupplyCard:
                Choice(client.SupplyCard);
                break;
            case OptionType.MemoryLobbyAni:
                Choice(client.MemoryLobbyAni);
                break;
            case OptionType.RandomLobby:
                Choice(client.RandomLobby);
                break;
            case OptionType.AllowSamePersonality:
                Choice(client.AllowSamePersonality);
                break;
            case OptionType.NotificationApCharge:
                Choice(client.NotificationApCharge);
                break;
            case OptionType.NotificationCafeCharge:
                Choice(client.NotificationCafeCharge);
                break;
            case OptionType.MemoryClearByUI:
                Choice(client.MemoryClearByUI);
                break;
            case OptionType.Resolution:
                Choice(device.Resolution);
                break;
            case OptionType.FPS:
                Choice(device.FPS);
                break;
            case OptionType.LetterBoxInBattle:
                Choice(device.LetterBoxInBattle);
                break;
            case OptionType.AllowPostProcess:
                Choice(device.AllowPostProcess);
                break;
            case OptionType.AntiAliasing:
                Choice(device.AntiAliasing);
                break;
        }

        void Sound(DeviceOption.Audio channel) => item.Initialize(channel.Mute, channel.Volume, ChangedOption);
        // The enum's type comes from the current value, and its members become the choices in
        // ascending order of value. A new member therefore turns up in the row without a change
        // here.
        void Choice<T>(T current) where T : struct, Enum => item.Initialize(current, Enum.GetValues<T>(), ChangedOption);
    }

    private void ChangedOption(OptionType optionType, object value, float sliderValue)
    {
        if (ClientOption is not ClientOption client || DeviceOption is not DeviceOption device)
            return;
        // The value comes boxed, and its enum type alone tells most settings apart. `Mute` and
        // `ToggleValue` serve several settings, so those two also need `optionType`.
        switch (value)
        {
            case Mute mute:
                // Mute and volume make up one channel and are replaced together, so the row has to
                // send both even if only one changed.
                var channel = new DeviceOption.Audio(mute, sliderValue);
                if (optionType == OptionType.BGM)
                    device.BGM = channel;
                else if (optionType == OptionType.FXSound)
                    device.FXS = channel;
                else
                    device.Voice = channel;
                // Sound and the client choices return here or below, as they have nothing to do
                // with the graphics; a `break` leads on to `ApplyOptions`.
                return;
            case SkillCutIn cutIn:
                client.SkillCutIn = cutIn;
                return;
            case SupplyCard supply:
                client.SupplyCard = supply;
                return;
            case MemoryLobbyAni memory:
                client.MemoryLobbyAni = memory;
                return;
            case RandomLobby random:
                client.RandomLobby = random;
                return;
            case Resolution resolution:
                device.Resolution = resolution;
                break;
            case FPS fps:
                device.FPS = fps;
                break;
            case AntiAliasing smoothing:
                device.AntiAliasing = smoothing;
                break;
            case ToggleValue toggle:
                // Switches that aren't about the picture, such as the notifications, also come
                // this way and apply the graphics options again with unchanged values.
                Switch(client, device, optionType, toggle);
                break;
        }
        // Anti-aliasing is part of the picture's last touch, and goes with it.
        if (device.AllowPostProcess == ToggleValue.Off)
            device.AntiAliasing = AntiAliasing.Off;
        // Comes after the correction above, so that anti-aliasing is never applied from here while
        // post-processing is off.
        GraphicsManager.Instance.ApplyOptions(device);
        // The correction may have changed a value that the player didn't touch. If anti-aliasing
        // is picked while post-processing is off, it is set back to `Off`, and filling its row
        // again shows that. Turning post-processing on later doesn't restore the former choice.
        if (optionType is OptionType.AllowPostProcess or OptionType.AntiAliasing)
            items.FindAll(static item => item.OptionType == OptionType.AntiAliasing).ForEach(InitItem);
    }

    private static void Switch(ClientOption client, DeviceOption device, OptionType optionType, ToggleValue value)
    {
        // These settings share one enum type, so only the option type tells where the value
        // belongs.
        switch (optionType)
        {
            case OptionType.AllowSamePersonality:
                client.AllowSamePersonality = value;
                break;
            case OptionType.NotificationApCharge:
                client.NotificationApCharge = value;
                break;
            case OptionType.NotificationCafeCharge:
                client.NotificationCafeCharge = value;
                break;
            case OptionType.MemoryClearByUI:
                client.MemoryClearByUI = value;
                break;
            case OptionType.LetterBoxInBattle:
                device.LetterBoxInBattle = value;
                break;
            case OptionType.AllowPostProcess:
                device.AllowPostProcess = value;
                break;
        }
    }

    private void OnClickSoundResetButton() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey("UI_Option_Popup_Sound_Reset_Notice", () =>
    {
        // Runs when the player confirms. If the settings were closed by then, the copy is null and
        // nothing is reset.
        DeviceOption?.SetDefaultAudioSetting();
        // The rows hold their own display, so they are filled again to show the default volumes.
        items.ForEach(InitItem);
    }, null));

    public override void Sample() => SampleAccount.Fill();
}
