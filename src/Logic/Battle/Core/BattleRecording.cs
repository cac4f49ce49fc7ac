/*
 * Captures a fought battle as data that can be written to JSON: the setting, the inputs in the
 * order they were entered, and the hashes of its frames. `BattleRecorder` builds the header when
 * it is constructed, then collects inputs through an event and hashes through `WriteFrame`. For a
 * replay, `Restore` puts the values kept beside the setting back onto it, and `BattleContentHash`
 * tells whether the same tables, grid and stage are in force. `TeamExtras` does for one side what
 * the header does for the whole setting.
 */
using System.IO.Hashing;

namespace Zorv.Battles;

/// <summary>Everything needed to fight one battle again, and the sums of its frames to compare with.</summary>
public sealed class BattleRecording
{
    public BattleRecordingHeader Header { get; set; } = new();

    public List<BattleInputEntry> Entries { get; } = [];

    /// <summary>In order. A recording that is kept for long may leave some out.</summary>
    public List<BattleFrameHash> Frames { get; } = [];

    public string ToJson() => JsonService.SerializePlainObject(this);

    /// <summary>
    /// A null result from the serializer becomes an InvalidDataException, so a caller never
    /// receives null.
    /// </summary>
    public static BattleRecording FromJson(string text) =>
        JsonService.DeserializePlainObject<BattleRecording>(text)
        ?? throw new InvalidDataException("The text holds no recording of a battle.");
}

/// <summary>The complete setting: its own JSON leaves out what the ground's row and the set-up fill in.</summary>
public sealed class BattleRecordingHeader
{
    /// <summary>
    /// Held by reference, not copied: `Restore` writes into this same object and returns it.
    /// </summary>
    public BattleSetting? Setting { get; set; }
    public StageTopography StageTopography { get; set; }
    public string? GroundSceneName { get; set; }
    public string? GroundGridFileName { get; set; }
    public string? GroundStageName { get; set; }
    public long TSSAirUnitHeight { get; set; }
    public long EventContentId { get; set; }
    public long FixedEchelonId { get; set; }
    /// <summary>
    /// Is 0 when the setting has no raid part; `Restore` then has nowhere to write it and skips it.
    /// </summary>
    public int LastBossIndex { get; set; }
    public TeamExtras? LeftTeam { get; set; }
    public TeamExtras? RightTeam { get; set; }
    /// <summary>
    /// Computed while recording, and compared with a freshly computed one before a replay starts.
    /// </summary>
    public BattleContentHash Content { get; set; }

    public static BattleRecordingHeader Of(BattleSetting setting, ulong tablesHash) => new()
    {
        Setting = setting,
        StageTopography = setting.StageTopography,
        GroundSceneName = setting.GroundSceneName,
        GroundGridFileName = setting.GroundGridFileName,
        GroundStageName = setting.GroundStageName,
        TSSAirUnitHeight = setting.TSSAirUnitHeight,
        EventContentId = setting.EventContentId,
        FixedEchelonId = setting.FixedEchelonId,
        LastBossIndex = setting.RaidSetting?.LastBossIndex ?? 0,
        LeftTeam = TeamExtras.Of(setting.LeftTeam),
        RightTeam = TeamExtras.Of(setting.RightTeam),
        Content = BattleContentHash.Of(setting, tablesHash),
    };

    /// <summary>
    /// Changes `Setting` in place, so a second call returns the same object with the same values
    /// written again. It has to run before the content hash is computed, because that hash reads
    /// the grid and stage names restored here.
    /// </summary>
    public BattleSetting Restore()
    {
        var setting = Setting ?? throw new InvalidDataException("The recording has no battle setting.");
        setting.StageTopography = StageTopography;
        // A null scene or stage name turns into an empty string, while the grid file name is
        // passed on as it is.
        setting.GroundSceneName = GroundSceneName ?? "";
        setting.GroundGridFileName = GroundGridFileName!;
        setting.GroundStageName = GroundStageName ?? "";
        setting.TSSAirUnitHeight = TSSAirUnitHeight;
        setting.EventContentId = EventContentId;
        setting.FixedEchelonId = FixedEchelonId;
        if (setting.RaidSetting is RaidSetting raid)
            raid.LastBossIndex = LastBossIndex;
        // Extras are null when the side had no team at recording time, and then nothing is filled
        // in.
        LeftTeam?.FillIn(setting.LeftTeam!);
        RightTeam?.FillIn(setting.RightTeam!);
        return setting;
    }

    public sealed class TeamExtras
    {
        public GroupTag GroupTag { get; set; }
        public long FormationGroupId { get; set; }
        public string? TSSSkillGroupId { get; set; }
        public int TSSSkillLevel { get; set; }
        public long OverrideTSSStartCoolTime { get; set; }
        public int HandCount { get; set; }

