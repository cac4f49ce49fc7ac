/*
 * Shows the weapon of one student on a panel or tile. SetData fills everything from an existing
 * weapon, while DefaultImageSetData starts from the student and also copes with her having none;
 * both go through ShowCommon for picture, type, level and stars. Weapon remembers what was shown
 * last. The two compare methods read it, so a fill has to come first.
 */
using System.Text.RegularExpressions;

namespace Zorv.Screens;

/// <summary>A student's own weapon: hers, or what it would be.</summary>
public sealed class UICharacterWeaponInfo : Behaviour
{
    private static readonly Color AtTheLimit = new(0.75f, 0.75f, 0.75f);

    [Bind] public List<Picture> weaponTextures = [];
    [Bind(Optional = true)] public Label? weaponType, weaponName, weaponDescription, expLabel;
    [Bind(Optional = true)] public List<Label> weaponLevels = [];
    /// <summary>
    /// If set, line breaks in the name become spaces, which keeps it on one line.
    /// </summary>
    public bool changeWeaponName;
    [Bind(Optional = true)] public Slider? LevelGauge;
    [Bind(Optional = true)] public Sprite? LevelGaugeBg;
    [Bind(Optional = true)] public SceneObject? canMountRedDot, notEquipCover, activeEquipCover, lockCover, maxLevelGage;
    [Bind(Optional = true)] public List<SceneObject> stars = [];
    [Bind(Optional = true)] public HeroStatTypeValueDisplay[] statDisplays = [];

    /// <summary>
    /// Background colour from before the first tint, kept so that it can be restored.
    /// </summary>
    private Color? originGageColor;

    /// <summary>
    /// Null also after DefaultImageSetData for a student without a weapon. SetData with null leaves
    /// the former one.
    /// </summary>
    public WeaponObject? Weapon { get; private set; }

    private void ShowCommon(string? picture, long characterId, int grade, string level)
    {
        foreach (var texture in weaponTextures)
            UIService.SetWeaponTexture(texture, picture);
        Utility.SetText(weaponType, DataManager.Need<CharacterData>()
            .TryGetCharacterData(characterId, out var row) ? $"{row.WeaponType}" : "");
        foreach (var label in weaponLevels)
            label.Text = level;
        for (var i = 0; i < stars.Count; i++)
            stars[i].SetActive(i < grade);
    }

    public void SetData(WeaponObject? weaponObject)
    {
        if (weaponObject is not WeaponObject weapon)
            return;
        Weapon = weapon;
        // The weapon's unique id is passed as the student's id: the two are the same number, and
        // ShowCommon finds the weapon type in the student's row.
        ShowCommon(weapon.TextureDir, weapon.UniqueId, weapon.StarGrade, UIService.GetParcelLevelText(weapon.Level));
        Utility.SetText(weaponName, changeWeaponName ? Regex.Replace(weapon.Name, @"\r?\n", " ") : weapon.Name);
        Utility.SetText(weaponDescription, weapon.Description);
        Utility.SetText(expLabel, weapon.GetExpText(true));
        if (LevelGauge != null)
            LevelGauge.Value = weapon.GetExpRatio();
        if (LevelGaugeBg != null)
        {
            originGageColor ??= LevelGaugeBg.Color;
            // The tint depends on whether the weapon can level up now, whereas maxLevelGage below
            // waits until it is fully grown.
            LevelGaugeBg.Color = weapon.CanLevelUp() ? originGageColor.Value : AtTheLimit;
        }
        Utility.SetActive(lockCover, false);
        Utility.SetActive(notEquipCover, false);
        Utility.SetActive(canMountRedDot, false);
        Utility.SetActive(activeEquipCover, true);
        Utility.SetActive(maxLevelGage, weapon.IsFullyGrown);
        var stats = weapon.Stats;
        // Displays take the stats in list order; those left over are emptied so that no earlier
        // weapon's values remain.
        for (var i = 0; i < statDisplays.Length; i++)
            if (i < stats.Count)
                statDisplays[i].Set(stats[i].Type, stats[i].Value, "");
            else
                statDisplays[i].SetEmptyStat();
    }

    /// <summary>The tile of a student that may have none yet.</summary>
    public void DefaultImageSetData(long characterServerId, bool isMounted)
    {
        if (ZorvAccount.Instance.CharacterInventory.Find(characterServerId) is not CharacterObject character)
            return;
        // The weapon is looked up by the server id of its student, not by one of its own. The
        // property is set before the table check and so holds even if that check ends the call.
        var weapon = Weapon = ZorvAccount.Instance.WeaponListInfo.Find(characterServerId);
        if (isMounted && !DataManager.Need<WeaponData>().TryGetWeaponExcel(character.UniqueId, out _))
        {
            Log.Error($"Not Found Key {character.UniqueId} in CharacterWeaponExcel");
            return;
        }
        // A mounted weapon takes its picture from the weapon table, otherwise the student's own
        // path serves. Without a weapon there are no stars and no level text.
        ShowCommon(isMounted && DataManager.Need<WeaponData>()
            .TryGetWeaponExcel(character.UniqueId, out var row) ? row.ImagePath
            : character.WeaponTextureDir, character.UniqueId, weapon?.StarGrade ?? 0,
            weapon == null ? "" : UIService.GetParcelLevelText(weapon.Level));
        // The dot calls for attention only when a student of the highest grade still has no
        // weapon.
        Utility.SetActive(canMountRedDot, weapon == null && character.IsMaxGrade);
        Utility.SetActive(notEquipCover, weapon == null);
        Utility.SetActive(activeEquipCover, weapon != null);
    }

    /// <summary>On the preview: only what rises is seen.</summary>
    public void CompareStatValue(WeaponObject compareObj)
    {
        if (Weapon is not WeaponObject weapon)
            return;
        // This panel holds the preview and the argument the present weapon, so a label stays only
        // if the preview's level is higher.
        foreach (var label in weaponLevels)
            label.SceneObject.SetActive(compareObj.Level < weapon.Level);
        var (now, then) = (compareObj.Stats, weapon.Stats);
        // Stats are compared by position and only as far as both lists and the displays reach.
        // Equal values hide the display.
        for (var i = 0; i < statDisplays.Length && i < now.Count && i < then.Count; i++)
            statDisplays[i].SetActive(now[i].Value < then[i].Value);
    }

    /// <summary>
    /// Without a weapon the comparison with null is false and the gauge is hidden.
    /// </summary>
    public void CompareGageValue(int compareLevel) => Utility.SetActive(LevelGauge, Weapon?.Level >= compareLevel);
}
