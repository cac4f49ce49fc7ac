/*
 * Gives event screens something to show, by finding an event's nearest run and writing sample
 * progress for it. Season comes first, as the Fill methods work from the run that it returns, and
 * a run that hasn't opened yet has its dates moved so that it counts as open. Missions, stages,
 * clues, stories, box draws and meetups then go into account objects through their sync calls,
 * while shops go into the dictionary that the caller passes. Dates and progress are changed in
 * shared data, so they outlast the screen that asked for them.
 */
namespace Zorv.Screens;

/// <summary>An event to look at, for pictures of its screens.</summary>
public static class SampleEvent
{
    /// <summary>
    /// Season compares these with OriginalEventContentId. The run that it finds has an
    /// EventContentId of its own, which can be another number.
    /// </summary>
    public const long Fair = 818, Shrine = 809, Regatta = 827, Operation = 831, Quay = 822;

    /// <summary>
    /// The season of a content of the event's next run. Between two runs the calendar has none, so all of that event is moved to its fourth
    /// day.
    /// </summary>
    public static EventContentSeasonInfo? Season(EventContentType type, long originalEventContentId = Fair)
    {
        var now = ServerClock.Now;
        // Runs that have closed are left out, so the earliest of the rest is the one that is on or
        // the next to come.
        var seasons = DataManager.Need<EventContentData>().SeasonInfos
            .Where(season => season.OriginalEventContentId == originalEventContentId && season.CloseTime > now
                && season.EventContentReleaseType != EventContentReleaseType.MainStory).ToList();
        if (seasons.Count == 0)
            return null;
        // One id covers all contents of the run, so the stage, shop and mission seasons looked up
        // later belong together.
        var id = seasons.MinBy(static season => season.OpenTime)!.EventContentId;
        // A season that opens in 10 days is moved by 13.2 days and so opened 3.2 days ago, which
        // is within its fourth day. A run whose seasons have all opened is left alone.
        if (seasons.Find(season => season.EventContentId == id && season.OpenTime > now) is EventContentSeasonInfo next)
            Move(id, next.OpenTime - now + TimeSpan.FromDays(3.2));
        // The list holds the same objects that Move changed, so the season comes back with its new
        // dates. It is null when the run has no content of this type.
        return seasons.Find(season => season.EventContentId == id && season.EventContentType == type);
    }

    private static void Move(long id, TimeSpan ahead)
    {
        var events = DataManager.Need<EventContentData>();
        // Each date moves by the same span, so the distances between opening, closing and
        // extension stay as they were.
        foreach (var season in events.SeasonInfos.Where(season => season.EventContentId == id))
        {
            season.BeforehandExposedTime -= ahead;
            season.OpenTime -= ahead;
            season.CloseTime -= ahead;
            season.ExtensionTime -= ahead;
        }
        // Missions and stages carry dates of their own. Left behind, they would still lie ahead
        // while the season is already open.
        foreach (var mission in events.EventContentMission.Where(mission => mission.EventContentId == id))
        {
            mission.StartDate -= ahead;
            mission.EndDate -= ahead;
            mission.EventContentExtensionDate -= ahead;
        }
        foreach (var stage in events.StageInfos.Where(stage => stage.EventContentId == id))
            stage.OpenDate -= ahead;
    }

    /// <summary>Some done, some claimed, some on their way.</summary>
    public static void FillMissions(long eventContentId) => FillMissions(eventContentId, ZorvAccount.Instance.EventContentMission,
        DataManager.Need<EventContentData>().EventContentMission.Where(mission => mission.EventContentId == eventContentId));

    /// <summary>Some are done, some half, some rewarded.</summary>
    public static void FillMissions(long eventContentId, EventContentMissionObject account, IEnumerable<MissionInfo> ofEvent)
    {
        var missions = ofEvent.ToList();
        // Goes in threes: the first two are complete with their full count, the third has half,
        // rounded down, so a count of 10 gives 5 and a count of 1 gives 0.
        account.SyncProgressDBs(eventContentId, [.. missions.Select(static (mission, i) => new MissionProgressDB
        {
            MissionUniqueId = mission.Id,
            Complete = i % 3 != 2,
            ProgressParameters = new() { [0] = i % 3 == 2 ? mission.CompleteConditionCount / 2 : mission.CompleteConditionCount },
        })], true, false);
        // Each fourth mission, at index 3, 7 and so on, is entered as claimed.
        account.SyncHistoryDBs(eventContentId, [.. missions.Where(static (_, i) => i % 4 == 3).Select(static mission => mission.Id)], true);
    }

    /// <summary>Half of the ordinary stages are won, and some points wait to be claimed.</summary>
    public static void FillStages(long eventContentId)
    {
        // Only the first four by StageDisplay get a record, however many the event has.
        var stages = DataManager.Need<EventContentData>().StageInfos
            .Where(stage => stage.EventContentId == eventContentId && stage.StageDifficulty == StageDifficulty.Normal)
            .OrderBy(static stage => stage.StageDisplay).Take(4);
        // The first two stages have all three stars, the other two lack the third. As
        // AlreadyReceiveRewardId is empty, nothing counts as claimed, and whatever the 420 points
        // reach is still to be collected.
        ZorvAccount.Instance.EventContentInfo.Sync(eventContentId, new()
        {
            StageHistoryDBs = [.. stages.Select(static (stage, i) => new CampaignStageHistoryDB
            {
                StageUniqueId = stage.UniqueId,
                Star1Flag = true,
                Star2Flag = true,
                Star3Flag = i < 2,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = ServerClock.Now,
            })],
            StagePoint = 420,
            AlreadyReceiveRewardId = [],
        });
    }

