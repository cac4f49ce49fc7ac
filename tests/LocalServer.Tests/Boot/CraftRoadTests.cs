/*
 * Walks through the workshop from putting in materials to the finished piece, for the normal craft
 * with its nodes and for the shifting craft. EnterWorkshop comes first in each test. For a normal
 * craft, OpenNode pays for a node and waits for its choices, and ChooseNode then takes one of
 * them, which appends a node to the craft. Tests shorten waiting times by changing the client's
 * own data or by asking the server to complete the craft.
 */
using System.Globalization;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The workshop from the first material to what was made.</summary>
[Collection(World.Collection)]
public sealed class CraftRoadTests : PlayerAtHome
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Looks the window up at each use, as it is closed and opened again within a test.
    /// </summary>
    private static UICraftDuration Work => The<UICraftDuration>();

    /// <summary>
    /// The level is raised in the client's account before the window is opened. If a message comes
    /// up in its place, the wait ends too, and the test fails with that message instead of a
    /// timeout.
    /// </summary>
    private void EnterWorkshop()
    {
        GoHome();
        Account.AccountInfo.AccountDB!.Level = 30;
        new ByNameUIOpener(nameof(UICraftDurationList)).OpenUI();
        Await(static () => Stands<UICraftDurationList>() || Stands<UIPopup_System>());
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>(), UIManager.Instance.Get<UIPopup_System>()?.Read("MessageLabels[0]"));
    }

    /// <summary>
    /// Clicks one material after another until there is enough or none can take more. It does not
    /// report a shortage, which then shows in the caller's wait. A click that changed nothing would
    /// keep the loop running.
    /// </summary>
    private static void PutInEnough(CraftMaterials materials)
    {
        foreach (var material in materials.GetComponentsInChildren<UICraftExpendables>())
            while (!materials.IsEnough && material.InputCount < material.CanInputCount)
                material.OnClickItem();
    }

    private void OpenNode()
    {
        PutInEnough(Work.nodeEditSection.materials);
        Work.nodeEditSection.Tap("StartMakeButton");
        // The last node must have received its choices. The pattern is also false for a craft that
        // does not exist yet or has no node.
        Await(static () => Work.CraftInfoDB is { Nodes: [.., { LeafNodeIds.Count: > 0 }] } && UIManager.CanInputLayer.CanInput);
    }

    /// <summary>
    /// Needs the choices that OpenNode waits for. The count is kept before the tap, and one node
    /// more means that the server has answered.
    /// </summary>
    private void ChooseNode(int index)
    {
        var before = Work.CraftInfoDB!.Nodes.Count;
        Work.NodeMap.CraftingNode.SubNodeList[index].subNodeButton.Tap();
        Work.subNodeSelectSection.Tap("NodeSelectButton");
        Await(() => Work.CraftInfoDB!.Nodes.Count > before && UIManager.CanInputLayer.CanInput);
    }

    /// <summary>
    /// The first node and the chosen one make two nodes, and both must still be there after the
    /// player has gone home and come back.
    /// </summary>
    [Fact]
    public void A_craft_is_chosen_left_and_resumed_begun_and_claimed()
    {
        EnterWorkshop();
        The<UICraftDurationList>().normalSlotList[0].slotButton.Tap();
        Await(Stands<UICraftDuration>);
        OpenNode();
        ChooseNode(3);
        // The ring has come round to where the rope leads on.
        var first = Work.NodeMap.NodeList[0];
        var way = first.SubNodeList[3].Transform.Position - first.Transform.Position;
        // Atan2 gives the angle in radians, turned into degrees here: a direction straight up, (0,
        // 1), is 90. Half a degree of difference is allowed.
        Assert.Equal(first.ExitAngle, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI, 0.5f);
        Assert.Equal(first.SubNodeList[3].NodeId, Work.NodeMap.CraftingNode.CraftNodeDB!.NodeId);
        Input.ReportKey(Key.Back);
        Await(IsHome);

        new ByNameUIOpener(nameof(UICraftDurationList)).OpenUI();
        // The same opener now leads past the list, straight to the craft that was left unfinished.
        Await(Stands<UICraftDuration>);
        Assert.Equal(2, Work.CraftInfoDB!.Nodes.Count);
        Work.subNodeSelectSection.Tap("CraftStartButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButtonNormal");
        Await(Stands<UICraftDurationList>);
        var slot = The<UICraftDurationList>().normalSlotList[0];
        Assert.Equal(CraftState.Crafting, slot.state);

        // Completes the craft by request, so the test need not wait for its time to pass.
        var task = NetworkTaskManager.CreateTask<CraftCompleteProcessNetworkTask>();
        NetworkTaskManager.Request(task);
        Await(() => slot.IsComplete && UIManager.CanInputLayer.CanInput);
        slot.Tap("rewardButton");
        Await(static () => Stands<UIRewardPopup>() && !UIManager.Instance.Get<UIRewardPopup>()!.IsPlaying);
        Assert.Equal(CraftState.None, slot.state);
        Assert.Empty(Account.CraftObject.CraftInfos!);
    }

    [Fact]
    public void Without_gold_nothing_goes_in_and_what_is_made_for_crafts_is_shown_though_it_is_lacking()
    {
        EnterWorkshop();
        // Emptied before the craft window opens, so its materials are set up with no gold at hand.
        Account.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.Gold] = 0;
        The<UICraftDurationList>().normalSlotList[0].slotButton.Tap();
        Await(Stands<UICraftDuration>);
        var materials = Work.nodeEditSection.materials.GetComponentsInChildren<UICraftExpendables>();
        // True means that the lack is shown and nothing can be put in. The third does not meet
        // both, and clicking it brings up the message about the missing coins while its count
        // stays 0.
        Assert.Equal([true, true, false],
            materials.Take(3).Select(static material => material.lack!.SceneObject.ActiveInHierarchy && material.CanInputCount == 0));
        materials[2].OnClickItem();
        Await(Stands<UIPopup_System>);
        Assert.Equal((0, "재화가 부족합니다.\n물빛 동전 1,000개가 필요해요. 지금은 0개 있어요."),
            (materials[2].InputCount, The<UIPopup_System>().Read("MessageLabels[0]")));
    }

    [Fact]
    public void A_choice_that_takes_too_long_ends_by_itself()
    {
        EnterWorkshop();
        The<UICraftDurationList>().normalSlotList[2].slotButton.Tap();
        Await(Stands<UICraftDuration>);
        OpenNode();
        // Moved an hour back after the choices are there, so the time for choosing has run out. No
        // node is tapped, yet the craft must go on with two: the second was chosen for the player.
        Work.CraftInfoDB!.CraftSlotOpenDate = ServerClock.Now.AddHours(-1);
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(Stands<UICraftDurationList>);
        var slot = The<UICraftDurationList>().normalSlotList[2];
        Assert.Equal((CraftState.Crafting, 2), (slot.state, Account.CraftObject.CraftInfos!.Single().Nodes.Count));
    }

    [Fact]
    public void Materials_become_copies_of_one_thing_and_cost_what_was_shown()
    {
        EnterWorkshop();
        The<UICraftDurationList>().craftTypeTab.SetTab(UICraftDurationList.SHIFTING_CRAFT);
        // A popup comes up on entering this tab and has to be closed before a slot can be tapped.
        Await(Stands<UIPopup_CraftNewItem>);
        The<UIPopup_CraftNewItem>().OnBack();
        Await(Stands<UICraftDurationList>);
        The<UICraftDurationList>().shiftingSlotList[1].slotButton.Tap();
        Await(Stands<UIShiftingCraft>);
        var craft = The<UIShiftingCraft>();
        var gold = Account.GetCurrentCurrency(CurrencyTypes.Gold);
        // Stops as soon as the start button appears, so no more goes in than one copy needs, which
        // the x1 below confirms.
        foreach (var material in craft.materials.GetComponentsInChildren<UICraftExpendables>())
            while (!craft.startCraftBtn.SceneObject.ActiveSelf && material.InputCount < material.CanInputCount)
                material.OnClickItem();
        Await(() => craft.node.slotCount.Text == "x1");
        // The label may carry a colour in brackets before the number: "[FF0000]1,000" is cut to
        // "1,000" and read as 1000. Without a bracket the whole text is taken.
        var price = long.Parse(craft.costLabel.Text.Split(']')[^1], NumberStyles.AllowThousands, CultureInfo.InvariantCulture);
        craft.Tap("startCraftBtn");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButtonNormal");
        Await(Stands<UICraftDurationList>);
        Assert.Equal(gold - price, Account.GetCurrentCurrency(CurrencyTypes.Gold));
        var workshop = The<UICraftDurationList>();
        Assert.Equal(CraftState.Crafting, workshop.shiftingSlotList[1].state);

        // The piece is done while the player looks at the other tab.
        Account.CraftObject.ShiftingCraftInfos!.Single().EndTime = ServerClock.Now.AddSeconds(2);
        workshop.craftTypeTab.SetTab(UICraftDurationList.NORMAL_CRAFT);
        Assert.False(workshop.shiftingCraftTabDot.SceneObject.ActiveSelf);
        Await(() => workshop.shiftingCraftTabDot.SceneObject.ActiveSelf);
    }
}
