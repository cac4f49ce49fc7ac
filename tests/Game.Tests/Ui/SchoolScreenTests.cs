using System.Reflection;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>Screens of an afternoon with the students.</summary>
[Collection(World.Collection)]
public sealed class SchoolScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void Visits_at_once_are_as_many_as_the_place_and_the_purse_allow_however_often_they_tell_of_themselves()
    {
        const long Place = 99, Cake = 500;
        SampleAccount.Fill();
        var account = ZorvAccount.Instance;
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
            for (var i = 0; i < 5; i++)
                Tap(popup.plusButton);
            Assert.Equal("3", popup.countLabel.Text);
            Own(100);
            for (var i = 0; i < 3; i++)
                MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
            for (var i = 0; i < 5; i++)
                Tap(popup.plusButton);
            Assert.Equal("4", popup.countLabel.Text);
            Assert.False(popup.plusButton.IsActive);
        }
        finally
        {
            places.Remove(Place);
            account.EventContentLocation.Clear();
        }
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(450, 0.1)]
    [InlineData(900, 0.2)]
    [InlineData(1800, 0.3)]
    [InlineData(99_999, 1)]
    public void Each_goal_of_the_play_time_takes_an_equal_part_of_the_gauge(double played, float share) =>
        Assert.Equal(share, UICumulativeTime.ShareOf([12600, 900, 2700, 5400, 9000], played), 3);
}
