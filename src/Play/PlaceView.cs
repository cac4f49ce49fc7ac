using System.Globalization;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Any place of the world by its name in content/, for those who make it: "Battle_Wind_Mill", the fifth step of "Story_108502_5", the map
/// "UICampaign_1017105", the list of stages "UIStageSelect_107", the banner "UIGacha_3", the team before the stage "UIFormation_1011101".
/// </summary>
internal static class PlaceView
{
    /// <summary>False when nothing in the world has that name.</summary>
    public static bool Register(string name)
    {
        var words = name.Split('_');
        if (words.Length > 1 && words[0] == "Battle")
            return BattleView.RegisterStage(name[(words[0].Length + 1)..]);
        if (words.Length < 2 || !long.TryParse(words[1], CultureInfo.InvariantCulture, out var number))
            return false;
        switch (words[0])
        {
            case "Story" when words.Length == 3 && int.TryParse(words[2], CultureInfo.InvariantCulture, out var step) && step > 0:
                Shots.Register(name, () => UIManager.Instance.OpenAsync<UIScenarioNew>(null, screen =>
                {
                    List<ScenarioScriptInfo> story = [.. DataManager.Need<ScenarioData>().GetScenarioGroup(number)!];
                    StoryShots.Show(screen, story, Math.Min(step, story.Count) - 1);
                }));
                return true;
            case nameof(UICampaign):
                Register(name, nameof(UICampaign), () => UICampaign.SampleStage = number);
                return true;
            case nameof(UIStageSelect):
                Register(name, nameof(UIStageSelect), () => UIStageSelect.SampleChapter = number);
                return true;
            case nameof(UIFormation):
                Register(name, nameof(UIFormation), () => UIFormation.SampleStage = number);
                return true;
            case nameof(UIGacha):
                Register(name, nameof(UIGacha), () => UIGacha.SampleBanner = number);
                return true;
            default:
                return false;
        }
    }

    private static void Register(string name, string screen, Action choose) => Shots.Register(name, () =>
    {
        choose();
        Shots.Open(screen);
    }, () => Shots.IsReady(screen));
}
