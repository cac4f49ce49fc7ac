/*
 * Keeps what one side of the battle knows of the ground and of the characters on it. Moving
 * members mark nodes in SightGrids, and a character counts as in sight when its nearest node is
 * marked. Separately, discoveredEnemies holds characters that stay known wherever they go, filled
 * by attacks, by concentrated targets and by RefreshCharactersInSight. Both are emptied when a new
 * section begins, after which the living members mark their surroundings afresh. The table of
 * concentrated targets lists this side's own members, while the knowledge of them goes to the
 * opposite group.
 */
namespace Zorv.Battles;

// The side's fog of war: nodes once seen stay seen until the next section, and attackers betray themselves.
public abstract partial class CharacterGroup
{
    /// <summary>Characters of both sides that the side knows of outside its sight. They leave it only all together.</summary>
    private readonly List<Character> discoveredEnemies = [];
    /// <summary>
    /// Starts at -1, so that the first section with any other id is taken as a change.
    /// </summary>
    private int currentSectionId = -1;

    /// <summary>Indexed by x + y × the grid's width.</summary>
    public bool[] SightGrids { get; private set; }

    /// <summary>The side sees the whole ground, and its grid is neither written nor read.</summary>
    public bool SightRangeMax { get; }

    /// <summary>In centimetres.</summary>
    public OrderedDictionary<Character, long> ConcentratedTargetTable { get; } = [];

    /// <summary>
    /// Builds a new list at each read; code that asks often should fill its own list through the
    /// overload with three parameters.
    /// </summary>
    public List<Character> CharactersInSight => GetCharactersInSight(BattleCache, false);

    public List<Character> CharactersInSightIncludeDead => GetCharactersInSight(BattleCache, true);

    /// <summary>Columns outside, rows inside. The upper edges of the box lie one node nearer than the lower ones.</summary>
    public void RefreshSightGridArray(Character character, GroundGrid grid, bool searchAllOfInnerArea)
    {
        if (SightRangeMax || character.NearestGroundNode is not GroundNode center)
            return;
        var range = character.CurrentStat[StatType.SightRange];
        // From centimetres to nodes: a range of 600 with OnePerGap 2 gives a radius of 12 nodes.
        var radius = Truncate.ToInt32(range * 0.01f * grid.OnePerGap);
        // 12 gives 8. Dividing by 1.5, more than the root of 2, keeps the square of this
        // half-width within the circle: its corner is about 11.3 nodes away.
        var inner = Truncate.ToInt32(radius / 1.5f);
        var meters = MathHelper.ToMeter(range);
        var squared = meters * meters;
        var endX = Math.Min(grid.X, center.X + radius);
        var endY = Math.Min(grid.Y, center.Y + radius);
        for (var x = Math.Max(0, center.X - radius); x < endX; x++)
        {
            var columnInside = Math.Abs(x - center.X) <= inner;
            for (var y = Math.Max(0, center.Y - radius); y < endY; y++)
            {
                var index = x + y * grid.X;
                // Seen nodes are skipped, which saves the distance and means that this method
                // never turns a node dark again.
                if (index >= SightGrids.Length || SightGrids[index])
                    continue;
                var rowInside = Math.Abs(y - center.Y) <= inner;
                if (searchAllOfInnerArea)
                    SightGrids[index] = columnInside || rowInside || GroundNode.DistanceSqr(grid[x, y]!, center) <= squared;
                else if (!(columnInside && rowInside))
                    SightGrids[index] = GroundNode.DistanceSqr(grid[x, y]!, center) <= squared;
            }
        }
    }

    /// <summary>
    /// The node must belong to the battle's ground, because its coordinates index the array
    /// directly.
    /// </summary>
    public bool IsVisibleNode(GroundNode node) => SightRangeMax || SightGrids[node.X + node.Y * BattleCache.Ground.Grid.X];

    public bool IsObstacleInSightOfGroup(GroundObstacle obstacle) => obstacle.NearestGroundNode is GroundNode node && IsVisibleNode(node);

    public void ProcessSectionChanged(int sectionId, bool setConditionCommandOnly)
    {
        if (sectionId == currentSectionId)
            return;
        // Stored before the early return below, so a second call with the same id does nothing,
        // even if the first one only set the condition.
        currentSectionId = sectionId;
        if (setConditionCommandOnly)
            return;
        RefreshFormationBeaconOnSectionChange();
        // The empty grid has to come before the loop, which marks what the living see from where
        // they stand now.
        SightGrids = new bool[SightGrids.Length];
        foreach (var character in AliveCharacters)
            if (character is not ProjectileBoundCharacter)
                RefreshSightGridArray(character, BattleCache.Ground.Grid, true);
        discoveredEnemies.Clear();
        aiGroupIdOfAttackedCharacter.Clear();
        attackedCharacter.Clear();
    }

    public void RefreshFormationBeaconOnSectionChange()
    {
        for (var i = 0; i < FormationBeacons.Count; i++)
            FormationBeacons.GetAt(i).Value.CreateFormationBeaconPathInSection();
    }

    /// <summary>One step needs only the rim of the sight circle.</summary>
    private void Battle_BattleEntityNodeChanged(object? sender, CharacterGroundNodeChangedEventArgs e)
    {
        if (e.Character is null or ProjectileBoundCharacter)
            return;
        if (e.Character.CharacterGroup == this && e.Character.NearestGroundNode is GroundNode node)
        {
            // A step from (3, 3) to (4, 4) needs only the rim, one to (6, 3) the full pass. The
            // casts to long keep the subtraction from overflowing.
            var leap = Math.Abs((long)node.X - e.PreviousX) > 1 || Math.Abs((long)node.Y - e.PreviousY) > 1;
            RefreshSightGridArray(e.Character, BattleCache.Ground.Grid, leap);
        }
        // Raised for the other side's moves as well, since an enemy may have stepped into or out
        // of marked ground.
        SightChanged?.Invoke(this, new SightChangedEventArgs(GroupTag));
    }

