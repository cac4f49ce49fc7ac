/*
 * Compares the levels of one base, with an element for each level and arrows between them. SetData
 * is the entry: it fills the headings, lights the arrow that leaves the present level, and gives
 * every ConquestTileInfoDetailElement its own level beside the base's. From these two numbers the
 * element works out its picture, covers and rewards.
 */
namespace Zorv.Screens;

/// <summary>A base's three levels side by side: how it looks, what it settles, and what reaching the level brings once.</summary>
public sealed class UIPopup_ConquestTileInfo_Detail : UIBase
{
    [Bind] public Label titleLabel = null!, stageNumberLabel = null!, stageNameLabel = null!;
    [Bind] public ConquestTileInfoDetailElement[] levelInfos = [];

    /// <summary>The way from each level to the next, lit for the one that the base can take.</summary>
    [Bind] public SceneObject[] arrowIconEnabled = [];

    public void SetData(ConquestTile tileData, long tileBaseLevel)
    {
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_LEVELUP_INFO_TITLE", ConquestWords.Upgrade(tileData));
        stageNameLabel.Text = ScreenLooks.Localize(tileData.ConquestTileExcel.TileNameLocalize);
        stageNumberLabel.Text = ConquestWords.Step(tileData);
        // Arrow i leads from level i + 1 to i + 2. At level 2 the one with index 1 lights; at
        // level 0, a base without a record, none does.
        for (var i = 0; i < arrowIconEnabled.Length; i++)
            arrowIconEnabled[i].SetActive(tileBaseLevel == i + 1);
        for (var i = 0; i < levelInfos.Length; i++)
            levelInfos[i].SetData(tileData, i + 1, tileBaseLevel);
    }

    public override void Sample() => SetData(UIConquest.SampleTile(ConquestTileType.Base), 2);
}

public sealed class ConquestTileInfoDetailElement : Behaviour
{
    [Bind] public SceneObject cover = null!, on = null!, rewardDimCover = null!;
    [Bind] public Label bonusValue = null!, levelLabel = null!;
    [Bind] public Picture baseStructureTexture = null!;
    [Bind] public UISmallParcelCard upgradeRewardParcelCard = null!;

    public void SetData(ConquestTile tileData, int myLevel, long tileBaseLevel)
    {
        var row = tileData.ConquestTileExcel;
        UIService.SetUITexture(baseStructureTexture, ConquestTilePictures.OfLevel(tileData, myLevel), "");
        // With the base at level 2, level 1 is on, dimmed and covered, level 2 is on and dimmed
        // but not covered, and level 3 is none of these.
        on.SetActive(myLevel <= tileBaseLevel);
        rewardDimCover.SetActive(myLevel <= tileBaseLevel);
        cover.SetActive(myLevel < tileBaseLevel);
        levelLabel.Text = UIService.GetParcelLevelText(myLevel);
        bonusValue.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_BONUSLIST_CALCULATEREWARD_TEXT",
            ConquestCards.RewardsOf(row, ConquestService.GetCalculateRewardTag(myLevel, false)).FirstOrDefault().Parcel?.Amount ?? 0);
        // Level 1 comes with taking the tile and not with an upgrade, so its one-time reward
        // stands under FirstClear.
        var once = myLevel == 1 ? RewardTag.FirstClear : ConquestService.GetUpgradeBaseRewardTag(myLevel);
        // One card is available, so the first match is shown; a null or empty result hides the
        // card.
        var reward = ConquestService.GetConquestRewardByTags(row.ConquestRewardId, [once])?.Select(ConquestService.ToParcel).FirstOrDefault();
        upgradeRewardParcelCard.SceneObject.SetActive(reward != null);
        if (reward != null)
            upgradeRewardParcelCard.Init(reward, once);
    }
}
