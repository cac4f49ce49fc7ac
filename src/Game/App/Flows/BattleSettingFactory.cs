/*
 * Builds the settings for strategy maps, single stages, dungeons, stories and tutorials. The
 * builders keep one order: Begin makes the setting with its ground and time, then the left team is
 * made against that setting, and SetSides stores it and adds the right side. CreateEngagement
 * carries health, buffs and the hand of cards over from the unit on the map, while SetFreshTeam
 * starts everybody at full health. Stories and the tutorial can use a team that the stage lends.
 */
namespace Zorv.App;

/// <summary>
/// Turns the account's own teams into the settings of battles: the fighters, their health, the ground and the time.
/// The simulation reads nothing else of the account. A stage without its row gets no duration: such a battle must not be begun.
/// </summary>
public static partial class BattleSettingFactory
{
    /// <summary>
    /// In milliseconds, as Begin expects them: 180000 is three minutes.
    /// </summary>
    private const int PlainBattleDuration = 180000;

    /// <summary>A right side that is no unit of a map.</summary>
    private const long NoUnit = -1;

    private static ZorvAccount Account => ZorvAccount.Instance;

    // On strategy maps, where health is carried from one battle to the next.

    public static BattleSetting CreateAdventure(CampaignStageInfo stageInfo, HexaUnit player, HexaUnit enemy) =>
        CreateEngagement(stageInfo, player, enemy, EchelonTypeOf(stageInfo), BattleTypeOf(stageInfo));

    public static BattleSetting CreateStoryStrategy(CampaignStageInfo stageInfo, HexaUnit player, HexaUnit enemy) =>
        CreateEngagement(stageInfo, player, enemy, EchelonType.StoryStrategyStage, BattleTypes.Adventure);

    private static EchelonType EchelonTypeOf(CampaignStageInfo stageInfo) =>
        stageInfo.IsEventContent ? EchelonType.EventContent : EchelonType.Adventure;

    private static BattleTypes BattleTypeOf(CampaignStageInfo stageInfo) =>
        stageInfo.IsEventContent ? BattleTypes.EventContent : BattleTypes.Adventure;

    /// <summary>
    /// The battlefield comes from the enemy's row, while the stage id and the time come from the
    /// stage.
    /// </summary>
    private static BattleSetting CreateEngagement(CampaignStageInfo stageInfo, HexaUnit player, HexaUnit enemy, EchelonType echelonType,
        BattleTypes battleType)
    {
        // Has to run before CampaignUnitExcel is read, as the whole setup below rests on that row.
        enemy.InitExcel();
        var row = enemy.CampaignUnitExcel;
        var setting = Begin(battleType, GroundOf(row.GroundId), stageInfo.UniqueId, stageInfo.BattleDuration);
        setting.IsBoss = row.Grade == HexaUnitGrade.Boss;
        setting.EnvironmentType = row.EnvironmentType;
        setting.BattleRewardItems = enemy.RewardItems;
        if (player.IsFixedEchelon)
            setting.FixedEchelonId = player.Id;
        // The unit's EntityId is both the number the team is looked up by and its TeamId, just as
        // the enemy's EntityId becomes the id of the right side.
        var team = CreateCampaignTeam(setting, FindEchelon(echelonType, player.EntityId, player.IsFixedEchelon), player.EntityId,
            player.HpInfos, player.RemainTSSCount);
        team.InitHexaBuffs(player.BuffGroupIds);
        team.SkillCardHand = player.SkillCardHand;
        SetSides(setting, team, enemy.EntityId);
        return setting;
    }

    // Everything else begins with everybody at full health.

    public static BattleSetting CreateSubAdventure(CampaignStageInfo stageInfo, long echelonNumber)
    {
        // A FixedEchelonId of 0 means that the stage lends no team, and the number is then looked
        // up among the player's own.
        var isFixed = stageInfo.FixedEchelonId != 0;
        var setting = Begin(BattleTypeOf(stageInfo), GroundOf(stageInfo.GroundId), stageInfo.UniqueId, stageInfo.BattleDuration);
        setting.FixedEchelonId = stageInfo.FixedEchelonId;
        return SetFreshTeam(setting, EchelonTypeOf(stageInfo), echelonNumber, isFixed);
    }

