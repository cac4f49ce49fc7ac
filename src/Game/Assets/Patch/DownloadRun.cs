using System.Buffers;
using System.Collections.Concurrent;
using System.IO.Hashing;
using System.Net;
using Microsoft.Win32.SafeHandles;

namespace Zorv.Assets;

/// <summary>
/// Fetches files on workers of its own. What they have to tell waits in queues until the main thread asks.
/// A file takes its place only when it is whole, and its marker follows it; whatever happens before leaves the old file.
/// </summary>
public sealed class DownloadRun : IDisposable
{
    public const string NotReachable = "NotReachable";

    /// <summary>Small enough to stay in the processor's own memory between the network and the disk.</summary>
    private const int BlockSize = 1 << 17;

    private const int Attempts = 2;

    /// <summary>Whole files take their places together: the disk needs about as long to keep a hundred safe as to keep one.</summary>
    private const int EnoughTogether = 128;
    private const long LongestTogether = 1000;

    /// <summary>A large file goes to the disk while it comes, so that nothing but its end is waited for afterwards.</summary>
    private const int FlushedAtOnce = 64 << 20;

    private static readonly HttpClient Client = new(new SocketsHttpHandler
    {
        UseCookies = false,
        ConnectTimeout = TimeSpan.FromSeconds(20),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        AutomaticDecompression = DecompressionMethods.None,
    })
    { Timeout = Timeout.InfiniteTimeSpan };

    private readonly Guid id = Guid.NewGuid();
    private readonly CancellationTokenSource stop = new();
    private readonly IReadOnlyList<PatchFileInfo> files;
    private readonly TimeSpan limit;
    private readonly Task work;
    private readonly List<(PatchFileInfo File, string Beside)> whole = [];
    private Task settling = Task.CompletedTask;
    private long wholeSince;
    private int next = -1;
    private int ended;
    private long received;
    private long askAgain;

    public DownloadRun(IReadOnlyList<PatchFileInfo> files, int parallel, float limitSeconds)
    {
        this.files = files;
        limit = TimeSpan.FromSeconds(limitSeconds);
        work = Task.Run(() => Run(Math.Min(parallel, files.Count)));
    }

    public bool IsDone => work.IsCompleted;

    public int Ended => Volatile.Read(ref ended);

    public long Received => Interlocked.Read(ref received);

    /// <summary>No further file was begun: the network is gone, or the disk is full.</summary>
    public (PatchStatus Status, PatchFileInfo File, string Detail)? Halted { get; private set; }

    public ConcurrentQueue<PatchFileInfo> Finished { get; } = [];

    public ConcurrentQueue<(PatchFileInfo File, string Message)> Failed { get; } = [];

    /// <summary>The file that last received something, and how far it is.</summary>
    public (PatchFileInfo File, long Received)? Latest { get; private set; }

    /// <summary>Ends what is still under way.</summary>
    public void Dispose()
    {
        stop.Cancel();
        _ = work.ContinueWith(_ => stop.Dispose(), TaskScheduler.Default);
    }

    private async Task Run(int parallel)
    {
        await Task.WhenAll(Enumerable.Range(0, parallel).Select(_ => Task.Run(Work)));
        await settling;
        Settle();
    }

    private async Task Work()
    {
        using var disk = new Disk(this);
        while (!stop.IsCancellationRequested && Interlocked.Increment(ref next) is var index && index < files.Count)
            await Fetch(files[index], disk);
        await disk.Idle();
    }

    private async Task Fetch(PatchFileInfo file, Disk disk)
    {
        try
        {
            for (var attempt = 1; ; attempt++)
            {
                if (!await IsReachable())
                {
                    Halt(PatchStatus.ClientNetworkUnreachable, file, NotReachable);
                    break;
                }
                if (await Try(file, disk) is not string fault)
                    return;
                if (Halted != null)
                    break;
                Volatile.Write(ref askAgain, 0);
                if (attempt == Attempts)
                {
                    Failed.Enqueue((file, fault));
                    break;
                }
                await Task.Delay(TimeSpan.FromSeconds(2), stop.Token);
            }
        }
        catch (OperationCanceledException)
        {
            // The caller that cancelled knows.
        }
        Interlocked.Increment(ref ended);
    }

