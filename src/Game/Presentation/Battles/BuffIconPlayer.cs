using System.Collections;
using System.Numerics;
using ParticleInterrupt = Zorv.Presentation.ParticleManager.ParticleInterrupt;

namespace Zorv.Presentation;

/// <summary>Tells what has begun and what has ended of the things that run on a fighter.</summary>
internal sealed class RunningEffects<T>(Action<ExpirableObjectHolder<T>> began, Action<ExpirableObjectHolder<T>> ended) where T : notnull
{
    /// <summary>Two equal ones are still two.</summary>
    private readonly List<ExpirableObjectHolder<T>> known = [];

    public void Update(List<ExpirableObjectHolder<T>>? running)
    {
        for (var i = known.Count - 1; i >= 0; i--)
            if (known[i] is var gone && (gone.IsExpired || !Holds(running, gone)))
            {
                known.RemoveAt(i);
                ended(gone);
            }
        for (var i = 0; i < running?.Count; i++)
            if (running[i] is { IsExpired: false } come && !Holds(known, come))
            {
                known.Add(come);
                began(come);
            }
    }

    public void Clear() => known.Clear();

    private static bool Holds(List<ExpirableObjectHolder<T>>? list, ExpirableObjectHolder<T> holder)
    {
        for (var i = 0; i < list?.Count; i++)
            if (ReferenceEquals(list[i], holder))
                return true;
        return false;
    }
}

/// <summary>Shows on a fighter that something acts on her: an effect as it comes, one while it lasts and one as it goes.</summary>
public sealed class BuffParticle(CharacterVisual visual, LogicEffectCommonVisualExcel row)
{
    /// <summary>The one that comes, then the one that stays.</summary>
    private ParticleInterrupt? shown;
    private Routine? effectRoutine;

    public static void Interrupt(IEnumerable<BuffParticle> particles, bool isHide)
    {
        foreach (var particle in particles)
            if (isHide)
                particle.EndParticle();
            else
                particle.StartParticle();
    }

    public void StartParticle()
    {
        if (!visual.HasHideCharacterLogicEffect && shown is null)
            effectRoutine = visual.StartRoutine(CoEffectProcess());
    }

    private IEnumerator CoEffectProcess()
    {
        shown = Play(row.ParticleEnterPath, row.ParticleEnterSocket);
        while (!shown.Finished)
            yield return null;
        shown = Play(row.ParticleLoopPath, row.ParticleLoopSocket);
    }

    public void EndParticle()
    {
        if (shown is null)
            return;
        visual.StopRoutine(effectRoutine);
        shown.Interrupt();
        shown = null;
        // A hidden character's effects end unseen.
        if (!visual.HasHideCharacterLogicEffect)
            Play(row.ParticleEndPath, row.ParticleEndSocket);
    }

    /// <summary>Upright, however the bone is turned just then.</summary>
    private ParticleInterrupt Play(string? path, EffectBone socket)
    {
        var interrupt = new ParticleInterrupt();
        if (string.IsNullOrEmpty(path)
            || EffectPlacement.GetBoneTransform(socket == EffectBone.None ? EffectBone.Body : socket, visual) is not Transform bone)
            interrupt.SetParticleFinished();
        else
            ParticleManager.Instance.PlayEffect(path.Replace("Effect/", ""), bone, false, Vector3.Zero, Vector3.UnitZ, interrupt,
                addChild: true);
        return interrupt;
    }
}

/// <summary>Keeps a fighter's icons and effects in step with her changed stats and with what works on her again and again.</summary>
public sealed class BuffIconPlayer
{
    private readonly CharacterVisual parent;
    private readonly Dictionary<ExpirableObjectHolder, BuffParticle> paticles = new(ReferenceEqualityComparer.Instance);
    private readonly RunningEffects<StatChangeEffect> stats;
    private readonly RunningEffects<DotAbility> dots;
    private bool isUpdateSkip = true;

    public BuffIconPlayer(CharacterVisual parent)
    {
        this.parent = parent;
        stats = new(AddEffect, RemoveEffect);
        dots = new(dot => Attach(dot, UIService.ShowSkillSlotBuffIcon(dot.Value)),
            dot => Detach(dot, UIService.ShowSkillSlotBuffIcon(dot.Value)));
    }

