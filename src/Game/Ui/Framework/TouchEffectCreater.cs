/*
 * Shows a touch effect under the player's finger and reuses the effects through a pool. The pool
 * is filled only when the template has loaded; until then touches pass without an effect. Update
 * reads the touches in each frame: a finger that goes down takes an effect, a moving finger drags
 * it, and a lifted finger hands it to a routine that lets it play out before it returns to the
 * pool.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>The sparks under one finger.</summary>
public sealed class FXTouch : Behaviour
{
    [Bind(Optional = true)] public Trail? Trail;

    public ParticleEffect? TouchEffect { get; private set; }

    /// <summary>Seconds that it plays on after the finger has left.</summary>
    public float Duration { get; set; } = 0.5f;

    protected override void OnCreate()
    {
        TouchEffect = GetComponentInChildren<ParticleEffect>(includeInactive: true);
        // A touch that pauses a battle is answered as well.
        foreach (var effect in GetComponentsInChildren<ParticleEffect>(includeInactive: true))
            effect.IsUnscaled = true;
    }

    public void Play()
    {
        if (TouchEffect != null)
            TouchEffect.Play();
    }

    public void Stop()
    {
        if (Trail != null)
            Trail.Clear();
        if (TouchEffect != null)
            TouchEffect.Stop();
    }
}

/// <summary>Shows an effect wherever the player touches.</summary>
public sealed class TouchEffectCreater : MonoSingleton<TouchEffectCreater>
{
    private const string Address = "UI/FX_Touch";

    /// <summary>Interface units for one unit of the effect.</summary>
    private const float Scale = 140;

    /// <summary>Above every screen.</summary>
    private const int Queue = 16383;

    private readonly ComponentPool<FXTouch> touchEffectPool = new();
    /// <summary>
    /// Keyed by finger, and only while that finger is down; its count is what maxDragEffectCount
    /// limits.
    /// </summary>
    private readonly Dictionary<int, FXTouch> dragTouchEffects = [];
    /// <summary>
    /// Holds the dragged effects and also those still playing out, so that ShowAliveTouchEffects
    /// reaches both.
    /// </summary>
    private readonly List<FXTouch> aliveTouchEffects = [];

    public int maxDragEffectCount = 1;

    public bool IsOff { get; set; }

    protected override void OnCreate() => ResourceService.LoadAsync<Template>(Address, template =>
    {
        // The answer may come after this object has been destroyed.
        if (template == null || this == null)
            return;
        var effect = template.Create(Transform);
        effect.SetLayerOfTree(UIManager.Instance.screenRoot.SceneObject.Layer);
        effect.SetActive(false);
        foreach (var renderer in effect.GetComponentsInChildren<Renderer>(includeInactive: true))
        {
            // A copy of its own, so that the raised queue doesn't change other users of the same
            // material.
            renderer.Material = renderer.CurrentMaterial.Copy();
            renderer.Material.Queue = Queue;
        }
        touchEffectPool.Initialize(effect.GetOrAddComponent<FXTouch>(), 1, SceneObject);
    });

    protected override void Update()
    {
        if (IsOff)
            return;
        for (var i = 0; i < Input.Touches.Count; i++)
        {
            var touch = Input.Touches[i];
            if (touch.Phase == TouchPhase.Began && dragTouchEffects.Count < maxDragEffectCount)
                CreateEffect(touch.Finger, touch.Position);
            // A finger that got no effect, because the limit was reached or the pool gave none, is
            // passed over until it goes down again.
            if (!dragTouchEffects.TryGetValue(touch.Finger, out var effect))
                continue;
            // Relies on the order of TouchPhase: whatever comes before Ended counts as still down.
            if (touch.Phase < TouchPhase.Ended)
            {
                SetDragPosition(effect, touch.Position);
                continue;
            }
            StartRoutine(CoRestoreClickEffect(effect));
            // The finger's place is free at once, while the old effect plays on. Quick taps can
            // therefore show several effects even with a limit of 1.
            dragTouchEffects.Remove(touch.Finger);
        }
    }

    public void CreateEffect(int id, Vector2 pos)
    {
        if (touchEffectPool.GetObject() is not FXTouch effect || effect == null)
            return;
        effect.Transform.SetParent(UIManager.Instance.screenRoot.Transform, keepWorld: false);
        effect.Transform.LocalScale = new Vector3(Scale);
        SetDragPosition(effect, pos);
        Utility.SetActive(effect, true);
        effect.Play();
        aliveTouchEffects.Add(effect);
        dragTouchEffects[id] = effect;
    }

    /// <summary>
    /// Keeps the point within the screen before converting it: on a screen 1920 wide, an x of 2000
    /// becomes 1920.
    /// </summary>
    public static void SetDragPosition(FXTouch effect, Vector2 pos)
    {
        if (effect != null)
            effect.Transform.Position =
                InterfaceRoot.ScreenToWorld(Vector2.Clamp(pos, Vector2.Zero, new Vector2(Screen.Width, Screen.Height)));
    }

    private IEnumerator CoRestoreClickEffect(FXTouch effect)
    {
        // Counts frames, not seconds: 0.5 gives 30 frames, which is half a second at 60 frames per
        // second but a whole one at 30.
        for (var frames = effect.Duration * 60; frames > 0; frames--)
            yield return WaitEndOfFrame.Instance;
        // The effect may have been destroyed during the wait.
        if (effect == null)
            yield break;
        aliveTouchEffects.Remove(effect);
        effect.Stop();
        touchEffectPool.AddObject(effect);
    }

    public void ShowAliveTouchEffects(bool enable)
    {
        for (var i = aliveTouchEffects.Count - 1; i >= 0; i--)
            Utility.SetActive(aliveTouchEffects[i], enable);
    }

    public void Clear() => touchEffectPool.Clear(1);
}
