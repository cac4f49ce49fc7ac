/*
 * Drives the popup from which a player fights or practises against a shared boss. SetInfo has to
 * run before OnOpened, because nothing is drawn without the season and group it stores. OnOpened
 * fills the room list before the details, since the stage, tickets and rewards all follow from the
 * list's selection. Messages heard from OnCreate on redraw the boss, the tickets and the health.
 * Both battle buttons end in WorldRaidEnter, which checks the state again before it builds the
 * entrance.
 */
namespace Zorv.Screens;

/// <summary>Before a shared boss: how he stands, the player's own bosses by difficulty, and the ways into a battle.</summary>
public sealed class UIPopup_WorldRaidEnter : UIBase
{
    [Bind] public UIWorldRaidBossInfo uIWorldRaidBossInfo = null!;
    [Bind] public Label RemainTimeLabel = null!, HPRateLabel = null!, EnterButtonLabel = null!;
    [Bind] public SceneObject UserTag_Little = null!, UserTag_Middle = null!, UserTag_High = null!, UserTag_VeryHigh = null!;
    [Bind] public UIBossSkillViewer SkillViewer = null!;
    [Bind] public UIWorldRaidRoomlistScrollViewController RoomlistScrollView = null!;
    [Bind] public UIWorldRaidRewardPreviewScrollViewController ParticipantRewardScrollView = null!, ClearRewardScrollView = null!;
    [Bind] public UIAdmissionDisplay AdmissionDisplay = null!;
    [Bind] public ZorvButton EnterButton = null!, PracticeButton = null!, AvailableFormationInfoButton = null!, FinalClearRewardButton = null!;

    private WorldRaidSeasonInfo? seasonInfo;
    private WorldRaidBossGroupInfo? groupInfo;
    private Routine? timer;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static WorldRaidObject Raid => Account.WorldRaidObject;

    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    /// <summary>
    /// Looked up anew on each read, so it follows the list's selection without a copy to keep in
    /// step. It is null when the selected id has no stage in the tables, and callers have to test
    /// for that.
    /// </summary>
    private WorldRaidStageInfo? SelectedStage => Raids.TryGetStageInfo(RoomlistScrollView.GetSelectedLocalBossID(), out var stage) ? stage : null;

    protected override void OnCreate()
    {
        base.OnCreate();
        EnterButton.onClick.Add(OnClickEnter);
        PracticeButton.onClick.Add(OnClickPractice);
        AvailableFormationInfoButton.onClick.Add(OnClickAvailableEchelonInfoButton);
        FinalClearRewardButton.onClick.Add(OnClickFinalClearRewardButton);
        this.Hear<WorldRaidBossListResponseMessage>(_ =>
        {
            SetWorldBossInfoUI();
            // New tickets may have come with the new day.
            ShowTicket();
        });
        this.Hear<CurrencyUpdateMessage>(_ => ShowTicket());
        this.Hear<WorldBossHpFakeSyncCallBackMessage>(message =>
        {
            // Only the health found for this popup's own group is drawn. The null test also
            // protects SetHp, which uses groupInfo unchecked.
            if (groupInfo != null && message.TryGetHp(groupInfo.GroupId, out var health))
                SetHp(health);
        });
    }

