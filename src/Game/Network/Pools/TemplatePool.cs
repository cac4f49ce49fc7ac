/*
 * Hands out copies of one template and takes them back. A request reuses the copy that has rested
 * longest, or creates one when none is left; the copy then moves to the active list, and Despawn
 * moves it back. An item is in one list at a time, and the release methods destroy copies and then
 * drop their items.
 */
using System.Numerics;

namespace Zorv.Network;

/// <summary>The copies of one template: those that are out, and those that rest, oldest first.</summary>
public sealed class TemplatePool(SceneObject template)
{
    private readonly List<PoolableSceneObject> activeList = [];
    private readonly List<PoolableSceneObject> inactiveList = [];

    public int Count => activeList.Count + inactiveList.Count;

    public IEnumerable<SceneObject?> AllSceneObjects => activeList.Concat(inactiveList).Select(static item => item.go);

    /// <summary>
    /// Null is refused first, since an item whose object is gone has a null go and would match it.
    /// </summary>
    public bool Contains(SceneObject? obj) => obj != null && AllSceneObjects.Any(item => item == obj);

    public SceneObject SpawnAndActivate(SceneObjectLifecycle lifeCycle, Vector3 position, Quaternion rotation, Vector3 scale) =>
        Spawn(true, lifeCycle, position, rotation, scale);

    /// <summary>Inactive, but handed out.</summary>
    public SceneObject Prespawn(SceneObjectLifecycle lifeCycle, Vector3 position, Quaternion rotation, Vector3 scale) =>
        Spawn(false, lifeCycle, position, rotation, scale);

    private SceneObject Spawn(bool active, SceneObjectLifecycle lifeCycle, Vector3 position, Quaternion rotation, Vector3 scale)
    {
        var item = TakeResting() ?? PoolableSceneObject.Create(template, lifeCycle);
        item.Spawn(template, position, rotation, scale);
        // Activation comes last, after the components were told and the pose was set.
        item.go!.SetActive(active);
        activeList.Add(item);
        return item.go;
    }

    /// <summary>What was destroyed while it rested is dropped.</summary>
    private PoolableSceneObject? TakeResting()
    {
        while (inactiveList.Count > 0)
        {
            var item = inactiveList[0];
            inactiveList.RemoveAt(0);
            if (item.go != null)
                return item;
        }
        return null;
    }

    public bool Despawn(SceneObject? obj)
    {
        if (obj == null || activeList.Find(item => item.go == obj) is not PoolableSceneObject item)
            return false;
        obj.SetActive(false);
        item.Despawn();
        activeList.Remove(item);
        // Added at the end and taken from the front: if A and then B come back, A goes out first.
        inactiveList.Add(item);
        return true;
    }

    public void ReleaseAll(SceneObjectLifecycle lifeCycle)
    {
        // Despawn runs before Release because the components can only be told while the object
        // exists. The items leave the list after the loop, since removing them inside it would
        // break the enumeration.
        foreach (var item in activeList.Where(item => item.lifeCycle == lifeCycle))
        {
            item.Despawn();
            item.Release();
        }
        activeList.RemoveAll(static item => item.go == null);
        ReleaseInactive(lifeCycle);
    }

    public void ReleaseInactive(SceneObjectLifecycle lifeCycle)
    {
        foreach (var item in inactiveList.Where(item => item.lifeCycle == lifeCycle))
            item.Release();
        inactiveList.RemoveAll(static item => item.go == null);
    }

    /// <summary>
    /// Takes both life cycles, and unlike ReleaseAll does not call Despawned on copies still in
    /// use.
    /// </summary>
    public void Release()
    {
        foreach (var item in activeList.Concat(inactiveList))
            item.Release();
        activeList.Clear();
        inactiveList.Clear();
    }
}
