namespace Zorv.Ui;

/// <summary>The parcel that the player is on the way to collect: what it is, how many are wanted, and how many there are.</summary>
public static class TooltipTargetParcel
{
    public static ParcelKeyPair Parcel = ParcelKeyPair.Empty;
    public static long TargetCount;
    public static long CurrentCount;

    public static void Register(ParcelKeyPair parcel, long targetCount)
    {
        Parcel = parcel;
        TargetCount = targetCount;
        RefreshCurrentCount();
    }

    public static void RefreshCurrentCount() => CurrentCount = Parcel.Type switch
    {
        ParcelType.Item => ZorvAccount.Instance.ItemInventory.GetCountSum(Parcel.Id),
        ParcelType.Equipment => ZorvAccount.Instance.EquipmentInventory.FindEquipment(Parcel.Id, false)?.StackCount ?? 0,
        _ => 0,
    };

    public static void Clear()
    {
        Parcel = ParcelKeyPair.Empty;
        TargetCount = 0;
        CurrentCount = 0;
    }
}

/// <summary>How far the player is: what there is, over what is wanted.</summary>
public sealed class TooltipTargetParcelDisplay : Behaviour
{
    [Bind(Optional = true)] public Picture? parcelImage;
    [Bind(Optional = true)] public Sprite? rarityImage;
    [Bind] public Label amountLabel = null!;

    private long targetCount, currentCount, _addedCount;

    /// <summary>Gains that are still being counted up.</summary>
    public long AddedCount
    {
        get => _addedCount;
        set
        {
            if (_addedCount == value)
                return;
            _addedCount = value;
            UpdateLabel();
        }
    }

    /// <summary>Only the first screen on the way shows it.</summary>
    public void SetData()
    {
        SetData(TooltipTargetParcel.Parcel, TooltipTargetParcel.CurrentCount, TooltipTargetParcel.TargetCount);
        TooltipTargetParcel.Clear();
    }

    public void SetData(ParcelKeyPair parcel, long current, long wanted)
    {
        if (parcel.Type == ParcelType.None || wanted == 0)
        {
            SceneObject.SetActive(false);
            return;
        }
        currentCount = current;
        targetCount = wanted;
        _addedCount = 0;
        if (parcelImage != null && rarityImage != null)
            UIService.SetParcelTexture(parcelImage, rarityImage, new ParcelInfo(parcel, 0), out _);
        UpdateLabel();
        SceneObject.SetActive(true);
    }

    private void UpdateLabel()
    {
        var shown = currentCount + _addedCount;
        amountLabel.Text = $"{(shown < targetCount ? $"[c][E64E4E]{shown}[-][/c]" : shown)} / {targetCount}";
    }
}
