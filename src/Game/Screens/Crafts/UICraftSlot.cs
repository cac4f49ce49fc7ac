/*
 * Runs the slots of the workshop, from empty through in progress to done, and decides what a click
 * does in each state. SetUI is the one place that changes the state and switches the buttons; Tick
 * follows the server clock every frame and calls SetUI when the end is reached. Both derived slots
 * keep their own craft record, which Initialized clears and SetData sets, so Initialized has to
 * come first. Collecting and finishing early only send a request and leave that record as it is.
 */
namespace Zorv.Screens;

/// <summary>One place of the workshop: empty, at work until its time, or done.</summary>
public abstract class UICraftSlot : Behaviour
{
    [Bind] public SceneObject contentReady = null!;
    [Bind] public SceneObject contentMake = null!;
    [Bind] public ZorvButton immediateButton = null!;
    [Bind] public ZorvButton rewardButton = null!;
    [Bind] public ZorvButton slotButton = null!;
    [Bind] public Label remainTimes = null!;

    /// <summary>
    /// The end of the current craft, and the latest server time seen so far, which backs
    /// CurrentTime.
    /// </summary>
    private DateTime endTime, timeSyncUsage;
    /// <summary>
    /// Whole second last written to the label. SetUI puts it to -1, which no running countdown
    /// reaches, so the next Tick writes the text.
    /// </summary>
    private long shownSecond;

    public CraftState state { get; private set; }

    public long SlotId { get; private set; }

    public bool IsComplete => state == CraftState.Complete;

    /// <summary>A clock that is set back doesn't bring time back.</summary>
    public DateTime CurrentTime { get => timeSyncUsage; private set => timeSyncUsage = value > timeSyncUsage ? value : timeSyncUsage; }

    protected override void OnCreate()
    {
        slotButton.onClick.Add(OnClickSlot);
        immediateButton.onClick.Add(OnClickImmediateComplete);
        rewardButton.onClick.Add(OnClickReward);
    }

    protected abstract void OnClickSlot();

    protected abstract void OnClickImmediateComplete();

    protected abstract void OnClickReward();

    public virtual void Initialized(long slotIndex)
    {
        SlotId = slotIndex;
        // Writes the field and not the property, so a slot that is set up again can start from an
        // earlier time than it saw before.
        timeSyncUsage = ServerClock.Now;
        SetUI(CraftState.None, timeSyncUsage);
    }

    protected void SetUI(CraftState shown, DateTime end)
    {
        state = shown;
        endTime = end;
        shownSecond = -1;
        contentReady.SetActive(shown == CraftState.None);
        contentMake.SetActive(shown != CraftState.None);
        immediateButton.SceneObject.SetActive(shown == CraftState.Crafting);
        rewardButton.SceneObject.SetActive(shown == CraftState.Complete);
        remainTimes.Text = shown == CraftState.Complete ? "00:00:00" : "";
        // Fills in the time without waiting for a frame, and turns a craft whose end has passed to
        // Complete at once. The nested SetUI calls Tick again, which returns because the state is
        // no longer Crafting.
        Tick();
    }

    protected override void Update() => Tick();

    /// <summary>The text changes once a second.</summary>
    private void Tick()
    {
        if (state != CraftState.Crafting)
            return;
        CurrentTime = ServerClock.Now;
        var second = (long)(endTime - CurrentTime).TotalSeconds;
        // Compares the times and not the seconds: with 0.4 seconds left the whole second is
        // already 0, but the work isn't done.
        if (endTime <= CurrentTime)
            SetUI(CraftState.Complete, endTime);
        else if (second != shownSecond)
        {
            shownSecond = second;
            CraftService.CraftTimer(CurrentTime, endTime, out var time);
            remainTimes.Text = time;
        }
    }

    /// <summary>Asks before tickets end the work at once.</summary>
    protected void OfferTickets(long need, string question, Action complete)
    {
        var ticket = CraftData.CraftTicketUniqueId;
        // The count only picks the text: holding 2 tickets with a need of 3 gives the not-enough
        // key, and the cost shown stays 3.
        var key = ZorvAccount.Instance.ItemInventory.GetCountSum(ticket) < need ? "Craft_Immediate_Ticket_Not_Enough" : question;
        var cost = new ParcelInfo(ParcelType.Item, ticket, need);
        Action confirm = () =>
        {
            // Asked on confirming and not on opening, since the craft can finish while the popup
            // is up. Then the player is told so and no request is sent.
            if (IsComplete)
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("Craft_Already_Complete", null));
            else
                complete();
        };
        UIManager.Instance.OpenAsync<UIPopup_TicketUse>(popup => popup.InitType02(key, cost, confirm));
    }
}

