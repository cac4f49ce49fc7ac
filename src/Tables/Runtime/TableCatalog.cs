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

public sealed class FieldInfo(string name, FieldKind kind, bool isVector, Type? enumeration, Func<FieldInfo[]>? fields)
{
    private FieldInfo[]? all;

    public string Name { get; } = name;

    public FieldKind Kind { get; } = kind;

    public bool IsVector { get; } = isVector;

    public Type? Enumeration { get; } = enumeration;

    /// Of a table inside the row.
    public FieldInfo[] Fields => all ??= fields?.Invoke() ?? [];
}

/// A kind of table file and the fields of its rows, for tools that write them.
public sealed class TableInfo(string name, Type root, bool isKeyed, bool isRegistered, bool isRecord, Func<FieldInfo[]> fields)
{
    private FieldInfo[]? all;

    public string Name { get; } = name;

    public Type Root { get; } = root;

    public bool IsKeyed { get; } = isKeyed;

    /// The client's registry loads it.
    public bool IsRegistered { get; } = isRegistered;

    /// The file holds one record instead of rows.
    public bool IsRecord { get; } = isRecord;

    public FieldInfo[] Fields => all ??= fields();

    /// Without folder, as the table archive names it.
    public string FileName => Root.Name.ToLowerInvariant() + ".bytes";
}

public static partial class TableCatalog
{
    private static readonly Lazy<Dictionary<string, TableInfo>> byName = new(() => All.ToDictionary(table => table.Name));

    public static IReadOnlyList<TableInfo> All => _all;

    public static TableInfo? Find(string name) => byName.Value.GetValueOrDefault(name);
}
