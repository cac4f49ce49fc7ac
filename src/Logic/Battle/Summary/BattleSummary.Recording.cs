/*
 * Builds the record of a battle while it runs. The constructor copies the battle's fixed data,
 * makes a summary for each side and its units, then subscribes to the battle's events; from there
 * the handlers find the right HeroSummary or GroupSummary and write into it. Units that arrive
 * later are added by the spawn handler or by RegisterTSS. Finalize sets isClosed, which the
 * handlers that write check first, then stores the outcome and lets each unit's summary take its
 * last values.
 */
namespace Zorv.Battles;

// How the record follows a running battle. Once closed it changes no more, though the battle's last frame goes on.
public sealed partial class BattleSummary
{
    /// <summary>
    /// Null only in a record made by the parameterless constructor. That one subscribes to nothing,
    /// so the handlers can use this field without a check.
    /// </summary>
    private readonly Battle? battle;
    private int writeFrame;
    private bool isClosed;

    public BattleSummary(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        this.battle = battle;
        StageId = battle.StageId;
        GroundId = battle.GroundId;
        IsBossBattle = battle.IsBossStage;
        BattleType = battle.BattleType;
        Group01Summary = CreateTeamSummary(battle.PlayerGroup);
        Group02Summary = CreateTeamSummary(battle.EnemyGroup);
        InitBattleTypeSummary(battle);
        FixedEchelonId = battle.Setting.FixedEchelonId;
        // This comes last because ListenEvent reads WeekDungeonSummary and writes the starting
        // cost into Group01Summary, so both must have been set up by then.
        ListenEvent(battle);
    }

    private void InitBattleTypeSummary(Battle battle)
    {
        var setting = battle.Setting;
        // At most one of the special summaries is made. For a battle type not listed here they all
        // stay null, and code that reads them has to allow for that.
        switch (battle.BattleType)
        {
            // If the stage has no row in the table, WeekDungeonSummary stays null and ListenEvent
            // does not subscribe to the gift hunts either.
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonChaserB
                or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonFindGift:
                if (DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(StageId, out var row))
                    WeekDungeonSummary = new WeekDungeonSummary { DungeonType = row.WeekDungeonType };
                break;
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.EliminateRaid or BattleTypes.Raid or BattleTypes.WorldRaid:
                RaidSummary = new RaidSummary(setting?.RaidSetting?.RaidSeasonId ?? 0);
                break;
            // -1 stands for a value the setting does not hold, so it can be told from a real 0.
            case BattleTypes.Arena:
                ArenaSummary = new ArenaSummary
                {
                    ArenaMapId = setting?.LeftTeam?.ArenaSetting?.ArenaMapUniqueId ?? -1,
                    EnemyAccountId = setting?.RightTeam?.AccountId ?? -1,
                    EnemyAccountLevel = setting?.RightTeam?.ArenaSetting?.TeamLevel ?? -1,
                };
                break;
            case BattleTypes.Conquest:
                EventContentId = setting?.EventContentId ?? 0;
                break;
        }
    }

    /// <summary>
    /// Makes the summary of one side and subscribes to each active character as its record is made.
    /// A side that is not a PlayerGroup returns early and keeps the defaults for leader, supporters
    /// and automatic skills.
    /// </summary>
    private GroupSummary CreateTeamSummary(CharacterGroup group)
    {
        var summary = new GroupSummary(group.TeamId);
        foreach (var character in group.ActiveCharacters)
        {
            ListenHeroEvent(character);
            summary.Heroes.Add(CreateHeroSummary(character));
        }
        if (group is not PlayerGroup player)
            return summary;
        summary.UseAutoSkill = player.PlayerSkillCardManager?.IsAutoUse ?? false;
        summary.LeaderEntityId = player.Leader?.EntityId ?? EntityId.Invalid;
        foreach (var supporter in player.Supporters)
            summary.Supporters.Add(CreateSupporterSummary(supporter));
        return summary;
    }

    private static HeroSummary CreateHeroSummary(Character character) => new(character);

    private static HeroSummary CreateSupporterSummary(SupportActor supporter) => new(supporter);

    private static HeroSummary CreateTSSSummary(TSSCharacter tss) => new(tss.EntityId, -1, -1, HeroSummaryDetailFlag.Default)
    {
        HeroId = tss.CharacterId,
        ServerId = tss.ServerId,
        Level = tss.Level,
        Grade = tss.Grade,
    };

    private void ListenEvent(Battle battle)
    {
        // Finished hunts are reported only in this dungeon type, so other battles need no
        // subscription.
        if (WeekDungeonSummary is { DungeonType: WeekDungeonType.FindGift })
            battle.FindGiftEnded += GroundModuleResult_FindGift;
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        // Attack, damage, healing and kill records all depend on the effect processor; without
        // one, none of these four handlers is attached.
        if (battle.LogicEffectProcessor is LogicEffectProcessor effects)
        {
            effects.AttackProcessed += HeroResult_AttackProcessed;
            effects.DamageProcessed += HeroResult_DamageProcessed;
            effects.LifeGain += HeroResult_LifeGain;
            battle.CharacterDied += HeroResult_KillMade;
        }
        if (battle.PlayerGroup is not PlayerGroup player)
            return;
        // The starting cost has to be stored apart, because the handlers below see only the
        // changes that follow it. Without a card manager it is 0.
        Group01Summary!.SkillCostSummary.SetInitialSkillCost(player.PlayerSkillCardManager?.CurCost ?? 0);
        battle.PlayerSkillCardCostAdded += Battle_PlayerSkillCardCostAdded;
        battle.PlayerSkillCardCostRegenChanged += Battle_PlayerSkillCardCostRegenChanged;
        battle.PlayerSkillCardUsed += Battle_PlayerSkillCardUsed;
    }

