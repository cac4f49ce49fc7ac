/*
 * Writes the C# source of the tables as text: for each row a struct that reads through a
 * TableView, a root that holds the list of rows, and the static methods that build both.
 * Interfaces adds what twin tables share, and Catalog the list of tables with their fields. Write,
 * Interfaces and Catalog each start a new text in the field code, to which Line and the private
 * methods append, so calls on one writer must not overlap. Reader and builder take their positions
 * from the same Field, which keeps written and read data in step.
 */
using System.Text;

namespace Zorv.Tables.Generator;

/// <summary>The code of one table: its row, its root, and the builder half of both.</summary>
internal sealed class TableWriter(List<Table> tables, List<Enumeration> enumerations)
{
    private const string Here = "global::Zorv.Tables.";
    private readonly HashSet<string> enums = [.. enumerations.Select(e => e.Name)];
    private StringBuilder code = new();

    public string Write(Table table)
    {
        code = new StringBuilder();
        Row(table);
        if (table.IsRow)
            Root(table);
        return code.ToString();
    }

    private void Line(string text) => code.Append(text).Append('\n');

    private static string Raw(Field field) => "@" + char.ToLowerInvariant(field.Name[0]) + field.Name.Substring(1);

    /// <summary>
    /// Whatever is neither an enum nor one of these words counts as a table, so all enumerations
    /// have to be read before a writer is made.
    /// </summary>
    private bool IsTable(Field field) =>
        !enums.Contains(field.Type) && field.Type is not ("long" or "int" or "uint" or "float" or "bool" or "string" or "byte");

    /// <summary>The reader's name for a kind, and the C# type that comes out.</summary>
    private (string Reader, string Type, string Cast) Kind(Field field) => field.Type switch
    {
        "long" => ("Long", "long", ""),
        "int" => ("Int", "int", ""),
        "uint" => ("UInt", "uint", ""),
        "float" => ("Float", "float", ""),
        "bool" => ("Bool", "bool", ""),
        "byte" => ("SByte", "sbyte", ""),
        "string" => ("Text", "string", ""),
        _ => ("Int", Here + field.Type, $"({Here}{field.Type})"),
    };

    private void Row(Table table)
    {
        var name = table.Name;
        var interfaces = new List<string> { $"IRow<{name}>" };
        // The value names an interface that Interfaces writes from all the tables that carry it.
        if (table.Attributes.TryGetValue("implements", out var twin))
            interfaces.Add(twin);
        if (table.IsFileRoot)
            interfaces.Add("ITableRoot");
        // Only a file with a DataList can be walked as a table; one that is a single record has no
        // rows to offer.
        if (table.IsFileRoot && table.Fields.FirstOrDefault(f => f.Name == "DataList") is Field list)
            interfaces.Add($"ITable<{list.Type}>");
        Line($"public readonly struct {name} : {string.Join(", ", interfaces)}\n{{");
        Line("    private readonly TableView _view;");
        Line($"    public {name}(byte[] bytes, int position) => _view = new TableView(bytes, position);");
        Line($"    static {name} IRow<{name}>.At(byte[] bytes, int position) => new(bytes, position);");
        Line("    public bool IsEmpty => _view.IsEmpty;");
        Line("    public ByteBuffer ByteBuffer => _view.ByteBuffer;");
        Line($"    public static {name} GetRootAs{name}(ByteBuffer _bb) {{ var (bytes, position) = TableView.Root(_bb); return new(bytes, position); }}");
        if (!table.IsPlain)
        {
            // Static, so one key serves every value of the struct, and has to be set before the
            // first keyed field is read. The setter turns the bytes into a FieldKey once.
            Line("    private static FieldKey _key = FieldKey.None;");
            Line("    public static byte[]? TableKey { get => _key.Bytes; set => _key = FieldKey.Of(value); }");
        }
        if (table.IsFileRoot)
        {
            if (table.Fields.FirstOrDefault(f => f.Name == "DataList") is Field rows)
            {
                Line($"    int ITable<{rows.Type}>.Length => DataListLength;");
                // Where DataList gives null, the caller gets an empty struct and no exception.
                Line($"    {rows.Type} ITable<{rows.Type}>.this[int index] => DataList(index).GetValueOrDefault();");
                Rows(rows.Type);
            }
        }
        foreach (var field in table.Fields)
            Reader(table, field);
        Builder(table);
        // Other rows are never the root of a buffer; for them Root writes these methods on the
        // table struct.
        if (table.IsFileRoot)
            Finish(name);
        Line("}\n");
    }

