/*
 * Shows the raid ranking as a list that grows at both ends. Jump empties it and asks for a first
 * page; Ask sends the request, Take receives the answer, and Add drops players already listed,
 * sorts the rest and records whether an end was reached. Scrolling to an edge asks for the page
 * beyond it, one request at a time. Forget raises the jump count, by which late answers are
 * recognised and dropped. RaidRankListScrollViewElement draws one player and fetches that player's
 * best teams on a click.
 */
namespace Zorv.Screens;

/// <summary>
/// Everybody's places. Pages are fetched at both ends as the player comes to them: counted from a rank, or from the points at the list's
/// edges while only one difficulty is shown.
/// </summary>
public sealed class RaidRankListScrollViewController : ScrollViewController<RaidUserDB>
{
    /// <summary>
    /// Account ids of the players added from pages. Pages may overlap when ranks move between two
    /// requests, and this keeps a player from appearing twice.
    /// </summary>
    private readonly HashSet<long> listed = [];

    /// <summary>Pages of earlier jumps come to nothing.</summary>
    private int jumps;

    /// <summary>
    /// While isAsking is set no other page is requested. wasDragging holds the last frame's state,
    /// so that the start of a drag can be told from its continuation.
    /// </summary>
    private bool isAsking, wasDragging;

    /// <summary>The page that was refused.</summary>
    private Action? missing;

    public long? Rank { get; private set; }

    public long? Score { get; private set; }

    /// <summary>
    /// Offsets of the outermost pages answered so far, counted from the jump's page at 0: going
    /// down asks for 1, 2, 3, going up for -1, -2, -3.
    /// </summary>
    public long PrevPivot { get; private set; }

    public long NextPivot { get; private set; }

    /// <summary>
    /// Nothing more is to be fetched above; once set it stays so until Forget.
    /// </summary>
    public bool IsPrevFull { get; private set; }

    public bool IsNextFull { get; private set; }

    /// <summary>After each page.</summary>
    public event Action? Changed;

    /// <summary>
    /// Decides which of the two requests is sent, and whether the difficulty filter applies at all.
    /// </summary>
    private static bool IsSeasonal => ZorvAccount.Instance.PlayingRaidObject.RaidContentType == ContentType.Raid;

    protected override void OnCreate()
    {
        base.OnCreate();
        OnFirstElementReached += RequestPrevList;
        OnLastElementReached += RequestNextList;
    }

    /// <summary>Begins anew at a rank, or at the best player with so many points.</summary>
    public void Jump(long? rank, long? score, bool isMyRank)
    {
        // Must come before Ask, which would return at once if a page of the former list were still
        // awaited.
        Forget();
        Rank = rank;
        Score = score;
        Ask(0, true, true, isMyRank);
    }

    public void Forget()
    {
        // A request may still be under way. Its answer will carry the old count and be dropped,
        // which is why isAsking can be cleared here already.
        jumps++;
        isAsking = IsPrevFull = IsNextFull = false;
        missing = null;
        PrevPivot = NextPivot = 0;
        listed.Clear();
        ClearItems();
    }

    public void RequestPrevList()
    {
        // Nobody stands above rank 1. An empty list has no edge to go on from, so only a jump can
        // fill it.
        if (!IsPrevFull && Count > 0 && Item(0)!.Rank > 1)
            Ask(PrevPivot - 1, false, false, false);
    }

    public void RequestNextList()
    {
        if (!IsNextFull && Count > 0)
            Ask(NextPivot + 1, true, false, false);
    }

    private void Ask(long pivot, bool isNext, bool isJump, bool isMyRank)
    {
        // Needs a rank or a score to count from: the call is given up only if both are null or 0,
        // or if a page is already awaited.
        if (isAsking || Rank is null or 0 && Score is null or 0)
            return;
        isAsking = true;
        var mine = jumps;
        // A jump sends the score it was given. Later pages in a list by points start from the edge
        // row instead: if the last row has 1,200,000 points, the next page is asked from
        // 1,200,000. In a list by rank the score stays null.
        var score = Score == null || isJump ? Score : Item(isNext ? Count - 1 : 0)?.BestRankingPoint;
        if (IsSeasonal)
            Send(new RaidOpponentListNetworkTask(), static answer => answer?.OpponentUserDBs);
        else
            Send(new EliminateRaidOpponentListNetworkTask(), static answer => answer?.OpponentUserDBs);

        // Both kinds of raid take the same fields but differ in their answer type, so the caller
        // passes a function that picks out the players. It gives null when there is no answer,
        // which Take treats as a refusal.
        void Send<TRequest, TResponse>(RankingPageTask<TRequest, TResponse> task, Func<TResponse?, IReadOnlyList<RaidUserDB>?> players)
            where TRequest : RequestPacket where TResponse : ResponsePacket, new()
        {
            (task.Pivot, task.Jump, task.IsMyRank, task.Rank, task.Score, task.IsNextReq) = (pivot, isJump, isMyRank, Rank, score, isNext);
            NetworkTaskManager.Send(task, _ => Take(players(task.Response)));
        }

        void Take(IReadOnlyList<RaidUserDB>? page)
        {
            // Left before isAsking is touched, since that flag may by now belong to a newer
            // request.
            if (mine != jumps || this == null)
                return;
            // Released before Add and Changed, so that either of them may lead to the next
            // request.
            isAsking = false;
            // The offset moves with the answer, so that a page that was refused is asked for again.
            missing = page != null ? null : isJump ? () => Ask(pivot, isNext, isJump, isMyRank) : isNext ? RequestNextList : RequestPrevList;
            if (page != null)
                Add(page, pivot, isNext, isJump, isMyRank);
            Changed?.Invoke();
        }
    }

