/*
 * Shows how much of an event's coin the player holds and has earned, and lists places to earn
 * more. Initialize looks up the season, lets ShowTokens fill the labels and ask the server for the
 * earned amount, then shows either the end notice or the grid of shortcuts. Each shortcut is a
 * unit that leads to its own target. The info button opens a popup that repeats the texts of the
 * labels and the icon of tokenId.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>An event without stages of its own: what the player does elsewhere brings its coin, up to a limit.</summary>
public sealed class UIEventLobbyContentController_MiniEvent : UIEventLobbyContentController
{
    [Bind] public ZorvButton rewardInfoButton = null!;
    [Bind] public Sprite[] miniItemIcons = [];
    [Bind] public Label miniPossessionLabel = null!, miniAcquisitionLabel = null!;
    [Bind] public Grid grid = null!;
    [Bind] public UIEventMiniListUnit miniUnit = null!;
    [Bind] public SceneObject eventEnd = null!;

    private long tokenId;

    /// <summary>
    /// The texts are read at the click, so the popup shows what the labels hold then and doesn't
    /// follow a server answer that comes later.
    /// </summary>
    protected override void OnCreate() => rewardInfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_MiniEventState>(popup =>
        popup.SetData(miniPossessionLabel.Text, miniAcquisitionLabel.Text, tokenId)));

    public override void Initialize(long eventContentId)
    {
        var events = DataManager.Need<EventContentData>();
        if (!events.TryGetSeasonInfo(eventContentId, EventContentType.MiniEvent, out var season))
            return;
        if (events.TryGetMiniEventTokenExcel(season.EventContentId, out var token))
            ShowTokens(season, token);
        var isOver = ServerClock.Now > season.CloseTime;
        eventEnd.SetActive(isOver);
        grid.SceneObject.SetActive(!isOver);
        // The units stay in the grid from one opening to the next; without this check each call
        // would add all of them again.
        if (isOver || grid.Transform.ChildCount > 0)
            return;
        foreach (var row in events.MiniEventShortCutExcels)
            Utility.InstanceWithTemplate(miniUnit, grid.Transform).SetData(row);
        grid.Reposition();
    }

    private void ShowTokens(EventContentSeasonInfo season, EventContentMiniEventTokenExcel token)
    {
        tokenId = token.ItemUniqueId;
        foreach (var icon in miniItemIcons)
            UIService.SetItemSprite(icon, tokenId);
        miniPossessionLabel.Text = ZorvAccount.Instance.ItemInventory.GetCountSum(tokenId).ToString(CultureInfo.InvariantCulture);
        var most = token.MaximumAmount;
        // Stands until the answer comes, and stays where there is no session to ask with.
        ShowEarned(0);
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            NetworkTaskManager.RequestCommon<ResetableContentGetRequest, ResetableContentGetResponse>(new(), answer =>
            {
                // The answer comes later, when this object may be gone. An answer without an entry
                // for this event's coin counts as 0.
                if (this != null)
                    ShowEarned(answer.ResetableContentValueDBs?.Find(value => value.ResetableContentId is { Type: ResetContentType.MiniEventToken } id
                        && id.Mapped == season.EventContentId)?.ContentValue ?? 0);
            });

        // The earned amount is cut at the limit: with a limit of 60, 75 earned reads 60/60.
        void ShowEarned(long earned) =>
            miniAcquisitionLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Min(most, earned)}/{most}");
    }
}

/// <summary>A place where the coin can be earned.</summary>
public sealed class UIEventMiniListUnit : Behaviour
{
    [Bind] public Label[] titles = [];
    [Bind] public ZorvButton enableShortcutButton = null!, disableShortcutButton = null!;

    private EventTargetType shortcutType;

    protected override void OnCreate()
    {
        enableShortcutButton.onClick.Add(() => EventTargets.Enter(shortcutType));
        // Both buttons make the same call, so a target that isn't open is left for
        // EventTargets.Enter to deal with.
        disableShortcutButton.onClick.Add(() => EventTargets.Enter(shortcutType));
    }

    public void SetData(EventContentMiniEventShortCutExcel row)
    {
        shortcutType = row.ShorcutContentType;
        foreach (var title in titles)
            title.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId);
        var isOpen = EventTargets.IsOpen(shortcutType);
        enableShortcutButton.SceneObject.SetActive(isOpen);
        disableShortcutButton.SceneObject.SetActive(!isOpen);
    }
}

public sealed class UIPopup_MiniEventState : UIBase
{
    [Bind] public Sprite[] miniItemIcons = [];
    [Bind] public Label miniPossessionLabel = null!, miniAcquisitionLabel = null!;
    [Bind] public ZorvButton okButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnBack);
    }

    /// <summary>
    /// Takes finished texts and counts nothing itself, so the popup can't differ from the labels it
    /// was opened from.
    /// </summary>
    public void SetData(string possession, string acquisition, long tokenId)
    {
        foreach (var icon in miniItemIcons)
            UIService.SetItemSprite(icon, tokenId);
        miniPossessionLabel.Text = possession;
        miniAcquisitionLabel.Text = acquisition;
    }

    public override void SampleLoading() => SetData("24", "12/60", 8180);
}
