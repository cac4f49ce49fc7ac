/*
 * Draws the panel for a guide season's final reward from SeasonInfo, which must be set before
 * Refresh is called, since without it Refresh changes nothing. Enabling the object redraws the
 * date text alone. The button claims Whole, the entry with a LoginCount of 0 in the account's
 * current mission list, which is looked up anew at each click and refresh because other screens
 * refill that list.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a season gives at its end, and how much of what it asks for is there.</summary>
public sealed class UIGuideMissionReward : Behaviour
{
    [Bind] public Picture rewardImage = null!;
    [Bind(Optional = true)] public Label? rewardAmountLabel, dateCountLabel, inactiveButtonLabel;
    [Bind(Optional = true)] public Picture[] requirmentParcelImages = [];
    [Bind(Optional = true)] public Label[] requirementLabels = [];
    [Bind(Optional = true)] public Slider? requirementGauge;
    [Bind] public ButtonActivator receiveButton = null!;

    public GuideMissionSeasonInfo? SeasonInfo { get; set; }

    private static MissionContentBase? Whole =>
        ZorvAccount.Instance.Mission.CurrentMissionContent.Find(static mission => mission.LoginCount == 0);

    protected override void OnCreate() => receiveButton.onClick.Add(static () => Whole?.RequestMissionReward());

    protected override void OnEnable() => RefreshDateCount();

    public void Refresh()
    {
        if (SeasonInfo is not GuideMissionSeasonInfo season)
            return;
        if (DataManager.Need<MissionData>().GetGuideSeasonRewards(season.Id) is [var first, ..])
            Utility.SetText(rewardAmountLabel, string.Create(CultureInfo.InvariantCulture, $"x{first.Amount}"));
        UIService.SetUITexture(rewardImage, season.RewardImage, "");
        // An item the player has none of is not found and counts as 0.
        var (owned, needed) = (ZorvAccount.Instance.ItemInventory.FindItem(season.RequirementParcelInfo.Key.Id)?.StackCount ?? 0,
            season.RequirementParcelInfo.Amount);
        foreach (var picture in requirmentParcelImages)
            UIService.SetUITexture(picture, season.RequirementParcelImage, "");
        foreach (var label in requirementLabels)
            label.Text = string.Create(CultureInfo.InvariantCulture, $"{owned}/{needed}");
        // Owning 3 of 12 gives 0.25, and 15 of 12 is held at 1. When nothing is needed the gauge
        // is full, which also keeps the division away from zero.
        if (requirementGauge != null)
            requirementGauge.Value = needed > 0 ? Math.Clamp((float)owned / needed, 0, 1) : 1;
        var whole = Whole;
        // Without a whole mission the pattern fails, so the button is off and keeps its ordinary
        // text.
        receiveButton.IsActive = whole is { IsHistory: false } && owned >= needed;
        Utility.SetText(inactiveButtonLabel,
            ScreenLooks.Localize(whole is { IsHistory: true } ? "UI_GuideMission_Reward_Complete" : "UI_GuideMission_Reward_Button"));
        RefreshDateCount();
    }

    private void RefreshDateCount()
    {
        if (dateCountLabel == null)
            return;
        if (SeasonInfo is not GuideMissionSeasonInfo season)
        {
            dateCountLabel.Text = "";
            return;
        }
        var text = ScreenLooks.Localize(season.IsPermanent ? season.PermanentInformationLocalizeCode : season.InfomationLocalizeCode);
        // Only a season that is neither permanent nor closed after completion shows its period,
        // below the information text if there is any.
        if (!season.CloseBannerAfterCompletion && !season.IsPermanent)
        {
            var missions = ZorvAccount.Instance.Mission;
            var period = ScreenLooks.Localize("UI_GuideMission_Period",
                Date(missions.GetGuideMissionStartDate(season.Id)), Date(missions.GetGuideMissionEndDate(season.Id)));
            text = text == "" ? period : $"{text}\n{period}";
        }
        dateCountLabel.Text = text;

        static string Date(DateTime time) => time.ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
    }
}
