/*
 * Checks the tables behind the lobby: cafe guests, the academy, open conditions, loading pictures
 * and hints after a lost battle. Each test writes its rows into in-memory tables, loads the class
 * that reads them and compares its answers. Most rows are given out of order, doubled or with odd
 * spelling, so that sorting, overriding and fallback rules show in the result. The academy also
 * needs other tables loaded and a preprocessing step before it is asked.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class LobbyTableTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void A_cafe_guest_is_what_its_last_row_says()
    {
        tables.With("CafeInteraction",
            new
            {
                CharacterId = 1L,
                FavorEmoticonRewardParcelType = "Item",
                FavorEmoticonRewardId = 5L,
                FavorEmoticonRewardAmount = 1L,
                CafeCharacterState = new[] { " Sit " }
            }, new
            {
                CharacterId = 1L,
                FavorEmoticonRewardParcelType = "Item",
                FavorEmoticonRewardId = 6L,
                FavorEmoticonRewardAmount = 2L,
                CafeCharacterState = new[] { "Dance", "dance" },
                IgnoreIfUnobtained = true,
                IgnoreIfUnobtainedStartDate = "2024-01-01 04:00:00",
                IgnoreIfUnobtainedEndDate = "2024-02-01 04:00:00",
            });
        var cafe = tables.Load<CafeData>();
        // Both rows are for guest 1, and the later one replaces the reward, so item 6 is found and
        // not item 5.
        Assert.True(cafe.TryGetInteractionReward(1, out var reward) && reward!.Key.Id == 6);
        // Unlike the reward, states add up over both rows. They are trimmed and matched without
        // regard to case, so " Sit " answers to "sit", and "Dance" with "dance" lists the guest
        // once.
        Assert.Equal([1], cafe.GetFurnitureInteractionCharacters("sit")!);
        Assert.Equal([1], cafe.GetFurnitureInteractionCharacters("dance")!);
        Assert.True(cafe.TryGetCafeVisitIgnoreInfo(1, out var visit));
        // The blocked period includes its first moment and excludes its last: at 04:00 on 1
        // January the guest stays away, at 04:00 on 1 February the guest may come.
        Assert.False(visit!.CanVisitWhenUnobtained(new DateTime(2024, 1, 1, 4, 0, 0)));
        Assert.True(visit.CanVisitWhenUnobtained(new DateTime(2024, 2, 1, 4, 0, 0)));
    }

    [Fact]
    public void The_academy_opens_with_its_rank()
    {
        tables.WithConstants(new { CommonFavorItemTags = new[] { "Dessert" } })
            .With("AcademyZone", new { Id = 1L, LocationId = 9L, RewardGroupId = 2L })
            .With("AcademyReward", new { Id = 33L, ScheduleGroupId = 2L, OrderInGroup = 3L, LocationRank = 5L },
                new { Id = 31L, ScheduleGroupId = 2L, OrderInGroup = 1L, LocationRank = 1L },
                new { Id = 32L, ScheduleGroupId = 2L, OrderInGroup = 2L, LocationRank = 3L })
            .With("AcademyTicket", new { LocationRankSum = 0L, ScheduleTicktetMax = 3L },
                new { LocationRankSum = 5L, ScheduleTicktetMax = 4L }, new { LocationRankSum = 10L, ScheduleTicktetMax = 5L })
            .With("AcademyMessanger", new { Id = 1L, CharacterId = 7L, MessageGroupId = 30L, MessageKR = "old" },
                new { Id = 2L, CharacterId = 7L, MessageGroupId = 10L })
            .With("AcademyMessanger2", new { Id = 1L, CharacterId = 7L, MessageGroupId = 30L, MessageKR = "new" })
            .With("CharacterAcademyTags", new { Id = 7L });
        // Keep this order: constants, cafe and characters are in place before the academy is
        // loaded and preprocessed.
        tables.Load<ConstData>();
        tables.Load<CafeData>();
        tables.Load<CharacterData>();
        var academy = tables.Load<AcademyData>();
        academy.DataPreprocessing();

        var zone = academy.FindZoneData(1)!;
        // The rows were given as 33, 31, 32 and come out sorted by OrderInGroup.
        Assert.Equal([31, 32, 33], zone.Schedules.Select(schedule => schedule.Id));
        // The schedules need ranks 1, 3 and 5. Rank 4 gets the highest one it reaches, which is
        // 32, and rank 0 reaches none.
        Assert.Equal(32, zone.GetOpenSchedule(4)!.Id);
        Assert.Null(zone.GetOpenSchedule(0));
        // The steps stand at sums 0, 5 and 10. Sum 5 allows 4 tickets and has 10 as its next step,
        // 10 is the last and so has none, and the step before 10 is 5.
        Assert.Equal((4, 10, null, 5),
            (academy.GetAcademyTicketMax(5), academy.GetNextLocationRankSum(5), academy.GetNextLocationRankSum(10),
                academy.GetPrevAcademyTicketExcel(10).LocationRankSum));
        // Id 1 stands in both messenger tables, and the row of the second one wins.
        Assert.True(academy.TryGetMessangerData(1, out var message) && message!.MessageKr == "new");
        Assert.True(academy.TryGetMessageGroupByCharacterId(7, out var groups));
        // Groups come in rising order of key. Group 30 counts two messages because grouping keeps
        // both rows with id 1, although the lookup by id keeps just one.
        Assert.Equal([(10, 1), (30, 2)], groups!.Select(group => (group.Key, group.Count())));
        // Character 7 has a row without tags, so what it likes is the common tag from the
        // constants.
        Assert.True(academy.TryGetCharacterFavorItemTags(7, out var tags) && tags!.Single() == Tag.Dessert);
    }

    [Fact]
    public void The_servers_word_on_a_content_stands_above_the_table()
    {
        tables.With("OpenCondition", new { OpenConditionContentType = "Cafe", AccountLevel = 5L, CampaignStageId = 12L },
            new { OpenConditionContentType = "Raid", AccountLevel = 8L, CampaignStageId = 0L })
            .With("WorldRaidCondition", new { Id = 3L, AfterWhenDate = "", LockUI = new[] { "UIRaid" } });
        var conditions = tables.Load<OpenConditionData>();
        // The server names only the cafe, so its level falls from 5 to 2 while the raid keeps the
        // 8 of its table row.
        conditions.SyncCondition([new OpenConditionDB { ContentType = OpenConditionContent.Cafe, AccountLevel = 2 }]);
        Assert.Equal((2, 8), (conditions.Condition(OpenConditionContent.Cafe)!.AccountLevel,
            conditions.Condition(OpenConditionContent.Raid)!.AccountLevel));
        // The server's condition takes the place of the cafe row instead of adding a third entry.
        Assert.Equal(2, conditions.Conditions.Count);
        // Null drops what the server said, and the cafe goes back to level 5 from the table.
        conditions.SyncCondition(null);
        Assert.Equal(5, conditions.Condition(OpenConditionContent.Cafe)!.AccountLevel);
        Assert.Null(conditions.Condition(OpenConditionContent.Shop));
        Assert.True(conditions.TryGetOpenConditionsFromCampaignStageId(12, false, out _));
        // The raid row has stage 0, which means it is tied to no stage, so asking for 0 must not
        // find it.
        Assert.False(conditions.TryGetOpenConditionsFromCampaignStageId(0, false, out _));
        Assert.True(conditions.TryGetWorldRaidLockUIConditionList("UIRaid", out var ids) && ids!.Single() == 3);
    }

    [Fact]
    public void Loading_pictures_come_by_their_weight()
    {
        static object Picture(long id, int weight) => new { ID = id, DisplayWeight = weight, ImagePathKr = $"{id}" };
        // The picture with weight 0 stands between the other two, so a slip at the edge of a
        // weight range would let it through.
        tables.With("LoadingImage", Picture(20, 3), Picture(15, 0), Picture(10, 1));
        var images = tables.Load<LoadingImageData>();
        var counts = Enumerable.Range(0, 4000).Select(_ => images.GetRandomImagePath()).GroupBy(path => path)
            .ToDictionary(group => group.Key, group => group.Count());
        Assert.Equal(2, counts.Count);
        // With weights 3 and 1, about 3000 and 1000 of the 4000 draws are expected, a ratio of 3.
        // The bounds leave room for chance.
        Assert.InRange(counts["20"] / (double)counts["10"], 2.5, 3.6);
    }

    [Theory]
    [InlineData(TutorialFailureContentType.Raid, "HEAL", 2)]
    [InlineData(TutorialFailureContentType.Raid, "Armour", 3)]
    [InlineData(TutorialFailureContentType.Campaign, "Heal", 4)]
    public void A_lost_battle_gets_the_nearest_hint(TutorialFailureContentType content, string type, long expected)
    {
        // The search narrows by content first and then by type, ignoring case. "HEAL" meets row 2,
        // "Armour" has no row and takes the raid's "None" row 3, and Campaign takes the general
        // row 4 even though the raid has a hint for "Heal".
        tables.With("TutorialFailureImage", new { Id = 2L, Contents = "Raid", Type = "Heal" },
            new { Id = 3L, Contents = "Raid", Type = "None" }, new { Id = 4L, Contents = "None", Type = "" });
        Assert.Equal(expected, tables.Load<TutorialFailureData>().SelectImageExcel(content, type)!.Value.Id);
    }
}
