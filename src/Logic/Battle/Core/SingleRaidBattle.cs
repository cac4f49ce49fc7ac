/*
 * Fights a raid without live input from others: the damage recorded for a boss is taken off it
 * once, when it enters. EnterRaidBoss clears the player's share for the boss, then SyncHitPoints
 * either hands the damage to a boss with parts or leaves it to SetDamageMeter in the base class.
 * The world raid adds only values from its setting.
 */
namespace Zorv.Battles;

/// <summary>A raid fought alone: earlier attempts' damage is taken off the boss when it appears.</summary>
public class SingleRaidBattle : RaidBattle
{
    public SingleRaidBattle(BattleSetting setting) : base(setting)
    {
        IsPractice = setting.RaidSetting!.IsPractice;
        LogicEffectProcessor.DamageProcessed += LogicEffectProcessor_DamageProcessed;
    }

    public bool IsPractice { get; }

    public long CurrentBattlePlayerDamage => damageMeter.CurrentBattlePlayerDamage;

    public long RaidBossAIPhase => raidBoss is RaidBossCharacter boss ? boss.AIPhase : -1;

    public List<long>? SubPartsHPs => (raidBoss as SubPartsRaidBossCharacter)?.PartsHPs;

    /// <summary>
    /// Clearing the stage is not enough: the last boss must have been reached with a survivor on
    /// the player's side, or the enemy wins.
    /// </summary>
    protected override GroupTag DecideWinner(BattleEndType endType) =>
        endType == BattleEndType.Clear && IsPlayerWin ? PlayerGroup.GroupTag : EnemyGroup.GroupTag;

    protected override void WriteBossResult() => BattleSummary.RaidSummary?.WriteBossResult(this);

    protected override void EnterRaidBoss(RaidBossCharacter boss)
    {
        damageMeter.ResetDamage();
        SyncHitPoints();
    }

    public void SyncHitPoints()
    {
        if (raidBoss is null)
            return;
        // Saved parts are set directly together with the damage, so no damage command may follow.
        // The return skips SetDamageMeter, and its event is therefore raised here.
        if (raidBoss is SubPartsRaidBossCharacter boss && Setting.RaidSetting!.SubPartsHPs is { Count: > 0 } parts)
        {
            boss.InitHitPoints(Math.Max(0, damageMeter.MemberCumulativeDamage(RaidBossIndex) - CurrentBossPlayerDamage), parts);
            OnDamageUpdated();
            return;
        }
        SetDamageMeter();
    }

    protected override long DamageToApply(long outsideDamage) => Math.Max(0, outsideDamage);

    /// <summary>The total stops at the next groggy point, so that no activation is skipped.</summary>
    protected override void AddGroggy(long gauge)
    {
        // With the next point at 1,000 and a total of 950, a gauge of 80 adds 50 and the other 30
        // are lost.
        var added = Math.Min(gauge, groggyController.NextGroggyPoint - TotalGroggyPoint);
        groggyController.CurrentBossPlayerGroggy += added;
        groggyController.TotalGroggyPoint += added;
    }
}

/// <summary>A raid of all players against one boss group.</summary>
public sealed class WorldRaidBattle : SingleRaidBattle
{
    public WorldRaidBattle(BattleSetting setting) : base(setting)
    {
        var raid = setting.RaidSetting;
        SeasonId = raid?.RaidSeasonId ?? -1;
        GroupId = raid?.RaidGroupId ?? -1;
        IsTicket = raid?.IsTicket ?? true;
    }

    public long SeasonId { get; }

    public long GroupId { get; }

    public bool IsTicket { get; }
}
