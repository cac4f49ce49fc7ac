using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Zorv.Network;

/// <summary>MD5 and HMAC-MD5 of bytes and of texts. Objects hash as their text.</summary>
public static class MD5HashService
{
    public static byte[] ComputeHash(byte[] source) => MD5.HashData(source);

    public static byte[] ComputeHash(object source)
    {
        ArgumentNullException.ThrowIfNull(source);
        return MD5.HashData(Bytes(source));
    }

    public static byte[] ComputeHash(byte[] source, byte[] hashKey) => HMACMD5.HashData(hashKey, source);

    public static byte[] ComputeHash(object source, object key) => HMACMD5.HashData(Bytes(key), Bytes(source));

    private static byte[] Bytes(object source) => Encoding.UTF8.GetBytes(source.ToString() ?? "");

    public static string ToHexString(byte[] bytes) => Convert.ToHexStringLower(bytes);

    public static string ComputeHashAsString(object source) => ToHexString(ComputeHash(source));

    public static string ComputeHashAsString(object source, object key) => ToHexString(ComputeHash(source, key));

    public static uint ComputeDigest(object source) => BinaryPrimitives.ReadUInt32LittleEndian(ComputeHash(source));

    public static uint ComputeDigest(object source, object key) => BinaryPrimitives.ReadUInt32LittleEndian(ComputeHash(source, key));

    public static ulong ComputeDigest64(object source) => BinaryPrimitives.ReadUInt64LittleEndian(ComputeHash(source));

    public static ulong ComputeDigest64(object source, object key) => BinaryPrimitives.ReadUInt64LittleEndian(ComputeHash(source, key));

    public static string ComputeHead(object source) => ToHexString(ComputeHash(source)[..1]);

    public static byte[] GenerateKey(string dbUrl) => ComputeHash((object)ExtractDBFileNameFromURL(dbUrl));

    public static string ExtractDBFileNameFromURL(string dbUrl) => FileNameFrom(dbUrl, "rawdata");

    public static string ExtractReservedWordFileNameFromURL(string dbUrl) => FileNameFrom(dbUrl, "denyword");

    private static string FileNameFrom(string url, string folder)
    {
        var start = url.IndexOf(folder, StringComparison.Ordinal);
        if (start < 0)
            return "";
        var end = url.IndexOf('?', start);
        return end < 0 ? url[start..] : url[start..end];
    }
}
