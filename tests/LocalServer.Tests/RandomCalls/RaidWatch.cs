/*
 * Holds an account's raid books against what was kept of them at the last question: room, boss
 * health, wins and the times at which tickets were counted. Faults finds out which currencies were
 * touched, passes that to the check of each kind of raid, and then checks the world raid. Each
 * question replaces what is kept, so a skipped one would blend several calls into a single
 * comparison.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>What no raid may ever do, whatever was asked: heal its boss, open a second room or one that isn't reached or paid, reward twice.</summary>
internal sealed class RaidWatch(AccountStore store, ServerTables tables, long account)
{
    private static readonly (Book<RaidBook> Book, CurrencyTypes[] Tickets)[] Kinds =
    [
        (Books.Raid, [CurrencyTypes.RaidTicket]),
        (Books.EliminateRaid, [CurrencyTypes.EliminateTicketA, CurrencyTypes.EliminateTicketB, CurrencyTypes.EliminateTicketC]),
    ];

    private readonly Dictionary<string, Past> past = [];
    private Dictionary<(long Season, long Stage), RaidBattleDB> bosses = [];
    private Dictionary<CurrencyTypes, DateTime> counted = [];

    private sealed record Past(long Room, DateTime End, long Health, Dictionary<string, Difficulty> Won);

    /// <summary>Since the last question; `change` is what the call has brought and taken.</summary>
    public List<string> Faults(Estate.Change? change)
    {
        using var used = tables.Use();
        var faults = new List<string>();
        // A ticket of the new day may take the place of the one that was paid: then the purse has still counted it anew.
        var purse = store.Read<AccountCurrencyDB>(account, Books.Purse.Name)?.UpdateTimeDict ?? [];
        // A currency counts as paid if its update time has moved or the call lost some of it.
        // Without a change to go by, every room passes as paid.
        var paid = purse.Where(entry => counted.GetValueOrDefault(entry.Key) != entry.Value || change?.Lost.ContainsKey($"{entry.Key}") == true)
            .Select(static entry => entry.Key).ToHashSet();
        counted = new(purse);
        foreach (var (book, tickets) in Kinds)
            faults.AddRange(FaultsOf(book.Name, store.Read<RaidBook>(account, book.Name) ?? new(), change == null || tickets.Any(paid.Contains))
                .Select(fault => $"{book.Name}: {fault}"));
        faults.AddRange(FaultsOf(store.Read<WorldRaidBook>(account, Books.WorldRaid.Name) ?? new()).Select(static fault => $"world raid: {fault}"));
        return faults;
    }

    /// <summary>
    /// An iterator: the past is replaced only once the result is read, which AddRange does above.
    /// </summary>
    private IEnumerable<string> FaultsOf(string name, RaidBook now, bool isPaid)
    {
        var before = past.GetValueOrDefault(name);
        past[name] = new(now.Room?.ServerId ?? 0, now.Room?.End ?? default, now.Room?.SessionHitPoint ?? 0, new(now.Won));
        if (now.Seasons.Exists(static page => page.Rewards.Count != page.Rewards.Distinct().Count()))
            yield return "a season's reward was given twice";
        // The first question has nothing to compare with, so only the rewards are checked.
        if (before == null || now.Room is not RaidDB room)
            yield break;
        // Health is compared within one room only, as a new room brings a boss of its own.
        if (room.ServerId == before.Room)
        {
            if (room.SessionHitPoint > before.Health)
                yield return $"the boss was healed from {before.Health} to {room.SessionHitPoint}";
            yield break;
        }
        // The earlier room was still open when this one began. With no earlier room the end is the
        // default date, which is never later.
        if (before.End > room.Begin)
            yield return "a second room was opened";
        // Measured by the wins before the call: with none against this group Normal is the highest
        // allowed, with Normal won the next one up.
        if (room.BossDifficulty > (before.Won.TryGetValue(room.BossGroup!, out var won) ? won + 1 : Difficulty.Normal))
            yield return $"{room.BossDifficulty} was opened too early";
        if (!room.IsPractice && !isPaid)
            yield return "a room was opened for nothing";
    }

    private IEnumerable<string> FaultsOf(WorldRaidBook now)
    {
        var before = bosses;
        // Cloned, so that the kept health can't change along with the book. Bosses without a
        // battle are left out.
        bosses = now.Bosses.Where(static boss => boss.RaidBattleDB != null)
            .ToDictionary(static boss => (boss.SeasonId, boss.UniqueId), static boss => boss.RaidBattleDB!.Clone());
        if (now.Rewards.Count != now.Rewards.DistinctBy(static reward => (reward.SeasonId, reward.GroupId)).Count())
            yield return "a boss's reward was given twice";
        // More health is a fault only for the same boss index in a battle not yet cleared; a rise
        // from index 0 to 1 brings another boss with health of its own.
        foreach (var (key, boss) in bosses)
            if (before.TryGetValue(key, out var known) && !known.IsClear && known.RaidBossIndex == boss.RaidBossIndex
                && boss.CurrentBossHP > known.CurrentBossHP)
                yield return $"the boss {key.Stage} was healed";
    }
}
