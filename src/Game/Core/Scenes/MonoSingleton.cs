namespace Zorv.Core;

/// <summary>The base of long-lived services: the one component of its type, found in the scenes or made at the first use.</summary>
public abstract class MonoSingleton<T> : Behaviour where T : MonoSingleton<T>, new()
{
    private static readonly Lock _lock = new();
    private static T? _instance;

    private bool _alive = true;

    /// <summary>Never searches and never makes one.</summary>
    public static bool IsAlive => _instance.Alive() && _instance._alive;

    public static T Instance
    {
        get
        {
            // Asked for hundreds of times a picture: the lock is only for the first time.
            if (_instance is { IsDestroyed: false } known)
                return known;
            lock (_lock)
            {
                if (_instance != null)
                    return _instance;
                _instance = Scenes.Find<T>();
                if (_instance != null)
                    return _instance;
                // Below the first object it lives as long as the game; without one, as long as the scene.
                var first = Scenes.Find<Persistent>();
                var holder = first == null ? new SceneObject(typeof(T).Name) : new SceneObject(typeof(T).Name, first.Transform);
                return _instance = holder.AddComponent<T>();
            }
        }
    }

    public void Release()
    {
        _instance = null;
        Destroy(SceneObject);
    }

    protected override void OnDestroy() => _alive = false;

    protected override void OnQuit() => _alive = false;
}
