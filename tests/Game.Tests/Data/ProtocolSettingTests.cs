/*
 * Loads protocol settings from a table built in memory and looks them up by Protocol. The nested
 * subclass loads in its constructor, so the table must be added to DataManager before one is
 * created.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class ProtocolSettingTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void A_call_is_found_by_its_name()
    {
        Dictionary<string, object?> Row(string protocol) =>
            new() { ["Protocol"] = protocol, ["Mail"] = true, ["OpenConditionContent"] = "Shop" };
        // The rows None and No_Such_Call must not stop the load, and None still can't be looked up
        // afterwards.
        DataManager.AddTable<ProtocolSettingExcelTable>(TableFile.Build(TableCatalog.Find("ProtocolSetting")!,
            [Row("Mail_List"), Row("None"), Row("No_Such_Call")]));
        var settings = new Loaded();
        Assert.True(settings.TryGet(Protocol.Mail_List, out var mail) && mail!.Mail
            && mail.OpenConditionContent == OpenConditionContent.Shop);
        Assert.False(settings.TryGet(Protocol.None, out _));
        Assert.Equal(OpenConditionContent.None, new ProtocolSetting().OpenConditionContent);
    }

    private sealed class Loaded : ProtocolSettingData
    {
        public Loaded() => LoadDataFromTables();
    }
}
