/*
 * Opens the screens for campaign stages, week and school dungeons, conquest, event shops and the
 * dice race. The openers for a single stage register the wanted parcel first; if their select
 * screen is already open they steer that one, otherwise they open it with the stage's data. The
 * openers that take an event id look up its season for one content type and open nothing without
 * it.
 */
namespace Zorv.Ui;

public sealed class CampaignStageUIOpener(long stageId, ParcelKeyPair targetParcel, long targetCount, RewardTag rewardTag)
    : UIOpenerBase(stageId, targetParcel, targetCount)
{
    public RewardTag MyRewardTag { get; } = rewardTag;

    public override void OpenUI()
    {
        RegisterTargetParcel();
        // An unknown stage opens nothing, but its target parcel has been registered by then.
        if (DataManager.Need<CampaignData>().GetStageInfo(UniqueId) is not CampaignStageInfo stage)
            return;
        // An open screen has to move from where it stands, so it runs the shortcut as its own
        // routine; a new one takes it while being set up.
        if (UIManager.Instance.IsOpened<UIStageSelect>() && UIManager.Instance.Get<UIStageSelect>() is UIStageSelect open)
            open.StartRoutine(open.CoOpenShortcut(stage));
        else
            UIManager.Instance.OpenAsync<UIStageSelect>(screen => screen.ApplyShortcut(stage));
    }
}

public sealed class WeekDungeonCategoryUIOpener(ContentType type) : UIOpenerBase(0)
{
    public ContentType Type { get; } = type;

    public override void OpenUI() => UIManager.Instance.StartRoutine(UIWork.co_EnterUIWeekDungeonLobby(Type));
}

public sealed class WeekDungeonTypeUIOpener(WeekDungeonType weekDungeonType) : UIOpenerBase(0)
{
    public WeekDungeonType Type { get; } = weekDungeonType;

    /// <summary>
    /// Doubles as the test for being open: with types 1 and 3 open now, asking for 3 gives a list
    /// of just 3, and asking for 2 gives an empty one.
    /// </summary>
    internal static List<WeekDungeonType> OpenNow(WeekDungeonType type) =>
        [.. DataManager.Need<WeekDungeonData>().GetOpenWeekDungeonTypes(Now).Where(open => open == type).Order()];

    public override void OpenUI()
    {
        var types = OpenNow(Type);
        // A type that is closed now leaves the player where they are, without a message.
        if (types.Count == 0)
            return;
        // There is no stage to go to, hence no callback; WeekDungeonStageUIOpener passes its
        // shortcut there.
        if (UIManager.Instance.GetOpened<UIWeekDungeonStageSelect>() is UIWeekDungeonStageSelect screen)
            screen.ChangeWeekDungeonType(types, null);
        else
            UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData(types));
    }
}

public sealed class WeekDungeonStageUIOpener(long weekDungeonId, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(weekDungeonId, targetParcel, targetCount)
{
    public override void OpenUI()
    {
        RegisterTargetParcel();
        // A new screen takes the dungeon's id itself. An open one may show another type, so the
        // row is looked up for its type, and the shortcut is handed over as a callback to follow
        // the change. Without a row the open screen stays as it is.
        if (UIManager.Instance.GetOpened<UIWeekDungeonStageSelect>() is not UIWeekDungeonStageSelect open)
            UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData(UniqueId),
                screen => screen.ApplyShortcut(UniqueId));
        else if (DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(UniqueId, out var row))
            open.ChangeWeekDungeonType(WeekDungeonTypeUIOpener.OpenNow(row.WeekDungeonType), () => open.ApplyShortcut(UniqueId));
    }
}

public sealed class SchoolDungeonStageUIOpener(long stageId, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(stageId, targetParcel, targetCount)
{
    public override void OpenUI()
    {
        RegisterTargetParcel();
        if (UIManager.Instance.GetOpened<UISchoolDungeonStageSelect>() is not UISchoolDungeonStageSelect open)
        {
            UIManager.Instance.OpenAsync<UISchoolDungeonStageSelect>(screen => screen.SetData(UniqueId),
                screen => screen.ApplyShortcut(UniqueId));
            return;
        }
        // The open screen may show another school's stages, so its data is replaced before the
        // shortcut looks for this one.
        open.SetData(UniqueId);
        open.ApplyShortcut(UniqueId);
    }
}

/// <summary>
/// Goes to a school's dungeon as a whole, so the screen gets the type and no shortcut follows.
/// </summary>
public sealed class SchoolDungeonUIOpener(SchoolDungeonType type) : UIOpenerBase(0)
{
    public SchoolDungeonType Type { get; } = type;

    public override void OpenUI() =>
        UIManager.Instance.OpenAsync<UISchoolDungeonStageSelect>(beforeLoading: screen => screen.SetData(Type));
}

public sealed class ConquestUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI()
    {
        // Conquest hangs on the event's Stage season, so an id that only has seasons of other
        // types opens nothing.
        if (!DataManager.Need<EventContentData>().TryGetSeasonInfo(UniqueId, EventContentType.Stage, out var season))
            return;
        // The closing moment itself already counts as closed.
        if (Now >= season.CloseTime)
        {
            ShowMessage("POPUP_TEXT_CONQUESTSEASON_NOTOPENDYET");
            return;
        }
        UIManager.Instance.OpenAsync<UIConquest>(beforeLoading: screen => screen.Initialize(season));
    }
}

/// <summary>
/// Goes by event id alone and leaves the category to the screen, whereas ShopUIOpener searches for
/// the event and selects a category.
/// </summary>
public sealed class EventShopUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI()
    {
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(UniqueId, EventContentType.Shop, out var season))
            UIManager.Instance.OpenAsync<UIEventShop>(beforeLoading: screen => screen.SetData(season));
    }
}

public sealed class DiceRaceUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI()
    {
        // Id and content type together name the season, so the id of an event without a dice race
        // does nothing here.
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(UniqueId, EventContentType.DiceRace, out var season))
            UIManager.Instance.OpenAsync<UISportsDiceRace>(beforeLoading: screen => screen.SetData(season));
    }
}
