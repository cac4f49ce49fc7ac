using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>One matter, stored as one document. Each account has its own; a shared one belongs to all of them.</summary>
public sealed record Book<T>(string Name, bool IsShared = false) where T : class, new();

/// <summary>Everything that is stored, under its name.</summary>
public static class Books
{
    // The player, and what belongs to them.
    public static readonly Book<AccountDB> Account = new("account");
    public static readonly Book<AccountCurrencyDB> Purse = new("currency");
    public static readonly Book<List<CharacterDB>> Characters = new("characters");
    public static readonly Book<List<CharacterDB>> SupportUnits = new("support units");
    public static readonly Book<List<WeaponDB>> Weapons = new("weapons");
    public static readonly Book<List<GearDB>> Gears = new("gears");
    public static readonly Book<List<ItemDB>> Items = new("items");
    public static readonly Book<List<EquipmentDB>> Equipment = new("equipment");
    public static readonly Book<List<FurnitureDB>> Furniture = new("furniture");
    public static readonly Book<List<MemoryLobbyDB>> Memories = new("memories");
    public static readonly Book<List<EmblemDB>> Emblems = new("emblems");
    public static readonly Book<List<IdCardBackgroundDB>> CardBackgrounds = new("card backgrounds");
    public static readonly Book<List<EchelonDB>> Echelons = new("echelons");
    public static readonly Book<List<EchelonPresetGroupDB>> Presets = new("echelon presets");

    public static readonly Book<CafeDB> Cafe = new("cafe");
    public static readonly Book<List<CafeLayout>> CafeLayouts = new("cafe layouts");
    public static readonly Book<List<MailDB>> Mails = new("mails");
    public static readonly Book<FriendBook> Friends = new("friends");
    public static readonly Book<List<AcademyLocationDB>> Places = new("academy locations");

    // What has been done.
    public static readonly Book<List<long>> Tutorials = new("tutorials");
    public static readonly Book<MissionBook> Missions = new("missions");
    public static readonly Book<VisitBook> Visits = new("visits");
    public static readonly Book<List<AttendanceHistoryDB>> Attendance = new("attendance");
    public static readonly Book<List<CumulativeTimeRewardDB>> TimeRewards = new("time rewards");
    public static readonly Book<PlayTimeBook> PlayTime = new("play time");
    public static readonly Book<List<ResetableContentValueDB>> Counters = new("counters");
    public static readonly Book<List<long>> Coupons = new("coupons");
    public static readonly Book<ShopBook> Shops = new("shops");
    public static readonly Book<StageBook> Stages = new("stages");
    public static readonly Book<TimeAttackBook> TimeAttack = new("time attack");
    public static readonly Book<RaidBook> Raid = new("raid");
    public static readonly Book<RaidBook> EliminateRaid = new("eliminate raid");
    public static readonly Book<WorldRaidBook> WorldRaid = new("world raid");
    public static readonly Book<ArenaBook> Arena = new("arena");
    public static readonly Book<MinigameBook> Minigames = new("minigames");
    public static readonly Book<List<ClanAssistRentHistoryDB>> Rents = new("rents");
    public static readonly Book<List<ClanAssistSlotDB>> Lent = new("lent");
    public static readonly Book<StoryBook> Stories = new("stories");
    public static readonly Book<AcademyBook> Academy = new("academy");
    public static readonly Book<MessengerBook> Messenger = new("messenger");
    public static readonly Book<List<CraftInfoDB>> Crafts = new("crafts");
    public static readonly Book<List<ShiftingCraftInfoDB>> ShiftingCrafts = new("shifting crafts");

    /// <summary>One for each event, by its id.</summary>
    public static Book<EventBook> Event(long eventContentId) => new($"event {eventContentId}");

    /// <summary>By the event's id. Runs that are over are dropped.</summary>
    public static readonly Book<Dictionary<long, ConquestBook>> Conquests = new("conquests");

    // What belongs to all.

    /// <summary>One for each season of a raid.</summary>
    public static Book<List<RaidRankingPage>> RaidRanking(ContentType content, long seasonId) =>
        new($"ranking of {content} {seasonId}", IsShared: true);

    public static Book<WorldRaidTally> WorldRaidTally(long seasonId) => new($"world raid {seasonId}", IsShared: true);

