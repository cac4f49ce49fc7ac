namespace Zorv.App;

/// <summary>From the screens of a mode into its battle. None can be entered so far: the player is told, and stays where he is.</summary>
public static class BattleEntry
{
    public static void Start() => UIManager.Instance.ShowUnderConstruction();
}
