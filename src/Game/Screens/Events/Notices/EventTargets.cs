/*
 * Maps an event's target to the content that must be open for it and to the screen that shows it.
 * IsOpen only answers: it is false just when the check returns a condition other than Open, so a
 * null result counts as open. Enter makes its own check through BannerWays and then opens the
 * screen.
 */
namespace Zorv.Screens;

/// <summary>The places that events reward or send the player to.</summary>
internal static class EventTargets
{
    /// <summary>What must be open for the player to go there.</summary>
    public static OpenConditionContent ContentOf(EventTargetType target) => target switch
    {
        EventTargetType.WeekDungeon => OpenConditionContent.WeekDungeon,
        EventTargetType.Chaser => OpenConditionContent.WeekDungeon_Chase,
        EventTargetType.SchoolDungeon => OpenConditionContent.SchoolDungeon,
        EventTargetType.AcademySchedule => OpenConditionContent.Academy,
        EventTargetType.TimeAttackDungeon => OpenConditionContent.TimeAttackDungeon,
        EventTargetType.Raid => OpenConditionContent.Raid,
        EventTargetType.EliminateRaid => OpenConditionContent.EliminateRaid,
        _ => OpenConditionContent.Campaign,
    };

    /// <summary>A content without a condition is open.</summary>
    public static bool IsOpen(EventTargetType target) =>
        ZorvAccount.Instance.OpenCondition.Check(ContentOf(target)) is not { Condition: not OpenCondition.Open };

    /// <summary>Says why when it is locked, or not there yet.</summary>
    public static void Enter(EventTargetType target)
    {
        // Both checks go through ContentOf, where a target without an arm of its own counts as
        // Campaign.
        if (!BannerWays.IsOpen(ContentOf(target)))
            return;
        switch (target)
        {
            case EventTargetType.WeekDungeon or EventTargetType.Chaser:
                // Both targets share one opener and differ only in the content type passed to it.
                new WeekDungeonCategoryUIOpener(target == EventTargetType.Chaser ? ContentType.Chaser : ContentType.WeekDungeon).OpenUI();
                break;
            // All three lead to stage selection. Campaign_Hard starts on Hard, while
            // Campaign_Normal and AccountLevelExpIncrease start on Normal.
            case EventTargetType.Campaign_Normal or EventTargetType.AccountLevelExpIncrease or EventTargetType.Campaign_Hard:
                UIManager.Instance.OpenAsync<UIStageSelect>(screen => screen.SetStageHighestCleared(
                    target == EventTargetType.Campaign_Hard ? StageDifficulty.Hard : StageDifficulty.Normal));
                break;
            case EventTargetType.SchoolDungeon:
                UIOpenerBase.OpenUI(nameof(UISchoolDungeonLobby));
                break;
            case EventTargetType.AcademySchedule:
                UIOpenerBase.OpenUI(nameof(UIAcademyLobby));
                break;
            case EventTargetType.TimeAttackDungeon:
                UIOpenerBase.OpenUI(nameof(UITimeAttackLobby));
                break;
            case EventTargetType.Raid:
                UIManager.Instance.OpenAsync<UIRaidLobby>();
                break;
            case EventTargetType.EliminateRaid:
                UIManager.Instance.OpenAsync<UIEliminateRaidLobby>();
                break;
        }
    }
}
