using System.Text.RegularExpressions;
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
        var keys = Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", "Game", "Screens"), "*.cs",
            SearchOption.AllDirectories)
            .SelectMany(static file => Named().Matches(File.ReadAllText(file))).Select(static match => match.Groups[1].Value).Distinct();
        Assert.DoesNotContain(keys, key => messages.GetData(key) is not MessagePopupExcel row
            || words.GetText(row.MessageText) is "" or null);
    }

    /// <summary>The pause tells which boss is fought and how hard.</summary>
    [Fact]
    public void Every_raid_has_a_name_and_a_difficulty_in_words()
    {
        SampleBattle.LoadTables();
        var words = DataManager.Need<LocalizeData>();
        var keys = DataManager.GetTable<RaidStageExcelTable>().Rows().Select(static stage => (stage.RaidBossGroup, stage.Difficulty))
            .Concat(DataManager.GetTable<EliminateRaidStageExcelTable>().Rows()
                .Select(static stage => (stage.RaidBossGroup, stage.Difficulty)))
            .SelectMany(static stage => new[] { "RaidBossGroupName_" + stage.RaidBossGroup, $"UI_Raid_{stage.Difficulty}" }).ToHashSet();
        Assert.NotEmpty(keys);
        Assert.DoesNotContain(keys, key => words.GetText(key) is var text && (string.IsNullOrEmpty(text) || text == key));
    }

    /// <summary>Those that end in an underscore or a part of a name go on elsewhere.</summary>
    [GeneratedRegex("""OpenMessagePopup\("(\w+)"[,)]""")]
    private static partial Regex Named();
}
