/*
 * Runs real content servers on temporary folders to check whom they answer, which port they take
 * and how they treat a signal to end. Each server is disposed at the end of its block, before the
 * folder it serves is deleted.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Alone, since other tests' servers hear the same signals.</summary>
[Collection(World.Collection)]
public sealed class ContentServerTests
{
    /// <summary>A page in the player's browser can send to this machine as well as the game.</summary>
    [Theory]
    [InlineData(null, null, 200)]
    [InlineData("localhost", null, 200)]
    [InlineData("evil.example", null, 403)]
    [InlineData(null, "https://evil.example", 403)]
    public async Task Only_this_machine_is_served(string? host, string? origin, int status)
    {
        var folder = Directory.CreateTempSubdirectory("served");
        await using (var server = await ContentServer.Start(folder.FullName, 0))
        {
            using var client = new HttpClient();
            using var call = new HttpRequestMessage(HttpMethod.Get, server.ServerInfoUrl);
            // Null leaves the header to be taken from the address; another value changes only the
            // name asked for, as the call still reaches this server.
            call.Headers.Host = host;
            if (origin != null)
                call.Headers.Add("Origin", origin);
            using var answer = await client.SendAsync(call, TestContext.Current.CancellationToken);
            Assert.Equal(status, (int)answer.StatusCode);
        }
        folder.Delete(true);
    }

    [Fact]
    public async Task A_second_game_finds_a_port_of_its_own()
    {
        var folder = Directory.CreateTempSubdirectory("served");
        // The second server is asked to take the port the first still holds, so it has to move to
        // another.
        await using (var first = await ContentServer.Start(folder.FullName, 0))
        await using (var second = await ContentServer.Start(folder.FullName, new Uri(first.Root).Port))
        {
            using var client = new HttpClient();
            Assert.NotEqual(first.Root, second.Root);
            // The served information must name the second server's own root, or its client would
            // be sent to the first.
            Assert.Contains(second.Root, await client.GetStringAsync(second.ServerInfoUrl, TestContext.Current.CancellationToken));
        }
        folder.Delete(true);
    }

    /// <summary>A listener that takes a signal says so in its context, which all share; the first to listen hears it last.</summary>
    [Fact]
    public async Task The_server_leaves_the_wish_to_end_to_its_process()
    {
        var isTaken = new TaskCompletionSource<bool>();
        // Registered before the server starts, so any handler of the server's runs earlier and its
        // answer can be read here.
        using var last = PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal =>
        {
            // Cancel is read before it is set: the result shows what the others left, and setting
            // it afterwards keeps the test process alive.
            isTaken.TrySetResult(signal.Cancel);
            signal.Cancel = true;
        });
        var folder = Directory.CreateTempSubdirectory("served");
        await using (await ContentServer.Start(folder.FullName, 0))
        {
            // The signal goes to the test process itself, through the system's kill command.
            using var kill = Process.Start("kill", ["-TERM", Environment.ProcessId.ToString()]);
            // False means that no later listener claimed the signal; if it never arrives, the wait
            // throws after ten seconds.
            Assert.False(await isTaken.Task.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken));
        }
        folder.Delete(true);
    }
}