    private void Add(IReadOnlyList<RaidUserDB> page, long pivot, bool isNext, bool isJump, bool isMyRank)
    {
        // Moved even if the page brings nobody new, so that the next request goes one page further
        // and does not repeat this one. A jump counts as going down and sets NextPivot to 0.
        if (isNext)
            NextPivot = pivot;
        else
            PrevPivot = pivot;
        var isFiltered = IsSeasonal && !UIPopup_RaidRankDetail.IsFilterAll();
        // Known players and, under a filter, those whose points lie outside its range are left
        // out; the rest are put in order of rank.
        var fresh = page.Where(player => !listed.Contains(player.AccountId)
            && (!isFiltered || UIPopup_RaidRankDetail.IsRankingPointOnFilterRange(player.BestRankingPoint)))
            .OrderBy(static player => player.Rank).ToList();
        // By points, a page without anybody new is the end; by rank, a page may hold only players of other difficulties.
        var isEnd = Score == null ? page.Count == 0 : fresh.Count == 0;
        IsNextFull |= isNext && isEnd;
        // The top is reached when the jump began at rank 1, when a page upwards brought the end,
        // or when a page holds rank 1. A jump by points starts at the best player with that score,
        // so nothing is fetched above it either.
        IsPrevFull |= Rank < 2 || !isNext && isEnd || page.Any(static player => player.Rank == 1) || isJump && Score != null;
        listed.UnionWith(fresh.Select(static player => player.AccountId));
        if (fresh.Count == 0)
            return;
        if (!isNext)
        {
            AddItemsInFirstIndex(fresh);
            return;
        }
        AddItems(fresh);
        if (!isJump)
            return;
        // An index of -1 means that the player is not on the page and 0 that the row is first
        // anyway; both go to the top.
        var mine = fresh.FindIndex(static player => player.AccountId == ZorvAccount.Instance.AccountInfo.AccountServerId);
        if (isMyRank && mine > 0)
            MoveToIndex(mine, false, 8);
        else
            ResetScroll();
    }

    /// <summary>After a refusal the next drag asks again.</summary>
    protected override void LateUpdate()
    {
        base.LateUpdate();
        var isDragging = ScrollView.IsDragging;
        // Asks only on the frame where a drag begins, so a finger kept down does not send a
        // request every frame. The action is cleared before it runs, as another refusal sets it
        // anew.
        if (missing is Action ask && isDragging && !wasDragging)
        {
            missing = null;
            ask();
        }
        wasDragging = isDragging;
    }

    public void Sample()
    {
        // Twelve made-up players, from 3,100,000 points down to 1,010,000. Students are reused in
        // turn if there are fewer than twelve, but there must be at least one.
        Forget();
        long[] students = [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter()];
        AddItems(Enumerable.Range(0, 12).Select(i => new SingleRaidUserDB
        {
            AccountId = i + 1,
            Nickname = $"Harbour {i + 1}",
            Level = 30 - i,
            Rank = i + 1,
            Tier = 1,
            BestRankingPoint = 3_100_000 - i * 190_000,
            RepresentCharacterUniqueId = students[i % students.Length],
            RaidTeamSettingDB = RaidSamples.Team(1),
        }));
        Changed?.Invoke();
    }
}

/// <summary>One player: the best room, and the students that fought in it.</summary>
public sealed class RaidRankListScrollViewElement : ScrollViewElement<RaidUserDB>
{
    [Bind] public SceneObject singleRaidSet = null!, eliminateRaidSet = null!;
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Picture rankIcon = null!;
    [Bind] public Label levelLabel = null!, nameLabel = null!, rankLabel = null!, pointLabel = null!, difficultyLabel = null!;
    [Bind] public UICharacterCard[] mainCards = [], supporterCards = [];
    [Bind] public ZorvButton DetailButton = null!, DetailButton_EliminateRaid = null!;
    [Bind] public UIEliminateRaidBossGroupInfo[] TypeRecordInfos_EliminateRaid = [];
    [Bind] public Sprite difficultySprite = null!;

