using System.Collections;

namespace Zorv.Accounts;

// What follows an answer on the club screens, and the club's chat.
public sealed partial class ClanInfoObject
{
    private const string Lobby = nameof(UIClanLobby), SearchList = nameof(UIClanSearchList);

    private static void WithLobby(Action<UIClanLobby> act)
    {
        if (UIManager.Instance.IsOpened(Lobby))
            act(UIManager.Instance.Get<UIClanLobby>()!);
    }

    public void ClanLobbySync(ClanDB? clanDB, ClanMemberDB? clanMemberDB, List<ClanMemberDB>? clanMemberDBs,
        List<ClanDB>? defaultExposedClanDBs, IrcServerConfig? config)
    {
        ClanInfoSync(clanDB, clanMemberDB);
        if (clanDB == null)
            UIManager.Instance.OpenAsync<UIClanSearchList>(screen => screen.Initialize(defaultExposedClanDBs));
        else
            UIManager.Instance.OpenAsync<UIClanLobby>(_ => ClanChattingChannelJoin(config),
                screen => screen.Initialize(MyClanInfoDB, clanMemberDBs));
    }

    public static void ClanMemberListSync(ClanDB? clanDB, List<ClanMemberDB>? clanMemberDBs)
    {
        if (!UIManager.Instance.IsOpened(Lobby))
        {
            UIManager.Instance.OpenAsync<UIClanLobby>(screen => screen.Initialize(clanDB, clanMemberDBs));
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
        UIManager.Instance.Close(SearchList);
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
        UIManager.Instance.Close(SearchList);
        // Some clubs look at an applicant first.
        if (clanDB?.ClanJoinOption != ClanJoinOption.Permission)
            EnterClub(config);
    }

    private void EnterClub(IrcServerConfig? config)
    {
        ClanChattingChannelJoin(config);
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

    /// <summary>Applicants stay outside.</summary>
    public void ClanChattingChannelJoin(IrcServerConfig? config)
    {
        if (GetMyClanSocialGrade() is ClanSocialGrade.President or ClanSocialGrade.Manager or ClanSocialGrade.Member)
            UIManager.Instance.StartRoutine(CoJoinChat(config));
    }

    private IEnumerator CoJoinChat(IrcServerConfig? config)
    {
        var session = GameSessionManager.Instance;
        if (config is { IsValid: true } && session.InitIrc(config))
            yield return session.ConnectIrc();
        if (config is { IsValid: true } && session.IrcState == IrcState.Registered && MyClanInfoDB?.ClanChannelName is string channel)
        {
            session.Join(channel);
            yield break;
        }
        // The lobby may still be opening.
        while (UIManager.IsBuilt(Lobby) && !UIManager.Instance.IsOpened(Lobby))
            yield return null;
        WithLobby(static lobby => lobby.ClanChattingNetworkException());
    }
}
