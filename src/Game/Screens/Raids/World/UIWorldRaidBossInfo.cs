/*
 * Fills the labels, pictures and health bar for one raid boss, either a shared one through
 * SetWorldBoss or the player's own through SetLocalBoss. SetLocalBoss works out the health and
 * calls SetHp itself, while SetWorldBoss leaves it alone, so whoever shows a shared boss calls
 * SetHp separately. The bound parts are optional, which lets one class serve layouts that have
 * only some of them.
 */
namespace Zorv.Screens;

/// <summary>A boss of the world raid, in popups and rows: each shows a part of it.</summary>
public sealed class UIWorldRaidBossInfo : Behaviour
{
    [Bind(Optional = true)] public Label? NameLabel, RecommendLevelLabel, HPLabel, ArmorTypeLabel, BulletTypeLabel;
    [Bind(Optional = true)] public Picture? BossPortrait, BossBG;
    [Bind(Optional = true)] public Sprite? TopographyIcon, ArmorTypeBG, BulletTypeBG;
    [Bind(Optional = true)] public Slider? HPGauge;

    /// <summary>The shared one.</summary>
    public void SetWorldBoss(WorldRaidBossGroupInfo group)
    {
        Utility.SetText(NameLabel, group.GetWorldBossName());
        UIService.SetUITexture(BossPortrait, group.WorldBossPopupPortrait, "");
        UIService.SetUITexture(BossBG, group.WorldBossPopupBG, "");
    }

    /// <summary>The player's own. One that was beaten is shown as the next fight will find him.</summary>
    public void SetLocalBoss(WorldRaidStageInfo stage, WorldRaidLocalBossDB? boss)
    {
        var ground = DataManager.Need<GroundData>().Get(stage.GroundId);
        Utility.SetText(NameLabel, stage.GetStageBossName());
        Utility.SetText(RecommendLevelLabel, RaidTexts.Level(ground.LevelBoss));
        UIService.SetUITexture(BossPortrait, stage.PortraitPath, "");
        UIService.SetUITexture(BossBG, stage.BGPath, "");
        UIService.SetUISprite(TopographyIcon, $"Common_Icon_{ground.StageTopography}");
        WorldRaidObject.GetLocalBossHp(boss, stage, out var whole, out var left);
        // A beaten boss with 0 of 1000 left is shown as 1000 / 1000. Without IsClear a 0 stays 0.
        // Only the shown number changes, not the record.
        if (left == 0 && boss?.RaidBattleDB is { IsClear: true })
            left = whole;
        SetHp($"{WorldRaidTexts.Number(left)} / {WorldRaidTexts.Number(whole)}", WorldRaidTexts.Share(left, whole));
        SetTypes(stage.RaidCharacterId);
    }

    private void SetTypes(long characterId)
    {
        // A character without a row leaves the type names and colours as they were.
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row))
            return;
        if (ArmorTypeBG != null)
            ArmorTypeBG.Color = UIService.GetArmorTypeBGColor(row.ArmorType);
        Utility.SetText(ArmorTypeLabel, UIService.GetArmorTypeName(row.ArmorType));
        if (BulletTypeBG != null)
            BulletTypeBG.Color = UIService.GetSkillBGColor(row.BulletType);
        Utility.SetText(BulletTypeLabel, UIService.GetBulletTypeName(row.BulletType));
    }

    public void SetHp(string hpText, float hpValue)
    {
        Utility.SetText(HPLabel, hpText);
        // Text and bar value come separately, so the caller has to make them agree.
        if (HPGauge != null)
            HPGauge.Value = hpValue;
    }
}
