/*
 * Fires chosen skills of several characters and supporters in one step, once the living members of
 * a group can all act. The manager keeps the groups and puts each joining member's slot on that
 * member's AutoUseDisabledSkillList until no group holds the pair any more. Its Update ticks every
 * group; when a group's countdown runs out, the group starts a coroutine that waits for IsReady,
 * gives the orders and sets the countdown back. A group has to be created before members join,
 * since an unknown id is passed over in silence.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Groups of enemies that fire their skills together.</summary>
public sealed class SyncUseSkillManager
{
    private readonly List<SyncUseSkillGroup> syncUseSkillGroupList = [];

    public void CreateSyncUseSkillGroup(int syncUseSkillGroupId, int cooldownFrame)
    {
        // The first call for an id wins: a second one with another cooldown changes nothing, and
        // the members stay.
        if (Find(syncUseSkillGroupId) is null)
            syncUseSkillGroupList.Add(new SyncUseSkillGroup(syncUseSkillGroupId, cooldownFrame, [], []));
    }

    public void AddCharacterToSyncUseSkill(int syncUseSkillGroupId, Character character, SkillSlot skillSlot) =>
        Add(Find(syncUseSkillGroupId)?.CharacterList, character, skillSlot, character.SkillProcessor);

    /// <summary>
    /// The list goes in as a selector because Remove must look through the same list of every other
    /// group too.
    /// </summary>
    public void RemoveCharacterFromSyncUseSkill(int syncUseSkillGroupId, Character character) =>
        Remove(syncUseSkillGroupId, group => group.CharacterList, character, character.SkillProcessor);

    public void AddSupporterToSyncUseSkill(int syncUseSkillGroupId, SupportActor supporter, SkillSlot skillSlot) =>
        Add(Find(syncUseSkillGroupId)?.SupporterList, supporter, skillSlot, supporter.SkillProcessor);

    public void RemoveSupporterFromSyncUseSkill(int syncUseSkillGroupId, SupportActor supporter) =>
        Remove(syncUseSkillGroupId, group => group.SupporterList, supporter, supporter.SkillProcessor);

    public void Update()
    {
        foreach (var group in syncUseSkillGroupList)
            group.Update();
    }

    private SyncUseSkillGroup? Find(int id) => syncUseSkillGroupList.Find(group => group.SyncSkillUseGroupId == id);

    private static void Add<T>(List<(T, SkillSlot)>? members, T member, SkillSlot slot, SkillProcessor skills)
    {
        // Without a group the slot isn't listed as disabled either, since no later Remove would
        // take it off.
        if (members is null)
            return;
        members.Add((member, slot));
        skills.AutoUseDisabledSkillList.Add(slot);
    }

    private void Remove<T>(int id, Func<SyncUseSkillGroup, List<(T Member, SkillSlot Slot)>> membersOf, T member,
        SkillProcessor skills) where T : BattleEntity
    {
        if (Find(id) is not SyncUseSkillGroup group)
            return;
        var members = membersOf(group);
        // FindAll returns a list of its own, so members can shrink inside the loop. A member that
        // joined with two slots yields two pairs.
        foreach (var pair in members.FindAll(pair => pair.Member == member))
        {
            members.Remove(pair);
            // Runs after the removal, or this group's own pair would be found. With the same pair
            // in groups 1 and 2, leaving 1 keeps the slot disabled and leaving 2 frees it.
            if (!syncUseSkillGroupList.Exists(other => membersOf(other).Contains(pair)))
                skills.AutoUseDisabledSkillList.Remove(pair.Slot);
        }
    }
}

public sealed class SyncUseSkillGroup(int syncSkillUseGroupId, int cooldown, List<(Character Character, SkillSlot Slot)> characterList,
    List<(SupportActor Supporter, SkillSlot Slot)> supporterList)
{
    /// <summary>
    /// Not null while an attempt is under way, which keeps Update from starting a second one.
    /// </summary>
    private IEnumerator? coTryToSkillUse;

    public int SyncSkillUseGroupId { get; } = syncSkillUseGroupId;
    public int CoolDown { get; } = cooldown;
    /// <summary>
    /// Starts full, so the first attempt waits a whole cooldown. It sinks below zero while the
    /// coroutine waits, because Update goes on counting.
    /// </summary>
    public int CoolDownCurrent { get; private set; } = cooldown;
    public List<(Character Character, SkillSlot Slot)> CharacterList { get; } = characterList;
    public List<(SupportActor Supporter, SkillSlot Slot)> SupporterList { get; } = supporterList;

    public void Update()
    {
        // With a cooldown of 3 the counter goes 2, 1, 0, and the third call starts the attempt.
        if (--CoolDownCurrent >= 1 || coTryToSkillUse is not null)
            return;
        // Set before the start: a coroutine that finished within StartCoroutine would clear the
        // field first, and a later assignment would block the group for good.
        coTryToSkillUse = CoTryToSkillUse();
        CoroutineManager.Instance.StartCoroutine(coTryToSkillUse);
    }

    private IEnumerator CoTryToSkillUse()
    {
        var wait = new WaitForSeconds(1);
        // No yield follows this loop, so all the orders fall in the same step.
        while (!IsReady())
            yield return wait;
        // A member without an action or a target is left out, while the others still fire and the
        // cooldown restarts. Null and an empty list both fail the Count pattern.
        foreach (var (character, slot) in CharacterList)
            if (character.Alive && character.SkillProcessor.FindSkillAction(slot, character.IsFormConversed) is NewSkillAction action
                && FindTargets(character, character.BattleCache, action, character.FindPrimaryTargetingRule(slot), slot,
                    character.Direction) is { Count: > 0 } targets)
                character.SetSkillCommand(targets[0], Vec3.Zero, Vec3.Zero, slot, true, 0);
        // A supporter receives the whole target list, a character only its first entry.
        foreach (var (supporter, slot) in SupporterList)
            if (supporter.Alive && supporter.SkillProcessor.FindSkillAction(slot, false) is NewSkillAction action
                && FindTargets(supporter, supporter.Battle, action, supporter.FindPrimaryTargetingRule(slot), slot,
                    supporter.Direction) is { Count: > 0 } targets)
                supporter.UseSkill(slot, targets, Vec2.Zero, Vec2.Zero, true, 0);
        coTryToSkillUse = null;
        CoolDownCurrent = CoolDown;
    }

    /// <summary>The fallen are not waited for.</summary>
    private bool IsReady()
    {
        foreach (var (character, slot) in CharacterList)
            if (character.Alive && !(character.CanUseSkill(character.FindBehavior(slot)) && character.CanUseAutoTargetingSkill(slot)))
                return false;
        foreach (var (supporter, _) in SupporterList)
            if (supporter.Alive && !supporter.CanUseSkill(null))
                return false;
        // Also reached when the lists are empty or all members are dead; the attempt then orders
        // nothing and the countdown begins anew.
        return true;
    }

    /// <summary>What a skill that the player doesn't aim finds from where its user stands.</summary>
    internal static List<BattleEntity>? FindTargets(BattleEntity user, Battle battle, NewSkillAction action,
        (TargetCandidateRule Candidate, TargetSortRule Sort) rule, SkillSlot slot, Vec2 direction) =>
        user.EntityTargetFinder.FindTargets(battle, new TargetSearch(rule.Candidate, rule.Sort)
        {
            Range = action.Range,
            Angle = action.Angle,
            Direction = direction,
            MinRange = action.MinRange,
            SkillSlot = slot,
            CheckConcentratedTarget = true,
            IsCharacterFirst = true,
            CheckConfusion = true,
        });
}
