/*
 * Moves a guest's clock across the edges of limited-time content and checks what the server
 * answers on either side. The tests set Now, send requests through the guest and compare refusal
 * codes, lists or notification flags, so no real time passes. Days turn at 04:00 here, which is
 * why the tests step to one second before an edge or eight hours past the last evening.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>What is there for an evening or some days only, and how the player hears of it.</summary>
public sealed class FewDaysTests
{
    /// <summary>
    /// Thursday 19 March 2026 at 20:00; eight hours later it is 04:00 on the 20th, when the notices
    /// and the lantern item are expected to be gone.
    /// </summary>
    private static readonly DateTime LastEvening = new(2026, 3, 19, 20, 0, 0);

    [Fact]
    public void The_fairs_recruitment_opens_for_three_days_and_brings_what_its_page_tells()
    {
        using var guest = new Guest { Now = new(2026, 3, 10, 3, 59, 59) };
        // Pays for the draws expected to succeed, so that a refusal can only be about the opening
        // times.
        guest.Give(ParcelType.Currency, (long)CurrencyTypes.GemBonus, 5000);
        var draw = new Func<ShopBuyGacha3Request>(static () => new() { ShopUniqueId = 1003, GoodsId = 10510 });
        // The opening is inclusive and the end exclusive: from 04:00 on the 10th to 04:00 on the
        // 13th is exactly 72 hours.
        foreach (var (time, refusal) in new[]
        {
            ("10 03:59:59", WebAPIErrorCode.ShopNotOpened), ("10 04:00:00", WebAPIErrorCode.None), ("13 03:59:58", WebAPIErrorCode.None),
            ("13 04:00:00", WebAPIErrorCode.ShopNotOpened),
        })
        {
            guest.Now = DateTime.Parse("2026-03-" + time, System.Globalization.CultureInfo.InvariantCulture);
            // The time is part of both tuples only so that a failure shows which row it came from.
            Assert.Equal((time, refusal), (time, guest.Refusal(draw())));
        }
        Assert.Contains("SSR 20.0%", RatesPage.Write(SampleWorld.Tables, 1001));
    }

    [Fact]
    public void One_stage_of_a_chase_that_rests_is_open_all_day()
    {
        // A Wednesday.
        using var guest = new Guest();
        List<long> Extra() => guest.Ask<WeekDungeonListResponse>(new WeekDungeonListRequest()).AdditionalStageIdList!;
        WebAPIErrorCode Enter(long stage) => guest.Refusal(new WeekDungeonEnterBattleRequest { StageUniqueId = stage, EchelonIndex = 1 });
        // Writes the clear straight into the stage records without a battle, so it also works for
        // a stage that Enter is refused.
        void Win(long stage) => guest.Do(call => call.Change(Books.Stages).WeekDungeons.Add(
            new() { AccountServerId = call.Account, StageUniqueId = stage, StarGoalRecord = new() { [StarGoalType.Clear] = 1 } }));

        var first = Assert.Single(Extra());
        // Any other refusal is accepted here; only the closed day is ruled out.
        Assert.NotEqual(WebAPIErrorCode.WeekDungeonNotOpenToday, Enter(first));
        Win(first);
        Assert.Equal([first], Extra());
        Assert.Equal(WebAPIErrorCode.WeekDungeonNotOpenToday, Enter(first + 1));
        Win(first + 1);
        // The open stage is the furthest one cleared, or the first if none is: no clears give
        // first, a clear of first still gives first, and a clear of first + 1 moves it on.
        Assert.Equal([first + 1], Extra());
        // A Saturday, on which no additional stage is listed.
        guest.Now = new(2026, 3, 7, 12, 0, 0);
        Assert.Empty(Extra());
    }

    [Fact]
    public void On_an_events_last_evening_everybody_is_told_in_the_middle_of_a_call()
    {
        using var guest = new Guest { Now = LastEvening.AddSeconds(-1) };
        // The flag is read from an item list, a call that has nothing to do with notices.
        bool IsTold() => guest.Ask<ItemListResponse>(new ItemListRequest()).ServerNotification.HasFlag(ServerNotificationFlag.NewToastDetected);
        List<ToastDB> Notices() => guest.Ask<ToastListResponse>(new ToastListRequest()).ToastDBs!;

        Assert.Equal((false, 0), (IsTold(), Notices().Count));
        guest.Now = LastEvening;
        // Tuple items are evaluated left to right, so the first call carries the flag and the
        // second no longer does: the player is told once.
        Assert.Equal((true, false), (IsTold(), IsTold()));
        Assert.Equal(["LastEvening_814", "LastEvening_818"], Notices().Select(static notice => notice.ToastId).Order());
        guest.Now = LastEvening.AddHours(8);
        Assert.Empty(Notices());
    }

    [Fact]
    public void An_invitation_written_on_a_lantern_turns_into_gold_when_the_fair_ends()
    {
        const long ofMarch = 92403;
        using var guest = new Guest { Now = LastEvening };
        guest.Give(ParcelType.Item, ofMarch, 2);
        Assert.Empty(guest.Ask<ItemListResponse>(new ItemListRequest()).ExpiryItemDBs!);
        guest.Now = LastEvening.AddHours(8);
        // The item list that follows the end reports the stack of two as a single expired entry.
        Assert.Equal(ofMarch, Assert.Single(guest.Ask<ItemListResponse>(new ItemListRequest()).ExpiryItemDBs!).UniqueId);
        Assert.Contains(guest.Ask<MailListResponse>(new MailListRequest()).MailDBs!,
            static letter => letter.Type == MailType.ExpiryChangeItem && letter.ParcelInfos!.Exists(static parcel => parcel.Amount == 10_000));
    }
}
