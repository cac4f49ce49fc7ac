/*
 * Answers two small lookups: the price of a service action and the mail row for a mail type. An
 * action's row holds just a goods id, so GetParcelCost asks ShopData for the cost at each call and
 * returns null for an action without a row.
 */
namespace Zorv.Data;

/// <summary>What single actions cost: founding a club, buying back the plays of a hard stage.</summary>
public class ServiceActionData : DataBase
{
    private Dictionary<ServiceActionType, ServiceActionExcel> serviceActionExcelDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ServiceActionExcelTable>();

    /// <summary>
    /// ToDictionary throws when an action type has two rows, so a duplicate stops the loading.
    /// </summary>
    protected override void LoadDataFromTables() =>
        serviceActionExcelDic = DataManager.GetTable<ServiceActionExcelTable>().Rows().ToDictionary(row => row.ServiceActionType);

    /// <summary>The shop's own object: callers must not add to it.</summary>
    public ParcelCost? GetParcelCost(ServiceActionType type) =>
        serviceActionExcelDic.TryGetValue(type, out var row) ? DataManager.Need<ShopData>().FindGoodsCostAndReward(row.GoodsId).Cost : null;

    public override bool ValidateExcel()
    {
        // ShopData must be loaded before this check, which looks for each action's goods id in its
        // goods table.
        foreach (var row in serviceActionExcelDic.Values)
        {
            // The validator is given a number, so the action type is cast to stand as the id.
            DataValidator.Validate_AddUniqueId(this, (long)row.ServiceActionType);
            DataValidator.ValidateCheckRelation(DataManager.Need<ShopData>().GetGoodsTable(), row.GoodsId, "GoodsId");
        }
        return true;
    }
}

/// <summary>The letters that the system sends.</summary>
public class MailData : DataBase
{
    private Dictionary<MailType, SystemMailExcel> mailExcelDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<SystemMailExcelTable>();

    protected override void LoadDataFromTables() =>
        mailExcelDic = DataManager.GetTable<SystemMailExcelTable>().Rows().FirstBy(row => row.MailType);

    /// <summary>
    /// On false, excel is the type's default value and must not be read as a letter.
    /// </summary>
    public bool TryGetSystemMailExcel(MailType mailType, out SystemMailExcel excel) => mailExcelDic.TryGetValue(mailType, out excel);
}
