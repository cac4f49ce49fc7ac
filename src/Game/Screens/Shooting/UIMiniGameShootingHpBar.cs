/*
 * Keeps health bars in step with the fighters of a run. While open, the screen hears of each
 * arriving character and gives a boss the single top bar and others a bar from a pool. A bar
 * subscribes to its character in Initialize, redraws on each change of health and lets go in
 * Unload, when the character dies, the screen closes or the bar is given a new character.
 * Unloading a pooled bar also returns it to the pool through the screen.
 */
using System.Numerics;
using Zorv.MinigameShooting;
using Character = Zorv.MinigameShooting.Character;

namespace Zorv.Screens;

/// <summary>
/// The lowest screen of a run: bars over the fighters, and a boss's at the top. It stands as long as the run's picture does, so the field's
/// camera and the upright column are its own.
/// </summary>
public sealed class UIMiniGameShootingHpBar : UIBase
{
    [Bind] public MGSBossHpBar BossHpBar = null!;
    [Bind] public MGSCharacterHpBar HPBar = null!;

    private readonly LentWidgets<MGSCharacterHpBar> characterHpBars = new(10);

    public ScreenStage Stage { get; private set; } = null!;

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        // Added once on creation, so Stage is available from then on and lasts as long as this
        // screen's object.
        Stage = SceneObject.AddComponent<ScreenStage>();
        characterHpBars.Begin(HPBar, SceneObject);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        BossHpBar.SceneObject.SetActive(false);
        // Unsubscribing first keeps it to one subscription when the screen is opened again; two
        // would give each fighter two bars.
        MGSManager.Instance.CharacterCame -= Take;
        MGSManager.Instance.CharacterCame += Take;
    }

    public override void OnClosed()
    {
        if (MGSManager.IsAlive)
            MGSManager.Instance.CharacterCame -= Take;
        ClearBossHpBar();
        // Unload is called instead of returning the bars directly, since it also removes their
        // handlers from the characters.
        characterHpBars.ForEach(static bar => bar.Unload());
        base.OnClosed();
    }

    private void Take(Character character)
    {
        if (character.Data.IsBoss)
            SetBossHpBar(character);
        else
            CreateCharacterHp(character);
    }

    public MGSCharacterHpBar CreateCharacterHp(Character character)
    {
        var bar = characterHpBars.Take(HPBar, SceneObject);
        bar.SceneObject.SetActive(true);
        bar.Initialize(this, character);
        return bar;
    }

    public MGSBossHpBar SetBossHpBar(Character character)
    {
        BossHpBar.Initialize(this, character);
        // Must follow Initialize, which calls Unload first, and the boss bar's Unload hides the
        // object.
        BossHpBar.SceneObject.SetActive(true);
        return BossHpBar;
    }

    public void ClearBossHpBar() => BossHpBar.Unload();

    public void UnloadHpBar(MGSCharacterHpBar hpBar) => characterHpBars.Return(hpBar);

    public override void SampleLoading() => RunSample.Stand();
}

/// <summary>What both kinds of bars have in common. They hear of every hit, and of the fall.</summary>
public abstract class UIMGSHpBase : Behaviour
{
    [Bind] public Slider Slider = null!;

    protected UIMiniGameShootingHpBar? uiMGSHpbar { get; private set; }

    /// <summary>
    /// The fighter being followed, or null while the bar is free. Refresh and Unload both depend on
    /// it.
    /// </summary>
    public Character? Character { get; private set; }

    public virtual void Initialize(UIMiniGameShootingHpBar ui, Character character)
    {
        // Drops the handlers on an earlier character first; otherwise that one's hits would still
        // redraw this bar.
        Unload();
        uiMGSHpbar = ui;
        Character = character;
        character.HpChanged += Refresh;
        character.Died += Leave;
        // The events report changes only, so the starting value is drawn here.
        Refresh();
    }

    private void Refresh(Character character) => Refresh();

    private void Leave(Character character) => Unload();

    public virtual void Refresh()
    {
        // The float cast avoids integer division: 30 of 120 gives 0.25, not 0. Max keeps a maximum
        // of 0 from dividing by zero.
        if (Character is Character shown)
            Slider.Value = shown.Stat.Hp / (float)Math.Max(1, shown.Stat.MaxHp.Current);
    }

    public virtual void Unload()
    {
        // Makes a second call harmless: a bar that follows no one has no handlers to remove.
        if (Character is not Character shown)
            return;
        shown.HpChanged -= Refresh;
        shown.Died -= Leave;
        Character = null;
    }
}

public sealed class MGSBossHpBar : UIMGSHpBase
{
    [Bind] public Label Label = null!;

    public override void Refresh()
    {
        base.Refresh();
        if (Character is Character boss)
            Label.Text = $"{boss.Stat.Hp}/{boss.Stat.MaxHp.Current}";
    }

    public override void Unload()
    {
        base.Unload();
        // Runs even when no boss was set, so ClearBossHpBar can be called at any time.
        SceneObject.SetActive(false);
    }
}

public sealed class MGSCharacterHpBar : UIMGSHpBase
{
    /// <summary>
    /// The first offset is in world units and applies to the fighter's position, the second is in
    /// the interface's local units.
    /// </summary>
    private static readonly Vector3 overHead = new(0, 1.3f, 0), aboveHair = new(0, 60, 0);

    [Bind] public Sprite ForeGroundPlayer = null!;
    [Bind] public Sprite ForeGroundEnemy = null!;

    private FloatingUIPositionComponent floatingUI = null!;

    protected override void OnCreate() => floatingUI = GetOrAddComponent<FloatingUIPositionComponent>();

    public override void Initialize(UIMiniGameShootingHpBar ui, Character character)
    {
        floatingUI.WorldPositionOffset = overHead;
        floatingUI.LocalPositionOffset = aboveHair;
        floatingUI.SmoothTime = 0;
        // The target and offsets are set before ResetPosition, so that a reused bar starts at its
        // new fighter instead of where the last one was.
        floatingUI.Target = character.Transform;
        floatingUI.ResetPosition();
        ForeGroundPlayer.SceneObject.SetActive(character.IsPlayer);
        ForeGroundEnemy.SceneObject.SetActive(!character.IsPlayer);
        // Chosen before the base call, whose Refresh sets the slider's value and should act on the
        // right foreground.
        Slider.Foreground = character.IsPlayer ? ForeGroundPlayer : ForeGroundEnemy;
        base.Initialize(ui, character);
        Slider.Show();
    }

    /// <summary>One that has gone back already belongs to its next fighter.</summary>
    public override void Unload()
    {
        if (Character is null)
            return;
        // Clears Character before the bar is returned, so another Unload stops at the check above
        // and can't return it twice. The base leaves uiMGSHpbar set, which the return below needs.
        base.Unload();
        floatingUI.Target = null;
        uiMGSHpbar!.UnloadHpBar(this);
    }
}
