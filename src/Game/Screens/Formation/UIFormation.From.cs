/*
 * Derives from the player's origin which kind of team is loaded, which title is shown and whether
 * the screen can be left out. Init and OnOpened use these answers, and FormationStage supplies the
 * id of a fixed team. Both switches end in a default arm, so a new origin compiles without being
 * listed there and silently gets Conquest teams and the campaign title.
 */
namespace Zorv.Screens;

public sealed partial class UIFormation
{
    /// <summary>Where the player comes from, and which battle follows.</summary>
    public enum From
    {
        Campaign, EventContent, Raid, WeekDungeonChaserA, WeekDungeonChaserB, WeekDungeonChaserC, ArenaOffense, ArenaDefense, Scenario,
        SubStage, EventSubStage,
        Lobby, WeekDungeonBlood, WeekDungeonFindGift, TutorialStage, SchoolDungeonA, SchoolDungeonB, SchoolDungeonC, TimeAttackDungeon,
        WorldRaid, Conquest,
        StoryStrategy, EliminateRaid,
    }

    /// <summary>
    /// Several origins can share one kind and with it the same saved teams and last tab: SubStage
    /// and Campaign both use Adventure. The kind for EliminateRaid comes from the account's current
    /// state, so it can differ between two calls. Conquest itself is reached through the default
    /// arm.
    /// </summary>
    public static EchelonType GetEchelonType(From fromUI) => fromUI switch
    {
        From.Campaign or From.SubStage or From.Lobby or From.TutorialStage => EchelonType.Adventure,
        From.EventContent or From.EventSubStage => EchelonType.EventContent,
        From.Raid => EchelonType.Raid,
        From.EliminateRaid => Account.EliminateRaidObject.GetEchelonType(),
        From.WeekDungeonChaserA => EchelonType.WeekDungeonChaserA,
        From.WeekDungeonChaserB => EchelonType.WeekDungeonChaserB,
        From.WeekDungeonChaserC => EchelonType.WeekDungeonChaserC,
        From.ArenaOffense => EchelonType.ArenaAttack,
        From.ArenaDefense => EchelonType.ArenaDefence,
        From.Scenario => EchelonType.Scenario,
        From.WeekDungeonBlood => EchelonType.WeekDungeonBlood,
        From.WeekDungeonFindGift => EchelonType.WeekDungeonFindGift,
        From.SchoolDungeonA => EchelonType.SchoolDungeonA,
        From.SchoolDungeonB => EchelonType.SchoolDungeonB,
        From.SchoolDungeonC => EchelonType.SchoolDungeonC,
        From.TimeAttackDungeon => EchelonType.TimeAttack,
        From.WorldRaid => EchelonType.WorldRaid,
        From.StoryStrategy => EchelonType.StoryStrategyStage,
        _ => EchelonType.Conquest,
    };

    /// <summary>
    /// The order of the arms matters: a fixed team is tested before the modes, so a Raid with a
    /// lent team gets the fixed title and not that of the raid. Campaign, the event stages,
    /// SubStage, Lobby, Conquest and StoryStrategy fall through to the last arm.
    /// </summary>
    private static string TitleKey(From from, bool isFixed) => from switch
    {
        From.TutorialStage => "UI_FIXEDECHOLEN_SETTING_NAME",
        _ when isFixed => "UI_FIXEDECHOLEN_SETTING_NAME",
        From.Raid => "UI_RAIDFORMATION_TITLE",
        From.EliminateRaid => "UI_ELIMINATERAIDFORMATION_TITLE",
        From.WeekDungeonChaserA or From.WeekDungeonChaserB or From.WeekDungeonChaserC => "UI_CHASERFORMATION_TITLE",
        From.WeekDungeonBlood or From.WeekDungeonFindGift => "UI_WEEKDUNGEONFORMATION_TITLE",
        From.SchoolDungeonA or From.SchoolDungeonB or From.SchoolDungeonC => "UI_SCHOOLDUNGEONFORMATION_TITLE",
        From.ArenaOffense => "Arena_Offense_Formation_Title",
        From.ArenaDefense => "Arena_Defense_Formation_Title",
        From.Scenario => "UI_SCENARIOFORMATION_TITLE",
        From.TimeAttackDungeon => "UI_FORMATION_TIMEATTACKDUNGEON_TITLE",
        From.WorldRaid => "UI_FORMATION_WORLDRAID_TITLE",
        _ => "UI_FORMATION_CAMPAIGN_ECHELON_SELECT_TITLE",
    };

    /// <summary>The stage brings its team along, and there is nothing to see or to choose.</summary>
    public static bool IsSkipFormationUIByFixedEchelon(From from, long stageId) =>
        FormationStage.IsTeamGiven(FormationStage.FixedEchelonOf(from, stageId));
}
