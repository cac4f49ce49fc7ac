using System.Collections;
using System.Diagnostics;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Zorv.Roads.Tests;

/// <summary>
/// What locks a player out is the code that waits, and not the name of what it waits for. So two needs are of one kind when they are of one
/// `Need.Sort`, the same methods of the game ask for them, from the load or the call up to the routine that goes on with it, and the same
/// screen is on top. One of a kind, broken in every harmful way on one road, stands for the others; what waits otherwise is a kind of its own.
/// </summary>
internal sealed partial class Askers : IDisposable
{
    private const string Itself = "what holds it";

    private static readonly Dictionary<MethodBase, string> Names = [];

    private readonly Dictionary<Need, HashSet<string>> kinds = [];
    private MessagingSystem? heard;

    public Askers() => AssetLoader.Asked = address => Note(new(NeedKind.Asset, address));

    /// <summary>Costs some seconds a road; only the whole walk needs it.</summary>
    public static bool AreWanted { get; set; }

    public void Dispose() => AssetLoader.Asked = null;

    /// <summary>Calls are heard of over the game's own bus, which begins anew with each start.</summary>
    public void Listen()
    {
        if (!MessagingSystem.IsAlive || ReferenceEquals(heard, MessagingSystem.Instance))
            return;
        heard = MessagingSystem.Instance;
        heard.AttachListener<SessionStateChangedMessage>(message =>
        {
            if (message is SessionStateChangedMessage { Session: { State: SessionState.WAITING_SERVER_RESPONSE } session })
                Note(new(NeedKind.Call, $"{session.Protocol}"));
            return true;
        });
    }

    /// <summary>Several for a need that is asked for in several ways.</summary>
    public IReadOnlyCollection<string> KindsOf(Need need) => kinds.GetValueOrDefault(need) ?? [$"{need.Sort} by {Itself}"];

    private void Note(Need need)
    {
        if (!kinds.TryGetValue(need, out var known))
            kinds[need] = known = [];
        known.Add($"{need.Sort} by {Caller() ?? Itself} in {TopScreen}");
    }

    private static string TopScreen =>
        UIManager.IsAlive && UIManager.Instance.OpenUIList is [.., var screen] && screen != null ? screen.Name : Itself;

    private static string? Caller()
    {
        var callers = new List<string>();
        foreach (var frame in new StackTrace(2).GetFrames())
        {
            // Calls and loads have one way each, which tells nothing about the caller.
            if (frame.GetMethod() is not { DeclaringType: Type type } method || type.Assembly != typeof(GameMain).Assembly
                || type.Namespace == typeof(NetworkTaskManager).Namespace || type.FullName!.StartsWith(typeof(ResourceService).FullName!, StringComparison.Ordinal))
                continue;
            if (NameOf(method, type) is var name && callers.LastOrDefault() != name)
                callers.Add(name);
            if (method.Name == nameof(IEnumerator.MoveNext))
                break;
        }
        return callers.Count == 0 ? null : string.Join(" < ", callers);
    }

    /// <summary>A routine's steps and a lambda are called after the method in which they are written.</summary>
    private static string NameOf(MethodBase method, Type type)
    {
        if (Names.TryGetValue(method, out var known))
            return known;
        var written = Written().Match($"{type.Name}.{method.Name}");
        while (type.Name.Contains('<', StringComparison.Ordinal) && type.DeclaringType is Type outer)
            type = outer;
        return Names[method] = $"{type.Name}.{(written.Success ? written.Groups[1].Value : method.Name)}";
    }

    [GeneratedRegex(@"<(\w+)>")]
    private static partial Regex Written();
}
