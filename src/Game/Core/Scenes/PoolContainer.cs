using System.Collections;

namespace Zorv.Core;

/// <summary>A pool for each key, whose template lies at the container's path followed by the key. All rest below one object.</summary>
public sealed class PoolContainer<TKey, T>(string resourcePath, Transform parent) where TKey : notnull where T : Component
{
    private readonly Dictionary<TKey, ComponentPool<T>> pools = [];

    /// <summary>A key without a template never calls back, and doesn't wait either.</summary>
    public IEnumerator GetObject(TKey key, Action<T> callback)
    {
        if (!pools.ContainsKey(key))
            yield return new Answer(done => Load(key, 1, done));
        if (TryGetObject(key, out var copy))
            callback(copy);
    }

    /// <summary>At once, where the key's pool stands already.</summary>
    public bool TryGetObject(TKey key, out T copy)
    {
        copy = null!;
        if (!pools.TryGetValue(key, out var pool) || pool.GetObject() is not T found || found == null)
            return false;
        copy = found;
        copy.SceneObject.SetActive(true);
        return true;
    }

    /// <summary>One whose pool is gone meanwhile goes as well.</summary>
    public void AddObject(TKey key, T? copy)
    {
        if (copy == null)
            return;
        copy.SceneObject.SetActive(false);
        if (pools.TryGetValue(key, out var pool))
            pool.AddObject(copy);
        else
            EngineObject.Destroy(copy.SceneObject);
    }

    public void CreateCache(TKey key, int size)
    {
        if (!pools.ContainsKey(key))
            Load(key, size, null);
    }

    private void Load(TKey key, int size, Action? answered) => ResourceService.LoadAsync<T>(resourcePath + key, template =>
    {
        if (template != null && parent != null && !pools.ContainsKey(key))
        {
            var pool = new ComponentPool<T>();
            pool.Initialize(template, size, parent.SceneObject);
            pools[key] = pool;
        }
        answered?.Invoke();
    });

    /// <summary>Those that are out are left alone.</summary>
    public void ClearAll()
    {
        foreach (var pool in pools.Values)
            pool.Clear(0);
        pools.Clear();
    }

    public void ForceAllDestroyChilds()
    {
        foreach (var pool in pools.Values)
            pool.ForceDestroyChilds();
        pools.Clear();
    }
}
