/*
 * Yields rows by index, each read only when the enumeration reaches it.
 */
namespace Zorv.Tables;

public static class RowExtensions
{
    public static IEnumerable<TRow> Rows<TRow>(this ITable<TRow> table)
    {
        for (var i = 0; i < table.Length; i++)
            yield return table[i];
    }
}
