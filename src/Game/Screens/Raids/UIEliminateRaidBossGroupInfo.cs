/*
 * Fills a boss's card from the first stage of his group, and leaves the card as it was if the
 * group has no stage. SetInfo shows the boss with the player's own record, while
 * InitializeOtherUserDB shows points handed in and touches neither portrait nor name. Both get the
 * armor type through ArmorOf and colour the card with SetArmorTypeUI. Sprites and pictures are
 * optional, so differently built cards can share this code.
 */
namespace Zorv.Screens;

/// <summary>One of the season's three bosses: what he wears, and the best room against him.</summary>
public sealed class UIEliminateRaidBossGroupInfo : Behaviour
{
    [Bind(Optional = true)] public Sprite? TypeNameSprite_Bright, TypeNameSprite_Dark, BossNameSprite, TopographyIcon;
    [Bind(Optional = true)] public Label? TypeNameLabel_Text, BossNameLabel, ScoreLabel, ScorePlusPointLabel;
    [Bind(Optional = true)] public Picture? BossPortrait, BossBG;

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    private static RaidStageInfo? FirstStage(string bossGroup) =>
        DataManager.Need<RaidData>().GetStageList(ContentType.EliminateRaid, bossGroup).FirstOrDefault();

    /// <summary>Of the player.</summary>
    public void SetInfo(string bossGroup)
    {
        if (FirstStage(bossGroup) is not RaidStageInfo stage)
            return;
        SetBossUI(stage);
        SetArmorTypeUI(ArmorOf(stage));
        var hasRecord = Raid.TryGetTypeRecord(bossGroup, out var record);
        Utility.SetActive(ScoreLabel, true);
        // Without a record the label stays visible and is given 0; for another user's 0 points it
        // is hidden instead.
        UIService.SetRaidRankPoint(ScoreLabel, hasRecord ? record : 0);
        Utility.SetText(ScorePlusPointLabel, $"(+{Raid.ResultRankingBreakPoint:N0})");
        // The gain belongs to the boss of the latest result, so the cards of the other bosses hide
        // it even when they have records.
        Utility.SetActive(ScorePlusPointLabel, hasRecord && bossGroup == Raid.ResultBossGroupName && Raid.ResultRankingBreakPoint > 0);
    }

    public void InitializeOtherUserDB(string bossGroup, long point)
    {
        if (FirstStage(bossGroup) is not RaidStageInfo stage)
            return;
        SetArmorTypeUI(ArmorOf(stage));
        Utility.SetActive(ScoreLabel, point > 0);
        UIService.SetRaidRankPoint(ScoreLabel, point);
    }

    /// <summary>
    /// The stage has no armor type itself; it comes from the boss's character row, which must exist
    /// for the stage.
    /// </summary>
    public static ArmorType ArmorOf(RaidStageInfo stage) =>
        DataManager.Need<CharacterData>().GetCharacterData(stage.RaidCharacterId).ArmorType;

    public void SetBossUI(RaidStageInfo stage)
    {
        if (BossPortrait != null)
            UIService.SetRaidBossPortraitTexture(BossPortrait, stage.PortraitPath);
        if (BossBG != null)
            UIService.SetRaidBossBGTexture(BossBG, stage.BGPath);
        Utility.SetText(BossNameLabel, RaidData.GetBossName(stage.RaidBossGroup));
        if (TopographyIcon != null && DataManager.Need<GroundData>().TryGetValue(stage.GroundId, out var ground))
            UIService.SetUISprite(TopographyIcon, UIService.GetStageTopographyIconSpriteName(ground.StageTopography) ?? "");
    }

    public void SetArmorTypeUI(ArmorType armorType)
    {
        var bright = UIService.GetArmorTypeBrightBGColor(armorType);
        foreach (var sprite in new[] { TypeNameSprite_Bright, BossNameSprite })
            if (sprite != null)
                sprite.Color = bright;
        var (color, name) = UIService.GetArmorTypeColorAndName(armorType);
        if (TypeNameSprite_Dark != null)
            TypeNameSprite_Dark.Color = color;
        Utility.SetText(TypeNameLabel_Text, name);
    }
}
