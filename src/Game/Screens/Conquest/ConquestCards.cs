/*
 * Picks a conquest tile's displayed rewards by tag and puts rewards or school icons into rows of
 * widgets. Both ways of showing reuse the widgets that are there and hide the surplus instead of
 * destroying it, so a popup can be filled again and again.
 */
namespace Zorv.Screens;

/// <summary>Lists of rewards and schools in the conquest's popups.</summary>
internal static class ConquestCards
{
    /// <summary>What one turn of work on a base brings.</summary>
    public static List<(ParcelInfo Parcel, RewardTag Tag)> RewardsOfWork(ConquestTileExcel row) => RewardsOf(row, ConquestService.GetManageRewardTags());

    /// <summary>
    /// Keeps the order of the data. Without tags nothing matches and the list is empty.
    /// </summary>
    public static List<(ParcelInfo Parcel, RewardTag Tag)> RewardsOf(ConquestTileExcel row, params RewardTag[] tags)
    {
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(row.ConquestRewardId, out var rewards);
        return rewards.FindAll(reward => tags.Contains(reward.Tag));
    }

    public static void Show(List<UISmallParcelCard> cards, UISmallParcelCard template, Grid grid, List<(ParcelInfo Parcel, RewardTag Tag)> rewards)
    {
        // The list only grows: with 3 cards and 5 rewards two are added, and a later call with 2
        // rewards hides three.
        while (cards.Count < rewards.Count)
            cards.Add(Utility.InstanceWithTemplate(template, grid.Transform));
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                cards[i].Init(rewards[i].Parcel, rewards[i].Tag);
        }
        grid.Reposition();
    }

    /// <summary>
    /// The icons are a fixed set, so schools beyond their number aren't shown.
    /// </summary>
    public static void Show(Picture[] icons, School[] schools)
    {
        for (var i = 0; i < icons.Length; i++)
        {
            icons[i].SceneObject.SetActive(i < schools.Length);
            if (i < schools.Length)
                UIService.LoadSchoolIcon(schools[i], icons[i]);
        }
    }
}