    public void SetInfo(WorldRaidSeasonInfo currentSeasonInfo, WorldRaidBossGroupInfo selectGroupInfo)
    {
        seasonInfo = currentSeasonInfo;
        groupInfo = selectGroupInfo;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null || groupInfo == null)
            return;
        // Without this stop, opening again would leave two routines writing to the same label.
        StopRoutine(timer);
        timer = StartRoutine(WorldRaidTexts.CoRemainTimer(RemainTimeLabel, seasonInfo, groupInfo.GroupId));
        AvailableFormationInfoButton.SceneObject.SetActive(groupInfo.EchelonConstraintGroupId != 0);
        FinalClearRewardButton.SceneObject.SetActive(groupInfo.ClearRewards.Count > 0);
        // The account's record comes first. With no record the boss counts as untouched:
        // WorldBossHP is measured against itself, which is the full share.
        SetHp(Raid.GetWorldBossDB(groupInfo.GroupId)?.HP ?? groupInfo.WorldBossHP);
        SetWorldBossInfoUI();
        // Must come before SetLocalBossInfoUI, which reads the selection made here.
        SetBosslistScrollView();
        SetLocalBossInfoUI();
    }

    // The shared boss.

    private void SetWorldBossInfoUI()
    {
        // With no record of the shared boss the panel keeps what it has, including the health that
        // OnOpened has already set.
        if (groupInfo == null || Raid.GetWorldBossDB(groupInfo.GroupId) is not WorldRaidWorldBossDB boss)
            return;
        uIWorldRaidBossInfo.SetWorldBoss(groupInfo);
        WorldRaidTexts.ShowCrowd(boss.Participants, UserTag_Little, UserTag_Middle, UserTag_High, UserTag_VeryHigh);
    }

    /// <summary>
    /// Needs groupInfo to be set; both callers test it first. Number, share and rate are all worked
    /// out from the same two values, so they can't disagree.
    /// </summary>
    private void SetHp(long bossHp)
    {
        uIWorldRaidBossInfo.SetHp(WorldRaidTexts.Number(bossHp), WorldRaidTexts.Share(bossHp, groupInfo!.WorldBossHP));
        HPRateLabel.Text = WorldRaidTexts.Rate(bossHp, groupInfo.WorldBossHP);
    }

    // The player's own.

    /// <summary>Begins with the difficulty that the player chose last, if this boss is open so far.</summary>
    private void SetBosslistScrollView()
    {
        // A missing list or group gives no rooms rather than an error. Sorting by UniqueId fixes
        // the positions that the index below refers to.
        UIWorldRaidRoomlistInfo[] rooms =
        [
            .. (Raid.BossListInfoDB?.Find(boss => boss.GroupId == groupInfo!.GroupId)?.LocalBossDBs ?? []).Where(static boss => !boss.IsScenario)
                .OrderBy(static boss => boss.UniqueId).Select(static boss => new UIWorldRaidRoomlistInfo(boss.GroupId, boss.UniqueId)),
        ];
        var latest = ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>().GetLatestSelectDifficulty();
        // FindIndex gives -1 when no room has the last chosen difficulty or that one is still
        // closed, and Max turns this into 0. With three rooms and the third chosen last, the index
        // is 2 if it is open, otherwise 0.
        RoomlistScrollView.SelectedRoomIndex = Math.Max(0,
            Array.FindIndex(rooms, room => Raids.TryGetStageInfo(room.UniqueId, out var stage) && stage.Difficulty == latest
                && Raid.IsDifficultyOpened(stage.Id)));
        RoomlistScrollView.ClearItems();
        RoomlistScrollView.AddItems(rooms);
        RoomlistScrollView.ResetScroll();
        // Room 0 needs no move, as the list has just been reset.
        if (RoomlistScrollView.SelectedRoomIndex > 0)
            RoomlistScrollView.MoveTo(RoomlistScrollView.SelectedRoomIndex, true, 10, true);
    }

    /// <summary>
    /// Redraws what depends on the selected room. Nothing in this class watches the selection, so
    /// whoever changes it has to call this.
    /// </summary>
    public void SetLocalBossInfoUI()
    {
        if (SelectedStage is not WorldRaidStageInfo stage)
            return;
        SkillViewer.SetData(stage.RaidCharacterId);
        ShowTicket();
        EnterButtonLabel.Text = ScreenLooks.Localize(Raid.IsStageFirstEnter(stage) ? "Raid_LobbyList_RaidRoomEnter" : "UI_POPUP_WORLDBOSSLIST_ReEnter");
        SetRewardsPreview(ParticipantRewardScrollView, stage.VisibleBattleEndRewards);
        SetRewardsPreview(ClearRewardScrollView, stage.VisibleClearRewards);
    }

    /// <summary>
    /// Messages call this too, perhaps before a room is selected; the display then stays as it is.
    /// The amount is asked for by stage, so it must be shown again for another room.
    /// </summary>
    private void ShowTicket()
    {
        if (SelectedStage is WorldRaidStageInfo stage && Raid.WorldRaidEnterParcelInfo is ParcelInfo ticket)
            AdmissionDisplay.SetTicket(1, ticket, Raid.GetEnterTicketAmount(stage.Id));
    }

    private static void SetRewardsPreview(UIWorldRaidRewardPreviewScrollViewController controller, List<ParcelInfo>? rewards)
    {
        // Cleared first, or the rewards of the room selected before would stay among the new ones.
        controller.ClearItems();
        controller.AddItems(rewards);
        controller.ResetScroll();
    }

    public void OnClickAvailableEchelonInfoButton()
    {
        if (groupInfo is { GroupId: var id })
            UIManager.Instance.OpenAsync<UIPopup_WorldRaid_FormationInfo>(popup => popup.SetData(id));
    }

    public void OnClickFinalClearRewardButton()
    {
        if (groupInfo is { VisibleClearRewards: var rewards })
            UIManager.Instance.OpenAsync<UIPopup_WorldRaid_ResultItemAll>(popup =>
                popup.SetData(ScreenLooks.Localize("UI_RAID_LOBBY_Button_RewardInfo"), rewards));
    }

    // Into a battle.

    public void OnClickEnter() => WorldRaidEnter(false);

    public void OnClickPractice() => WorldRaidEnter(true);

    /// <summary>
    /// The order of the checks matters: a dead boss ends the visit, a closed difficulty only shows
    /// a toast, and the inventory and mail are looked at once the battle itself is possible.
    /// </summary>
    private void WorldRaidEnter(bool isPractice)
    {
        if (SelectedStage is not WorldRaidStageInfo stage || seasonInfo is not WorldRaidSeasonInfo season)
            return;
        // An unknown boss or a missing time gives null, and a comparison with null is false, so
        // the player passes. A boss eliminated at exactly the current time already counts as dead.
        if (season.FindBoss(stage.GroupId)?.EliminateTime <= ServerClock.Now)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("POPUP_TEXT_WORLDBOSSLIST_ALREADYDEADBOSS", static () => UIManager.Instance.ToLobby(null)));
            return;
        }
        if (!Raid.IsDifficultyOpened(stage.Id))
            WorldRaidObject.ShowToastOnClick("NotOpenWorldRaidDifficulty");
        else if (Account.CheckInventoryToEnterAndShowMessage(() => UIManager.Instance.Close(this)))
            Account.MailBox.CheckMailCountComesToSoftcap(() => new WorldRaidEntrance(season, stage, isPractice).Enter(), WorldRaidEntrance.CloseLists);
    }

    /// <summary>
    /// Only stores the sample season and group; drawing is left to OnOpened.
    /// </summary>
    public override void Sample()
    {
        var season = WorldRaidSamples.Fill();
        Raids.TryGetGroupInfo(WorldRaidSamples.Boss, out var group);
        SetInfo(season, group!);
    }
}
