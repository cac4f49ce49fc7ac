namespace Zorv.Screens { internal static class NamespaceHolder; }

namespace Zorv.Battles
{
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
        WeekDungeon = 124,
        SchoolDungeon = 234881024,
        Raid = 30720,
        PvE = 771752447,
        PvP = Arena,
        All = -1,
    }

    public class BattleSummary
    {
        public GroupTag Winner { get; set; }
        public GroupSummary? Group01Summary { get; set; }
        public GroupSummary? Group02Summary { get; set; }
        public RaidSummary? RaidSummary { get; set; }
    }

    public class RaidSummary
    {
        public RaidBossResultCollection? RaidBossResults { get; set; }
    }

    public class GroupSummary;

    public class TacticSkipSummary;

    public static class GroundFactory
    {
        public static object? ParseStage(string text) => text;

        public static Dictionary<string, List<string>> MakePreloadTable(object? stage) => [];
    }
}
