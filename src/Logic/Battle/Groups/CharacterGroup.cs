/*
 * Holds the members of one side and keeps its lists, skill cards and survivor flag in step with
 * the battle's events. Characters join through InitCharacters or AddCharacter, leave
 * AliveCharacters when dying or dead, and come back to it on revival, while ActiveCharacters keeps
 * them throughout. Cards live in managers shared by members with the same AI group id and tactic
 * type, which subclasses create on demand. Update runs once per frame, in a fixed order: skill
 * actor, supporters, cards, then synchronized skills. Lists that may grow or shrink during such a
 * pass are walked by index or changed only afterwards.
 */
namespace Zorv.Battles;

/// <summary>One side of a battle: its fighters, its supporters from behind, its cards, its formation, and what it sees.</summary>
public abstract partial class CharacterGroup
{
    public const int MaxCharacterCount = 4;

    /// <summary>
    /// The square of NoLength, for comparing squared magnitudes without taking a root.
    /// </summary>
    private const float NoLengthSquared = 9.9999994e-11f;
    private const float NoLength = 1e-5f;

    /// <summary>
    /// Filled by RemoveSupporter and emptied at the end of UpdateSupporter, so the loop there never
    /// loses an entry under its index.
    /// </summary>
    private readonly List<SupportActor> supportersToRemove = [];
    private readonly HashSet<int> aiGroupIdOfAttackedCharacter = [];
    private readonly HashSet<Character> attackedCharacter = [];

    /// <summary>Subscribes here, before the members do: a death reaches the group first.</summary>
    protected CharacterGroup(Battle battle, TeamSetting teamSetting, int groundNodeLength)
    {
        BattleCache = battle;
        SightRangeMax = teamSetting.StatCorrection.SightRangeMax;
        GroupTag = teamSetting.GroupTag;
        TeamId = teamSetting.TeamId;
        RemainTSSCount = teamSetting.RemainTSSCount;
        StatCorrection = teamSetting.StatCorrection;
        HandCount = teamSetting.HandCount;
        SupportActionUniqueName = teamSetting.TSSSkillGroupId;
        // All nodes start dark; the length has to match the ground's node count, because nodes are
        // looked up by x + y × width.
        SightGrids = new bool[groundNodeLength];
        battle.BattleEntityNodeChanged += Battle_BattleEntityNodeChanged;
        // Dying and death share one handler, which tells them apart by the character's status.
        battle.CharacterDied += Battle_HeroDeadOrDying;
        battle.CharacterDying += Battle_HeroDeadOrDying;
        battle.CharacterRevived += Battle_HeroRevived;
        battle.LogicEffectProcessor.AttackProcessed += LogicEffectProcessor_AttackProcessed;
    }

    public event EventHandler<SightChangedEventArgs>? SightChanged;

    public GroupTag GroupTag { get; }

    public long TeamId { get; }

    public string? SupportActionUniqueName { get; }

    /// <summary>All that joined, in that order; the dead stay.</summary>
    public List<Character> ActiveCharacters { get; } = [];

    /// <summary>
    /// Not always in joining order: a revived character is appended at the end.
    /// </summary>
    public List<Character> AliveCharacters { get; } = [];

    public List<SupportActor> Supporters { get; } = [];

    /// <summary>Whether a member that counts is left: no summon, no bound character, no non-player character.</summary>
    public bool HasSurvivor { get; private set; } = true;

    public BattleEntity? Leader { get; private set; }

    public OrderedDictionary<(FormationLine Line, int LineIndex), GroundFormationBeacon> FormationBeacons { get; } = [];

    public StatCorrection StatCorrection { get; }

    public int RemainTSSCount { get; set; }

    public int HandCount { get; }

    public bool IgnoreSkillCardShuffle { get; set; }

    public OrderedDictionary<(int AIGroupId, TacticEntityType Type), SkillCardManager> SkillCardManagerTable { get; } = [];

