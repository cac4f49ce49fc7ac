/*
 * Fills the detail side of the lobby with the current season's place, dates, tickets and a list of
 * difficulties. The lobby calls SetData on each refresh; it reads the season afresh and passes
 * each difficulty to a reused list item. Ticket numbers also follow currency messages between
 * refreshes. An item keeps the ids it was given, and both its buttons open the same enter popup
 * with them.
 */
namespace Zorv.Screens;

/// <summary>The open season: where it takes place, until when, and its difficulties.</summary>
public sealed class UITimeAttackLobby_Detail : Behaviour
{
    [Bind] public Label typeLabel = null!, seasonStart = null!, seasonEnd = null!, ticketLabel = null!;
    [Bind] public Sprite ticketIcon = null!;
    [Bind] public Picture iconTexture = null!;
    [Bind] public Grid difficultyGrid = null!;
    [Bind] public ScrollView difficuiltyScroll = null!;
    [Bind] public UITimeAttack_DifficultyListItem difficultyPref = null!;

    /// <summary>
    /// Grows to the longest list shown so far; items beyond the present count are hidden, not
    /// destroyed.
    /// </summary>
    private readonly List<UITimeAttack_DifficultyListItem> units = [];

    private static TimeAttackDungeonData Table => DataManager.Need<TimeAttackDungeonData>();

    protected override void OnCreate() => this.Hear<CurrencyUpdateMessage>(_ => SetTicket());

    public void SetData()
    {
        var season = Table.GetCurrentSeasonInfo(ServerClock.Now);
        // With a season the label is emptied first and named below, so a season whose dungeon is
        // not in the table shows no name instead of the previous one. Only a missing season shows
        // the closed text.
        typeLabel.Text = season == null ? ScreenLooks.Localize("UI_TimeAttack_Closed") : "";
        seasonStart.Text = season == null ? "" : TimeAttackTexts.Date(season.StartDate);
        seasonEnd.Text = season == null ? "" : "~ " + TimeAttackTexts.Date(season.EndDate);
        if (season != null && Table.TryGetTimeAttackDungeonExcel(season.DungeonId, out var dungeon))
        {
            typeLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(dungeon.LocalizeEtcKey);
            UIService.SetUITexture(iconTexture, dungeon.IconPath, "");
        }
        SetList(season);
        SetTicket();
    }

    private void SetList(TimeAttackDungeonSeasonInfo? season)
    {
        // No season gives an empty list, which hides every item. Ids without geas info are left
        // out, so the list can be shorter than DifficultyGeasIds.
        var difficulties = (season?.DifficultyGeasIds ?? []).Select(Table.GetTimeAttackDungeonGeasInfo).OfType<TimeAttackDungeonGeasInfo>()
            .ToList();
        while (units.Count < difficulties.Count)
            units.Add(Utility.InstanceWithTemplate(difficultyPref, difficultyGrid.Transform));
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < difficulties.Count);
            // The season cannot be null here, because without one there are no difficulties and
            // the index test fails.
            if (i < difficulties.Count)
                units[i].SetData(season!.DungeonId, difficulties[i], ZorvAccount.Instance.TimeAttackObject.AnyPlayableRoom);
        }
        // Placed after the loop, so that the grid arranges the items as they are now shown or
        // hidden, and the scroll starts over on the finished layout.
        difficultyGrid.Reposition();
        difficuiltyScroll.ResetPosition();
    }

    private void SetTicket()
    {
        UIService.SetCurrencySprite(ticketIcon, CurrencyTypes.TimeAttackDungeonTicket);
        ticketLabel.Text = DataManager.Need<CurrencyData>().GetCurrencyCurrencyOverDayMax(CurrencyTypes.TimeAttackDungeonTicket);
    }
}

/// <summary>One difficulty of the season and what makes it harder. It can always be looked at, and entered while a room is open.</summary>
public sealed class UITimeAttack_DifficultyListItem : Behaviour
{
    [Bind] public Label difficultyNumberLabel = null!, difficultyNameLabel = null!, levelLabel = null!, pointLabel = null!;
    [Bind] public Picture[] geasIcons = [];
    [Bind] public ZorvButton infoButton = null!, enterButton = null!;

    private long dungeonId, geasId;

    /// <summary>
    /// The listeners are added once on creation and read the stored ids when touched, so SetData
    /// can be called again without adding more.
    /// </summary>
    protected override void OnCreate()
    {
        infoButton.onClick.Add(OpenEnterPopup);
        enterButton.onClick.Add(OpenEnterPopup);
    }

    public void SetData(long dungeon, TimeAttackDungeonGeasInfo geas, bool isPlaying)
    {
        dungeonId = dungeon;
        geasId = geas.Id;
        // Two digits at least: difficulty 3 reads 03 and 12 stays 12.
        difficultyNumberLabel.Text = $"{geas.Difficulty:D2}";
        difficultyNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(geas.LocalizeEtcKey);
        levelLabel.Text = UIService.GetParcelLevelText(geas.RecommandLevel);
        // The sum of the fixed points for a clear and the points weighted by time. 100000 and
        // 31000 would show as 131000.
        pointLabel.Text = ScreenLooks.Localize("UI_TimeAttack_Points",
            TimeAttackTexts.Points(geas.ClearDefaultPoint + geas.ClearTimeWeightPoint));
        for (var i = 0; i < geasIcons.Length; i++)
        {
            // The number of icons is set by the scene, so signs beyond it are not shown and icons
            // without a sign are hidden.
            geasIcons[i].SceneObject.SetActive(i < geas.UIInfos.Count);
            if (i < geas.UIInfos.Count)
                UIService.SetUITexture(geasIcons[i], geas.UIInfos[i].IconPath, "");
        }
        // Just one of the two buttons is visible, depending on whether the player has a playable
        // room.
        enterButton.SceneObject.SetActive(isPlaying);
        infoButton.SceneObject.SetActive(!isPlaying);
    }

    private void OpenEnterPopup()
    {
        // SetData of the popup takes the geas id before the dungeon id. Both are long, so the
        // compiler would not notice a swap.
        if (!UITimeAttackLobby.IsOver())
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackEnter>(popup => popup.SetData(geasId, dungeonId));
    }
}
