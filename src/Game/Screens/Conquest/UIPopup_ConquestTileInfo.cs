namespace Zorv.Screens;

/// <summary>What a tile is, earns and, when it is a base, can become.</summary>
public sealed class UIPopup_ConquestTileInfo : UIBase
{
    [Bind] public Label stageNameLabel = null!, stageStepLabel = null!, tileTypeLabel = null!, levelLabel = null!, upgradeButtonNotice = null!;
    [Bind] public Grid settleRewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public ZorvButton upgradeButton = null!;
    [Bind] public SceneObject upgradeRoot = null!, upgradeCostInfo = null!;
    [Bind] public Sprite upgradeCostIcon = null!;
    [Bind] public Label upgradeCostLabel = null!;

    private readonly List<UISmallParcelCard> settleRewardParcels = [];
    private UIConquest? uiConquest;
    private ConquestEventExcel words;
    private ConquestTile selectedTileData = null!;

    private ConquestTileDB? Record => ZorvAccount.Instance.ConquestContentObject.GetTileDB(selectedTileData.TileUniqueId);

    private ParcelInfo? Cost => ConquestService.UpgradeCost(selectedTileData.ConquestTileExcel, Record?.Level ?? 0);

    protected override void OnCreate()
    {
        base.OnCreate();
        upgradeButton.onClick.Add(OnClickUpgrade);
        this.Hear<ConquestUpgradeBaseNetworkMessage>(HandleUpgrade);
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        words = screen.EventExcel;
        selectedTileData = tile;
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Base, out words);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var (row, record) = (selectedTileData.ConquestTileExcel, Record);
        stageNameLabel.Text = ScreenLooks.Localize(row.TileNameLocalize);
        stageStepLabel.Text = EventTexts.Format("UI_CONQUESTMAPMANAGE_MANAGE_STEP", selectedTileData.Step + 1, ScreenLooks.Localize(words.LocalizeStep));
        tileTypeLabel.Text = ScreenLooks.Localize($"UI_Conquest_Type_{row.TileType}");
        levelLabel.Text = record == null ? ScreenLooks.Localize("UI_Conquest_Foreign") : UIService.GetParcelLevelText((int)record.Level);
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(row.ConquestRewardId, out var rewards);
        var tag = ConquestService.GetCalculateRewardTag(Math.Clamp(record?.Level ?? 1, 1, ConquestService.BaseMaxLevel), false);
        ConquestCards.Show(settleRewardParcels, rewardCard, settleRewardGrid, rewards.FindAll(reward => reward.Tag == tag));
        upgradeRoot.SetActive(row.TileType == ConquestTileType.Base && uiConquest?.IsMainStory != true);
        var canRaise = record is { IsThreeStarClear: true } && !selectedTileData.HasErosionEnemy && Cost != null;
        upgradeButton.SceneObject.SetActive(canRaise);
        upgradeCostInfo.SetActive(canRaise);
        upgradeButtonNotice.Text = canRaise ? "" : ScreenLooks.Localize(record?.Level >= ConquestService.BaseMaxLevel ? "UI_Conquest_Raise_Full"
            : "UI_Conquest_Raise_Stars");
        if (Cost is not ParcelInfo cost)
            return;
        UIService.SetParcelInfoCostSprite(upgradeCostIcon, cost);
        upgradeCostLabel.Text = $"{cost.Amount:N0}";
    }

    private void OnClickUpgrade()
    {
        if (uiConquest is not UIConquest screen || Cost is not ParcelInfo cost || !ConquestContentObject.CanPay(cost))
            return;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(EventTexts.Format("UI_Conquest_Raise_Ask",
            DataManager.Need<LocalizeEtcData>().GetName(cost.Key.Type, cost.Key.Id), cost.Amount, Record!.Level + 1), Ask, null));

        void Ask() => NetworkTaskManager.Send(new ConquestUpgradeBaseNetworkTask
        {
            EventContentId = screen.ConquestEventContentId,
            Difficulty = screen.CurrentStageDifficulty,
            TileUniqueId = selectedTileData.TileUniqueId
        });
    }

    /// <summary>The map shows the base first, then comes what it brought.</summary>
    private void HandleUpgrade(ConquestUpgradeBaseNetworkMessage message)
    {
        UIManager.Instance.Close(this);
        uiConquest?.RefreshConquestState(() =>
        {
            if (message.Response?.UpgradeRewards is { Count: > 0 } rewards)
                UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(rewards, null));
        });
    }
}