    private void ListenHeroEvent(Character character)
    {
        character.StatusResisted += Character_StatusResisted;
        character.Died += Character_Died;
    }

    /// <summary>
    /// Has to mirror ListenHeroEvent: an event added there and not removed here would keep calling
    /// this record after the unit died or the battle closed.
    /// </summary>
    private void UnListenHeroEvent(Character character)
    {
        character.StatusResisted -= Character_StatusResisted;
        character.Died -= Character_Died;
    }

    public void SetWriteFrame(int frame) => writeFrame = frame;

    public void WriteHeroHitPoint(EntityId id, int frame, long hitPoint)
    {
        if (!isClosed)
            FindHeroSummary(id)?.WriteHitPoint(frame, hitPoint);
    }

    public void WriteFullSnapshot(int currentFrame, Character hero) =>
        FindHeroSummary(hero.EntityId)?.WriteFullSnapshot(currentFrame, hero);

    /// <summary>A unit called in again keeps its record and counts once more.</summary>
    public void RegisterTSS(TSSCharacter tss)
    {
        if (isClosed)
            return;
        // A team id other than that of the first side is taken to mean the second side.
        var side = tss.CharacterGroup.TeamId == Group01Summary!.TeamId ? Group01Summary : Group02Summary!;
        var summary = side.TSSs.FirstOrDefault(unit => unit.ServerId == tss.ServerId);
        if (summary is null)
        {
            summary = CreateTSSSummary(tss);
        }
        else
        {
            // The record is taken out before its entity id changes and put back afterwards,
            // because the collection is searched by that id. A unit called twice thus has one
            // record, found under its newest id, while TssUseCount is 2.
            side.TSSs.Remove(summary);
            summary.BattleEntityId = tss.EntityId;
        }
        side.TSSs.Add(summary);
        side.TssUseCount++;
    }

