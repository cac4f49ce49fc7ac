/*
 * Checks the screens around visits to the students: choosing how many visits to make, the map of a
 * place, the visit itself, its results, a long sweep and the gauge of play time. Each test loads
 * the sample world through its base class, feeds a screen directly with data and reads what is
 * active on it. Where a limit or a delay matters, the test builds it itself, with an added place
 * or a source that holds an asset back.
 */
using System.Reflection;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>Screens of an afternoon with the students.</summary>
[Collection(World.Collection)]
public sealed class SchoolScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void Visits_at_once_are_as_many_as_the_place_and_the_purse_allow_however_often_they_tell_of_themselves()
    {
        // A visit costs three cakes, and four of the ten visits are left after six. Nine cakes
        // therefore allow three visits, while a hundred would pay for 33 and the place stops them
        // at four.
        const long Place = 99, Cake = 500;
        SampleAccount.Fill();
        var account = ZorvAccount.Instance;
        // Syncs the same server id each time, so the stack's count changes and no second stack is
        // added.
        void Own(int cakes) => account.ItemInventory.Sync([new ItemDB { ServerId = 7, UniqueId = Cake, StackCount = cakes }], true);
        // No event has a place of its own yet.
        var places = (Dictionary<long, EventContentLocationData>)typeof(EventContentData)
            .GetField("eventContentLocationsByLocationId", BindingFlags.Instance | BindingFlags.NonPublic)!
            .GetValue(DataManager.Need<EventContentData>())!;
        places[Place] = new() { LocationId = Place, ScheduleCost = new(ParcelType.Item, Cake, 3), LocationResetScheduleCount = 10 };
        account.EventContentLocation.Sync(new() { LocationId = Place, Rank = 1, ScheduleCount = 6 });
        try
        {
            Own(9);
            var popup = Open<UIAcademyScheduleInfoPopup_event>();
            popup.SetData(0, 0);
            // Five taps are more than either limit allows, so the count has to stop by itself.
            for (var i = 0; i < 5; i++)
                Tap(popup.plusButton);
            Assert.Equal("3", popup.countLabel.Text);
            Own(100);
            // Repeated messages about the purse must leave the limit right and must not make one
            // tap count several times.
            for (var i = 0; i < 3; i++)
                MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
            for (var i = 0; i < 5; i++)
                Tap(popup.plusButton);
            Assert.Equal("4", popup.countLabel.Text);
            Assert.False(popup.plusButton.IsActive);
        }
        finally
        {
            // The added place sits in the loaded table and the visit count in the shared account,
            // so both are taken out even when a check fails.
            places.Remove(Place);
            account.EventContentLocation.Clear();
        }
    }

    [Theory]
    [InlineData("ui/parts/AcademyMap_2")]
    [InlineData("UIs/00_Images/SchoolMap/Map_2")]
    public void A_place_that_is_chosen_while_the_screen_still_moves_is_waited_for_and_so_is_its_picture(string part)
    {
        // The source holds back the one part named by the case, either the map or its picture,
        // until Comes is set. It must be installed before the screen asks for its assets.
        var late = new LateSource(AssetLoader.Source, part);
        AssetLoader.Source = late;
        AssetLoader.LoadNow("ui/parts/AcademyMap_1");
        Manager.OpenAsync<UIAcademyLocation>(static screen => screen.Sample(), static screen => screen!.SetData(2));
        Assert.True(World.Until(static () => UIManager.Instance.Get<UIAcademyLocation>() is { IsAnimationEnd: true }));
        World.Frames(30);
        // While the part is missing the screen finishes its animation, shows no error popup and no
        // half-finished map.
        Assert.False(Manager.IsOpened<UIPopup_System>());
        Assert.Null(Manager.Get<UIAcademyLocation>()!.GetComponentInChildren<UIAcademyMap>());
        late.Comes.Set();
        Assert.True(World.Until(() => Manager.Get<UIAcademyLocation>()!.GetComponentInChildren<UIAcademyMap>() != null));
        // The picture is large, and goes with the map.
        Assert.DoesNotContain(ResourceService.HandleTable.Keys, static address => address.Contains("schoolmap/map_", StringComparison.Ordinal));
    }

    [Fact]
    public void An_afternoon_shows_those_that_came_along_and_what_it_did_for_each()
    {
        var students = SampleAccount.Fill().CharacterInventory.All.Select(static student => student.CharacterExcel).Take(3).ToList();
        var schedule = DataManager.Need<AcademyData>().ZoneData.First().Schedules[0];
        // The visitor with id 1 is not one of the three students, and no companion picture is
        // expected for that id.
        List<VisitingCharacterDB> visitors = [new() { UniqueId = 1 },
            .. students.Select(static row => new VisitingCharacterDB { UniqueId = row.Id })];
        var room = Open<UIAcademyScheduleProgress>(screen => screen.SetData(schedule, visitors, null));
        var companions = Seen(room.companions).ToList();
        Assert.Equal(students.Select(static row => "UIs/00_Images/SchoolMap/Companion_" + row.Id), companions);
        // A visit without visitors must also clear the pictures that the same screen showed
        // before.
        room.SetData(schedule, null, null);
        Assert.Empty(Seen(room.companions));
        Manager.Close(room);

        var result = Open<UIAcademyScheduleResult>(screen => screen.SetData("", visitors,
            [.. students.Select(static row => new ParcelInfo(ParcelType.FavorExp, row.Id, 15))], [], null, null));
        var icons = Seen(result.parcelList.GetComponentsInChildren<UISmallParcelCard>().Select(static card => card.Texture)).ToList();
        // Three different pictures prove that each student has a card of her own and not three
        // times the same one.
        Assert.Equal(3, icons.Distinct().Count());
        // Source addresses are in lower case, so the icons are lowered before the lookup. This
        // finds addresses that are well formed but lead to no asset.
        Assert.All(icons.Concat(companions), static icon => Assert.True(AssetLoader.Source.Find(icon.ToLowerInvariant()) != null, icon));

        // Pictures that are switched off, themselves or through a parent, don't count as seen.
        static IEnumerable<string> Seen(IEnumerable<Picture> pictures) =>
            pictures.Where(static picture => picture.SceneObject.ActiveInHierarchy).Select(static picture => picture.Address);
    }

    [Fact]
    public void A_long_sweep_ends_with_its_last_run_in_view()
    {
        SampleAccount.Fill();
        // Sixteen runs get the indexes 0 to 15, so the last one is 15 below.
        var screen = Open<UISweepResult>(static screen => screen.SetData(null,
            [.. Enumerable.Range(0, 16).Select(static _ => new List<ParcelInfo> { new(CurrencyTypes.Gold, 600) })]));
        var runs = screen.scrollController;
        Assert.True(World.Until(() => !runs.IsPlaying, 20));
        // Lets the list come to rest after its last run before positions are read.
        World.Frames(60);
        var last = runs.UIElements.Single(static row => row.SceneObject.ActiveSelf && row.myIndex == 15);
        var seen = runs.Panel!.FinalRegion;
        var place = runs.ScrollView.Transform.ToLocal(last.Transform.Position).Y;
        // The row's position, measured in the scroll view, must lie at most one row's height above
        // the lower edge of the visible region.
        Assert.InRange(place, seen.Bottom, seen.Bottom + runs.ScaledItemSize);
    }

    /// <summary>
    /// Five goals give each a fifth of the gauge, however far apart they are. 450 is half of the
    /// first goal, 900, and gives 0.1; 1800 lies halfway between 900 and 2700 and gives 0.2 + 0.1 =
    /// 0.3. Time beyond the last goal stays at 1. The goals are passed out of order, so the method
    /// can't rely on their order.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(450, 0.1)]
    [InlineData(900, 0.2)]
    [InlineData(1800, 0.3)]
    [InlineData(99_999, 1)]
    public void Each_goal_of_the_play_time_takes_an_equal_part_of_the_gauge(double played, float share) =>
        Assert.Equal(share, UICumulativeTime.ShareOf([12600, 900, 2700, 5400, 9000], played), 3);
}
