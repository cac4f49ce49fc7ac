/*
 * Searches a battle for the entities a rule lets its owner target, and narrows them down.
 * FindTargets runs the full path: gather candidates, sort, pull preferred ones to the front, drop
 * those out of reach, cut to the rule's count. FindCandidates and FindBuffTargets gather without
 * sorting or cutting, and share the IsMatch checks. Side and targetability are judged from the
 * Attacker, while sorting and the default position use the Owner. A circle and an obstacle list
 * are reused between searches, so one instance must not run two searches at the same time.
 */
namespace Zorv.Battles;

/// <summary>Picks targets for its owner: all that fit the rule, in the rule's order, within reach.</summary>
public sealed class EntityTargetFinder(BattleEntity owner)
{
    /// <summary>
    /// Toggling both bits swaps the sides and leaves Self and Neutral alone: Enemy 8 becomes
    /// Ally_Except_Self 4, and Ally 6 becomes Self_or_Enemy 10.
    /// </summary>
    private const TargetSideId Swapped = TargetSideId.Ally_Except_Self | TargetSideId.Enemy;

    /// <summary>
    /// Scratch circle that ExcludeTargets moves and resizes to spare an allocation per search; its
    /// values mean nothing between calls.
    /// </summary>
    private readonly Circle reach = new(Vec2.Zero, 0);
    /// <summary>
    /// Scratch list of SortCharacterFirst, emptied at the start of its next call and not at the
    /// end.
    /// </summary>
    private readonly List<BattleEntity> obstacles = [];

    public BattleEntity Owner { get; } = owner;

    public GroupTag OwnerTag => Owner.GroupTag;

    /// <summary>
    /// An item acts for the entity that created it, so allies, enemies and Self are seen from the
    /// creator. An item without a creator stands for itself.
    /// </summary>
    private BattleEntity Attacker => (Owner as BattleItem)?.Creator ?? Owner;

    /// <summary>None when no entity fits; an empty list when one does but not within reach.</summary>
    public List<BattleEntity>? FindTargets(Battle battle, in TargetSearch search) => FindTargets(battle, search, []);

    /// <summary>Fills the caller's list, for callers that ask frame after frame.</summary>
    public List<BattleEntity>? FindTargets(Battle battle, in TargetSearch search, List<BattleEntity> candidates)
    {
        candidates.Clear();
        var rule = search.Candidate;
        // A count of zero ends the search before any gathering, even when ApplyMaxCount is off.
        if (rule.MaxCount == 0 || FindCandidates(battle, rule, search.OnlyVisible, search.SkillSlot, search.CheckConfusion,
            candidates) is null)
            return null;
        // A single candidate needs no order. With neither a sort rule nor IsCharacterFirst, the
        // order of gathering stays.
        if (candidates.Count > 1 && (search.Sort != TargetSortRule.Empty || search.IsCharacterFirst))
        {
            var random = search.Random ?? battle.PseudoRandom;
            // Random order takes this way too, so that obstacles are shuffled behind the
            // characters and not in among them.
            if (search.Sort.OrderBy == TargetSortOrder.Random || search.IsCharacterFirst)
                SortCharacterFirst(random, search.TargetPosition, search.Sort, candidates);
            else
                TargetingService.Reorder(candidates, search.Sort, Owner, search.TargetPosition, random);
        }
        // From here on, each move to the front outranks the one before. Take a, b, c, d, where b
        // is concentrated on, d must be included and c is the taunter, all in reach: the list
        // becomes b, a, c, d, then d, b, a, c, then c, d, b, a. A count of 2 keeps c and d.
        if (search.CheckConcentratedTarget)
            for (var i = 0; i < candidates.Count; i++)
                if (candidates[i] is Character character
                    && character.CharacterGroup.GetConcentratedTarget(Owner, rule.ApplyEntityType, Owner.Position2D,
                        search.SkillSlot) == character)
                {
                    MoveToFront(candidates, character);
                    break;
                }
        // Only an entity that already passed as a candidate can be moved, so MustInclude does not
        // override the rule.
        var isIncluded = search.MustInclude is not null && MoveToFront(candidates, search.MustInclude);
        // Reach comes before the count, so that entities too far away don't use up places. A zero
        // direction stands for the owner's own.
        ExcludeTargets(candidates, search.Range, search.Angle, search.MinRange, search.TargetPosition ?? Owner.Position2D,
            search.Direction is { X: 0, Y: 0 } ? Owner.Direction : search.Direction, reach);
        // Goes back to the front, where it stood before the reach check removed it.
        if (isIncluded && search.KeepMustIncludeOutOfRange && !candidates.Contains(search.MustInclude!))
            candidates.Insert(0, search.MustInclude!);
        // Moves the taunter only if it is still in the list; one that is out of reach changes
        // nothing.
        if (Owner is Character { LastTaunt: BattleEntity taunter })
            MoveToFront(candidates, taunter);
        if (search.ApplyMaxCount && candidates.Count > rule.MaxCount)
            candidates.RemoveRange(rule.MaxCount, candidates.Count - rule.MaxCount);
        return candidates;
    }

