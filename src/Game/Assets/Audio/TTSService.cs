/*
 * Fetches, checks, stores and loads the voice pack for the player's name. The encoded name builds
 * both the local paths and the server addresses, and without a name they are empty, which turns
 * the checks and downloads into quiet misses. The usual path is DownloadHash, NeedDownload, then
 * DownLoadZipFile, which unpacks into a folder of its own and swaps that in as the last step.
 * LoadTTSClip then reads one numbered recording through WaveFile, on a worker thread. Downloads
 * and loads run as routines on ResourcePatcher and report through their callbacks, failures
 * included.
 */
using System.Collections;
using System.IO.Compression;
using System.Text;

namespace Zorv.Assets;

/// <summary>Clips in which characters say the name that the player chose: one pack a name, made by the content server.</summary>
public static class TTSService
{
    private const string DefaultClip = "audio/voc_jp/jp_np0001/np0001_default_tts",
        DefaultClip2 = "audio/voc_jp/jp_np0035/np0035_default_tts";
    /// <summary>
    /// 64 MiB, used twice: as the limit of the download and as the limit of all unpacked entries
    /// together.
    /// </summary>
    private const long LargestPack = 64 << 20;
    private const long LongestLipsync = 1 << 16;
    /// <summary>
    /// Reported when the server answers without a usable length, so that the size differs from the
    /// 0 of a failed call.
    /// </summary>
    private const float UnknownMegabytes = 0.1f;

    private static SoundClip? defaultAudioClip, defaultAudioClip2;

    /// <summary>From the login's answer; with a final slash.</summary>
    public static string URI { get; set; } = "";

    /// <summary>Of the pack, as the server publishes it.</summary>
    public static long CRC { get; private set; }

    /// <summary>The name with its form of address, in characters that every server takes. Empty without a name.</summary>
    private static string TTSFileName =>
        AssetHost.CallName() is { Length: > 0 } name ? Base32.ToBase32String(Encoding.UTF8.GetBytes(name + "先生"), false) : "";

    private static string directory => PathHelper.Combine(GameMain.PersistentDataPath, "TTS");

    /// <summary>
    /// File.Exists is false for the empty path, so the callers need no test of their own for a
    /// missing name.
    /// </summary>
    private static string Local(string ending) => TTSFileName is { Length: > 0 } name ? PathHelper.Combine(directory, name + ending) : "";

    /// <summary>
    /// The name is both folder and file: for a name N the archive is at the base address followed
    /// by N/N.zip.
    /// </summary>
    private static string Remote(string ending) => TTSFileName is { Length: > 0 } name ? $"{URI}{name}/{name}{ending}" : "";

    public static string ZipFilePath() => Local(".zip");

    public static string HashFilePath() => Local(".hash");

    public static string LipsyncFilePath() => Local(".json");

    public static string TTSFilePath(int index) => Local($"_{index}.wav");

    public static string GetDownloadURI() => Remote(".zip");

    public static string GetDownloadHashURI() => Remote(".hash");

    public static bool ExistTTSFile(int index) => File.Exists(TTSFilePath(index));

    public static bool CheckDownloaded(int index) => File.Exists(TTSFilePath(index));

    /// <summary>
    /// Works after unpacking too, because the archive stays in the folder beside its recordings.
    /// </summary>
    public static bool CheckIntergrity(long crc) => CRCService.Compare(ZipFilePath(), crc) == CRCResult.Valid;

    public static string ReadLocalHash() => File.Exists(HashFilePath()) ? File.ReadAllText(HashFilePath()) : "";

    /// <summary>
    /// An empty hash, which DownloadHash reports on failure, asks for no download. The comparison
    /// is exact, and Unpack hands over the checksum as plain decimal digits for the local hash
    /// file.
    /// </summary>
    public static bool NeedDownload(string hash) => hash != "" && !string.Equals(ReadLocalHash(), hash, StringComparison.Ordinal);

    /// <summary>The login waits for it: what is too long for a name, or can't be read, is left out.</summary>
    public static string LoadCallNameLipsync()
    {
        var path = LipsyncFilePath();
        try
        {
            if (!File.Exists(path))
                return "";
            // Thrown into the catch below, so an oversized file is logged and answered like an
            // unreadable one.
            if (new FileInfo(path).Length > LongestLipsync)
                throw new InvalidDataException("This is too long for a name.");
            return File.ReadAllText(path);
        }
        catch (Exception error)
        {
            Log.Error(path, error);
            return "";
        }
    }

