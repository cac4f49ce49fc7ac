/*
 * Keeps, for each side of a battle, a list of the figures being carried off and a helicopter that
 * stays while that list has entries. BeginEvacuation lists a figure and calls the helicopter;
 * CheckEvacuationFinished strikes her off and sends it away with the last one. Initialize comes
 * first, since it tags the helicopters and SideOf sorts figures by the battle it stores.
 */
namespace Zorv.Presentation;

/// <summary>
/// The fallen are fetched, not left lying: a helicopter for each side comes with the first of them and leaves after the last.
/// </summary>
public sealed class EvacuationHandler
{
    private const string RopeGroup = "DyingRope";

    private readonly RescueHelicopterController playerHelicopterController = new(), enemyHelicopterController = new();
    private readonly List<CharacterVisual> dyingPlayerCharacters = [], dyingEnemyCharacters = [];
    private Battle? battle;

    public void Initialize(Battle? battle)
    {
        if (battle is null)
            return;
        // Clear also sets the battle to null, so it has to run before the new one is stored.
        Clear();
        this.battle = battle;
        playerHelicopterController.Initialize(battle.PlayerGroup.GroupTag);
        enemyHelicopterController.Initialize(battle.EnemyGroup.GroupTag);
    }

    public void Clear()
    {
        battle = null;
        dyingPlayerCharacters.Clear();
        dyingEnemyCharacters.Clear();
    }

    /// <summary>
    /// A figure whose tag differs from the player group's is counted with the enemy.
    /// </summary>
    private (List<CharacterVisual> Dying, RescueHelicopterController Helicopter) SideOf(CharacterVisual visual) =>
        visual.Character?.GroupTag == battle?.PlayerGroup.GroupTag
        ? (dyingPlayerCharacters, playerHelicopterController)
        : (dyingEnemyCharacters, enemyHelicopterController);

    public void BeginEvacuation(CharacterVisual visual)
    {
        var (dying, helicopter) = SideOf(visual);
        // Listed once however often she is reported, so that a single Remove is enough to empty
        // the list.
        if (!dying.Contains(visual))
            dying.Add(visual);
        helicopter.Appear();
    }

    public void CheckEvacuationFinished(CharacterVisual visual)
    {
        var (dying, helicopter) = SideOf(visual);
        // Remove is false for a figure not listed, so a second report about her changes nothing.
        // With two fallen, the first report leaves one and the helicopter waits; the second leaves
        // none.
        if (dying.Remove(visual) && dying.Count == 0)
            helicopter.Disappear();
    }

    /// <summary>Revived, she needs no helicopter any more.</summary>
    public void ReEnterBattle(CharacterVisual visual) => CheckEvacuationFinished(visual);

    /// <summary>Null when there is no such rope: then she goes without one.</summary>
    public static EvacuationRopeVisual? LoadRopeResource(CharacterVisual characterVisual, long ropeSkinId)
    {
        var row = DataManager.Need<CharacterData>().GetCombatSkinData(RopeGroup, ropeSkinId);
        if (row.IsEmpty || ResourceService.LoadSync<SceneObject>(row.ResourcePath) is not SceneObject template)
            return null;
        var made = SceneObject.Instantiate(template);
        if (made.GetComponent<EvacuationRopeVisual>() is not EvacuationRopeVisual rope)
        {
            // The copy already stands in the scene, so it has to go before null is returned.
            EngineObject.Destroy(made);
            return null;
        }
        rope.SetCharacter(characterVisual);
        // Stays hidden until the rope's own Appear switches it on.
        made.SetActive(false);
        return rope;
    }
}
