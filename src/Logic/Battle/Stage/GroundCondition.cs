using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>One trigger of a stage event: it watches the battle and reports when it is met.</summary>
[WireNamespace("Zorv.Logic.Battles")]
public abstract class GroundCondition
{
    /// <summary>Ties the condition to the characters, obstacles and spawn points that carry the same id.</summary>
    public string? ConditionID;

    /// <summary>The condition has reported since it was last armed.</summary>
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

    /// <summary>What watches goes on watching, and the event can fire again.</summary>
    protected void Rearm()
    {
        Event.ResetEnd();
        Initialize(Event);
    }

    protected bool CarriesId(Entity entity) => entity.ConditionIdList?.Contains(ConditionID!) == true;

    protected bool HasUnspawnedPoint()
    {
        if (Battle.Ground.Stage.CurMapSection is GroundSection section)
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

/// <summary>Watches through events of the battle. A section that starts again finds it listening at most once.</summary>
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

/// <summary>Arms itself again after each firing, up to a number of times.</summary>
public abstract class GroundConditionCounting : GroundConditionListening
{
    protected int TriggerCount { get; private set; }

    /// <summary>Negative means without limit.</summary>
    protected abstract int MaxCount { get; }

    protected void ResetCount() => TriggerCount = 0;

    /// <summary>Zero lets it fire once.</summary>
    protected bool IsUsedUp => MaxCount >= 1 && TriggerCount >= MaxCount;

    /// <summary>Zero never lets it fire.</summary>
    protected bool IsSpent => MaxCount >= 0 && TriggerCount >= MaxCount;

    /// <summary>The end of its section counts too, and leaves it armed.</summary>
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
