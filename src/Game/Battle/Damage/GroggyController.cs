namespace Zorv.Battles;

/// Gathers groggy points on a raid boss, and knocks it out whenever they fill another gauge.
public sealed class GroggyController(SkillActor raidSkillActor)
{
    private const string GroggyEffect = "Test_RaidGroggy";

    private RaidBossCharacter? raidBoss;
    private StatusAddEffectValue? groggyValue;

    /// A whole number of gauges.
    private long lastActivatedGroggyPoint;

    /// What this player has added in this battle.
    public long CurrentBossPlayerGroggy { get; set; }

    public long TotalGroggyPoint { get; set; }

    /// The size of one gauge.
    public long RaidBossMaxGroggyPoint { get; private set; } = 1;

    public long NextGroggyPoint => RaidBossMaxGroggyPoint + lastActivatedGroggyPoint;

    public bool IsGroggyActivated => raidBoss is not null && TotalGroggyPoint != lastActivatedGroggyPoint
        && TotalGroggyPoint - lastActivatedGroggyPoint >= RaidBossMaxGroggyPoint;

    public void AddPlayerGroggy(long groggyPoint) => CurrentBossPlayerGroggy += groggyPoint;

    public void ResetPlayerGroggy() => CurrentBossPlayerGroggy = 0;

    public void SyncTotalGroggy(long groggyPoint) => TotalGroggyPoint = groggyPoint;

    /// A total in the middle of a gauge activates nothing by itself.
    public void InitRaidBoss(RaidBossCharacter raidBoss, long totalGroggy)
    {
        this.raidBoss = raidBoss;
        (CurrentBossPlayerGroggy, TotalGroggyPoint) = (0, totalGroggy);
        RaidBossMaxGroggyPoint = Math.Max(1, raidBoss.CurrentStat[StatType.GroggyGauge]);
        RememberActivation();
        if (LogicEffectDataRepository.Instance.Find((GroggyEffect, 1)) is StatusAddEffectData data)
            groggyValue = new StatusAddEffectValue(data, BattleService.MilliSecondToLogicFrame(raidBoss.CurrentStat[StatType.GroggyTime]));
    }

    private void RememberActivation() => lastActivatedGroggyPoint = TotalGroggyPoint / RaidBossMaxGroggyPoint * RaidBossMaxGroggyPoint;

    /// A total that has leapt over several gauges activates once.
    public void Update(Battle battle)
    {
        if (!IsGroggyActivated)
            return;
        var source = new EffectSource(raidSkillActor, raidBoss, raidBoss, GroggyEffect, -1, SkillSlot.None, 0, Vec2.Zero, Vec2.Zero, Vec2.Zero, null);
        if (LogicEffectFactory.CreateFromValue(groggyValue, source) is { } effect)
        {
            battle.Push(effect);
            raidBoss!.TriggerEventReceived(ExternalBTTrigger.ApplyGroggy, null);
        }
        RememberActivation();
    }
}
