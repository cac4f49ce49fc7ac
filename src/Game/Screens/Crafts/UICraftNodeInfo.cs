/*
 * Fills the cards that show the steps of a craft. RefreshIndex leaves out the base node and hands
 * the others by position to the large and the small cards alike; a position without a node gets
 * null and shows its disabled side. The large cards sit in a popup that two buttons open and
 * close, and every refresh closes it.
 */
namespace Zorv.Screens;

/// <summary>One step of a craft: the node that was chosen and what it gives, or that it isn't reached yet.</summary>
public sealed class UICraftNodeInfo : Behaviour
{
    [Bind] public Picture icon = null!;
    [Bind(Optional = true)] public Label? stepName, nodeName, nodeInfo, openConditionLabel;
    [Bind(Optional = true)] public SceneObject? quality02;
    [Bind] public SceneObject enable = null!;
    [Bind] public SceneObject disable = null!;
    [Bind(Optional = true)] public UISmallParcelCard? rewardParcelCard;

    /// <summary>
    /// The tier counts from 1 and only goes into the texts; what is shown comes from the node.
    /// </summary>
    public void SetData(CraftNodeDB? node, int tier)
    {
        Utility.SetText(stepName, ScreenLooks.Localize("UI_NodeLevel_Text", tier));
        enable.SetActive(node != null);
        disable.SetActive(node == null);
        Utility.SetText(openConditionLabel, ScreenLooks.Localize("UI_CraftNode_Locked_Level_Desc", tier));
        // The step name and the locked text are set above this return because a card without a
        // node needs them too. A node id that isn't in the table leaves the icon and the texts
        // below untouched.
        if (node == null || DataManager.Need<CraftData>().GetCraftNodeExcelInfo(node.NodeId) is not CraftNodeExcelInfo row)
            return;
        UIService.SetUITexture(icon, row.Icon, row.Icon ?? "");
        Utility.SetText(nodeName, DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeKey));
        Utility.SetText(nodeInfo, DataManager.Need<LocalizeEtcData>().GetDescription(row.LocalizeKey));
        quality02?.SetActive(row.NodeQuality > 1);
        if (rewardParcelCard == null)
            return;
        var reward = node.RewardParcelInfo;
        // Switched both ways, as the same card is filled again for other nodes and one may have no
        // reward.
        rewardParcelCard.SceneObject.SetActive(reward != null);
        if (reward != null)
            rewardParcelCard.Init(reward, RewardTag.Default);
    }
}

/// <summary>The steps so far, small at the edge or large with what they give.</summary>
public sealed class UICraftNodeIndex : Behaviour
{
    [Bind] public ZorvButton openNodeMapBtn = null!, closeNodeMapBtn = null!;
    [Bind] public SceneObject nodeInfosPopup = null!;
    [Bind] public UICraftNodeInfo[] nodeInfos = [], smallNodeInfos = [];

    protected override void OnCreate()
    {
        openNodeMapBtn.onClick.Add(() => Show(true));
        closeNodeMapBtn.onClick.Add(() => Show(false));
    }

    public void Show(bool isLarge)
    {
        nodeInfosPopup.SetActive(isLarge);
        // The button that opens the popup is there only while the popup is closed.
        openNodeMapBtn.SceneObject.SetActive(!isLarge);
    }

    public void RefreshIndex(IReadOnlyList<CraftNodeDB>? nodes)
    {
        Show(false);
        // A base node and two chosen ones fill cards 1 and 2, and card 3 gets null. A null list
        // gives null to all cards.
        var chosen = nodes?.Where(static node => node.NodeTier != CraftNodeTier.Base).ToList() ?? [];
        foreach (var list in new[] { nodeInfos, smallNodeInfos })
            for (var i = 0; i < list.Length; i++)
                list[i].SetData(chosen.ElementAtOrDefault(i), i + 1);
    }
}
