/*
 * Pins the digests and the proof-of-work answer that calls to the gateway rely on, by comparing
 * helper results with fixed values or the platform's MD5. Each test calls its helpers directly,
 * without a server or shared state, so their order does not matter.
 */
using System.Security.Cryptography;
using System.Text;

namespace Zorv.Game.Tests.Network;

public class GatewayTests
{
    [Fact]
    public void The_checksum_is_neither_inverted_nor_reflected()
    {
        // The digits fill indexes 2 to 10, so 11 is an end that is not included; a range off by
        // one would take in a dot and change the sum.
        new FastCRC().GetCRC("..123456789."u8.ToArray(), 2, 11, out var crc);
        Assert.Equal(0x89A1897F, crc);
    }

    [Fact]
    public void A_protocol_is_named_by_its_hash()
    {
        Assert.Equal("ZYKHHT4AY2Z73KHD37AANLODCU", new MD5ProofHash().Evaluate("abc"));
        Assert.Equal(Enum.GetValues<Protocol>().Length, Enum.GetValues<Protocol>()
            .Select(protocol => ProtocolHashHelper.GetHash((int)protocol)).Distinct().Count());
    }

    /// <summary>56 to 62 bytes in the last block: the padding is a block short, and the length overwrites the text's end.</summary>
    [Theory]
    [InlineData(27, true)]
    [InlineData(28, false)]
    [InlineData(29, false)]
    [InlineData(31, false)]
    [InlineData(32, true)]
    public void Names_of_28_to_31_letters_hash_in_a_way_of_their_own(int letters, bool isUsual)
    {
        // UTF-16 takes two bytes a letter: 27 letters make 54 bytes, which leaves room for the end
        // mark and the eight-byte length, and 32 fill a block exactly.
        var bytes = Encoding.Unicode.GetBytes(new string('a', letters));
        Assert.Equal(isUsual, MD5.HashData(bytes).SequenceEqual(new MD5ProofHash().Calculate(bytes)));
        if (letters != 29)
            return;
        // What stands behind the length's place does not count.
        var other = (byte[])bytes.Clone();
        // Of the 58 bytes, 56 and 57 lie where the length is written, so a change there must
        // vanish.
        other[57] ^= 1;
        Assert.Equal(new MD5ProofHash().Calculate(bytes), new MD5ProofHash().Calculate(other));
    }

    [Theory]
    [InlineData(1, 1, 1)]
    [InlineData(8, 13, 13)]
    [InlineData(-4096, -3000, -3000)]
    [InlineData(8, 16, 0)]
    [InlineData(0, 0, 0)]
    [InlineData(long.MinValue, long.MinValue, 0)]
    public void The_login_s_question_is_answered_or_given_up(long hint, long number, long answer)
    {
        // Zero means given up: from hint 8 the search finds 13 but does not reach 16.
        Assert.Equal(answer, ProofTokenHelper.Solve(ProofTokenHelper.GetHash(number), hint, TestContext.Current.CancellationToken));
        Assert.Equal(0, ProofTokenHelper.Solve("never", 1L << 40, new CancellationToken(true)));
    }
}