    private static void Run(IEnumerator routine) => ResourcePatcher.Instance.StartRoutine(routine);

    /// <summary>Null when there is nothing to ask or the address can't be trusted.</summary>
    private static WebCall? Call(string url) =>
        url != "" && PatchLogicHolder.CreateUri(url) is Uri address ? new WebCall(address.AbsoluteUri) { MaxBytes = LargestPack } : null;

    public static void DownloadHash(Action<string>? onComplete) => Run(CoDownloadHash(onComplete));

    private static IEnumerator CoDownloadHash(Action<string>? onComplete)
    {
        using var call = Call(GetDownloadHashURI())?.Send();
        if (call != null)
            yield return call;
        // Covers both a missing address and a failed call. The callback gets an empty text, and
        // CRC keeps its earlier value.
        if (call is not { IsSuccess: true })
        {
            Fail(call);
            onComplete?.Invoke("");
            yield break;
        }
        // A text that is no number leaves 0 here, yet the caller still gets the text as it came.
        CRC = long.TryParse(call.Text, out var crc) ? crc : 0;
        onComplete?.Invoke(call.Text);
    }

    /// <summary>In megabytes.</summary>
    public static void DownloadSize(Action<float>? onComplete) => Run(CoDownloadSize(onComplete));

    private static IEnumerator CoDownloadSize(Action<float>? onComplete)
    {
        using var call = Call(GetDownloadURI());
        if (call != null)
        {
            // Asks for the headers only, so the pack itself isn't transferred.
            call.IsHead = true;
            yield return call.Send();
        }
        // The whole-number division cuts to tenths: 1,234,567 bytes become 12, then 1.2. Less than
        // 100,000 bytes gives 0.
        onComplete?.Invoke(call is not { IsSuccess: true } ? 0
            : int.TryParse(call.GetHeader("Content-Length"), out var bytes) ? bytes / 100_000 / 10f : UnknownMegabytes);
    }

    /// <summary>The old pack stays until the new one is whole.</summary>
    public static void DownLoadZipFile(long hash, Action<bool>? onComplete) => Run(CoDownLoadZipFile(hash, onComplete));

    private static IEnumerator CoDownLoadZipFile(long hash, Action<bool>? onComplete)
    {
        // Another game on the same device may fetch the same pack.
        var (fresh, name) = ($"{directory}.{Guid.NewGuid():N}.part", TTSFileName);
        var isDone = false;
        using var call = Call(GetDownloadURI());
        if (call != null)
        {
            // The name was taken once, before the first wait, so a rename during the download
            // can't mix two names in one folder.
            call.SaveTo = Path.Combine(fresh, name + ".zip");
            yield return call.Send();
            if (call.IsSuccess)
            {
                var unpack = Task.Run(() => Unpack(fresh, name, hash));
                yield return unpack;
                // Unpack turns its exceptions into false, so reading the result doesn't throw
                // here.
                isDone = unpack.Result;
            }
            else
            {
                Fail(call);
            }
        }
        if (!isDone)
            Discard(fresh);
        onComplete?.Invoke(isDone);
    }

