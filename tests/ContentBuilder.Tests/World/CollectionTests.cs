/*
 * Checks the entries and the sorting of student lists against the sample world's tables. Students
 * loads the tables and returns the rows that pass the release filter; the tests build character
 * records from them and wrap these in CharacterObject. One test follows an entry from a bare row
 * to an owned character, the other compares the sorted order with the students' current stats.
 */
using Zorv.Accounts;
using Zorv.Assets;
using Zorv.Battles;
using Zorv.Data;
using Zorv.Tables;
using Zorv.Ui;

namespace Zorv.ContentBuilder.Tests.World;

/// <summary>What the lists of students show, with the students of the sample world.</summary>
[Collection("design tables")]
public class CollectionTests
{
    private static List<CharacterExcel> Students()
    {
        SampleBattle.LoadTables();
        var characters = DataManager.Need<CharacterData>();
        return [.. characters.GetCharacterIdsByStudentAndReleaseFilter().Select(characters.GetCharacterData)];
    }

    [Fact]
    public void An_entry_becomes_the_owned_character()
    {
        var row = Students()[0];
        var unit = new CharacterCollectionUnitObject(row);
        // Before anything is owned, the entry shows level 1, the row's default stars, no server id
        // and three skill levels.
        Assert.Equal((1, row.DefaultStarGrade, 0L, false, 3),
            (unit.Level, unit.StarGrade, unit.ServerId, unit.IsInCollection, unit.SkillLevel.Count));
        Assert.NotEqual("", unit.Name);

        var record = CharacterDBFactory.Create(row);
        record.ServerId = 9;
        record.Level = 30;
        record.StarGrade = 5;
        record.PublicSkillLevel = 4;
        var owned = new CharacterObject(record);
        unit.SetData(owned);
        // Raised after SetData on purpose: the entry then shows 5 rather than the record's 4, so
        // it has to read the character's own levels and not a copy taken earlier.
        owned.SkillLevelDictionary[SkillSlot.PublicSkill01]++;
        Assert.Equal((9L, 30, 5, true, 5),
            (unit.ServerId, unit.Level, unit.StarGrade, unit.IsInCollection, unit.SkillLevel[SkillSlot.PublicSkill01]));
        Assert.Equal(owned.CurrentStatValue(StatType.WeaponRange), unit.AttackRange);
    }

    [Theory]
    [InlineData(SortingRule.AttackPower, StatType.AttackPower)]
    [InlineData(SortingRule.AttackRange, StatType.WeaponRange)]
    public void Students_are_sorted_by_what_they_can_do_now(SortingRule rule, StatType stat)
    {
        List<CharacterObject> students = [.. Students().Select((row, i) =>
        {
            var record = CharacterDBFactory.Create(row);
            record.ServerId = i + 1;
            // Levels run 1, 21, 41 and repeat, so the order depends on present stats and not on
            // the row alone.
            record.Level = i % 3 * 20 + 1;
            return new CharacterObject(record);
        })];
        CharacterSortingService.Sort(rule, SortingOrder.Descending, ref students, ContentLockType.None);
        var values = students.ConvertAll(student => student.CurrentStatValue(stat));
        // Values are compared instead of students, so those with equal stats may stand in either
        // order.
        Assert.Equal(values.OrderDescending(), values);
        // At least three different values are needed, else a list left unsorted could pass.
        Assert.True(values.Distinct().Count() > 2);
    }
}
