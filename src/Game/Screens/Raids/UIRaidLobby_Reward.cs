/*
 * Shows finished raid rooms and the season's rewards on two tabs. Opening the screen sends a
 * request, and its answer comes back as a message to HandelRaidCompleteListMessage, which fills
 * both lists, the gauge and the dates at once; changing tabs then merely shows one list and hides
 * the other. Each message about a received reward sends the same request again, so what is shown
 * comes from a new answer and isn't counted on here.
 */
using System.Globalization;

namespace Zorv.Screens;

public enum RaidRewardTab
{
    RewardEnd = 0,
    RewardSeason = 1,
}

public sealed class RaidRewardTabController : TabController<RaidRewardTab>;

/// <summary>Finished rooms, and what the season's points have earned. No button leads here: the screen is opened by its name.</summary>
public sealed class UIRaidLobby_Reward : UIBase
{
    [Bind] public RaidListScollViewController CompleteScroll = null!;
    [Bind] public RaidSeasonRewardScrollViewController SeasonRewardScroll = null!;
    [Bind] public RaidRewardTabController RewardTab = null!;
    [Bind] public Label DateLabel = null!, DamageLabel = null!;
    [Bind] public Slider DamageSlider = null!;
    [Bind] public Picture place = null!;
    [Bind] public ZorvButton AllReceiveButton = null!;
    [Bind] public SceneObject AllReceiveDisable = null!;

    /// <summary>
    /// The season's points as shown, never above the season's highest reward step.
    /// </summary>
    private long stackedDamage;

    private static RaidObject Raid => ZorvAccount.Instance.RaidObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        RewardTab.OnChanged += OnTabChanged;
        AllReceiveButton.onClick.Add(OnClickAllReceive);
        this.Hear<RaidCompleteListResponseMessage>(HandelRaidCompleteListMessage);
        this.Hear<RaidRewardResponseMessage>(_ => RefreshList());
        this.Hear<RaidRewardAllResponseMessage>(_ => RefreshList());
        this.Hear<RaidSeasonRewardResponseMessage>(_ => RefreshList());
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RewardTab.Initialize();
        RefreshList();
        RewardTab.SetTab(RaidRewardTab.RewardEnd);
    }

    /// <summary>
    /// Returns the task for a caller that wants to wait; the screen itself goes by the message that
    /// follows.
    /// </summary>
    public AbstractNetworkTask RefreshList() => NetworkTaskManager.Send<RaidCompleteListNetworkTask>();

    private void HandelRaidCompleteListMessage(RaidCompleteListResponseMessage told)
    {
        // An answer of another kind, or for a season that isn't in the data, leaves the screen as
        // it was.
        if (told.Response is not RaidCompleteListResponse response
            || DataManager.Need<RaidData>().GetRaidSeasonInfo(ContentType.Raid, response.CurSeasonUniqueId) is not RaidSeasonInfo season)
            return;
        // The season's first boss at Normal gives the background; without one, ShowPlace falls
        // back on its default picture.
        UIRaidLobby.ShowPlace(place,
            DataManager.Need<RaidData>().GetStage(ContentType.Raid, season.OpenRaidBossGroup.FirstOrDefault() ?? "", Difficulty.Normal));
        CompleteScroll.ClearItems();
        // One row for each room, named by its stage: two finished rooms at the same stage give two
        // rows with the same id.
        CompleteScroll.AddItems((response.RaidDBs ?? []).Select(static room => room.UniqueId));
        CompleteScroll.ResetScroll();
        SeasonRewardScroll.ClearItems();
        SeasonRewardScroll.AddItems(RaidSeasonRewardListInfo.ForPoints(Raid, season));
        SeasonRewardScroll.ResetScroll();
        // With a highest step of 1,000, a total of 1,500 is shown as 1000 with a full gauge, and
        // 250 fills a quarter. A season whose highest step is 0 gets an empty gauge, not a
        // division by zero.
        stackedDamage = Math.Min(response.StackedDamage, season.MaxSeasonRewardGauage);
        DamageSlider.Value = season.MaxSeasonRewardGauage > 0 ? (float)stackedDamage / season.MaxSeasonRewardGauage : 0;
        DamageLabel.Text = stackedDamage.ToString(CultureInfo.InvariantCulture);
        DateLabel.Text = $"{Moment(season.SeasonStart)} ~ {Moment(season.SeasonEnd)}";
        RefreshButton();
    }

    /// <summary>
    /// The backslashes keep the slashes and the colon as they are, whatever the culture: 5 March at
    /// 14:30 becomes 03/05/14:30.
    /// </summary>
    private static string Moment(DateTime date) => date.ToString(@"MM\/dd\/HH\:mm", CultureInfo.InvariantCulture);

    /// <summary>Rooms pay with the boss's fall, and the season's rewards have a button of their own beside the ranking.</summary>
    private void RefreshButton()
    {
        AllReceiveButton.SceneObject.SetActive(false);
        AllReceiveDisable.SetActive(true);
    }

    public void OnTabChanged(bool on, RaidRewardTab tab)
    {
        // The tab that is left is reported too; the lists are switched just for the one that was
        // chosen.
        if (!on)
            return;
        CompleteScroll.SceneObject.SetActive(tab == RaidRewardTab.RewardEnd);
        SeasonRewardScroll.SceneObject.SetActive(tab == RaidRewardTab.RewardSeason);
        RefreshButton();
    }

    public void OnClickAllReceive()
    {
        if (RewardTab.Current == RaidRewardTab.RewardSeason)
            NetworkTaskManager.Send<RaidSeasonRewardNetworkTask>(static task => task.Request = new());
        else if (CompleteScroll.Count > 0)
            NetworkTaskManager.Send<RaidRewardAllNetworkTask>(static task => task.Request = new());
    }

    public override void Sample() => RaidSamples.Fill();

    public override void SampleOpened()
    {
        RewardTab.SetTab(RaidRewardTab.RewardSeason);
        // Calls the handler with a made-up answer instead of asking the server. Sample must have
        // filled the season and the lobby before, as both are read without a check. The answer
        // names no rooms, so the list of finished ones stays empty.
        HandelRaidCompleteListMessage(new(WebAPIErrorCode.None, new()
        {
            CurSeasonUniqueId = Raid.RaidSeasonInfo!.Id,
            StackedDamage = Raid.RaidLobbyInfo!.TotalRankingPoint,
        }));
    }
}
