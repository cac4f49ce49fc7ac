/*
 * Builds the lobby's list of banners and keeps it in step with the server clock. Initialize starts
 * RefreshBannerItems, which collects the banners, loads their pictures, asks the server for badges
 * and then checks once a second which banners are active. bannerList holds all candidates and
 * activeBannerList those on show, in the same order, which IsUpToDate relies on. Answers about
 * badges arrive as messages and go through SetReddots, and each visible element draws its banner
 * in SetData.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What runs now, as small pictures: events, raids, the first steps of a new player, and the way back to what is over.</summary>
public sealed class UISmallBannerScrollViewController : BannerList<SmallBannerBase>
{
    private List<SmallBannerBase> bannerList = [];
    private List<SmallBannerBase> activeBannerList = [];
    /// <summary>
    /// Read by FindBanners, so it has to be set before the routine starts.
    /// </summary>
    private bool includeGuideMission;
    /// <summary>
    /// Null until the first Initialize, which is how OnEnable knows whether there is anything to
    /// resume.
    /// </summary>
    private Routine? watching;

    /// <summary>What waits in the events, as the server last said when it was asked. Its other answers say nothing of that.</summary>
    private NotificationEventContentReddotResponse? waiting;

    protected override void OnCreate()
    {
        base.OnCreate();
        Show([]);
        this.Hear<NotificationEventContentReddotResponseMessage>(message => SetReddots(message.Response));
        // A local change brings no new answer, so the last one is applied again.
        this.Hear<RedDotChangedMessage>(_ => SetReddots(waiting));
    }

    /// <summary>A memory's scene hides the list, which ends what it was doing.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        if (watching != null)
            watching = StartRoutine(GoOn());
    }

    /// <summary>A screen that opens begins anew at once.</summary>
    private IEnumerator GoOn()
    {
        // Waiting a frame gives an opening screen time to call Initialize, which stops this
        // routine before it builds the list a second time.
        yield return null;
        yield return RefreshBannerItems();
    }

    /// <summary>By the screen that shows it, each time that it opens.</summary>
    public void Initialize(bool fromLobby)
    {
        includeGuideMission = fromLobby;
        // Without this, two loops would go on refreshing the same list.
        StopRoutine(watching);
        watching = StartRoutine(RefreshBannerItems());
    }

    /// <summary>Badges come with the server's answer; a refused one hides nothing.</summary>
    private IEnumerator RefreshBannerItems()
    {
        if (DataManager.Get<EventContentData>() == null)
            yield break;
        // Gathered into a list at once, so that the pictures below match the banners by index.
        List<SmallBannerBase> built = [.. FindBanners()];
        Answer<Texture?>[] pictures = [.. built.Select(static banner =>
            new Answer<Texture?>(done => ResourceService.LoadAsync(banner.GetBannerImagePath(), done)))];
        for (var i = 0; i < pictures.Length; i++)
        {
            yield return pictures[i];
            built[i].BannerImage = pictures[i].Value;
        }
        // Replaced only when all pictures have been waited for, so the former banners stay on show
        // until then.
        bannerList = built;
        activeBannerList = [];
        // Badges of the last answer are dropped until the server answers the request below.
        SetReddots(null);
        UpdateBannerItems();
        // Without a session nothing is asked, and the banners stay without an answer.
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            NetworkTaskManager.Send<NotificationEventContentReddotNetworkTask>();
        while (true)
        {
            yield return WaitRealSeconds.One;
            var now = ServerClock.Now;
            // While the same banners are active, the visible elements are only redrawn; the list
            // is set anew when one has begun or ended.
            if (IsUpToDate(now))
                Refresh();
            else
                UpdateBannerItems();
        }
    }

    private IEnumerable<SmallBannerBase> FindBanners()
    {
        var now = ServerClock.Now;
        // Groups the events by phase: 0 before opening, 1 running, 2 closed. One open from 10:00
        // to 12:00 is in 0 at 9:59, in 1 at 10:00 and in 2 at 12:00. Sorting comes first, so each
        // group keeps the icon order.
        var events = DataManager.Need<EventContentData>().SeasonInfos.Where(season =>
            season is { EventDisplay: true, EventContentReleaseType: EventContentReleaseType.None }
            && EventContentData.IsEventActivated(season, now))
            .OrderBy(static season => season.IconOrder).ToLookup(season => now < season.OpenTime ? 0 : now < season.CloseTime ? 1 : 2);
        // The order of these yields is the order on screen: coming and running events, raids,
        // closed events, guide missions, then the archive. A phase without events gives an empty
        // group.
        foreach (var season in events[0].Concat(events[1]))
            yield return new EventContentSmallBanner(season);
        foreach (var season in DataManager.Get<WorldRaidData>()?.WorldRaidSeasonInfos.Where(season => season.LobbyBannerShow
            && season.IsSeasonLivePeriod(now)).OrderBy(static season => season.SeasonId) ?? Enumerable.Empty<WorldRaidSeasonInfo>())
            yield return new WorldRaidDirectSmallBanner(season);
        foreach (var season in events[2])
            yield return new EventContentSmallBanner(season);
        if (includeGuideMission)
            foreach (var content in ZorvAccount.Instance.Mission.GuideMissionSeasonContents)
                if (!content.SeasonInfo.IsPermanent && !(content.SeasonDB.IsComplete && content.SeasonInfo.CloseBannerAfterCompletion))
                    yield return new GuideMissionSmallBanner(content.SeasonInfo);
        // Added without a condition, so there is at least one candidate.
        yield return new EventArchiveSmallBanner();
    }

    private bool IsUpToDate(DateTime now)
    {
        // Walks both lists together. With candidates A, B, C and A, C on show, it is true while B
        // is inactive. If B begins, it meets C and gives false; if C ends, only 1 of 2 is counted,
        // which is false too. The count is tested first, so the index can't run past the end.
        var active = 0;
        foreach (var banner in bannerList)
            if (banner.IsActivatedBanner(now) && (active == activeBannerList.Count || activeBannerList[active++] != banner))
                return false;
        return active == activeBannerList.Count;
    }

    private void UpdateBannerItems()
    {
        var now = ServerClock.Now;
        // FindAll keeps the order of bannerList, as the comparison in IsUpToDate needs.
        activeBannerList = bannerList.FindAll(banner => banner.IsActivatedBanner(now));
        Show(activeBannerList);
    }

    /// <summary>Pictures keep their places: a finger finds the one that it knows.</summary>
    private void SetReddots(NotificationEventContentReddotResponse? response)
    {
        waiting = response;
        // Goes to all candidates, not just those on show, so a banner that begins later already
        // has its badge.
        foreach (var banner in bannerList)
            banner.SetReddotEnabled(response);
        Refresh();
    }
}

/// <summary>
/// Draws one banner of the list. The list may hand it another banner or the same one again, so
/// pictures, texts and lock are set up only on a change, while lock state and badge are looked at
/// each time.
/// </summary>
public sealed class UISmallBannerScrollViewElement : ScrollViewElement<SmallBannerBase>
{
    [Bind] public ZorvButton bannerButton = null!;
    [Bind] public Picture bannerImageTexture = null!;
    [Bind(Optional = true)] public Picture? bannerImageTextureDisable;
    [Bind(Optional = true)] public Label? endDayLabel;
    [Bind(Optional = true)] public SceneObject? endDayPlate;
    [Bind(Optional = true)] public Sprite[] reddotSprites = [];
    [Bind(Optional = true)] public Widget? ComebackLabelTextureEnabled, ComebackLabelTextureDisabled;

    /// <summary>
    /// Null when the template has no such controller; the banner then counts as unlocked.
    /// </summary>
    private OpenConditionButtonController? openConditionButton;
    private SmallBannerBase? smallBannerBase;

    protected override void OnCreate()
    {
        base.OnCreate();
        openConditionButton = GetComponentInChildren<OpenConditionButtonController>(includeInactive: true);
        bannerButton.onClick.Add(OnClickBannerButton);
    }

    /// <summary>
    /// Looks the banner up by index at the moment of the click; a missing controller or item makes
    /// the click do nothing.
    /// </summary>
    public void OnClickBannerButton() => controller?.Item(myIndex)?.OnClickBanner();

    /// <summary>Called each second for what is seen: pictures and texts change only with the banner.</summary>
    public override void SetData(SmallBannerBase data)
    {
        if (smallBannerBase != data)
        {
            // Set before SetEventTexts, which reads the date text from this field.
            smallBannerBase = data;
            bannerImageTexture.Texture = data.BannerImage;
            if (bannerImageTextureDisable != null)
                bannerImageTextureDisable.Texture = data.BannerImage;
            SetEventTexts((data as EventContentSmallBanner)?.SeasonInfo);
            SetOpenConditionButton(data);
        }
        // Runs before the badge is decided, because IsOpened is read right after it.
        if (openConditionButton != null)
            openConditionButton.Check(myIndex == 0);
        // A locked banner hides its badge, except a guide mission, which shows it whatever the
        // lock says.
        var isShown = data.IsReddotEnable
            && (data is GuideMissionSmallBanner || openConditionButton == null || openConditionButton.IsOpened);
        foreach (var sprite in reddotSprites)
        {
            sprite.SpriteName = data.ReddotSpriteName;
            sprite.SceneObject.SetActive(isShown);
        }
    }

    private void SetEventTexts(EventContentSeasonInfo? season)
    {
        // Season is null for all but event banners; these lose the date plate and get an empty
        // date.
        var isKnown = BannerWays.CouldBeMetBefore(season);
        Utility.SetActive(ComebackLabelTextureEnabled, isKnown);
        Utility.SetActive(ComebackLabelTextureDisabled, isKnown);
        Utility.SetActive(endDayPlate, season != null);
        if (endDayLabel != null)
            endDayLabel.Text = smallBannerBase is EventContentSmallBanner banner ? banner.GetDateText(ServerClock.Now) : "";
    }

    private void SetOpenConditionButton(SmallBannerBase banner)
    {
        if (openConditionButton == null)
            return;
        // Uses the event id or raid season as prefix, and an empty one for guide missions and the
        // archive.
        openConditionButton.PrefsKeyPrefix = banner switch
        {
            EventContentSmallBanner ofEvent => $"{ofEvent.SeasonInfo.EventContentId}",
            WorldRaidDirectSmallBanner raid => $"{raid.SeasonInfo.SeasonId}",
            _ => "",
        };
        // A raid is checked by its season and its own condition id, so it needs a separate call.
        // Of the others, events bring their own condition, the archive has a fixed one, and guide
        // missions have none.
        if (banner is WorldRaidDirectSmallBanner { SeasonInfo: var season })
            openConditionButton.SetContentTypeWorldRaid(season.SeasonId, season.WorldRaidSeasonOpenConditionId);
        else
            openConditionButton.SetContentType(banner switch
            {
                EventContentSmallBanner ofEvent => ofEvent.SeasonInfo.OpenConditionContent,
                EventArchiveSmallBanner => OpenConditionContent.EventPermanent,
                _ => OpenConditionContent.None,
            });
    }
}
