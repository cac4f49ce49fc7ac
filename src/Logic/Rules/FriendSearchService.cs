/*
 * Turns a choice of the friend search into a range of levels, both ends included, and a level back
 * into the choice whose band holds it.
 */
namespace Zorv.Rules;

/// <summary>The levels that the choices of the friend search stand for.</summary>
public static class FriendSearchService
{
    public static void ConvertSearchLevelOption(FriendSearchLevelOption friendSearchLevelOption, int myLevel, out int levelStartInclusive,
        out int levelEndInclusive)
    {
        var constants = ConstData.CommonData;
        (levelStartInclusive, levelEndInclusive) = friendSearchLevelOption switch
        {
            FriendSearchLevelOption.Recommend => (Math.Max(1, myLevel - constants.RecommendedFriendsLvDifferenceLimit),
                Math.Min(constants.AccountMaxLevel, myLevel + constants.RecommendedFriendsLvDifferenceLimit)),
            FriendSearchLevelOption.All => (1, constants.AccountMaxLevel),
            FriendSearchLevelOption.Level1To30 => (1, 30),
            var band => (((int)band * 10) + 1, ((int)band * 10) + 10),
        };
    }

    /// <summary>
    /// Subtracting 1 keeps round levels in the lower band: 40 gives 39 / 10 = 3, which
    /// ConvertSearchLevelOption turns back into 31 to 40, while 41 gives 4.
    /// </summary>
    public static FriendSearchLevelOption LevelToSearchLevelOption(int level) => level switch
    {
        < 1 or > 100 => throw new ArgumentOutOfRangeException(nameof(level), $"No choice holds the level {level}."),
        <= 30 => FriendSearchLevelOption.Level1To30,
        _ => (FriendSearchLevelOption)((level - 1) / 10),
    };
}