    private static bool MoveToFront(List<BattleEntity> entities, BattleEntity entity)
    {
        if (!entities.Remove(entity))
            return false;
        entities.Insert(0, entity);
        return true;
    }

    // Candidates, without order and reach.

    public List<BattleEntity>? FindCandidates(Battle battle, TargetCandidateRule rule, bool selectVisible, SkillSlot skillSlot,
        bool checkConfusion) =>
        FindCandidates(battle, rule, selectVisible, skillSlot, checkConfusion, []);

    /// <summary>
    /// The list must come in empty: the attacker has to land at index 0, the only place where
    /// Question.AddTo looks for a duplicate.
    /// </summary>
    private List<BattleEntity>? FindCandidates(Battle battle, TargetCandidateRule rule, bool selectVisible, SkillSlot skillSlot,
        bool checkConfusion, List<BattleEntity> found)
    {
        if (battle is null)
            return null;
        var side = rule.TargetSide;
        // The rule object stays unchanged; the swapped side travels on in the question.
        if (checkConfusion && Owner.HasStatus(HeroStatus.Confusion))
            side ^= Swapped;
        // Added without IsMatch, so the attacker qualifies whatever its kind, life state or
        // properties.
        if ((side & TargetSideId.Self) != 0)
            found.Add(Attacker);
        if (side == TargetSideId.Self)
            return found;
        var question = new Question(this, battle, rule, side, skillSlot);
        AddSupporters(found, question);
        // Sight takes precedence over the life state. Otherwise a rule with the Dead bit 4 needs
        // the list that isn't limited to the living, while Alive 1 and Dying 2 lack that bit and
        // use the alive list. None reads the wider list too, but IsAliveMatch then lets only the
        // living through.
        var characters = selectVisible ? battle.FindVisibleCharacters(OwnerTag)
            : rule.AliveState == AliveState.None || (rule.AliveState & AliveState.Dead) != 0 ? battle.AllActiveCharacters
                : battle.AllAliveCharacters;
        AddCharacters(found, question, characters, rule.ApplyEntityType);
        AddObstacles(found, question);
        return found.Count > 0 ? found : null;
    }

    public List<BattleEntity>? FindCandidates(Battle battle, TargetCandidateRule rule, bool selectVisible, long range, long angle,
        long minRange, Vec2 center, Vec2 direction, SkillSlot skillSlot)
    {
        // Confusion counts here without the caller asking for it. The exclusion works in place, so
        // the result can be an empty list as well as null.
        var found = FindCandidates(battle, rule, selectVisible, skillSlot, true);
        ExcludeTargets(found, range, angle, minRange, center, direction.Equals(center) ? Owner.Direction : direction);
        return found;
    }

    /// <summary>Confusion and sight play no part for receivers of buffs.</summary>
    public List<BattleEntity>? FindBuffTargets(Battle battle, TargetCandidateRule rule, SkillSlot skillSlot)
    {
        if (rule.TargetSide == TargetSideId.Self)
            return [Attacker];
        var found = new List<BattleEntity>();
        var question = new Question(this, battle, rule, rule.TargetSide, skillSlot);
        var characters = rule.AliveState == AliveState.None || (rule.AliveState & AliveState.Dead) != 0 ? battle.AllActiveCharacters
            : battle.AllAliveCharacters;
        // Characters and TSS go in two passes, which puts plain characters first and TSS last.
        // Nothing sorts this list afterwards, so the order of these calls is the order the caller
        // gets.
        AddCharacters(found, question, characters, rule.ApplyEntityType & TargetEntityType.Character);
        AddSupporters(found, question);
        AddObstacles(found, question);
        AddCharacters(found, question, characters, rule.ApplyEntityType & TargetEntityType.TSS);
        return found.Count > 0 ? found : null;
    }

