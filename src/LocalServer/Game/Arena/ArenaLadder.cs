namespace Zorv.LocalServer;

/// <summary>The places of the arena as they are at the time of a call. Neighbours move a little each day.</summary>
internal sealed class ArenaLadder
{
    /// <summary>All players stand on one ladder.</summary>
    public const long Group = 1;

    private const int LongestAbsence = 30;

    private readonly ServerCall call;
    private readonly LadderBook book;

    public ArenaLadder(ServerCall call, ArenaSeasonExcel season)
    {
        this.call = call;
        Season = season;
        book = call.Read(Books.Ladder);
        MoveNeighbours();
    }

    public ArenaSeasonExcel Season { get; }

    public long Last => Season.SeasonGroupLimit;

    /// <summary>0 for a team that is made up.</summary>
    public long HolderOf(long place) => book.Places.FirstOrDefault(entry => entry.Value == place).Key;

    /// <summary>0 when the account has no place.</summary>
    public long PlaceOf(long account) => book.Places.GetValueOrDefault(account);

    /// <summary>At the bottom, above those that came before.</summary>
    public void Enter(long account)
    {
        call.Change(Books.Ladder);
        book.Places[account] = FreePlace(Last, -1);
    }

    public void Swap(long first, long second)
    {
        call.Change(Books.Ladder);
        var firstHolder = HolderOf(first);
        var secondHolder = HolderOf(second);
        if (firstHolder != 0)
            book.Places[firstHolder] = second;
        if (secondHolder != 0)
            book.Places[secondHolder] = first;
    }

    private long FreePlace(long from, int step)
    {
        var taken = book.Places.Values.ToHashSet();
        var place = from;
        while (taken.Contains(place))
            place += step;
        return place >= 1 && place <= Last ? place : FreePlace(step < 0 ? 1 : Last, -step);
    }

    // The neighbours' part.

    private void MoveNeighbours()
    {
        var today = ArenaDesk.DayOf(call.Now);
        if (book.Moved >= today)
            return;
        call.Change(Books.Ladder);
        var day = book.Moved < today.AddDays(-LongestAbsence) ? today.AddDays(-LongestAbsence) : book.Moved.AddDays(1);
        for (; day <= today; day = day.AddDays(1))
            foreach (var who in Neighbour.All.Where(who => who.KnowsArena(day)).OrderBy(static who => who.Place))
                Move(who, day);
        book.Moved = today;
    }

    /// <summary>A quarter of the way back to where her skill belongs, and a little by the day's luck.</summary>
    private void Move(Neighbour who, DateTime day)
    {
        var home = HomeOf(who);
        var place = PlaceOf(who.Account) is > 0 and var current ? current : home;
        var reach = Math.Max(1, home / 25);
        var luck = ArenaDesk.Luck(day, who.Account) % (2 * reach + 1) - reach;
        book.Places.Remove(who.Account);
        book.Places[who.Account] = FreePlace(Math.Clamp(place + (home - place) / 4 + luck, 1, Last), 1);
    }

    /// <summary>
    /// The better they are, the closer they stand together: by the third power, as the levels of the made-up teams around them rise.
    /// </summary>
    private long HomeOf(Neighbour who) => 1 + (long)(Math.Pow((who.Place - 1.0) / Neighbour.All.Count, 3) * (Last - 1));
}
