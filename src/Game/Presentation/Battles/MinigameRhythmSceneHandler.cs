/*
 * Holds what the rhythm minigame's scene shares: its clock, its camera, its stage and the battle
 * components set from outside. StartGame runs a routine that makes the clock and, after a yield,
 * moves the stage to Preparing, while Update watches for the key that marks the game as started.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>The scene of the rhythm minigame: it keeps time as a battle's does, but makes no battle of its own.</summary>
public sealed class MinigameRhythmSceneHandler : Behaviour
{
    private const long TicksPerFrame = 5400;

    private UIBattle? uiBattle;

    public BattleLogicComponent? LogicComponent { get; set; }

    public BattleActorComponent? ActorComponent { get; set; }

    public bool PauseUpdate { get; set; }

    public BattleGameTime? SceneGameTime { get; private set; }

    public GroundCamera? GroundCamera { get; private set; }

    public bool GameStarted { get; set; }

    public bool Initialized { get; set; }

    public BattleSceneState BattleState { get; set; }

    /// <summary>
    /// Looked up on first use and then kept; as long as nothing is found, each read asks again.
    /// </summary>
    public UIBattle? UIBattle => uiBattle != null ? uiBattle : uiBattle = UIManager.IsAlive ? UIManager.Instance.Get<UIBattle>() : null;

    public EntityVisual? FindEntityVisual(EntityId id) => ActorComponent?.FindEntityVisual(id);

    protected override void OnCreate()
    {
        if (UIManager.IsAlive && UIManager.Instance.GameCamera is Camera camera && camera != null)
            GroundCamera = camera.GetComponent<GroundCamera>();
    }

    /// <summary>
    /// Once true it stays true, whatever is typed later.
    /// </summary>
    protected override void Update() => GameStarted |= Input.Typed.Contains('g', StringComparison.OrdinalIgnoreCase);

    protected override void OnPause(bool paused)
    {
        // Coming back from a pause does nothing, nor does a pause outside the fight.
        if (paused && BattleState == BattleSceneState.InBattle)
            UIBattle?.OnClickPause();
    }

    public void StartGame(BattleSetting battleSetting) => StartRoutine(co_StartGame());

    private IEnumerator co_StartGame()
    {
        // Made before the yield, so the clock is there by the time the stage says Preparing.
        SceneGameTime = new BattleGameTime(TicksPerFrame);
        yield return null;
        PauseUpdate = false;
        BattleState = BattleSceneState.Preparing;
    }
}
