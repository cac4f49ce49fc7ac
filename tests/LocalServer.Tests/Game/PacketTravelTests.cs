/*
 * Sends packet classes through the real client and server code and compares their JSON on both
 * ends, once plain and once with UseEncryptPacket on. Pairs finds the classes by reflection and
 * matches requests with responses of the same Protocol. For each pair the test registers a
 * handler, sends a filled request and waits until the session queue is empty. Differences are
 * gathered in a list rather than asserted one by one, so a single run reports many of them.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Network;

namespace Zorv.LocalServer.Tests;

[Collection(World.Collection)]
public sealed class PacketTravelTests
{
    private static readonly Type[] Packets = [.. typeof(BasePacket).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(BasePacket)))];

    /// <summary>
    /// No constructor or field initializer runs on this object, so Protocol must not depend on
    /// anything they set.
    /// </summary>
    private static Protocol ProtocolOf(Type packet) =>
        ((BasePacket)System.Runtime.CompilerServices.RuntimeHelpers.GetUninitializedObject(packet)).Protocol;

    /// <summary>Each request with an answer of its call, until every class had its turn.</summary>
    private static IEnumerable<(Type Request, Type Response)> Pairs() =>
        Packets.GroupBy(ProtocolOf).Where(call => call.Key != Protocol.Error).SelectMany(call =>
    {
        // With two requests and one response, i runs over 0 and 1 and yields (r0, a0) and (r1,
        // a0): the shorter side is repeated. Each call needs at least one class on both sides, or
        // the remainder divides by zero.
        var (requests, responses) = (call.Where(type => type.IsSubclassOf(typeof(RequestPacket))).ToArray(),
            call.Where(type => type.IsSubclassOf(typeof(ResponsePacket))).ToArray());
        return Enumerable.Range(0, Math.Max(requests.Length, responses.Length))
            .Select(i => (requests[i % requests.Length], responses[i % responses.Length]));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Every_packet_travels_both_ways(bool sealedForm)
    {
        using var world = new World();
        await using var play = new Play(world);
        // Must follow the construction of Play, which switches encryption off.
        GameMain.UseEncryptPacket = sealedForm;
        var faults = new List<string>();
        var count = 0;
        foreach (var (requestType, responseType) in Pairs())
        {
            count++;
            var request = (RequestPacket)Filled.Of(requestType);
            // Emptied for each pair, so an answer that never came can't be mistaken for the
            // previous one.
            string received = "", told = "", heard = "";
            play.Server.On(request.Protocol, requestType, responseType, (_, given) =>
            {
                received = JsonService.SerializePlainObject(given);
                return (ResponsePacket)Filled.Of(responseType);
            }, CallerNeeds.Nothing);
            play.Server.Spoil = _ => null;
            Func<Protocol, string, byte[]?, bool> hear = (_, text, _) =>
            {
                var (protocol, packet) = NetworkService.ParseReceivedString(text);
                told = packet;
                // The answer is read into its class and written out again; a field the class loses
                // makes this differ from the text in told. Under a wrong protocol the name of that
                // protocol is kept instead, which differs as well and appears in the fault.
                heard = protocol == request.Protocol
                    ? JsonService.SerializePlainObject(JsonService.DeserializePlainObject(responseType, packet)) : $"{protocol}";
                return true;
            };
            // The queue ticket is the one call that travels by the gateway address.
            if (request.Protocol == Protocol.Queuing_GetTicket)
                NetworkSender.SendRequestGateway(request, hear, null, null);
            else
                NetworkSender.SendRequest(request, hear, null, null);
            if (!world.Until(() => GameSessionManager.Instance.SessionQueueCount == 0))
                faults.Add($"{requestType.Name} was not answered");
            if (received != JsonService.SerializePlainObject(request))
                faults.Add($"{requestType.Name} changed on its way");
            if (told.Length == 0 || told != heard)
                faults.Add($"{responseType.Name} changed on its way: {heard[..Math.Min(80, heard.Length)]}");
        }
        // The lower bound on count keeps the test from passing when reflection finds few or no
        // classes.
        Assert.True(count > 350 && faults.Count == 0, $"{faults.Count} faults in {count} calls:\n{string.Join('\n', faults.Take(20))}");
    }
}
