/*
 * Leads a craft from its first node to its beginning. CraftInfoDB is the shared state: Co_Raise
 * replaces it with the server's answer, Co_Select appends the chosen node, and both then run
 * Co_SetData, which lays out chart and windows from the node list. UINodeEditSection collects
 * materials and price, UISubNodeSelectSection describes a node and holds the selection, and
 * OnCreate ties their buttons and events to the coroutines. Init has to come before OnOpened.
 * Update counts the time down and hands over to Co_ChooseAlone, and Co_Start leaves for the list
 * of crafts.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// A craft is put together here, along a rope of knots: materials open a knot, an open one offers a ring of small ones, and the chosen one
/// becomes the next and adds its reward. The work can begin at any of them; when the time for choosing is over it chooses and begins by
/// itself.
/// </summary>
public sealed class UICraftDuration : UIBase
{
    /// <summary>The choice that makes itself: so many steps, of which the last ones slow down.</summary>
    private const int LeastSteps = 50, MostSteps = 70, SlowingSteps = 15;
    private const float StepTime = 0.05f, Slower = 0.05f;

    [Bind] public Label remainTimeLabel = null!;
    [Bind] public SceneObject remainTime = null!;
    [Bind] public UINodeEditSection nodeEditSection = null!;
    [Bind] public UISubNodeSelectSection subNodeSelectSection = null!;
    [Bind] public UINodeMap NodeMap = null!;
    [Bind] public UICraftNodeIndex ShowAllNodeMap = null!;

    private long slotId, shownSecond;
    /// <summary>
    /// The first keeps Update from announcing the end of time twice; the second is true while
    /// Co_SetData runs.
    /// </summary>
    private bool isTimeOut, isPlayAnim;

    /// <summary>Movements are shown at their end: when the screen opens, and when the player taps while they run.</summary>
    private bool isSkipAnimation, canSkipDirectingStep;

    public CraftInfoDB? CraftInfoDB { get; private set; }

    private CraftNodeDB? Last => CraftInfoDB?.Nodes.LastOrDefault();

    protected override void OnCreate()
    {
        base.OnCreate();
        nodeEditSection.StartMakeButton.onClick.Add(() => StartRoutine(Co_Raise()));
        nodeEditSection.BackButton.onClick.Add(LeaveEdit);
        nodeEditSection.ExpChanged += exp => NodeMap.CraftingNode.PlayNodeAnimationDirecting(exp);
        subNodeSelectSection.Approached += node => NodeMap.SetScreen(node, false);
        subNodeSelectSection.NodeSelectButton.onClick.Add(() => StartRoutine(Co_Select()));
        subNodeSelectSection.CraftNextButton.onClick.Add(OpenEdit);
        subNodeSelectSection.CraftStartButton.onClick.Add(AskStart);
    }

    /// <summary>Without a record the slot is empty, and its first node is opened.</summary>
    public void Init(CraftInfoDB? craftInfoDB, long slotId)
    {
        CraftInfoDB = craftInfoDB;
        this.slotId = slotId;
        isTimeOut = false;
        // The countdown never goes below 0, so -1 differs from any second and the label is written
        // at the first count.
        shownSecond = -1;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The first layout jumps to its end; Co_SetData clears this when it is through, so later
        // ones move.
        isSkipAnimation = true;
        remainTime.SetActive(CraftInfoDB != null);
        StartRoutine(Co_SetData());
    }

    /// <summary>Brings the chart and the windows to where the craft stands: a node to open, nodes to choose from, or a way on.</summary>
    private IEnumerator Co_SetData()
    {
        // Held until the coroutine ends, waits included, so no button starts a second change in
        // between.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        isPlayAnim = true;
        // A layout that is already skipping has nothing left for a tap to shorten.
        canSkipDirectingStep = !isSkipAnimation;
        var nodes = CraftInfoDB?.Nodes;
        ShowAllNodeMap.SceneObject.SetActive(false);
        ShowAllNodeMap.RefreshIndex(nodes);
        subNodeSelectSection.AnimClose();
        nodeEditSection.AnimClose();
        remainTime.SetActive(nodes != null);
        NodeMap.Init(nodes, isSkipAnimation);
        if (nodes == null)
        {
            nodeEditSection.SetData(null);
            nodeEditSection.AnimOpen();
        }
        else if (NodeMap.IsMoveFromMainToSub)
        {
            // Here the chart takes the nodes before the wait, because the ring opens during the
            // move. The choice is offered only when both move and ring are done.
            NodeMap.SetDataCraftNodeList(nodes, isSkipAnimation);
            NodeMap.CraftingNode.ActiveSubNodeSection(IsSkipping);
            yield return NodeMap.Co_WaitForMove(IsSkipping);
            yield return new WaitUntil(() => NodeMap.CraftingNode.IsRingShown);
            subNodeSelectSection.Offer(nodes[^1]);
        }
        else
        {
            // The other way round from above: the chart moves first and takes the nodes
            // afterwards. Both branches read the last node, so a record needs at least one.
            yield return NodeMap.Co_WaitForMove(IsSkipping);
            NodeMap.SetDataCraftNodeList(nodes, isSkipAnimation);
            subNodeSelectSection.ShowReached(nodes[^1]);
            ShowAllNodeMap.SceneObject.SetActive(true);
        }
        isSkipAnimation = canSkipDirectingStep = isPlayAnim = false;
    }

    /// <summary>
    /// Handed on as a function, not a value, so a movement already under way notices a tap.
    /// </summary>
    private bool IsSkipping() => isSkipAnimation;

    // Opening a node.

    private void OpenEdit()
    {
        subNodeSelectSection.AnimClose();
        ShowAllNodeMap.SceneObject.SetActive(false);
        NodeMap.CraftingNode.OpenNode();
        // The last node decides the price, the accepted materials and the experience that is
        // needed.
        nodeEditSection.SetData(Last);
        nodeEditSection.AnimOpen();
    }

    private void LeaveEdit()
    {
        nodeEditSection.AnimClose();
        NodeMap.CraftingNode.CloseNode();
        ShowAllNodeMap.SceneObject.SetActive(true);
        // Needs a craft with a node. The callers see to it: the back button is hidden for an empty
        // slot, the back key tests the record, and the automatic choice only runs with one.
        subNodeSelectSection.ShowReached(Last!);
    }

    private IEnumerator Co_Raise()
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        var task = nodeEditSection.Make(slotId);
        yield return NetworkTaskManager.Request(task);
        // Without a craft in the answer nothing is changed, and the window stays as it is.
        if (task.Response?.CraftInfoDB is not CraftInfoDB craft)
            yield break;
        CraftInfoDB = craft;
        ZorvAccount.Instance.CraftObject.SyncNormal(craft);
        yield return Co_SetData();
    }

    // Choosing.

    private IEnumerator Co_Select()
    {
        // Read before anything closes, since AnimClose sets the selection back to -1. It is a
        // place in the ring, not a node id.
        var index = subNodeSelectSection.SelectedIndex;
        if (index < 0)
            yield break;
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        var task = new CraftSelectNodeNetworkTask { CraftSlotId = slotId, CraftNodeIndex = index };
        yield return NetworkTaskManager.Request(task);
        if (task.Response?.SelectedNodeDB is not CraftNodeDB node || CraftInfoDB == null)
            yield break;
        canSkipDirectingStep = true;
        subNodeSelectSection.AnimClose();
        yield return NodeMap.CraftingNode.Co_DirectingSelectNode(index, IsSkipping);
        // Added only after the ring has shown the choice; the layout that follows then finds the
        // new node as the last one.
        CraftInfoDB.Nodes.Add(node);
        yield return Co_SetData();
    }

    // Beginning.

    private void AskStart() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancel(ScreenLooks.Localize("Craft_Start_Confirm", CraftInfoDB!.Nodes.Count - 1), OnStartCraft, null));

    public void OnStartCraft() => StartRoutine(Co_Start());

    private IEnumerator Co_Start()
    {
        // The block ends before the next screen is opened, so the input is free again by then.
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            var task = new CraftBeginProcessNetworkTask { CraftSlotId = slotId };
            yield return NetworkTaskManager.Request(task);
            if (!task.IsAnswered)
                yield break;
            subNodeSelectSection.AnimClose();
            ShowAllNodeMap.SceneObject.SetActive(false);
            remainTime.SetActive(false);
            // Lets the beginning play in full unless a tap comes, which Update accepts because of
            // the next line.
            isSkipAnimation = false;
            canSkipDirectingStep = true;
            yield return NodeMap.Co_Begin(CraftInfoDB!.Nodes.Count, IsSkipping);
        }
        // This screen is removed only in the second callback, when the list is there to take its
        // place.
        UIManager.Instance.OpenAsync<UICraftDurationList>(static screen => screen.targetTab = UICraftDurationList.NORMAL_CRAFT,
            _ => UIManager.Instance.RemoveUI(this, true));
    }

    /// <summary>The back key first takes back what was only looked at: the next knot's materials, or one of the small knots.</summary>
    public override void OnAndroidBackButton()
    {
        if (ShowAllNodeMap.nodeInfosPopup.ActiveInHierarchy)
        {
            ShowAllNodeMap.Show(false);
        }
        else if (nodeEditSection.IsOpenWindow && CraftInfoDB != null)
        {
            LeaveEdit();
        }
        else if (subNodeSelectSection.SelectedIndex >= 0)
        {
            NodeMap.CraftingNode.SelectSubNode(null);
            NodeMap.SetScreen(Last!, true);
            // Also resets the selection to -1, so the next press of the back key goes on to the
            // base class.
            subNodeSelectSection.Offer(Last!);
        }
        else
        {
            base.OnAndroidBackButton();
        }
    }

    /// <summary>A begun choice is left for the lobby; its slot leads back here.</summary>
    public override void OnBack()
    {
        if (CraftInfoDB != null)
            UIManager.Instance.RemoveUI<UICraftDurationList>(false);
        base.OnBack();
    }

    // Time.

    protected override void Update()
    {
        // One tap is enough for a whole sequence; the flag is cleared so that further taps do
        // nothing.
        if (canSkipDirectingStep && InputWrapper.GetTouchDown())
        {
            isSkipAnimation = true;
            canSkipDirectingStep = false;
        }
        // DateTime.MaxValue as start time marks a craft that hasn't begun; only such a craft is
        // counted down.
        if (isTimeOut || CraftInfoDB is not { StartTime: var start } craft || start != DateTime.MaxValue || !IsAnimationEnd)
            return;
        var (now, limit) = (ServerClock.Now, craft.CraftSlotOpenDate.AddMilliseconds(ConstData.CommonData.CraftLimitTime));
        // Cut to whole seconds and kept at 0 once time is up: 90.7 seconds left shows as 00:01:30.
        // The text is rebuilt only when that number changes.
        var second = Math.Max(0, (long)(limit - now).TotalSeconds);
        if (second != shownSecond)
        {
            shownSecond = second;
            remainTimeLabel.Text = TimeSpan.FromSeconds(second).ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
        }
        // Time may run out during a movement or under another popup. The test is then repeated at
        // each update until nothing is in the way.
        if (now < limit || isPlayAnim || !UIManager.CanInputLayer.CanInput || UIManager.Instance.IsOpened<UIPopup_System>())
            return;
        // Set before the popup opens, or the next update would ask for another one.
        isTimeOut = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("POPUP_Alert_Craft_Autorun", () => StartRoutine(Co_ChooseAlone())));
    }

    /// <summary>Goes round ever slower, and begins with where it stops.</summary>
    private IEnumerator Co_ChooseAlone()
    {
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            // The materials window would cover the choice; what was put in is not used.
            if (nodeEditSection.IsOpenWindow)
                LeaveEdit();
            // A last node that offers nothing skips the round, and the craft begins with what it
            // has.
            if (Last is { LeafNodeIds.Count: > 0 and var offered } node)
            {
                var ring = NodeMap.CraftingNode;
                // The upper bound is exclusive, so there are 50 to 69 steps.
                var steps = Random.Shared.Next(LeastSteps, MostSteps);
                for (var step = 0; step < steps; step++)
                {
                    // Goes round by remainder: with 5 nodes on offer, step 7 lights index 2.
                    // SetData also stores the selection, so Co_Select sends the node of the last
                    // step.
                    subNodeSelectSection.SetData(ring.SubNodeList[step % offered], ring);
                    // Only the end slows down: of 60 steps, step 45 still waits 0.05 seconds, step
                    // 46 waits 0.1 and the last, step 59, waits 0.75.
                    yield return new WaitRealSeconds(StepTime + Slower * Math.Max(0, SlowingSteps - (steps - step)));
                }
                yield return Co_Select();
                // A successful choice adds a node. If the last one is still the same, nothing was
                // chosen, so the craft isn't begun and the player goes to the lobby.
                if (Last == node)
                {
                    UIManager.Instance.ToLobby(null);
                    yield break;
                }
            }
            yield return WaitRealSeconds.One;
        }
        yield return Co_Start();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Init(SampleCrafts.Choosing(1), 0);
    }
}

/// <summary>The window beside the chart: what a node is and gives, and the ways on: choose it, go further, or begin.</summary>
public sealed class UISubNodeSelectSection : Behaviour
{
    [Bind] public SceneObject window = null!, gives = null!;
    [Bind] public Picture Icon = null!;
    [Bind] public Label StepName = null!, NodeName = null!, NodeInfo = null!;
    [Bind] public ZorvButton NodeSelectButton = null!, CraftNextButton = null!, CraftStartButton = null!;
    [Bind] public UISmallParcelCard rewardParcelCard = null!;
    [Bind] public SceneObject SubNodeNav = null!;
    [Bind] public ClipPlayer Anim = null!;

    /// <summary>The first touch on a ring: the view makes room for the window.</summary>
    public event Action<CraftNodeDB>? Approached;

    /// <summary>
    /// Place in the ring's SubNodeList, or -1 when nothing is selected; Co_Select sends it to the
    /// server.
    /// </summary>
    public int SelectedIndex { get; private set; } = -1;

    public bool IsOpenWindow => window.ActiveSelf;

    public void AnimOpen()
    {
        window.SetActive(true);
        Utility.PlayAnimation(Anim, "UIAni_Craft_SubNodeSelectSection", false);
        Anim.Sample();
    }

    public void AnimClose()
    {
        window.SetActive(false);
        SubNodeNav.SetActive(false);
        // Closing also drops the selection, so whoever still needs it has to read it before.
        SelectedIndex = -1;
    }

    /// <summary>A ring waits for a touch.</summary>
    public void Offer(CraftNodeDB node)
    {
        // Has to come first, because closing hides the hint that the next line may show.
        AnimClose();
        SubNodeNav.SetActive(node.LeafNodeIds.Count > 0);
    }

    public void ShowReached(CraftNodeDB node)
    {
        Describe(node.NodeId, (int)node.NodeTier, node.RewardParcelInfo);
        NodeSelectButton.SceneObject.SetActive(false);
        // At Node03 or above there is no further node to open, and beginning is the only way on.
        CraftNextButton.SceneObject.SetActive(node.NodeTier < CraftNodeTier.Node03);
        CraftStartButton.SceneObject.SetActive(true);
        AnimOpen();
    }

    public void SetData(UICraftDurationSubNode subNode, UICraftDurationNode ring)
    {
        var node = ring.CraftNodeDB!;
        SubNodeNav.SetActive(false);
        // Only the first touch finds the window closed; later ones change the selection without
        // moving the view again.
        if (!IsOpenWindow)
        {
            AnimOpen();
            Approached?.Invoke(node);
        }
        SelectedIndex = Array.IndexOf(ring.SubNodeList, subNode);
        ring.SelectSubNode(subNode);
        NodeSelectButton.SceneObject.SetActive(true);
        CraftNextButton.SceneObject.SetActive(false);
        CraftStartButton.SceneObject.SetActive(false);
        // A node on offer would stand one tier above the ring's own. Its reward isn't known before
        // the choice, so none is passed and the card is hidden.
        Describe(subNode.NodeId, (int)node.NodeTier + 1, null);
    }

    private void Describe(long nodeId, int tier, ParcelInfo? reward)
    {
        StepName.Text = ScreenLooks.Localize("UI_NodeLevel_Text", tier);
        gives.SetActive(reward != null);
        if (reward != null)
            rewardParcelCard.Init(reward, RewardTag.Default);
        if (DataManager.Need<CraftData>().GetCraftNodeExcelInfo(nodeId) is not CraftNodeExcelInfo row)
            return;
        UIService.SetUITexture(Icon, row.Icon, row.Icon ?? "");
        var names = DataManager.Need<LocalizeEtcData>();
        NodeName.Text = names.GetName(row.LocalizeKey);
        NodeInfo.Text = names.GetDescription(row.LocalizeKey);
    }
}

/// <summary>Materials and gold open a node.</summary>
public sealed class UINodeEditSection : Behaviour
{
    [Bind] public SceneObject window = null!;
    [Bind] public CraftMaterials materials = null!;
    [Bind] public Label cost = null!, ButtonName = null!, expLabel = null!;
    [Bind] public ZorvButton StartMakeButton = null!, BackButton = null!;
    [Bind] public SceneObject DisableStartMake = null!;
    [Bind] public ClipPlayer Anim = null!;

    /// <summary>
    /// Tier of the node the craft stands at, with Base for an empty slot. It sets the price and the
    /// needed experience, and goes out with the request.
    /// </summary>
    private CraftNodeTier craftNodeType;
    private long needCost;

    public event Action<long>? ExpChanged;

    public bool IsOpenWindow => window.ActiveSelf;

    protected override void OnCreate() => materials.Changed += Refresh;

    public void AnimOpen()
    {
        window.SetActive(true);
        Utility.PlayAnimation(Anim, "UIAni_Craft_NodeEdditSection", false);
        Anim.Sample();
    }

    public void AnimClose() => window.SetActive(false);

    /// <summary>Without a node the first one is to be opened, and there is no way back.</summary>
    public void SetData(CraftNodeDB? node)
    {
        window.SetActive(true);
        // Tier and price are set before materials.Show, whose sorting can raise Changed and so run
        // Refresh, which reads both.
        craftNodeType = node?.NodeTier ?? CraftNodeTier.Base;
        var price = CraftService.GetGoldCostParcelInfoByNodeTier(craftNodeType);
        needCost = price.Amount;
        materials.Cost = [price];
        ButtonName.Text = ScreenLooks.Localize("Craft_NodeOpenButton_Level", (int)craftNodeType + 1);
        BackButton.SceneObject.SetActive(node != null);
        var crafts = DataManager.Need<CraftData>();
        // An empty slot takes its accepted tags from the base node. A node without a row accepts
        // no tags.
        var row = node == null ? crafts.GetBaseNodeInfo() : crafts.GetCraftNodeExcelInfo(node.NodeId);
        materials.Show(CraftType.Craft, row?.Tags ?? [], ParcelKeyPair.Empty, isFirst: node == null);
        Refresh();
    }

    private void Refresh()
    {
        var (exp, required) = (materials.Exp, CraftData.RequiredExp(craftNodeType));
        // Reaching the requirement exactly is enough; from then on the cards take no more
        // material, though some can still be taken out.
        materials.IsEnough = exp >= required;
        expLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{exp}/{required}");
        cost.Text = UIService.SetRequierCostApplyTextColor(needCost);
        // Enough experience alone doesn't do: the gold must be there too, or the disabled button
        // is shown in place of the real one.
        var canMake = exp >= required && ZorvAccount.Instance.HasEnoughCurrency(CurrencyTypes.Gold, needCost);
        StartMakeButton.SceneObject.SetActive(canMake);
        DisableStartMake.SetActive(!canMake);
        // The screen passes this on to the chart, where the node being crafted shows the new
        // amount.
        ExpChanged?.Invoke(exp);
    }

    /// <summary>
    /// Reads the materials at the moment of the call and turns the count of each kind into server
    /// ids of single stacks. Price and tier are those of the last SetData.
    /// </summary>
    public CraftUpdateNodeQualityNetworkTask Make(long slotId) => new()
    {
        ConsumedServerIdAndCount = materials.TakeStacks(),
        CraftConsumeGoldAmount = needCost,
        CraftSlotId = slotId,
        NodeType = craftNodeType,
    };
}
