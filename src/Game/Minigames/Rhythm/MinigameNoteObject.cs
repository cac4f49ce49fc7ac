using System.Numerics;

namespace Zorv.Minigames;

/// <summary>A figure that walks towards the player and is hit in time. It brings a mark that shows on the interface when that is.</summary>
public sealed class MinigameNoteObject : Behaviour
{
    /// <summary>The walk fits this tempo at its own speed.</summary>
    private const float WalkTempo = 180;

    private const string Walk = "Base Layer.Move_Ing", Hold = "Base Layer.Longnote_Ing";

    private static readonly Vector3 away = new(1000);

    private MinigameUINoteComponent? ui;
    private Animator? animator;

    /// <summary>None while it waits in its pool.</summary>
    public MinigameNoteObjectData? Data;

    /// <summary>What the note's own mark is made from.</summary>
    public MinigameUINoteComponent? UIResource;

    public bool IsActive;

    /// <summary>Takes a note's place once and goes with it.</summary>
    public bool IsAdditionalEnemy;

    public MinigameUINoteComponent? UI => ui;

    private static MinigameRhythmLogicManager Manager => MinigameRhythmLogicManager.Instance;

    protected override void OnCreate() => animator = GetComponent<Animator>();

    /// <summary>After `Data` was set.</summary>
    public void Initialize(int noteIndex)
    {
        if (ui == null && UIResource != null && UIManager.Instance.Get<UIMinigameRhythmBattle>() is UIMinigameRhythmBattle screen)
        {
            ui = SceneObject.Instantiate(UIResource, screen.NoteRoot);
            ui.SceneObject.SetLayerOfTree(screen.SceneObject.Layer);
            Manager.Stage.UINoteObjectList.Add(ui);
        }
        if (ui != null)
            ui.SetTextureAndDepth(Data!, noteIndex);
        if (animator != null)
        {
            animator.Speed = Manager.Setting.MusicBPM / WalkTempo;
            animator.Play(Walk, GetAnimationPlayTimeRemainder(Data!.realTimePosition));
        }
        Place();
    }

    /// <summary>A share of two beats, so that all that are due on the same beat walk in step.</summary>
    public static float GetAnimationPlayTimeRemainder(float time)
    {
        var period = 120 / Manager.Setting.MusicBPM;
        while (time > period)
            time -= period;
        return time / period;
    }

    protected override void LateUpdate()
    {
        if (IsActive && Manager.IsPlaying)
            Place();
    }

    private void Place()
    {
        if (Data == null)
            return;
        Transform.Position = Data.Position;
        if (ui == null)
            return;
        ui.Transform.Position = UIService.WorldToUIPoint(Data.Position, UIManager.Instance.CurrentCamera);
        ui.Transform.LocalPosition += Manager.Stage.UiNoteOffset;
    }

    /// <summary>Out of sight.</summary>
    public void SendUINoteAway()
    {
        if (ui != null)
            ui.Transform.Position = away;
    }

    public void PlayLongHoldAnimation()
    {
        if (animator != null)
            animator.Play(Hold, 0);
    }
}

/// <summary>
/// Notes that wait stand far away instead of being switched off, which would cost more. What moves and draws them rests meanwhile.
/// </summary>
public sealed class MiniGameNotePool : ComponentPool<MinigameNoteObject>
{
    private static readonly Vector3 away = new(99999);

    public override void SetActive(MinigameNoteObject poolObject, bool active)
    {
        if (active)
            return;
        Rest(poolObject, true);
        poolObject.Transform.Position = away;
        if (poolObject.UI != null)
            poolObject.UI.Transform.Position = away;
    }

    public static void Rest(MinigameNoteObject note, bool isResting)
    {
        foreach (var component in note.SceneObject.Components)
            if (component is Animator or Renderer)
                ((Behaviour)component).Enabled = !isResting;
    }
}
