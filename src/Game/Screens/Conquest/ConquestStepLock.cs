/*
 * Tells the player what keeps a step closed, in up to two rows: the way into it, and an item to
 * bring. Show fills both rows and arranges them, taking the opening day from OpeningOf and the
 * text from WayInto. Each row is a ConquestLockCondition, which switches between its locked and
 * met signs and offers a help button where there is something to open.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a step in the fog still waits for: the boss before it, or a day, and something that the player has to bring.</summary>
public sealed class ConquestStepLock : Behaviour
{
    [Bind] public ConquestLockCondition way = null!, item = null!;

    public void Show(EventContentSeasonInfo season, int step, ConquestMapExcelData? row, string stepWord, bool isBossBeaten)
    {
        SceneObject.SetActive(true);
        // Both the beaten boss and the opening day are needed for this row to count as met. It has
        // no help action, so its detail button stays hidden.
        way.Show(isBossBeaten && OpeningOf(season, row) <= ServerClock.Now, WayInto(season, step, row, stepWord, isBossBeaten), null);
        // Hidden first, since the checks below may find no item. Without this, the row of a step
        // shown earlier could remain.
        item.SceneObject.SetActive(false);
        // Only the first item condition of the step is shown, and only if its item is in the data.
        if (row?.TryGetStepOpenCondition<ConquestItemAcquireCondition>(out var conditions) == true
            && conditions.FirstOrDefault() is ConquestItemAcquireCondition { ConditionParcel: var wanted } condition
            && DataManager.Need<ItemData>().TryGetData(wanted.Key.Id, out var thing))
            item.Show(ConquestService.HasOpenStepItem(condition, ZorvAccount.Instance.ItemInventory.GetCountSum),
                ScreenLooks.Localize("UI_CONQUESTLOBBY_MAPFOG_INFO_CATEGORY2", DataManager.Need<LocalizeEtcData>().GetName(wanted), wanted.Amount),
                () => OpenShop(season.EventContentId, thing));
        // Comes last, when it is settled which rows are visible.
        GetComponent<Flow>()!.Arrange();
    }

    /// <summary>The first moment for a step that waits for no day.</summary>
    public static DateTime OpeningOf(EventContentSeasonInfo season, ConquestMapExcelData? row) =>
        row?.OpenConditions.OfType<ConquestDateOffsetCondifion>().FirstOrDefault() is ConquestDateOffsetCondifion date
            ? TimeService.GetLastRefreshDate(season.OpenTime.AddDays(date.DateOffset)) : default;

    public static string WayInto(EventContentSeasonInfo season, int step, ConquestMapExcelData? row, string stepWord, bool isBossBeaten)
    {
        var opens = OpeningOf(season, row);
        var day = opens.ToString("M/d HH:mm", CultureInfo.InvariantCulture);
        var isLater = opens > ServerClock.Now;
        // Once the boss is beaten, a day ahead is named alone; with the boss still standing, boss
        // and day are named together; otherwise only the boss is. Steps count from 0, so the
        // unshifted number names the step before: index 2 puts a 2 in the text, which is the
        // second step.
        return isBossBeaten && (isLater || step == 0) ? ScreenLooks.Localize("UI_Conquest_Lock_Day", day)
            : isLater ? ScreenLooks.Localize("UI_Conquest_Lock_Date", step, stepWord, day)
            : ScreenLooks.Localize("UI_CONQUESTLOBBY_MAPFOG_INFO_CATEGORY1", step, stepWord);
    }

    /// <summary>At the shelf where that thing lies.</summary>
    private static void OpenShop(long eventContentId, ItemExcel thing)
    {
        // The season is set before the shop loads, the category only once it is open. A thing
        // without a category of its own leads to EventContent_0.
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Shop, out var season))
            UIManager.Instance.OpenAsync<UIEventShop>(beforeLoading: shop => shop.SetData(season),
                opendCallback: shop => shop.SelectCategory(thing.ShopCategoryLength > 0 ? thing.ShopCategory(0) : ShopCategoryType.EventContent_0));
    }
}

/// <summary>One of the conditions, and the way to what it asks for.</summary>
public sealed class ConquestLockCondition : Behaviour
{
    [Bind] public Label condition = null!;
    [Bind] public SceneObject lockedSign = null!, metSign = null!;
    [Bind(Optional = true)] public ZorvButton? infoDetailButton;

    public void Show(bool isMet, string text, Action? help)
    {
        SceneObject.SetActive(true);
        condition.Text = text;
        lockedSign.SetActive(!isMet);
        metSign.SetActive(isMet);
        if (infoDetailButton == null)
            return;
        // Help is offered only while the condition is unmet.
        infoDetailButton.SceneObject.SetActive(help != null && !isMet);
        if (help != null)
            infoDetailButton.onClick.Set(help);
    }
}