    private static void AddSupporters(List<BattleEntity> found, in Question question)
    {
        if ((question.Rule.ApplyEntityType & TargetEntityType.Supporter) == 0)
            return;
        // Both camps are asked, whatever the owner's own; the side check in IsMatch sorts out who
        // fits.
        foreach (var supporter in question.Battle.PlayerSupporters)
            question.AddTo(found, supporter);
        foreach (var supporter in question.Battle.EnemySupporters)
            question.AddTo(found, supporter);
    }

    private static void AddCharacters(List<BattleEntity> found, in Question question, IReadOnlyList<Character>? characters,
        TargetEntityType kinds)
    {
        if (characters is null || (kinds & (TargetEntityType.Character | TargetEntityType.TSS)) == 0)
            return;
        // A TSSCharacter answers to its own flag only: with kinds set to Character alone it is
        // skipped, although it sits in the same list.
        for (var i = 0; i < characters.Count; i++)
            if ((kinds & (characters[i] is TSSCharacter ? TargetEntityType.TSS : TargetEntityType.Character)) != 0)
                question.AddTo(found, characters[i]);
    }

    private static void AddObstacles(List<BattleEntity> found, in Question question)
    {
        if ((question.Rule.ApplyEntityType & TargetEntityType.Obstacle) == 0
            || question.Battle.Ground.Stage.CurMapSection is not GroundSection section)
            return;
        // Life state, properties, cover and hit points are not asked of obstacles, only
        // destruction and side.
        foreach (var obstacle in section.Obstacles)
            if (question.Finder.IsMatch(obstacle, question.Side) && !found.Contains(obstacle))
                found.Add(obstacle);
    }

    /// <summary>
    /// Carries what stays the same during one gathering. Side is kept apart from the rule's
    /// TargetSide because confusion may have changed it.
    /// </summary>
    private readonly record struct Question(EntityTargetFinder Finder, Battle Battle, TargetCandidateRule Rule, TargetSideId Side,
        SkillSlot SkillSlot)
    {
        /// <summary>Only the owner itself can come twice.</summary>
        public void AddTo(List<BattleEntity> found, BattleEntity entity)
        {
            if (Finder.IsMatch(Battle, entity, Rule, Side, SkillSlot) && !(found.Count > 0 && found[0] == entity))
                found.Add(entity);
        }
    }

    /// <summary>
    /// Takes the side from the rule, so the owner's confusion has no effect on this check.
    /// </summary>
    public bool IsMatch(Battle battle, BattleEntity target, TargetCandidateRule rule, SkillSlot skillSlot) =>
        IsMatch(battle, target, rule, rule.TargetSide, skillSlot);

    /// <summary>
    /// Property checks are skipped when the rule marked that it has none. Cover concerns characters
    /// only: Covered wants a linked obstacle, NotCovered wants none, and other entities pass.
    /// </summary>
    private bool IsMatch(Battle battle, BattleEntity target, TargetCandidateRule rule, TargetSideId side, SkillSlot skillSlot) =>
        IsAliveMatch(target, rule.AliveState) && IsSideMatch(battle, target, side, skillSlot)
        && (!rule.AsksProperties || ArePropertiesMatch(target, rule))
        && (rule.CoverState == CoverState.None || target is not Character character
            || character.LinkedObstacle is not null == (rule.CoverState == CoverState.Covered))
        && rule.HPRateConstraint.IsMatch(target.HitPointRate);

    /// <summary>
    /// The state can only widen the choice. The living pass under any value, and the Dead and Dying
    /// bits admit entities with that status, so AliveOrDying 3 accepts a dying target but not one
    /// that has only the Dead status.
    /// </summary>
    private static bool IsAliveMatch(BattleEntity target, AliveState state) => target.Alive
        || ((state & AliveState.Dead) != 0 && target.HasStatus(HeroStatus.Dead))
        || ((state & AliveState.Dying) != 0 && target.HasStatus(HeroStatus.Dying));

