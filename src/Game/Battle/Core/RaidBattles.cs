/*
 * Runs a battle against a row of raid bosses and joins what happens here with damage and groggy
 * points from elsewhere. Each boss enters through SpawnCharacterByGroundPoint, which closes the
 * boss before it, points the meter and the groggy controller at the new one and calls StartBoss.
 * Hits made here arrive by the DamageProcessed event and fill the meter; outside damage is the
 * members' total less the player's own, and reaches the boss as a queued command. Subclasses
 * decide how much of it is new and where groggy points are counted. RaidBossIndex keys the damage
 * table, so it has to change together with RaidBoss.
 */
namespace Zorv.Battles;

/// A battle with a groggy gauge and a table of everybody's damage.
public interface IRaidBattle
{
    event EventHandler<DamageUpdatedEventArgs>? DamageUpdated;
    void AddPlayerGroggy(long gauge);
}

public sealed class RaidDamageMeter(IEnumerable<RaidMemberDescription> raidMembers, long playerAccountId)
{
    public RaidMemberCollection Members { get; } = new(raidMembers);
    /// On the current boss, in this battle.
    public long CurrentBossPlayerDamage { get; private set; }
    public long CurrentBattlePlayerDamage { get; private set; }

    /// <summary>
    /// Counts a hit in both counters, which start at zero with the battle, and in the member table,
    /// which may already hold damage from the raid's state. The index is that of the boss.
    /// </summary>
    public void UpdatePlayerDamage(int index, long givenDamage)
    {
        CurrentBossPlayerDamage += givenDamage;
        CurrentBattlePlayerDamage += givenDamage;
        Members.AddDamage(playerAccountId, index, givenDamage);
    }

    /// <summary>
    /// The player's own row is skipped, because UpdatePlayerDamage keeps it and an incoming copy
    /// could replace newer hits. The result tells whether the table changed, and is false for the
    /// player's own row.
    /// </summary>
    public bool UpdateOtherDamage(RaidMemberDescription raidMember) => raidMember.AccountId != playerAccountId && Members.Upsert(raidMember);

    /// <summary>
    /// Only the boss counter starts over; the battle counter and the member table run on from boss
    /// to boss.
    /// </summary>
    public void ResetDamage() => CurrentBossPlayerDamage = 0;

    public long TotalCumulativeDamage => Members.TotalDamage;

    public long MemberCumulativeDamage(int index) => Members.GetTotalDamage(index);

    public long PlayerCumulativeDamage => Members.GetDamage(playerAccountId);

    public long CurrentBossCumulativeDamage(int index) => Members.GetDamage(playerAccountId, index);
}

/// What both kinds of raids share: a boss after another, its groggy gauge, and damage done elsewhere.
public abstract class RaidBattle : Battle, IRaidBattle
{
    /// <summary>
    /// Filled by InitGroups and null before that, in spite of its type.
    /// </summary>
    private CharacterGroup enemyGroup = null!;

    protected RaidBattle(BattleSetting setting) : base(setting)
    {
        var raid = setting.RaidSetting ?? throw new ArgumentException("A raid battle needs the raid's state.", nameof(setting));
        (SecretCode, RaidServerId, RaidBossIndex, LastBossIndex) = (raid.SecretCode, raid.RaidServerId, raid.RaidBossIndex, raid.LastBossIndex);
        EventBroker = new BattleEventBroker(this);
        BattleSummary = new BattleSummary(this);
        DamageMeter = new RaidDamageMeter(raid.RaidMembers, setting.LeftTeam!.AccountId);
        // Has to exist before the groggy controller, which uses it as the source of its effects.
        // MultiRaidBattle hands it to its debuff controller too, once this constructor is through.
        RaidSkillActor = EntityFactory.CreateSkillActor(this, GroupTag.Group01, "", -1);
        GroggyController = new GroggyController(RaidSkillActor);
        CommandExecuter = new BattleCommandExecuter();
        CommandQueue = new LocalCommandQueue();
        LogicEffectProcessor.DamageProcessed += LogicEffectProcessor_DamageProcessed;
    }

    public event EventHandler<DamageUpdatedEventArgs>? DamageUpdated;

