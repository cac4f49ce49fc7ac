/*
 * Draws one owned object as a card, and arranges such cards either one to a row or side by side in
 * a row of a grid. A row gets its card template from LoadUnit; UpdateContent then instantiates
 * cards from that template, or has nothing to fill while it is missing. SetData comes before
 * Selected, because the Selected setter picks its indicator by isMultiSelectable, which subclasses
 * store in SetData. Cards are kept and filled again with other objects, so a SetData must
 * overwrite what the previous object left.
 */
namespace Zorv.Ui;

/// <summary>One thing that the player owns. What is drawn for its kind stands in the classes below.</summary>
public abstract class UIAssetCard<T> : Behaviour, ITouchHandler where T : AssetObjectBase
{
    [Bind(Optional = true)] public SceneObject? UIItemEmpty, UIItemDisable;
    [Bind(Optional = true)] public UIParcelCardRewardTag? ParcelRewardTag;
    [Bind(Optional = true)] public SceneObject? UIItemNormal, SelectedAsIngredientIndicator, SelectedIndicator, EquippedIndicator;

    /// <summary>
    /// Read by the Selected setter at the moment of assignment. A later change doesn't swap the
    /// indicator until Selected is set again.
    /// </summary>
    protected bool isMultiSelectable;

    private UIAssetCard_ExpirationTimer? _expirationTimer;
    private List<DragScroll>? dragScrollViews;
    private TouchArea? col;
    private TooltipButton? tooltipButton;
    private bool isSelected;

    private UIAssetCard_ExpirationTimer? expirationTimer => UIService.GetComponentInChildren(this, ref _expirationTimer);

    public bool IsDisabled => UIItemDisable != null && UIItemDisable.ActiveSelf;

    public Transform MyTransform => Transform;

    /// <summary>
    /// The first read adds the DragScroll component and later reads return the same list, so
    /// repeated SetScrollView calls don't pile up components.
    /// </summary>
    public virtual List<DragScroll> DragScrollViews => dragScrollViews ??= [AddComponent<DragScroll>()];

    /// <summary>
    /// As long as no component is found nothing is cached, and the next read looks again.
    /// </summary>
    public TooltipButton? TooltipButton => tooltipButton != null ? tooltipButton : tooltipButton = GetComponent<TooltipButton>();

    public virtual bool Selected
    {
        get => isSelected;
        set
        {
            isSelected = value;
            // At most one indicator is lit: this one for single selection, the ingredient mark for
            // multiple selection, neither when the value is false.
            Utility.SetActive(SelectedIndicator, value && !isMultiSelectable);
            Utility.SetActive(SelectedAsIngredientIndicator, value && isMultiSelectable);
        }
    }

    /// <summary>
    /// Disabling hides the other two looks, but enabling only takes the overlay away, so a caller
    /// that passes false must itself choose between UIItemNormal and UIItemEmpty. Without a bound
    /// UIItemDisable the call does nothing.
    /// </summary>
    public virtual void SetDisable(bool bShow)
    {
        if (UIItemDisable == null)
            return;
        UIItemDisable.SetActive(bShow);
        if (!bShow)
            return;
        Utility.SetActive(UIItemNormal, false);
        Utility.SetActive(UIItemEmpty, false);
    }

    public virtual void SetEmpty()
    {
        Utility.SetActive(UIItemNormal, false);
        Utility.SetActive(UIItemDisable, false);
        Utility.SetActive(UIItemEmpty, true);
    }

    /// <summary>No item empties the card.</summary>
    public abstract void SetData(T? item, bool isMultiSelect, RewardTag rewardTag);

    public virtual void OnClick()
    {
    }

    /// <summary>A swipe over the card moves the list.</summary>
    public void SetScrollView(ScrollView? scrollView)
    {
        foreach (var drag in DragScrollViews)
            drag.ScrollView = scrollView;
    }

    public void EnableInteraction(bool enable)
    {
        if (col == null)
            col = GetOrAddComponent<TouchArea>();
        col.Enabled = enable;
    }

