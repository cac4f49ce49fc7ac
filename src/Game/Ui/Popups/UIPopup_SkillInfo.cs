/*
 * Passes a skill's slot, owner, name and level on to `UISkillInfo`, which does the drawing.
 */
namespace Zorv.Ui;

/// <summary>One skill, to be read and closed.</summary>
public sealed class UIPopup_SkillInfo : UIBase
{
    [Bind] public UISkillInfo skillInfo = null!;

    public void SetData(SkillSlot slot, long serverId, string actionName, int skillLevel, bool applyMaxLevelColor) =>
        skillInfo.SetData(slot, serverId, actionName, skillLevel, applyMaxLevelColor);

    public override void Sample()
    {
        // `First` throws on an empty inventory, so the sample account has to hold a character.
        var student = SampleAccount.Fill().CharacterInventory.All.First();
        SetData(SkillSlot.ExSkill01, student.ServerId, student.CharacterSkillListExcel.ExSkillGroupId(0), -1, true);
    }
}
