namespace Zorv.Network;

public sealed class WorldRaidLobbyResponseMessage(WebAPIErrorCode error, WorldRaidLobbyResponse? response)
    : AnswerMessage<WorldRaidLobbyResponse>(error, response);

public sealed class WorldRaidLobbyNetworkTask : SessionTask<WorldRaidLobbyRequest, WorldRaidLobbyResponse>
{
    public long SeasonId { get; set; }

    protected override WorldRaidLobbyRequest BuildRequest() => new() { SeasonId = SeasonId };

    protected override void Apply(WorldRaidLobbyResponse answer) => Account.WorldRaidObject.Sync(answer, SeasonId);

    protected override BaseMessage Ended(WebAPIErrorCode error, WorldRaidLobbyResponse? answer) =>
        new WorldRaidLobbyResponseMessage(error, answer);
}
