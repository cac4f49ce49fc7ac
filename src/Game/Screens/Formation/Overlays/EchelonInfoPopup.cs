/*
 * Shows the team's main and support members together with their summed cost regeneration. InitUI
 * has to supply the UIEchelonInfo before Open, which reads the occupants afresh each time, so
 * changes made while the popup is closed appear at the next opening.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The whole team at a glance, and how fast it regains cost together.</summary>
public sealed class EchelonInfoPopup : Behaviour
{
    [Bind] public ZorvButton BackButton = null!, LeaderButton = null!, FormationButton = null!;
    [Bind] public UIFormationInfo[] MainInfo = [], supportInfo = [];
    [Bind] public Label CostRegen = null!, SupportPower = null!;

    private UIEchelonInfo uiEchelonInfo = null!;

    protected override void OnCreate()
    {
        BackButton.onClick.Add(OnClickBack);
        foreach (var slot in MainInfo.Concat(supportInfo))
            slot.SetCharacter(null);
    }

    public void InitUI(UIEchelonInfo ui) => uiEchelonInfo = ui;

    public void Open()
    {
        SceneObject.SetActive(true);
        for (var i = 0; i < MainInfo.Length; i++)
            MainInfo[i].SetCharacter(uiEchelonInfo.Positions[i].Occupant);
        for (var i = 0; i < supportInfo.Length; i++)
            supportInfo[i].SetCharacter(uiEchelonInfo.SupportPositions[i].Occupant);
        // Sums what the slots now hold, so it must follow both loops; an empty slot adds 0.
        CostRegen.Text = Rate(MainInfo.Concat(supportInfo)
            .Sum(static slot => slot.ChracterObject?.CurrentStatValue(StatType.RegenCost) ?? 0));
        SupportPower.Text = "-";
    }

    /// <summary>Cost in a second, from ten thousandths.</summary>
    public static string Rate(long total) => Math.Round((double)(total * 0.0001f), 2).ToString("0.##", CultureInfo.InvariantCulture);

    public void OnClickBack() => SceneObject.SetActive(false);
}
