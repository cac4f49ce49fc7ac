using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// A craft is put together here: materials open a node, a node offers the next ones, and each chosen one adds its reward. It can begin
/// after any of them; when the time for choosing is over it chooses and begins by itself.
/// </summary>
public sealed class UICraftDuration : UIBase
{
    private const int LeastSteps = 50, MostSteps = 70, SlowingSteps = 15;
    private const float StepTime = 0.05f;

    [Bind] public UICraftNodeInfo[] nodeInfos = [];
    [Bind] public Label remainTimeLabel = null!;
    [Bind] public SceneObject remainTime = null!;
    [Bind] public UINodeEditSection nodeEditSection = null!;
    [Bind] public UISubNodeSelectSection subNodeSelectSection = null!;

    private long slotId, shownSecond;
    private bool isTimeOut, isChoosing;

    public CraftInfoDB? CraftInfoDB { get; private set; }

    private CraftNodeDB? Last => CraftInfoDB?.Nodes.LastOrDefault();

    protected override void OnCreate()
    {
        base.OnCreate();
        nodeEditSection.Raised += Take;
        nodeEditSection.Left += Refresh;
        subNodeSelectSection.NodeSelectButton.onClick.Add(() => Select(null));
        subNodeSelectSection.CraftNextButton.onClick.Add(OpenEdit);
        subNodeSelectSection.CraftStartButton.onClick.Add(AskStart);
    }

    /// <summary>Without a record the slot is empty, and its first node is opened.</summary>
    public void Init(CraftInfoDB? craftInfoDB, long slotId)
    {
        CraftInfoDB = craftInfoDB;
        this.slotId = slotId;
        isTimeOut = false;
        isChoosing = false;
        shownSecond = -1;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Refresh();
    }

    private void Take(CraftInfoDB craft)
    {
        CraftInfoDB = craft;
        ZorvAccount.Instance.CraftObject.SyncNormal(craft);
        Refresh();
    }

    /// <summary>Where the craft stands: a node to open, nodes to choose from, or a way on.</summary>
    public override void Refresh()
    {
        var chosen = CraftInfoDB?.Nodes.Where(static node => node.NodeTier != CraftNodeTier.Base).ToList() ?? [];
        for (var i = 0; i < nodeInfos.Length; i++)
            nodeInfos[i].SetData(chosen.ElementAtOrDefault(i), i + 1);
        remainTime.SetActive(CraftInfoDB != null);
        nodeEditSection.SceneObject.SetActive(Last == null);
        subNodeSelectSection.SceneObject.SetActive(Last != null);
        if (Last is CraftNodeDB last)
            subNodeSelectSection.SetData(last, canStart: chosen.Count > 0);
        else
            nodeEditSection.SetData(null, slotId);
    }

    private void OpenEdit()
    {
        subNodeSelectSection.SceneObject.SetActive(false);
        nodeEditSection.SceneObject.SetActive(true);
        nodeEditSection.SetData(CraftInfoDB, slotId);
    }

    // Choosing.

    private void Select(Action<bool>? done) => NetworkTaskManager.Send(new CraftSelectNodeNetworkTask
    {
        CraftSlotId = slotId,
        CraftNodeIndex = subNodeSelectSection.SelectedIndex,
    }, task =>
    {
        if (this == null)
            return;
        if (task.Response?.SelectedNodeDB is CraftNodeDB node && CraftInfoDB != null)
            CraftInfoDB.Nodes.Add(node);
        Refresh();
        done?.Invoke(task.IsAnswered);
    });

    private void AskStart() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancel(CraftTexts.Fill("Craft_Start_Confirm", CraftInfoDB!.Nodes.Count - 1), OnStartCraft, null));

    public void OnStartCraft() => NetworkTaskManager.Send(new CraftBeginProcessNetworkTask { CraftSlotId = slotId }, task =>
    {
        if (task.IsAnswered)
            ToHub();
        else if (this != null)
            Refresh();
    });

    private void ToHub() => UIManager.Instance.OpenAsync<UICraftDurationList>(static screen =>
        screen.targetTab = UICraftDurationList.NORMAL_CRAFT, _ => UIManager.Instance.RemoveUI(this, true));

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
        if (isTimeOut || CraftInfoDB is not CraftInfoDB craft || !IsAnimationEnd)
            return;
        var (now, limit) = (ServerClock.Now, craft.CraftSlotOpenDate.AddMilliseconds(ConstData.CommonData.CraftLimitTime));
        var second = Math.Max(0, (long)(limit - now).TotalSeconds);
        if (second != shownSecond)
        {
            shownSecond = second;
            remainTimeLabel.Text = TimeSpan.FromSeconds(second).ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
        }
        if (now < limit || !UIManager.CanInputLayer.CanInput || UIManager.Instance.IsOpened<UIPopup_System>())
            return;
        isTimeOut = true;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("POPUP_Alert_Craft_Autorun", () => StartRoutine(ChooseAlone())));
    }

    /// <summary>Goes round ever slower, and begins with where it stops.</summary>
    private IEnumerator ChooseAlone()
    {
        if (isChoosing)
            yield break;
        isChoosing = true;
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            Refresh();
            if (Last is { LeafNodeIds.Count: > 0 and var offered })
            {
                var steps = LeastSteps + (int)(ServerClock.Now.Ticks / TimeSpan.TicksPerMillisecond % (MostSteps - LeastSteps));
                for (var step = 0; step < steps; step++)
                {
                    subNodeSelectSection.Choose(step % offered);
                    for (var left = StepTime * Math.Max(1, SlowingSteps - (steps - step)); left > 0; left -= Time.UnscaledDelta)
                        yield return null;
                }
                var choice = new Answer<bool>(Select);
                yield return choice;
                if (!choice.Value)
                {
                    UIManager.Instance.ToLobby(null);
                    yield break;
                }
            }
        }
        OnStartCraft();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var craft = SampleCrafts.Make(0, 1, DateTime.MaxValue);
        craft.StartTime = DateTime.MaxValue;
        craft.Nodes[^1].LeafNodeIds = [.. DataManager.Need<CraftData>().GachaCraftNodeExcelInfos.Where(static node => node.Tier == 2)
            .Take(5).Select(static node => node.Id)];
        Init(craft, 0);
    }
}

