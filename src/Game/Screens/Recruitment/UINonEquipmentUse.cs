namespace Zorv.Screens;

/// <summary>Uses a consumable item of the inventory: so many at once, or one that asks what it shall become.</summary>
public sealed class UINonEquipmentUse : UIMaxMinButtonController
{
    [Bind] public ZorvButton UseButton = null!;
    [Bind] public SceneObject CountControl = null!;

    private ItemObject? item;

    /// <summary>What the player was looking for when he came here; the choice of items begins with it.</summary>
    public ParcelKeyPair TargetObj { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        UseButton.onClick.Add(OnClickUse);
        this.Hear<ItemConsumeResponseMessage>(_ => Rebind(), evenHidden: true);
    }

    public void Init(ItemObject item)
    {
        this.item = item;
        InputCount = 1;
        minCount = 1;
        CanInputCount = item.StackCount;
        SetCountButtons();
        CountControl.SetActive(item.ItemExcel.UsingResultParcelType != ParcelType.Recipe);
        UseButton.isColliderEnabled = true;
    }

    /// <summary>What is used up can't be used again; the next choice brings another item.</summary>
    private void Rebind()
    {
        if (item == null)
            return;
        if (ZorvAccount.Instance.ItemInventory.FindItem(item.UniqueId) is ItemObject left)
        {
            Init(left);
            return;
        }
        item = null;
        UseButton.isColliderEnabled = false;
        CountControl.SetActive(false);
    }

    public void OnClickUse()
    {
        if (item is not { HasRow: true } used)
            return;
        if (used.ItemExcel.UsingResultParcelType == ParcelType.Recipe)
            Choose(used);
        else if (ZorvAccount.Instance.ItemInventory.All.Any(static other => other.IsMaxStack && !other.ItemExcel.ImmediateUse))
            UIManager.Instance.OpenMessagePopup("UI_Alert_HasMaxStackItem");
        else
            Consume(used);
    }

    private void Choose(ItemObject used)
    {
        if (used.ItemExcel.GachaTicket == GachaTicketType.SelectRecruit)
            UIManager.Instance.OpenAsync<UIPopup_GachaCharList>(popup => popup.SetData(used.UniqueId,
                ItemSelectTicketNetworkTask.FindBonuses(used.UniqueId)));
        else
            UIManager.Instance.OpenAsync<UIPopup_SelectItem>(popup => popup.SetData(used, TargetObj));
    }

    private void Consume(ItemObject used) => NetworkTaskManager.Send(new ItemConsumeNetworkTask
    {
        Request = new ItemConsumeRequest
        {
            TargetItemServerId = used.ServerId,
            ConsumeCount = (int)Math.Clamp(InputCount, 1, Math.Min(int.MaxValue, used.StackCount))
        },
    });
}