    public static void FillPictures(long eventContentId)
    {
        // The first four clues of the table count as found. The save data isn't touched, so those
        // that were never shown on this client still unlock on the board. An event without clues
        // is left alone.
        if (DataManager.Need<EventContentData>().TryGetCollectionInfos(eventContentId, out var pictures))
            ZorvAccount.Instance.EventContentCollection.Sync([.. pictures.Take(4).Select(picture => new EventContentCollectionDB
            {
                EventContentId = eventContentId,
                GroupId = picture.GroupId,
                UniqueId = picture.Id,
                ReceiveDate = ServerClock.Now,
            })], false, false);
    }

    /// <summary>All scenes were seen, but the last one not again.</summary>
    public static void FillStories(EventContentSeasonInfo season)
    {
        // Each recollection story gives two groups, and SkipLast drops one group, not one story:
        // three stories give six groups, of which five remain. Each is entered under the original
        // id and under the run's, ten records in all, because the lobby asks for history by
        // either.
        if (DataManager.Need<EventContentData>().TryGetScenario(season.OriginalEventContentId, out var stories))
            ZorvAccount.Instance.ScenarioHistory.Sync([.. stories.Where(static story => story.IsRecollection)
                .SelectMany(static story => new[] { story.ClearedScenarioGroupId, story.ScenarioGroupId(0) }).SkipLast(1)
                .SelectMany(group => new[] { (Id: season.OriginalEventContentId, group), (Id: season.EventContentId, group) })
                .Select(static told => new ScenarioGroupHistoryDB
                {
                    EventContentId = told.Id,
                    ScenarioGroupUqniueId = told.group,
                    ScenarioType = (long)ScenarioContentType.EventContent,
                    ClearDateTime = ServerClock.Now,
                })]);
    }

    /// <summary>As the server offers them to somebody that hasn't bought anything.</summary>
    public static void FillShops(long eventContentId, Dictionary<ShopCategoryType, ShopInfoDB?> shops)
    {
        var events = DataManager.Need<EventContentData>();
        // The keys are copied, as the loop writes to the same dictionary. Only categories that the
        // caller has already entered get a shop, so an empty dictionary stays empty.
        foreach (var category in shops.Keys.ToList())
        {
            var rows = events.ShopExcels.Where(row => row.EventContentId == eventContentId && row.CategoryType == category);
            // Nothing is set for past purchases, only the limit. A category without rows gets a
            // shop with an empty list.
            shops[category] = new()
            {
                EventContentId = eventContentId,
                Category = category,
                ShopProductList = [.. rows.OrderBy(static row => row.DisplayOrder).Select(row => new ShopProductDB
                {
                    EventContentId = eventContentId,
                    ShopExcelId = row.Id,
                    Category = category,
                    DisplayOrder = row.DisplayOrder,
                    PurchaseCountLimit = row.PurchaseCountLimit,
                })],
            };
        }
    }

    /// <summary>The second box, from which somebody has drawn.</summary>
    public static void FillBox(long eventContentId)
    {
        // The rows are always those of Fair, whatever event is passed, and they are synced under
        // the passed id. Whole-number arithmetic rounds down: an amount of 10 gives 7, and 1 gives
        // 0. ToDictionary throws on a repeated key, so a GroupId may occur only once in the second
        // round.
        if (DataManager.Need<EventContentData>().TryGetBoxGachaShopData(Fair, out var rows))
            ZorvAccount.Instance.EventContentInfo.SyncBoxGachaDB(eventContentId, new() { EventContentId = Fair, Round = 2, PurchaseCount = 9 },
                rows.Where(static row => row.Round == 2).ToDictionary(static row => row.GroupId, static row => row.GroupElementAmount * 3 / 4));
    }

    public static void FillMeetups(long eventContentId)
    {
        // Enters the condition scenario of the first three meetups as cleared, with the scenario
        // type for meetups and not the one that FillStories uses.
        if (DataManager.Need<EventContentData>().TryGetMeetupDatas(eventContentId, out var meetups))
            ZorvAccount.Instance.ScenarioHistory.Sync([.. meetups.Take(3).Select(meetup => new ScenarioGroupHistoryDB
            {
                EventContentId = eventContentId,
                ScenarioGroupUqniueId = meetup.ConditionScenarioGroupId,
                ScenarioType = (long)ScenarioContentType.EventContentMeetup,
                ClearDateTime = ServerClock.Now,
            })]);
    }

    /// <summary>The event's stage that is played on a map.</summary>
    public static EventContentStageInfo? MapOf(long eventContentId) => DataManager.Need<EventContentData>().StageInfos
        .FirstOrDefault(stage => stage.EventContentId == eventContentId && stage.ContentType == ContentType.EventContentMainStage);
}
