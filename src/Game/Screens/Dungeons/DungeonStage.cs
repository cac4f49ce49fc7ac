/*
 * Gives the dungeon screens one view of a stage, whether it comes from the week dungeons or the
 * school dungeons. Of and Find turn a table row into a record with its fixed texts and numbers;
 * everything that depends on the player's progress is asked from the matching task at each read.
 * Members branch on IsWeekDungeon and use the Id to find the row or history again. RequestEnter
 * sends the player into battle, and LeaveClosedDay leads back from a stage that has closed.
 * DungeonNews holds the messages that the dungeon screens share.
 */
namespace Zorv.Screens;

/// <summary>What both kinds of dungeons tell of a stage.</summary>
public sealed record DungeonStage(ContentType Content, long Id, string Number, string Name, StageTopography Topography, long Level,
    EchelonType Team)
{
    private static WeekDungeonTask WeekTask => TaskManager.Instance.GetOrAddTask<WeekDungeonTask>();

    private static SchoolDungeonTask SchoolTask => TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>();

    private static WeekDungeonData Week => DataManager.Need<WeekDungeonData>();

    private static SchoolDungeonData School => DataManager.Need<SchoolDungeonData>();

    /// <summary>
    /// The one switch between the two sources: whatever isn't a week dungeon is treated as a school
    /// dungeon. A third kind of content would need its own branch in each member that reads this.
    /// </summary>
    public bool IsWeekDungeon => Content == ContentType.WeekDungeon;

    /// <summary>The stage before it is won. A daily one may still be closed today.</summary>
    public bool IsReached => IsWeekDungeon ? WeekTask.IsReached(Id) : SchoolTask.IsReached(Id);

    /// <summary>
    /// Worked out at each read and not stored, so the answer can change while the same record is on
    /// screen. Callers ask again at the moment of a click.
    /// </summary>
    public bool IsOpen => IsWeekDungeon ? WeekTask.IsStageOpen(Id) : SchoolTask.IsStageOpen(Id);

    public static DungeonStage Of(WeekDungeonExcel row) =>
        new(ContentType.WeekDungeon, row.StageId, UIService.GetWeekDungeonStageDifficultyNumber(row),
            UIService.GetWeekDungeonStageName(row), row.StageTopography, row.RecommandLevel,
            WeekDungeonData.GetEchelonTypeForWeekDungeonType(row.WeekDungeonType));

    public static DungeonStage Of(SchoolDungeonStageExcel row) =>
        new(ContentType.SchoolDungeon, row.StageId, UIService.GetSchoolDungeonStageDifficultyNumber(row),
            UIService.GetSchoolDungeonStageName(row), row.StageTopography, row.RecommandLevel,
            SchoolDungeonData.GetEchelonTypeForSchoolDungeonStage(row));

    /// <summary>
    /// Ids are looked up only in the table of the given kind. An id without a row gives null.
    /// </summary>
    public static DungeonStage? Find(bool isWeekDungeon, long id)
    {
        if (isWeekDungeon)
            return Week.TryGetDungeonExcel(id, out var week) ? Of(week) : null;
        return School.TryGetDungeonExcel(id, out var school) ? Of(school) : null;
    }

    /// <summary>The one that must be won first; null for the first of all.</summary>
    public DungeonStage? Before
    {
        // Goes through the tables twice: first to this stage's own row for PrevStageId, then to
        // the row with that id. If either is missing, the result is null.
        get
        {
            if (IsWeekDungeon)
                return Week.TryGetDungeonExcel(Id, out var week) ? Find(true, week.PrevStageId) : null;
            return School.TryGetDungeonExcel(Id, out var school) ? Find(false, school.PrevStageId) : null;
        }
    }

    public List<ParcelInfo> Costs
    {
        get
        {
            List<ParcelInfo>? costs;
            if (IsWeekDungeon)
                Week.TryGetEnterCost(Id, out costs);
            else
                School.TryGetEnterCost(Id, out costs);
            // A failed lookup may leave null in costs; callers get an empty list instead.
            return costs ?? [];
        }
    }

    /// <summary>What can still be won there: rewards that are given once are left out afterwards.</summary>
    public List<(ParcelInfo Parcel, RewardTag Tag)> Rewards
    {
        get
        {
            // Joins the displayed rewards with the displayed ground module rewards, whose groups
            // are flattened into one list. Either source may be null and then adds nothing. Each
            // gets the Default tag, and the player's history plays no part.
            if (IsWeekDungeon)
                return [.. (Week.FindDungeonRewards(Id, displayedOnly: true).Rewards ?? [])
                    .Concat((Week.FindGroundModuleRewards(Id, true) ?? []).Values.SelectMany(static gifts => gifts))
                    .Select(static parcel => (parcel, RewardTag.Default))];
            var history = SchoolTask.FindHistory(Id);
            if (!School.TryGetDungeonExcel(Id, out var row) || !School.TryGetDisplayedRewardParcels(row.StageRewardId, out var rewards))
                return [];
            // Without a history both one-time rewards stay. After a first win that missed a star,
            // FirstClear goes and ThreeStar stays; once all star goals are achieved, ThreeStar
            // goes too. Rewards with other tags are kept.
            return rewards.FindAll(reward => reward.Tag switch
            {
                RewardTag.FirstClear => history is not { IsClearedEver: true },
                RewardTag.ThreeStar => history == null || !SchoolDungeonService.IsAllStarGoalAchieved(history),
                _ => true,
            });
        }
    }

    /// <summary>
    /// The goals come from the stage's row, what was achieved from the player's history. If no row
    /// is found, the displays stay as they were.
    /// </summary>
    public void ShowGoals(IReadOnlyList<CampaignMissionDisplay> displays)
    {
        if (IsWeekDungeon && Week.TryGetDungeonExcel(Id, out var week))
            UIService.SetWeekDungeonMissions(displays, week, WeekTask.FindHistory(Id));
        else if (School.TryGetDungeonExcel(Id, out var school))
            UIService.SetSchoolDungeonMissions(displays, school, SchoolTask.FindHistory(Id));
    }

    public void ShowClear(StageClearIconPlayer icon)
    {
        if (IsWeekDungeon)
            icon.Initialize(WeekTask.FindHistory(Id));
        else
            icon.Initialize(SchoolTask.FindHistory(Id));
    }

    public void PrepareSweep(StageSweep sweep)
    {
        if (IsWeekDungeon)
            sweep.Initialize(Id, WeekTask.FindHistory(Id));
        else
            sweep.Initialize(Id, SchoolTask.FindHistory(Id));
    }

    /// <summary>
    /// Hands over the table row, which the popup accepts for both kinds. Without a row no popup
    /// opens.
    /// </summary>
    public void ShowEnemies()
    {
        if (IsWeekDungeon && Week.TryGetDungeonExcel(Id, out var week))
            UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(week));
        else if (School.TryGetDungeonExcel(Id, out var school))
            UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(school));
    }

    /// <summary>The dungeon has closed with the game's day while the player looked at it.</summary>
    public void LeaveClosedDay()
    {
        var isWeek = IsWeekDungeon;
        DungeonNews.TellDayChanged(() =>
        {
            if (isWeek)
                Leave<UIWeekDungeonStageSelect>();
            else
                Leave<UISchoolDungeonStageSelect>();
        });

        static void Leave<T>() where T : UIBase
        {
            // The action runs later, from the message, so the list may no longer be open. Only an
            // open one is told to go back.
            if (UIManager.Instance.IsOpened<T>())
                UIManager.Instance.Get<T>()!.OnBack();
        }
    }

    public void RequestEnter(int echelon)
    {
        var (isWeek, id) = (IsWeekDungeon, Id);
        // The setup is passed as a function, for BattleEntry to call. When it says no, nothing is
        // sent and the player stays where they are.
        if (!BattleEntry.CanBegin(() => isWeek ? WeekDungeonTask.SetUp(id, echelon) : SchoolDungeonTask.SetUp(id, echelon)))
            return;
        if (IsWeekDungeon)
        {
            NetworkTaskManager.Send(new WeekDungeonEnterBattleNetworkTask { SelectedStageId = Id, SelectedEchelon = echelon });
            return;
        }
        NetworkTaskManager.Send(new SchoolDungeonEnterBattleNetworkTask { SelectedStageId = Id, SelectedEchelon = echelon });
    }
}

/// <summary>Said on every screen of the dungeons.</summary>
internal static class DungeonNews
{
    /// <summary>While an event gives more there.</summary>
    public static void Show(SceneObject? mark, Label? words, EventTargetType target)
    {
        // Null means that no event raises the rewards for this target: the mark is hidden and the
        // words keep their old text. A screen without the mark or the label may pass null for it.
        var increase = ZorvAccount.Instance.EventInfo.GetActivatedEventRewardIncrease(target);
        Utility.SetActive(mark, increase != null);
        // The raw multiplier is divided by 10000 for display, so 20000 is told as 2, followed by
        // the time that is left.
        if (increase != null)
            words?.Text = ScreenLooks.Localize("UI_RewardEvent_Dungeon_Detail", increase.Multiplier.RawValue / 10000,
                UIService.GetRemainTimeMessage(increase.EndDate));
    }

    /// <summary>What was open on the screen has closed with the game's day.</summary>
    public static void TellDayChanged(Action back) => UIManager.Instance.OpenMessagePopup("Alert_Date_Change", [], back);
}
