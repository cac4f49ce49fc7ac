/*
 * Takes the tables of TableCatalog through writing, archiving, reading and registering.
 * SampleTables makes the rows and compares them field by field, and reflection calls the generic
 * methods of DataManager for types known only at run time. DataManager is one registry for the
 * process, so Dispose resets it before the folder goes.
 */
namespace Zorv.Game.Tests.Data;

/// <summary>Every kind of table: written, packed, read from the archive, walked, reloaded and removed.</summary>
[Collection("Static game data")]
public sealed class TableFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("tables").FullName;

    public void Dispose()
    {
        DataManager.Initialize();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Every_table_comes_back_from_its_archive()
    {
        var archive = Path.Combine(folder, "Excel.zip");
        TableArchive.Write(archive, "Excel.zip",
            TableCatalog.All.Select(table => (table.FileName, TableFile.Write(table, SampleTables.Rows(table, 3)))));
        var reader = new BundleLogicDataReader(new TableArchiveFolder(folder));
        // The archive is read first with the cache and then without it. The second round takes the
        // tables 0, 40, 80 and so on.
        foreach (var cached in (bool[])[true, false])
        {
            if (cached)
                reader.BuildCache();
            else
                reader.ClearCache();
            foreach (var table in TableCatalog.All.Where((_, i) => cached || i % 40 == 0))
            {
                // The clone keeps the decoding from touching an array that the reader may still
                // hold.
                var bytes = (byte[])reader.ReadBinary("RawData/Table/Excel/" + table.Root.Name, ".bytes")!.Clone();
                // Written tables are encoded with the name of their root type as the key, so the
                // same name decodes them. The bytes of TableFile.Build, used further down, are
                // parsed as they are.
                Walk(table, Parse(table, TableEncryptionService.XOR(table.Root.Name, bytes)));
            }
        }
    }

    private static object Parse(TableInfo table, byte[] bytes) => Call(nameof(DataManager.AddTable), table.Root, bytes)!;

    /// <summary>
    /// Single fails unless exactly one public generic method has the name, so a second generic
    /// overload in DataManager would break these tests. What the called method throws arrives
    /// wrapped in a TargetInvocationException.
    /// </summary>
    private static object? Call(string operation, Type type, params object[] arguments) =>
        typeof(DataManager).GetMethods().Single(method => method.Name == operation && method.IsGenericMethod).MakeGenericMethod(type)
        .Invoke(null, arguments);

    private static void Walk(TableInfo table, object root)
    {
        // The rows are made anew and not kept from the writing, so SampleTables must give equal
        // rows for equal arguments.
        var written = SampleTables.Rows(table, 3);
        // A record table has no list: its root is the row itself, and only the first of the three
        // sample rows is compared.
        if (table.IsRecord)
        {
            SampleTables.AssertSame(written[0], root, table.Name);
            return;
        }
        var rows = root.GetType().GetMethod("DataList")!;
        Assert.Equal(written.Length, root.GetType().GetProperty("DataListLength")!.GetValue(root));
        for (var i = 0; i < written.Length; i++)
            SampleTables.AssertSame(written[i], rows.Invoke(root, [i])!, $"{table.Name}[{i}]");
    }

    [Fact]
    public void Every_registered_table_is_found_replaced_and_dropped()
    {
        var registered = TableCatalog.All.Where(table => table.IsRegistered).ToArray();
        // This number has to be changed whenever a table is added to the registered ones or taken
        // from them.
        Assert.Equal(318, registered.Length);
        // The second round adds the same tables with three rows instead of one, so a count of 3
        // shows that the first were replaced.
        foreach (var count in (int[])[1, 3])
        {
            foreach (var table in registered)
                Parse(table, TableFile.Build(table, SampleTables.Rows(table, count)));
            foreach (var table in registered)
            {
                Assert.True(DataManager.GetTable(table.Root.Name, out var found));
                Assert.Equal(count, found!.GetType().GetProperty("DataListLength")!.GetValue(found));
            }
        }
        DataManager.ClearFlatTableObject();
        // After clearing, the generic GetTable still answers with a table, and it has no rows.
        foreach (var table in registered)
            Assert.Equal(0, table.Root.GetProperty("DataListLength")!.GetValue(Call(nameof(DataManager.GetTable), table.Root)));
    }

    /// <summary>
    /// Row numbers in the messages begin at 1. The cases are a word where a number belongs, an
    /// unknown name of an enum and a field that the table lacks.
    /// </summary>
    [Theory]
    [InlineData("Id", "many", "CampaignUnit, row 1: Id can't be 'many'")]
    [InlineData("Grade", "Grade99", "CampaignUnit, row 1: Grade can't be 'Grade99'")]
    [InlineData("Colour", "1", "CampaignUnit, row 1: there is no field Colour")]
    public void A_wrong_value_is_told_with_its_place(string field, string value, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() =>
            TableFile.Build(TableCatalog.Find("CampaignUnit")!, [new Dictionary<string, object?> { [field] = value }])).Message);

    [Fact]
    public void A_damaged_table_is_named_and_the_others_load()
    {
        var table = TableCatalog.Find("CampaignUnit")!;
        var whole = TableFile.Build(table, SampleTables.Rows(table, 20));
        // The last bytes may be filling.
        for (var length = 0; length < whole.Length - 4; length += 7)
        {
            var error = Assert.Throws<DataException>(() => DataManager.AddTable<CampaignUnitExcelTable>(whole[..length]));
            Assert.Contains("CampaignUnitExcelTable", error.Message);
        }
        // None of the failed attempts may leave a table behind, nor keep the whole one from
        // loading afterwards.
        Assert.False(DataManager.HasTable<CampaignUnitExcelTable>());
        Assert.Equal(20, DataManager.AddTable<CampaignUnitExcelTable>(whole).DataListLength);
    }
}
