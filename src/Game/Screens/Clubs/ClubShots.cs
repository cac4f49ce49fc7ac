/*
 * Registers shots of popups, tabs and views that lie within the club screens and need a step after
 * the screen itself has opened. Each goes through Add, which opens the screen by its type's name
 * and starts CoShow; that waits for the opening animation to end and then runs the given action.
 * The people shown are made up by Member, while the club and the player's own membership come from
 * ClanPopups.Clan, which must be filled by the time the action runs.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What opens within the clubs' screens, as `./play --shot` draws it.</summary>
internal static class ClubShots
{
    public static void Register()
    {
        // Tab 1 is the members' list in UIClanLobby, where a member otherwise lands on the chat,
        // tab 0.
        Add<UIClanLobby>("ClubMembers", static lobby => lobby.clanLobbyTab.SetTab(1));
        Add<UIClanLobby>("ClubStickers", static lobby => lobby.clanScriptChatPopulator.clanChatEmojiPopup.ClanChatEmojiPopupOpen());
        Add<UIClanLobby>("ClubSettings", static lobby => lobby.clanManagementPopup.ClanManagementPopupOpen(Club, static _ => { }));
        Add<UIClanLobby>("ClubApplicants", static lobby =>
        {
            lobby.clanJoinManagementPopup.SceneObject.SetActive(true);
            lobby.clanJoinManagementPopup.clanMemberCountLabel.Text = ClanPopups.MemberCount(8);
            // The applicants are handed over as a made-up response message instead of through the
            // popup's own opening method.
            MessagingSystem.Instance.TriggerMessage(new ClanApplicatListResponseMessage([Member(7, ClanSocialGrade.Applicant),
                Member(3, ClanSocialGrade.Applicant)]));
        });
        Add<UIClanLobby>("ClubMember", ShowMember);
        Add<UIClanLobby>("ClubProfile", static lobby =>
        {
            ShowMember(lobby);
            lobby.clanMemberManagementPopup.clanMemberAccountInfoPopup
                .ClanMemberManagementPopupOpen(Member(7, ClanSocialGrade.Member));
        });
        Add<UIPopup_AssistSetSlot>("AssistSmallCards", static popup => popup.scrollViewToggle.Value = true);
        Add<UIClanSearchList>("ClubSearch", static list => list.clanSearchPopup.OpenClanSearchPopup(static (_, _) => { }, ""));
        Add<UIClanSearchList>("ClubFilter", static list => list.clanFilterPopup.OpenClanFilterPopup(ClanJoinFilter.All, static _ => { }));
        Add<UIClanSearchList>("ClubFounding", static list => list.clanCreatePopup.ClanCreatePopupOpen());
    }

    private static ClanDB Club => ClanPopups.Clan.MyClanInfoDB!;

    /// <summary>As her president sees her.</summary>
    private static void ShowMember(UIClanLobby lobby)
    {
        // Both values go into the shared ClanInfoObject, not into a copy, so whatever reads the
        // grade afterwards finds a president too.
        ClanPopups.Clan.MyClanMemberInfoDB!.ClanSocialGrade = ClanSocialGrade.President;
        ClanPopups.Clan.MyClanManagerCount = 0;
        lobby.clanMemberManagementPopup.ClanMemberManagementPopupOpen(Club, Member(7, ClanSocialGrade.Member));
    }

    /// <summary>
    /// The number sets what differs between people. Member(7) has account 907, level 27 and the
    /// student at index 7 % 6 = 1. The minus binds before the remainder, so -7 % 4 is -3 and she
    /// applied three days ago. ElementAt throws if the inventory has no student at that index.
    /// </summary>
    private static ClanMemberDB Member(int number, ClanSocialGrade grade) => new()
    {
        AccountId = 900 + number,
        AccountNickName = GameSetting.Language == Language.Jp ? "夜明けの鐘" : "별세는밤",
        AccountLevel = 20 + number,
        ClanSocialGrade = grade,
        AttendanceCount = 31,
        JoinDate = ServerClock.Now.AddDays(-48),
        GameLoginDate = ServerClock.Now,
        AppliedDate = ServerClock.Now.AddDays(-number % 4),
        RepresentCharacterUniqueId = ZorvAccount.Instance.CharacterInventory.All.ElementAt(number % 6).UniqueId,
        ClanMemberDescriptionDB = new()
        {
            Comment = GameSetting.Language == Language.Jp ? "鐘が鳴る前に勝つ" : "별이 많은 밤에 만나요",
            Exp = 140,
            CollectedCharactersCount = 9,
            ArenaSeasonBestRanking = 84,
            ArenaSeasonCurrentRanking = 120,
        },
    };

    private static void Add<T>(string name, Action<T> show) where T : UIBase => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        ScreenShots.Open(typeof(T).Name);
        UIManager.Instance.StartRoutine(CoShow(show));
    }, static () => UIManager.Instance.Get<T>() is { IsAnimationEnd: true, SceneObject.ActiveSelf: true });

    private static IEnumerator CoShow<T>(Action<T> show) where T : UIBase
    {
        // A screen that isn't open yet gives null, which fails the pattern as well, so one loop
        // waits for both the opening and the animation.
        while (UIManager.Instance.GetOpened<T>() is not { IsAnimationEnd: true })
            yield return null;
        show(UIManager.Instance.GetOpened<T>()!);
    }
}
