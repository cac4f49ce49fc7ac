namespace Zorv.Screens;

/// <summary>More about a team, over the formation: its members at a glance, its leader, and how they are drawn up.</summary>
public sealed class TeamOverlays : Behaviour
{
    public const string Address = "UI/UIFormationElement/TeamOverlays";

    [Bind] public EchelonInfoPopup infoPopup = null!;
    [Bind] public LeaderSelectPopup leaderPopup = null!;
    [Bind] public FormationPopup formationPopup = null!;
    [Bind] public UIFormationEdit formationEdit = null!;

    public void InitUI(UIEchelonInfo ui)
    {
        // The template came after the screens had been laid over one another.
        var band = ui.GetComponentInParent<Panel>()!.Depth / 100 * 100;
        foreach (var panel in GetComponentsInChildren<Panel>(includeInactive: true))
            panel.Depth = band + panel.Depth % 100;
        infoPopup.InitUI(ui);
        leaderPopup.InitUI(ui);
        formationPopup.InitUI(ui);
        formationEdit.Initialize(ui);
        infoPopup.LeaderButton.onClick.Add(() =>
        {
            infoPopup.OnClickBack();
            leaderPopup.Open(ui.LeaderId);
        });
        infoPopup.FormationButton.onClick.Add(() =>
        {
            infoPopup.OnClickBack();
            formationPopup.Open();
        });
        formationPopup.LookButton.onClick.Add(() =>
        {
            formationPopup.OnClickBack();
            formationEdit.Open(ui.EchelonType, ui.EchelonEntityId);
        });
    }
}
