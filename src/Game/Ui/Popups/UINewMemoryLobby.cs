/*
 * Works through a queue of lobby ids: `Initialize` empties it, `AddMemoryLobby` fills it, opening
 * shows the first picture, and `Next` or the back key moves on until none is left.
 */
namespace Zorv.Ui;

/// <summary>Shows the memorial lobbies that were won, one after another.</summary>
public sealed class UINewMemoryLobby : UIBase
{
    [Bind] public Picture picture = null!;

    private readonly Queue<long> lobbies = [];
    private Action? onStopped;

    public void Initialize(Action? stopped)
    {
        lobbies.Clear();
        onStopped = stopped;
    }

    public void AddMemoryLobby(long id) => lobbies.Enqueue(id);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Next();
    }

    public void Next()
    {
        // With two ids queued, opening shows the first and the next call the second; the call
        // after that finds the queue empty and closes the popup, and `OnClosed` then reports to
        // `onStopped`.
        if (lobbies.TryDequeue(out var id))
            UIService.SetMemoryLobbyParcelTexture(picture, DataManager.Need<MemoryLobbyData>().Get(id).RewardTextureName, false);
        else
            UIManager.Instance.Close(this);
    }

    public override void OnBack() => Next();

    public override void OnClosed()
    {
        base.OnClosed();
        onStopped?.Invoke();
    }

    public override void Sample() => AddMemoryLobby(1);
}
