using System.Collections;

namespace Zorv.Assets;

/// What the assets ask of the application around them. The start-up answers.
public static class AssetHost
{
    /// A message box with one button: title, message, button, what the button does.
    public static Action<string, string, string, Action?> ShowPopup { get; set; } = static (title, message, _, _) => Log.Error($"{title}: {message}");

    /// Lets input through, whatever locks it, so that a message can be answered.
    public static Action ForceTouchOn { get; set; } = static () => { };

    /// Removes all screens but those that a rule keeps; gives the names of what stayed.
    public static Func<Func<object, bool>?, bool, IReadOnlyCollection<string>> RemoveAllScreens { get; set; } = static (_, _) => [];

    /// Returns to the title.
    public static Action Logout { get; set; } = static () => { };

    /// Downloads the server information anew.
    public static Func<IEnumerator> RefreshServerInfo { get; set; } = static () => Array.Empty<object>().GetEnumerator();

    /// The environment of the last used server; null while none is known.
    public static Func<ServerInfoConnectionGroupData?> ConnectionGroup { get; set; } = static () => null;

    /// On every start until the login is through: only what the title needs is fetched.
    public static Func<bool> IsFirstInstall { get; set; } = static () => true;

    /// Seconds, as the management data tells; 0 when it does not.
    public static Func<float> DownloadLimitTime { get; set; } = static () => 0;

    // What save records ask of the account that is logged in.

    public static Func<long> AccountServerId { get; set; } = static () => 0;

    /// How characters call the player; empty before it was chosen.
    public static Func<string> CallName { get; set; } = static () => "";

    public static Func<DateTime> ServerTime { get; set; } = static () => DateTime.Now;

    /// In the inventory's order.
    public static Func<IEnumerable<long>> OwnedCharacterIds { get; set; } = static () => [];

    /// Also of characters that a club lends; 0 for an unknown one.
    public static Func<long, long> CharacterUniqueId { get; set; } = static _ => 0;

    public static Func<EchelonDB, EchelonType, string> EchelonName { get; set; } = static (echelon, _) => $"{echelon.EchelonNumber}";

    public static Func<long> WorldRaidSeasonId { get; set; } = static () => 0;

    public static Func<long> RaidSeasonId { get; set; } = static () => 0;

    public static Func<long, bool> HasRaidSeason { get; set; } = static _ => false;

    public static Func<int> TrophyGroupCount { get; set; } = static () => 0;

    /// The event that a repeated one takes its conquest map from.
    public static Func<long, long?> ParentConquestEvent { get; set; } = static _ => null;
}
