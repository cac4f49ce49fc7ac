/*
 * Changes a fighter by data: hit points, stats, the attack's shots and flags, or effects that
 * last. Callers use Apply, which writes only to the character that it is given. Effects made of
 * others hand the character on through ApplyAll in list order, so they can nest. Lasting ones only
 * register in Apply; OnAttached, OnTick and OnEnded run their lists when they are called for that
 * character.
 */
namespace Zorv.MinigameShooting;

/// <summary>Something that happens to a fighter. All fighters share the asset, so it never changes itself.</summary>
public abstract class LogicEffect : DataAsset
{
    public abstract void Apply(Character character);

    protected static void ApplyAll(List<LogicEffect> effects, Character character)
    {
        foreach (var effect in effects)
            effect.Apply(character);
    }
}

/// <summary>Neither armour nor luck change it.</summary>
public sealed class DamageLogicEffect : LogicEffect
{
    public long Damage { get; set; }

    /// <summary>Besides, so many ten thousandths of all hit points; below 0 none.</summary>
    public long DamageHpRate { get; set; } = -1;

    public bool IsCritical { get; set; }

    /// <summary>
    /// The share is of the maximum, not of what is left: Damage 50 and DamageHpRate 500 at 2000
    /// maximum hit points make one hit of 150.
    /// </summary>
    public override void Apply(Character character) => character.Hit(
        Damage + (DamageHpRate < 0 ? 0 : character.Stat.MaxHp.Current * new BasisPoint(DamageHpRate)), IsCritical, null);
}

public sealed class ChangeStatLogicEffect : LogicEffect
{
    public StatType Stat { get; set; }

    public long AddStat { get; set; }

    /// <summary>In ten thousandths, on top of the rate that is there.</summary>
    public long MultiplyStat { get; set; }

    public override void Apply(Character character)
    {
        // Hit points take a path of their own: here MultiplyStat is a share of the maximum, added
        // once. With 900 of 1000, AddStat 50 and MultiplyStat 2500 it is 900 + 50 + 250 = 1200,
        // cut to 1000.
        if (Stat != StatType.Hp)
        {
            character.Stat.Change(Stat, AddStat, MultiplyStat);
            return;
        }
        var most = character.Stat.MaxHp.Current;
        // Death asks for exactly 0.
        character.Stat.Hp = Math.Clamp(character.Stat.Hp + AddStat + (long)(MultiplyStat / 10000f * most), 0, most);
        character.RefreshHpBar();
    }
}

/// <summary>Lasts for a while. Of two with one `BuffId` the second only refreshes the first.</summary>
public class ContinuousLogicEffect : LogicEffect
{
    public long BuffId { get; set; }

    public string EffectPath { get; set; } = "";

    public EffectBone Socket { get; set; }

    public List<LogicEffect> AttachEffects { get; set; } = [];

    public List<LogicEffect> DetachEffects { get; set; } = [];

    /// <summary>Milliseconds.</summary>
    public long Duration { get; set; }

    public override void Apply(Character character) => character.AddContinuousLogicEffect(this);

    public void OnAttached(Character character) => ApplyAll(AttachEffects, character);

    /// <summary>
    /// Nothing here takes back what AttachEffects did: a stat raised by 10 there comes down again
    /// by an entry of -10 in DetachEffects.
    /// </summary>
    public virtual void OnEnded(Character character) => ApplyAll(DetachEffects, character);
}

/// <summary>Does something again and again while it lasts.</summary>
public sealed class DotLogicEffect : ContinuousLogicEffect
{
    /// <summary>Milliseconds.</summary>
    public long TickTime { get; set; }

    public List<LogicEffect> DotEffects { get; set; } = [];

    public void OnTick(Character character) => ApplyAll(DotEffects, character);
}

public sealed class MultipleLogicEffect : LogicEffect
{
    public List<LogicEffect> LogicEffects { get; set; } = [];

    public override void Apply(Character character) => ApplyAll(LogicEffects, character);
}

/// <summary>From now on the normal attack brings these to its targets, too.</summary>
public sealed class AddLogicEffectToAttackData : LogicEffect
{
    public List<LogicEffect> AddEffectsToAttackData { get; set; } = [];

    /// <summary>
    /// Adds to what is there, so applying it twice puts each effect into the list twice. Without
    /// AttackData nothing happens.
    /// </summary>
    public override void Apply(Character character) => character.AttackData?.LogicEffects.AddRange(AddEffectsToAttackData);
}

public sealed class ChangeProjectileLogicEffect : LogicEffect
{
    public List<ProjectileData> RemoveProjectile { get; set; } = [];

    public List<ProjectileData> AddProjectile { get; set; } = [];

    public override void Apply(Character character)
    {
        if (character.AttackData is not ProjectileSkillData attack)
            return;
        // Each entry takes out one equal shot at most, and a missing one is passed over. Removing
        // comes first, so a shot in both lists is there afterwards.
        foreach (var shot in RemoveProjectile)
            attack.ProjectileData.Remove(shot);
        attack.ProjectileData.AddRange(AddProjectile);
    }
}

public sealed class PierceLogicEffect : LogicEffect
{
    public bool Pierce { get; set; }

    public long PierceReduceDamage { get; set; }

    public override void Apply(Character character)
    {
        if (character.AttackData is not ProjectileSkillData attack)
            return;
        // Replaces both values, so the last effect applied counts. ProjectileSkill also picks the
        // prefab by this flag.
        attack.Pierce = Pierce;
        attack.ReducePierceDamage = PierceReduceDamage;
    }
}

public sealed class ReflectLogicEffect : LogicEffect
{
    public bool Reflect { get; set; }

    public int ReflectCount { get; set; }

    public long ReflectReduceDamage { get; set; }

    public override void Apply(Character character)
    {
        if (character.AttackData is not ProjectileSkillData attack)
            return;
        // Set, not summed: ReflectCount 2 after an earlier 3 leaves 2.
        attack.Reflect = Reflect;
        attack.ReflectCount = ReflectCount;
        attack.ReduceReflectDamage = ReflectReduceDamage;
    }
}
