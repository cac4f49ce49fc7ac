using System.Collections;

namespace Zorv.Assets;

/// <summary>
/// Files that are played or shown straight from where they lie: music, voices, films and story pictures, by their media key.
/// </summary>
public static class MediaService
{
    /// <summary>A shorter file is decoded whole, whatever the caller wishes.</summary>
    private const int StreamedBytes = 204800;

    private static readonly Dictionary<string, SoundClip> audioTable = [];
    private static readonly Dictionary<string, Texture> bgTable = [];
    private static readonly Queue<AudioLoadInfo> queue = [];
    private static readonly HashSet<string> missed = [];

    private sealed record AudioLoadInfo(string File, Action<SoundClip?>? OnComplete, bool IsStreaming, bool ForceReload);

    /// <summary>A sound that was asked for hasn't come yet.</summary>
    public static bool IsBusy { get; private set; }

    /// <summary>Finds files that no patch has brought. Only a battle that is watched by itself has them.</summary>
    public static Func<string, string?>? Unpatched { get; set; }

    /// <summary>Empty for an unknown key.</summary>
    public static string FilePath(string key) => Unpatched?.Invoke(key) ?? ResourcePatcher.Instance.GetMediaPath(key);

    public static string FileURI(string key) => ResourcePatcher.Instance.GetMediaPathAsUrlFormat(key) ?? "";

    public static string VideoFilePath(string key) => FilePath(key);

    /// <summary>The video player takes plain paths.</summary>
    public static string VideoFileURL(string key) => FilePath(key);

    public static bool FileExist(string? path) =>
        !string.IsNullOrEmpty(path) && (path.Contains(Folders.BuiltIn, StringComparison.Ordinal) || File.Exists(path));

    public static bool AudioFileExist(string key) => FileExist(FilePath(key));

    /// <summary>Music is always read anew.</summary>
    public static void LoadBGMAsync(string file, bool isStream, Action<SoundClip?>? onComplete) =>
        Enqueue(new(file, onComplete, isStream, true));

    public static void LoadVoiceAsync(string file, Action<SoundClip?>? onComplete) => Enqueue(new(file, onComplete, false, false));

    public static void RemoveBGM(string file) => audioTable.Remove(file);

    private static void Enqueue(AudioLoadInfo info)
    {
        queue.Enqueue(info);
        // What is there already answers within this call.
        if (!IsBusy)
            ResourcePatcher.Instance.StartRoutine(Load());
    }

    /// <summary>One at a time, in the order they were asked for.</summary>
    private static IEnumerator Load()
    {
        IsBusy = true;
        try
        {
            while (queue.TryDequeue(out var next))
            {
                if (next.ForceReload)
                    audioTable.Remove(next.File);
                if (!audioTable.TryGetValue(next.File, out var clip))
                {
                    var load = Task.Run(Reader(next, FilePath(next.File)));
                    yield return load;
                    clip = load.Result;
                    if (clip != null)
                        audioTable.TryAdd(next.File, clip);
                    // What is only kept ready may never be played.
                    else if (next.OnComplete != null && missed.Add(next.File))
                        Log.Warning($"There is no sound '{next.File}'.");
                }
                Tell(next.OnComplete, clip);
            }
        }
        finally
        {
            IsBusy = false;
        }
    }

    /// <summary>Null when the file is missing or no sound.</summary>
    private static Func<SoundClip?> Reader(AudioLoadInfo info, string path) => () =>
    {
        try
        {
            return File.Exists(path) && File.ReadAllBytes(path) is var bytes
                ? SoundClip.FromVorbis(info.File, bytes, info.IsStreaming && bytes.Length > StreamedBytes) : null;
        }
        catch (Exception error)
        {
            // A damaged recording can fail in any way, and the routine that waits must hear of it.
            Log.Error($"The sound {info.File}", error);
            if (error is not (IOException or UnauthorizedAccessException))
                Discard(path);
            return null;
        }
    };

    /// <summary>The next patch fetches the file anew.</summary>
    private static void Discard(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The damaged {path} stays: {error.Message}");
        }
    }

    private static void Tell<T>(Action<T?>? onComplete, T? result) where T : class
    {
        try
        {
            onComplete?.Invoke(result);
        }
        catch (Exception error)
        {
            Log.Error("After a media file was loaded", error);
        }
    }

    // Story pictures.

    public static Texture? LoadSyncScenarioBG(string key) => bgTable.GetValueOrDefault(key);

    public static void LoadAsyncScenarioBG(string key, Action<Texture?>? onComplete)
    {
        if (bgTable.TryGetValue(key, out var known))
            onComplete?.Invoke(known);
        else
            ResourcePatcher.Instance.StartRoutine(LoadPicture(key, onComplete));
    }

    private static IEnumerator LoadPicture(string key, Action<Texture?>? onComplete)
    {
        var path = FilePath(key);
        var load = Task.Run(() => File.Exists(path) ? PictureFile.Read(File.ReadAllBytes(path)) : null);
        yield return load;
        Texture? texture = null;
        if (load.IsFaulted)
            Log.Error($"The picture {key}", load.Exception.InnerException!);
        else if (load.Result is PictureFile picture)
            bgTable.TryAdd(key, texture = picture.ToTexture(key));
        if (texture == null)
            LoadPacked(key, onComplete);
        else
            Tell(onComplete, texture);
    }

    /// <summary>Other screens have the same pictures from the bundles.</summary>
    private static void LoadPacked(string key, Action<Texture?>? onComplete) => ResourceService.LoadAsync<Texture>(key, texture =>
    {
        if (texture != null)
            bgTable.TryAdd(key, texture);
        Tell(onComplete, texture);
    });

    public static void ClearMediaResources()
    {
        audioTable.Clear();
        bgTable.Clear();
    }
}
