using System.Security.Cryptography;
using System.Text;

namespace Zorv.Network;

/// <summary>Texts enciphered with a pass phrase: Base64 of salt, IV and AES-128-CBC.</summary>
public static class StringCipher
{
    private const int Size = 16;
    private const int DerivationIterations = 1000;

    public static string Encrypt(string plainText, string passPhrase)
    {
        byte[] salt = GenerateRandomEntropy(), iv = GenerateRandomEntropy();
        using var aes = Aes.Create();
        aes.Key = KeyOf(passPhrase, salt);
        return Convert.ToBase64String([.. salt, .. iv, .. aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), iv)]);
    }

    public static string Decrypt(string cipherText, string passPhrase)
    {
        var data = Convert.FromBase64String(cipherText);
        if (data.Length < 2 * Size)
            throw new CryptographicException("The enciphered text is too short.");
        using var aes = Aes.Create();
        aes.Key = KeyOf(passPhrase, data.AsSpan(0, Size));
        return Encoding.UTF8.GetString(aes.DecryptCbc(data.AsSpan(2 * Size), data.AsSpan(Size, Size)));
    }

    public static byte[] GenerateRandomEntropy() => RandomNumberGenerator.GetBytes(Size);

    private static byte[] KeyOf(string passPhrase, ReadOnlySpan<byte> salt) =>
        Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(passPhrase), salt, DerivationIterations, HashAlgorithmName.SHA1, Size);

    public static byte[] EncryptStringToBytes(string plainText, byte[] Key, byte[] IV)
    {
        ArgumentException.ThrowIfNullOrEmpty(plainText);
        using var aes = With(Key, IV);
        return aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), IV);
    }

    public static string DecryptStringFromBytes(byte[] cipherText, byte[] Key, byte[] IV)
    {
        RequireBytes(cipherText, nameof(cipherText));
        using var aes = With(Key, IV);
        return Encoding.UTF8.GetString(aes.DecryptCbc(cipherText, IV));
    }

    private static Aes With(byte[] Key, byte[] IV)
    {
        RequireBytes(Key, nameof(Key));
        RequireBytes(IV, nameof(IV));
        var aes = Aes.Create();
        aes.Key = Key;
        return aes;
    }

    private static void RequireBytes(byte[] bytes, string name)
    {
        if (bytes is not { Length: > 0 })
            throw new ArgumentNullException(name);
    }

    /// <summary>With the key text's own bytes and a zero IV.</summary>
    public static string AESEncrypt256(string Input, string key)
    {
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(Input), new byte[Size]));
    }

    public static byte[] AESDecrypt256(string Input, string key)
    {
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes.DecryptCbc(Convert.FromBase64String(Input), new byte[Size]);
    }
}
