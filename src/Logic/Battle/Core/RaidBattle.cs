/*
 * Runs a raid whose bosses appear one after another, with damage and groggy points from outside
 * this battle counting too. A boss that spawns goes through SpawnCharacterByGroundPoint, which
 * closes the one before, moves the index on and lets the subclass enter the new one. Hits come in
 * through LogicEffectProcessor_DamageProcessed, which the subclasses subscribe in their
 * constructors and which feeds the damage meter and the groggy points. SetDamageMeter turns what
 * others have done into a command against the boss. Boss, index and meter have to change together,
 * because damage is looked up by the current index.
 */
namespace Zorv.Battles;

/// <summary>What all raids share: bosses in sequence whose hit points and groggy gauge outlive the battle.</summary>
public abstract class RaidBattle : Battle
{
    private CharacterGroup enemyGroup = null!;
    protected readonly RaidDamageMeter damageMeter;
    protected readonly GroggyController groggyController;
    protected readonly SkillActor raidSkillActor;
    protected Character? raidBoss;

    protected RaidBattle(BattleSetting setting) : base(setting)
    {
        var raid = setting.RaidSetting;
        SecretCode = raid?.SecretCode;
        RaidServerId = raid?.RaidServerId ?? -1;
        RaidBossIndex = raid?.RaidBossIndex ?? 0;
        LastBossIndex = raid?.LastBossIndex ?? 0;
        StartRecording();
        damageMeter = new RaidDamageMeter(raid!.RaidMembers, setting.LeftTeam!.AccountId);
        raidSkillActor = EntityFactory.CreateSkillActor(this, GroupTag.Group01, "", -1);
        groggyController = new GroggyController(raidSkillActor);
    }

    public event EventHandler<DamageUpdatedEventArgs>? DamageUpdated;

    public override CharacterGroup EnemyGroup => enemyGroup;

    public long RaidServerId { get; }

    public int RaidBossIndex { get; private set; }

    public int LastBossIndex { get; }

    public string? SecretCode { get; }

    /// <summary>Only the last boss decides a raid.</summary>
    public override bool IsPlayerWin => RaidBossIndex == LastBossIndex && PlayerHasSurvivor;

    public long CurrentBossPlayerDamage => damageMeter.CurrentBossPlayerDamage;

    public long CurrentBossPlayerGroggy => groggyController.CurrentBossPlayerGroggy;

    public long TotalGroggyPoint => groggyController.TotalGroggyPoint;

    public long MaxGroggyPoint => groggyController.RaidBossMaxGroggyPoint;

    /// <summary>
    /// The total runs on over all activations, and only the remainder shows as progress: 250 points
    /// with a maximum of 100 are two activations and a progress of 50, or half the gauge.
    /// </summary>
    public long GroggyProgressValue => MaxGroggyPoint == 0 ? 0 : TotalGroggyPoint % MaxGroggyPoint;

    public BasisPoint GroggyProgressRate =>
        MaxGroggyPoint == 0 ? BasisPoint.Zero : BasisPoint.FromDouble((double)GroggyProgressValue / MaxGroggyPoint);

    public int GroggyCount => MaxGroggyPoint == 0 ? 0 : (int)(TotalGroggyPoint / MaxGroggyPoint);

    /// <summary>The boss after a fallen one is unhurt: what the last battle left is told of the first one only.</summary>
    internal long NextBossPhase => raidBoss is { Alive: false } ? 0 : Setting.RaidBossInitialPhase;

    public long RaidBossHPRate => raidBoss?.HitPointRate.RawValue ?? 0;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        enemyGroup = InitPlayerAgainstStage(battleSetting);
        AnnounceGroups();
    }

    protected override void ProcessEntityUpdate()
    {
        base.ProcessEntityUpdate();
        groggyController.Update(this);
    }

    public override Character? SpawnCharacterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        var character = base.SpawnCharacterByGroundPoint(setting, isNPC);
        if (character is not RaidBossCharacter boss)
            return character;
        long groggy = 0;
        if (raidBoss is null)
        {
            groggy = Setting.RaidSetting!.GroggyPoint;
        }
        else
        {
            // The result has to be written while the index and raidBoss still name the old boss.
            // Only the first boss takes over groggy points from the setting; later ones start at
            // zero.
            WriteBossResult();
            RaidBossIndex++;
        }
        groggyController.InitRaidBoss(boss, groggy);
        // Must be set before EnterRaidBoss, whose overrides end in damage commands against
        // raidBoss; otherwise the previous boss would be their target.
        raidBoss = boss;
        EnterRaidBoss(boss);
        return boss;
    }

    /// <summary>Closes the result of the boss before the next one.</summary>
    protected abstract void WriteBossResult();

    /// <summary>The new boss takes the damage recorded so far.</summary>
    protected abstract void EnterRaidBoss(RaidBossCharacter boss);

    /// <summary>Damage that the boss has yet to take from outside this battle.</summary>
    protected abstract long DamageToApply(long outsideDamage);

    public void SetDamageMeter()
    {
        if (raidBoss is not null)
        {
            // The player's own hits are in the members' total but have hurt the boss already, so
            // they are taken out: a total of 1,000 with 300 from this fight leaves 700.
            // DamageToApply may remember what it has handed out, so ask it once for each change.
            var delta = DamageToApply(damageMeter.MemberCumulativeDamage(RaidBossIndex) - CurrentBossPlayerDamage);
            if (delta != 0)
                Enqueue(new ApplyTargetDamageCommand(GroupTag.Group01, delta, raidBoss));
        }
        OnDamageUpdated();
    }

    protected void OnDamageUpdated() => DamageUpdated?.Invoke(this, new DamageUpdatedEventArgs(RaidBossIndex, damageMeter.Members));

    public bool IsRaidBoss(EntityId targetId)
    {
        if (raidBoss is null)
            return false;
        if (raidBoss.EntityId == targetId)
            return true;
        // A dummy stands for the characters connected to it, so a hit on one of them counts as a
        // hit on the boss.
        if (raidBoss is DummyRaidBossCharacter dummy)
            foreach (var character in dummy.ConnectedCharacters)
                if (character.EntityId == targetId)
                    return true;
        return false;
    }

    public void AddPlayerGroggy(long gauge)
    {
        if (raidBoss is null or DummyRaidBossCharacter || raidBoss.HasStatus(HeroStatus.Groggy)
            || raidBoss.HasStatus(HeroStatus.ImmuneGroggyGaugeAdd))
            return;
        AddGroggy(gauge);
    }

    protected abstract void AddGroggy(long gauge);

    protected void LogicEffectProcessor_DamageProcessed(object? sender, DamageResultEventArgs e)
    {
        if (!IsRaidBoss(e.TargetId))
            return;
        // The enemy group counts as well, and a summoned attacker counts through its summoner. Own
        // damage and the member's record rise together, so the outside share stays the same.
        if (IsMember(e.AttackerId) || IsMember(e.SummonerId))
        {
            damageMeter.UpdatePlayerDamage(RaidBossIndex, e.Damage);
            OnDamageUpdated();
        }
        // Asks only how the hit landed, not whether a member dealt it.
        if (e.HitResult is FontType.DamageWeak or FontType.CriticalWeak)
            AddPlayerGroggy(e.Damage);
    }

    private bool IsMember(EntityId id) => PlayerGroup.Contains(id) || EnemyGroup.Contains(id);
}
