namespace Zorv.LocalServer;

/// <summary>
/// A clock that was ahead for a while leaves times behind that are still to come. Whatever rests, grows or is limited would wait for them:
/// it waits from now.
/// </summary>
internal static class ClockSetBack
{
    /// <summary>At a login, before anything is counted.</summary>
    public static void Settle(ServerCall call)
    {
        var (now, isChanged) = (call.Now, false);
        Look(Books.Purse, purse => BringAll(purse.UpdateTimeDict));
        Look(Books.Cafe, cafe =>
        {
            BringAll(cafe.UpdateTimeDict);
            cafe.LastSummonDate = cafe.LastSummonDate is DateTime last ? Bring(last) : null;
            foreach (var guest in cafe.CafeVisitCharacterDBs.Values)
                guest.LastInteractTime = Bring(guest.LastInteractTime);
        });
        Look(Books.Arena, arena =>
        {
            // A rest that has just begun goes on.
            if (arena.RestsUntil > now.AddMilliseconds(ConstData.ArenaData.AttackCoolTime))
                arena.RestsUntil = Bring(arena.RestsUntil);
            arena.TimeRewardSince = Bring(arena.TimeRewardSince);
            arena.DailyRewardTaken = Bring(arena.DailyRewardTaken);
        });
        Look(Books.Minigames, games => games.Songs.ForEach(song => song.ClearDate = Bring(song.ClearDate)));
        Look(Books.Shops, shops =>
        {
            BringPurchases(shops);
            shops.FreeRecruits.ForEach(free => free.LastUpdateDate = Bring(free.LastUpdateDate));
        });
        foreach (var season in EventSeasons.Running(call))
            Look(Books.Event(season.EventContentId), played => BringPurchases(played.Shop));
        Look(Books.Lent, slots => slots.ForEach(slot => slot.DeployDate = Bring(slot.DeployDate)));
        Look(Books.Rents, rents => rents.ForEach(rent => rent.RentDate = Bring(rent.RentDate)));
        Look(Books.Friends, friends => BringAll(friends.Sent));
        // The last stamp tells which comes next, so their order stays.
        Look(Books.Attendance, books =>
        {
            foreach (var (days, last) in books.ConvertAll(static book => (book.AttendedDay, book.LastAttendedDate)))
                foreach (var (day, time) in days.Where(stamp => stamp.Value > now).ToArray())
                    days[day] = time - (last - Bring(last));
        });
        Look(Books.Crafts, crafts => crafts.ForEach(craft => (craft.StartTime, craft.EndTime) = BringWork(craft.StartTime, craft.EndTime)));
        Look(Books.ShiftingCrafts,
            crafts => crafts.ForEach(craft => (craft.StartTime, craft.EndTime) = BringWork(craft.StartTime, craft.EndTime)));
        Look(Books.Raid, raids => EndRoomToCome(ContentType.Raid, raids.Room));
        Look(Books.EliminateRaid, raids => EndRoomToCome(ContentType.EliminateRaid, raids.Room));
        Look(Books.Clubs, clubs =>
        {
            if (clubs.Left.TryGetValue(call.Account, out var left))
                clubs.Left[call.Account] = Bring(left);
            if (clubs.Clubs.Find(club => club.Find(call.Account) != null) is not Club own)
                return;
            var self = own.Find(call.Account)!;
            self.AppliedDate = Bring(self.AppliedDate);
            own.Founded = own.Founded is DateTime founded ? Bring(founded) : null;
        });

        void Look<T>(Book<T> book, Action<T> look) where T : class, new()
        {
            isChanged = false;
            look(call.Read(book));
            if (isChanged)
                call.Change(book);
        }

        DateTime Bring(DateTime time)
        {
            isChanged |= time > now;
            return time > now ? now : time;
        }

        void BringPurchases(ShopBook shops) =>
            shops.Purchases.ForEach(bought => bought.LastPurchaseDate = Bring(bought.LastPurchaseDate));

        // The lobby lists the bosses of the season that runs: any other room could be neither entered nor left, and keeps new ones out.
        void EndRoomToCome(ContentType content, RaidDB? room)
        {
            if (room == null || DataManager.Need<RaidData>().GetRaidSeasonInfo(content, room.SeasonId)?.SeasonStart <= now)
                return;
            room.End = Bring(room.End);
        }

        // What hasn't begun has no time yet.
        (DateTime Start, DateTime End) BringWork(DateTime start, DateTime end) =>
            start == DateTime.MaxValue ? (start, end) : (Bring(start), end - (start - Bring(start)));

        void BringAll<T>(Dictionary<T, DateTime> times) where T : notnull
        {
            foreach (var key in times.Keys.ToArray())
                times[key] = Bring(times[key]);
        }
    }
}
