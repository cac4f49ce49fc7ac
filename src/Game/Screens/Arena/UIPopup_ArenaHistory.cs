/*
 * Lists past arena fights page by page and opens a summary for the one that is tapped. The popup
 * decides during loading whether to keep the rows it has or start afresh; the controller fetches
 * pages, both then and when the list is scrolled to its end. After loading, OnOpened looks at the
 * row count and the controller's WasRefused to choose between showing the list, closing with a
 * message and closing silently.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The player's last fights, attacks and defences, the newest first.</summary>
public sealed class UIPopup_ArenaHistory : UIBase
{
    [Bind] public UIArenaHistoryController controller = null!;

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Rows that are already there are kept until a new request is allowed. An empty list asks
        // regardless of that limit.
        if (controller.Count > 0 && !Arena.CanRequestHistory())
            yield break;
        Arena.SetLastHistoryRequestTime();
        controller.ClearItems();
        yield return controller.CoRequestHistoryList();
    }

    /// <summary>A refused question has told its own reason.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (controller.Count > 0)
            return;
        // Opening with no rows closes the popup at once. The message about having no history is
        // shown only if a page did arrive and was empty.
        UIManager.Instance.Close<UIPopup_ArenaHistory>();
        if (!controller.WasRefused)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("ArenaNoHistory", null));
    }

    public override void Sample()
    {
        ArenaSamples.Fill();
        controller.ClearItems();
        controller.AddItems(ArenaSamples.History());
        Arena.SetLastHistoryRequestTime();
    }
}

public sealed class UIArenaHistoryController : ScrollViewController<ArenaDamageReportDB>
{
    /// <summary>
    /// Tells a missing answer from an empty one: true if the last request brought no page, false if
    /// it brought a page without fights.
    /// </summary>
    public bool WasRefused { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        OnLastElementReached += () => StartRoutine(CoRequestHistoryList());
    }

    /// <summary>Ten more, older than the last one.</summary>
    public IEnumerator CoRequestHistoryList()
    {
        ArenaHistoryResponse? page = null;
        // The listener is attached only around the request: before it, so that the reply can't be
        // missed, and off again afterwards, so that later replies don't reach this finished call.
        // Take hands the page over through the captured variable.
        MessagingSystem.Instance.AttachListener<ArenaHistoryResponseMessage>(Take);
        // The last row's end time is where the next page starts. With an empty list there is no
        // last row, and the search starts from the present time.
        var task = new ArenaHistoryNetworkTask
        {
            Req = new() { Count = ArenaDBService.RankListCountPerRequest, SearchStartDate = Item(Count - 1)?.BattleEndTime ?? ServerClock.Now },
        };
        yield return NetworkTaskManager.Request(task);
        MessagingSystem.Instance.DetachListener<ArenaHistoryResponseMessage>(Take);
        WasRefused = page == null;
        AddItems(page?.ArenaDamageReportDB);

        bool Take(BaseMessage message)
        {
            page = (message as ArenaHistoryResponseMessage)?.Response;
            return page != null;
        }
    }
}

public sealed class UIArenaHistoryElement : ScrollViewElement<ArenaDamageReportDB>
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public ZorvButton summaryButton = null!;
    [Bind] public SceneObject winImage = null!, loseImage = null!, attackerObject = null!, defenderObject = null!;
    [Bind] public Label nameLabel = null!, levelLabel = null!, timeSpanLabel = null!;

    private ArenaDamageReportDB? arenaDamageReportDB;

    protected override void OnCreate()
    {
        base.OnCreate();
        summaryButton.onClick.Add(() =>
        {
            // The report is read from the field at the time of the click, so a row that SetData
            // has filled anew opens the fight it shows now.
            if (arenaDamageReportDB is ArenaDamageReportDB report)
                UIManager.Instance.OpenAsync<UIPopup_ArenaSummary>(popup => popup.Initialize(report));
        });
    }

    public override void SetData(ArenaDamageReportDB report)
    {
        arenaDamageReportDB = report;
        // Result and role are worked out from this account's side: the same report shows a win to
        // one player and a loss to the other.
        var me = ZorvAccount.Instance.AccountInfo.AccountServerId;
        winImage.SetActive(report.IsWinner(me));
        loseImage.SetActive(!report.IsWinner(me));
        attackerObject.SetActive(report.IsAttacker(me));
        defenderObject.SetActive(!report.IsAttacker(me));
        if (report.OpponentArenaUserDB(me) is ArenaUserDB opponent)
        {
            ArenaTexts.ShowPortrait(characterCard, opponent.RepresentCharacterUniqueId);
            nameLabel.Text = opponent.UserName ?? "";
            levelLabel.Text = ArenaTexts.Number(opponent.Level);
        }
        var ago = ServerClock.Now - report.BattleEndTime;
        // The largest whole unit wins and the rest is cut off: 26 hours read as 1 day, 23 hours 59
        // minutes as 23 hours, 40 seconds as 0 minutes.
        timeSpanLabel.Text = (int)ago.TotalDays >= 1 ? ScreenLooks.Localize("Arena_History_TimeSpan_Days", (int)ago.TotalDays)
            : (int)ago.TotalHours >= 1 ? ScreenLooks.Localize("Arena_History_TimeSpan_Hours", (int)ago.TotalHours)
            : ScreenLooks.Localize("Arena_History_TimeSpan_Minutes", (int)ago.TotalMinutes);
    }
}