    public long RaidServerId { get; }
    public int RaidBossIndex { get; private set; }
    public int LastBossIndex { get; }
    public string? SecretCode { get; }
    /// <summary>
    /// Null until the first boss spawns, then the boss that spawned last.
    /// </summary>
    public Character? RaidBoss { get; private set; }
    public GroggyController GroggyController { get; }
    protected RaidDamageMeter DamageMeter { get; }
    protected SkillActor RaidSkillActor { get; }

    public override CharacterGroup EnemyGroup => enemyGroup;
    /// <summary>
    /// True as soon as the last boss is being fought with a survivor left, so it doesn't prove that
    /// this boss is beaten. DecideWinner in SingleRaidBattle also asks for a Clear end.
    /// </summary>
    public override bool IsPlayerWin => RaidBossIndex == LastBossIndex && PlayerHasSurvivor;

    public long CurrentBossPlayerDamage => DamageMeter.CurrentBossPlayerDamage;
    public long CurrentBossPlayerGroggy => GroggyController.CurrentBossPlayerGroggy;
    public long TotalGroggyPoint => GroggyController.TotalGroggyPoint;
    public long MaxGroggyPoint => GroggyController.RaidBossMaxGroggyPoint;
    /// <summary>
    /// The total runs on over full gauges: with 250 points and a gauge of 100, the progress is 50,
    /// the rate is that of one half and the count is 2.
    /// </summary>
    public long GroggyProgressValue => MaxGroggyPoint == 0 ? 0 : TotalGroggyPoint % MaxGroggyPoint;
    public long GroggyProgressRate => MaxGroggyPoint == 0 ? 0 : BasisPoint.FromDouble(GroggyProgressValue / (double)MaxGroggyPoint).RawValue;
    public int GroggyCount => MaxGroggyPoint == 0 ? 0 : (int)(TotalGroggyPoint / MaxGroggyPoint);
    public long RaidBossHPRate => RaidBoss?.HitPointRate.RawValue ?? 0;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        // Both groups must exist before their tags can be mapped to friend and foe, and the notice
        // goes out last so that its receivers find both.
        PlayerGroup = TeamFactory.CreatePlayerGroup(this, battleSetting.LeftTeam!);
        enemyGroup = TeamFactory.CreateEnemyGroup(this, battleSetting.RightTeam!);
        MapFriendOrFoe(PlayerGroup.GroupTag, enemyGroup.GroupTag);
        OnCharacterGroupInitialized();
    }

    protected override void ProcessEntityUpdate()
    {
        base.ProcessEntityUpdate();
        // Comes after the base's update, so points added during it can fill the gauge in the same
        // pass.
        GroggyController.Update(this);
    }

    public override Character? SpawnCharacterByGroundPoint(SpawnCharacterSetting setting, bool isNPC)
    {
        var character = base.SpawnCharacterByGroundPoint(setting, isNPC);
        if (character is not RaidBossCharacter boss)
            return character;
        // Only the first boss takes over saved groggy points. Later ones begin at zero, whatever
        // the boss before had gathered.
        var groggy = 0L;
        if (RaidBoss == null)
        {
            groggy = Setting.RaidSetting!.GroggyPoint;
        }
        else
        {
            // Must come before anything is changed: the result is read from this battle while
            // RaidBoss, the index and the meters still belong to the old boss. The first boss
            // doesn't raise the index, so a raid that resumes at index 1 fights its first boss as
            // 1 and the next as 2.
            WriteBossResult(BattleSummary?.RaidSummary);
            RaidBossIndex++;
        }
        GroggyController.InitRaidBoss(boss, groggy);
        RaidBoss = boss;
        // StartBoss works out the outside damage from the index, the boss and this counter, so all
        // three must be set by now. A counter left over from the old boss would be subtracted from
        // the new one's damage.
        DamageMeter.ResetDamage();
        StartBoss(boss);
        return character;
    }

    protected abstract void WriteBossResult(RaidSummary? summary);

    protected abstract void StartBoss(RaidBossCharacter boss);

    /// The damage of others that this boss has not felt yet.
    protected abstract long TakeOutsideDamage(long outside);

    /// Damage from outside this battle reaches the boss with the next commands.
    protected void SetDamageMeter()
    {
        if (RaidBoss != null)
        {
            // The player's hits in this battle have already hurt the boss, so they are taken off
            // the members' total: of 900 with 300 dealt here, 600 are from outside. What the
            // player did in earlier battles stays in.
            var delta = TakeOutsideDamage(DamageMeter.MemberCumulativeDamage(RaidBossIndex) - CurrentBossPlayerDamage);
            if (delta != 0)
                Enqueue(new ApplyTargetDamageCommand(GroupTag.Group01, delta, RaidBoss));
        }
        // Raised even if no command was queued, since the table itself may have changed.
        OnDamageUpdated();
    }

    protected void OnDamageUpdated() => DamageUpdated?.Invoke(this, new DamageUpdatedEventArgs(RaidBossIndex, DamageMeter.Members));

    /// <summary>
    /// A dummy boss stands for its connected characters, so a hit on one of them counts as a hit on
    /// the boss.
    /// </summary>
    public bool IsRaidBoss(EntityId targetId) => RaidBoss != null && (RaidBoss.EntityId == targetId
        || (RaidBoss is DummyRaidBossCharacter dummy && dummy.ConnectedCharacters.Exists(part => part.EntityId == targetId)));

    private void LogicEffectProcessor_DamageProcessed(object? sender, DamageResultEventArgs args)
    {
        if (!IsRaidBoss(args.TargetId))
            return;
        // Credit goes to the player for a hit by a member of either group, or by something a
        // member summoned. Damage from an actor outside both groups stays out of the meter.
        if (IsMember(args.AttackerId) || (args.SummonerId.IsValid && IsMember(args.SummonerId)))
        {
            DamageMeter.UpdatePlayerDamage(RaidBossIndex, args.Damage);
            OnDamageUpdated();
        }
        // Stands outside the check above: a weak hit on the boss adds its damage as groggy points
        // whoever dealt it.
        if (args.HitResult is FontType.DamageWeak or FontType.CriticalWeak)
            AddPlayerGroggy(args.Damage);

        bool IsMember(EntityId id) => PlayerGroup.Contains(id) || EnemyGroup.Contains(id);
    }

    public void AddPlayerGroggy(long gauge)
    {
        // Points are dropped, not saved up, while there is no boss, for a dummy boss, during a
        // groggy state and under immunity to gauge gain.
        if (RaidBoss != null && RaidBoss is not DummyRaidBossCharacter && !RaidBoss.HasStatus(HeroStatus.Groggy) && !RaidBoss.HasStatus(HeroStatus.ImmuneGroggyGaugeAdd))
            GroggyController.Add(AllowGroggy(gauge), CountsGroggyHere);
    }

    /// <summary>
    /// Lets the whole amount through unless a subclass cuts it. In SingleRaidBattle, with a gauge
    /// of 100, the last activation at 200 and a total of 250, a gain of 80 becomes 50.
    /// </summary>
    protected virtual long AllowGroggy(long gauge) => gauge;

    /// Otherwise the total comes from the server.
    protected abstract bool CountsGroggyHere { get; }
}

