using System.Net;

namespace Zorv.Network;

/// <summary>A game call in its plainest shape, whatever the login settled: the plain form, URL-encoded at any length.</summary>
public sealed class Http1Message(string url, Protocol protocol, string parameter, HttpMethodType methodType)
    : WebCallMessage(url, protocol, parameter, true, methodType, "")
{
    protected override void Init()
    {
        base.Init();
        if (MethodType == HttpMethodType.GET)
            return;
        Request.BodyType = "application/x-www-form-urlencoded";
        Request.Body = System.Text.Encoding.ASCII.GetBytes(
            $"protocol={ProtocolHashHelper.GetHash((int)Protocol)}&encode={EncodeRequest}&packet={WebUtility.UrlEncode(GzipCompressService.Compress(Parameter))}");
    }
}
