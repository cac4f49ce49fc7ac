namespace Zorv.Battles;

/// <summary>
/// Shares debuffs on the boss between the members of a raid: it reports this player's, and puts the others' on the boss here.
/// </summary>
public sealed class DebuffController(long accountId, SkillActor raidSkillActor)
{
    private const string DebuffEntity = "Raid_Debuff";

    private readonly List<DebuffDescription> receivedDebuffs = [];
    private readonly List<DebuffDescription> playerDebuffs = [];

    /// <summary>The last one of each template, given by any player.</summary>
    private readonly RaidDebuffCollection currentSnapshots = [];
    private RaidBossCharacter? raidBoss;

    public long PlayerAccountId => accountId;

    public bool HasPlayerDebuff => playerDebuffs.Count > 0;

    public List<DebuffDescription> PlayerGivenDebuffs => playerDebuffs;

    public void ClearPlayerDebuffs() => playerDebuffs.Clear();

    public void InitRaidBoss(RaidBossCharacter raidBoss)
    {
        StopFollowing();
        this.raidBoss = raidBoss;
        raidBoss.DebuffAdded += RaidBoss_DebuffAdded;
    }

    private void StopFollowing()
    {
        if (raidBoss is not null)
            raidBoss.DebuffAdded -= RaidBoss_DebuffAdded;
        raidBoss = null;
    }

    public void Clear()
    {
        StopFollowing();
        receivedDebuffs.Clear();
        playerDebuffs.Clear();
        currentSnapshots.Clear();
    }

    /// <summary>Those of the others come by the raid's own actor.</summary>
    private void RaidBoss_DebuffAdded(object? sender, DebuffEventArgs e)
    {
        if (e.InvokerId == raidSkillActor.EntityId)
            return;
        var description = new DebuffDescription(accountId, e.TemplateId, e.GroupId, 1, e.DurationFrame, e.SkillSlot, -1);
        if (currentSnapshots.TryAdd(description))
            playerDebuffs.Add(description);
    }

    /// <summary>The server sends this player's debuffs back too.</summary>
    public void SyncDebuff(DebuffDescription debuff)
    {
        if (currentSnapshots.TryAdd(debuff) && debuff.AccountId != accountId)
            receivedDebuffs.Add(debuff);
    }

    public void Update(Battle battle)
    {
        if (receivedDebuffs.Count == 0)
            return;
        foreach (var debuff in receivedDebuffs)
            if (ToLogicEffect(debuff) is LogicEffect effect)
                battle.Push(effect);
        receivedDebuffs.Clear();
    }

    /// <summary>Only changed stats are shared; they last as long as their own data say.</summary>
    private LogicEffect? ToLogicEffect(DebuffDescription debuff) =>
        LogicEffectDataRepository.Instance.Find((debuff.LogicEffectGroupId, debuff.LogicEffectLevel)) is not StatChangeEffectData data
        ? null
            : LogicEffectFactory.CreateFromValue(new StatChangeEffectValue(data),
                new EffectSource(raidSkillActor, raidBoss, raidBoss, DebuffEntity, -1, debuff.SkillSlot, 0,
                Vec2.Zero, Vec2.Zero, Vec2.Zero, null));
}
