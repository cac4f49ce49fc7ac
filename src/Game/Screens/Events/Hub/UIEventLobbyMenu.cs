/*
 * Fills the lobby's menu with the parts an event offers besides its stages, and opens them.
 * UIEventLobbyMenuController.SetData offers the event's season rows, in display order, to a fixed
 * set of UIEventLobbyMenuItem slots; each slot accepts or refuses its row, and unused slots are
 * hidden. A click travels from the slot's button through its Clicked event to EventWays.Enter. Red
 * dots are set from outside by content type, or read from the account by UpdateReddot.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>All that an event offers besides its stages.</summary>
public sealed class UIEventLobbyMenuController : Behaviour
{
    /// <summary>By the number of entries; more of them keep the width that is there.</summary>
    private static readonly float[] Widths = [0, 580, 380, 280, 256];

    [Bind] public Grid grid = null!;
    [Bind] public ZorvButton storyButton = null!;
    [Bind] public UIEventLobbyMenuItem[] menuItems = [];

    private EventContentSeasonInfo? seasonInfo;
    private float ownWidth;

    protected override void OnCreate()
    {
        // Taken before SetData can change the cell, so that ResetWidth has something to go back
        // to.
        ownWidth = grid.Cell.X;
        storyButton.onClick.Add(OnClickStoryButton);
        foreach (var item in menuItems)
            item.Clicked += static clicked => EventWays.Enter(clicked.SeasonInfo);
    }

    public void SetData(EventContentSeasonInfo seasonInfo)
    {
        this.seasonInfo = seasonInfo;
        storyButton.SceneObject.SetActive(seasonInfo.EventContentType != EventContentType.MiniEvent);
        var events = DataManager.Need<EventContentData>();
        // Counts accepted rows only. A refused row leaves its slot to the next one: if the second
        // of three rows is refused, the third lands in slot 1 and filled ends at 2.
        var filled = 0;
        // Rows without a menu entry sort first with -1, but take no slot, as the item's SetData
        // refuses them.
        foreach (var row in events.SeasonInfos.Where(row => row.EventContentId == seasonInfo.EventContentId)
            .OrderBy(row => events.TryGetLobbyMenuExcel(row, out var look) ? look.DisplayOrder : -1))
            if (filled < menuItems.Length && menuItems[filled].SetData(row))
                filled++;
        for (var i = 0; i < menuItems.Length; i++)
            menuItems[i].SceneObject.SetActive(i < filled);
        // Three entries give a width of 280. None, or five and more, leave the cell as it is,
        // which also keeps the index inside the table.
        if (filled > 0 && filled < Widths.Length)
            grid.Cell = grid.Cell with { X = Widths[filled] };
        // Comes last, after the slots' visibility and the cell width are settled.
        grid.Reposition();
    }

    /// <summary>The template's width: five entries have no room for the wider ones of another event.</summary>
    public void ResetWidth() => grid.Cell = grid.Cell with { X = ownWidth };

    /// <summary>
    /// A type that has no slot in this menu is ignored.
    /// </summary>
    public void SetReddot(EventContentType eventContentType, bool show) =>
        Array.Find(menuItems, item => item.SeasonInfo?.EventContentType == eventContentType)?.SetReddot(show);

    public void UpdateReddot()
    {
        foreach (var item in menuItems)
            item.UpdateReddot();
    }

    private void OnClickStoryButton()
    {
        // Opens the story replay only if some scenario of the event is in the history; otherwise
        // the click does nothing.
        if (seasonInfo is { OriginalEventContentId: var id } && ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDBs(id))
            new ScenarioChapterUIOpener(ScenarioModeReplayTypes.Event, id).OpenUI();
    }
}

public sealed class UIEventLobbyMenuItem : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Sprite iconSprite = null!, reddotSprite = null!;
    [Bind] public Label nameLabel = null!;

    public EventContentSeasonInfo? SeasonInfo { get; private set; }

    public event Action<UIEventLobbyMenuItem>? Clicked;

    /// <summary>
    /// Passes the item itself, so that the listener reads the season it holds at the click.
    /// </summary>
    protected override void OnCreate() => button.onClick.Add(() => Clicked?.Invoke(this));

    /// <summary>False for what has no place in the menu, or nothing to offer yet.</summary>
    public bool SetData(EventContentSeasonInfo seasonInfo)
    {
        // Cleared first, so a refused slot holds no season and UpdateReddot skips it.
        SeasonInfo = null;
        // Refused are rows without a menu entry, and a meetup as long as none of its scenarios is
        // in the history.
        if (!DataManager.Need<EventContentData>().TryGetLobbyMenuExcel(seasonInfo, out var look)
            || seasonInfo.EventContentType == EventContentType.EventMeetup
            && !ZorvAccount.Instance.ScenarioHistory.AnyEventMeetupGroupHistoryDB(seasonInfo.OriginalEventContentId))
            return false;
        SeasonInfo = seasonInfo;
        UIService.SetUISprite(iconSprite, Own(look.IconSpriteName));
        iconSprite.Transform.LocalPosition = new(look.IconOffsetX, look.IconOffsetY, 0);
        nameLabel.Text = ScreenLooks.Localize(Own(look.ButtonText));
        UIService.SetUISprite(reddotSprite, look.ReddotSpriteName);
        // Turned off first, because UpdateReddot decides for three content types only; the others
        // would keep the dot of the slot's former row.
        SetReddot(false);
        UpdateReddot();
        return true;

        // Places and fortunes look different in each event.
        string Own(string name) => seasonInfo.EventContentType is EventContentType.FortuneGachaShop or EventContentType.EventLocation
            ? string.Format(CultureInfo.InvariantCulture, name, seasonInfo.OriginalEventContentId) : name;
    }

    public void SetReddot(bool show) => reddotSprite.SceneObject.SetActive(show);

    public void UpdateReddot()
    {
        if (SeasonInfo is not { EventContentId: var id } season)
            return;
        var account = ZorvAccount.Instance;
        switch (season.EventContentType)
        {
            case EventContentType.DiceRace:
                SetReddot(account.EventContentDiceRaceObject.DiceRaceLapRewardRedDot(id, out _, out _));
                break;
            case EventContentType.Recollection:
                SetReddot(account.ScenarioHistory.ShowEventContentRecollectionReddot(id));
                break;
            case EventContentType.Mission:
                SetReddot(account.EventContentMission.ShowRedDotByCategory(id, MissionCategory.All, false));
                break;
        }
    }
}
