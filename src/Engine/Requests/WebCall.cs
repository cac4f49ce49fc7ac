/*
 * Sends one HTTP request on a worker thread and brings its outcome to the main thread, where
 * routines poll IsDone. Headers, fields and limits must be set before Send, because the worker
 * reads them afterwards. Run builds the request, lets Receive copy the answer into memory or a
 * file, and reports through End, which drops the outcome if the call is already done. An abort and
 * the time limits meet in one linked cancellation source, and Run tells them apart when it fires.
 */
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text;

namespace Zorv.Engine;

/// <summary>
/// The order matters: IsDone takes whatever comes after Processing as an end.
/// </summary>
public enum WebCallState
{
    Initial,
    Processing,
    Finished,
    Failed,
    Aborted,
    ConnectionTimedOut,
    TimedOut,
}

/// <summary>
/// One HTTP exchange that step routines can wait for. It ends on the main thread, in one of its states, whatever happens.
/// Certificates are checked, and gzip answers are unpacked.
/// </summary>
public sealed class WebCall(string url) : IWaitable, IDisposable
{
    /// <summary>
    /// Carries a call's own connect limit through the shared handler to Connect, which gets at it
    /// through the request.
    /// </summary>
    private static readonly HttpRequestOptionsKey<TimeSpan> ConnectKey = new("connect");
    private static readonly HttpClient Reader = MakeClient(followsRedirects: true);

    /// <summary>What is sent may be secret, and is meant for the named server alone.</summary>
    private static readonly HttpClient Poster = MakeClient(followsRedirects: false);

    /// <summary>Forms with a longer field, or a binary one, go out in several parts.</summary>
    private const int LongestPlainField = 256;

    private readonly CancellationTokenSource abort = new();
    private readonly List<(string Name, string Value)> headers = [];
    private readonly List<(string Name, string? Text, byte[]? Bytes)> fields = [];
    private long received;

    public string Url => url;

    public bool IsPost { get; set; }

    /// <summary>Asks for the answer's headers alone.</summary>
    public bool IsHead { get; set; }

    /// <summary>Sent as it is, in place of fields.</summary>
    public byte[]? Body { get; set; }

    public string BodyType { get; set; } = "application/octet-stream";

    public float ConnectSeconds { get; set; } = 20;

    /// <summary>For the whole exchange. A file may take as long as it keeps coming.</summary>
    public float Seconds { get; set; } = 60;

    /// <summary>A call that waits for something to read gives up after so long without a byte.</summary>
    public static float LongestSilence { get; set; } = 15;

    private static int underWay;

    /// <summary>Calls that were sent and have not ended.</summary>
    public static int UnderWay => Volatile.Read(ref underWay);

    /// <summary>A longer answer fails.</summary>
    public long MaxBytes { get; set; } = long.MaxValue;

    /// <summary>Writes the answer there instead of keeping it in memory. The file appears only when it is whole.</summary>
    public string? SaveTo { get; set; }

    public WebCallState State { get; private set; }

    public bool IsDone => State > WebCallState.Processing;

    /// <summary>An answer came and its status counts as success.</summary>
    public bool IsSuccess => State == WebCallState.Finished && StatusCode is >= 200 and < 300;

    public int? StatusCode { get; private set; }

    /// <summary>The server's word for it.</summary>
    public string StatusText { get; private set; } = "";

    public byte[]? Data { get; private set; }

    /// <summary>
    /// Decoded as UTF-8 whatever charset the answer names. Empty when the answer went to a file or
    /// none came whole.
    /// </summary>
    public string Text => Data == null ? "" : Encoding.UTF8.GetString(Data);

    /// <summary>Empty after a success.</summary>
    public string Error { get; private set; } = "";

    public long BytesReceived => Interlocked.Read(ref received);

    /// <summary>When the server tells it.</summary>
    public long? BytesTotal { get; private set; }

    /// <summary>
    /// Stays 0 while the length is unknown, and is 1 after a failure too. With 300 of 1200 bytes it
    /// gives 0.25.
    /// </summary>
    public float Progress => IsDone ? 1 : BytesTotal is > 0 and var total ? Math.Min(1, (float)BytesReceived / total) : 0;

    /// <summary>
    /// Set in End, so GetHeader gives null until the answer is whole. The platform keeps content
    /// headers such as Content-Type apart, so both sets are searched.
    /// </summary>
    private HttpResponseHeaders? answerHeaders;
    private HttpContentHeaders? contentHeaders;

