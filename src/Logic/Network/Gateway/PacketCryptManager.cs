using System.Buffers.Binary;

namespace Zorv.Network;

/// <summary>Writes the gateway's envelope: checksum, number of the call, then the scrambled text, compressed behind its length.</summary>
public sealed class PacketCryptManager
{
    public const short PROTOCOL_HEAD_RESERVE = 8;

    private readonly XORCryptor _cryptor = new();
    private readonly FastCRC _checke = new();

    public static PacketCryptManager Instance { get; } = new();

    public byte[] RequestToBinary(int protocol, string json)
    {
        var body = Compress(json);
        _cryptor.Encrypt(body, 0, body.Length);
        _checke.GetCRC(body, 0, body.Length, out var crc);
        var envelope = new byte[PROTOCOL_HEAD_RESERVE + body.Length];
        BinaryPrimitives.WriteUInt32LittleEndian(envelope, crc);
        BinaryPrimitives.WriteInt32LittleEndian(envelope.AsSpan(4), ProtocolConverter.Instance.TypeConversion(crc, (Protocol)protocol));
        body.CopyTo(envelope, PROTOCOL_HEAD_RESERVE);
        return envelope;
    }

    public byte[] Compress(string text) => GzipCompressService.CompressToBytes(text);
}

/// <summary>Keeps packets from being read at a glance. It is no protection: client and server share the byte.</summary>
public sealed class XORCryptor
{
    private const uint ENCRYPTION_KEY = 0x5A17C3D9;

    /// <summary>From `offset` up to, not including, the index `length`. Done twice it gives the bytes back.</summary>
    public bool Encrypt(byte[] data, int offset, int length)
    {
        foreach (ref var value in data.AsSpan(offset, length - offset))
            value ^= unchecked((byte)ENCRYPTION_KEY);
        return true;
    }
}

/// <summary>CRC-32 that starts at 0, is not reflected and not inverted.</summary>
public sealed class FastCRC
{
    private const uint POLYNOMIAL = 0x04C11DB7;
    private const uint MASK = 0x80000000;

    private static readonly uint[] crc_table = new uint[256];

    public FastCRC() => Generate();

    public void Generate()
    {
        for (var i = 0u; i < crc_table.Length; i++)
        {
            var r = i << 24;
            for (var bit = 0; bit < 8; bit++)
                r = (r & MASK) != 0 ? (r << 1) ^ POLYNOMIAL : r << 1;
            crc_table[i] = r;
        }
    }

    /// <summary>Of the bytes from `offset` up to, not including, the index `length`.</summary>
    public bool GetCRC(byte[] buffer, int offset, int length, out uint crc)
    {
        crc = 0;
        foreach (var value in buffer.AsSpan(offset, length - offset))
            crc = crc_table[(crc >> 24) ^ value] ^ (crc << 8);
        return true;
    }
}
