/*
 * Shows the schools favoured on a conquest tile and the bonus for each step of student count,
 * either for a fight or for work on a base. `OpenForBattle` collects a unit's buffs and opens the
 * popup through `SetBuffData`, while `SetBonusData` reads the tile's group bonus. Both fill the
 * popup through ShowPlace, ShowSchools and ShowValues, the last of which colours the steps that
 * are reached.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The schools that count on a tile, and what two and four of their students bring.</summary>
public sealed class UIPopup_ConquestRecommandSchool : UIBase
{
    private static readonly Color onColor = new(0.24313726f, 0.26666668f, 0.2901961f, 1), offColor = new(0.59607846f, 0.59607846f, 0.59607846f, 1);

    [Bind] public Label stageNumber = null!, stageLabel = null!;
    [Bind] public Label[] buffValueOn = [];
    [Bind] public SchoolBuffLogoName[] schoolBuffLogoNames = [];

    /// <summary>For a fight with that unit on the tile that was chosen on the map last. Nothing opens where the fight grants nothing.</summary>
    public static void OpenForBattle(long unitId, IReadOnlyDictionary<School, int> students)
    {
        var tile = ZorvAccount.Instance.ConquestContentObject.CurrentTileExcelCache;
        // The pattern demands a first list with at least one entry, because SetBuffData reads
        // `buffs[0]` and clamps its index to that list's last entry.
        if (!tile.IsEmpty && SkillService.GetConquestBattleBuffs(unitId) is [{ Count: > 0 }, ..] buffs)
            UIManager.Instance.OpenAsync<UIPopup_ConquestRecommandSchool>(popup => popup.SetBuffData(tile, buffs, students));
    }

    public void SetBuffData(ConquestTileExcel tile, List<IList<GroupBuffDescription>> buffs, IReadOnlyDictionary<School, int> students)
    {
        ShowPlace(tile, tile.Step);
        // Each inner list stands for one school, so its first entry is enough to name it.
        ShowSchools([.. buffs.Select(static levels => levels[0].School)]);
        // Label i reads entry 2 * i + 2 of the first school's list: label 0 takes entry 2, label 1
        // entry 4. A shorter list is clamped to its end, so with four entries label 1 takes entry
        // 3. Students of all schools are added up for the colouring.
        ShowValues(students.Values.Sum(), [.. buffValueOn.Select((_, i) => ScreenLooks.Localize("UI_CONQUESTBASE_REWARD_FORMATION_BONUS_TEXT",
            Percent(buffs[0][Math.Min(2 * i + 2, buffs[0].Count - 1)].Amount)))]);
    }

    /// <summary>For work on a base.</summary>
    public void SetBonusData(ConquestTile tile, int studentCount)
    {
        if (!DataManager.Need<ConquestData>().TryGetConquestGroupBonus(tile.ConquestTileExcel.GroupBonusId, out var bonus))
            return;
        ShowPlace(tile.ConquestTileExcel, tile.Step);
        ShowSchools(bonus.Schools);
        // The values come from the first bonus element only, one for each of its count steps.
        if (bonus.BonusElements is [var first, ..])
            ShowValues(studentCount, [.. first.BonusCharacterCountAndPercentages.Select(step =>
                ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_EDIT_INFO_BONUS_REWARD", ConquestWords.Manage(tile), Percent(step.Bonus)))]);
    }

    /// <summary>
    /// Gives a whole percentage without its sign: a share of 0.25 becomes "25". The invariant
    /// culture keeps the digits the same on each device.
    /// </summary>
    private static string Percent(BasisPoint share) => (share.ToFloat() * 100).ToString("F0", CultureInfo.InvariantCulture);

    private void ShowPlace(ConquestTileExcel tile, int step)
    {
        stageNumber.Text = ConquestWords.Step(tile, step);
        stageLabel.Text = ScreenLooks.Localize(tile.TileNameLocalize);
    }

    private void ShowSchools(School[] schools)
    {
        // Runs over the places, not the schools: with three places and two schools the third gets
        // null and shows as off, while schools beyond the last place are left out.
        for (var i = 0; i < schoolBuffLogoNames.Length; i++)
            schoolBuffLogoNames[i].Show(i < schools.Length ? schools[i] : null);
    }

    /// <summary>Every two students reach the next one.</summary>
    private void ShowValues(int studentCount, string[] values)
    {
        for (var i = 0; i < buffValueOn.Length; i++)
        {
            buffValueOn[i].SceneObject.SetActive(i < values.Length);
            buffValueOn[i].Text = values.ElementAtOrDefault(i) ?? "";
            // Integer division makes an odd student count for nothing: 3 / 2 is 1, so only label 0
            // is lit, while 4 students light labels 0 and 1.
            buffValueOn[i].Color = i < studentCount / 2 ? onColor : offColor;
        }
    }

    public override void Sample() => SetBonusData(UIConquest.SampleTile(ConquestTileType.Base), 4);

    public sealed class SchoolBuffLogoName : Behaviour
    {
        [Bind] public SceneObject On = null!, Off = null!;
        [Bind] public Picture SchoolLogo = null!;
        [Bind] public Label SchoolName = null!;

        /// <summary>Null for a place that no school takes.</summary>
        public void Show(School? school)
        {
            On.SetActive(school != null);
            Off.SetActive(school == null);
            if (school is not School shown)
                return;
            UIService.LoadSchoolIcon(shown, SchoolLogo);
            SchoolName.Text = UIService.GetSchoolName(shown);
        }
    }
}
