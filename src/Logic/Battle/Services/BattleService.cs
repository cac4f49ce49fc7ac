/*
 * Answers stateless questions about a battle from the objects and numbers passed in. The side and
 * direction helpers look up a group by its tag and fall back to fixed values when it is missing.
 * The time helpers convert at 30 logic frames a second, and two switches map between battle kinds
 * and echelon types. The raid methods share one path: a known phase is returned as it is,
 * otherwise the boss is looked up in the stage data and GetRaidBossPhase derives the phase from
 * its hit points.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>Questions about a battle as a whole: its sides, its clock, its kind, and the phase in which a raid boss returns.</summary>
public static class BattleService
{
    /// <summary>
    /// A tick is 100 nanoseconds, so a thirtieth of a second is 333333.3 ticks, rounded up here.
    /// Thirty frames therefore give 10000020 ticks, slightly more than one second.
    /// </summary>
    private const long TicksPerFrame = 333334;
    private const double FramesPerMillisecond = 0.03;

    // Sides.

    public static TargetSideId GetObstacleTargetSide(GroundObstacle obstacle, GroupTag tag)
    {
        // The sides are flags: an obstacle occupied by both groups yields Ally and Enemy together,
        // and one occupied by neither becomes Neutral instead of None.
        var side = (obstacle.IsOccupiedByPlayer(tag) ? TargetSideId.Ally : TargetSideId.None)
            | (obstacle.IsOccupiedByEnemy(tag) ? TargetSideId.Enemy : TargetSideId.None);
        return side == TargetSideId.None ? TargetSideId.Neutral : side;
    }

    /// <summary>
    /// One shared flag is enough: Ally with Enemy against Enemy is true, while None matches
    /// nothing, not even None.
    /// </summary>
    public static bool HasTargetSide(TargetSideId lhs, TargetSideId rhs) => (lhs & rhs) != 0;

    public static bool HasAliveState(AliveState lhs, AliveState rhs) => (lhs & rhs) != 0;

    /// <summary>
    /// A missing group gives Vec2.Zero, which the caller can't tell from a group centred on the
    /// origin.
    /// </summary>
    public static Vec2 GetAllyCenter(Battle battle, GroupTag tag) => battle.FindGroup(tag)?.Center ?? Vec2.Zero;

    public static Vec2 GetEnemyCenter(Battle battle, GroupTag tag) => battle.FindOppositeGroup(tag)?.Center ?? Vec2.Zero;

    public static Vec2 GetAllyToEnemyDirection(Battle battle, GroupTag tag) =>
        GetDirection(battle.FindGroup(tag), battle.FindOppositeGroup(tag));

    public static Vec2 GetEnemyToAllyDirection(Battle battle, GroupTag tag) =>
        GetDirection(battle.FindOppositeGroup(tag), battle.FindGroup(tag));

    /// <summary>
    /// Falls back step by step. Without a fromGroup the direction is the reverse of the way toGroup
    /// faces, or zero if both are missing. With a toGroup that is missing or has no survivor,
    /// fromGroup keeps its own Forward. Otherwise it is the unit vector between the centres: from
    /// (0, 0) to (0, 5) gives (0, 1).
    /// </summary>
    public static Vec2 GetDirection(CharacterGroup? fromGroup, CharacterGroup? toGroup)
    {
        if (fromGroup is null)
            return toGroup is null ? Vec2.Zero : -toGroup.Forward;
        return toGroup is not { HasSurvivor: true } ? fromGroup.Forward : (toGroup.Center - fromGroup.Center).Normalized;
    }

    /// <summary>
    /// A character counts only if school and weapon both match. The count is tested even when it is
    /// zero, so a constraint can also demand that nobody matches.
    /// </summary>
    public static bool IsMatch(CharacterGroup echelon, EchelonConstraint constraint)
    {
        var count = 0;
        foreach (var character in echelon.ActiveCharacters)
            if (constraint.SchoolConstraint.IsMatch(character.School) && constraint.WeaponConstraint.IsMatch(character.WeaponType))
                count++;
        return constraint.CountConstraint.IsMatch(count);
    }

    public static EntityId GetSummonerEntityId(BattleEntity? battleEntity) =>
        battleEntity is SummonedCharacter { Summoner: BattleEntity summoner } ? summoner.EntityId : EntityId.Invalid;

    // Time. The largest number of either size stands for "without end" and stays so.

    public static TimeSpan LogicFrameToTimeSpan(int frame) => new(frame * TicksPerFrame);

    /// <summary>
    /// The largest value is tested before the multiplication, so it maps exactly to int.MaxValue.
    /// Otherwise 1000 milliseconds give 30 frames.
    /// </summary>
    public static int MilliSecondToLogicFrame(long milliSecond) =>
        milliSecond == long.MaxValue ? int.MaxValue : Truncate.ToInt32(milliSecond * FramesPerMillisecond);

    public static int MilliSecondToLogicFrame(int milliSecond) =>
        milliSecond == int.MaxValue ? int.MaxValue : Truncate.ToInt32(milliSecond * FramesPerMillisecond);

    // Kinds of battle and the echelons that fight them.

    public static EchelonType GetEchelonType(BattleTypes battleTypes) => battleTypes switch
    {
        BattleTypes.Adventure or BattleTypes.TutorialAdventure => EchelonType.Adventure,
        BattleTypes.ScenarioMode => EchelonType.Scenario,
        BattleTypes.WeekDungeonChaserA => EchelonType.WeekDungeonChaserA,
        BattleTypes.WeekDungeonBlood => EchelonType.WeekDungeonBlood,
        BattleTypes.WeekDungeonChaserB => EchelonType.WeekDungeonChaserB,
        BattleTypes.WeekDungeonChaserC => EchelonType.WeekDungeonChaserC,
        BattleTypes.WeekDungeonFindGift => EchelonType.WeekDungeonFindGift,
        BattleTypes.EventContent => EchelonType.EventContent,
        BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid or BattleTypes.Raid =>
            EchelonType.Raid,
        BattleTypes.Arena => EchelonType.ArenaAttack,
        BattleTypes.TimeAttack => EchelonType.TimeAttack,
        BattleTypes.WorldRaid => EchelonType.WorldRaid,
        BattleTypes.Conquest => EchelonType.Conquest,
        _ => throw new NotSupportedException($"No echelon fights battles of the kind {battleTypes}."),
    };

    /// <summary>
    /// Not an exact inverse of GetEchelonType: the special raid kinds come back as plain Raid,
    /// TutorialAdventure as Adventure, and both arena echelons lead to Arena. A type without an arm
    /// throws.
    /// </summary>
    public static BattleTypes GetBattleTypes(EchelonType echelonType) => echelonType switch
    {
        EchelonType.Adventure => BattleTypes.Adventure,
        EchelonType.Raid => BattleTypes.Raid,
        EchelonType.ArenaAttack or EchelonType.ArenaDefence => BattleTypes.Arena,
        EchelonType.WeekDungeonChaserA => BattleTypes.WeekDungeonChaserA,
        EchelonType.Scenario => BattleTypes.ScenarioMode,
        EchelonType.WeekDungeonBlood => BattleTypes.WeekDungeonBlood,
        EchelonType.WeekDungeonChaserB => BattleTypes.WeekDungeonChaserB,
        EchelonType.WeekDungeonChaserC => BattleTypes.WeekDungeonChaserC,
        EchelonType.WeekDungeonFindGift => BattleTypes.WeekDungeonFindGift,
        EchelonType.EventContent => BattleTypes.EventContent,
        EchelonType.SchoolDungeonA => BattleTypes.SchoolDungeonA,
        EchelonType.SchoolDungeonB => BattleTypes.SchoolDungeonB,
        EchelonType.SchoolDungeonC => BattleTypes.SchoolDungeonC,
        EchelonType.TimeAttack => BattleTypes.TimeAttack,
        EchelonType.Conquest => BattleTypes.Conquest,
        _ => throw new NotSupportedException($"The echelon {echelonType} fights no battles of its own."),
    };

    // Raid bosses. A phase that the server knows is kept; otherwise the hit points tell it.

    public static int GetRaidBossPhaseForRaid(ContentType contentType, long uniqueId, long bossCurrentHP, int bossIndex,
        long bossCurrentPhase)
    {
        // Only a negative phase means unknown; 0 is a known phase and is returned without looking
        // at the hit points.
        if (bossCurrentPhase >= 0)
            return (int)bossCurrentPhase;
        var stage = DataManager.Need<RaidData>().GetStage(contentType, uniqueId)
            ?? throw new KeyNotFoundException($"There is no {contentType} stage {uniqueId}.");
        return GetRaidBossPhase(stage.BossCharacterIds[bossIndex], bossCurrentHP);
    }

    public static int GetRaidBossPhaseForWorldRaid(long uniqueId, long bossCurrentHP, int bossIndex, long bossCurrentPhase) =>
        bossCurrentPhase >= 0
        ? (int)bossCurrentPhase
        : GetRaidBossPhase(DataManager.Need<WorldRaidData>().GetStage(uniqueId).BossCharacterId(bossIndex), bossCurrentHP);

    /// <summary>The phase of the lowest threshold that the hit points have reached.</summary>
    public static int GetRaidBossPhase(long bossCharacterId, long bossCurrentHP)
    {
        var characters = DataManager.Need<CharacterData>();
        var (phase, best) = (0, int.MaxValue);
        // A boss without rows stays in phase 0.
        foreach (var row in characters.GetExternalBTExcels(characters.GetCharacterData(bossCharacterId).ExternalBTId) ?? [])
        {
            if (row.ExternalBehavior is not (ExternalBehavior.ChangePhase or ExternalBehavior.ForceChangePhase)
                || row.ExternalBTTrigger != ExternalBTTrigger.HPUnder)
                continue;
            var threshold = Number(row.TriggerArgument);
            // A threshold is reached when the hit points are equal to it or below, and the lowest
            // reached one wins. With 5000 for phase 1 and 2000 for phase 2, 6000 hit points give
            // 0, 3000 give 1 and 2000 give 2. Row order doesn't matter, except that the first of
            // two equal thresholds is kept.
            if (threshold >= best || threshold < bossCurrentHP)
                continue;
            // The argument of ForceChangePhase may be a comma-separated list whose first entry is
            // the phase; that of ChangePhase must be a single number, or parsing throws.
            phase = Number(row.ExternalBehavior == ExternalBehavior.ForceChangePhase ? row.BehaviorArgument.Split(',')[0]
                : row.BehaviorArgument);
            best = threshold;
        }
        return phase;

        static int Number(string text) => int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);
    }
}
