using Zorv.ContentBuilder;

namespace Zorv.LocalServer.Tests;

/// <summary>Built once for all tests, as the tables are read once: servers only read them.</summary>
internal static class SampleWorld
{
    private static readonly Lazy<ContentBuilder.World> built = new(static () =>
    {
        var world = WorldBuilder.Build();
        // What is delivered with the application, servers read, too.
        Folders.BuiltIn = world.BuiltIn;
        return world;
    });
    private static readonly Lazy<ServerTables> tables = new(static () => new ServerTables(TablesOf(Built)));

    private static readonly Lazy<WorldTables> rows = new(static () => new WorldTables());

    public static ContentBuilder.World Built => built.Value;

    public static ServerTables Tables => tables.Value;

    /// <summary>What the tables were made of.</summary>
    public static WorldTables Rows => rows.Value;

    /// <summary>The same tables, one of them with a row that only a test needs, in place of the one that has its id.</summary>
    public static ServerTables TablesWith(string table, Dictionary<string, object?> row) =>
        new(TablesOf(Built), world => new RowBeside(world, TableCatalog.Find(table)!, row));

    private static string TablesOf(ContentBuilder.World world) => Path.Combine(world.Served, "TableBundles");

    private sealed class RowBeside(ILogicDataReader world, TableInfo table, Dictionary<string, object?> row) : ILogicDataReader
    {
        public byte[]? ReadBinary(string name, string extension) => Path.GetFileName(name) == table.Root.Name
            ? TableFile.Write(table, Rows[table.Name]
                .Where(known => !row.TryGetValue("Id", out var id) || !known.TryGetValue("Id", out var other) || $"{id}" != $"{other}")
                .Append<IReadOnlyDictionary<string, object?>>(row))
            : world.ReadBinary(name, extension);

        public string ReadText(string name, string extension) => world.ReadText(name, extension);

        public void BuildCache() => world.BuildCache();

        public void ClearCache() => world.ClearCache();
    }
}
