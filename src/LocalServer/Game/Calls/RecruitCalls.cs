/*
 * Answers the requests to draw students and settles what a draw costs. In the paid calls, CostOf
 * checks the offer and finds the price, the ledger pays it, and Draw hands out the result. A free
 * draw goes through UseFree instead, which checks the offer and books the use in the caller's
 * history. The two newer calls end in Answer, which has to run after the payment, since it reports
 * what the ledger has consumed, and which calls Draw itself. All state lies in the call's books
 * and ledger.
 */
namespace Zorv.LocalServer;

/// <summary>Meeting students: by chance, for free now and then, or by choice for the points that draws have left.</summary>
internal static class RecruitCalls
{
    public static void Register(GameServer server)
    {
        server.On<ShopGachaRecruitListRequest, ShopGachaRecruitListResponse>(static (call, _) =>
            new() { ShopRecruits = [], ShopFreeRecruitHistoryDBs = call.Read(Books.Shops).FreeRecruits });
        server.On<ShopBuyGachaRequest, ShopBuyGachaResponse>(static (call, request) =>
        {
            // This oldest form names no cost, so it pays the first price that CostOf finds, and
            // its answer leaves out what was drawn.
            call.Ledger.Pay(CostOf(call, request, null));
            Draw(call, request.ShopUniqueId, request.GoodsId);
            return new();
        });
        server.On<ShopBuyGacha2Request, ShopBuyGacha2Response>(static (call, request) =>
            Recruit(call, request, new ShopBuyGacha2Response(), null));
        server.On<ShopBuyGacha3Request, ShopBuyGacha3Response>(static (call, request) =>
        {
            // Without a free recruitment the cost shown by the client must match a real price.
            // With one, nothing is paid and the use is counted instead.
            if (request.FreeRecruitId == 0)
                return Recruit(call, request, new ShopBuyGacha3Response(), request.Cost);
            var history = UseFree(call, request);
            return Answer(call, request, new ShopBuyGacha3Response { FreeRecruitHistoryDB = history });
        });
    }

    private static ShopData Rows => DataManager.Need<ShopData>();

    private static T Recruit<T>(ServerCall call, ShopBuyGachaRequest request, T answer, ParcelCost? shown) where T : ShopBuyGacha2Response
    {
        call.Ledger.Pay(CostOf(call, request, shown));
        return Answer(call, request, answer);
    }

    /// <summary>The client names what it has shown. It may choose between gems and tickets, and nothing else.</summary>
    private static ParcelCost CostOf(ServerCall call, ShopBuyGachaRequest request, ParcelCost? shown)
    {
        // The tutorial's draw skips the checks of the offer and costs an empty ParcelCost. The
        // flag in the book lets it through once for each account.
        if (request.ShopUniqueId == ShopData.TutorialGachaShopId && request.GoodsId == ShopData.TutorialGachaGoodsId)
        {
            var book = call.Change(Books.Shops);
            if (book.HadFirstDraw)
                throw new GameError(WebAPIErrorCode.GachaCostNotValid, "The first draw is free once.");
            book.HadFirstDraw = true;
            return new();
        }
        CheckOffer(call, request);
        if (!Rows.TryGetValueGoodsCost(request.GoodsId, out var price))
            throw new GameError(WebAPIErrorCode.ShopGoodsNotFound, $"There are no goods {request.GoodsId}.");
        // On such a banner one piece of its token item replaces the price of the goods, provided
        // that the item hasn't expired.
        if (Rows.TryGetShopRecruitValue(request.ShopUniqueId, out var banner) && banner.CategoryType == ShopCategoryType.DirectPayGacha)
        {
            if (ItemCalls.IsExpired(banner.DirectPayInvisibleTokenId, call.Now))
                throw new GameError(WebAPIErrorCode.ItemOverExpirationDateTime, "The banner's item can't be used any more.");
            price = new ParcelCost(new ParcelInfo(ParcelType.Item, banner.DirectPayInvisibleTokenId, 1));
        }
        // The goods' own price stands first and the tickets follow. Empty costs are dropped, so
        // goods without a price or ticket are refused here rather than given away.
        var prices = Tickets(call, request.GoodsId).Prepend(price).Where(static cost => cost.ParcelInfos.Count > 0).ToList();
        // A client that shows nothing pays the first price. Otherwise one price must match
        // exactly: with 1,200 gems or 10 tickets on offer, 10 tickets find the second, while 1,100
        // gems find none and are refused.
        return (shown is not { ParcelInfos.Count: > 0 } ? prices.FirstOrDefault() : prices.Find(cost => IsSame(cost, shown)))
            ?? throw new GameError(WebAPIErrorCode.GachaCostNotValid, $"{string.Join(", ", shown?.ParcelInfos ?? [])} isn't the price.");
    }

