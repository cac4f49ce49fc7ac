/*
 * Takes the server's answers about clubs to the screens, and runs the club's chat connection. The
 * answers to opening the lobby and to joining first store the club through ClanInfoSync, because
 * the screens and the chat then read MyClanInfoDB. chatConfig holds the connection data between
 * visits, and joining the routine that is connecting. JoinChat starts that routine, LeaveChat ends
 * it and disconnects.
 */
using System.Collections;

namespace Zorv.Accounts;

// What follows an answer on the club screens, and the club's chat.
public sealed partial class ClanInfoObject
{
    private const string Lobby = nameof(UIClanLobby), SearchList = nameof(UIClanSearchList);

    /// <summary>Another screen over the lobby ends the chat, and the way back finds it again.</summary>
    private IrcServerConfig? chatConfig;

    private Routine? joining;

    /// <summary>
    /// Does nothing when the lobby isn't open, so an answer that arrives late is dropped here.
    /// </summary>
    private static void WithLobby(Action<UIClanLobby> act)
    {
        if (UIManager.Instance.IsOpened(Lobby))
            act(UIManager.Instance.Get<UIClanLobby>()!);
    }

    public void ClanLobbySync(ClanDB? clanDB, ClanMemberDB? clanMemberDB, List<ClanMemberDB>? clanMemberDBs,
        List<ClanDB>? defaultExposedClanDBs, IrcServerConfig? config)
    {
        ClanInfoSync(clanDB, clanMemberDB);
        // Stored before the lobby is opened, since the lobby calls JoinChat on opening and that
        // reads this field.
        chatConfig = config;
        if (clanDB == null)
            UIManager.Instance.OpenAsync<UIClanSearchList>(screen => screen.Initialize(defaultExposedClanDBs));
        else
            UIManager.Instance.OpenAsync<UIClanLobby>(screen => screen.Initialize(MyClanInfoDB, clanMemberDBs), static _ => LeaveSearch());
    }

    /// <summary>The way back from a club of one's own doesn't lead to the others.</summary>
    private static void LeaveSearch()
    {
        UIManager.Instance.Close(SearchList);
        // Closing alone would leave the entry in the stack, and going back would reach the search
        // list again.
        UIManager.Instance.UIStack.RemoveAll(static screen => screen != null && screen.Name == SearchList);
    }

    public static void ClanMemberListSync(ClanDB? clanDB, List<ClanMemberDB>? clanMemberDBs)
    {
        if (!UIManager.Instance.IsOpened(Lobby))
        {
            UIManager.Instance.OpenAsync<UIClanLobby>(screen => screen.Initialize(clanDB, clanMemberDBs), static _ =>
            {
                // The members may be those of a club that the player only looks at; the search
                // list then stays to return to.
                if (ZorvAccount.Instance.ClanInfoObject.GetMyClanState())
                    LeaveSearch();
            });
            return;
        }
        WithLobby(lobby =>
        {
            lobby.SetMemberInfo(clanDB);
            lobby.SetClanMemberList(clanMemberDBs);
        });
    }

    public void ClanAutoJoinSync(IrcServerConfig? config, ClanDB? clanDB, ClanMemberDB? clanMemberDB)
    {
        ClanInfoSync(clanDB, clanMemberDB);
        EnterClub(config);
    }

    public void ClanJoinSync(IrcServerConfig? config, ClanDB? clanDB, ClanMemberDB? clanMemberDB)
    {
        ClanInfoSync(clanDB, clanMemberDB);
        WithLobby(lobby =>
        {
            lobby.RefreshClanLobbyTab();
            lobby.RefreshClanInfo(MyClanInfoDB);
            lobby.ClanAttendanceRewardPopupOpenCheck();
        });
        LeaveSearch();
        // Some clubs look at an applicant first.
        if (clanDB?.ClanJoinOption != ClanJoinOption.Permission)
            EnterClub(config);
    }

    private void EnterClub(IrcServerConfig? config)
    {
        // Set even when the lobby is closed, so that its next opening can join the chat.
        chatConfig = config;
        WithLobby(_ => JoinChat());
        if (MyClanInfoDB != null)
            RequestClanMemberList(MyClanInfoDB.ClanDBId);
    }

    public static void ClanCancelApplySync() => RequestClanLobby();

    public static void ClanPermitSync(ClanDB? clanDB, ClanMemberDB? clanMemberDB) =>
        WithLobby(lobby => lobby.RefreshJoinManagement(clanDB));

    public void RefreshClanLobby()
    {
        if (MyClanInfoDB == null)
            return;
        WithLobby(lobby => lobby.RefreshClanInfo(MyClanInfoDB));
        RequestClanMemberList(MyClanInfoDB.ClanDBId);
    }

    /// <summary>The lobby asks at each of its openings. Applicants stay outside.</summary>
    public void JoinChat()
    {
        // Ends an attempt still under way, so that two routines never work on the one session.
        UIManager.Instance.StopRoutine(joining);
        // The grades form one pattern, so the null check holds for all three of them.
        if (chatConfig != null && GetMyClanSocialGrade() is ClanSocialGrade.President or ClanSocialGrade.Manager or ClanSocialGrade.Member)
            joining = UIManager.Instance.StartRoutine(CoJoinChat(chatConfig));
    }

    /// <summary>What becomes of a connection that is still being made belongs to the visit that ends here.</summary>
    public void LeaveChat()
    {
        // Stopped before disconnecting; otherwise the routine could go on to join a channel after
        // the visit is over.
        UIManager.Instance.StopRoutine(joining);
        joining = null;
        GameSessionManager.Instance.DisconnectIrc();
    }

    private IEnumerator CoJoinChat(IrcServerConfig? config)
    {
        var session = GameSessionManager.Instance;
        session.DisconnectIrc();
        if (config is { IsValid: true } && session.InitIrc(config))
            yield return session.ConnectIrc();
        // Checked after the wait, since the connection may have failed and the club may have
        // changed meanwhile. An invalid config, a session that isn't registered or a missing
        // channel name all end in the lobby's network notice.
        if (config is { IsValid: true } && session.IrcState == IrcState.Registered && MyClanInfoDB?.ClanChannelName is string channel)
            session.Join(channel);
        else
            WithLobby(static lobby => lobby.ClanChattingNetworkException());
    }
}