    public static readonly Book<Numbering> Numbering = new("numbering", IsShared: true);
    public static readonly Book<ClubBook> Clubs = new("clubs", IsShared: true);
    public static readonly Book<LadderBook> Ladder = new("arena ladder", IsShared: true);
}

/// <summary>
/// Whatever is owned has a number that nothing else has, of no kind and no account: a list of used-up things names numbers alone.
/// </summary>
public sealed class Numbering
{
    public long Last { get; set; }

    public long Next() => ++Last;
}

/// <summary>What was won, and what is being fought for.</summary>
public sealed class StageBook
{
    public List<CampaignStageHistoryDB> Histories { get; set; } = [];

    public List<CampaignChapterClearRewardHistoryDB> ChapterRewards { get; set; } = [];

    public List<StrategyObjectHistoryDB> Objects { get; set; } = [];

    public List<WeekDungeonStageHistoryDB> WeekDungeons { get; set; } = [];

    public List<SchoolDungeonStageHistoryDB> SchoolDungeons { get; set; } = [];

    /// <summary>The battle that was entered last: its result counts once.</summary>
    [JsonConverter(typeof(ContentSaveConverter))] public ContentSaveDB? Entered { get; set; }

    /// <summary>What may have been sent there: the students of each team, by server id. None when the stage lends its own.</summary>
    public List<List<long>> EnteredTeams { get; set; } = [];

    /// <summary>The students that may have helped them.</summary>
    public List<long> EnteredSupporters { get; set; } = [];

    /// <summary>A strategy map on which teams are still being placed. Nothing was paid for it, and no login offers it.</summary>
    [JsonConverter(typeof(ContentSaveConverter))] public ContentSaveDB? Deploying { get; set; }

    /// <summary>The text of the map on which the entered play goes on: a play doesn't outlive its map.</summary>
    public ulong EnteredMap { get; set; }

    /// <summary>The team and the enemy on the map whose battle has begun: its result counts once.</summary>
    public long FightingTeam { get; set; }
    public long FightingEnemy { get; set; }
}

public sealed class TimeAttackBook
{
    /// <summary>The newest last.</summary>
    public List<TimeAttackDungeonRoomDB> Rooms { get; set; } = [];

    /// <summary>By season, the most points of a room.</summary>
    public Dictionary<long, long> Best { get; set; } = [];

    /// <summary>The room in which a battle has begun.</summary>
    public long Fighting { get; set; }

    /// <summary>The student borrowed for it, and where she stands.</summary>
    public AssistCharacterDB? Borrowed { get; set; }

    public bool IsBorrowedForSupport { get; set; }
}

public sealed class StoryBook
{
    public List<ScenarioHistoryDB> Histories { get; set; } = [];

    public List<ScenarioGroupHistoryDB> Groups { get; set; } = [];

    /// <summary>The episode whose battle has begun: its result counts once.</summary>
    public long Entered { get; set; }

    /// <summary>The students that the player may have sent there, by server id. None when the episode lends its own.</summary>
    public List<List<long>> EnteredTeams { get; set; } = [];

    /// <summary>The strategy map that was won last, until its episode is told to the end.</summary>
    public long WonMap { get; set; }
}

public sealed class AcademyBook
{
    public AcademyDB? Today { get; set; }

    /// <summary>Schedules with a single student, each once.</summary>
    public List<AcademyScheduleDB> Favours { get; set; } = [];
}

public sealed class MessengerBook
{
    public List<ChirrupOutLineDB> OutLines { get; set; } = [];

    public List<ChirrupChoiceDB> Choices { get; set; } = [];
}

public sealed class FriendBook
{
    /// <summary>The neighbours that ask by themselves have done so.</summary>
    public bool WasMet { get; set; }

    public List<long> Friends { get; set; } = [];

    /// <summary>Account to the time at which it was asked.</summary>
    public Dictionary<long, DateTime> Sent { get; set; } = [];

    public List<long> Received { get; set; } = [];

    /// <summary>What the player has chosen for it; the rest follows from the account.</summary>
    public FriendIdCardDB Card { get; set; } = new() { SearchPermission = true, ShowAccountLevel = true, ShowFriendCode = true };
}