    /// <summary>Closes the record.</summary>
    public void Finalize(Battle battle, GroupTag winner, BattleEndType endType, int endFrame, float elapsedRealtime)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // Set before anything else, so that events raised while the rest of the battle's frame
        // runs no longer change the record.
        isClosed = true;
        Winner = winner;
        EndType = endType;
        EndFrame = endFrame;
        ElapsedRealtime = elapsedRealtime;
        foreach (var character in battle.AllActiveCharacters)
        {
            // Characters without a record of their own, such as summons, are skipped.
            if (FindHeroSummary(character.EntityId) is not HeroSummary summary)
                continue;
            UnListenHeroEvent(character);
            summary.Finalize(character);
        }
        // Supporters are not reached by the loop above as a group, so each side's supporters get
        // their last values here.
        FinalizeSupporters(battle.PlayerGroup);
        FinalizeSupporters(battle.EnemyGroup);
        if (battle is SingleRaidBattle raid)
            RaidSummary?.WriteBossResult(raid);
    }

    private void FinalizeSupporters(CharacterGroup group)
    {
        foreach (var supporter in group.Supporters)
            FindHeroSummary(supporter.EntityId)?.Finalize(supporter);
    }

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        // Takes in only real, late-arriving fighters. Summons and bound characters get no record
        // because their deeds go to their summoner, NPCs are left out, and a unit already recorded
        // must not be added or subscribed to a second time.
        if (isClosed || e.CharacterGroup is null || GetGroupSummary(e.CharacterGroup.TeamId) is not GroupSummary group
            || e.Entity is not Character character || character is SummonedCharacter or ProjectileBoundCharacter || character.IsNPC
            || FindHeroSummary(e.EntityId) is not null)
            return;
        ListenHeroEvent(character);
        group.Heroes.Add(CreateHeroSummary(character));
    }

    /// <summary>
    /// Gives null once the record is closed or when the tag belongs to neither side, and the three
    /// callers below then write nothing.
    /// </summary>
    private SkillCostSummary? CostsOf(GroupTag tag) => isClosed ? null : GetGroupSummaryByGroupTag(tag)?.SkillCostSummary;

    private void Battle_PlayerSkillCardCostAdded(object? sender, PlayerSkillCardCostAddedEventArgs e) =>
        CostsOf(e.GroupTag)?.WriteIfCostAdded(battle!.CurrentFrame, e.Cost);

    private void Battle_PlayerSkillCardCostRegenChanged(object? sender, PlayerSkillCardCostRegenChangedEventArgs e) =>
        CostsOf(e.GroupTag)?.WriteIfCostPerFrameChanged(battle!.CurrentFrame, e.CostRegen);

    private void Battle_PlayerSkillCardUsed(object? sender, PlayerSkillCardUsedEventArgs e) =>
        CostsOf(e.GroupTag)?.WriteIfCostUsed(battle!.CurrentFrame, e.CharacterId, e.Cost, e.GroupId, e.Level);

    private void GroundModuleResult_FindGift(object? sender, EndFindGiftArgs e)
    {
        // The list is made at the first finished hunt, so it stays null when none was finished.
        if (!isClosed && WeekDungeonSummary is WeekDungeonSummary hunts)
            (hunts.FindGifts ??= []).Add(new FindGiftSummary(e.UniqueName, e.ClearCount));
    }

    // Combat. What a summon or a bound character does counts for its summoner.

    private HeroSummary? FindCredited(EntityId id)
    {
        // A unit's own record comes first. Otherwise the search goes one step up, to the summoner
        // or to the one who fired the bound projectile; if that one has no record, the deed is
        // credited to nobody.
        if (FindHeroSummary(id) is HeroSummary own)
            return own;
        var source = battle!.FindCharacter(id) switch
        {
            SummonedCharacter { Summoner: BattleEntity summoner } => summoner,
            ProjectileBoundCharacter { ProjectileBound: NonTargetBounceDestructibleProjectile projectile } => projectile.Executer,
            _ => null,
        };
        return source is null ? null : FindHeroSummary(source.EntityId);
    }

    private void HeroResult_AttackProcessed(object? sender, AttackEventArgs e)
    {
        if (isClosed)
            return;
        if (e.Target.EntityId.EntityType == BattleEntityType.Obstacle)
        {
            // A hit on cover is logged for each character sheltering behind it, in full and not
            // shared out: with two behind it and 100 damage, both records get 100.
            if (e.Target is GroundObstacle { OccupyingCharacters: List<Character> sheltered })
                foreach (var character in sheltered)
                    FindHeroSummary(character.EntityId)?.WriteTakeMyObstacle(e);
            return;
        }
        if (FindHeroSummary(e.Target.EntityId) is not HeroSummary summary)
            return;
        // Block and Miss both count as evaded. Other results are not counted here; the damage
        // itself arrives through HeroResult_DamageProcessed.
        if (e.HitResultType is FontType.Block or FontType.Miss)
            summary.EvadeCount++;
        else if (e.HitResultType == FontType.Immune)
            summary.DamageImmuneCount++;
    }

    /// <summary>Damage within one side, or between two that are no characters, is not recorded.</summary>
    private void HeroResult_DamageProcessed(object? sender, DamageResultEventArgs e)
    {
        if (isClosed)
            return;
        // For damage done by a summon the summoner's id is used, so both the side check and the
        // credit go by the summoner.
        var sourceId = e.SummonerId.IsValid ? e.SummonerId : e.AttackerId;
        var source = battle!.FindCharacter(sourceId);
        var target = battle.FindCharacter(e.TargetId);
        // Whatever is not found as a character counts as GroupTag.None. A Group01 unit hitting an
        // obstacle compares Group01 with None and is recorded, while None against None is dropped.
        if ((source?.GroupTag ?? GroupTag.None) == (target?.GroupTag ?? GroupTag.None))
            return;
        FindCredited(sourceId)?.WriteGiven(e);
        FindHeroSummary(e.TargetId)?.WriteTaken(e);
    }

    private void HeroResult_LifeGain(object? sender, LifeGainEventArgs e)
    {
        if (isClosed)
            return;
        // Unlike damage, healing is not checked for sides, since it normally stays within one.
        // Giver and receiver are logged separately, and either may be without a record.
        FindCredited(e.SummonerId.IsValid ? e.SummonerId : e.InvokerId)?.WriteGiven(e);
        FindHeroSummary(e.TargetId)?.WriteTaken(e);
    }

    private void HeroResult_KillMade(object? sender, KillEventArgs e)
    {
        if (isClosed)
            return;
        // The kill goes to the killer or its summoner, but the death is marked only on a target
        // with a record of its own. DeadFrame is what GroupSummary.AliveCount goes by.
        FindCredited(e.KillerId)?.KillLog.Add(e.LogicFrame, e.TargetId);
        if (FindHeroSummary(e.TargetId) is HeroSummary dead)
            dead.DeadFrame = e.LogicFrame;
    }

    private void Character_StatusResisted(object? sender, StatusResistEventArgs e)
    {
        if (isClosed || !e.HasImmune)
            return;
        // An immunity shown by a summon without a record is counted for its summoner.
        var summary = FindHeroSummary(e.EntityId);
        if (summary is null && battle!.FindCharacter(e.EntityId) is SummonedCharacter { Summoner: BattleEntity summoner })
            summary = FindHeroSummary(summoner.EntityId);
        if (summary is not null)
            summary.CrowdControlImmuneCount++;
    }

    private void Character_Died(object? sender, KillEventArgs e)
    {
        // Runs even after closing, since it only drops subscriptions and writes nothing into the
        // record.
        if (sender is Character character)
            UnListenHeroEvent(character);
    }
}
