/*
 * Announces recipes that have become exchangeable since the last announcement. Tell takes the new
 * ones from RedDotService, saves how far the player has been told, then opens the popup with that
 * list, which OnOpened puts into the scroll list. Each slot draws the reward of one recipe.
 */
namespace Zorv.Screens;

/// <summary>What can newly be exchanged for.</summary>
public sealed class UIPopup_CraftNewItem : UIBase
{
    [Bind] public CraftNewItemScrollController scrollController = null!;

    private List<ShiftingCraftRecipeExcelInfo> latestIdList = [];

    /// <summary>Once for each recipe: it counts as told as soon as it is shown.</summary>
    public static void Tell()
    {
        if (RedDotService.NewShiftingCrafts().ToList() is not { Count: > 0 } latest)
            return;
        // Only the highest NotificationId is kept, so for ids 4, 7 and 5 it saves 7. It is saved
        // before the popup opens, so closing the popup changes nothing about it.
        ClientSaveDataRepository.Instance.Save(
            new NewShiftingCraftItemNotification { NotificationId = latest.Max(static recipe => recipe.NotificationId) });
        UIManager.Instance.OpenAsync<UIPopup_CraftNewItem>(popup => popup.latestIdList = latest);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        scrollController.ClearItems();
        scrollController.AddItems(latestIdList);
        scrollController.ResetScroll();
    }

    /// <summary>
    /// Takes each recipe with a NotificationId above 0, whether it was told before or not.
    /// </summary>
    public override void Sample() =>
        latestIdList = [.. DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfoList()
            .Where(static recipe => recipe.NotificationId > 0)];
}

public sealed class CraftNewItemScrollController : ScrollViewController<ShiftingCraftRecipeExcelInfo>;

public sealed class UICraftNewItemSlot : ScrollViewElement<ShiftingCraftRecipeExcelInfo>
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public Label itemNameLabel = null!;

    public override void SetData(ShiftingCraftRecipeExcelInfo recipe)
    {
        card.Init(recipe.CraftReward, RewardTag.Default);
        itemNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(recipe.CraftReward);
    }
}
