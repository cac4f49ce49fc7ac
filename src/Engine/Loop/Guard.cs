namespace Zorv.Engine;

/// An exception in a hook or a callback ends that call alone.
internal static class Guard
{
    public static void Run<T>(T owner, Action<T> call) where T : notnull
    {
        try
        {
            call(owner);
        }
        catch (Exception error)
        {
            Log.Error(error, owner.ToString() ?? "");
        }
    }
}