    /// <summary>The same for any table would have no machine code before the game runs.</summary>
    private void Rows(string row) =>
        Line($"    public IEnumerable<{row}> Rows() {{ for (int i = 0, all = DataListLength; i < all; i++) yield return DataList(i).GetValueOrDefault(); }}");

    private void Finish(string name)
    {
        Line($"    public static void Finish{name}Buffer(FlatBufferBuilder builder, Offset<{name}> offset) => builder.Finish(offset.Value);");
        Line($"    public static void FinishSizePrefixed{name}Buffer(FlatBufferBuilder builder, Offset<{name}> offset) => builder.FinishSizePrefixed(offset.Value);");
    }

    private void Reader(Table table, Field field)
    {
        var slot = field.Slot;
        // The ampersand has to go first. The other way round, "a<b" would become "a&lt;b" and then
        // "a&amp;lt;b".
        if (field.Comment.Length > 0)
            Line($"    /// {field.Comment.Replace("&", "&amp;").Replace("<", "&lt;")}");
        // A nested table is handed out as a struct of its own. It needs neither key nor raw twin
        // here, since its own fields have them.
        if (IsTable(field))
        {
            if (field.IsVector)
            {
                Line($"    public {field.Type}? {field.Name}(int j) => _view.TableAt<{field.Type}>({slot}, j);");
                Line($"    public int {field.Name}Length => _view.Length({slot});");
                Line($"    public {field.Type}[] Get{field.Name}Array() {{ var items = new {field.Type}[_view.Length({slot})]; "
                    + $"for (var j = 0; j < items.Length; j++) items[j] = {field.Name}(j)!.Value; return items; }}");
            }
            else
            {
                Line($"    public {field.Type}? {field.Name} => _view.Table<{field.Type}>({slot});");
            }
            return;
        }
        var (reader, type, cast) = Kind(field);
        // In a keyed table each field is written twice: under its own name it is read with _key,
        // and under the raw name without. Bools and bytes take no key, so both of theirs read
        // alike.
        var keyed = !table.IsPlain && field.Type is not ("bool" or "byte");
        var key = keyed ? ", _key" : "";
        // A raw string may come out as null, and its type says so.
        var rawType = field.Type == "string" ? "string?" : type;
        var raw = Raw(field);
        // Plain tables give an empty text for a missing one; keyed ones leave that to the reader
        // that takes the key.
        var suffix = table.IsPlain && field.Type == "string" ? " ?? \"\"" : "";
        if (field.IsVector)
        {
            Line($"    public {type} {field.Name}(int j) => {cast}_view.{reader}At({slot}, j{key}){suffix};");
            if (!table.IsPlain && raw != "@" + field.Name)
                Line($"    public {rawType} {raw}(int j) => {cast}_view.{reader}At({slot}, j);");
            Line($"    public int {field.Name}Length => _view.Length({slot});");
            Line($"    public {type}[] Get{field.Name}Array() {{ var items = new {type}[_view.Length({slot})]; "
                + $"for (var j = 0; j < items.Length; j++) items[j] = {field.Name}(j); return items; }}");
            // A vector of strings holds offsets and not the texts themselves, so its bytes are not
            // offered.
            if (field.Type != "string")
                Line($"    public System.ArraySegment<byte>? Get{field.Name}Bytes() => _view.Bytes({slot});");
            return;
        }
        // An enum Kind in slot 6 of a keyed table is read as Int(6, _key) and cast to its type,
        // since Kind maps enums to the Int reader.
        Line($"    public {type} {field.Name} => {cast}_view.{reader}({slot}{key}){suffix};");
        if (!table.IsPlain && raw != "@" + field.Name)
            Line($"    public {rawType} {raw} => {cast}_view.{reader}({slot});");
        if (field.Type == "string")
            Line($"    public System.ArraySegment<byte>? Get{field.Name}Bytes() => _view.Bytes({slot});");
    }

