namespace Zorv.Network;

/// <summary>A page of a ranking, counted from a rank or from a score.</summary>
public abstract class RankingPageTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>Pages beyond the first.</summary>
    public long Pivot { get; set; }

    /// <summary>For the list that shows the page.</summary>
    public bool Jump { get; set; }

    public bool IsMyRank { get; set; }

    public long? Rank { get; set; }

    public long? Score { get; set; }

    public bool IsNextReq { get; set; }

    protected long? FirstRank => Rank + RaidData.RankingListPageAmount * Pivot;

    protected RankingSearchType SearchType => Score == null ? RankingSearchType.Rank : RankingSearchType.Score;
}

/// <summary>The answer together with what was asked for.</summary>
public abstract class RankingPageMessage<TRequest, TResponse>(TResponse response, RankingPageTask<TRequest, TResponse> task)
    : AnswerMessage<TResponse>(WebAPIErrorCode.None, response)
    where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long? Rank { get; } = task.Rank;

    public bool IsNextReq { get; } = task.IsNextReq;

    public long Pivot { get; } = task.Pivot;

    public bool Jump { get; } = task.Jump;

    public bool IsMyRank { get; } = task.IsMyRank;
}
