/*
 * Walks a fixed path on top of SilentWalk: from the lobby to the chapter, through the first
 * episode, through the second with its battle, and back. Each step waits for the screen that the
 * step before it opens, so their order matters. SeeReward checks after each episode that it counts
 * as seen and that the next has opened; if not, it throws the TimeoutException that Walk reports
 * as a failure.
 */
using Zorv.Accounts;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Watches the first story from the story button to its reward, and looks whether the next one has opened.</summary>
internal sealed class StoryRoad(Window window, string folder) : SilentWalk(window, folder, "Story")
{
    /// <summary>
    /// Ids are taken to follow one another: the second episode is 102, and after it 103 has to be
    /// open.
    /// </summary>
    private const long First = 101;

    protected override void Play()
    {
        Until("the lobby", Stands<UILobby>);
        Press(Screens.Get<UILobby>()!.StageSelectButton);
        Press(See<UIWork>("work").storyButton);
        See<UIScenarioMode_ModeSelect>("kinds").OpenMain();
        Run(0.5f);
        Until("the chapters", Stands<UIScenarioMode_MainVolume>);
        Run(2);
        Keep("volumes");
        ((UIScenarioMode_MainChapterListUnit)Screens.Get<UIScenarioMode_MainVolume>()!.chapterList.UIElements[0]).OnClickButton();
        See<UIScenarioMode_MainChapter>("chapter");
        Run(2);
        Keep("episodes");
        // The newest stands first, below the one that is still locked.
        Rows.Last().OnClickEnterButton();
        See<UIScenarioMode_EpisodePopup>("episode").OnClickPlayButton();
        ReadStory(Stands<UIRewardPopup>);
        SeeReward(First);
        // The second has a battle in its middle.
        Rows.ElementAt(1).OnClickEnterButton();
        See<UIScenarioMode_EpisodePopup>("battle").OnClickPlayButton();
        Skip();
        Press(See<UIFormation>("formation").ActionButton);
        Until("the battle", Stands<UIBattle>);
        // The walk gives no orders in battle, so the fight is left to the game before the victory
        // is waited for.
        LetThemFight();
        Press(See<UIVictory>("victory").showResultButton);
        Until("what is told after it", static () => Stands<UIScenarioNew>() && Screens.Get<UIScenarioNew>()!.IsStanding);
        Skip();
        SeeReward(First + 1);
        Screens.ToLobby(null);
        Until("the lobby", Stands<UILobby>);
    }

    /// <summary>What was won is shown, then the next episode opens.</summary>
    private void SeeReward(long episode)
    {
        Until("the reward", Stands<UIRewardPopup>);
        Run(1);
        Keep("reward");
        if (!ZorvAccount.Instance.ScenarioHistory.Cleared(episode))
            throw new TimeoutException($"The episode {episode} doesn't count as seen.");
        Screens.Get<UIRewardPopup>()!.OnBack();
        // The chapter may count as opened while the popup still lies over it, so both are asked.
        Until("the chapter again", static () => Stands<UIScenarioMode_MainChapter>() && !Screens.IsOpened<UIRewardPopup>());
        Run(0.7f);
        Keep("unlocking");
        Run(2);
        Keep("next");
        // Two things have to be true: no visible row still has its unlocking to show, and the
        // account may watch the episode that follows.
        if (Rows.Any(static row => row.stageOpenConditionController.NeedDirecting)
            || !ZorvAccount.Instance.CanWatchScenarioMode(Data.DataManager.Need<Data.ScenarioModeData>().GetScenarioMode(episode + 1)))
            throw new TimeoutException("The next episode has not opened.");
    }

    private void Skip()
    {
        Until("a story", static () => Screens.Get<UIScenarioNew>() is { IsStanding: true, buttons.menu.ActiveInHierarchy: true }
            && UIManager.CanInputLayer.CanInput);
        Screens.Get<UIScenarioNew>()!.buttons.OnClickSkip();
        See<UIPopup_ScenarioSkip>("skip").OnClickConfirm();
    }

    /// <summary>
    /// Read anew at each use, for the list grows: at first it holds the locked second episode and
    /// the first, so Last is the first. After the first reward it holds the third, second and
    /// first, and index 1 is the second.
    /// </summary>
    private static IEnumerable<UIScenarioMode_EpisodeUnit> Rows =>
        Screens.Get<UIScenarioMode_MainChapter>()!.episodeListController.UIElements.Cast<UIScenarioMode_EpisodeUnit>()
        .Where(static row => row.SceneObject.ActiveInHierarchy);
}