    /// <summary>
    /// The order of the parcels doesn't matter, but the number of them, each key and each amount
    /// must agree.
    /// </summary>
    private static bool IsSame(ParcelCost one, ParcelCost other) => one.ParcelInfos.Count == other.ParcelInfos.Count
        && one.ParcelInfos.TrueForAll(parcel =>
            other.ParcelInfos.Exists(asked => asked.Key == parcel.Key && asked.Amount == parcel.Amount));

    /// <summary>
    /// Each ticket kind is a price of its own, not a part of one sum: two kinds at an amount of 10
    /// give two costs to choose from.
    /// </summary>
    private static IEnumerable<ParcelCost> Tickets(ServerCall call, long goods) =>
        GachaService.TryGetAvailableGachaTicketIds(call.Now, goods, out var tickets) && Rows.TryGetGachaTicketAmount(goods, out var amount)
        && amount > 0
            ? tickets.Select(ticket => new ParcelCost(new ParcelInfo(ParcelType.Item, ticket, amount))) : [];

    /// <summary>One or ten draws of an open banner, or a student from the list that its points buy.</summary>
    private static void CheckOffer(ServerCall call, ShopBuyGachaRequest request)
    {
        if (!Rows.TryGetShopRecruitValue(request.ShopUniqueId, out var banner))
            throw new GameError(WebAPIErrorCode.ShopExcelNotFound, $"There is no recruitment {request.ShopUniqueId}.");
        if (!Rows.IsShopRecruitOpen(banner.Id, call.Now))
            throw new GameError(WebAPIErrorCode.ShopNotOpened, $"The recruitment {banner.Id} is closed.");
        if (banner.IsNewbie && !NewbieContentService.CanUseNewbieGachaToken(call.Now, call.Ledger.Account))
            throw new GameError(WebAPIErrorCode.ShopNewbieGachaInvalid, "The account isn't new any more.");
        // The goods must belong to this banner, or a client could pair an open banner with goods
        // from elsewhere.
        if (request.GoodsId != banner.OneGachaGoodsId && request.GoodsId != banner.TenGachaGoodsId && !IsExchange(banner, request.GoodsId))
            throw new GameError(WebAPIErrorCode.ShopAndGoodsNotMatched, $"The recruitment {banner.Id} has no goods {request.GoodsId}.");
    }

    /// <summary>
    /// A banner without a selection shop has nothing to exchange, so a missing row gives false.
    /// </summary>
    private static bool IsExchange(ShopRecruitExcel banner, long goods) =>
        Rows.FindShopExcelData(banner.RecruitSellectionShopId)?.GoodsId.Contains(goods) == true;

    private static ShopFreeRecruitHistoryDB UseFree(ServerCall call, ShopBuyGacha3Request request)
    {
        CheckOffer(call, request);
        var histories = call.Change(Books.Shops).FreeRecruits;
        var history = histories.Find(known => known.UniqueId == request.FreeRecruitId);
        // Goods other than the single draw use up ten free draws. CheckOffer has already made sure
        // that the banner exists.
        var size = Rows.TryGetShopRecruitValue(request.ShopUniqueId, out var banner) && request.GoodsId == banner.OneGachaGoodsId ? 1 : 10;
        // The free recruitment must exist, name this very pair of shop and goods, and have enough
        // left: with 9 remaining, a draw of ten is refused whole. A first use has no history yet,
        // so null is passed on.
        if (Rows.GetFreeRecruitData(request.FreeRecruitId) is not ShopFreeRecruitExcelData free
            || !free.TargetShopRecruitGoodsIds.Contains((request.ShopUniqueId, request.GoodsId))
            || GachaService.CalcFreeRecruitRemainCount(free.Id, call.Now, history) < size)
            throw new GameError(WebAPIErrorCode.ShopFreeRecruitInvalid, $"{size} free draws aren't left.");
        if (history == null)
            histories.Add(history = new() { UniqueId = free.Id });
        // The used count is worked out from the history as it stood, so the new date may be set
        // only after it.
        history.RecruitCount = free.CalcFreeRecruitUsedCount(call.Now, history) + size;
        history.LastUpdateDate = call.Now;
        return history;
    }

