/*
 * Holds the packets for the shop: listing and refreshing goods, buying them, and the three
 * generations of gacha purchase. A request and its response return the same Protocol value, so a
 * lookup by that value also has to know which direction it wants. Purchases answer with result
 * objects such as ParcelResultDB and ConsumeResultDB, which are nullable and have to be checked
 * before use. The gacha packets partly inherit from each other, so a change to an earlier one can
 * reach the later ones.
 */
using Newtonsoft.Json;

namespace Zorv.Network;

public class ShopBuyMerchandiseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_BuyMerchandise;
    public bool IsRefreshGoods { get; set; }
    public long ShopUniqueId { get; set; }
    public long GoodsId { get; set; }
    public long PurchaseCount { get; set; }
}

public class ShopBuyMerchandiseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyMerchandise;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public MailDB? MailDB { get; set; }
    public ShopProductDB? ShopProductDB { get; set; }
}

public class ShopBuyGachaRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha;
    public long GoodsId { get; set; }
    public long ShopUniqueId { get; set; }
}

public class ShopBuyGachaResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha;
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }

    /// <summary>
    /// Has no value of its own: each read goes through ParcelResultDB, so it is null as long as
    /// that is null and follows when that is replaced. JsonIgnore keeps it out of the JSON, so a
    /// receiver gets the currency by way of ParcelResultDB. To change it, set ParcelResultDB.
    /// </summary>
    [JsonIgnore] public AccountCurrencyDB? AccountCurrencyDB => ParcelResultDB?.AccountCurrencyDB;
}

public class ShopListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_List;
    /// <summary>
    /// Several categories can be asked for in one call, whereas a refresh names exactly one.
    /// </summary>
    public List<ShopCategoryType>? CategoryList { get; set; }
}

public class ShopListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_List;
    public List<ShopInfoDB>? ShopInfos { get; set; }
    public List<ShopDoviruHistoryDB>? ShopDoviruHistoryDBs { get; set; }
}

public class ShopRefreshRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_Refresh;
    public ShopCategoryType ShopCategoryType { get; set; }
}

public class ShopRefreshResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_Refresh;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ShopInfoDB? ShopInfoDB { get; set; }
}

public class ShopBuyDoviruRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_BuyDoviru;
    public long GoodsUniqueId { get; set; }
    public long ShopUniqueId { get; set; }
    public long CharacterUniqueId { get; set; }
    public long PurchaseCount { get; set; }
}

public class ShopBuyDoviruResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyDoviru;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ShopProductDB? ShopProductDB { get; set; }
}

/// <summary>
/// Takes GoodsId and ShopUniqueId from the first gacha request and changes only the Protocol.
/// Because of the inheritance, a type test for ShopBuyGachaRequest matches this one and
/// ShopBuyGacha3Request too, so code that branches on the type must test the most derived one
/// first.
/// </summary>
public class ShopBuyGacha2Request : ShopBuyGachaRequest
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha2;
}

/// <summary>
/// Unlike its request, this doesn't derive from the first gacha response: it has no ParcelResultDB
/// or ConsumeResultDB, and reports the remaining gems and the items as fields of its own.
/// </summary>
public class ShopBuyGacha2Response : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha2;
    public DateTime UpdateTime { get; set; }
    public long GemBonusRemain { get; set; }
    public long GemPaidRemain { get; set; }
    public List<ItemDB>? ConsumedItems { get; set; }
    public List<GachaResult>? GachaResults { get; set; }
    /// <summary>
    /// Starts as an empty list, so items can be added without creating one first; the two lists
    /// above start as null and must be assigned.
    /// </summary>
    public List<ItemDB> AcquiredItems { get; set; } = [];
}

public class ShopGachaRecruitListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_GachaRecruitList;
}

public class ShopGachaRecruitListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_GachaRecruitList;
    public List<ShopRecruitDB>? ShopRecruits { get; set; }
    public List<ShopFreeRecruitHistoryDB>? ShopFreeRecruitHistoryDBs { get; set; }
}

public class ShopBuyRefreshMerchandiseRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_BuyRefreshMerchandise;
    /// <summary>
    /// Names whole shops by their ids and has no goods id or purchase count, unlike the request for
    /// a single piece of merchandise.
    /// </summary>
    public List<long>? ShopUniqueIds { get; set; }
}

public class ShopBuyRefreshMerchandiseResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyRefreshMerchandise;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// A list in spite of its singular name; the other purchase responses use the same name for a
    /// single product, so code can't be shared between them unchanged.
    /// </summary>
    public List<ShopProductDB>? ShopProductDB { get; set; }
    public MailDB? MailDB { get; set; }
}

/// <summary>
/// Third step of the request chain: it has GoodsId and ShopUniqueId from the first request and adds
/// the two fields below.
/// </summary>
public class ShopBuyGacha3Request : ShopBuyGacha2Request
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha3;
    public long FreeRecruitId { get; set; }
    public ParcelCost? Cost { get; set; }
}

/// <summary>
/// Inherits the gem counts and item lists of the second gacha response, including AcquiredItems
/// starting out empty, so a field added there shows up here as well.
/// </summary>
public class ShopBuyGacha3Response : ShopBuyGacha2Response
{
    public override Protocol Protocol => Protocol.Shop_BuyGacha3;
    public ShopFreeRecruitHistoryDB? FreeRecruitHistoryDB { get; set; }
}

public class ShopBuyAPRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Shop_BuyAP;
    public long ShopUniqueId { get; set; }
    public long PurchaseCount { get; set; }
}

public class ShopBuyAPResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Shop_BuyAP;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ConsumeResultDB? ConsumeResultDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public MailDB? MailDB { get; set; }
    public ShopProductDB? ShopProductDB { get; set; }
}
