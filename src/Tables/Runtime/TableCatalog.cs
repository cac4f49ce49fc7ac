namespace Zorv.Tables;

public enum FieldKind
{
    Long,
    Int,
    Uint,
    Float,
    Bool,
    Byte,
    String,
    Enum,
    Table,
}

public sealed record FieldInfo(string Name, FieldKind Kind, bool IsVector, Type? Enumeration);

public sealed class TableInfo(string name, Type root, bool isKeyed, bool isRegistered, Func<FieldInfo[]> fields)
{
    private FieldInfo[]? all;

    public string Name { get; } = name;

    public Type Root { get; } = root;

    public bool IsKeyed { get; } = isKeyed;

    public bool IsRegistered { get; } = isRegistered;

    public FieldInfo[] Fields => all ??= fields();

    /// Without folder, as the table archive names it.
    public string FileName => Root.Name.ToLowerInvariant() + ".bytes";
}

public static partial class TableCatalog
{
    public static IReadOnlyList<TableInfo> All => _all;

    public static TableInfo? Find(string name) => Array.Find(_all, table => table.Name == name);
}
