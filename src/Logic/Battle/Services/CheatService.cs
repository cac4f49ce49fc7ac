namespace Zorv.Battles;

/// <summary>Where debug builds hook in; the game itself has nothing to do here.</summary>
public static class CheatService
{
    public static void DoSomething()
    {
    }
}