    private void Halt(PatchStatus status, PatchFileInfo file, string detail)
    {
        Halted = (status, file, detail);
        stop.Cancel();
    }

    private async Task<bool> IsReachable()
    {
        // Asking the system takes as long as fetching a small file.
        if (Environment.TickCount64 is var now && now < Volatile.Read(ref askAgain))
            return true;
        for (var waited = 0; Machine.Network == NetworkReach.None; waited++)
        {
            if (waited == 100)
                return false;
            await Task.Delay(100, stop.Token);
        }
        Volatile.Write(ref askAgain, now + 1000);
        return true;
    }

    /// <summary>Null when the file came whole and is on its way to its place, else what went wrong.</summary>
    private async Task<string?> Try(PatchFileInfo file, Disk disk)
    {
        using var whole = CancellationTokenSource.CreateLinkedTokenSource(stop.Token);
        whole.CancelAfter(limit);
        // A server that says nothing more is given up long before a slow one.
        using var watch = CancellationTokenSource.CreateLinkedTokenSource(whole.Token);
        var silence = TimeSpan.FromSeconds(WebCall.LongestSilence);
        watch.CancelAfter(silence);
        var counted = 0L;
        try
        {
            using var answer = await Client.GetAsync(file.URL, HttpCompletionOption.ResponseHeadersRead, watch.Token);
            answer.EnsureSuccessStatusCode();
            if (answer.RequestMessage?.RequestUri is Uri from && !ServerInfoConnectionGroupData.IsTrusted(from))
                throw new HttpRequestException($"The server leads to {from.Host}, which is not trusted.");
            await using var stream = await answer.Content.ReadAsStreamAsync(watch.Token);
            var crc = new Crc32();
            while (true)
            {
                var (buffer, filled, count) = (disk.Buffer, 0, 0);
                while (filled < BlockSize && (count = await stream.ReadAsync(buffer.AsMemory(filled, BlockSize - filled), watch.Token)) > 0)
                {
                    watch.CancelAfter(silence);
                    filled += count;
                    counted += count;
                    Interlocked.Add(ref received, count);
                    Latest = (file, counted);
                }
                crc.Append(buffer.AsSpan(0, filled));
                var isLast = count == 0 || counted >= file.Size;
                if (counted > file.Size || isLast && (counted != file.Size || crc.GetCurrentHashAsUInt32() != file.Crc))
                    throw new InvalidDataException($"{file.FileName} came damaged: {counted} of {file.Size} bytes.");
                await disk.Write(file, filled, isLast);
                if (isLast)
                    return null;
            }
        }
        catch (Exception error) when (error is not OperationCanceledException || !stop.IsCancellationRequested)
        {
            Interlocked.Add(ref received, -counted);
            await disk.Drop();
            if (error is OperationCanceledException)
                Halt(PatchStatus.ClientNetworkUnreachable, file, NotReachable);
            return error.Message;
        }
    }

    private void Keep(PatchFileInfo file, string beside)
    {
        lock (whole)
        {
            if (whole.Count == 0)
                wholeSince = Environment.TickCount64;
            whole.Add((file, beside));
        }
    }

    /// <summary>Beside the transfer of further files.</summary>
    private void SettleWhenDue()
    {
        lock (whole)
            if (settling.IsCompleted
                && (whole.Count >= EnoughTogether || whole.Count > 0 && Environment.TickCount64 - wholeSince >= LongestTogether))
                settling = Task.Run(Settle);
    }

