/*
 * Times how long a large generated world takes to load, split into reading archives, indexing
 * tables and reading texts. Run writes the world to a temporary folder and loads it twice through
 * one reader, yielding a line for each pass. AllTables stands in for the game's own table classes:
 * by reflection it loads and indexes each table of LargeWorld.
 */
using System.Diagnostics;
using System.Reflection;
using System.Runtime;
using Zorv.Assets;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.Bench;

/// <summary>
/// The table part of start-up: archives into memory, every table deciphered and checked, every row indexed, all localised texts read.
/// </summary>
internal static class WorldLoading
{
    public static IEnumerable<string> Run()
    {
        var folder = Directory.CreateTempSubdirectory("world").FullName;
        try
        {
            var size = LargeWorld.Write(folder);
            yield return $"{LargeWorld.Tables.Count()} tables, {size / 1e6:0} MB, packed {new FileInfo(Path.Combine(folder, "Excel.zip")).Length / 1e6:0} MB";
            var reader = new BundleLogicDataReader(new TableArchiveFolder(folder));
            // The first pass also pays for compiling the methods it reaches, which the second can
            // largely reuse. The compile time is reported for both.
            foreach (var run in (string[])["first", "again"])
            {
                DataManager.Initialize();
                // Without this the second pass could be served from what the first one cached.
                reader.ClearCache();
                // Collects the garbage of earlier work now, so that it weighs less on the timed
                // part.
                GC.Collect();
                var allocated = GC.GetTotalAllocatedBytes(true);
                var compiling = JitInfo.GetCompilationTime();
                var start = Stopwatch.GetTimestamp();
                TableLoader.Instance.InitializeTableReader(reader);
                // The readings share one start, so the differences between them give the length of
                // each phase.
                var read = Stopwatch.GetElapsedTime(start).TotalSeconds;
                DataManager.LoadDataFromAsset<AllTables>();
                var indexed = Stopwatch.GetElapsedTime(start).TotalSeconds;
                DataManager.LoadDataFromAsset<LocalizeData>();
                DataManager.LoadDataFromAsset<ConstData>();
                var all = Stopwatch.GetElapsedTime(start).TotalSeconds;
                yield return $"{run}: {all:0.00} s ({read:0.00} archives, {indexed - read:0.00} tables, "
                    + $"{all - indexed:0.00} texts; "
                    + $"{(JitInfo.GetCompilationTime() - compiling).TotalSeconds:0.00} of it compiling), "
                    + $"{(GC.GetTotalAllocatedBytes(true) - allocated) / 1e6:0} MB allocated, {all / read:0.00} times reading the archives";
            }
        }
        finally
        {
            // Runs too when a pass throws or the caller stops enumerating early.
            DataManager.Initialize();
            Directory.Delete(folder, recursive: true);
        }
    }

    private sealed class AllTables : DataBase
    {
        private readonly List<object> indexes = [];

        private static void ForEach(object target, string operation)
        {
            // Closes the private generic method over the table's root type and its row type.
            // DataList returns a nullable row, whose type argument is the row itself.
            var method = typeof(AllTables).GetMethod(operation, BindingFlags.NonPublic | BindingFlags.Instance)!;
            foreach (var table in LargeWorld.Tables)
                method.MakeGenericMethod(table.Root, table.Root.GetMethod("DataList")!.ReturnType.GenericTypeArguments[0])
                    .Invoke(target, null);
        }

        protected override void LoadAllTablesFromAsset() => ForEach(this, nameof(Load));

        protected override void LoadDataFromTables() => ForEach(this, nameof(Index));

        /// <summary>
        /// TRow has no use here, but ForEach supplies two type arguments to either operation.
        /// </summary>
        private void Load<TTable, TRow>() where TTable : struct, ITableRoot => LoadTableFromAsset<TTable>();

        private void Index<TTable, TRow>() where TTable : struct, ITable<TRow>
        {
            var table = DataManager.GetTable<TTable>();
            var index = new Dictionary<long, TRow>(table.Length);
            // The key is the row's position, not an id from the row, so no key can come twice.
            for (var i = 0; i < table.Length; i++)
                index.Add(i, table[i]);
            indexes.Add(index);
        }
    }
}
