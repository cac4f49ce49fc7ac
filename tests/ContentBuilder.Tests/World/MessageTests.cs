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
        var keys = Directory.EnumerateFiles(Path.Combine(Sources.Content, "..", "src", "Game", "Screens"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(static file => Named().Matches(File.ReadAllText(file))).Select(static match => match.Groups[1].Value).Distinct();
        Assert.DoesNotContain(keys, key => messages.GetData(key) is not { } row || words.GetText(row.MessageText) is "" or null);
    }

    /// <summary>Those that end in an underscore or a part of a name go on elsewhere.</summary>
    [GeneratedRegex("""OpenMessagePopup\("(\w+)"[,)]""")]
    private static partial Regex Named();
}
