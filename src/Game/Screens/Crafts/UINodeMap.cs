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

/// <summary>A great knot: materials fill the gauge around it, and once it is open the ring of small ones appears.</summary>
public sealed class UICraftDurationNode : Behaviour
{
    private const float Radius = 470, Seconds = 0.25f, RotationSpeed = 5, NearAngle = 0.1f;

    /// <summary>Shares of what is left that the gauge goes in a second, and where it has arrived.</summary>
    private const float GaugeSpeed = 20, NearShare = 0.005f;

    [Bind] public UICraftDurationSubNode[] SubNodeList = [];
    [Bind] public SceneObject SubNodeSection = null!, fXNode = null!, GageHandle = null!;
    [Bind] public Picture Icon = null!;
    [Bind] public Sprite gauge = null!;
    [Bind] public ClipPlayer Anim = null!;

    private float wantedShare;
    private Routine? ring;

    /// <summary>In which direction the rope leads on, and so where the chosen small knot has to come.</summary>
    public float ExitAngle { get; set; }

    public CraftNodeDB? CraftNodeDB { get; private set; }

    public bool IsRingShown { get; private set; }

    private float StepAngle => 360f / SubNodeList.Length;

    /// <summary>The second place is where the rope goes on.</summary>
    protected override void OnCreate()
    {
        for (var i = 0; i < SubNodeList.Length; i++)
        {
            var angle = (ExitAngle + (i - 1) * StepAngle) * MathF.PI / 180;
            SubNodeList[i].Transform.LocalPosition = new(Radius * MathF.Cos(angle), Radius * MathF.Sin(angle), 0);
        }
    }

    public void SetData(CraftNodeDB? node, long selected, bool isOpenNode, bool isSkipping)
    {
        CraftNodeDB = node;
        var crafts = DataManager.Need<CraftData>();
        if (crafts.GetCraftNodeExcelInfo(node?.NodeId ?? crafts.GetBaseNodeId()) is CraftNodeExcelInfo row)
            UIService.SetUITexture(Icon, row.Icon, row.Icon ?? "");
        StopRoutine(ring);
        IsRingShown = false;
        var isComplete = node is { LeafNodeIds.Count: > 0 } or { NodeTier: CraftNodeTier.Node03 };
        SetGageValue(isComplete ? 1 : 0, isNow: true);
        fXNode.SetActive(false);
        if (!isSkipping && !isOpenNode && !isComplete)
            PlayAnim(node == null ? "UIAni_Craft_Node_Open1_1st" : "UIAni_Craft_Node_Open0");
        SubNodeSection.SetActive(isOpenNode);
        Turn(0);
        if (!isOpenNode || node == null)
            return;
        // Of an earlier ring only what was chosen is left, and lies on the rope.
        var place = node.LeafNodeIds.IndexOf(selected);
        Turn(place < 0 ? 0 : StepAngle * (1 - place));
        for (var i = 0; i < SubNodeList.Length; i++)
        {
            SubNodeList[i].SceneObject.SetActive(i == place);
            if (i == place)
                SubNodeList[i].SetData(this, selected, isSkipping: true);
        }
    }

    public void PlayAnim(string clip) => Utility.PlayAnimation(Anim, clip, false);

    public void OpenNode() => PlayAnim("UIAni_Craft_Node_Open1");

    public void CloseNode()
    {
        PlayAnim("UIAni_Craft_Node_Open1_R");
        PlayNodeAnimationDirecting(0);
    }

    public void SetActiveEffect(bool isOn)
    {
        fXNode.SetActive(isOn);
        foreach (var knot in SubNodeList)
            knot.effect.SetActive(isOn && knot.IsRare);
    }

    // Gauge.

    /// <summary>As far as the chosen materials would bring it.</summary>
    public void PlayNodeAnimationDirecting(long totalFeedExp)
    {
        var required = CraftData.RequiredExp(CraftNodeDB?.NodeTier ?? CraftNodeTier.Base);
        SetGageValue(required == 0 ? 0 : (float)totalFeedExp / required, isNow: false);
        fXNode.SetActive(required > 0 && totalFeedExp >= required);
    }

    private void SetGageValue(float share, bool isNow)
    {
        wantedShare = Math.Clamp(share, 0, 1);
        GageHandle.SetActive(share is > 0 and < 1);
        if (isNow)
            ShowGage(wantedShare);
    }

    private void ShowGage(float share)
    {
        gauge.FillAmount = share;
        gauge.Color = share < 1 ? Styles.ParseColor("sun") : Styles.ParseColor("leaf");
        GageHandle.Transform.LocalEuler = new(0, 0, -360 * share);
    }

    protected override void Update()
    {
        if (gauge.FillAmount == wantedShare)
            return;
        var left = wantedShare - gauge.FillAmount;
        ShowGage(MathF.Abs(left) < NearShare ? wantedShare : gauge.FillAmount + left * Math.Min(1, GaugeSpeed * Time.UnscaledDelta));
    }

    // Ring.

    /// <summary>The small knots appear one by one, and can be touched when all are there.</summary>
    public void ActiveSubNodeSection(Func<bool> isSkipping)
    {
        if (CraftNodeDB is not { LeafNodeIds.Count: > 0 } node)
            return;
        SubNodeSection.SetActive(true);
        foreach (var knot in SubNodeList)
            knot.SceneObject.SetActive(false);
        StopRoutine(ring);
        ring = StartRoutine(SetLeafNodeLists(node, isSkipping));
    }

    private IEnumerator SetLeafNodeLists(CraftNodeDB node, Func<bool> isSkipping)
    {
        for (var i = 0; i < node.LeafNodeIds.Count && i < SubNodeList.Length; i++)
        {
            for (var left = Seconds; left > 0 && !isSkipping(); left -= Time.UnscaledDelta)
                yield return null;
            SubNodeList[i].SceneObject.SetActive(true);
            SubNodeList[i].SetData(this, node.LeafNodeIds[i], isSkipping());
        }
        foreach (var knot in SubNodeList)
            knot.SetActiveCollider(true);
        IsRingShown = true;
    }

    public void SelectSubNode(UICraftDurationSubNode? chosen)
    {
        foreach (var knot in SubNodeList)
            knot.SelectIcon.SetActive(knot == chosen);
    }

    /// <summary>Brings the chosen knot onto the rope; the others come undone.</summary>
    public IEnumerator Co_DirectingSelectNode(int index, Func<bool> isSkipping)
    {
        foreach (var knot in SubNodeList)
            knot.SetActiveCollider(false);
        var (angle, destination) = (0f, StepAngle * (1 - index));
        while (MathF.Abs(destination - angle) > NearAngle && !isSkipping())
        {
            angle += (destination - angle) * Math.Min(1, RotationSpeed * Time.UnscaledDelta);
            Turn(angle);
            yield return null;
        }
        Turn(destination);
        SelectSubNode(null);
        for (var i = 0; i < SubNodeList.Length; i++)
            if (i != index)
                SubNodeList[i].PlayAnim("UIAni_Craft_SubNode_Open_R");
        yield return UINodeMap.Co_Wait(SubNodeList[index == 0 ? 1 : 0].anim, "UIAni_Craft_SubNode_Open_R", isSkipping);
    }

    /// <summary>The small knots stay upright.</summary>
    private void Turn(float angle)
    {
        SubNodeSection.Transform.LocalEuler = new(0, 0, angle);
        foreach (var knot in SubNodeList)
            knot.Transform.LocalEuler = new(0, 0, -angle);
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
