/*
 * Reads fields straight from the bytes of a FlatBuffers file without unpacking the rows. A
 * TableView is an array and the position of one row: Find looks a field up in that row's vtable,
 * Follow goes from a stored offset to a text, vector or inner row, and the typed readers combine
 * the two. The overloads with a FieldKey read the same stored value and then decipher it. A place
 * of 0 means absent, so lookups chain without further checks.
 */
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;
using Google.FlatBuffers;
using Zorv.Data;

namespace Zorv.Tables;

/// <summary>A place in a table file. Rows are read where they lie, field by field, through the table's own offsets.</summary>
public readonly struct TableView(byte[] bytes, int position)
{
    private readonly byte[]? bytes = bytes;
    private readonly int position = position;

    public bool IsEmpty => bytes == null;

    public ByteBuffer ByteBuffer => new(bytes ?? []);

    /// <summary>
    /// Hands out the buffer's own array, not a copy. The file starts with the root's offset,
    /// counted from where it stands, hence Position is added to what is read there.
    /// </summary>
    public static (byte[] Bytes, int Position) Root(ByteBuffer buffer) =>
        (buffer.ToArraySegment(0, buffer.Length).Array!, buffer.Position + buffer.GetInt(buffer.Position));

    /// <summary>Where the field lies, or 0 when the row has none.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private int Find(int slot)
    {
        if (bytes == null)
            return 0;
        // A row begins with the distance back to its vtable, whose first two bytes give its size.
        // slot is a byte offset into it, 4 for the first field and 2 more for each next one. A
        // vtable of 8 bytes covers slots 4 and 6, so slot 8 reads as absent.
        var vtable = position - ReadInt(bytes, position);
        return slot < ReadShort(bytes, vtable) && ReadShort(bytes, vtable + slot) is var offset and not 0 ? position + offset : 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ushort ReadShort(byte[] bytes, int at) => BinaryPrimitives.ReadUInt16LittleEndian(bytes.AsSpan(at, 2));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static int ReadInt(byte[] bytes, int at) => BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(at, 4));

    public long Long(int slot) => Find(slot) is var at and not 0 ? BinaryPrimitives.ReadInt64LittleEndian(bytes.AsSpan(at, 8)) : 0;

    public int Int(int slot) => Find(slot) is var at and not 0 ? ReadInt(bytes!, at) : 0;

    public uint UInt(int slot) => (uint)Int(slot);

    public float Float(int slot) => BitConverter.Int32BitsToSingle(Int(slot));

    public bool Bool(int slot) => Find(slot) is var at and not 0 && bytes![at] != 0;

    public string? Text(int slot) => Follow(Find(slot)) is var at and not 0 ? ReadText(at) : null;

    // A field that is absent reads as 0 and is deciphered all the same: writers must write zeros.

    public long Long(int slot, FieldKey key) => Long(slot) ^ key.Long;

    /// <summary>
    /// With a key of 5, a stored 6 gives 3 and an absent field gives 5.
    /// </summary>
    public int Int(int slot, FieldKey key) => Int(slot) ^ key.Int;

    public uint UInt(int slot, FieldKey key) => (uint)(Int(slot) ^ key.Int);

    public float Float(int slot, FieldKey key) => key.Decode(Float(slot));

    /// <summary>
    /// Gives an empty text for an absent field, where the overload without a key gives null.
    /// </summary>
    public string Text(int slot, FieldKey key) => Follow(Find(slot)) is var at and not 0 ? key.Decode(TextBytes(at)) : "";

    // Vectors.

    private int Follow(int at) => at == 0 ? 0 : at + ReadInt(bytes!, at);

    /// <summary>
    /// A vector starts with its count, so an absent one and an empty one both give 0.
    /// </summary>
    public int Length(int slot) => Follow(Find(slot)) is var at and not 0 ? ReadInt(bytes!, at) : 0;

    /// <summary>
    /// Skips the 4 bytes of the count: element 2 of a vector of 4-byte values at 200 lies at 200 +
    /// 4 + 8 = 212. j isn't compared with the count, so callers must keep it from 0 to below
    /// Length.
    /// </summary>
    private int Element(int slot, int j, int width) => Follow(Find(slot)) is var at and not 0 ? at + 4 + j * width : 0;

    public long LongAt(int slot, int j) =>
        Element(slot, j, 8) is var at and not 0 ? BinaryPrimitives.ReadInt64LittleEndian(bytes.AsSpan(at, 8)) : 0;

    public int IntAt(int slot, int j) => Element(slot, j, 4) is var at and not 0 ? ReadInt(bytes!, at) : 0;

    public uint UIntAt(int slot, int j) => (uint)IntAt(slot, j);

    public float FloatAt(int slot, int j) => BitConverter.Int32BitsToSingle(IntAt(slot, j));

    public bool BoolAt(int slot, int j) => Element(slot, j, 1) is var at and not 0 && bytes![at] != 0;

    public sbyte SByteAt(int slot, int j) => Element(slot, j, 1) is var at and not 0 ? (sbyte)bytes![at] : (sbyte)0;

    /// <summary>
    /// The element holds an offset counted from its own place, so it is found first and then
    /// followed.
    /// </summary>
    public string? TextAt(int slot, int j) => Follow(Element(slot, j, 4)) is var at and not 0 ? ReadText(at) : null;

    public long LongAt(int slot, int j, FieldKey key) => LongAt(slot, j) ^ key.Long;

    public int IntAt(int slot, int j, FieldKey key) => IntAt(slot, j) ^ key.Int;

    public uint UIntAt(int slot, int j, FieldKey key) => (uint)(IntAt(slot, j) ^ key.Int);

    public float FloatAt(int slot, int j, FieldKey key) => key.Decode(FloatAt(slot, j));

    public string TextAt(int slot, int j, FieldKey key) => Follow(Element(slot, j, 4)) is var at and not 0 ? key.Decode(TextBytes(at)) : "";

    public TRow? TableAt<TRow>(int slot, int j) where TRow : struct, IRow<TRow> =>
        Follow(Element(slot, j, 4)) is var at and not 0 ? TRow.At(bytes!, at) : default(TRow?);

    public TRow? Table<TRow>(int slot) where TRow : struct, IRow<TRow> =>
        Follow(Find(slot)) is var at and not 0 ? TRow.At(bytes!, at) : default(TRow?);

    /// <summary>The stored bytes of a text or a vector from its first element on, as many as it has elements.</summary>
    public ArraySegment<byte>? Bytes(int slot) =>
        Follow(Find(slot)) is var at and not 0 ? new ArraySegment<byte>(bytes!, at + 4, ReadInt(bytes!, at)) : default(ArraySegment<byte>?);

    /// <summary>
    /// A text is laid out like a vector: its length in bytes, not characters, and then the UTF-8
    /// bytes, which are read in place.
    /// </summary>
    private ReadOnlySpan<byte> TextBytes(int at) => bytes.AsSpan(at + 4, ReadInt(bytes!, at));

    private string ReadText(int at) => Encoding.UTF8.GetString(TextBytes(at));
}

/// <summary>
/// The static At lets generic code such as TableView.Table make a row from an array and a position.
/// As TRow is a struct, TRow? is a Nullable and a missing row is null.
/// </summary>
public interface IRow<TRow> where TRow : struct, IRow<TRow>
{
    public static abstract TRow At(byte[] bytes, int position);
    public bool IsEmpty { get; }
}

/// <summary>What every table gives: its rows by index. An empty root has none.</summary>
public interface ITable<TRow>
{
    public int Length { get; }
    public TRow this[int index] { get; }
}

/// <summary>What the registry holds: the whole file of a table.</summary>
public interface ITableRoot
{
    public ByteBuffer ByteBuffer { get; }
}
