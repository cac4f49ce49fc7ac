/*
 * Compares the call rate of the game's own client with that of a bare HttpClient, against one
 * local server, first in the plain form and then in the gateway's. For each form both sides run
 * once unrecorded, then five times in turn, and the medians are set against each other. The form
 * is chosen by a static switch in GameMain, which has to be set before Client runs.
 */
using System.Diagnostics;
using System.Net.Http.Headers;
using Zorv.App;
using Zorv.Core;
using Zorv.Engine;
using Zorv.Network;

namespace Zorv.Bench;

/// <summary>
/// Game calls through the whole client, one after another as the game sends them, beside a bare HttpClient that posts the same bytes, in
/// turn.
/// </summary>
internal static class GameCalls
{
    private const int Turns = 5, Calls = 1000;

    public static IEnumerable<string> Run()
    {
        using var server = new CalledServer();
        try
        {
            foreach (var isSealed in new[] { false, true })
            {
                GameMain.UseEncryptPacket = isSealed;
                Client();
                Bare(server.Root, isSealed);
                // Each pair is evaluated from left to right, so client and bare runs alternate and
                // a slow spell of the machine touches both. ToList matters: without it, each of
                // the two medians below would run all measurements again.
                var turns = Enumerable.Range(0, Turns).Select(_ => (Client: Client(), Bare: Bare(server.Root, isSealed))).ToList();
                var (ours, bare) = (Middle(turns.Select(static turn => turn.Client)), Middle(turns.Select(static turn => turn.Bare)));
                yield return $"{(isSealed ? "gateway's form" : "plain form")}: {ours:0} calls/s, bare HttpClient {bare:0} calls/s, {ours / bare:0.00} times";
            }
        }
        finally
        {
            // The switch is static and outlives this method, so it is set back even if a call
            // throws or the caller stops enumerating and disposes the iterator.
            GameMain.UseEncryptPacket = false;
        }
    }

    private static double Middle(IEnumerable<double> values) => values.Order().ElementAt(Turns / 2);

    private static double Client()
    {
        var answers = 0;
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < Calls; i++)
        {
            // A call is queued here and answered during the frames below. The next one starts only
            // when the queue is empty, so calls never overlap.
            NetworkTaskManager.RequestCommon<SystemVersionRequest, SystemVersionResponse>(new(), _ => answers++);
            // The clock stands still, so that frames may follow each other as fast as they can.
            while (GameSessionManager.Instance.SessionQueueCount > 0) GameLoop.Frame(0);
        }
        // An empty queue alone doesn't prove success, so a rate is given only if the callback ran
        // for all 1000 calls.
        return answers == Calls ? Calls / watch.Elapsed.TotalSeconds
            : throw new InvalidOperationException($"{answers} of {Calls} calls were answered.");
    }

    /// <summary>Calls a second.</summary>
    internal static double Bare(string root, bool isSealed)
    {
        // Packet, envelope and form are built once, before the clock starts. The loop therefore
        // measures only building the request, sending it and reading the answer.
        var packet = JsonService.SerializePlainObject(new SystemVersionRequest { Hash = RequestPacket.CreateHash(1), Resendable = false });
        var envelope = PacketCryptManager.Instance.RequestToBinary((int)Protocol.System_Version, packet);
        KeyValuePair<string, string>[] form = [new("protocol", ProtocolHashHelper.GetHash((int)Protocol.System_Version)),
            new("encode", "True"), new("packet", GzipCompressService.Compress(packet))];
        using var client = new HttpClient();
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < Calls; i++)
        {
            // HttpClient refuses to send the same request message twice, so each turn builds a new
            // one around the same bytes.
            using var request = new HttpRequestMessage(HttpMethod.Post, root + (isSealed ? "/api/gateway" : "/api/system/version"));
            request.Content = isSealed ? new MultipartFormDataContent { { new ByteArrayContent(envelope), "zorv", "zorv" } }
                : new FormUrlEncodedContent(form);
            request.Headers.AcceptEncoding.Add(new StringWithQualityHeaderValue("gzip"));
            if (isSealed) request.Headers.Add("zorv", "1");
            using var answer = client.Send(request);
            using var reader = new StreamReader(answer.EnsureSuccessStatusCode().Content.ReadAsStream());
            // A success status isn't enough: the body must also name the protocol, or the whole
            // run stops.
            if (!reader.ReadToEnd().Contains("System_Version")) throw new InvalidOperationException("The server refused the call.");
        }
        return Calls / watch.Elapsed.TotalSeconds;
    }
}
