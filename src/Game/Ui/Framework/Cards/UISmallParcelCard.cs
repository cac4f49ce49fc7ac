/*
 * Shows parcels as small pictures with a count, a badge and a tooltip, alone or in a scrolling
 * row. In a row, UISmallParcelList holds the parcels, and each UISmallParcelSlot passes its own to
 * Init of the card on the same object. Init works from a parcel, while SetUI takes a ready picture
 * path and rarity. The list also hands its scroll view through the slots to the cards.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>A small picture of one reward or cost.</summary>
public sealed class UISmallParcelCard : Behaviour
{
    [Bind] public Picture Texture = null!;
    [Bind(Optional = true)] public Sprite? Rarity;
    [Bind] public Label CountLabel = null!;
    [Bind(Optional = true)] public SceneObject? disabled;

    private UIParcelCardRewardTag? parcelCardRewardTag;
    private TooltipButton? tooltipButton;
    private DragScroll? dragScrollView;

    public UIParcelCardRewardTag? ParcelCardRewardTag => UIService.GetComponentInChildren(this, ref parcelCardRewardTag);

    /// <summary>
    /// Looked up on first use and then kept; while none is found, each call looks again.
    /// </summary>
    public TooltipButton? TooltipButton => tooltipButton != null ? tooltipButton : tooltipButton = GetComponent<TooltipButton>();

    public bool IsTooltipEnable
    {
        // False when the card has no tooltip button, and setting it then does nothing.
        get => TooltipButton is { Enabled: true };
        set
        {
            if (TooltipButton is TooltipButton button)
                button.Enabled = value;
        }
    }

    protected override void OnCreate()
    {
        if (TooltipButton is TooltipButton button)
            button.Layout = Texture;
    }

    public void Init(ParcelInfo parcelInfo, RewardTag rewardTag)
    {
        if (ParcelCardRewardTag is UIParcelCardRewardTag tag)
            tag.Refresh(rewardTag, parcelInfo.Key.Type, parcelInfo.Key.Id);
        // Set before SetParcelTexture, which also receives this sprite, so that a background
        // chosen there isn't overwritten.
        if (Rarity != null)
            Rarity.SpriteName = "Card_Bg";
        // The call reports the parcel it shows. Count and tooltip follow that one rather than the
        // argument, so they agree with the picture.
        UIService.SetParcelTexture(Texture, Rarity, parcelInfo, out var shown);
        ShowCount(shown.MultipliedAmount);
        if (TooltipButton is TooltipButton button)
            button.ParcelKey = shown.Key;
    }

    public void SetUI(string texturePath, long amount, Rarity rarity, RewardTag rewardTag)
    {
        // No parcel is known here, so the tag is used as given and is never replaced with Event.
        if (ParcelCardRewardTag is UIParcelCardRewardTag tag)
            tag.Refresh(rewardTag);
        UIService.SetUITexture(Texture, texturePath, "");
        UIService.SetCardRarityBgSprite(Rarity, rarity);
        ShowCount(amount);
        // A bare picture path has no parcel to explain; clearing the key keeps the tooltip of an
        // earlier one from staying.
        if (TooltipButton is TooltipButton button)
            button.ParcelKey = ParcelKeyPair.Empty;
    }

    private void ShowCount(long amount)
    {
        // Zero and negative amounts hide the label. From 1 on it shows the bare number, without
        // the "x" of the larger item card.
        CountLabel.SceneObject.SetActive(amount > 0);
        CountLabel.Text = amount.ToString(CultureInfo.InvariantCulture);
    }

    public void SetDisabled(bool disable)
    {
        if (disabled != null)
            disabled.SetActive(disable);
    }

    public void SetDragScrollView(ScrollView scrollView)
    {
        // The component is found or added once; later calls only change its scroll view.
        if (dragScrollView == null)
            dragScrollView = GetOrAddComponent<DragScroll>();
        dragScrollView.ScrollView = scrollView;
    }
}

/// <summary>Parcels in a row that scrolls.</summary>
public sealed class UISmallParcelList : ScrollViewController<ParcelInfo>
{
    protected override void OnEnable()
    {
        base.OnEnable();
        ScrollView.DisableDragIfFits = true;
        foreach (var element in UIElements)
            element.SetDragScrollView(ScrollView);
    }

    protected override void OnDisable()
    {
        // The items go whenever the list is disabled, so it has to be filled with SetList again
        // after it is enabled.
        ClearItems();
        base.OnDisable();
    }

    public void SetList(List<ParcelInfo>? list)
    {
        AddItems(list);
        ResetScroll();
    }

    /// <summary>When there are few; many fill the whole width.</summary>
    public void StandInTheMiddle()
    {
        var panel = ScrollView.Panel;
        // Splits the unused width between both sides: with a width of 500 and 3 items of 100, each
        // edge gets 100. With 8 items the difference is negative, so Max makes it 0 and the row
        // takes the full width. Count is read here, so call this after SetList.
        var spare = Math.Max(0, panel.SpaceAbove().Width - Count * ItemSize) / 2;
        panel.Edges = panel.Edges with { Left = spare, Right = spare };
        // The new edges change the panel's size, so the scroll position is set anew.
        ResetScroll();
    }
}

public sealed class UISmallParcelSlot : ScrollViewElement<ParcelInfo>
{
    private UISmallParcelCard? parcelCard;

    private UISmallParcelCard? Card => parcelCard != null ? parcelCard : parcelCard = GetComponent<UISmallParcelCard>();

    public override void SetData(ParcelInfo parcel)
    {
        // Slots pass the Default tag, which Init can still turn into Event for an item that
        // expires.
        if (Card is UISmallParcelCard card)
            card.Init(parcel, RewardTag.Default);
    }

    public override void SetDragScrollView(ScrollView scrollView)
    {
        base.SetDragScrollView(scrollView);
        // The card needs the scroll view as well as the slot, because it has a DragScroll of its
        // own.
        if (Card is UISmallParcelCard card)
            card.SetDragScrollView(scrollView);
    }
}
