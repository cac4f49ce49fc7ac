namespace Zorv.Ui;

/// <summary>One star goal of a stage.</summary>
public sealed class CampaignMissionDisplay : Behaviour
{
    [Bind] public SceneObject starSuccess = null!;
    [Bind(Optional = true)] public Label? missionGoal;
    [Bind(Optional = true)] public SceneObject? reachedSign;
    public Color missionSuccessColor = new(44 / 255f, 70 / 255f, 99 / 255f);
    public Color missionFailColor = new(44 / 255f, 70 / 255f, 99 / 255f, 200 / 255f);
    public Color redColor = new(1, 0, 0);

    public void SetData(string mission, bool success, bool isRedColor = false)
    {
        if (missionGoal != null)
        {
            missionGoal.Text = mission;
            missionGoal.Color = isRedColor ? new Color(1, 0, 0) : success ? missionSuccessColor : missionFailColor;
        }
        starSuccess.SetActive(success);
        ShowReached(false);
    }

    /// <summary>The play under way has enough for it. The star comes when the stage is won.</summary>
    public void ShowReached(bool isReached) => reachedSign?.SetActive(isReached);
}
