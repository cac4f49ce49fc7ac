using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Pictures that come with the operator's documents: fetched once, kept on the device, decoded away from the screen.</summary>
public static class WebPicture
{
    private const long Largest = 8 << 20;

    private static string Folder => Path.Combine(Folders.Persistent, "Banner");

    public static string FileOf(string url) =>
        Path.Combine(Folder, XXHashService.CalculateHash(url).ToString(CultureInfo.InvariantCulture));

    /// <summary>Always answers; with null when there is no such picture. The caller frees it.</summary>
    public static IEnumerator CoLoad(string url, Action<Texture?> done)
    {
        var file = FileOf(url);
        var kept = Task.Run(() => Decode(file));
        yield return kept;
        var picture = kept.Result;
        if (picture == null && Uri.TryCreate(url, UriKind.Absolute, out var address)
            && (address.Scheme == Uri.UriSchemeHttp || address.Scheme == Uri.UriSchemeHttps))
        {
            using var call = new WebCall(url.Replace(" ", "%20", StringComparison.Ordinal)) { MaxBytes = Largest }.Send();
            yield return call;
            if (call is { IsSuccess: true, Data: byte[] bytes })
            {
                var read = Task.Run(() => Keep(file, bytes));
                yield return read;
                picture = read.Result;
            }
        }
        done(picture?.ToTexture(url));
    }

    /// <summary>A damaged file goes, so that it is fetched again.</summary>
    private static PictureFile? Decode(string file)
    {
        if (!File.Exists(file))
            return null;
        try
        {
            return PictureFile.Read(File.ReadAllBytes(file));
        }
        catch (Exception error)
        {
            Log.Warning($"{file} is no picture any more: {error.Message}");
            Try(() => File.Delete(file));
            return null;
        }
    }

    /// <summary>Only what can be decoded is kept.</summary>
    private static PictureFile? Keep(string file, byte[] bytes)
    {
        try
        {
            var picture = PictureFile.Read(bytes);
            Try(() =>
            {
                Directory.CreateDirectory(Folder);
                SafeFile.Replace(file, bytes);
            });
            return picture;
        }
        catch (Exception error)
        {
            Log.Warning($"The picture for {file} can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>A full disk is no reason to show nothing.</summary>
    private static void Try(Action work)
    {
        try
        {
            work();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The pictures' folder: {error.Message}");
        }
    }
}
