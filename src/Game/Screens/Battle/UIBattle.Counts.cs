/*
 * Shows the stage's title and how many enemies, waves or gifts are left. InitCount picks the kind
 * of count from the battle: for Normal it watches the battle and recounts on CharacterDied, while
 * for waves and gifts the numbers come from outside through OnStartWave, OnWaveCountChanged and
 * the gift methods. The field watched holds the battle that is subscribed to, and Watch and
 * StopWatching keep that subscription single across disabling and enabling. Raids draw on the
 * displays in BattleRaidSet, other battles on Wave.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The stage's name, and how many of what are left.</summary>
public sealed partial class UIBattle
{
    private const float CatchSeconds = 1.5f;

    [Bind(Optional = true)] public SceneObject? StageLabelObject, PracticeLabelObject;
    [Bind] public Label StageLabel = null!;
    [Bind(Optional = true)] public Label? PracticeLabel, RaidCodeLabel;
    [Bind(Optional = true)] public UIBattleWaveCountDisplay? Wave;
    [Bind(Optional = true)] public UIBattleFindGiftDisplay? FindGift;
    [Bind(Optional = true)] public UIBattleChaserChampionsDisplay? ChaserChampions;
    [Bind(Optional = true)] public UIBattleRaidSet? BattleRaidSet;

    /// <summary>
    /// A raid has its own counter within BattleRaidSet. Null where the layout lacks it, which
    /// ShowCount takes as nothing to draw.
    /// </summary>
    private UIBattleWaveCountDisplay? WaveCountDisplay => IsRaidOfAnyKind ? BattleRaidSet?.WaveCountDisplay : Wave;

    /// <summary>
    /// OnCreate reaches this through ShowCount, perhaps with no battle yet, hence the null-tolerant
    /// look at task.
    /// </summary>
    private bool IsRaidOfAnyKind => battleType == BattleTypes.WorldRaid || task?.Battle is { IsRaid: true };

    /// <summary>
    /// Weekly dungeons are told apart by their table row, and a missing row falls back to Normal.
    /// Time attack counts waves just for Defense.
    /// </summary>
    public static CountDisplayType GetCountDisplayType(Battle battle) => battle.BattleType switch
    {
        BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift =>
            DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(battle.StageId, out var dungeon)
            ? dungeon.WeekDungeonType switch
            {
                WeekDungeonType.FindGift => CountDisplayType.FindGift,
                WeekDungeonType.Blood => CountDisplayType.Wave,
                _ => CountDisplayType.Normal
            }
            : CountDisplayType.Normal,
        BattleTypes.Arena => CountDisplayType.None,
        BattleTypes.TimeAttack => GeasOf(battle)?.TimeAttackDungeonType == TimeAttackDungeonType.Defense ? CountDisplayType.Wave
            : CountDisplayType.Normal,
        BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid or BattleTypes.Raid
            or BattleTypes.WorldRaid => CountDisplayType.Wave,
        _ => CountDisplayType.Normal,
    };

    private static TimeAttackDungeonGeasExcel? GeasOf(Battle battle) =>
        battle.Setting.TimeAttackSetting is TimeAttackSetting setting
        && DataManager.Need<TimeAttackDungeonData>().TryGetGeasExcel(setting.GeasId, out var row) ? row : null;

    private void InitCount()
    {
        // The old battle must be let go while watched still points to it; once the field is null,
        // its handler could no longer be removed.
        StopWatching();
        watched = null;
        ShowCount(null);
        if (FindGift != null)
            FindGift.SceneObject.SetActive(false);
        switch (GetCountDisplayType(Battle))
        {
            case CountDisplayType.Normal:
                watched = Battle;
                Watch();
                break;
            // Without a gift display the case doesn't match and nothing is counted. Wave and None
            // need nothing more here, as the counter is already hidden.
            case CountDisplayType.FindGift when FindGift != null:
                FindGift.InitializeOnUIBattleOpen();
                break;
        }
    }

    /// <summary>Also when the screen comes back in the middle of the fight.</summary>
    private void Watch()
    {
        // After a new battle has begun, a stale watched one is left alone until InitCount sets the
        // field again.
        if (watched is not Battle battle || battle != task?.Battle)
            return;
        // Removing first makes the call repeatable: OnEnable and InitCount can both get here, and
        // a double subscription would recount twice for each death.
        battle.CharacterDied -= HearDeath;
        battle.CharacterDied += HearDeath;
        ShowCount(battle.RemainEnemyCount);
    }

    private void StopWatching()
    {
        if (watched is not null)
            watched.CharacterDied -= HearDeath;
    }

    private void HearDeath(object? sender, KillEventArgs e)
    {
        // Just the enemy group's losses change the number; a fallen player character or an id that
        // isn't found is passed over.
        if (watched?.FindCharacter(e.TargetId) is Character fallen && fallen.GroupTag == watched.EnemyGroup.GroupTag)
            ShowCount(watched.RemainEnemyCount);
    }

    private void ShowCount(int? count)
    {
        // The type pattern looks at the bare reference and ignores an overloaded ==, so the second
        // test isn't idle if the class defines one.
        if (WaveCountDisplay is not UIBattleWaveCountDisplay display || display == null)
            return;
        // Null means that there is no count to show and ends the display; zero is a count and is
        // drawn.
        if (count is int shown)
            display.RefreshWaveAliveCount(shown);
        else
            display.OnEndWaveCommand();
    }

    // Waves, gifts and others, told by the ground.

    public void OnStartWave(int current, int total)
    {
        if (IsRaidOfAnyKind && BattleRaidSet?.WaveDisplay is UIBattleWaveDisplay display && display != null)
            display.Refresh(current, total);
    }

    public void OnWaveCountChanged(int count) => ShowCount(count);

    public void OnEndWaveCommand()
    {
        // Where all of the battle are counted, others are still to come.
        ShowCount(watched?.RemainEnemyCount);
        if (IsRaidOfAnyKind && BattleRaidSet?.WaveDisplay is UIBattleWaveDisplay display && display != null)
            display.OnEndWaveCommand();
    }

    public void StartFindGift(string uniqueName)
    {
        if (FindGift != null)
            FindGift.InitializeStartFindGift(uniqueName);
    }

    public void StartFindGiftProcess(GroundCommandFindGift.FindGiftProcess process, int clearCount)
    {
        if (FindGift != null)
            FindGift.OnStartProcess(process, clearCount);
    }

    public void EndFindGift(int clearCount)
    {
        if (FindGift == null)
            return;
        FindGift.OnEndFindGift(clearCount);
        // A fight with one hunt in it shows the catch for a moment.
        if (GetCountDisplayType(Battle) != CountDisplayType.FindGift)
            UIManager.Instance.StartRoutine(CoHideFindGift(FindGift.SceneObject));
    }

    /// <summary>
    /// Run on UIManager, so the hiding still comes if this screen is disabled in the meantime.
    /// </summary>
    private static IEnumerator CoHideFindGift(SceneObject display)
    {
        yield return new WaitSeconds(CatchSeconds);
        Utility.SetActive(display, false);
    }

    public void RefreshDamageMeter(DamageUpdatedEventArgs damage)
    {
        if (BattleRaidSet?.DamageMeter is UIDamageMeter meter && meter != null)
            meter.RefreshDamageMeter(damage);
    }

    public void RefreshChaserChampions()
    {
        if (ChaserChampions != null)
            ChaserChampions.RefreshThumbnails();
    }

    // The name of what is fought.

    private static string Text(string key) => DataManager.Need<LocalizeData>().GetText(key);

    private void SetStageLabel()
    {
        var battle = Battle;
        // Hidden first, since just a single raid in practice shows it again and the screen may be
        // reopened for another battle.
        Utility.SetActive(PracticeLabelObject, false);
        // A null title hides the label's object, so TitleOf uses null for a battle without a name.
        var title = TitleOf(battle);
        Utility.SetActive(StageLabelObject, title != null);
        if (title != null)
            StageLabel.Text = title;
        if (battle is SingleRaidBattle single)
        {
            ShowPractice(single.IsPractice);
            Utility.SetText(RaidCodeLabel, single.SecretCode ?? "");
        }
        else if (battle is MultiRaidBattle multi)
        {
            Utility.SetText(RaidCodeLabel, multi.SecretCode ?? "");
        }
    }

    private void ShowPractice(bool isPractice)
    {
        Utility.SetActive(PracticeLabelObject, isPractice);
        if (isPractice)
            Utility.SetText(PracticeLabel, Text("UI_RAID_Popup_Simulator_RaidRoomEnter"));
    }

    /// <summary>All chases share their name.</summary>
    internal static string KindOf(WeekDungeonType type) =>
        type is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC ? "Chaser" : $"{type}";

    private static string? TitleOf(Battle battle)
    {
        switch (battle.BattleType)
        {
            case BattleTypes.Adventure or BattleTypes.EventContent or BattleTypes.TutorialAdventure:
                return CampaignTask.ActivatedTask?.StageInfo is CampaignStageInfo stage ? TitleOf(stage) : null;
            case BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC
                or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift:
                if (!DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(battle.StageId, out var week))
                    return null;
                // Blood gives the key WeekDungeon_Title_Blood, while ChaserB gives
                // WeekDungeon_Title_Chaser; the stage's name follows after a hyphen.
                return $"{Text($"WeekDungeon_Title_{KindOf(week.WeekDungeonType)}")}-{UIService.GetWeekDungeonStageName(week)}";
            case BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC:
                return DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(battle.StageId, out var school)
                    ? UIService.GetSchoolDungeonStageName(school) : null;
            case BattleTypes.TimeAttack:
                return GeasOf(battle) is TimeAttackDungeonGeasExcel geas ? DataManager.Need<LocalizeEtcData>().GetName(geas.LocalizeEtcKey)
                    : "";
            case BattleTypes.ScenarioMode or BattleTypes.Arena:
                // An empty name becomes null here, so the label is hidden instead of shown blank.
                return UIPause.TitleOf(battle).Name is { Length: > 0 } place ? place : null;
            // A missing unit fails the when clause and falls to default, which gives null.
            case BattleTypes.Conquest when DataManager.Need<ConquestData>().TryGetUnitExcel(battle.StageId, out var unit):
                return UIPause.ConquestTitle(unit).Kind;
            default:
                return null;
        }
    }

    private static string TitleOf(CampaignStageInfo stage)
    {
        // Builds a text key: a difficulty named Hard gives UIPOPUP_PAUSE_TEXT_HARD, or
        // UIPOPUP_EVENT_PAUSE_TEXT_HARD in an event. The invariant upper case keeps the key the
        // same under cultures such as Turkish, where i has another capital.
        var difficulty = $"{(stage is EventContentStageInfo ? "UIPOPUP_EVENT_PAUSE_TEXT_" : "UIPOPUP_PAUSE_TEXT_")}{stage.StageDifficulty}".ToUpperInvariant();
        // Just the last arm uses that key; a tutorial stage with number 3 gives TR-3.
        return stage.ContentType switch
        {
            ContentType.CampaignSubStage or ContentType.EventContentSubStage => Text("UIPOPUP_PAUSE_TEXT_SUB"),
            ContentType.CampaignTutorialStage => string.Create(CultureInfo.InvariantCulture, $"TR-{stage.TutorialStageNumber}"),
            ContentType.StoryStrategyStage => stage.GetStageName(),
            _ => $"{Text(difficulty)} {stage.GetStageNumber()}",
        };
    }
}
