/*
 * Takes the player into a raid room, back into it or out of it. Initialize picks the stage and
 * shows the enter or the re-enter side, depending on whether the open room belongs to that stage.
 * A new entry goes through CanFight, the inventory and mail checks and ChooseTeam, which leads to
 * the formation screen unless the team is fixed; a real fight must then pass the cost popup before
 * CreateBattle. Re-entry asks for no ticket and hands the stored room to EnterBattle. The cost
 * popup also serves the world raid, and a small popup shows a boss's story.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Before a boss: what he is, what a room costs, and the ways into it, back into it and out of it.</summary>
public sealed class UIPopup_RaidEnter : UIBase
{
    [Bind] public UIRaidBossInfo UIRaidBossInfo = null!;
    [Bind] public Label titleLabel = null!;
    [Bind] public SceneObject PracticeObject = null!, EnterObject = null!, ReEnterObject = null!;
    [Bind] public ZorvButton EnterButton = null!, PracticeButton = null!, ReEnterButton = null!, GiveUpButton = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;
    [Bind] public StageSweep stageSweep = null!;

    private RaidDB? raidDB;
    private long stageId;
    private ContentType raidType = ContentType.Raid;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static RaidObjectBase Raid => Account.PlayingRaidObject;

    /// <summary>
    /// Looked up anew at each use from raidType and stageId, so Initialize must have run with a
    /// stage that the table knows.
    /// </summary>
    private RaidStageInfo Stage => DataManager.Need<RaidData>().GetStage(raidType, stageId)!;

    /// <summary>
    /// Where the table names no entry cost, one raid ticket stands in for it.
    /// </summary>
    private ParcelInfo Ticket => DataManager.Need<RaidData>().GetRaidEnterParcelInfo(raidType, stageId)
        ?? new ParcelInfo(CurrencyTypes.RaidTicket, 1);

    public UIFormation.From GetFrom() => raidType == ContentType.EliminateRaid ? UIFormation.From.EliminateRaid : UIFormation.From.Raid;

    protected override void OnCreate()
    {
        base.OnCreate();
        EnterButton.onClick.Add(OnClickEnter);
        PracticeButton.onClick.Add(OnClickPractice);
        ReEnterButton.onClick.Add(OnClickReEnter);
        GiveUpButton.onClick.Add(OnClickGiveUp);
        this.Hear<CurrencyUpdateMessage>(_ => ShowTicket());
    }

    public void Initialize(long id, ContentType contentType)
    {
        stageId = id;
        raidType = contentType;
        titleLabel.Text = ScreenLooks.Localize(contentType == ContentType.EliminateRaid ? "UI_Work_EliminateRaid" : "UI_Work_Raid");
        var playing = Raid.RaidLobbyInfo?.PlayingRaidDB;
        // Only a room of this very stage is kept. With a room open on stage 5, opening stage 6
        // leaves raidDB null and shows the enter side, while the sweep below is still told that
        // some room is open.
        raidDB = playing?.UniqueId == id ? playing : null;
        PracticeObject.SetActive(raidDB is { IsPractice: true });
        UIRaidBossInfo.SetData(raidType, id, raidDB, true);
        EnterObject.SetActive(raidDB == null);
        ReEnterObject.SetActive(raidDB != null);
        ShowTicket();
        stageSweep.Initialize(id, playing != null, raidType);
    }

    private void ShowTicket() => admissionDisplay.SetTicket(1, Ticket, 1);

    private void CloseThis() => UIManager.Instance.Close(this);

    // A new room.

    /// <summary>A boss at twice the player's level is asked about first.</summary>
    public void OnClickEnter()
    {
        // With a boss of level 80 the half is 40, so a player of level 40 is asked and one of
        // level 41 is not. Other raid types, and a stage whose ground is not found, go straight
        // on.
        if (raidType == ContentType.EliminateRaid && DataManager.Need<GroundData>().TryGetValue(Stage.GroundId, out var ground)
            && ground.LevelBoss / 2 >= Account.AccountInfo.Level)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancel(ScreenLooks.Localize("EliminateRaid_Difficulty_Alert"), () => RaidEnter(false), null));
        else
            RaidEnter(false);
    }

    public void OnClickPractice() => RaidEnter(true);

    private void RaidEnter(bool isPractice)
    {
        // CanFight comes first and shows its own message when it refuses. The inventory check gets
        // CloseThis as its callback.
        if (!CanFight() || !Account.CheckInventoryToEnterAndShowMessage(CloseThis))
            return;
        CloseThis();
        // The popup is closed by now, yet ChooseTeam still reads its stageId and raidType fields
        // when the mail check calls back.
        Account.MailBox.CheckMailCountComesToSoftcap(() => ChooseTeam(isPractice), null);
    }

    /// <summary>A locked boss may be looked at.</summary>
    private bool CanFight()
    {
        var lobby = Raid.RaidLobbyInfo;
        // Needs no open room, an open season and a reached difficulty at least as high as the
        // stage's. A boss group without an entry, or a missing lobby, counts as Normal, so Normal
        // stages pass and harder ones do not.
        if (lobby?.PlayingRaidDB == null && Raid.RaidSeasonType == RaidSeasonType.Open
            && (lobby?.PlayableHighestDifficulty?.GetValueOrDefault(Stage.RaidBossGroup) ?? Difficulty.Normal) >= Stage.Difficulty)
            return true;
        // When the boss panel is dimmed, its own lock text is repeated, so the message gives the
        // same reason as the panel.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(
            UIRaidBossInfo.Dim.ActiveSelf ? UIRaidBossInfo.LockLabel.Text : ScreenLooks.Localize("RaidStageNotOpen_Message"), null));
        return false;
    }

    private void ChooseTeam(bool isPractice)
    {
        // Taken once into locals, so that the callbacks below keep this stage and raid even if the
        // popup is initialized for another boss before the player confirms.
        var (stage, type, ticket, raid) = (Stage, raidType, Ticket, Raid);
        // Practice skips the ticket check and, in Confirm, the cost question too.
        if (!isPractice && Account.GetCurrentAssetCount(ticket) < 1)
        {
            var name = DataManager.Need<LocalizeEtcData>().GetName(ticket);
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(ScreenLooks.Localize("POPUP_TEXT_ELIMINATERAID_NOT_ENOUGH_CURRENCY", name), null));
            return;
        }
        // A stage with a fixed echelon has no team to choose, so it goes on with team 1 and no
        // assist.
        if (UIFormation.IsSkipFormationUIByFixedEchelon(GetFrom(), stage.Id))
            Confirm(1, null);
        else
            OpenFormation([], isPractice, Confirm);

        void Confirm(int team, ClanAssistUseInfo? assist)
        {
            if (isPractice)
                Create();
            else
                UIManager.Instance.OpenAsync<UIPopup_RaidEnterCheck>(popup => popup.Initialize(type, stage.Id, stage.Difficulty, Create));

            void Create() => raid.CreateBattle(stage.Id, stage.Difficulty, false, team, isPractice, assist);
        }
    }

    /// <summary>
    /// Shared by new rooms and re-entry. A new room passes an empty resting list; re-entry passes
    /// the characters that the lobby lists as having taken part.
    /// </summary>
    private void OpenFormation(List<long> resting, bool isPractice, Action<int, ClanAssistUseInfo?> chosen)
    {
        var (from, stage) = (GetFrom(), Stage);
        var ground = DataManager.Need<GroundData>().Get(stage.GroundId);
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.SubStageCostAmount = "";
            // The assist is read inside the callback, when the team is chosen, since it is not yet
            // known when the screen opens.
            formation.Init(from, stage.Id, (_, team) => chosen(team, formation.UIEchelonInfo.AssistUse), ground.StageTopography, resting, -1,
                isPractice);
        });
    }

    // The open room.

    public void OnClickReEnter() => Account.MailBox.CheckMailCountComesToSoftcap(EnterAgain, CloseThis);

    private void EnterAgain()
    {
        CloseThis();
        // The room is held in a local, so the formation callback enters this room whatever the
        // field holds by then.
        if (raidDB is not RaidDB room)
            return;
        var raid = Raid;
        if (UIFormation.IsSkipFormationUIByFixedEchelon(GetFrom(), stageId))
            raid.EnterBattle(room, 1, null, false);
        else
            OpenFormation([.. raid.RaidLobbyInfo?.ParticipateCharacterServerIds ?? []], room.IsPractice,
                (team, assist) => raid.EnterBattle(room, team, assist, false));
    }

    public void OnClickGiveUp()
    {
        if (raidDB is not RaidDB room)
            return;
        var raid = Raid;
        // The routine is started on UIManager and gets the raid and the room as arguments, so it
        // needs nothing from this popup once the player has agreed.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(ScreenLooks.Localize("UI_RAID_CODE_GIVE_UP"),
            () => UIManager.Instance.StartRoutine(CoGiveUp(raid, room)), null));
    }

    private static IEnumerator CoGiveUp(RaidObjectBase raid, RaidDB room)
    {
        yield return raid.GiveUp(room);
    }

    public override void Sample()
    {
        RaidSamples.Fill();
        Initialize(RaidSamples.OpenStage, ContentType.Raid);
    }

    /// <summary>A team has fought here, and another may go on.</summary>
    public void SampleRoom()
    {
        RaidSamples.Fill(hasRoom: true);
        Initialize(RaidSamples.OpenStage, ContentType.Raid);
    }

    /// <summary>One of the three bosses that come together.</summary>
    public void SampleEliminate()
    {
        RaidSamples.FillEliminate();
        Initialize(RaidSamples.OpenEliminateStage, ContentType.EliminateRaid);
    }
}

/// <summary>The last question before a ticket is spent.</summary>
public sealed class UIPopup_RaidEnterCheck : UIBase
{
    [Bind] public UIAdmissionDisplay AdmissionDisplay = null!;
    [Bind] public ZorvButton OkButton = null!;
    [Bind] public Label OkButtonLabel = null!, Message = null!, Difficulty = null!;

    private Action? okAction;
    private ParcelInfo? parcelInfo;
    private long costPerRound = 1;

    protected override void OnCreate()
    {
        base.OnCreate();
        OkButton.onClick.Add(OnClickOk);
    }

    /// <summary>
    /// An ordinary or eliminate raid costs 1 per entry here; only the kind of ticket comes from the
    /// table.
    /// </summary>
    public void Initialize(ContentType contentType, long stageId, Difficulty difficulty, Action ok) =>
        Initialize(UIService.GetRaidDifficultyText(difficulty), DataManager.Need<RaidData>().GetRaidEnterParcelInfo(contentType, stageId), 1,
            "UIPOPUP_OPTION_CONFIRM", "UI_Raid_EnterCurrencyCheck", ok);

    /// <summary>A boss of the world raid that was fought already may cost less.</summary>
    public void Initialize(WorldRaidStageInfo stageInfo, Action ok)
    {
        var raid = ZorvAccount.Instance.WorldRaidObject;
        // The amount comes from the raid object, and the button says confirm on a first entry and
        // re-enter after that.
        Initialize(UIService.GetWorldRaidDifficulty(stageInfo.Difficulty), raid.WorldRaidEnterParcelInfo, raid.GetEnterTicketAmount(stageInfo.Id),
            raid.IsStageFirstEnter(stageInfo) ? "UIPOPUP_OPTION_CONFIRM" : "UI_POPUP_WORLDBOSSLIST_ReEnter", "UI_WorldRaid_EnterCurrencyCheck", ok);
    }

    /// <summary>
    /// Both public forms end here. The callback and the cost are stored, because they are needed
    /// again by OnClickOk and SetAdmissionDisplay.
    /// </summary>
    private void Initialize(string difficulty, ParcelInfo? ticket, long cost, string button, string question, Action ok)
    {
        okAction = ok;
        parcelInfo = ticket;
        costPerRound = cost;
        Difficulty.Text = difficulty;
        // Without ticket data there is no name to put into the question, so it stays empty, and
        // SetAdmissionDisplay leaves the display as it was.
        Message.Text = ticket == null ? "" : ScreenLooks.Localize(question, DataManager.Need<LocalizeEtcData>().GetName(ticket));
        OkButtonLabel.Text = ScreenLooks.Localize(button);
        SetAdmissionDisplay();
    }

    public void SetAdmissionDisplay()
    {
        if (parcelInfo != null)
            AdmissionDisplay.SetTicket(1, parcelInfo, costPerRound);
    }

    public void OnClickOk()
    {
        // The callback runs before the close, so whatever it opens comes up while this popup is
        // still there.
        okAction?.Invoke();
        UIManager.Instance.Close(this);
    }

    public override void Sample()
    {
        RaidSamples.Fill();
        // The enum is written with Tables because, in an expression, Difficulty alone means the
        // label of this class.
        Initialize(ContentType.Raid, RaidSamples.OpenStage, Tables.Difficulty.Normal, static () => { });
    }
}

/// <summary>What is told of a boss.</summary>
public sealed class UIPopup_RaidStory : UIBase
{
    [Bind] public Label Label = null!;
    [Bind] public ScrollView ScrollView = null!;

    public void Initialize(RaidStageInfo stageInfo) => Label.Text = DataManager.Need<LocalizeData>().GetText(stageInfo.BossBGInfoKey);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        StartRoutine(CoReset());
    }

    /// <summary>
    /// Waits one frame before going to the start, so that the text set in Initialize can be laid
    /// out first.
    /// </summary>
    private IEnumerator CoReset()
    {
        yield return null;
        ScrollView.ResetPosition();
    }

    public override void Sample() => Initialize(DataManager.Need<RaidData>().GetStage(ContentType.Raid, RaidSamples.OpenStage)!);
}
