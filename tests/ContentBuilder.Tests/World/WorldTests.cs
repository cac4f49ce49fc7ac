/*
 * Writes short descriptions to a temporary file, has RowFile or StageFile read them, and compares
 * the rows, or the message of the DescriptionException, with what is expected. Two tests go
 * further: one runs WorldBuilder.Build twice over the cache folder, the other packs all the
 * content and checks the archives. The collection attribute keeps these tests from running at the
 * same time as others of the same collection.
 */
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests;

/// <summary>Descriptions as people write them, and what the builder says when they slip.</summary>
[Collection("design tables")]
public sealed class WorldTests : IDisposable
{
    /// <summary>
    /// xUnit makes an instance for each test and each InlineData line, so a file written here is
    /// never overwritten by another case.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("world").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    private List<Row> Read(string text)
    {
        // The file's name matters: {name} in a description becomes "Ren", and messages begin with
        // "Ren.txt" and the line.
        var file = Path.Combine(folder, "Ren.txt");
        File.WriteAllText(file, text);
        return RowFile.Read([file]);
    }

    [Fact]
    public void A_file_tells_rows_with_usual_values_ranges_and_formulas()
    {
        var rows = Read("""
            # a student
            [look]
            hair straight 3E5C86
            [Character usual]
            DevName = {name}
            Rarity = R
            [Character usual here]
            Rarity = SR
            [Character]
            Id = 7
            EquipmentSlot = Hat; Bag
            ModelPrefabName = {DevName}_{Id}
            [CharacterLevel]
            Level = 1..3
            Exp = {= Level * Level * 10 }
            [LocalizeCode]
            | Key | Kr | Jp |
            | BUTTON_OK | 확인 | |
            """);
        // Neither [look] nor the "usual" sections make rows of their own. Level = 1..3 makes
        // three, one for each number.
        Assert.Equal(["Character", "CharacterLevel", "CharacterLevel", "CharacterLevel", "LocalizeCode"],
            rows.Select(row => row.Table.Name));
        // Formulas see usual values and the row's own: DevName is the usual {name}, here "Ren",
        // and Id is 7.
        Assert.Equal("Ren_7", rows[0]["ModelPrefabName"]);
        // What is usual in one file goes before what is usual everywhere.
        Assert.Equal("SR", rows[0]["Rarity"]);
        Assert.Equal(["Hat", "Bag"], (object[])rows[0]["EquipmentSlot"]!);
        // Each row of the range works the formula out with its own Level: 1, 2 and 3 give 10, 40
        // and 90.
        Assert.Equal(["10", "40", "90"], rows[1..4].Select(row => row["Exp"]));
        // The key is written as plain text but stored as its hash, the number by which texts are
        // looked up.
        Assert.Equal(Zorv.Core.XXHashService.CalculateHash("BUTTON_OK"), rows[4]["Key"]);
        // Rows that read well must also fit their table's binary form, so each table is written
        // once with its own rows.
        foreach (var table in rows.GroupBy(row => row.Table)) Assert.NotEmpty(TableFile.Write(table.Key, table));
    }

    [Fact]
    public void A_start_that_finds_its_world_clears_away_what_a_killed_one_left()
    {
        // Makes sure that a finished world stands, so that the second call is a start that finds
        // one.
        WorldBuilder.Build();
        var left = Directory.CreateDirectory(Path.Combine(Sources.Cache, "world", "killed.17"));
        // Set back by five hours because a fresh folder might belong to a builder still at work,
        // and is spared by Seal.Sweep.
        left.LastWriteTimeUtc = DateTime.UtcNow.AddHours(-5);
        WorldBuilder.Build();
        Assert.False(Directory.Exists(left.FullName));
    }

