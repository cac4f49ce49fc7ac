namespace Zorv.Ui;

/// <summary>What a stage grants to members of some schools, beside the team: lit while somebody counts.</summary>
public sealed class UIFormation_BuffController : Behaviour
{
    [Bind] public ZorvButton GroupBuffButton = null!;
    [Bind] public SceneObject GroupBuffRoot = null!, GroupBuffOn = null!, GroupBuffOff = null!;
    [Bind] public GroupBuffSlot[] GroupBuffSlots = [];

    public UIEchelonInfo? EchelonInfo { get; private set; }

    protected override void OnCreate() => GroupBuffButton.onClick.Add(OnClickGroupBuff);

    public void Initialize(UIEchelonInfo echelonInfo)
    {
        EchelonInfo = echelonInfo;
        RefreshBuff();
    }

    public void RefreshBuff()
    {
        if (EchelonInfo is not UIEchelonInfo team)
            return;
        var students = team.GetGroupBuffAppliedStudents(true);
        var buffs = students == null ? [] : DataManager.Need<WeekDungeonData>().FindGroupBuffs(team.StageId)?.ToArray() ?? [];
        GroupBuffRoot.SetActive(buffs.Length > 0);
        if (students == null || buffs.Length == 0)
            return;
        GroupBuffOn.SetActive(students.Count > 0);
        GroupBuffOff.SetActive(students.Count == 0);
        var levels = SkillService.GetWeekDungeonGroupBuffs(team.StageId) ?? [];
        for (var i = 0; i < GroupBuffSlots.Length; i++)
        {
            GroupBuffSlots[i].SceneObject.SetActive(i < buffs.Length);
            if (i < buffs.Length)
                GroupBuffSlots[i].SetData(buffs[i], students.GetValueOrDefault(buffs[i].School), levels);
        }
    }

    private void OnClickGroupBuff()
    {
        if (EchelonInfo is UIEchelonInfo team && team.GetGroupBuffAppliedStudents(false) is Dictionary<School, int> students
            && SkillService.GetWeekDungeonGroupBuffs(team.StageId) is { Count: > 0 } buffs)
            UIManager.Instance.OpenAsync<UIGroupBuffPopup>(popup => popup.SetFormationTab(team.StageId, buffs, students));
    }

    /// <summary>A school, and how much its members in this team give.</summary>
    public sealed class GroupBuffSlot : Behaviour
    {
        [Bind] public Picture OnTexture = null!;
        [Bind] public Label OnLabel = null!;

        public void SetData(WeekDungeonGroupBuffExcel buff, int count, IEnumerable<GroupBuffDescription> levels)
        {
            UIService.LoadSchoolIcon(buff.School, OnTexture);
            OnTexture.Color = count > 0 ? Color.White : Color.White with { A = 0.4f };
            // Each school has levels of its own.
            OnLabel.Text = count > 0 && levels.FirstOrDefault(level => level.OriginBuffId == buff.WeekDungeonBuffId
                && level.StudentCount == count) is { StudentCount: > 0 } reached
                ? $"+{reached.Amount.RawValue / 100}%" : "-";
        }
    }
}
