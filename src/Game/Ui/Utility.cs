/*
 * Gathers helpers that screens call directly: showing and writing on parts that may be missing,
 * playing and posing clips, walking object trees, scrolling, copying templates and working on
 * lists. The methods that return IEnumerator do nothing until a coroutine steps through them, and
 * those that wait look afterwards whether the player still exists before they touch it or call
 * back. Copies placed under a parent go through Settle, which gives them a neutral local pose and
 * a name. Random picks share the generator Ran, whereas the shuffles build their own from a seed
 * and can be repeated.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// Small operations that nearly every screen needs: showing, hiding and writing on what a template may leave out, clips in real time,
/// copies of templates.
/// </summary>
public static partial class Utility
{
    private const int GCIterationCount = 1;

    /// <summary>
    /// Has no fixed seed, so its results differ from run to run. A Random made this way must not be
    /// used by several threads at once.
    /// </summary>
    public static Random Ran { get; } = new();

    public static void SetActive(Component? component, bool shown)
    {
        if (component != null)
            component.SceneObject.SetActive(shown);
    }

    public static void SetActive(SceneObject? node, bool shown)
    {
        if (node != null)
            node.SetActive(shown);
    }

    public static void SetText(Label? label, string text)
    {
        if (label != null)
            label.Text = text;
    }

    // Clips.

    /// <summary>
    /// Plays a clip to its end in real time, then calls back. A missing clip counts as finished; a looping one never ends.
    /// </summary>
    public static IEnumerator Play(ClipPlayer animation, string clipName, bool useTimeScale, Action? onComplete)
    {
        if (useTimeScale)
        {
            // In game time the clip is only started: the coroutine ends here without waiting, and
            // onComplete isn't called.
            animation.IsUnscaled = false;
            animation.Play(clipName);
            yield break;
        }
        if (animation[clipName] is ClipState state)
        {
            animation.Enabled = true;
            animation.Clip = state.Clip;
            animation.IsUnscaled = true;
            state.Speed = 1;
            // Stop comes before Play so that a clip already running starts afresh, and Sample
            // poses the object at once instead of leaving the old pose for a frame.
            animation.Stop(clipName);
            animation.Play(clipName);
            animation.Sample();
            yield return WaitFor(animation, state);
            // The object may have been destroyed during the wait; then nobody is called back.
            if (animation == null)
                yield break;
        }
        else
        {
            Log.Warning($"'{animation.Name}' has no clip '{clipName}'.");
        }
        onComplete?.Invoke();
    }

    /// <summary>
    /// Runs a clip backwards in real time. The state is looked up by the clip's name, so the player
    /// must already know a clip of that name; if it doesn't, nothing plays and onComplete is called
    /// at once.
    /// </summary>
    public static IEnumerator ReverseNonTimeScale(ClipPlayer animation, AnimationClip clip, Action? onComplete)
    {
        if (animation[clip.Name] is ClipState state)
        {
            animation.Enabled = true;
            animation.Clip = clip;
            animation.IsUnscaled = true;
            state.Speed = -1;
            animation.Stop(clip.Name);
            animation.Play(clip.Name);
            animation.Sample();
            yield return WaitFor(animation, state);
            if (animation == null)
                yield break;
            // The speed stays on the state after the run. Without this line a later Play in game
            // time, which sets no speed, would run the clip backwards.
            state.Speed = 1;
        }
        onComplete?.Invoke();
    }

    /// <summary>
    /// Ends when the player is gone, the state is switched off or the allowance is used up. The
    /// allowance is the clip's length plus one second and shrinks only in frames in which the
    /// player isn't active: a clip of 2 seconds on a hidden object is given up after about 3. Loop
    /// and PingPong have no such limit.
    /// </summary>
    private static IEnumerator WaitFor(ClipPlayer animation, ClipState state)
    {
        // A player whose object is hidden stands still; time goes on without it.
        for (var left = state.Length + 1; animation != null && state.Enabled
            && (left > 0 || state.Wrap is WrapMode.Loop or WrapMode.PingPong); left -= animation.ActiveAndEnabled ? 0 : Time.UnscaledDelta)
        {
            // A held clip may stay enabled after its last frame, so its time tells the end here.
            if (state.Wrap == WrapMode.Hold && state.Time >= state.Length)
                yield break;
            yield return null;
        }
    }

    /// <summary>
    /// Starts a clip in either direction without waiting. It leaves IsUnscaled as it finds it, and
    /// a missing clip changes nothing.
    /// </summary>
    public static void PlayAnimation(ClipPlayer animation, string clipName, bool isReverse)
    {
        if (animation[clipName] is not ClipState state)
            return;
        animation.Enabled = true;
        state.Speed = isReverse ? -1 : 1;
        state.Weight = 1;
        animation.Stop(clipName);
        animation.Play(clipName);
    }

    public static IEnumerator PlayAnimationYield(ClipPlayer animation, string clipName, bool isReverse, Action? callback)
    {
        PlayAnimation(animation, clipName, isReverse);
        yield return animation.Wait();
        if (animation == null)
            yield break;
        // Switched off before the callback, not after it: a callback that starts the next clip
        // enables the player again, and that must last.
        animation.Enabled = false;
        callback?.Invoke();
    }

    /// <summary>Poses the object at that share of the clip without playing it.</summary>
    public static void SampleAnimation(ClipPlayer animation, string clipName, float normalizedTime)
    {
        if (animation[clipName] is not ClipState state)
            return;
        // The state is enabled at full weight just for this one Sample. Switched off again below,
        // it doesn't play on from the pose.
        state.Enabled = true;
        state.Weight = 1;
        state.NormalizedTime = normalizedTime;
        animation.Sample();
        state.Enabled = false;
    }

    /// <summary>Holds the clip at that second.</summary>
    public static void FixedAnimation(ClipPlayer animation, string clipName, float time)
    {
        if (animation[clipName] is not ClipState state)
            return;
        animation.Play(clipName);
        // The speed of 0 stays on the state, so whoever wants the clip to run later must set the
        // speed again, as PlayAnimation does.
        state.Speed = 0;
        state.Time = time;
    }

    public static void SetNormalizedTime(ClipPlayer animation, AnimationClip clip, float normalizedTime)
    {
        animation.Clip = clip;
        SampleAnimation(animation, clip.Name, normalizedTime);
    }

    // Trees.

    public static void DestroyAllChild(Transform? node)
    {
        if (node == null)
            return;
        // Goes from the last child to the first, so that the indices still to come stay valid even
        // if a child leaves the node.
        for (var i = node.ChildCount - 1; i >= 0; i--)
        {
            // The children go at the frame's end; a grid that is filled anew must not count them.
            node.GetChild(i).SceneObject.SetActive(false);
            EngineObject.Destroy(node.GetChild(i).SceneObject);
        }
    }

    public static void ChangeLayersRecursively(Transform node, int layer) => node.SceneObject.SetLayerOfTree(layer);

    /// <summary>
    /// The node itself gets targetLayer whatever layer it had. Below it only objects on sourceLayer
    /// change; one on another layer keeps it, but its children are still visited.
    /// </summary>
    public static void ChangeLayersRecursively(Transform node, int sourceLayer, int targetLayer)
    {
        node.SceneObject.Layer = targetLayer;
        for (var i = 0; i < node.ChildCount; i++)
            Change(node.GetChild(i));

        void Change(Transform child)
        {
            if (child.SceneObject.Layer == sourceLayer)
                child.SceneObject.Layer = targetLayer;
            for (var i = 0; i < child.ChildCount; i++)
                Change(child.GetChild(i));
        }
    }

    public static void ChangeTagRecursively(Transform node, string tag)
    {
        node.SceneObject.Tag = tag;
        for (var i = 0; i < node.ChildCount; i++)
            ChangeTagRecursively(node.GetChild(i), tag);
    }

    /// <summary>
    /// Searches depth first: what Find yields at a node wins, then each child's tree is searched in
    /// order. A match deep below the first child therefore comes before a nearer one below the
    /// second. Null when there is none.
    /// </summary>
    public static Transform? FindDeepChild(Transform parent, string name)
    {
        if (parent.Find(name) is Transform own)
            return own;
        for (var i = 0; i < parent.ChildCount; i++)
            if (FindDeepChild(parent.GetChild(i), name) is Transform found)
                return found;
        return null;
    }

    /// <summary>
    /// Tests all direct children before it enters any of them, so a child wins over a deeper object
    /// of the same name. The parent's own name isn't compared.
    /// </summary>
    public static Transform? FindDeepChildIgnoreCase(Transform parent, string name)
    {
        for (var i = 0; i < parent.ChildCount; i++)
            if (string.Equals(parent.GetChild(i).Name, name, StringComparison.OrdinalIgnoreCase))
                return parent.GetChild(i);
        for (var i = 0; i < parent.ChildCount; i++)
            if (FindDeepChildIgnoreCase(parent.GetChild(i), name) is Transform found)
                return found;
        return null;
    }

    /// <summary>Up to ten names above the object's own.</summary>
    public static string GetObjectHierarchyPath(Component component)
    {
        var (path, at) = (component.Name, component.Transform.Parent);
        for (var i = 0; i < 10 && at is not null; i++, at = at.Parent)
            path = $"{at.Name}/{path}";
        // An ancestor left over after ten steps means that the path was cut, so the root is put in
        // front, with dots for the rest.
        return at is null ? path : $"{component.Transform.Root}/.../{path}";
    }

    /// <summary>Only pictures on the graphics card wait for it: without any, the runtime knows best when to look.</summary>
    public static void CollectGarbage()
    {
        if (Texture.BytesOnCard == 0)
            return;
        for (var i = 0; i < GCIterationCount; i++)
        {
            // Collect only finds the dead objects; their finalizers run on another thread. The
            // wait lets these finish before the method returns.
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
    }

    // Scrolling.

    /// <summary>Moves the view on by a length, but not beyond its content.</summary>
    public static void Move(ScrollView scrollView, float length, int itemCount, float itemSize, bool useSpring, float springStrength)
    {
        var isVertical = scrollView.Movement == ScrollMovement.Vertical;
        var panel = scrollView.Panel;
        var view = isVertical ? panel.ClipSize.Y : panel.ClipSize.X;
        // Length of all items less the visible length, plus the soft edge at both ends. Ten items
        // of 100 in a view of 400 leave 600, or 620 with a softness of 10.
        var room = itemCount * itemSize - view
            + (panel.Clipping == Clipping.Soft ? 2 * (isVertical ? panel.ClipSoftness.Y : panel.ClipSoftness.X) : 0);
        // Content shorter than the view gives a negative room, which becomes a distance of 0:
        // nothing moves.
        var distance = Math.Max(0, Math.Min(MathF.Abs(length), room));
        // A positive length shifts the content up in a vertical list and to the left in a
        // horizontal one.
        var way = (length > 0 ? 1 : -1) * (isVertical ? Vector3.UnitY : -Vector3.UnitX);
        if (useSpring)
        {
            scrollView.SpringTo(scrollView.Transform.LocalPosition + way * distance, springStrength);
            return;
        }
        // Moves in steps of at most one view: 900 in a view of 400 becomes 400, 400 and 100. The
        // view's length must be above 0, or the distance would never run out.
        for (; distance > 0; distance -= view)
            scrollView.MoveRelative(way * Math.Min(distance, view));
    }

    // Copies.

    public static T GetOrAddComponent<T>(SceneObject node) where T : Component, new() => node.GetOrAddComponent<T>();

    /// <summary>
    /// The parent is set first, because the local values that follow are relative to it. Whatever
    /// pose the template had is dropped, and the name replaces the one the copy came with.
    /// </summary>
    private static T Settle<T>(T copy, Transform parent, string name) where T : Component
    {
        copy.Transform.SetParent(parent, keepWorld: false);
        copy.Transform.LocalPosition = Vector3.Zero;
        copy.Transform.LocalScale = Vector3.One;
        copy.Transform.LocalRotation = Quaternion.Identity;
        copy.Name = name;
        return copy;
    }

    public static T InstanceWithTemplate<T>(T template, Transform parent) where T : Component =>
        Settle(SceneObject.Instantiate(template, parent), parent, template.Name);

    /// <summary>
    /// Without a slash LastIndexOf gives -1, and the added 1 makes the slice start at 0, so the
    /// whole path is the name. "a/b/Card" gives "Card".
    /// </summary>
    private static string LastName(string path) => path[(path.LastIndexOf('/') + 1)..];

    /// <summary>A copy of what is delivered with the application.</summary>
    public static T InstanceWithLoad<T>(string path) where T : Component =>
        SceneObject.Instantiate(ResourceService.Load<T>(path)
            ?? throw new FileNotFoundException($"There is no {typeof(T).Name} '{path}'."));

    /// <summary>
    /// A missing resource gives null here, whereas the overload without a parent throws.
    /// </summary>
    public static T? InstanceWithLoad<T>(string path, Transform parent) where T : Component =>
        ResourceService.Load<T>(path) is T template && template != null
        ? Settle(SceneObject.Instantiate(template, parent), parent, LastName(path)) : null;

    /// <summary>
    /// The parent is tested when loading is done, since it may have gone in the meantime; the
    /// callback then gets null. Without a callback no copy is made at all, because the conditional
    /// call doesn't evaluate its argument either.
    /// </summary>
    public static void InstanceWithLoadAsync<T>(string path, Transform parent, Action<T?>? callback) where T : Component =>
        ResourceService.LoadAsync<T>(path,
            template => callback?.Invoke(template == null || parent == null ? null
                : Settle(SceneObject.Instantiate(template, parent), parent, LastName(path))));

    // Lists.

    public static T PickRandom<T>(IReadOnlyList<T> list) => list[Ran.Next(list.Count)];

    /// <summary>
    /// Shuffles in place and returns the same array, not a copy. Each place swaps with itself or a
    /// later one, so equal seeds and lengths give the same order.
    /// </summary>
    public static T[] ShuffleArray<T>(T[] array, int seed)
    {
        var random = new Random(seed);
        for (var i = 0; i < array.Length - 1; i++)
        {
            var j = random.Next(i, array.Length);
            (array[i], array[j]) = (array[j], array[i]);
        }
        return array;
    }

    /// <summary>The swaps of a shuffle, for callers that carry them out elsewhere.</summary>
    public static Queue<int> Shuffle(int seed, int length)
    {
        // Entry i is the place to swap with place i, drawn just as in ShuffleArray. A length of 5
        // gives four entries, the last of them 3 or 4; lengths of 0 and 1 give an empty queue.
        var random = new Random(seed);
        return new Queue<int>(Enumerable.Range(0, Math.Max(0, length - 1)).Select(i => random.Next(i, length)));
    }

    /// <summary>An item that equals one of the list takes its place.</summary>
    public static void AddRangeUnique<T>(List<T> list, IEnumerable<T>? items, Func<T, T, bool> equals)
    {
        foreach (var item in items ?? [])
        {
            // The search covers items added earlier in this same call, so of equal items the last
            // one wins, at the place of the first.
            var place = list.FindIndex(other => equals(other, item));
            if (place >= 0)
                list[place] = item;
            else
                list.Add(item);
        }
    }

    /// <summary>
    /// Follows base classes only: an interface that a class implements isn't found. Null gives
    /// false.
    /// </summary>
    public static bool Is<T>(Type? type)
    {
        for (; type != null; type = type.BaseType)
            if (type == typeof(T))
                return true;
        return false;
    }

    /// <summary>
    /// The length must lie between 0 and the text's own length; a longer one throws. Two of "stage"
    /// gives "ge".
    /// </summary>
    public static string Right(string text, int length) => text[^length..];

    public static Vector2 RandomPointOnUnitCircle(float radius)
    {
        // An angle in radians within one full turn. The radius is fixed, so the points lie on the
        // rim and not within the circle.
        var angle = Ran.NextSingle() * 2 * MathF.PI;
        return new Vector2(radius * MathF.Cos(angle), radius * MathF.Sin(angle));
    }

    public static Vector3 CoordToPosition(int x, int y, int maxX, int maxY, float tileSize) =>
        new((maxX * 0.5f + 0.5f + x) * tileSize, 0, (-maxY * 0.5f + 0.5f + y) * tileSize);
}
