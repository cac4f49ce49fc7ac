/*
 * Searches the assembly of SessionTask by reflection, so that new messages and calls are tested
 * without being listed here. Messages must differ in their simple names, and calls must accept an
 * answer in which nothing is set. FrameOf leads from a call to the generic base that holds its
 * Accept method and the type of its answer.
 */
using System.Reflection;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Network;

[Collection(Engine.Testing.World.Collection)]
public sealed class CallTests : ScreenTest
{
    private static readonly Type[] Types = typeof(SessionTask).Assembly.GetTypes();

    /// <summary>The bus knows a message by its simple name.</summary>
    [Fact]
    public void No_two_messages_share_a_name() =>
        Assert.Empty(Types.Where(type => type.IsSubclassOf(typeof(BaseMessage)) && !type.IsAbstract).GroupBy(type => type.Name)
            .Where(group => group.Count() > 1).Select(group => group.Key));

    /// <summary>A server leaves out whatever is empty.</summary>
    [Fact]
    public void Every_call_bears_an_answer_without_anything_in_it()
    {
        // Calls may look things up while they are made or take their answer, so tables and saved
        // data come first.
        using var tables = new TablesInMemory();
        tables.WithConstants();
        GameTables.LoadAll();
        ClientSaveDataRepository.Instance.Initialize();
        var faults = new List<string>();
        var calls = Types.Where(type => !type.IsAbstract && FrameOf(type) != null).ToList();
        // Without this floor, a search that found no calls would pass as a success.
        Assert.True(calls.Count > 150, $"{calls.Count} calls");
        foreach (var type in calls)
        {
            var call = typeof(NetworkTaskManager).GetMethod(nameof(NetworkTaskManager.CreateTask))!.MakeGenericMethod(type)
                .Invoke(null, null)!;
            // Fills inputs that are still null and can be made without arguments, so that a fault
            // comes from the empty answer and not from a missing input.
            foreach (var input in type.GetProperties()
                .Where(input => input.SetMethod?.IsPublic == true && input.PropertyType.GetConstructor([]) != null
                    && input.GetValue(call) == null))
                input.SetValue(call, Activator.CreateInstance(input.PropertyType));
            if (call is ItemSelectTicketNetworkTask ticket)
                ticket.ticketItem = new ItemObject(new ItemDB());
            try
            {
                // The second type argument of the base is the answer's type; a new one has nothing
                // but its defaults.
                FrameOf(type)!.GetMethod("Accept")!.Invoke(call, [Activator.CreateInstance(FrameOf(type)!.GenericTypeArguments[1])]);
            }
            catch (TargetInvocationException error) when (error.InnerException is not FormatException)
            {
                // Reflection wraps what the call throws, so the inner error is the one to report.
                // Faults are gathered to show all failing calls at once.
                faults.Add($"{type.Name}: {error.InnerException!.Message} {error.InnerException.StackTrace!.Split('\n')[0]}");
            }
            catch (TargetInvocationException)
            {
                // The call says itself that it can't do without.
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>
    /// Climbs the base types until it meets a closed SessionTask&lt;,&gt;, and gives null when the
    /// chain ends without one.
    /// </summary>
    private static Type? FrameOf(Type? type) =>
        type == null || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(SessionTask<,>) ? type : FrameOf(type.BaseType);
}
