/*
 * Shows what a fight on a conquest tile involves and starts it. `Open` picks one of two popup
 * types and passes screen and tile through `SetData`; OnOpened then fills everything from the
 * tile's unit and record. RefreshAdmission runs again on each currency message, so the cost is
 * compared with current funds. The enter button may refuse with a notice, ask for confirmation or
 * go straight to `EnterConquestBattle`.
 */
namespace Zorv.Screens;

/// <summary>Before a fight for a tile: its holder, what counts, what it pays and costs.</summary>
public class UIPopup_ConquestBattleEnter : UIBase
{
    [Bind] public Label RecommandLevel = null!, stageNumberLabel = null!, stageName = null!;
    [Bind] public Sprite stageThemeSprite = null!;
    [Bind] public CampaignMissionDisplay[] missionDisplays = [];
    [Bind] public ScrollView rewardScroll = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public ZorvButton enterButton = null!, enemyInfoButton = null!, groupBuffButton = null!;
    [Bind] public Picture[] schoolTexture = [];
    [Bind] public SceneObject schools = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;

    private readonly List<UISmallParcelCard> rewardParcels = [];
    /// <summary>
    /// Null until SetData has run, for instance after SampleLoading alone; the enter button then
    /// does nothing.
    /// </summary>
    private UIConquest? uiConquest;
    private ConquestTile selectedTileData = null!;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    /// <summary>
    /// Valid only while the tile has a unit, which is why OnOpened and RefreshAdmission test for
    /// one before reading it.
    /// </summary>
    private ConquestUnitExcel Row => selectedTileData.Unit!.ConquestUnitExcel;

    protected override void OnCreate()
    {
        base.OnCreate();
        enterButton.onClick.Add(OnClickEnterConquestBattle);
        enemyInfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(Row)));
        // The empty dictionary counts as zero students, so the popup lists the bonuses with none
        // marked as reached.
        groupBuffButton.onClick.Add(() => UIPopup_ConquestRecommandSchool.OpenForBattle(selectedTileData.Unit!.ConquestUnitId,
            new Dictionary<School, int>()));
        // Registered at creation, so a message can come while no tile with a unit is set;
        // RefreshAdmission returns early then.
        this.Hear<CurrencyUpdateMessage>(_ => RefreshAdmission());
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        selectedTileData = tile;
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Battle);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Covers both a tile that was never set and one without a unit. It has to come before the
        // first use of `Row`, which would throw on a null unit.
        if (selectedTileData?.Unit == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        var record = Conquest.GetTileDB(selectedTileData.TileUniqueId);
        RecommandLevel.Text = UIService.GetParcelLevelText(Row.RecommandLevel);
        stageNumberLabel.Text = ConquestWords.StepOfFight(selectedTileData);
        stageName.Text = ScreenLooks.Localize(selectedTileData.ConquestTileExcel.TileNameLocalize);
        UIService.SetUISprite(stageThemeSprite, UIService.GetStageTopographyIconSpriteName(Row.StageTopography) ?? "");
        UIService.SetConquestUnitMissions(missionDisplays, Row, record);
        ShowSchools();
        ShowRewards(record);
        RefreshAdmission();
    }

    /// <summary>Whose students are stronger here.</summary>
    private void ShowSchools()
    {
        // A unit without a group buff gives an empty array, which hides the schools and the button
        // to their details together.
        var favoured = DataManager.Need<ConquestData>().TryGetConquestGroupBuff(Row.GroupBuffId, out var buff) ? buff.GetSchoolArray() : [];
        schools.SetActive(favoured.Length > 0);
        groupBuffButton.SceneObject.SetActive(favoured.Length > 0);
        ConquestCards.Show(schoolTexture, favoured);
    }

    /// <summary>What comes once goes when it was given.</summary>
    private void ShowRewards(ConquestTileDB? record)
    {
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(Row.ConquestRewardId, out var rewards);
        // With IsAnyStarClear but not IsThreeStarClear, the FirstClear rewards go and the
        // ThreeStar ones stay. Without a record both comparisons with true are false, so
        // everything stays.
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
        if (uiConquest is not UIConquest screen)
            return;
        // The order of the tests matters: an earlier group that is not cleared stops the entry
        // even on a tile already cleared with three stars. Only then does a default enemy with a
        // three-star clear ask for confirmation, and all other cases enter at once. A
        // PrevUnitGroup of 0 skips the first test.
        if (Row.PrevUnitGroup != 0 && !ConquestService.CheckPrevGroupIdAllCleared(screen.Map!.Data, screen.CurrentStageDifficulty,
            Conquest.ConquestedTileDBs, selectedTileData, out _))
            TellOthersFirst(screen);
        else if (ConquestService.IsDefaultEnemyType(Row.EnemyType)
            && Conquest.GetTileDB(selectedTileData.TileUniqueId) is { IsThreeStarClear: true })
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(
                ScreenLooks.Localize("UI_CONQUESTBASE_BASETILE_BATTLERETRY_INFO_TEXT", ConquestWords.Tile(selectedTileData)), Enter, null));
        else
            Enter();

        // Shared by the direct way in and the confirmation's OK, so both start the fight with the
        // same arguments.
        void Enter() => Conquest.EnterConquestBattle(this, screen, selectedTileData, false);
    }

    /// <summary>By the enemy's team. When only its leader is left, who stands on another team's tile, there is nothing to count.</summary>
    private void TellOthersFirst(UIConquest screen)
    {
        var (remaining, total) = screen.Map!.GetRemainingAndTotalNormalEnemy(selectedTileData.Step, Row.Team);
        // The step is counted from 0 in the data and from 1 in the text, so a Step of 2 reads as
        // 3.
        var text = remaining == 0 ? ScreenLooks.Localize("UI_Conquest_Others_First")
            : ScreenLooks.Localize("UI_CONQUESTBASE_BASETILE_TEAM_INFO_TEXT", selectedTileData.Step + 1, (int)Row.Team, remaining, total,
                screen.LocalizeStep);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(text, null));
    }

    /// <summary>
    /// Land that is only fought for, and whatever has come over it, has a popup with another look than bases and challenges.
    /// </summary>
    public static void Open(UIConquest screen, ConquestTile tile)
    {
        var enemy = tile.Unit!.ConquestUnitExcel.EnemyType;
        // The tile type decides which test applies. On a Battle tile only a Challenge enemy gets
        // the main popup, and any other enemy gets the `_Sub` one; on other tiles each default
        // enemy gets the main popup. The tile must have a unit, since its enemy type is read
        // first.
        if (tile.ConquestTileExcel.TileType == ConquestTileType.Battle ? enemy == ConquestEnemyType.Challenge
            : ConquestService.IsDefaultEnemyType(enemy))
            UIManager.Instance.OpenAsync<UIPopup_ConquestBattleEnter>(popup => popup.SetData(screen, tile));
        else
            UIManager.Instance.OpenAsync<UIPopup_ConquestBattleEnter_Sub>(popup => popup.SetData(screen, tile));
    }
}

/// <summary>
/// Adds no code of its own; the separate type is what lets `Open` ask for the other popup while all
/// logic stays in the parent.
/// </summary>
public sealed class UIPopup_ConquestBattleEnter_Sub : UIPopup_ConquestBattleEnter;