    public List<BlockedArea> BlockedAreas { get; } = [];

    public int GroupId { get; set; }

    public SkillActor? SkillActor { get; private set; }

    public Battle BattleCache { get; }

    public List<TemporaryCanUseSkillArea> TemporaryCanUseSkillAreas { get; } = [];

    public bool SkipUntargetableTargetCheckInMove { get; set; }

    public SyncUseSkillManager SyncUseSkillManager { get; } = new();

    public abstract bool CanUseAutoSkill();

    protected abstract SkillCardManager CreateSkillCardManager(Character character);

    protected abstract SkillCardManager CreateSkillCardManager(SupportActor supporter);

    // Members.

    public void InitCharacters(IEnumerable<Character> characters)
    {
        // The old members must be let go before the list is cleared, or their status events would
        // still reach this group.
        foreach (var character in ActiveCharacters)
            character.StatusAdded -= Character_StatusDeadOrDying;
        ActiveCharacters.Clear();
        AliveCharacters.Clear();
        // The argument is read only after both lists are cleared, so it must not be
        // ActiveCharacters itself or a lazy query over it.
        ActiveCharacters.AddRange(characters);
        AliveCharacters.AddRange(ActiveCharacters);
        BattleCache.RegisterActiveCharacter(ActiveCharacters);
        if (AliveCharacters.Count > 0)
            HasSurvivor = true;
        // Unlike AddCharacter, this deals no cards and sets no positions.
        foreach (var character in ActiveCharacters)
        {
            character.StatusAdded += Character_StatusDeadOrDying;
            character.ApplyStatCorrection(StatCorrection);
            character.ApplySkillRangeCorrection(StatCorrection);
            character.SetCharacterGroup(this);
        }
    }

    /// <summary>
    /// Without a grid the character joins the lists and gets its cards, but is given no place and
    /// marks no sight.
    /// </summary>
    public void AddCharacter(Character character, GroundGrid? grid, Vec2 position, bool checkNodeAvailable)
    {
        AddCardsOf(character);
        character.ApplyStatCorrection(StatCorrection);
        character.ApplySkillRangeCorrection(StatCorrection);
        character.SetCharacterGroup(this);
        ActiveCharacters.Add(character);
        AliveCharacters.Add(character);
        BattleCache.RegisterActiveCharacter(character);
        if (CountsForSurvival(character))
            HasSurvivor = true;
        character.StatusAdded += Character_StatusDeadOrDying;
        if (grid is null)
            return;
        // The first case that fits decides: a TSSCharacter or air unit that is also jumpable gets
        // TSSOnly. Without the check, NotWalkAble is passed whatever the character is.
        var nodeType = !checkNodeAvailable ? GroundNodeType.NotWalkAble
            : character is TSSCharacter || character.IsAirUnit ? GroundNodeType.TSSOnly
            : character.IsJumpable ? GroundNodeType.JumpAble
            : GroundNodeType.WalkAble;
        var node = grid.FindNearestCanStayNode(position, nodeType)!;
        // The node must be set before the sight is refreshed, since that method starts from
        // NearestGroundNode and does nothing without one.
        character.SetNearestGroundNode(node);
        character.SetPosition(node.Position2D);
        RefreshSightGridArray(character, grid, true);
    }

    /// <summary>For a player's retreat from the battle.</summary>
    public void SetHasSurvivorInRetreat(bool hasSurvivor) => HasSurvivor = hasSurvivor;

    private static bool CountsForSurvival(Character character) =>
        character is not (SummonedCharacter or ProjectileBoundCharacter) && !character.IsNPC;

