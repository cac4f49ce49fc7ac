/*
 * Prepares the club's assist slots, its rewards and its chat stickers for lookup. ClanData turns
 * raw rows into ClanAssistSlotData and ClanRewardData objects while loading, then finds slots by
 * id or by echelon and number, and rewards by type and echelon. ClanChattingEmojiData keeps the
 * rows themselves and gives out picture paths. In both classes the tables must be loaded before
 * the dictionaries are built from them.
 */
namespace Zorv.Data;

/// <summary>A place in which a member lends a character to the club.</summary>
public class ClanAssistSlotData(ClanAssistSlotExcel row)
{
    public long SlotId { get; set; } = row.SlotId;
    public EchelonType EchelonType { get; set; } = row.EchelonType;
    public long SlotNumber { get; set; } = row.SlotNumber;
    /// <summary>
    /// The row counts in seconds: 3600 becomes a period of one hour.
    /// </summary>
    public TimeSpan AssistTermRewardPeriod { get; set; } = TimeSpan.FromSeconds(row.AssistTermRewardPeriodFromSec);
    public long AssistRewardLimit { get; set; } = row.AssistRewardLimit;
    public long AssistRewardDailyMaxCount { get; set; } = row.AssistRentRewardDailyMaxCount;
    public long AssistRentalFeeAmount { get; set; } = row.AssistRentalFeeAmount;

    /// <summary>
    /// The fee is taken in gold whatever the slot; the row sets only the amount. A new cost is
    /// built on each call, so it follows a changed AssistRentalFeeAmount.
    /// </summary>
    public ParcelCost GetAssistRentalFeeCost() => new(new ParcelInfo(CurrencyTypes.Gold, AssistRentalFeeAmount));
}

/// <summary>
/// Carries no ClanRewardType, since that is the key under which ClanData stores it.
/// </summary>
public class ClanRewardData(ClanRewardExcel row)
{
    public EchelonType EchelonType { get; set; } = row.EchelonType;
    public ParcelInfo RewardParcel { get; set; } = new(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount);
}

public class ClanData : DataBase
{
    private Dictionary<long, ClanAssistSlotData> clanAssistSlotDataDict = [];
    private Dictionary<EchelonType, List<ClanAssistSlotData>> clanAssistSlotDataDictByEchelonType = [];
    private Dictionary<ClanRewardType, List<ClanRewardData>> clanRewardParcelInfo = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ClanAssistSlotExcelTable>();
        LoadTableFromAsset<ClanRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        clanAssistSlotDataDict = DataManager.GetTable<ClanAssistSlotExcelTable>().Rows()
            .ToDictionary(row => row.SlotId, row => new ClanAssistSlotData(row));
        // Both dictionaries hold the same slot objects, so a change made through one shows in the
        // other. The grouping is done only here: setting another EchelonType on a slot later
        // doesn't move it to another list.
        clanAssistSlotDataDictByEchelonType = clanAssistSlotDataDict.Values.ListsBy(slot => slot.EchelonType);
        clanRewardParcelInfo = DataManager.GetTable<ClanRewardExcelTable>().Rows()
            .ListsBy(row => row.ClanRewardType, row => new ClanRewardData(row));
    }

    public bool TryGetAssistDataBySlotId(long slotId, out ClanAssistSlotData? data) => clanAssistSlotDataDict.TryGetValue(slotId, out data);

    public bool TryGetAssistDataByEchelonTypeAndSlotNumber(EchelonType echelonType, long slotNumber, out ClanAssistSlotData? data)
    {
        // An echelon without slots gives null before Find is reached. If two slots of an echelon
        // share a number, the first in the list is returned.
        data = clanAssistSlotDataDictByEchelonType.GetValueOrDefault(echelonType)?.Find(slot => slot.SlotNumber == slotNumber);
        return data != null;
    }

    /// <summary>
    /// The result tells whether the reward type is known, not whether the echelon has a reward. A
    /// type with rewards for one echelon only, asked about another, gives true and an empty
    /// sequence. The filter runs anew each time `parcels` is gone through.
    /// </summary>
    public bool TryGetReward(ClanRewardType rewardType, EchelonType echelonType, out IEnumerable<ParcelInfo>? parcels)
    {
        parcels = clanRewardParcelInfo.GetValueOrDefault(rewardType)?.Where(reward => reward.EchelonType == echelonType)
            .Select(reward => reward.RewardParcel);
        return parcels != null;
    }

    public override bool ValidateExcel()
    {
        foreach (var id in clanAssistSlotDataDict.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}

/// <summary>The stickers of the club chat.</summary>
public class ClanChattingEmojiData : DataBase
{
    private Dictionary<long, ClanChattingEmojiExcel> clanChattingEmojiTable = [];

    /// <summary>
    /// Counts the stickers that can be used; rows with Id 0 aren't among them.
    /// </summary>
    public int ChattingEmojiTableTotalCount => clanChattingEmojiTable.Count;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ClanChattingEmojiExcelTable>();

    /// <summary>
    /// Rows with Id 0 are dropped before the dictionary is built, as several of them would share a
    /// key and make ToDictionary throw. Asking for sticker 0 therefore gives the empty path.
    /// </summary>
    protected override void LoadDataFromTables() =>
        clanChattingEmojiTable = DataManager.GetTable<ClanChattingEmojiExcelTable>().Rows().Where(row => row.Id != 0)
        .ToDictionary(row => row.Id);

    /// <summary>Ids come from other members' chat: an unknown one has no picture.</summary>
    public string GetEmojiPath(long Id) =>
        clanChattingEmojiTable.TryGetValue(Id, out var row) ? RowValues.Localized(row.ImagePathKr, row.ImagePathJp) : "";

    public override bool ValidateExcel()
    {
        foreach (var id in clanChattingEmojiTable.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
