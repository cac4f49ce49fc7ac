/*
 * Shows one support vehicle with its marks and opens the team editor for it when touched. InitUI
 * has to come before a vehicle is set, because the marks are asked of the team view.
 */
namespace Zorv.Screens;

/// <summary>The team's place for a support vehicle, where a card stands for it.</summary>
public sealed class TSSPosition : Behaviour
{
    [Bind] public SceneObject Empty = null!;
    [Bind] public UICharacterInfo TSSInfo = null!;

    private UIEchelonInfo uiEchelonInfo = null!;

    protected override void OnCreate() => GetComponent<ZorvButton>()?.onClick.Add(OnClickEdit);

    public void InitUI(UIEchelonInfo ui) => uiEchelonInfo = ui;

    /// <summary>Null empties the place.</summary>
    public void SetCharacter(TSSObject? tss)
    {
        TSSInfo.SetData(tss);
        Empty.SetActive(tss == null);
        if (TSSInfo.CharacterCard is not UICharacterCard card)
            return;
        // With a null vehicle the test stops before the team view is asked, and both marks go off.
        Utility.SetActive(card.UsingMark, tss != null && uiEchelonInfo.IsUsing(tss.ServerId));
        Utility.SetActive(card.ReadyMark, tss != null && uiEchelonInfo.IsReady(tss.ServerId));
    }

    public void ClearCharacter() => SetCharacter(null);

    /// <summary>
    /// An empty place passes 0, so nothing is selected beforehand.
    /// </summary>
    private void OnClickEdit() => uiEchelonInfo.OpenEchelonEdit(SquadType.TSS, TSSInfo.CharacterObject?.ServerId ?? 0);
}
