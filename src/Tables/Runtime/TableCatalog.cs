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

    /// <summary>Of a table inside the row.</summary>
    public FieldInfo[] Fields => all ??= fields?.Invoke() ?? [];
}

/// <summary>A kind of table file and the fields of its rows, for tools that write them.</summary>
public sealed class TableInfo(string name, Type root, bool isKeyed, bool isRegistered, bool isRecord, Func<FieldInfo[]> fields,
    Func<byte[], int, object> open)
{
    private FieldInfo[]? all;

    public string Name { get; } = name;

    public Type Root { get; } = root;

    public bool IsKeyed { get; } = isKeyed;

    /// <summary>The client's registry loads it.</summary>
    public bool IsRegistered { get; } = isRegistered;

    /// <summary>The file holds one record instead of rows.</summary>
    public bool IsRecord { get; } = isRecord;

    public FieldInfo[] Fields => all ??= fields();

    /// <summary>The root in a file's bytes, at the position that they begin with.</summary>
    public Func<byte[], int, object> Open { get; } = open;

    /// <summary>Without folder, as the table archive names it.</summary>
    public string FileName => Root.Name.ToLowerInvariant() + ".bytes";
}

public static partial class TableCatalog
{
    private static readonly Lazy<Dictionary<string, TableInfo>> byName = new(() => All.ToDictionary(table => table.Name));
    private static readonly Lazy<Dictionary<Type, TableInfo>> byRoot = new(() => All.ToDictionary(table => table.Root));

    public static IReadOnlyList<TableInfo> All => _all;

    public static TableInfo? Find(string name) => byName.Value.GetValueOrDefault(name);

    public static TableInfo? Find(Type root) => byRoot.Value.GetValueOrDefault(root);
}
