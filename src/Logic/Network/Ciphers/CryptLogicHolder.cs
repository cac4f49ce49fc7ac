using System.Security.Cryptography;

namespace Zorv.Network;

/// <summary>AES in ECB mode, optionally followed by the HMAC-MD5 of the cipher bytes.</summary>
public static class CryptLogicHolder
{
    private const int HashSize = 16;

    public static byte[] Encode(byte[] source, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.EncryptEcb(source, PaddingMode.PKCS7);
    }

    public static byte[] Decode(byte[] encoded, byte[] key)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.DecryptEcb(encoded, PaddingMode.PKCS7);
    }

    public static byte[] EncodeAndAttachHashTail(byte[] source, byte[] hashKey)
    {
        var encoded = Encode(source, hashKey);
        return AppendTail(encoded, MD5HashService.ComputeHash(encoded, hashKey));
    }

    /// <summary>The tail is cut, not checked: ask `HasValidHashValue` for that.</summary>
    public static byte[] CutHashTailAndDecode(byte[] source, byte[] hashKey) =>
        Decode(GetTailRemovedBytes(source, HashSize) ?? throw new CryptographicException("The enciphered data has no hash."), hashKey);

    public static bool HasValidHashValue(byte[]? source, byte[]? hashKey, string? dbCRC)
    {
        if (source is null || hashKey is null || source.Length < HashSize || string.IsNullOrEmpty(dbCRC))
            return false;
        var tail = GetTailBytes(source, HashSize);
        return HasSameHashValue(Convert.FromBase64String(dbCRC), tail)
            && HasSameHashValue(MD5HashService.ComputeHash(GetTailRemovedBytes(source, HashSize)!, hashKey), tail);
    }

    public static byte[] AppendTail(byte[] body, byte[] tail) => [.. body, .. tail];

    public static byte[]? GetTailBytes(byte[] source, int hashBytesCount) =>
        source.Length < hashBytesCount ? null : source[^hashBytesCount..];

    public static byte[]? GetTailRemovedBytes(byte[] source, int hashBytesCount) =>
        source.Length < hashBytesCount ? null : source[..^hashBytesCount];

    public static bool HasSameHashValue(byte[]? lhs, byte[]? rhs) =>
        lhs is null || rhs is null ? ReferenceEquals(lhs, rhs) : lhs.AsSpan().SequenceEqual(rhs);
}
