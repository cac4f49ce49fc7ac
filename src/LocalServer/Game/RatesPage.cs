/*
 * Builds an HTML page that lists a banner's students by rarity, with the chance of each. The
 * public Write decides what the banner offers: students to choose from, which get a rate of zero,
 * or gacha groups, which Add walks down to single students while it multiplies the shares. The
 * private Write turns the finished rates into text.
 */
using System.Globalization;
using System.Net;
using System.Text;

namespace Zorv.LocalServer;

/// <summary>How likely a banner brings each student, worked out from the very groups that draws are taken from.</summary>
public static class RatesPage
{
    /// <summary>
    /// Groups may contain groups. The limit ends the walk even if one contains itself; what lies
    /// deeper adds nothing to the rates.
    /// </summary>
    private const int MostGroupsInARow = 20;

    /// <summary>Null when there is no such banner.</summary>
    public static string? Write(ServerTables tables, long banner)
    {
        // Held until the method returns. The lazy queries below have run by then, because the page
        // is finished as a string.
        using var _ = tables.Use();
        var shop = DataManager.Need<ShopData>();
        if (!shop.TryGetShopRecruitValue(banner, out var row))
            return null;
        if (row is { CategoryType: ShopCategoryType.DirectPayGacha, IsNewbie: false })
            return Write(shop, banner, Offered(row.DirectPayInvisibleTokenId).ToDictionary(static student => student, static _ => 0.0));
        // Some are drawn from ten at a time, or by a ticket of their own, and in no other way.
        if (!shop.TryGetGoodsParcelInfos(row.OneGachaGoodsId != 0 ? row.OneGachaGoodsId : row.TenGachaGoodsId, out var goods)
            || goods.FindAll(static parcel => parcel.Key.Type == ParcelType.GachaGroup) is not { Count: > 0 } groups)
            return null;
        var rates = new Dictionary<long, double>();
        var draws = groups.Sum(static group => group.Amount);
        // Each group weighs as much as its part of the draws: with 9 draws from one group and 1
        // from another, the shares are 0.9 and 0.1.
        foreach (var group in groups)
            Add(shop, group.Key.Id, (double)group.Amount / draws, rates, 0);
        return Write(shop, banner, rates);
    }

    /// <summary>The students among which the holder of such a ticket chooses.</summary>
    private static IEnumerable<long> Offered(long ticket) =>
        DataManager.Need<ItemData>().TryGetUsingResult(ticket, out var result)
        && DataManager.Need<RecipeData>().TryGetCraftData(result.Key.Id, out var recipe)
            ? recipe.ResultInfos.Select(static choice => choice.Key.Id) : [];

    /// <summary>Where nothing is left to chance, no share is told.</summary>
    private static string Write(ShopData shop, long banner, Dictionary<long, double> rates)
    {
        var students = rates.Select(static rate => (Row: DataManager.Need<CharacterData>().GetCharacterData(rate.Key), Rate: rate.Value))
            .GroupBy(static student => student.Row.Rarity).OrderByDescending(static rarity => rarity.Key);
        var title = WebUtility.HtmlEncode(shop.GetGachaTitleNameString(banner));
        var page = new StringBuilder(
            $"<!DOCTYPE html>\n<html>\n<head>\n<meta charset=\"utf-8\">\n<title>{title}</title>\n</head>\n<body>\n<h1>{title}</h1>\n");
        foreach (var rarity in students)
        {
            page.Append(CultureInfo.InvariantCulture, $"<h2>{rarity.Key}{Share(rarity.Sum(static student => student.Rate))}</h2>\n<ul>\n");
            foreach (var (student, rate) in rarity.OrderByDescending(static student => student.Rate)
                .ThenBy(static student => student.Row.Id))
                page.Append(CultureInfo.InvariantCulture,
                    $"<li>{WebUtility.HtmlEncode(DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, student.Id))}{Share(rate)}</li>\n");
            page.Append("</ul>\n");
        }
        return page.Append("</body>\n</html>\n").ToString();

        // The format multiplies by 100 and shows one to three decimals: 0.03 becomes 3.0%, and
        // 0.00785 becomes 0.785%.
        static string Share(double rate) => rate == 0 ? "" : string.Create(CultureInfo.InvariantCulture, $" {rate:0.0##%}");
    }

    private static void Add(ShopData shop, long group, double share, Dictionary<long, double> rates, int depth)
    {
        // An unknown group, or one whose probabilities sum to zero, is left out, which also keeps
        // the division below from dividing by zero.
        if (depth > MostGroupsInARow || shop.GetGachaElementsAndProbSumByGroupId(group) is not { ProbabilitySum: > 0 } population)
            return;
        // The pattern with var always matches; it only names the element's part for both branches.
        // With a share of 0.5, a probability of 30 out of 100 gives 0.15. A student found in
        // several groups collects the sum of the parts. Other kinds of parcels are skipped, so the
        // rates may add up to less than 1.
        foreach (var element in population.GachaElements)
            if (share * element.Probability / population.ProbabilitySum is var part && element.ParcelType == ParcelType.GachaGroup)
                Add(shop, element.ParcelId, part, rates, depth + 1);
            else if (element.ParcelType == ParcelType.Character)
                rates[element.ParcelId] = rates.GetValueOrDefault(element.ParcelId) + part;
    }
}
