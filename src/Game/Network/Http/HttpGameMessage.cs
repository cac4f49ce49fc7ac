/*
 * Gives a session one POST message and passes every question on to it. The address is fixed on
 * creation: a shared gateway when packets are encrypted, otherwise the protocol's own path.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>The message of one session: where a call goes, and in which form.</summary>
public sealed class HttpGameMessage(string hostURL, Protocol protocol, string parameter, string bundleVersion) : IDisposable
{
    /// <summary>
    /// Address and body both depend on UseEncryptPacket and are both settled here, so switching it
    /// later leaves this message as it was.
    /// </summary>
    private readonly Http2Message message = new(AddressOf(hostURL, protocol), protocol, parameter, HttpMethodType.POST, bundleVersion);

    /// <summary>`hostURL` ends with a slash.</summary>
    private static string AddressOf(string hostURL, Protocol protocol) =>
        hostURL + (GameMain.UseEncryptPacket ? "gateway" : protocol.Path());

    public string URL => message.URL;

    public Protocol Protocol => message.Protocol;

    public string Error => message.Error;

    public int? StatusCode => message.StatusCode;

    public string DownloadText => message.DownloadText;

    public byte[]? DownloadData => message.DownloadData;

    public WebCallState RequestState => message.RequestState;

    public IEnumerator Send() => message.Send();

    public void Stop() => message.Stop();

    public void Dispose() => message.Dispose();
}
