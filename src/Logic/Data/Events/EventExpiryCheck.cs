/*
 * Checks at validation time that event parcels don't lead to items that are already expired when
 * the event opens, and reports through DataValidator. The Check overloads come down to one parcel,
 * which Walk follows depth first through boxes, recipes and items. OpenTimeOf supplies the opening
 * of the event and remembers it, so one instance should serve all checks of a run.
 */
namespace Zorv.Data;

/// <summary>
/// Nothing that an event gives or takes may lead to an item that expires before the event opens: through boxes, recipes and what items turn
/// into.
/// </summary>
internal sealed class EventExpiryCheck(IEnumerable<EventContentSeasonExcel> seasons)
{
    private readonly Dictionary<long, DateTime> openTimes = [];
    /// <summary>
    /// An event has several season rows, and some may lack an opening. Those are dropped before the
    /// grouping, so that an empty text can't take the place of a filled one.
    /// </summary>
    private readonly Dictionary<long, string> openTexts = seasons.Select(row => (row.EventContentId, row.EventContentOpenTime))
        .Where(row => row.EventContentOpenTime.Length > 0)
        .FirstBy(row => row.EventContentId, row => row.EventContentOpenTime);

    /// <summary>
    /// Starts with an empty visited set for each parcel, so an item reached from two parcels is
    /// reported for both.
    /// </summary>
    public void Check(long eventContentId, ParcelType type, long id) =>
        Walk(eventContentId, OpenTimeOf(eventContentId), new ParcelKeyPair(type, id), []);

    public void Check(long eventContentId, ParcelInfo parcel) => Check(eventContentId, parcel.Key.Type, parcel.Key.Id);

    public void Check(long eventContentId, IEnumerable<ParcelInfo> parcels)
    {
        foreach (var parcel in parcels)
            Check(eventContentId, parcel);
    }

    private DateTime OpenTimeOf(long eventContentId)
    {
        if (openTimes.TryGetValue(eventContentId, out var time))
            return time;
        if (!openTexts.TryGetValue(eventContentId, out var text))
            DataValidator.WriteErrorLog($"이벤트 [{eventContentId}]의 시즌 정보를 찾을 수 없습니다. => EventContentSeason.xlsx");
        if (!TimeService.TryParse(text, out time))
            DataValidator.WriteErrorLog($"이벤트 [{eventContentId}]의 EventContentOpenTime을 읽을 수 없습니다. => EventContentSeason.xlsx");
        // Stored even when the parsing failed, so later checks of the event take the first return
        // and don't log the same problem again.
        return openTimes[eventContentId] = time;
    }

    /// <summary>Remembers where it was: a box may hold itself.</summary>
    private static void Walk(long eventContentId, DateTime open, ParcelKeyPair parcel, HashSet<ParcelKeyPair> visited)
    {
        // Box A with item 5 and box A inside: A is added, item 5 is checked, then A is met again
        // and the walk turns back. Without this the recursion wouldn't end.
        if (!visited.Add(parcel))
            return;
        foreach (var next in parcel.Type switch
        {
            ParcelType.GachaGroup => DataManager.Need<ShopData>().GetGachaElementsByGroup(parcel.Id)?.Select(element => element.ParcelKey)
                ?? [],
            ParcelType.Recipe => ResultsOf(parcel.Id),
            ParcelType.Item => CheckItem(eventContentId, open, parcel.Id),
            _ => [],
        })
            Walk(eventContentId, open, next, visited);
    }

    private static IEnumerable<ParcelKeyPair> ResultsOf(long recipeId)
    {
        if (DataManager.Need<RecipeData>().TryGetCraftData(recipeId, out var recipe))
            return recipe.ResultInfos.Select(result => result.Key);
        DataValidator.WriteErrorLog($"레시피 [{recipeId}]의 정보를 찾을 수 없습니다.. => recipe.xlsx");
        return [];
    }

    private static IEnumerable<ParcelKeyPair> CheckItem(long eventContentId, DateTime open, long itemId)
    {
        var items = DataManager.Need<ItemData>();
        if (!items.TryGetData(itemId, out var item))
        {
            DataValidator.WriteErrorLog($"아이템 [{itemId}]의 정보를 찾을 수 없습니다. => Item.xlsx");
            return [];
        }
        // An item without an expiration text never expires and skips the comparison. Only the
        // opening counts: with an opening at 11:00, an expiry at 11:00 passes and one at 10:59
        // that day is logged.
        if (item.ExpirationDateTime is { Length: > 0 } text)
        {
            if (!TimeService.TryParse(text, out var expiry))
                DataValidator.WriteErrorLog($"아이템 [{itemId}]의 ExpirationDateTime을 읽을 수 없습니다. => Item.xlsx");
            else if (expiry < open)
                DataValidator.WriteErrorLog($"이벤트 [{eventContentId}] 기간 중, 아이템 [{itemId}]를 획득할 수 없습니다.");
        }
        // What the item gives on use and what it becomes on expiry are followed even after an
        // error was logged. OfType drops the nulls of the lookups that found nothing.
        return new[] { items.TryGetUsingResult(itemId, out var used) ? used : null,
            items.TryGetExpiryChangeParcelInfo(itemId, out var expired) ? expired : null }
            .OfType<ParcelInfo>().Select(parcel => parcel.Key);
    }
}
