using Zorv.ContentBuilder;

namespace Zorv.LocalServer.Tests;

/// <summary>Built once for all tests, as the tables are read once: servers only read them.</summary>
internal static class SampleWorld
{
    private static readonly Lazy<ContentBuilder.World> built = new(static () => WorldBuilder.Build());
    private static readonly Lazy<ServerTables> tables = new(static () => new ServerTables(TablesOf(Built)));

    public static ContentBuilder.World Built => built.Value;

    public static ServerTables Tables => tables.Value;

    private static string TablesOf(ContentBuilder.World world) => Path.Combine(world.Served, "TableBundles");
}
