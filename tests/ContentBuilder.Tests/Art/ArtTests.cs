/*
 * Checks the drawn art against what refers to it by name: enum values that turn into sprite names,
 * the style sheet, and the students' descriptions. The first two tests compare names with one
 * shared set of widget and icon sprites, and a failure lists the names that are missing. The
 * others cover how a faulty description is reported and which dialogue rows a student with a
 * memory picture must have.
 */
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests;

public class ArtTests
{
    private static readonly HashSet<string> sprites = [.. Widgets.All().Concat(Icons.All()).Select(sprite => sprite.Name)];

    [Fact]
    public void Every_value_that_screens_show_as_a_sprite_has_one()
    {
        // A new enum value fails here until its sprites are drawn. Equipment categories are cut at
        // the first underscore, so values with the same beginning share one icon.
        string[] asked =
        [
            .. Enum.GetNames<Rarity>().SelectMany(name => new[] { "Card_Item_Bg_" + name, "Card_Tag_Bg_" + name, "Icon_" + name }),
            .. Enum.GetNames<WeaponType>().Select(name => "Student_Icon_WeaponType_" + name),
            .. Enum.GetNames<TacticRole>().Select(name => "Common_Icon_" + name),
            .. Enum.GetNames<TacticRange>().Select(name => "ImgFont_" + name),
            .. Enum.GetNames<StageTopography>().Select(name => "Common_Icon_" + name),
            .. Enum.GetNames<EquipmentCategory>().Select(name => "Icon_Inven_" + name.Split('_')[0]),
            .. Enum.GetNames<TerrainAdaptationStat>().Select(name => "Ingame_Emo_Adaptresult" + name),
        ];
        Assert.Empty(asked.Except(sprites));
    }

    [Fact]
    public void The_styles_name_only_sprites_that_exist()
    {
        // The settings whose value is a sprite's name. A new setting of that sort goes unchecked
        // until it is listed here.
        string[] settings = ["sprite", "pressed", "off", "on", "knob", "back", "fill", "frame", "close", "focus", "name"];
        var named = File.ReadLines(Path.Combine(Sources.Content, "ui", "styles")).Where(line => !line.StartsWith('#'))
            .SelectMany(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            .Select(word => word.Split('=')).Where(pair => pair.Length == 2 && settings.Contains(pair[0])).Select(pair => pair[1]);
        Assert.Empty(named.Except(sprites));
    }

    [Theory]
    [InlineData("[look]\nhair bob\nhiar twin", ":3: [look] has no 'hiar'")]
    [InlineData("[look]\nhair bob\nhair twin", ":3: 'hair' stands twice")]
    [InlineData("[stats]\nhealth 10", "no section [look]")]
    public void A_wrong_description_names_its_place(string text, string fault)
    {
        // Character reads from a path, so the text goes through a temporary file. In the first two
        // cases the fault is on the third line, hence ':3:' in the message.
        var file = Path.GetTempFileName();
        File.WriteAllText(file, text);
        Assert.Contains(fault, Assert.Throws<FormatException>(() => new Character(file)).Message);
        File.Delete(file);
    }

    [Fact]
    public void A_student_whose_memory_is_drawn_greets_and_answers_there()
    {
        // Lacking either of the two rows, Enter or Idle, is enough to be listed.
        var silent = Character.All.Value.Where(static who => MemoryPicture.Of(who) != null)
            .Where(static who => !who.Text.Contains("| UILobbySpecial | Enter |") || !who.Text.Contains("| UILobbySpecial | Idle |"));
        Assert.Empty(silent.Select(static who => who.Id));
    }
}
