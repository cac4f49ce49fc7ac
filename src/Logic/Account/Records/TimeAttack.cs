/*
 * Records the rooms of time attack dungeons, the battles fought in them and the characters used. A
 * room stores its battles and dates, and derives the play count, the score, the use of a borrowed
 * character and its end from them at each read, so adding a battle to BattleHistoryDBs updates
 * them all. The searches for the best room and the reward history both start from Today, which
 * leaves out practice rooms and those of other game days.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class TimeAttackDungeonCharacterDB
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public int StarGrade { get; set; }
    public int Level { get; set; }
    public bool HasWeapon { get; set; }
    public bool IsAssist { get; set; }

    public TimeAttackDungeonCharacterDB()
    {
    }

    /// <summary>
    /// Copies the values as they are at the time of the battle, so a later level-up doesn't alter
    /// the history. Any weapon that is passed counts, whatever its level.
    /// </summary>
    public TimeAttackDungeonCharacterDB(CharacterDB characterDB, WeaponDB? weaponDB)
    {
        ServerId = characterDB.ServerId;
        UniqueId = characterDB.UniqueId;
        StarGrade = characterDB.StarGrade;
        Level = characterDB.Level;
        HasWeapon = weaponDB != null;
    }

    /// <summary>
    /// The cast selects the constructor above; without it this one would call itself, which doesn't
    /// compile. The server id is then replaced by the encoded one of the lent character. The choice
    /// goes by the declared type, so a lent character held in a CharacterDB variable is not marked
    /// as an assist.
    /// </summary>
    public TimeAttackDungeonCharacterDB(AssistCharacterDB characterDB, WeaponDB? weaponDB) : this((CharacterDB)characterDB, weaponDB) =>
        (ServerId, IsAssist) = (characterDB.AssistCharacterServerId, true);
}

public class TimeAttackDungeonBattleHistoryDB
{
    public TimeAttackDungeonType DungeonType { get; set; }
    public long GeasId { get; set; }
    public long DefaultPoint { get; set; }
    public long ClearTimePoint { get; set; }
    public long EndFrame { get; set; }
    public List<TimeAttackDungeonCharacterDB> MainCharacterDBs { get; set; } = [];
    public List<TimeAttackDungeonCharacterDB> SupportCharacterDBs { get; set; } = [];

    [JsonIgnore] public long TotalPoint => DefaultPoint + ClearTimePoint;

    /// <summary>A victory brings points however long it took, a defeat none.</summary>
    [JsonIgnore] public bool IsWon => TotalPoint > 0;

    /// <summary>
    /// Both lists can be set to null from outside, and entries can be null too, so the methods
    /// below go through here instead of reading the lists.
    /// </summary>
    private IEnumerable<TimeAttackDungeonCharacterDB> Characters =>
        (MainCharacterDBs ?? []).Concat(SupportCharacterDBs ?? []).Where(character => character != null);

    public IEnumerable<long> GetCharacterDBIds() => Characters.Select(character => character.ServerId);

    public bool IsAssistUsed() => Characters.Any(character => character.IsAssist);

    public override string ToString() => $"DungeonType[{DungeonType}] GeasId[{GeasId}] TotalPoint[{TotalPoint}]";
}

public class TimeAttackDungeonRoomDB
{
    public long AccountId { get; set; }
    public long SeasonId { get; set; }
    public long RoomId { get; set; }
    public DateTime CreateDate { get; set; }
    public DateTime RewardDate { get; set; }
    public bool IsPractice { get; set; }
    public List<DateTime>? SweepHistoryDates { get; set; }
    public List<TimeAttackDungeonBattleHistoryDB>? BattleHistoryDBs { get; set; }

    [JsonIgnore] public int PlayCount => BattleHistoryDBs?.Count ?? 0;
    /// <summary>
    /// With a limit of 3, the room is over as soon as the third battle is in the list.
    /// </summary>
    [JsonIgnore] public bool IsPlayCountOver => PlayCount >= ConstData.CommonData.TimeAttackDungoenPlayCountPerTicket;
    [JsonIgnore] public long TotalPointSum => BattleHistoryDBs?.Sum(battle => battle.TotalPoint) ?? 0;
    /// <summary>
    /// The default date stands for no reward yet, so RewardDate must stay unset until the reward is
    /// given.
    /// </summary>
    [JsonIgnore] public bool IsRewardReceived => RewardDate != default;
    /// <summary>
    /// Looks only at the reward; a room whose time has run out still counts as opened, so check
    /// IsTimeOut as well.
    /// </summary>
    [JsonIgnore] public bool IsOpened => !IsRewardReceived;

    /// <summary>One borrowed character a room.</summary>
    [JsonIgnore] public bool CanUseAssist => BattleHistoryDBs == null || !BattleHistoryDBs.Any(battle => battle.IsAssistUsed());

    /// <summary>When its time is over, whichever comes first.</summary>
    [JsonIgnore]
    public DateTime EndDate
    {
        get
        {
            // Without a season the room ends when it was made, which agrees with IsTimeOut.
            if (DataManager.Need<TimeAttackDungeonData>()
                .GetTimeAttackDungeonSeasonInfo(SeasonId) is not TimeAttackDungeonSeasonInfo season)
                return CreateDate;
            // The end of the game day, counted from the refresh before the room was made and not
            // from midnight.
            var dayEnd = TimeService.GetLastRefreshDate(CreateDate) + TimeService.OneDay;
            // A room made three hours before the day's refresh with a lifetime of 3600 seconds
            // ends after one hour; with 86400 seconds it ends at the refresh, unless the season
            // closes sooner. IsTimeOut checks these three limits on its own, so a change to them
            // belongs in both places.
            return new[] { CreateDate.AddSeconds(season.RoomLifeTimeInSeconds), dayEnd, season.EndDate }.Min();
        }
    }

    /// <summary>A room of a season that is in no table can't be played any more.</summary>
    public bool IsTimeOut(DateTime currentTime) =>
        DataManager.Need<TimeAttackDungeonData>().GetTimeAttackDungeonSeasonInfo(SeasonId) is not TimeAttackDungeonSeasonInfo season
        || IsTimeOut(currentTime, season);

    /// <summary>A room lives for the season's time, but never beyond its season or the game day on which it was opened.</summary>
    public bool IsTimeOut(DateTime currentTime, TimeAttackDungeonSeasonInfo seasonInfo) => currentTime >= seasonInfo.EndDate
        || currentTime - CreateDate > TimeSpan.FromSeconds(seasonInfo.RoomLifeTimeInSeconds)
        || !TimeService.IsSameDay(CreateDate, currentTime);

    /// <summary>
    /// An id comes once for each battle in which the character took part, so it can repeat.
    /// </summary>
    public IEnumerable<long> GetUsedCharacterDBIds() => (BattleHistoryDBs ?? []).SelectMany(battle => battle.GetCharacterDBIds());

    /// <summary>
    /// Null when there are no rooms or none has scored. Of rooms with equal scores, the first in
    /// the given order wins.
    /// </summary>
    public static TimeAttackDungeonRoomDB? FindTodayBestScoreRoomDB(DateTime serverTime, IEnumerable<TimeAttackDungeonRoomDB>? roomDBs) =>
        Today(serverTime, roomDBs).Where(room => room.TotalPointSum > 0).MaxBy(room => room.TotalPointSum);

    /// <summary>
    /// Only rooms whose reward was received qualify, so a better room that is still open is passed
    /// over.
    /// </summary>
    public static TimeAttackDungeonRoomDB? FindTodayBestScoreRoomDBForSweep(DateTime serverTime,
        IEnumerable<TimeAttackDungeonRoomDB>? roomDBs) =>
        FindTodayBestScoreRoomDB(serverTime, roomDBs?.Where(room => room.IsRewardReceived));

    public override string ToString() =>
        $"SeasonId[{SeasonId}] RoomId[{RoomId}] CreateDate[{CreateDate}] IsPractice[{IsPractice}] PlayCount[{PlayCount}] "
        + $"IsPlayCountOver[{IsPlayCountOver}] TotalPointSum[{TotalPointSum}] IsRewardReceived[{IsRewardReceived}] IsOpened[{IsOpened}] CanUseAssist[{CanUseAssist}]";

    /// <summary>
    /// The day is that of the room's creation. A null list gives an empty result.
    /// </summary>
    internal static IEnumerable<TimeAttackDungeonRoomDB> Today(DateTime serverTime, IEnumerable<TimeAttackDungeonRoomDB>? roomDBs) =>
        (roomDBs ?? []).Where(room => !room.IsPractice && TimeService.IsSameDay(room.CreateDate, serverTime));
}

/// <summary>
/// A room made at 10:00 and swept at 12:00 and 15:00 gives three entries, the first with IsSweep
/// false. A room is listed even before its reward is received.
/// </summary>
public class TimeAttackDungeonRewardHistoryDB
{
    /// <summary>
    /// For a sweep its own time, otherwise the room's CreateDate and not its RewardDate.
    /// </summary>
    public DateTime Date { get; set; }
    /// <summary>
    /// The room itself and not a copy, shared by its own entry and those of its sweeps.
    /// </summary>
    public TimeAttackDungeonRoomDB? RoomDB { get; set; }
    public bool IsSweep { get; set; }

    /// <summary>The day's rooms and their sweeps, earliest first.</summary>
    public static IEnumerable<TimeAttackDungeonRewardHistoryDB> GenerateFromRoomDBs(IEnumerable<TimeAttackDungeonRoomDB>? roomDBs,
        DateTime currentTime) =>
        TimeAttackDungeonRoomDB.Today(currentTime, roomDBs)
            .SelectMany(room => (room.SweepHistoryDates ?? [])
                .Select(date => new TimeAttackDungeonRewardHistoryDB { RoomDB = room, Date = date, IsSweep = true })
                .Prepend(new TimeAttackDungeonRewardHistoryDB { RoomDB = room, Date = room.CreateDate }))
            .OrderBy(entry => entry.Date);
}