    public List<Character> GetCharactersInSight(Battle battle, bool includeDead)
    {
        var characters = new List<Character>();
        GetCharactersInSight(battle, includeDead, characters);
        return characters;
    }

    /// <summary>Fills the caller's list: target searches ask several times a frame.</summary>
    public void GetCharactersInSight(Battle battle, bool includeDead, List<Character> characters)
    {
        characters.Clear();
        // Discovered characters come first and whether alive or not; includeDead only governs
        // those that sight adds after them. AddInSight leaves out the discovered, so nobody is
        // listed twice.
        characters.AddRange(discoveredEnemies);
        AddInSight(battle.PlayerGroup, includeDead, characters);
        AddInSight(battle.EnemyGroup, includeDead, characters);
    }

    private void AddInSight(CharacterGroup group, bool includeDead, List<Character> characters)
    {
        foreach (var character in includeDead ? group.ActiveCharacters : group.AliveCharacters)
            if (IsInSight(character) && !discoveredEnemies.Contains(character))
                characters.Add(character);
    }

    /// <summary>Whether the side may aim at the character.</summary>
    public bool IsInSightOrDiscovered(Character character) =>
        discoveredEnemies.Contains(character) || (character.Alive && IsInSight(character));

    private bool IsInSight(Character character) => character.NearestGroundNode is GroundNode node && IsVisibleNode(node);

    /// <summary>
    /// Turns present sight into lasting knowledge: whoever stands on a marked node now, own members
    /// and fallen ones included, stays known after leaving it.
    /// </summary>
    public void RefreshCharactersInSight(Battle battle)
    {
        Discover(battle.PlayerGroup);
        Discover(battle.EnemyGroup);
    }

    private void Discover(CharacterGroup group)
    {
        foreach (var character in group.ActiveCharacters)
            if (IsInSight(character))
                Discover(character);
    }

    private void Discover(Character character)
    {
        if (!discoveredEnemies.Contains(character))
            discoveredEnemies.Add(character);
    }

    /// <summary>An enemy that hits a member shows himself, and the companions near him.</summary>
    private void LogicEffectProcessor_AttackProcessed(object? sender, AttackEventArgs e)
    {
        if (e.Attacker is not Character attacker || e.Target is not Character target || attacker.GroupTag == GroupTag
            || target.GroupTag != GroupTag)
            return;
        if (!discoveredEnemies.Contains(attacker))
        {
            discoveredEnemies.Add(attacker);
            // Companions are looked for only when the attacker is first discovered. The factor
            // applies to squares, so it stretches the distance by about 1.14: an attacker 10 away
            // from its target betrays companions within 11.4 of itself.
            var distance = GroundNode.DistanceSqr(attacker.NearestGroundNode!, target.NearestGroundNode!);
            if (float.IsNaN(distance))
                return;
            foreach (var companion in attacker.CharacterGroup.ActiveCharacters)
                if (GroundNode.DistanceSqr(companion.NearestGroundNode!, attacker.NearestGroundNode!) < distance * 1.3f)
                    Discover(companion);
        }
        // Add is true only for a member's first hit in the section. An AI group id of 0 is not
        // recorded, so such members do not mark each other as attacked.
        if (attackedCharacter.Add(target) && target.AIGroupId != 0)
            aiGroupIdOfAttackedCharacter.Add(target.AIGroupId);
    }

    // Members that the other side must attack.

    public void SetConcentratedTarget(Character character, long radius)
    {
        // A character already listed keeps its first radius, and the attackers are not told again.
        if (!character.Alive || !ConcentratedTargetTable.TryAdd(character, radius))
            return;
        if (BattleCache.FindOppositeGroup(character.GroupTag) is not CharacterGroup attackers)
            return;
        attackers.RefreshCharactersInSight(BattleCache);
        attackers.Discover(character);
    }

    /// <summary>The last one that fits.</summary>
    public Character? GetConcentratedTarget(BattleEntity owner, TargetEntityType targetEntityType, Vec2 position2D, SkillSlot skillSlot)
    {
        Character? found = null;
        // Going through to the end lets a later entry replace an earlier one. A TSSCharacter needs
        // both flags in targetEntityType, others only Character, and a distance equal to the
        // radius still fits.
        for (var i = 0; i < ConcentratedTargetTable.Count; i++)
        {
            var (character, radius) = ConcentratedTargetTable.GetAt(i);
            var meters = MathHelper.ToMeter(radius);
            if (character.Alive
                && (character is not TSSCharacter || (targetEntityType & TargetEntityType.TSS) != 0)
                && (targetEntityType & TargetEntityType.Character) != 0
                && character.CanBeTargeted(owner, skillSlot)
                && (position2D - character.Position2D).SqrMagnitude <= meters * meters)
                found = character;
        }
        return found;
    }

    public bool IsChangeToConcentratedTargetRequired(BattleEntity owner, Character? toCheck, TargetEntityType targetEntityType,
        Vec2 position2D, SkillSlot skillSlot) =>
        GetConcentratedTarget(owner, targetEntityType, position2D, skillSlot) is Character target && target != toCheck
        && target.CanBeTargeted(owner, skillSlot);

    public void ReleaseConcentratedTarget(Character character)
    {
        if (ConcentratedTargetTable.Remove(character))
            character.RemoveStatus(HeroStatus.ConcentratedTarget);
    }
}
