/*
 * Makes up a save for the sample map without playing there: one team is placed on the stage's
 * first start and, if asked, the first turn is begun, then the account and the campaign task get
 * the result, where the screen looks for it.
 */
namespace Zorv.Screens;

public sealed partial class UICampaign
{
    /// <summary>The map that the sample shows.</summary>
    public static long SampleStage { get; set; } = 1012105;

    /// <summary>The first turn, and not the choice of places.</summary>
    public static bool SamplesTurn { get; set; }

    /// <summary>A map with a team at its start.</summary>
    public override void SampleLoading()
    {
        var account = SampleAccount.FillTeam();
        var stage = DataManager.Need<CampaignData>().GetStageInfo(SampleStage)!;
        var save = CampaignService.CreateStrategySave(0, stage, ServerClock.Now, null)!;
        // Key and EntityId must agree; the only team gets 1. Its members' health falls by 3300
        // each: 10000, 6700, 3400.
        foreach (var (i, start) in save.StrategyObjects.Values.Where(static thing => thing.IsStart).Take(1).Index())
            save.EchelonInfos[i + 1] = new HexaUnit
            {
                EntityId = i + 1,
                IsPlayer = true,
                Location = start.Location,
                ActionCountMax = 1,
                Mobility = 2,
                StrategySightRange = 2,
                BuffInfos = new() { [1] = 1, [3] = 1 },
                DyingInfos = [],
                HpInfos = account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1).MainServerId.Where(static id => id != 0).Index()
                    .ToDictionary(static member => member.Item, static member => 10000L - member.Index * 3300),
            };
        // Works on a copy of the map with the save's tile states applied, and changes the save
        // itself.
        if (SamplesTurn)
            CampaignService.AdvancePhase(stage, CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save), save, out _);
        // Holds for one loading only; the next begins with the choice of places again.
        SamplesTurn = false;
        save.DisplayInfos.Clear();
        account.CampaignInfo.SyncMainStageSaveData(save, null, default, null, null);
        account.CampaignInfo.CacheScenarioIds(null);
        TaskManager.Instance.GetOrAddTask<CampaignTask>().SetStageInfo(stage);
    }
}
