using System.Collections;

namespace Zorv.Network;

public enum HttpMethodType
{
    GET = 0,
    POST = 1,
}

/// One exchange with a server. It lives for one attempt.
public abstract class HttpMessage : IDisposable
{
    /// A game call.
    protected HttpMessage(string url, Protocol protocol, string parameter, bool encodeRequest, HttpMethodType methodType, string bundleVersion)
    {
        (URL, Protocol, Parameter, EncodeRequest, MethodType, BundleVersion) = (url, protocol, parameter, encodeRequest, methodType, bundleVersion);
        Init();
    }

    /// A plain download.
    protected HttpMessage(string url, HttpMethodType methodType) : this(url, Protocol.None, "", false, methodType, "")
    {
    }

    public Protocol Protocol { get; }

    public string URL { get; }

    public HttpMethodType MethodType { get; }

    /// The request packet as JSON.
    public string Parameter { get; }

    public bool EncodeRequest { get; }

    public string BundleVersion { get; }

    public int RetryCount { get; set; }

    /// Empty after a success.
    public abstract string Error { get; }

    public abstract int? StatusCode { get; }

    /// Empty when there is no answer.
    public abstract string DownloadText { get; }

    public abstract byte[]? DownloadData { get; }

    protected abstract void Init();

    public abstract IEnumerator Send();

    public abstract void Stop();

    public abstract void Dispose();

    public override bool Equals(object? obj) => obj is HttpMessage other && GetType() == other.GetType()
        && (URL, Protocol, Parameter, MethodType) == (other.URL, other.Protocol, other.Parameter, other.MethodType);

    public override int GetHashCode() => HashCode.Combine(URL, Protocol, Parameter, MethodType);
}
