using System.Globalization;
using System.Net;
using System.Text;
using Zorv.Accounts;

namespace Zorv.LocalServer;

/// <summary>How likely a banner brings each student, worked out from the very groups that draws are taken from.</summary>
public static class RatesPage
{
    private const int MostGroupsInARow = 20;

    /// <summary>Null when there is no such banner.</summary>
    public static string? Write(ServerTables tables, long banner)
    {
        using var _ = tables.Use();
        var shop = DataManager.Need<ShopData>();
        // Some are drawn from ten at a time, or by a ticket of their own, and in no other way.
        if (!shop.TryGetShopRecruitValue(banner, out var row)
            || !shop.TryGetGoodsParcelInfos(row.OneGachaGoodsId != 0 ? row.OneGachaGoodsId : row.TenGachaGoodsId, out var goods)
            || goods.FindAll(static parcel => parcel.Key.Type == ParcelType.GachaGroup) is not { Count: > 0 } groups)
            return null;
        var rates = new Dictionary<long, double>();
        var draws = groups.Sum(static group => group.Amount);
        foreach (var group in groups)
            Add(shop, group.Key.Id, (double)group.Amount / draws, rates, 0);
        var students = rates.Select(static rate => (Row: DataManager.Need<CharacterData>().GetCharacterData(rate.Key), Rate: rate.Value))
            .GroupBy(static student => student.Row.Rarity).OrderByDescending(static rarity => rarity.Key);
        var title = WebUtility.HtmlEncode(shop.GetGachaTitleNameString(banner));
        var page = new StringBuilder(
            $"<!DOCTYPE html>\n<html>\n<head>\n<meta charset=\"utf-8\">\n<title>{title}</title>\n</head>\n<body>\n<h1>{title}</h1>\n");
        foreach (var rarity in students)
        {
            page.Append(CultureInfo.InvariantCulture, $"<h2>{rarity.Key} {rarity.Sum(static student => student.Rate):0.0##%}</h2>\n<ul>\n");
            foreach (var (student, rate) in rarity.OrderByDescending(static student => student.Rate)
                .ThenBy(static student => student.Row.Id))
                page.Append(CultureInfo.InvariantCulture,
                    $"<li>{WebUtility.HtmlEncode(DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, student.Id))} {rate:0.0##%}</li>\n");
            page.Append("</ul>\n");
        }
        return page.Append("</body>\n</html>\n").ToString();
    }

    private static void Add(ShopData shop, long group, double share, Dictionary<long, double> rates, int depth)
    {
        if (depth > MostGroupsInARow || shop.GetGachaElementsAndProbSumByGroupId(group) is not { ProbabilitySum: > 0 } population)
            return;
        foreach (var element in population.GachaElements)
            if (share * element.Probability / population.ProbabilitySum is var part && element.ParcelType == ParcelType.GachaGroup)
                Add(shop, element.ParcelId, part, rates, depth + 1);
            else if (element.ParcelType == ParcelType.Character)
                rates[element.ParcelId] = rates.GetValueOrDefault(element.ParcelId) + part;
    }
}
