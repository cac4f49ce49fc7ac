namespace Zorv.Network;

/// <summary>Fetches all that a login needs in one answer, which holds one for each of the calls named.</summary>
public abstract class AccountLoginSyncNetworkTask : SessionTask<AccountLoginSyncRequest, AccountLoginSyncResponse>
{
    protected abstract List<Protocol> SyncProtocols { get; }

    protected override AccountLoginSyncRequest BuildRequest() => new() { SyncProtocols = SyncProtocols };

    protected override void Apply(AccountLoginSyncResponse answer) => Account.SyncLogin(answer);
}

public sealed class AccountLoginSyncNoPartNetworkTask : AccountLoginSyncNetworkTask
{
    protected override List<Protocol> SyncProtocols =>
    [
        Protocol.Cafe_Get, Protocol.Account_CurrencySync, Protocol.Character_List, Protocol.Equipment_List, Protocol.Echelon_List,
        Protocol.MemoryLobby_List,
        Protocol.Campaign_List, Protocol.Arena_Login, Protocol.Raid_Login, Protocol.Craft_List, Protocol.Clan_Login,
        Protocol.Chirrup_OutLine, Protocol.Scenario_List,
        Protocol.Shop_GachaRecruitList, Protocol.TimeAttackDungeon_Login, Protocol.CharacterGear_List, Protocol.EventContent_PermanentList,
        Protocol.EliminateRaid_Login,
    ];
}

/// <summary>What each day renews of it: visitors, tickets, free draws and heals, and the seasons that begin or end.</summary>
public sealed class AccountNewDayNetworkTask : AccountLoginSyncNetworkTask
{
    protected override bool IsQuiet => true;

    protected override List<Protocol> SyncProtocols =>
    [
        Protocol.Cafe_Get, Protocol.Account_CurrencySync, Protocol.Campaign_List, Protocol.Arena_Login, Protocol.Raid_Login,
        Protocol.Clan_Login, Protocol.Shop_GachaRecruitList, Protocol.TimeAttackDungeon_Login, Protocol.EliminateRaid_Login,
    ];
}