    private bool IsSideMatch(Battle battle, BattleEntity target, TargetSideId side, SkillSlot skillSlot)
    {
        var attacker = Attacker;
        // Decided before CanBeTargeted, so the attacker can pick itself even when others could not
        // target it.
        if (side == TargetSideId.Self)
            return target == attacker;
        if (!target.CanBeTargeted(attacker, skillSlot))
            return false;
        if (side == TargetSideId.None)
            return true;
        // The mapping sees only group tags and can't tell the attacker from its allies, hence the
        // separate test for the two sides that leave it out. A mapped Enemy 8 against
        // Enemy_or_Neutral 24 gives 8, a match.
        return !(side is TargetSideId.All_Except_Self or TargetSideId.Ally_Except_Self && target == attacker)
            && (battle.TargetSideMapping.GetTargetSide(attacker.GroupTag, target.GroupTag) & side) != 0;
    }

    /// <summary>A target without the property fits every rule about it.</summary>
    private static bool ArePropertiesMatch(BattleEntity target, TargetCandidateRule rule)
    {
        if (rule.AdaptationConstraint != AdaptationConstraint.Empty
            && target.TryGetValueStat(rule.AdaptationConstraint.AdaptationType, out var adaptation)
            && !rule.AdaptationConstraint.IsMatch((TerrainAdaptationStat)adaptation))
            return false;
        // Entities that aren't combatants have only the adaptation check above to pass.
        if (target is not ICombatant combatant)
            return true;
        // A weapon type or school of 0 counts as not having one. The squad type has no such case:
        // a SupportActor is Support and anything else is Main.
        if ((rule.WeaponConstraint != WeaponConstraint.Empty && combatant.WeaponType != 0
            && !rule.WeaponConstraint.IsMatch(combatant.WeaponType))
            || (rule.SchoolConstraint != SchoolConstraint.Empty && combatant.School != 0
                && !rule.SchoolConstraint.IsMatch(combatant.School))
            || (rule.SquadTypeConstraint != SquadTypeConstraint.Empty
                && !rule.SquadTypeConstraint.IsMatch(target is SupportActor ? SquadType.Support : SquadType.Main))
            || (rule.BulletConstraint != BulletConstraint.Empty && combatant.BulletType != BulletType.None
                && !rule.BulletConstraint.IsMatch(combatant.BulletType))
            || !rule.MatchesTags(combatant.TagList))
            return false;
        // Spares the table lookup below when neither tactic constraint is set.
        if (rule.TacticRangeConstraint == TacticRangeConstraint.Empty && rule.TacticRoleConstraint == TacticRoleConstraint.Empty)
            return true;
        // An entity without a character id, or without a row in the table, passes both tactic
        // constraints.
        return combatant.CharacterId <= 0 || !DataManager.Need<CharacterData>().TryGetCharacterData(combatant.CharacterId, out var row)
            || ((rule.TacticRangeConstraint == TacticRangeConstraint.Empty || rule.TacticRangeConstraint.IsMatch(row.TacticRange))
                && (rule.TacticRoleConstraint == TacticRoleConstraint.Empty || rule.TacticRoleConstraint.IsMatch(row.TacticRole)));
    }

    /// <summary>
    /// Also asks whether the rule wants obstacles at all, which AddObstacles checks once before its
    /// loop.
    /// </summary>
    public bool IsMatch(GroundObstacle obstacle, TargetCandidateRule rule) =>
        (rule.ApplyEntityType & TargetEntityType.Obstacle) != 0 && IsMatch(obstacle, rule.TargetSide);

    /// <summary>An obstacle is on the side of the characters that hide behind it.</summary>
    private bool IsMatch(GroundObstacle obstacle, TargetSideId side) =>
        !obstacle.IsDestroyed && (side & (obstacle.IsOccupiedByPlayer(OwnerTag) ? TargetSideId.Ally : TargetSideId.Enemy_or_Neutral)) != 0;

    // Order and reach.

