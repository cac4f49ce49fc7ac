/*
 * Shows one knot of the crafting rope: an icon, a gauge for the materials put in, and a ring of
 * small knots to choose from. SetData puts everything into a resting state for a node; afterwards
 * PlayNodeAnimationDirecting sets the gauge's target and Update eases the fill towards it.
 * ActiveSubNodeSection reveals the ring, and Co_DirectingSelectNode turns the chosen knot to the
 * exit. ExitAngle has to be set before OnCreate, the only place where the ring is laid out.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A great knot: materials fill the gauge around it, and once it is open the ring of small ones appears.</summary>
public sealed class UICraftDurationNode : Behaviour
{
    /// <summary>
    /// Distance of the small knots from the centre, seconds before each one appears, share of the
    /// remaining angle turned per second, and the degrees at which a turn counts as done.
    /// </summary>
    private const float Radius = 470, Seconds = 0.25f, RotationSpeed = 5, NearAngle = 0.1f;

    /// <summary>Shares of what is left that the gauge goes in a second, and where it has arrived.</summary>
    private const float GaugeSpeed = 20, NearShare = 0.005f;

    [Bind] public UICraftDurationSubNode[] SubNodeList = [];
    [Bind] public SceneObject SubNodeSection = null!, fXNode = null!, GageHandle = null!;
    [Bind] public Picture Icon = null!;
    [Bind] public Sprite gauge = null!;
    [Bind] public ClipPlayer Anim = null!;

    /// <summary>
    /// Target of the gauge, kept within 0 and 1; the fill itself may still be on its way there.
    /// </summary>
    private float wantedShare;
    /// <summary>
    /// The running reveal, kept so that new data or a new reveal can stop it before it touches the
    /// knots again.
    /// </summary>
    private Routine? ring;

    /// <summary>In which direction the rope leads on, and so where the chosen small knot has to come.</summary>
    public float ExitAngle { get; set; }

    public CraftNodeDB? CraftNodeDB { get; private set; }

    /// <summary>
    /// True only after the last small knot has appeared; SetData takes it back.
    /// </summary>
    public bool IsRingShown { get; private set; }

    private float StepAngle => 360f / SubNodeList.Length;

    /// <summary>The second place is where the rope goes on.</summary>
    protected override void OnCreate()
    {
        for (var i = 0; i < SubNodeList.Length; i++)
        {
            // Index 1 lands exactly on ExitAngle. With five knots and an exit at 0 degrees, index
            // 0 lies at -72, index 1 at 0 and index 2 at 72.
            var angle = (ExitAngle + (i - 1) * StepAngle) * MathF.PI / 180;
            SubNodeList[i].Transform.LocalPosition = new(Radius * MathF.Cos(angle), Radius * MathF.Sin(angle), 0);
        }
    }

    public void SetData(CraftNodeDB? node, long selected, bool isOpenNode, bool isSkipping)
    {
        CraftNodeDB = node;
        var crafts = DataManager.Need<CraftData>();
        // A null node, one not made yet, borrows the icon of the base node.
        if (crafts.GetCraftNodeExcelInfo(node?.NodeId ?? crafts.GetBaseNodeId()) is CraftNodeExcelInfo row)
            UIService.SetUITexture(Icon, row.Icon, row.Icon ?? "");
        // Stopped before the reset, or an earlier reveal would go on switching knots on over the
        // new data.
        StopRoutine(ring);
        IsRingShown = false;
        // Leaves on offer mean that the materials have been paid in. Node03 counts as complete
        // even without leaves.
        var isComplete = node is { LeafNodeIds.Count: > 0 } or { NodeTier: CraftNodeTier.Node03 };
        // Set at once, so the gauge doesn't slide over from the share of the node shown before.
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
        // Turns the selected knot to the exit: with five knots, place 3 lies 144 degrees past it,
        // and 72 * (1 - 3) = -144 brings it back. A selection that isn't found gives -1, so there
        // is no turn and no knot is shown.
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
        // 30 of 120 fills a quarter, and 150 of 120 is clamped to full. A tier that requires
        // nothing stays empty, which also avoids dividing by zero.
        SetGageValue(required == 0 ? 0 : (float)totalFeedExp / required, isNow: false);
        fXNode.SetActive(required > 0 && totalFeedExp >= required);
    }

    private void SetGageValue(float share, bool isNow)
    {
        wantedShare = Math.Clamp(share, 0, 1);
        // Goes by the target and not by the shown fill, so the handle disappears as soon as full
        // or empty is asked for.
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
        // The exact comparison works because ShowGage is given wantedShare itself on arrival.
        if (gauge.FillAmount == wantedShare)
            return;
        var left = wantedShare - gauge.FillAmount;
        // At 60 frames a second each frame covers a third of what is left. The cap of 1 keeps a
        // frame longer than 0.05 seconds from overshooting.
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
        // Bounded by both lists: surplus leaves are not shown and surplus knots stay hidden.
        for (var i = 0; i < node.LeafNodeIds.Count && i < SubNodeList.Length; i++)
        {
            // Skipping is asked again every frame, so a skip in the middle brings up the remaining
            // knots without a wait. Unskipped, five knots take about 1.25 seconds.
            for (var left = Seconds; left > 0 && !isSkipping(); left -= Time.UnscaledDelta)
                yield return null;
            SubNodeList[i].SceneObject.SetActive(true);
            SubNodeList[i].SetData(this, node.LeafNodeIds[i], isSkipping());
        }
        foreach (var knot in SubNodeList)
            knot.SetActiveCollider(true);
        IsRingShown = true;
    }

    /// <summary>
    /// Null matches no knot and so clears the mark.
    /// </summary>
    public void SelectSubNode(UICraftDurationSubNode? chosen)
    {
        foreach (var knot in SubNodeList)
            knot.SelectIcon.SetActive(knot == chosen);
    }

    /// <summary>Brings the chosen knot onto the rope; the others come undone.</summary>
    public IEnumerator Co_DirectingSelectNode(int index, Func<bool> isSkipping)
    {
        // Switched off before the turn, so no second knot can be touched while the first choice
        // plays out.
        foreach (var knot in SubNodeList)
            knot.SetActiveCollider(false);
        // Starts from 0, where SetData leaves a ring without a selection, and uses the same
        // formula to reach the exit.
        var (angle, destination) = (0f, StepAngle * (1 - index));
        while (MathF.Abs(destination - angle) > NearAngle && !isSkipping())
        {
            angle += (destination - angle) * Math.Min(1, RotationSpeed * Time.UnscaledDelta);
            Turn(angle);
            yield return null;
        }
        // The easing only comes near and a skip leaves it early, so the exact angle is set here
        // for both.
        Turn(destination);
        SelectSubNode(null);
        for (var i = 0; i < SubNodeList.Length; i++)
            if (i != index)
                SubNodeList[i].PlayAnim("UIAni_Craft_SubNode_Open_R");
        // The others all play the same clip, so waiting for one is enough. It must not be the
        // chosen knot, hence 1 when 0 was chosen; this needs at least two knots.
        yield return UINodeMap.Co_Wait(SubNodeList[index == 0 ? 1 : 0].anim, "UIAni_Craft_SubNode_Open_R", isSkipping);
    }

    /// <summary>The small knots stay upright.</summary>
    private void Turn(float angle)
    {
        // The opposite turn cancels the section's: -144 on the section and 144 on the knot add up
        // to 0.
        SubNodeSection.Transform.LocalEuler = new(0, 0, angle);
        foreach (var knot in SubNodeList)
            knot.Transform.LocalEuler = new(0, 0, -angle);
    }
}