    /// <summary>
    /// For a bare ground with no stage row behind it: the stage id is set to 1 and the time to
    /// PlainBattleDuration.
    /// </summary>
    public static BattleSetting CreateAdventure(long groundId, int echelonIndex) =>
        SetFreshTeam(Begin(BattleTypes.Adventure, GroundOf(groundId), 1, PlainBattleDuration), EchelonType.Adventure, echelonIndex,
            isFixed: false);

    public static BattleSetting CreateSingleRaid(long groundId, int echelonIndex)
    {
        var setting = Begin(BattleTypes.SingleRaid, GroundOf(groundId), 1, PlainBattleDuration);
        setting.IsBoss = true;
        // No raid record is given here, so the RaidSetting is an empty one.
        setting.RaidSetting = new();
        return SetFreshTeam(setting, EchelonType.Raid, echelonIndex, isFixed: false);
    }

    private static BattleSetting SetFreshTeam(BattleSetting setting, EchelonType echelonType, long echelonNumber, bool isFixed)
    {
        // The health table is made from this same echelon, so its filled main slots have the
        // entries that CreateCampaignTeam looks up.
        var echelon = FindEchelon(echelonType, echelonNumber, isFixed);
        SetSides(setting, CreateCampaignTeam(setting, echelon, echelonNumber, AtFullHealth(echelon), remainTSS: 1), NoUnit);
        return setting;
    }

    /// <summary>Stories, daily dungeons and dungeons of the schools.</summary>
    public static BattleSetting CreateOtherBattle(long stageId, long groundId, BattleTypes battleType, EchelonType echelonType,
        long echelonNumber, Dictionary<TacticEntityType, List<long>>? battleRewardItems)
    {
        // If no row is found both values are 0, which makes the battle use the player's own team.
        var (duration, fixedEchelonId) = FindStage(stageId, battleType);
        var setting = Begin(battleType, GroundOf(groundId), stageId, duration);
        setting.BattleRewardItems = battleRewardItems;
        SetSides(setting, fixedEchelonId > 0 ? CreateFixedTeam(setting, fixedEchelonId, (int)echelonNumber)
            : CreateTeamByEchelon(setting, FindEchelon(echelonType, echelonNumber, isFixed: false), echelonNumber), stageId);
        return setting;
    }

    /// <summary>
    /// Scenario mode must match exactly, while the two dungeon kinds are tested as bits and match
    /// if one bit is shared. Dungeons report 0 for the lent team, and when nothing matches the
    /// result is (0, 0).
    /// </summary>
    private static (long Duration, long FixedEchelonId) FindStage(long stageId, BattleTypes battleType)
    {
        if (battleType == BattleTypes.ScenarioMode && DataManager.Need<ScenarioModeData>().TryGetModeExcel(stageId, out var mode))
            return (mode.BattleDuration, mode.FixedEchelonId);
        if ((battleType & BattleTypes.WeekDungeon) != 0 && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(stageId, out var daily))
            return (daily.BattleDuration, 0);
        if ((battleType & BattleTypes.SchoolDungeon) != 0
            && DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(stageId, out var school))
            return (school.BattleDuration, 0);
        return default;
    }

    public static BattleSetting CreateTutorialAdventure(long tutorialStageId)
    {
        // A missing stage stops the tutorial here, unlike CreateOtherBattle, which goes on with a
        // duration of 0.
        var stage = DataManager.Need<CampaignData>().GetStage(tutorialStageId)
            ?? throw new KeyNotFoundException($"There is no stage {tutorialStageId}.");
        var setting = Begin(BattleTypes.TutorialAdventure, GroundOf(stage.GroundId), tutorialStageId, stage.BattleDuration);
        SetSides(setting, CreateFixedTeam(setting, stage.FixedEchelonId, 1), tutorialStageId);
        return setting;
    }
}
