/*
 * Shows the school buffs of the chase dungeons, one element for each buff, with a value for each
 * number of members. It is filled in one of two ways: SetWeekDegeonTab lets the player switch
 * between the chaser types, and SetFormationTab shows one stage with the level its team reaches.
 * Both end in SetData, which groups the descriptions by buff and hands each UIGroupBuffElement one
 * group. The buffs for the tabs are read in OnCreate, and later tab changes only look them up.
 */
namespace Zorv.Screens;

/// <summary>What members of some schools give to a whole team in a chase: the more of them, the more.</summary>
public sealed class UIGroupBuffPopup : UIBase
{
    /// <summary>
    /// The order is that of the tabs: the key from tabController is an index into this array, so
    /// key 1 opens ChaserB.
    /// </summary>
    private static readonly WeekDungeonType[] chasers = [WeekDungeonType.ChaserA, WeekDungeonType.ChaserB, WeekDungeonType.ChaserC];

    [Bind] public UIGroupBuffElement[] buffElements = [];
    [Bind] public IntTabController tabController = null!;
    [Bind] public SceneObject formationTab = null!;
    [Bind] public Label formationTabLabel = null!;

    private readonly Dictionary<WeekDungeonType, IList<GroupBuffDescription>> weekdungeonBuffTable = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var type in chasers)
            weekdungeonBuffTable[type] = SkillService.GetWeekDungeonGroupBuffs(type) ?? [];
        tabController.OnChanged += (isOn, key) =>
        {
            if (isOn)
                ChangeWeekDegeonTab(chasers[key]);
        };
    }

    public void SetWeekDegeonTab(WeekDungeonType dungeonType)
    {
        ShowTabs(true);
        tabController.SetTab(Array.IndexOf(chasers, dungeonType));
        // Filled here as well, so that the list doesn't depend on SetTab raising a change.
        ChangeWeekDegeonTab(dungeonType);
    }

    public void ChangeWeekDegeonTab(WeekDungeonType dungeonType) =>
        SetData(weekdungeonBuffTable.GetValueOrDefault(dungeonType) ?? [], null);

    /// <summary>For one stage, with the level that a team reaches.</summary>
    public void SetFormationTab(long stageId, IList<GroupBuffDescription> buffs, IReadOnlyDictionary<School, int>? students)
    {
        ShowTabs(false);
        if (DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(stageId, out var row))
            formationTabLabel.Text = ScreenLooks.Localize($"UI_WeekDungeon_Main_{row.WeekDungeonType}");
        SetData(buffs, students);
    }

    private void ShowTabs(bool areShown)
    {
        tabController.SceneObject.SetActive(areShown);
        formationTab.SetActive(!areShown);
    }

    private void SetData(IEnumerable<GroupBuffDescription> buffs, IReadOnlyDictionary<School, int>? students)
    {
        // Steps of one buff share OriginBuffId, and sorting them by StudentCount puts the smallest
        // step on the first value label. Groups beyond the length of buffElements aren't shown.
        var groups = buffs.GroupBy(static buff => buff.OriginBuffId)
            .Select(static group => group.OrderBy(static buff => buff.StudentCount).ToArray()).ToArray();
        for (var i = 0; i < buffElements.Length; i++)
        {
            buffElements[i].SceneObject.SetActive(i < groups.Length);
            // Without a team, or without an entry for that school, the level is 0.
            if (i < groups.Length)
                buffElements[i].SetData(groups[i], students?.GetValueOrDefault(groups[i][0].School) ?? 0);
        }
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetWeekDegeonTab(WeekDungeonType.ChaserA);
    }
}

/// <summary>One buff: its school, what it does, and a value for each number of members.</summary>
public sealed class UIGroupBuffElement : Behaviour
{
    private const string color_Applied = "[37393CFF]", color_NotAppled = "[1D1D1DA0]";

    [Bind] public Picture schoolTexture = null!;
    [Bind] public Label schoolName = null!, effectTypeLabel = null!;
    [Bind] public Label[] effectValueLabels = [];
    [Bind] public SceneObject[] reached = [];

    public void SetData(IReadOnlyList<GroupBuffDescription> buffs, int appliedStudents)
    {
        UIService.LoadSchoolIcon(buffs[0].School, schoolTexture);
        schoolName.Text = UIService.GetSchoolNameInCollection(buffs[0].School);
        effectTypeLabel.Text = DataManager.Need<LocalizeData>().GetText(buffs[0].LocalizeId);
        for (var i = 0; i < effectValueLabels.Length; i++)
        {
            // Only an exact match counts, not each step below it: with steps of 2, 3 and 4 and a
            // level of 3, the second label alone is marked.
            var isReached = i < buffs.Count && buffs[i].StudentCount == appliedStudents;
            effectValueLabels[i].SceneObject.SetActive(i < buffs.Count);
            reached[i].SetActive(isReached);
            // A RawValue of 2000 reads 20%.
            if (i < buffs.Count)
                effectValueLabels[i].Text = $"{(isReached ? color_Applied : color_NotAppled)}{buffs[i].Amount.RawValue / 100}%";
        }
    }
}
