using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>A lasting effect on one fighter.</summary>
public sealed class Buff
{
    private readonly DotLogicEffect? dot;
    private ParticleEffect? particle;
    private float durationTimer, tickTimer;

    public Buff(Character character, ContinuousLogicEffect effect)
    {
        Character = character;
        LogicEffect = effect;
        Duration = durationTimer = effect.Duration / 1000f;
        dot = effect as DotLogicEffect;
        TickTime = tickTimer = (dot?.TickTime ?? 0) / 1000f;
        effect.OnAttached(character);
        ApplyParticle(effect.EffectPath, effect.Socket);
    }

    public long BuffId => LogicEffect.BuffId;

    public Character Character { get; }

    public ContinuousLogicEffect LogicEffect { get; }

    /// <summary>Seconds, as `TickTime`.</summary>
    public float Duration { get; }

    public float TickTime { get; }

    public bool IsEnded { get; private set; }

    public void Refresh() => durationTimer = Duration;

    /// <summary>True when its time is over. What is due in the last frame still happens.</summary>
    public bool Step()
    {
        durationTimer -= Time.Delta;
        if (dot != null && (tickTimer -= Time.Delta) <= 0)
        {
            tickTimer += TickTime;
            dot.OnTick(Character);
        }
        return durationTimer <= 0;
    }

    /// <summary>On a fighter that has fallen its picture stays as long as he does.</summary>
    public void End(bool hasFallen = false)
    {
        if (IsEnded)
            return;
        IsEnded = true;
        if (particle != null && !hasFallen)
        {
            EngineObject.Destroy(particle.SceneObject);
            particle = null;
        }
        LogicEffect.OnEnded(Character);
    }

    /// <summary>One that arrives after the end is left out.</summary>
    private void ApplyParticle(string effectPath, EffectBone socket)
    {
        if (effectPath == "")
            return;
        var parent = Character.GetBone(socket);
        ResourceService.LoadAsync<ParticleEffect>(effectPath, template =>
        {
            if (IsEnded || template == null || parent == null)
                return;
            particle = SceneObject.Instantiate(template, parent);
            particle.SceneObject.SetActive(true);
            particle.Transform.LocalPosition = default;
            particle.Transform.LocalRotation = Quaternion.Identity;
            particle.Transform.LocalScale = Vector3.One;
            particle.Play();
            SoundManager.Play3DSound(particle.GetComponent<SoundSource>());
        });
    }
}

/// <summary>
/// All lasting effects on one fighter, by their `BuffId`. What begins while they are stepped has its first step in the next frame.
/// </summary>
public sealed class CharacterBuffController(Character character)
{
    private readonly List<Buff> buffs = [];

    public IReadOnlyList<Buff> Buffs => buffs;

    public void AddContinuousLogicEffect(ContinuousLogicEffect effect)
    {
        if (Find(effect.BuffId) is Buff known)
            known.Refresh();
        else
            buffs.Add(new Buff(character, effect));
    }

    public void RemoveContinuousLogicEffect(long id) => Find(id)?.End();

    /// <summary>The fighter has fallen.</summary>
    public void RemoveAllBuff()
    {
        foreach (var buff in buffs.ToArray())
            buff.End(hasFallen: true);
    }

    public void Step()
    {
        for (var i = buffs.Count - 1; i >= 0; i--)
            if (buffs[i].IsEnded)
                buffs.RemoveAt(i);
        for (int i = 0, count = buffs.Count; i < count; i++)
            if (!buffs[i].IsEnded && buffs[i].Step())
                buffs[i].End();
    }

    private Buff? Find(long id)
    {
        foreach (var buff in buffs)
            if (buff.BuffId == id && !buff.IsEnded)
                return buff;
        return null;
    }
}
