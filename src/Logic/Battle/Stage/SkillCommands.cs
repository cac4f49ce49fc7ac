/*
 * Script steps that fire skills from marked points, add cost, rearrange the player's hand and
 * deck, manage synchronised skill groups and bring in entities. Most work is handed to the
 * battle's managers, with the first skill card manager for students as the shared target of the
 * card commands. A scripted skill builds a SkillActor, announces it, starts its skill and then has
 * Drive update it frame by frame. Commands that find no fitting point, card or manager mostly
 * return without doing anything.
 */
using System.Collections;
using System.ComponentModel;

namespace Zorv.Battles;

// Commands that use skills and rearrange the player's cards.

public sealed class GroundCommandUseSkill : GroundCommand
{
    public List<string>? TargetCharacterCommandId;
    public bool CreateCharacterStat;
    public long CharacterId;
    public long CharacterLevel;
    public int CharacterGrade;

    /// <summary>Nothing reads it.</summary>
    [DefaultValue(100L)]
    public long Interval = 100;
    public string? SkillGroupId;
    public int SkillLevel;

    [DefaultValue(1)]
    public int ExecuterLevel = 1;

    [DefaultValue(GroupTag.Group02)]
    public GroupTag CharacterGroup = GroupTag.Group02;

    /// <summary>As if somebody unseen stood at the marked point.</summary>
    public override void Execute(Battle battle)
    {
        // Only the first SkillUsePoint with this command's id counts. Without one the command does
        // nothing.
        if (battle.GroundEntitySpawner.FindSpawnPointByCommandId(CommandID)
            .Find(point => point is SkillUsePoint) is not SpawnPointBase place)
            return;
        // Without CreateCharacterStat the actor is made with a null stat, and the character id,
        // level and grade play no part.
        var stat = CreateCharacterStat ? BattleEntityStatFactory.CreateCharacterStat(CharacterId, CharacterLevel, CharacterGrade) : null;
        var actor = EntityFactory.CreateSkillActor(battle, CharacterGroup, SkillGroupId!, SkillLevel, ExecuterLevel, place.Position,
            place.Direction, stat!);
        // Announced before the skill starts, so that listeners know the actor by the time its
        // skill acts.
        battle.OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(actor));
        // A missing list and an empty one mean the same: the actor uses its skill without targets
        // chosen here.
        if (TargetCharacterCommandId is { Count: > 0 })
        {
            if (!UseOnMarked(battle, actor, place))
                return;
        }
        else
        {
            actor.UseSkill(battle);
        }
        Drive(battle, actor);
    }

    /// <summary>
    /// Starts the ex skill on the marked entities that the skill itself would accept from this
    /// place. Returns false, with no skill started, when the actor has no such action or no marked
    /// candidate is left.
    /// </summary>
    private bool UseOnMarked(Battle battle, SkillActor actor, SpawnPointBase place)
    {
        if (actor.SkillProcessor.FindSkillAction(SkillSlot.ExSkill01, false) is not NewSkillAction action)
            return false;
        var rule = action.PrimaryCandidateRule;
        var targets = actor.EntityTargetFinder.FindCandidates(battle, rule, false, action.Range, action.Angle, action.MinRange,
            place.Position, place.Direction, SkillSlot.ExSkill01);
        // Keeps the candidates that share at least one id with the command. An entity without an
        // id list yields null here, which is not true, so it is removed as well.
        targets?.RemoveAll(target => target.CommandIdList?.Exists(TargetCharacterCommandId!.Contains) != true);
        if (targets is not { Count: > 0 })
            return false;
        // Sorting has to come before the cut below, which keeps the front of the list. The
        // battle's own random source is passed in for rules that need one.
        TargetingService.Reorder(targets, action.PrimarySortRule, actor, place.Position, battle.PseudoRandom);
        // A MaxCount of zero or less sets no limit. With 5 targets and a MaxCount of 3, the last 2
        // are dropped.
        if (rule.MaxCount > 0 && targets.Count > rule.MaxCount)
            targets.RemoveRange(rule.MaxCount, targets.Count - rule.MaxCount);
        actor.UseSkill(SkillSlot.ExSkill01, targets, place.Position, place.Direction, false, 0);
        return true;
    }

    /// <summary>Updates an actor that belongs to no group until its skill is over.</summary>
    internal static void Drive(Battle battle, SkillActor actor) => Run(CoDrive(battle, actor));

    private static IEnumerator CoDrive(Battle battle, SkillActor actor)
    {
        // The actor is in no group that would update it, so this loop does so once per pre-update.
        // It also stops when the battle finishes, even in the middle of a skill.
        while (actor.CurrentAction is not null && battle.GameState != BattleLogicState.Finished)
        {
            actor.Update(battle);
            yield return WaitForPreUpdate.Next;
        }
    }
}

public sealed class GroundCommandAddSkillCost : GroundCommand
{
    public int cost;

    public override void Execute(Battle battle)
    {
        // Cost is added only if the manager is a CostSkillCardManager; with any other kind, or
        // none, the step passes without effect.
        base.Execute(battle);
        (battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) as CostSkillCardManager)?.AddCost(cost);
    }
}

/// <summary>Puts a character's card into a given place of the hand, ready for use.</summary>
public sealed class GroundCommandChangeSkillCard : GroundCommand
{
    public int SkillCardIndex;
    public long CharacterId;

