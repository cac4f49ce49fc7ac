/*
 * Shows a boss's skills in a fixed row of slots, as a window that shifts over a longer list.
 * SetData rebuilds that list through GetShowSkillList, goes back to its start and calls
 * RefreshSkillInfos, which fills the slots and hides an arrow that has nothing beyond it. Clicks
 * and held arrows both end in Turn, which changes the offset without checking it, because
 * RefreshSkillInfos clamps it before use.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a raid's boss can do, in a row that is leafed through with two arrows.</summary>
public sealed class UIBossSkillViewer : Behaviour
{
    private const float FirstWait = 0.5f;

    [Bind] public UISkillInfo[] SkillInfos = [];
    [Bind] public ZorvButton SkillLeftArrow = null!, SkillRightArrow = null!;

    /// <summary>Steps a second while an arrow is held.</summary>
    public float sweepCountAccumSpeed = 5;

    private readonly List<UISkillInfoPool> skillInfoPool = [];
    private int showSkillIndexOffset;
    private Routine? holding;

    private static int MostSkills => (int)ConstData.CombatData.MaxRaidBossSkillSlot;

    /// <summary>
    /// The offset at which the last skill stands in the last slot: 6 skills in 4 slots give 2, if
    /// the limit allows 6. With fewer skills than slots it is negative, which keeps the right arrow
    /// hidden at offset 0.
    /// </summary>
    private int LastOffset => Math.Min(MostSkills, skillInfoPool.Count) - SkillInfos.Length;

    protected override void OnCreate()
    {
        SkillLeftArrow.onClick.Add(OnClickSkillLeftArrow);
        SkillRightArrow.onClick.Add(OnClickSkillRightArrow);
        SkillLeftArrow.onPress.Add(() => OnPressSkillArrow(true));
        SkillRightArrow.onPress.Add(() => OnPressSkillArrow(false));
    }

    public void SetData(long characterId)
    {
        skillInfoPool.Clear();
        showSkillIndexOffset = 0;
        foreach (var (group, slot) in GetShowSkillList(characterId))
        {
            var skill = new UISkillInfoPool();
            if (skill.SetDataPool(slot, 0, group, 1, false))
                skillInfoPool.Add(skill);
        }
        RefreshSkillInfos();
    }

    public List<(string Group, SkillSlot Slot)> GetShowSkillList(long characterId)
    {
        var (found, skills) = (new List<(string, SkillSlot)>(), DataManager.Need<SkillData>());
        var most = Math.Max(MostSkills, SkillInfos.Length);
        foreach (var row in DataManager.Need<CharacterData>().GetCharacterSkillListDatas(characterId, 0, 0))
        {
            if (row.IsFormConversion)
                continue;
            var groups = new[]
            {
                (row.GetNormalSkillGroupIdArray(), SkillSlot.NormalAttack01), (row.GetExSkillGroupIdArray(), SkillSlot.ExSkill01),
                (row.GetPublicSkillGroupIdArray(), SkillSlot.PublicSkill01), (row.GetPassiveSkillGroupIdArray(), SkillSlot.Passive01),
                (row.GetLeaderSkillGroupIdArray(), SkillSlot.LeaderSkill01),
                (row.GetExtraPassiveSkillGroupIdArray(), SkillSlot.ExtraPassive01),
            };
            // The cap counts across all rows and groups, so the kinds listed later are the first
            // to be cut. The slot follows the place in the id array, not the number found: a third
            // id gets first + 2 even if the second was skipped.
            foreach (var (ids, first) in groups)
                foreach (var (i, id) in ids.Index())
                    if (found.Count < most && !UISkillInfo.IsEmptyGroup(id) && skills.GetData(id, 1) is { IsShowInfo: true })
                        found.Add((id, first + i));
        }
        return found;
    }

    public void RefreshSkillInfos()
    {
        showSkillIndexOffset = Math.Clamp(showSkillIndexOffset, 0, Math.Max(0, LastOffset));
        for (var i = 0; i < SkillInfos.Length; i++)
            if (showSkillIndexOffset + i < skillInfoPool.Count)
                SkillInfos[i].SetDataByPool(skillInfoPool[showSkillIndexOffset + i]);
            else
                SkillInfos[i].SetEmpty();
        SkillLeftArrow.SceneObject.SetActive(showSkillIndexOffset > 0);
        SkillRightArrow.SceneObject.SetActive(showSkillIndexOffset < LastOffset);
    }

    public void OnClickSkillLeftArrow() => Turn(-1);

    public void OnClickSkillRightArrow() => Turn(1);

    private void Turn(int step)
    {
        showSkillIndexOffset += step;
        RefreshSkillInfos();
    }

    public void OnPressSkillArrow(bool isLeft)
    {
        // A new press replaces the hold before it; otherwise two loops would turn the row at once.
        StopRoutine(holding);
        holding = StartRoutine(CoHold(isLeft ? SkillLeftArrow : SkillRightArrow, isLeft ? -1 : 1));
    }

    private IEnumerator CoHold(ZorvButton arrow, int step)
    {
        yield return new WaitSeconds(FirstWait);
        // At the end of the row Turn hides the arrow, and that ends the hold as well as letting go
        // does.
        while (arrow.CanTrigger && arrow.ActiveAndEnabled)
        {
            Turn(step);
            yield return new WaitSeconds(1 / sweepCountAccumSpeed);
        }
    }
}
