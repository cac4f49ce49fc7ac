/*
 * Creates, runs and removes the watchers that set off an entity's passive skills. Skills are
 * registered first; Init then creates their watchers and begins to listen for spawned entities,
 * and EnableExecutions turns the watchers on. Update first takes in the entities that have
 * spawned, then updates each skill's watchers and the skill itself. ClearOnDead undoes Init when
 * the owner dies, so that Init can run again on revival.
 */
namespace Zorv.Battles;

/// <summary>The passive skills of one entity, each with the watchers that wait for its trigger.</summary>
public sealed class PassiveSkillProcessor(BattleEntity owner)
{
    private readonly OrderedDictionary<PassiveSkill, List<PassiveExecution>> skillExecutionsTable = [];

    /// <summary>Entered since the last update. Watchers for them must not be added while the table is walked.</summary>
    private readonly List<BattleEntity> watchTargets = [];

    public IEnumerable<PassiveSkill> Skills => skillExecutionsTable.Keys;

    /// <summary>
    /// Registering a skill again gives it a new, empty list. A new skill must not be registered
    /// while the table is being walked, as the enumeration would then throw.
    /// </summary>
    public void Register(PassiveSkill skill) => skillExecutionsTable[skill] = [];

    public void Init(Battle battle)
    {
        foreach (var skill in skillExecutionsTable.Keys)
            InitExecutions(battle, skill);
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
    }

    public void InitExecutions(Battle battle, PassiveSkill skill)
    {
        // A skill whose trigger needs no source has a single watcher without one; the others get
        // one watcher for each source found.
        if (!SkillService.RequireTriggerSource(skill.TriggerEvent))
        {
            Add(skill, null);
            return;
        }
        // After a revival, the watcher of the owner's own death is still there.
        var running = skillExecutionsTable.GetValueOrDefault(skill);
        foreach (var source in skill.FindTriggerSources(battle))
            if (running?.Exists(execution => execution.TriggerSource == source) != true)
                Add(skill, source);
    }

    private PassiveExecution? Add(PassiveSkill skill, BattleEntity? source)
    {
        // Null means that the skill is not registered or that the factory made no watcher for it.
        if (!skillExecutionsTable.TryGetValue(skill, out var executions)
            || PassiveExecutionFactory.Create(owner, source, skill) is not PassiveExecution execution)
            return null;
        executions.Add(execution);
        return execution;
    }

    public void EnableExecutions(Battle battle)
    {
        foreach (var (skill, executions) in skillExecutionsTable)
        {
            skill.Enable();
            // Goes by index and reads the count each time, so the list may change while a watcher
            // is being enabled.
            for (var i = 0; i < executions.Count; i++)
                executions[i].Enable(battle);
        }
    }

    public void DisableExecutions(Battle battle)
    {
        foreach (var (_, executions) in skillExecutionsTable)
            foreach (var execution in executions)
                execution.Disable(battle);
    }

    /// <summary>A watcher may bring about its owner's death, which takes watchers away meanwhile.</summary>
    public void Update(Battle battle)
    {
        UpdateAdd(battle);
        foreach (var (skill, executions) in skillExecutionsTable)
        {
            // The count is read anew each round. If the first of three watchers kills the owner
            // and the list is emptied, the loop ends after that one instead of reading past the
            // end.
            for (var i = 0; i < executions.Count; i++)
                executions[i].Update(battle);
            skill.Update();
        }
    }

    private void UpdateAdd(Battle battle)
    {
        if (watchTargets.Count == 0)
            return;
        // Entities that spawn while these watchers are enabled join the end of the list and are
        // handled in the same pass, before it is cleared. Only the lists inside the table grow
        // here, so walking the table stays valid.
        for (var i = 0; i < watchTargets.Count; i++)
            foreach (var (skill, _) in skillExecutionsTable)
                AddExecutionRuntime(battle, skill, watchTargets[i])?.Enable(battle);
        watchTargets.Clear();
    }

    /// <summary>None when the skill has no use for a watcher of that entity.</summary>
    public PassiveExecution? AddExecutionRuntime(Battle battle, PassiveSkill skill, BattleEntity entity) =>
        SkillService.RequireTriggerSource(skill.TriggerEvent) && skillExecutionsTable.TryGetValue(skill, out var executions)
            && executions.Count < skill.MaxExecutionCount && !executions.Exists(execution => execution.TriggerSource == entity)
            && skill.FindTriggerSources(battle).Contains(entity)
            ? Add(skill, entity) : null;

    /// <summary>Only what answers the owner's own death stays, for its revival.</summary>
    public void ClearOnDead(Battle battle)
    {
        // Disables before removing, because a watcher taken off the list can no longer be reached
        // from here. The one that is kept is disabled too, until EnableExecutions is called.
        DisableExecutions(battle);
        foreach (var (skill, executions) in skillExecutionsTable)
            for (var i = executions.Count - 1; i >= 0; i--)
                if (skill.TriggerEvent != PassiveTriggerEvent.BattleEntity_Died || executions[i].TriggerSource != owner)
                    executions.RemoveAt(i);
        // Without this, Init on revival would subscribe a second time and each spawned entity
        // would be queued twice.
        battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
    }

    /// <summary>
    /// Only notes the entity, since an entity may spawn while Update is walking the table.
    /// </summary>
    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e) => watchTargets.Add(e.Entity);

    public PassiveSkill? Find(SkillSlot slot)
    {
        // The first match in order of registration wins.
        foreach (var (skill, _) in skillExecutionsTable)
            if (skill.Slot == slot)
                return skill;
        return null;
    }

    public PassiveSkill? Find(int skillId)
    {
        foreach (var (skill, _) in skillExecutionsTable)
            if (skill.SkillId == skillId)
                return skill;
        return null;
    }

    public SkillSlot FindSlot(int skillId) => Find(skillId)?.Slot ?? SkillSlot.None;
}
