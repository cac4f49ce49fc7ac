/*
 * Draws one place in the lobby and decides what its button does. SetData compares the current and
 * the next season with the slot's own type, stores both answers and fills the labels by them; the
 * button later acts on the stored answers. An open room is shown only in the slot of the current
 * season, with a routine that renews its remaining time each second. The ticket count is also
 * renewed after a sweep.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A place where races are held. One is open, one comes next, the others rest.</summary>
public sealed class UITimeAttack_SeasonSlot : Behaviour
{
    /// <summary>
    /// Set in the scene and not by this code; it is the key by which the slot finds its dungeon and
    /// its seasons.
    /// </summary>
    [Authored] public TimeAttackDungeonType dungeonType;
    [Bind]
    public SceneObject enabledType = null!, disabledType = null!, currentSeasonDisplay = null!, nextSeasonDisplay = null!,
        progress = null!;
    [Bind]
    public Label typeLabel = null!, descriptionLabel = null!, seasonLabel = null!, ticketCountLabel = null!, leftTime = null!,
        enterButtonLabel = null!;
    [Bind] public Picture iconTexture = null!;
    [Bind] public SceneObject[] playCounts = [], lostSigns = [];
    [Bind] public ZorvButton enterButton = null!;

    /// <summary>
    /// As of the last SetData. The button relies on them, so a change of season shows only after a
    /// refresh.
    /// </summary>
    private bool isCurrentSeason, isNextSeason;
    /// <summary>
    /// Default stands for no open room here and keeps the routine from touching the label.
    /// </summary>
    private DateTime openedRoomEnd;

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    private static TimeAttackDungeonData Table => DataManager.Need<TimeAttackDungeonData>();

    protected override void OnCreate()
    {
        enterButton.onClick.Add(OnClickEnter);
        this.Hear<TimeAttackDungeonSweepResponseMessage>(_ => SetTicketCount());
    }

    protected override void OnEnable() => StartRoutine(CoShowLeftTime());

    public void SetData()
    {
        var now = ServerClock.Now;
        // Both seasons are read with the same moment, so a change between the two calls cannot mix
        // them up.
        var (current, next) = (Table.GetCurrentSeasonInfo(now), Table.GetNextSeasonInfo(now));
        isCurrentSeason = IsHere(current);
        isNextSeason = IsHere(next);
        enabledType.SetActive(isCurrentSeason || isNextSeason);
        disabledType.SetActive(!isCurrentSeason && !isNextSeason);
        currentSeasonDisplay.SetActive(isCurrentSeason);
        // Two seasons in a row may be held at the same place. The current one then wins, here, in
        // the dates below and in the button's action.
        nextSeasonDisplay.SetActive(isNextSeason && !isCurrentSeason);
        // A resting place matches neither season, so its date and button labels are not rewritten.
        if ((isCurrentSeason ? current : isNextSeason ? next : null) is TimeAttackDungeonSeasonInfo season)
        {
            seasonLabel.Text = $"{TimeAttackTexts.Date(season.StartDate)} ~ {TimeAttackTexts.Date(season.EndDate)}";
            enterButtonLabel.Text = ScreenLooks.Localize(isNextSeason ? "UI_TimeAttackDungeon_Lobby_SlotInfo"
                : "UI_TimeAttackDungeon_Lobby_SlotEnter");
        }
        ShowPlace();
        // Other slots get null, which hides their progress and clears a room end left from before.
        ShowRoom(isCurrentSeason ? State.GetOpenedRoom() : null);
        SetTicketCount();
    }

    /// <summary>
    /// Seasons name a dungeon and not a type, so the dungeon is looked up first. A season whose
    /// dungeon is unknown counts as not here.
    /// </summary>
    private bool IsHere(TimeAttackDungeonSeasonInfo? season) =>
        season != null && Table.TryGetTimeAttackDungeonExcel(season.DungeonId, out var dungeon)
        && dungeon.TimeAttackDungeonType == dungeonType;

    /// <summary>Resting places are seen too, so that the player knows what there is.</summary>
    private void ShowPlace()
    {
        var dungeon = Table.FindDungeon(dungeonType);
        // A slot whose type has no dungeon in the table is hidden altogether, and its texts are
        // left alone.
        SceneObject.SetActive(!dungeon.IsEmpty);
        if (dungeon.IsEmpty)
            return;
        var texts = DataManager.Need<LocalizeEtcData>();
        typeLabel.Text = texts.GetName(dungeon.LocalizeEtcKey);
        descriptionLabel.Text = texts.GetDescription(dungeon.LocalizeEtcKey);
        UIService.SetUITexture(iconTexture, dungeon.IconPath, "");
    }

    private void ShowRoom(TimeAttackDungeonRoomDB? room)
    {
        progress.SetActive(room != null);
        // Set before the label is written below, and read again by the routine each second.
        openedRoomEnd = room?.EndDate ?? default;
        TimeAttackTexts.ShowBattles(room, playCounts, lostSigns);
        leftTime.Text = TimeAttackTexts.TimeLeft(openedRoomEnd);
    }

    private IEnumerator CoShowLeftTime()
    {
        while (true)
        {
            if (openedRoomEnd != default)
                leftTime.Text = TimeAttackTexts.TimeLeft(openedRoomEnd);
            yield return new WaitSeconds(1);
        }
    }

    private void SetTicketCount() =>
        ticketCountLabel.Text = DataManager.Need<CurrencyData>().GetCurrencyCurrencyOverDayMax(CurrencyTypes.TimeAttackDungeonTicket);

    private void OnClickEnter()
    {
        if (UITimeAttackLobby.IsOver())
            return;
        // SelectType belongs to the lobby above, so the slot has to sit beneath a
        // UITimeAttackLobby. For a coming season only the preview popup opens, and a resting place
        // does nothing.
        if (isCurrentSeason)
            GetComponentInParent<UITimeAttackLobby>()!.SelectType(dungeonType);
        else if (isNextSeason)
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackNextSeason>();
    }
}