        // The side's range corrections, rates as raw basis points.
        public long SightRangeBase { get; set; }
        /// <summary>
        /// `Of` takes the `RawValue` and `FillIn` wraps the same number in a `BasisPoint` again, so
        /// no rounding comes between.
        /// </summary>
        public long SightRangeRate { get; set; }
        public long WeaponRangeBase { get; set; }
        public long WeaponRangeRate { get; set; }
        public long SkillRangeBase { get; set; }
        public long SkillRangeRate { get; set; }
        public bool SightRangeMax { get; set; }

        public static TeamExtras? Of(TeamSetting? team) => team is null ? null : new TeamExtras
        {
            GroupTag = team.GroupTag,
            FormationGroupId = team.FormationLocationKey.GroupId,
            TSSSkillGroupId = team.TSSSkillGroupId,
            TSSSkillLevel = team.TSSSkillLevel,
            OverrideTSSStartCoolTime = team.OverrideTSSStartCoolTime,
            HandCount = team.HandCount,
            SightRangeBase = team.StatCorrection.SightRangeBase,
            SightRangeRate = team.StatCorrection.SightRangeRate.RawValue,
            WeaponRangeBase = team.StatCorrection.WeaponRangeBase,
            WeaponRangeRate = team.StatCorrection.WeaponRangeRate.RawValue,
            SkillRangeBase = team.StatCorrection.SkillRangeBase,
            SkillRangeRate = team.StatCorrection.SkillRangeRate.RawValue,
            SightRangeMax = team.StatCorrection.SightRangeMax,
        };

        public void FillIn(TeamSetting team)
        {
            team.GroupTag = GroupTag;
            // Only the group id of the formation key is recorded; the key is rebuilt from it
            // instead of being assigned.
            team.InitFormationKey(FormationGroupId);
            team.TSSSkillGroupId = TSSSkillGroupId!;
            team.TSSSkillLevel = TSSSkillLevel;
            team.OverrideTSSStartCoolTime = OverrideTSSStartCoolTime;
            team.HandCount = HandCount;
            // Base and rate alternate for sight, weapon and skill, with the flag last. The three
            // bases share one type, so swapping two of them would still compile and would only
            // show as a differing battle.
            team.StatCorrection = new StatCorrection(SightRangeBase, new BasisPoint(SightRangeRate), WeaponRangeBase,
                new BasisPoint(WeaponRangeRate), SkillRangeBase, new BasisPoint(SkillRangeRate), SightRangeMax);
        }
    }
}

/// <summary>What a battle was fought with. Another world gives another battle, and the difference is no fault of the simulation.</summary>
public readonly record struct BattleContentHash(ulong Tables, ulong Grid, ulong Stage)
{
    /// <summary>
    /// Directory and extension are cut from the grid name before the path is built:
    /// "Maps/field.bytes" is looked up as "RawData/Ground/Grid/field" with ".bytes". The stage name
    /// is used unchanged. All three sums are of type ulong, so their order must follow the record's
    /// parameters.
    /// </summary>
    public static BattleContentHash Of(BattleSetting setting, ulong tables) => new(
        tables,
        Sum(TableService.LoadBytes("RawData/Ground/Grid/" + Path.GetFileNameWithoutExtension(setting.GroundGridFileName), ".bytes")),
        XXHashService.CalculateHash64(TableService.Load("RawData/Ground/Stage/" + setting.GroundStageName, ".json")));

    /// <summary>
    /// A grid that cannot be loaded counts as 0, so two runs that both lack it still agree on this
    /// part.
    /// </summary>
    private static ulong Sum(byte[]? bytes) => bytes is null ? 0 : XxHash64.HashToUInt64(bytes);
}

/// <summary>Writes down a battle while it is fought.</summary>
public sealed class BattleRecorder
{
    private readonly Battle battle;
    private readonly BattleFrameHasher hasher = new();

    /// <summary>`tablesHash` names the design tables in force.</summary>
    public BattleRecorder(Battle battle, BattleInput input, ulong tablesHash)
    {
        this.battle = battle;
        Recording.Header = BattleRecordingHeader.Of(battle.Setting, tablesHash);
        // Inputs entered before this point are not in the recording, so the recorder has to exist
        // before the first one.
        input.Entered += Recording.Entries.Add;
    }

    public BattleRecording Recording { get; } = new();

    /// <summary>To be called after each `Battle.Update`. While the battle is paused or over there are no new frames.</summary>
    public void WriteFrame()
    {
        // The pattern fails on an empty list, so the first call writes in any case. After that
        // only a new frame number counts: with 41 as the last entry, a call at frame 41 adds
        // nothing and a call at 42 adds one hash.
        if (Recording.Frames is not [.., var last] || last.Frame != battle.CurrentFrame)
            Recording.Frames.Add(hasher.Compute(battle));
    }
}
