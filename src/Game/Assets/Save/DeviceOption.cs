namespace Zorv.Assets;

/// <summary>Picture and sound, shared by all accounts on the device.</summary>
public sealed class DeviceOption : DeviceSaveData
{
    public Audio BGM = new(Mute.Off, 0.72f);
    public Audio FXS = new(Mute.Off, 0.85f);
    public Audio Voice = new(Mute.Off, 1);
    public Resolution Resolution;
    public FPS FPS;
    public DrawcallMode DrawcallMode;
    public ToggleValue AllowPostProcess;
    public AntiAliasing AntiAliasing;
    public ToggleValue LetterBoxInBattle;
    public bool IsInitialized;

    /// <summary>False in files from the time when machines without a graphics card began with a smaller picture.</summary>
    public bool HasWholePicture;

    public struct Audio(Mute mute, float volume)
    {
        public Mute Mute = mute;
        public float Volume = volume;

        public readonly float GetVolume() => Mute == Mute.Off ? Volume : 0;
    }

    public sealed class DefaultAudioSettings
    {
        public float DefaultBGMVolume = 0.72f, DefaultSFXVolume = 0.85f, DefaultVoiceVolume = 1;
    }

    public sealed class DefaultGraphicsSettings
    {
        public string Category { get; set; } = "";
        public string[] Models { get; set; } = [];

        /// <summary>Frames a second.</summary>
        public int FPS { get; set; }
        public int Resolution { get; set; }

        /// <summary>As `AntiAliasing` counts.</summary>
        public int AntiAliasing { get; set; }
    }

    /// <summary>The graphics device as the window tells it; empty without one.</summary>
    public static string GraphicsDeviceName => Machine.GraphicsDevice;

    public override bool Validate() => IsInitialized;

    public override void SetDefaultData()
    {
        SetDefaultVolumes();
        var graphics = LoadDefaultGraphicsSettings();
        Resolution = (Resolution)graphics.Resolution;
        FPS = graphics.FPS == 60 ? FPS.High : FPS.Normal;
        DrawcallMode = DrawcallMode.PipelineBatcher;
        AllowPostProcess = ToggleValue.On;
        AntiAliasing = (AntiAliasing)graphics.AntiAliasing;
        LetterBoxInBattle = ToggleValue.Off;
        IsInitialized = true;
        HasWholePicture = true;
    }

    /// <summary>
    /// Whether a file says all that the device's settings need to know of its graphics card. Else they wait for the window, which tells it.
    /// </summary>
    public static bool IsSettled =>
        Path.Combine(Folders.Persistent, nameof(DeviceOption)) is var file && File.Exists(file)
        && File.ReadAllText(file).Contains($"\"{nameof(HasWholePicture)}\":true", StringComparison.Ordinal);

    /// <summary>Once: the smaller picture was no choice of the player, and the machine can do better now. A later choice stays.</summary>
    public void RaisePicture()
    {
        if (HasWholePicture || Machine.GraphicsDevice == "")
            return;
        if (!Machine.HasGraphicsCard && Resolution == Resolution.Normal)
            Resolution = Resolution.High;
        HasWholePicture = true;
        Save();
    }

    /// <summary>The first entry that names the device, else modest ones.</summary>
    public static DefaultGraphicsSettings LoadDefaultGraphicsSettings()
    {
        var all = ResourceService.Load<string>("Settings/DefaultGraphicsSettings") is string text
            ? JsonService.Deserialize<DefaultGraphicsSettings[]>(text) : null;
        return (GraphicsDeviceName == "" ? null
            : all?.FirstOrDefault(static entry => GraphicsDeviceName.Contains(entry.Category, StringComparison.Ordinal)
            && entry.Models.Any(static model => GraphicsDeviceName.Contains(model, StringComparison.Ordinal))))
            ?? new() { FPS = 30, Resolution = (int)Resolution.High };
    }

    public static DefaultAudioSettings LoadDefaultAudioSettings() =>
        (ResourceService.Load<string>("Settings/DefaultAudioSettings") is string text ? JsonService.Deserialize<DefaultAudioSettings>(text)
            : null) ?? new();

    private void SetDefaultVolumes()
    {
        var usual = LoadDefaultAudioSettings();
        BGM = new(Mute.Off, usual.DefaultBGMVolume);
        FXS = new(Mute.Off, usual.DefaultSFXVolume);
        Voice = new(Mute.Off, usual.DefaultVoiceVolume);
    }

    public void SetDefaultAudioSetting()
    {
        SetDefaultVolumes();
        ApplySound();
    }

    public void ApplySound()
    {
        BGMPlayer.Instance.SetVolume(BGM.GetVolume());
        SoundManager.Instance.SetVolume(GetVolumeNameFromOptionType(OptionType.FXSound), FXS.GetVolume(), true);
        SoundManager.Instance.SetVolume(GetVolumeNameFromOptionType(OptionType.VoiceSound), Voice.GetVolume(), true);
    }

    public static string GetVolumeNameFromOptionType(OptionType optionType) => optionType switch
    {
        OptionType.BGM => GameConfig.MusicMixerVolume,
        OptionType.FXSound => GameConfig.FxMixerVolume,
        OptionType.VoiceSound => GameConfig.VoiceMixerVolume,
        _ => "",
    };
}
