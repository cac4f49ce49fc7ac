using Xunit.Sdk;

namespace Zorv.LocalServer.Tests;

/// <summary>No way through shops, recipes, boxes, workshop and stages leads back with more than one set out with.</summary>
public sealed class TradeTests
{
    private const double Nothing = 1e-9;
    private const int MostSteps = 20_000;

    [Fact]
    public void No_round_trip_ends_with_more()
    {
        using var _ = SampleWorld.Tables.Use();
        Assert.Equal([], FindGain(Trade.All()));
    }

    /// <summary>Points for gems, a stage for points, and then gems for the coins that it brought.</summary>
    [Fact]
    public void A_price_that_is_too_good_is_found()
    {
        using var _ = SampleWorld.TablesWith("Goods", new()
        {
            ["Id"] = 1L,
            ["ConsumeParcelType"] = new[] { ParcelType.Currency },
            ["ConsumeParcelId"] = new[] { (long)CurrencyTypes.MasterCoin },
            ["ConsumeParcelAmount"] = new[] { 10L },
            ["ParcelType"] = new[] { ParcelType.Currency },
            ["ParcelId"] = new[] { (long)CurrencyTypes.GemBonus },
            ["ParcelAmount"] = new[] { 100L },
        }).Use();
        Assert.Contains("goods 1", FindGain(Trade.All()));
    }

    /// <summary>
    /// Of all that can be done without losing anything, what brings most: nothing, unless there is a gain. The simplex method, with the
    /// choice that never runs in circles; it begins with no trade at all.
    /// </summary>
    private static List<string> FindGain(List<Trade> trades)
    {
        var things = trades.SelectMany(static trade => trade.Change.Keys).Distinct().ToArray();
        // A row for each thing, which may not become less, and one for all trades together. The last row is the gain, the last column
        // what is left.
        var (rows, columns) = (things.Length + 1, trades.Count);
        var table = new double[rows + 1, columns + 1];
        table[rows - 1, columns] = 1;
        for (var j = 0; j < columns; j++)
        {
            var change = trades[j].Change;
            var size = change.Values.Max(Math.Abs);
            for (var i = 0; i < things.Length; i++)
                table[i, j] = -change.GetValueOrDefault(things[i]) / size;
            table[rows - 1, j] = 1;
            table[rows, j] = -change.Where(static thing => thing.Key.Type != ParcelType.None).Sum(static thing => thing.Value) / size;
        }
        var chosen = Enumerable.Range(columns, rows).ToArray();
        var free = Enumerable.Range(0, columns).ToArray();
        for (var step = 0; step < MostSteps; step++)
        {
            if (Enumerable.Range(0, columns).Where(j => table[rows, j] < -Nothing).OrderBy(j => free[j]).ToArray() is not [var column, ..])
                return table[rows, columns] < 1e-6 ? []
                    : [.. Enumerable.Range(0, rows).Where(i => chosen[i] < columns && table[i, columns] > Nothing)
                        .OrderBy(i => chosen[i]).Select(i => trades[chosen[i]].Name)];
            var row = Enumerable.Range(0, rows).Where(i => table[i, column] > Nothing)
                .OrderBy(i => table[i, columns] / table[i, column]).ThenBy(i => chosen[i]).First();
            Turn(table, row, column);
            (chosen[row], free[column]) = (free[column], chosen[row]);
        }
        throw new XunitException("The best trades weren't found.");
    }

    private static void Turn(double[,] table, int row, int column)
    {
        var pivot = table[row, column];
        for (var i = 0; i < table.GetLength(0); i++)
            for (var j = 0; j < table.GetLength(1) && i != row && table[i, column] != 0; j++)
                if (j != column)
                    table[i, j] -= table[i, column] * table[row, j] / pivot;
        for (var j = 0; j < table.GetLength(1); j++)
            table[row, j] /= pivot;
        for (var i = 0; i < table.GetLength(0); i++)
            table[i, column] /= -pivot;
        table[row, column] = 1 / pivot;
    }
}
