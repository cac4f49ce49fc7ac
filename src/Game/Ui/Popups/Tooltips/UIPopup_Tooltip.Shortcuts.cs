/*
 * Decides what the popup tells about a thing and which ways to it are offered. For a parcel, the
 * shortcut table gives an order of content types, GetTooltipInfo turns each into openers, stages
 * with nothing left to give are dropped, and what remains picks the view. For a mission's strings,
 * ReadWay parses each into an opener instead. Both paths end by setting tooltipInfo and
 * tooltipType together, which the popup reads once it is open. The target fields must be set
 * before any list is built, since the stage and shop openers take their parcel and count from
 * them.
 */
namespace Zorv.Ui;

// Where a thing comes from, as the ways that lead there.
public sealed partial class UIPopup_Tooltip
{
    /// <summary>
    /// With showShortcut false only the name and description are looked up and the shortcut table
    /// isn't touched. Otherwise the list of ways decides the view, and an empty list still gives a
    /// tooltip, of the type that has no shortcuts to offer.
    /// </summary>
    public void SetData(ParcelKeyPair parcelKeyPair, Widget widget, bool showShortcut, long wantedCount)
    {
        // Set first: the helpers below read these two fields, not the arguments, when they build
        // openers.
        targetParcel = parcelKeyPair;
        targetCount = wantedCount;
        PointAt(widget);
        // Made on the first call and kept in a static field, so later popups use the same one.
        // GetTooltipInfo relies on it being there.
        repository ??= new ParcelTooltipDataRepository();
        if (!showShortcut)
        {
            var texts = DataManager.Need<LocalizeEtcData>();
            tooltipInfo = new DescTooltipInfo(texts.GetName(parcelKeyPair.Type, parcelKeyPair.Id),
                texts.GetDescription(parcelKeyPair.Type, parcelKeyPair.Id), parcelKeyPair);
            tooltipType = TooltipType.Description;
            return;
        }
        var rows = DataManager.Need<ShortcutData>();
        var isAscending = rows.IsAscending(parcelKeyPair.Type, parcelKeyPair.Id);
        // The table's order of types becomes the order of the ways. A type without a list gives
        // null, which counts as empty. ToList matters: the queries below are lazy and read
        // targetParcel and targetCount only when they are run, so they must run here, while the
        // fields belong to this call.
        var shortcuts = rows.GetShortcutOrder(parcelKeyPair.Type, parcelKeyPair.Id)
            .SelectMany(type => GetTooltipInfo(type, parcelKeyPair, isAscending) ?? []).ToList();
        // Comes after the merge of reward tags, so a stage that was kept for its default reward
        // isn't judged by its first clear.
        shortcuts.RemoveAll(IsUsedUp);
        tooltipInfo = new ParcelTooltipInfo(parcelKeyPair, shortcuts);
        tooltipType = shortcuts.Count > 0 ? TooltipType.Parcel : TooltipType.ParcelCannotUseShortcut;
    }

    /// <summary>
    /// Strings that ReadWay can't read come back as null, and OfType drops them. If none is left,
    /// the popup shows an empty description rather than a list without entries. These openers carry
    /// no parcel and a count of 0.
    /// </summary>
    public void SetData(string[] shortcuts, Widget widget)
    {
        targetParcel = ParcelKeyPair.Empty;
        targetCount = 0;
        PointAt(widget);
        var ways = shortcuts.Select(ReadWay).OfType<UIOpenerBase>().ToList();
        tooltipInfo = ways.Count == 0 ? new DescTooltipInfo("", "", ParcelKeyPair.Empty) : new ShortcutTooltipInfo(ways);
        tooltipType = ways.Count == 0 ? TooltipType.Description : TooltipType.ShortcutOnly;
    }

