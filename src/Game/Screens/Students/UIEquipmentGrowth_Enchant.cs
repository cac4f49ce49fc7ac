/*
 * Declares an empty enchant screen and a wrapping grid that binds cards.
 */
namespace Zorv.Screens;

public sealed class UIEquipmentGrowth_Enchant : UIBase;

/// <summary>Rows of five cards.</summary>
public sealed class UIEquipmentEnchantWrap5Set : WrapGrid
{
    [Bind] public UINonEquipmentCard[] Cards = [];
}
