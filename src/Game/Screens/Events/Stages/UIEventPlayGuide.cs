/*
 * Shows a guide whose pages come from the minigame, conquest or general event tables, depending on
 * the content type. Open checks that there are pages and has SetData copy them before loading
 * starts. Co_Loading then holds the screen back until every picture request has been answered, and
 * OnOpened shows the first page. Closing empties the pages and pictures and stores a mark in the
 * local settings, which IsNew looks up under the same key.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Explains page by page how something of an event is played. The local settings remember that the player has seen it.</summary>
public sealed class UIEventPlayGuide : UIBase
{
    [Bind] public ZorvButton closeButton = null!, prevPageButton = null!, nextPageButton = null!;
    [Bind(Optional = true)] public SpineChatDialogContainer? spine;
    [Bind] public Label guideTitleLabel = null!, pageNumberLabel = null!, guideTextLabel = null!;
    [Bind] public Picture guideImageTexture = null!;

    private readonly List<EventContentPlayGuideInfo> playGuideExcelList = [];
    /// <summary>
    /// Keyed by page id. A key with a null picture means the request was answered without one, so a
    /// missing key alone tells SetPage to load.
    /// </summary>
    private readonly Dictionary<long, Texture?> guideImageDict = [];
    private int currPageIndex;
    private long targetEventContentId;
    private EventContentType eventContentType;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Add(() => UIManager.Instance.Close(this));
        prevPageButton.onClick.Add(() => SetPage(currPageIndex - 1));
        nextPageButton.onClick.Add(() => SetPage(currPageIndex + 1));
    }

    /// <summary>
    /// Whether the player has yet to see this guide; a lobby then opens it by itself. Without settings nothing would remember it.
    /// </summary>
    public static bool IsNew(long eventContentId, EventContentType contentType) => GameConfig.Instance.IsLoaded
        && !GameConfig.Instance.TryGetValue(SeenKey(eventContentId, contentType), out bool _);

    /// <summary>
    /// IsNew reads this key and OnClosed writes it, so a changed spelling would make seen guides
    /// new again. The rhythm game in event 12 gives "MiniGamePlayGuideCheck_12"; types without a
    /// case of their own share one key per event.
    /// </summary>
    private static string SeenKey(long eventContentId, EventContentType contentType) => string.Create(CultureInfo.InvariantCulture,
        $"{contentType switch
        {
            EventContentType.MiniGameRhythm => "MiniGame",
            EventContentType.MiniGameShooting => "MiniGameShooting",
            EventContentType.Conquest => "Conquest",
            _ => "EventContent",
        }}PlayGuideCheck_{eventContentId}");

    /// <summary>Where there is nothing to read, nothing opens.</summary>
    public static void Open(long eventContentId, EventContentType contentType)
    {
        if (PagesOf(eventContentId, contentType) is { Count: > 0 })
            UIManager.Instance.OpenAsync<UIEventPlayGuide>(beforeLoading: guide => guide.SetData(eventContentId, contentType));
    }

    private static List<EventContentPlayGuideInfo>? PagesOf(long eventContentId, EventContentType contentType)
    {
        List<EventContentPlayGuideInfo>? pages = null;
        // The switch runs for its out argument and the result is thrown away. Callers test the
        // list for null and for emptiness instead.
        _ = contentType switch
        {
            EventContentType.MiniGameRhythm or EventContentType.MiniGameShooting =>
                DataManager.Need<MiniGameData>().TryGetPlayGuide(eventContentId, out pages),
            EventContentType.Conquest => DataManager.Need<ConquestData>().TryGetPlayGuide(eventContentId, out pages),
            _ => DataManager.Need<EventContentData>().TryGetPlayGuide(eventContentId, out pages),
        };
        return pages;
    }

    /// <summary>False when there is nothing to read.</summary>
    public bool SetData(long eventContentId, EventContentType contentType)
    {
        eventContentType = contentType;
        if (PagesOf(eventContentId, contentType) is not { Count: > 0 } pages)
            return false;
        targetEventContentId = eventContentId;
        playGuideExcelList.Clear();
        // The pages are copied, so clearing this list on closing leaves the list that the table
        // gave out as it was.
        playGuideExcelList.AddRange(pages);
        return true;
    }

    public override IEnumerator Co_Loading()
    {
        if (spine != null)
            yield return new Answer(spine.InitSpine);
        // Counted before the first request, because a callback may come at once. Three pages start
        // at 3, and each answer takes one away, with or without a picture; with no pages the wait
        // ends immediately.
        var left = playGuideExcelList.Count;
        foreach (var page in playGuideExcelList)
            Load(page, () => left--);
        while (left > 0)
            yield return null;
        yield return base.Co_Loading();
    }

    private void Load(EventContentPlayGuideInfo page, Action loaded) =>
        ResourceService.LoadAsync<Texture>($"{page.GuideImagePath}_{GameSetting.Language}", picture =>
        {
            // Stored before loaded is called, since the callback in SetPage reads the picture back
            // from here.
            guideImageDict[page.Id] = picture;
            loaded();
        });

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (spine != null)
            spine.OnOpened();
        // With a single page, turning would lead back to the same one, so both buttons go.
        prevPageButton.SceneObject.SetActive(playGuideExcelList.Count > 1);
        nextPageButton.SceneObject.SetActive(playGuideExcelList.Count > 1);
        SetPage(0);
    }

    /// <summary>Past either end it goes on from the other.</summary>
    public void SetPage(int index)
    {
        if (playGuideExcelList.Count == 0)
            return;
        // With 3 pages, index -1 becomes 2 and index 3 becomes 0. The buttons can therefore pass
        // the neighbouring index unchecked.
        currPageIndex = index < 0 ? playGuideExcelList.Count - 1 : index >= playGuideExcelList.Count ? 0 : index;
        var page = playGuideExcelList[currPageIndex];
        guideTitleLabel.Text = ScreenLooks.Localize(page.GuideTitle);
        pageNumberLabel.Text = string.Create(CultureInfo.InvariantCulture, $"({currPageIndex + 1}/{playGuideExcelList.Count})");
        // Gives null for a picture that isn't there yet, which clears the previous page's picture.
        guideImageTexture.Texture = guideImageDict.GetValueOrDefault(page.Id);
        // Pages may be named when all else has loaded.
        if (!guideImageDict.ContainsKey(page.Id))
            Load(page, () =>
            {
                // By the time the picture arrives the player may have turned the page, or closed
                // the guide and so emptied the list. It is put up if its page is still the current
                // one.
                if (playGuideExcelList.ElementAtOrDefault(currPageIndex) == page)
                    guideImageTexture.Texture = guideImageDict[page.Id];
            });
        guideTextLabel.Text = ScreenLooks.Localize(page.GuideText);
    }

    public override void OnClosed()
    {
        playGuideExcelList.Clear();
        guideImageDict.Clear();
        // The mark is set on closing, so a guide that was opened but not closed still counts as
        // new. The key is built from fields that the clearing above doesn't touch.
        GameConfig.Instance.Set(SeenKey(targetEventContentId, eventContentType), true);
        GameConfig.Instance.SaveLocal();
        base.OnClosed();
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Stage) is EventContentSeasonInfo season)
            SetData(season.EventContentId, EventContentType.Stage);
    }
}
