/*
 * Sets up what is seen behind a story step: a picture, a blurred view of the main camera or a
 * Spine scene, with weather, placed effects, shake, scroll and zoom on top. Prepare makes sure
 * that the step's picture has been tried, and InitBg then applies the step. Effects and Spine
 * scenes go through UIScenarioEffects.Show, which keeps what it has made in a dictionary by name.
 * Loading ends later than the step that asked, so the current names are kept in fields and looked
 * at again when something arrives. Clear destroys what was made and empties those names.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What lies behind the speakers: a place, its weather, and how it is looked at.</summary>
public sealed class UIScenarioBgControl : Behaviour
{
    /// <summary>
    /// Each of the two waits in CoBlur gives up after this many frames, so a blur takes at most
    /// about twenty.
    /// </summary>
    private const int BlurPasses = 3, LongestWait = 10;
    private const float Width = ScenarioBgGZoomInfo.Width, Margin = 1.06f, Scrolled = 1.1f, Shape = 16 / 9f;

    /// <summary>The place, and the next one while it fades in over it.</summary>
    [Bind] public Picture bg = null!;
    [Bind] public Picture bgOverlap = null!;
    [Bind] public Picture blurred = null!;
    [Bind] public TweenPosition shakeTween = null!;
    [Bind] public TweenPosition scrollTween = null!;
    [Bind] public TweenScale scaleTween = null!;
    [Bind] public SceneObject bgEffectPos = null!;

    /// <summary>Effects are drawn right above it.</summary>
    [Bind] public Widget effectLayer = null!;

    /// <summary>
    /// Kept by name, so that a later step can show the same thing without loading it again. Clear
    /// owns their destruction.
    /// </summary>
    private readonly Dictionary<string, SceneObject?> bgEffects = [], posEffects = [], spines = [];
    /// <summary>
    /// Pictures whose loading gave nothing. Prepare doesn't wait for them a second time.
    /// </summary>
    private readonly HashSet<string> lost = [];
    /// <summary>
    /// The blur whose result is on the blurred picture. This class owns it and has to dispose it
    /// before another takes its place.
    /// </summary>
    private ScreenBlur? capture;
    /// <summary>
    /// What the latest step wants, with an empty name for nothing. Loading callbacks read these
    /// fields, not the name they started with, to tell whether they come too late.
    /// </summary>
    private string currentEffect = "", currentPosEffect = "", currentSpine = "";

    /// <summary>
    /// Gives an empty name both for an unknown background and for one that isn't a plain picture;
    /// Prepare takes that as nothing to wait for.
    /// </summary>
    public static string FileOf(ScenarioScriptInfo step) =>
        DataManager.Need<ScenarioData>().TryGetBgNameExcel(step.BGName, out var row) && row.BGType == ScenarioBGType.Image ? row.BGFileName
        : "";

    /// <summary>Answers when the step's picture is there, or won't come.</summary>
    public void Prepare(ScenarioScriptInfo step, Action ready)
    {
        // The answer comes at once if there is no picture, if it failed before or if it is there
        // already; otherwise it comes from the loading callback.
        if (FileOf(step) is { Length: > 0 } file && !lost.Contains(file) && MediaService.LoadSyncScenarioBG(file) == null)
            MediaService.LoadAsyncScenarioBG(file, picture =>
            {
                if (picture == null)
                    lost.Add(file);
                // Called after a failure too, or a missing picture would hold up the story.
                ready();
            });
        else
            ready();
    }

    /// <summary>
    /// Hides the shaken object; SetPlace shows it again with the next real place.
    /// </summary>
    public void Initialize()
    {
        StopShake();
        StopZoom();
        shakeTween.SceneObject.SetActive(false);
    }

    /// <summary>
    /// A shake may be stopped halfway, so the picture is put back to the middle by hand.
    /// </summary>
    private void StopShake()
    {
        shakeTween.Stop();
        shakeTween.Transform.LocalPosition = Vector3.Zero;
    }

    /// <summary>
    /// The targets are reset as well as the transforms, because a sliding zoom takes the scroll's
    /// last target as its start.
    /// </summary>
    private void StopZoom()
    {
        scrollTween.Stop();
        scaleTween.Stop();
        scrollTween.Transform.LocalPosition = Vector3.Zero;
        scaleTween.Transform.LocalScale = Vector3.One;
        scrollTween.To = Vector3.Zero;
        scaleTween.To = Vector3.One;
    }

    /// <summary>
    /// The order matters: the effect may start a scroll, and InitZoom has to know of it, either to
    /// leave it running or to take the scroll tween over. An unknown background name leaves the old
    /// place standing.
    /// </summary>
    public void InitBg(ScenarioScriptInfo step)
    {
        if (DataManager.Need<ScenarioData>().TryGetBgNameExcel(step.BGName, out var row))
            SetPlace(row);
        InitBgEffect(step);
        if (step.BgShake)
        {
            shakeTween.PlayForward();
            shakeTween.ResetToBeginning();
        }
        else
        {
            StopShake();
        }
        InitZoom(step.BgZoomInfo);
        // The overlap picture goes last, when the place beneath it has been set.
        bgOverlap.Texture = null;
        bgOverlap.SceneObject.SetActive(false);
    }

    private void SetPlace(ScenarioBGNameExcel row)
    {
        // Such a row changes nothing: the old picture, blur or Spine scene stays.
        if (row.BGType == ScenarioBGType.None)
            return;
        shakeTween.SceneObject.SetActive(true);
        bg.SceneObject.SetActive(row.BGType == ScenarioBGType.Image);
        blurred.SceneObject.SetActive(row.BGType == ScenarioBGType.BlurRT);
        if (row.BGType == ScenarioBGType.Image)
            Fill(bg, row.BGFileName);
        else if (row.BGType == ScenarioBGType.BlurRT)
            Blur();
        // Set before Show, whose callback compares against it. For the other kinds it is empty,
        // which hides the Spine scenes made earlier.
        currentSpine = row.BGType == ScenarioBGType.Spine ? row.BGFileName : "";
        var (animation, clip, scale, place) = (row.AnimationRoot, row.AnimationName, row.SpineScale,
            new Vector2(row.SpineLocalPosX, row.SpineLocalPosY));
        UIScenarioEffects.Show(spines, currentSpine, "", bgEffectPos, () => currentSpine, effectLayer, place, made =>
        {
            // Runs whenever the scene is shown, not only when it is made, so the scale and the
            // talk animation are applied again for a known scene.
            made.Transform.LocalScale = new Vector3(scale, scale, 1);
            if (animation != "" && Utility.FindDeepChild(made.Transform,
                animation)?.SceneObject.GetComponent<SpineCharacter>() is SpineCharacter she)
                she.PlayTalkAnimation(clip);
        });
    }

    /// <summary>Wide enough for every screen, and never squeezed.</summary>
    public static void Fill(Picture picture, string file)
    {
        // The height is the larger of what the shape asks for and what the screen needs. If the
        // width comes to 1920 and 1200 is visible, the shape gives 1080 but the screen needs 1272,
        // so 1272 is taken. The width is at least a tenth more than the visible width.
        UIService.SetScenarioBG(picture, file);
        picture.IsCropped = true;
        var height = InterfaceRoot.Current is InterfaceRoot root ? root.VisibleHeight * Margin : ScenarioBgGZoomInfo.Height;
        var width = Math.Max(Width, InterfaceRoot.Current is InterfaceRoot wide ? wide.VisibleWidth * Scrolled : 0);
        picture.SetSize(new Vector2(width, Math.Max(width / Shape, height)));
    }

    /// <summary>What the camera sees behind the story. The picture comes some frames later; until then the old one stays.</summary>
    private void Blur()
    {
        // Without an active main camera there is nothing to blur, and the picture is hidden.
        if (Camera.Main is Camera camera && camera != null && camera.SceneObject.ActiveInHierarchy)
            StartRoutine(CoBlur(camera));
        else
            blurred.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Works in two waits, first for the capture of the camera and then for its blur. The capture
    /// is disposed when the routine ends.
    /// </summary>
    private IEnumerator CoBlur(Camera camera)
    {
        using var seen = new ScreenCapture(camera);
        var soft = new ScreenBlur(BlurPasses);
        try
        {
            for (var i = 0; i < LongestWait && seen.Result == null; i++)
                yield return null;
            // Half the size is asked for: a capture of 1920 by 1080 gives 960 by 540.
            if (seen.Result is Texture picture)
                soft.Ask(picture, new Vector4(0, 0, 1, 1), new Vector2(picture.Width, picture.Height) * 0.5f);
            for (var i = 0; i < LongestWait && soft.Result == null; i++)
                yield return null;
            // Only now is the old blur let go, so that the picture isn't empty during the waits.
            Forget();
            // From here the field owns the blur, and the finally block leaves it alone.
            capture = soft;
            blurred.Texture = soft.Result;
        }
        finally
        {
            // The story may be closed before its picture is there.
            if (capture != soft)
                soft.Dispose();
        }
    }

    private void Forget()
    {
        // The picture lets go of the texture before the blur behind it is disposed.
        blurred.Texture = null;
        capture?.Dispose();
        capture = null;
    }

    protected override void OnDestroy() => capture?.Dispose();

    /// <summary>
    /// The swings change sides and shrink, and the curve ends at 0, so the shake comes to rest
    /// where it began.
    /// </summary>
    protected override void OnCreate() =>
        shakeTween.Curve = Curve.Smooth((0, 0), (0.1f, 1), (0.25f, -0.8f), (0.4f, 0.6f), (0.55f, -0.4f), (0.7f, 0.3f), (0.85f, -0.15f),
            (1, 0));

    // Weather, and things at a place.

    private void InitBgEffect(ScenarioScriptInfo step)
    {
        var stories = DataManager.Need<ScenarioData>();
        var hasEffect = stories.TryGetBgEffectExcel(step.BGEffect, out var row);
        currentEffect = hasEffect ? row.Effect : "";
        UIScenarioEffects.Show(bgEffects, currentEffect, "Effect/UI/BGFX/UI_FX_", bgEffectPos, () => currentEffect, effectLayer,
            Vector2.Zero);
        // A scroll from an earlier effect ends here unless this step zooms, in which case InitZoom
        // decides about the scroll tween.
        if (hasEffect && row.Scroll != ScenarioBGScroll.None)
            Scroll(row);
        else if (step.BgZoomInfo == null)
            scrollTween.Stop();
        var placed = step.PosEffectInfo is ScenarioPositionEfffectInfo info && stories.TryGetEffectExcel(info.EffectHash, out var effect)
            ? effect.EffectName : "";
        // An effect that is missing or not asked for gives an empty name, which hides the placed
        // effects made before.
        currentPosEffect = placed;
        UIScenarioEffects.Show(posEffects, placed, "Effect/UI/ScenarioFX/UI_FX_", bgEffectPos, () => currentPosEffect, effectLayer,
            step.PosEffectInfo?.Position ?? default);
    }

    private void Scroll(ScenarioBGEffectExcel row)
    {
        // The distances are negated because the picture moves, not the view: a horizontal ScrollTo
        // of 200 ends with the picture at -200.
        var way = row.Scroll == ScenarioBGScroll.Vertical ? Vector3.UnitY : Vector3.UnitX;
        scrollTween.From = -row.ScrollFrom * way;
        scrollTween.To = -row.ScrollTo * way;
        // In whole seconds.
        scrollTween.Duration = row.ScrollTime / 1000;
        scrollTween.PlayForward();
        scrollTween.ResetToBeginning();
    }

    private void InitZoom(ScenarioBgGZoomInfo? zoom)
    {
        if (zoom == null)
        {
            scaleTween.Stop();
            scaleTween.Transform.LocalScale = Vector3.One;
            // A scroll that InitBgEffect has just started must not be pulled back to the middle.
            if (!scrollTween.IsPlaying)
                scrollTween.Transform.LocalPosition = Vector3.Zero;
        }
        else if (zoom.MoveType == ScenarioZoomType.Slide)
        {
            scaleTween.From = scaleTween.Transform.LocalScale;
            scaleTween.To = zoom.ScaleVector;
            scaleTween.Duration = zoom.MoveDuration;
            // Starts where the last scroll was heading, so this has to be read before the target
            // is overwritten.
            scrollTween.From = scrollTween.To;
            scrollTween.To = zoom.Destination;
            scrollTween.Duration = zoom.MoveDuration;
            foreach (var tween in new Tween[] { scaleTween, scrollTween })
            {
                tween.PlayForward();
                tween.ResetToBeginning();
            }
        }
        else
        {
            // Resets position and scale too, so the zoom's own values must be set after it.
            StopZoom();
            scrollTween.Transform.LocalPosition = zoom.Destination;
            scaleTween.Transform.LocalScale = zoom.ScaleVector;
        }
    }

    public void Clear()
    {
        foreach (var made in bgEffects.Values.Concat(posEffects.Values).Concat(spines.Values))
            if (made != null)
                Destroy(made);
        bgEffects.Clear();
        posEffects.Clear();
        spines.Clear();
        bg.Texture = null;
        bgOverlap.Texture = null;
        Forget();
        // With the names empty, an effect that finishes loading after this is made but stays
        // hidden.
        currentEffect = "";
        currentPosEffect = "";
        currentSpine = "";
    }
}

/// <summary>Above what an effect of a story is drawn.</summary>
public enum ScenarioEffectDepth
{
    None = 0,
    AboveBg = 1,
    AboveCharacter = 2,
    AboveAll = 3,
}

/// <summary>Stands on an effect that doesn't lie right above the background.</summary>
public sealed class UIScenarioEffectDepthControl : Behaviour
{
    [Authored] public ScenarioEffectDepth Depth;

    /// <summary>
    /// Looks upwards for the screen, so the effect must already hang under its parent. Without a
    /// screen, without this component, or with None or AboveBg, the usual layer is kept.
    /// </summary>
    public static Widget? LayerOf(SceneObject effect, Widget? usual) =>
        effect.GetComponentInParent<UIScenarioNew>() is not UIScenarioNew screen ? usual
        : effect.GetComponent<UIScenarioEffectDepthControl>()?.Depth switch
        {
            ScenarioEffectDepth.AboveCharacter => screen.castLayer,
            ScenarioEffectDepth.AboveAll => screen.topLayer,
            _ => usual,
        };
}

/// <summary>Effects of a story: made once, then shown and hidden.</summary>
internal static class UIScenarioEffects
{
    /// <summary>`wanted` tells, when it has been loaded, whether it is still asked for.</summary>
    public static void Show(Dictionary<string, SceneObject?> made, string name, string folder, SceneObject parent, Func<string> wanted,
        Widget? layer, Vector2 place, Action<SceneObject>? shown = null)
    {
        // The old effect disappears at once, even if the new one still has to load. A known effect
        // of this name is switched on here, which Place relies on.
        foreach (var (other, effect) in made)
            if (effect != null)
                effect.SetActive(other == name);
        if (name == "")
            return;
        if (made.TryGetValue(name, out var known))
        {
            Place(known);
            return;
        }
        ResourceService.LoadAsync<Template>(folder + name, template =>
        {
            // Two requests for one name may both be loading; the second finds the first one's
            // effect and stops. A failed load isn't recorded, so a later step tries again.
            if (parent == null || made.ContainsKey(name) || template == null)
                return;
            var effect = made[name] = template.Create(parent.Transform);
            effect.SetLayerOfTree(parent.Layer);
            var above = UIScenarioEffectDepthControl.LayerOf(effect, layer);
            foreach (var particles in effect.GetComponentsInChildren<ParticleEffect>(includeInactive: true))
            {
                particles.IsUnscaled = true;
                particles.SceneObject.GetOrAddComponent<UIFxRenderQueueOrder>().TargetWidget = above;
            }
            // An effect that comes too late is kept for later but hidden, and Place then skips it.
            effect.SetActive(wanted() == name);
            Place(effect);
        });

        void Place(SceneObject? effect)
        {
            if (effect == null || !effect.ActiveSelf)
                return;
            effect.Transform.LocalPosition = new Vector3(place, 0);
            shown?.Invoke(effect);
        }
    }
}
