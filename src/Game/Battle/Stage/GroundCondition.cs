using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// One trigger of a stage event: it watches the battle and reports when it is met.
[WireNamespace("Zorv.Logic.Battles")]
public abstract class GroundCondition
{
    /// Ties the condition to the characters, obstacles and spawn points that carry the same id.
    public string? ConditionID;

    /// It has reported since it was last armed.
    [JsonIgnore]
    public bool Achieve { get; private set; }

    [JsonIgnore]
    protected GroundEvent Event { get; private set; } = null!;

    protected Battle Battle => Event.Battle;

    public abstract void Start();

    public abstract void End();

    public virtual void Initialize(GroundEvent e)
    {
        Event = e;
        Achieve = false;
    }

    protected virtual void OnAchieve()
    {
        Achieve = true;
        Event.OnConditionAchieve(this);
    }

    protected bool IsInSection => Event.SectionId == GroundEvent.Everywhere || Event.SectionId == Battle.Ground.Stage.CurSectionID;

    /// What watches goes on watching, and the event can fire again.
    protected void Rearm()
    {
        Event.ResetEnd();
        Initialize(Event);
    }

    protected bool CarriesId(Entity entity) => entity.ConditionIdList?.Contains(ConditionID!) == true;

    protected bool HasUnspawnedPoint()
    {
        if (Battle.Ground.Stage.CurMapSection is { } section)
            foreach (var point in section.AllEnemySpawnPoints)
                if (!point.Spawned && point.SpawnConditionIdList?.Contains(ConditionID!) == true)
                    return true;
        return false;
    }

    protected static void Run(ref IEnumerator? running, IEnumerator routine)
    {
        Stop(ref running);
        running = routine;
        CoroutineManager.Instance.StartCoroutine(routine);
    }

    protected static void Stop(ref IEnumerator? running)
    {
        CoroutineManager.Instance.StopCoroutine(running);
        running = null;
    }
}

/// Watches through events of the battle. A section that starts again finds it listening at most once.
public abstract class GroundConditionListening : GroundCondition
{
    protected abstract void Listen();

    protected abstract void Unlisten();

    public override void Start()
    {
        Unlisten();
        Listen();
    }

    public override void End() => Unlisten();
}

/// Arms itself again after each firing, up to a number of times.
public abstract class GroundConditionCounting : GroundConditionListening
{
    protected int TriggerCount { get; private set; }

    /// Negative means without limit.
    protected abstract int MaxCount { get; }

    protected void ResetCount() => TriggerCount = 0;

    /// Zero lets it fire once.
    protected bool IsUsedUp => MaxCount >= 1 && TriggerCount >= MaxCount;

    /// Zero never lets it fire.
    protected bool IsSpent => MaxCount >= 0 && TriggerCount >= MaxCount;

    /// The end of its section counts too, and leaves it armed.
    public override void End()
    {
        TriggerCount++;
        if (!IsInSection || MaxCount >= 0 && MaxCount < TriggerCount)
        {
            Unlisten();
            return;
        }
        Rearm();
        OnRearmed();
    }

    protected virtual void OnRearmed()
    {
    }
}
