using System.Diagnostics;

namespace Zorv.ContentBuilder;

/// <summary>The installed ffmpeg, which encodes what the builder hears and draws.</summary>
internal static class Ffmpeg
{
    /// <param name="feed">Writes what ffmpeg reads from its input, if it reads any.</param>
    public static void Run(IEnumerable<string> words, Action<Stream>? feed = null)
    {
        var start = new ProcessStartInfo("ffmpeg", ["-v", "error", "-y", .. words])
        {
            RedirectStandardInput = true,
            RedirectStandardError = true
        };
        using var process = Begin(start);
        var errors = process.StandardError.ReadToEndAsync();
        try
        {
            feed?.Invoke(process.StandardInput.BaseStream);
            process.StandardInput.Close();
        }
        catch (IOException)
        {
            // The program has ended early; its own words tell why.
        }
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidOperationException($"ffmpeg failed: {errors.Result.Trim()}");
    }

    private static Process Begin(ProcessStartInfo start)
    {
        try { return Process.Start(start)!; }
        catch (System.ComponentModel.Win32Exception fault)
        {
            throw new InvalidOperationException(
            "ffmpeg is missing: install the package ffmpeg", fault);
        }
    }
}
