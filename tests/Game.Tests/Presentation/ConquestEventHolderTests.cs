/*
 * Checks how conquest events are gathered from scene objects and how they are numbered for
 * display. Save collects conditions and commands from the holders below an event, and Load puts
 * the event's name and trigger back on the object. For numbering, each part takes its numbers from
 * a running count and passes on the next free one, so the order of the calls decides the result.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class ConquestEventHolderTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Names the object after its component and puts it under the parent, where the event looks for
    /// its holders.
    /// </summary>
    private static T Child<T>(Component parent) where T : Component, new() => new SceneObject(typeof(T).Name, parent.Transform).AddComponent<T>();

    [Fact]
    public void An_event_takes_what_its_visible_holders_hold()
    {
        var land = new SceneObject("The gate opens").AddComponent<ConquestEventVisual>();
        land.TriggerType = ConquestTriggerType.MapEnter;
        // This command is there before saving and must be gone afterwards: Save replaces the lists
        // and does not add to them.
        land.conquestEvent.Commands.Add(new ConquestCommandStepOpen());
        Child<ConquestConditionStepOpenVisual>(land);
        var (gate, hidden, other) = (Child<ConquestCommandPropAnimationVisual>(land), Child<ConquestCommandOperatorVisual>(land),
            Child<ConquestCommandHideHexaUIVisual>(land));
        // Two of the three command holders must drop out: this one is switched off, and the next
        // holds a command of another kind than its own. Only the gate's remains.
        hidden.SceneObject.SetActive(false);
        other.SetCommand(new ConquestCommandShowHexaUI());
        land.Save();
        var saved = land.conquestEvent;
        Assert.Equal(("The gate opens", ConquestTriggerType.MapEnter), (saved.EventName, saved.TriggerType));
        Assert.IsType<ConquestConditionStepOpen>(Assert.Single(saved.Conditions));
        Assert.Same(gate.GetCommand(), Assert.Single(saved.Commands));
        // Emptied first, so that the old values can come back only from the saved event.
        land.SceneObject.Name = "";
        land.TriggerType = default;
        land.Load();
        Assert.Equal(("The gate opens", ConquestTriggerType.MapEnter), (land.SceneObject.Name, land.TriggerType));
    }

    [Fact]
    public void Numbered_in_turn_nothing_comes_between_the_parts_of_an_event()
    {
        var own = new SceneObject("Own").AddComponent<ConquestEventVisual>();
        Child<ConquestCommandHideHexaUIVisual>(own);
        Child<ConquestCommandOperatorVisual>(own);
        var empty = new SceneObject("Empty").AddComponent<ConquestEventVisual>();
        var common = new SceneObject("Common").AddComponent<ConquestTileMapCommonEventSettingVisual>();
        // The test adds only the setting; the holders of the common events are found below it.
        ConquestEventDisplayOrderVisual[] all = [own, empty, .. common.GetComponentsInChildren<ConquestCommonEventDisplayOrderVisual>()];
        var next = 10;
        foreach (var part in all)
            part.SetDisplayOrder(next, out next);
        var setting = common.ConquestTileMapCommonEventSetting;
        // Counting starts at 10, and the first common event gets 12, so Own and Empty together use
        // up two numbers. The numbers between the others belong to the parts of each event.
        Assert.Equal((12, 15, 18, 20, 23), (setting.TileConquerDisplayOrder, setting.StepCompleteDisplayOrder, setting.MassErosionDisplayOrder,
            setting.ErosionDisplayOrder, setting.UnexpectedEventDisplayOrder));
        Assert.Equal(24, next);
        Array.Sort(all);
        // Empty sorts last although it was numbered second, behind even the event at 23.
        Assert.Equal([own, empty], [all[0], all[^1]]);
        Assert.Throws<NotImplementedException>(() => own.CompareTo("another"));
    }
}
