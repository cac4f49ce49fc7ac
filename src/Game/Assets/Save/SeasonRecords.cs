/*
 * Stores what a player has seen and chosen in raids and conquest events, sorted by season or
 * event. The raid records compare their stored season with the current one or keep an entry for
 * each, so that a new season starts afresh. Conquest maps are made on first request, and a
 * repeated event copies its parent's. Most changing methods also save, but values handed out by
 * getters are the live ones, and a caller that alters them must call Save itself.
 */
using Newtonsoft.Json;
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Assets;

public sealed class WorldRaidSaveData : ClientSaveData
{
    /// <summary>
    /// By season id. Earlier seasons stay beside the current one.
    /// </summary>
    public Dictionary<long, WorldRaidSeasonSaveData>? SeasonSaveDataDic = [];

    public sealed class WorldRaidSeasonSaveData
    {
        public Dictionary<long, BossAppearState>? BossAppearDic = [];
        public List<long>? PlayedUnlockStageIDs = [];
        public SortingRule SortingRule = SortingRule.Name;
        public SortingOrder SortingOrder = SortingOrder.Descending;
        public WorldRaidDifficulty LatestSelectDifficulty = WorldRaidDifficulty.A;
        public List<long>? SpecificBossOpenCheckGroupIds = [];
        public bool PlayedLocationAnimation;
        public bool CheckFavorBuffGuide;

        /// <summary>
        /// A list is null when the file lacks it. The getters below rely on this check and return
        /// the lists without testing them.
        /// </summary>
        public bool Validate() => BossAppearDic != null && PlayedUnlockStageIDs != null && SpecificBossOpenCheckGroupIds != null;
    }

    /// <summary>
    /// One broken season discards them all. An empty record fails too, but its defaults are just as
    /// empty, so nothing is lost.
    /// </summary>
    public override bool Validate() =>
        SeasonSaveDataDic is { Count: > 0 } seasons && seasons.Values.All(static season => season?.Validate() == true);

    public override void SetDefaultData() => SeasonSaveDataDic = [];

    /// <summary>Of the season that runs now; made at its first use.</summary>
    public WorldRaidSeasonSaveData GetSeasonSaveData()
    {
        var seasons = SeasonSaveDataDic ??= [];
        var id = AssetHost.WorldRaidSeasonId();
        // The new season is only in memory at first; it reaches the file with the next Change or
        // Save.
        return seasons.TryGetValue(id, out var season) ? season : seasons[id] = new();
    }

    /// <summary>
    /// Returns the stored dictionary itself. SetAppearState changes and saves in one step, while a
    /// direct edit needs its own Save.
    /// </summary>
    public Dictionary<long, BossAppearState> GetBossAppearDic() => GetSeasonSaveData().BossAppearDic!;

    public List<long> GetPlayedUnlockStageIDs() => GetSeasonSaveData().PlayedUnlockStageIDs!;

    public SortingRule GetSortingRule() => GetSeasonSaveData().SortingRule;

    public SortingOrder GetSortingOrder() => GetSeasonSaveData().SortingOrder;

    public WorldRaidDifficulty GetLatestSelectDifficulty() => GetSeasonSaveData().LatestSelectDifficulty;

    public List<long> GetSpecificBossOpenCheckGroupIds() => GetSeasonSaveData().SpecificBossOpenCheckGroupIds!;

    public bool GetPlayedLocationAnimation() => GetSeasonSaveData().PlayedLocationAnimation;

    public bool GetCheckFavorBuffGuide() => GetSeasonSaveData().CheckFavorBuffGuide;

    public void SetAppearState(long groupId, BossAppearState state) => Change(season => season.BossAppearDic![groupId] = state);

    public void SetPlayedLocationAnimation() => Change(static season => season.PlayedLocationAnimation = true);

    /// <summary>
    /// Does not look for the id first, so a repeated call stores it again.
    /// </summary>
    public void SetPlayedUnlockStageID(long stageId) => Change(season => season.PlayedUnlockStageIDs!.Add(stageId));

