namespace Zorv.App;

/// <summary>Leads the player through a mode that spans several screens and requests.</summary>
public interface ITask
{
    /// <summary>Once, right after it was registered.</summary>
    public void Initialize();

    public void Release();
}

/// <summary>The flow controllers: at most one of each class.</summary>
public sealed class TaskManager : MonoSingleton<TaskManager>
{
    private readonly Dictionary<uint, ITask?> table = [];

    private static uint KeyOf<T>() => XXHashService.CalculateHash(typeof(T).Name);

    public T AddTask<T>() where T : class, ITask, new()
    {
        if (table.ContainsKey(KeyOf<T>()))
            return GetTask<T>()!;
        var task = new T();
        // The task may look itself up while it is being set up.
        table[KeyOf<T>()] = task;
        task.Initialize();
        return task;
    }

    public T? GetTask<T>() where T : class, ITask => table.GetValueOrDefault(KeyOf<T>()) is ITask task ? (T)task : null;

    public T GetOrAddTask<T>() where T : class, ITask, new() => GetTask<T>() ?? AddTask<T>();

    public bool HasTask<T>() where T : class, ITask => table.ContainsKey(KeyOf<T>());

    public void RemoveTask<T>() where T : class, ITask
    {
        if (!table.TryGetValue(KeyOf<T>(), out var task))
            return;
        task?.Release();
        table.Remove(KeyOf<T>());
    }

    /// <summary>Registers those that live as long as the game.</summary>
    public void Initialize()
    {
        Clear();
        AddTask<ZorvBattleTask>();
        AddTask<ToastTask>();
        AddTask<TutorialTask>();
        AddTask<CampaignTask>();
        AddTask<ScenarioCampaignTask>();
        AddTask<TBGTask>();
    }

    public void Clear()
    {
        foreach (var task in table.Values)
            task?.Release();
        table.Clear();
    }

    public void OnLogout() => GetTask<ToastTask>()?.Release();
}
