namespace Zorv.Screens;

/// <summary>Says what a victory has opened, a line each, over the last of its results.</summary>
public sealed class UIOpenedContents : Behaviour
{
    [Bind] public Label[] lines = [];

    /// <summary>What was still locked before the server's answer.</summary>
    private OpenConditionContent[] locked = [];

    private static OpenConditionListObject Conditions => ZorvAccount.Instance.OpenCondition;

    private static bool IsOpen(OpenConditionContent content) => Conditions.Check(content) is null or { Condition: OpenCondition.Open };

    public void Remember()
    {
        Show([]);
        locked = DataManager.Get<OpenConditionData>() is not OpenConditionData data ? []
            : [.. data.Conditions.Select(static condition => condition.ContentType).Where(content =>
                data.GetExcel(content) is { ContentsOpenShow: true } row && OpenConditionListObject.IsBuilt(row) && !IsOpen(content))];
    }

    /// <summary>`told` is what a popup tells of at the same time.</summary>
    public void ShowNew(OpenConditionContent? told) =>
        Show([.. locked.Where(content => IsOpen(content) && content != told).Select(TextOf)]);

    /// <summary>For what the account knew of before this screen came. Stage 0 is none.</summary>
    public void ShowOpenedBy(long stageId, int oldLevel, int newLevel)
    {
        var told = OpenConditionListObject.NewsOf(stageId);
        Show(DataManager.Get<OpenConditionData>() is not OpenConditionData data ? []
            : [.. data.Conditions.Select(static condition => condition.ContentType).Where(content => content != told
                && data.GetExcel(content) is { ContentsOpenShow: true } row && OpenConditionListObject.IsBuilt(row) && IsOpen(content)
                && (stageId != 0 && row.CampaignStageId == stageId || row.AccountLevel > oldLevel && row.AccountLevel <= newLevel)).Select(TextOf)]);
    }

    private static string TextOf(OpenConditionContent content) =>
        ScreenLooks.Localize($"UI_Popup_OpenCondition_{content}").Replace('\n', ' ');

    public void Show(string[] texts)
    {
        for (var i = 0; i < lines.Length; i++)
        {
            lines[i].Transform.Parent!.SceneObject.SetActive(i < texts.Length);
            if (i < texts.Length)
                lines[i].Text = texts[i];
        }
        GetComponent<Flow>()?.Arrange();
    }
}
