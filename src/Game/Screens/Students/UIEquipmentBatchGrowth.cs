/*
 * Lets the player plan the growth of all worn equipment and sends it as one request. Each slot
 * display owns the plan for its piece; a button changes that plan, redraws the slot and then has
 * UIEquipmentBatchGrowth total all plans anew. On confirmation the plans become requests that name
 * concrete stacks. Input stays locked until the server answers. If it agrees, the result effect
 * plays from the same plans, and only then is the batch renewed.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Plans how far everything that a student wears shall grow, and lets it grow in one go.</summary>
public sealed class UIEquipmentBatchGrowth : Behaviour
{
    /// <summary>In the order of the slots.</summary>
    [Bind] public List<UIEquipmentBatchModeSlotDisplay> equipmentSlots = [];
    [Bind] public UISmallParcelList consumeList = null!;
    [Bind] public SceneObject emptyLabel = null!;
    [Bind] public Label expLabel = null!, costLabel = null!;
    [Bind] public ZorvButton batchModeButton = null!;
    [Bind] public SceneObject batchModeDisableButton = null!;
    [Bind] public UIEquipmentBatchGrowthResultEffect effect = null!;

    private UIEquipmentGrowth equipmentGrowth = null!;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// Collected afresh at each read; slots without a piece have no plan and drop out. The list is
    /// new, but the plans in it are those of the slots.
    /// </summary>
    private List<EquipmentGrowthPlan> Plans => [.. equipmentSlots.Select(static slot => slot.Plan).OfType<EquipmentGrowthPlan>()];

    protected override void OnCreate()
    {
        equipmentGrowth = GetComponentInParent<UIEquipmentGrowth>()!;
        batchModeButton.onClick.Add(OnClickBatchModeUp);
        // A refusal unlocks input here. After success CoPresent does so, once the effect is over.
        this.Hear<EquipmentBatchGrowthResponseMessage>(answer =>
        {
            if (answer.Error == WebAPIErrorCode.None)
                StartRoutine(CoPresent());
            else
                equipmentGrowth.CanInput(true);
        });
    }

    public void SetData(CharacterObject character)
    {
        effect.SceneObject.SetActive(false);
        // One pool for all slots, so that the plans draw on the same stored pieces and not each on
        // a full stock.
        var pool = new EquipmentExpPool(Account.EquipmentInventory.GetEquipmentsInStorage());
        for (var i = 0; i < equipmentSlots.Count; i++)
            equipmentSlots[i].Initialized(this, character, pool, i);
        // Comes after the loop, since the totals need every slot's new plan.
        RefreshConsumeList();
    }

    /// <summary>What the other plans leave of the purse and of the pieces.</summary>
    public void GrowToMost(EquipmentGrowthPlan plan)
    {
        // Cleared first, so the plan starts from the worn state and not from its earlier steps.
        plan.Clear();
        var others = Plans.FindAll(other => other != plan);
        List<ParcelInfo> taken = [.. others.SelectMany(static other => other.Pieces)];
        // With 1000 gold and 300 planned elsewhere, 700 remain. Pieces are tested together with
        // those of the other plans, because two plans may need the same kind and each alone would
        // seem affordable.
        plan.GrowToMost(Gold - others.Sum(static other => other.Gold), pieces => Account.HasEnoughObject([.. taken, .. pieces]));
    }

    /// <summary>Everything that the plans take together, and whether it is there.</summary>
    public void RefreshConsumeList()
    {
        var plans = Plans;
        List<ParcelInfo> pieces = [.. plans.SelectMany(static plan => plan.Pieces)];
        // Flattens the feeds of all plans into id and count. They go into the list beside the
        // pieces, while their worth is counted through FedExp.
        var stones = plans.SelectMany(static plan => plan.Feeds).SelectMany(static feed => feed)
            .Select(static stone => new ParcelInfo(ParcelType.Equipment, stone.Key, stone.Value));
        // Equal items are joined: 3 and 2 of one kind become a single entry of 5.
        var all = ParcelService.MergeDuplicateElement([.. stones, .. pieces]);
        EquipmentSortingService.SortBatchModeItem(ref all);
        consumeList.ClearItems();
        consumeList.SetList(all);
        emptyLabel.SetActive(all.Count == 0);

        var (fed, needed, gold) = (plans.Sum(static plan => plan.FedExp), plans.Sum(static plan => plan.NeededExp),
            plans.Sum(static plan => plan.Gold));
        expLabel.Text = UIService.SetStackCountMaterialApplyTextColor(fed, needed);
        costLabel.Text = UIService.SetRequierCostApplyTextColor(gold);
        // Needs something to consume, enough experience fed, enough gold and all pieces in stock.
        // An empty list alone keeps the button off, so unchanged plans can't be sent.
        var canGrow = all.Count > 0 && fed >= needed && Gold >= gold && Account.HasEnoughObject(pieces);
        Utility.SetActive(batchModeButton, canGrow);
        batchModeDisableButton.SetActive(!canGrow);
    }

    /// <summary>The plans stay until the server has agreed.</summary>
    private void OnClickBatchModeUp()
    {
        // A working copy of the unlocked stacks by server id. All requests below take from it, so
        // no unit is promised to two plans; the account itself isn't changed.
        var left = Account.EquipmentInventory.GetEquipmentsInStorage().FindAll(static piece => !piece.IsLocked)
            .ToDictionary(static piece => piece.ServerId, static piece => (piece.UniqueId, Count: piece.StackCount));
        EquipmentBatchGrowthRequestDB?[] requests = [.. Plans.Where(static plan => plan.IsChanged).Select(plan => plan.ToRequest(Take))];
        // A null request means that the stacks could not cover a plan. Then nothing at all is
        // sent, not even the plans that would work.
        if (requests.Length == 0 || requests.Contains(null))
            return;
        // Locked before sending, so the plans can't change while the answer is awaited.
        equipmentGrowth.CanInput(false);
        NetworkTaskManager.Send(new EquipmentBatchGrowthNetworkTask { DBs = [.. requests.OfType<EquipmentBatchGrowthRequestDB>()] });

        // Turns a kind and a count into concrete stacks. For 5 out of stacks of 3 and 4 it returns
        // 3 and 2 and leaves 0 and 2. Null if the stock runs out, an empty result for a count of
        // 0.
        Dictionary<long, long>? Take(long id, long count)
        {
            var found = new Dictionary<long, long>();
            // Copied to an array because the loop body writes to the dictionary it reads from.
            foreach (var (serverId, stack) in left.Where(stack => stack.Value.UniqueId == id && stack.Value.Count > 0).ToArray())
            {
                if (count == 0)
                    break;
                found[serverId] = Math.Min(count, stack.Count);
                left[serverId] = (id, stack.Count - found[serverId]);
                count -= found[serverId];
            }
            return count == 0 ? found : null;
        }
    }

    private IEnumerator CoPresent()
    {
        // The unlock sits in finally, so it runs however the block is left, be it by an exception.
        // RenewBatch comes last, as the effect still reads the plans.
        try
        {
            yield return effect.CoPlay(equipmentSlots);
        }
        finally
        {
            equipmentGrowth.CanInput(true);
        }
        equipmentGrowth.RenewBatch();
    }
}

/// <summary>One slot, and how far its piece shall grow.</summary>
public sealed class UIEquipmentBatchModeSlotDisplay : Behaviour
{
    [Bind] public UIEquipmentInfo equipmentInfo = null!;
    [Bind] public SceneObject openLevelCover = null!, noEquipNoticeCover = null!;
    [Bind] public Label openLevelText = null!;
    [Bind] public ZorvButton plusBtn = null!, minusBtn = null!, maxBtn = null!, statDetailBtn = null!;
    [Bind] public SceneObject plusDisableBtn = null!, minusDisableBtn = null!, maxDisableBtn = null!;

    private UIEquipmentBatchGrowth batchGrowth = null!;

    /// <summary>
    /// Null when the slot has nothing to wear; its buttons are then off.
    /// </summary>
    public EquipmentGrowthPlan? Plan { get; private set; }

    /// <summary>Before anything is planned.</summary>
    public EquipmentObject? Worn { get; private set; }

    /// <summary>
    /// The handlers read batchGrowth and Plan when clicked, not now, so Initialized may come later
    /// but must precede the first click. The detail button can rely on a plan because Refresh hides
    /// it without one.
    /// </summary>
    protected override void OnCreate()
    {
        plusBtn.onClick.Add(() => Change(static plan => plan.Step(1)));
        minusBtn.onClick.Add(() => Change(static plan => plan.Step(-1)));
        maxBtn.onClick.Add(() => Change(batchGrowth.GrowToMost));
        statDetailBtn.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIEquipmentBatchInfoPopup>(popup => popup.SetData(new EquipmentObject(Plan!.Target))));
    }

    public void Initialized(UIEquipmentBatchGrowth owner, CharacterObject character, EquipmentExpPool pool, int index)
    {
        batchGrowth = owner;
        // The index is both the place in the list and the student's equipment slot, which is why
        // the list must keep the slot order.
        Worn = ZorvAccount.Instance.EquipmentInventory.Find(character.GetEquipmentItemServerId(index));
        Plan = Worn == null ? null : new(Worn, pool);
        var opens = ConstData.CommonData.EquipmentSlotOpenLevel(index);
        openLevelText.Text = UIService.GetParcelLevelText(opens);
        // The covers exclude each other. If a slot opens at 15, level 14 gets the lock, and level
        // 15 without a piece gets the notice.
        openLevelCover.SetActive(character.Level < opens);
        noEquipNoticeCover.SetActive(character.Level >= opens && Worn == null);
        Refresh();
    }

    /// <summary>
    /// The order matters: first the plan, then this slot's picture of it, then the totals that read
    /// all plans.
    /// </summary>
    private void Change(Action<EquipmentGrowthPlan> change)
    {
        if (Plan is not EquipmentGrowthPlan plan)
            return;
        change(plan);
        Refresh();
        batchGrowth.RefreshConsumeList();
    }

    private void Refresh()
    {
        // Drawn from an object built on the plan's target, so the panel shows the planned state.
        // Comparing with true turns a missing plan into "off" for each button.
        equipmentInfo.SetData(Plan == null ? null : new EquipmentObject(Plan.Target));
        Show(plusBtn, plusDisableBtn, Plan?.CanGrow == true);
        Show(minusBtn, minusDisableBtn, Plan?.IsChanged == true);
        Show(maxBtn, maxDisableBtn, Plan?.CanGrow == true);
        Utility.SetActive(statDetailBtn, Plan != null);

        static void Show(ZorvButton button, SceneObject off, bool isOn)
        {
            Utility.SetActive(button, isOn);
            off.SetActive(!isOn);
        }
    }
}

/// <summary>The piece as it would be, in full.</summary>
public sealed class UIEquipmentBatchInfoPopup : UIBase
{
    [Bind] public UIEquipmentInfo equipmentInfo = null!;

    public void SetData(EquipmentObject item) => equipmentInfo.SetData(item);

    public override void Sample() => SetData(SampleAccount.Fill().EquipmentInventory.All.First());
}

/// <summary>What has grown, side by side.</summary>
public sealed class UIEquipmentBatchGrowthResultEffect : Behaviour
{
    [Bind] public List<UIEquipmentBatchGrowthEffectSlot> slots = [];
    [Bind(Optional = true)] public ClipPlayer? anim;

    /// <summary>
    /// Slots beyond the displays get null and hide themselves. Without a clip the effect ends at
    /// once, so the caller's waiting is over immediately.
    /// </summary>
    public IEnumerator CoPlay(List<UIEquipmentBatchModeSlotDisplay> displays)
    {
        SceneObject.SetActive(true);
        for (var i = 0; i < slots.Count; i++)
            slots[i].SetResultData(i < displays.Count ? displays[i].Plan : null);
        if (anim is { Clip: AnimationClip clip } player)
        {
            player.Play();
            yield return new WaitRealSeconds(clip.Length);
        }
        SceneObject.SetActive(false);
    }
}

public sealed class UIEquipmentBatchGrowthEffectSlot : Behaviour
{
    [Bind] public Picture texture = null!;
    [Bind] public Label afterTierLabel = null!, afterLevelLabel = null!;

    public void SetResultData(EquipmentGrowthPlan? plan)
    {
        // The piece is read from the account by server id and not from the plan, so the account
        // must already hold the grown state. Unchanged plans and missing pieces hide the slot.
        var grown = plan is { IsChanged: true } ? ZorvAccount.Instance.EquipmentInventory.Find(plan.ServerId) : null;
        SceneObject.SetActive(grown != null);
        if (grown == null)
            return;
        UIService.SetEquipmentParcelTexture(texture, grown.TextureDir);
        afterTierLabel.Text = UIService.GetParcelTierText(grown.Tier);
        afterLevelLabel.Text = UIService.GetParcelLevelText(grown.Level);
    }
}
