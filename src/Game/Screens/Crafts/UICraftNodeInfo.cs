namespace Zorv.Screens;

/// <summary>One step of a craft: the node that was chosen and what it gives, or that it isn't reached yet.</summary>
public sealed class UICraftNodeInfo : Behaviour
{
    [Bind] public Picture icon = null!;
    [Bind] public Label stepName = null!;
    [Bind] public Label nodeName = null!;
    [Bind(Optional = true)] public Label? openConditionLabel;
    [Bind(Optional = true)] public SceneObject? quality02;
    [Bind] public SceneObject enable = null!;
    [Bind] public SceneObject disable = null!;
    [Bind] public UISmallParcelCard rewardParcelCard = null!;

    public void SetData(CraftNodeDB? node, int tier)
    {
        stepName.Text = CraftTexts.Fill("UI_NodeLevel_Text", tier);
        enable.SetActive(node != null);
        disable.SetActive(node == null);
        if (openConditionLabel != null)
            openConditionLabel.Text = CraftTexts.Fill("UI_CraftNode_Locked_Level_Desc", tier);
        if (node == null || DataManager.Need<CraftData>().GetCraftNodeExcelInfo(node.NodeId) is not CraftNodeExcelInfo row)
            return;
        UIService.SetUITexture(icon, row.Icon, row.Icon ?? "");
        nodeName.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeKey);
        quality02?.SetActive(row.NodeQuality > 1);
        var reward = node.RewardParcelInfo;
        rewardParcelCard.SceneObject.SetActive(reward != null);
        if (reward != null)
            rewardParcelCard.Init(reward, RewardTag.Default);
    }
}

internal static class CraftTexts
{
    public static string Fill(string key, params object[] values) =>
        string.Format(System.Globalization.CultureInfo.InvariantCulture, ScreenLooks.Localize(key), values);
}

/// <summary>A node that is offered for the next step.</summary>
public sealed class UICraftDurationSubNode : Behaviour
{
    [Bind] public ZorvButton subNodeButton = null!;
    [Bind] public SceneObject SelectIcon = null!;
    [Bind] public Picture SubIcon = null!;
    [Bind] public Label nodeName = null!;
    [Bind(Optional = true)] public SceneObject? quality02;

    private Action? chosen;

    public long NodeId { get; private set; }

    protected override void OnCreate() => subNodeButton.onClick.Add(() => chosen?.Invoke());

    public void SetData(long nodeId, Action choose)
    {
        NodeId = nodeId;
        chosen = choose;
        if (DataManager.Need<CraftData>().GetCraftNodeExcelInfo(nodeId) is not CraftNodeExcelInfo row)
            return;
        UIService.SetUITexture(SubIcon, row.Icon, row.Icon ?? "");
        nodeName.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeKey);
        quality02?.SetActive(row.NodeQuality > 1);
    }
}
