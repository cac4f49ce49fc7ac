namespace Zorv.Network;

/// <summary>What the network client asks of the screens, the clock and the account around it. Their builders fill it in.</summary>
public static class NetworkHost
{
    /// <summary>Locks the screens while a call is under way, with a sign that something happens; false gives them back.</summary>
    public static Action<bool> SetBusy { get; set; } = static _ => { };

    public static Action<Notice> ShowNotice { get; set; } = static notice => Log.Warning($"{notice.Title}: {notice.Message}");

    /// <summary>A row of the message-popup table, and what its text names.</summary>
    public static Action<string, string> ShowMessagePopup { get; set; } = static (row, argument) => Log.Warning($"{row}: {argument}");

    public static Action<List<ParcelInfo>> ShowInventoryFull { get; set; } = static _ => { };

    public static Action OpenMailBox { get; set; } = static () => { };

    public static Action ToLobby { get; set; } = static () => { };

    /// <summary>Asks the operator's document whether the server is open; null when it can't be had.</summary>
    public static Action<Action<ManagementData?>> DownloadManagementData { get; set; } = static answer => answer(null);

    /// <summary>The environment of that name, for this application's version.</summary>
    public static Func<string, ServerInfoConnectionGroupData?> FindConnectionGroup { get; set; } = static _ => AssetHost.ConnectionGroup();

    // The account.

    /// <summary>The character that stands beside the player's name.</summary>
    public static Func<long> RepresentCharacterId { get; set; } = static () => IrcUser.UnknownCharacter;

    /// <summary>Fetches the server's notices, one frame later.</summary>
    public static Action RequestNoticeToast { get; set; } = static () => { };

    /// <summary>Missions, event missions by event, and whether to tell the player.</summary>
    public static Action<List<MissionProgressDB>?, Dictionary<long, List<MissionProgressDB>>?, bool> SyncProgressMissions { get; set; } =
        static (_, _, _) => { };

    public static Action<Dictionary<OpenConditionContent, OpenConditionLockReason>> SyncOpenConditions { get; set; } = static _ => { };

    /// <summary>What the client knows of the cafe is asked again.</summary>
    public static Action ExpireCafe { get; set; } = static () => { };

    public static Action ExpireTimeAttackDungeon { get; set; } = static () => { };
}

/// <summary>A box with a message and one button or two.</summary>
public sealed record Notice(string Message)
{
    public string Title { get; init; } = Localized("POPUP_TITLE_NOTICE");
    public string OkLabel { get; init; } = Localized("BUTTON_OK");
    public Action? Ok { get; init; }

    /// <summary>Null: there is one button only.</summary>
    public string? CancelLabel { get; init; }
    public Action? Cancel { get; init; }

    /// <summary>Once it stands and can be touched.</summary>
    public Action? Opened { get; init; }

    /// <summary>The key itself while there is no such text; empty where the text is.</summary>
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

    private static string Written(DateTime date) =>
        date.ToString("yyyy'/'MM'/'dd HH:mm", System.Globalization.CultureInfo.InvariantCulture);
}
