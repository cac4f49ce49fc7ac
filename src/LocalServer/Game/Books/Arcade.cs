namespace Zorv.LocalServer;

/// <summary>What the minigames keep of a player: one book for all, each record under the id of its event's run.</summary>
public sealed class MinigameBook
{
    public List<MiniGameHistoryDB> Songs { get; set; } = [];

    public List<MiniGameShootingHistoryDB> Runs { get; set; } = [];

    /// <summary>By event.</summary>
    public Dictionary<long, TBGBoardSaveDB> Boards { get; set; } = [];

    /// <summary>What was entered last: only its result counts.</summary>
    public MinigameEntry? Entered { get; set; }

    /// <summary>Each month's run has an id of its own, so nothing asks for what belongs to a run that is over.</summary>
    internal void Forget(DateTime now)
    {
        Songs.RemoveAll(song => IsOver(song.EventContentId, EventContentType.MiniGameRhythm, now));
        Runs.RemoveAll(run => IsOver(run.EventContentId, EventContentType.MiniGameShooting, now));
        foreach (var id in Boards.Keys)
            if (IsOver(id, EventContentType.MiniGameTBG, now))
                Boards.Remove(id);
        if (Entered != null && IsOver(Entered.EventContentId, Entered.Game, now))
            Entered = null;
    }

    private static bool IsOver(long eventContentId, EventContentType game, DateTime now) =>
        !DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, game, out var season) || season.ExtensionTime <= now;
}

public sealed class MinigameEntry
{
    public EventContentType Game { get; set; }

    public long EventContentId { get; set; }

    /// <summary>The stage.</summary>
    public long UniqueId { get; set; }

    public DateTime Time { get; set; }
}

/// <summary>What the server's calls of all minigames do alike.</summary>
internal static class Arcade
{
    public static MinigameBook Read(ServerCall call)
    {
        var book = call.Read(Books.Minigames);
        book.Forget(call.Now);
        return book;
    }

    public static MinigameBook Change(ServerCall call)
    {
        call.Change(Books.Minigames);
        return Read(call);
    }

    /// <summary>Refuses the call while the event doesn't run, or its content is closed to the player.</summary>
    public static EventContentSeasonInfo Season(ServerCall call, EventContentType game, long eventContentId, WebAPIErrorCode refusal)
    {
        if (!DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, game, out var season)
            || !TimeService.Between(call.Now, season.OpenTime, season.CloseTime))
            throw new GameError(refusal, $"The event {eventContentId} has no {game} now.");
        return ListCalls.IsOpen(call, season.OpenConditionContent) ? season
            : throw new GameError(refusal, $"{season.OpenConditionContent} is closed to this player.");
    }

    /// <summary>The result that comes next must be of this stage. Another entry that is still open is given up for it.</summary>
    public static void Enter(ServerCall call, EventContentType game, long eventContentId, long stage) =>
        Change(call).Entered = new() { Game = game, EventContentId = eventContentId, UniqueId = stage, Time = call.Now };

    /// <summary>The entry that a result belongs to. It stays open until `Settle`, so a defeat can be tried again.</summary>
    public static MinigameEntry Entry(ServerCall call, EventContentType game, long eventContentId, long stage, WebAPIErrorCode refusal) =>
        Read(call).Entered is MinigameEntry entry && entry.Game == game && entry.EventContentId == eventContentId
        && entry.UniqueId == stage ? entry : throw new GameError(refusal, $"The stage {stage} of {eventContentId} wasn't entered.");

    /// <summary>Closes the entry, takes the fee and gives the rewards. The answer's `ParcelResultDB` is filled by itself.</summary>
    public static List<ParcelInfo> Settle(ServerCall call, IReadOnlyCollection<ParcelInfo>? fee, IEnumerable<ParcelInfo>? rewards)
    {
        Change(call).Entered = null;
        return Pay(call, fee, rewards, 1);
    }

    /// <summary>Points that are spent raise the account as a stage's do.</summary>
    public static List<ParcelInfo> Pay(ServerCall call, IReadOnlyCollection<ParcelInfo>? fee, IEnumerable<ParcelInfo>? rewards, long times)
    {
        call.Ledger.Pay(fee, times);
        StageBattles.GiveAccountExp(call, fee, times);
        return call.Ledger.Give(rewards, times);
    }
}
