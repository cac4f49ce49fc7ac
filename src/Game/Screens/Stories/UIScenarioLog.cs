/*
 * Builds the scrollable log of a story and lays out its lines. Open asks the task for the steps,
 * grows a pool of line units to fit, has SetLog fill each one, and stacks them by the height that
 * filling gave them. SetLog picks speaker, words and portrait, then sizes the frame. The portrait
 * arrives later through a callback and does not affect the layout.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What has been said so far, the newest at the bottom.</summary>
public sealed class UIScenarioScriptLogPopulator : Behaviour
{
    private const float Gap = 26;

    [Bind] public ScrollView lines = null!;
    [Bind] public UIScenarioScriptLogUnit unit = null!;
    [Bind] public SceneObject logEmptyLabel = null!;

    private readonly List<UIScenarioScriptLogUnit> units = [];

    public void Close() => SceneObject.SetActive(false);

    /// <summary>The steps are taken once: the story may go on behind it.</summary>
    public void Open(ScenarioTask task)
    {
        SceneObject.SetActive(true);
        unit.SceneObject.SetActive(false);
        var steps = task.GetScenarioScriptInfosForLog();
        logEmptyLabel.SetActive(steps.Count == 0);
        // Units are added when needed and kept for the next opening. Those beyond the step count
        // are switched off below.
        while (units.Count < steps.Count)
            units.Add(SceneObject.Instantiate(unit, lines.Transform));
        var y = 0f;
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < steps.Count);
            if (i >= steps.Count)
                continue;
            // GetHeight is right only after SetLog has sized the frame for this step.
            units[i].SetLog(steps[i], task);
            var height = units[i].GetHeight();
            // Positions are centres: heights of 150 and 242 give 75 and then 176 + 121 = 297.
            units[i].Transform.LocalPosition = new Vector3(0, y + height / 2, 0);
            y += height + Gap;
        }
        lines.InvalidateBounds();
        lines.ResetPosition();
    }
}

/// <summary>A line of the log: somebody's, the narrator's, or the player's own answer.</summary>
public sealed class UIScenarioScriptLogUnit : Behaviour
{
    private const string PortraitFolder = "UIs/01_Common/06_EchelonPortrait/Echelon_Main_Portrait_";
    private const float LeastHeight = 150, Edge = 40;

    [Bind] public Widget frame = null!;
    [Bind] public Label speaker = null!;
    [Bind] public Label text = null!;
    [Bind] public Picture portrait = null!;
    [Bind] public ZorvButton voiceButton = null!;

    private string voice = "", wantedPortrait = "";

    public float GetHeight() => frame.Height;

    public void SetLog(ScenarioScriptInfo step, ScenarioTask task)
    {
        voice = step.VoiceJp;
        voiceButton.SceneObject.SetActive(voice != "");
        // A screen text marked for the log replaces both the step's speaker and its script.
        var (who, said) = step.ScreenTextInfo is { HasLog: true } shown ? (shown.HashCharacterName, shown.LogText)
            : (step.HashCharacterName, step.Script);
        var (name, picture) = ("", "");
        if (step.IsSelection)
        {
            // A single choice is taken as the answer. With several, the last whose group was
            // selected counts, and if there is none the text stays empty.
            said = step.Selections is [var only] ? only.Label
                : step.Selections.LastOrDefault(answer => task.HasGroupSelected(answer.Group)).Label ?? "";
            name = StoryText.WithNames("[USERNAME]");
            picture = PortraitFolder + "Teacher";
        }
        else if (who != "")
        {
            var stories = DataManager.Need<ScenarioData>();
            name = stories.GetScenarioCharacterName(who);
            picture = stories.GetScenarioCharacterSmallPortrait(who);
            if (picture == "")
                picture = PortraitFolder + "Null";
        }
        speaker.Text = name;
        text.Text = TypeWriterEffect.RemoveCommands(StoryText.WithNames(said), true);
        text.Color = step.IsSelection ? Styles.ParseColor("sun") : Color.White;
        SetPortrait(picture);
        // A name takes 62 above the text. Text 100 high with a name makes 100 + 62 + 80 = 242,
        // while text 20 high without one makes 100 and is raised to 150.
        var head = name == "" ? 0 : 62;
        frame.SetSize(new Vector2(frame.Width, Math.Max(LeastHeight, text.PrintedSize.Y + head + Edge * 2)));
        text.Edges = text.Edges with { Top = Edge + head };
        frame.UpdateAnchors();
    }

    private void SetPortrait(string address)
    {
        // Set even for an empty address, so that a picture still loading for the previous line is
        // turned away.
        wantedPortrait = address;
        portrait.SceneObject.SetActive(false);
        if (address != "")
            ResourceService.LoadAsync<Texture>(address, texture =>
            {
                // Lines are used again: an old line's picture may come late.
                if (this == null || wantedPortrait != address)
                    return;
                if (texture == null)
                {
                    // A missing picture falls back to the Error portrait once. The check stops
                    // endless retries should that one be missing too.
                    if (address != PortraitFolder + "Error")
                        SetPortrait(PortraitFolder + "Error");
                    return;
                }
                portrait.Texture = texture;
                portrait.SceneObject.SetActive(true);
            });
    }

    public void OnClickVoiceButton() => AudioService.LoadScenarioVoiceClip(voice, static clip => SoundManager.Instance.PlayVoice(clip));
}
