/*
 * Takes a team off the campaign map. The map save is synced first, then the echelons that the
 * answer lists as withdrawn.
 */
namespace Zorv.Network;

public sealed class CampaignWithdrawEchelonResponseMessage(object? unitVisual) : WithdrawEchelonMessage(unitVisual);

public sealed class CampaignWithdrawEchelonNetworkTask
    : WithdrawEchelonTask<CampaignWithdrawEchelonRequest, CampaignWithdrawEchelonResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignWithdrawEchelonRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, WithdrawEchelonEntityId = WithdrawEchelonEntityId };

    protected override void Apply(CampaignWithdrawEchelonResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncEchelons(answer.WithdrawEchelonDBs);
    }

    /// <summary>
    /// UnitVisual comes from the base task, so listeners get the map's visual of the unit and
    /// nothing from the answer.
    /// </summary>
    protected override BaseMessage Done(CampaignWithdrawEchelonResponse answer) => new CampaignWithdrawEchelonResponseMessage(UnitVisual);
}
