/*
 * Shows the same team in a second UIEchelonInfo, held by a UIFormationEditItem, while the source
 * view hides its figures. Initialize has to come before Open, which stores the team's key, swaps
 * the figures and starts the routine that loads the team and then plays the animation. Back goes
 * the other way: it waits for running saves, reloads the source view, plays the animation
 * backwards and switches the screen off.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// The team once more, large and alone, in the order in which it is drawn up. What is changed there stands in the formation afterwards.
/// </summary>
public sealed class UIFormationEdit : Behaviour
{
    [Bind] public UIFormationEditItem Balance = null!;
    [Bind] public ClipPlayer UIAnimation = null!;
    [Bind] public ZorvButton backButton = null!;
    [Bind] public Picture editGround = null!;

    private EchelonType echelonType;
    private long echelonEntityId;
    private UIEchelonInfo sourceEchelonInfo = null!;
    private UIFormationEditItem? curFormationItem;

    protected override void OnCreate() => backButton.onClick.Add(Back);

    public void Initialize(UIEchelonInfo source)
    {
        sourceEchelonInfo = source;
        Balance.Initialize(this);
    }

    public void Open(EchelonType type, long entityId)
    {
        SceneObject.SetActive(true);
        echelonType = type;
        echelonEntityId = entityId;
        sourceEchelonInfo.ShowGround(editGround);
        ShowOwnFigures(true);
        UIManager.Instance.StartRoutine(PlayAnimationAfterCharacterLoad());
    }

    private IEnumerator PlayAnimationAfterCharacterLoad()
    {
        // The hold is disposed when the routine ends, so input of this layer stays held through
        // both the loading and the animation.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        yield return ChangeFormation();
        // The object can be destroyed while the team loads, so it is checked before its animation
        // is touched.
        if (this != null)
            yield return Utility.Play(UIAnimation, UIAnimation.Clip!.Name, false, null);
    }

    /// <summary>
    /// Just one of the two views has its figures shown at a time; both calls belong together.
    /// </summary>
    private void ShowOwnFigures(bool areShown)
    {
        Balance.echelonInfo.ShowFigures(areShown);
        sourceEchelonInfo.ShowFigures(!areShown);
    }

    public IEnumerator ChangeFormation()
    {
        // There is no current item at the first call. Later calls close and reopen the same
        // Balance item, which ends up shown with its NormalButton hidden.
        curFormationItem?.Close();
        curFormationItem = Balance;
        var view = Balance.echelonInfo;
        // The view takes over the source's context before it loads the team. Its school buffs, for
        // one, are worked out from FromUI and StageId.
        view.EchelonType = echelonType;
        view.FromUI = sourceEchelonInfo.FromUI;
        view.StageId = sourceEchelonInfo.StageId;
        view.DisableCharacters = sourceEchelonInfo.DisableCharacters;
        Balance.Open();
        yield return view.InitEchelon(echelonEntityId);
    }

    public void Back() => UIManager.Instance.StartRoutine(CoBack());

    private IEnumerator CoBack()
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        // Changes made in the large view are saved by routines that may still run. The source is
        // reloaded only when their count is back at 0, so that it doesn't show the team from
        // before the last change.
        while (Balance.echelonInfo.SavesRunning > 0)
            yield return null;
        ShowOwnFigures(false);
        yield return sourceEchelonInfo.InitEchelon(echelonEntityId);
        // The screen may be gone after the reload; then there is nothing left to animate or switch
        // off.
        if (this == null)
            yield break;
        yield return Utility.ReverseNonTimeScale(UIAnimation, UIAnimation.Clip!, null);
        SceneObject.SetActive(false);
    }
}

/// <summary>One way to draw a team up.</summary>
public sealed class UIFormationEditItem : Behaviour
{
    [Bind] public UIEchelonInfo echelonInfo = null!;
    [Bind] public ZorvButton Button = null!;
    [Bind] public SceneObject NormalButton = null!;

    private UIFormationEdit? uiFormationEdit;

    protected override void OnCreate() => Button.onClick.Add(OnClickButton);

    public void Initialize(UIFormationEdit ui) => uiFormationEdit = ui;

    public void Open() => Show(true);

    public void Close() => Show(false);

    /// <summary>
    /// The item shows either its team or the button that chooses it, never both.
    /// </summary>
    private void Show(bool on)
    {
        echelonInfo.SceneObject.SetActive(on);
        NormalButton.SetActive(!on);
    }

    private void OnClickButton()
    {
        // A deployed team only gets a message; otherwise the editor loads the team again through
        // ChangeFormation.
        if (echelonInfo.IsDeployedEchelon)
            UIFormation.Toast("Campaign_DisableEchelonChange");
        else if (uiFormationEdit != null)
            UIManager.Instance.StartRoutine(uiFormationEdit.ChangeFormation());
    }
}
