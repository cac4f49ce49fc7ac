/*
 * Runs the work on one base for a chosen number of turns. SetData must come before opening;
 * OnOpened then fills texts, team, rewards and count. SetCount is the one method that changes the
 * count, and it keeps the buttons and the cost display in line with it. The start button leads
 * through a confirmation, and a second one if nobody is assigned, to RequestSweep. The response
 * waits in messageCache until OpenRewardPopup shows it, and closing the popup refreshes the map if
 * that is active.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Work on an own base: its team, what one turn brings, and how many are done in one go.</summary>
public sealed class UIPopup_Conquest_Operation : UIBase
{
    /// <summary>Steps a second while a finger rests on a count button.</summary>
    public float operationCountAccumSpeed = 5;

    [Bind]
    public Label titleLabel = null!, stageStepLabel = null!, stageNameLabel = null!, actionEchelonLabel = null!, actionSweepLabel = null!,
        countLabel = null!;
    [Bind] public ScrollView rewardListScrollView = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public Picture baseImage = null!;
    [Bind] public UISmallParcelCard rewardParcelPref = null!;
    [Bind] public ButtonActivator minusButton = null!, plusButton = null!;
    [Bind] public ZorvButton StartButton = null!;
    [Bind] public UIAdmissionDisplay apAdmissionDisplay = null!;
    [Bind] public ConquestOperationEchelonInfo operationEchelonInfo = null!;
    [Bind] public GroupBuffBonusUI groupBuffBonusUI = null!;

    private readonly List<UISmallParcelCard> RewardParcels = [];
    /// <summary>
    /// Shared by both count buttons, so a press on one also ends a repeat left over from the other.
    /// </summary>
    private Routine? countRoutine;
    /// <summary>
    /// Set by the listener in OnCreate and cleared once shown; SetData clears it too, so no result
    /// carries over to another base.
    /// </summary>
    private ConquestManageBaseResponseMessage? messageCache;
    private long currentOperationCount = 1;
    private bool fromMapInfo;
    private UIConquest? uiConquest;
    private ConquestTile selectedTileData = null!;

    private ConquestTileExcel Row => selectedTileData.ConquestTileExcel;

    private string ManageWord => ConquestWords.Manage(selectedTileData);

    /// <summary>Of one turn.</summary>
    private ParcelInfo Cost => new(Row.ManageCostType, Row.ManageCostId, Row.ManageCostAmount);

    /// <summary>
    /// Whole turns that the player can pay for: 35 held at a price of 10 gives 3. A price of 0
    /// gives 0 and avoids the division; SetCount then stays at 1.
    /// </summary>
    private long MaxOperationCount => Cost.Amount == 0 ? 0 : ZorvAccount.Instance.GetCurrentAssetCount(Cost) / Cost.Amount;

    protected override void OnCreate()
    {
        base.OnCreate();
        StartButton.onClick.Add(OnClickStartButton);
        Prepare(plusButton, 1);
        Prepare(minusButton, -1);
        this.Hear<ConquestDeployEchelonNetworkMessage>(_ => SetEchelonData());
        this.Hear<CurrencyUpdateMessage>(_ => SetCount(1));
        // Work that costs things changes no currency.
        this.Hear<ConquestManageBaseResponseMessage>(message =>
        {
            // Stored for OpenRewardPopup. The count then starts again from 1, because what was
            // paid lowers the number of turns still affordable.
            messageCache = message;
            SetCount(1);
        });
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
        // Waits for the answer before the base's loading goes on, so the list is requested anew
        // each time the popup loads.
        yield return NetworkTaskManager.Send(new ClanAllAssistListNetworkTask { EchelonType = EchelonType.EventContent });
        yield return base.Co_Loading();
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Base);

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
        UIService.SetUITexture(baseImage, ConquestTilePictures.Of(selectedTileData,
            ZorvAccount.Instance.ConquestContentObject.GetTileDB(selectedTileData.TileUniqueId)), "");
        SetLocalizeText();
        SetEchelonData();
        SetCount(1);
    }

    private void SetLocalizeText()
    {
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_TITLE", ManageWord);
        actionEchelonLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_TITLE", ManageWord);
        actionSweepLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_MANAGETIMR_TITLE", ManageWord);
        StartButton.SetButtonLabel(ScreenLooks.Localize("UI_CONQUESTMANAGE_START_BUTTON", ManageWord));
    }

    // The team, and what it brings.

    public void OpenEchelonEditPopup() => operationEchelonInfo.OnClickEditEchelon();

    public void SetEchelonData()
    {
        // The listeners from OnCreate can call this before a tile has been set.
        if (selectedTileData == null)
            return;
        // Must come first: the school bonus display and SetRewards both read Members from
        // operationEchelonInfo, which this call supplies with the tile's data.
        operationEchelonInfo.SetData(uiConquest, selectedTileData);
        groupBuffBonusUI.ShowWork(selectedTileData, operationEchelonInfo.Members);
        SetRewards();
    }

    /// <summary>The bonus is computed as the server does.</summary>
    private void SetRewards()
    {
        // The lookup may fail and leave bonus null; helpers is then 0.
        DataManager.Need<ConquestData>().TryGetConquestGroupBonus(Row.GroupBonusId, out var bonus);
        var helpers = bonus?.CountHelpers(operationEchelonInfo.Members.Select(static student => student.School)) ?? 0;
        var rewards = ConquestCards.RewardsOfWork(Row);
        // Adds the bonus parcels behind the plain ones, tagged EventBonus; rewards without a bonus
        // yield null and are dropped by OfType. ToArray finishes the query before AddRange changes
        // the list that it reads from; without it, the enumeration would throw.
        rewards.AddRange(rewards.Select(reward => ConquestService.GetManageBonus(bonus, helpers, reward.Parcel)).OfType<ParcelInfo>()
            .Select(static extra => (extra, RewardTag.EventBonus)).ToArray());
        ConquestCards.Show(RewardParcels, rewardParcelPref, rewardGrid, rewards);
        rewardListScrollView.ResetPosition();
    }

    // How many turns.

    private void Prepare(ButtonActivator button, int step)
    {
        button.onClick.Add(() => SetCount(currentOperationCount + step));
        button.onPress.Add(() =>
        {
            // Stops a running repeat before starting the next, or two loops would move the count
            // at once.
            StopRoutine(countRoutine);
            countRoutine = StartRoutine(CoRepeat(button, step));
        });
    }

    private IEnumerator CoRepeat(ButtonActivator button, int step)
    {
        // The repeat begins after half a second, so a short tap is left to the click handler. Then
        // it waits 1 / operationCountAccumSpeed between steps, 0.2 seconds at a speed of 5, until
        // the button can no longer trigger.
        yield return new WaitSeconds(0.5f);
        while (button.CanTrigger)
        {
            SetCount(currentOperationCount + step);
            yield return new WaitSeconds(1 / operationCountAccumSpeed);
        }
    }

    private void SetCount(long wanted)
    {
        // Messages about currency or finished work may arrive before a tile is set.
        if (selectedTileData == null)
            return;
        var most = MaxOperationCount;
        // The upper limit is applied first and the lower one last, so the count never falls below
        // 1. With 5 affordable, a wish for 7 gives 5 and one for 0 gives 1. With none affordable
        // it stays at 1 and both buttons are off.
        currentOperationCount = Math.Max(1, Math.Min(wanted, most));
        countLabel.Text = currentOperationCount.ToString(CultureInfo.InvariantCulture);
        plusButton.IsActive = currentOperationCount < most;
        minusButton.IsActive = currentOperationCount > 1;
        apAdmissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(Cost), currentOperationCount, Cost.Amount, Cost, 0);
    }

    // The work.

    private void OnClickStartButton()
    {
        // Tested with the price of a single turn, the least that can be started.
        if (uiConquest == null || !ConquestContentObject.CanPay(Cost))
            return;
        // The popup below may begin anew with 1 while the player reads.
        var count = currentOperationCount;
        // Asks for the total: 3 turns at 10 read as 30. The saved count, not the field, goes on to
        // the request, so the player gets the number that was confirmed.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(ScreenLooks.Localize("UI_CONQUESTMANAGE_NORMALTILE_TEXT",
            DataManager.Need<LocalizeEtcData>().GetName(Cost.Key.Type, Cost.Key.Id), count * Cost.Amount, ManageWord, count),
            () => CheckAnyStudentDeployedForManage(count), null));
    }

    /// <summary>An operation also goes without students, but brings less.</summary>
    private void CheckAnyStudentDeployedForManage(long count)
    {
        // With a team the request goes out at once; without one the player has to agree a second
        // time.
        if (operationEchelonInfo.Members.Any())
            RequestSweep(count);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancel(ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_INFO_TEXT", ManageWord, ManageWord), () => RequestSweep(count), null));
    }

    private void RequestSweep(long count)
    {
        // IsOver is asked after the confirmations, right before sending, since they can stay open
        // for any length of time.
        if (uiConquest is not UIConquest screen || ConquestContentObject.IsOver(screen.ConquestEventContentId, this, screen))
            return;
        ConquestProgress.Watch(selectedTileData, ConquestProgressType.Manage, ManageWord, new ConquestManageBaseNetworkTask
        {
            EventContentId = screen.ConquestEventContentId,
            Difficulty = screen.CurrentStageDifficulty,
            TileUniqueId = selectedTileData.TileUniqueId,
            ManageCount = (int)count
        }, OpenRewardPopup);
    }

    private void OpenRewardPopup()
    {
        // Without a response there is nothing to show. Clearing the cache before opening keeps the
        // same result from being shown twice.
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
        // The map information opens again only if the player came from there. The flag is reset
        // afterwards, so it holds for one way back.
        if (fromMapInfo && uiConquest is UIConquest screen)
            UIManager.Instance.OpenAsync<UIPopup_Conquest_MapInfo>(popup => popup.SetData(screen));
        fromMapInfo = false;
    }

    /// <summary>The map shows the enemies that the noise has called.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        // A map that isn't active in the scene is left alone.
        if (uiConquest is { SceneObject.ActiveInHierarchy: true } screen)
            screen.RefreshConquestState(null);
    }
}
