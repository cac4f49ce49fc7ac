/*
 * Checks that what is enciphered for a table comes back under that table's key, and that whole
 * files are deciphered with the expected stream of bytes. Values use a key made from the table's
 * name; files use a generator seeded with the hash of the name.
 */
using Zorv.Core;
using Zorv.Data;

namespace Zorv.Tables.Tests;

public sealed class CipherTests
{
    [Fact]
    public void Values_come_back_under_the_key_of_every_table()
    {
        foreach (var table in TableCatalog.All)
        {
            var key = TableEncryptionService.CreateKey(table.Name);
            // For integers one method goes both ways: a second Convert undoes the first. Floats,
            // doubles and strings need Encrypt on the way in.
            Assert.Equal(-5, TableEncryptionService.Convert(TableEncryptionService.Convert(-5, key), key));
            Assert.Equal(long.MinValue, TableEncryptionService.Convert(TableEncryptionService.Convert(long.MinValue, key), key));
            // Four decimals are expected to survive: of 1.23456 × 10000 = 12345.6, 12345 is kept,
            // which gives 1.2345.
            foreach (var (value, expected) in new[] { (0.2f, 0.2f), (90.666f, 90.666f), (1.23456f, 1.2345f), (-3.5f, -3.5f) })
                Assert.Equal(expected, TableEncryptionService.Convert(TableEncryptionService.Encrypt(value, key), key), 0.0001f);
            Assert.Equal(2.25, TableEncryptionService.Convert(TableEncryptionService.Encrypt(2.25, key), key), 0.000001);
            Assert.Equal("교실 ✎", TableEncryptionService.Convert(TableEncryptionService.Encrypt("교실 ✎", key), key));
        }
        Assert.Equal("", TableEncryptionService.Convert((string?)null, [1]));
    }

    /// <summary>The divisor is part of the file format: others write such files, too.</summary>
    [Theory]
    [InlineData(12, 2)]
    [InlineData(13, -3)]
    [InlineData(11, -7)]
    [InlineData(20, 7)]
    public void A_stored_float_is_divided_by_what_the_first_key_byte_says(byte first, int divisor) =>
        Assert.Equal(1.5f, TableEncryptionService.Convert(15000f * divisor, [first, 0, 0, 0, 0, 0, 0, 0]));

    /// <summary>
    /// The last length is 5029 bytes: more than two rounds of the generator's 624 four-byte words,
    /// and no multiple of four.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    [InlineData(4096)]
    [InlineData(2 * 624 * 4 + 37)]
    public void A_file_is_deciphered_as_the_generator_draws(int length)
    {
        // XOR with zeros leaves the bytes of the stream itself.
        var bytes = TableEncryptionService.XOR("BGMExcelTable", new byte[length]);
        Assert.Equal(new MersenneTwister((int)XXHashService.CalculateHash("BGMExcelTable")).NextBytes(length), bytes);
    }
}
