namespace Zorv.Presentation;

/// The scene object of a battle: what is fought, and who can be seen fighting it.
public sealed class BattleSceneHandler : Behaviour
{
    public Battle? Battle { get; set; }

    public BattleActorComponent ActorComponent { get; } = new();
}

/// The visible fighters of one battle.
public sealed class BattleActorComponent
{
    private readonly Dictionary<EntityId, CharacterVisual> actorTable = [];

    /// Without those whose object is gone.
    public IEnumerable<CharacterVisual> Actors => actorTable.Values.Where(static actor => actor != null);

    public void AddCharacter(EntityId id, CharacterVisual characterVisual) => actorTable.TryAdd(id, characterVisual);
}

/// Shows one fighter.
public sealed class CharacterVisual : Behaviour
{
    public Character? Character { get; set; }
}
