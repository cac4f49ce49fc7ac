/*
 * Serves voice packs under /names/, each as a .zip and a .hash whose shared file name is the
 * player's name in Base32. A request is checked and decoded by NameOf first; only then is the pack
 * made, or taken from a cache that both endings share.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;

namespace Zorv.LocalServer;

/// <summary>Packs of voices that say a player's name, one for each name. An empty hash tells that there is nothing to fetch.</summary>
public static class CallNameEndpoints
{
    public const string Path = "/names/";

    private const string FormOfAddress = "先生";
    /// <summary>
    /// 200 Base32 letters of five bits each decode to 125 bytes of UTF-8.
    /// </summary>
    private const int MostPacks = 64, LongestName = 200;

    /// <summary>`make` gets the pack's own name and the player's.</summary>
    public static void MapCallNames(this WebApplication app, Func<string, string, byte[]> make)
    {
        var packs = new ConcurrentDictionary<string, byte[]>();
        app.MapMethods(Path + "{pack}/{file}", [HttpMethods.Get, HttpMethods.Head], async context =>
        {
            var (pack, file) = ((string)context.Request.RouteValues["pack"]!, (string)context.Request.RouteValues["file"]!);
            await Answer(pack, file).ExecuteAsync(context);
        });

        IResult Answer(string pack, string file)
        {
            // The file must repeat its folder's name, so one pack has just two valid addresses.
            if (file != pack + ".zip" && file != pack + ".hash" || NameOf(pack) is not string name)
                return Results.NotFound();
            if (name == AccountService.UsualCallname && file.EndsWith(".hash", StringComparison.Ordinal))
                return Results.Text("");
            // The whole cache is dropped once it holds 65 packs; a later request makes its pack
            // again.
            if (packs.Count > MostPacks)
                packs.Clear();
            // The hash is taken from these same bytes, so asking for it first already makes the
            // pack.
            var archive = packs.GetOrAdd(pack, _ => make(pack, name));
            return file.EndsWith(".zip", StringComparison.Ordinal) ? Results.Bytes(archive, "application/zip")
                : Results.Text(CRCService.Compute(archive).ToString(CultureInfo.InvariantCulture));
        }
    }

    /// <summary>Null for what no client would ask for.</summary>
    private static string? NameOf(string pack)
    {
        if (pack.Length > LongestName || !pack.All(static letter => letter is >= 'A' and <= 'Z' or >= '2' and <= '7'))
            return null;
        var name = Encoding.UTF8.GetString(Base32.FromBase32String(pack));
        // "Mika先生" gives "Mika"; "先生" alone has no name before it and gives null.
        return name.Length > FormOfAddress.Length && name.EndsWith(FormOfAddress, StringComparison.Ordinal)
            ? name[..^FormOfAddress.Length] : null;
    }
}
