/*
 * Loads the full conquest map of an event and hands its tiles, objects, teams and steps to the
 * account. The inherited UniqueId is for the caller and is not sent.
 */
namespace Zorv.Network;

public sealed class ConquestGetInfoNetworkTask : ConquestInfoTask<ConquestGetInfoRequest, ConquestGetInfoResponse>
{
    protected override ConquestGetInfoRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(ConquestGetInfoResponse answer) =>
        Account.ConquestContentObject.SyncConquestDBs(answer.ConquestInfoDB, answer.ConquestedTileDBs,
            answer.ConquestObjectDBsWrapper?.Instance, answer.ConquestEchelonDBs, answer.DifficultyToStepDict, answer.IsFirstEnter,
            answer.DisplayInfos);
}
