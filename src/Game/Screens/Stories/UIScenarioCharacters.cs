/*
 * Sets up the figures of a dialogue step: InitCharacters receives the step's targets and passes
 * each entry on to the controls that stand for them.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>All characters on stage. One that a step doesn't name stays, dimmed.</summary>
public sealed class UIScenarioCharacters : Behaviour
{
    [Bind] public List<UIScenarioCharacterControl> controls = [];

    public void InitCharacters(IReadOnlyDictionary<ScenarioCharacterTarget, ScenarioCharacterControlInfo> infoTable, string speaker)
    {
        if (infoTable.Count == 0)
            return;
        // Dimming comes first, so the controls named below are set up again afterwards and the
        // rest stay dimmed. An empty table changes nothing.
        foreach (var control in controls)
            control.SetDimmedForOtherCharacter();
        var order = 0;
        foreach (var (target, info) in infoTable)
        {
            // One target can combine flags and so reach several controls, which then share one
            // order. An entry that matches none uses up no order.
            var meant = controls.Where(control => target.HasFlag(control.target)).ToArray();
            foreach (var control in meant)
                if (info.Hide)
                    control.Hide();
                else
                    control.Init(info, info.HashCharacterName != "" && info.HashCharacterName == speaker, order, PlaceOf(info.MoveTarget));
            order += meant.Length > 0 ? 1 : 0;
        }
    }

    private Vector3? PlaceOf(ScenarioCharacterTarget target) => controls.Find(control => control.target == target)?.DefaultPos;

    public void HideAll()
    {
        foreach (var control in controls)
            control.Hide();
    }

    public void Clear()
    {
        foreach (var control in controls)
            control.Clear();
    }
}
