using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

[Flags]
public enum HeliState
{
    None = 0,
    Ready = 1,
    Appear = 2,
    Idle = 4,
    Disappear = 8,
    Max = 16,
}

/// <summary>One side's helicopter: comes, hovers over its students and leaves.</summary>
public sealed class RescueHelicopterController
{
    private const string Effects = "Effect/Common/FX_Common_Retreat_";

    private RescueHelicopterVisual? appearEffect, idleEffect, disappearEffect;
    private GroupTag groupTag;

    public HeliState HeliState { get; private set; } = HeliState.Ready;

    public void Initialize(GroupTag groupTag) => (this.groupTag, HeliState) = (groupTag, HeliState.Ready);

    /// <summary>One that is leaving turns back.</summary>
    public void Appear()
    {
        if (HeliState is not (HeliState.Ready or HeliState.Disappear))
            return;
        HeliState = HeliState.Appear;
        Load(ref appearEffect, "Intro", loop: false);
        Load(ref idleEffect, "Loop", loop: true);
        Load(ref disappearEffect, "Outro", loop: false);
        Place();
        Play(appearEffect, Loop);
    }

    /// <summary>The effects go with the scene of a battle, and come anew with the next.</summary>
    private static void Load(ref RescueHelicopterVisual? effect, string name, bool loop)
    {
        if (effect == null && ResourceService.LoadSync<SceneObject>(Effects + name) is SceneObject template)
            effect = SceneObject.Instantiate(template).GetOrAddComponent<RescueHelicopterVisual>();
        if (effect != null)
            effect.Initialize(loop);
    }

    /// <summary>Over the middle of the fighters that still stand.</summary>
    private void Place()
    {
        if (TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is not BattleSceneHandler handler || handler == null)
            return;
        var students = handler.ActorComponent.FindAll(visual =>
            visual is { IsVisible: true, Character: { TacticEntityType: TacticEntityType.Student } character }
            && character.GroupTag == groupTag)
            .Select(static visual => visual.Transform.Position).ToArray();
        if (students.Length == 0)
            return;
        var middle = new Vector3(students.Average(static place => place.X), 0, students.Average(static place => place.Z));
        foreach (var effect in (ReadOnlySpan<RescueHelicopterVisual?>)[appearEffect, idleEffect, disappearEffect])
            if (effect != null)
                effect.Transform.Position = middle;
    }

    /// <summary>The helicopter may have been told to leave while it came.</summary>
    private void Loop()
    {
        HeliState = idleEffect is { HasToStop: true } ? HeliState.Disappear : HeliState.Idle;
        Play(idleEffect, () => Play(disappearEffect, Prepare));
    }

    /// <summary>Without its effect a step is over at once.</summary>
    private static void Play(RescueHelicopterVisual? effect, Action next)
    {
        if (effect != null)
            effect.Play(next);
        else
            next();
    }

    private void Prepare()
    {
        HeliState = HeliState.Ready;
        if (idleEffect != null)
            idleEffect.HasToStop = false;
    }

    public void Disappear()
    {
        if (idleEffect == null)
            return;
        idleEffect.HasToStop = true;
        HeliState = HeliState.Disappear;
    }
}

/// <summary>An effect that plays once, or again and again until it is told to stop.</summary>
public sealed class RescueHelicopterVisual : Behaviour
{
    public ParticleEffect? effect;

    private Action? onPlayFinished;

    public bool Loop { get; private set; }

    public bool HasToStop { get; set; }

    public float Duration => effect != null ? effect.Duration : 0;

    public void Initialize(bool loop)
    {
        if (effect == null)
            effect = GetComponent<ParticleEffect>();
        Loop = loop;
        HasToStop = false;
        SceneObject.SetActive(false);
    }

    public void Play(Action onPlayFinished)
    {
        this.onPlayFinished = onPlayFinished;
        SceneObject.SetActive(true);
        // What flies in it begins its way anew, too.
        if (GetComponent<Animator>() is { Controller.States: [var first, ..] } animator)
            animator.Play(first.Name, 0);
        StartRoutine(CoPlay());
    }

    private IEnumerator CoPlay()
    {
        do
            yield return new WaitSeconds(Duration);
        while (Loop && !HasToStop);
        var action = onPlayFinished;
        onPlayFinished = null;
        action?.Invoke();
        SceneObject.SetActive(false);
    }
}
