namespace Zorv.Rules;

/// <summary>
/// The id under which the server keeps a counter that resets: the number of its kind, or for a small event that event's id.
/// </summary>
public static class ResetableContentIdGenerator
{
    /// <summary>Added to the ids of small events, so that they can be moved out of the way of the kinds' numbers.</summary>
    private const long MiniEventOffset = 0;

    public static long Generate(ResetContentType resetContentType, long idToCombine)
    {
        if (resetContentType != ResetContentType.MiniEventToken)
            return (long)resetContentType;
        return IsMiniEvent(idToCombine) ? idToCombine + MiniEventOffset
            : throw new ArgumentOutOfRangeException(nameof(idToCombine),
                $"ResetContentType : {resetContentType}, id : {idToCombine} is not mini event");
    }

    public static ResetContentType Restore(long mapped)
    {
        if (mapped == (int)mapped && Enum.IsDefined((ResetContentType)mapped))
            return (ResetContentType)mapped;
        return IsMiniEvent(mapped - MiniEventOffset) ? ResetContentType.MiniEventToken
            : throw new ArgumentOutOfRangeException(nameof(mapped),
                $"ResetContentType : {mapped}, id : {mapped - MiniEventOffset} is not mini event");
    }

    private static bool IsMiniEvent(long id) => DataManager.Get<EventContentData>()?.ContainType(id, EventContentType.MiniEvent) == true;
}
