/*
 * Swaps pieces of a battle figure as its state changes. A decoy trades its standing pieces for an
 * end object when it dies, and a boss shows each part whole or ruined according to that part's HP.
 * Both do so by overriding hooks of CharacterVisual. The third class is a component beside a
 * visual: it listens to the actor's action changes from its start until it is destroyed, and shows
 * each listed object only during the matching behaviour.
 */
namespace Zorv.Presentation;

/// <summary>A decoy stands there until it falls apart.</summary>
public sealed class PemmetDecoyVisual : CharacterVisual
{
    public SceneObject? Decoy01, Decoy02, EndObject;

    public override void ApplyActionChanged(ActionChangedEventArgs snapshot)
    {
        // The base method isn't called, so a decoy reacts to no behaviour but its death.
        if (snapshot.Behavior != BehaviorType.Dead)
            return;
        if (PlayableDirector != null)
            PlayableDirector.Stop();
        foreach (var (part, isShown) in new[] { (Decoy01, false), (Decoy02, false), (EndObject, true) })
            if (part != null)
                part.SetActive(isShown);
        Release();
        PlayDeadShader();
    }

    /// <summary>
    /// Left empty so that the base registration doesn't run for a decoy.
    /// </summary>
    protected override void RegisterWithCamera()
    {
    }
}

/// <summary>A boss of several parts, each whole or in ruins.</summary>
public sealed class SubPartsRaidBossVisual : CharacterVisual
{
    public SceneObject?[] AliveParts = [], DestroyedParts = [];

    public override void Initialize(Character character, BattleActorComponent battleActorComponent)
    {
        base.Initialize(character, battleActorComponent);
        SetPartsAliveOrDestroyed();
    }

    public override void ApplyHitResult(AttackEventArgs snapshot)
    {
        base.ApplyHitResult(snapshot);
        SetPartsAliveOrDestroyed();
    }

    public override void ApplyLifeGain(LifeGainEventArgs snapshot)
    {
        base.ApplyLifeGain(snapshot);
        SetPartsAliveOrDestroyed();
    }

    /// <summary>
    /// Works from the current HP, not from what changed, so it can be called at any time, and
    /// healing brings a ruined part back. The hit and heal hooks call it after their base method.
    /// </summary>
    public void SetPartsAliveOrDestroyed()
    {
        if (Character is not SubPartsRaidBossCharacter boss)
            return;
        for (var i = 0; i < boss.PartsHPs.Count; i++)
        {
            // A part with 0 HP is in ruins, one with 1 HP is still whole.
            var isDestroyed = boss.PartsHPs[i] < 1;
            Show(AliveParts, i, !isDestroyed);
            Show(DestroyedParts, i, isDestroyed);
        }
    }

    private static void Show(SceneObject?[] parts, int index, bool isShown)
    {
        // The arrays may be shorter than the HP list or have gaps; such parts are skipped.
        // SetActive is called only on a real change.
        if (index < parts.Length && parts[index] is SceneObject part && part != null && part.ActiveSelf != isShown)
            part.SetActive(isShown);
    }
}

/// <summary>Parts of a figure that are seen only while it does one thing.</summary>
public sealed class CharacterChildObjectActivatorByBehaviorType : Behaviour
{
    [Authored]
    public sealed class ActivateInfo
    {
        public BehaviorType BehaviorType;
        public bool DefaultActivate;
        public SceneObject? Target;
    }

    public ActivateInfo[] ActivateInfos = [];
    public bool IsSupportActor;
    public bool SetOnStart = true;

    private Character? character;
    private SkillActor? supporter;

    protected override void OnCreate()
    {
        foreach (var info in ActivateInfos)
            if (info.Target != null)
                info.Target.SetActive(info.DefaultActivate);
    }

    protected override void OnStart()
    {
        // The actor is read once, so the visual must have been initialized by now; otherwise both
        // fields stay null and no event is heard.
        if (IsSupportActor)
            supporter = GetComponent<SupportActorVisual>()?.SupportActor;
        else
            character = GetComponent<CharacterVisual>()?.Character;
        supporter?.ActionChanged += ApplyActionChanged;
        character?.ActionChanged += ApplyActionChanged;
        // The current behaviour may have begun before the subscription, so it is applied by hand.
        // With SetOnStart off, the defaults stay until the first change.
        if (SetOnStart && (supporter?.CurrentBehavior ?? character?.CurrentBehavior) is BehaviorType behavior)
            OnChangedBehavior(behavior);
    }

    private void ApplyActionChanged(object? sender, ActionChangedEventArgs e) => OnChangedBehavior(e.Behavior);

    public void OnChangedBehavior(BehaviorType behavior)
    {
        // Entries are applied in order, so the last one for a shared target decides: with Move
        // listed first and Idle second, that target is hidden during Move.
        foreach (var info in ActivateInfos)
            if (info.Target != null)
                info.Target.SetActive(info.BehaviorType == behavior);
    }

    protected override void OnDestroy()
    {
        // The actor's event holds a reference to this component, so it must be dropped here or
        // later actions would still call it.
        supporter?.ActionChanged -= ApplyActionChanged;
        character?.ActionChanged -= ApplyActionChanged;
    }
}
