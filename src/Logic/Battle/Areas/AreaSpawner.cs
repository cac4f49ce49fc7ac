/*
 * Walks a timeline and creates an effect area for an entry when its frame equals the elapsed
 * count, one frame per Update. An entry may name an effect template, and is then skipped unless
 * IsEffectCarried lets it through. The update that uses up the duration also calls OnExpired, and
 * later ones return at once.
 */
namespace Zorv.Battles;

/// <summary>Lays the effect areas of a timeline, each in its frame.</summary>
public sealed class AreaSpawner(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
    AreaSpawnerValue value, long range, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    : AimingSpawner(id, invoker, skillId, skillSlot, value.Duration, extraCostUsed, value, value.EntityTimeline.Select(entry => entry.Area),
        range, skillCommandSelectedTarget, skillCommandSelectedPosition)
{
    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (IsExpired)
            return;
        foreach (var (frame, templateId, area) in value.EntityTimeline)
        {
            if (frame != Elapsed)
                continue;
            DecideAtSpawn(battle, area);
            if (!string.IsNullOrEmpty(templateId) && !IsEffectCarried(templateId))
                continue;
            FaceAtSpawn(battle, area);
            SkillEntityFactory.SpawnArea(battle, this, area, this);
        }
        // Counted after the loop, so entries are compared with the frame being run and not with
        // the next one.
        Elapsed++;
        if (IsExpired)
            OnExpired();
    }

    /// <summary>Asked of the first primary target. A spawner that aims at a place has none to ask.</summary>
    private bool IsEffectCarried(string templateId) => value.TargetCandidateRule.TargetingType switch
    {
        TargetingType.Position => false,
        TargetingType.Target => PrimaryTargets is { Count: > 0 } targets && targets[0].HasLogicEffectTemplateId(templateId),
        _ => true,
    };
}