    /// <summary>Only on things that are owned or plainly offered.</summary>
    protected void SetExpirationTimer(ParcelType parcelType, long parcelId, RewardTag rewardTag)
    {
        if (expirationTimer is not UIAssetCard_ExpirationTimer timer)
            return;
        // A Default tag leaves it to the timer to show or hide itself; other tags hide it
        // outright.
        if (rewardTag == RewardTag.Default)
            timer.SetData(parcelType, parcelId);
        else
            timer.SceneObject.SetActive(false);
    }
}

/// <summary>A row of a list that holds one card.</summary>
public abstract class UIAssetCard_1DUnit<T> : Behaviour where T : AssetObjectBase
{
    public string templatePath = "";

    private UIAssetCard<T>? cardUI, card;

    public bool IsUnitLoaded => cardUI != null;

    public void LoadUnit(Action? onComplete) => ResourceService.LoadAsync<UIAssetCard<T>>(templatePath, template =>
    {
        cardUI = template;
        onComplete?.Invoke();
    });

    public void UpdateContent(T? asset, bool isMultiSelectable, bool isSelected, ScrollView? scroll)
    {
        // A null asset hides the row, yet it is still passed to SetData below so that the card
        // drops its old content.
        SceneObject.SetActive(asset != null);
        if (card == null && cardUI != null)
            card = Utility.InstanceWithTemplate(cardUI, Transform);
        if (card == null)
            return;
        card.SetData(asset, isMultiSelectable, RewardTag.Default);
        card.Selected = isSelected;
        card.SetScrollView(scroll);
    }
}

/// <summary>A row of a grid. It grows to the longest row that it has shown, and hides what it doesn't need.</summary>
public abstract class UIAssetCard_2DUnit<T> : Behaviour where T : AssetObjectBase
{
    /// <summary>Between the centres of two cards.</summary>
    public int CardWidth = 260;
    public string cardTemplatePath = "";

    private readonly List<UIAssetCard<T>> cardUIList = [];
    private UIAssetCard<T>? unit;

    public bool IsUnitLoaded => unit != null;

    public IReadOnlyList<UIAssetCard<T>> Cards => cardUIList;

    public void LoadUnit(Action? onComplete) => ResourceService.LoadAsync<UIAssetCard<T>>(cardTemplatePath, template =>
    {
        unit = template;
        onComplete?.Invoke();
    });

    /// <summary>
    /// Cards are centred on the middle of a full row. With a CardWidth of 260 and a totalCount of
    /// 11, x runs from -1300 to 1300; with a totalCount of 4 the half-card shift gives -390, -130,
    /// 130 and 390.
    /// </summary>
    public void UpdateContent(List<T>? objList, bool isMultiSelect, List<long>? selected, int totalCount, ScrollView? scroll)
    {
        SceneObject.SetActive(objList is { Count: > 0 });
        // An empty list hides the row and leaves its cards as they were until a filled list comes.
        if (objList is not { Count: > 0 })
            return;
        if (cardTemplatePath != "" && unit != null)
            while (cardUIList.Count < objList.Count)
                cardUIList.Add(Utility.InstanceWithTemplate(unit, Transform));
        // Places are those of a full row, so that a short one begins where the others do.
        for (var i = 0; i < Math.Min(totalCount, cardUIList.Count); i++)
            cardUIList[i].MyTransform.LocalPosition = new((totalCount % 2 == 0 ? CardWidth / 2 : 0) + CardWidth * (i - totalCount / 2), 0,
                0);
        for (var i = 0; i < cardUIList.Count; i++)
        {
            var card = cardUIList[i];
            card.SceneObject.SetActive(i < objList.Count);
            if (i >= objList.Count)
                continue;
            card.SetData(objList[i], isMultiSelect, RewardTag.Default);
            // Selection goes by server id, and a null list selects nothing.
            card.Selected = selected?.Contains(objList[i].ServerId) == true;
            card.SetScrollView(scroll);
        }
    }
}
