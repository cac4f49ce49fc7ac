/*
 * Carries text lines between one socket and the chat server. Run keeps two loops going: Read cuts
 * the incoming bytes into lines for a callback, while Write alone empties the queue that Send
 * fills, so lines never mix on the wire. When reading ends, for whatever reason, writing is ended
 * with it.
 */
using System.Buffers;
using System.IO.Pipelines;
using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;

namespace Zorv.LocalServer;

/// <summary>One connection to the chat. A member that reads too slowly, or says nothing when asked, is dropped.</summary>
internal sealed class ChatMember(TcpClient connection) : IDisposable
{
    private const int LongestLine = 16 * 1024, LinesWaiting = 1000;
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(60);

    private readonly Channel<string> waiting = System.Threading.Channels.Channel.CreateBounded<string>(LinesWaiting);

    /// <summary>Null until a valid invitation was shown.</summary>
    public ChatServer.Guest? Self { get; set; }

    /// <summary>0 until then.</summary>
    public long Account => Self?.Account ?? 0;

    /// <summary>
    /// Names the room of the invitation, also before joining and after leaving; it doesn't prove
    /// membership.
    /// </summary>
    public string? Room => Self?.Room;

    public string Nick { get; set; } = "";

    public bool IsKnown { get; set; }

    public void Send(string line)
    {
        // Never waits, so it may be called under the server's lock. A full queue refuses the
        // write, and closing the connection then makes Read end.
        if (!waiting.Writer.TryWrite(line + "\n"))
            connection.Dispose();
    }

    /// <summary>Ends with the connection.</summary>
    public async Task Run(Action<string> take, CancellationToken stop)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(stop);
        var writing = Write(end.Token);
        try
        {
            await Read(take, end.Token);
        }
        finally
        {
            end.Cancel();
            // Waits for the writer but swallows its error, which would otherwise hide the one from
            // Read.
            await writing.ContinueWith(static _ => { }, TaskScheduler.Default);
        }
    }

    private async Task Write(CancellationToken stop)
    {
        await foreach (var line in waiting.Reader.ReadAllAsync(stop))
            await connection.GetStream().WriteAsync(Encoding.UTF8.GetBytes(line), stop);
    }

    private async Task Read(Action<string> take, CancellationToken stop)
    {
        var reader = PipeReader.Create(connection.GetStream());
        for (var isAsked = false; ;)
        {
            using var quiet = CancellationTokenSource.CreateLinkedTokenSource(stop);
            quiet.CancelAfter(Quiet);
            ReadResult read;
            try
            {
                read = await reader.ReadAsync(quiet.Token);
            }
            catch (OperationCanceledException) when (!stop.IsCancellationRequested && !isAsked)
            {
                Send("PING :chat.local");
                isAsked = true;
                continue;
            }
            // Any bytes count as an answer, not just a PONG. Total silence ends the connection
            // after two pauses, about 120 seconds.
            isAsked = false;
            var buffer = read.Buffer;
            while (buffer.PositionOf((byte)'\n') is SequencePosition end)
            {
                take(Encoding.UTF8.GetString(buffer.Slice(0, end)).TrimEnd('\r'));
                buffer = buffer.Slice(buffer.GetPosition(1, end));
            }
            // Only the unfinished rest is measured here, as whole lines have been cut off above.
            if (read.IsCompleted || buffer.Length > LongestLine)
                return;
            // Keeps the unfinished rest but marks it as seen, so the next read waits for new bytes
            // instead of returning the same ones at once.
            reader.AdvanceTo(buffer.Start, buffer.End);
        }
    }

    public void Dispose() => connection.Dispose();
}
