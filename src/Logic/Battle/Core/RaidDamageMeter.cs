namespace Zorv.Battles;

/// <summary>The damage of all raid members, boss by boss.</summary>
public sealed class RaidDamageMeter
{
    private readonly long playerAccountId;

    public RaidDamageMeter(IEnumerable<RaidMemberDescription> raidMembers, long playerAccountId)
    {
        this.playerAccountId = playerAccountId;
        // Copies: what this battle adds must not change its setting, nor the account's record from which that was made.
        Members = new RaidMemberCollection(raidMembers.Select(RaidMemberDescription.Clone));
    }

    public RaidMemberCollection Members { get; }

    public long CurrentBossPlayerDamage { get; private set; }

    /// <summary>Over all bosses of this battle.</summary>
    public long CurrentBattlePlayerDamage { get; private set; }

    public long TotalCumulativeDamage => Members?.TotalDamage ?? 0;

    public long PlayerCumulativeDamage => Members?.GetDamage(playerAccountId) ?? 0;

    public long MemberCumulativeDamage(int index) => Members?.GetTotalDamage(index) ?? 0;

    public long CurrentBossCumulativeDamage(int index) => Members?.GetDamage(playerAccountId, index) ?? 0;

    public void UpdatePlayerDamage(int index, long givenDamage)
    {
        CurrentBossPlayerDamage += givenDamage;
        CurrentBattlePlayerDamage += givenDamage;
        Members?.AddDamage(playerAccountId, index, givenDamage);
    }

    /// <summary>True when the table changed.</summary>
    public bool UpdateOtherDamage(RaidMemberDescription raidMember) =>
        raidMember.AccountId != playerAccountId && Members.Upsert(raidMember);

    public void ResetDamage() => CurrentBossPlayerDamage = 0;
}
