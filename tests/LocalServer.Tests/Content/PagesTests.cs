/*
 * Starts a content server over the sample's served folder and follows what its `management.json`
 * tells a client: titles, events, and the addresses of pages and pictures. The delegates on
 * `server.Documents` are set before the first request, because the document depends on them.
 * Expected events come from the season table, filtered by the same moment that the server's clock
 * is given. The coupon test needs no web server: it reads a code from the page on disk and redeems
 * it through the guest.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Zorv.LocalServer.Tests;

/// <summary>What the operator's document names can be read, and is true.</summary>
public sealed partial class PagesTests : IDisposable
{
    private readonly Guest guest = new();

    public void Dispose() => guest.Dispose();

    [Theory]
    [InlineData("ko", "환영합니다")]
    [InlineData("ja", "ようこそ")]
    public async Task Every_page_and_picture_of_the_operators_document_is_there_in_the_players_language(string language, string title)
    {
        await using var server = await ContentServer.Start(SampleWorld.Built.Served, 0, guest.Server.Map);
        server.Documents.HasNewcomers = static () => true;
        using var client = new HttpClient();
        client.DefaultRequestHeaders.Add("Accept-Language", language);
        var document = JObject.Parse(await client.GetStringAsync($"{server.Root}/management.json", TestContext.Current.CancellationToken));
        // `FileName` beside a `Url` may be a list, a single name or missing. A list of two names
        // gives two addresses, a single name gives one, and without the field the `Url` is itself
        // the address.
        var addresses = document.Descendants().OfType<JProperty>().Where(static field => field.Name == "Url")
            .Select(static field => (Url: (string)field.Value!, Files: field.Parent!["FileName"]))
            .SelectMany(static entry => entry.Files is JToken files
                ? (files is JArray list ? list : [files]).Select(file => entry.Url + file) : [entry.Url]).ToList();
        // An empty list would let the loop below pass without a single request.
        Assert.True(addresses.Count > 10);
        Assert.Equal(title, (string?)document["Notices"]!.Last!["Title"]);
        // One character of the script is enough, but a text in Latin letters, or a Japanese one in
        // kanji alone, fails.
        Assert.All(document.Descendants().OfType<JProperty>().Where(static field => field.Name is "Title" or "Text" or "Message"),
            field => Assert.Matches(language == "ko" ? @"\p{IsHangulSyllables}" : @"[\p{IsHiragana}\p{IsKatakana}]", (string?)field.Value));
        foreach (var address in addresses)
        {
            var page = await client.GetAsync(address, TestContext.Current.CancellationToken);
            Assert.True(page.IsSuccessStatusCode, address);
            // Anything but an HTML page is searched as an empty text, so it has no pictures to
            // follow. A relative `src` is resolved against the page's own address.
            foreach (Match picture in Picture()
                .Matches(address.EndsWith(".html", StringComparison.Ordinal)
                    ? await page.Content.ReadAsStringAsync(TestContext.Current.CancellationToken) : ""))
                Assert.True((await client.GetAsync(new Uri(new Uri(address), picture.Groups[1].Value),
                    TestContext.Current.CancellationToken)).IsSuccessStatusCode, picture.Value);
        }
        Assert.Contains($"lang=\"{language}\"", await client.GetStringAsync($"{server.Root}/help", TestContext.Current.CancellationToken),
            StringComparison.Ordinal);
        // The dot in the pattern doesn't cross a line end, so the figure from 3.0 to 4.9 has to
        // stand in the first item below the heading.
        var rates = await client.GetStringAsync($"{server.Root}/rates/2.html", TestContext.Current.CancellationToken);
        // Three for the banner's students, and her part of the seven for all.
        Assert.Matches("<h2>SSR 10.0%</h2>\n<ul>\n<li>.+ [34]\\.\\d", rates);
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public async Task Only_newcomers_are_greeted_with_what_is_given_to_newcomers(bool hasNewcomers, int greetings)
    {
        await using var server = await ContentServer.Start(SampleWorld.Built.Served, 0, guest.Server.Map);
        server.Documents.HasNewcomers = () => hasNewcomers;
        using var client = new HttpClient();
        var document = JObject.Parse(await client.GetStringAsync($"{server.Root}/management.json", TestContext.Current.CancellationToken));
        // The field has to be there without greetings too, because counting a missing one throws.
        Assert.Equal(greetings, document["GuidePopup"]!.Count());
    }

    [Theory]
    [InlineData("2026-03-05 12:00", 1, "a conquest")]
    [InlineData("2026-03-15 12:00", 2, "fair and breakwater")]
    [InlineData("2026-03-20 04:00", 1, "the other conquest, from its first second")]
    [InlineData("2027-01-01 03:00", 1, "the last night of December's")]
    [InlineData("2031-01-12 12:00", 0, "nothing behind the calendar's last month")]
    public async Task The_list_of_events_has_the_days_of_their_seasons(string day, int count, string what)
    {
        var now = DateTime.Parse(day, CultureInfo.InvariantCulture);
        await using var server = await ContentServer.Start(SampleWorld.Built.Served, 0, guest.Server.Map);
        server.Documents.Clock = () => now;
        using var client = new HttpClient();
        var document = JObject.Parse(await client.GetStringAsync($"{server.Root}/management.json", TestContext.Current.CancellationToken));
        using var tables = SampleWorld.Tables.Use();
        // The `or` belongs to the pattern, so the limit on the id holds for both types. A season
        // counts from its opening second and no longer at its closing one.
        var seasons = DataManager.GetTable<EventContentSeasonExcelTable>().Rows()
            .Where(static row => row.EventContentType is EventContentType.WorldRaid or EventContentType.Stage && row.EventContentId > 9999)
            .Select(static row => (Open: Date(row.EventContentOpenTime), Close: Date(row.EventContentCloseTime)))
            .Where(run => run.Open <= now && now < run.Close).ToList();
        var told = document["Events"]!.Select(static page => (Open: (DateTime)page["StartDate"]!, Close: (DateTime)page["EndDate"]!))
            .Where(run => run.Open <= now && now < run.Close && run.Open.Hour == 4).ToList();
        // `Max` throws on an empty list, so a day without events is let through first.
        Assert.True(told.Count == 0 || told.Max(static run => run.Open) == (DateTime)document["Notices"]![0]!["StartDate"]!,
            "the window opens with what is new");
        // The count keeps two equally empty lists from passing. Sorting makes the order of the
        // document irrelevant.
        Assert.True(told.Count == count && told.Order().SequenceEqual(seasons.Order()), $"{what}: {string.Join(", ", told)}");
    }

    /// <summary>
    /// A text that can't be read becomes the earliest date: as an opening it has long passed, and
    /// as a close it rules the season out.
    /// </summary>
    private static DateTime Date(string? text) => TimeService.TryParse(text, out var date) ? date : default;

    [Fact]
    public void The_coupon_on_its_page_brings_a_mail_once()
    {
        var code = Code().Match(File.ReadAllText(Path.Combine(SampleWorld.Built.Served, "pages", "coupon.ko.html"))).Groups[1].Value;
        // Small letters and blanks around the code must not matter, and the plain spelling below
        // then has to count as the same, used coupon.
        Assert.NotEmpty(guest.Ask<UseCouponResponse>(
            new UseCouponRequest { CouponSerial = $" {code.ToLowerInvariant()} " }).MailDB!.ParcelInfos!);
        Assert.Equal(WebAPIErrorCode.UseCouponUsedCoupon, guest.Refusal(new UseCouponRequest { CouponSerial = code }));
        Assert.Equal(WebAPIErrorCode.UseCouponNotFoundSerials, guest.Refusal(new UseCouponRequest { CouponSerial = "ABCDEFGH" }));
    }

    [GeneratedRegex("<img src=\"([^\"]+)\"")]
    private static partial Regex Picture();

    [GeneratedRegex("<h2>([A-Z]{8})</h2>")]
    private static partial Regex Code();
}