    /// <summary>What a stage gives once is no reason to go there again.</summary>
    private static bool IsUsedUp(UIOpenerBase shortcut)
    {
        // Only campaign and event stages have a history to look up. Other openers, and stages
        // without a record, get null and so are kept.
        var (tag, history) = shortcut switch
        {
            CampaignStageUIOpener stage => (stage.MyRewardTag, ZorvAccount.Instance.CampaignInfo.GetHistory(stage.UniqueId)),
            EventStageUIOpener stage =>
                (stage.MyRewardTag, ZorvAccount.Instance.EventContentInfo.TryGetStageHistory(stage.UniqueId, out var found) ? found : null),
            _ => (RewardTag.Default, null),
        };
        // A first clear reward is gone after any clear, a three star reward once the best record
        // reaches 3: with a record of 2 the stage stays, with 3 it goes. Other tags never remove a
        // stage.
        return history != null && (tag == RewardTag.FirstClear && history.IsClearedEver || tag == RewardTag.ThreeStar
            && history.BestStarRecord >= 3);
    }

    /// <summary>
    /// Null means that this type has no list for the parcel, and SetData treats it as empty. In the
    /// stage cases Merge gets default, three star and first clear in that order, and Distinct keeps
    /// the first of equal openers, so a new tag's place in the list decides which reason wins.
    /// </summary>
    private IEnumerable<UIOpenerBase>? GetTooltipInfo(ShortcutContentType type, ParcelKeyPair parcel, bool isAscending)
    {
        var (kind, id) = (parcel.Type, parcel.Id);
        var places = repository!;
        return type switch
        {
            ShortcutContentType.CampaignStage => Merge(
                GetCampaignStageTooltipInfo(places.GetCampaignStageIdsDefault(kind, id, isAscending), RewardTag.Default),
                GetCampaignStageTooltipInfo(places.GetCampaignStageIdsThreeStar(kind, id, isAscending), RewardTag.ThreeStar),
                GetCampaignStageTooltipInfo(places.GetCampaignStageIdsFirstClear(kind, id, isAscending), RewardTag.FirstClear)),
            ShortcutContentType.EventStage => Merge(
                GetEventStageTooltipInfo(places.GetEventStageIdsDefault(kind, id, isAscending), RewardTag.Default),
                GetEventStageTooltipInfo(places.GetEventStageIdsThreeStar(kind, id, isAscending), RewardTag.ThreeStar),
                GetEventStageTooltipInfo(places.GetEventStageIdsFirstClear(kind, id, isAscending), RewardTag.FirstClear)),
            ShortcutContentType.Blood => GetWeekDungeonTooltipInfo(places.GetBloodStageIds(kind, id, isAscending)),
            ShortcutContentType.WeekDungeon => GetWeekDungeonTooltipInfo(places.GetWeekDungeonIds(kind, id, isAscending)),
            ShortcutContentType.Shop => GetShopTooltipInfo(places.GetShopCategories(kind, id, isAscending)),
            ShortcutContentType.ItemInventory => GetItemInventoryTooltipInfo(parcel),
            ShortcutContentType.Craft => GetCraftTooltipInfo(parcel),
            ShortcutContentType.SchoolDungeon => GetSchoolDungeonTooltipInfo(parcel),
            ShortcutContentType.Academy => GetAcademyTooltipInfo(parcel),
            _ => null,
        };
    }

    /// <summary>Each stage once, with the first reason to go there.</summary>
    private static IEnumerable<UIOpenerBase> Merge(params IEnumerable<UIOpenerBase>?[] ways) =>
        ways.SelectMany(static list => list ?? []).Distinct();

    /// <summary>
    /// Null ids stay null. The openers are made only when the result is run through, and take the
    /// target fields as they are then.
    /// </summary>
    private IEnumerable<UIOpenerBase>? GetCampaignStageTooltipInfo(IEnumerable<long>? ids, RewardTag tag) =>
        ids?.Select(id => new CampaignStageUIOpener(id, targetParcel, targetCount, tag));

    private IEnumerable<UIOpenerBase>? GetEventStageTooltipInfo(IEnumerable<long>? ids, RewardTag tag) =>
        ids?.Select(id => new EventStageUIOpener(id, targetParcel, targetCount, tag));

    private IEnumerable<UIOpenerBase>? GetWeekDungeonTooltipInfo(IEnumerable<long>? ids) =>
        ids?.Select(id => new WeekDungeonStageUIOpener(id, targetParcel, targetCount));

