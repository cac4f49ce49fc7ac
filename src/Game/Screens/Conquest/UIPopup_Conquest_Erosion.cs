/*
 * Shows for each step of the map whether it is calm, warned of or flooded, and notes that the
 * player has seen it. SetData must run before opening; OnOpened then asks the map's Flood about
 * every step and fills one ErosionPopupGround with the answer. OnClosed refreshes the map, so that
 * its display can follow what was noted.
 */
namespace Zorv.Screens;

/// <summary>What the flood does in each step. Looking it up takes the dot off the map's button.</summary>
public sealed class UIPopup_Conquest_Erosion : UIBase
{
    [Bind] public ErosionPopupGround[] Grounds = [];

    private UIConquest? uiConquest;

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen) => uiConquest = screen;

    public override void Sample()
    {
        // The cast runs through 1, 2, 3 and 0, so that neighbouring samples differ.
        for (var i = 0; i < Grounds.Length; i++)
            Grounds[i].Show(ScreenLooks.Localize("UI_CONQUESTEROSION_AREA_TEXT", i + 1, ScreenLooks.Localize("Conquest_Word_Step")),
                (StepState)((i + 1) % 4), i == 1, true, ScreenLooks.Localize("Conquest_Word_Erosion"));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (uiConquest is not UIConquest map)
            return;
        for (var step = 0; step < Grounds.Length; step++)
        {
            // Grounds beyond the map's step count are hidden and skipped, so Flood is not asked
            // about steps that the map lacks.
            Grounds[step].SceneObject.SetActive(step < map.NormalStepCount);
            if (step >= map.NormalStepCount)
                continue;
            var state = map.Flood.StateOf(step);
            // A step that is flooded as a whole doesn't also count as flooded in part.
            var isInPart = state != StepState.Eroding && ConquestFlood.IsErodedInPart(step);
            Grounds[step].Show(ScreenLooks.Localize("UI_CONQUESTEROSION_AREA_TEXT", step + 1, map.LocalizeStep), state, isInPart,
                map.Flood.WholeFloodOf(step) != null, map.LocalizeSudden);
            // Gets the same values that were just shown, so what is noted matches what the player
            // saw.
            map.Flood.NoteSeen(step, state, isInPart);
        }
    }

    public override void OnClosed()
    {
        base.OnClosed();
        uiConquest?.RefreshConquestUI();
    }
}

/// <summary>One step: calm, warned of, or under water.</summary>
public sealed class ErosionPopupGround : Behaviour
{
    /// <summary>
    /// The numeric value is the index into ErosionTypes, so the order here must match that of the
    /// bound objects.
    /// </summary>
    private enum Mark { Calm, Warning, Erosion }

    [Bind] public Label StepNameText = null!, ErosionDescription = null!;
    [Bind] public SceneObject[] ErosionTypes = [];

    /// <summary>A step that is never flooded as a whole was taken back, not defended.</summary>
    public void Show(string name, StepState state, bool isInPart, bool isEverFlooded, string erosionWord)
    {
        // The order of the arms decides: a whole flood comes first, then a partial one, which
        // outranks the remaining states. A complete step that is eroded in part therefore reads
        // INDIVIDUALEROSION and not CLEAR.
        var (mark, key) = state switch
        {
            StepState.Eroding => (Mark.Erosion, "EROSION"),
            _ when isInPart => (Mark.Erosion, "INDIVIDUALEROSION"),
            StepState.Complete => (Mark.Calm, "CLEAR"),
            StepState.StandBy => (Mark.Warning, "WARNING"),
            _ => (Mark.Calm, "IDLE"),
        };
        StepNameText.Text = name;
        ErosionDescription.Text = ScreenLooks.Localize(key == "CLEAR" && !isEverFlooded ? "UI_MAINSTORYCONQUEST_PANNEL_EROSION_STATE_CLEAR_TEXT"
            : $"UI_CONQUESTEROSION_AREA_DETAIL_{key}_TEXT", erosionWord);
        for (var i = 0; i < ErosionTypes.Length; i++)
            ErosionTypes[i].SetActive(i == (int)mark);
    }
}