    /// <summary>
    /// Adds and replaces nothing: a name given twice is kept twice.
    /// </summary>
    public void SetHeader(string name, string value) => headers.Add((name, value));

    public void AddField(string name, string value) => fields.Add((name, value, null));

    public void AddField(string name, byte[] value) => fields.Add((name, null, value));

    /// <summary>The first value of an answer's header.</summary>
    public string? GetHeader(string name) =>
        answerHeaders?.TryGetValues(name, out var values) == true || contentHeaders?.TryGetValues(name, out values) == true
        ? values.FirstOrDefault() : null;

    public WebCall Send()
    {
        if (State != WebCallState.Initial)
            throw new InvalidOperationException("A call is sent once.");
        State = WebCallState.Processing;
        // Taken here, since a disposed source no longer hands out its token and Dispose may come
        // before the worker starts.
        var stop = abort.Token;
        // Taken back only when Run returns, so an aborted call counts until its worker has wound
        // down.
        Interlocked.Increment(ref underWay);
        Task.Run(async () =>
        {
            await Run(stop);
            Interlocked.Decrement(ref underWay);
        });
        return this;
    }

    public void Abort()
    {
        if (IsDone)
            return;
        // Must precede the cancel: the worker then reports a failure, which End ignores only
        // because the call is already done.
        State = WebCallState.Aborted;
        Error = "The call was aborted.";
        abort.Cancel();
    }

    /// <summary>Ends a call that is still under way.</summary>
    public void Dispose()
    {
        if (State == WebCallState.Processing)
            Abort();
        abort.Dispose();
    }

