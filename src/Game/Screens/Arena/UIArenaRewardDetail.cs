/*
 * Lists the arena's rewards, one tab for each kind. A change of tab leads to Select, which notes
 * the tab, makes or reuses its rows and hands them to the scrolling list. The list's elements look
 * up CurrentTab on the parent to decide how to draw a row, so the tab has to be noted before rows
 * are added. Battle is special: it joins two lists, and its elements find out by a lookup which
 * one a row came from.
 */
namespace Zorv.Screens;

/// <summary>What the arena pays, by places. Each list is made when it is first looked at.</summary>
public sealed class UIArenaRewardDetail : Behaviour
{
    /// <summary>
    /// The numbers are the indexes of the tab controller and are cast both ways, so they have to
    /// match the order of its tabs.
    /// </summary>
    public enum TabType
    {
        Battle = 0,
        Time = 1,
        Daily = 2,
        Season = 3,
        NewRecord = 4,
    }

    [Bind] public IntTabController tabs = null!;
    [Bind] public ArenaRewardList list = null!;

    /// <summary>
    /// Rows are kept as long as this object lives, and an empty result is kept too, so no tab is
    /// looked up twice.
    /// </summary>
    private readonly Dictionary<TabType, List<ArenaRewardInfo>> infos = [];

    public TabType CurrentTab { get; private set; }

    protected override void OnCreate() => tabs.OnChanged += (on, tab) =>
    {
        // The event also tells of the tab that goes off, which must not select anything.
        if (on)
            Select((TabType)tab);
    };

    /// <summary>
    /// Brings back the tab last looked at, or Battle, the value 0, at first.
    /// </summary>
    protected override void OnEnable() => tabs.SetTab((int)CurrentTab);

    internal void Select(TabType tab)
    {
        // Comes before AddItems, because UIArenaRewardElement.SetData reads it to choose its
        // layout.
        CurrentTab = tab;
        if (!infos.TryGetValue(tab, out var rows))
            infos[tab] = rows = [.. RowsOf(tab)];
        // AddItems adds to what is there, so the rows of the former tab have to go first.
        list.ClearItems();
        list.AddItems(rows);
        list.ResetScroll();
    }

    /// <summary>
    /// Wins in attack stand before wins in defence. NewRecord has no arm of its own and ends in the
    /// last one.
    /// </summary>
    private static IEnumerable<ArenaRewardInfo> RowsOf(TabType tab) => tab switch
    {
        TabType.Battle => [.. Of(ArenaRewardType.AttackVictory), .. Of(ArenaRewardType.DefenseVictory)],
        TabType.Time => Of(ArenaRewardType.Time),
        TabType.Daily => Of(ArenaRewardType.Daily),
        TabType.Season => Of(ArenaRewardType.SeasonRecord),
        _ => Of(ArenaRewardType.OverallRecord),
    };

    /// <summary>
    /// A kind without rewards gives an empty list, so callers can join or search it without a test.
    /// </summary>
    private static List<ArenaRewardInfo> Of(ArenaRewardType type) => DataManager.Need<ArenaData>().GetRewardInfosByType(type) ?? [];

    /// <summary>
    /// Searches the attack rewards for the row, which is how an element of the joined Battle tab
    /// learns its side.
    /// </summary>
    public static bool IsOfAttack(ArenaRewardInfo info) => Of(ArenaRewardType.AttackVictory).Contains(info);
}

public sealed class ArenaRewardList : ScrollViewController<ArenaRewardInfo>;

public sealed class UIArenaRewardElement : ScrollViewElement<ArenaRewardInfo>
{
    [Bind] public Label descriptionLabel = null!, timeRewardLabel = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public SceneObject attackRewardObject = null!, defenseRewardObject = null!, rankRewardObject = null!, timeRewardObject = null!;
    [Bind] public UISmallParcelCard[] parcelCards = [];

    public override void SetData(ArenaRewardInfo info)
    {
        // An element outside a UIArenaRewardDetail is drawn as a battle row.
        var tab = GetComponentInParent<UIArenaRewardDetail>()?.CurrentTab ?? UIArenaRewardDetail.TabType.Battle;
        var isOfBattles = tab == UIArenaRewardDetail.TabType.Battle;
        var isByTime = tab == UIArenaRewardDetail.TabType.Time;
        attackRewardObject.SetActive(isOfBattles && UIArenaRewardDetail.IsOfAttack(info));
        defenseRewardObject.SetActive(isOfBattles && !UIArenaRewardDetail.IsOfAttack(info));
        timeRewardObject.SetActive(isByTime);
        // Also on for battles: the name speaks of ranks, but this part shows for each tab except
        // Time, the only one without parcel cards.
        rankRewardObject.SetActive(!isByTime);
        descriptionLabel.SceneObject.SetActive(!isOfBattles);
        // Battle rewards don't go by places, so their hidden label is emptied.
        descriptionLabel.Text = isOfBattles ? "" : Places(tab, info);
        // Time shows a single amount per minute, 0 if there is no reward, in place of cards.
        if (isByTime)
            timeRewardLabel.Text = ScreenLooks.Localize("Arena_TimeReward_PerMin", info.Rewards.FirstOrDefault()?.Amount ?? 0);
        else
            ShowRewards(info.Rewards);
    }

    private static string Places(UIArenaRewardDetail.TabType tab, ArenaRewardInfo info)
    {
        // Battle never gets here, since SetData asks only for the other tabs, so the last arm is
        // NewRecord.
        var kind = tab switch
        {
            UIArenaRewardDetail.TabType.Time => "Arena_TimeReward_Rank",
            UIArenaRewardDetail.TabType.Daily => "Arena_DailyReward_Rank",
            UIArenaRewardDetail.TabType.Season => "Arena_SeasonReward_Rank",
            _ => "Arena_AllTimeReward_Rank",
        };
        // A single place and a range have separate texts. A daily reward for places 5 to 5 uses
        // Arena_DailyReward_Rank_Specific with 5, one for 5 to 10 uses
        // Arena_DailyReward_Rank_Section with both.
        return info.TopRank == info.BottomRank ? ScreenLooks.Localize(kind + "_Specific", info.TopRank)
            : ScreenLooks.Localize(kind + "_Section", info.TopRank, info.BottomRank);
    }

    private void ShowRewards(List<ParcelInfo> rewards)
    {
        for (var i = 0; i < parcelCards.Length; i++)
        {
            // Elements are given new data, so cards left over from a longer list have to be hidden
            // here.
            parcelCards[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                parcelCards[i].Init(rewards[i], RewardTag.Default);
        }
        rewardGrid.Enabled = true;
    }
}
