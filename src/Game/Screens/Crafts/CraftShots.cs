/*
 * Registers named pictures of the craft screen. For each one, Add fills a sample account, opens
 * UICraftDuration with a sample craft or an empty slot, and lets Later carry out an optional last
 * step once the screen takes input.
 */
namespace Zorv.Screens;

/// <summary>The workshop's chart at each stage of a craft, for `./play --shot`.</summary>
internal static class CraftShots
{
    public static void Register()
    {
        // No craft means an empty slot, so the materials window for the first node opens. Up to
        // four cards are clicked, after the first two.
        Add("Craft_1_Materials", null, static screen =>
        {
            foreach (var material in screen.nodeEditSection.materials.GetComponentsInChildren<UICraftExpendables>().Skip(2).Take(4))
                material.OnClickItem();
        });
        Add("Craft_2_Ring", static () => SampleCrafts.Choosing(0));
        Add("Craft_3_Choice", static () => SampleCrafts.Choosing(0), static screen =>
        {
            var ring = screen.NodeMap.CraftingNode;
            screen.subNodeSelectSection.SetData(ring.SubNodeList[2], ring);
        });
        Add("Craft_4_Reached", static () => SampleCrafts.Choosing(1, false));
        Add("Craft_5_Ring", static () => SampleCrafts.Choosing(2));
        Add("Craft_6_Last", static () => SampleCrafts.Choosing(3, false));
        Add("Craft_7_Steps", static () => SampleCrafts.Choosing(2, false),
            static screen => screen.ShowAllNodeMap.Show(true));
        // The skip test always answers false, so the beginning runs without being cut short.
        Add("Craft_8_Begin", static () => SampleCrafts.Choosing(3, false),
            static screen => screen.StartRoutine(screen.NodeMap.Co_Begin(4, static () => false)));
    }

    /// <summary>
    /// The craft is passed as a function, so it is made when the picture is taken, after the
    /// account is filled, and not at registration.
    /// </summary>
    private static void Add(string name, Func<CraftInfoDB>? craft, Action<UICraftDuration>? then = null) => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        SampleAccount.Fill();
        // One of what is made for crafts is lacking.
        if (ZorvAccount.Instance.ItemInventory.FindItem(3011) is ItemObject thread)
            ZorvAccount.Instance.ItemInventory.Remove(thread.ServerId);
        UIManager.Instance.OpenAsync<UICraftDuration>(screen => screen.Init(craft?.Invoke(), 0),
            screen => screen.StartRoutine(Later(screen, then)));
    });

    private static System.Collections.IEnumerator Later(UICraftDuration screen, Action<UICraftDuration>? then)
    {
        // The screen holds the input while it lays out the chart; a step taken earlier could meet
        // a ring that isn't ready.
        yield return new WaitUntil(static () => UIManager.CanInputLayer.CanInput);
        then?.Invoke(screen);
    }
}
