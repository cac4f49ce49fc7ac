/*
 * Encrypts and decrypts text with a key and an IV that GetAESKey and GetAESIV make from strings.
 * Both return a shared buffer, which the next call of the same method overwrites, so it must be
 * used before then.
 */
using System.Security.Cryptography;
using System.Text;

namespace Zorv.Data;

/// <summary>AES-256-CBC for rhythm charts. The two buffers are shared by all callers.</summary>
public static class AESEncryptionService
{
    private static readonly byte[] AESKey = new byte[32];
    private static readonly byte[] AESIV = new byte[16];

    public static byte[] GetAESKey(string key) => Fill(AESKey, key);

    public static byte[] GetAESIV(string iv) => Fill(AESIV, iv);

    /// <summary>
    /// The limit counts UTF-8 bytes, not characters, and shorter texts are filled up with zeros.
    /// Without the clearing, "xy" after "abcd" would leave "xycd".
    /// </summary>
    private static byte[] Fill(byte[] buffer, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        if (bytes.Length > buffer.Length)
            throw new ArgumentException($"The text has more than {buffer.Length} bytes.", nameof(text));
        Array.Clear(buffer);
        bytes.CopyTo(buffer, 0);
        return buffer;
    }

    public static byte[] EncryptStringToBytes_Aes(string plainText, byte[] Key, byte[] IV)
    {
        ArgumentException.ThrowIfNullOrEmpty(plainText);
        using var aes = With(Key, IV);
        return aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), IV);
    }

    public static string DecryptStringFromBytes_Aes(byte[] cipherText, byte[] Key, byte[] IV)
    {
        if (cipherText is not { Length: > 0 })
            throw new ArgumentNullException(nameof(cipherText));
        using var aes = With(Key, IV);
        // Unlike Encoding.GetString, the reader drops a leading byte order mark.
        using var reader = new StreamReader(new MemoryStream(aes.DecryptCbc(cipherText, IV)), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    private static Aes With(byte[] Key, byte[] IV)
    {
        if (Key is not { Length: > 0 })
            throw new ArgumentNullException(nameof(Key));
        if (IV is not { Length: > 0 })
            throw new ArgumentNullException(nameof(IV));
        // The caller disposes it. The IV is only checked here and goes to the CBC call itself.
        var aes = Aes.Create();
        aes.Key = Key;
        return aes;
    }
}
