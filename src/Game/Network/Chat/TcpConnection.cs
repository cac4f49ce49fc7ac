using System.Net.Sockets;
using System.Text;

namespace Zorv.Network;

/// <summary>A connection that speaks in lines.</summary>
public class TcpConnection(string server, int port) : IDisposable
{
    /// <summary>A server that hangs must not hang its client.</summary>
    private static readonly TimeSpan ConnectTime = TimeSpan.FromSeconds(3), SendTime = TimeSpan.FromSeconds(1);

    private readonly Lock sending = new();
    private bool disposed;

    public string Server => server;

    public int Port => port;

    public TcpClient? TcpClient { get; private set; }

    public NetworkStream? NetworkStream { get; private set; }

    public bool IsConnected => TcpClient?.Connected == true;

    /// <summary>Waits a few seconds at most, so it belongs on a thread that may.</summary>
    public virtual bool Connect()
    {
        if (string.IsNullOrEmpty(server) || port == 0)
            return false;
        var client = new TcpClient { NoDelay = true, SendTimeout = (int)SendTime.TotalMilliseconds };
        try
        {
            using var limit = new CancellationTokenSource(ConnectTime);
            client.ConnectAsync(server, port, limit.Token).AsTask().GetAwaiter().GetResult();
            TcpClient = client;
            NetworkStream = client.GetStream();
            return true;
        }
        catch (Exception error) when (error is SocketException or IOException or OperationCanceledException or ObjectDisposedException
            or ArgumentException)
        {
            client.Dispose();
            return false;
        }
    }

    /// <summary>One line, whatever the text holds: what would begin another becomes a blank.</summary>
    public void Send(string message)
    {
        var bytes = Encoding.UTF8.GetBytes(message.Replace('\r', ' ').Replace('\n', ' ').Replace('\0', ' ') + '\n');
        lock (sending)
        {
            var stream = NetworkStream ?? throw new IOException("The chat is not connected.");
            try
            {
                stream.Write(bytes);
            }
            catch (ObjectDisposedException error)
            {
                throw new IOException("The chat was closed.", error);
            }
            catch (IOException)
            {
                // Half a line may be on its way, and the next one would continue it.
                Disconnect();
                throw;
            }
        }
    }

    public void Disconnect()
    {
        var client = TcpClient;
        TcpClient = null;
        NetworkStream = null;
        client?.Dispose();
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (disposed)
            return;
        disposed = true;
        Disconnect();
    }
}