    /// <summary>
    /// Goes on only if exactly one of the statuses Dead and Dying is set; with both or neither it
    /// leaves everything as it is.
    /// </summary>
    private void Battle_HeroDeadOrDying(object? sender, KillEventArgs e)
    {
        if (FindCharacter(e.TargetId) is not Character character
            || character.HasStatus(HeroStatus.Dead) == character.HasStatus(HeroStatus.Dying))
            return;
        AliveCharacters.Remove(character);
        BattleCache.AllAliveCharacters.Remove(character);
        // Harmless when repeated: the removals before it do nothing for a character that is
        // already gone.
        RemoveSkillCardOfCharacter(character);
        if (!CountsForSurvival(character))
            return;
        // Counted afresh over all who joined. Only Dead rules a member out, so a last member who
        // is still dying keeps the flag true until his death is reported. The fall of a summon
        // never gets this far.
        HasSurvivor = false;
        foreach (var member in ActiveCharacters)
            if (CountsForSurvival(member) && !member.HasStatus(HeroStatus.Dead))
                HasSurvivor = true;
    }

    /// <summary>
    /// Takes the character off the living as soon as the status is set. Cards, the battle's own
    /// list and the survivor flag are left to Battle_HeroDeadOrDying, which copes with the
    /// character already being gone.
    /// </summary>
    private void Character_StatusDeadOrDying(object? sender, StatusAddedEventArgs e)
    {
        if (e.Status is HeroStatus.Dying or HeroStatus.Dead && FindCharacter(e.EntityId) is Character character)
            AliveCharacters.Remove(character);
    }

    private void Battle_HeroRevived(object? sender, HeroReviveEventArgs e)
    {
        // The check for a character still listed as alive keeps a repeated event from adding it
        // and its cards twice.
        if (FindCharacter(e.TargetId) is not Character character || AliveCharacters.Contains(character))
            return;
        AliveCharacters.Add(character);
        if (CountsForSurvival(character))
            HasSurvivor = true;
        BattleCache.AllAliveCharacters.Add(character);
        AddCardsOf(character);
    }

    /// <summary>Bosses with a table of their own use theirs by it.</summary>
    private void AddCardsOf(Character character)
    {
        if (character.TacticEntityType != TacticEntityType.Boss && character.ExternalBTExcelsByArgumentByTriggerByPhaseTable is null)
            AddSkillCardToManager(character);
    }

    /// <summary>A supporter wins over a character with the same server id.</summary>
    public void SetLeaderUnit(long serverId)
    {
        // Neither loop stops at a match, so the last one with the id wins; when no one matches,
        // the former leader stays.
        foreach (var character in ActiveCharacters)
            if (character.ServerId == serverId)
                Leader = character;
        foreach (var supporter in Supporters)
            if (supporter.ServerId == serverId)
                Leader = supporter;
    }

    // Supporters, skill actor and cards.

    public virtual void RegisterSkillActor(SkillActor? actor)
    {
        // Null is ignored and does not clear an actor registered earlier.
        if (actor is not null)
            SkillActor = actor;
    }

    public virtual void AddSupporter(Battle battle, SupportActor supportActor)
    {
        // Checked before anything changes, so that a throw here leaves the group as it was.
        battle.AssertRoomFor(supportActor);
        Supporters.Add(supportActor);
        // The passive is initialized before it is enabled, and both happen before the supporter's
        // cards are dealt.
        supportActor.InitPassive(battle);
        supportActor.EnablePassive(battle);
        AddSkillCardToManager(supportActor);
    }

    /// <summary>The supporter is updated once more and leaves after that.</summary>
    public virtual void RemoveSupporter(Battle battle, SupportActor supportActor)
    {
        supportersToRemove.Add(supportActor);
        // The cards go at once, although the supporter itself stays in the list until the next
        // UpdateSupporter.
        RemoveSkillCardOfSupporter(supportActor);
    }

    public SupportActor? FindSupporter(long characterId)
    {
        foreach (var supporter in Supporters)
            if (supporter.CharacterId == characterId)
                return supporter;
        return null;
    }

