/*
 * Asks a content server for the call name packs of four names and checks each archive against its
 * number, then tries the usual name and some wrong paths.
 */
using System.Globalization;
using System.IO.Compression;
using System.Net;
using System.Text;

namespace Zorv.LocalServer.Tests;

public sealed class CallNameTests
{
    /// <summary>The client knows by the number whether it has the pack.</summary>
    [Fact]
    public async Task Each_name_has_a_pack_of_its_own_and_no_other_file_has_one()
    {
        var folder = Directory.CreateTempSubdirectory("zorv-names-").FullName;
        await using var server = await ContentServer.Start(folder, 0, static app => app.MapCallNames(ContentBuilder.CallNames.Pack));
        // The relative addresses below replace whatever follows the last slash, so Path has to end
        // in one.
        using var client = new HttpClient { BaseAddress = new Uri(server.Root + CallNameEndpoints.Path) };
        var numbers = new HashSet<string>();
        foreach (var name in new[] { "미나", "みな", "Mina", "美奈" })
        {
            // A pack is named by the Base32 text of the name's UTF-8 bytes with 先生 after it, and
            // that text serves as both folder and file name.
            var pack = Base32.ToBase32String(Encoding.UTF8.GetBytes(name + "先生"), false);
            var archive = await client.GetByteArrayAsync(new Uri($"{pack}/{pack}.zip", UriKind.Relative));
            var number = await client.GetStringAsync(new Uri($"{pack}/{pack}.hash", UriKind.Relative));
            Assert.Equal(CRCService.Compute(archive).ToString(CultureInfo.InvariantCulture), number);
            using var zip = new ZipArchive(new MemoryStream(archive));
            // The order of the entries counts too: both recordings, then the json.
            Assert.Equal([$"{pack}_1.wav", $"{pack}_2.wav", $"{pack}.json"], zip.Entries.Select(static entry => entry.FullName));
            numbers.Add(number);
        }
        // The set drops duplicates, so four names leave four numbers only if no two archives share
        // a checksum.
        Assert.Equal(4, numbers.Count);
        // Every recording says the usual one: nothing is offered for it.
        var usual = Base32.ToBase32String(Encoding.UTF8.GetBytes(AccountService.UsualCallname + "先生"), false);
        // GetStringAsync throws on a failure status, so the usual name must be answered with
        // success and an empty text.
        Assert.Empty(await client.GetStringAsync(new Uri($"{usual}/{usual}.hash", UriKind.Relative)));
        // The first path has the right form but no pack, the second has a folder and file that
        // differ, and the third has a dot in its name.
        foreach (var wrong in new[] { "AAAA/AAAA.zip", "AAAA/BBBB.zip", "a.b/a.b.hash" })
            Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(new Uri(wrong, UriKind.Relative))).StatusCode);
        Directory.Delete(folder, true);
    }
}
