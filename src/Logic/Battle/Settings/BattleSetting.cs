/*
 * Describes a battle before it starts: its kind, seed, duration, ground, both teams and the extras
 * of raids, events and time attacks. The constructors that take a ground, or a caller that fills
 * the fields itself, run InitGround, which copies scene, stage and topography out of the ground
 * row. JSON carries the ground's id but not the other copied values, so a setting that was read
 * back lacks them until InitGround runs again. Equality rests on type, seed, scene and stage names
 * and both teams, and so on the equality that TeamSetting and HeroSetting define.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

[Flags]
public enum BattleTypes
{
    None = 0,
    Adventure = 1,
    ScenarioMode = 2,
    WeekDungeonChaserA = 4,
    WeekDungeonBlood = 8,
    WeekDungeonChaserB = 16,
    WeekDungeonChaserC = 32,
    WeekDungeonFindGift = 64,
    EventContent = 128,
    TutorialAdventure = 256,
    SingleRaid = 2048,
    MultiRaid = 4096,
    PracticeRaid = 8192,
    EliminateRaid = 16384,
    Arena = 2097152,
    TimeAttack = 8388608,
    SchoolDungeonA = 33554432,
    SchoolDungeonB = 67108864,
    SchoolDungeonC = 134217728,
    WorldRaid = 268435456,
    Conquest = 536870912,
    /// <summary>
    /// A mask over the five week dungeon bits: 4 + 8 + 16 + 32 + 64 = 124. Test membership with
    /// &amp;, since a single kind never equals its mask.
    /// </summary>
    WeekDungeon = 124,
    SchoolDungeon = 234881024,
    /// <summary>
    /// 2048 + 4096 + 8192 + 16384 = 30720. WorldRaid has its own bit outside this mask, so IsRaid
    /// is false for it.
    /// </summary>
    Raid = 30720,
    /// <summary>
    /// 511 for the bits from Adventure to TutorialAdventure, plus SchoolDungeon and Conquest. The
    /// raids, WorldRaid and TimeAttack aren't in it, and a new kind joins only when its bit is
    /// added to this number.
    /// </summary>
    PvE = 771752447,
    PvP = Arena,
    All = -1,
}

/// <summary>Everything that a battle is told before it begins. Two battles with equal settings and equal commands run alike.</summary>
public class BattleSetting : IEquatable<BattleSetting>
{
    /// <summary>Stands for "no limit".</summary>
    public const int Unlimited = int.MaxValue;

    public BattleTypes BattleType;
    /// <summary>
    /// Only 32 bits wide: the arena factory keeps the low half of its long seed, so 4294967297
    /// becomes 1.
    /// </summary>
    public int RandomSeed;
    /// <summary>In logic frames, 30 a second.</summary>
    public int BattleDurationInFrame;
    public TeamSetting? LeftTeam;
    public TeamSetting? RightTeam;
    public long GroundUniqueId;
    public long StageId;
    public TacticEnvironment EnvironmentType;
    [JsonIgnore] public StageTopography StageTopography;
    [JsonIgnore] public string GroundSceneName = "";
    [JsonIgnore] public string? GroundGridFileName;
    [JsonIgnore] public string GroundStageName = "";
    [JsonIgnore] public bool HideBattleUIFromScratch;
    [JsonIgnore] public long TSSAirUnitHeight;
    public bool IsBoss;
    public List<ClanAssistUseInfo>? ClanAssistUseInfo;
    public RaidSetting? RaidSetting;
    public EventBattleSetting? EventSetting;
    public TimeAttackSetting? TimeAttackSetting;
    public long ConquestGroupBuffId;
    public ConquestEnemyType ConquestEnemyType;
    [JsonIgnore] public long EventContentId;
    [JsonIgnore] public long FixedEchelonId;
    [JsonIgnore] public Dictionary<TacticEntityType, List<long>>? BattleRewardItems;

    public BattleSetting()
    {
    }

    public BattleSetting(BattleTypes battleType, GroundExcel ground) : this(battleType, ground, null, null)
    {
    }

    public BattleSetting(BattleTypes battleType, GroundExcel ground, TeamSetting? leftTeam, TeamSetting? rightTeam)
    {
        BattleType = battleType;
        InitGround(ground, 0);
        LeftTeam = leftTeam;
        RightTeam = rightTeam;
    }

    [JsonIgnore] public int RaidBossInitialPhase => RaidSetting?.RaidBossInitialPhase ?? 0;

    [JsonIgnore] public bool IsRaid => (BattleType & BattleTypes.Raid) != 0;

    /// <summary>Each boss or phase of a raid has its own stage on the same ground.</summary>
    public void InitGround(GroundExcel ground, int stageIndex)
    {
        // Checked before the first assignment, so a bad index leaves the setting as it was. A
        // ground without stages fails even for index 0, and with it the constructors that take a
        // ground.
        if (stageIndex < 0 || stageIndex >= ground.StageFileNameLength)
            throw new ArgumentOutOfRangeException(nameof(stageIndex), $"Ground {ground.Id} has no stage {stageIndex}.");
        HideBattleUIFromScratch = ground.UIBattleHideFromScratch;
        GroundUniqueId = ground.Id;
        GroundSceneName = "Scenes/" + ground.GroundSceneName;
        // Keeps what follows the last slash: "Town/Street" gives "Street". Without a slash
        // LastIndexOf returns -1, the range starts at 0 and the whole name stays.
        GroundGridFileName = ground.GroundSceneName[(ground.GroundSceneName.LastIndexOf('/') + 1)..];
        GroundStageName = ground.StageFileName(stageIndex);
        StageTopography = ground.StageTopography;
        TSSAirUnitHeight = ground.TSSAirUnitHeight;
    }

    /// <summary>
    /// Copies the ids into a new list, so later changes to the caller's collection don't show here.
    /// An earlier EventSetting is replaced, not extended.
    /// </summary>
    public void InitEvent(IEnumerable<long> buffIds) => EventSetting = new EventBattleSetting { BuffIds = [.. buffIds] };

    public override string ToString() => $"{BattleType}/{RandomSeed}/{GroundSceneName}/{GroundStageName}";

    public bool Equals(BattleSetting? other) => ReferenceEquals(this, other) || (other is not null && BattleType == other.BattleType
        && RandomSeed == other.RandomSeed && GroundSceneName == other.GroundSceneName && GroundStageName == other.GroundStageName
        && LeftTeam == other.LeftTeam && RightTeam == other.RightTeam);

    public override bool Equals(object? other) => Equals(other as BattleSetting);

    /// <summary>Counts the ground, which equality leaves out: equal settings can hash differently, so they are no keys.</summary>
    public override int GetHashCode() =>
        HashFold.Of((int)BattleType, RandomSeed, LeftTeam?.GetHashCode() ?? 0, RightTeam?.GetHashCode() ?? 0, GroundUniqueId.GetHashCode());

    public static bool operator ==(BattleSetting? a, BattleSetting? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(BattleSetting? a, BattleSetting? b) => !(a == b);
}

public class EventBattleSetting
{
    public List<long> BuffIds = [];
}

public class TimeAttackSetting
{
    public bool IsPractice;
    public long TimeAttackServerId;
    public long TimeAttackSeasonId;
    public string? SecretCode;
    public long GeasId;
    public long DungeonId;
}
