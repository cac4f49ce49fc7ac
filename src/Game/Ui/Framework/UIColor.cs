/*
 * Gathers the colours that depend on a key, such as a bullet type or a difficulty, into lists of
 * small records. FromStyles fills the lists through All, which walks the names of one kind, parses
 * each into its key and asks Styles for the colour of one setting. A list thus keeps the order in
 * which Styles gives the names. Array2D stands apart: a two-dimensional view over one flat array.
 */
using System.Numerics;

namespace Zorv.Ui;

public sealed record UIColorBulletType(BulletType BulletType, Color Color);

public sealed record UIColorArmorType(ArmorType ArmorType, Color color);

public sealed record UIColorDamageAttribute(DamageAttribute DamageAttribute, TextEffect EffectStyle, Color EffectColor,
    Vector2 EffectDistance, Color Color);

public sealed record UIColorRaidBossDifficulty(Difficulty Difficulty, Color Color);

public sealed record UIColorAcademyLocationRankCondition(bool Ok, Color Color);

public sealed record UIColorMiniGameLongNoteLinePosition(NoteLine Line, Color Color);

public sealed record UIColorMiniGameDifficultyText(Difficulty difficulty, Color Color);

public sealed record UITrophyModelDisableColors(Rarity Rarity, Color Color);

/// <summary>Colours that follow a value of the tables. The first entry of a key wins.</summary>
public sealed class UIColor
{
    public List<UIColorBulletType> BulletTypeForSkillCardBG { get; init; } = [];
    public List<UIColorBulletType> BulletTypesForCostBg { get; init; } = [];
    public List<UIColorArmorType> ArmorTypesForArmorTypeBg { get; init; } = [];
    public List<UIColorArmorType> ArmorTypesForArmorTypeBrightBg { get; init; } = [];
    /// <summary>
    /// FromStyles gives each entry an outline of 2 in X and in Y, and asks for the outline's colour
    /// by the key's own name, because the lambda is handed the key and not the name it was parsed
    /// from.
    /// </summary>
    public List<UIColorDamageAttribute> DamageAttributeForAdvantage { get; init; } = [];
    public List<UIColorRaidBossDifficulty> RaidBossDifficultyLabelColor { get; init; } = [];
    public List<UIColorAcademyLocationRankCondition> LocationRankColor { get; init; } = [];
    public List<UIColorMiniGameLongNoteLinePosition> LongNoteLineColor { get; init; } = [];
    /// <summary>
    /// Read from the same "difficulty" colours as RaidBossDifficultyLabelColor, so a change in the
    /// styles reaches both.
    /// </summary>
    public List<UIColorMiniGameDifficultyText> MiniGameDifficultyColor { get; init; } = [];
    /// <summary>
    /// Holds the rarity colour multiplied by new Color(0.45f, 0.45f, 0.5f), not the plain one of
    /// the styles.
    /// </summary>
    public List<UITrophyModelDisableColors> TrophyModelDisableColor { get; init; } = [];

    /// <summary>As the styles file gives them.</summary>
    public static UIColor FromStyles() => new()
    {
        BulletTypeForSkillCardBG = All<BulletType, UIColorBulletType>("bullet", "color", static (key, color) => new(key, color)),
        BulletTypesForCostBg = All<BulletType, UIColorBulletType>("bullet", "cost", static (key, color) => new(key, color)),
        ArmorTypesForArmorTypeBg = All<ArmorType, UIColorArmorType>("armor", "color", static (key, color) => new(key, color)),
        ArmorTypesForArmorTypeBrightBg = All<ArmorType, UIColorArmorType>("armor", "bright", static (key, color) => new(key, color)),
        DamageAttributeForAdvantage = All<DamageAttribute, UIColorDamageAttribute>("damage", "color",
            static (key, color) => new(key, TextEffect.Outline, Styles.ColorOf("damage", $"{key}", "outline"), new Vector2(2), color)),
        RaidBossDifficultyLabelColor = All<Difficulty, UIColorRaidBossDifficulty>("difficulty", "color",
            static (key, color) => new(key, color)),
        LocationRankColor = All<bool, UIColorAcademyLocationRankCondition>("condition", "color", static (key, color) => new(key, color)),
        LongNoteLineColor = All<NoteLine, UIColorMiniGameLongNoteLinePosition>("note", "color", static (key, color) => new(key, color)),
        MiniGameDifficultyColor = All<Difficulty, UIColorMiniGameDifficultyText>("difficulty", "color",
            static (key, color) => new(key, color)),
        TrophyModelDisableColor = All<Rarity, UITrophyModelDisableColors>("rarity", "color",
            static (key, color) => new(key, color * new Color(0.45f, 0.45f, 0.5f))),
    };

    /// <summary>
    /// Enum.Parse takes enum types alone, so a bool key goes through bool.Parse, and through object
    /// because a bool cannot be cast straight to TKey. A name that fits no value throws, and
    /// FromStyles then gives no colours at all.
    /// </summary>
    private static List<TEntry> All<TKey, TEntry>(string kind, string setting, Func<TKey, Color, TEntry> make) where TKey : struct =>
        [.. Styles.Names(kind).Select(name =>
            make(typeof(TKey) == typeof(bool) ? (TKey)(object)bool.Parse(name) : (TKey)Enum.Parse(typeof(TKey), name),
                Styles.ColorOf(kind, name, setting)))];
}

/// <summary>Rows of `SizeX` elements.</summary>
public sealed class Array2D<T>(int x, int y)
{
    public T[] array = new T[x * y];

    public int SizeX { get; } = x;
    public int SizeY { get; } = y;

    public T this[int x, int y]
    {
        // Rows lie one after another: with a SizeX of 4, [1, 2] is element 1 + 2 * 4 = 9. The
        // caller keeps x within 0 to SizeX - 1.
        get => array[x + y * SizeX];
        set => array[x + y * SizeX] = value;
    }
}
