using System.Reflection;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>All request classes of the client against a server that fails them: whoever waits hears of the end, and no input stays locked.</summary>
[Collection(World.Collection)]
public sealed class EveryCallEndsTests
{
    private static readonly MethodInfo Create = typeof(NetworkTaskManager).GetMethod(nameof(NetworkTaskManager.CreateTask))!;

    public static TheoryData<string, WireFault> Faults => new()
    {
        { "refused", WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost) },
        { "unreadable", new WireFault.Other("<html>proxy</html>") },
        { "another call's answer", new WireFault.Other("""{"protocol":"Mail_List","packet":"{}"}""") },
    };

    [Theory]
    [MemberData(nameof(Faults), DisableDiscoveryEnumeration = true)]
    public async Task Every_call_ends_and_frees_the_input(string fault, WireFault answer)
    {
        using var world = new World { Pace = 1 / 1000f };
        await using var play = new Play(world);
        using var tables = play.Server.Tables.Use();
        play.LogIn();
        play.Server.Spoil = _ => answer;
        var (faults, calls) = (new List<string>(), 0);
        foreach (var type in typeof(SessionTask).Assembly.GetTypes().Where(static type => type is { IsAbstract: false, ContainsGenericParameters: false } && type.IsSubclassOf(typeof(SessionTask)) && type.GetConstructor([]) != null))
        {
            calls++;
            UIManager.CanInputLayer.ForceTouchOn();
            var task = (AbstractNetworkTask)Create.MakeGenericMethod(type).Invoke(null, [])!;
            TaskState? end = null;
            NetworkTaskManager.Request(task, state => end = state);
            if (!world.Until(() => end != null, 3))
                faults.Add($"{type.Name} never ends");
            // The message that tells of it may still be opening.
            if (!world.Until(static () => UIManager.CanInputLayer.CanInput, 3))
                faults.Add($"{type.Name} locks the input");
        }
        Assert.True(calls > 250);
        Assert.True(faults.Count == 0, $"{fault}: {string.Join("\n", faults)}\n{string.Join("\n", world.Lines.TakeLast(20))}");
    }
}
