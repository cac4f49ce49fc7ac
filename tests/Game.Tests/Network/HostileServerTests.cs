/*
 * Hands broken or endless answers to three readers: the server list, the operators' management
 * data and the chat client. The first two are plain objects whose results are checked at once. The
 * chat test runs a real listener on the loopback address and waits for the client's own events, so
 * it depends on the order of connecting, accepting and writing.
 */
using System.Net;
using System.Net.Sockets;
using Newtonsoft.Json;

namespace Zorv.Game.Tests;

/// <summary>What a client must not believe or bear from a stranger that answers in a server's place.</summary>
public class HostileServerTests
{
    [Theory]
    [InlineData("https://game.example/api/", true)]
    [InlineData("http://127.0.0.1:24080/api/", true)]
    [InlineData("http://game.example/api/", false)]
    [InlineData("ftp://game.example/api/", false)]
    [InlineData("api", false)]
    public void Calls_go_over_safe_addresses_only(string url, bool isKept)
    {
        // The null group stands before the wanted one and another null among its overrides, so the
        // lookup has to step over both.
        var told = new ServerInfoData
        {
            ConnectionGroups = [null!,
            new() { Name = "live", ApiUrl = url, KibanaLogUrl = url, OverrideConnectionGroups = [null!] }]
        };
        var group = told.GetConnectionGroup("live", "1.0.0")!;
        // A refused address becomes null while its group is still returned; plain http passes for
        // the loopback address but not for a named host.
        Assert.Equal(isKept ? (url, url) : (null, null), (group.ApiUrl, group.KibanaLogUrl));
        Assert.Null(told.GetConnectionGroup("test", "1.0.0"));
    }

    [Fact]
    public void Gaps_in_the_operators_lists_are_passed_over()
    {
        // Reflection picks the array properties, so a list added later is tested too.
        var lists = typeof(ManagementData).GetProperties().Where(static list => list.PropertyType.IsArray).ToArray();
        // Each list holds an object, an empty place and a null, of which one entry may remain.
        var text = string.Join(",", lists.Select(static list => $"\"{list.Name}\":[{{}},,null]"));
        var told = JsonConvert.DeserializeObject<ManagementData>($"{{{text}}}")!;
        Assert.All(lists, list => Assert.Single((Array)list.GetValue(told)!));
    }

    [Fact]
    public async Task A_chat_line_without_end_ends_the_chat()
    {
        // Port 0 lets the system choose a free port, which can be read once the listener has
        // started.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var client = new IrcClient("127.0.0.1", ((IPEndPoint)server.LocalEndpoint).Port, 7, "Mina", null);
        var (isRefused, lines) = (new TaskCompletionSource(), 0);
        client.ConnectionRefused += (_, _) => isRefused.TrySetResult();
        client.ReplyReceived += (_, _) => lines++;
        Assert.True(client.Connect());
        using var member = await server.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
        // One whole line comes first and must be counted; the 20,000 letters after it have no line
        // end and must lead to ConnectionRefused, not to a second reply.
        await member.GetStream().WriteAsync(System.Text.Encoding.UTF8.GetBytes("PING :a\r\n" + new string('x', 20_000)),
            TestContext.Current.CancellationToken);
        await isRefused.Task.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
        Assert.Equal(1, lines);
        client.Close();
    }
}