    public override void Execute(Battle battle)
    {
        base.Execute(battle);
        var group = battle.PlayerGroup;
        // The character must be a supporter or an alive character of the player's group, and the
        // group must have a player card manager. Otherwise hand and deck stay as they are.
        if (group.FindSupporter(CharacterId) is null && !group.AliveCharacters.Exists(character => character.CharacterId == CharacterId)
            || group.GetSkillCardManager(0, TacticEntityType.Student) is not PlayerSkillCardManager manager)
            return;
        for (var i = 0; i < manager.Hand.Length; i++)
        {
            if (manager.Hand[i].SkillCard is not SkillCard held || held.CharacterId != CharacterId)
                continue;
            // Already in the wanted place: nothing is moved, and the card keeps its state.
            if (i == SkillCardIndex)
                return;
            // Both cards go back to the deck: the held one so that the search below finds it, the
            // other to free the wanted place. With the card at 2 and a SkillCardIndex of 0, places
            // 2 and 0 are returned and the card is then put into 0.
            manager.HandToDeck(i);
            manager.HandToDeck(SkillCardIndex);
            break;
        }
        if (manager.Deck.Find(inDeck => inDeck.CharacterId == CharacterId) is not SkillCard card)
            return;
        // Taken out of the deck first, so that the card is not in deck and hand at once.
        manager.Deck.Remove(card);
        manager.ChangeSkillCard(SkillCardIndex, card);
        card.SetState(SkillCardState.CoolTimeComplete);
    }
}

/// <summary>One scripted supporter takes the whole deck's place.</summary>
public sealed class GroundCommandSetSkillDeck : GroundCommand
{
    public long CharacterId;
    public long CharacterLevel;
    public int CharacterGrade;

    /// <summary>Nothing reads it.</summary>
    public Vec2 CharacterPosition;
    public string? SkillGroupId;
    public int SkillLevel;

    /// <summary>0 leaves the cards their own counts.</summary>
    public int SkillUseCount;

    public override void Execute(Battle battle)
    {
        var group = battle.PlayerGroup;
        var supporter = EntityFactory.CreateSupporter(battle, group, CharacterId, CharacterLevel, CharacterGrade, SkillGroupId!, SkillLevel,
            false, true);
        supporter.AIGroupId = 0;
        supporter.InitConditionCommand(null!, null!);
        group.AddSupporter(battle, supporter);
        battle.OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
        // Requires the player's group to have a PlayerSkillCardManager here; the cast throws on
        // another kind.
        var manager = (PlayerSkillCardManager)group.GetSkillCardManager(0, TacticEntityType.Student)!;
        // Cards and characters are both cleared before the supporter is added, so that the new
        // deck is built from this supporter alone.
        manager.ClearCards();
        manager.ClearCharacters();
        // An unset count of 0 is passed on as -1, while a count such as 3 goes through unchanged.
        manager.AddCharacter(supporter, SkillUseCount == 0 ? -1 : SkillUseCount);
        Visualize(battle);
    }
}

public sealed class GroundCommandCreateSyncUseSkill : GroundCommand
{
    public int CoolDownInMilliSeconds;
    public int SyncUseSkillGroupId;
    public bool IsAllyGroup;

    /// <summary>
    /// The script gives milliseconds but the manager counts logic frames, hence the conversion. The
    /// group has to exist before GroundCommandSetSyncUseSkillGroup can put members into it.
    /// </summary>
    public override void Execute(Battle battle) => (IsAllyGroup ? battle.PlayerGroup : battle.EnemyGroup).SyncUseSkillManager
        .CreateSyncUseSkillGroup(SyncUseSkillGroupId, BattleService.MilliSecondToLogicFrame(CoolDownInMilliSeconds));
}

public sealed class GroundCommandSetSyncUseSkillGroup : GroundCommand
{
    public int SyncUseSkillGroupId;
    public SkillSlot SkillSlot;
    public bool IsAdd;
    public bool IsAllyGroup;

    public override void Execute(Battle battle) => Run(CoSet(battle));

    /// <summary>Two frames later, when members that the event's earlier commands spawn have entered.</summary>
    private IEnumerator CoSet(Battle battle)
    {
        yield return new WaitForPreUpdate(2);
        // The members are read only after the wait; a list taken earlier would miss the newcomers.
        var group = IsAllyGroup ? battle.PlayerGroup : battle.EnemyGroup;
        var manager = group.SyncUseSkillManager;
        foreach (var character in group.AliveCharacters.FindAll(CarriesId))
            if (IsAdd)
                manager.AddCharacterToSyncUseSkill(SyncUseSkillGroupId, character, SkillSlot);
            else
                manager.RemoveCharacterFromSyncUseSkill(SyncUseSkillGroupId, character);
        // Supporters are kept in a list of their own and have their own manager methods, so they
        // need a second pass with the same id check.
        foreach (var supporter in group.Supporters.FindAll(CarriesId))
            if (IsAdd)
                manager.AddSupporterToSyncUseSkill(SyncUseSkillGroupId, supporter, SkillSlot);
            else
                manager.RemoveSupporterFromSyncUseSkill(SyncUseSkillGroupId, supporter);
    }
}

public sealed class GroundCommandSpawnPlayer : GroundCommand
{
    public bool IsEnemy;
    public bool IgnoreSkillCardShuffle;

    public override void Execute(Battle battle)
    {
        battle.SpawnPlayerCharacters(IsEnemy);
        battle.PlayerGroup.IgnoreSkillCardShuffle = IgnoreSkillCardShuffle;
    }
}

public sealed class GroundCommandSpawnEntity : GroundCommand
{
    /// <summary>In milliseconds, from one spawn point to the next.</summary>
    [DefaultValue(100L)]
    public long Interval = 100;

    /// <summary>
    /// CommandID selects the spawn points, and the spawner does the timing.
    /// </summary>
    public override void Execute(Battle battle) => battle.GroundEntitySpawner.SpawnEntityByCommandID(CommandID, Interval, null);
}
