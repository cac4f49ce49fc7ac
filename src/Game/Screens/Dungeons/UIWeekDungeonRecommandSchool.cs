/*
 * Lists the group buffs of one week dungeon as buttons and shows the text of the chosen one.
 * SetData fills the buttons and chooses the first buff. A click goes from the button back to
 * OnSelectBuff of the popup, which changes the text and tells the buttons the chosen id, so that
 * marks and text stay in step.
 */
namespace Zorv.Screens;

/// <summary>The schools whose students give a whole team more in this chase, and what each of them gives.</summary>
public sealed class UIWeekDungeonRecommandSchool : UIBase
{
    [Bind] public Label desriptionLabel = null!;
    [Bind] public UIWeekDungeonGroupBuffButton[] buttons = [];

    private List<WeekDungeonGroupBuffExcel> buffs = [];

    public void SetData(long stageId)
    {
        buffs = [.. DataManager.Need<WeekDungeonData>().FindGroupBuffs(stageId) ?? []];
        for (var i = 0; i < buttons.Length; i++)
        {
            buttons[i].SceneObject.SetActive(i < buffs.Count);
            if (i < buffs.Count)
                buttons[i].SetData(buffs[i], this);
        }
        // Without buffs, the id 0 finds no row and the description is emptied.
        OnSelectBuff(buffs.Count > 0 ? buffs[0].WeekDungeonBuffId : 0);
    }

    public void OnSelectBuff(long buffId)
    {
        var chosen = buffs.Find(buff => buff.WeekDungeonBuffId == buffId);
        desriptionLabel.Text = chosen.IsEmpty ? "" : DataManager.Need<LocalizeData>().GetText(chosen.RecommandLocalizeEtcId);
        foreach (var button in buttons)
            button.OnSelectBuff(buffId);
    }

    public override void Sample() => SetData(33001);
}

public sealed class UIWeekDungeonGroupBuffButton : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Picture icon = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public SceneObject selected = null!;

    private long groupBuffId;
    private UIWeekDungeonRecommandSchool? popup;

    /// <summary>
    /// Reads the fields at the click, so SetData may give the button another buff without a new
    /// handler.
    /// </summary>
    protected override void OnCreate() => button.onClick.Add(() => popup?.OnSelectBuff(groupBuffId));

    public void SetData(WeekDungeonGroupBuffExcel buff, UIWeekDungeonRecommandSchool owner)
    {
        groupBuffId = buff.WeekDungeonBuffId;
        popup = owner;
        UIService.LoadSchoolIcon(buff.School, icon);
        nameLabel.Text = UIService.GetSchoolNameInCollection(buff.School);
    }

    public void OnSelectBuff(long selectedBuffId) => selected.SetActive(selectedBuffId == groupBuffId);
}
