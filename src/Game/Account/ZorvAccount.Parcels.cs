namespace Zorv.Accounts;

// What an answer grants and takes.
public sealed partial class ZorvAccount
{
    /// <summary>Memories, and what the publisher is told once the player has that many.</summary>
    private static readonly (int Count, string Name)[] MemoryMilestones =
    [
        (1, "memoriallobby_open_first"), (3, "memoriallobby_open_3"), (5, "memoriallobby_open_5"), (10, "memoriallobby_open_10"),
    ];

    /// <summary>Applies everything that one operation changed. The display runs on afterwards; the account is whole at once.</summary>
    public void SyncParcelResultDB(SessionKey? sessionKey, Protocol protocol, ParcelResultDB? resultDB, bool showRewardUI, MailDB? mailDB, bool triggerCurrencyUpdateMessage)
    {
        if (resultDB == null || !showRewardUI)
            TellOfMailedRewards(mailDB);
        else
            UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(resultDB), resultDB.DisplaySequence, resultDB.CharacterNewUniqueIds, () => TellOfMailedRewards(mailDB));
        if (resultDB == null)
            return;
        AccountInfo.SyncAccountInfo(sessionKey, resultDB.AccountDB);
        CurrencyInfo.SyncCurrency(resultDB.AccountCurrencyDB, triggerCurrencyUpdateMessage);
        AddMemoryLobbies(resultDB.MemoryLobbyDBs);
    }

    /// <summary>Once, when rewards found no room and went to the mailbox.</summary>
    private static void TellOfMailedRewards(MailDB? mailDB)
    {
        if (mailDB == null && !SessionTask.NotificationFlag.HasFlag(ServerNotificationFlag.InventoryFullRewardMail))
            return;
        SessionTask.NotificationFlag &= ~ServerNotificationFlag.InventoryFullRewardMail;
        UIManager.Instance.OpenMessagePopup("Alert_SendToMailBox");
    }

    /// <summary>An answer that arrives twice adds them once.</summary>
    private void AddMemoryLobbies(List<MemoryLobbyDB>? lobbies)
    {
        var before = MemoryLobbyList.Count;
        foreach (var lobby in lobbies ?? [])
            if (!MemoryLobbyList.Exists(owned => owned.MemoryLobbyUniqueId == lobby.MemoryLobbyUniqueId))
                MemoryLobbyList.Add(lobby);
        AccountInfo.ReportMilestones(MemoryMilestones, before, MemoryLobbyList.Count);
    }
}