    public void AddSkillCardToManager(Character character)
    {
        var key = SkillCardService.CreateKeyBySkillCardManager(character.AIGroupId, character.TacticEntityType);
        // The first member with a key has the manager created for him; later ones with the same
        // key join it. Characters and supporters use the same table, so equal keys bring both into
        // one manager.
        if (!SkillCardManagerTable.TryGetValue(key, out var manager))
            SkillCardManagerTable.Add(key, manager = CreateSkillCardManager(character));
        manager.AddCharacter(character);
    }

    public void AddSkillCardToManager(SupportActor supporter)
    {
        var key = SkillCardService.CreateKeyBySkillCardManager(supporter.AIGroupId, supporter.TacticEntityType);
        if (!SkillCardManagerTable.TryGetValue(key, out var manager))
            SkillCardManagerTable.Add(key, manager = CreateSkillCardManager(supporter));
        manager.AddSupporter(supporter);
    }

    public SkillCardManager? GetSkillCardManager(int aiGroupId, TacticEntityType type) =>
        SkillCardManagerTable.TryGetValue(SkillCardService.CreateKeyBySkillCardManager(aiGroupId, type), out var manager) ? manager : null;

    public void RemoveSkillCardOfCharacter(Character character)
    {
        // Each manager is asked, not just the one under the character's key. Managers stay in the
        // table even when this leaves them without cards, so the indexes that Update walks do not
        // shift.
        for (var i = 0; i < SkillCardManagerTable.Count; i++)
            SkillCardManagerTable.GetAt(i).Value.RemoveSkillCard(character);
    }

    public void RemoveSkillCardOfSupporter(SupportActor supporter)
    {
        for (var i = 0; i < SkillCardManagerTable.Count; i++)
            SkillCardManagerTable.GetAt(i).Value.RemoveSkillCard(supporter);
    }

    // One logic frame. A card may call in a support unit with cards of its own, which waits for the next frame.

    public void Update(Battle battle)
    {
        SkillActor?.Update(battle);
        UpdateSupporter(battle);
        // The count is taken once, so a manager added while cards are processed is first reached
        // in the next frame.
        for (int i = 0, count = SkillCardManagerTable.Count; i < count; i++)
            SkillCardManagerTable.GetAt(i).Value.ProcessSkillCard();
        SyncUseSkillManager.Update();
    }

    /// <summary>Supporters stand in the middle of their side and face the other.</summary>
    public void UpdateSupporter(Battle battle)
    {
        if (Supporters.Count == 0)
            return;
        var center = AliveCharacters.Count == 0 ? Vec2.Zero : HeroService.CalcPositionCenter(AliveCharacters);
        // Towards the other side's centre if anyone there is alive: own centre (2, 0) and theirs
        // (8, 0) give (6, 0), which is not normalized here. Otherwise the average direction of the
        // own living members, or Zero without any.
        var facing = battle.FindOppositeGroup(GroupTag) is { AliveCharacters.Count: > 0 } opposite
            ? HeroService.CalcPositionCenter(opposite.AliveCharacters) - center
            : AliveCharacters.Count == 0 ? Vec2.Zero : HeroService.CalcDirectionAverage(AliveCharacters);
        // The count is fixed beforehand: supporters who are called in during an update wait for
        // the next frame, and removals are only queued.
        for (int i = 0, count = Supporters.Count; i < count; i++)
        {
            if (Supporters[i] is not SupportActor supporter)
                continue;
            // A centre at the origin, as when nobody is alive, leaves the supporter where he was.
            if (center.SqrMagnitude >= NoLengthSquared)
                supporter.SetPosition(center);
            var node = battle.Ground.Grid.FindNearestCanStayNode(center, GroundNodeType.TSSOnly);
            // The centre moves onto the node found, so the next supporter in the list is placed
            // there and searches from there.
            if (node is not null)
                center = node.Position2D;
            supporter.SetNearestGroundNode(node!);
            // A supporter whose direction has no length keeps it so; only an existing direction is
            // turned.
            if (supporter.Direction.SqrMagnitude >= NoLengthSquared)
                supporter.Direction = facing;
            supporter.Update(battle);
        }
        foreach (var supporter in supportersToRemove)
            Supporters.Remove(supporter);
        supportersToRemove.Clear();
    }

