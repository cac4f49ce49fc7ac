/*
 * Flies at the MoveSpeed of an attached character and is destroyed when that character dies on the
 * way. SetCharacterForStat must come before the first move or hit, as both use the character. From
 * then on the StatusAdded handler waits for its death.
 */
namespace Zorv.Battles;

/// <summary>Can be shot down: a character rides on it that carries its speed and hit points.</summary>
public sealed class NonTargetBounceDestructibleProjectile : NonTargetBounceProjectile
{
    private readonly NontargetDestructibleProjectileEntityValue entity;
    private bool isDestroyed;
    private Character characterForStat = null!;

    public NonTargetBounceDestructibleProjectile(EntityId id, int skillId, SkillSlot skillSlot,
        NontargetDestructibleProjectileEntityValue entity, BattleEntity invoker, Vec2 targetPosition, Vec2 initialDirection, int skillLevel,
        IEntitySpawnable? spawnable, long range)
        : base(id, skillId, skillSlot, entity, invoker, initialDirection, skillLevel, spawnable, range) =>
        (this.entity, this.targetPosition) = (entity, targetPosition);

    public void SetCharacterForStat(Character character)
    {
        characterForStat = character;
        character.StatusAdded += CharacterForStat_StatusAdded;
    }

    private void CharacterForStat_StatusAdded(object? sender, StatusAddedEventArgs e)
    {
        var battle = characterForStat.BattleCache;
        // Once past its distance the projectile can't be shot down, so the next status of any kind
        // only ends the watching.
        var isOver = IsExpired(battle);
        if (!isOver && e.Status != HeroStatus.Dead)
            return;
        characterForStat.StatusAdded -= CharacterForStat_StatusAdded;
        if (isOver)
            return;
        isDestroyed = true;
        SpawnSkillEntitySpawner(battle, entity.DestroyedSpawnEntityValue, Body.Position2D);
    }

    protected override void MoveBySpeed(Battle battle)
    {
        // A missing stat gives 0, and the projectile stands still. It is read at each move, so a
        // changed speed acts at once.
        characterForStat.CurrentStat.TryGetValue(StatType.MoveSpeed, out var speed);
        Body.Move(Body.Position2D + MathHelper.ToMeter(speed) * battle.GameTime.EngineSecondPerFrame * Body.Forward);
    }

    public override void Update(Battle battle)
    {
        if (!isDestroyed)
            base.Update(battle);
    }

    protected override void ExpireByHit()
    {
        // A hit ends the projectile within its distance, where a later death of the character
        // would still spawn the destroyed entity.
        characterForStat.StatusAdded -= CharacterForStat_StatusAdded;
        base.ExpireByHit();
    }
}
