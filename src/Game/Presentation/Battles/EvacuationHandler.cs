namespace Zorv.Presentation;

/// <summary>Who of either side is waiting to be fetched.</summary>
public sealed class EvacuationHandler
{
    private readonly List<CharacterVisual> dying = [];

    public void Initialize(Battle? battle) => Clear();

    public void Clear() => dying.Clear();

    public void BeginEvacuation(CharacterVisual visual) => dying.Add(visual);

    public void CheckEvacuationFinished(CharacterVisual visual) => dying.Remove(visual);
}
