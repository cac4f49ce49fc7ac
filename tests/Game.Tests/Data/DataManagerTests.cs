/*
 * Checks the life of accessors in the static DataManager: how they are registered, reloaded,
 * prepared, kept, cleared, built aside from the registry and replaced from folders. Small
 * accessors nested here count their loads and note their preparation, which makes the order of
 * those steps visible. Their list of calls is static and shared by the whole family, so a test
 * that compares it has to empty it first. The shared collection is needed because the registry is
 * one for the process.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class DataManagerTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private class First : DataBase
    {
        public static readonly List<string> Calls = [];
        /// <summary>
        /// Grows by the number of rows plus one at each load, so that loading an empty table is
        /// still counted.
        /// </summary>
        public int Loads;

        protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AcademyTicketExcelTable>();

        protected override void LoadDataFromTables() => Loads += DataManager.GetTable<AcademyTicketExcelTable>().DataListLength + 1;

        /// <summary>
        /// Notes the runtime type, so a derived accessor appears under its own name.
        /// </summary>
        public override void DataPreprocessing() => Calls.Add(GetType().Name);
    }

    private class Second : First;

    private class Broken : First
    {
        protected override void LoadDataFromTables() => throw new DataException("no rows");
    }

    private class Asking : First
    {
        /// <summary>
        /// Holds what the registry answered while this accessor was loading, which can't be asked
        /// again afterwards.
        /// </summary>
        public bool[] Finds = [];

        protected override void LoadDataFromTables() => Finds = [DataManager.Has<First>(), DataManager.Has<Second>()];
    }

    [Fact]
    public void An_accessor_is_registered_once_it_is_whole_and_then_stays()
    {
        Assert.Null(DataManager.Get<First>());
        var first = tables.Load<First>();
        // A second load of a registered accessor does nothing: the same object stays and Loads
        // remains at 0 rows + 1 = 1.
        DataManager.LoadDataFromAsset<First>();
        Assert.Same(first, DataManager.Get<First>());
        Assert.Equal(1, first.Loads);

        // Registration comes after loading, so an accessor that throws on the way is not left
        // behind half filled.
        Assert.Throws<DataException>(DataManager.LoadDataFromAsset<Broken>);
        Assert.False(DataManager.Has<Broken>());

        tables.With("AcademyTicket", new { LocationRankSum = 5L, ScheduleTicktetMax = 3L });
        // A reload fills the existing object again instead of replacing it, so references to it
        // stay valid. With one row now in the table, Loads goes from 1 to 1 + (1 + 1) = 3.
        DataManager.ReloadDataFromAsset<First>();
        Assert.Same(first, DataManager.Get<First>());
        Assert.Equal(3, first.Loads);
    }

    [Fact]
    public void Accessors_are_prepared_in_the_order_they_came()
    {
        First.Calls.Clear();
        tables.Load<Second>();
        // Second comes before its own base class here, so the expected order can come from loading
        // alone and not from inheritance.
        tables.Load<First>();
        tables.Load<CurrencyData>();
        DataManager.Remove<CurrencyData>();
        DataManager.DataPreprocessing();
        Assert.Equal(["Second", "First"], First.Calls);

        // The list names what to keep. A type in it that isn't registered, like GearData, does no
        // harm, and null keeps nothing.
        DataManager.ClearDataTables([typeof(First), typeof(GearData)]);
        Assert.True(DataManager.Has<First>());
        Assert.False(DataManager.Has<Second>());
        DataManager.ClearDataTables(null);
        Assert.False(DataManager.Has<First>());
    }

    [Fact]
    public void Accessors_that_load_side_by_side_find_the_earlier_ones_alone()
    {
        First.Calls.Clear();
        // The groups are loaded one after the other and the members of a group side by side.
        // Asking therefore finds First from the earlier group but not Second from its own. The
        // result stays out of the registry until Use puts it in force.
        var made = DataManager.LoadAside([DataManager.LoadDataFromAsset<First>],
            [DataManager.LoadDataFromAsset<Second>, DataManager.LoadDataFromAsset<Asking>]);
        Assert.False(DataManager.Has<Second>());
        using (DataManager.Use(made))
            Assert.Equal([true, false], DataManager.Need<Asking>().Finds);
        // Preparation follows the order in which the loaders were listed, whichever of them
        // finished first.
        Assert.Equal(["First", "Second", "Asking"], First.Calls);
        // Assert.Throws wants the exact type, so the loader's own exception must come out and not
        // an AggregateException around it.
        Assert.Equal("no rows", Assert.Throws<DataException>(static () =>
            DataManager.LoadSideBySide([DataManager.LoadDataFromAsset<Second>, DataManager.LoadDataFromAsset<Broken>])).Message);
    }

    [Fact]
    public void Rows_outlive_the_registry_and_a_replaced_table()
    {
        tables.With("Currency", new { ID = 1L, CurrencyType = "Gold", CurrencyName = "Gold" });
        var currencies = tables.Load<CurrencyData>();
        Assert.Equal(DataManager.GetTableAsBytes<CurrencyExcelTable>(), DataManager.GetTableAsBytes<CurrencyExcelTable>());
        // Dropping the table objects takes the bytes away, yet the accessor's rows can still be
        // read.
        DataManager.ClearFlatTableObject();
        Assert.Null(DataManager.GetTableAsBytes<CurrencyExcelTable>());
        Assert.True(currencies.TryGetValue(1, out var gold) && gold.CurrencyName == "Gold");
        // The lower 32 bits of this key equal 1, so cutting it to an int would wrongly find Gold;
        // it has to throw instead.
        Assert.Throws<ArgumentException>(() => currencies.TryGetValue(1L << 32 | 1, out _));
    }

    [Fact]
    public void Tools_load_from_two_folders()
    {
        var folder = Directory.CreateTempSubdirectory("tables").FullName;
        try
        {
            // Writes a file for each table that is not a record. The constants, Item and
            // ObstacleFireLineCheck get one row of default values, the others none; the default
            // Item row is what makes HasData(0) true below.
            foreach (var table in TableCatalog.All.Where(table => !table.IsRecord))
                File.WriteAllBytes(Path.Combine(folder, table.Root.Name + ".bytes"),
                    TableFile.Write(table, table.Name.StartsWith("Const") || table.Name is "Item" or "ObstacleFireLineCheck"
                        ? [new Dictionary<string, object?>()] : []));
            var before = tables.Load<First>();
            // A missing folder fails before anything is replaced, so the accessor from before is
            // still registered. The successful call after it clears that accessor away.
            Assert.Throws<InvalidDataException>(() => ServerDataLoader.InitDataManager(Path.Combine(folder, "none"), folder));
            Assert.Same(before, DataManager.Get<First>());
            ServerDataLoader.InitDataManager(folder, folder);
            Assert.False(DataManager.Has<First>());
            Assert.True(DataManager.Need<ItemData>().HasData(0));
            Assert.False(ConstData.CommonData.IsEmpty);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
