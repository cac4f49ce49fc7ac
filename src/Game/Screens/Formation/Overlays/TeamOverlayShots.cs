/*
 * Registers named screenshots of the overlays that lie over the formation screen. Each opens
 * UIFormation with sample data, lets CoOpen wait for the team view and its overlays, and then runs
 * its own opener. The last callback given to Shots.Register tells whether the overlays exist.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What lies over the formation, as `./play --shot` shows it.</summary>
internal static class TeamOverlayShots
{
    public static void Register()
    {
        Add("TeamInfo", static overlays => overlays.infoPopup.Open());
        Add("TeamLeader", static overlays => overlays.leaderPopup.Open(SampleAccount.FirstStudent));
        Add("TeamLayout", static overlays => overlays.formationPopup.Open());
        Add("TeamLook", static overlays => overlays.formationEdit.Open(EchelonType.Adventure, 1));
    }

    private static void Add(string name, Action<TeamOverlays> open) => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        UIManager.Instance.OpenAsync<UIFormation>(static screen => screen.Sample(),
            screen => UIManager.Instance.StartRoutine(CoOpen(screen.UIEchelonInfo, open)));
    }, static () => Overlays != null);

    private static TeamOverlays? Overlays => UIManager.Instance.Get<UIFormation>()?.GetComponentInChildren<TeamOverlays>();

    private static IEnumerator CoOpen(UIEchelonInfo view, Action<TeamOverlays> open)
    {
        while (!view.Init)
            yield return null;
        // OnClickInfo does nothing before Init, hence the wait above. It starts the loading of the
        // overlays and opens the info popup at the end, so that popup is closed before the wanted
        // one opens.
        view.OnClickInfo();
        while (Overlays == null)
            yield return null;
        Overlays.infoPopup.OnClickBack();
        open(Overlays);
    }
}