    public void SetLatestSelectedDifficulty(WorldRaidDifficulty difficulty) => Change(season => season.LatestSelectDifficulty = difficulty);

    public void SetSortingOption(SortingRule rule, SortingOrder order)
    {
        // Choosing the same sorting again costs no serialising or writing.
        if ((GetSortingRule(), GetSortingOrder()) != (rule, order))
            Change(season => (season.SortingRule, season.SortingOrder) = (rule, order));
    }

    public void SetSpecificBossOpenGroupId(long groupId) => Change(season => (season.SpecificBossOpenCheckGroupIds ??= []).Add(groupId));

    public void SaveFavorBuffGuide() => Change(static season => season.CheckFavorBuffGuide = true);

    /// <summary>
    /// Setters go through here, so that the change lands in the season that runs now and is saved
    /// at once.
    /// </summary>
    private void Change(Action<WorldRaidSeasonSaveData> change)
    {
        change(GetSeasonSaveData());
        Save();
    }
}

public sealed class EliminateRaidSaveData : ClientSaveData
{
    private const int BossCount = 3;

    /// <summary>
    /// SetDefaultData leaves this alone, so SetCurrentSeason still recognises the season after a
    /// reset.
    /// </summary>
    public long CurrentSeasonId;

    /// <summary>By boss group: the highest difficulty whose opening was shown.</summary>
    public Dictionary<string, Difficulty>? HighestDifficultyDic = [];

    /// <summary>By the boss's place in the lobby.</summary>
    public Dictionary<int, Difficulty>? lastPlayedDifficultyIndexDic = [];

    /// <summary>
    /// The count and the three lookups together allow exactly the keys 0, 1 and 2. A new record is
    /// empty and so fails, which is how it gets its three entries.
    /// </summary>
    public override bool Validate() =>
        lastPlayedDifficultyIndexDic?.Count == BossCount && Enumerable.Range(0, BossCount).All(lastPlayedDifficultyIndexDic.ContainsKey);

    public override void SetDefaultData()
    {
        HighestDifficultyDic = [];
        lastPlayedDifficultyIndexDic = Enumerable.Range(0, BossCount).ToDictionary(static boss => boss, static _ => Difficulty.Normal);
    }

    public void SetCurrentSeason(long seasonId, Dictionary<string, Difficulty> PlayableHighestDifficulty)
    {
        // Within the same season the call does nothing, even if the given difficulties differ from
        // the stored ones.
        if (seasonId == CurrentSeasonId)
            return;
        // Keeps the caller's dictionary itself, not a copy, so later changes to it show up here as
        // well.
        HighestDifficultyDic = PlayableHighestDifficulty;
        CurrentSeasonId = seasonId;
        // The keys are copied first, so that the loop does not walk the dictionary it writes to.
        // The dictionary must exist, which Validate ensures on loading.
        foreach (var boss in lastPlayedDifficultyIndexDic!.Keys.ToArray())
            lastPlayedDifficultyIndexDic[boss] = Difficulty.Normal;
        Save();
    }

    public void SaveLastPlayedDifficulty(int bossIndex, Difficulty difficulty)
    {
        // An unknown place is ignored, because a fourth key would make Validate refuse the record
        // at the next load.
        if (lastPlayedDifficultyIndexDic?.ContainsKey(bossIndex) != true)
            return;
        lastPlayedDifficultyIndexDic[bossIndex] = difficulty;
        Save();
    }
}

public sealed class RaidStageUnlockSaveData : ClientSaveData
{
    /// <summary>
    /// Null after reading a file that lacks it, as Validate is not overridden here; readers have to
    /// allow for that.
    /// </summary>
    public List<long>? AlreadyUnlock = [];

    public override void SetDefaultData() => AlreadyUnlock = [];
}

