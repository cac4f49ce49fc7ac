using System.Text;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Zorv.LocalServer;

namespace Zorv.Roads.Tests;

public enum NeedKind
{
    /// <summary>Whatever the asset loader reads: screens, pictures, sounds.</summary>
    Asset,

    /// <summary>"address#clip": an animation within a screen.</summary>
    Clip,

    /// <summary>A call to the game server.</summary>
    Call,

    /// <summary>A file or document of the content server.</summary>
    Download,
}

public enum Harm
{
    Missing,
    CutOff,

    /// <summary>The server says no, with a code that means nothing to this call.</summary>
    Refused,

    /// <summary>The server says no, with a code that ends the session.</summary>
    Expelled,

    /// <summary>No answer ever comes.</summary>
    Silent,
}

/// <summary>Something that a road asks for.</summary>
public sealed partial record Need(NeedKind Kind, string Name)
{
    /// <summary>Delivered with the program. Without them there is no game, and nothing to tell a player with.</summary>
    private static readonly string[] Foundations =
        ["ui/title", "ui/styles", "ui/uititle", "ui/uititlevideoplay", "ui/uipatchdownload", "ui/uipopup_system", "ui/parts/agreementtext"];

    public IEnumerable<Harm> Harms => Kind switch
    {
        NeedKind.Asset when Foundations.Contains(Name) => [],
        // What lies on a disk is there or not; only servers keep silent.
        NeedKind.Asset => [Harm.Missing, Harm.CutOff],
        NeedKind.Clip => [Harm.Missing],
        NeedKind.Call => [Harm.Refused, Harm.Expelled, Harm.CutOff, Harm.Silent],
        _ => [Harm.Missing, Harm.CutOff, Harm.Silent],
    };

    /// <summary>
    /// The same for all pictures, models, sounds or texts of one folder. Each screen, each of its clips and each call is one of its own:
    /// what comes of it is another thing each time.
    /// </summary>
    public string Sort => Kind switch
    {
        NeedKind.Asset when !Name.StartsWith("ui/", StringComparison.Ordinal) => $"{Kind} {Path.GetDirectoryName(Name)}/*",
        NeedKind.Download => $"{Kind} {Listed().Replace(Name, "*")}",
        _ => ToString(),
    };

    /// <summary>The files of which a list tells, in contrast to the lists.</summary>
    [GeneratedRegex(@"(?<=^/content/\w+/).+(?=\.(bundle|zip|ogg|png|mp4)$)")]
    private static partial Regex Listed();

    public override string ToString() => $"{Kind} {Name}";
}

/// <summary>Writes down what a walk asks for, and breaks some of these things until `End`.</summary>
internal sealed partial class Trouble(Harm harm, params IReadOnlyCollection<Need> broken)
{
    private readonly HashSet<Need> needs = [], struck = [];
    private volatile bool isOver = broken.Count == 0;
    private int callsUnderWay;

    /// <summary>One thing, or none.</summary>
    public Trouble(Need? broken, Harm harm) : this(harm, broken == null ? [] : [broken])
    {
    }

    public bool IsOver => isOver;

    /// <summary>Called before each frame of the walk.</summary>
    public Action? Frame { get; set; }

    public Harm Harm { get; } = harm;

    public bool HasLostAnswer => broken.Any(static need => need.Kind == NeedKind.Call) && Harm is Harm.CutOff or Harm.Silent;

    /// <summary>Something broken was asked for.</summary>
    public bool HasStruck { get; private set; }

    /// <summary>What of the broken things was asked for.</summary>
    public IReadOnlyCollection<Need> Struck
    {
        get
        {
            lock (needs)
                return [.. struck];
        }
    }

    /// <summary>
    /// The log of a loader names what it misses, at least by its last part. What was broken before the start has no name here.
    /// </summary>
    public bool IsMeantBy(string text) => HasStruck
        && (broken.Count == 0 || Struck.Any(need => text.Contains(need.Name.Split('/', '#')[^1], StringComparison.OrdinalIgnoreCase)));

    public void End() => isOver = true;