    private void Settle()
    {
        (PatchFileInfo File, string Beside)[] batch;
        lock (whole)
        {
            batch = [.. whole];
            whole.Clear();
        }
        try
        {
            // A machine that stops now must not find an empty file under the right name. A new name in between would make the disk begin
            // anew.
            Parallel.ForEach(batch, static part =>
            {
                using var file = File.OpenHandle(part.Beside, FileMode.Open, FileAccess.Write);
                RandomAccess.FlushToDisk(file);
            });
            foreach (var (file, beside) in batch)
                File.Move(beside, file.LocalPath, overwrite: true);
            Parallel.ForEach(batch, part =>
            {
                part.File.Mark();
                Finished.Enqueue(part.File);
                Interlocked.Increment(ref ended);
            });
        }
        catch (Exception error)
        {
            HaltAtDisk(batch[0].File, error is AggregateException several ? several.InnerExceptions[0] : error);
            foreach (var (_, beside) in batch)
                File.Delete(beside);
        }
    }

    /// <summary>Asked before the unfinished part makes room again.</summary>
    private void HaltAtDisk(PatchFileInfo file, Exception error)
    {
        var isFull = Machine.IsDiskFull(error) || Machine.FreeBytes(Path.GetDirectoryName(file.LocalPath)!) < file.Size;
        Halt(isFull ? PatchStatus.DiskFull : PatchStatus.DownloadBundleFailed, file, error.Message);
    }

    /// <summary>Writes one block while the next one comes in, also when that belongs to the next file.</summary>
    private sealed class Disk(DownloadRun run) : IDisposable
    {
        private byte[] free = ArrayPool<byte>.Shared.Rent(BlockSize), busy = ArrayPool<byte>.Shared.Rent(BlockSize);
        private Task work = Task.CompletedTask;
        private Task flushing = Task.CompletedTask;
        private FileStream? output;
        private int unflushed;

        public byte[] Buffer => free;

        public Task Idle() => work;

        public async Task Write(PatchFileInfo file, int count, bool isLast)
        {
            await work;
            run.stop.Token.ThrowIfCancellationRequested();
            (free, busy) = (busy, free);
            work = Task.Run(() => Store(file, count, isLast));
        }

        private void Store(PatchFileInfo file, int count, bool isLast)
        {
            // A run that was stopped may still hold its own, and so may another game on the same device.
            var beside = $"{file.LocalPath}.{run.id:N}.part";
            try
            {
                // A large file takes its room at once, so that a full disk is known before the transfer.
                output ??= new FileStream(beside, new FileStreamOptions
                {
                    Mode = FileMode.Create,
                    Access = FileAccess.Write,
                    Share = FileShare.None,
                    BufferSize = 0,
                    PreallocationSize = isLast ? 0 : file.Size,
                });
                output.Write(busy, 0, count);
                unflushed += count;
                if (isLast)
                {
                    EndFlush();
                    Close();
                    run.Keep(file, beside);
                }
                else if (unflushed >= FlushedAtOnce)
                {
                    EndFlush();
                    BeginFlush(output.SafeFileHandle);
                }
            }
            catch (Exception error)
            {
                run.HaltAtDisk(file, error);
                Remove();
            }
            run.SettleWhenDue();
        }

        private void BeginFlush(SafeFileHandle file)
        {
            unflushed = 0;
            flushing = Task.Run(() => RandomAccess.FlushToDisk(file));
        }

        /// <summary>Fails when the flush did. The system tells that once, so each is asked.</summary>
        private void EndFlush() => flushing.GetAwaiter().GetResult();

        /// <summary>Forgets a file that will not come whole.</summary>
        public async Task Drop()
        {
            await work;
            Remove();
        }

        private void Remove()
        {
            if (output == null)
                return;
            var beside = output.Name;
            Close();
            File.Delete(beside);
        }

        private void Close()
        {
            flushing = Task.CompletedTask;
            unflushed = 0;
            output?.Dispose();
            output = null;
        }

        public void Dispose()
        {
            Remove();
            ArrayPool<byte>.Shared.Return(free);
            ArrayPool<byte>.Shared.Return(busy);
        }
    }
}
