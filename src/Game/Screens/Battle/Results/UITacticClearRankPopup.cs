/*
 * Grades a finished battle with three starred conditions, one letter mark and a clear mark.
 * Initialize judges the conditions from the summary, but takes the letter from its clearRank
 * argument, so stars and letter can differ. Each condition row only swaps a full star for an empty
 * one.
 */
namespace Zorv.Screens;

/// <summary>Grades a battle on a map: won, in time, without losses.</summary>
public sealed class UITacticClearRankPopup : UIBase
{
    [Bind] public UITacticRankCondition victoryCondition = null!;
    [Bind] public UITacticRankCondition timeLimitCondition = null!;
    [Bind] public UITacticRankCondition deathCondition = null!;
    [Bind] public SceneObject clearMark = null!;
    [Bind] public SceneObject rankMarkS = null!;
    [Bind] public SceneObject rankMarkA = null!;
    [Bind] public SceneObject rankMarkB = null!;
    [Bind] public SceneObject rankMarkC = null!;

    /// <summary>
    /// The index is the rank: 0 shows C, 1 B, 2 A and 3 S. Reordering the array changes the grade
    /// that is shown.
    /// </summary>
    private SceneObject[] Marks => [rankMarkC, rankMarkB, rankMarkA, rankMarkS];

    public void Initialize(BattleSummary? summary, long clearRank)
    {
        var limit = ConstData.CommonData.TacticRankClearTime;
        victoryCondition.ConditionLabel.Text = ScreenLooks.Localize("UI_TACTICRANK_VICTORY");
        deathCondition.ConditionLabel.Text = ScreenLooks.Localize("UI_TACTICRANK_ALLALIVE");
        // The limit is compared with milliseconds below, so the label divides it: 120000 reads as
        // 120 seconds.
        timeLimitCondition.ConditionLabel.Text = ScreenLooks.Localize("UI_TACTICRANK_TIMELIMIT", limit / 1000);
        var isWon = summary?.Winner == GroupTag.Group01;
        victoryCondition.Apply(isWon);
        // A battle that ended other than by Clear misses this star however short it was. Finishing
        // exactly at the limit still earns it.
        timeLimitCondition.Apply(summary is { EndType: BattleEndType.Clear } && summary.EndTime.TotalMilliseconds <= limit);
        deathCondition.Apply(summary?.Group01Summary is GroupSummary team && team.AliveCount == team.Heroes.Count);
        // A rank outside 0 to 3 matches no index and leaves the four letters hidden.
        for (var rank = 0; rank < Marks.Length; rank++)
            Marks[rank].SetActive(rank == clearRank);
        clearMark.SetActive(isWon);
    }

    public override void OnAndroidBackButton()
    {
        if (IsAnimationEnd)
            (androidBackButtonAction ?? OnBack)();
    }

    public override void Sample()
    {
        Initialize(new BattleSummary
        {
            Winner = GroupTag.Group01,
            EndType = BattleEndType.Clear,
            EndFrame = 1500,
            Group01Summary = new GroupSummary(1)
        }, 3);
    }
}

public sealed class UITacticRankCondition : Behaviour
{
    [Bind] public SceneObject StarSprite = null!;
    [Bind] public SceneObject EmptyStarSprite = null!;
    [Bind] public Label ConditionLabel = null!;

    public void Apply(bool accomplished)
    {
        StarSprite.SetActive(accomplished);
        EmptyStarSprite.SetActive(!accomplished);
    }
}
