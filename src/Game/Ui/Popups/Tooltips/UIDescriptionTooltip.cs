/*
 * Shows a name and a description, with the owned amount where the parcel is a kind that can be
 * owned in numbers. UIDescriptionTooltip picks one of two DescriptionTooltipWidget layouts, hides
 * the other, fills the chosen one and then points its own background and arrows at that layout's
 * parts. The widget looks up the amount itself, from the player's account.
 */
namespace Zorv.Ui;

/// <summary>One of the two layouts of a plain description.</summary>
public sealed class DescriptionTooltipWidget : Behaviour
{
    [Bind] public Widget background = null!;
    [Bind(Optional = true)] public Transform? downArrow;
    [Bind(Optional = true)] public Transform? rightArrow;
    [Bind(Optional = true)] public Transform? leftArrow;
    [Bind(Optional = true)] public Transform? upArrow;
    [Bind] public Label nameLabel = null!;
    [Bind] public Label descLabel = null!;
    [Bind(Optional = true)] public Label? amountLabel;

    /// <summary>
    /// The background is switched along with this widget, so it follows even when it isn't a child
    /// of it.
    /// </summary>
    protected override void OnEnable() => background.SceneObject.SetActive(true);

    protected override void OnDisable() => background.SceneObject.SetActive(false);

    public void SetData(DescTooltipInfo data)
    {
        nameLabel.Text = data.Name;
        descLabel.Text = data.Description;
        // Characters and TSS get an empty text, not a count of zero. A layout without the label
        // skips the lookup altogether.
        if (amountLabel != null)
            amountLabel.Text = data.Parcel.Type is ParcelType.Character or ParcelType.TSS ? ""
                : ScreenLooks.Localize("UIPopup_Tooltip_Own_Amount", AmountOf(data.Parcel));
    }

    /// <summary>Equipment that somebody wears isn't at hand.</summary>
    private static long AmountOf(ParcelKeyPair parcel) => parcel.Type switch
    {
        ParcelType.None => 0,
        ParcelType.Equipment => ZorvAccount.Instance.EquipmentInventory.FindObjectsSameUniqueId(parcel.Id)?.Where(static piece =>
            piece is { IsValid: true, IsBounded: false })
            .Sum(static piece => piece.StackCount) ?? 0,
        _ => ZorvAccount.Instance.GetCurrentAssetCount(new ParcelInfo(parcel, 0)),
    };
}

/// <summary>What a thing is, and how many the player has of it.</summary>
public sealed class UIDescriptionTooltip : UITooltipBase<DescTooltipInfo>
{
    [Bind] public DescriptionTooltipWidget descriptionOnlyTooltip = null!;
    [Bind] public DescriptionTooltipWidget descriptionWithAmountTooltip = null!;

    protected override void SetDataInternal(DescTooltipInfo data)
    {
        // What is used up as soon as it is got is never owned.
        var hasAmount = data.Parcel.Type == ParcelType.Equipment
            || data.Parcel.Type == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(data.Parcel.Id, out var row)
            && !row.ImmediateUse;
        var (shown, hidden) = hasAmount ? (descriptionWithAmountTooltip, descriptionOnlyTooltip)
            : (descriptionOnlyTooltip, descriptionWithAmountTooltip);
        // Hiding comes first, so that the shown layout has the last word on its background.
        hidden.SceneObject.SetActive(false);
        shown.SceneObject.SetActive(true);
        shown.SetData(data);
        // Has to follow each choice of layout, or Background and the arrows would still point at
        // the hidden one. An arrow that the layout lacks is passed on as null.
        SetWidgets(shown);
    }

    private void SetWidgets(DescriptionTooltipWidget layout)
    {
        Background = layout.background;
        DownArrow = layout.downArrow;
        RightArrow = layout.rightArrow;
        LeftArrow = layout.leftArrow;
        UpArrow = layout.upArrow;
    }
}