public sealed class RaidDifficultyFilterSaveData : ClientSaveData
{
    public long SeasonId;
    public RaidDifficultyFilter Filter;

    /// <summary>
    /// Stored as a number, so the order of the members must stay.
    /// </summary>
    public enum RaidDifficultyFilter { All, Normal, Hard, VeryHard, HardCore, Extreme, Insane, Torment }

    public override bool Validate() => SeasonId == 0 || DataManager.Get<RaidData>()?.GetRaidSeasonInfo(ContentType.Raid, SeasonId) == null;

    public override void SetDefaultData() => (SeasonId, Filter) = (0, RaidDifficultyFilter.All);

    public void CheckCurrentSeason()
    {
        // Returns early while the season is the same. When the stored season is 12 and 13 now
        // runs, the filter goes back to All and both values are saved.
        if (AssetHost.RaidSeasonId() is var current && current == SeasonId)
            return;
        SeasonId = current;
        Filter = RaidDifficultyFilter.All;
        Save();
    }

    public void SaveFilter(RaidDifficultyFilter difficulty)
    {
        if (difficulty == Filter)
            return;
        Filter = difficulty;
        Save();
    }

    public RaidDifficultyFilter GetFilter() => Filter;
}

/// <summary>Conquest maps by event.</summary>
public sealed class ConquestSaveDataDict : ClientSaveData
{
    public Dictionary<long, ConquestSaveData>? EventIdConquestMainstorySaveDict = [];

    /// <summary>
    /// One map that fails resets the maps of all events. An empty dictionary passes, so a new
    /// record is not written on loading.
    /// </summary>
    public override bool Validate() => EventIdConquestMainstorySaveDict?.Values.All(static save => save?.Validate() == true) == true;

    public override void SetDefaultData() => EventIdConquestMainstorySaveDict = [];

    /// <summary>
    /// Copies each map with its own Clone, so the copies have their sorting rule, sorting order,
    /// event id and single erosions reset, unlike a plain JSON copy.
    /// </summary>
    public override object Clone() =>
        new ConquestSaveDataDict
        {
            EventIdConquestMainstorySaveDict = EventIdConquestMainstorySaveDict?.ToDictionary(static save =>
            save.Key, static save => save.Value.Clone())
        };

    /// <summary>A repeated event begins with what the player saw in the first one.</summary>
    public ConquestSaveData GetConquestMainstorySaveDataByEventContentId(long eventContentId)
    {
        // Stored in the field at once, so the nested call for the parent adds to the same
        // dictionary.
        var saves = EventIdConquestMainstorySaveDict ??= [];
        if (saves.TryGetValue(eventContentId, out var known))
            return known;
        ConquestSaveData save;
        if (AssetHost.ParentConquestEvent(eventContentId) is long parent)
        {
            // The parent is made and saved first if it is missing. With event 20 repeating event
            // 10 and neither known, 10 gets defaults and is stored, then 20 gets a copy of it. The
            // chain of parents has to end, or the calls would not.
            save = GetConquestMainstorySaveDataByEventContentId(parent).Clone();
        }
        else
        {
            save = new();
            save.SetDefaultData();
        }
        // Stored before it is returned, so later calls get the same object and changes to it are
        // kept by the next Save.
        saves.Add(eventContentId, save);
        Save();
        return save;
    }
}

public sealed class ConquestSaveData
{
    /// <summary>
    /// The sorting rules that a conquest map accepts; Validate replaces any other with
    /// ConquestStep.
    /// </summary>
    private static readonly SortingRule[] Rules =
        [SortingRule.ConquestStep, SortingRule.ConquestBaseLevel, SortingRule.EventItem, SortingRule.EventToken1, SortingRule.EventToken2,
            SortingRule.EventToken3];

    public long EventContentId;
    public StageDifficulty StageDifficulty;
    public Dictionary<StageDifficulty, int>? CurrentViewingStepDict;