/// <summary>A craft that was put together node by node.</summary>
public sealed class UINormalCraftSlot : UICraftSlot
{
    [Bind] public UICraftNodeInfo[] nodeInfos = [];
    [Bind] public Label stateLabel = null!;

    private CraftInfoDB? craftInfo;

    public override void Initialized(long slotIndex)
    {
        // Without this a slot whose craft is gone would still act as taken when clicked.
        craftInfo = null;
        base.Initialized(slotIndex);
    }

    public void SetData(CraftInfoDB info)
    {
        craftInfo = info;
        var now = info.GetState(ServerClock.Now);
        SetUI(now, info.EndTime);
        // States other than Crafting and Complete show the choosing text.
        stateLabel.Text = ScreenLooks.Localize(now is CraftState.Crafting or CraftState.Complete ? "" : "UI_Craft_Choosing");
        // The base node is left out, so the first card shows the first node that was chosen; cards
        // beyond the chosen nodes get null.
        var chosen = info.Nodes.Where(static node => node.NodeTier != CraftNodeTier.Base).ToList();
        for (var i = 0; i < nodeInfos.Length; i++)
            nodeInfos[i].SetData(chosen.ElementAtOrDefault(i), i + 1);
    }

    /// <summary>A choice that was left goes on at the same node.</summary>
    protected override void OnClickSlot()
    {
        // Copied at the click, because the callbacks run later and the slot may have been filled
        // anew by then.
        var (info, slot) = (craftInfo, SlotId);
        // Only a new craft goes through the mail check; one still being chosen opens directly, and
        // one in progress or done ignores the click.
        if (info == null)
            ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(() =>
                UIManager.Instance.OpenAsync<UICraftDuration>(screen => screen.Init(null, slot)), null);
        else if (state is CraftState.BaseNode or CraftState.NodeSelecting)
            UIManager.Instance.OpenAsync<UICraftDuration>(screen => screen.Init(info, slot));
    }

    protected override void OnClickImmediateComplete()
    {
        // One ticket for each node after the first: a base node and three chosen ones cost 3.
        if (craftInfo != null)
            OfferTickets(craftInfo.Nodes.Count - 1, "UI_Craft_Is_Immediate_Complete", () =>
            {
                NetworkTaskManager.Send(new CraftCompleteProcessNetworkTask { CraftSlotId = SlotId });
            });
    }

    protected override void OnClickReward() => NetworkTaskManager.Send(new CraftRewardNetworkTask { CraftSlotId = SlotId });
}

/// <summary>Several copies of one thing.</summary>
public sealed class UIShiftingCraftSlot : UICraftSlot
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public Label rewardName = null!;

    private ShiftingCraftInfoDB? craftInfo;

    public override void Initialized(long slotIndex)
    {
        craftInfo = null;
        base.Initialized(slotIndex);
    }

    public void SetData(ShiftingCraftInfoDB info)
    {
        craftInfo = info;
        // There is no choosing phase here, so a record is either in progress or done.
        SetUI(info.IsComplete(ServerClock.Now) ? CraftState.Complete : CraftState.Crafting, info.EndTime);
        // A recipe that isn't in the table leaves the card and the name as they were; the state
        // and the time are already set.
        if (DataManager.Need<CraftData>().GetShiftingCraftRecipeExcelInfo(info.CraftRecipeId) is not ShiftingCraftRecipeExcelInfo recipe)
            return;
        var reward = recipe.CraftRewardWithCraftingCount(info.CraftAmount);
        card.Init(reward, RewardTag.Default);
        rewardName.Text = DataManager.Need<LocalizeEtcData>().GetName(reward);
    }

    protected override void OnClickSlot()
    {
        var slot = SlotId;
        // A taken slot ignores the click; an empty one goes through the mail check before the
        // craft screen opens.
        if (craftInfo == null)
            ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(() =>
                UIManager.Instance.OpenAsync<UIShiftingCraft>(screen => screen.Initialized(slot)), null);
    }

    protected override void OnClickImmediateComplete()
    {
        // The price grows with the copies: an amount of 3 costs three times the configured
        // tickets.
        if (craftInfo != null)
            OfferTickets(craftInfo.CraftAmount * ConstData.CommonData.ShiftingCraftTicketConsumeAmount,
                "ShiftingCraft_Immediate_Ticket_Confirm", () =>
            {
                NetworkTaskManager.Send(new CraftShiftingCompleteProcessNetworkTask { CraftShiftingSlotId = SlotId });
            });
    }

    protected override void OnClickReward() => NetworkTaskManager.Send(new CraftShiftingRewardNetworkTask { CraftShiftingSlotId = SlotId });
}
