using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Zorv.LocalServer.Tests;

public sealed class ContentServerTests
{
    /// <summary>Whoever takes a signal says so in its context, which all listeners share; the first to listen hears it last.</summary>
    [Fact]
    public async Task The_server_leaves_the_wish_to_end_to_its_process()
    {
        var isTaken = new TaskCompletionSource<bool>();
        using var last = PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal =>
        {
            isTaken.TrySetResult(signal.Cancel);
            signal.Cancel = true;
        });
        var folder = Directory.CreateTempSubdirectory("served");
        await using (await ContentServer.Start(folder.FullName, 0))
        {
            using var kill = Process.Start("kill", ["-TERM", Environment.ProcessId.ToString()]);
            Assert.False(await isTaken.Task.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken));
        }
        folder.Delete(true);
    }
}
