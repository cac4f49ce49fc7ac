/*
 * Ties a health widget to one character's visual for as long as that character needs it.
 * Initialize binds the visual and subscribes to its crowd control event, and Unload undoes both
 * and hands the widget back to its UIHPBar. The crowd control gauge and the debuff count gauge
 * share one place, so each checks whether the other is showing before it appears. Depth changes go
 * through DepthGroup, which remembers the shift already applied. Subclasses supply the positioning
 * and drive the unload countdown by calling CheckForUnloading.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Parts of one widget whose depths move together, each at its authored distance.</summary>
internal sealed class DepthGroup(SceneObject root)
{
    private readonly List<Widget> widgets = root.GetComponentsInChildren<Widget>(includeInactive: true);
    /// <summary>
    /// The shift already contained in the Depth of the listed widgets, so a widget stands at its
    /// authored depth plus this.
    /// </summary>
    private int bias;

    public void Move(int to)
    {
        if (to == bias)
            return;
        // Just the difference is added. With bias 10 and a target of 25, a widget authored at 3
        // goes from 13 to 28. Entries that have become null stay in the list and are passed over.
        foreach (var widget in widgets)
            if (widget != null)
                widget.Depth += to - bias;
        bias = to;
    }

    public void Add(IEnumerable<Widget> others)
    {
        foreach (var widget in others)
        {
            widgets.Add(widget);
            // A newcomer is expected at its authored depth and catches up here: authored at 3 with
            // bias 10, it becomes 13, and later moves treat it like the rest.
            widget.Depth += bias;
        }
    }

    public void Remove(IEnumerable<Widget> others)
    {
        // A removed widget keeps its shifted depth; it merely stops following later moves.
        foreach (var widget in others)
            widgets.Remove(widget);
    }
}

/// <summary>Shows how somebody's strength stands, over her or at the screen's edge.</summary>
public abstract class HPWidgetBase : Behaviour
{
    public delegate void ManageUIWidgets(IEnumerable<Widget> widgets);

    [Bind(Optional = true)] public BuffIcons? BuffIcons;
    [Bind(Optional = true)] public CrowdControlGauge? CrowdControlGauge;
    [Bind(Optional = true)] public DebuffCountGauge? DebuffCountGauge;

    private DepthGroup? depths;
    private CrowdControlGaugeEffect? crowdControlGaugeEffect;
    private Widget? uiRect;
    private float waitTime;

    public CharacterVisual? Visual { get; private set; }

    /// <summary>Its owner is gone.</summary>
    public bool NeedToUnload { get; protected set; }

    protected UIHPBar? Parent { get; private set; }

    protected Transform? FloaterTransform { get; private set; }

    /// <summary>Seconds that it stays then: she may come back.</summary>
    protected float UnloadDelay { get; set; } = 1;

    protected Vector3 WorldPositionOffset { get; set; }

    public float ViewZ => Visual != null ? Visual.FloaterDistanceFromCamera : float.MaxValue;

    /// <summary>
    /// Built on first use, from the children present at that moment, inactive ones included.
    /// Widgets created later take part only if they come in through Add.
    /// </summary>
    private DepthGroup Depths => depths ??= new DepthGroup(SceneObject);

    /// <summary>
    /// False for a missing gauge too, and for one whose parent is inactive.
    /// </summary>
    private bool IsCrowdControlShown => CrowdControlGauge is { SceneObject.ActiveInHierarchy: true };

    private bool IsCountShown => DebuffCountGauge is { SceneObject.ActiveInHierarchy: true };

    protected override void OnCreate()
    {
        if (CrowdControlGauge != null)
            CrowdControlGauge.InitializeDepthManagement(Depths.Add, Depths.Remove);
    }

    protected override void OnDestroy() => StopListening();

    public virtual void Initialize(CharacterVisual visual, UIHPBar parent)
    {
        // Must run before Visual is replaced: afterwards the old visual is out of reach and would
        // go on calling this widget.
        StopListening();
        Visual = visual;
        Parent = parent;
        NeedToUnload = false;
        waitTime = 0;
        // A visual without a floater gets its own transform, written back so that other readers of
        // Floater find the same one.
        if (visual.Floater == null)
            visual.Floater = visual.Transform;
        FloaterTransform = visual.Floater;
        // Comes after Visual, Parent and FloaterTransform are set, so an override can rely on
        // them.
        InitPositionSystem();
        if (BuffIcons != null)
            BuffIcons.Initialize(visual);
        SetVisibility(true);
        parent.NeedSort = true;
        if (CrowdControlGauge != null)
        {
            CrowdControlGauge.SceneObject.SetActive(false);
            // Subscribed only when the gauge exists, which is what lets the handler use it without
            // a null check.
            visual.OnCrowdControlGaugeEffectHit += OnCrowdControlGaugeEffectHit;
        }
        if (DebuffCountGauge != null)
            DebuffCountGauge.SceneObject.SetActive(false);
    }

    protected virtual void InitPositionSystem()
    {
    }

    public void SetPosition() => InitPositionSystem();

    /// <summary>A hidden bar goes on counting.</summary>
    public void SetVisibility(bool isVisible)
    {
        if (uiRect == null)
            uiRect = GetComponent<Widget>() ?? AddComponent<Widget>();
        uiRect.Alpha = isVisible ? 1 : 0;
    }

    public void UpdateDepth(int bias) => Depths.Move(bias);

    // Icons.

    public void AttachBuff(ExpirableObjectHolder? effect)
    {
        if (effect is not null && BuffIcons != null)
            BuffIcons.Attach(effect);
    }

    public void DetachBuff(ExpirableObjectHolder? effect)
    {
        if (effect is not null && BuffIcons != null)
            BuffIcons.Detach(effect);
    }

    // One place for two gauges: whichever shows keeps it.

    private void OnCrowdControlGaugeEffectHit(CrowdControlGaugeEffect effect)
    {
        // Lets go of the earlier effect first; otherwise its expiry would close the gauge while a
        // newer effect is on it.
        StopFollowing();
        // The gauge opens only if it is not up yet and the count gauge does not hold the place.
        // The effect is followed and passed on in either case.
        if (!CrowdControlGauge!.ActiveAndEnabled && !IsCountShown)
        {
            CrowdControlGauge.SceneObject.SetActive(true);
            CrowdControlGauge.Open();
        }
        crowdControlGaugeEffect = effect;
        effect.OnExpired += OnEffectExpired;
        CrowdControlGauge.OnCrowdControlGaugeEffectHit(effect);
    }

    private void OnEffectExpired()
    {
        StopFollowing();
        if (!IsCountShown && IsCrowdControlShown)
            CrowdControlGauge!.Close();
    }

    private void StopFollowing()
    {
        // The field must still hold the effect here, because the handler is taken off through it;
        // only then is it cleared.
        if (crowdControlGaugeEffect is not null)
            crowdControlGaugeEffect.OnExpired -= OnEffectExpired;
        crowdControlGaugeEffect = null;
    }

    private void StopListening()
    {
        // May run repeatedly, since removing a handler that is not attached does nothing in C#.
        // Initialize, Unload and OnDestroy all depend on that.
        StopFollowing();
        if (Visual is not null)
            Visual.OnCrowdControlGaugeEffectHit -= OnCrowdControlGaugeEffectHit;
    }

    public void ShowCountLogicEffectCategory(CountLogicEffectCategoryEffect effect)
    {
        // While the crowd control gauge holds the place, the call is dropped and not kept for
        // later.
        if (!IsCrowdControlShown)
            DebuffCountGauge?.ShowCountLogicEffectCategory(effect);
    }

    public void SetCountLogicEffectCategoryCount(int count, int colorIndex)
    {
        if (!IsCrowdControlShown)
            DebuffCountGauge?.SetCount(count, colorIndex);
    }

    public void HideCountLogicEffectCategory() => DebuffCountGauge?.HideCountLogicEffectCategory();

    // Leaving.

    protected void CheckForUnloading()
    {
        // Time adds up only while NeedToUnload is set, and one call with it cleared starts again
        // from zero. With a delay of 1 and steps of 0.4 the sums are 0.4, 0.8 and 1.2, so the
        // third call unloads.
        waitTime = NeedToUnload ? waitTime + Time.Delta : 0;
        if (waitTime > UnloadDelay)
            Unload();
    }

    public virtual void Unload()
    {
        if (BuffIcons != null)
            BuffIcons.Clear();
        StopListening();
        // Another bar may have taken over the visual by now, so the link is cleared only if it
        // still points here.
        if (Visual is not null && ReferenceEquals(Visual.HPBar, this))
            Visual.HPBar = null;
        Visual = null;
        if (Parent != null)
            Parent.UnloadWidget(this);
        if (CrowdControlGauge != null)
            CrowdControlGauge.SceneObject.SetActive(false);
    }
}
