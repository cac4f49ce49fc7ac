namespace Zorv.Screens { internal static class NamespaceHolder; }
namespace Zorv.Ui { internal static class NamespaceHolder; }

namespace Zorv.Battles
{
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
