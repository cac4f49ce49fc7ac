/*
 * Shows the school bonus of a conquest tile or battle: the schools that count, the number of
 * students and whether a bonus is reached. ShowWork counts the team's students for a base and
 * passes the result to RefreshUIForBonusTable, while RefreshUIForBuffTable gets its counts ready
 * made for a battle. Both paths end in Show, which fills the slots and switches between the on and
 * off views.
 */
namespace Zorv.Screens;

/// <summary>The schools that count on a conquest's tile, how many of their students are in the team, and whether that is enough.</summary>
public sealed class GroupBuffBonusUI : Behaviour
{
    [Bind] public SchoolSlot[] SchoolSlots = [];
    [Bind] public SceneObject BuffBonusOn = null!, BuffBonusOff = null!;
    [Bind] public Label BuffBonusValueOnLabel = null!, BuffBonusValueOffLabel = null!;
    [Bind] public ZorvButton BuffBonusDetailButton = null!;

    /// <summary>For the team that works on a base; hidden where no school counts.</summary>
    public void ShowWork(ConquestTile tile, IEnumerable<CharacterObject> team)
    {
        var isGranted = DataManager.Need<ConquestData>().TryGetConquestGroupBonus(tile.ConquestTileExcel.GroupBonusId, out var bonus);
        SceneObject.SetActive(isGranted);
        if (!isGranted)
            return;
        var count = bonus!.CountHelpers(team.Select(static student => student.School));
        RefreshUIForBonusTable(count, bonus);
        // The popup receives the count worked out in this call, so ShowWork has to run again after
        // the team changes.
        BuffBonusDetailButton.onClick.Set(() =>
            UIManager.Instance.OpenAsync<UIPopup_ConquestRecommandSchool>(popup => popup.SetBonusData(tile, count)));
    }

    /// <summary>
    /// Only the first bonus element is asked. An empty list or a result with a StudentCount of 0
    /// shows the bonus as off.
    /// </summary>
    public void RefreshUIForBonusTable(int studentCount, ConquestGroupBonusExcelData bonus) =>
        Show(bonus.Schools, studentCount, bonus.BonusElements.FirstOrDefault()?.GetMaxBonusWithStudentCount(studentCount) is { StudentCount: > 0 });

    /// <summary>Of a battle with that unit.</summary>
    public void RefreshUIForBuffTable(IReadOnlyDictionary<School, int> students, long stageId, ConquestGroupBuffExcel row)
    {
        var count = students.Values.Sum();
        // Level n sits at index n - 1, and counts above the top level use the top one. Three
        // students read index 2 if the maximum allows it; none gives index -1, for which
        // ElementAtOrDefault returns the default, and the count check below keeps the bonus off.
        var reached = SkillService.GetConquestBattleBuffs(stageId)[0].ElementAtOrDefault(Math.Min(count, ConquestService.GroupBuffMaxLevel) - 1);
        Show(row.GetSchoolArray(), count, count > 0 && reached.Amount.RawValue > 0);
    }

    private void Show(School[] schools, int count, bool isReached)
    {
        // With two schools and three slots, the first two slots are on and the third is off.
        // Schools beyond the last slot are not shown.
        for (var i = 0; i < SchoolSlots.Length; i++)
        {
            SchoolSlots[i].On.SetActive(i < schools.Length);
            SchoolSlots[i].Off.SetActive(i >= schools.Length);
            if (i < schools.Length)
                UIService.LoadSchoolIcon(schools[i], SchoolSlots[i].OnTexture);
        }
        BuffBonusOn.SetActive(isReached);
        BuffBonusOff.SetActive(!isReached);
        BuffBonusValueOnLabel.Text = BuffBonusValueOffLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_SCHOOLBONUS_CHARACTERCOUNT_TEXT", count);
    }

    public sealed class SchoolSlot : Behaviour
    {
        [Bind] public SceneObject On = null!, Off = null!;
        [Bind] public Picture OnTexture = null!;
    }
}