    /// <summary>Instead of the whole purse it tells the gems, and one record for each stack that changed.</summary>
    private static T Answer<T>(ServerCall call, ShopBuyGachaRequest request, T answer) where T : ShopBuyGacha2Response
    {
        // What was paid is gathered before Draw, so that the clones show the stacks as the payment
        // left them, without what the draw adds. Stacks used up can't be found any more and are
        // told by a bare record with their id. After a free draw there may be nothing consumed,
        // and the list is empty.
        var used = call.Ledger.Consumed;
        answer.ConsumedItems = [.. (used?.UsedServerIdAndRemainingCounts?.Keys ?? Enumerable.Empty<long>()).Select(call.Ledger.FindItem)
            .OfType<ItemDB>().Select(static item => item.Clone()),
            .. (used?.RemovedServerIds ?? []).Select(static id => new ItemDB { ServerId = id })];
        answer.GachaResults = Draw(call, request.ShopUniqueId, request.GoodsId);
        // Read after Draw, which fills the ledger's note with the items given.
        answer.AcquiredItems = [.. call.Ledger.Note.ItemDBs?.Values.AsEnumerable() ?? []];
        answer.GemPaidRemain = call.Ledger.Snapshot.GetValue(CurrencyTypes.GemPaid);
        answer.GemBonusRemain = call.Ledger.Snapshot.GetValue(CurrencyTypes.GemBonus);
        answer.UpdateTime = call.Now;
        return answer;
    }

    private static List<GachaResult> Draw(ServerCall call, long shop, long goods)
    {
        if (!Rows.TryGetGoodsParcelInfos(goods, out var rewards))
            throw new GameError(WebAPIErrorCode.ShopGoodsNotFound, $"There are no goods {goods}.");
        var results = new List<GachaResult>();
        foreach (var parcel in call.Ledger.Draw(rewards, 1))
        {
            // Asked before Give, which puts her into the book. If a new student comes twice in ten
            // draws, the first counts as new and the second as a repeat.
            var isNew = parcel.Key.Type == ParcelType.Character
                && !call.Read(Books.Characters).Exists(student => student.UniqueId == parcel.Key.Id);
            call.Ledger.Give([parcel]);
            // Other parcels are given too, but appear neither in the results nor in the mission's
            // count.
            if (parcel.Key.Type != ParcelType.Character)
                continue;
            var result = new GachaResult(parcel.Key.Id);
            // Give has just added her, so she is found.
            if (isNew)
                result.SetCharacterDB(call.Read(Books.Characters).Find(student => student.UniqueId == parcel.Key.Id)!);
            else
                result.SetStone(GiveBonus(call, shop, goods, parcel.Key.Id));
            results.Add(result);
        }
        call.Did(MissionCompleteConditionType.Reset_GachaCount, results.Count);
        return results;
    }

    /// <summary>Featured students give more when they come again. Tells the stack of her pieces.</summary>
    private static ItemDB GiveBonus(ServerCall call, long shop, long goods, long student)
    {
        Rows.TryGetShopRecruitValue(shop, out var banner);
        // Students bought with points are looked up under the selection shop, drawn ones under the
        // banner itself. The shop's row can't be null in the first case, since IsExchange has
        // found the goods in it.
        var (place, category) = IsExchange(banner, goods)
            ? (banner.RecruitSellectionShopId, Rows.FindShopExcelData(banner.RecruitSellectionShopId)!.CategoryType)
            : (shop, banner.CategoryType);
        if (Rows.GetPickupDuplicateBounsExcelDataDictionary(place)?.GetValueOrDefault(new PickUpCharacterBonusKeyPair(category,
            student)) is PickupDuplicateBounsExcelData bonus)
            call.Ledger.Give([bonus.RewardParcelInfo]);
        // Her pieces carry the same id as the student. They are read after the bonus, so the stack
        // includes it; without a stack, a blank one with her id is told.
        return call.Read(Books.Items).Find(item => item.UniqueId == student) ?? new ItemDB { UniqueId = student };
    }
}
