using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

public static partial class GachaService
{
    /// <summary>When the server lets each recruitment begin and end; null before it has told.</summary>
    public static List<ShopRecruitDB>? ShopRecruits { get; set; }

    /// <summary>The free draws that the player has had.</summary>
    public static List<ShopFreeRecruitHistoryDB>? ShopFreeRecruitHistoryDBs { get; set; }

    public static bool FindShopRecruitDB(long shopRecruitId, [NotNullWhen(true)] out ShopRecruitDB? db) => (db = ShopRecruits?.Find(record => record.Id == shopRecruitId)) != null;
}
