/*
 * Turns the running battle into two texts, the kind of battle and the name of what is fought, and
 * puts them in the pause menu's labels. TitleOf chooses by battle type, and many of its cases also
 * demand that their stage data be found; if not, they do not match and both texts come back null.
 * Campaign stages, raids and conquest units have helpers of their own. Nulls become empty text
 * only in ShowTitle, so other callers of the internal methods must expect them.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The two lines that tell what is being fought: the kind of battle, and which.</summary>
public sealed partial class UIPause
{
    private static string Text(string key) => ScreenLooks.Localize(key);

    private void ShowTitle(Battle battle)
    {
        var (kind, name) = TitleOf(battle);
        // Both labels are written even when there is no title, so nothing from an earlier battle
        // stays on them.
        StageNumLabel.Text = kind ?? "";
        StageNameLabel.Text = name ?? "";
    }

    internal static (string? Kind, string? Name) TitleOf(Battle battle)
    {
        switch (battle.BattleType)
        {
            // The guard belongs to the case: without an activated task that holds a campaign
            // stage, the battle falls through to the default.
            case BattleTypes.Adventure or BattleTypes.EventContent when CampaignTask.ActivatedTask?.StageInfo is CampaignStageInfo stage:
                return TitleOf(stage);
            case BattleTypes.TutorialAdventure when CampaignTask.ActivatedTask?.StageInfo is CampaignStageInfo stage:
                return ($"TR-{stage.TutorialStageNumber}", stage.GetStageName());
            case BattleTypes.ScenarioMode when DataManager.Need<ScenarioModeData>().TryGetModeExcel(battle.StageId, out var episode):
                // Only main episodes name their kind; others leave it empty. The episode number is
                // padded to two digits, so 3 reads "03" and 12 stays "12".
                return (episode.ModeType == ScenarioModeTypes.Main ? Text("UIPOPUP_PAUSE_TEXT_STORY") : "",
                    $"{episode.EpisodeId:00} {Text(DataManager.Need<ScenarioModeData>().GetEpisodeLocalizeKey(battle.StageId))}");
            // The guard covers all five types, since "when" applies to the whole pattern before
            // it.
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC
                or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift
                when DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(battle.StageId, out var week):
                return (Text($"WeekDungeon_Title_{UIBattle.KindOf(week.WeekDungeonType)}"), UIService.GetWeekDungeonStageName(week));
            case BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC
                when DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(battle.StageId, out var school):
                return (Text("ContentsName_SchoolDungeon"), UIService.GetSchoolDungeonStageName(school));
            // Matches without a guard: when the stage is not found, RaidTitle still gives the kind
            // and only the name is null.
            case BattleTypes.SingleRaid or BattleTypes.MultiRaid:
                return RaidTitle("UIPOPUP_PAUSE_TEXT_BOSSRAID", ContentType.Raid, battle.StageId);
            case BattleTypes.EliminateRaid:
                return RaidTitle("UIPOPUP_PAUSE_TEXT_ELIMINATERAID", ContentType.EliminateRaid, battle.StageId);
            case BattleTypes.WorldRaid when DataManager.Need<WorldRaidData>().TryGetStageInfo(battle.StageId, out var boss):
                return (Text("UI_POPUP_PAUSE_WORLDRAIDBATTLETYPE"),
                    $"{boss.GetStageBossName()} {UIService.GetWorldRaidDifficulty(boss.Difficulty)}");
            case BattleTypes.Arena:
                // The map row is read only if both the arena setting and the row were found.
                // Otherwise the name is empty, but the kind is still shown.
                var map = battle.Setting.RightTeam?.ArenaSetting is ArenaSetting arena
                    && DataManager.Need<ArenaData>().TryGetArenaMapExcel(arena.ArenaMapUniqueId, out var row)
                    ? Text(row.GroundGroupNameLocalizeKey) : "";
                return (Text("UIPOPUP_PAUSE_TEXT_PVP"), map);
            case BattleTypes.TimeAttack:
                // Built like the arena's map: a missing setting or row empties the name and leaves
                // the kind.
                var geas = battle.Setting.TimeAttackSetting is TimeAttackSetting setting
                    && DataManager.Need<TimeAttackDungeonData>().TryGetGeasExcel(setting.GeasId, out var found)
                    ? DataManager.Need<LocalizeEtcData>().GetName(found.LocalizeEtcKey) : "";
                return (Text("UIPOPUP_PAUSE_TEXT_TIMEATTACK"), geas);
            case BattleTypes.Conquest when DataManager.Need<ConquestData>().TryGetUnitExcel(battle.StageId, out var unit):
                return ConquestTitle(unit);
            default:
                return default;
        }
    }

    private static (string, string) TitleOf(CampaignStageInfo stage)
    {
        // Story stages return before a difficulty key is built, so they need no text for one.
        if (stage.ContentType == ContentType.StoryStrategyStage)
            return (Text("UIPOPUP_PAUSE_TEXT_STORY"), stage.GetStageName());
        // The key is made from a prefix and the difficulty's own name, all in capitals: a
        // difficulty that prints as Normal gives UIPOPUP_PAUSE_TEXT_NORMAL. Renaming a difficulty
        // therefore changes the key that is looked up.
        var difficulty = Text($"{(stage is EventContentStageInfo ? "UIPOPUP_EVENT_PAUSE_TEXT_" : "UIPOPUP_PAUSE_TEXT_")}{stage.StageDifficulty}".ToUpperInvariant());
        // Sub stages show a common word in place of difficulty and number; the others show
        // difficulty, number and name.
        var name = stage.ContentType is ContentType.CampaignSubStage or ContentType.EventContentSubStage
            ? $"{Text("UIPOPUP_PAUSE_TEXT_SUB")} {stage.GetStageName()}"
            : $"{difficulty} {stage.GetStageNumber()} {stage.GetStageName()}";
        return (Text("UIPOPUP_PAUSE_TEXT_MISSION"), name);
    }

    private static (string?, string?) RaidTitle(string key, ContentType content, long stageId) =>
        (Text(key), DataManager.Need<RaidData>()
            .TryGetStage(content, stageId, out var stage)
            ? $"{RaidData.GetBossName(stage.RaidBossGroup)} {UIService.GetRaidDifficultyText(stage.Difficulty)}" : null);

    /// <summary>
    /// The name comes from the tile in the account's save, not from the unit, and is null without a
    /// save. The letter is the last character of the fifth piece of the unit's name between
    /// underscores: "a_b_c_d_xE" gives "E", while fewer pieces or an empty fifth give "".
    /// </summary>
    internal static (string? Kind, string? Name) ConquestTitle(ConquestUnitExcel unit)
    {
        var (conquest, account) = (DataManager.Need<ConquestData>(), ZorvAccount.Instance.ConquestContentObject);
        var tile = account.ConquestStageSaveDB is ConquestStageSaveDB save ? conquest.GetConquestTileExcel(save.TilePresetId) : null;
        var name = tile is ConquestTileExcel found ? Text(found.TileNameLocalize) : null;
        // These three kinds have fixed texts or none, so they return before the event row is
        // needed.
        switch (unit.EnemyType)
        {
            case ConquestEnemyType.UnexpectedEvent:
                return (Text("UI_CONQUESTLOBBY_UNEXPECTEDEVENT_TEXT"), name);
            case ConquestEnemyType.Challenge:
                return (Text("UI_EVENT_LOCKSTAGE_TEXT_VERYHARD"), name);
            case ConquestEnemyType.None:
                return (null, name);
        }
        // The remaining kinds need the step from the event row; without a save or a row only the
        // tile's name is left.
        if (account.ConquestStageSaveDB is not ConquestStageSaveDB current
            || !conquest.TryGetConquestEventExcel(current.EventContentId, out var row))
            return (null, name);
        // The units' names end in a letter for their place; others have none.
        var letter = unit.Name?.Split('_') is [_, _, _, _, { Length: > 0 } place, ..] ? place[^1..] : "";
        var marker = unit.EnemyType switch { ConquestEnemyType.Boss => "Boss", ConquestEnemyType.MiddleBoss => "Leader", _ => "" };
        // The localized text is a format string: {0} is the letter, {1} the team, {2} the marker
        // and {3} the step. A translation that uses a higher index would throw a FormatException.
        return (string.Format(CultureInfo.CurrentCulture, Text("UI_CONQUESTBATTLE_STAGEINFOTAP"), letter, unit.Team, marker,
            Text(row.LocalizeStep ?? "")), name);
    }
}
