/*
 * Checks the rules of daily life at school: message threads, places and their ranks, visits, gifts
 * and the cafe. A test that needs game data first describes its rows with TablesInMemory.With,
 * then calls Load, which puts them into the data classes that the static services read. Player
 * objects are built by hand and passed in as arguments. Disposing the tables ends each test, and
 * the shared collection keeps tests on the same static data from overlapping.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Rules;

[Collection("Static game data")]
public sealed class SchoolLifeTests : IDisposable
{
    private const long Ren = 7;
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// Call it after the rows have been described with With, as loading is what reads them.
    /// Characters and academy data also need their preprocessing step before the services use them.
    /// </summary>
    private void Load()
    {
        tables.WithConstants();
        tables.Load<ConstData>();
        tables.Load<CafeData>();
        tables.Load<CharacterData>().DataPreprocessing();
        tables.Load<FavorData>();
        tables.Load<ItemData>();
        tables.Load<AcademyData>().DataPreprocessing();
    }

    /// <summary>
    /// One row of the messenger table; the property names must match its columns. The defaults
    /// describe a message without any condition.
    /// </summary>
    private static object Message(long id, long group, long next, string condition = "None", long value = 0, long schedule = 0) =>
        new
        {
            Id = id,
            CharacterId = Ren,
            MessageGroupId = group,
            NextGroupId = next,
            MessageCondition = condition,
            ConditionValue = value,
            PreConditionFavorScheduleId = schedule
        };

    [Theory]
    [InlineData(0, 1, 0, "10 20", "the chain ends with the group that waits for a reply")]
    [InlineData(20, 1, 0, "30", "without a reply the first one's way is taken")]
    [InlineData(20, 1, 22, "40", "the chosen reply leads on, until more favour is needed")]
    [InlineData(40, 5, 0, "50", "which has come; then a schedule is missing")]
    [InlineData(60, 5, 0, "", "a chain that leads back is over")]
    public void Messages_arrive_one_after_the_other(long latest, int favorRank, long reply, string expected, string why)
    {
        // The groups run 10, 20, then 30 or 40, then 50, 60 and back to 10. Group 20 holds two
        // answers: message 21 leads to 30 and message 22 to 40. Group 50 needs favour rank 5, and
        // group 60 needs schedule 3. With latest 20 and no reply, the walk takes 21's way to 30
        // and stops before 50, as the rank is 1.
        tables.With("AcademyMessanger", Message(1, 10, 20), Message(21, 20, 30, "Answer"), Message(22, 20, 40, "Answer"),
            Message(31, 30, 50, "Feedback"), Message(41, 40, 50), Message(51, 50, 60, "FavorRankUp", 5), Message(61, 60, 10, schedule: 3));
        Load();
        var character = new CharacterDB { UniqueId = Ren, FavorRank = favorRank };
        ChirrupChoiceDB[] choices = reply == 0 ? [] : [new() { MessageGroupId = 20, ChosenMessageId = reply }];
        Assert.True(expected == string.Join(' ', ChirrupDBService.CalcNewArrivalMessageGroupIds(latest, character, null, choices)!), why);
        // The history is checked in two kinds of row. With reply 22 the way to 40 is 10, 20, 40;
        // without a reply the first answer is followed and gives 10, 20, 30. In the other rows
        // both sides are null and the line checks nothing.
        Assert.Equal(reply == 22 ? [10, 20, 40] : latest == 40 ? [10, 20, 30] : null,
            latest is 20 or 40 && (reply == 22 || latest == 40) ? ChirrupDBService.RestoreMessageGroupHistory(40, character, choices)
                : null);
        // Without a character the result is null, not an empty list.
        Assert.Null(ChirrupDBService.CalcNewArrivalMessageGroupIds(0, null, null, null));
    }

    [Theory]
    [InlineData(null, 1, 1, 0, true, "her first message begins the thread")]
    [InlineData(0L, 3, 2, 0, false, "an old message waits, and the bond has brought none")]
    [InlineData(0L, 5, 4, 0, true, "the bond has brought one")]
    [InlineData(0L, 6, 5, 0, false, "it had done so before")]
    [InlineData(50L, 5, 5, 3, true, "a meeting has brought one")]
    [InlineData(60L, 9, 8, 0, false, "all is read")]
    public void Only_news_makes_her_thread_the_newest(long? latest, int bond, int before, long meeting, bool expected, string why)
    {
        // Group 10 is free, 50 needs favour rank 5 and 60 needs schedule 3. Rising from 4 to 5
        // therefore brings news, while 2 to 3 and 5 to 6 do not, even though older groups are
        // still unread.
        tables.With("AcademyMessanger", Message(1, 10, 50), Message(51, 50, 60, "FavorRankUp", 5), Message(61, 60, 0, schedule: 3));
        Load();
        var thread = latest is long read ? new ChirrupOutLineDB { LatestMessageGroupId = read } : null;
        var now = new DateTime(2026, 3, 4);
        // The last argument names the cause: a meeting if there was one, otherwise the rise from
        // the earlier bond. A null result counts as no news, because its date cannot equal now.
        var told = ChirrupDBService.Arrive(thread, new CharacterDB { UniqueId = Ren, FavorRank = bond }, [meeting], null, now,
            meeting > 0 ? ChirrupDBService.OfMeeting(meeting) : ChirrupDBService.OfBond(before));
        Assert.True(expected == (told?.LastUpdateDate == now), why);
    }

    [Fact]
    public void A_place_opens_to_who_has_students_of_its_schools()
    {
        static object Student(long id, string school) =>
            new { Id = id, School = school, TacticEntityType = "Student", ProductionStep = "Release" };
        tables.With("Character", Student(1, "Aldermoor"), Student(2, "Aldermoor"), Student(3, "Brightwater"))
            .With("AcademyLocation", Place(1, ("Aldermoor", 2), ("None", 0)), Place(2, ("Brightwater", 0)), Place(3, ("Cinderfield", 1)));
        Load();
        // Two students of Aldermoor open place 1, and its "None" entry asks for nothing. Place 2
        // stays shut although its count is 0: at least one student of Brightwater is still needed,
        // as the next line shows.
        Assert.Equal([1], Opened(1, 2));
        Assert.Equal([2], Opened(1, 3));
        // All three students are owned, but place 1 is already there, so only the new place is
        // returned.
        Assert.Equal([2], AcademyService.CreateAcademyLocationDB([new() { LocationId = 1 }],
            [.. new long[] { 1, 2, 3 }.Select(id => new CharacterDB { UniqueId = id })])!.Select(place => place.LocationId));

        static object Place(long id, params (string School, long Count)[] asked) =>
            new
            {
                Id = id,
                OpenCondition = asked.Select(school => school.School).ToArray(),
                OpenConditionCount = asked.Select(school => school.Count).ToArray()
            };
        static IEnumerable<long> Opened(params long[] owned) =>
            AcademyService.CreateAcademyLocationDB(null,
                [.. owned.Select(id => new CharacterDB { UniqueId = id })])!.Select(place => place.LocationId);
    }

    /// <summary>
    /// The place starts at rank 1 with 50 points, and ranks 1 and 2 need 100 each. A gain of 180
    /// makes 230, which pays for both ranks; the remaining 30 are dropped at the last rank. A loss
    /// of 100 stops at 0 and never lowers the rank.
    /// </summary>
    [Theory]
    [InlineData(40, 1, 90)]
    [InlineData(50, 2, 0)]
    [InlineData(180, 3, 0)]
    [InlineData(-100, 1, 0)]
    public void A_place_rises_with_experience(long gained, long rank, long exp)
    {
        tables.With("AcademyLocationRank", new { Rank = 1L, RankExp = 100L }, new { Rank = 2L, RankExp = 100L }, new { Rank = 3L });
        Load();
        var place = new AcademyLocationDB { Rank = 1, Exp = 50 };
        AcademyService.ApplyLocationExpFeed(place, gained);
        Assert.Equal((rank, exp), (place.Rank, place.Exp));
        Assert.Throws<DataException>(() => AcademyService.ApplyLocationExpFeed(new() { Rank = -1 }, 5));
    }

    [Fact]
    public void Only_visitors_whom_the_player_owns_gain_and_draw()
    {
        tables.With("Item", new { Id = 1L });
        Load();
        var schedule = new AcademyScheduleData
        {
            FavorExp = 10,
            ExtraFavorExp = 5,
            ExtraFavorExpProb = 10000,
            SecretStoneProb = 5000,
            SecretStoneAmount = 2
        };
        var random = new PseudoRandom(1);
        VisitingCharacterDB[] visitors = [new() { UniqueId = 1 }, new() { UniqueId = 2 }];
        Assert.True(AcademyService.TryGetVisitCharacterFavorAndSecretStoneParcel(random, visitors, [new() { UniqueId = 1 }], schedule,
            out var extra, out var favor, out _));
        // Only visitor 1 is owned, so the sum is 10 + 5 = 15 for one character. The sequence
        // counts the numbers drawn: just one, so visitor 2 must not use up any.
        Assert.Equal((1, 15, 1), (extra.Count, favor.Sum(parcel => parcel.Amount), random.Sequence));
    }

    [Theory]
    [InlineData(1, 2, true)]
    [InlineData(0, 1, false)]
    [InlineData(-5, 1, false)]
    [InlineData(1, 4, false)]
    public void Gifts_raise_favour_as_far_as_they_are_there(long first, long second, bool isGiven)
    {
        // Gift 100 shares two tags with her, but MaxGiftTags counts only one: 20 × (1 + 1) = 40.
        // Gift 200 shares none, so two of them give 2 × 30 = 60.
        tables.With("Item", new { Id = 100L, Tags = new[] { "Dessert", "Books" }, MaxGiftTags = 1, StackableFunction = 20 },
            new { Id = 200L, Tags = new[] { "Game" }, MaxGiftTags = 3, StackableFunction = 30 })
            .With("CharacterAcademyTags", new { Id = Ren, FavorItemTags = new[] { "Dessert", "Books" } })
            .With("Character", new { Id = Ren, DefaultStarGrade = 1, MaxStarGrade = 5, TacticEntityType = "Student", FavorLevelupType = 1 })
            .With("CharacterTranscendence", new { CharacterId = Ren, MaxFavorLevel = new[] { 10, 20 } })
            .With("FavorLevel", new { Level = 1L, ExpType = new[] { 50L } }, new { Level = 2L, ExpType = new[] { 500L } });
        Load();
        var character = new CharacterDB { UniqueId = Ren, StarGrade = 1, FavorRank = 1 };
        ItemDB[] items = [new() { ServerId = 1, UniqueId = 100, StackCount = 3 }, new() { ServerId = 2, UniqueId = 200, StackCount = 3 }];
        var request = new ConsumeRequestDB(new Dictionary<long, long> { [1] = first, [2] = second });
        Assert.Equal(isGiven, CafeService.CanGiveGiftToCharacter(character, request, items, out var rewards, out var cost));
        // The total is 100 points. Rank 1 takes 50 of them, which leaves rank 2 with 50. A refused
        // request must leave the character as she was.
        Assert.Equal(isGiven ? (2, 50) : (1, 0), (character.FavorRank, character.FavorExp));
        if (!isGiven)
            return;
        // The amounts are running totals, not single gains: 40 after the first gift, then 40 + 60
        // = 100.
        Assert.Equal([40, 100], rewards!.Select(reward => reward.Amount));
        Assert.Equal(2, cost!.ItemDBs.Count);
    }

    [Fact]
    public void A_visitor_is_touched_after_more_than_three_hours()
    {
        var touched = new DateTime(2024, 3, 1, 12, 0, 0);
        var cafe = new CafeDB { CafeVisitCharacterDBs = { [Ren] = new() { UniqueId = Ren, LastInteractTime = touched } } };
        // The limit itself is still too early: at exactly three hours the answer is null, and one
        // tick later she can be touched.
        Assert.Null(CafeService.GetInteractableCafeCharacter(cafe, Ren, touched.AddHours(3)));
        Assert.NotNull(CafeService.GetInteractableCafeCharacter(cafe, Ren, touched.AddHours(3).AddTicks(1)));
        Assert.True(CafeService.CanSummonCharacterByCoolTime(cafe, touched) && !CafeService.CanSummonCharacterByCoolTime(null, touched));
    }

    [Fact]
    public void Furniture_brings_as_many_tags_as_the_cafe_holds()
    {
        // Pieces count in the order of ItemDeploySequence, not of the list. Piece 1 brings Dessert
        // and Books, which fills the limit of two different tags. Game from piece 2 is then left
        // out, while further Dessert and Books still add up, to 2 each. The piece in the inventory
        // brings nothing.
        tables.With("Furniture", Piece(1, "Furnitures", "Dessert", "Books"), Piece(2, "Furnitures", "Game", "Dessert"),
            Piece(3, "Interiors", "Books"), Piece(4, "Interiors"))
            .With("CafeRank", new { Rank = 1L, TagCountMax = 2L });
        Load();
        var cafe = new CafeDB
        {
            CafeRank = 1,
            FurnitureDBs = [Put(12, 2, 2), Put(11, 1, 1), Put(13, 3, 3),
                new() { ServerId = 14, UniqueId = 4, Location = FurnitureLocation.Inventory }]
        };
        Assert.Equal([(Tag.Dessert, 2), (Tag.Books, 2)], TagService.Extract(cafe).Select(tag => (tag.Key, tag.Value)));
        // Piece 14 is a wallpaper that is not yet placed, and 13 is the wallpaper on the floor
        // that it would replace.
        Assert.Equal(13, CafeService.FindPreviousInterior(cafe, cafe.FurnitureDBs[3])!.ServerId);

        // The comparison needs a clone with furniture of its own; if the pieces were shared, both
        // cafes would change together and 14 could not be found. Two equal cafes give 0.
        var after = cafe.Clone();
        after.FurnitureDBs[3].Location = FurnitureLocation.Floor;
        Assert.Equal((14, 0), (CafeService.FindDeploiedFurnitureServerId(cafe, after),
            CafeService.FindDeploiedFurnitureServerId(cafe, cafe)));
        // Zero values are left out of the text, and a missing one is read back as 0.
        var text = CafeService.SerializeItemCoordinate(new() { PositionY = 2.5f, Rotation = 90 })!;
        Assert.Equal("""{"PositionY":2.5,"Rotation":90.0}""", text);
        Assert.Equal((0, 2.5f, 90), CafeService.DeserializeItemCoordinate(text));

        static object Piece(long id, string category, params string[] tags) =>
            new { Id = id, Category = category, SubCategory = category == "Interiors" ? "Wallpaper" : "Table", Tags = tags };
        static FurnitureDB Put(long id, long kind, long order) =>
            new() { ServerId = id, UniqueId = kind, Location = FurnitureLocation.Floor, ItemDeploySequence = order };
    }
}
