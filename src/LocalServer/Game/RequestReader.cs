/*
 * Turns an HTTP request into a protocol and the text of its packet. Read picks the form: a gateway
 * request with the right header goes through ReadEnvelope and Open, while any other names its
 * protocol by path and carries the packet in a form field. Compressed packets of both forms end in
 * Inflate, which holds them to the length they claim. Refusals are thrown as GameError or
 * InvalidDataException, so a returned pair has passed the checks of its form.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Zorv.LocalServer;

/// <summary>Both forms in which a call arrives: named in the address with a form of texts, or sealed in one binary part.</summary>
internal static class RequestReader
{
    /// <summary>Long battles are reported in one piece.</summary>
    private const int LargestRequest = 64 << 20;

    /// <summary>
    /// Built once from every Protocol value. ToDictionary throws on a repeated key, so two
    /// protocols must not share a path.
    /// </summary>
    private static readonly Dictionary<string, Protocol> Paths = Enum.GetValues<Protocol>().ToDictionary(ProtocolPath.Path);
    private static readonly FastCRC Checksum = new();
    private static readonly XORCryptor Cryptor = new();

    public static async Task<(Protocol Protocol, string Packet)> Read(HttpRequest request, string path)
    {
        // This has to come before the first read of the body, after which the limit can no longer
        // be changed.
        if (request.HttpContext.Features.Get<IHttpMaxRequestBodySizeFeature>() is { IsReadOnly: false } limit)
            limit.MaxRequestBodySize = LargestRequest;
        if (path == "gateway" && request.Headers["zorv"] == "1")
            return Open(await ReadEnvelope(request));
        if (!Paths.TryGetValue(path, out var protocol))
            throw new GameError(WebAPIErrorCode.InvalidProtocol, $"There is no call '{path}'.");
        var form = await request.ReadFormAsync(new FormOptions
        {
            ValueLengthLimit = LargestRequest,
            MultipartBodyLengthLimit = LargestRequest
        });
        // Path and form must name the same call. A missing field fails here too.
        if (form["protocol"] != ProtocolHashHelper.GetHash((int)protocol))
            throw new GameError(WebAPIErrorCode.InvalidProtocol, $"The packet is not meant for {protocol}.");
        var packet = form["packet"].ToString();
        // Only the exact text True marks a packet as Base64 over compressed bytes; with anything
        // else the field is the packet itself.
        return (protocol, form["encode"] == "True" ? Inflate(Convert.FromBase64String(packet)) : packet);
    }

    private static async Task<byte[]> ReadEnvelope(HttpRequest request)
    {
        var boundary = MediaTypeHeaderValue.TryParse(request.ContentType, out var type) ? HeaderUtilities.RemoveQuotes(type.Boundary).Value
            : null;
        if (string.IsNullOrEmpty(boundary))
            throw new InvalidDataException("The envelope is not a part of a form.");
        var reader = new MultipartReader(boundary, request.Body);
        // Parts with other names are passed over, and the first one named zorv is taken whole.
        while (await reader.ReadNextSectionAsync(request.HttpContext.RequestAborted) is MultipartSection section)
        {
            if (section.GetContentDispositionHeader() is not ContentDispositionHeaderValue part
                || HeaderUtilities.RemoveQuotes(part.Name) != "zorv")
                continue;
            var bytes = new MemoryStream();
            await section.Body.CopyToAsync(bytes, request.HttpContext.RequestAborted);
            return bytes.ToArray();
        }
        throw new InvalidDataException("The form has no envelope.");
    }

    private static (Protocol, string) Open(byte[] envelope)
    {
        // The head holds the checksum in bytes 0 to 3 and the disguised protocol in bytes 4 to 7;
        // the body starts at PROTOCOL_HEAD_RESERVE. The 4 more bytes are the length that Inflate
        // reads first.
        if (envelope.Length < PacketCryptManager.PROTOCOL_HEAD_RESERVE + 4)
            throw new InvalidDataException("The envelope is too short.");
        Checksum.GetCRC(envelope, PacketCryptManager.PROTOCOL_HEAD_RESERVE, envelope.Length, out var crc);
        if (crc != BinaryPrimitives.ReadUInt32LittleEndian(envelope))
            throw new InvalidDataException("The envelope was damaged.");
        // The protocol number is restored with the help of the checksum, so the checksum has to be
        // proven first.
        if (!ProtocolConverter.Instance.TryRestore(crc, BinaryPrimitives.ReadInt32LittleEndian(envelope.AsSpan(4)), out var protocol))
            throw new GameError(WebAPIErrorCode.InvalidProtocol, "The envelope names no call.");
        // This changes the array in place, and XOR undoes itself, so encrypting once more gives
        // the plain bytes. It must stay behind the checksum, which is taken over the body as it
        // arrived.
        Cryptor.Encrypt(envelope, PacketCryptManager.PROTOCOL_HEAD_RESERVE, envelope.Length);
        return (protocol, Inflate(envelope.AsMemory(PacketCryptManager.PROTOCOL_HEAD_RESERVE)));
    }

    /// <summary>A length, then the gzip stream of exactly so many bytes.</summary>
    private static string Inflate(ReadOnlyMemory<byte> data)
    {
        // Data too short to hold a length becomes -1, so the range check below refuses it as well.
        var length = data.Length < 4 ? -1 : BinaryPrimitives.ReadInt32LittleEndian(data.Span);
        if (length is < 0 or > LargestRequest)
            throw new InvalidDataException("The packet's length makes no sense.");
        // The text grows with what comes: a few bytes may claim any length.
        using var text = new MemoryStream();
        using var gzip = new GZipStream(new MemoryStream(data[4..].ToArray()), CompressionMode.Decompress);
        var block = new byte[16 << 10];
        // With <= the loop reads once more after the claimed length is reached, which is how
        // surplus bytes are noticed. It stops at most one block past the claim: if 10 bytes are
        // claimed and 16384 come, it ends after that block and the check below refuses the packet.
        for (int count; text.Length <= length && (count = gzip.Read(block)) > 0;)
            text.Write(block, 0, count);
        if (text.Length != length)
            throw new InvalidDataException("The packet is not as long as it says.");
        // GetBuffer spares a copy but may be longer than the text, so the length has to be given.
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, length);
    }
}
