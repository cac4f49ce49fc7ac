namespace Zorv.Accounts;

// The account as a login finds it.
public sealed partial class ZorvAccount
{
    /// <summary>
    /// One answer of many. Characters come before what they wear, and both before the teams; a part that fails takes no other with it.
    /// </summary>
    public void SyncLogin(AccountLoginSyncResponse answer)
    {
        syncedAt = ServerClock.Now;
        Take(answer.CafeGetInfoResponse, cafe => CafeInfo.SyncCafeInfo(cafe.CafeDB, true));
        Take(answer.AccountCurrencySyncResponse, purse => CurrencyInfo.SyncCurrency(purse.AccountCurrencyDB, true));
        Take(answer.CharacterListResponse, students =>
        {
            CharacterInventory.Sync(students.CharacterDBs, true);
            TSSInventory.Sync(students.TSSCharacterDBs, true);
            WeaponListInfo.Sync(students.WeaponDBs, true);
        });
        Take(answer.EquipmentItemListResponse, pieces => EquipmentInventory.Sync(pieces.EquipmentDBs, true));
        Take(answer.CharacterGearListResponse, gear => GearListInfo.Sync(gear.GearDBs, true));
        Take(answer.EchelonListResponse, EchelonInfo.Sync);
        Take(answer.MemoryLobbyListResponse, lobbies =>
        {
            MemoryLobbyList.Clear();
            MemoryLobbyList.AddRange((lobbies.MemoryLobbyDBs ?? []).DistinctBy(static lobby => lobby.MemoryLobbyUniqueId));
        });
        Take(answer.CraftInfoListResponse, slots =>
        {
            CraftObject.SyncNormal(slots.CraftInfos);
            CraftObject.SyncShifting(slots.ShiftingCraftInfos);
        });
        Take(answer.ShopGachaRecruitListResponse, static recruits =>
        {
            GachaService.ShopRecruits = recruits.ShopRecruits;
            GachaService.ShopFreeRecruitHistoryDBs = recruits.ShopFreeRecruitHistoryDBs;
        });
        SyncProgress(answer);
    }

    /// <summary>What the player has reached; each part through `Take`.</summary>
    partial void SyncProgress(AccountLoginSyncResponse answer);

    private static void Take<T>(T? part, Action<T> apply) where T : ResponsePacket
    {
        if (part == null)
            return;
        try
        {
            apply(part);
        }
        catch (Exception error)
        {
            Log.Error($"The login's {part.Protocol}", error);
        }
    }
}
