/*
 * Runs the client's request classes one after another against a server that spoils its answer to
 * them, once for each kind of fault. A single world and login serve a whole run: reflection finds
 * the task types, each is created, filled with inputs and requested, and the test then waits for
 * its callback and for the input layer to open again. Failures are gathered by type name and
 * asserted once after the loop, so one run names all the tasks that misbehave.
 */
using System.Reflection;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// All request classes of the client against a server that fails them: callers hear of the end, and no input stays locked.
/// </summary>
[Collection(World.Collection)]
public sealed class EveryCallEndsTests
{
    /// <summary>
    /// CreateTask is generic and the task types are known only at run time, so the loop closes this
    /// method over each type before invoking it.
    /// </summary>
    private static readonly MethodInfo Create = typeof(NetworkTaskManager).GetMethod(nameof(NetworkTaskManager.CreateTask))!;

    public static TheoryData<string, WireFault> Faults => new()
    {
        { "refused", WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost) },
        { "unreadable", new WireFault.Other("<html>proxy</html>") },
        { "another call's answer", new WireFault.Other("""{"protocol":"Mail_List","packet":"{}"}""") },
        { "cut off", new WireFault.Cut() },
        { "dropped", new WireFault.Dropped() },
        { "lost", new WireFault.Silence() },
    };

    /// <summary>
    /// Keeps only types that CreateTask can be closed over and built without arguments: concrete,
    /// non-generic subclasses of SessionTask with a public parameterless constructor. A new request
    /// class of that shape joins the test by itself.
    /// </summary>
    private static IEnumerable<Type> Calls => typeof(SessionTask).Assembly.GetTypes().Where(static type =>
        type is { IsAbstract: false, ContainsGenericParameters: false } && type.IsSubclassOf(typeof(SessionTask))
        && type != typeof(CommonNetworkTask) && type.GetConstructor([]) != null);

    /// <summary>Without these some calls have nothing to send.</summary>
    private static void Fill(object task)
    {
        // Touches only writable properties that are still null and whose type is declared under
        // Zorv, so strings and framework collections stay as they are. Stage and item inputs get
        // real values, others an empty instance, and a type without a parameterless constructor
        // stays null.
        foreach (var input in task.GetType().GetProperties()
            .Where(input => input.CanWrite && input.PropertyType.Namespace?.StartsWith("Zorv", StringComparison.Ordinal) == true
                && input.GetValue(task) == null))
            if (input.PropertyType == typeof(CampaignStageInfo))
                input.SetValue(task, DataManager.Need<CampaignData>().GetStageInfo(1011101));
            else if (input.PropertyType == typeof(ItemObject))
                input.SetValue(task, new ItemObject(new ItemDB { UniqueId = 10 }));
            else if (input.PropertyType.GetConstructor([]) != null)
                input.SetValue(task, Activator.CreateInstance(input.PropertyType));
    }

    [Theory]
    [MemberData(nameof(Faults), DisableDiscoveryEnumeration = true)]
    public async Task Every_call_ends_and_frees_the_input(string fault, WireFault answer)
    {
        using var world = new World { Pace = 1 / 1000f };
        await using var play = new Play(world);
        using var tables = play.Server.Tables.Use();
        play.LogIn();
        var hasArrived = false;
        play.Server.Spoil = _ =>
        {
            // Proves that the request got as far as the server; without it a task that gave up
            // before sending would pass as ended.
            hasArrived = true;
            return answer;
        };
        var usual = WebCallMessage.LongestSeconds;
        // With silence no answer comes to end the wait, so the limit is cut to 0.05 seconds. The
        // setting is static and outlives this test, hence the old value is kept and put back after
        // the loop.
        WebCallMessage.LongestSeconds = answer is WireFault.Silence ? 0.05f : usual;
        var (faults, calls) = (new List<string>(), 0);
        foreach (var type in Calls)
        {
            calls++;
            hasArrived = false;
            play.Notices.Clear();
            // Clears any lock left by the type before, so that a task is not blamed for its
            // predecessor.
            UIManager.CanInputLayer.ForceTouchOn();
            var task = (AbstractNetworkTask)Create.MakeGenericMethod(type).Invoke(null, [])!;
            Fill(task);
            TaskState? end = null;
            NetworkTaskManager.Request(task, state => end = state);
            // A player that hears nothing is asked whether to go on waiting, and has had enough.
            if (world.Until(() => end != null || play.Notices is [.., { Cancel: not null }], 3) && end == null)
                play.Notices[^1].Cancel!();
            if (!world.Until(() => end != null, 3))
                faults.Add($"{type.Name} never ends");
            if (!hasArrived && answer is not WireFault.Silence)
                faults.Add($"{type.Name} is never sent");
            // The message that tells of it may still be opening.
            if (!world.Until(static () => UIManager.CanInputLayer.CanInput, 3))
                faults.Add($"{type.Name} locks the input");
        }
        WebCallMessage.LongestSeconds = usual;
        // Guards against a filter that finds too little: with no types the loop would report no
        // faults and the test would pass.
        Assert.True(calls > 300);
        Assert.True(faults.Count == 0, $"{fault}: {string.Join("\n", faults)}\n{string.Join("\n", world.Lines.TakeLast(20))}");
    }
}
