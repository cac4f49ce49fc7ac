/*
 * Compares the names that the program's source uses with the texts that the sample world supplies,
 * so that players don't meet bare keys. Most tests collect keys, either by running the regular
 * expressions at the end of the class over source files or by building names from table rows, and
 * then look them up in LocalizeData. The sources are read from src beside the content folder, so
 * the tests need the whole source tree. Those that ask DataManager load the tables first.
 */
using System.Text.RegularExpressions;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests.World;

[Collection("design tables")]
public sealed partial class MessageTests
{
    /// <summary>A message without a row opens as its bare key.</summary>
    [Fact]
    public void Every_message_that_the_game_names_has_its_words()
    {
        SampleBattle.LoadTables();
        var (messages, words) = (DataManager.Need<MessagePopupData>(), DataManager.Need<LocalizeData>());
        // Only a literal key directly followed by a comma or closing bracket is picked up; one
        // that is put together from parts is not.
        var keys = Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", "Game", "Screens"), "*.cs",
            SearchOption.AllDirectories)
            .SelectMany(static file => Named().Matches(File.ReadAllText(file))).Select(static match => match.Groups[1].Value).Distinct();
        // A key fails when it has no row in the message table, or when the text that its row
        // points to is null or empty.
        Assert.DoesNotContain(keys, key => messages.GetData(key) is not MessagePopupExcel row
            || words.GetText(row.MessageText) is "" or null);
    }

    /// <summary>A missing text is shown as its key.</summary>
    [Fact]
    public void Every_text_that_the_game_names_is_written()
    {
        // Gathers the words of the description files, without loading tables. Words are matched
        // whole, so a longer key does not vouch for a shorter one that it begins with.
        var written = Directory.EnumerateFiles(Path.Combine(Sources.Content, "world"), "*.txt", SearchOption.AllDirectories)
            .Append(Path.Combine(Sources.Content, "ui", "texts")).SelectMany(static file => Word().Matches(File.ReadAllText(file)))
            .Select(static match => match.Value).ToHashSet();
        // TextKey passes over interpolated strings, literals that end in an underscore and those
        // followed by a plus, as their full keys are known only at run time. The file's name goes
        // into the report beside the key.
        var missing = from file in Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", "Game"), "*.cs", SearchOption.AllDirectories)
                      from Match match in TextKey().Matches(File.ReadAllText(file))
                      where !written.Contains(match.Groups[1].Value)
                      select $"{Path.GetFileName(file)} {match.Groups[1].Value}";
        Assert.Equal("", string.Join('\n', missing));
    }

    /// <summary>A refusal is told by the text of its name, unless the game does something of its own about it.</summary>
    [Fact]
    public void Every_refusal_of_the_server_has_its_words()
    {
        SampleBattle.LoadTables();
        var words = DataManager.Need<LocalizeData>();
        // Codes named by the server or the rules must have a text unless the game's own source
        // names them too. GetText hands back the key when there is no text, hence the comparison
        // with the code itself.
        Assert.Equal("", string.Join(' ', Codes("LocalServer").Concat(Codes("Logic/Rules")).Except(Codes("Game"))
            .Where(code => words.GetText(code) == code)));

        static IEnumerable<string> Codes(string part) =>
            Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", part), "*.cs", SearchOption.AllDirectories)
                .SelectMany(static file => ErrorCode().Matches(File.ReadAllText(file))).Select(static match => match.Groups[1].Value);
    }

    /// <summary>Screens put these names together from a row. One without a text would be read by players as it stands.</summary>
    [Fact]
    public void Every_row_has_the_texts_that_screens_find_by_its_name()
    {
        SampleBattle.LoadTables();
        var words = DataManager.Need<LocalizeData>();
        // These patterns have to match the ones in the screens letter for letter. A chapter of
        // order 3 asks for ChapterTag_CHAPTER_03, with two digits. Rows that are deprecated,
        // hidden or not shown are filtered out, so they need no text.
        string[] keys =
        [
            .. DataManager.GetTable<CampaignChapterExcelTable>().Rows()
                .SelectMany(static row => new[] { $"ChapterTag_CHAPTER_{row.Order:00}", $"Chaptername_{row.Name}" }),
            .. DataManager.GetTable<CampaignStageExcelTable>().Rows().Where(static row => !row.Deprecated).Select(static row => $"Stagename_{row.Name}"),
            .. DataManager.GetTable<OpenConditionExcelTable>().Rows().Where(static row => row.ContentsOpenShow)
                .Select(static row => $"UI_Popup_OpenCondition_{row.OpenConditionContentType}"),
            .. DataManager.GetTable<OpenConditionExcelTable>().Rows().Where(static row => row.ContentsOpenShow && row.CampaignStageId > 0)
                .Select(static row => $"ContentsName_{row.OpenConditionContentType}"),
            .. DataManager.GetTable<ShopInfoExcelTable>().Rows().Where(static row => row.IsShopVisible)
                .Select(static row => $"UIShop_Tab_{row.CategoryType}"),
            .. DataManager.GetTable<WeekDungeonExcelTable>().Rows()
                .SelectMany(static row => new[] { $"WeekDungeon_Title_{row.WeekDungeonType}", $"WeekDungeon_Description_{row.WeekDungeonType}" }),
            .. DataManager.GetTable<SchoolDungeonStageExcelTable>().Rows()
                .SelectMany(static row => new[] { $"UI_SchoolDungeon_Main_{row.DungeonType}", $"SchoolDungeon_Description_{row.DungeonType}" }),
            .. DataManager.GetTable<MiniGameShootingGeasExcelTable>().Rows()
                .SelectMany(static row => new[] { $"UI_MINIGAMESHOOTING_GEAS_NAME_{row.GeasType}", $"UI_MINIGAMESHOOTING_GEAS_DESC_{row.GeasType}" }),
            .. DataManager.GetTable<MiniGameShootingStageExcelTable>().Rows().Select(static row => $"UI_MINIGAMESHOOTING_STAGE_NAME_{row.UniqueId}"),
        ];
        // A text counts as missing when it is null, empty or the key itself. Rows that share a
        // type give the same key, which is reported once.
        Assert.Equal("", string.Join(' ', keys.Distinct().Where(key => words.GetText(key) is var text && (string.IsNullOrEmpty(text) || text == key))));
    }

    /// <summary>Only messages know a broken line; a thing's description would show the sign for it.</summary>
    [Fact]
    public void Descriptions_of_things_stand_in_one_line()
    {
        SampleBattle.LoadTables();
        // The four texts of a row are joined, so one search for a backslash covers both languages.
        Assert.DoesNotContain(DataManager.GetTable<LocalizeEtcExcelTable>().Rows(), static row =>
            $"{row.NameKr}{row.DescriptionKr}{row.NameJp}{row.DescriptionJp}".Contains('\\'));
    }

    /// <summary>One that no screen asks for is never seen.</summary>
    [Fact]
    public void Every_story_of_a_first_visit_is_told_by_some_screen()
    {
        SampleBattle.LoadTables();
        var sources = string.Concat(Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", "Game"), "*.cs",
            SearchOption.AllDirectories).Select(File.ReadAllText));
        // What screens of several kinds put into the name of theirs.
        var kinds = new Dictionary<string, string[]>
        {
            ["{Type}"] = [$"{ContentType.WeekDungeon}", $"{ContentType.Chaser}"],
            ["{dungeonType}"] = [.. DataManager.GetTable<WeekDungeonExcelTable>().Rows().Select(static row => $"{row.WeekDungeonType}").Distinct()],
        };
        // Turns the names found in the source into ids: a name with {Type} becomes one for
        // WeekDungeon and one for Chaser, and a plain name stays as it is. The two raid openings
        // come from the constants. These are hashed, because stories are identified by the hash of
        // their name; the keys of raid stages join after that step, as they can be compared with
        // the ids directly.
        var told = FirstVisit().Matches(sources).Select(static match => match.Groups[1].Value)
            .SelectMany(name => Placeholder().Match(name) is { Success: true, Value: var place }
                ? kinds[place].Select(kind => name.Replace(place, kind, StringComparison.Ordinal)) : [name])
            .Append(ConstData.CombatData.RaidOpenScenarioId).Append(ConstData.CombatData.EliminateRaidOpenScenarioId)
            .Select(XXHashService.CalculateHash)
            // Raids name those of their bosses.
            .Concat(DataManager.GetTable<RaidStageExcelTable>().Rows().SelectMany(static stage => new[] { stage.EnterScenarioKey, stage.ClearScenarioKey }))
            .ToHashSet();
        var stories = DataManager.GetTable<ContentsScenarioExcelTable>().Rows().ToArray();
        // With an empty table the next check would pass without having looked at a story.
        Assert.NotEmpty(stories);
        Assert.Empty(stories.Where(story => !told.Contains(story.Id)).Select(static story => story.ScenarioGroupId(0)));
    }

    /// <summary>The pause tells which boss is fought and how hard.</summary>
    [Fact]
    public void Every_raid_has_a_name_and_a_difficulty_in_words()
    {
        SampleBattle.LoadTables();
        var words = DataManager.Need<LocalizeData>();
        // Both raid tables supply pairs of boss and difficulty, and each pair gives two keys. The
        // set drops the repeats, since stages can share a boss or a difficulty.
        var keys = DataManager.GetTable<RaidStageExcelTable>().Rows().Select(static stage => (stage.RaidBossGroup, stage.Difficulty))
            .Concat(DataManager.GetTable<EliminateRaidStageExcelTable>().Rows()
                .Select(static stage => (stage.RaidBossGroup, stage.Difficulty)))
            .SelectMany(static stage => new[] { "RaidBossGroupName_" + stage.RaidBossGroup, $"UI_Raid_{stage.Difficulty}" }).ToHashSet();
        Assert.NotEmpty(keys);
        Assert.DoesNotContain(keys, key => words.GetText(key) is var text && (string.IsNullOrEmpty(text) || text == key));
    }

    /// <summary>
    /// Takes the longest run of letters, digits and underscores, so a key is never cut in two.
    /// </summary>
    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();

    /// <summary>
    /// The group holds the member's name without its type, which is also the key of its text.
    /// </summary>
    [GeneratedRegex(@"\bWebAPIErrorCode\.(\w+)")]
    private static partial Regex ErrorCode();

    /// <summary>
    /// Braces are allowed in the name, so interpolated names are found with their placeholders
    /// still in them.
    /// </summary>
    [GeneratedRegex(@"\$?""([\w{}]+_Enter)""")]
    private static partial Regex FirstVisit();

    /// <summary>
    /// Matches the braces as well, because the keys of the table of kinds include them.
    /// </summary>
    [GeneratedRegex(@"\{\w+\}")]
    private static partial Regex Placeholder();

    /// <summary>Whole keys: no part that another is added to.</summary>
    [GeneratedRegex("""(?<!\$)"((?:UI|POPUP|Popup|UIPopup|Toast|EventContent)_\w*[^\W_])"(?!\s*\+)""")]
    private static partial Regex TextKey();

    /// <summary>Those that end in an underscore or a part of a name go on elsewhere.</summary>
    [GeneratedRegex("""OpenMessagePopup\("(\w+)"[,)]""")]
    private static partial Regex Named();
}