    /// <summary>The player may try again at once, and a full disk has no room for both.</summary>
    private static void Discard(string fresh)
    {
        try
        {
            if (Directory.Exists(fresh))
                Directory.Delete(fresh, recursive: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{fresh} can't be cleared away: {error.Message}");
        }
    }

    private static bool Unpack(string fresh, string name, long hash)
    {
        try
        {
            var archive = Path.Combine(fresh, name + ".zip");
            // The checksum is compared before the archive is opened, so a wrong or partial
            // download is not unpacked.
            var crc = CRCService.Compute(archive, 1 << 17);
            if (crc != hash)
            {
                Log.Error($"Intergrity Fail crc : {crc}");
                return false;
            }
            using (var zip = ZipFile.OpenRead(archive))
            {
                var left = LargestPack;
                // Entries with an empty name are folders. The others are written by bare file
                // name, so folders inside the archive are flattened and a later entry replaces an
                // earlier one of the same name.
                foreach (var entry in zip.Entries.Where(static entry => entry.Name != ""))
                {
                    var content = ZipContent.Read(entry, left);
                    // The entries share one budget: after one of 10 MiB, 54 MiB are left for the
                    // rest.
                    left -= content.Length;
                    File.WriteAllBytes(Folders.Inside(fresh, entry.Name), content);
                }
            }
            // Comes last, when every entry is written; an error before it leaves the old pack in
            // place.
            SafeFile.TakePlace(fresh, directory, name + ".hash", $"{crc}");
            return true;
        }
        catch (Exception error)
        {
            Log.Error("The voice pack can't be unpacked", error);
            return false;
        }
    }

    /// <summary>A server without voices for names has no address for them, which is no failure.</summary>
    private static void Fail(WebCall? call)
    {
        if (call != null)
            Log.Error("Downlaod Error : " + call.Error);
    }

    /// <summary>
    /// The path is fixed at the call, so a later change of name doesn't alter which file is read.
    /// </summary>
    public static void LoadTTSClip(int index, Action<SoundClip?>? onComplete) => Run(CoLoadTTSClip(TTSFilePath(index), onComplete));

    private static IEnumerator CoLoadTTSClip(string path, Action<SoundClip?>? onComplete)
    {
        var load = Task.Run(() => File.Exists(path) ? WaveFile.Read(path) : null);
        yield return load;
        // Result would throw for a failed task, so the fault is tested first, logged and passed on
        // as null.
        if (load.IsFaulted)
            Log.Error(path, load.Exception.InnerException!);
        onComplete?.Invoke(load.IsFaulted ? null : load.Result);
    }

    public static void LoadDefaultTTSClip(Action<SoundClip?>? onComplete)
    {
        // Only a clip that loaded is kept for good, even when MediaService clears its own table.
        // After a failure the field stays null and the next call tries again.
        if (defaultAudioClip != null)
            onComplete?.Invoke(defaultAudioClip);
        else
            MediaService.LoadVoiceAsync(DefaultClip, clip => onComplete?.Invoke(defaultAudioClip = clip));
    }

    public static void LoadDefaultTTS2Clip(Action<SoundClip?>? onComplete)
    {
        if (defaultAudioClip2 != null)
            onComplete?.Invoke(defaultAudioClip2);
        else
            MediaService.LoadVoiceAsync(DefaultClip2, clip => onComplete?.Invoke(defaultAudioClip2 = clip));
    }
}

/// <summary>Plain recordings: 16 bits a sample.</summary>
internal static class WaveFile
{
    public static SoundClip Read(string path)
    {
        using var file = new BinaryReader(File.OpenRead(path));
        // The four bytes between the two tags are a length; only its sign is checked, since the
        // chunks below are measured against the real file.
        if (Tag() != "RIFF" || file.ReadInt32() < 0 || Tag() != "WAVE")
            throw new InvalidDataException("This is no WAVE file.");
        var (channels, rate, bits) = (0, 0, 0);
        // Walks the chunks until the samples are found. Without usable ones the file runs out, and
        // Tag ends the loop with its exception.
        while (true)
        {
            var (tag, size) = (Tag(), file.ReadInt32());
            // Tested before reading, so a false size can't ask for more bytes than the file has
            // left.
            if (size < 0 || size > file.BaseStream.Length - file.BaseStream.Position)
                throw new InvalidDataException("The WAVE file is cut off.");
            // Counts only after a format chunk that said 16 bits. A cut last frame is dropped: in
            // stereo a frame has 4 bytes, so of 1,003 bytes 1,000 are read, which makes 500
            // samples.
            if (tag == "data" && bits == 16)
                return SoundClip.FromSamples(Path.GetFileName(path), channels, rate,
                    System.Runtime.InteropServices.MemoryMarshal.Cast<byte, short>(file.ReadBytes(size - size % (channels * 2))).ToArray());
            // Chunks are padded to even length: one of 5 bytes takes up 6.
            var chunk = file.ReadBytes(size + size % 2);
            if (tag == "fmt " && chunk.Length >= 16)
            {
                channels = BitConverter.ToInt16(chunk, 2);
                rate = BitConverter.ToInt32(chunk, 4);
                bits = BitConverter.ToInt16(chunk, 14);
            }
        }

        string Tag() => Encoding.ASCII.GetString(file.ReadBytes(4)) is { Length: 4 } tag ? tag
            : throw new InvalidDataException("The WAVE file has no 16-bit samples.");
    }
}
