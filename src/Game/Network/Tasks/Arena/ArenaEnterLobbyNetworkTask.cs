/*
 * Syncs the arena record first, then opens the arena screen and initializes it from the same
 * answer. The loading screen is closed by the callback, and a refused screen leads back to the
 * lobby instead.
 */
namespace Zorv.Network;

/// <summary>Into the arena's lobby, which opens with the answer.</summary>
public sealed class ArenaEnterLobbyNetworkTask : SessionTask<ArenaEnterLobbyRequest, ArenaEnterLobbyResponse>
{
    protected override ArenaEnterLobbyRequest BuildRequest() => new();

    protected override void Apply(ArenaEnterLobbyResponse answer)
    {
        Account.ArenaObject.Sync(answer);
        UIManager.Instance.OpenAsync<UIArena>(screen =>
        {
            screen.DefenseFormationPopup = null;
            screen.Initialize(answer);
        }, static _ => UIManager.Instance.Close<UILoading>(), refused: static () => BattleExit.ToLobby());
    }
}