    /// <summary>
    /// What FlatBuffers stores elsewhere and points to with an offset of four bytes. Such a thing
    /// has to be finished before the table that refers to it is started.
    /// </summary>
    private bool IsReference(Field field) => field.IsVector || field.Type == "string" || IsTable(field);

    /// <summary>
    /// The size in bytes; enums fall under the last case, as they are read and written as int.
    /// </summary>
    private int Width(Field field) => field.Type switch
    {
        "long" => 8,
        "bool" or "byte" => 1,
        _ => 4,
    };

    private void Builder(Table table)
    {
        var name = table.Name;
        // The count covers the whole schema table, for each field's index has to lie below it.
        Line($"    public static void Start{name}(FlatBufferBuilder builder) => builder.StartTable({table.Fields.Count});");
        Line($"    public static Offset<{name}> End{name}(FlatBufferBuilder builder) => new(builder.EndTable());");
        foreach (var field in table.Fields)
            Adder(field);
        // Such a table is still built by calling Start, the Add methods and End.
        if (table.Attributes.ContainsKey("nocreate"))
            return;
        // Parameters keep the schema's order, while the calls below are sorted. Id:int, Time:long,
        // Count:int and On:bool are passed in that order but added as Time, Count, Id, On.
        var arguments = string.Concat(table.Fields.Select(f => $", {ArgumentType(f)} {ArgumentName(f)}"));
        Line($"    public static Offset<{name}> Create{name}(FlatBufferBuilder builder{arguments})\n    {{");
        Line($"        Start{name}(builder);");
        // Widest first, so that nothing needs padding; within a width from the last field to the first.
        foreach (var field in table.Fields.OrderByDescending(f => IsReference(f) ? 4 : Width(f)).ThenByDescending(f => f.Slot))
            Line($"        Add{field.Name}(builder, {ArgumentName(field)});");
        Line($"        return End{name}(builder);\n    }}");
    }

    /// <summary>
    /// The ending tells the caller that an offset is wanted and not the value. It is used for
    /// parameter and call alike, so both have to come from here.
    /// </summary>
    private string ArgumentName(Field field) => "@" + field.Name + (IsReference(field) ? "Offset" : "");

    private string ArgumentType(Field field) => field.IsVector ? "VectorOffset"
        : field.Type == "string" ? "StringOffset"
        : IsTable(field) ? $"Offset<{field.Type}>"
        : Kind(field).Type;