    /// <summary>Works at every second picture: the difference can't be seen.</summary>
    public void Update()
    {
        isUpdateSkip = !isUpdateSkip;
        if (isUpdateSkip || parent.Character is not Character fighter)
            return;
        stats.Update(fighter.RuntimeEffects);
        dots.Update(fighter.RuntimeDotAbilities);
    }

    private void AddEffect(ExpirableObjectHolder<StatChangeEffect> effect)
    {
        Attach(effect, UIService.ShowSkillSlotBuffIcon(effect.Value));
        // One that begins unseen stays unseen.
        if (parent.HasHideCharacterLogicEffect || string.IsNullOrEmpty(effect.Value.CommonVisualId)
            || DataManager.Need<SkillData>()
            .FindLogicEffectCommonVisualExcel(effect.Value.CommonVisualId) is not LogicEffectCommonVisualExcel row)
            return;
        var particle = paticles[effect] = new BuffParticle(parent, row);
        particle.StartParticle();
    }

    private void RemoveEffect(ExpirableObjectHolder<StatChangeEffect> effect)
    {
        Detach(effect, UIService.ShowSkillSlotBuffIcon(effect.Value));
        if (paticles.Remove(effect, out var particle))
            particle.EndParticle();
    }

    private void Attach(ExpirableObjectHolder effect, bool isShown)
    {
        if (isShown && parent.HPBar != null)
            parent.HPBar.AttachBuff(effect);
    }

    private void Detach(ExpirableObjectHolder effect, bool isShown)
    {
        if (isShown && parent.HPBar != null)
            parent.HPBar.DetachBuff(effect);
    }

    public void InterruptAndClearParticleIntrruptWithParentList(bool isHide) => BuffParticle.Interrupt(paticles.Values, isHide);

    /// <summary>The character's bar is another one: whatever still runs is shown anew.</summary>
    public void Clear()
    {
        InterruptAndClearParticleIntrruptWithParentList(true);
        paticles.Clear();
        stats.Clear();
        dots.Clear();
    }
}

/// <summary>The same for statuses: an icon for each, one effect for all of a kind.</summary>
public sealed class StatusEffectPlayer
{
    private readonly CharacterVisual parent;
    private readonly Dictionary<HeroStatus, BuffParticle> paticles = [];
    private readonly RunningEffects<StatusResult> statuses;

    /// <summary>The buffs work at the pictures between.</summary>
    private bool isUpdateSkip;

    public StatusEffectPlayer(CharacterVisual parent)
    {
        this.parent = parent;
        statuses = new(AddEffect, RemoveEffect);
    }

    public void Update()
    {
        isUpdateSkip = !isUpdateSkip;
        if (!isUpdateSkip)
            statuses.Update(parent.Character?.RuntimeStatus);
    }

    private void AddEffect(ExpirableObjectHolder<StatusResult> status)
    {
        if (parent.HPBar != null)
            parent.HPBar.AttachBuff(status);
        if (paticles.ContainsKey(status.Value.Status) || string.IsNullOrEmpty(status.Value.VisualId)
            || DataManager.Need<SkillData>()
            .FindLogicEffectCommonVisualExcel(status.Value.VisualId) is not LogicEffectCommonVisualExcel row)
            return;
        var particle = paticles[status.Value.Status] = new BuffParticle(parent, row);
        particle.StartParticle();
    }

    private void RemoveEffect(ExpirableObjectHolder<StatusResult> status)
    {
        if (parent.HPBar != null)
            parent.HPBar.DetachBuff(status);
        // One that has taken its place by now keeps the effect going.
        if (!IsUnder(status.Value.Status) && paticles.Remove(status.Value.Status, out var particle))
            particle.EndParticle();
    }

    private bool IsUnder(HeroStatus status) =>
        parent.Character?.RuntimeStatus?.Exists(holder => holder is { IsExpired: false, Value.VisualId.Length: > 0 }
            && holder.Value.Status == status) == true;

    public void InterruptAndClearParticleIntrruptWithParentList(bool isHide) => BuffParticle.Interrupt(paticles.Values, isHide);

    public void Clear()
    {
        InterruptAndClearParticleIntrruptWithParentList(true);
        paticles.Clear();
        statuses.Clear();
    }
}
