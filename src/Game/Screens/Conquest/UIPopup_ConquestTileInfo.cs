/*
 * Shows one map tile: its picture and texts, the schools that count there, its rewards and, for a
 * base, the way to raise its level. SetData hands over the screen and the tile before opening;
 * OnOpened then looks up the account's record and passes it to ShowRewards and ShowUpgrade. An
 * upgrade runs from OnClickUpgrade through a confirmation to RequestUpgrade, and ShowRaised closes
 * the popup, refreshes the map and shows what came in. The response reaches ShowRaised through
 * messageCache, filled by the listener from OnCreate. ConquestTilePictures builds the texture
 * paths for this popup and for the other base popups.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a tile is and earns, whose students count there, and what a base can become.</summary>
public sealed class UIPopup_ConquestTileInfo : UIBase
{
    [Bind]
    public Label titleLabel = null!, stageNameLabel = null!, stageStepLabel = null!, tileTypeLabel = null!, levelLabel = null!,
        upgradeButtonNotice = null!, manageRewardLabel = null!, actionBuffLabel = null!, erosionPenaltyTitleLabel = null!;
    [Bind] public Picture tileImage = null!;
    [Bind] public Flow lists = null!;
    [Bind] public SceneObject settleRewardRoot = null!, manageRewardRoot = null!, erosionRoot = null!, BuffBonusInfoOn = null!, fightCaption = null!;
    [Bind] public Grid settleRewardGrid = null!, erosionGrid = null!, manageRewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public Picture[] schoolBonusIcons = [], schoolBuffIcons = [];
    [Bind] public ZorvButton upgradeButtonOn = null!, rankInfoButton = null!;
    [Bind] public SceneObject upgradeRoot = null!, upgradeCostInfo = null!, costInfoBG = null!;
    [Bind] public Sprite upgradeCostIcon = null!, costIcon = null!;
    [Bind] public Label upgradeCostLabel = null!, costLabel = null!;

    private readonly List<UISmallParcelCard> settleRewardParcels = [], erodedRewardParcels = [], manageRewardParcels = [];
    /// <summary>
    /// The last upgrade response heard, kept until ShowRaised reads and clears it. SetData clears
    /// it too, so rewards heard for an earlier tile can't turn up with the next one.
    /// </summary>
    private ConquestUpgradeBaseNetworkMessage? messageCache;
    private UIConquest? uiConquest;
    /// <summary>
    /// Null until SetData or SampleLoading has run, in spite of its type. OnOpened checks for this
    /// and closes the popup, because Row, Record and Cost all dereference it.
    /// </summary>
    private ConquestTile selectedTileData = null!;

    private static ConquestData Data => DataManager.Need<ConquestData>();

    private ConquestTileExcel Row => selectedTileData.ConquestTileExcel;

    /// <summary>
    /// Looked up at each access and not stored, so a caller that needs one consistent state takes
    /// it into a local first. Null means that the account has no record of the tile: cost and
    /// picture then count as level 0, rewards as level 1.
    /// </summary>
    private ConquestTileDB? Record => ZorvAccount.Instance.ConquestContentObject.GetTileDB(selectedTileData.TileUniqueId);

    /// <summary>
    /// Price of the step up from the present level. When it is null, ShowUpgrade puts a notice in
    /// place of the button and OnClickUpgrade returns without asking.
    /// </summary>
    private ParcelInfo? Cost => ConquestService.UpgradeCost(Row, Record?.Level ?? 0);

    /// <summary>Own from the beginning: it earns nothing and can't be lost.</summary>
    private bool IsStart => Row.TileType == ConquestTileType.Start;

    /// <summary>
    /// Also false without a screen, as with the sample tile, which therefore shows its rewards and
    /// its base parts.
    /// </summary>
    private bool IsMainStory => uiConquest?.IsMainStory == true;

    private static string Text(string key) => ScreenLooks.Localize(key);

    protected override void OnCreate()
    {
        base.OnCreate();
        upgradeButtonOn.onClick.Add(OnClickUpgrade);
        // The tile and its level are read inside the callback: this handler is added once at
        // creation, when no tile need be set, and must serve whichever tile is shown later.
        rankInfoButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIPopup_ConquestTileInfo_Detail>(popup => popup.SetData(selectedTileData, Record?.Level ?? 0)));
        this.Hear<ConquestUpgradeBaseNetworkMessage>(message => messageCache = message);
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        selectedTileData = tile;
        messageCache = null;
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
        var record = Record;
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_TITLE", ConquestWords.Tile(selectedTileData));
        stageNameLabel.Text = Text(Row.TileNameLocalize);
        stageStepLabel.Text = uiConquest?.CurrentStageDifficulty == StageDifficulty.VeryHard ? Text("UI_EVENT_LOCKSTAGE_TEXT_VERYHARD")
            : ConquestWords.Step(selectedTileData);
        tileTypeLabel.Text = Text($"UI_Conquest_Type_{Row.TileType}");
        // Main story maps show no level. Elsewhere a tile without a record reads as own if it is
        // the start and as foreign if not, and a tile with a record shows its level.
        levelLabel.Text = IsMainStory ? "" : record == null ? Text(IsStart ? "UI_Conquest_State_Own" : "UI_Conquest_Foreign") : UIService.GetParcelLevelText((int)record.Level);
        UIService.SetUITexture(tileImage, ConquestTilePictures.Of(selectedTileData, record), "");
        ShowSchools();
        ShowRewards(record);
        ShowUpgrade(record);
    }

    // Whose students count, at work and in the fight.

    private void ShowSchools()
    {
        BuffBonusInfoOn.SetActive(Row.TileType is ConquestTileType.Battle or ConquestTileType.Base);
        actionBuffLabel.Text = ConquestWords.Manage(selectedTileData);
        // Both arrays fall back to empty and never to null, so the Length checks below hold. Work
        // schools are missing on main story maps or without a bonus row, fight schools when the
        // tile has no unit or the unit has no buff row.
        var atWork = !IsMainStory && Data.TryGetConquestGroupBonus(Row.GroupBonusId, out var bonus) ? bonus.Schools : [];
        var inFight = selectedTileData.Unit is ConquestUnit unit
            && Data.TryGetConquestGroupBuff(unit.ConquestUnitExcel.GroupBuffId, out var buff) ? buff.GetSchoolArray() : [];
        ConquestCards.Show(schoolBonusIcons, atWork);
        ConquestCards.Show(schoolBuffIcons, inFight);
        // A heading needs something below it.
        actionBuffLabel.SceneObject.SetActive(atWork.Length > 0);
        fightCaption.SetActive(inFight.Length > 0);
    }

    // What it brings.

    private void ShowRewards(ConquestTileDB? record)
    {
        // No record and level 0 both give 1, and a level above BaseMaxLevel is cut to it, so a
        // tile not yet taken shows what it would bring at level 1.
        var level = ConquestService.GetCalculateRewardTag(Math.Clamp(record?.Level ?? 1, 1, ConquestService.BaseMaxLevel), false);
        settleRewardRoot.SetActive(!IsStart);
        ConquestCards.Show(settleRewardParcels, rewardCard, settleRewardGrid, Of(level));
        // Three conditions must hold: not the start tile, an event row that uses erosion, and a
        // difficulty other than VeryHard. Without a screen the last comparison is null against
        // VeryHard, which counts as different, so the sample can show erosion.
        var isEroding = !IsStart && Data.TryGetConquestEventExcel(Row.EventId, out var words) && words.UseErosion
            && uiConquest?.CurrentStageDifficulty != StageDifficulty.VeryHard;
        erosionRoot.SetActive(isEroding);
        erosionPenaltyTitleLabel.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_EROSION_PENALTY_TITLE", ConquestWords.Sudden(selectedTileData));
        // The sign is dropped, so a loss stored as -20 shows as 20 under the penalty title. The
        // cards get the Default tag in place of the penalty tag used for the lookup.
        ConquestCards.Show(erodedRewardParcels, rewardCard, erosionGrid, Of(RewardTag.ConquestErosionPenalty)
            .ConvertAll(static loss => (new ParcelInfo(loss.Parcel.Key, Math.Abs(loss.Parcel.Amount)), RewardTag.Default)));
        var isBase = Row.TileType == ConquestTileType.Base && !IsMainStory;
        manageRewardRoot.SetActive(isBase);
        costInfoBG.SetActive(isBase);
        manageRewardLabel.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_MANAGEREWARD_TEXT", ConquestWords.Manage(selectedTileData));
        costLabel.Text = Row.ManageCostAmount.ToString(CultureInfo.InvariantCulture);
        UIService.SetParcelInfoCostSprite(costIcon, new ParcelInfo(Row.ManageCostType, Row.ManageCostId, Row.ManageCostAmount));
        ConquestCards.Show(manageRewardParcels, rewardCard, manageRewardGrid, ConquestCards.RewardsOfWork(Row));
        // Comes after the roots are switched and the grids filled, so that the arrangement goes by
        // what is now visible.
        lists.Arrange();

        List<(ParcelInfo Parcel, RewardTag Tag)> Of(RewardTag tag) => IsMainStory ? [] : ConquestCards.RewardsOf(Row, tag);
    }

    // Raising a base.

    private void ShowUpgrade(ConquestTileDB? record)
    {
        var isBase = Row.TileType == ConquestTileType.Base && !IsMainStory;
        var word = ConquestWords.Upgrade(selectedTileData);
        upgradeRoot.SetActive(isBase);
        rankInfoButton.SceneObject.SetActive(isBase);
        // The first reason that applies wins: an erosion enemy, then a missing record or one
        // without three stars, then no cost for a next level. An empty reason means that the base
        // can be raised, and it switches notice, button and cost together. A base with an enemy
        // and no stars shows MESSAGE4 alone.
        var reason = selectedTileData.HasErosionEnemy ? "UI_CONQUESTTILEINFO_LEVELUP_NOTENOUGHMESSAGE4_TEXT"
            : record is not { IsThreeStarClear: true } ? "UI_CONQUESTTILEINFO_LEVELUP_NOTENOUGHMESSAGE1_TEXT"
            : Cost == null ? "UI_CONQUESTTILEINFO_LEVELUP_NOTENOUGHMESSAGE2_TEXT" : "";
        upgradeButtonNotice.Text = reason == "" ? "" : ScreenLooks.Localize(reason, word);
        upgradeButtonOn.SceneObject.SetActive(reason == "");
        upgradeButtonOn.SetButtonLabel(ScreenLooks.Localize("UI_CONQUESTTILEINFO_LEVELUP_BUTTON", word));
        upgradeCostInfo.SetActive(reason == "");
        // The old icon and amount may stay, since a null cost always leaves some reason above and
        // upgradeCostInfo is then already hidden.
        if (Cost is not ParcelInfo cost)
            return;
        UIService.SetParcelInfoCostSprite(upgradeCostIcon, cost);
        upgradeCostLabel.Text = cost.Amount.ToString("N0", CultureInfo.InvariantCulture);
    }

    private void OnClickUpgrade()
    {
        // Binds record and cost once, so the check of the player's assets and the numbers in the
        // question come from the same values. Without a screen there is no event to send the
        // request for.
        if (uiConquest == null || Record is not ConquestTileDB record || Cost is not ParcelInfo cost)
            return;
        var word = ConquestWords.Upgrade(selectedTileData);
        if (ZorvAccount.Instance.GetCurrentAssetCount(cost) < cost.Amount)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(ScreenLooks.Localize("UI_CONQUESTTILEINFO_LEVELUP_COSTNOTENOUGH_INFO", word), null));
            return;
        }
        var next = record.Level + 1;
        // The first reward under the next level's tag, or 0 if there is none: FirstOrDefault then
        // yields a tuple whose Parcel is null, hence the null-conditional access. At level 1 this
        // looks up level 2.
        var bonus = ConquestCards.RewardsOf(Row, ConquestService.GetCalculateRewardTag(next, false)).FirstOrDefault().Parcel?.Amount ?? 0;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(ScreenLooks.Localize(
            "UI_CONQUESTTILEINFO_LEVELUP_STARTINFO_TEXT", DataManager.Need<LocalizeEtcData>().GetName(cost.Key.Type, cost.Key.Id), cost.Amount, word,
            record.Level, next, next, ScreenLooks.Localize("UI_CONQUESTTILEINFO_BONUSLIST_CALCULATEREWARD_TEXT", bonus)), RequestUpgrade, null));
    }

    private void RequestUpgrade()
    {
        // The request names event, difficulty and tile, but neither level nor price. ShowRaised is
        // handed along as the continuation.
        if (uiConquest is UIConquest screen)
            ConquestProgress.Watch(selectedTileData, ConquestProgressType.Upgrade, ConquestWords.Upgrade(selectedTileData),
                new ConquestUpgradeBaseNetworkTask
                {
                    EventContentId = screen.ConquestEventContentId,
                    Difficulty = screen.CurrentStageDifficulty,
                    TileUniqueId = selectedTileData.TileUniqueId
                }, ShowRaised);
    }

    /// <summary>The map shows the base first, then comes what it brought.</summary>
    private void ShowRaised()
    {
        // Taken into a local before the cache is cleared, because the callback below needs the
        // list after the popup is closed and the map refreshed. A missing or empty list opens no
        // reward popup.
        var rewards = messageCache?.Response?.UpgradeRewards;
        messageCache = null;
        UIManager.Instance.Close(this);
        uiConquest?.RefreshConquestState(() =>
        {
            if (rewards is { Count: > 0 })
                UIManager.Instance.OpenAsync<UIRewardPopup>(popup => popup.Initialize(rewards, null));
        });
    }
}

/// <summary>Each tile was drawn as it stands on the map.</summary>
internal static class ConquestTilePictures
{
    /// <summary>
    /// Of adds the image name, then _1 or _0 for a battle tile by its owner, or the level for a
    /// base, and last one suffix. A level 2 base with an erosion enemy ends in _2_Erosion, even if
    /// its unit is a challenge; without a record a base gets _0.
    /// </summary>
    private const string Folder = "UIs/01_Common/39_Conquest/";

    /// <summary>As the tile is now.</summary>
    public static string Of(ConquestTile tile, ConquestTileDB? record) => Folder + tile.ConquestTileExcel.TileImageName
        + tile.ConquestTileExcel.TileType switch
        {
            ConquestTileType.Battle => tile.IsPlayerTerritory() ? "_1" : "_0",
            ConquestTileType.Base => $"_{record?.Level ?? 0}",
            _ => "",
        } + (tile.HasErosionEnemy ? "_Erosion" : Challenge(tile));

    /// <summary>A base as that level makes it.</summary>
    public static string OfLevel(ConquestTile tile, int level) => $"{Folder}{tile.ConquestTileExcel.TileImageName}_{level}{Challenge(tile)}";

    /// <summary>
    /// A tile without a unit compares null with Challenge, which is false, so it gets no suffix.
    /// </summary>
    private static string Challenge(ConquestTile tile) =>
        tile.Unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.Challenge ? "_Challenge" : "";
}
