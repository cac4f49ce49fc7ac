namespace Zorv.Network;

public sealed class WorldRaidBattleResultMessage(WebAPIErrorCode error, WorldRaidBattleResultResponse? response)
    : AnswerMessage<WorldRaidBattleResultResponse>(error, response);

public sealed class WorldRaidBattleResultNetworkTask : SessionTask<WorldRaidBattleResultRequest, WorldRaidBattleResultResponse>
{
    public WorldRaidBattleResultRequest Request { get; set; } = new();

    protected override WorldRaidBattleResultRequest BuildRequest() => Request;

    protected override void Apply(WorldRaidBattleResultResponse answer)
    {
        Account.WorldRaidObject.WorldRaidBattleResultResponse = answer;
        // A boss that fell may have opened a story.
        if (!Request.IsPractice && Request.Summary?.IsPlayerWin == true)
            Account.OpenCondition.NeedToCheckEventHistoryForScenarioMode = true;
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, WorldRaidBattleResultResponse? answer) =>
        new WorldRaidBattleResultMessage(error, answer);
}
