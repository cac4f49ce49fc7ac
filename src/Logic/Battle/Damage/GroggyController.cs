namespace Zorv.Battles;

/// <summary>Gathers groggy points on a raid boss, and knocks it out whenever they fill another gauge.</summary>
public sealed class GroggyController(SkillActor raidSkillActor)
{
    private const string GroggyEffect = "Test_RaidGroggy";

    private RaidBossCharacter? raidBoss;
    private StatusAddEffectValue? groggyValue;

    /// <summary>A whole number of gauges.</summary>
    private long lastActivatedGroggyPoint;

    /// <summary>What this player has added in this battle.</summary>
    public long CurrentBossPlayerGroggy { get; set; }

    public long TotalGroggyPoint { get; set; }

    /// <summary>The size of one gauge.</summary>
    public long RaidBossMaxGroggyPoint { get; private set; } = 1;

    public long NextGroggyPoint => RaidBossMaxGroggyPoint + lastActivatedGroggyPoint;

    public bool IsGroggyActivated => raidBoss is not null && TotalGroggyPoint != lastActivatedGroggyPoint
        && TotalGroggyPoint - lastActivatedGroggyPoint >= RaidBossMaxGroggyPoint;

    public void AddPlayerGroggy(long groggyPoint) => CurrentBossPlayerGroggy += groggyPoint;

    public void ResetPlayerGroggy() => CurrentBossPlayerGroggy = 0;

    public void SyncTotalGroggy(long groggyPoint) => TotalGroggyPoint = groggyPoint;

    /// <summary>A total in the middle of a gauge activates nothing by itself.</summary>
    public void InitRaidBoss(RaidBossCharacter raidBoss, long totalGroggy)
    {
        this.raidBoss = raidBoss;
        CurrentBossPlayerGroggy = 0;
        TotalGroggyPoint = totalGroggy;
        RaidBossMaxGroggyPoint = Math.Max(1, raidBoss.CurrentStat[StatType.GroggyGauge]);
        RememberActivation();
        if (LogicEffectDataRepository.Instance.Find((GroggyEffect, 1)) is StatusAddEffectData data)
            groggyValue = new StatusAddEffectValue(data, BattleService.MilliSecondToLogicFrame(raidBoss.CurrentStat[StatType.GroggyTime]));
    }

    private void RememberActivation() => lastActivatedGroggyPoint = TotalGroggyPoint / RaidBossMaxGroggyPoint * RaidBossMaxGroggyPoint;

    /// <summary>A total that has leapt over several gauges activates once.</summary>
    public void Update(Battle battle)
    {
        if (!IsGroggyActivated)
            return;
        var source = new EffectSource(raidSkillActor, raidBoss, raidBoss, GroggyEffect, -1, SkillSlot.None, 0, Vec2.Zero, Vec2.Zero,
            Vec2.Zero, null);
        if (LogicEffectFactory.CreateFromValue(groggyValue, source) is LogicEffect effect)
        {
            battle.Push(effect);
            raidBoss!.TriggerEventReceived(ExternalBTTrigger.ApplyGroggy, null);
        }
        RememberActivation();
    }
}
