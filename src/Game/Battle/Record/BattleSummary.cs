/*
 * Follows a battle through its events and gathers what each side and unit did into a serializable
 * record. The constructor copies the battle's identity, builds both group summaries, adds the part
 * for the battle type and only then subscribes to the battle, because subscribing relies on those
 * summaries. Handlers look up a unit's summary by entity id and pass the event on to it, crediting
 * summoned units and projectiles to their owner. Finalize writes the result, completes the unit
 * summaries and sets isClosed, after which the event handlers record nothing more.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

public enum BattleEndType
{
    None,
    AllNearlyDead,
    TimeOut,
    EscortFailed,
    Clear,
}

/// The record of one battle: followed while it runs, closed at its end, then sent to the server.
public class BattleSummary : IEquatable<BattleSummary>
{
    public long HashKey;
    public bool IsBossBattle;
    public BattleTypes BattleType;
    public long StageId;
    public long GroundId;
    [JsonConverter(typeof(StringEnumConverter))] public GroupTag Winner;
    public BattleEndType EndType;
    public int EndFrame;
    /// <summary>
    /// Stays null after the parameterless constructor until something assigns it, which the lookups
    /// by id, team and tag accept.
    /// </summary>
    public GroupSummary? Group01Summary;
    public GroupSummary? Group02Summary;
    public WeekDungeonSummary? WeekDungeonSummary;
    public RaidSummary? RaidSummary;
    public ArenaSummary? ArenaSummary;
    public int ContinueCount;
    public float ElapsedRealtime;
    [JsonIgnore] public long EventContentId;
    [JsonIgnore] public long FixedEchelonId;
    /// <summary>
    /// Json.NET treats members without an order as -1, so -2 writes this one ahead of the others.
    /// </summary>
    [JsonProperty(Order = -2)] public bool IsAbort;

    /// <summary>
    /// Null in a record built without a battle, hence the null-conditional calls when a unit is
    /// looked up through it.
    /// </summary>
    private readonly Battle? battle;
    private int writeFrame;
    /// <summary>
    /// Goes from false to true at the end of Finalize and is not set back.
    /// </summary>
    private bool isClosed;

    public BattleSummary()
    {
    }

    public BattleSummary(Battle battle)
    {
        this.battle = battle ?? throw new ArgumentNullException(nameof(battle));
        StageId = battle.StageId;
        GroundId = battle.GroundId;
        IsBossBattle = battle.IsBossStage;
        BattleType = battle.BattleType;
        Group01Summary = CreateTeamSummary(battle.PlayerGroup);
        Group02Summary = CreateTeamSummary(battle.EnemyGroup);
        // Reads StageId, so it follows that assignment, and has to precede ListenEvent, which
        // checks WeekDungeonSummary to choose its subscriptions.
        InitBattleTypeSummary(battle);
        FixedEchelonId = battle.Setting?.FixedEchelonId ?? 0;
        ListenEvent(battle);
    }

    [JsonIgnore] public bool IsPlayerWin => Winner == GroupTag.Group01;
    [JsonIgnore] public TimeSpan EndTime => TimeService.LogicFrameToTimeSpan(EndFrame);
    [JsonIgnore] public string FindGiftClearText => WeekDungeonSummary?.FindGifts == null
        ? "" : WeekDungeonSummary.TotalFindGiftClearCount.ToString(CultureInfo.InvariantCulture);
    [JsonIgnore] public int WriteFrame => writeFrame;

    /// <summary>
    /// Fills at most one type-specific part; battle types not named here leave the parts as they
    /// were. Missing settings give 0 for the raid season and event content ids, and -1 for the
    /// arena values.
    /// </summary>
    public void InitBattleTypeSummary(Battle battle)
    {
        var setting = battle.Setting;
        switch (battle.BattleType)
        {
            // A stage without dungeon data leaves WeekDungeonSummary null, and ListenEvent then
            // doesn't follow find-gift results either.
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC
                or BattleTypes.WeekDungeonFindGift:
                if (DataManager.Get<WeekDungeonData>().TryGetDungeonExcel(StageId, out var dungeon))
                    WeekDungeonSummary = new WeekDungeonSummary { DungeonType = dungeon.WeekDungeonType };
                break;
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.EliminateRaid or BattleTypes.Raid or BattleTypes.WorldRaid:
                RaidSummary = new RaidSummary(setting?.RaidSetting?.RaidSeasonId ?? 0, []);
                break;
            case BattleTypes.Arena:
                ArenaSummary = new ArenaSummary
                {
                    ArenaMapId = setting?.LeftTeamSetting?.ArenaSetting?.ArenaMapUniqueId ?? -1,
                    EnemyAccountId = setting?.RightTeamSetting?.AccountId ?? -1,
                    EnemyAccountLevel = setting?.RightTeamSetting?.ArenaSetting?.TeamLevel ?? -1,
                };
                break;
            case BattleTypes.Conquest:
                EventContentId = setting?.EventContentId ?? 0;
                break;
        }
    }

    /// <summary>
    /// Does more than build: it also subscribes this record to each active character, so a second
    /// call for the same group would count that group's resisted statuses twice.
    /// </summary>
    public GroupSummary CreateTeamSummary(CharacterGroup group)
    {
        var summary = new GroupSummary(group.TeamId);
        foreach (var character in group.ActiveCharacters)
        {
            ListenHeroEvent(character);
            summary.Heroes.Add(CreateHeroSummary(character));
        }
        // Auto-skill, leader and supporters are read only from a PlayerGroup; for another kind of
        // group these members keep their defaults.
        if (group is PlayerGroup player)
        {
            summary.UseAutoSkill = player.SkillCardManager?.IsAutoUse ?? false;
            summary.LeaderEntityId = player.Leader?.EntityId ?? EntityId.Invalid;
            foreach (var supporter in player.Supporters)
                summary.Supporters.Add(CreateSupporterSummary(supporter));
        }
        return summary;
    }

    public static HeroSummary CreateHeroSummary(Character character) => new(character);

    public static HeroSummary CreateSupporterSummary(SupportActor supporter) => new(supporter);

    public static HeroSummary CreateTSSSummary(TSSCharacter tss) => new(tss.EntityId, -1, -1, HeroSummaryDetailFlag.Default)
    {
        HeroId = tss.CharacterId,
        ServerId = tss.ServerId,
        Level = tss.Level,
        Grade = tss.Grade,
    };

    public void ListenEvent(Battle battle)
    {
        // WeekDungeonSummary must be filled by now, or this test fails and no gift results arrive.
        if (WeekDungeonSummary?.DungeonType == WeekDungeonType.FindGift)
            battle.FindGiftEnded += GroundModuleResult_FindGift;
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.LogicEffectProcessor.AttackProcessed += HeroResult_AttackProcessed;
        battle.LogicEffectProcessor.DamageProcessed += HeroResult_DamageProcessed;
        battle.LogicEffectProcessor.LifeGain += HeroResult_LifeGain;
        battle.CharacterDied += HeroResult_KillMade;
        if (battle.PlayerGroup is PlayerGroup player)
        {
            // Later cost events hold only single changes, so the starting cost has to be taken
            // here, before the first of them.
            Group01Summary!.SkillCostSummary.SetInitialSkillCost(player.SkillCardManager?.CurCost ?? 0);
            battle.PlayerSkillCardCostAdded += Battle_PlayerSkillCardCostAdded;
            battle.PlayerSkillCardCostRegenChanged += Battle_PlayerSkillCardCostRegenChanged;
            battle.PlayerSkillCardUsed += Battle_PlayerSkillCardUsed;
        }
    }

    /// <summary>
    /// Must mirror UnListenHeroEvent: a handler added here but not removed there would keep the
    /// character pointing at this record.
    /// </summary>
    public void ListenHeroEvent(Character character)
    {
        character.StatusResisted += Character_StatusResisted;
        character.Died += Character_Died;
    }

    public void UnListenHeroEvent(Character character)
    {
        character.StatusResisted -= Character_StatusResisted;
        character.Died -= Character_Died;
    }

    public void SetWriteFrame(int frame) => writeFrame = frame;

    /// <summary>
    /// Hit points are dropped when the record is closed or the id has no summary.
    /// </summary>
    public void WriteHeroHitPoint(EntityId id, int frame, long hitPoint)
    {
        if (!isClosed)
            FindHeroSummary(id)?.WriteHitPoint(frame, hitPoint);
    }

    /// <summary>
    /// Unlike WriteHeroHitPoint, this doesn't look at isClosed, so a snapshot can still be written
    /// after Finalize.
    /// </summary>
    public void WriteFullSnapshot(int currentFrame, Character hero) => FindHeroSummary(hero.EntityId)?.WriteFullSnapshot(currentFrame, hero);

    /// A unit that is called again keeps its summary, under its new entity id.
    public void RegisterTSS(TSSCharacter tss)
    {
        if (isClosed)
            return;
        // A unit whose team isn't that of Group01, or that has no group, is filed under Group02.
        var side = tss.Group?.TeamId == Group01Summary!.TeamId ? Group01Summary : Group02Summary!;
        var summary = side.TSSs.FirstOrDefault(unit => unit.ServerId == tss.ServerId);
        if (summary != null)
        {
            // The collection is looked up by entity id, so the summary leaves it before the id
            // changes and returns under the new one; changing the id in place would leave the old
            // key behind.
            side.TSSs.Remove(summary);
            summary.BattleEntityId = tss.EntityId;
        }
        side.TSSs.Add(summary ?? CreateTSSSummary(tss));
        // Counts calls, not distinct units: one ServerId called three times gives one summary and
        // a count of 3.
        side.TssUseCount++;
    }

    /// The frame in which the battle ends still runs to its end; what it reports then no longer counts.
    public void Finalize(Battle battle, GroupTag winner, BattleEndType endType, int endFrame, float elapsedRealtime)
    {
        ArgumentNullException.ThrowIfNull(battle);
        (Winner, EndType, EndFrame, ElapsedRealtime) = (winner, endType, endFrame, elapsedRealtime);
        // Characters without a summary of their own, such as summoned ones, are skipped here;
        // their acts have already gone to their owner.
        foreach (var character in battle.AllActiveCharacters)
            if (FindHeroSummary(character.EntityId) is { } hero)
            {
                UnListenHeroEvent(character);
                hero.Finalize(character);
            }
        // CreateTeamSummary doesn't subscribe to supporters, so there is nothing to detach here.
        // Either group may be missing and then adds no one.
        foreach (var supporter in (battle.PlayerGroup?.Supporters ?? []).Concat(battle.EnemyGroup?.Supporters ?? []))
            FindHeroSummary(supporter.EntityId)?.Finalize(supporter);
        if (battle is SingleRaidBattle raid)
            RaidSummary?.WriteBossResult(raid);
        // Comes last, once the final values are in; from here on late events of the closing frame
        // are ignored.
        isClosed = true;
    }

    /// <summary>
    /// Tries the heroes of both sides, then supporters, then TSSs, and returns the first match, or
    /// null when the id is in none of them.
    /// </summary>
    public HeroSummary? FindHeroSummary(EntityId id) =>
        Find(Group01Summary?.Heroes, id) ?? Find(Group02Summary?.Heroes, id) ?? Find(Group01Summary?.Supporters, id) ?? Find(Group02Summary?.Supporters, id)
        ?? Find(Group01Summary?.TSSs, id) ?? Find(Group02Summary?.TSSs, id);

    private static HeroSummary? Find(HeroSummaryCollection? heroes, EntityId id) => heroes != null && heroes.TryGetValue(id, out var hero) ? hero : null;

    public GroupSummary? GetGroupSummary(long teamId) =>
        Group01Summary?.TeamId == teamId ? Group01Summary : Group02Summary?.TeamId == teamId ? Group02Summary : null;

    public GroupSummary? GetGroupSummaryByGroupTag(GroupTag tag) => tag switch
    {
        GroupTag.Group02 => Group02Summary,
        GroupTag.Group01 => Group01Summary,
        _ => null,
    };

    public Dictionary<GroupTag, Dictionary<long, Dictionary<int, string>?>?> GetFullSnapshot() => new()
    {
        [GroupTag.Group01] = Group01Summary?.GetFullSnapshot(),
        [GroupTag.Group02] = Group02Summary?.GetFullSnapshot(),
    };

    /// <summary>
    /// Adds a summary for a character that joins mid-battle. NPCs, units without a group or with an
    /// unknown team, and ids already recorded are passed over; summoned and projectile-bound
    /// characters are too, since FindCreditedSummary gives their acts to the owner.
    /// </summary>
    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs args)
    {
        if (isClosed || args.Entity is not Character { IsNPC: false } character || character is SummonedCharacter or ProjectileBoundCharacter
            || args.CharacterGroup == null || GetGroupSummary(args.CharacterGroup.TeamId) is not { } group || FindHeroSummary(args.EntityId) != null)
            return;
        ListenHeroEvent(character);
        group.Heroes.Add(CreateHeroSummary(character));
    }

    /// <summary>
    /// Single gate for the three cost handlers: null once closed or for a tag without a side, and
    /// their null-conditional calls then do nothing, not even read the battle's frame.
    /// </summary>
    private SkillCostSummary? CostOf(GroupTag tag) => isClosed ? null : GetGroupSummaryByGroupTag(tag)?.SkillCostSummary;

    private void Battle_PlayerSkillCardCostAdded(object? sender, PlayerSkillCardCostAddedEventArgs args) =>
        CostOf(args.GroupTag)?.WriteIfCostAdded(battle!.CurrentFrame, args.Cost);

    private void Battle_PlayerSkillCardCostRegenChanged(object? sender, PlayerSkillCardCostRegenChangedEventArgs args) =>
        CostOf(args.GroupTag)?.CostPerFrameSnapshots.WriteIfChanged(battle!.CurrentFrame, args.CostRegen);

    private void Battle_PlayerSkillCardUsed(object? sender, PlayerSkillCardUsedEventArgs args) =>
        CostOf(args.GroupTag)?.WriteIfCostUsed(battle!.CurrentFrame, args.CharacterId, args.Cost, args.GroupId, args.Level);

    /// <summary>
    /// The list is created with the first result, so a null FindGifts means that none has come in,
    /// and FindGiftClearText is then empty.
    /// </summary>
    private void GroundModuleResult_FindGift(object? sender, EndFindGiftArgs args)
    {
        if (!isClosed && WeekDungeonSummary != null)
            (WeekDungeonSummary.FindGifts ??= []).Add(new FindGiftSummary(args.UniqueName, args.ClearCount));
    }

    /// A summoned unit's acts count for who summoned it, a living projectile's for who fired it.
    private HeroSummary? FindCreditedSummary(EntityId source) => FindHeroSummary(source) ?? battle?.FindCharacter(source) switch
    {
        SummonedCharacter summoned => FindHeroSummary(summoned.Summoner?.EntityId ?? EntityId.Invalid),
        ProjectileBoundCharacter bound => FindHeroSummary(bound.BoundProjectile?.Executer?.EntityId ?? EntityId.Invalid),
        _ => null,
    };

    /// <summary>
    /// Killer and victim are handled separately: a kill by a unit without a summary still marks the
    /// victim dead, and the death of an unrecorded unit still enters the killer's log.
    /// </summary>
    public virtual void HeroResult_KillMade(object? sender, KillEventArgs args)
    {
        if (isClosed)
            return;
        FindCreditedSummary(args.KillerId)?.KillLog.Add(args.LogicFrame, args.TargetId);
        // GroupSummary.AliveCount takes a negative DeadFrame as alive, so writing the frame here
        // removes the unit from that count.
        if (FindHeroSummary(args.TargetId) is { } victim)
            victim.DeadFrame = args.LogicFrame;
    }

    /// <summary>
    /// Counts only what the attack met: cover, evasion or immunity. Amounts dealt to units come
    /// through HeroResult_DamageProcessed.
    /// </summary>
    public void HeroResult_AttackProcessed(object? sender, AttackEventArgs args)
    {
        if (isClosed)
            return;
        if (args.TargetId.EntityType == BattleEntityType.Obstacle)
        {
            // A hit on cover is written in full to each unit occupying it. With two occupants and
            // 100 damage, both record 100, so adding up their obstacle logs exceeds the damage
            // done.
            if (args.Target is GroundObstacle { OccupyingCharacters: { } occupants })
                foreach (var occupant in occupants)
                    FindHeroSummary(occupant.EntityId)?.WriteTakeMyObstacle(args);
        }
        else if (FindHeroSummary(args.TargetId) is { } target)
        {
            // A block and a miss both count as evaded.
            if (args.FontType is FontType.Block or FontType.Miss)
                target.EvadeCount++;
            else if (args.FontType == FontType.Immune)
                target.DamageImmuneCount++;
        }
    }

    public virtual void HeroResult_DamageProcessed(object? sender, DamageResultEventArgs args)
    {
        if (isClosed)
            return;
        // The summoner, when there is one, stands in for the attacker both in the group test and
        // in the credit. If just one of the two parties can still be found, a null tag is compared
        // with a real one, they differ, and the damage counts.
        var source = args.SummonerId.IsValid ? args.SummonerId : args.AttackerId;
        // Friendly fire, and damage between units that have both left, is no one's merit.
        if (battle?.FindCharacter(source)?.GroupTag == battle?.FindCharacter(args.TargetId)?.GroupTag)
            return;
        FindCreditedSummary(source)?.WriteGiven(args);
        FindHeroSummary(args.TargetId)?.WriteTaken(args);
    }

    /// <summary>
    /// Has no group test, unlike damage, because healing normally stays within one side. The giver
    /// and the receiver each get an entry.
    /// </summary>
    public virtual void HeroResult_LifeGain(object? sender, LifeGainEventArgs args)
    {
        if (isClosed)
            return;
        FindCreditedSummary(args.SummonerId.IsValid ? args.SummonerId : args.InvokerId)?.WriteGiven(args);
        FindHeroSummary(args.TargetId)?.WriteTaken(args);
    }

    /// <summary>
    /// Only resists through immunity count. A summoned unit's resist goes to its summoner; one by
    /// any other unit without a summary is dropped.
    /// </summary>
    private void Character_StatusResisted(object? sender, StatusResistEventArgs args)
    {
        var hero = FindHeroSummary(args.EntityId)
            ?? (battle?.FindCharacter(args.EntityId) is SummonedCharacter summoned ? FindHeroSummary(summoned.Summoner?.EntityId ?? EntityId.Invalid) : null);
        if (!isClosed && hero != null && args.HasImmune)
            hero.CrowdControlImmuneCount++;
    }

    /// <summary>
    /// Detaches at death, so units that fall before the end don't depend on Finalize to be
    /// released. The kill itself is recorded through the battle's own CharacterDied event.
    /// </summary>
    private void Character_Died(object? sender, KillEventArgs args)
    {
        if (sender is Character character)
            UnListenHeroEvent(character);
    }

    public virtual bool Equals(BattleSummary? other) => ReferenceEquals(this, other) || (other is not null && StageId == other.StageId
        && EndFrame == other.EndFrame && Winner == other.Winner && Equals(Group01Summary, other.Group01Summary) && Equals(Group02Summary, other.Group02Summary));

    public override bool Equals(object? other) => Equals(other as BattleSummary);

    /// <summary>
    /// Uses the fields that Equals compares. Finalize changes EndFrame and Winner, so a record put
    /// into a hash-based collection before that may not be found there afterwards.
    /// </summary>
    public override int GetHashCode()
    {
        var hash = StageId.GetHashCode();
        hash = (hash * 397) ^ EndFrame;
        hash = (hash * 397) ^ (int)Winner;
        hash = (hash * 397) ^ (Group01Summary?.GetHashCode() ?? 0);
        return (hash * 397) ^ (Group02Summary?.GetHashCode() ?? 0);
    }
}
