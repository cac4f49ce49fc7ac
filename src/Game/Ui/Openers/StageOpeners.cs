namespace Zorv.Ui;

public sealed class CampaignStageUIOpener(long stageId, ParcelKeyPair targetParcel, long targetCount, RewardTag rewardTag)
    : UIOpenerBase(stageId, targetParcel, targetCount)
{
    public RewardTag MyRewardTag { get; } = rewardTag;

    public override void OpenUI()
    {
        RegisterTargetParcel();
        if (DataManager.Need<CampaignData>().GetStageInfo(UniqueId) is not CampaignStageInfo stage)
            return;
        if (UIManager.Instance.IsOpened<UIStageSelect>() && UIManager.Instance.Get<UIStageSelect>() is UIStageSelect open)
            open.StartRoutine(open.CoOpenShortcut(stage));
        else
            Open<UIStageSelect>(screen => screen.ApplyShortcut(stage));
    }
}

public sealed class WeekDungeonCategoryUIOpener(ContentType type) : UIOpenerBase(0)
{
    public ContentType Type { get; } = type;

    public override void OpenUI() => Open(nameof(UIWeekDungeonLobby), screen => screen.Initialize(Type));
}

public sealed class WeekDungeonTypeUIOpener(WeekDungeonType weekDungeonType) : UIOpenerBase(0)
{
    private const string Target = nameof(UIWeekDungeonStageSelect);

    public WeekDungeonType Type { get; } = weekDungeonType;

    internal static List<WeekDungeonType> OpenNow(WeekDungeonType type) =>
        [.. DataManager.Need<WeekDungeonData>().GetOpenWeekDungeonTypes(Now).Where(open => open == type).Order()];

    public override void OpenUI()
    {
        var types = OpenNow(Type);
        if (types.Count == 0)
            return;
        if (IsOpen(Target))
            OpenScreen(Target).ChangeWeekDungeonType(types, (Action?)null);
        else
            Open(Target, screen => screen.SetData(types));
    }
}

public sealed class WeekDungeonStageUIOpener(long weekDungeonId, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(weekDungeonId, targetParcel, targetCount)
{
    private const string Target = nameof(UIWeekDungeonStageSelect);

    public override void OpenUI()
    {
        RegisterTargetParcel();
        if (!IsOpen(Target))
        {
            Open(Target, screen => screen.SetData(UniqueId), screen => screen.ApplyShortcut(UniqueId));
            return;
        }
        if (!DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(UniqueId, out var row))
            return;
        var screen = OpenScreen(Target);
        screen.ChangeWeekDungeonType(WeekDungeonTypeUIOpener.OpenNow(row.WeekDungeonType), (Action)(() => screen.ApplyShortcut(UniqueId)));
    }
}

public sealed class SchoolDungeonStageUIOpener(long stageId, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(stageId, targetParcel, targetCount)
{
    private const string Target = nameof(UISchoolDungeonStageSelect);

    public override void OpenUI()
    {
        RegisterTargetParcel();
        if (!IsOpen(Target))
        {
            Open(Target, screen => screen.SetData(UniqueId), screen => screen.ApplyShortcut(UniqueId));
            return;
        }
        var screen = OpenScreen(Target);
        screen.SetData(UniqueId);
        screen.ApplyShortcut(UniqueId);
    }
}

public sealed class SchoolDungeonUIOpener(SchoolDungeonType type) : UIOpenerBase(0)
{
    public SchoolDungeonType Type { get; } = type;

    public override void OpenUI() => SetUpAndOpen(nameof(UISchoolDungeonStageSelect), screen => screen.SetData(Type));
}

public sealed class ConquestUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI()
    {
        if (!DataManager.Need<EventContentData>().TryGetSeasonInfo(UniqueId, EventContentType.Stage, out var season))
            return;
        if (Now >= season.CloseTime)
        {
            ShowMessage("POPUP_TEXT_CONQUESTSEASON_NOTOPENDYET");
            return;
        }
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        SetUpAndOpen("UIConquest", screen => screen.Initialize(season));
    }
}

public sealed class DiceRaceUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI()
    {
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(UniqueId, EventContentType.DiceRace, out var season))
            SetUpAndOpen("UISportsDiceRace", screen => screen.SetData(season));
    }
}
