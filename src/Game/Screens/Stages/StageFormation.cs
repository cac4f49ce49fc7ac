namespace Zorv.Screens;

/// <summary>Between a stage's entry and its battle the player chooses who fights.</summary>
internal static class StageFormation
{
    /// <summary>`start` gets the team's kind and number. A team that the stage brings along needs no choice.</summary>
    public static void Open(UIFormation.From from, EchelonType type, CampaignStageInfo stage, Action<EchelonType, long> start)
    {
        if (IsTeamGiven(stage.FixedEchelonId))
        {
            start(type, 1);
            return;
        }
        if (!UIManager.IsBuilt(nameof(UIFormation)))
        {
            FightWithFirstTeam(type, start);
            return;
        }
        UIManager.Instance.OpenAsync(nameof(UIFormation), screen =>
        {
            dynamic formation = screen;
            formation.SubStageCostAmount = $"{stage.StageEnterCostAmount}";
            var ground = DataManager.Need<GroundData>().Get(stage.GroundId).StageTopography;
            formation.Init(from, stage.UniqueId, (Action<EchelonType, int>)((team, number) => start(team, number)), ground, (List<long>?)null, -1, false);
        });
    }

    /// <summary>Its scene may be skipped, or nobody can be placed in it.</summary>
    private static bool IsTeamGiven(long fixedEchelonId) => fixedEchelonId > 0 && DataManager.Get<FixedEchelonSettingData>()?.GetData(fixedEchelonId) is { } row
        && (row.EchelonSceneSkip || row.GetMainCharacterIDArray().Concat(row.GetSupportCharacterIDArray()).All(static id => id == 0));

    /// <summary>As long as teams can't be changed on a screen, the one that the account began with fights.</summary>
    private static void FightWithFirstTeam(EchelonType type, Action<EchelonType, long> start)
    {
        var task = NetworkTaskManager.CreateTask<EchelonListNetworkTask>();
        NetworkTaskManager.Request(task, _ => start(type, 1));
    }
}
