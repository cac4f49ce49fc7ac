/*
 * Runs one HTTP exchange over a WebCall and turns its outcome into texts and data. The base
 * constructor calls Init, which makes the call; the derived classes then add their headers and
 * fields to it. Send yields until the call ends, and only then do the properties tell the result.
 * Stop and Dispose both drop the call, and the message reads as aborted from then on.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>An exchange over the engine's web calls, with the texts in which it reports how it ended.</summary>
public abstract class WebCallMessage : HttpMessage
{
    protected WebCallMessage(string url, Protocol protocol, string parameter, bool encodeRequest, HttpMethodType methodType,
        string bundleVersion)
        : base(url, protocol, parameter, encodeRequest, methodType, bundleVersion)
    {
    }

    protected WebCallMessage(string url, HttpMethodType methodType) : base(url, methodType)
    {
    }

    /// <summary>For one exchange, in real time: it also ends while the game's own clock stands still.</summary>
    public static float LongestSeconds { get; set; } = 30;

    /// <summary>Counted after unpacking; no answer comes near it.</summary>
    private const long LargestAnswer = 32 << 20;

    /// <summary>
    /// Made in Init and null again after Dispose; the properties have to bear both.
    /// </summary>
    private WebCall? call;

    /// <summary>
    /// Usable only after the base Init and before Dispose.
    /// </summary>
    protected WebCall Request => call!;

    public WebCallState RequestState => call?.State ?? WebCallState.Aborted;

    /// <summary>
    /// The pattern reads as 200 to 299, or 304. So 206 is an answer, 302 and 404 are not.
    /// </summary>
    private bool HasAnswer => call is { State: WebCallState.Finished, StatusCode: >= 200 and < 300 or 304 };

    /// <summary>
    /// The arms are tried from the top, so success and 409 must stand before the general Finished.
    /// A 409 begins with the server's own text; a 404 gets the long sentence with code, status and
    /// body.
    /// </summary>
    public override string Error => call switch
    {
        null => "Request Aborted!",
        { State: WebCallState.Initial or WebCallState.Processing } => "",
        { State: WebCallState.Finished, StatusCode: >= 200 and < 300 or 304 } => "",
        { State: WebCallState.Finished, StatusCode: 409 } => $"{call.Text} Status Code: 409",
        { State: WebCallState.Finished } =>
            $"Request finished Successfully, but the server sent an error. Status Code: {call.StatusCode}-{call.StatusText} Message: {call.Text}",
        { State: WebCallState.ConnectionTimedOut } => "Connection Timed Out!",
        { State: WebCallState.TimedOut } => "Processing the request Timed Out!",
        { State: WebCallState.Aborted } => "Request Aborted!",
        _ => $"Request Finished with Error! {(call.Error.Length > 0 ? call.Error : "No Exception")}",
    };

    /// <summary>
    /// Null for a refused request too: a 404 shows only in Error.
    /// </summary>
    public override int? StatusCode => HasAnswer ? call!.StatusCode : null;

    public override string DownloadText => HasAnswer ? call!.Text : "";

    public override byte[]? DownloadData => HasAnswer ? call!.Data : null;

    /// <summary>
    /// Runs during construction, so a later change of LongestSeconds does not reach a message that
    /// already exists.
    /// </summary>
    protected override void Init() =>
        call = new WebCall(URL) { IsPost = MethodType == HttpMethodType.POST, Seconds = LongestSeconds, MaxBytes = LargestAnswer };

    public override IEnumerator Send()
    {
        if (call == null)
            yield break;
        yield return call.Send();
    }

    public override void Stop() => Dispose();

    public override void Dispose()
    {
        call?.Dispose();
        call = null;
    }
}

/// <summary>A call to the game server, in the plain form or in the gateway's.</summary>
public sealed class Http2Message(string url, Protocol protocol, string parameter, HttpMethodType methodType, string bundleVersion)
    : WebCallMessage(url, protocol, parameter, true, methodType, bundleVersion)
{
    /// <summary>
    /// The base goes first because it makes the call that Request hands out. With packet encryption
    /// a single field carries protocol and parameter together; otherwise they go as separate
    /// fields, and an empty parameter leaves out "packet". A GET gets no fields at all, only the
    /// bundle version when there is one.
    /// </summary>
    protected override void Init()
    {
        base.Init();
        if (MethodType == HttpMethodType.POST)
        {
            if (GameMain.UseEncryptPacket)
            {
                Request.SetHeader("zorv", "1");
                Request.AddField("zorv", PacketCryptManager.Instance.RequestToBinary((int)Protocol, Parameter));
            }
            else
            {
                Request.AddField("protocol", ProtocolHashHelper.GetHash((int)Protocol));
                Request.AddField("encode", EncodeRequest.ToString());
                if (Parameter.Length > 0)
                    Request.AddField("packet", EncodeRequest ? GzipCompressService.Compress(Parameter) : Parameter);
            }
            Request.SetHeader("Accept-Encoding", "gzip");
        }
        if (BundleVersion.Length > 0)
            Request.SetHeader("Bundle-Version", BundleVersion);
    }
}

public sealed class Http2DownloadMessage(string url, HttpMethodType methodType) : WebCallMessage(url, methodType)
{
    public bool IsSuccess => StatusCode != null;

    /// <summary>
    /// The check comes first since Request has nothing to ask after Dispose.
    /// </summary>
    public string? GetResponseHeader(string name) => IsSuccess ? Request.GetHeader(name) : null;

    protected override void Init()
    {
        base.Init();
        Request.SetHeader("Accept-Encoding", "gzip");
    }
}
