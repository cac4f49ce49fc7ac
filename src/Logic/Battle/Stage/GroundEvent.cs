using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>When its conditions are met, its commands run one after another.</summary>
public sealed class GroundEvent
{
    /// <summary>The section of an event that lives for the whole battle.</summary>
    public const int Everywhere = -1;

    public enum OperatorType
    {
        AND = 0,
        OR = 1,
    }

    /// <summary>For the stage's editor.</summary>
    public string? EventName;
    public OperatorType Operator;
    public List<GroundCondition> Conditions = [];
    public List<GroundCommand> Commands = [];

    /// <summary>The event has fired or its section is over, and its conditions have not armed it again.</summary>
    private bool ended;

    [JsonIgnore]
    public Battle Battle { get; private set; } = null!;

    [JsonIgnore]
    public int SectionId { get; private set; }

    public void Initialize(Battle battle, int sectionId)
    {
        Battle = battle;
        ended = false;
        SectionId = sectionId;
        foreach (var command in Commands)
            command.Initialize(this);
        foreach (var condition in Conditions)
            condition.Initialize(this);
        foreach (var condition in Conditions)
            condition.Start();
    }

    public void End()
    {
        ended = true;
        foreach (var condition in Conditions)
            condition.End();
    }

    public void ResetEnd() => ended = false;

    public void OnConditionAchieve(GroundCondition condition)
    {
        if (ended || !Conditions.Contains(condition))
            return;
        if (Operator == OperatorType.AND)
            foreach (var other in Conditions)
                if (!other.Achieve)
                    return;
        CoroutineManager.Instance.StartCoroutine(CoExecute());
    }

    /// <summary>An event that arms itself again can fire while this still runs; both then share the commands.</summary>
    private IEnumerator CoExecute()
    {
        End();
        yield return WaitForPreUpdate.Next;
        foreach (var command in Commands)
        {
            command.Execute(Battle);
            while (command.WaitExecuteEnd && command.Progress)
                yield return WaitForPreUpdate.Next;
        }
    }
}
