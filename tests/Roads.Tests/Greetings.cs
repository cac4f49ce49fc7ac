namespace Zorv.Roads.Tests;

/// <summary>
/// What opens by itself: on a new day, at a first visit, after a deed that pays or before a fight that may be lost. Each stands here with
/// the touch by which it goes, the last of several first.
/// </summary>
internal static class Greetings
{
    public static IReadOnlyList<Step> All { get; } = Read(
        "tap UIAttendance.tapArea",
        "tap UIRewardPopup.continueButton",
        "tap UINotice.closebutton",
        "tap UIPopup_ScenarioSkip.confirm",
        "tap UIScenarioNew.skipButton",
        "tap UIScenarioNew.menuButton",
        "tap UIEventPlayGuide.closeButton",
        "tap UIEventPlayGuide.nextPageButton",
        "tap UICafeVisitorPopup.confirmButton",
        "tap UIAcademyLocation.visitTalk",
        "tap UIPopup_1stFreeGacha.okButton",
        "tap UIPopup_ArenaNewRecord.confirmButton",
        "tap UIPopup_AttendanceReward.confirmButton",
        "tap UIPopup_FavorRankBuff.close",
        "tap UIPopup_RaidEnterCheck.OkButton",
        "tap UIPopup_RaidNewRecord.okButton",
        "tap UIPopup_RaidNewRecord_Default.okButton",
        "tap UIPopup_Spoiler.okButtons[0]",
        "tap UIFavorGrowthDirecting.CloseDirecting",
        "tap UIStageMissionPopup.skipButton",
        "tap UIEventStageResult.okButton",
        "tap UIEventCGObjectPopup.closeButton",
        "tap UIPopup_Formation_CharEdit.OkButton",
        "tap UIFormation.editorPointer",
        "see UIInformationPopup",
        "tap UIPopup_TBGIncounter.FightButton",
        "tap UIPopup_TBGIncounter.NextButton",
        "tap UIPopup_TBGIncounter.SelectLabels[0].Row");

    /// <summary>Where the back key only asks what is meant.</summary>
    public static IReadOnlyList<Step> WaysOut { get; } = Read(
        "tap UICampaign.CampaigInfoPopup.ButtonRetreat",
        "tap UICampaign_Result.exitButton",
        "tap UIPause.ButtonExitBind[1]",
        "tap UIDefeat.lobbyButton",
        "tap UIVictory.showResultButton",
        "tap UIVictory.lobbyButton");

    private static Step[] Read(params string[] touches) => [.. touches.Select(Road.Read)];
}
