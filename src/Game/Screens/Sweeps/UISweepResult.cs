/*
 * Shows what a sweep won: the runs one by one, then the totals, then a level-up popup if the level
 * rose. SetTarget comes first and one of the SetData overloads second; they all end in the private
 * one, which fills the runs, the totals and the account's experience display. OnOpened starts the
 * playback, and its end calls ShowTotals. Close cuts a running playback short and leaves only when
 * called again; OnClosed clears the state and informs the lobbies that are open.
 */
namespace Zorv.Screens;

/// <summary>What a sweep brought: run by run, and in all.</summary>
public sealed class UISweepResult : UIBase
{
    [Bind] public Label titleLabel = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind(Optional = true)] public ZorvButton? backButton;
    [Bind(Optional = true)] public TooltipTargetParcelDisplay? tooltipTargetParcelDisplay;
    [Bind] public UISweepResultTotalRewards totalRewards = null!;
    [Bind] public UISweepResultScrollController scrollController = null!;
    [Bind] public AccountLevelExpIndicator playerInfo = null!;

    private readonly Dictionary<RewardTag, List<ParcelInfo>> totalRewardDict = [];
    private readonly List<SweepResultSlotInfo> runs = [];
    private ParcelKeyPair targetParcel = ParcelKeyPair.Empty;
    /// <summary>
    /// The first says that a level-up popup is still owed, the second that it has been asked for
    /// but is not open yet. Close refuses to leave during the second.
    /// </summary>
    private bool isLevelUp, isLevelOnItsWay;
    private int levelBefore;

    /// <summary>Null for what is no event's stage.</summary>
    private EventContentStageInfo? eventStage;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(Close);
        backButton?.onClick.Add(Close);
    }

    /// <summary>What the player is collecting; its number rises run by run.</summary>
    public void SetTarget(ParcelKeyPair parcel, long currentCount, long targetCount)
    {
        targetParcel = parcel;
        tooltipTargetParcelDisplay?.SetData(parcel, currentCount, targetCount);
    }

    public void SetData(ContentType contentType, long stageId, ContentSweepResponseMessage message)
    {
        var answer = message.Response!;
        // Kept until OnClosed, which works out from its entry cost what the runs have spent.
        eventStage = DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage) ? stage : null;
        // Its entrances are told by the lobby.
        Account.EventInfo.ShowSubEventItemReward = eventStage != null
            && Account.EventInfo.GetSubEventCostItemId(eventStage.EventContentId) is > 0 and var entrance
            && answer.ParcelResult?.DisplaySequence?.Exists(parcel => parcel.Key == new ParcelKeyPair(ParcelType.Item, entrance)) == true;
        // Level and experience are those from before the answer, so that the display can rise from
        // them.
        SetData(message.oldLevel, message.oldExp, answer.ParcelResult, answer.ClearParcels, answer.EventContentBonusParcels,
            answer.BonusParcels);
    }

    /// <summary>The answer was applied before, so the level has nothing to rise from.</summary>
    public void SetData(TimeAttackDungeonSweepResponseMessage message) =>
        SetData(message.Response!.ParcelResultDB, message.Response.Rewards);

    /// <summary>Of work on a conquest's base, in the event's own word for it.</summary>
    public void SetData(ConquestManageBaseResponseMessage message, string manageWord)
    {
        var answer = message.Response!;
        // Drops the stage of an earlier showing, or OnClosed would report points spent on it.
        eventStage = null;
        SetData(message.oldLevel, message.oldExp, answer.ParcelResultDB, answer.ClearParcels, answer.ConquerBonusParcels, answer.BonusParcels);
        // Must follow the shared SetData, which writes the common sweep title over whatever stands
        // there.
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_BASETILE_COMPLETE", manageWord);
    }

    public void SetData(ParcelResultDB? result, List<List<ParcelInfo>>? rewards)
    {
        eventStage = null;
        // The present level is passed as the old one, so isLevelUp stays false and no level-up
        // popup follows.
        SetData(Account.AccountInfo.Level, Account.AccountInfo.Exp, result, rewards, null, null);
    }

    private void SetData(int oldLevel, long oldExp, ParcelResultDB? result, List<List<ParcelInfo>>? clearParcels,
        List<List<ParcelInfo>>? eventBonusParcels, List<ParcelInfo>? bonusParcels)
    {
        playerInfo.SetData(new AccountInfo { Level = oldLevel, Exp = oldExp, Nickname = Account.AccountInfo.Nickname },
            result?.BaseAccountExp ?? 0, result?.AdditionalAccountExp ?? 0);
        // Relies on the account already holding the new level. Were the answer applied later, both
        // would be equal and the popup would be left out.
        isLevelUp = oldLevel != Account.AccountInfo.Level;
        levelBefore = oldLevel;
        runs.Clear();
        foreach (var parcels in clearParcels ?? [])
        {
            var rewards = new Dictionary<RewardTag, List<ParcelInfo>> { [RewardTag.Default] = parcels };
            // Bonuses belong to runs by position, and runs.Count is the index of the run being
            // built. With 3 runs and 2 bonus lists, the third run gets its default rewards alone.
            if (eventBonusParcels is { Count: > 0 } && runs.Count < eventBonusParcels.Count)
                rewards[RewardTag.EventBonus] = eventBonusParcels[runs.Count];
            runs.Add(new SweepResultSlotInfo(runs.Count + 1, rewards, targetParcel));
        }
        totalRewardDict.Clear();
        // The bonus parcels belong to no single run, so they show up in the totals only.
        Total(RewardTag.Default, (clearParcels ?? []).SelectMany(static run => run).Concat(bonusParcels ?? []));
        Total(RewardTag.EventBonus, (eventBonusParcels ?? []).SelectMany(static run => run));
        totalRewards.SetData(totalRewardDict);
        titleLabel.Text = ScreenLooks.Localize("UI_CAMPAIGN_POPUP_STAGE_SWEEP_RESULT_TITLE");
    }

    private void Total(RewardTag tag, IEnumerable<ParcelInfo> parcels)
    {
        // A tag with nothing to sum gets no entry at all, rather than an empty list.
        if (ParcelService.Summarize([.. parcels], true) is { Count: > 0 } sum)
            totalRewardDict[tag] = sum;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Hidden until ShowTotals, so that the sums don't give away runs still to come.
        totalRewards.SceneObject.SetActive(false);
        // From 3 runs on the button offers to skip. With 1 or 2 it reads as a confirmation from
        // the start, though a press during the playback still only ends the playback.
        confirmButton.label?.Text =
            ScreenLooks.Localize(runs.Count > 2 ? "BUTTON_RESULTSKIP" : "UI_CAMPAIGN_POPUP_STAGE_SWEEP_RESULT_CONFIRM");
        // Each run adds its share to the target's display as it appears. Runs that Stop shows at
        // once pass through the same callback, so skipping loses no count.
        scrollController.Play(runs, run => tooltipTargetParcelDisplay?.AddedCount += run.TargetParcelCount, ShowTotals);
        playerInfo.Play();
    }

    private void ShowTotals()
    {
        totalRewards.SceneObject.SetActive(true);
        confirmButton.label?.Text = ScreenLooks.Localize("UI_CAMPAIGN_POPUP_STAGE_SWEEP_RESULT_CONFIRM");
        // Set before the popup is asked for, since it opens later and Close may be called in
        // between. Both the opening and a refusal take it back; without the latter the screen
        // could no longer be left.
        isLevelOnItsWay = isLevelUp;
        if (isLevelUp)
            UIManager.Instance.OpenAsync<UILevelUpPopup>(popup =>
            {
                popup.Initialize(Account.AccountInfo.Level, true, null);
                popup.TellOpenedSince(levelBefore);
            }, _ => isLevelOnItsWay = false, refused: () => isLevelOnItsWay = false);
        isLevelUp = false;
    }

    /// <summary>The first touch shows what is still to come. A new level isn't missed by a quick second one.</summary>
    public void Close()
    {
        // Stop ends in ShowTotals, so this press brings up the totals and leaves the screen open.
        if (scrollController.IsPlaying)
            scrollController.Stop();
        else if (!isLevelOnItsWay)
            OnBack();
    }

    public override void OnAndroidBackButton() => Close();

    public override void OnClosed()
    {
        base.OnClosed();
        isLevelOnItsWay = false;
        targetParcel = ParcelKeyPair.Empty;
        // Empties the view but not the runs, whose number is still needed below: 5 runs at a cost
        // of 20 are reported to the lobby as 100.
        scrollController.ClearItems();
        // Points that are spent there may change the event.
        if (eventStage?.EnterParcelInfo is ParcelInfo cost)
            UIManager.Instance.GetOpened<UIEventLobby>()?.LobbyEventChange((int)(runs.Count * cost.Amount));
        eventStage = null;
        // The boss's popup would lie over numbers of before.
        UIManager.Instance.GetOpened<UIEliminateRaidLobby>()?.ShowMapView(RaidSeasonType.Open);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        // Needs at least 2 equipment ids and 3 item ids, or the indexing below fails. Over six
        // runs each piece then comes 3 times and each item twice.
        long[] pieces = [.. DataManager.Need<EquipmentItemData>().Ids.Take(2)], items = [.. DataManager.Need<ItemData>().Ids.Take(3)];
        List<List<ParcelInfo>> won = [.. Enumerable.Range(0, 6).Select(i => new List<ParcelInfo>
        {
            new(ParcelType.Currency, (long)CurrencyTypes.Gold, 1700), new(ParcelType.Equipment, pieces[i % 2], 1),
            new(ParcelType.Item, items[i % 3], 2),
        })];
        SetData(19, 100, null, won, null, null);
    }

    public override void SampleOpened()
    {
        // Cleared before Stop, which leads to ShowTotals and would otherwise open the level-up
        // popup over the sample.
        isLevelUp = false;
        scrollController.Stop();
    }
}
