/*
 * Heals one student of a team on the campaign map. Apply stores the currency left, the new map
 * save and the daily count, then lets a running campaign map react.
 */
namespace Zorv.Network;

public sealed class CampaignHealResponseMessage : NetworkResponseMessage;

/// <summary>Heals a student on the map.</summary>
public sealed class CampaignHealNetworkTask : StrategyMapTask<CampaignHealRequest, CampaignHealResponse>
{
    /// <summary>
    /// Another name for the inherited StageUniqueId: setting either one changes both.
    /// </summary>
    public long StageId { get => StageUniqueId; set => StageUniqueId = value; }

    /// <summary>The unit on the map of the student's team.</summary>
    public long EchelonIndex { get; set; }

    public long CharacterServerId { get; set; }

    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignHealRequest BuildRequest() =>
        new() { CampaignStageUniqueId = StageId, EchelonIndex = EchelonIndex, CharacterServerId = CharacterServerId };

    protected override void Apply(CampaignHealResponse answer)
    {
        Account.CurrencyInfo.SyncCurrency(answer.AccountCurrencyDB, true);
        SyncMap(answer, answer.SaveDataDB);
        Account.CampaignInfo.SyncDailyResetCount(answer.DailyResetCountDB);
        // Comes last, so the routine starts on synced data. With no active task, or one of another
        // kind, the account is still updated and no routine starts.
        if (CampaignTask.ActivatedTask is CampaignTask map)
            TaskManager.Instance.StartRoutine(map.CoTakeHealed());
    }

    protected override BaseMessage Done(CampaignHealResponse answer) => new CampaignHealResponseMessage();
}