    private void Adder(Field field)
    {
        var argument = ArgumentName(field);
        // The last argument is the default, and FlatBuffers leaves out a value that equals it. The
        // third field has index 2 here and slot 8 in the reader. The cast to int is there for
        // enums.
        var add = IsReference(field) ? $"AddOffset({field.Index}, {argument}.Value, 0)"
            : field.Type switch
            {
                "long" => $"AddLong({field.Index}, {argument}, 0)",
                "uint" => $"AddUint({field.Index}, {argument}, 0)",
                "float" => $"AddFloat({field.Index}, {argument}, 0)",
                "bool" => $"AddBool({field.Index}, {argument}, false)",
                _ => $"AddInt({field.Index}, (int){argument}, 0)",
            };
        Line($"    public static void Add{field.Name}(FlatBufferBuilder builder, {ArgumentType(field)} {argument}) => builder.{add};");
        if (!field.IsVector)
            return;
        var reference = field.Type == "string" || IsTable(field);
        var element = field.Type == "string" ? "StringOffset" : IsTable(field) ? $"Offset<{field.Type}>" : Kind(field).Type;
        // Used both as the size of an element and as its alignment, so longs start on a multiple
        // of eight.
        var width = reference ? 4 : Width(field);
        var push = reference ? "AddOffset(data[i].Value)" : field.Type switch
        {
            "long" => "AddLong(data[i])",
            "uint" => "AddUint(data[i])",
            "float" => "AddFloat(data[i])",
            "bool" => "AddBool(data[i])",
            "byte" => "AddSbyte(data[i])",
            _ => "AddInt((int)data[i])",
        };
        Line($"    public static void Start{field.Name}Vector(FlatBufferBuilder builder, int numElems) => builder.StartVector({width}, numElems, {width});");
        // The builder fills its buffer from the end towards the start. Pushing the last element
        // first is what leaves data[0] in front.
        Line($"    public static VectorOffset Create{field.Name}Vector(FlatBufferBuilder builder, {element}[] data) "
            + $"{{ Start{field.Name}Vector(builder, data.Length); for (var i = data.Length - 1; i >= 0; i--) builder.{push}; "
            + "return builder.EndVector(); }");
    }

    /// <summary>
    /// The root is a table with a single field, the list of rows. That is why slot 4 and index 0
    /// stand here as fixed numbers, and they have to stay a pair.
    /// </summary>
    private void Root(Table table)
    {
        var row = table.Name;
        var name = row + "Table";
        Line($"public readonly struct {name} : ITable<{row}>, ITableRoot\n{{");
        Line("    private readonly TableView _view;");
        Line($"    public {name}(byte[] bytes, int position) => _view = new TableView(bytes, position);");
        // The key is handed on to the row's struct, as it is the row that reads keyed fields.
        if (!table.IsPlain)
            Line($"    public static void InitKey(byte[] key) => {row}.TableKey = key;");
        Line("    public bool IsEmpty => _view.IsEmpty;");
        Line("    public ByteBuffer ByteBuffer => _view.ByteBuffer;");
        Line($"    public static {name} GetRootAs{name}(ByteBuffer _bb) {{ var (bytes, position) = TableView.Root(_bb); return new(bytes, position); }}");
        Line($"    public {row}? DataList(int j) => _view.TableAt<{row}>(4, j);");
        Line("    public int DataListLength => _view.Length(4);");
        Line("    int ITable<" + row + ">.Length => _view.Length(4);");
        // As in a file's own root, an index that yields null gives an empty row.
        Line($"    {row} ITable<{row}>.this[int index] => _view.TableAt<{row}>(4, index).GetValueOrDefault();");
        Rows(row);
        Line($"    public static void Start{name}(FlatBufferBuilder builder) => builder.StartTable(1);");
        Line("    public static void AddDataList(FlatBufferBuilder builder, VectorOffset dataListOffset) => builder.AddOffset(0, dataListOffset.Value, 0);");
        Line($"    public static Offset<{name}> End{name}(FlatBufferBuilder builder) => new(builder.EndTable());");
        Line($"    public static Offset<{name}> Create{name}(FlatBufferBuilder builder, VectorOffset dataListOffset) "
            + $"{{ Start{name}(builder); AddDataList(builder, dataListOffset); return End{name}(builder); }}");
        // Each element is an offset to a row, hence four bytes for size and alignment.
        Line("    public static void StartDataListVector(FlatBufferBuilder builder, int numElems) => builder.StartVector(4, numElems, 4);");
        Line($"    public static VectorOffset CreateDataListVector(FlatBufferBuilder builder, Offset<{row}>[] data) "
            + $"{{ StartDataListVector(builder, data.Length); for (var i = data.Length - 1; i >= 0; i--) builder.AddOffset(data[i].Value); "
            + "return builder.EndVector(); }");
        Finish(name);
        Line("}\n");
    }

