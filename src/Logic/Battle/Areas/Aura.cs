/*
 * Runs a circular zone that grants effects to the entities in it for as long as they stay. Update
 * moves and turns the circle, searches for targets once per interval, and counts Elapsed up to
 * Duration. What is granted carries a check that reads the aura's own state, so it lapses when the
 * aura expires or its target gets out of the wider exit circle. Handlers for a matching newer aura
 * or a dead spawn target set Elapsed to Duration and leave it to the next Update to raise Expired.
 * Initialize must run before those handlers can fire.
 */
using SameAuraCheckCondition = Zorv.Battles.LevelAuraEntityData.SameAuraCheckCondition;

namespace Zorv.Battles;

/// <summary>
/// A circle that works on every entity inside, until it leaves or the circle ends. Leaving takes a little more distance than entering.
/// </summary>
public sealed class Aura : Entity, IEquatable<Aura>, IEntityBody
{
    private readonly SkillSlot skillSlot;
    private readonly Vec2 targetPosition;
    /// <summary>
    /// Null until Initialize, so OnExpired has to cope with an aura that ends before that.
    /// </summary>
    private Battle? battle;

    public Aura(EntityId id, BattleEntity invoker, BattleEntity? positionSource, int skillId, SkillSlot skillSlot, int extraCostUsed,
        AuraEntityValue data, Vec2 spawnPosition, Vec2 spawnDirection, Vec2 targetPosition, BattleEntity? targetSource) : base(id)
    {
        Invoker = invoker;
        SkillId = skillId;
        this.skillSlot = skillSlot;
        ExtraCostUsed = extraCostUsed;
        EntityValue = data;
        PositionSource = positionSource;
        TargetSource = targetSource;
        this.targetPosition = targetPosition;
        // An entity given as position source wins over spawnPosition, even when the aura doesn't
        // follow it later.
        var center = positionSource is null ? spawnPosition : positionSource.Position2D;
        Body = new Body2D(new Circle(center, MathHelper.ToMeter(data.Radius))) { Forward = spawnDirection };
        BodyExitCheck = new Body2D(new Circle(center,
            MathHelper.ToMeter(data.Radius + ConstData.CombatData.AuraExitThresholdMargin)))
        { Forward = spawnDirection };
        // Subscribed here and not in Initialize, so an interruption can end the aura from its
        // creation on. Only a Character raises this event.
        if (data.RemoveEntityIfSkillCancel && invoker is Character character)
            character.ActionInterrupted += Invoker_ActionInterrupted;
    }

    /// <summary>Comes without a record.</summary>
    public event EventHandler<AuraEventArgs?>? Expired;
    /// <summary>Comes without a record.</summary>
    public event EventHandler<AuraEventArgs?>? SpawnTargetDied;

    public BattleEntity Invoker { get; }
    public EntityId InvokerId => Invoker?.EntityId ?? EntityId.Invalid;
    public int SkillId { get; }
    public int ExtraCostUsed { get; }
    public AuraEntityValue EntityValue { get; }
    public string SkillEntityName => EntityValue.EntityName;
    public int Duration => EntityValue.Duration;
    public bool AttachSpawnTarget => EntityValue.AttachSpawnTarget;
    public bool RemoveEntityIfAttachSpawnTargetDie => EntityValue.RemoveEntityIfAttachSpawnTargetDie;
    public bool RotateEntityDirectionEveryFrame => EntityValue.RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection => EntityValue.ApplyOffsetRotateEntityDirection;

    public Body2D Body { get; }
    public Body2D BodyExitCheck { get; }
    public Vec2 Position2D => Body.Position2D;
    public Vec2 Forward => Body.Forward;
    /// <summary>Frames since its creation.</summary>
    public int Elapsed { get; private set; }
    /// <summary>
    /// Setting Elapsed to Duration is how the handlers end the aura early. A duration of 0 is
    /// expired from the start: the first Update grants nothing and raises Expired.
    /// </summary>
    public bool IsExpired => Elapsed >= Duration;
    public BattleEntity? PositionSource { get; }
    public BattleEntity? TargetSource { get; }
    /// <summary>The entities inside.</summary>
    public HashSet<BattleEntity> HitBattleEntityList { get; } = [];

    public Body2D GetBody2D() => Body;

    /// <summary>To be called after the battle has told of the new aura, so that it doesn't end itself.</summary>
    public void Initialize(Battle battle)
    {
        this.battle = battle;
        // Without a condition the aura must not listen at all: the handler treats conditions that
        // aren't asked for as met, so any newer aura would end this one.
        if (EntityValue.RemoveEntityIfSameEntitySpawn != SameAuraCheckCondition.None)
            battle.AuraSpawned += Battle_AuraSpawned;
        if (RemoveEntityIfAttachSpawnTargetDie)
            battle.CharacterDied += Battle_CharacterDied;
    }

