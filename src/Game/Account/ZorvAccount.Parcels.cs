namespace Zorv.Accounts;

// What an answer grants and takes.
public sealed partial class ZorvAccount
{
    private const long UsualLobby = 1;

    /// <summary>Memories, and what the publisher is told once the player has that many.</summary>
    private static readonly (int Count, string Name)[] MemoryMilestones =
    [
        (1, "memoriallobby_open_first"), (3, "memoriallobby_open_3"), (5, "memoriallobby_open_5"), (10, "memoriallobby_open_10"),
    ];

    /// <summary>Applies everything that one operation changed. The display runs on afterwards; the account is whole at once.</summary>
    public void SyncParcelResultDB(SessionKey? sessionKey, Protocol protocol, ParcelResultDB? resultDB, bool showRewardUI, MailDB? mailDB,
        bool triggerCurrencyUpdateMessage)
    {
        if (resultDB == null || !showRewardUI)
            TellOfMailedRewards(mailDB);
        else
            UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(resultDB), resultDB.DisplaySequence,
                resultDB.CharacterNewUniqueIds, () => TellOfMailedRewards(mailDB));
        if (resultDB == null)
            return;
        AccountInfo.SyncAccountInfo(sessionKey, resultDB.AccountDB);
        CurrencyInfo.SyncCurrency(resultDB.AccountCurrencyDB, triggerCurrencyUpdateMessage);
        CharacterInventory.Sync(resultDB.CharacterDBs, false);
        // A new student writes at once, not after the next login.
        foreach (var student in resultDB.CharacterDBs ?? [])
            if (!ChirrupInfo.TryGetHistories(student.ServerId, out _))
                RebuildMessages(student.ServerId, 0);
        TSSInventory.Sync(resultDB.TSSCharacterDBs, false);
        WeaponListInfo.Sync(resultDB.WeaponDBs, false);
        EquipmentInventory.Sync(resultDB.EquipmentDBs, false);
        FurnitureInventory.Sync(resultDB.FurnitureDBs, false);
        ItemInventory.Sync(resultDB.ItemDBs, false);
        AcademyInfo.SyncAcademyLocationDBs(resultDB.AcademyLocationDBs, false);
        SyncIdCards(resultDB.IdCardBackgroundDBs?.Values);
        EquipmentInventory.Remove(resultDB.RemovedEquipmentIds);
        FurnitureInventory.Remove(resultDB.RemovedFurnitureIds);
        ItemInventory.Remove(resultDB.RemovedItemIds);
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

    /// <summary>By table id, in the order in which they were unlocked.</summary>
    public List<long> GetMemoryLobbyListByCharacterId(long characterId) =>
        [.. MemoryLobbyList.Select(static lobby => lobby.MemoryLobbyUniqueId)
        .Where(id => DataManager.Need<MemoryLobbyData>().TryGet(id, out var row) && row.CharacterId == characterId)];

    public bool IsCharacterMemoryOpened(CharacterObject character) =>
        DataManager.Need<MemoryLobbyData>().TryGet(character.UniqueId, out var row)
        && CharacterData.HasValidProductionStep(row.ProductionStep) && GetMemoryLobbyListByCharacterId(character.UniqueId).Count > 0;

    /// <summary>The usual picture when the chosen one isn't the player's.</summary>
    public long GetLobbyIllustUniqueId() =>
        MemoryLobbyList.Exists(lobby => lobby.MemoryLobbyUniqueId == AccountInfo.MemoryLobbyId) ? AccountInfo.MemoryLobbyId : UsualLobby;

    /// <summary>What the server must know of a character that is lent for a battle.</summary>
    public ClanAssistUseInfo? GetClanAssistUseInfo(CharacterObject? assistObject, EchelonType echelonType, int echelonNumber)
    {
        if (assistObject?.AssistDB is not AssistCharacterDB assist)
            return null;
        EchelonInfo.TryGetEchelon(echelonType, echelonNumber, out var echelon);
        var main = echelon?.DB?.MainSlotServerIds.IndexOf(assistObject.ServerId) ?? -1;
        var support = echelon?.DB?.SupportSlotServerIds.IndexOf(assistObject.ServerId) ?? -1;
        return new ClanAssistUseInfo(assist, assistObject.GetAssistEchelonSlotType(), Math.Max(main >= 0 ? main : support, 0))
        {
            IsMulligan = echelon?.MulliganUniqueIds.Contains(assistObject.UniqueId) == true,
        };
    }
}
