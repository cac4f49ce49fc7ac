namespace Zorv.LocalServer;

/// <summary>Every call that the server answers, one file a family in the folder Calls.</summary>
internal static class CallFamilies
{
    public static void Register(GameServer server)
    {
        LoginCalls.Register(server);
        AccountCalls.Register(server);
        ListCalls.Register(server);
        AcademyCalls.Register(server);
        CafeCalls.Register(server);
        MessengerCalls.Register(server);
    }
}