    private static HttpClient MakeClient(bool followsRedirects) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = followsRedirects,
        AutomaticDecompression = DecompressionMethods.GZip,
        ConnectCallback = Connect,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        UseCookies = false,
    })
    { Timeout = Timeout.InfiniteTimeSpan };

    private async Task Run(CancellationToken stop)
    {
        using var whole = new CancellationTokenSource(SaveTo == null ? TimeSpan.FromSeconds(Seconds) : Timeout.InfiniteTimeSpan);
        // Fires on an abort, on the limit for the whole, or when the span of ExpectMore runs out.
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(stop, whole.Token);
        // The first span starts before the request goes out, so it also covers connecting and the
        // wait for headers.
        ExpectMore(limit);
        try
        {
            using var request = Build();
            // Returns once the headers are in, so Receive can stream the body and count it on the
            // way. A post uses the client without redirects, so a 302 comes back as the answer
            // itself.
            using var answer = await (IsPost ? Poster : Reader).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token);
            var total = answer.Content.Headers.ContentLength;
            MainThread.Post(() => BytesTotal = total);
            var data = await Receive(answer, limit);
            // An error status still ends as Finished, with an Error such as "404 Not Found" and
            // the server's page in Data.
            End(WebCallState.Finished, answer.IsSuccessStatusCode ? "" : $"{(int)answer.StatusCode} {answer.ReasonPhrase}", answer, data);
        }
        catch (OperationCanceledException) when (!stop.IsCancellationRequested)
        {
            End(WebCallState.TimedOut,
                whole.IsCancellationRequested ? $"No whole answer within {Seconds} seconds."
                    : $"Nothing came for {LongestSilence} seconds.");
        }
        catch (Exception error)
        {
            // The TimeoutException of Connect arrives wrapped by the client. A cancellation by
            // Abort lands here as well.
            var isConnect = error is HttpRequestException { InnerException: TimeoutException };
            End(isConnect ? WebCallState.ConnectionTimedOut : WebCallState.Failed,
                error.InnerException is Exception inner ? $"{error.Message} {inner.Message}" : error.Message);
        }
    }

    private void ExpectMore(CancellationTokenSource limit)
    {
        // Each call restarts the span, as CancelAfter replaces the earlier timer: with 15 seconds,
        // bytes at second 14 allow silence until 29. Posts have no such span.
        if (!IsPost)
            limit.CancelAfter(TimeSpan.FromSeconds(LongestSilence));
    }

    private HttpRequestMessage Build()
    {
        var request = new HttpRequestMessage(IsHead ? HttpMethod.Head : IsPost ? HttpMethod.Post : HttpMethod.Get, url);
        request.Options.Set(ConnectKey, TimeSpan.FromSeconds(ConnectSeconds));
        request.Headers.CacheControl = new CacheControlHeaderValue { NoCache = true };
        if (IsPost)
            request.Content = BuildBody();
        // The request's own set refuses content headers such as Content-Language, which then go to
        // the body's. Without a body they are dropped.
        foreach (var (name, value) in headers)
            if (!request.Headers.TryAddWithoutValidation(name, value))
                request.Content?.Headers.TryAddWithoutValidation(name, value);
        return request;
    }

    private HttpContent BuildBody()
    {
        if (Body != null)
            return new ByteArrayContent(Body) { Headers = { ContentType = MediaTypeHeaderValue.Parse(BodyType) } };
        // A binary field has no Text, and null <= 256 is false, so one such field is enough for
        // multipart. So is a text of 257 characters. No fields at all give an empty plain form.
        if (fields.TrueForAll(static field => field.Text?.Length <= LongestPlainField))
            return new FormUrlEncodedContent(fields.Select(static field => KeyValuePair.Create(field.Name, field.Text!)));
        var form = new MultipartFormDataContent();
        foreach (var (name, text, bytes) in fields)
        {
            if (bytes != null)
                form.Add(new ByteArrayContent(bytes), name, name);
            else
                form.Add(new StringContent(text!), name);
        }
        return form;
    }

    private async Task<byte[]?> Receive(HttpResponseMessage answer, CancellationTokenSource limit)
    {
        await using var stream = await answer.Content.ReadAsStreamAsync(limit.Token);
        // An error page goes to memory even with SaveTo, so it can't replace an earlier file.
        if (SaveTo == null || !answer.IsSuccessStatusCode)
        {
            var memory = new MemoryStream();
            await Copy(stream, memory, limit);
            return memory.ToArray();
        }
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(SaveTo))!);
        // In the same folder, so that the move is a mere rename; the unique part keeps two calls
        // for one target apart.
        var beside = $"{SaveTo}.{Guid.NewGuid():N}.part";
        try
        {
            await using (var file = File.Create(beside))
            {
                await Copy(stream, file, limit);
                // Comes before the move, so that the final name isn't given to content that is
                // still in a cache.
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, SaveTo, overwrite: true);
        }
        finally
        {
            // After a successful move nothing has this name and Delete does nothing; after a fault
            // it removes the partial file.
            File.Delete(beside);
        }
        return null;
    }

    private async Task Copy(Stream from, Stream to, CancellationTokenSource limit)
    {
        var buffer = new byte[64 * 1024];
        for (int count; (count = await from.ReadAsync(buffer, limit.Token)) > 0;)
        {
            await to.WriteAsync(buffer.AsMemory(0, count), limit.Token);
            ExpectMore(limit);
            // Counts unpacked bytes, after writing them. With MaxBytes at 100,000, two full reads
            // of 65,536 make 131,072 and the call fails; exactly MaxBytes passes.
            if (Interlocked.Add(ref received, count) > MaxBytes)
                throw new InvalidDataException($"The answer has more than {MaxBytes} bytes.");
        }
    }

    private void End(WebCallState state, string error, HttpResponseMessage? answer = null, byte[]? data = null)
    {
        // Taken out now, because Run disposes the answer and the posted action may run later.
        var (status, word, general, content) = ((int?)answer?.StatusCode, answer?.ReasonPhrase ?? "", answer?.Headers,
            answer?.Content.Headers);
        // Often the next call waits for this answer. A dozen of them lie between the start and the title.
        MainThread.PostAwaited(() =>
        {
            if (IsDone)
                return;
            StatusCode = status;
            StatusText = word;
            answerHeaders = general;
            contentHeaders = content;
            Data = data;
            Error = error;
            // Comes last, so that IsDone turns true only when the results are in place.
            State = state;
        });
    }

    private static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken stop)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(stop);
        // A call that reuses a pooled connection doesn't come through here, so its limit counts
        // only when a new one is opened.
        if (context.InitialRequestMessage.Options.TryGetValue(ConnectKey, out var seconds))
            limit.CancelAfter(seconds);
        try
        {
            await socket.ConnectAsync(context.DnsEndPoint, limit.Token);
            // From here on the stream closes the socket; the failing paths below must do it
            // themselves.
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch (OperationCanceledException) when (!stop.IsCancellationRequested)
        {
            socket.Dispose();
            // Run recognises this type as a connect timeout. When the handler itself cancels, the
            // filter above lets the cancellation through unchanged.
            throw new TimeoutException($"No connection to {context.DnsEndPoint.Host} within {seconds.TotalSeconds} seconds.");
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }
}
