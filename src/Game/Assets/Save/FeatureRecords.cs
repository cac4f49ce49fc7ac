/*
 * Holds small saved states, one class per feature and none depending on another's data.
 * SetDefaultData gives each its starting values, and classes whose numbers must lie in a range
 * also override Validate. Setters only change fields; nothing here calls Save, so a change stays
 * in memory until other code writes it.
 */
namespace Zorv.Assets;

// What single screens were last set to.

public sealed class ShiftingCraftRecipeFavorites : ClientSaveData
{
    public Dictionary<long, bool>? Table = [];
    public bool IsOnlyFavoritesList;

    /// <summary>
    /// Resets the list filter alone; the marked recipes in Table stay.
    /// </summary>
    public override void SetDefaultData() => IsOnlyFavoritesList = false;

    /// <summary>
    /// Unmarking stores false and keeps the key; IsFavoritesRecipe reads false and missing alike.
    /// </summary>
    public void Add(long recipeId, bool active) => (Table ??= [])[recipeId] = active;

    public bool IsFavoritesRecipe(long recipeId) => Table?.GetValueOrDefault(recipeId) == true;

    public void SetFavoritesListButtonState(bool isOn) => IsOnlyFavoritesList = isOn;
}

public sealed class QuickCraftSaveData : ClientSaveData
{
    public Dictionary<CraftNodeTier, List<ParcelInfo>>? QuickCraftSaveDataDict;

    /// <summary>
    /// Each tier gets its own list, so adding to one leaves the others empty.
    /// </summary>
    public override void SetDefaultData() => QuickCraftSaveDataDict =
        new[] { CraftNodeTier.Base, CraftNodeTier.Node01, CraftNodeTier.Node02, CraftNodeTier.Node03 }.ToDictionary(static tier => tier,
            static _ => new List<ParcelInfo>());
}

public sealed class EquipmentBatchGrowthModeSaveData : ClientSaveData
{
    public bool IsBatchMode;

    public override void SetDefaultData() => IsBatchMode = false;

    public void Set(bool value) => IsBatchMode = value;
}

public sealed class EventContentsBoxGachaMultipickCountSaveData : ClientSaveData
{
    public int MultipickCount;

    /// <summary>
    /// A new object holds 0 and fails until SetDefaultData puts in 10.
    /// </summary>
    public override bool Validate() => MultipickCount > 0;

    public override void SetDefaultData() => MultipickCount = 10;
}

public sealed class MinigameRhythmOption : ICloneable
{
    /// <summary>Tenths of a unit a second.</summary>
    public int NoteSpeed = 40;

    /// <summary>Sixtieths of a second.</summary>
    public int OffsetLevel;
    public MinigameNoteColor NotePresetIndex;
    public MinigameNoteScale NoteScaleOption = MinigameNoteScale.Medium;
    public ToggleValue FeverOn;
    public ToggleValue SoundEffectOn;
    public bool AutoPlayOn;

    /// <summary>
    /// A shallow copy is enough while all fields are value types; a list added here would be shared
    /// between both copies.
    /// </summary>
    public object Clone() => MemberwiseClone();
}

public sealed class MiniGameRhythmSaveData : ClientSaveData
{
    public long EventContentId;
    public Difficulty Difficulty;
    public int bgmIndex;
    public MinigameRhythmOption? RhythmOption;
    public List<long>? alreadyOpen = [];

    /// <summary>
    /// A missing option fails too. The limits mean 3 to 9 units a second and half a second either
    /// way; the enum checks reject numbers that name no member.
    /// </summary>
    public override bool Validate() => RhythmOption is { NoteSpeed: >= 30 and <= 90, OffsetLevel: >= -30 and <= 30 } option
        && Enum.IsDefined(option.NotePresetIndex) && Enum.IsDefined(option.NoteScaleOption);

    public override void SetDefaultData()
    {
        EventContentId = 0;
        Difficulty = Difficulty.Normal;
        bgmIndex = 0;
        RhythmOption = new();
        alreadyOpen = [];
    }
}

public sealed class CafeCameraSaveData : ClientSaveData
{
    public float? ZoomValue { get; set; }

    /// <summary>Whether a position is stored.</summary>
    public bool? PosValue { get; set; }
    /// <summary>
    /// Zero is also a real coordinate, so only PosValue tells whether these three count.
    /// </summary>
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }

    public override void SetDefaultData()
    {
        ZoomValue = null;
        PosValue = null;
        X = 0;
        Y = 0;
        Z = 0;
    }
}
