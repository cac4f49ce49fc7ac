/*
 * Fills a table of attack types against armour types with the effect of each pair. All of it
 * happens once in OnCreate, from the "default" damage factors, and the two type lists fix the
 * order of columns and rows. Colours and outlines come from the shared colour settings.
 */
namespace Zorv.Screens;

/// <summary>Which attack does how much to which armour.</summary>
public sealed class UIAdvantageIndexPopup : UIBase
{
    /// <summary>
    /// The position here is the column in the table, so the bound labels must follow the same order
    /// and number at least five.
    /// </summary>
    private static readonly BulletType[] bulletTypeList = [BulletType.Normal, BulletType.Explosion, BulletType.Pierce, BulletType.Mystic,
        BulletType.Sonic];
    private static readonly ArmorType[] armorTypeList = [ArmorType.LightArmor, ArmorType.HeavyArmor, ArmorType.Unarmed,
        ArmorType.ElasticArmor, ArmorType.Normal];

    [Bind]
    public Label[] BulletTypeLabel = [], ArmorTypeLabel = [], AdvantageRow1 = [], AdvantageRow2 = [], AdvantageRow3 = [],
        AdvantageRow4 = [], AdvantageRow5 = [];

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        var factors = DataManager.Need<CharacterData>().GetBulletArmorDamageFactor("default");
        // One array for each armour, in the order of armorTypeList; the attack picks the cell
        // within it.
        Label[][] rows = [AdvantageRow1, AdvantageRow2, AdvantageRow3, AdvantageRow4, AdvantageRow5];
        for (var i = 0; i < bulletTypeList.Length; i++)
            (BulletTypeLabel[i].Color, BulletTypeLabel[i].Text) = UIService.GetBulletTypeColorAndName(bulletTypeList[i]);
        for (var j = 0; j < armorTypeList.Length; j++)
        {
            (ArmorTypeLabel[j].Color, ArmorTypeLabel[j].Text) = UIService.GetArmorTypeColorAndName(armorTypeList[j]);
            // A pair that the factors don't list shows the default effect.
            for (var i = 0; i < bulletTypeList.Length; i++)
                Show(rows[j][i], factors.GetValueOrDefault((bulletTypeList[i], armorTypeList[j]), BulletArmorFactor.Default).Attribute);
        }
    }

    private static void Show(Label cell, DamageAttribute attribute)
    {
        cell.Text = $"{attribute}";
        // An effect without an entry in the settings keeps the look that the label already has.
        if (UIManager.Instance.Color.DamageAttributeForAdvantage.Find(entry =>
            entry.DamageAttribute == attribute) is UIColorDamageAttribute look)
        {
            cell.Color = look.Color;
            cell.Effect = look.EffectStyle;
            cell.EffectColor = look.EffectColor;
            cell.EffectDistance = look.EffectDistance;
        }
    }
}
