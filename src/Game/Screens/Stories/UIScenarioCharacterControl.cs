/*
 * Runs one place on stage: it loads the portrait that a step names, keeps it for later steps, and
 * gives it face, size, movement, emoticon and effect. Init applies a step, Hide empties the place
 * but keeps the portraits, and Clear destroys them. Slides move the place itself along X, while
 * actions move only SpinePos inside it, so the two can run together. Portraits, emoticons and
 * effects may arrive after the story has gone on, so their callbacks compare the name they loaded
 * with the one last asked for.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One place on stage, and the portraits that have stood there.</summary>
public sealed class UIScenarioCharacterControl : Behaviour
{
    private const string EmoticonFolder = "UIs/03_Scenario/03_Emoticon/Emoticon_", EffectFolder = "Effect/UI/ScenarioFX/UI_FX_";
    /// <summary>
    /// PortraitDepth is an offset along Y, not Z. Offstage is how far to either side, along X, a
    /// character begins or ends a slide.
    /// </summary>
    private const float PortraitScale = 1.5f, PortraitDepth = -850, CloseupScale = 1.4f, CloseupDrop = 195, Offstage = 2200,
        SlideTime = 0.45f, EmoticonTime = 2.2f;

    public ScenarioCharacterTarget target;
    /// <summary>
    /// Home, to which GoHome returns and from which appearing and close-ups are measured. It has to
    /// be set before Init.
    /// </summary>
    public Vector3 DefaultPos;
    public float DefaultScaleRatio = 1;

    /// <summary>Portraits are drawn right above it.</summary>
    public Widget? backdrop;

    [Bind] public SceneObject SpinePos = null!;
    [Bind] public SceneObject effectPos = null!;
    [Bind] public Picture emoticon = null!;

    /// <summary>
    /// A null entry stands for a portrait that couldn't be loaded, so the same name isn't loaded
    /// again until Clear.
    /// </summary>
    private readonly Dictionary<string, PortraitSpineCharacter?> portraits = [];
    private readonly Dictionary<string, SceneObject?> effects = [];
    private string currentSpineName = "", currentEffect = "", currentEmoticon = "";
    /// <summary>
    /// Only needed to see that she last slid away, in which case even the same character starts
    /// from home again.
    /// </summary>
    private ScenarioCharacterBehaviors prevBehavior;
    private bool isDimmed;
    private Routine? slide, act, feeling;

    private UIScenarioNew Screen => SceneObject.GetComponentInParent<UIScenarioNew>()!;

    /// <summary>
    /// Null while she is being loaded, when she is hidden and when nobody stands here.
    /// </summary>
    private PortraitSpineCharacter? Shown =>
        portraits.GetValueOrDefault(currentSpineName) is PortraitSpineCharacter portrait && portrait != null
        && portrait.SceneObject.ActiveSelf ? portrait : null;

    /// <summary>Also when she is still being loaded.</summary>
    public void SetDimmedForOtherCharacter()
    {
        // Remembered, because a portrait that is still loading can't be dimmed yet; OnLoaded does
        // it then.
        isDimmed = true;
        Shown?.SetDimmedForOtherControl();
    }

    public void Hide()
    {
        StopAll();
        GoHome();
        // The empty name also makes a portrait that is still loading stay hidden when it arrives.
        currentSpineName = "";
        prevBehavior = ScenarioCharacterBehaviors.None;
        SceneObject.SetActive(false);
    }

    private void StopAll()
    {
        StopRoutine(slide);
        StopRoutine(act);
        StopRoutine(feeling);
        // An action stopped halfway would leave her shifted or tilted.
        SpinePos.Transform.LocalPosition = Vector3.Zero;
        SpinePos.Transform.LocalRotation = Quaternion.Identity;
        emoticon.SceneObject.SetActive(false);
    }

    private void GoHome()
    {
        StopRoutine(slide);
        // Also undoes the drop of a close-up, which SetSpineAndShape sets again if the step wants
        // it.
        Transform.LocalPosition = DefaultPos;
    }

    public void Clear()
    {
        Hide();
        foreach (var made in portraits.Values.Select(static portrait => portrait != null ? portrait.SceneObject : null)
            .Concat(effects.Values))
            if (made != null)
                Destroy(made);
        portraits.Clear();
        effects.Clear();
    }

    /// <summary>
    /// The new name and behavior are stored only after they have been compared with the old ones.
    /// What follows doesn't wait for the portrait: movement and action belong to the place, and a
    /// portrait that comes later simply joins in.
    /// </summary>
    public void Init(ScenarioCharacterControlInfo info, bool speaks, int order, Vector3? moveTo)
    {
        SceneObject.SetActive(true);
        isDimmed = false;
        var name = info.SpineCharacterPrefab;
        // A step without a prefab means whoever stands here now, so it can change just her face or
        // action.
        if (name == "")
            name = currentSpineName;
        // Somebody else begins at home; the same one keeps the place that she went to.
        if (name != currentSpineName
            || prevBehavior is ScenarioCharacterBehaviors.DisappearToLeft or ScenarioCharacterBehaviors.DisappearToRight)
            GoHome();
        currentSpineName = name;
        prevBehavior = info.Behavior;
        foreach (var (other, portrait) in portraits)
            if (other != name && portrait != null)
                portrait.SceneObject.SetActive(false);
        if (portraits.TryGetValue(name, out var known))
            SetSpineAndShape(known, info, speaks, order);
        else if (name != "")
            ResourceService.LoadAsync<PortraitSpineCharacter>(name, template => OnLoaded(name, template, info, speaks, order));
        Move(info.Behavior, moveTo);
        Act(info.Action);
        Feel(info.EmoticonPrefab);
        ShowEffect(info.EffectPrefab);
    }

    private void OnLoaded(string name, PortraitSpineCharacter? template, ScenarioCharacterControlInfo info, bool speaks, int order)
    {
        if (this == null)
            return;
        // Two steps may have asked for the same portrait while it was loading. The first callback
        // makes it, and the second only applies its own step.
        if (!portraits.TryGetValue(name, out var portrait))
            portraits[name] = portrait = template == null ? null : Create(template);
        // The character may have been asked for again, or sent away, while she was loaded.
        if (currentSpineName == name)
        {
            SetSpineAndShape(portrait, info, speaks, order);
            // Has to come after SetSpineAndShape, which sets the look by whether she speaks.
            if (isDimmed)
                SetDimmedForOtherCharacter();
        }
        else if (portrait != null)
            portrait.SceneObject.SetActive(false);
    }

    private PortraitSpineCharacter Create(PortraitSpineCharacter template)
    {
        var portrait = SceneObject.Instantiate(template, SpinePos.Transform);
        portrait.Transform.LocalPosition = new Vector3(0, PortraitDepth, 0);
        portrait.Transform.LocalScale = new Vector3(PortraitScale);
        if (portrait.SkeletonAnimation is SkeletonPlayer skeleton)
            skeleton.IsUnscaled = true;
        // The story is touched, not she.
        foreach (var body in portrait.SceneObject.GetComponentsInChildren<TouchArea>(includeInactive: true))
            body.SceneObject.SetActive(false);
        return portrait;
    }

    private void SetSpineAndShape(PortraitSpineCharacter? portrait, ScenarioCharacterControlInfo info, bool speaks, int order)
    {
        if (portrait == null)
            return;
        portrait.SceneObject.SetActive(true);
        // Highlight is compared as a whole but Closeup as a flag, so only a pure Highlight is
        // spared the last argument when she doesn't speak.
        var shape = info.GetShape();
        portrait.InitForScenario(info.Face, shape, !speaks && shape != ScenarioCharacterShapes.Highlight);
        // Sliding in or out doesn't fade; only Appear and Disappear do.
        portrait.SetFadeForScenario(info.Behavior switch
        {
            ScenarioCharacterBehaviors.Appear => PortraitSpineCharacter.ScenarioCharacterFade.FADE_IN,
            ScenarioCharacterBehaviors.Disappear => PortraitSpineCharacter.ScenarioCharacterFade.FADE_OUT,
            _ => PortraitSpineCharacter.ScenarioCharacterFade.NONE,
        });
        if (portrait.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder place)
        {
            // Keeps the order within 1 to 8 above the backdrop: 0 gives 1, 7 gives 8, and 12 also
            // gives 8.
            place.renderQueueAdd = Math.Min(order, 7) + 1;
            place.TargetWidget = backdrop;
        }
        var isNear = shape.HasFlag(ScenarioCharacterShapes.Closeup);
        var scale = DefaultScaleRatio * (isNear ? CloseupScale : 1);
        // Only Y is set, because X may be in the middle of a slide. A close-up is 1.4 times as
        // large and stands 195 lower.
        Transform.LocalPosition = Transform.LocalPosition with { Y = DefaultPos.Y - (isNear ? CloseupDrop : 0) };
        Transform.LocalScale = new Vector3(scale, scale, DefaultScaleRatio);
    }

    // Coming, going, and what she does there.

    private void Move(ScenarioCharacterBehaviors behavior, Vector3? moveTo)
    {
        // Left and right name the direction of travel: AppearToLeft comes in from X 2200 and goes
        // left to its home. MoveToTarget without a place to go to does nothing.
        var now = Transform.LocalPosition;
        (Vector3 From, Vector3 To)? way = behavior switch
        {
            ScenarioCharacterBehaviors.AppearToLeft => (DefaultPos with { X = Offstage }, DefaultPos),
            ScenarioCharacterBehaviors.ApperToRight => (DefaultPos with { X = -Offstage }, DefaultPos),
            ScenarioCharacterBehaviors.DisappearToLeft => (now, now with { X = -Offstage }),
            ScenarioCharacterBehaviors.DisappearToRight => (now, now with { X = Offstage }),
            ScenarioCharacterBehaviors.MoveToTarget when moveTo is Vector3 there => (now, now with { X = there.X }),
            _ => null,
        };
        // A behavior without a slide doesn't stop one that is still running.
        if (way is not { } found)
            return;
        StopRoutine(slide);
        slide = StartRoutine(CoSlide(found.From.X, found.To.X));
    }

    private IEnumerator CoSlide(float from, float to)
    {
        for (var time = 0f; ; time += Time.UnscaledDelta)
        {
            var share = Math.Min(time / SlideTime, 1);
            // Fast at first, then slowing: at half the time she has gone 1 - 0.5 * 0.5, or 0.75,
            // of the way.
            Transform.LocalPosition = Transform.LocalPosition with { X = from + (to - from) * (1 - (1 - share) * (1 - share)) };
            // Tested after the position is set, so the slide ends exactly on its target.
            if (share >= 1)
                yield break;
            yield return null;
        }
    }

    private void Act(ScenarioCharacterAction action)
    {
        StopRoutine(act);
        // Also raises a character that fell in an earlier step, as Idle starts no routine.
        SpinePos.Transform.LocalPosition = Vector3.Zero;
        SpinePos.Transform.LocalRotation = Quaternion.Identity;
        if (action != ScenarioCharacterAction.Idle)
            act = StartRoutine(CoAct(action));
    }

    /// <summary>A character that has fallen stays so until the next step that names her.</summary>
    private IEnumerator CoAct(ScenarioCharacterAction action)
    {
        // Seconds for one whole action; Offset only sees the share of it that has passed.
        var length = action switch
        {
            ScenarioCharacterAction.Hophop => 0.7f,
            ScenarioCharacterAction.Greeting => 0.8f,
            ScenarioCharacterAction.Stiff => 0.25f,
            _ => 0.45f
        };
        for (var time = 0f; ; time += Time.UnscaledDelta)
        {
            var share = Math.Min(time / length, 1);
            var (x, y, angle) = Offset(action, share);
            SpinePos.Transform.LocalPosition = new Vector3(x, y, 0);
            SpinePos.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, angle * (MathF.PI / 180));
            if (share >= 1)
                yield break;
            yield return null;
        }
    }

    /// <summary>
    /// Gives the shift and the tilt in degrees for a share from 0 to 1. Only the two falls end away
    /// from rest.
    /// </summary>
    private static (float X, float Y, float Angle) Offset(ScenarioCharacterAction action, float share)
    {
        // Rises from 0 to 1 at half time and returns to 0. Hophop goes through two such arcs, and
        // Shake through four full swings that shrink to nothing.
        var arc = MathF.Sin(share * MathF.PI);
        // Falling speeds up: at half time only a quarter is done, which for FalldownLeft is -65,
        // -105 and 9.5 degrees.
        var fall = share * share;
        return action switch
        {
            ScenarioCharacterAction.Shake => (MathF.Sin(share * MathF.PI * 8) * 26 * (1 - share), 0, 0),
            ScenarioCharacterAction.Greeting => (0, -70 * arc, 0),
            ScenarioCharacterAction.FalldownLeft => (-260 * fall, -420 * fall, 38 * fall),
            ScenarioCharacterAction.FalldownRight => (260 * fall, -420 * fall, -38 * fall),
            ScenarioCharacterAction.Stiff => (0, 22 * arc, 0),
            ScenarioCharacterAction.Hophop => (0, 70 * MathF.Abs(MathF.Sin(share * MathF.PI * 2)), 0),
            ScenarioCharacterAction.Jump => (0, 130 * arc, 0),
            _ => default,
        };
    }

    private void Feel(string name)
    {
        StopRoutine(feeling);
        emoticon.SceneObject.SetActive(false);
        // Stored even when empty, so that an emoticon still loading for an earlier step is
        // dropped.
        currentEmoticon = name;
        if (name == "")
            return;
        ResourceService.LoadAsync<Texture>(EmoticonFolder + name, texture =>
        {
            // Hide doesn't clear the emoticon's name, so the test for an active object is what
            // stops it on a place that has been emptied.
            if (this == null || currentEmoticon != name || texture == null || !SceneObject.ActiveInHierarchy)
                return;
            emoticon.Texture = texture;
            emoticon.SceneObject.SetActive(true);
            feeling = StartRoutine(CoFeel());
        });
    }

    private IEnumerator CoFeel()
    {
        for (var time = 0f; time < EmoticonTime; time += Time.UnscaledDelta)
        {
            var share = Math.Min(time / 0.4f, 1);
            // Pops up within 0.4 seconds and grows a little past full size before it settles: the
            // scale is 0.75 at half of that time and 1 at its end.
            emoticon.Transform.LocalScale = new Vector3(share * (1 + 0.5f * MathF.Sin(share * MathF.PI)));
            // Stays full until the last 0.3 seconds, then fades: with 0.15 seconds left, alpha is
            // 0.5.
            emoticon.Alpha = Math.Clamp((EmoticonTime - time) / 0.3f, 0, 1);
            yield return null;
        }
        emoticon.SceneObject.SetActive(false);
    }

    private void ShowEffect(string name)
    {
        // Set before Show, because its callback reads this field when the effect has loaded.
        currentEffect = name;
        // The layer is the backdrop of the first place, whichever place this is, unless the effect
        // names another depth.
        UIScenarioEffects.Show(effects, name, EffectFolder, effectPos, () => currentEffect, Screen.characters.controls[0].backdrop,
            Vector2.Zero);
    }
}
