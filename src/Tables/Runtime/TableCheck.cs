/*
 * Checks the offsets, sizes and counts in a table file against its length, using the field list of
 * a TableInfo. Find starts from the reference at position 0 and either checks a single record or
 * goes through the list of rows. IsTable and IsReference call each other to descend into nested
 * tables, while Follow, Vector and Layout test a position before anything is read from it. The
 * result is a short message about the first problem, or null.
 */
using System.Buffers.Binary;

namespace Zorv.Tables;

/// <summary>
/// Follows every reference of a table file once, so that a damaged file fails when it is loaded and not when a row is read.
/// </summary>
public ref struct TableCheck
{
    private readonly ReadOnlySpan<byte> bytes;
    // Rows of one table share their layout: what was checked last mostly holds for the next row too.
    private int checkedLayout;
    /// <summary>
    /// Together with the layout position and the table size this decides whether the plain fields
    /// can be skipped; null at the start, so the first table is checked in full.
    /// </summary>
    private FieldInfo[]? checkedFields;
    private int checkedSize;

    private TableCheck(ReadOnlySpan<byte> bytes) => this.bytes = bytes;

    /// <summary>What is wrong with the file, or null.</summary>
    public static string? Find(ReadOnlySpan<byte> bytes, TableInfo table)
    {
        var check = new TableCheck(bytes);
        if (!check.Follow(0, out var root))
            return "its start leads nowhere";
        // For a record, the root itself carries the fields.
        if (table.IsRecord)
            return check.IsTable(root, table.Fields) ? null : "its record is broken";
        if (!check.Layout(root, out var vtable, out var layoutSize, out _))
            return "its root is broken";
        // The list of rows is the root's first field, with its offset at vtable + 4. A layout of 4
        // bytes has no fields, and a missing list counts as an empty table.
        var list = layoutSize > 4 ? check.Short(vtable + 4) : 0;
        if (list == 0)
            return null;
        if (!check.Vector(root + list, 4, out var first, out var count))
            return "its list of rows is broken";
        for (var i = 0; i < count; i++)
            if (!check.Follow(first + i * 4, out var row) || !check.IsTable(row, table.Fields))
                return $"row {i} is broken";
        return null;
    }

    private readonly int Int(int at) => BinaryPrimitives.ReadInt32LittleEndian(bytes[at..]);

    private readonly int Short(int at) => BinaryPrimitives.ReadUInt16LittleEndian(bytes[at..]);

    /// <summary>
    /// Takes long values so that sums of large ints from the file do not wrap round and pass.
    /// </summary>
    private readonly bool Holds(long at, long size) => at >= 0 && at + size <= bytes.Length;

    /// <summary>The place that a reference leads to; there is room for a number there.</summary>
    private readonly bool Follow(int at, out int target)
    {
        target = 0;
        // The reference must lie within the bytes before it is read; its target is relative to its
        // own position.
        if (!Holds(at, 4) || !Holds((long)at + Int(at), 4))
            return false;
        target = at + Int(at);
        // An offset of 0 would lead back to the reference itself.
        return target != at;
    }

    private readonly bool Vector(int at, int width, out int first, out int count)
    {
        first = 0;
        count = 0;
        if (!Follow(at, out var start))
            return false;
        first = start + 4;
        count = Int(start);
        // The product needs long: a count of 0x40000000 times 4 would wrap to 0 as an int and seem
        // to fit.
        return count >= 0 && Holds(first, (long)count * width);
    }

    private readonly bool Layout(int table, out int vtable, out int layoutSize, out int size)
    {
        vtable = 0;
        layoutSize = 0;
        size = 0;
        // The layout's distance is subtracted: a table at 100 that stores 20 has its layout at 80.
        // Callers pass a position from Follow, so these four bytes can be read.
        var at = (long)table - Int(table);
        if (!Holds(at, 4))
            return false;
        vtable = (int)at;
        layoutSize = Short(vtable);
        size = Short(vtable + 2);
        return layoutSize >= 4 && Holds(vtable, layoutSize) && Holds(table, size);
    }

    private bool IsTable(int table, FieldInfo[] fields)
    {
        if (!Layout(table, out var vtable, out var layoutSize, out var size))
            return false;
        // Plain fields depend only on these three values, so they need no second look. References
        // are relative to their own row and are followed each time.
        var isKnown = vtable == checkedLayout && fields == checkedFields && size == checkedSize;
        // Slots start after the two sizes. A layout of 8 bytes has slots at 4 and 6, so later
        // fields are absent and pass unchecked.
        for (var (i, slot) = (0, 4); i < fields.Length && slot < layoutSize; i++, slot += 2)
        {
            var field = fields[i];
            var isReference = field.IsVector || field.Kind is FieldKind.String or FieldKind.Table;
            if (isKnown && !isReference)
                continue;
            var offset = Short(vtable + slot);
            if (offset == 0)
                continue;
            // The value must end within the table: with a size of 12, an Int at offset 8 fits and
            // a Long there does not.
            if (offset + (isReference ? 4 : WidthOf(field.Kind)) > size || isReference && !IsReference(table + offset, field))
                return false;
        }
        // Stored after the loop because nested tables overwrite these fields; this way the next
        // row is compared with its sibling.
        checkedLayout = vtable;
        checkedFields = fields;
        checkedSize = size;
        return true;
    }

    private bool IsReference(int at, FieldInfo field)
    {
        // A string is checked as a vector of single bytes.
        if (!field.IsVector)
            return field.Kind == FieldKind.Table ? Follow(at, out var table) && IsTable(table, field.Fields) : Vector(at, 1, out _, out _);
        if (!Vector(at, WidthOf(field.Kind), out var first, out var count))
            return false;
        // Plain elements are done once their range fits; strings and tables are references that
        // must each be followed.
        if (field.Kind is FieldKind.String or FieldKind.Table)
            for (var j = 0; j < count; j++)
                if (field.Kind == FieldKind.String ? !Vector(first + j * 4, 1, out _, out _) : !Follow(first + j * 4, out var table)
                    || !IsTable(table, field.Fields))
                    return false;
        return true;
    }

    /// <summary>
    /// The default of 4 also covers strings and tables, which take up a reference inside a vector.
    /// </summary>
    private static int WidthOf(FieldKind kind) => kind switch { FieldKind.Long => 8, FieldKind.Bool or FieldKind.Byte => 1, _ => 4 };
}
