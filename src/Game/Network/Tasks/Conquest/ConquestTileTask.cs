namespace Zorv.Network;

/// <summary>A call about one tile of a conquest map, or about what stands on it. Answers bring only what has changed.</summary>
public abstract class ConquestTileTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EventContentId { get; set; }

    public StageDifficulty Difficulty { get; set; }

    public long TileUniqueId { get; set; }

    protected static ConquestContentObject Conquest => Account.ConquestContentObject;

    /// <summary>Work on a base is shown while the server is asked.</summary>
    protected string? ProgressScreen =>
        DataManager.Get<ConquestData>()?.TryGetConquestEventExcel(EventContentId, out var row) != true ? null : row.ConquestEventType switch
        {
            ConquestEventType.Event01 => nameof(UIAcademyScheduleProgress),
            ConquestEventType.Event02 => nameof(UIConquestProgress),
            _ => null,
        };

    protected void CloseProgress()
    {
        if (ProgressScreen is string screen)
            UIManager.Instance.Close(screen);
    }

    protected void EndProgress()
    {
        // The answer may come before it stands.
        if (ProgressScreen is string screen)
            (UIManager.Instance.Get(screen) as UIAcademyScheduleProgress)?.OnSuccess();
    }
}
