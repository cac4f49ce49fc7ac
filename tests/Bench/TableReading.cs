/*
 * Measures how much longer the generated readers take over enciphered skill rows than direct
 * FlatBuffers calls take over the same rows in the clear. Run builds one set of rows, writes it
 * twice and hands pairs of readers to InTurn, which demands equal sums before it times them. The
 * overloads of Numbers and Texts are the two sides of each pair, so a field added to one must be
 * added to the other. Run is an iterator: nothing is built or timed until its lines are asked for.
 */
using System.Diagnostics;
using Google.FlatBuffers;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.Bench;

/// <summary>The generated readers on enciphered rows beside the stock FlatBuffers calls on the same rows in the clear.</summary>
internal static class TableReading
{
    private const int Rows = 100_000, NumbersPerRow = 10;

    public static IEnumerable<string> Run()
    {
        var table = TableCatalog.Find("Skill")!;
        // With i up to 99,999 the product i * 7919 ends at 791,892,081, which fits a uint, and
        // GroupId keeps to five digits, so each text has 22 + 5 = 27 letters.
        var rows = Enumerable.Range(0, Rows).Select(i => new Dictionary<string, object?>
        {
            ["Id"] = 10_000L + i,
            ["LocalizeSkillId"] = (uint)i * 7919,
            ["Level"] = i % 10,
            ["SkillCost"] = i % 7,
            ["ExtraSkillCost"] = i % 3,
            ["EnemySkillCost"] = 4,
            ["EnemyStartCoolTime"] = i % 90,
            ["StartCoolTime"] = i,
            ["CoolTime"] = i * 3,
            ["NPCSkillCost"] = 5,
            ["GroupId"] = $"Skill_Of_Some_Student_{i:00000}",
        }).ToArray();
        // Same name, root and fields as the catalog's table but with all three flags off, so that
        // the bare ByteBuffer readers below can follow the bytes.
        var plain = new TableInfo(table.Name, table.Root, false, false, false, () => table.Fields, table.Open);
        var enciphered = DataManager.ParseFlatData<SkillExcelTable>(TableFile.Build(table, rows));
        var clear = new ByteBuffer(TableFile.Build(plain, rows));

        var (ours, stock) = InTurn(() => Numbers(enciphered), () => Numbers(clear));
        yield return Line($"{Rows * NumbersPerRow:N0} numbers", ours, stock);
        (ours, stock) = InTurn(() => Texts(enciphered), () => Texts(clear));
        yield return Line($"{Rows:N0} texts of 27 letters", ours, stock);
    }

    private static string Line(string what, double ours, double stock) =>
        $"{what}: {ours:0.0} ms enciphered, {stock:0.0} ms with the plain runtime in the clear, {ours / stock:0.00} times (goal: 2)";

    /// <summary>Both in turn, so that neither has the quieter machine. At their best: the runtime needs some thirty turns.</summary>
    private static (double, double) InTurn(Func<long> first, Func<long> second)
    {
        // Besides comparing the sums, this runs both readers once before any timing starts.
        if (first() != second())
            throw new InvalidDataException("The two readers disagree.");
        var times = Enumerable.Range(0, 60).Select(_ => (First: Time(first), Second: Time(second))).ToArray();
        // Each minimum is taken by itself, so the two best times may come from different turns.
        return (times.Min(static pair => pair.First), times.Min(static pair => pair.Second));
    }

    private static double Time(Func<long> work)
    {
        var start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static long Numbers(SkillExcelTable table)
    {
        var sum = 0L;
        for (var i = 0; i < table.DataListLength; i++)
        {
            var row = table.DataList(i)!.Value;
            sum += row.Id + row.LocalizeSkillId + row.Level + row.SkillCost + row.ExtraSkillCost + row.EnemySkillCost
                + row.EnemyStartCoolTime + row.StartCoolTime + row.CoolTime + row.NPCSkillCost;
        }
        return sum;
    }

    private static long Texts(SkillExcelTable table)
    {
        var sum = 0L;
        for (var i = 0; i < table.DataListLength; i++)
            sum += table.DataList(i)!.Value.GroupId.Length;
        return sum;
    }

    // What the stock compiler writes for a schema.

    private static long Numbers(ByteBuffer bytes)
    {
        var sum = 0L;
        // The first four bytes of the buffer hold the position of the root table.
        var root = new Table(bytes.GetInt(0), bytes);
        var count = root.__vector_len(root.__offset(4));
        for (var i = 0; i < count; i++)
        {
            // A vector of tables holds four-byte relative offsets: element i lies i * 4 bytes past
            // the vector's start, and __indirect follows it to the row.
            var row = new Table(root.__indirect(root.__vector(root.__offset(4)) + i * 4), bytes);
            // Slots count 4, 6, 8 and so on by field. The cast to uint keeps a value above
            // int.MaxValue from being added as a negative number.
            sum += Long(row, 4) + (uint)Int(row, 6) + Int(row, 10) + Int(row, 12) + Int(row, 14) + Int(row, 16) + Int(row, 30)
                + Int(row, 26) + Int(row, 28) + Int(row, 20);
        }
        return sum;
    }

    private static long Texts(ByteBuffer bytes)
    {
        var sum = 0L;
        var root = new Table(bytes.GetInt(0), bytes);
        var count = root.__vector_len(root.__offset(4));
        for (var i = 0; i < count; i++)
        {
            var row = new Table(root.__indirect(root.__vector(root.__offset(4)) + i * 4), bytes);
            var at = row.__offset(8);
            sum += at != 0 ? row.__string(at + row.bb_pos).Length : 0;
        }
        return sum;
    }

    /// <summary>
    /// __offset gives 0 for a field that the row doesn't store, which then reads as 0. Otherwise
    /// the offset counts from the row's start, hence bb_pos.
    /// </summary>
    private static long Long(Table row, int slot) => row.__offset(slot) is var at and not 0 ? row.bb.GetLong(at + row.bb_pos) : 0;

    private static int Int(Table row, int slot) => row.__offset(slot) is var at and not 0 ? row.bb.GetInt(at + row.bb_pos) : 0;
}
