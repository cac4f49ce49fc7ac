namespace Zorv.Battles;

/// Where debug builds hook in; the game itself has nothing to do here.
public static class CheatService
{
    public static void DoSomething()
    {
    }
}