    [Theory]
    [InlineData("[Charakter]", ":1: there is no table Charakter")]
    [InlineData("[Character]\nHigh = 3", ":2: Character has no field High")]
    [InlineData("[Character]\nId = 3\nId = 4", ":3: Id stands twice")]
    [InlineData("[Currency]\n| ID | Icon |\n| 1 |", ":3: 1 cells below a head of 2")]
    [InlineData("[Character]\nId: 3", ":2: 'Id: 3' is neither a section, a field with '=' nor a line of a grid")]
    [InlineData("[CharacterLevel]\nLevel = {= 3 + }", ":2: '3 +' can't be worked out")]
    [InlineData("[LocalizeCode]\n| Key | Kr |\n| Shop_Full | . |\n[LocalizeError]\n| Key | Kr |\n| Shop_Full | , |",
        "Ren.txt:6: this text of [LocalizeError] has the key of another one, at ")]
    [InlineData("[story 1]\nRen 01 | 안녕 | やあ", ":2: Ren has not entered")]
    [InlineData("[story 1]\nchoice 1 | 응 | うん\nna | . | 。",
        ":2: answer 1 has no branch, so the story would end there; 'choice -' needs none")]
    [InlineData("[story 1]\nenter Ren 3\nRen 01 | 안녕", ":3: a text stands in Korean and Japanese, each after a '|'")]
    [InlineData("[story 1]\npicture off\npicture FuorCups\nna | . | 。", ":3: there is no picture 'FuorCups', but NextYear, FourCups, ")]
    [InlineData("[chat 10001]\nreply | 응 | うん", ":2: there is nothing to reply to")]
    [InlineData("[chat 10001]\nsay | 안녕 | やあ\nreply | 1 | 1\nreply | 2 | 2\nreply | 3 | 3",
        ":3: a row of the messenger has no room for so many lines")]
    [InlineData("[chat 10001]\nsay | 안녕 | やあ\nmeet soon", ":3: 'meet' needs a number")]
    public void A_slip_is_told_with_its_line(string text, string message) =>
        Assert.Contains(message, Assert.Throws<DescriptionException>(() => Read(text)).Message);

    /// <summary>
    /// Names are looked up in the real tables and assets, some with an addition: cover Cloud as
    /// Cover_Cloud, choir's Loud as LoudSkill01. Some lines need a partner: "watch 0 2" and "when
    /// ... stays at 0 2" are refused without each other, and "come Ropes" finds nobody because the
    /// line below says "later Rope". One "wave" line makes two waves, as the first has none, so
    /// wave 3 doesn't exist.
    /// </summary>
    [Theory]
    [InlineData("Visor 0 0", ":1: a stage begins with its first encounter, as in 'at 14'")]
    [InlineData("at 14\nNobody 0 0", ":2: there is no character Nobody")]
    [InlineData("at 14\ncover Cloud 0 5", ":2: tables/ObstacleData.json has no Cover_Cloud")]
    [InlineData("at 14\nshake Steps 1.5", ":2: 'shake Steps 1.5' can't be read: it goes shake Steps 1.5 0.08")]
    [InlineData("at 14\nhud gone", ":2: 'hud gone' can't be read: it goes hud off, hud silent or hud on")]
    [InlineData("at 14\nemoji Happy", ":2: there is no Happy; there are EnterConver, ")]
    [InlineData("at 14\nphase\nscene Nowhere", ":3: there is no assets/Timelines/Nowhere.ui")]
    [InlineData("at 14\nwhen Visor sings", ":2: 'when Visor sings' can't be read")]
    [InlineData("at 14\nwhen Visor is Happy", ":2: there is no Happy; there are None, Dead, ")]
    [InlineData("at 14\ncome Ropes\nlater Rope\nVisor 0 0", ":2: nobody stands below 'later Ropes'")]
    [InlineData("at 14\nback\nchoir 15 Visor Loud", ":3: there is no LoudSkill01; there are None, ")]
    [InlineData("at 14\naid Lanternking_Ex Nobody 20", ":2: there is no character Nobody")]
    [InlineData("at 14\ncard Wen", ":2: 'card Wen' can't be read: it goes card Wen 0")]
    [InlineData("at 14\nduel Juno Visor 20000 Sentry_Ex", ":2: 'duel Juno Visor 20000 Sentry_Ex' can't be read: it goes duel ")]
    [InlineData("at 14\nidle on Nobody", ":2: there is no character Nobody")]
    [InlineData("at 14\nimmune Stunned Nobody", ":2: there is no character Nobody")]
    [InlineData("at 14\npass by", ":2: 'pass by' can't be read: it goes pass on or pass off")]
    [InlineData("at 14\nwatch 0 2", ":2: nobody is awaited there: it needs 'when Ringer stays at 0 2'")]
    [InlineData("at 14\nwhen Visor stays at 0 2", ":2: nothing asks for it: it needs 'watch 0 2'")]
    [InlineData("at 14\nwhen each Visor at 0", ":2: 'when each Visor at 0' can't be read")]
    [InlineData("at 14\nwave\nVisor 0 0\nwhen wave 3 ends", ":4: there is no wave 3: 'wave' stands above each but the first")]
    public void A_slip_in_a_stage_is_told_with_its_line(string text, string message)
    {
        var file = Path.Combine(folder, "Slip.txt");
        File.WriteAllText(file, text);
        Assert.Contains(message, Assert.Throws<DescriptionException>(() => StageFile.Read(file)).Message);
    }

