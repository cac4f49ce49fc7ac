using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Work on an own base: its team, what one turn brings, and how many are done in one go.</summary>
public class UIPopup_Conquest_Operation : UIBase
{
    /// <summary>Steps a second while a finger rests on a count button.</summary>
    public float operationCountAccumSpeed = 5;

    [Bind] public Label titleLabel = null!, stageStepLabel = null!, stageNameLabel = null!, actionEchelonLabel = null!;
    [Bind(Optional = true)] public Label? actionSweepLabel, countLabel;
    [Bind] public ScrollView rewardListScrollView = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public UISmallParcelCard rewardParcelPref = null!;
    [Bind(Optional = true)] public ButtonActivator? minusButton, plusButton;
    [Bind] public ZorvButton StartButton = null!;
    [Bind] public UIAdmissionDisplay apAdmissionDisplay = null!;
    [Bind] public ConquestOperationEchelonInfo operationEchelonInfo = null!;
    [Bind(Optional = true)] public GroupBuffBonusUI? groupBuffBonusUI;

    private readonly List<UISmallParcelCard> RewardParcels = [];
    private Routine? countRoutine;
    private ConquestManageBaseResponseMessage? messageCache;
    private long currentOperationCount = 1;
    private bool fromMapInfo;

    protected UIConquest? uiConquest { get; private set; }

    protected ConquestTile selectedTileData { get; private set; } = null!;

    protected static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    protected ConquestTileExcel Row => selectedTileData.ConquestTileExcel;

    private string ManageWord => ConquestWords.Manage(selectedTileData);

    /// <summary>Of one turn.</summary>
    protected virtual ParcelInfo Cost => new(Row.ManageCostType, Row.ManageCostId, Row.ManageCostAmount);

    private ConquestGroupBonusExcelData? Bonus =>
        DataManager.Need<ConquestData>().TryGetConquestGroupBonus(Row.GroupBonusId, out var bonus) ? bonus : null;

    private long MaxOperationCount => Cost.Amount == 0 ? 0 : ZorvAccount.Instance.GetCurrentAssetCount(Cost) / Cost.Amount;

    private int GroupBonusAppliedStudents =>
        Bonus is ConquestGroupBonusExcelData bonus ? operationEchelonInfo.Members.Count(student => bonus.Schools.Contains(student.School)) : 0;

