/*
 * Turns the operator's banner document into a list of pictures, loads them from the web and shows
 * those whose time has come. Rebuild runs when the component is enabled and when the document
 * arrives; it either keeps the pictures it has or starts CoLoad, which ends in the endless
 * CoWatch. CoWatch compares what is due with what is shown every few seconds and refreshes the
 * list only on a difference. The controller owns the loaded textures and destroys them when their
 * list is replaced or it is destroyed itself. Each element shows one banner and opens the screen
 * that its type leads to.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>One picture of the operator's banners.</summary>
public sealed class LobbyEventBase(ManagementBannerData bannerData, string address)
{
    public ManagementBannerData BannerData { get; } = bannerData;

    public string Address { get; } = address;

    /// <summary>
    /// Null until the picture has loaded, and again once it is freed. A banner without a picture is
    /// not shown.
    /// </summary>
    public Texture? EventImage { get; set; }

    /// <summary>Only what belongs to an event has one.</summary>
    public EventContentSeasonInfo? SeasonInfo { get; } = FindSeason(bannerData);

    /// <summary>
    /// Null for the types not listed here, and also when the table is missing or has no season for
    /// this id and type.
    /// </summary>
    private static EventContentSeasonInfo? FindSeason(ManagementBannerData banner) =>
        banner.BannerType is EventContentType.Stage or EventContentType.Mission or EventContentType.Shop
        or EventContentType.MinigameRhythmEvent or EventContentType.MiniEvent
        && DataManager.Get<EventContentData>()?.TryGetSeasonInfo(banner.LinkedLobbyBannerId, banner.BannerType, out var season) == true
        ? season : null;

    /// <summary>
    /// The start counts, the end doesn't: of two banners that meet at 10:00, only the later is on
    /// at 10:00.
    /// </summary>
    public bool IsOn(DateTime now) => BannerData.StartDate <= now && now < BannerData.EndDate;

    /// <summary>
    /// Compares what the document says and leaves out the picture, which a newly built entry
    /// doesn't have yet.
    /// </summary>
    public bool IsSame(LobbyEventBase other) =>
        (Address, BannerData.StartDate, BannerData.EndDate, BannerData.BannerType, BannerData.LinkedLobbyBannerId)
        == (other.Address, other.BannerData.StartDate, other.BannerData.EndDate, other.BannerData.BannerType,
            other.BannerData.LinkedLobbyBannerId);
}

/// <summary>What the operator announces. It appears and goes in time, also while the player stays in the lobby.</summary>
public sealed class UILobbyEventScrollController : BannerList<LobbyEventBase>
{
    private const int SecondsBetweenChecks = 3;

    /// <summary>
    /// Every banner of the current document, due or not. This list holds the textures;
    /// activeBanners only refers to the entries on display.
    /// </summary>
    private List<LobbyEventBase> known = [];
    private List<LobbyEventBase> activeBanners = [];
    /// <summary>
    /// The running CoLoad or CoWatch. Null tells Rebuild that one has to be started.
    /// </summary>
    private Routine? loading;

    protected override void OnCreate()
    {
        base.OnCreate();
        Show([]);
        this.Hear<ManagementDataLoadMessage>(_ => Rebuild());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Makes Rebuild start a routine again: CoWatch if all pictures are here, otherwise a new
        // load.
        loading = null;
        Rebuild();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Free(known);
    }

    /// <summary>Pictures that are here already stay: the document comes anew with each visit and seldom says anything else.</summary>
    private void Rebuild()
    {
        if (ManagementDataRepository.Instance.Data == null)
            return;
        // One entry per file, so a banner with two files gives two entries with the same dates.
        // Banners of the Gacha display type are left out.
        List<LobbyEventBase> wanted = [.. (ManagementDataRepository.Instance.Data.Banners ?? [])
            .Where(static banner => banner.BannerDisplayType != BannerDisplayType.Gacha)
            .SelectMany(static banner => (banner.FileNames ?? []).Select(file => new LobbyEventBase(banner, banner.Url + file)))];
        // The same entries in the same order are kept if a routine is at work or no picture is
        // missing. A picture that failed to load is thus not asked for again while that routine
        // counts as running.
        if (wanted.Count == known.Count && known.Zip(wanted).All(static pair => pair.First.IsSame(pair.Second))
            && (loading != null || known.TrueForAll(static banner => banner.EventImage != null)))
        {
            loading ??= StartRoutine(CoWatch(known));
            return;
        }
        StopRoutine(loading);
        var before = known;
        known = wanted;
        // The old list goes along, so its pictures can stay on display until the new ones have
        // been fetched.
        loading = StartRoutine(CoLoad(wanted, before));
    }

    /// <summary>Pictures of the game's own, where no operator announces anything.</summary>
    public void Sample(params string[] addresses)
    {
        foreach (var address in addresses)
            ResourceService.LoadAsync<Texture>(address, picture =>
            {
                known.Add(new LobbyEventBase(new() { EndDate = DateTime.MaxValue }, address) { EventImage = picture });
                // Pictures may arrive in any order, so each arrival sorts the list by the order of
                // the given addresses.
                Show(activeBanners = [.. known.OrderBy(banner => Array.IndexOf(addresses, banner.Address))]);
            });
    }

    private static void Free(List<LobbyEventBase> banners)
    {
        foreach (var banner in banners)
        {
            if (banner.EventImage is Texture picture)
                Destroy(picture);
            // Cleared so that a second call finds nothing left to destroy.
            banner.EventImage = null;
        }
    }

    private IEnumerator CoLoad(List<LobbyEventBase> banners, List<LobbyEventBase> before)
    {
        foreach (var banner in banners)
            yield return WebPicture.CoLoad(banner.Address, picture =>
            {
                // Somebody else's list by now.
                if (ReferenceEquals(banners, known) && this != null)
                    banner.EventImage = picture;
                else if (picture != null)
                    Destroy(picture);
            });
        // The display is emptied before the old textures are destroyed, so that no element still
        // shows one. Emptying activeBanners also makes CoWatch see the new banners as a change.
        activeBanners = [];
        Show([]);
        Free(before);
        yield return CoWatch(banners);
    }

    /// <summary>The student of the lobby is seen already: a recruitment that is hers alone comes after the others.</summary>
    private static bool IsOfLobbyStudent(LobbyEventBase banner)
    {
        if (banner.BannerData.BannerType != EventContentType.Gacha)
            return false;
        var standing = ClientSaveDataRepository.Instance.Get<LobbyCharacterSelectData>().CurrCharacterId;
        // Hers alone means a recruitment linked to this banner that names exactly one character,
        // the one now standing in the lobby.
        return DataManager.Get<ShopData>()?.GetGachaCategoryTypeListAll().Exists(recruit =>
            recruit.LinkedRobbyBannerId == banner.BannerData.LinkedLobbyBannerId
            && recruit.InfoCharacterIdLength == 1 && recruit.InfoCharacterId(0) == standing) == true;
    }

    private static bool IsShown(LobbyEventBase banner, DateTime now) => banner.EventImage != null && banner.IsOn(now);

    /// <summary>
    /// Walks the due banners beside activeBanners without building a new list. With [A, C] on
    /// display and B newly due between them, B meets C and the answer is false. If C has expired,
    /// only 1 of 2 is matched, and the final count tells.
    /// </summary>
    private bool IsUpToDate(List<LobbyEventBase> banners, DateTime now)
    {
        var shown = 0;
        foreach (var banner in banners)
            if (IsShown(banner, now) && (shown == activeBanners.Count || activeBanners[shown++] != banner))
                return false;
        return shown == activeBanners.Count;
    }

    private IEnumerator CoWatch(List<LobbyEventBase> loaded)
    {
        // False sorts before true and equal ones keep their order, so only her banners move to the
        // end. This order holds until the routine is started again.
        List<LobbyEventBase> banners = [.. loaded.OrderBy(IsOfLobbyStudent)];
        var pause = new WaitRealSeconds(SecondsBetweenChecks);
        while (true)
        {
            var now = ServerClock.Now;
            // Show is called only on a change, not at every check.
            if (!IsUpToDate(banners, now))
                Show(activeBanners = banners.FindAll(banner => IsShown(banner, now)));
            yield return pause;
        }
    }
}

public sealed class UILobbyEventScrollElement : ScrollViewElement<LobbyEventBase>
{
    [Bind] public ZorvButton BannerBtn = null!;
    [Bind] public Picture eventTexture = null!;

    /// <summary>The event has been there before, and the player as well.</summary>
    [Bind(Optional = true)] public Widget? ComebackLabelTexture;

    private OpenConditionButtonController? openCondition;
    private LobbyEventBase? banner;

    /// <summary>
    /// These types have a condition of their own; the others take that of their season, or None
    /// without one.
    /// </summary>
    private OpenConditionContent Content => banner?.BannerData.BannerType switch
    {
        EventContentType.Gacha => OpenConditionContent.Gacha,
        EventContentType.Raid => OpenConditionContent.Raid,
        EventContentType.EliminateRaid => OpenConditionContent.EliminateRaid,
        EventContentType.Arena => OpenConditionContent.Arena,
        EventContentType.TimeAttackDungeon => OpenConditionContent.TimeAttackDungeon,
        _ => banner?.SeasonInfo?.OpenConditionContent ?? OpenConditionContent.None,
    };

    protected override void OnCreate()
    {
        base.OnCreate();
        openCondition = GetComponentInChildren<OpenConditionButtonController>(includeInactive: true);
        BannerBtn.onClick.Add(OnClickBanner);
    }

    public override void SetData(LobbyEventBase item)
    {
        banner = item;
        eventTexture.Texture = item.EventImage;
        Utility.SetActive(ComebackLabelTexture, BannerWays.CouldBeMetBefore(item.SeasonInfo));
        // Content reads the banner field, so that must be set first.
        if (openCondition != null)
            openCondition.SetContentType(Content);
    }

    public void OnClickBanner()
    {
        switch (banner?.BannerData.BannerType)
        {
            // If the guard fails, the switch goes on to the default case. A Gacha banner never has
            // a season, so a touch then does nothing.
            case EventContentType.Gacha when BannerWays.IsOpen(OpenConditionContent.Gacha):
                UIManager.Instance.OpenAsync<UIGacha>(screen => screen.Init(banner.BannerData.LinkedLobbyBannerId));
                break;
            case EventContentType.Raid when BannerWays.IsOpen(OpenConditionContent.Raid):
                UIManager.Instance.OpenAsync<UIRaidLobby>();
                break;
            case EventContentType.EliminateRaid when BannerWays.IsOpen(OpenConditionContent.EliminateRaid):
                UIManager.Instance.OpenAsync<UIEliminateRaidLobby>();
                break;
            case EventContentType.Arena when BannerWays.IsOpen(OpenConditionContent.Arena):
                UIWork.OnClickArena();
                break;
            case EventContentType.TimeAttackDungeon:
                StartRoutine(ZorvAccount.Instance.TimeAttackObject.Co_EnterTimeAttackDungeonLobby());
                break;
            default:
                // Event banners are entered through their season, and only while its own condition
                // is open.
                if (banner?.SeasonInfo is EventContentSeasonInfo season && BannerWays.IsOpen(season.OpenConditionContent))
                    BannerWays.Enter(season);
                break;
        }
    }
}