    public void UpdatePassive(Battle battle)
    {
        // With the count taken beforehand, characters who join during this pass are left for the
        // next one.
        for (int i = 0, count = ActiveCharacters.Count; i < count; i++)
            ActiveCharacters[i].UpdatePassive(battle);
        for (int i = 0, count = Supporters.Count; i < count; i++)
            Supporters[i].UpdatePassive(battle);
    }

    public void InitPassive(Battle battle)
    {
        // Count is read again at each step here, and likewise when passives are enabled or
        // disabled, so a member added meanwhile is reached too. A foreach would throw if the list
        // changed.
        for (var i = 0; i < ActiveCharacters.Count; i++)
            ActiveCharacters[i].InitPassive(battle);
        for (var i = 0; i < Supporters.Count; i++)
            Supporters[i].InitPassive(battle);
    }

    public void EnablePassive(Battle battle)
    {
        for (var i = 0; i < ActiveCharacters.Count; i++)
            ActiveCharacters[i].EnablePassive(battle);
        for (var i = 0; i < Supporters.Count; i++)
            Supporters[i].EnablePassive(battle);
    }

    public void DisablePassive(Battle battle)
    {
        for (var i = 0; i < ActiveCharacters.Count; i++)
            ActiveCharacters[i].DisablePassive(battle);
        for (var i = 0; i < Supporters.Count; i++)
            Supporters[i].DisablePassive(battle);
    }

    // Areas.

    public void AddBlockedArea(BlockedArea area) => BlockedAreas.Add(area);

    public void RemoveBlockedArea(BlockedArea area)
    {
        // The area must be off the list before the beacons are marked, so that a path worked out
        // anew no longer meets it.
        BlockedAreas.Remove(area);
        for (var i = 0; i < FormationBeacons.Count; i++)
            FormationBeacons.GetAt(i).Value.SetDirtyBitToUpdatePath(this, EventArgs.Empty);
    }

    public bool IsInBlockedArea(GroundNode node)
    {
        foreach (var area in BlockedAreas)
            if (area[node])
                return true;
        return false;
    }

    public void AddTemporaryCanUseSkillAreas(TemporaryCanUseSkillArea area)
    {
        // Initialized before it joins the list, so that IsInTemporaryCanUseSkillArea never asks an
        // area that is not ready.
        area.Initialize();
        TemporaryCanUseSkillAreas.Add(area);
    }

    public void RemoveTemporaryCanUseSkillAreas(TemporaryCanUseSkillArea area) => TemporaryCanUseSkillAreas.Remove(area);

    /// <summary>Without an area every place will do.</summary>
    public bool IsInTemporaryCanUseSkillArea(Vec2 position)
    {
        foreach (var area in TemporaryCanUseSkillAreas)
            if (area.IsInRange(position))
                return true;
        return TemporaryCanUseSkillAreas.Count == 0;
    }

    /// <summary>
    /// One hit on any member answers true for his whole AI group, until the next section clears the
    /// set.
    /// </summary>
    public bool IsCharacterOfAIGroupIdAttacked(Character character) => aiGroupIdOfAttackedCharacter.Contains(character.AIGroupId);

    /// <summary>
    /// Marks an AI group as attacked without a hit. Unlike the attack handler, it accepts 0 as
    /// well.
    /// </summary>
    public void SetCharacterOfAIGroupIdAttackable(int aiGroupId) => aiGroupIdOfAttackedCharacter.Add(aiGroupId);

    // Questions.

    public Character? FindCharacter(int index) => index >= 0 && index < ActiveCharacters.Count ? ActiveCharacters[index] : null;

