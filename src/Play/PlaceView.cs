using System.Globalization;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Any place of the world by its name in content/, for those who make it: "Battle_Wind_Mill", the fifth step of "Story_108502_5", the map
/// "UICampaign_1017105", the list of stages "UIStageSelect_107", the banner "UIGacha_3".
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
                Shots.Register(name, () =>
                {
                    UICampaign.SampleStage = number;
                    Shots.Open(nameof(UICampaign));
                }, static () => Shots.IsReady(nameof(UICampaign)));
                return true;
            case nameof(UIStageSelect):
                Shots.Register(name, () =>
                {
                    UIStageSelect.SampleChapter = number;
                    Shots.Open(nameof(UIStageSelect));
                }, static () => Shots.IsReady(nameof(UIStageSelect)));
                return true;
            case nameof(UIGacha):
                Shots.Register(name, () =>
                {
                    UIGacha.SampleBanner = number;
                    Shots.Open(nameof(UIGacha));
                }, static () => Shots.IsReady(nameof(UIGacha)));
                return true;
            default:
                return false;
        }
    }
}
