/*
 * Defines the choices of the option screens and the two account records that store some of them.
 * Load validates each record by its IsNotFirst flag: where that is false, SetDefaultData fills in
 * the values and the record is saved. Enum values are stored as numbers, so reordering or
 * inserting members changes what existing files mean.
 */
namespace Zorv.Assets;

// 0 is the active state in these: `Mute.On` silences, `ToggleValue.On` enables.

public enum Mute { On, Off }

/// <summary>
/// A toggle that a file lacks is read as 0 and therefore comes up as On.
/// </summary>
public enum ToggleValue { On, Off }

public enum SkillCutIn { Always, OnceADay, Never }

public enum MemoryLobbyAni { Always, OnceADay, Never }

public enum RandomLobby { Always, OnceADay, Never }

public enum SupplyCard { Auto, Manual }

public enum Resolution { VeryHigh, High, Normal, Low }

public enum FPS { High, Normal }

public enum DrawcallMode { PipelineBatcher, DynamicBatching, Off }

/// <summary>
/// Here 0 is Off, whereas in Resolution and FPS the first member is the highest.
/// </summary>
public enum AntiAliasing { Off, Low, High }

/// <summary>
/// Neither member is 0, so an unset value of this type matches none of them.
/// </summary>
public enum ShaderQuality { Normal = 501, Low = 901 }

public enum OptionTab { None, Game, Graphic, Sound, Notice }

public enum MinigameNoteScale { Big, Medium, Small }

public enum MinigameNoteColor { Set1, Set2 }

/// <summary>
/// The numbers are explicit, so entries may be moved about freely as long as each keeps its own.
/// </summary>
public enum OptionType
{
    None = 0,
    BGM = 1,
    FXSound = 2,
    VoiceSound = 3,
    SkillCutIn = 4,
    SupplyCard = 5,
    Resolution = 6,
    FPS = 7,
    MemoryLobbyAni = 8,
    RandomLobby = 9,
    AllowSamePersonality = 10,
    NotificationApCharge = 11,
    NotificationCafeCharge = 12,
    ArenaBattleSkip = 13,
    LetterBoxInBattle = 14,
    MemoryClearByUI = 15,
    ShowFurnitureBubbles = 1000,
    DrawcallMode = 2201,
    AllowPostProcess = 2203,
    AntiAliasing = 2205,
    GraphicsDesc = 2901,
    NoteSpeed = 3000,
    NoteTiming = 3001,
    NoteColor = 3002,
    NoteScale = 3003,
    Fever = 3004,
    NoteSFX = 3005,
}

/// <summary>How an account likes to be shown things.</summary>
public sealed class ClientOption : ClientSaveData
{
    public SkillCutIn SkillCutIn;
    public SupplyCard SupplyCard;
    public MemoryLobbyAni MemoryLobbyAni;
    public RandomLobby RandomLobby = RandomLobby.Never;

    /// <summary>An option screen has been closed once.</summary>
    public bool IsNotFirstOpen;

    /// <summary>The record has had its defaults.</summary>
    public bool IsNotFirst;
    public ToggleValue AllowSamePersonality;
    public ToggleValue NotificationApCharge;
    public ToggleValue NotificationCafeCharge;
    public ToggleValue ArenaBattleSkip = ToggleValue.Off;
    public ToggleValue MemoryClearByUI;

    /// <summary>
    /// False on a new record, which is how Load comes to apply the defaults below. Those, and not
    /// the initialisers, are what a new account gets: SkillCutIn starts at 0, Always, and becomes
    /// OnceADay.
    /// </summary>
    public override bool Validate() => IsNotFirst;

    /// <summary>
    /// IsNotFirstOpen is left as it is.
    /// </summary>
    public override void SetDefaultData()
    {
        SkillCutIn = SkillCutIn.OnceADay;
        SupplyCard = SupplyCard.Auto;
        MemoryLobbyAni = MemoryLobbyAni.OnceADay;
        RandomLobby = RandomLobby.Never;
        IsNotFirst = true;
        AllowSamePersonality = ToggleValue.On;
        NotificationApCharge = ToggleValue.On;
        NotificationCafeCharge = ToggleValue.On;
        ArenaBattleSkip = ToggleValue.Off;
        MemoryClearByUI = ToggleValue.On;
    }
}

public sealed class CafeOption : ClientSaveData
{
    public ToggleValue FurnitureBubble = ToggleValue.Off;
    /// <summary>
    /// True from the start, so a new record passes and Load writes no file for it. A file that
    /// lacks the member reads as false and gets the defaults.
    /// </summary>
    public bool IsNotFirst = true;

    public override bool Validate() => IsNotFirst;

    public override void SetDefaultData() => (FurnitureBubble, IsNotFirst) = (ToggleValue.Off, true);
}