    /// <summary>
    /// While the non-equipment inventory is open, shops of event content are left out. That is
    /// asked once per call, before the lazy filter runs.
    /// </summary>
    private IEnumerable<UIOpenerBase>? GetShopTooltipInfo(IEnumerable<ShopCategoryType>? categories)
    {
        var isInInventory = UIManager.Instance.IsOpened(nameof(UINonEquipmentInventory));
        return categories?.Where(category => !isInInventory || !ShopData.IsEventContentShopCategory(category))
            .Select(category => new ShopUIOpener(category, targetParcel, targetCount));
    }

    /// <summary>A box or a ticket in the bag that holds it, one of each.</summary>
    private static IEnumerable<UIOpenerBase> GetItemInventoryTooltipInfo(ParcelKeyPair parcel)
    {
        // Asks for items whose use as a gacha group or as a recipe leads to the parcel, and takes
        // the first one the account holds. FindItem gives null for items that aren't held, and
        // OfType skips those, so the result has at most two openers, gacha group first.
        foreach (var use in new[] { ParcelType.GachaGroup, ParcelType.Recipe })
            if (DataManager.Need<ItemData>().GetCanUseItemDataInfos(use, parcel.Type, parcel.Id)
                .Select(static info => ZorvAccount.Instance.ItemInventory.FindItem(info.Id)).OfType<ItemObject>()
                .FirstOrDefault() is ItemObject owned)
                yield return new ItemInventoryUIOpener(use, owned, parcel);
    }

    /// <summary>
    /// A shifting recipe that rewards the parcel comes first, so furniture with such a recipe leads
    /// there and not to ordinary crafting. Anything else that isn't furniture gives null.
    /// </summary>
    private static UIOpenerBase[]? GetCraftTooltipInfo(ParcelKeyPair parcel) =>
        DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfoList().Any(recipe => recipe.CraftReward.Key == parcel)
        ? [new CraftUIOpener(CraftType.ShiftingCraft)]
        : parcel.Type == ParcelType.Furniture ? [new CraftUIOpener(CraftType.Craft)]
        : null;

    /// <summary>
    /// Stops at the first stage whose displayed rewards hold the parcel and leads to that stage's
    /// dungeon type, not to the stage itself. Stages without displayed rewards are passed over.
    /// </summary>
    private static UIOpenerBase[]? GetSchoolDungeonTooltipInfo(ParcelKeyPair parcel)
    {
        var dungeons = DataManager.Need<SchoolDungeonData>();
        foreach (var stage in dungeons.SchoolDungeonStageList)
            if (dungeons.TryGetDisplayedRewardParcels(stage.StageId, out var rewards)
                && rewards.Exists(reward => reward.Parcel.Key == parcel))
                return [new SchoolDungeonUIOpener(stage.DungeonType)];
        return null;
    }

    /// <summary>The zone that gives it today, otherwise its place.</summary>
    private static UIOpenerBase[]? GetAcademyTooltipInfo(ParcelKeyPair parcel)
    {
        var academy = ZorvAccount.Instance.AcademyInfo;
        var open = academy.AvailableLocationIds;
        // With no location available there is nothing to search, so the opener gets zeros for
        // location, schedule and zone, whatever the parcel.
        if (open.IsNullOrEmpty())
            return [new AcademyUIOpener(0, 0, 0)];
        // The location to fall back on, where 0 means that none was found. Each match overwrites
        // it, so the last one counts: if locations 3 and 5 both give the parcel but no zone can be
        // attended, the way leads to 5, with schedule and zone 0.
        var fallback = 0L;
        foreach (var location in DataManager.Need<AcademyData>().LocationData.Where(location => open.Contains(location.Id)))
            foreach (var zone in location.Zones.Where(zone => academy.GetLocationRank(location.Id) >= zone.LocationRankForUnlock))
            {
                // The schedule depends on the location's rank. Zones above that rank were filtered
                // out already, and one without an open schedule is skipped like one that doesn't
                // give the parcel.
                if (zone.GetOpenSchedule(academy.GetLocationRank(location.Id)) is not AcademyScheduleData schedule
                    || !Gives(zone, schedule, parcel))
                    continue;
                fallback = location.Id;
                // The first zone that can be attended ends the search, even if an earlier location
                // has set the fallback.
                if (academy.CanAttendZoneSchecule(zone.Id))
                    return [new AcademyUIOpener(location.Id, schedule.Id, zone.Id)];
            }
        return fallback == 0 ? null : [new AcademyUIOpener(fallback, 0, 0)];
    }