    public Character? FindCharacter(EntityId id)
    {
        foreach (var character in ActiveCharacters)
            if (character.EntityId == id)
                return character;
        return null;
    }

    /// <summary>The characters of that id, or the supporters when none fights on the ground.</summary>
    public List<BattleEntity> FindCharacterByCharacterId(long characterId)
    {
        var found = new List<BattleEntity>();
        foreach (var character in ActiveCharacters)
            if (character.CharacterId == characterId)
                found.Add(character);
        if (found.Count == 0)
            foreach (var supporter in Supporters)
                if (supporter.CharacterId == characterId)
                    found.Add(supporter);
        return found;
    }

    /// <summary>
    /// Asks the skill actor first, then characters, then supporters.
    /// </summary>
    public BattleEntity? FindEntity(EntityId id)
    {
        if (SkillActor is SkillActor actor && actor.EntityId == id)
            return actor;
        if (FindCharacter(id) is Character character)
            return character;
        return FindSupporterById(id);
    }

    /// <summary>
    /// Leaves out the skill actor: FindEntity can return an entity for which this is false.
    /// </summary>
    public bool Contains(EntityId entityId) => FindCharacter(entityId) is not null || FindSupporterById(entityId) is not null;

    private SupportActor? FindSupporterById(EntityId id)
    {
        foreach (var supporter in Supporters)
            if (supporter.EntityId == id)
                return supporter;
        return null;
    }

    public void AttachBeacon(Battle battle, Character? character)
    {
        // The indexer replaces a beacon already standing at that line and index, where Add would
        // throw.
        if (character is not null)
            FormationBeacons[(character.Line, character.LineIndex)] = new GroundFormationBeacon(battle, this, character);
    }

    /// <summary>Walked, not looked up: there are a handful, and everybody on the way asks every frame.</summary>
    public GroundFormationBeacon? FindFormationBeacon(Character character)
    {
        // Taken from the character's own group, so the answer does not depend on which group is
        // asked.
        var beacons = character.CharacterGroup.FormationBeacons;
        for (var i = 0; i < beacons.Count; i++)
            if (beacons.GetAt(i) is var ((line, index), beacon) && line == character.Line && index == character.LineIndex)
                return beacon;
        return null;
    }

    /// <summary>After a wipe, where the last one joined fell.</summary>
    public Vec2 Center => ActiveCharacters.Count == 0 ? Vec2.Zero
        : !HasSurvivor ? ActiveCharacters[^1].Position2D
        : AliveCharacters.Count == 0 ? Vec2.Zero
        : HeroService.CalcPositionCenter(AliveCharacters);

    /// <summary>
    /// Up when nobody is alive. Otherwise the average direction at length 1, or Zero when the
    /// directions cancel out, as (1, 0) and (-1, 0) do.
    /// </summary>
    public Vec2 Forward
    {
        get
        {
            if (AliveCharacters.Count == 0)
                return Vec2.Up;
            var average = HeroService.CalcDirectionAverage(AliveCharacters);
            var length = average.Magnitude;
            return length > NoLength ? average / length : Vec2.Zero;
        }
    }

    /// <summary>
    /// Fallen characters and supporters count as well; an empty group gives 0.
    /// </summary>
    public int MaxCharacterLevel
    {
        get
        {
            var level = 0;
            foreach (var character in ActiveCharacters)
                level = Math.Max(level, character.Level);
            foreach (var supporter in Supporters)
                level = Math.Max(level, supporter.Level);
            return level;
        }
    }