public class SingleRaidBattle(BattleSetting setting) : RaidBattle(setting)
{
    public bool IsPractice { get; } = setting.RaidSetting!.IsPractice;
    public long CurrentBattlePlayerDamage => DamageMeter.CurrentBattlePlayerDamage;
    /// <summary>
    /// -1 means that no boss has spawned yet.
    /// </summary>
    public long RaidBossAIPhase => RaidBoss is RaidBossCharacter boss ? boss.AIPhase : -1;
    public List<long>? SubPartsHPs => (RaidBoss as SubPartsRaidBossCharacter)?.PartsHPs;

    protected override bool CountsGroggyHere => true;

    /// <summary>
    /// Both conditions are needed; every other end gives the win to the enemy.
    /// </summary>
    protected override GroupTag DecideWinner(BattleEndType endType) => endType == BattleEndType.Clear && IsPlayerWin ? PlayerGroup.GroupTag : EnemyGroup.GroupTag;

    protected override void WriteBossResult(RaidSummary? summary) => summary?.WriteBossResult(this);

    protected override void StartBoss(RaidBossCharacter boss) => SyncHitPoints();

    /// <summary>
    /// Keeps no record of what was handed out, unlike MultiRaidBattle, so a second call for the
    /// same boss would return the full amount again.
    /// </summary>
    protected override long TakeOutsideDamage(long outside) => Math.Max(0, outside);

