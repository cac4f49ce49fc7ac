/*
 * Edits the club's name, notice and join option. Opening fills the fields from the ClanDB, and
 * confirming asks first and then sends them as they stand. The answer comes as a
 * ClanSettingResponseMessage, and HandleSetting closes the popup, passes the new club on and asks
 * for the member list again.
 */
namespace Zorv.Screens;

public sealed class ClanJoinOptionTabController : TabController<ClanJoinOption>;

/// <summary>The club's name, notice and way in, as its president sets them.</summary>
public sealed class ClanManagementPopup : Behaviour
{
    [Bind] public TextInput clanNameInput = null!, clanNoticeInput = null!;
    [Bind] public Label clanNoticeCountLabel = null!;
    [Bind] public ZorvButton cancelButton = null!, confirmButton = null!;
    [Bind] public ClanJoinOptionTabController joinOptionTab = null!;

    private Action<ClanDB?>? callbackRefreshClanInfo;

    protected override void OnCreate()
    {
        cancelButton.onClick.Add(OnClickCancel);
        confirmButton.onClick.Add(() => ClanPopups.Ask("ClanSettingApply", Send));
        clanNoticeInput.OnChange.Add(ShowNoticeLength);
        this.Hear<ClanSettingResponseMessage>(message => HandleSetting(message.ClanDB));
    }

    public void ClanManagementPopupOpen(ClanDB clanDB, Action<ClanDB?> onRefreshClanInfo)
    {
        SceneObject.SetActive(true);
        callbackRefreshClanInfo = onRefreshClanInfo;
        clanNameInput.Value = clanDB.ClanName ?? "";
        clanNoticeInput.Value = clanDB.ClanNotice ?? "";
        joinOptionTab.SetTab(clanDB.ClanJoinOption);
        ShowNoticeLength();
    }

    /// <summary>
    /// Shows the length against the input's own limit: 12 characters where 100 are allowed read as
    /// 12/100. Length counts UTF-16 units, so some emoji count as two.
    /// </summary>
    private void ShowNoticeLength() => clanNoticeCountLabel.Text = $"{clanNoticeInput.Value.Length}/{clanNoticeInput.Limit}";

    private void Send()
    {
        // The fields are read only after the player has agreed. All three are sent, whether or not
        // they were changed.
        var task = new ClanSettingNetworkTask
        {
            ClanSettingChangedClanName = clanNameInput.Value,
            ClanSettingChangedNotice = clanNoticeInput.Value,
            ClanSettingClanJoinOption = joinOptionTab.Current,
        };
        task.CustomWebAPIErrorAction.Add(static error => ClanInfoObject.ShowErrorCodePopupCheck(error.ErrorCode));
        NetworkTaskManager.Request(task);
    }

    private void HandleSetting(ClanDB? clan)
    {
        SceneObject.SetActive(false);
        // An answer without a club still closes the popup, but the shown data stays as it was.
        if (clan == null)
            return;
        // The stored club is renewed before the callback and the list request, so both run with
        // the new settings in place. The player's own member record is passed along unchanged.
        ClanPopups.Clan.ClanInfoSync(clan, ClanPopups.Clan.MyClanMemberInfoDB);
        callbackRefreshClanInfo?.Invoke(clan);
        ClanInfoObject.RequestClanMemberList(clan.ClanDBId);
    }

    public void OnClickCancel() => SceneObject.SetActive(false);

    /// <summary>The popup doesn't come back with the lobby.</summary>
    protected override void OnDisable() => SceneObject.SetActive(false);
}