/// <summary>What is offered for the next step, and the ways on: choose, go further, or begin.</summary>
public sealed class UISubNodeSelectSection : Behaviour
{
    [Bind] public UICraftDurationSubNode[] SubNodeList = [];
    [Bind] public Picture Icon = null!;
    [Bind] public Label StepName = null!, NodeName = null!, NodeInfo = null!;
    [Bind] public ZorvButton NodeSelectButton = null!, CraftNextButton = null!, CraftStartButton = null!;

    private CraftNodeDB? node;

    public int SelectedIndex { get; private set; } = -1;

    public void SetData(CraftNodeDB reached, bool canStart)
    {
        node = reached;
        SelectedIndex = -1;
        for (var i = 0; i < SubNodeList.Length; i++)
        {
            var place = i;
            SubNodeList[i].SceneObject.SetActive(i < reached.LeafNodeIds.Count);
            SubNodeList[i].SelectIcon.SetActive(false);
            if (i < reached.LeafNodeIds.Count)
                SubNodeList[i].SetData(reached.LeafNodeIds[i], () => Choose(place));
        }
        NodeSelectButton.SceneObject.SetActive(false);
        CraftNextButton.SceneObject.SetActive(reached.LeafNodeIds.Count == 0 && reached.NodeTier < CraftNodeTier.Node03);
        CraftStartButton.SceneObject.SetActive(canStart);
        Describe(reached.NodeId, (int)reached.NodeTier);
    }

    public void Choose(int index)
    {
        SelectedIndex = index;
        for (var i = 0; i < SubNodeList.Length; i++)
            SubNodeList[i].SelectIcon.SetActive(i == index);
        NodeSelectButton.SceneObject.SetActive(true);
        Describe(node!.LeafNodeIds[index], (int)node.NodeTier + 1);
    }

    private void Describe(long nodeId, int tier)
    {
        StepName.Text = CraftTexts.Fill("UI_NodeLevel_Text", tier);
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
    [Bind] public CraftMaterials materials = null!;
    [Bind] public Label cost = null!, ButtonName = null!, expLabel = null!;
    [Bind] public Slider expGauge = null!;
    [Bind] public ZorvButton StartMakeButton = null!, BackButton = null!;
    [Bind] public SceneObject DisableStartMake = null!;

    private CraftNodeTier craftNodeType;
    private long slotId, needCost;

    /// <summary>With the record as the server now has it.</summary>
    public event Action<CraftInfoDB>? Raised;

    public event Action? Left;

    protected override void OnCreate()
    {
        StartMakeButton.onClick.Add(OnClickMake);
        BackButton.onClick.Add(() => Left?.Invoke());
        materials.Changed += Refresh;
    }

    public void SetData(CraftInfoDB? craftInfoDB, long slotId)
    {
        this.slotId = slotId;
        var node = craftInfoDB?.Nodes.LastOrDefault();
        craftNodeType = node?.NodeTier ?? CraftNodeTier.Base;
        needCost = CraftService.GetGoldCostParcelInfoByNodeTier(craftNodeType).Amount;
        ButtonName.Text = CraftTexts.Fill("Craft_NodeOpenButton_Level", (int)craftNodeType + 1);
        BackButton.SceneObject.SetActive(node != null);
        var crafts = DataManager.Need<CraftData>();
        var row = craftNodeType == CraftNodeTier.Base ? crafts.GetBaseNodeInfo() : crafts.GetCraftNodeExcelInfo(node!.NodeId);
        materials.Show(CraftType.Craft, row?.Tags ?? [], ParcelKeyPair.Empty);
        Refresh();
    }

    private void Refresh()
    {
        var (exp, required) = (materials.Exp, CraftData.RequiredExp(craftNodeType));
        materials.IsEnough = exp >= required;
        expGauge.Value = required == 0 ? 0 : Math.Min(1, (float)exp / required);
        expLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{exp}/{required}");
        cost.Text = UIService.SetRequierCostApplyTextColor(needCost);
        var canMake = exp >= required && ZorvAccount.Instance.HasEnoughCurrency(CurrencyTypes.Gold, needCost);
        StartMakeButton.SceneObject.SetActive(canMake);
        DisableStartMake.SetActive(!canMake);
    }

    private void OnClickMake() => NetworkTaskManager.Send(new CraftUpdateNodeQualityNetworkTask
    {
        ConsumedServerIdAndCount = materials.TakeStacks(),
        CraftConsumeGoldAmount = needCost,
        CraftSlotId = slotId,
        NodeType = craftNodeType,
    }, task =>
    {
        if (this != null && task.Response?.CraftInfoDB is CraftInfoDB craft)
            Raised?.Invoke(craft);
    });
}
