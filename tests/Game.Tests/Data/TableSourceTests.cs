/*
 * Checks where table files come from: an archive read by BundleLogicDataReader or a plain folder
 * read by RawFileLogicDataReader. Pack writes Battle.zip into the test's own folder and opens a
 * reader on that folder. The last tests check two small helpers, for dates and passwords, that
 * need no files.
 */
using System.Text;

namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class TableSourceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("archives").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private BundleLogicDataReader Pack(params (string, byte[])[] files)
    {
        TableArchive.Write(Path.Combine(folder, "Battle.zip"), "Battle.zip", files);
        return new BundleLogicDataReader(new TableArchiveFolder(folder));
    }

    [Fact]
    public void A_file_is_found_by_its_bare_name_whatever_its_case()
    {
        // The text begins with the UTF-8 byte order mark, which must not come back in the string.
        byte[] text = [.. Encoding.UTF8.Preamble, .. "{\"a\":1}"u8];
        var reader = Pack(("RawData/Table/Battle/Skills.json", text), ("empty.json", []));
        Assert.Equal("{\"a\":1}", reader.ReadText("RawData/Table/Battle/Skills", ".json"));
        // Neither the folders, nor the case, nor a missing dot before the extension matter to the
        // archive reader.
        Assert.Equal("{\"a\":1}", reader.ReadText("rawdata/table/battle/SKILLS", "json"));
        Assert.Equal("", reader.ReadText("RawData/Table/Battle/Empty", ".json"));
        // For a missing file the archive reader throws, while the reader of the plain folder
        // returns null.
        Assert.Throws<FileNotFoundException>(() => reader.ReadBinary("RawData/Table/Battle/Nothing", ".json"));

        File.WriteAllBytes(Path.Combine(folder, "skills.json"), text);
        var loose = new RawFileLogicDataReader(folder);
        Assert.Equal("{\"a\":1}", loose.ReadText("skills", "json"));
        Assert.Null(loose.ReadBinary("other", ".json"));
    }

    [Fact]
    public void A_damaged_archive_gives_an_error_and_not_wrong_data()
    {
        // Random bytes hardly compress, so the middle of the archive lies in the file's content
        // and not in its headers. The fixed seed makes every run alike.
        var content = new MersenneTwister(1).NextBytes(20_000);
        var reader = Pack(("unitexceltable.bytes", content));
        Assert.Equal(content, reader.ReadBinary("UnitExcelTable", ".bytes"));
        var path = Path.Combine(folder, "Battle.zip");
        var bytes = File.ReadAllBytes(path);
        bytes[bytes.Length / 2] ^= 1;
        File.WriteAllBytes(path, bytes);
        // The reader that has just read the file correctly must notice the change, so it may not
        // answer from its first reading.
        Assert.Contains("unitexceltable", Assert.Throws<InvalidDataException>(() => reader.ReadBinary("UnitExcelTable", ".bytes")).Message);
    }

    /// <summary>
    /// Without a year, the 29th of February is a valid day. Anything but two numbers is refused,
    /// with month and day left at 0.
    /// </summary>
    [Theory]
    [InlineData("2/29", true, 2, 29)]
    [InlineData("2/29/1", false, 0, 0)]
    [InlineData("x/3", false, 0, 0)]
    [InlineData(null, false, 0, 0)]
    public void A_day_of_the_year(string? text, bool isDay, int month, int day) =>
        Assert.Equal((isDay, month, day), (FlatDataService.ConvertToMonthAndDay(text, out var m, out var d), m, d));

    /// <summary>
    /// Twenty letters of Base64 hold 15 bytes, which needs no "=" at the end.
    /// </summary>
    [Fact]
    public void A_password_has_twenty_letters() => Assert.Matches("^[A-Za-z0-9+/]{20}$", TableService.CreatePassword("Excel.zip", 20));
}
