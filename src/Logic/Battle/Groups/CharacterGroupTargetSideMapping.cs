/*
 * Keeps one bit mask of allied tags and one of hostile tags per owner tag, and answers side
 * queries by testing the target's bits against them. Entries work one way: making B an enemy of A
 * says nothing about how B sees A. The Character overloads pass both GroupTag values on to the tag
 * versions.
 */
namespace Zorv.Battles;

/// <summary>Tells for two sides whether the second is friend, foe or neither to the first.</summary>
public sealed class CharacterGroupTargetSideMapping
{
    private readonly Dictionary<GroupTag, GroupTag> allyTable = [];
    private readonly Dictionary<GroupTag, GroupTag> enemyTable = [];

    public GroupTag GroupTagForPlayerSideInObstacle { get; set; }

    /// <summary>
    /// A missing owner counts as 0, so the first call stores the tag itself and later ones add
    /// bits: 1 and then 4 give 5.
    /// </summary>
    public void AddAllyGroup(GroupTag owner, GroupTag groupAllyToOwner) =>
        allyTable[owner] = allyTable.GetValueOrDefault(owner) | groupAllyToOwner;

    public void AddEnemyGroup(GroupTag owner, GroupTag groupEnemyToOwner) =>
        enemyTable[owner] = enemyTable.GetValueOrDefault(owner) | groupEnemyToOwner;

    public void SetGroupForPlayerSideInObstacle(GroupTag groupTag) => GroupTagForPlayerSideInObstacle = groupTag;

    public TargetSideId GetTargetSide(GroupTag owner, GroupTag target)
    {
        // A target found in both tables yields Ally | Enemy. Neutral means neither table matched,
        // as with an owner that was never added.
        var side = (IsTargetAlly(owner, target) ? TargetSideId.Ally : TargetSideId.None)
            | (IsTargetEnemy(owner, target) ? TargetSideId.Enemy : TargetSideId.None);
        return side == TargetSideId.None ? TargetSideId.Neutral : side;
    }

    public bool IsTargetEnemy(GroupTag owner, GroupTag target) => (enemyTable.GetValueOrDefault(owner) & target) != 0;

    public bool IsTargetAlly(GroupTag owner, GroupTag target) => (allyTable.GetValueOrDefault(owner) & target) != 0;

    public bool IsTargetNeutral(GroupTag owner, GroupTag target) => !IsTargetEnemy(owner, target) && !IsTargetAlly(owner, target);

    public TargetSideId GetTargetSide(Character owner, Character target) => GetTargetSide(owner.GroupTag, target.GroupTag);

    public bool IsTargetEnemy(Character owner, Character target) => IsTargetEnemy(owner.GroupTag, target.GroupTag);

    public bool IsTargetAlly(Character owner, Character target) => IsTargetAlly(owner.GroupTag, target.GroupTag);

    public bool IsTargetNeutral(Character owner, Character target) => IsTargetNeutral(owner.GroupTag, target.GroupTag);
}
