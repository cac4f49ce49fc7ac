/*
 * Turns places, levels and numbers into the arena's texts and pictures, so that its screens write
 * them alike; it keeps no state, and each call looks up what it needs.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How the arena's screens write places and numbers.</summary>
internal static class ArenaTexts
{
    public static string Rank(long rank) => ScreenLooks.Localize("Arena_Lobby_UserRank", rank);

    /// <summary>
    /// The invariant culture keeps the digits and the sign the same on every device.
    /// </summary>
    public static string Number(long value) => value.ToString(CultureInfo.InvariantCulture);

    public static string Level(long level) => ScreenLooks.Localize("UI_Common_Level", level);

    /// <summary>A date that can't be read is over.</summary>
    public static DateTime EndOf(ArenaSeasonExcel season) => DateTime.TryParseExact(season.SeasonEndDate, "yyyy-MM-dd HH:mm:ss",
        CultureInfo.InvariantCulture, DateTimeStyles.None, out var end) ? end : DateTime.MinValue;

    public static void ShowRankIcon(Picture icon, long rank) =>
        UIService.SetArenaRankTexture(icon, DataManager.Need<ArenaData>().GetArenaRankIconPath(rank));

    /// <summary>
    /// Passes -1 where a team member's card gets its star grade, since a portrait has none to tell.
    /// </summary>
    public static void ShowPortrait(UICharacterCard card, long student) =>
        card.SetUI(ParcelType.Character, student, -1, true, RewardTag.Default);
}
