namespace Zorv.Battles;

/// <summary>
/// A raid shared with others at the same time: their damage, groggy points and debuffs arrive as commands during the fight.
/// </summary>
public sealed class MultiRaidBattle : RaidBattle
{
    private readonly DebuffController debuffController;

    /// <summary>Damage from outside that the current boss has taken already.</summary>
    private long lastSyncDamageSnapshot;

    public MultiRaidBattle(BattleSetting setting) : base(setting)
    {
        debuffController = new DebuffController(setting.LeftTeam!.AccountId, raidSkillActor);
        LogicEffectProcessor.DamageProcessed += LogicEffectProcessor_DamageProcessed;
    }

    public DebuffController DebuffController => debuffController;

    public GroggyController GroggyController => groggyController;

    public long CurrentBossPlayerCumulativeDamage => damageMeter.CurrentBossCumulativeDamage(RaidBossIndex);

    public List<DebuffDescription> PlayerGivenDebuffs => debuffController.PlayerGivenDebuffs;

    protected override void ProcessEntityUpdate()
    {
        base.ProcessEntityUpdate();
        debuffController.Update(this);
    }

    protected override void WriteBossResult() => BattleSummary.RaidSummary?.WriteBossResult(this);

    protected override void EnterRaidBoss(RaidBossCharacter boss)
    {
        debuffController.InitRaidBoss(boss);
        InitDamageMeter();
    }

    public void InitDamageMeter()
    {
        damageMeter.ResetDamage();
        lastSyncDamageSnapshot = 0;
        SetDamageMeter();
    }

    /// <summary>A total that arrives late and is lower must not make the next one hit the boss again for the same damage.</summary>
    protected override long DamageToApply(long outsideDamage)
    {
        var delta = Math.Max(0, outsideDamage - lastSyncDamageSnapshot);
        lastSyncDamageSnapshot += delta;
        return delta;
    }

    public void SyncDamage(IEnumerable<RaidMemberDescription> raidMembers)
    {
        var changed = false;
        foreach (var member in raidMembers)
            changed |= damageMeter.UpdateOtherDamage(member);
        if (changed)
            SetDamageMeter();
    }

    public void SyncDebuff(DebuffDescription description) => debuffController.SyncDebuff(description);

    public void SyncGroggy(long gauge) => groggyController.TotalGroggyPoint = gauge;

    /// <summary>The server knows the total and sends it.</summary>
    protected override void AddGroggy(long gauge) => groggyController.CurrentBossPlayerGroggy += gauge;

    /// <summary>After each upload the player's share begins anew.</summary>
    public void ClearPlayerActivity()
    {
        groggyController.CurrentBossPlayerGroggy = 0;
        debuffController.ClearPlayerDebuffs();
    }

    public bool ContainsMember(long accountId) => damageMeter.Members?.Contains(accountId) ?? false;

    /// <summary>-1 for an account that is not in the raid.</summary>
    public long GetDamage(long accountId) => ContainsMember(accountId) ? damageMeter.Members.GetDamage(accountId) : -1;
}
