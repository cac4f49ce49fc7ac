/*
 * Sets out what every HTTP exchange has in common: its fixed request data, the questions about its
 * outcome and its comparison with others. The constructor stores the data and then lets the
 * derived class build its request in Init; Send, Stop and Dispose follow from the owner.
 */
using System.Collections;

namespace Zorv.Network;

public enum HttpMethodType
{
    GET = 0,
    POST = 1,
}

/// <summary>One exchange with a server. It lives for one attempt.</summary>
public abstract class HttpMessage : IDisposable
{
    /// <summary>A game call.</summary>
    protected HttpMessage(string url, Protocol protocol, string parameter, bool encodeRequest, HttpMethodType methodType,
        string bundleVersion)
    {
        URL = url;
        Protocol = protocol;
        Parameter = parameter;
        EncodeRequest = encodeRequest;
        MethodType = methodType;
        BundleVersion = bundleVersion;
        // Must stay last, as Init reads the properties above. It runs before the bodies of derived
        // constructors, so an override can't count on what they set.
        Init();
    }

    /// <summary>A plain download.</summary>
    protected HttpMessage(string url, HttpMethodType methodType) : this(url, Protocol.None, "", false, methodType, "")
    {
    }

    public Protocol Protocol { get; }

    public string URL { get; }

    public HttpMethodType MethodType { get; }

    /// <summary>The request packet as JSON.</summary>
    public string Parameter { get; }

    public bool EncodeRequest { get; }

    public string BundleVersion { get; }

    public int RetryCount { get; set; }

    /// <summary>Empty after a success.</summary>
    public abstract string Error { get; }

    public abstract int? StatusCode { get; }

    /// <summary>Empty when there is no answer.</summary>
    public abstract string DownloadText { get; }

    public abstract byte[]? DownloadData { get; }

    protected abstract void Init();

    public abstract IEnumerator Send();

    public abstract void Stop();

    public abstract void Dispose();

    /// <summary>
    /// Two messages are equal when they are of the same class and ask the same thing. RetryCount,
    /// EncodeRequest and BundleVersion don't count, so another attempt at a call equals the first.
    /// </summary>
    public override bool Equals(object? obj) => obj is HttpMessage other && GetType() == other.GetType()
        && (URL, Protocol, Parameter, MethodType) == (other.URL, other.Protocol, other.Parameter, other.MethodType);

    public override int GetHashCode() => HashCode.Combine(URL, Protocol, Parameter, MethodType);
}
