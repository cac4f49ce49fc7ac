/*
 * Prepares outgoing requests and reads incoming answers for the tasks. A request gets the current
 * session key and client uptime, ordinary calls also a hash and a resend mark, before
 * GameSessionManager takes it with its callbacks. The answer comes back as text, which is split
 * into a protocol and an inner packet that the caller deserializes itself.
 */
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Newtonsoft.Json.Linq;

namespace Zorv.Network;

/// <summary>Stamps requests and hands them to the session manager.</summary>
public static class NetworkSender
{
    public static int SendRequest(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler,
        Action? requestHandler)
    {
        StampCall(request);
        return GameSessionManager.Instance.SendRequestApi(request, responseHandler, errorHandler, requestHandler);
    }

    /// <summary>The player never notices it, whatever becomes of it.</summary>
    public static int SendQuietly(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler)
    {
        StampCall(request);
        return GameSessionManager.Instance.SendQuietly(request, responseHandler);
    }

    /// <summary>For the login queue alone.</summary>
    public static int SendRequestGateway(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler,
        Func<bool>? errorHandler, Action? requestHandler)
    {
        // Only the session key and uptime are set here; Hash and Resendable keep whatever the
        // request already holds.
        Stamp(request);
        return GameSessionManager.Instance.SendRequestGateway(request, responseHandler, errorHandler, requestHandler);
    }

    /// <summary>The server knows a repeated call by its session.</summary>
    public static bool IsResendAble(RequestPacket request) => ZorvAccount.Instance.AccountInfo.SessionKey != null;

    private static void StampCall(RequestPacket request)
    {
        Stamp(request);
        request.Hash = RequestPacket.CreateHash((int)request.Protocol);
        // Without a session key the call is marked as not resendable, as with a login sent before
        // any key is stored.
        request.Resendable = IsResendAble(request);
    }

    private static void Stamp(RequestPacket request)
    {
        request.SessionKey = ZorvAccount.Instance.AccountInfo.SessionKey;
        request.ClientUpTime = ClientTimeWatch.Instance.ClientUpTime;
    }
}

/// <summary>Takes answers apart.</summary>
public static class NetworkService
{
    /// <summary>The packet's own JSON is a text inside the answer's.</summary>
    public static (Protocol Protocol, string Packet) ParseReceivedString(string text)
    {
        // {"protocol":"Account_GetTutorial","packet":"{}"} gives Protocol.Account_GetTutorial and
        // the text {}. The packet must be a JSON string: a nested object there makes the cast
        // throw. Malformed JSON, an unknown protocol name or a missing field throws too, so
        // callers never get a half-read answer.
        var answer = JObject.Parse(text);
        var name = (string?)answer["protocol"] ?? throw new FormatException("The answer names no protocol.");
        return (Enum.Parse<Protocol>(name), (string?)answer["packet"] ?? throw new FormatException($"The answer to {name} has no packet."));
    }

    /// <summary>
    /// It runs the whole parse, so an answer without a packet throws here as well.
    /// </summary>
    public static Protocol ParseProtocol(string text) => ParseReceivedString(text).Protocol;

    public static string ParsePacketString(string text) => ParseReceivedString(text).Packet;

    public static void ShowDefaultNetworkError(WebAPIErrorCode errorCode) =>
        NetworkHost.ShowNotice(new Notice(string.Format(Notice.Localized("POPUP_NETWORK_ERROR_MESSAGE"),
            errorCode))
        { Title = Notice.Localized("POPUP_NETWORK_ERROR_TITLE") });

    /// <summary>The device's first address of that family; empty without one.</summary>
    public static string GetIpAddress(AddressFamily addressFamily) =>
        NetworkInterface.GetAllNetworkInterfaces().SelectMany(static face => face.GetIPProperties().UnicastAddresses)
            .FirstOrDefault(address => address.Address.AddressFamily == addressFamily)?.Address.ToString() ?? "";
}
