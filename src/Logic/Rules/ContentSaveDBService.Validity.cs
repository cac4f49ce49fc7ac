using Newtonsoft.Json;

namespace Zorv.Rules;

/// <summary>How long a stage in progress can still be finished, and what giving it up returns.</summary>
public static partial class ContentSaveDBService
{
    /// <summary>Clocks of client and server may differ by this much.</summary>
    private static readonly TimeSpan ClockDifference = TimeSpan.FromSeconds(1);

    private sealed class Answer
    {
        [JsonConverter(typeof(ContentSaveConverter))] public ContentSaveDB? ContentSaveDB { get; set; }
    }

    /// <summary>Whole seconds, as they are stored.</summary>
    public static DateTime GetTrimTime(DateTime localTime) =>
        new(localTime.Ticks - localTime.Ticks % TimeSpan.TicksPerSecond, localTime.Kind);

    /// <summary>The save within an answer, as the record of its content; false for any text that holds none.</summary>
    public static bool TryParseContentSaveDB(string contentParseString, out ContentSaveDB? contentSaveDB)
    {
        try
        {
            contentSaveDB = JsonService.DeserializePlainObject<Answer>(contentParseString)?.ContentSaveDB;
        }
        catch (JsonException)
        {
            contentSaveDB = null;
        }
        return contentSaveDB != null;
    }

    public static bool SetContentSaveDBEntranceFeeAndCreateTime(AccountDB? accountDB, ContentSaveDB? contentSaveDB,
        ContentSaveDB? contentSaveDBClone, long stageUniqueId, DateTime serverTime)
    {
        if (accountDB is null || contentSaveDB is null)
            return false;
        contentSaveDB.StageEntranceFee = GetContentStageDataInfo(contentSaveDB.ContentType, stageUniqueId).EntranceFee;
        contentSaveDB.CreateTime = serverTime;
        contentSaveDB.AccountLevelWhenCreateDB = accountDB.Level;
        contentSaveDBClone?.CreateTime = serverTime;
        return true;
    }

    public static bool IsValidContentSaveDB(ContentSaveDB? saveData, long stageUniqueId, DateTime serverTime)
    {
        if (saveData is null)
            return false;
        var (stageId, playTimeLimit, _) = GetContentStageDataInfo(saveData.ContentType, stageUniqueId);
        var age = serverTime - saveData.CreateTime;
        return stageId != -1 && stageId == stageUniqueId && age >= -ClockDifference && age < playTimeLimit;
    }

    /// <summary>Action points and items come back by the rate for failed stages, other currencies whole.</summary>
    public static List<ParcelInfo>? CalcEntranceFeeRefundAmount(ContentSaveDB? contentSaveDB)
    {
        if (contentSaveDB is null)
            return null;
        var fees = contentSaveDB.StageEntranceFee ?? [];
        var refunds = new List<ParcelInfo>();
        foreach (var (type, amount) in ParcelService.ParcelToCurrency(fees.Where(static fee => fee.Key.Type == ParcelType.Currency)) ?? [])
            if ((type == CurrencyTypes.ActionPoint ? CurrencyService.CalcRefundAmount(amount) : amount) is var refund and not 0)
                refunds.Add(new ParcelInfo(type, refund));
        foreach (var fee in fees.Where(static fee => fee.Key.Type == ParcelType.Item))
            refunds.Add(new ParcelInfo(fee.Key, RefundOfItem(contentSaveDB, fee)));
        return refunds;
    }

    private static long RefundOfItem(ContentSaveDB contentSaveDB, ParcelInfo fee)
    {
        if (DataManager.Get<EventContentData>()?.SubEventEntranceItemIds.Contains(fee.Key.Id) == true)
            return CurrencyService.CalcRefundAmountBySubEvent(fee.Amount);
        return contentSaveDB is ConquestStageSaveDB ? fee.Amount : CurrencyService.CalcRefundAmount(fee.Amount);
    }

    /// <summary>
    /// The cost with its reductions, one after the other, down to the stage's minimum; an entry without a minimum can't be reduced. The
    /// given entries belong to the tables and stay as they are.
    /// </summary>
    public static List<ParcelInfo> ReduceEnterCost(long stageId, ContentType contentType, IEnumerable<ParcelInfo> costParcelInfos,
        IEnumerable<ContentEnterCostReduceInfo> reduceInfos)
    {
        var costs = costParcelInfos.Select(static cost => cost.Clone()).ToList();
        foreach (var reduction in reduceInfos.Where(info => info.ContentType == contentType && info.StageId == stageId))
            if (costs.Find(cost => cost.Key.Id == reduction.ReduceCost.Key.Id) is ParcelInfo cost
                && GetEnterMinimumCost(contentType, stageId, cost.Key) is ParcelInfo minimum)
                cost.Amount = Math.Min(cost.Amount, Math.Max(minimum.Amount, cost.Amount - reduction.ReduceCost.Amount));
        return costs;
    }

    /// <summary>Only school dungeons have one.</summary>
    public static ParcelInfo? GetEnterMinimumCost(ContentType contentType, long stageId, ParcelKeyPair parcelKeyPair) =>
        contentType == ContentType.SchoolDungeon && DataManager.Need<SchoolDungeonData>().TryGetEnterMinimumCosts(stageId, out var minimums)
            ? minimums.Find(minimum => minimum.Key == parcelKeyPair) : null;
}
