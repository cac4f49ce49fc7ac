namespace Zorv.Assets;

/// <summary>What the assets ask of the application around them. The start-up answers.</summary>
public static class AssetHost
{
    /// <summary>Lets input through, whatever locks it, so that a message can be answered.</summary>
    public static Action ForceTouchOn { get; set; } = static () => { };

    /// <summary>Removes all screens but those that a rule keeps; gives the names of what stayed.</summary>
    public static Func<Func<object, bool>?, bool, IReadOnlyCollection<string>> RemoveAllScreens { get; set; } = static (_, _) => [];

    /// <summary>Returns to the title.</summary>
    public static Action Logout { get; set; } = static () => { };

    /// <summary>The environment of the last used server; null while none is known.</summary>
    public static Func<ServerInfoConnectionGroupData?> ConnectionGroup { get; set; } = static () => null;

    // What save records ask of the account that is logged in.

    public static Func<long> AccountServerId { get; set; } = static () => 0;

    /// <summary>How characters call the player; empty before it was chosen.</summary>
    public static Func<string> CallName { get; set; } = static () => "";

    /// <summary>In the inventory's order.</summary>
    public static Func<IEnumerable<long>> OwnedCharacterIds { get; set; } = static () => [];

    public static Func<long> WorldRaidSeasonId { get; set; } = static () => 0;

    public static Func<long> RaidSeasonId { get; set; } = static () => 0;

    /// <summary>The event that a repeated one takes its conquest map from.</summary>
    public static Func<long, long?> ParentConquestEvent { get; set; } = static _ => null;
}