    /// <summary>
    /// The circle is moved and turned before the hit test, so hits use this frame's place. With a
    /// duration of 10 and an interval of 5, hits fall at Elapsed 0 and 5, and the eleventh call
    /// finds Elapsed at 10 and raises Expired. The interval must not be 0, as it is the divisor.
    /// </summary>
    public void Update(Battle battle)
    {
        if (AttachSpawnTarget && PositionSource is not null)
        {
            Body.Warp(PositionSource.Position2D);
            // Both circles must stay on one center, or entities would enter and leave at different
            // places.
            BodyExitCheck.Warp(PositionSource.Position2D);
        }
        if (RotateEntityDirectionEveryFrame)
            AimAgain(battle);
        if (!IsExpired && Elapsed % EntityValue.Interval == 0)
            ProcessHit(battle);
        if (IsExpired)
            OnExpired();
        else
            Elapsed++;
    }

    private void AimAgain(Battle battle)
    {
        var aim = TargetSource is null ? targetPosition : TargetSource.Position2D;
        if (ApplyOffsetRotateEntityDirection)
        {
            // The pivot isn't stored. It is worked out from the current position and direction, so
            // the body must still stand at its offset when this runs.
            var origin = Body.WithoutOffset(EntityValue.PositionOffset);
            if (!Body.TurnAround(origin, EntityValue.PositionOffset, FindDirection(origin)))
                return;
            BodyExitCheck.Warp(Body.Position2D);
        }
        else
        {
            var direction = FindDirection(Body.Position2D);
            // No direction can be found, for instance, when the aim lies on the center; the old
            // one is then kept.
            if (direction.Equals(Vec2.Zero))
                return;
            Body.Forward = direction;
        }
        BodyExitCheck.Forward = Body.Forward;

        Vec2 FindDirection(Vec2 start) =>
            TransformCalculator.GetSpawnDirection(battle, Invoker, EntityValue.SpawnDirectionType, aim, start,
                EntityValue.SpawnWorldPosition);
    }

    /// <summary>
    /// The finder picks candidates by rule, and IsInside then decides by shape. An entity is tested
    /// once per hit and then gets the abilities in their listed order.
    /// </summary>
    private void ProcessHit(Battle battle)
    {
        var found = Invoker.EntityTargetFinder.FindTargets(battle,
            new TargetSearch(EntityValue.TargetCandidateRule, EntityValue.TargetSortRule)
            {
                TargetPosition = Body.Position2D,
                Direction = Body.Forward,
                SkillSlot = skillSlot,
                CheckConfusion = true,
            });
        if (found is null)
            return;
        foreach (var entity in found)
            if (IsInside(entity))
                foreach (var ability in EntityValue.AreaAbilities)
                    Apply(battle, ability, entity);
    }

    /// <summary>
    /// Entering needs contact with the inner circle, staying only with the outer one. Take radii of
    /// 5 and 6 and an entity as small as a point: at distance 5.5 it counts as inside if it was in
    /// the set before, and as outside if it is just arriving. This keeps entities at the rim from
    /// flickering in and out.
    /// </summary>
    private bool IsInside(BattleEntity entity)
    {
        if (entity.Body.IsCollide(Body))
        {
            HitBattleEntityList.Add(entity);
            return true;
        }
        if (!HitBattleEntityList.Contains(entity))
            return false;
        if (entity.Body.IsCollide(BodyExitCheck))
            return true;
        // Once forgotten, the entity has to touch the inner circle again to count as inside.
        HitBattleEntityList.Remove(entity);
        return false;
    }

    /// <summary>
    /// One-time abilities are checked value by value, so a missing effect is granted again while
    /// the others are left alone. A damage-over-time ability is judged as a whole by its first
    /// effect value, and one without values is attached at each hit. Other kinds of ability do
    /// nothing here.
    /// </summary>
    private void Apply(Battle battle, SkillAbilityValue ability, BattleEntity target)
    {
        if (ability is OneTimeAbilityValue)
        {
            foreach (var value in ability.LogicEffectValues)
                if (!IsGrantedTo(target, value))
                    Apply(battle, ability, value, target);
        }
        else if (ability is DotAbilityValue overTime
            && !(overTime.LogicEffectValues.Count > 0 && IsGrantedTo(target, overTime.LogicEffectValues[0])))
        {
            var dotAbility = new DotAbility(overTime, Invoker, target, target, SkillEntityName, SkillId, EntityValue.DamageDistributeRate,
                Position2D, Position2D, target.Position2D - Position2D, this, skillSlot, ExtraCostUsed);
            dotAbility.SetExpirationCheck(CreateExpirationCheck(target), this);
            target.Attach(battle, dotAbility, overTime.Modifiers);
        }
    }

