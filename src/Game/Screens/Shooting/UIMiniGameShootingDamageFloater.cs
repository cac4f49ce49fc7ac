/*
 * Shows a number for each hit a fighter takes, using labels lent from a pool. While open, the
 * screen listens for arriving characters and subscribes OnDamage to their hits. OnDamage takes a
 * floater, starts its clip and lifts it clear of numbers that appeared at nearly the same moment.
 * Update counts the floaters down and returns those whose clip has run out; closing returns the
 * rest.
 */
using System.Numerics;
using Zorv.MinigameShooting;
using Character = Zorv.MinigameShooting.Character;

namespace Zorv.Screens;

/// <summary>The numbers that pop up where a fighter is hit.</summary>
public sealed class UIMiniGameShootingDamageFloater : UIBase
{
    [Bind] public MGSDamageFloater DamageFont = null!;

    private readonly LentWidgets<MGSDamageFloater> pool = new(10);

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        pool.Begin(DamageFont, SceneObject);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Removed before it is added, so that opening again without a close in between doesn't
        // subscribe twice and double the numbers.
        MGSManager.Instance.CharacterCame -= Watch;
        MGSManager.Instance.CharacterCame += Watch;
    }

    public override void OnClosed()
    {
        // The manager may be gone before this screen closes, so Instance is used only while it is
        // alive.
        if (MGSManager.IsAlive)
            MGSManager.Instance.CharacterCame -= Watch;
        pool.ForEach(OnEndDamageFloater);
        base.OnClosed();
    }

    private void Watch(Character character) => character.Damaged += OnDamage;

    public void OnDamage(Character target, long amount, bool isCritical, Vector3? fontPos)
    {
        // Characters stay subscribed after the screen closes, so hits can still arrive while it is
        // hidden; no floater is taken for them.
        if (!SceneObject.ActiveInHierarchy)
            return;
        var floater = pool.Take(DamageFont, SceneObject);
        floater.SceneObject.SetActive(true);
        // Has to run before the overlap test, which compares the position, printed width and
        // remaining time set here.
        floater.PlayDamageFloater(target, isCritical ? FontType.Critical : FontType.Damage, amount, fontPos);
        // Each lift counts for the comparisons that follow: with older numbers at heights 0 and
        // 100, in that order, a new one at 0 goes to 100 and then to 200.
        foreach (var other in pool.Lent)
            if (floater.LiesOver(other))
                floater.Transform.LocalPosition += new Vector3(0, MGSDamageFloater.Height, 0);
    }

    /// <summary>Numbers stand still while the run is paused.</summary>
    protected override void Update()
    {
        // Walks backwards because returning a floater takes it out of the list being read.
        for (var i = pool.Lent.Count - 1; i >= 0; i--)
            if (pool.Lent[i].HasEnded())
                OnEndDamageFloater(pool.Lent[i]);
    }

    public void OnEndDamageFloater(MGSDamageFloater floater) => pool.Return(floater);

    public override void SampleLoading() => RunSample.Stand();
}

public sealed class MGSDamageFloater : Behaviour
{
    public const float Height = 100;

    /// <summary>Seconds. A number that is older has risen out of the way.</summary>
    private const float Moment = 0.1f;

    [Bind] public Label normalLabel = null!;
    [Bind] public SceneObject criticalNormalIcon = null!;
    [Bind] public ClipPlayer animator = null!;

    /// <summary>
    /// Seconds until the clip ends, counted down by HasEnded.
    /// </summary>
    private float left;

    public void PlayDamageFloater(Character character, FontType fontType, long amount, Vector3? fontPos)
    {
        // Without a given point the number appears at the character's own position.
        SetPosition(fontPos ?? character.Transform.Position);
        SetDamageAttribute(fontType);
        normalLabel.Text = $"{amount}";
        var clip = character.IsPlayer ? "UIAni_Damage_Normal" : "UIAni_Damage_Normal_Enemy";
        animator.Play(clip);
        // A missing clip gives 0, so the floater goes back at the next Update.
        left = animator[clip]?.Length ?? 0;
    }

    public void SetPosition(Vector3 worldPos) =>
        Transform.Position = UIService.WorldToUIPoint(worldPos, UIManager.Instance.CurrentCamera);

    /// <summary>Side by side, what two shots of one moment do would read as one number.</summary>
    public bool LiesOver(MGSDamageFloater other)
    {
        var way = Transform.LocalPosition - other.Transform.LocalPosition;
        // With clips of equal length, the difference in remaining time is the difference in age.
        // The sideways limit is half the sum of both widths: numbers 80 and 120 wide collide when
        // less than 100 apart.
        return other != this && Math.Abs(left - other.left) < Moment && Math.Abs(way.Y) < Height
            && Math.Abs(way.X) < (normalLabel.PrintedSize.X + other.normalLabel.PrintedSize.X) / 2;
    }

    public void SetDamageAttribute(FontType fontType) => criticalNormalIcon.SetActive(fontType == FontType.Critical);

    /// <summary>
    /// Asking also advances the countdown, so it must be called once per frame for each floater; a
    /// second call would shorten its life.
    /// </summary>
    public bool HasEnded() => (left -= Time.Delta) <= 0;
}