    [Fact]
    public void A_story_becomes_steps()
    {
        var steps = Read("""
            [story 5]
            bg BG_Park
            enter Ren 3
            Ren 02 | 안녕. | やあ。
            choice 1 | 응 | うん
            choice - | 아니 | いや
            na | ... | ……
            branch 1
            do Ren jump
            Ren | 그래? | そう？
            """);
        // Entering and the first text share one step, and so do both answers; "choice -" gives [s]
        // without a number. Ren jumps with face 02, the last one shown, but the text after it
        // names no face and so gets 01.
        Assert.Equal(["3;Ren;01\n#3;a\n3;Ren;02;안녕.", "[s1]응\n[s]아니", "#na;;...", "3;Ren;02\n#3;jump\n3;Ren;01;그래?"],
            steps.Select(step => step["ScriptKr"]));
        // The Japanese column holds only texts and the marks of answers; the commands for figures
        // stand in the Korean script alone.
        Assert.Equal(["やあ。", "[s1]うん\n[s]いや", "……", "そう？"], steps.Select(step => step["TextJp"]));
        // Steps outside a branch have group 0. Whoever takes answer 1 also gets the step of
        // "branch 1", which carries that number.
        Assert.Equal(["0", "0", "0", "1"], steps.Select(step => step["SelectionGroup"]));
    }

    /// <summary>Everything in content/ at once, read back through the game's own accessors.</summary>
    [Fact]
    public void The_sample_world_is_sound()
    {
        var archives = Path.Combine(folder, "archives");
        var tables = new WorldTables();
        var packed = DataFiles.Pack(tables, archives);
        // Guards against a check that passes only because hardly anything was packed.
        Assert.True(packed["Excel.zip"].Count > 300);
        var findings = string.Join("\n", tables.Check(archives).Where(static finding => !finding.Contains("StageCharacterReleaseCheck")));
        // Gives the findings as the message, so a failure lists them all instead of a shortened
        // comparison.
        Assert.True(findings == "", findings);
        // A player that skips a story reads what it would have told; two stories of one number would be told as one.
        var texts = tables["LocalizeCode"].ToLookup(static row => row["Key"]);
        // A story has many rows, so its number is taken once. Assert.Single below fails for a
        // missing title or description as well as for a doubled one, since a lookup gives an empty
        // sequence for an unknown key.
        var stories = tables["ScenarioScriptMain1"].Select(static row => row["GroupId"]).Distinct();
        Assert.All(stories, story => Assert.All(["Title", "Description"], part =>
            Assert.Single(texts[Core.XXHashService.CalculateHash($"ScenarioDigest_{part}_{story}")])));
    }
}
