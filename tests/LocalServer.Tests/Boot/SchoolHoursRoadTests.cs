/*
 * Carries the clock over four in the morning and four in the afternoon for each listed screen, and
 * checks that the screen stays open and the café guests stay the same. The test loops over
 * Screens; Come moves both clocks, first to shortly before the hour and then just past it. Café
 * screens are entered through EnterCafe and the others after Return. After the change a café is
 * entered once more, to see that its data is newer than before.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Guests and rooms change at four, in the morning and in the afternoon, whatever a player is looking at.</summary>
[Collection(World.Collection)]
public sealed class SchoolHoursRoadTests : PlayerAtHome
{
    private const long Office = 1;

    /// <summary>
    /// Keys are screen names, used for opening, for IsThere and in failure messages. UICafe has an
    /// empty action because EnterCafe has already opened it, and the two entries that tap
    /// The&lt;UICafe&gt;() need that same café standing.
    /// </summary>
    private static readonly Dictionary<string, Action> Screens = new()
    {
        [nameof(UIAcademyLobby)] = static () => new ByNameUIOpener(nameof(UIAcademyLobby)).OpenUI(),
        [nameof(UIAcademyLocation)] = static () => UIManager.Instance.OpenAsync<UIAcademyLocation>(static screen => screen.SetData(Office)),
        [nameof(UIAcademyLocationSchedulesPopup)] = static () =>
            UIManager.Instance.OpenAsync<UIAcademyLocationSchedulesPopup>(static popup => popup.SetData(Office)),
        [nameof(UIAcademyMessanger)] = static () => UIManager.Instance.OpenAsync<UIAcademyMessanger>(),
        [nameof(UICumulativeTime)] = static () => UIManager.Instance.OpenAsync<UICumulativeTime>(),
        [nameof(UICafe)] = static () => { },
        [nameof(UICafeInfoPopup)] = static () => The<UICafe>().Tap("cafeInfoButton"),
        [nameof(UICafeCurrencyStackPopup)] = static () => The<UICafe>().Tap("cafeCurrencyStackButton"),
        [nameof(UIFurnitureInventory)] = static () => UIManager.Instance.OpenAsync<UIFurnitureInventory>(),
        [nameof(UIPopup_CafePreset)] = static () => UIManager.Instance.OpenAsync<UIPopup_CafePreset>(),
    };

    /// <summary>
    /// The date part is the starting day of the loop; the first Come replaces the time before any
    /// screen is opened.
    /// </summary>
    private DateTime now = new(2026, 3, 4, 3, 59, 30);

    private static IEnumerable<long> Guests => ZorvAccount.Instance.CafeInfo.GetOrderedVisitorIds();

    [Fact]
    public void Nobody_is_thrown_out_and_new_guests_come_with_the_next_visit()
    {
        game.Clock = () => now;
        GoHome(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 20;
            WinAll(call);
        });
        var day = now.Date;
        foreach (var (screen, open) in Screens)
            foreach (var hour in new[] { 4, 16 })
            {
                // The day advances with the morning hour alone, so time never runs backwards. The
                // first screen gets 5 March at 04:00 and 16:00, the second 6 March at 04:00, and
                // so on.
                day = day.AddDays(hour == 4 ? 1 : 0);
                Come(day.AddHours(hour).AddSeconds(-20));
                // The furniture inventory belongs to the café, but its name lacks the word, so it
                // is named separately.
                var isCafe = screen.Contains("Cafe", StringComparison.Ordinal) || screen == nameof(UIFurnitureInventory);
                if (isCafe)
                    EnterCafe();
                else
                    Return();
                open();
                Await(() => IsThere(screen));
                // ToArray keeps the guests as they are now; Guests itself is read anew at each use
                // and would only be compared with itself. Outside the café seen may be null, which
                // does no harm because it is compared for café screens alone.
                var (guests, seen) = (Guests.ToArray(), ZorvAccount.Instance.CafeInfo.myCafeCache?.LastUpdate);

                // From twenty seconds before the hour to five after it, for example 03:59:40 to
                // 04:00:05, with the screen open all the while.
                Come(day.AddHours(hour).AddSeconds(5));
                Await(static () => UIManager.CanInputLayer.CanInput);
                Assert.True(IsThere(screen), $"{screen} at {now:HH:mm}: {Story}");
                Assert.Equal(guests, Guests);
                // A touch that asks the server doesn't end the visit, either.
                NetworkTaskManager.Send<SessionInfoNetworkTask>();
                world.Frames(60);
                Await(static () => UIManager.CanInputLayer.CanInput);
                Assert.True(IsThere(screen) && !UIManager.Instance.IsOpened<UIPopup_System>(), $"{screen} after {now:HH:mm}: {Story}");
                if (!isCafe)
                    continue;
                EnterCafe();
                // The guests had to stay the same during the visit, so the newer LastUpdate is
                // looked for after entering again.
                Assert.True(ZorvAccount.Instance.CafeInfo.myCafeCache!.LastUpdate > seen, $"{screen}: no new guests at {now:HH:mm}");
            }
    }

    /// <summary>Both clocks have come so far.</summary>
    private void Come(DateTime moment)
    {
        // The game's clock reads this field, so it is set before the client is told; the frames
        // afterwards give open screens time to react to the new hour.
        now = moment;
        ClientTimeWatch.TakeServerTime(now.Ticks);
        world.Frames(90);
    }

    private void EnterCafe()
    {
        Return();
        new ByNameUIOpener(nameof(UICafe)).OpenUI();
        // The condition also acts: at each poll it sends back whatever finished popup lies on top
        // of the café, since several may come one after another. It waits for free input and the
        // end of the animation before doing so, and is fulfilled when the café itself is last in
        // the list.
        Await(static () =>
        {
            if (UIManager.CanInputLayer.CanInput && UIManager.Instance.IsOpened<UICafe>()
                && UIManager.Instance.OpenUIList is [.., not UICafe and { IsAnimationEnd: true } told])
                told.OnBack();
            return IsThere(nameof(UICafe)) && UIManager.Instance.OpenUIList is [.., UICafe];
        }, 60);
        world.Frames(60);
    }
}
