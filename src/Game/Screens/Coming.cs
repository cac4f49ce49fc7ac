namespace Zorv.Screens;

// What others ask of screens that come later. The class that arrives takes the place of its lines here; the compiler then compares the two.

public abstract class UIEquipmentInventory : UIBase
{
    public abstract void OnClickItem(InventoryScrollItemInfo item);
}
