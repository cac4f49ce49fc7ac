/*
 * Checks that key text is padded to a fixed length, that text survives encryption and decryption,
 * and that damaged input is refused.
 */
using System.Security.Cryptography;

namespace Zorv.Game.Tests.Data;

public class AESEncryptionTests
{
    [Fact]
    public void A_shorter_key_text_leaves_nothing_of_a_longer_one()
    {
        AESEncryptionService.GetAESKey(new string('x', 32));
        // The five bytes of "short" leave 32 - 5 = 27 to be zero, even right after a longer key.
        var key = AESEncryptionService.GetAESKey("short");
        Assert.Equal(new byte[27], key[5..]);
        var iv = AESEncryptionService.GetAESIV("iv");
        var cipher = AESEncryptionService.EncryptStringToBytes_Aes("{\"리듬\":1}", key, iv);
        Assert.Equal("{\"리듬\":1}", AESEncryptionService.DecryptStringFromBytes_Aes(cipher, key, iv));
        Assert.ThrowsAny<CryptographicException>(() => AESEncryptionService.DecryptStringFromBytes_Aes(cipher[..^1], key, iv));
        Assert.Throws<ArgumentException>(() => AESEncryptionService.GetAESIV("longer than sixteen"));
    }
}
