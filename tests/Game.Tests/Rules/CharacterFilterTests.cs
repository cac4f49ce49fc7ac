/*
 * Checks which options a saved filter choice selects once the list of options has changed, and
 * that choices survive being written and read.
 */
namespace Zorv.Game.Tests.Rules;

public sealed class CharacterFilterTests
{
    private static CharacterFilterBase<long> Stars(int highest) =>
        new(Enumerable.Range(1, highest).Select(grade => (long)grade), static student => student.StarGrade, static unit => unit.StarGrade);

    private static string Shown(CharacterFilterBase<long> filter) => string.Join(' ', filter.Selected.Order());

    [Fact]
    public void What_came_after_a_choice_is_shown()
    {
        var filter = Stars(6);
        Assert.True(filter.IsAll);
        filter.SetSelectedList(new FilterChoice<long>(5, [1, 2]));
        // The choice was made among five options, so 6 is new and shown beside 1 and 2.
        Assert.Equal("1 2 6", Shown(filter));
        filter.SetSelectedList(new FilterChoice<long>(6, null));
        Assert.Equal("", Shown(filter));
        // No choice, one made among more options than exist, and one naming an unknown option all
        // fall back to everything.
        foreach (var outdated in new[] { null, new FilterChoice<long>(7, [1]), new FilterChoice<long>(5, [9]) })
        {
            filter.SetSelectedList(outdated);
            Assert.True(filter.IsAll);
        }
    }

    [Fact]
    public void A_choice_survives_its_file()
    {
        var saved = new CharacterCollectionFilterSaveData { Schools = new(3, [School.Aldermoor]), Favorites = new(2, [true]) };
        var read = (CharacterCollectionFilterSaveData)SaveDataFile.Read(saved.GetType(), SaveDataFile.Write(saved))!;
        // A filter never set stays null.
        Assert.Equal((3, School.Aldermoor, true, null),
            (read.Schools!.Count, read.Schools.Selected!.Single(), read.Favorites!.Selected!.Single(), read.ArmorTypes));
    }
}
