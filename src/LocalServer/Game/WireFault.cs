using System.Text;
using Microsoft.AspNetCore.Http;

namespace Zorv.LocalServer;

/// <summary>
/// What can happen to an answer between the server and the client. Except for a refusal, the call itself has run by then.
/// </summary>
public abstract record WireFault
{
    public static readonly WireFault None = new Nothing();

    /// <summary>The connection stays open and silent.</summary>
    public sealed record Silence : WireFault;

    public sealed record Late(TimeSpan Time) : WireFault;

    /// <summary>The body ends in its middle.</summary>
    public sealed record Cut : WireFault;

    public sealed record Dropped : WireFault;

    public sealed record Status(int Code) : WireFault;

    /// <summary>This text in place of the answer.</summary>
    public record Other(string Text) : WireFault;

    /// <summary>Nothing was settled.</summary>
    public sealed record Refusal(string Text) : Other(Text);

    private sealed record Nothing : WireFault;

    public static WireFault Error(WebAPIErrorCode code, string reason = "") => Error(new ErrorPacket { ErrorCode = code, Reason = reason });

    public static WireFault Error(ResponsePacket packet) => new Refusal(GameServer.Write(Protocol.Error, packet));

    public static WireFault Answer(Protocol protocol, ResponsePacket packet) => new Other(GameServer.Write(protocol, packet));

    internal async Task Write(HttpContext context, string answer)
    {
        var stop = context.RequestAborted;
        var response = context.Response;
        var body = Encoding.UTF8.GetBytes(this is Other other ? other.Text : answer);
        switch (this)
        {
            case Silence:
                await Task.Delay(Timeout.Infinite, stop).ContinueWith(static _ => { }, TaskScheduler.Default);
                return;
            case Late late:
                await Task.Delay(late.Time, stop);
                break;
            case Dropped:
                context.Abort();
                return;
            case Status status:
                response.StatusCode = status.Code;
                return;
        }
        response.ContentType = "application/json";
        response.ContentLength = body.Length;
        if (this is Cut)
        {
            await response.Body.WriteAsync(body.AsMemory(0, body.Length / 2), stop);
            await response.Body.FlushAsync(stop);
            context.Abort();
            return;
        }
        await response.Body.WriteAsync(body, stop);
    }
}
