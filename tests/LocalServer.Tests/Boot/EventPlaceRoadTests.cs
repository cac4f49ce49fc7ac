/*
 * Attends one schedule of an event's location five times, checks what each visit costs and what
 * the fifth changes, then asks the server for two visits that it must refuse. Place and Purse read
 * the account anew at each use, so they show what the latest answer brought. Refusal turns the
 * server's error into a code that can be compared.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>An event's own place: bells are rung there with the students who happen to be around.</summary>
[Collection(World.Collection)]
public sealed class EventPlaceRoadTests : PlayerAtHome
{
    private const long Event = 809, Bells = 8090;

    private static EventContentLocationDB Place => ZorvAccount.Instance.EventContentLocation.EventContentLocation!;

    private static long Purse => ZorvAccount.Instance.ItemInventory.GetCountSum(Bells);

    [Fact]
    public void It_takes_what_it_says_grows_and_has_other_guests_after_five_visits()
    {
        GoHome(static call =>
        {
            WinAll(call);
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, Bells, 1000)]);
        });
        HearNews();
        OpenEvent(Event);
        var door = The<UIEventLobby>().menuController.GetComponentsInChildren<ZorvButton>()
            .First(static button => button.GetComponentInChildren<Label>()?.Text == "축제 거리");
        door.Tap();
        AwaitScreen<UIAcademyLocation>();
        Assert.Equal((1, 0), (Place.Rank, Place.ScheduleCount));
        for (var visit = 1; visit <= 5; visit++)
        {
            var before = Purse;
            Await(static () => UIManager.CanInputLayer.CanInput);
            UIManager.Instance.OpenAsync<UIAcademyScheduleInfoPopup_event>(static popup => popup.SetData(8092101, 80921));
            Await(Stands<UIAcademyScheduleInfoPopup_event>);
            The<UIAcademyScheduleInfoPopup_event>().Tap("startSchedulebutton");
            Await(() => Purse == before - 30);
            AwaitScreen<UIAcademyLocation>();
            // The count runs 1, 2, 3, 4 and returns to 0 with the fifth visit, as 5 % 5 is 0; that
            // visit also lifts the rank from 1 to 2.
            Assert.Equal(visit % 5, Place.ScheduleCount);
        }
        Assert.Equal(2, Place.Rank);
        // Zone 80921 has just been visited five times, so it is the count of 6 that is refused.
        // Zone 80924 is refused even for one visit.
        Assert.Equal(WebAPIErrorCode.EventContentLocationScheduleCanNotAttend, Refusal(80921, 6));
        Assert.Equal(WebAPIErrorCode.EventContentLocationScheduleCanNotAttend, Refusal(80924, 1));
    }

    private WebAPIErrorCode Refusal(long zone, long count)
    {
        // None means that the server agreed. An internal error is not caught, so a breakdown fails
        // the test as itself instead of passing for a refusal.
        try
        {
            Ask<EventContentLocationAttendScheduleResponse>(new EventContentLocationAttendScheduleRequest
            {
                EventContentId = Event,
                ZoneId = zone,
                Count = count,
            }, ZorvAccount.Instance.AccountInfo.SessionKey);
            return WebAPIErrorCode.None;
        }
        catch (Exception error) when (GameServer.CodeOf(error) is var code and not WebAPIErrorCode.InternalServerError)
        {
            return code;
        }
    }
}
