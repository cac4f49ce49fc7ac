namespace Zorv.Network;

public interface IPoolableObject
{
    /// <summary>When it is first made.</summary>
    public void New();

    /// <summary>When it is handed out again.</summary>
    public void Respawn();
}

/// <summary>Reusable objects that all come back at once.</summary>
public sealed class ObjectPool<T> where T : IPoolableObject, new()
{
    private readonly List<T> _pool;
    private int _currentIndex;

    public ObjectPool(int initialCapacity)
    {
        _pool = new List<T>(initialCapacity);
        for (var i = 0; i < initialCapacity; i++)
            Spawn();
        Reset();
    }

    /// <summary>Made so far.</summary>
    public int Count => _pool.Count;

    public T Spawn()
    {
        if (_currentIndex < _pool.Count)
        {
            _pool[_currentIndex].Respawn();
            return _pool[_currentIndex++];
        }
        var made = new T();
        _pool.Add(made);
        made.New();
        _currentIndex++;
        return made;
    }

    public void Reset() => _currentIndex = 0;
}
