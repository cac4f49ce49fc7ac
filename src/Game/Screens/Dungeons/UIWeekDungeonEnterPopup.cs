/*
 * Prepares one dungeon stage for entry: SetData looks it up, OnOpened draws it through SetUI, and
 * OnClickEnter goes through its checks before the team screen opens. The DungeonStage supplies
 * texts, goals, rewards, costs and the sweep, so week dungeons and others are treated alike but
 * for the school button. A currency change redraws only the prices. If no stage is found, nothing
 * is drawn and entering does nothing.
 */
namespace Zorv.Screens;

/// <summary>Stands between a dungeon's list and the battle: goals, rewards, price, and the short way for players with all stars.</summary>
public sealed class UIWeekDungeonEnterPopup : UIBase
{
    [Bind] public Label RecommandLevel = null!, stageNumberLabel = null!, stageName = null!;
    [Bind] public Sprite stageThemeSprite = null!;
    [Bind] public List<CampaignMissionDisplay> missionDisplays = [];
    [Bind] public Grid rewardGrid = null!;
    [Bind] public ScrollView rewardScroll = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public ZorvButton enterButton = null!, enemyInfoButton = null!;
    [Bind(Optional = true)] public ZorvButton? recommandSchoolButton;
    [Bind] public UIAdmissionDisplay apAdmissionDisplay = null!, ticketAdmissionDisplay = null!;
    [Bind] public StageSweep stageSweep = null!;

    private readonly List<UISmallParcelCard> rewardParcels = [];
    private DungeonStage? stage;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        enterButton.onClick.Add(OnClickEnter);
        enemyInfoButton.onClick.Add(() => stage?.ShowEnemies());
        recommandSchoolButton?.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIWeekDungeonRecommandSchool>(popup => popup.SetData(stage!.Id)));
        // An answer without a Response closes the popup; with one, goals, sweep and prices are
        // drawn anew.
        this.Hear<ContentSweepResponseMessage>(message =>
        {
            if (message.Response == null)
                CloseThis();
            else
                SetUI();
        });
        this.Hear<CurrencyUpdateMessage>(_ => RefreshAdmission());
    }

    /// <summary>
    /// Only looks the stage up; drawing is left to OnOpened, so this has to run before it.
    /// </summary>
    public void SetData(bool isWeekDungeon, long stageId) => stage = DungeonStage.Find(isWeekDungeon, stageId);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        SetUI();
    }

    private void SetUI()
    {
        if (stage is not DungeonStage shown)
            return;
        stageNumberLabel.Text = shown.Number;
        stageName.Text = shown.Name;
        RecommandLevel.Text = UIService.GetParcelLevelText(shown.Level);
        UIService.SetUISprite(stageThemeSprite, UIService.GetStageTopographyIconSpriteName(shown.Topography) ?? "");
        Utility.SetActive(recommandSchoolButton, shown.IsWeekDungeon && DataManager.Need<WeekDungeonData>()
            .FindGroupBuffs(shown.Id)?.Any() == true);
        shown.ShowGoals(missionDisplays);
        SetRewards(shown.Rewards);
        shown.PrepareSweep(stageSweep);
        RefreshAdmission();
    }

    private void SetRewards(List<(ParcelInfo Parcel, RewardTag Tag)> rewards)
    {
        // Cards are kept and reused: after six rewards, a stage with four hides the last two.
        while (rewardParcels.Count < rewards.Count)
        {
            var card = Utility.InstanceWithTemplate(rewardCard, rewardGrid.Transform);
            card.SetDragScrollView(rewardScroll);
            rewardParcels.Add(card);
        }
        for (var i = 0; i < rewardParcels.Count; i++)
        {
            rewardParcels[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                rewardParcels[i].Init(rewards[i].Parcel, rewards[i].Tag);
        }
        rewardGrid.Reposition();
        rewardScroll.ResetPosition();
    }

    /// <summary>Some stages take a ticket beside the action points.</summary>
    private void RefreshAdmission()
    {
        var costs = stage?.Costs ?? [];
        // The action points come last in the list and a ticket first: two costs fill both
        // displays, a single one fills only the action points, and none hides both.
        Show(apAdmissionDisplay, costs.LastOrDefault());
        Show(ticketAdmissionDisplay, costs.Count > 1 ? costs[0] : null);

        void Show(UIAdmissionDisplay display, ParcelInfo? cost)
        {
            display.SceneObject.SetActive(cost != null);
            if (cost != null)
                display.SetCost(Account.GetCurrentAssetCount(cost), 1, cost.Amount, cost, ReductionOf(cost));
        }
    }

    /// <summary>
    /// stage isn't null here, as costs to reduce come only from a stage.
    /// </summary>
    private long ReductionOf(ParcelInfo cost) => Account.CurrencyInfo.GetMonthlyProductReduceAmount(stage!.Content, stage.Id, cost);

    private void CloseThis() => UIManager.Instance.Close(this);

    /// <summary>
    /// The first check that fails ends the click: price, a sweep count above 1, closed day,
    /// inventory, mailbox. Agreeing to the sweep notice only prepares the sweep anew, so entering
    /// takes another click.
    /// </summary>
    public void OnClickEnter()
    {
        if (stage is not DungeonStage chosen)
            return;
        // Find gives the first cost that can't be paid, with the reduction taken off: for a price
        // of 20 less 5, a balance of 14 falls short and 15 is enough.
        if (chosen.Costs.Find(cost => Account.GetCurrentAssetCount(cost) < cost.Amount - ReductionOf(cost)) is ParcelInfo missing)
            MissingCost.Explain(missing);
        else if (stageSweep.SweepCount > 1)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_Popup_InstantClear_PlayCount_Notice", () => chosen.PrepareSweep(stageSweep), null));
        else if (!chosen.IsOpen)
        {
            CloseThis();
            chosen.LeaveClosedDay();
        }
        else if (Account.CheckInventoryToEnterAndShowMessage(CloseThis))
            Account.MailBox.CheckMailCountComesToSoftcap(() => ChooseTeam(chosen), CloseThis);
    }

    /// <summary>Each dungeon has teams of its own, and the screen's names for them are the same.</summary>
    private void ChooseTeam(DungeonStage chosen)
    {
        CloseThis();
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.SubStageCostAmount = "";
            // The two enums are matched by name: a Team whose name isn't in UIFormation.From makes
            // Enum.Parse throw, so a new one has to be added to both.
            formation.Init(Enum.Parse<UIFormation.From>($"{chosen.Team}"), chosen.Id, (_, number) => chosen.RequestEnter(number),
                chosen.Topography, null, -1, false);
        });
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(false, 35001);
    }
}
