/*
 * Runs the workshop screen, with normal crafts behind one tab and exchange crafts behind the
 * other. Redrawing goes through the tab control: SetTab leads to OnTabChanged, which turns away a
 * locked exchange tab, fills both slot lists from the account's craft lists and then updates the
 * red dots. Server answers heard in OnCreate take the same path through RefreshUI, and Update
 * renews only the dots when a craft ends. Initialized has to store the wanted tab before the
 * opening step reads it. The static helper at the end builds made-up crafts for the sample view.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The workshop: what is being made, in two kinds of craft.</summary>
public sealed class UICraftDurationList : UIBase
{
    public const int NORMAL_CRAFT = 0, SHIFTING_CRAFT = 1;

    [Bind] public UINormalCraftSlot[] normalSlotList = [];
    [Bind] public UIShiftingCraftSlot[] shiftingSlotList = [];
    [Bind] public SceneObject normalSlots = null!, shiftingSlots = null!;
    [Bind] public IntTabController craftTypeTab = null!;
    [Bind] public SceneObject normalCrafTabRedDot = null!;
    [Bind] public Sprite shiftingCraftTabDot = null!;

    /// <summary>Lies over the tab of the exchange craft while its lock falls off.</summary>
    [Bind] public ClipPlayer openCondition = null!;

    /// <summary>
    /// Earliest end that still lies ahead in either craft list. MaxValue means nothing is pending,
    /// so Update stays idle.
    /// </summary>
    private DateTime nextEnd = DateTime.MaxValue;

    /// <summary>
    /// Read at each opening and overwritten by OnTabChanged once a tab is accepted, so opening
    /// again without Initialized returns to the last tab used. A refused tab is never stored.
    /// </summary>
    public int targetTab { get; set; }

    private static CraftObject Crafts => ZorvAccount.Instance.CraftObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        craftTypeTab.OnChanged += OnTabChanged;
        this.Hear<CraftCompleteProcessResponseMessage>(message =>
        {
            // The answer's crafts have to reach the account before the redraw, because the slots
            // are filled from the account's lists and not from the message. The reward answers
            // only redraw.
            Crafts.SyncNormal(message.Response?.CraftInfoDB);
            RefreshUI();
        });
        this.Hear<CraftRewardResponseMessage>(_ => RefreshUI());
        this.Hear<CraftShiftingCompleteProcessResponseMessage>(message =>
        {
            Crafts.SyncShifting(message.Response?.CraftInfoDB);
            RefreshUI();
        });
        this.Hear<CraftShiftingRewardResponseMessage>(_ => RefreshUI());
    }

    public void Initialized(int type) => targetTab = type;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Begin is handed over for both callbacks, so the tab gets set whichever of the two is
        // called.
        ShowContentScenarioOnOpen("Craft_Enter", null, Begin, Begin);

        void Begin()
        {
            // A player that has made something knows the workshop.
            if (Crafts.CraftInfos is not { Count: > 0 })
                TaskManager.Instance.GetTask<TutorialTask>()?.CallCheckTutorial(nameof(UICraftDurationList));
            craftTypeTab.SetTab(targetTab);
            StartRoutine(CoShowOpened());
        }
    }

    /// <summary>Once, when the exchange craft has opened.</summary>
    private IEnumerator CoShowOpened()
    {
        const string key = nameof(OpenConditionContent.ShiftingCraft);
        var seen = ClientSaveDataRepository.Instance.Get<OpenedCondition>();
        openCondition.SceneObject.SetActive(false);
        // A null from Check counts as open, since the pattern matches only an existing result with
        // another condition.
        if (ZorvAccount.Instance.OpenCondition.Check(OpenConditionContent.ShiftingCraft) is { Condition: not OpenCondition.Open }
            || seen.Contains(key))
            yield break;
        openCondition.SceneObject.SetActive(true);
        // Noted before the clip plays, so a routine that is cut short doesn't show the same
        // opening again.
        seen.AddOpened(key);
        if (openCondition.Clip is AnimationClip clip)
            yield return Utility.Play(openCondition, clip.Name, false, null);
        openCondition.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Depends on SetTab raising OnChanged for the current tab too, because the filling is done in
    /// that handler.
    /// </summary>
    public void RefreshUI() => craftTypeTab.SetTab(craftTypeTab.Current);

    private void OnTabChanged(bool activated, int key)
    {
        if (!activated)
            return;
        var conditions = ZorvAccount.Instance.OpenCondition;
        if (key == SHIFTING_CRAFT && conditions.Check(OpenConditionContent.ShiftingCraft) is { Condition: not OpenCondition.Open } locked)
        {
            conditions.ShowOpenConditionLockPopup(OpenConditionContent.ShiftingCraft, locked.Reason);
            // This enters OnTabChanged again with the normal tab, and that inner call does the
            // filling. The return below keeps the locked tab from being stored and shown
            // afterwards.
            craftTypeTab.SetTab(NORMAL_CRAFT);
            return;
        }
        targetTab = key;
        normalSlots.SetActive(key == NORMAL_CRAFT);
        shiftingSlots.SetActive(key == SHIFTING_CRAFT);
        Fill(normalSlotList, Crafts.CraftInfos, static craft => craft.SlotSequence, static (slot, craft) => slot.SetData(craft));
        Fill(shiftingSlotList, Crafts.ShiftingCraftInfos, static craft => craft.SlotSequence, static (slot, craft) => slot.SetData(craft));
        if (key == SHIFTING_CRAFT)
            UIPopup_CraftNewItem.Tell();
        ShowDots();
    }

    /// <summary>What is made behind the other tab ends too.</summary>
    protected override void Update()
    {
        // One comparison per frame stands in for a search through both lists. ShowDots then moves
        // nextEnd past the current time, so each end triggers it once.
        if (ServerClock.Now >= nextEnd)
            ShowDots();
    }

    private void ShowDots()
    {
        var now = ServerClock.Now;
        var ends = (Crafts.CraftInfos ?? []).Select(static craft => craft.EndTime)
            .Concat((Crafts.ShiftingCraftInfos ?? []).Select(static craft => craft.EndTime));
        // Ends equal to now are left out, or Update would fire again every frame. At 10:00, ends
        // of 10:00 and 10:42 give 10:42. The appended MaxValue keeps Min from throwing when no end
        // is left.
        nextEnd = ends.Where(end => end > now).Append(DateTime.MaxValue).Min();
        normalCrafTabRedDot.SetActive(RedDotService.IsNormalCraftRedDotOn());
        var isDone = RedDotService.IsShiftingCraftRedDotOn();
        shiftingCraftTabDot.SpriteName = RedDotService.GetRedDotSpriteName(isDone);
        // A finished craft or a new recipe is enough to show this dot; the sprite depends only on
        // whether something is finished.
        shiftingCraftTabDot.SceneObject.SetActive(isDone || RedDotService.NewShiftingCrafts().Any());
    }

    /// <summary>
    /// Empties every slot first, so a craft that has left the list also leaves the screen, then
    /// places each craft by its own slot number and not by its position in the list. With three
    /// slots, places 0 to 2 are shown and 3 is logged. A null list just leaves all slots empty.
    /// </summary>
    private static void Fill<TSlot, TCraft>(TSlot[] slots, List<TCraft>? crafts, Func<TCraft, long> placeOf,
        Action<TSlot, TCraft> show) where TSlot : UICraftSlot
    {
        for (var i = 0; i < slots.Length; i++)
            slots[i].Initialized(i);
        foreach (var craft in crafts ?? [])
        {
            var place = placeOf(craft);
            if (place >= 0 && place < slots.Length)
                show(slots[place], craft);
            else
                Log.Error($"The workshop has no slot {place}.");
        }
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var now = ServerClock.Now;
        // One craft with 42 minutes left and one that ended two minutes ago, to have both looks
        // side by side.
        Crafts.SyncNormal([SampleCrafts.Make(0, 3, now.AddMinutes(42)), SampleCrafts.Make(1, 2, now.AddMinutes(-2))]);
        Crafts.SyncShifting([new ShiftingCraftInfoDB { SlotSequence = 0, CraftRecipeId = 1, CraftAmount = 3, StartTime = now,
            EndTime = now.AddMinutes(20) }]);
    }
}

/// <summary>Crafts to look at.</summary>
internal static class SampleCrafts
{
    public static CraftInfoDB Make(long slot, int tiers, DateTime end)
    {
        var craft = new CraftInfoDB
        {
            SlotSequence = slot,
            StartTime = end.AddHours(-1),
            EndTime = end,
            CraftSlotOpenDate = ServerClock.Now
        };
        var nodes = DataManager.Need<CraftData>().GachaCraftNodeExcelInfos.GroupBy(static node => node.Tier)
            .OrderBy(static tier => tier.Key).ToList();
        // The index starts at 0, so tiers = 3 gives four nodes, or fewer if the table has fewer
        // tiers.
        for (var tier = 0; tier <= tiers && tier < nodes.Count; tier++)
        {
            // The remainder keeps the pick inside its group: with three nodes in the group, tier 3
            // takes index 0.
            var node = new CraftNodeDB
            {
                SlotSequence = slot,
                NodeTier = (CraftNodeTier)tier,
                NodeId = nodes[tier].ElementAt(tier % nodes[tier].Count()).Id,
                NodeLevel = 1,
                NodeRandomSeed = 7 + tier
            };
            node.MakeRewardParcelInfo(new PseudoRandom(0));
            craft.Nodes.Add(node);
        }
        return craft;
    }

    /// <summary>Still being put together; `isOffering` has the last node open.</summary>
    public static CraftInfoDB Choosing(int tiers, bool isOffering = true)
    {
        var craft = Make(0, tiers, DateTime.MaxValue);
        craft.StartTime = DateTime.MaxValue;
        // With tiers = 2 there are nodes 0 to 2. Offering gives all three their leaves, otherwise
        // only 0 and 1 get them. Each of these needs a following tier in the table, as the last
        // offered id is read below.
        for (var tier = 0; tier < tiers + (isOffering ? 1 : 0); tier++)
        {
            var offered = DataManager.Need<CraftData>().GachaCraftNodeExcelInfos.Where(node => node.Tier == tier + 1)
                .Select(static node => node.Id).ToList();
            var chosen = craft.Nodes.ElementAtOrDefault(tier + 1)?.NodeId ?? 0;
            // True sorts before false and the sort is stable, so the chosen id comes first and the
            // rest keep their order. Offered 11 to 16 with 13 chosen gives 13, 11, 12, 14 and, as
            // the last, 16.
            craft.Nodes[tier].LeafNodeIds = [.. offered.OrderByDescending(id => id == chosen).Take(4), offered[^1]];
        }
        return craft;
    }
}
