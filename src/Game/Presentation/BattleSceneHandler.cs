namespace Zorv.Presentation;

public enum BattleSceneState
{
    None,
    Preparing,
    InBattle,
    Ending,
    ShowResult,
    Paused,
    SkillTargetSelect,
    ShowTargetPopup,
    AskContinue,
    ShowUltimate,
    Replicate,
    WaitPeer,
    WaitSyncTurn,
}

/// <summary>The scene object of a battle: what is fought, and who can be seen fighting it.</summary>
public sealed class BattleSceneHandler : Behaviour
{
    public Battle? Battle { get; set; }

    public BattleSceneState BattleState { get; set; }

    public BattleActorComponent ActorComponent { get; } = new();
}

/// <summary>The visible fighters of one battle.</summary>
public sealed class BattleActorComponent
{
    private readonly Dictionary<EntityId, CharacterVisual> actorTable = [];

    /// <summary>Without those whose object is gone.</summary>
    public IEnumerable<CharacterVisual> Actors => actorTable.Values.Where(static actor => actor != null);

    public void AddCharacter(EntityId id, CharacterVisual characterVisual) => actorTable.TryAdd(id, characterVisual);
}

/// <summary>Shows one fighter.</summary>
public sealed class CharacterVisual : Behaviour
{
    public Character? Character { get; set; }

    /// <summary>Where what floats over her hangs.</summary>
    public Transform? Floater { get; set; }

    /// <summary>Where she looks and aims.</summary>
    public Transform? LookTarget { get; set; }

    /// <summary>Her weapon stands on the ground; her hips don't turn it.</summary>
    public bool IsWeaponMounted { get; set; }
}