    /// <summary>
    /// A call that has no answer yet, a chat that hasn't let the player in, or work on the pool's threads, where the game reads and unpacks.
    /// </summary>
    public bool IsSomethingUnderWay
    {
        get
        {
            ThreadPool.GetMaxThreads(out var most, out _);
            ThreadPool.GetAvailableThreads(out var free, out _);
            return callsUnderWay > 0 || WebCall.UnderWay > 0 || ThreadPool.PendingWorkItemCount > 0
                || GameSessionManager.IsAlive && GameSessionManager.Instance.IrcState == IrcState.Connected
                || most - free > (Thread.CurrentThread.IsThreadPoolThread ? 1 : 0);
        }
    }

    /// <summary>What is broken was broken before the start.</summary>
    public void Strike() => HasStruck = true;

    public IReadOnlyList<Need> Needs
    {
        get
        {
            lock (needs)
                return [.. needs.OrderBy(static need => need.Kind).ThenBy(static need => need.Name, StringComparer.Ordinal)];
        }
    }

    /// <summary>Notes the need, and tells whether it is the one that fails now.</summary>
    private bool Fails(NeedKind kind, string name)
    {
        var need = new Need(kind, name);
        lock (needs)
        {
            needs.Add(need);
            if (isOver || !broken.Contains(need))
                return false;
            struck.Add(need);
            HasStruck = true;
            return true;
        }
    }

    public WireFault? SpoilCall(Protocol protocol) => !Fails(NeedKind.Call, $"{protocol}") ? null : Harm switch
    {
        Harm.Refused => WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost),
        Harm.Expelled => WireFault.Error(WebAPIErrorCode.SessionNotFound),
        Harm.CutOff => new WireFault.Cut(),
        _ => new WireFault.Silence(),
    };

    /// <summary>Before the content server.</summary>
    public void Between(WebApplication app) => app.Use(async (HttpContext call, RequestDelegate next) =>
    {
        Interlocked.Increment(ref callsUnderWay);
        try
        {
            await Answer(call, next);
        }
        finally
        {
            Interlocked.Decrement(ref callsUnderWay);
        }
    });

    private async Task Answer(HttpContext call, RequestDelegate next)
    {
        var path = call.Request.Path.Value!;
        if (call.Request.Method == "POST" || !Fails(NeedKind.Download, path))
        {
            await next(call);
            return;
        }
        switch (Harm)
        {
            case Harm.Missing:
                call.Response.StatusCode = StatusCodes.Status404NotFound;
                break;
            case Harm.Silent:
                await Task.Delay(Timeout.Infinite, call.RequestAborted).ContinueWith(static _ => { }, TaskScheduler.Default);
                break;
            default:
                call.Response.ContentLength = 1000;
                await call.Response.Body.WriteAsync(new byte[100]);
                await call.Response.Body.FlushAsync();
                call.Abort();
                break;
        }
    }

    public AssetSource Between(AssetSource source) => new Spoiled(this, source);

    private sealed class Spoiled(Trouble trouble, AssetSource source) : AssetSource
    {
        public override AssetEntry? Find(string address) =>
            source.Find(address) is AssetEntry entry && !(trouble.Fails(NeedKind.Asset, address) && trouble.Harm == Harm.Missing) ? entry
            : null;

        public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

        public override byte[] Read(AssetEntry entry)
        {
            if (trouble.IsBroken(NeedKind.Asset, entry.Address) && trouble.Harm == Harm.CutOff)
                throw new InvalidDataException($"'{entry.Address}' ends too early.");
            var bytes = source.Read(entry);
            return entry.Kind == "ui" ? trouble.WithoutClip(entry.Address, bytes) : bytes;
        }
    }

    private bool IsBroken(NeedKind kind, string name) => !isOver && broken.Contains(new Need(kind, name));

    /// <summary>Clips stand at the end of a template, a line each, indented below "clips".</summary>
    private byte[] WithoutClip(string address, byte[] template)
    {
        var text = Encoding.UTF8.GetString(template);
        if (!text.Contains("\nclips ", StringComparison.Ordinal))
            return template;
        var start = text.IndexOf("\nclips ", StringComparison.Ordinal);
        var lines = text[start..].Split('\n')
            .Where(line => !(Clip().Match(line) is { Success: true } clip && Fails(NeedKind.Clip, $"{address}#{clip.Groups[1].Value}")));
        return Encoding.UTF8.GetBytes(text[..start] + string.Join('\n', lines));
    }

    [GeneratedRegex(@"^  (\w+) [\d.]+ =")]
    private static partial Regex Clip();
}