    private void Apply(Battle battle, SkillAbilityValue ability, LogicEffectValue value, BattleEntity target)
    {
        var effect = LogicEffectFactory.CreateFromValue(value,
            new EffectSource(Invoker, target, target, SkillEntityName, SkillId, skillSlot, ExtraCostUsed, Position2D,
            Position2D, target.Position2D - Position2D, this));
        if (effect is null)
            return;
        // The aura is handed over as owner of the check. SameLogicEffectFromAuraExists looks for
        // such an owner, which keeps the next interval from granting the effect again.
        effect.SetExpirationCheck(CreateExpirationCheck(target), this);
        LogicEffectFactory.PostProcess(battle, effect, new BasisPoint(EntityValue.DamageDistributeRate), ability.Modifiers, BasisPoint.One);
        battle.Push(effect, ability.StartDelay, ability.Modifiers);
    }

    /// <summary>Travels with what the aura grants, and ends it.</summary>
    private Func<bool> CreateExpirationCheck(BattleEntity target) => () => IsExpired || !target.Body.IsCollide(BodyExitCheck);

    private bool IsGrantedTo(BattleEntity target, LogicEffectValue value) =>
        target.HasLogicEffect(effect => SameLogicEffectFromAuraExists(effect, value, skillSlot));

    /// <summary>Whichever aura it came from: the same effect isn't granted twice.</summary>
    public static bool SameLogicEffectFromAuraExists(LogicEffect effect, LogicEffectValue value, SkillSlot skillSlot) =>
        effect.ExpirationCheckOwner is Aura && effect.Channel == value.Channel
        && SkillService.IsSkillTypeEquals(skillSlot, effect.SkillSlot);

    /// <summary>
    /// Ends this aura when a newer one meets the whole set of conditions asked for; a single one
    /// that fails keeps it alive. With SameInvokerTeam and SameSkillId set, an ally's aura of
    /// another skill changes nothing.
    /// </summary>
    private void Battle_AuraSpawned(object? sender, AuraEventArgs e)
    {
        if (e.AuraId == EntityId)
            return;
        var conditions = EntityValue.RemoveEntityIfSameEntitySpawn;
        if ((Asks(SameAuraCheckCondition.SameInvokerEntityId) && e.InvokerId != InvokerId)
            || (Asks(SameAuraCheckCondition.SameInvokerTeam) && FindTeam(e.InvokerId) != FindTeam(InvokerId))
            || (Asks(SameAuraCheckCondition.SameSkillId) && e.SkillId != SkillId)
            || (Asks(SameAuraCheckCondition.SameSkillEntityName) && e.SkillEntityName != SkillEntityName))
            return;
        Elapsed = Duration;

        bool Asks(SameAuraCheckCondition condition) => (conditions & condition) != 0;
        // The battle is set by then, because Initialize stores it before subscribing. Invokers
        // that can't be found get the default tag, so two of them count as one team.
        GroupTag FindTeam(EntityId invokerId) => battle!.FindCharacter(invokerId)?.GroupTag ?? default;
    }

    private void Battle_CharacterDied(object? sender, KillEventArgs e)
    {
        if (!AttachSpawnTarget || PositionSource is null || e.TargetId != PositionSource.EntityId)
            return;
        if (RemoveEntityIfAttachSpawnTargetDie)
            Elapsed = Duration;
        SpawnTargetDied?.Invoke(this, null);
    }

    private void Invoker_ActionInterrupted(object? sender, ActionChangedEventArgs e) => InterruptAura();

    /// <summary>
    /// Ends the aura at once, without waiting for the next Update as the other handlers do.
    /// </summary>
    public void InterruptAura()
    {
        Elapsed = Duration;
        OnExpired();
    }

    /// <summary>
    /// Detaches from the battle and the invoker before telling listeners, so that a finished aura
    /// is neither kept alive nor called by them. Removing a handler that was never added does no
    /// harm.
    /// </summary>
    private void OnExpired()
    {
        if (battle is not null)
        {
            battle.AuraSpawned -= Battle_AuraSpawned;
            battle.CharacterDied -= Battle_CharacterDied;
        }
        if (Invoker is Character character)
            character.ActionInterrupted -= Invoker_ActionInterrupted;
        Expired?.Invoke(this, null);
    }

    /// <summary>
    /// Identity is the entity id alone, and GetHashCode uses the same id, so auras can serve as
    /// keys in sets.
    /// </summary>
    public bool Equals(Aura? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    public override bool Equals(object? obj) => Equals(obj as Aura);

    public override int GetHashCode() => EntityId.GetHashCode();

    public static bool operator ==(Aura? a, Aura? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(Aura? a, Aura? b) => !(a == b);

    public override string ToString() => $"Type: {GetType().Name}/EntityId: {EntityId}";
}
