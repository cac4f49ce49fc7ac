using System.Net.NetworkInformation;
using System.Net.Sockets;
using Newtonsoft.Json.Linq;

namespace Zorv.Network;

/// Stamps requests and hands them to the session manager.
public static class NetworkSender
{
    public static int SendRequest(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler, Action? requestHandler)
    {
        Stamp(request);
        request.Hash = RequestPacket.CreateHash((int)request.Protocol);
        request.Resendable = IsResendAble(request);
        return GameSessionManager.Instance.SendRequestApi(request, responseHandler, errorHandler, requestHandler);
    }

    /// For the login queue alone.
    public static int SendRequestGateway(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler, Action? requestHandler)
    {
        Stamp(request);
        return GameSessionManager.Instance.SendRequestGateway(request, responseHandler, errorHandler, requestHandler);
    }

    /// The server knows a repeated call by its session.
    public static bool IsResendAble(RequestPacket request) => ZorvAccount.Instance.AccountInfo.SessionKey != null;

    private static void Stamp(RequestPacket request) =>
        (request.SessionKey, request.ClientUpTime) = (ZorvAccount.Instance.AccountInfo.SessionKey, NetworkHost.ClientUpTime());
}

/// Takes answers apart.
public static class NetworkService
{
    /// The packet's own JSON is a text inside the answer's.
    public static (Protocol Protocol, string Packet) ParseReceivedString(string text)
    {
        var answer = JObject.Parse(text);
        var name = (string?)answer["protocol"] ?? throw new FormatException("The answer names no protocol.");
        return (Enum.Parse<Protocol>(name), (string?)answer["packet"] ?? throw new FormatException($"The answer to {name} has no packet."));
    }

    public static Protocol ParseProtocol(string text) => ParseReceivedString(text).Protocol;

    public static string ParsePacketString(string text) => ParseReceivedString(text).Packet;

    public static void ShowDefaultNetworkError(WebAPIErrorCode errorCode) =>
        NetworkHost.ShowNotice(new Notice(string.Format(Notice.Localized("POPUP_NETWORK_ERROR_MESSAGE"), errorCode)) { Title = Notice.Localized("POPUP_NETWORK_ERROR_TITLE") });

    /// The device's first address of that family; empty without one.
    public static string GetIpAddress(AddressFamily addressFamily) =>
        NetworkInterface.GetAllNetworkInterfaces().SelectMany(static face => face.GetIPProperties().UnicastAddresses)
            .FirstOrDefault(address => address.Address.AddressFamily == addressFamily)?.Address.ToString() ?? "";
}
