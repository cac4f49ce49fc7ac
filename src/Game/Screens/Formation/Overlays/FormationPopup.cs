/*
 * Lets the player confirm a team's formation while its main members are shown beside the choice.
 * InitUI must come before Open, since it also hands the UIEchelonInfo on to the member row. Open
 * refreshes that row and marks the first button; OK closes the popup and starts SortPosition,
 * while back and cancel only close it.
 */
namespace Zorv.Screens;

/// <summary>Chooses how a team is drawn up, beside its members.</summary>
public sealed class FormationPopup : Behaviour
{
    [Bind] public FormationButtonItem[] Buttons = [];
    [Bind] public ZorvButton BackButton = null!, OkButton = null!, CancelButton = null!, LookButton = null!;
    [Bind] public EchelonInfoSlot members = null!;

    private UIEchelonInfo uiEchelonInfo = null!;

    protected override void OnCreate()
    {
        Buttons[0].Initialize(this);
        BackButton.onClick.Add(OnClickBack);
        CancelButton.onClick.Add(OnClickBack);
        OkButton.onClick.Add(OnClickOk);
    }

    public void InitUI(UIEchelonInfo ui)
    {
        uiEchelonInfo = ui;
        members.InitUI(ui);
    }

    public void Open()
    {
        SceneObject.SetActive(true);
        members.Initialize();
        Select();
    }

    public void Select() => Buttons[0].Select();

    public void OnClickOk()
    {
        OnClickBack();
        // Runs on UIManager because this popup has just been deactivated, so the sorting doesn't
        // depend on an inactive object.
        UIManager.Instance.StartRoutine(uiEchelonInfo.SortPosition(null));
    }

    public void OnClickBack() => SceneObject.SetActive(false);
}

public sealed class FormationButtonItem : Behaviour
{
    [Bind] public SceneObject SelectImage = null!;
    [Bind] public ZorvButton Button = null!;

    private FormationPopup? formationPopup;

    public bool isSelect { get; private set; }

    /// <summary>
    /// A click goes through the popup and not straight to Mark, so the popup decides which button
    /// is marked. Before Initialize the click does nothing.
    /// </summary>
    protected override void OnCreate() => Button.onClick.Add(() => formationPopup?.Select());

    public void Initialize(FormationPopup popup) => formationPopup = popup;

    public void Select() => Mark(true);

    public void Deselect() => Mark(false);

    /// <summary>
    /// The one place that changes isSelect, so the flag and the image always agree.
    /// </summary>
    private void Mark(bool on)
    {
        isSelect = on;
        SelectImage.SetActive(on);
    }
}

/// <summary>Those in front, in a row.</summary>
public sealed class EchelonInfoSlot : Behaviour
{
    [Bind] public UICharacterInfo[] mainInfo = [];

    private UIEchelonInfo uiEchelonInfo = null!;

    public void InitUI(UIEchelonInfo ui) => uiEchelonInfo = ui;

    public void Initialize()
    {
        // Positions must hold at least as many entries as mainInfo, as both are read with the same
        // index.
        for (var i = 0; i < mainInfo.Length; i++)
            mainInfo[i].SetData(uiEchelonInfo.Positions[i].Occupant);
    }
}