    /// <summary>
    /// Kept for the detail buttons and replaced by each SetData, so a click asks about the player
    /// the row shows now.
    /// </summary>
    public RaidUserDB? OtherUserDB { get; private set; }

    protected override void OnCreate()
    {
        DetailButton.onClick.Add(OnClickDetail);
        DetailButton_EliminateRaid.onClick.Add(OnClickEliminateRaidDetail);
    }

    public override void SetData(RaidUserDB player)
    {
        OtherUserDB = player;
        characterCard.SetUI(ParcelType.Character, player.RepresentCharacterUniqueId, -1, true, RewardTag.Default);
        levelLabel.Text = RaidTexts.Level(player.Level);
        nameLabel.Text = player.Nickname ?? "";
        UIService.SetRaidRank(rankLabel, player.Rank);
        UIService.SetRaidRankPoint(pointLabel, player.BestRankingPoint);
        UIService.SetRaidRankTierTexture(rankIcon, player.Tier);
        // The type of the record chooses the layout: a SingleRaidUserDB shows teams and a
        // difficulty, anything else the set with one record for each boss group.
        var single = player as SingleRaidUserDB;
        singleRaidSet.SetActive(single != null);
        eliminateRaidSet.SetActive(single == null);
        difficultySprite.SceneObject.SetActive(single != null);
        if (single != null)
        {
            ShowDifficulty(player.BestRankingPoint);
            RaidDeckListScrollViewElement.ShowTeam(mainCards, single.RaidTeamSettingDB?.MainCharacterDBs);
            RaidDeckListScrollViewElement.ShowTeam(supporterCards, single.RaidTeamSettingDB?.SupportCharacterDBs);
        }
        else if (player is EliminateRaidUserDB eliminate)
        {
            // The widget at place i shows the season's boss group i. A group without a record, or
            // a player without the table, shows 0 points.
            for (var i = 0; i < TypeRecordInfos_EliminateRaid.Length; i++)
            {
                var group = ZorvAccount.Instance.EliminateRaidObject.GetSeasonBossName(i);
                TypeRecordInfos_EliminateRaid[i].InitializeOtherUserDB(group, eliminate.BossGroupToRankingPoint?.GetValueOrDefault(group) ?? 0);
            }
        }
    }

    private void ShowDifficulty(long points)
    {
        // Finds the difficulty from the points alone: the first stage of the season's first boss
        // group whose score range holds them, both bounds included. If a range were 1,000,000 to
        // 2,000,000, then 1,500,000 points would give that stage's difficulty. Points outside all
        // ranges count as Normal.
        var group = ZorvAccount.Instance.RaidObject.RaidSeasonInfo?.OpenRaidBossGroup.FirstOrDefault() ?? "";
        var difficulty = DataManager.Need<RaidData>().GetStageList(ContentType.Raid, group)
            .Find(stage => stage.MinimumAcquisitionScore <= points && points <= stage.MaximumAcquisitionScore)?.Difficulty ?? Difficulty.Normal;
        difficultyLabel.Text = UIService.GetRaidDifficultyFilterText(difficulty);
        difficultySprite.Color = UIManager.Instance.Color.RaidBossDifficultyLabelColor.Find(one => one.Difficulty == difficulty)?.Color
            ?? Color.White;
    }

    /// <summary>A refusal was told.</summary>
    public void OnClickDetail()
    {
        // The row may not have been given a player yet. The popup opens only after an answer of
        // the expected type has come.
        if (OtherUserDB is RaidUserDB player)
            NetworkTaskManager.Send(new RaidGetBestTeamNetworkTask { SearchAccountId = player.AccountId }, static task =>
            {
                if (task.Response is RaidGetBestTeamResponse answer)
                    UIManager.Instance.OpenAsync<UIPopup_RaidDeck>(popup => popup.Initialize(answer));
            });
    }

    public void OnClickEliminateRaidDetail()
    {
        if (OtherUserDB is RaidUserDB player)
            NetworkTaskManager.Send(new EliminateRaidGetBestTeamNetworkTask { SearchAccountId = player.AccountId }, static task =>
            {
                if (task.Response is EliminateRaidGetBestTeamResponse answer)
                    UIManager.Instance.OpenAsync<UIPopup_EliminateRaidDeck>(popup => popup.Initialize(answer));
            });
    }
}
