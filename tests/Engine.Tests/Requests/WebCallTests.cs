/*
 * Runs WebCall against a small HTTP server inside the test process. The constructor finds a port,
 * starts the listener and lets Serve answer on the thread pool, while the test thread runs frames
 * through World until a call is done. Serve echoes the method, the body and one header, so the
 * answer shows what was sent, and the path picks cases such as a redirect or no answer. Dispose
 * closes the server, which also ends Serve.
 */
using System.IO.Compression;
using System.Net;
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class WebCallTests : IDisposable
{
    private readonly World world = new();
    private readonly HttpListener server = new();
    private readonly string home;

    public WebCallTests()
    {
        // Port 0 lets the system choose a free port. The probe has to be closed before the
        // listener can take that port, hence the inner block.
        using (var probe = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            home = $"http://localhost:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        }
        server.Prefixes.Add(home);
        server.Start();
        Task.Run(Serve);
    }

    public void Dispose()
    {
        server.Close();
        world.Dispose();
    }

    private async Task Serve()
    {
        while (server.IsListening)
        {
            HttpListenerContext call;
            try
            {
                call = await server.GetContextAsync();
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
            {
                // Closing the server makes the waiting GetContextAsync throw, so this is the
                // normal way out of the loop.
                return;
            }
            // These requests are left open without an answer, so the call can end only through one
            // of its own time limits.
            if (call.Request.Url!.AbsolutePath is "/slow" or "/silent")
                continue;
            var body = await new StreamReader(call.Request.InputStream).ReadToEndAsync();
            var answer = Encoding.UTF8.GetBytes($"{call.Request.HttpMethod} {body} {call.Request.Headers["X-Test"]}");
            call.Response.StatusCode = call.Request.Url.AbsolutePath == "/gone" ? 404 : 200;
            call.Response.AddHeader("X-Answer", "yes");
            if (call.Request.Url.AbsolutePath == "/moved")
            {
                call.Response.StatusCode = 307;
                call.Response.RedirectLocation = home;
            }
            if (call.Request.Headers["Accept-Encoding"]?.Contains("gzip") == true)
            {
                var packed = new MemoryStream();
                // The packed bytes are complete only once the GZipStream is disposed, so they are
                // read after this block, and the content length is taken later still, from the
                // packed size.
                using (var zip = new GZipStream(packed, CompressionMode.Compress, leaveOpen: true))
                    zip.Write(answer);
                answer = packed.ToArray();
                call.Response.AddHeader("Content-Encoding", "gzip");
            }
            call.Response.ContentLength64 = answer.Length;
            await call.Response.OutputStream.WriteAsync(answer);
            call.Response.Close();
        }
    }

    /// <summary>
    /// A null status marks the rows in which no answer arrives. A GET has no body, hence the two
    /// spaces in "GET  here". The redirect is followed for a GET, but handed back as 307 for a
    /// POST.
    /// </summary>
    [Theory]
    [InlineData("", false, WebCallState.Finished, 200, "GET  here")]
    [InlineData("", true, WebCallState.Finished, 200, "POST name=a+b%26c here")]
    [InlineData("gone", false, WebCallState.Finished, 404, "GET  here")]
    [InlineData("moved", false, WebCallState.Finished, 200, "GET  here")]
    [InlineData("moved", true, WebCallState.Finished, 307, "POST name=a+b%26c here")]
    [InlineData("slow", false, WebCallState.TimedOut, null, "")]
    [InlineData("silent", false, WebCallState.TimedOut, null, "")]
    [InlineData("abort", false, WebCallState.Aborted, null, "")]
    [InlineData("nowhere", false, WebCallState.Failed, null, "")]
    public void Every_call_ends_with_its_answer_or_its_reason(string path, bool post, WebCallState state, int? status, string text)
    {
        using var call = new WebCall(path == "nowhere" ? "http://localhost:1/" : home + path)
        {
            IsPost = post,
            Seconds = path == "slow" ? 0.2f : 60
        };
        // The two limits are tested apart: slow runs into Seconds, which covers the call, while
        // silent keeps Seconds at 60 and runs into LongestSilence.
        var usual = WebCall.LongestSilence;
        WebCall.LongestSilence = path == "silent" ? 0.2f : usual;
        call.SetHeader("X-Test", "here");
        if (post)
            call.AddField("name", "a b&c");
        call.Send();
        if (path == "abort")
            call.Abort();
        var isDone = world.Until(() => call.IsDone);
        // The limit is static, so it is put back before the asserts; a failing assert would
        // otherwise leave 0.2 s to later tests.
        WebCall.LongestSilence = usual;
        Assert.True(isDone);
        Assert.Equal((state, status, text, status == 200), (call.State, call.StatusCode, call.Text, call.IsSuccess));
        Assert.Equal(call.IsSuccess, call.Error == "");
        if (status != null)
            Assert.Equal("yes", call.GetHeader("x-answer"));
    }

    [Fact]
    public void An_answer_asks_for_the_next_frame_at_once()
    {
        using var call = new WebCall(home).Send();
        Assert.False(MainThread.IsAwaited);
        // Spins without running frames, because a frame would finish the call and clear the very
        // flag that is awaited.
        Assert.True(SpinWait.SpinUntil(static () => MainThread.IsAwaited, TimeSpan.FromSeconds(20)));
        world.Frames(1);
        Assert.Equal((true, false), (call.IsDone, MainThread.IsAwaited));
    }

    [Fact]
    public void A_download_appears_whole()
    {
        var folder = Directory.CreateTempSubdirectory();
        // The folder "deep" does not exist yet, so the call has to create it.
        var file = Path.Combine(folder.FullName, "deep", "file.txt");
        var call = new WebCall(home) { SaveTo = file }.Send();
        Assert.True(world.Until(() => call.IsDone));
        Assert.True(call.IsSuccess, call.Error);
        Assert.Equal("GET  ", File.ReadAllText(file));
        // Only the finished file may be there, with no partial download left beside it under
        // another name.
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(file)!));
        folder.Delete(true);
    }
}