    /// <summary>Characters, then obstacles; other kinds drop out.</summary>
    public List<BattleEntity> SortCharacterFirst(IPseudoRandomService random, Vec2? position, TargetSortRule sortRule,
        List<BattleEntity> candidates)
    {
        // Characters are packed to the front in place; count never passes i, so no unread entry is
        // overwritten. From o1, c1, s1, c2 the first two places become c1, c2, the rest is cut
        // off, and o1 is appended at the end.
        var count = 0;
        obstacles.Clear();
        for (var i = 0; i < candidates.Count; i++)
            if (candidates[i].EntityId.EntityType == BattleEntityType.Character)
                candidates[count++] = candidates[i];
            else if (candidates[i].EntityId.EntityType == BattleEntityType.Obstacle)
                obstacles.Add(candidates[i]);
        candidates.RemoveRange(count, candidates.Count - count);
        // Two separate sorts keep an obstacle from ranking ahead of a character. Both are handed
        // the same random source, so swapping the calls could change a random outcome.
        TargetingService.Reorder(candidates, sortRule, Owner, position, random);
        TargetingService.Reorder(obstacles, sortRule, Owner, position, random);
        candidates.AddRange(obstacles);
        return candidates;
    }

    /// <summary>Ranges in centimetres, angles in degrees.</summary>
    public static void ExcludeTargets(List<BattleEntity>? targets, long range, long angle, long minRange, Vec2 position, Vec2 direction) =>
        ExcludeTargets(targets, range, angle, minRange, position, direction, null);

    /// <summary>`reach` serves the searches without angle and least range, which are most.</summary>
    private static void ExcludeTargets(List<BattleEntity>? targets, long range, long angle, long minRange, Vec2 position, Vec2 direction,
        Circle? reach)
    {
        if (targets is not { Count: > 0 } || IsUnlimited(range, angle, minRange))
            return;
        Shape shape;
        // The same case in which CreateTargetFilterShape would build a Circle; the two conditions
        // have to stay in step.
        if (reach is not null && minRange < 1 && angle % 360 == 0)
        {
            reach.Center = position;
            reach.Radius = MathHelper.ToMeter(range);
            shape = reach;
        }
        else
        {
            shape = CreateTargetFilterShape(range, angle, minRange, position, direction);
        }
        // Walks backwards so that a removal doesn't shift entries still to be visited. The order
        // of the rest is kept.
        for (var i = targets.Count - 1; i >= 0; i--)
            if (!targets[i].Body.Collision.Collide(shape))
                targets.RemoveAt(i);
    }

    /// <summary>
    /// Unlike ExcludeTargets this leaves the given list unchanged. Without limits it returns that
    /// very list, otherwise a new one, so a caller that edits the result may be editing its input.
    /// </summary>
    public static List<BattleEntity>? IncludeTargets(List<BattleEntity>? targets, long range, long angle, long minRange, Vec2 position,
        Vec2 direction)
    {
        if (targets is not { Count: > 0 })
            return null;
        if (IsUnlimited(range, angle, minRange))
            return targets;
        var shape = CreateTargetFilterShape(range, angle, minRange, position, direction);
        return targets.FindAll(target => target.Body.Collision.Collide(shape));
    }

    /// <summary>
    /// All three must hold: no least range, a full turn such as 0 or 360, and a range of
    /// long.MaxValue. The callers then skip the collision tests.
    /// </summary>
    private static bool IsUnlimited(long range, long angle, long minRange) => minRange == 0 && angle % 360 == 0 && range == long.MaxValue;

    public static List<BattleEntity> FilterTargets(List<BattleEntity> targets, Body2D body) =>
        targets.FindAll(target => target.Body.IsCollide(body));

    /// <summary>
    /// An angle of 0 means the full circle, not an empty sector. Range 500 with angle 60 and least
    /// range 0 gives a Fan, angle 0 or 360 gives a Circle, and a least range of 1 or more gives a
    /// Donut whatever the angle.
    /// </summary>
    public static Shape CreateTargetFilterShape(long range, long angle, long minRange, Vec2 center, Vec2 direction)
    {
        var radius = MathHelper.ToMeter(range);
        if (minRange >= 1)
            return new Donut(center, direction, radius, MathHelper.ToMeter(minRange), angle == 0 ? 360 : (int)angle);
        return angle % 360 == 0 ? new Circle(center, radius) : new Fan(center, direction, radius, (int)angle);
    }
}
