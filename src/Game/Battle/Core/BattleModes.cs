/*
 * Gives each kind of fight its groups, buffs, starting places and ending on top of Battle. The
 * base constructor calls InitGroups, so both groups exist when the mode's own constructor makes
 * the event broker and the summary. PrepareGroup then applies the buffs of the mode and finishes
 * with the passives. The adventure modes differ in those buffs, while the arena builds two player
 * groups and decides the winner itself.
 */
namespace Zorv.Battles;

/// A battle against whom the stage's script brings.
public class AdventureBattle : Battle
{
    /// <summary>
    /// Set by InitGroups during the base constructor. Field initializers run before that
    /// constructor, so `null!` doesn't wipe the group out again.
    /// </summary>
    private CharacterGroup enemyGroup = null!;

    public AdventureBattle(BattleSetting setting) : base(setting)
    {
        // Must follow the base constructor, because the broker subscribes to PlayerGroup's card
        // manager straight away.
        EventBroker = new BattleEventBroker(this);
        BattleSummary = new BattleSummary(this);
        CommandQueue = new LocalCommandQueue();
        CommandExecuter = new BattleCommandExecuter();
    }

    public override CharacterGroup EnemyGroup => enemyGroup;

    /// Runs inside the base constructor.
    protected override void InitGroups(BattleSetting battleSetting)
    {
        PlayerGroup = TeamFactory.CreatePlayerGroup(this, battleSetting.LeftTeam!);
        enemyGroup = TeamFactory.CreateEnemyGroup(this, battleSetting.RightTeam!);
        // Needs the tags of both groups, so it comes after both are created. Both teams must be
        // present in the setting.
        MapFriendOrFoe(PlayerGroup.GroupTag, enemyGroup.GroupTag);
        OnCharacterGroupInitialized();
    }
}

/// Adds the buffs of an event, and of a conquest.
public sealed class EventBattle(BattleSetting setting) : AdventureBattle(setting)
{
    /// <summary>
    /// A copy of the ids, or null without an event setting. As a field initializer it is ready even
    /// before the base constructor runs.
    /// </summary>
    private readonly List<long>? buffIds = setting.EventSetting?.BuffIds is { } ids ? [.. ids] : null;

    protected override void PrepareGroup()
    {
        // Each kind of buff is initialised before it is applied, and the passives are prepared
        // last.
        PlayerGroup.InitHexaBuff(this);
        PlayerGroup.ApplyHexaBuff(this);
        PlayerGroup.InitConquestGroupBuff(this);
        PlayerGroup.ApplyGroupBuff(this);
        // Null skips the event buffs altogether; an empty list adds none but still calls
        // ApplyEventBuff.
        if (buffIds != null)
        {
            foreach (var id in buffIds)
                PlayerGroup.InitEventBuff(id);
            PlayerGroup.ApplyEventBuff(this);
        }
        PreparePassives();
    }
}

/// Adds the buffs that students of one school earn together.
public sealed class WeekDungeonBattle(BattleSetting setting) : AdventureBattle(setting)
{
    protected override void PrepareGroup()
    {
        PlayerGroup.InitGroupBuff(this);
        PlayerGroup.ApplyGroupBuff(this);
        PlayerGroup.InitHexaBuff(this);
        PlayerGroup.ApplyHexaBuff(this);
        PreparePassives();
    }

    public override TSSCharacter SpawnTSSCharacter(Vec2 direction, HeroSetting setting, BattleEntity executer, List<GroundPassiveSetting>? groundPassiveSettings)
    {
        var unit = base.SpawnTSSCharacter(direction, setting, executer, groundPassiveSettings);
        // PrepareGroup applied the buff to the group as it was then, so a unit that joins later
        // gets it here by itself.
        PlayerGroup.ApplyGroupBuff(this, unit);
        return unit;
    }
}

/// Two players' teams; both use their cards by themselves.
public sealed class ArenaBattle : Battle
{
    /// <summary>
    /// Typed as PlayerGroup, unlike the adventure's enemy, because this side also has skill cards
    /// and is spawned like the player's.
    /// </summary>
    private PlayerGroup enemyGroup = null!;

    public ArenaBattle(BattleSetting setting) : base(setting)
    {
        EventBroker = new BattleEventBroker(this);
        BattleSummary = new BattleSummary(this);
        CommandExecuter = new BattleCommandExecuter();
        CommandQueue = new LocalCommandQueue();
    }

    public override CharacterGroup EnemyGroup => enemyGroup;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        PlayerGroup = CreateSide(battleSetting.LeftTeam!);
        enemyGroup = CreateSide(battleSetting.RightTeam!);
        MapFriendOrFoe(PlayerGroup.GroupTag, enemyGroup.GroupTag);
        OnCharacterGroupInitialized();

        PlayerGroup CreateSide(TeamSetting team)
        {
            var group = TeamFactory.CreatePlayerGroup(this, team);
            group.PlayerSkillCardManager.SetAutoUse(true);
            group.PlayerSkillCardManager.IsAutoUseSummonTSS = true;
            return group;
        }
    }

    protected override void InitFormations(BattleSetting setting)
    {
        base.InitFormations(setting);
        // The right team is placed on the stage's enemy formations once the base has done its own
        // placing.
        PlaceFormations(Ground.Stage.EnemyFormations, setting.RightTeam);
    }

    protected override void PrepareGroup() => PreparePassives();

    public override void SpawnPlayerCharacters(bool isEnemy) =>
        SpawnPlayerCharacters(isEnemy ? enemyGroup : PlayerGroup, StartLocations(isEnemy ? Ground.Stage.EnemyFormations : Ground.Stage.Formations));

    /// The time limit counts every frame, those of a stopped timer too, and comes before any survivor.
    protected override void ProcessGameEnd()
    {
        // The order settles ties: if both teams fall in one frame, the player's loss is seen
        // first, and DecideWinner gives the fight to the enemy group.
        if (CurrentFrame >= MaxDurationFrame)
            EndBattle(BattleEndType.TimeOut);
        else if (!PlayerHasSurvivor)
            EndBattle(BattleEndType.AllNearlyDead);
        else if (!enemyGroup.HasSurvivor)
            EndBattle(BattleEndType.Clear);
    }

    /// On equal health the defender wins.
    protected override GroupTag DecideWinner(BattleEndType endType) => endType switch
    {
        BattleEndType.Clear => PlayerGroup.GroupTag,
        BattleEndType.TimeOut when GetCharacterGroupHPRate(PlayerGroup) > GetCharacterGroupHPRate(enemyGroup) => PlayerGroup.GroupTag,
        _ => enemyGroup.GroupTag,
    };

    /// <summary>
    /// Divides summed health by summed maximum and doesn't average the students' rates: 500 of 1000
    /// and 300 of 3000 make 800 of 4000, or 20%, not 30%. Units other than students don't count.
    /// </summary>
    public static BasisPoint GetCharacterGroupHPRate(CharacterGroup characterGroup)
    {
        var students = characterGroup.ActiveCharacters.Where(character => character.TacticEntityType == TacticEntityType.Student).ToList();
        return BasisPoint.FromLong(students.Sum(student => student.HitPoint)) / BasisPoint.FromLong(students.Sum(student => student.MaxHitPoint));
    }

    /// Ends the fight with a result that is known already.
    public void SkipBattle(BattleSummary battleSummary)
    {
        // The given summary replaces the battle's own just when Finish returns true; otherwise the
        // present one stays.
        if (Finish())
            BattleSummary = battleSummary;
    }
}
