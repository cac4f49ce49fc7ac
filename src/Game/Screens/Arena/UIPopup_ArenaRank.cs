/*
 * Shows the ranking on one tab and the rewards on the other, with the player's own place beside
 * the list. Loading decides whether the rows are recent enough to keep or must be cleared and
 * fetched again. UIArenaRankDetail fetches the pages and moves its counter on with each, and the
 * end of the list asks for the next until the limit is reached. Initialize fills only the player's
 * own part, from account data and without a request.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The ranking, and what each place earns.</summary>
public sealed class UIPopup_ArenaRank : UIBase
{
    [Bind] public IntTabController tabs = null!;
    [Bind] public UIArenaRankDetail arenaRankDetail = null!;
    [Bind] public UIArenaRewardDetail arenaRewardDetail = null!;

    private DateTime lastRefreshTime;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Only the tab that is being switched on counts; the one going off is ignored, since it
        // would otherwise undo the choice. Tab 1 shows the rewards, any other the ranking.
        tabs.OnChanged += (on, tab) =>
        {
            if (on)
                ShowRewards(tab == 1);
        };
    }

    public void Initialize() => arenaRankDetail.Initialize();

    private void ShowRewards(bool isShown)
    {
        arenaRankDetail.SceneObject.SetActive(!isShown);
        arenaRewardDetail.SceneObject.SetActive(isShown);
    }

    /// <summary>The list is kept for a minute.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        ShowRewards(false);
        var now = ServerClock.Now;
        // Exactly 60 seconds still keeps the rows, 61 fetch them again. An empty list is asked for
        // whatever its age.
        if (arenaRankDetail.list.Count > 0 && (now - lastRefreshTime).TotalMinutes <= 1)
            yield break;
        // The time is taken before the answer comes, so the minute runs from the request.
        lastRefreshTime = now;
        arenaRankDetail.list.ClearItems();
        yield return arenaRankDetail.CoRequestRankList();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        tabs.SetTab(0);
    }

    public override void Sample()
    {
        ArenaSamples.Fill();
        Initialize();
        arenaRankDetail.list.ClearItems();
        arenaRankDetail.Add([]);
        lastRefreshTime = ServerClock.Now;
    }
}

public sealed class ArenaRankList : ScrollViewController<ArenaUserDB>;

/// <summary>The player's own place beside everybody's.</summary>
public sealed class UIArenaRankDetail : Behaviour
{
    [Bind] public ArenaRankList list = null!;
    [Bind] public Picture rankImage = null!;
    [Bind] public Label nameLabel = null!, levelLabel = null!, rankLabel = null!, allTimeRecordLabel = null!, seasonRecordLabel = null!;
    [Bind] public UICharacterCard characterCard = null!;

    /// <summary>The last place that was asked for: one without a team leaves no row.</summary>
    private long listed;

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    protected override void OnCreate() => list.OnLastElementReached += RequestAdditionalList;

    public void Initialize()
    {
        var account = ZorvAccount.Instance.AccountInfo;
        rankLabel.Text = ArenaTexts.Rank(Arena.Rank);
        allTimeRecordLabel.Text = ArenaTexts.Rank(Arena.ArenaPlayerInfoDB.AllTimeRecord);
        seasonRecordLabel.Text = ArenaTexts.Rank(Arena.SeasonRecord);
        nameLabel.Text = account.Nickname;
        levelLabel.Text = ArenaTexts.Level(account.Level);
        ArenaTexts.ShowPortrait(characterCard, account.RepresentCharacterUniqueId);
        ArenaTexts.ShowRankIcon(rankImage, Arena.Rank);
    }

    public IEnumerator CoRequestRankList()
    {
        // Clearing the list is what starts the ranking over: the counter returns to 0 with it, and
        // the first page is asked for again.
        if (list.Count == 0)
            listed = 0;
        ArenaRankListResponse? page = null;
        // Listening lasts just as long as the request. Take stores the page in the captured
        // variable, which is read once the wait is over.
        MessagingSystem.Instance.AttachListener<ArenaRankListResponseMessage>(Take);
        yield return NetworkTaskManager.Request(new ArenaRankListNetworkTask
        {
            Req = new() { StartIndex = (int)listed, Count = ArenaDBService.RankListCountPerRequest },
        });
        MessagingSystem.Instance.DetachListener<ArenaRankListResponseMessage>(Take);
        // Without a page the counter stays put, so the next attempt asks for the same places and
        // none are skipped.
        if (page != null)
            Add(page.TopRankedUserDBs);

        bool Take(BaseMessage message)
        {
            page = (message as ArenaRankListResponseMessage)?.Response;
            return true;
        }
    }

    /// <summary>Places that no player holds are filled with the teams that stand there.</summary>
    internal void Add(List<ArenaUserDB>? players)
    {
        // The counter holds places already covered, so filling starts one further on. With pages
        // of 10 the first begins at place 1 and the next at 11.
        list.AddItems(ArenaDBService.GenerateNPCRanker(ServerClock.Now, new PseudoRandom(), Arena.SeasonId, Arena.GroupId, players, listed + 1,
            ArenaDBService.RankListCountPerRequest).OfType<ArenaUserDB>());
        // It grows by the places asked for, not by the rows added: a page of 10 that yields 9 rows
        // still moves it from 0 to 10.
        listed += ArenaDBService.RankListCountPerRequest;
    }

    private void RequestAdditionalList()
    {
        // With a limit of 100, a counter at 90 brings one more page and a counter at 100 none.
        if (listed < ConstData.ArenaData.TopRankerCountLimit)
            StartRoutine(CoRequestRankList());
    }
}
