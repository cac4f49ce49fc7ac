/*
 * Hands a raid's saved progress to the next battle: the boss's index, health, groggy points and
 * parts, and the members taking part. One constructor serves raids and the other world raids. Each
 * fills in what identifies its kind, then both use TakeBoss for the shared state.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>The state in which a raid battle finds its boss.</summary>
public class RaidSetting
{
    public bool IsPractice;
    public long RaidServerId;
    public long RaidSeasonId;
    public long RaidGroupId;
    public string? SecretCode;
    public int RaidBossIndex;
    [JsonIgnore] public int LastBossIndex;
    public long RaidBossHP;
    public int RaidBossInitialPhase;
    public long GroggyPoint;
    public List<long>? SubPartsHPs;
    public bool IsTicket;
    public RaidMemberCollection RaidMembers = [];

    public RaidSetting()
    {
    }

    public RaidSetting(RaidDB raid, RaidBattleDB battle, int bossInitialPhase)
    {
        // RaidGroupId stays 0 on this path. The world raid constructor sets it, but leaves
        // RaidServerId at 0 and SecretCode null.
        RaidServerId = raid.ServerId;
        RaidSeasonId = raid.SeasonId;
        SecretCode = raid.SecretCode;
        IsPractice = raid.IsPractice;
        TakeBoss(battle, bossInitialPhase, raid.LastBossIndex);
    }

    public RaidSetting(WorldRaidLocalBossDB boss, bool isPractice, bool isTicket, RaidBattleDB battle, int bossInitialPhase,
        int lastBossIndex)
    {
        RaidSeasonId = boss.SeasonId;
        RaidGroupId = boss.GroupId;
        IsPractice = isPractice;
        IsTicket = isTicket;
        TakeBoss(battle, bossInitialPhase, lastBossIndex);
    }

    private void TakeBoss(RaidBattleDB battle, int bossInitialPhase, int lastBossIndex)
    {
        RaidBossInitialPhase = bossInitialPhase;
        RaidBossIndex = battle.RaidBossIndex;
        LastBossIndex = lastBossIndex;
        RaidBossHP = battle.CurrentBossHP;
        GroggyPoint = battle.CurrentBossGroggy;
        RaidMembers = new RaidMemberCollection(battle.RaidMembers);
        // Copied, so changes to this list don't reach the record. A missing and an empty list both
        // end as null, so readers have one case to test.
        if (battle.SubPartsHPs is { Count: > 0 } parts)
            SubPartsHPs = [.. parts];
    }
}
