/*
 * Hands one GameServer to each family of calls in turn, so that the server learns which handler
 * answers which request type. The binding is done in a family's own Register, through server.On
 * with a request type, a response type and a handler; this code answers nothing itself. A family
 * left out of the list doesn't get its handlers bound from here, so a new one needs its line in
 * Register.
 */
namespace Zorv.LocalServer;

/// <summary>Every call that the server answers, one file a family in the folder Calls.</summary>
internal static class CallFamilies
{
    /// <summary>
    /// The server passed in is the one that ends up with the handlers, so this has to run before
    /// that server can answer these requests.
    /// </summary>
    public static void Register(GameServer server)
    {
        LoginCalls.Register(server);
        AccountCalls.Register(server);
        ListCalls.Register(server);
        AcademyCalls.Register(server);
        CafeCalls.Register(server);
        FurnitureCalls.Register(server);
        MessengerCalls.Register(server);
        EchelonCalls.Register(server);
        CampaignCalls.Register(server);
        MapCalls.Register(server);
        DungeonCalls.Register(server);
        TimeAttackCalls.Register(server);
        RaidCalls.Register(server);
        EliminateRaidCalls.Register(server);
        WorldRaidCalls.Register(server);
        AssistCalls.Register(server);
        ArenaCalls.Register(server);
        ClanCalls.Register(server);
        LendingCalls.Register(server);
        SweepCalls.Register(server);
        SavedContentCalls.Register(server);
        ScenarioCalls.Register(server);
        CharacterCalls.Register(server);
        EquipmentCalls.Register(server);
        ItemCalls.Register(server);
        MailCalls.Register(server);
        MissionCalls.Register(server);
        RhythmCalls.Register(server);
        VisitCalls.Register(server);
        ShopCalls.Register(server);
        RecruitCalls.Register(server);
        CraftCalls.Register(server);
        FriendCalls.Register(server);
        LobbyCalls.Register(server);
        BoardCalls.Register(server);
        ShootingCalls.Register(server);
        ConquestCalls.Register(server);
        EventStageCalls.Register(server);
        EventChanges.Register(server);
        EventShopCalls.Register(server);
        EventDrawCalls.Register(server);
        EventDiceCalls.Register(server);
        EventMapCalls.Register(server);
        EventPlaceCalls.Register(server);
        RewardIncreases.Register(server);
        EventStoryCalls.Register(server);
        EventSigns.Register(server);
    }
}
