using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// The chart that a craft is put together on: a rope with one great knot for each tier. The view follows the craft along it, by clips that
/// are named after the way they go.
/// </summary>
public sealed class UINodeMap : Behaviour
{
    private const string Way = "UIAni_Craft_Mapping";
    private const float NotYetTied = 0.35f;

    [Bind] public UICraftDurationNode[] NodeList = [];

    /// <summary>Stand where the craft hasn't come to.</summary>
    [Bind] public SceneObject[] DirectingNodeList = [];
    [Bind] public Sprite[] ropes = [];
    [Bind] public SceneObject spark = null!;

    /// <summary>The first moves the view, the other one shows how the work begins.</summary>
    [Bind] public ClipPlayer Anim = null!, director = null!;

    /// <summary>The clip that was chosen last.</summary>
    public string ProgressAnim { get; private set; } = "";

    public UICraftDurationNode CraftingNode { get; private set; } = null!;

    public bool IsMoveFromMainToSub => ProgressAnim is $"{Way}1" or $"{Way}3" or $"{Way}5";

    /// <summary>Without a record the first knot waits to be opened.</summary>
    public void Init(IReadOnlyList<CraftNodeDB>? nodes, bool isSkipping)
    {
        director.Stop();
        spark.SetActive(false);
        var reached = Math.Max(1, nodes?.Count ?? 0);
        CraftingNode = NodeList[reached - 1];
        for (var i = 0; i < NodeList.Length; i++)
        {
            // The newest one appears when the view has come there.
            NodeList[i].SceneObject.SetActive(i < reached && (i == 0 || isSkipping || NodeList[i].SceneObject.ActiveSelf));
            if (i > 0)
                DirectingNodeList[i - 1].SetActive(!NodeList[i].SceneObject.ActiveSelf);
        }
        for (var i = 0; i < ropes.Length; i++)
            ropes[i].Alpha = i < reached - 1 ? 1 : NotYetTied;
        if (nodes is [.., var last])
        {
            SetScreen(last, isSkipping);
            return;
        }
        ProgressAnim = "";
        Utility.SampleAnimation(Anim, $"{Way}0", 1);
        CraftingNode.SetData(null, 0, false, isSkipping);
    }

    /// <summary>Asked twice at a ring, it comes closer: there the player has begun to choose.</summary>
    public void SetScreen(CraftNodeDB node, bool isSkipping)
    {
        var tier = (int)node.NodeTier;
        var clip = node.NodeTier == CraftNodeTier.Base || node.LeafNodeIds.Count > 0 ? $"{Way}{tier * 2 + 1}" : $"{Way}{tier * 2}";
        var isCloser = clip == ProgressAnim && IsMoveFromMainToSub;
        ProgressAnim = isCloser ? clip + "_2" : clip;
        if (isSkipping && !isCloser)
            Utility.SampleAnimation(Anim, ProgressAnim, 1);
        else
            Utility.PlayAnimation(Anim, ProgressAnim, false);
    }

    /// <summary>Earlier knots keep what was chosen there; the last one shows how far it is.</summary>
    public void SetDataCraftNodeList(IReadOnlyList<CraftNodeDB> nodes, bool isSkipping)
    {
        for (var i = 0; i < nodes.Count; i++)
        {
            var isOpen = i < nodes.Count - 1;
            NodeList[i].SceneObject.SetActive(true);
            if (i > 0)
                DirectingNodeList[i - 1].SetActive(false);
            NodeList[i].SetData(nodes[i], isOpen ? nodes[i + 1].NodeId : 0, isOpen, isSkipping);
        }
    }

    /// <summary>The whole chart comes into view, and a light runs along what was tied.</summary>
    public IEnumerator Co_Begin(int reached, Func<bool> isSkipping)
    {
        CraftingNode.PlayAnim("UIAni_Craft_Node_Open_end");
        yield return Co_Play(Anim, $"{Way}_zoomOut{reached}", isSkipping);
        foreach (var node in NodeList)
            node.SetActiveEffect(false);
        spark.SetActive(true);
        SoundManager.Instance.PlayUISound("CRAFT_BEGIN");
        yield return Co_Play(director, $"UIAni_Craft_Begin{reached}", isSkipping);
    }

    public IEnumerator Co_WaitForMove(Func<bool> isSkipping) => Co_Wait(Anim, ProgressAnim, isSkipping);

    private static IEnumerator Co_Play(ClipPlayer player, string clip, Func<bool> isSkipping)
    {
        Utility.PlayAnimation(player, clip, false);
        player.Sample();
        return Co_Wait(player, clip, isSkipping);
    }

    /// <summary>To its end, or until the player has seen enough.</summary>
    internal static IEnumerator Co_Wait(ClipPlayer player, string clip, Func<bool> isSkipping)
    {
        var wait = player.Wait(clip);
        yield return new WaitUntil(() => wait.IsDone || isSkipping());
        if (player.IsPlaying(clip))
            Utility.SampleAnimation(player, clip, 1);
    }
}

/// <summary>One of the small knots, of which the player chooses the next step.</summary>
public sealed class UICraftDurationSubNode : Behaviour
{
    private const float RareSize = 1.25f;

    [Bind] public ZorvButton subNodeButton = null!;
    [Bind] public SceneObject SelectIcon = null!, SizeWrapper = null!, effect = null!, quality02 = null!;
    [Bind] public Picture SubIcon = null!;
    [Bind] public Sprite HDRSub = null!;
    [Bind] public Label nodeName = null!;
    [Bind] public ClipPlayer anim = null!;

    private UICraftDurationNode? parentNode;

    public long NodeId { get; private set; }

    public bool IsRare { get; private set; }

    protected override void OnCreate()
    {
        subNodeButton.onClick.Add(OnClickSubNode);
        SetActiveCollider(false);
    }

    public void SetData(UICraftDurationNode parentNode, long nodeId, bool isSkipping)
    {
        this.parentNode = parentNode;
        NodeId = nodeId;
        SelectIcon.SetActive(false);
        if (DataManager.Need<CraftData>().GetCraftNodeExcelInfo(nodeId) is CraftNodeExcelInfo row)
        {
            UIService.SetUITexture(SubIcon, row.Icon, row.Icon ?? "");
            nodeName.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeKey);
            IsRare = row.NodeQuality > 1;
        }
        HDRSub.Color = IsRare ? Styles.ParseColor("sun") : Styles.ParseColor("teal");
        SizeWrapper.Transform.LocalScale = IsRare ? new(RareSize, RareSize, 1) : Vector3.One;
        quality02.SetActive(IsRare);
        effect.SetActive(IsRare);
        if (isSkipping)
            Utility.SampleAnimation(anim, "UIAni_Craft_SubNode_Open", 1);
        else
            PlayAnim("UIAni_Craft_SubNode_Open");
    }

    public void PlayAnim(string clip) => Utility.PlayAnimation(anim, clip, false);

    public void SetActiveCollider(bool isOn) => subNodeButton.isColliderEnabled = isOn;

    private void OnClickSubNode()
    {
        if (parentNode != null)
            GetComponentInParent<UICraftDuration>()?.subNodeSelectSection.SetData(this, parentNode);
    }
}
