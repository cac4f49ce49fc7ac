/*
 * Shows the summed rewards on a fixed set of cards, and in a popup when the cards are too few.
 * SetData of the totals keeps the dictionary, fills the cards and offers the button only if some
 * parcel found no card; the button passes the same dictionary to the popup. The popup copies its
 * first card until there is one for each parcel.
 */
namespace Zorv.Screens;

/// <summary>Everything that a sweep brought, summed up.</summary>
public sealed class UISweepResultTotalRewards : Behaviour
{
    [Bind] public ZorvButton openPopupButton = null!;
    [Bind] public Grid grid = null!;

    private Dictionary<RewardTag, List<ParcelInfo>> rewardParcels = [];
    private List<UISmallParcelCard>? cards;

    protected override void OnCreate() => openPopupButton.onClick.Add(() =>
        UIManager.Instance.OpenAsync<UIPopup_Sweep_ResultItemAll>(popup =>
            popup.SetData(ScreenLooks.Localize("UI_CAMPAIGN_POPUP_STAGE_SWEEP_FULL_LIST_TITLE"), rewardParcels)));

    public void SetData(Dictionary<RewardTag, List<ParcelInfo>> rewards)
    {
        // Kept by reference: when UISweepResult clears and refills its dictionary, the popup shows
        // the new content.
        rewardParcels = rewards;
        cards ??= grid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        openPopupButton.SceneObject.SetActive(!SweepCards.Fill(cards, rewards));
        grid.Reposition();
    }
}

/// <summary>Rewards of any number.</summary>
public sealed class UIPopup_Sweep_ResultItemAll : UIBase
{
    [Bind] public Label titleLabel = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Grid grid = null!;

    private List<UISmallParcelCard>? _parcelCards;

    public void SetData(string titleName, List<ParcelInfo> rewardParcels) =>
        SetData(titleName, new Dictionary<RewardTag, List<ParcelInfo>> { [RewardTag.Default] = rewardParcels });

    public void SetData(string titleName, Dictionary<RewardTag, List<ParcelInfo>> rewardParcels)
    {
        titleLabel.Text = titleName;
        _parcelCards ??= grid.GetComponentsInChildren<UISmallParcelCard>(includeInactive: true);
        // The cards only grow in number: with 10 cards and 17 parcels, 7 are copied, and a later
        // call with 4 parcels hides 13. The first card is the template, so the grid must hold one.
        for (var count = rewardParcels.Values.Sum(static parcels => parcels.Count); _parcelCards.Count < count;)
        {
            var card = Utility.InstanceWithTemplate(_parcelCards[0], grid.Transform);
            card.SetDragScrollView(scrollView);
            _parcelCards.Add(card);
        }
        SweepCards.Fill(_parcelCards, rewardParcels);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // SetData leaves the cards unplaced, so they are laid out here, before the scroll position
        // is reset over them.
        grid.Reposition();
        scrollView.ResetPosition();
    }

    public override void Sample() => SetData(ScreenLooks.Localize("UI_CAMPAIGN_POPUP_STAGE_SWEEP_FULL_LIST_TITLE"),
        [.. DataManager.Need<ItemData>().Ids.Take(17).Select(static (id, i) => new ParcelInfo(ParcelType.Item, id, 3 + i))]);
}
