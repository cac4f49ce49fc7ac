namespace Zorv.Presentation;

/// <summary>Shows one entity of a battle.</summary>
public abstract class EntityVisual : Behaviour
{
    private (bool IsKnown, EntityAudioController? Controller) audioContainer;

    /// <summary>What floats above it hangs here: bars, numbers, speech.</summary>
    public Transform? Floater;

    public BattleEntity? BattleEntity { get; protected set; }

    public Transform MyTransform { get; set; } = null!;

    public CharacterAnimationController? AnimationController { get; protected set; }

    public EntityAudioController? AudioController
    {
        get
        {
            if (!audioContainer.IsKnown)
                audioContainer = (true, GetComponent<EntityAudioController>());
            return audioContainer.Controller;
        }
    }

    protected override void OnCreate()
    {
        if (Floater == null)
            Floater = Transform;
        if (MyTransform == null)
            MyTransform = Transform;
    }

    protected override void OnDestroy() => audioContainer = default;
}
