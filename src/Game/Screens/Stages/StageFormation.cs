namespace Zorv.Screens;

/// <summary>Between a stage's entry and its battle the player chooses a team.</summary>
internal static class StageFormation
{
    /// <summary>`start` gets the team's kind and number. A team that the stage brings along needs no choice.</summary>
    public static void Open(UIFormation.From from, EchelonType type, CampaignStageInfo stage, Action<EchelonType, long> start)
    {
        if (FormationStage.IsTeamGiven(stage.FixedEchelonId))
            start(type, 1);
        else
            UIManager.Instance.OpenAsync<UIFormation>(formation =>
            {
                formation.SubStageCostAmount = $"{stage.StageEnterCostAmount}";
                formation.Init(from, stage.UniqueId, (team, number) => start(team, number), DataManager.Need<GroundData>()
                    .Get(stage.GroundId).StageTopography, null, -1, false);
            });
    }
}