    /// <summary>
    /// True for a listed reward or a displayed extra one. An item also counts if the schedule gives
    /// at least one secret stone, a visitor of the zone has the item's id as its own, and the
    /// account owns that character. Zones without visitors may give null, which counts as no.
    /// </summary>
    private static bool Gives(AcademyZoneData zone, AcademyScheduleData schedule, ParcelKeyPair parcel) =>
        schedule.Rewards.Exists(reward => reward.Key == parcel) || schedule.DisplayExtraRewards.Exists(reward => reward.Key == parcel)
        || parcel.Type == ParcelType.Item && schedule.SecretStoneAmount >= 1
        && ZorvAccount.Instance.AcademyInfo.FindZoneVisitors(zone.Id)?.Exists(visitor => visitor.UniqueId == parcel.Id) == true
            && ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(parcel.Id) is { Count: > 0 };

    // Missions spell their ways out: a screen's name, and what to show there.

    public static UIOpenerBase? ReadWay(string? text) => text?.Split('|') switch
    {
        [var screen] => new ByNameUIOpener(screen),
        [var screen, var argument] => ReadWay(screen, argument),
        [nameof(UIEventLobby) or nameof(UISpecialOperationLobby), var stage, var difficulty] when long.TryParse(stage, out var id)
            && Enum.TryParse<StageDifficulty>(difficulty, out var wanted) =>
            new EventStageUIOpener(id, ParcelKeyPair.Empty, 0, RewardTag.Default, wanted),
        _ => null,
    };

    /// <summary>
    /// Reads a way of two parts, so "UIConquest|12" gives the opener for conquest 12 and
    /// "UIConquest|abc" gives null. The three screens tested first take the name of an enum value
    /// and must come before the number is parsed, or their names would be turned away there.
    /// </summary>
    private static UIOpenerBase? ReadWay(string screen, string argument)
    {
        // Enum.TryParse is case-sensitive here, and also accepts a number written as text, even
        // one without a named value.
        if (screen == nameof(UIShop))
            return Enum.TryParse<ShopCategoryType>(argument, out var category) ? new ShopUIOpener(category, ParcelKeyPair.Empty, 0)
                : null;
        if (screen == "UIWeekDungeonType")
            return Enum.TryParse<WeekDungeonType>(argument, out var dungeon) ? new WeekDungeonTypeUIOpener(dungeon) : null;
        if (screen == nameof(UIWeekDungeonLobby))
            return Enum.TryParse<ContentType>(argument, out var content) ? new WeekDungeonCategoryUIOpener(content) : null;
        if (!long.TryParse(argument, out var id))
            return null;
        // Every screen from here on takes an id. An event lobby written in two parts gets no
        // difficulty; only the form with three parts passes one. A screen that isn't listed gives
        // null, and the caller drops it.
        return screen switch
        {
            nameof(UIEventLobby) or nameof(UISpecialOperationLobby) =>
                new EventStageUIOpener(id, ParcelKeyPair.Empty, 0, RewardTag.Default),
            nameof(UIWeekDungeonStageSelect) => new WeekDungeonStageUIOpener(id, ParcelKeyPair.Empty, 0),
            nameof(UISchoolDungeonStageSelect) => new SchoolDungeonStageUIOpener(id, ParcelKeyPair.Empty, 0),
            nameof(UIStageSelect) => new CampaignStageUIOpener(id, ParcelKeyPair.Empty, 0, RewardTag.Default),
            nameof(UIScenarioMode_Volume) => new ScenarioVolumeUIOpener(id),
            nameof(UIEventFortuneGachaShop) => new EventFortuneGachaShopUIOpener(id),
            nameof(UIConquest) => new ConquestUIOpener(id),
            nameof(UIEventShop) => new EventShopUIOpener(id),
            nameof(UISportsDiceRace) => new DiceRaceUIOpener(id),
            _ => null,
        };
    }
}
