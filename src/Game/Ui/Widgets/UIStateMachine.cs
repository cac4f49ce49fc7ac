/*
 * Runs one state of a screen at a time. AddState creates a state and files it under its type name,
 * ChangeState leaves the current one and enters another, and Update passes the frame on to it
 * while the owner is open.
 */
namespace Zorv.Ui;

public abstract class UIStateBase
{
    protected UIStateMachine Machine { get; private set; } = null!;

    protected UIBase? ownerUI => Machine.OwnerUI;

    public void SetMachine(UIStateMachine machine) => Machine = machine;

    public virtual void OnEnter()
    {
    }

    public virtual void OnUpdate()
    {
    }

    public virtual void OnExit()
    {
    }
}

/// <summary>Named states of a screen. The owner calls `Update` once a frame.</summary>
public class UIStateMachine(UIBase? ui = null)
{
    private readonly Dictionary<string, UIStateBase> StateDic = [];

    public UIBase? OwnerUI { get; set; } = ui;

    public bool UseUpdate { get; set; } = true;

    public UIStateBase? CurState { get; private set; }

    public void AddState<T>() where T : UIStateBase, new()
    {
        var state = new T();
        // Throws when a state of the same type name is already there.
        StateDic.Add(typeof(T).Name, state);
        state.SetMachine(this);
    }

    public virtual void ChangeState<T>() where T : UIStateBase
    {
        if (!StateDic.TryGetValue(typeof(T).Name, out var state))
        {
            Log.Error("Machine doesn't have state : " + typeof(T).Name);
            return;
        }
        CurState?.OnExit();
        // Set before OnEnter, so that a state which changes state while entering is itself left
        // through OnExit.
        CurState = state;
        state.OnEnter();
    }

    public virtual void Update()
    {
        if (UseUpdate && (OwnerUI == null || UIManager.Instance.IsOpened(OwnerUI.Name)))
            CurState?.OnUpdate();
    }

    /// <summary>Silent until it is switched on again and a state is chosen.</summary>
    public void ResetMachine() => (CurState, UseUpdate) = (null, false);
}
