/*
 * Presents the fight for one flooded tile and starts it with one of two teams. SetData has to hand
 * over the tile first; OnOpened then fills the labels and reward cards from the tile's unit and
 * lets ShowTeam pick the team to begin with. The choice lives in useConquestManageEchelon: Choose
 * sets it, and the toggles, the displayed price and the battle that is entered follow from it. A
 * currency message only computes the price display again.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A fight for land that the flood has taken: by the students that work there, for half the price, or by any other team.</summary>
public sealed class UIPopup_Conquest_RemoveErosionUnit : UIBase
{
    [Bind] public Label stageStepLabel = null!, stageNameLabel = null!, RecommandLevel = null!, erosionAlarmLabel = null!;
    [Bind] public Sprite stageThemeSprite = null!;
    [Bind] public ScrollView rewardScroll = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;

    /// <summary>The tile's own team, and one from the formation.</summary>
    [Bind] public ZorvToggle[] echelonToggle = [];
    [Bind] public ZorvButton enemyInfoButton = null!, StartButton = null!;
    [Bind] public UIAdmissionDisplay apAdmissionDisplay = null!;
    [Bind] public ConquestOperationEchelonInfo operationEchelonInfo = null!;

    private readonly List<UISmallParcelCard> rewardParcels = [];
    private UIConquest? uiConquest;
    private ConquestTile selectedTileData = null!;
    private bool useConquestManageEchelon;

    /// <summary>
    /// Read through the tile at each use, so it is null both without a tile and for a tile without
    /// a unit. Users test it before they read the unit's row.
    /// </summary>
    private ConquestUnit? selectedUnit => selectedTileData?.Unit;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        StartButton.onClick.Add(OnClickStartButton);
        enemyInfoButton.onClick.Add(OnClickEnemyInfoButton);
        for (var i = 0; i < echelonToggle.Length; i++)
        {
            // Index 0 is the tile's own team. Declared inside the loop, so each pair of handlers
            // keeps its own value.
            var isOwn = i == 0;
            // The chosen one can't be switched off: the other one is chosen instead.
            echelonToggle[i].CanTab = _ => useConquestManageEchelon != isOwn;
            echelonToggle[i].OnChanged += (_, isOn) =>
            {
                // Choose sets the flag before it touches the toggles, so a change event that comes
                // from there finds the flag already equal and ends here instead of calling Choose
                // again.
                if (isOn && useConquestManageEchelon != isOwn)
                    Choose(isOwn);
            };
        }
        // The owned amount beside the price would go stale if currency changed while the popup is
        // open.
        this.Hear<CurrencyUpdateMessage>(_ => SetStartButton());
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        selectedTileData = tile;
    }

    /// <summary>
    /// Searched anew at each read; null when there is no list of teams or none stands on this tile.
    /// </summary>
    private ConquestEchelonDB? Station => Conquest.ConquestEchelonDBs?.Find(echelon => echelon.TileUniqueId == selectedTileData.TileUniqueId);

    /// <summary>A student that others have lent to a base's team fights with it. Which tile is meant is told later.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Asks for any base's team with a borrowed student, since the tile isn't considered here.
        // A missing list compares as not true and sends nothing.
        if (Conquest.ConquestEchelonDBs?.Exists(static team => team.AssistUseInfo != null) == true)
            yield return NetworkTaskManager.Send(new ClanAllAssistListNetworkTask { EchelonType = EchelonType.EventContent });
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleEroded();

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Everything below reads the unit's row, so a tile without a unit closes the popup before
        // a label is filled.
        if (selectedUnit == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        var row = selectedUnit.ConquestUnitExcel;
        stageStepLabel.Text = ConquestWords.Step(selectedTileData);
        stageNameLabel.Text = ScreenLooks.Localize(selectedTileData.ConquestTileExcel.TileNameLocalize);
        RecommandLevel.Text = UIService.GetParcelLevelText(row.RecommandLevel);
        erosionAlarmLabel.Text = ScreenLooks.Localize("UI_CONQUESTBASE_EROSION_REMOVE_STATE_ONGOING", ConquestWords.Sudden(selectedTileData));
        UIService.SetUISprite(stageThemeSprite, UIService.GetStageTopographyIconSpriteName(row.StageTopography) ?? "");
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(row.ConquestRewardId, out var rewards);
        // Only rewards tagged Default get a card; those with other tags are left out.
        ConquestCards.Show(rewardParcels, rewardCard, rewardGrid, rewards.FindAll(static reward => reward.Tag == RewardTag.Default));
        rewardScroll.ResetPosition();
        ShowTeam();
    }

    /// <summary>Without a fighter there, only another team can go.</summary>
    private void ShowTeam()
    {
        var team = Station?.EchelonDB;
        // The own team can fight only if one stands here and the duty check returns no error.
        var canFight = team != null && EchelonDBService.CheckDutyAvailableEchelon(team) == WebAPIErrorCode.None;
        operationEchelonInfo.SetData(uiConquest, selectedTileData, lockEdit: true);
        // Without a team fit to fight, the first toggle stops taking touches, so the choice made
        // below can't be turned to it.
        if (echelonToggle[0].Collider is TouchArea area)
            area.Enabled = canFight;
        // Starts with the own team if it can fight, otherwise with the other; this also sets the
        // price.
        Choose(canFight);
    }

    private void Choose(bool isOwn)
    {
        // Must come before the toggles are set, because their handlers compare against this flag.
        useConquestManageEchelon = isOwn;
        echelonToggle[0].Value = isOwn;
        echelonToggle[1].Value = !isOwn;
        SetStartButton();
    }

    private void SetStartButton()
    {
        if (selectedUnit == null)
            return;
        // The flag is part of the price, so each change of team has to come through here again.
        var cost = Conquest.EntryCost(selectedTileData, selectedUnit.ConquestUnitExcel, useConquestManageEchelon);
        // A fight that costs nothing shows no price at all.
        apAdmissionDisplay.SceneObject.SetActive(cost.Amount > 0);
        apAdmissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(cost), 1, cost.Amount, cost, 0);
    }

    private void OnClickStartButton()
    {
        // SampleLoading supplies a tile but no screen; the button then does nothing.
        if (uiConquest != null)
            Conquest.EnterConquestBattle(this, uiConquest, selectedTileData, useConquestManageEchelon);
    }

    private void OnClickEnemyInfoButton()
    {
        if (selectedUnit != null)
            UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(selectedUnit.ConquestUnitExcel));
    }
}
