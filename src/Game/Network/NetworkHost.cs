namespace Zorv.Network;

/// What the network client asks of the screens, the clock and the account around it. Whoever builds them answers.
public static class NetworkHost
{
    /// Locks the screens while a call is under way, with a sign that something happens; false gives them back.
    public static Action<bool> SetBusy { get; set; } = static _ => { };

    public static Action<Notice> ShowNotice { get; set; } = static notice => Log.Warning($"{notice.Title}: {notice.Message}");

    /// A row of the message-popup table, and what its text names.
    public static Action<string, string> ShowMessagePopup { get; set; } = static (row, argument) => Log.Warning($"{row}: {argument}");

    /// From now on every popup shows, or hides, the account's number for the support.
    public static Action<bool> ShowAccountId { get; set; } = static _ => { };

    public static Action<List<ParcelInfo>> ShowInventoryFull { get; set; } = static _ => { };

    public static Action OpenMailBox { get; set; } = static () => { };

    public static Action ToLobby { get; set; } = static () => { };

    public static Func<bool> IsMissionScreenOnTop { get; set; } = static () => false;

    /// No screen is being opened.
    public static Func<bool> CanOpenScreens { get; set; } = static () => true;

    /// Asks the operator's document whether the server is open; null when it can't be had.
    public static Action<Action<ManagementData?>> DownloadManagementData { get; set; } = static answer => answer(null);

    /// The environment of that name, for this application's version.
    public static Func<string, ServerInfoConnectionGroupData?> FindConnectionGroup { get; set; } = static _ => AssetHost.ConnectionGroup();

    /// Black list, white list.
    public static Action<string, string> DownloadProhibitedWords { get; set; } = static (_, _) => { };

    /// Masks what must not be said.
    public static Func<string, string> FilterWords { get; set; } = static text => text;

    // The clock.

    /// Seconds since the last request; asked once for each.
    public static Func<int> ClientUpTime { get; set; } = static () => 0;

    /// Called with the server's time of every answer.
    public static Action<long> SyncServerTime { get; set; } = static _ => { };

    // The account.

    public static Func<bool> IsLoginNow { get; set; } = static () => false;

    /// The character that stands beside the player's name.
    public static Func<long> RepresentCharacterId { get; set; } = static () => IrcUser.UnknownCharacter;

    /// Fetches the server's notices, one frame later.
    public static Action RequestNoticeToast { get; set; } = static () => { };

    /// Missions, event missions by event, and whether to tell the player.
    public static Action<List<MissionProgressDB>?, Dictionary<long, List<MissionProgressDB>>?, bool> SyncProgressMissions { get; set; } = static (_, _, _) => { };

    public static Action<Dictionary<OpenConditionContent, OpenConditionLockReason>> SyncOpenConditions { get; set; } = static _ => { };

    /// What the client knows of the cafe is asked again.
    public static Action ExpireCafe { get; set; } = static () => { };

    public static Action ExpireTimeAttackDungeon { get; set; } = static () => { };
}

/// A box with a message and one button or two.
public sealed record Notice(string Message)
{
    public string Title { get; init; } = Localized("POPUP_TITLE_NOTICE");
    public string OkLabel { get; init; } = Localized("BUTTON_OK");
    public Action? Ok { get; init; }

    /// Null: there is one button only.
    public string? CancelLabel { get; init; }
    public Action? Cancel { get; init; }

    /// Once it stands and can be touched.
    public Action? Opened { get; init; }

    /// The key itself while there is no such text; empty where the text is.
    public static string Localized(string key) => DataManager.Get<LocalizeData>()?.GetText(key) ?? key;
}

public static class MaintenanceText
{
    public static string Of(ManagementMaintenanceData? maintenance)
    {
        if (maintenance == null)
            return "has_no_maintenanace_info";
        var end = maintenance.EndDate == DateTime.MaxValue ? Notice.Localized("Not_Decided_Yet") : Written(maintenance.EndDate);
        return $"{maintenance.Text}\n\n{Written(maintenance.StartDate)}\n~ {end}";
    }

    private static string Written(DateTime date) => date.ToString("yyyy'/'MM'/'dd HH:mm", System.Globalization.CultureInfo.InvariantCulture);
}