    /// Earlier attempts have left their mark, on each part where there are parts.
    public void SyncHitPoints()
    {
        // Saved hit points of the parts are set directly, together with the outside damage.
        // Without parts, or with an empty list, the damage goes through the command queue instead.
        if (RaidBoss is SubPartsRaidBossCharacter boss && Setting.RaidSetting!.SubPartsHPs is { Count: > 0 } parts)
        {
            boss.InitHitPoints(Math.Max(0, DamageMeter.MemberCumulativeDamage(RaidBossIndex) - CurrentBossPlayerDamage), parts);
            OnDamageUpdated();
        }
        else if (RaidBoss != null)
        {
            SetDamageMeter();
        }
    }

    /// The total never passes the next groggy point.
    protected override long AllowGroggy(long gauge) => Math.Min(gauge, GroggyController.NextGroggyPoint - TotalGroggyPoint);
}

public sealed class WorldRaidBattle(BattleSetting setting) : SingleRaidBattle(setting)
{
    public long SeasonId { get; } = setting.RaidSetting!.RaidSeasonId;
    public long GroupId { get; } = setting.RaidSetting!.RaidGroupId;
    public bool IsTicket { get; } = setting.RaidSetting!.IsTicket;
}

/// Several players fight the same boss, each in a battle of their own.
public sealed class MultiRaidBattle : RaidBattle
{
    /// <summary>
    /// Outside damage already handed to the current boss. It only grows until InitDamageMeter sets
    /// it back to zero.
    /// </summary>
    private long lastSyncDamageSnapshot;

    public MultiRaidBattle(BattleSetting setting) : base(setting) => DebuffController = new DebuffController(setting.LeftTeam!.AccountId, RaidSkillActor);

    public DebuffController DebuffController { get; }
    public long CurrentBossPlayerCumulativeDamage => DamageMeter.CurrentBossCumulativeDamage(RaidBossIndex);
    public List<DebuffDescription> PlayerGivenDebuffs => DebuffController.PlayerGivenDebuffs;

    /// <summary>
    /// Totals arrive through SyncGroggy.
    /// </summary>
    protected override bool CountsGroggyHere => false;

    protected override void ProcessEntityUpdate()
    {
        base.ProcessEntityUpdate();
        DebuffController.Update(this);
    }

    protected override void WriteBossResult(RaidSummary? summary) => summary?.WriteBossResult(this);

    protected override void StartBoss(RaidBossCharacter boss)
    {
        DebuffController.InitRaidBoss(boss);
        InitDamageMeter();
    }

    /// <summary>
    /// The snapshot goes back to zero before the meter is set, so the new boss gets all outside
    /// damage recorded for its index. With the old boss's value kept, that much would be missing.
    /// </summary>
    public void InitDamageMeter()
    {
        DamageMeter.ResetDamage();
        lastSyncDamageSnapshot = 0;
        SetDamageMeter();
    }

    /// A late, lower total changes nothing, or the boss would take the same damage twice.
    protected override long TakeOutsideDamage(long outside)
    {
        // Totals of 600, 500 and 750 in turn give 600, 0 and 150, and leave the snapshot at 750.
        var delta = Math.Max(0, outside - lastSyncDamageSnapshot);
        lastSyncDamageSnapshot += delta;
        return delta;
    }

    public void SyncDamage(IEnumerable<RaidMemberDescription> raidMembers)
    {
        var isChanged = false;
        // The operator doesn't short-circuit, so each member is taken over even after a change was
        // found. The meter is then set once for them all, with one command at most.
        foreach (var member in raidMembers)
            isChanged |= DamageMeter.UpdateOtherDamage(member);
        if (isChanged)
            SetDamageMeter();
    }

    public void SyncDebuff(DebuffDescription description) => DebuffController.SyncDebuff(description);

    /// <summary>
    /// Replaces the total and activates nothing here; the controller compares it with the last
    /// activation in its next update.
    /// </summary>
    public void SyncGroggy(long gauge) => GroggyController.TotalGroggyPoint = gauge;

    /// After each upload the player's share starts over.
    public void ClearPlayerActivity()
    {
        // Only the player's share is cleared. The total stays, or the boss's gauge would fall with
        // each upload.
        GroggyController.CurrentBossPlayerGroggy = 0;
        DebuffController.PlayerGivenDebuffs.Clear();
    }

    public bool ContainsMember(long accountId) => DamageMeter.Members.Contains(accountId);

    /// <summary>
    /// -1 tells a stranger from a member who has done no damage yet.
    /// </summary>
    public long GetDamage(long accountId) => ContainsMember(accountId) ? DamageMeter.Members.GetDamage(accountId) : -1;
}
