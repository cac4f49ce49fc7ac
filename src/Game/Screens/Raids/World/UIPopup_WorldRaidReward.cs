/*
 * Lists the clear rewards of a season's bosses and collects them with one request, and holds the
 * reward cards and the general reward popup that other raid screens share. SetInfo only stores the
 * season; Refresh reads it and passes it on to the list controller, from which each row learns
 * whether its reward was taken. Collecting runs as a routine that sends the claim, asks for the
 * lobby again and then redraws.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What each boss of the season leaves for the players that have fought, taken together.</summary>
public sealed class UIPopup_WorldRaidReward : UIBase
{
    [Bind] public UIWorldRaidRewardListScrollViewController RewardListController = null!;
    [Bind] public Label TimeLabel = null!;
    [Bind] public ButtonActivator ReceiveButton = null!;

    private WorldRaidSeasonInfo? seasonInfo;
    private Routine? receiving;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        ReceiveButton.onClick.Add(OnClickReceiveButton);
    }

    /// <summary>
    /// Draws nothing by itself, so it has to come before OnOpened, or be followed by Refresh.
    /// </summary>
    public void SetInfo(WorldRaidSeasonInfo currentSeasonInfo) => seasonInfo = currentSeasonInfo;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
    }

    /// <summary>What was taken stands last.</summary>
    public override void Refresh()
    {
        if (seasonInfo is not WorldRaidSeasonInfo season)
            return;
        // Set before the items are added, because the rows read the season from their controller
        // to decide whether they are dimmed.
        RewardListController.SeasonInfo = season;
        RewardListController.ClearItems();
        // Groups missing from the tables become null and are dropped by OfType; those with no
        // visible reward are dropped too. False sorts before true and OrderBy keeps equal items in
        // order, so bosses 1, 2, 3 with only 1 taken come out as 2, 3, 1.
        RewardListController.AddItems(season.RaidBossGroup
            .Select(static boss => DataManager.Need<WorldRaidData>().TryGetGroupInfo(boss.GroupId, out var group) ? group : null)
            .OfType<WorldRaidBossGroupInfo>().Where(static group => group.VisibleClearRewards.Count > 0)
            .OrderBy(group => Raid.IsAlreadyReceivedClearReward(season.SeasonId, group.GroupId))
            .Select(static group => new WorldRaidStageRewardInfo(group.GroupId, group.VisibleClearRewards)));
        RewardListController.ResetScroll();
        TimeLabel.Text = $"{Moment(season.EventContentOpenTime)} ~ {Moment(season.ExtensionTime)}";
        // Asks the controller about its items, so it has to follow AddItems.
        ReceiveButton.IsActive = RewardListController.IsExistCanReceiveClearReward();

        // The invariant culture keeps digits, separators and calendar the same whatever language
        // the device uses.
        static string Moment(DateTime time) => time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
    }

    public void OnClickReceiveButton()
    {
        if (seasonInfo == null)
            return;
        // Ends the routine of an earlier press, so that only the newest one goes on to the redraw.
        StopRoutine(receiving);
        receiving = StartRoutine(CoReceiveRewardAndRefresh(seasonInfo.SeasonId));
    }

    private IEnumerator CoReceiveRewardAndRefresh(long seasonId)
    {
        var isRefused = false;
        // The error callback is how this routine learns of a refusal; the list and the button then
        // stay as they were.
        yield return NetworkTaskManager.Send(new WorldRaidReceiveRewardNetworkTask { SeasonId = seasonId, errorCallback = () => isRefused = true });
        if (isRefused)
            yield break;
        // Refresh reads what was taken from the account, so the lobby's state is asked for again
        // before the redraw.
        yield return NetworkTaskManager.Send(new WorldRaidLobbyNetworkTask { SeasonId = seasonId });
        Refresh();
    }

    public override void Sample() => SetInfo(WorldRaidSamples.Fill());
}

public sealed class UIWorldRaidRewardListScrollViewController : ScrollViewController<WorldRaidStageRewardInfo>
{
    /// <summary>
    /// While this is null, no reward counts as receivable and no row is dimmed.
    /// </summary>
    public WorldRaidSeasonInfo? SeasonInfo { get; set; }

    /// <summary>Whether or not its row is seen.</summary>
    public bool IsExistCanReceiveClearReward() => SeasonInfo != null && Items.Exists(item =>
        DataManager.Need<WorldRaidData>().TryGetGroupInfo(item.GroupId, out var group)
        && ZorvAccount.Instance.WorldRaidObject.CanReceivedClearReward(SeasonInfo, group));
}

/// <summary>The rewards of one boss.</summary>
public sealed class UIWorldRaidRewardList : ScrollViewElement<WorldRaidStageRewardInfo>
{
    [Bind] public Label TitleLabel = null!;
    [Bind] public UISmallParcelCard[] rewardCards = [];
    [Bind] public SceneObject Dim = null!;

    public WorldRaidBossGroupInfo? GroupInfo { get; private set; }

    public bool IsDimOn() => Dim.ActiveSelf;

    public override void SetData(WorldRaidStageRewardInfo data)
    {
        // With an unknown group the title lacks the boss's name, but the rewards still show, as
        // they come with the row's own data.
        GroupInfo = DataManager.Need<WorldRaidData>().TryGetGroupInfo(data.GroupId, out var group) ? group : null;
        TitleLabel.Text = $"{GroupInfo?.GetWorldBossName()} {ScreenLooks.Localize("UI_POPUP_WORLDRAID_WORLDBOSSREWARDPOPUP")}";
        WorldRaidRewards.Show(rewardCards, data.Rewards, false);
        // Set on every call, since a row may have shown another boss before. A controller of
        // another type, or one without a season, leaves the row undimmed.
        Dim.SetActive((controller as UIWorldRaidRewardListScrollViewController)?.SeasonInfo is WorldRaidSeasonInfo season
            && ZorvAccount.Instance.WorldRaidObject.IsAlreadyReceivedClearReward(season.SeasonId, data.GroupId));
    }
}

public sealed class UIWorldRaidRewardPreviewScrollViewController : ScrollViewController<ParcelInfo>;

public sealed class UIWorldRaidRewardParcel : ScrollViewElement<ParcelInfo>
{
    [Bind] public UISmallParcelCard parcelCard = null!;

    public override void SetData(ParcelInfo parcelInfo) => parcelCard.Init(parcelInfo, RewardTag.Default);
}

internal static class WorldRaidRewards
{
    /// <summary>As many as there are cards.</summary>
    public static void Show(UISmallParcelCard[] cards, List<ParcelInfo> rewards, bool areTaken)
    {
        // With five cards and three rewards, cards 0 to 2 are filled and 3 and 4 switched off.
        // With three cards and five rewards, the last two rewards are not shown.
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].SceneObject.SetActive(i < rewards.Count);
            if (i >= rewards.Count)
                continue;
            cards[i].Init(rewards[i], RewardTag.Default);
            // Also set when false, to undo the state of an earlier call on the same cards.
            cards[i].SetDisabled(areTaken);
        }
    }
}

/// <summary>A list of rewards under a title, however long.</summary>
public sealed class UIPopup_WorldRaid_ResultItemAll : UIBase
{
    [Bind] public Label titleLabel = null!;
    [Bind] public Grid _grid = null!;

    private List<UIParcelCard>? _parcelCards;

    /// <summary>
    /// Collected once, with inactive cards included, and then kept as a pool to which SetData adds
    /// its copies.
    /// </summary>
    private List<UIParcelCard> Cards => _parcelCards ??= _grid.GetComponentsInChildren<UIParcelCard>(includeInactive: true);

    public void SetData(string titleName, List<ParcelInfo> rewardParcels) =>
        SetData(titleName, new Dictionary<RewardTag, List<ParcelInfo>> { [RewardTag.Default] = rewardParcels });

    public void SetData(string titleName, Dictionary<RewardTag, List<ParcelInfo>> rewardParcels)
    {
        titleLabel.Text = titleName;
        // Counts across all tags, so the cards of one tag follow directly on those of the tag
        // before.
        var shown = 0;
        foreach (var (tag, parcels) in rewardParcels)
            foreach (var parcel in parcels)
            {
                // The grid needs at least one card to copy from. With four cards and six rewards,
                // two copies are made and kept; a later call with three rewards hides the other
                // three.
                if (shown == Cards.Count)
                    Cards.Add(SceneObject.Instantiate(Cards[0], _grid.Transform));
                Cards[shown].SceneObject.SetActive(true);
                Cards[shown++].SetData(parcel, tag);
            }
        foreach (var rest in Cards.Skip(shown))
            rest.SceneObject.SetActive(false);
        // Comes last, once it is settled which cards are active.
        _grid.Reposition();
    }

    public override void Sample()
    {
        WorldRaidSamples.Fill();
        DataManager.Need<WorldRaidData>().TryGetGroupInfo(3, out var group);
        SetData(ScreenLooks.Localize("UI_RAID_LOBBY_Button_RewardInfo"), group!.VisibleClearRewards);
    }
}
