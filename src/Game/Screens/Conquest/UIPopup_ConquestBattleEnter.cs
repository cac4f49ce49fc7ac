namespace Zorv.Screens;

/// <summary>Before a fight for a tile: who holds it, what counts, what it pays and costs.</summary>
public sealed class UIPopup_ConquestBattleEnter : UIBase
{
    [Bind] public Label RecommandLevel = null!, stageNumberLabel = null!, stageName = null!;
    [Bind] public Sprite stageThemeSprite = null!;
    [Bind] public CampaignMissionDisplay[] missionDisplays = [];
    [Bind] public ScrollView rewardScroll = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public ZorvButton enterButton = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;

    private readonly List<UISmallParcelCard> rewardParcels = [];
    private UIConquest? uiConquest;
    private ConquestEventExcel words;
    private ConquestTile selectedTileData = null!;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private ConquestUnitExcel Row => selectedTileData.Unit!.ConquestUnitExcel;

    protected override void OnCreate()
    {
        base.OnCreate();
        enterButton.onClick.Add(OnClickEnterConquestBattle);
        this.Hear<CurrencyUpdateMessage>(_ => RefreshAdmission());
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        words = screen.EventExcel;
        selectedTileData = tile;
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Battle, out words);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (selectedTileData?.Unit == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        var record = Conquest.GetTileDB(selectedTileData.TileUniqueId);
        RecommandLevel.Text = UIService.GetParcelLevelText(Row.RecommandLevel);
        stageNumberLabel.Text = Row.EnemyType == ConquestEnemyType.UnexpectedEvent ? ScreenLooks.Localize(words.LocalizeUnexpected)
            : EventTexts.Format("UI_CONQUESTMAPMANAGE_MANAGE_STEP", selectedTileData.Step + 1, ScreenLooks.Localize(words.LocalizeStep));
        stageName.Text = ScreenLooks.Localize(selectedTileData.ConquestTileExcel.TileNameLocalize);
        UIService.SetUISprite(stageThemeSprite, UIService.GetStageTopographyIconSpriteName(Row.StageTopography) ?? "");
        UIService.SetConquestUnitMissions(missionDisplays, Row, record);
        ShowRewards(record);
        RefreshAdmission();
    }

    /// <summary>What comes once goes when it was given.</summary>
    private void ShowRewards(ConquestTileDB? record)
    {
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(Row.ConquestRewardId, out var rewards);
        rewards.RemoveAll(reward => reward.Tag == RewardTag.ThreeStar && record?.IsThreeStarClear == true
            || reward.Tag == RewardTag.FirstClear && record?.IsAnyStarClear == true);
        ConquestCards.Show(rewardParcels, rewardCard, rewardGrid, rewards);
        rewardScroll.ResetPosition();
    }

    private void RefreshAdmission()
    {
        if (selectedTileData?.Unit == null)
            return;
        var cost = Conquest.EntryCost(selectedTileData, Row, false);
        admissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(cost), 1, cost.Amount, cost, 0);
    }

    private void OnClickEnterConquestBattle()
    {
        if (uiConquest == null)
            return;
        if (Row.PrevUnitGroup != 0 && !ConquestService.CheckPrevGroupIdAllCleared(uiConquest.Map!.Data, uiConquest.CurrentStageDifficulty,
            Conquest.ConquestedTileDBs, selectedTileData, out _))
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("UI_Conquest_Others_First", null));
        else
            Conquest.EnterConquestBattle(this, uiConquest, selectedTileData, false);
    }
}

/// <summary>Lists of rewards in the conquest's popups.</summary>
internal static class ConquestCards
{
    public static void Show(List<UISmallParcelCard> cards, UISmallParcelCard template, Grid grid, List<(ParcelInfo Parcel, RewardTag Tag)> rewards)
    {
        while (cards.Count < rewards.Count)
            cards.Add(Utility.InstanceWithTemplate(template, grid.Transform));
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                cards[i].Init(rewards[i].Parcel, rewards[i].Tag);
        }
        grid.Reposition();
    }
}