    /// <summary>-1 is none.</summary>
    public Dictionary<StageDifficulty, int>? MaxOpenedStepDict;
    public List<TileMapEventDB>? TileMapEventDBList;
    public List<ErosionToPlay>? ErosionToPlayList;
    public SortingRule SortingRule;
    public SortingOrder SortingOrder;
    public Dictionary<int, StepState>? StepToStateDict;
    public Dictionary<int, bool>? StepToIndividualErosion;

    public sealed class TileMapEventDB
    {
        public ulong TileMapHash;
        public long TileMapEventUniqueId;
    }

    public sealed class ErosionToPlay
    {
        public int Step;
        public DateTime CreateDate;
    }

    /// <summary>
    /// Built anew at each read, so take it once before a loop. Adding to the set does not change
    /// the record; use AddTileMapEventDBs for that.
    /// </summary>
    [JsonIgnore]
    public HashSet<(ulong TileMapHash, long TileMapEventUniqueId)> TileMapEventDBs =>
    [.. (TileMapEventDBList ?? []).Select(static shown => (shown.TileMapHash, shown.TileMapEventUniqueId))];

    /// <summary>
    /// Pairs are not checked against those already stored; a double one disappears in the set
    /// above. The caller saves.
    /// </summary>
    public void AddTileMapEventDBs(IEnumerable<(ulong, long)> events) =>
        (TileMapEventDBList ??= [])
        .AddRange(events.Select(static shown => new TileMapEventDB { TileMapHash = shown.Item1, TileMapEventUniqueId = shown.Item2 }));

    public void SetDefaultData()
    {
        // Each difficulty needs an entry in both dictionaries, because Validate refuses a map that
        // lacks one.
        var difficulties = Enum.GetValues<StageDifficulty>();
        StageDifficulty = StageDifficulty.Normal;
        StepToStateDict = [];
        StepToIndividualErosion = [];
        TileMapEventDBList = [];
        ErosionToPlayList = [];
        CurrentViewingStepDict = difficulties.ToDictionary(static difficulty => difficulty, static _ => 0);
        MaxOpenedStepDict = difficulties.ToDictionary(static difficulty => difficulty, static _ => -1);
        SortingRule = SortingRule.ConquestStep;
        SortingOrder = SortingOrder.Descending;
    }

    /// <summary>Mends the sorting rule on the way.</summary>
    public bool Validate()
    {
        // Adding a member to StageDifficulty makes existing maps fail here, as they have no entry
        // for it, and the owner then resets all of its events.
        if (CurrentViewingStepDict == null || MaxOpenedStepDict == null || TileMapEventDBList == null || ErosionToPlayList == null
            || StepToStateDict == null || StepToIndividualErosion == null
            || !Enum.GetValues<StageDifficulty>()
            .All(difficulty => CurrentViewingStepDict.ContainsKey(difficulty) && MaxOpenedStepDict.ContainsKey(difficulty))
            || !StepToStateDict.Values.All(Enum.IsDefined)
            || StageDifficulty is not (StageDifficulty.Normal or StageDifficulty.Hard or StageDifficulty.VeryHard))
            return false;
        // An unsuitable rule is no reason to lose the progress, so it is replaced and not refused.
        if (!Rules.Contains(SortingRule))
            SortingRule = SortingRule.ConquestStep;
        return true;
    }

    /// <summary>What was seen, without the lists' order and the single erosions.</summary>
    public ConquestSaveData Clone()
    {
        // The JSON copy shares no lists with the source, so progress in one event does not appear
        // in the other. Steps, tile map events and ErosionToPlayList are carried over.
        var copy = (ConquestSaveData)SaveDataFile.Copy(this);
        // The dictionary key tells which event the copy belongs to, so the source's id must not
        // remain.
        copy.EventContentId = 0;
        copy.SortingRule = SortingRule.ConquestStep;
        copy.SortingOrder = SortingOrder.Descending;
        copy.StepToIndividualErosion = [];
        return copy;
    }
}
