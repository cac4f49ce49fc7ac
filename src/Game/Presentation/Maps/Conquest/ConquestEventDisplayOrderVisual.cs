namespace Zorv.Presentation;

/// <summary>
/// Something of which a map shows several things in a row. Numbered one after the other, each from the number that the last has left, they never
/// come between each other.
/// </summary>
public abstract class ConquestEventDisplayOrderVisual : Behaviour, IComparable
{
    /// <summary>What has nothing to show comes last.</summary>
    protected const int Last = int.MaxValue;

    public int CompareTo(object? obj) =>
        obj is ConquestEventDisplayOrderVisual other ? GetDisplayOrder().CompareTo(other.GetDisplayOrder()) : throw new NotImplementedException();

    public abstract void SetDisplayOrder(int displayOrder, out int nextOrder);

    public abstract int GetDisplayOrder();
}

/// <summary>One of the map's own events. Its conditions and commands are the holders on this object and below; hidden objects don't count.</summary>
public sealed class ConquestEventVisual : ConquestEventDisplayOrderVisual
{
    public ConquestTileMapEvent conquestEvent = new();
    public ConquestTriggerType TriggerType;
    public bool DisplayOnce;
    public MultipleConditionCheckType MultipleConditionCheckType;

    /// <summary>An empty holder shows nothing.</summary>
    private IEnumerable<ConquestCommand> Commands =>
        GetComponentsInChildren<ConquestCommandVisual>().Select(static holder => holder.GetCommand()).OfType<ConquestCommand>();

    public void Save()
    {
        conquestEvent.EventName = SceneObject.Name;
        conquestEvent.TriggerType = TriggerType;
        conquestEvent.DisplayOnce = DisplayOnce;
        conquestEvent.MultipleConditionCheckType = MultipleConditionCheckType;
        var conditions = GetComponentsInChildren<ConquestConditionVisual>();
        conditions.ForEach(static holder => holder.Save());
        conquestEvent.Conditions.Clear();
        conquestEvent.Conditions.AddRange(conditions.Select(static holder => holder.GetCondition()).OfType<ConquestEventCondition>());
        GetComponentsInChildren<ConquestCommandVisual>().ForEach(static holder => holder.Save());
        conquestEvent.Commands.Clear();
        conquestEvent.Commands.AddRange(Commands);
    }

    public void Load()
    {
        SceneObject.Name = conquestEvent.EventName;
        TriggerType = conquestEvent.TriggerType;
        DisplayOnce = conquestEvent.DisplayOnce;
        MultipleConditionCheckType = conquestEvent.MultipleConditionCheckType;
        GetComponentsInChildren<ConquestConditionVisual>().ForEach(static holder => holder.Load());
        GetComponentsInChildren<ConquestCommandVisual>().ForEach(static holder => holder.Load());
    }

    public override void SetDisplayOrder(int displayOrder, out int nextOrder)
    {
        nextOrder = displayOrder;
        foreach (var command in Commands)
            command.DisplayOrder = nextOrder++;
    }

    public override int GetDisplayOrder() => Commands.Select(static command => command.DisplayOrder).DefaultIfEmpty(Last).Min();
}