    protected override void OnCreate()
    {
        base.OnCreate();
        StartButton.onClick.Add(OnClickStartButton);
        Prepare(plusButton, 1);
        Prepare(minusButton, -1);
        if (groupBuffBonusUI != null)
            groupBuffBonusUI.BuffBonusDetailButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_ConquestRecommandSchool>(popup =>
                popup.SetBonusData(selectedTileData, GroupBonusAppliedStudents)));
        this.Hear<ConquestDeployEchelonNetworkMessage>(_ => SetEchelonData());
        this.Hear<CurrencyUpdateMessage>(_ => SetCount(1));
        this.Hear<ConquestManageBaseResponseMessage>(message => messageCache = message);
    }

    /// <summary>Before it opens. From the map's information it also leads back there.</summary>
    public void SetData(UIConquest screen, ConquestTile tile, bool fromMapInfo = false)
    {
        uiConquest = screen;
        selectedTileData = tile;
        this.fromMapInfo = fromMapInfo;
        messageCache = null;
    }

    /// <summary>A borrowed student is only known by the neighbours' list.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return NetworkTaskManager.Send(new ClanAllAssistListNetworkTask { EchelonType = EchelonType.EventContent });
        yield return base.Co_Loading();
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Base, out _);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (selectedTileData == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        uiConquest?.Remember(this);
        stageStepLabel.Text = ConquestWords.Step(selectedTileData);
        stageNameLabel.Text = ScreenLooks.Localize(Row.TileNameLocalize);
        SetLocalizeText();
        SetEchelonData();
        SetCount(1);
    }

    protected virtual void SetLocalizeText()
    {
        titleLabel.Text = EventTexts.Format("UI_CONQUESTMANAGE_TITLE", ManageWord);
        actionEchelonLabel.Text = EventTexts.Format("UI_CONQUESTMANAGE_UNIT_TITLE", ManageWord);
        actionSweepLabel?.Text = EventTexts.Format("UI_CONQUESTMANAGE_MANAGETIMR_TITLE", ManageWord);
        StartButton.SetButtonLabel(EventTexts.Format("UI_CONQUESTMANAGE_START_BUTTON", ManageWord));
    }

    // The team, and what it brings.

    public void OpenEchelonEditPopup() => operationEchelonInfo.OnClickEditEchelon();

    public virtual void SetEchelonData()
    {
        if (selectedTileData == null)
            return;
        operationEchelonInfo.SetData(uiConquest, selectedTileData, false);
        if (groupBuffBonusUI != null)
        {
            groupBuffBonusUI.SceneObject.SetActive(Bonus != null);
            if (Bonus is ConquestGroupBonusExcelData bonus)
                groupBuffBonusUI.RefreshUIForBonusTable(GroupBonusAppliedStudents, bonus);
        }
        SetRewards();
    }

    /// <summary>The bonus is computed as the server does.</summary>
    protected void SetRewards()
    {
        var (bonus, helpers) = (Bonus, GroupBonusAppliedStudents);
        var rewards = GetFilteredStageRewards();
        rewards.AddRange(rewards.Select(reward => ConquestService.GetManageBonus(bonus, helpers, reward.Parcel)).OfType<ParcelInfo>()
            .Select(static extra => (extra, RewardTag.EventBonus)).ToArray());
        ConquestCards.Show(RewardParcels, rewardParcelPref, rewardGrid, rewards);
        rewardListScrollView.ResetPosition();
    }

    protected virtual List<(ParcelInfo Parcel, RewardTag Tag)> GetFilteredStageRewards() => ConquestCards.RewardsOfWork(Row);

    // How many turns.

    private void Prepare(ButtonActivator? button, int step)
    {
        button?.onClick.Add(() => SetCount(currentOperationCount + step));
        button?.onPress.Add(() =>
        {
            StopRoutine(countRoutine);
            countRoutine = StartRoutine(CoRepeat(button, step));
        });
    }

    private IEnumerator CoRepeat(ButtonActivator button, int step)
    {
        yield return new WaitSeconds(0.5f);
        while (button.CanTrigger)
        {
            SetCount(currentOperationCount + step);
            yield return new WaitSeconds(1 / operationCountAccumSpeed);
        }
    }

    private void SetCount(long wanted)
    {
        if (selectedTileData == null)
            return;
        var most = MaxOperationCount;
        currentOperationCount = Math.Max(1, Math.Min(wanted, most));
        countLabel?.Text = currentOperationCount.ToString(CultureInfo.InvariantCulture);
        plusButton?.IsActive = currentOperationCount < most;
        minusButton?.IsActive = currentOperationCount > 1;
        apAdmissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(Cost), currentOperationCount, Cost.Amount, Cost, 0);
    }

    // The work.

    protected virtual void OnClickStartButton()
    {
        if (uiConquest == null || !ConquestContentObject.CanPay(Cost))
            return;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(EventTexts.Format("UI_CONQUESTMANAGE_NORMALTILE_TEXT",
            DataManager.Need<LocalizeEtcData>().GetName(Cost.Key.Type, Cost.Key.Id), currentOperationCount * Cost.Amount, ManageWord,
            currentOperationCount), CheckAnyStudentDeployedForManage, null));
    }

    /// <summary>It also goes without students, but brings less.</summary>
    private void CheckAnyStudentDeployedForManage()
    {
        if (operationEchelonInfo.Members.Any())
            RequestSweep();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancel(EventTexts.Format("UI_CONQUESTMANAGE_UNIT_INFO_TEXT", ManageWord, ManageWord), RequestSweep, null));
    }

    private void RequestSweep()
    {
        if (uiConquest is not UIConquest screen || ConquestContentObject.IsOver(screen.ConquestEventContentId, this, screen))
            return;
        ConquestProgress.Watch(selectedTileData, ConquestProgressType.Manage, ManageWord, new ConquestManageBaseNetworkTask
        {
            EventContentId = screen.ConquestEventContentId,
            Difficulty = screen.CurrentStageDifficulty,
            TileUniqueId = selectedTileData.TileUniqueId,
            ManageCount = (int)currentOperationCount
        }, OpenRewardPopup);
    }

    private void OpenRewardPopup()
    {
        if (messageCache is not ConquestManageBaseResponseMessage message)
            return;
        messageCache = null;
        UIManager.Instance.OpenAsync<UISweepResult>(result =>
        {
            result.SetTarget(TooltipTargetParcel.Parcel, TooltipTargetParcel.CurrentCount, TooltipTargetParcel.TargetCount);
            result.SetData(message, ManageWord);
        });
    }

    // The way back.

    public override void OnBack()
    {
        uiConquest?.OpenedPopupUIs.Clear();
        base.OnBack();
        if (fromMapInfo && uiConquest is UIConquest screen)
            UIManager.Instance.OpenAsync<UIPopup_Conquest_MapInfo>(popup => popup.SetData(screen));
        fromMapInfo = false;
    }

    /// <summary>The map shows the enemies that the noise has called.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        if (uiConquest is { SceneObject.ActiveInHierarchy: true } screen)
            screen.RefreshConquestState(null);
    }
}