    /// <summary>What twin tables have in common, so that one constructor serves them all.</summary>
    public string Interfaces()
    {
        code = new StringBuilder();
        foreach (var twins in tables.Where(t => t.Attributes.ContainsKey("implements")).GroupBy(t => t.Attributes["implements"]))
        {
            Line($"public interface {twins.Key}\n{{");
            // A member is shared only if every twin has it with the same name, type and vector
            // mark. If one has Id:long and Name:string and the other Id:long and Name:int, only Id
            // gets in. The first twin sets the order.
            foreach (var field in twins.First().Fields.Where(f =>
                twins.All(t => t.Fields.Any(o => o.Name == f.Name && o.Type == f.Type && o.IsVector == f.IsVector))))
            {
                var type = Kind(field).Type;
                // These match the members that Reader writes for a vector; if one side changes,
                // the generated structs no longer implement the interface.
                if (field.IsVector)
                    Line($"    {type} {field.Name}(int j);\n    int {field.Name}Length {{ get; }}\n    {type}[] Get{field.Name}Array();");
                else
                    Line($"    {type} {field.Name} {{ get; }}");
            }
            Line("}\n");
        }
        return code.ToString();
    }

    public string Catalog()
    {
        code = new StringBuilder("public static partial class TableCatalog\n{\n    private static readonly TableInfo[] _all =\n    [\n");
        // Tables that only occur inside others have no entry, though their fields are described
        // further down.
        foreach (var table in tables.Where(t => t.IsRow || t.IsFileRoot))
        {
            // For a file, rows is the table that its DataList holds, or null if the file is one
            // record. Such a record is never marked as registered.
            var rows = table.IsFileRoot ? RowsOf(table) : table;
            var root = table.IsFileRoot ? table.Name : table.Name + "Table";
            var registered = !table.Attributes.ContainsKey("unregistered") && rows != null;
            var name = table.IsFileRoot ? table.Name : table.TableName;
            // The key is made from the table's name and set before the root is returned, so that
            // its rows can be read at once. ShopExcel becomes the root ShopExcelTable under the
            // name Shop.
            var key = table.IsPlain ? "" : $"{root}.InitKey(TableEncryptionService.CreateKey(\"{name}\")); ";
            // The three truths say, in turn, whether the table is keyed, whether it is registered,
            // and whether it is a single record.
            Line($"        new(\"{name}\", typeof({root}), {Truth(!table.IsPlain)}, {Truth(registered)}, {Truth(rows == null)}, "
                + $"{(rows ?? table).Name}, static (bytes, at) => {{ {key}return new {root}(bytes, at); }}),");
        }
        Line("    ];\n");
        // All tables, since an entry above or a field may refer to any of them by its method.
        foreach (var table in tables)
        {
            var fields = table.Fields.Select(f =>
            {
                var isEnum = enums.Contains(f.Type);
                // A schema word becomes a member of FieldKind by its first letter: long gives
                // Long, string gives String.
                var kind = isEnum ? "Enum" : char.ToUpperInvariant(f.Type[0]) + f.Type.Substring(1);
                // A nested table is given as the method of that name, without calling it, so
                // tables that contain each other don't run in circles.
                return $"new(\"{f.Name}\", FieldKind.{(IsTable(f) ? "Table" : kind)}, {Truth(f.IsVector)}, "
                    + $"{(isEnum ? $"typeof({Here}{f.Type})" : "null")}, {(IsTable(f) ? f.Type : "null")})";
            });
            Line($"    private static FieldInfo[] {table.Name}() => [{string.Join(", ", fields)}];");
        }
        Line("}");
        return code.ToString();
    }

    private static string Truth(bool value) => value ? "true" : "false";

    /// <summary>The rows of a file that is a list of rows; null for a file that is one record.</summary>
    private Table? RowsOf(Table root) =>
        root.Fields.FirstOrDefault(f => f.Name == "DataList") is Field list ? tables.First(t => t.Name == list.Type) : null;
}
