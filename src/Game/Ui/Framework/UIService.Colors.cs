/*
 * Finds display colours for levels, skills, armor and raid difficulties. Level and rank colours
 * are constants here, while the others come from the lists in UIManager.Instance.Color, so the
 * manager must have been built before they are asked for. The public getters differ in the list
 * they search, and the setters apply the result to a sprite or label, doing nothing when that is
 * null.
 */
namespace Zorv.Ui;

/// <summary>Colours that follow a value of the tables.</summary>
public static partial class UIService
{
    /// <summary>
    /// MaxLevelColor is FC9C00 written in decimal (252, 156, 0). GetLevelColor names the same
    /// colour in hex when it asks Styles for a toned one, so change both together.
    /// </summary>
    public static readonly Color MaxRankColor = Bytes(241, 229, 18), DefaultLevelColor = Bytes(44, 69, 100),
        LevelUpColor = Bytes(32, 188, 98), MaxLevelColor = Bytes(252, 156, 0);

    /// <summary>Of a level on paper, where the highest one's own orange would hardly be read.</summary>
    public static Color GetLevelColor(bool isMaxLevel) => isMaxLevel ? Styles.Toned("FC9C00", MaxLevelColor) : DefaultLevelColor;

    /// <summary>Seen at once where the table of colours lacks a value.</summary>
    private static readonly Color Missing = Bytes(255, 0, 0);

    /// <summary>
    /// Maps 0 to 255 onto 0 to 1, so 156 becomes about 0.61.
    /// </summary>
    private static Color Bytes(int red, int green, int blue) => new(red / 255f, green / 255f, blue / 255f);

    /// <summary>
    /// The first matching entry wins; a later duplicate has no effect. Without a match the
    /// null-conditional access yields null and the result is Missing.
    /// </summary>
    private static Color Find(List<UIColorBulletType> colors, BulletType type) =>
        colors.Find(entry => entry.BulletType == type)?.Color ?? Missing;

    private static Color Find(List<UIColorArmorType> colors, ArmorType type) =>
        colors.Find(entry => entry.ArmorType == type)?.color ?? Missing;

    public static Color GetSkillBGColor(BulletType type) => Find(UIManager.Instance.Color.BulletTypeForSkillCardBG, type);

    public static Color GetSkillCostBgColor(BulletType type) => Find(UIManager.Instance.Color.BulletTypesForCostBg, type);

    public static Color GetArmorTypeBGColor(ArmorType type) => Find(UIManager.Instance.Color.ArmorTypesForArmorTypeBg, type);

    public static Color GetArmorTypeBrightBGColor(ArmorType type) => Find(UIManager.Instance.Color.ArmorTypesForArmorTypeBrightBg, type);

    public static void SetCharacterBulletTypeBg(Sprite? sprite, BulletType type)
    {
        if (sprite != null)
            sprite.Color = GetSkillBGColor(type);
    }

    public static void SetCharacterArmorTypeBg(Sprite? sprite, ArmorType type)
    {
        if (sprite != null)
            sprite.Color = GetArmorTypeBGColor(type);
    }

    public static (Color Color, string Name) GetBulletTypeColorAndName(BulletType type) => (GetSkillBGColor(type), GetBulletTypeName(type));

    public static (Color Color, string Name) GetArmorTypeColorAndName(ArmorType type) =>
        (GetArmorTypeBGColor(type), GetArmorTypeName(type));

    public static void SetRaidBossDifficultyLabel(Label? label, Difficulty difficulty)
    {
        if (label == null)
            return;
        label.Text = GetRaidDifficultyText(difficulty);
        // Searches by difficulty in the same way as the Find helpers, with the same red when the
        // entry is absent.
        label.Color = UIManager.Instance.Color.RaidBossDifficultyLabelColor.Find(entry => entry.Difficulty == difficulty)?.Color ?? Missing;
    }
}
