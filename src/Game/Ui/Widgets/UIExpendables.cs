/*
 * Holds one material slot: which parcel it stands for, how many units the player owns and how many
 * are chosen. SetData draws the slot and, like SetDefalut and ResetData, goes through Bind, which
 * sets the stock and returns the choice to zero. Taps and holds change the count in the base
 * class; the overrides here block taps during a scroll drag and refresh the selection line
 * afterwards.
 */
namespace Zorv.Ui;

/// <summary>One kind of material, of which the player puts some number into something else.</summary>
public class UIExpendables : UIInputItemController
{
    [Bind(Optional = true)] public SceneObject? SelectLine, AddExpMark;
    [Bind(Optional = true)] public Picture? texture;
    [Bind(Optional = true)] public Sprite? Bg;

    /// <summary>Covers what the player has none of; a tap on it tells where that comes from.</summary>
    [Bind(Optional = true)] public TooltipButton? lack;

    private ScrollView? scrollView;

    /// <summary>The first stack of it. Null when the player has none.</summary>
    public AssetObjectBase? expendables { get; private set; }

    public long ServerId => expendables?.ServerId ?? 0;

    public ParcelKeyPair Parcel { get; set; }

    protected override bool IsDragging => scrollView is { IsDragging: true };

    /// <summary>Of one unit.</summary>
    public virtual long GetFeedExp() => expendables?.LevelUpFeedExp ?? 0;

    public virtual void SetData(AssetObjectBase? asset, ParcelKeyPair parcel, AssetObjectBase? target)
    {
        Bind(asset, parcel);
        if (scrollView == null)
            scrollView = GetComponentInParent<ScrollView>();
        if (scrollView != null)
            scrollView.DisableDragIfFits = true;
        // An Id below 1 marks an empty place, which gets the background of rarity N and no
        // picture.
        if (parcel.Id >= 1)
        {
            UIService.SetParcelTexture(texture, Bg, new ParcelInfo(parcel, 1), out _);
        }
        else
        {
            UIService.SetCardRarityBgSprite(Bg, Rarity.N);
            if (texture != null)
                texture.Texture = null;
        }
        if (GetComponent<Widget>() is Widget widget)
            widget.Alpha = asset != null ? 1 : 0.8f;
        if (GetComponent<TooltipButton>() is TooltipButton tooltip)
            tooltip.ParcelKey = parcel;
        if (lack == null)
            return;
        // Shown only for a real parcel that the player lacks; an empty place stays uncovered.
        lack.SceneObject.SetActive(asset == null && parcel.Id >= 1);
        lack.ParcelKey = parcel;
    }

    /// <summary>For a place that is never seen.</summary>
    public void SetDefalut(AssetObjectBase? asset, ParcelKeyPair parcel) => Bind(asset, parcel);

    /// <summary>All stacks of a kind count.</summary>
    private void Bind(AssetObjectBase? asset, ParcelKeyPair parcel)
    {
        expendables = asset;
        Parcel = parcel;
        // A choice doesn't survive a new binding, so SetInputExpendables has to come after
        // SetData.
        InputCount = 0;
        IsFillData = asset != null;
        CanInputCount = asset == null ? 0 : CountOf(parcel, asset);
        if (CanInputCountLabel != null)
            CanInputCountLabel.Text = $"x{CanInputCount}";
        ShowCount();
    }

    /// <summary>
    /// Items take the larger of this stack and the sum over the inventory: a stack of 30 with a sum
    /// of 42 gives 42. Other types count only the given stack.
    /// </summary>
    private static long CountOf(ParcelKeyPair parcel, AssetObjectBase asset) => parcel.Type switch
    {
        ParcelType.Item => Math.Max(asset.StackCount, ZorvAccount.Instance.ItemInventory.GetCountSum(parcel.Id)),
        _ => asset.StackCount,
    };

    /// <summary>Looks again at what the player has, and takes nothing of it.</summary>
    public void ResetData()
    {
        var account = ZorvAccount.Instance;
        var found = expendables == null ? null : Parcel.Type switch
        {
            ParcelType.Item => account.ItemInventory.FindItem(Parcel.Id),
            ParcelType.Equipment => account.EquipmentInventory.FindEquipment(Parcel.Id, false),
            ParcelType.Furniture => account.FurnitureInventory.FindObjectsSameUniqueId(Parcel.Id)?[0],
            _ => expendables,
        };
        Bind(found, Parcel);
        // Has to follow Bind, which sets it to true whenever something was found.
        IsFillData = false;
    }

    /// <summary>Without a message: the screen that selects for the player asks afterwards.</summary>
    public void SetInputExpendables(long count)
    {
        // Only an empty stock is caught here; the caller keeps count within CanInputCount.
        if (CanInputCount == 0)
            return;
        InputCount = count;
        ShowCount();
    }

    public override void OnClickAddIngredient()
    {
        // The base method doesn't ask CanAddIngredient for a tap, so it is checked here; for a
        // hold, Update does.
        if (IsDragging || !CanAddIngredient)
            return;
        base.OnClickAddIngredient();
        SelectItem();
    }

    public override void OnClickRemoveIngredient()
    {
        if (IsDragging)
            return;
        base.OnClickRemoveIngredient();
        SelectItem();
    }

    public override void OnPressAddIngredient(bool press)
    {
        // The press only starts or ends the hold and Update moves the count, so the call at
        // release brings the line up to date.
        base.OnPressAddIngredient(press);
        SelectItem();
    }

    public override void OnPressRemoveIngredient(bool press)
    {
        base.OnPressRemoveIngredient(press);
        SelectItem();
    }

    public void SelectItem()
    {
        if (SelectLine != null)
            SelectLine.SetActive(InputCount > 0);
    }

    private void ShowCount()
    {
        if (InputCountLabel != null)
            InputCountLabel.Text = $"{InputCount}";
        SelectItem();
    }
}
