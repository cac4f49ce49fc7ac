using System.Collections;

namespace Zorv.Screens;

/// <summary>For raid lobbies: a season may end under the player's eyes.</summary>
internal static class RaidSeasonWatch
{
    /// <summary>The server's clock may be a little behind, and a call may fail.</summary>
    private const float SecondsBetweenCalls = 5;

    public static IEnumerator CoWatch(RaidObjectBase raid, Func<IEnumerator> ask)
    {
        while (true)
        {
            yield return WaitRealSeconds.One;
            if (!raid.IsLobbyOutdated)
                continue;
            // Popups over the lobby close meanwhile, so the call isn't the lobby's own.
            UIManager.Instance.StartRoutine(ask());
            yield return new WaitRealSeconds(SecondsBetweenCalls);
        }
    }

    /// <summary>
    /// A room has ended, or its whole season. The lobby's popups still tell of it: they close, and the lobby shows the server's new answer.
    /// </summary>
    public static IEnumerator CoEndRoom<TLobby>(AbstractNetworkTask ask, Action<TLobby> refresh) where TLobby : UIBase
    {
        UIManager.Instance.Close<UIPopup_RaidEnter>();
        UIManager.Instance.Close<UIPopup_RaidRank>();
        UIManager.Instance.Close<UIInformationPopup>();
        UIManager.Instance.Close<UIPopup_Option>();
        yield return NetworkTaskManager.Request(ask);
        if (UIManager.Instance.GetOpened<TLobby>() is TLobby lobby)
            refresh(lobby);
    }
}