    /// <summary>
    /// Sums over all characters who joined, the fallen included, but not over supporters. Types
    /// that cannot be summed add 0 in the loop and are refused by the exception afterwards.
    /// </summary>
    public long GetStat(GroupStatTypes statType)
    {
        long sum = 0;
        foreach (var character in ActiveCharacters)
            sum += statType switch
            {
                GroupStatTypes.MaxHitPoint => character.MaxHitPoint,
                GroupStatTypes.CurrentHitPoint => character.HitPoint,
                GroupStatTypes.PhysicalAttack => unchecked((int)character.CurrentStat[StatType.AttackPower]),
                GroupStatTypes.AliveHeroes => character.Alive ? 1 : 0,
                GroupStatTypes.DeadHeroes => character.Alive ? 0 : 1,
                GroupStatTypes.LevelSum => character.Level,
                _ => 0,
            };
        return statType is GroupStatTypes.None or GroupStatTypes.BestCondition or GroupStatTypes.CardCastCount
            or > GroupStatTypes.CardCastCount
            ? throw new NotSupportedException(statType.ToString())
            : sum;
    }

    /// <summary>
    /// Passing the school twice counts each member once, since the two tests are joined by "or".
    /// Only this overload is capped; the other one returns the full count.
    /// </summary>
    public int GetSchoolCount(School school) => Math.Min(GetSchoolCount(school, school), ConstData.CombatData.MaxGroupBuffLevel);

    public int GetSchoolCount(School school1, School school2)
    {
        var count = 0;
        foreach (var character in ActiveCharacters)
            if (character.School == school1 || character.School == school2)
                count++;
        foreach (var supporter in Supporters)
            if (supporter.School == school1 || supporter.School == school2)
                count++;
        return count;
    }

    /// <summary>The first four places are the starting members'; later ones share those behind them in turn.</summary>
    public int GetNextLineIndex(Battle battle)
    {
        const int reserved = MaxCharacterCount;
        var latecomers = 0;
        foreach (var character in AliveCharacters)
            if (character.IsMobile && character.LineIndex >= reserved)
                latecomers++;
        var places = 0;
        // Only the first formation counts, and in it only places on the Students line.
        if (battle.Ground.Stage.GetGroundFormations(this == battle.PlayerGroup) is { Count: > 0 } formations)
            foreach (var location in formations[0].Locations ?? [])
                if (location.Line == FormationLine.Students)
                    places++;
        // With 6 places 2 are free: the first latecomer gets 4, the second 5, the third 4 again.
        // The number is taken from the living, so a latecomer's fall makes an index come up again
        // sooner. Without a free place the answer is 0.
        var free = places - reserved;
        return free < 1 ? 0 : reserved + latecomers % free;
    }

    /// <summary>Puts a beaten side back into formation and on its feet.</summary>
    public virtual void Revive()
    {
        // A side with anyone left who counts is not touched, not even its fallen members.
        if (HasSurvivor)
            return;
        foreach (var character in ActiveCharacters)
        {
            // Summons, bound characters and those without a beacon or a path stay where they fell.
            // The others go to the last node of the path.
            if (character is SummonedCharacter or ProjectileBoundCharacter
                || FindFormationBeacon(character)?.GetPathToCurPositionInFormationBeacon(false, false) is not { Count: > 0 } path)
                continue;
            character.SetNearestGroundNode(path[^1]);
            character.SetPosition(path[^1].Position2D);
        }
        // Built once and shared by all effects below, as it holds nothing about a single
        // character.
        var value = new ReviveEffectData
        {
            ApplyRate = BasisPoint.Multiplier,
            HPRecoverRate = BasisPoint.Multiplier,
            ResetCoolTime = false
        }.ToLogicEffectValue();
        // Summons get an effect too, though they were not moved. The flag and the list of the
        // living are not changed here: Battle_HeroRevived does that when the battle reports each
        // revival.
        foreach (var character in ActiveCharacters)
        {
            var effect = LogicEffectFactory.CreateFromValue(value,
                new EffectSource(character, character, character, "", 0, SkillSlot.None, 0, Vec2.Zero, Vec2.Zero, Vec2.Zero, null));
            if (effect is not null)
                BattleCache.Push(effect);
        }
    }
}
