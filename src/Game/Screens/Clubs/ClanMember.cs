/*
 * Draws the club's members in a scrolling list. Initialize only stores the list, and the rows
 * appear when the object is enabled or RefreshClanScrollItems is called. Each
 * ClanMemberScrollElement fills itself from one member, and its button opens that member's details
 * through UIClanLobby.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The people of the club that the lobby shows.</summary>
public sealed class ClanMember : Behaviour
{
    [Bind] public ClanMemberScrollController controller = null!;

    public List<ClanMemberObject> clanMemberList { get; private set; } = [];

    /// <summary>
    /// The caller's list is kept, not copied, so replacing a member in RefreshClanMemberObject
    /// changes it for the caller too. If the list is already on screen, RefreshClanScrollItems has
    /// to follow.
    /// </summary>
    public void Initialize(List<ClanMemberObject> members) => clanMemberList = members;

    protected override void OnEnable() => RefreshClanScrollItems();

    public void RefreshClanScrollItems()
    {
        controller.ClearItems();
        controller.AddItems(clanMemberList);
        controller.ResetScroll();
    }

    /// <summary>The list stays where it was scrolled to.</summary>
    public void RefreshClanMemberObject(int index, ClanMemberObject member)
    {
        // Guards against an index beyond what is drawn: with 10 members shown, 9 replaces the last
        // and 10 is ignored.
        if (index >= controller.Count)
            return;
        clanMemberList[index] = member;
        controller.ClearItems();
        controller.AddItems(clanMemberList);
    }
}

public sealed class ClanMemberScrollController : ScrollViewController<ClanMemberObject>;

public sealed class ClanMemberScrollElement : ScrollViewElement<ClanMemberObject>
{
    [Bind] public Picture clanMemberCharacterCard = null!;
    [Bind] public Label clanMemberName = null!, clanMemberAccountLV = null!, clanMemberAccessPeriod = null!, clanMemberGameLoginPeriod = null!;
    [Bind] public ZorvButton clanMemberInfoButton = null!;
    [Bind] public Label clanMemberInfoLabel = null!;
    [Bind] public SceneObject[] clanMemberTagObjects = [];

    public ClanMemberObject? memberInfo { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        clanMemberInfoButton.onClick.Add(() =>
        {
            // The button may be there before SetData has run, and then there is no member to open.
            if (memberInfo != null)
                UIClanLobby.OnClanMemberInfo(memberInfo.ClanDBId, memberInfo.AccountId);
        });
    }

    public override void SetData(ClanMemberObject item)
    {
        memberInfo = item;
        ClanPopups.ShowPortrait(clanMemberCharacterCard, item.RepresentCharacterUniqueId);
        ClanPopups.ShowWritten(clanMemberName, item.AccountNickName);
        clanMemberAccountLV.Text = item.AccountLevel.ToString(CultureInfo.InvariantCulture);
        clanMemberAccessPeriod.Text = ClanPopups.AccessRecord(item.GetClanMemberClanConnectionPeriod());
        clanMemberGameLoginPeriod.Text = ClanPopups.AccessRecord(item.GetClanMemberGameLoginPeriod());
        ClanPopups.ShowGrade(clanMemberTagObjects, item.ClanSocialGrade);
        // While the player's own record is missing, the comparison with null is false and nobody
        // counts as the player.
        var isSelf = item.AccountId == ClanPopups.Clan.MyClanMemberInfoDB?.AccountId;
        // Members can open only their own entry, and the president can open everyone's. The label
        // tells the two cases apart.
        clanMemberInfoButton.SceneObject.SetActive(isSelf || ClanPopups.Clan.GetMyClanSocialGrade() == ClanSocialGrade.President);
        clanMemberInfoLabel.Text = ScreenLooks.Localize(isSelf ? "UI_Clan_MemberList_Button_MyInfo" : "UI_Clan_MemberList_Button_Management");
    }
}
