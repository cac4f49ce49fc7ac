/*
 * Runs three kinds of chance shop for events: boxes drawn without putting back, cards dealt face
 * down and turned over for a price, and fortunes whose weights shift with the number of draws.
 * Their state lies in the event's book, as the open box, the dealt cards and a count of fortunes.
 * A purchase checks the event, finds or creates its state, takes the price, marks the book as
 * changed and then alters the state and gives the rewards. Draws are made by weight with the
 * call's own random source.
 */
namespace Zorv.LocalServer;

/// <summary>Boxes to empty, cards to turn over, fortunes to draw. What comes is decided here.</summary>
internal static class EventDrawCalls
{
    public static void Register(GameServer server)
    {
        server.On<EventContentBoxGachaShopListRequest, EventContentBoxGachaShopListResponse>(static (call, request) =>
        {
            var box = Box(call, request.EventContentId);
            return new() { BoxGachaDB = box.Record, BoxGachaGroupIdByCount = box.Left };
        });
        server.On<EventContentBoxGachaShopPurchaseRequest, EventContentBoxGachaShopPurchaseResponse>(DrawFromBox);
        server.On<EventContentBoxGachaShopRefreshRequest, EventContentBoxGachaShopRefreshResponse>(NextBox);
        server.On<EventContentCardShopListRequest, EventContentCardShopListResponse>(static (call, request) =>
        {
            var cards = Cards(call, request.EventContentId);
            return new() { CardShopElementDBs = Show(request.EventContentId, cards), RewardHistory = cards.Rewards };
        });
        server.On<EventContentCardShopShuffleRequest, EventContentCardShopShuffleResponse>(Shuffle);
        server.On<EventContentCardShopPurchaseRequest, EventContentCardShopPurchaseResponse>(TurnOver);
        server.On<EventContentFortuneGachaPurchaseRequest, EventContentFortuneGachaPurchaseResponse>(DrawFortune);
    }

    private static EventContentData Rows => EventSeasons.Rows;

    // Boxes. All runs of an event open the same ones, so the record names the event whose rows they are.

    private static EventBox Box(ServerCall call, long eventContentId)
    {
        // The first look at the shop creates the box, so listing it can write to the book as well.
        // Later calls find it there and leave it alone.
        var season = EventSeasons.Rewardable(call, eventContentId, EventContentType.BoxGacha);
        var book = call.Read(Books.Event(eventContentId));
        if (book.Box != null)
            return book.Box;
        // An event with rows of its own uses them, otherwise those of the event it repeats. The
        // book stays under the requested id, so two runs don't share a box.
        var owner = Rows.TryGetBoxGachaManageData(season.EventContentId, out _) ? season.EventContentId : season.OriginalEventContentId;
        var box = new EventBox { Record = new() { AccountId = call.Account, EventContentId = owner } };
        Fill(call, box);
        return call.Change(Books.Event(eventContentId)).Box = box;
    }

    private static void Fill(ServerCall call, EventBox box)
    {
        // The round goes up first, because GroupsOf picks the groups by it.
        box.Record.Round++;
        box.Record.Reset(call.Now);
        // Holds how many are left under each group's id. A group must stand once in a round, as a
        // repeated id would throw here.
        box.Left = GroupsOf(box).ToDictionary(static group => group.GroupId, static group => group.GroupElementAmount);
    }

    /// <summary>Rounds beyond the last are like it.</summary>
    private static List<EventContentBoxGachaShopData> GroupsOf(EventBox box) =>
        EventContentService.TryGetBoxGachaLastRound(Rows, box.Record, out var round)
        && Rows.TryGetBoxGachaShopData(box.Record.EventContentId, out var groups) ? groups.FindAll(group => group.Round == round)
            : throw new GameError(WebAPIErrorCode.EventContentBoxGachaPurchaseFailed, "The box has no rows.");

    /// <summary>
    /// The round is mapped in the same way as in GroupsOf, so that price and contents come from the
    /// same row set even after the last round.
    /// </summary>
    private static EventContentBoxGachaManageData Rules(EventBox box) =>
        EventContentService.TryGetBoxGachaLastRound(Rows, box.Record, out var round)
        && Rows.TryGetBoxGachaManageDataByRound(box.Record.EventContentId, round, out var rules) ? rules
            : throw new GameError(WebAPIErrorCode.EventContentBoxGachaPurchaseFailed, "The box has no price.");

    private static EventContentBoxGachaShopPurchaseResponse DrawFromBox(ServerCall call, EventContentBoxGachaShopPurchaseRequest request)
    {
        var box = Box(call, request.EventContentId);
        var price = Rules(box).Cost;
        var left = box.Left.Values.Sum();
        // Drawing everything means as many as are left and can be paid for: 30 left and 45 coins
        // at 2 each give 22. A free box gives all that is left. With too few coins for one the
        // count is 0, and the next check refuses it.
        var count = request.PurchaseAll ? Math.Min(left, price.Amount > 0 ? call.Ledger.Count(price.Key) / price.Amount : left)
            : request.PurchaseCount;
        if (count < 1 || count > left)
            throw new GameError(WebAPIErrorCode.EventContentBoxGachaPurchaseFailed, $"{count} can't be drawn out of {left}.");
        // The whole count is paid at once, before the first draw, so no draw happens unpaid.
        call.Ledger.Pay([price], count);
        call.Change(Books.Event(request.EventContentId));
        var groups = GroupsOf(box);
        var drawn = new List<EventContentBoxGachaElement>();
        for (var i = 0; i < count; i++)
        {
            // What is left serves as the weights, so a group with 1 of 10 left comes with a chance
            // of 1 in 10, and the chances shift with each draw.
            var id = GachaService.PickOne([.. box.Left], call.Random);
            var group = groups.Find(group => group.GroupId == id)!;
            // An emptied group leaves the table. NextBox relies on this: it takes a listed group
            // as one that still has something.
            if (--box.Left[id] == 0)
                box.Left.Remove(id);
            // The unique id joins the group to what is left after the draw: from group 12 with 5
            // left comes 12004, and its last one is 12000. Ids stay distinct as long as a group
            // holds no more than 1000.
            drawn.Add(new()
            {
                EventContentId = request.EventContentId,
                VariationId = box.Record.Seed,
                Round = box.Record.Round,
                GroupId = id,
                UniqueId = id * 1000 + box.Left.GetValueOrDefault(id),
                IsPrize = group.IsPrize,
                Rewards = group.Rewards,
            });
            call.Ledger.Give(group.Rewards);
        }
        box.Record.PurchaseCount += (int)count;
        return new() { BoxGachaDB = box.Record, BoxGachaGroupIdByCount = box.Left, BoxGachaElements = drawn };
    }

    /// <summary>The next box comes when the prizes are out, one that comes again when it is empty.</summary>
    private static EventContentBoxGachaShopRefreshResponse NextBox(ServerCall call, EventContentBoxGachaShopRefreshRequest request)
    {
        var box = Box(call, request.EventContentId);
        // With the prizes gone and 40 plain things left, an ordinary box may be changed, but one
        // that loops has to be drawn to the end.
        if (Rules(box).IsLoop ? box.Left.Count > 0 : GroupsOf(box).Exists(group => group.IsPrize && box.Left.ContainsKey(group.GroupId)))
            throw new GameError(WebAPIErrorCode.EventContentBoxGachaCannotRefresh, "Something worth having is left in it.");
        call.Change(Books.Event(request.EventContentId));
        // The same box is filled again, so its record goes on with the next round and whatever was
        // left is replaced.
        Fill(call, box);
        return new() { BoxGachaDB = box.Record, BoxGachaGroupIdByCount = box.Left };
    }

    // Cards.

    private static EventCards Cards(ServerCall call, long eventContentId)
    {
        EventSeasons.Rewardable(call, eventContentId, EventContentType.CardShop);
        var cards = call.Read(Books.Event(eventContentId)).Cards;
        // An empty deal counts as none, so cards are dealt on the first visit; otherwise the same
        // deal is shown until it is shuffled.
        return cards is { Dealt.Count: > 0 } ? cards : Deal(call, eventContentId, cards ?? new());
    }

    /// <summary>One of each group. After enough cards of the rare kind, the other weights hold.</summary>
    private static EventCards Deal(ServerCall call, long eventContentId, EventCards cards)
    {
        if (!Rows.TryGetCardShopExcelListByEventContentId(eventContentId, out var rows))
            throw new GameError(WebAPIErrorCode.EventContentElementDoesNotExist, $"The event {eventContentId} has no cards.");
        // Counts runs on through the deals, unlike the two lists cleared below, so the rare cards
        // turned over in earlier deals count here too.
        var isChanged = cards.Counts.GetValueOrDefault(ConstData.EventData.CardShopProbWeightRarity)
            >= ConstData.EventData.CardShopProbWeightCount;
        // Sorting by group fixes the slots, since a card's place in this list is its slot number.
        // PickOne gives -1 when nothing can be drawn; such a group gets no slot, and the later
        // ones move up.
        cards.Dealt = [.. rows.Where(static card => !card.IsLegacy).GroupBy(static card => card.RefreshGroup)
            .OrderBy(static group => group.Key)
            .Select(group => GachaService.PickOne([.. group.Select(card =>
                KeyValuePair.Create(card.UniqueId, (long)(isChanged ? card.ProbWeight_1 : card.Prob)))], call.Random))
            .Where(static id => id != -1)];
        cards.Opened = [];
        cards.Rewards = [];
        return call.Change(Books.Event(eventContentId)).Cards = cards;
    }

    /// <summary>
    /// A closed card is sent as 0, so that the client can't tell what lies there. With 501 and 502
    /// dealt and slot 1 open, it sees 0 and 502.
    /// </summary>
    private static List<CardShopElementDB> Show(long eventContentId, EventCards cards) => [.. cards.Dealt.Select((id, slot) =>
        new CardShopElementDB
        {
            EventContentId = eventContentId,
            SlotNumber = slot,
            CardShopElementId = cards.Opened.Contains(slot) ? id : 0
        })];

    private static EventContentCardShopShuffleResponse Shuffle(ServerCall call, EventContentCardShopShuffleRequest request)
    {
        var cards = Cards(call, request.EventContentId);
        // A fresh deal has no open card, so it can't be shuffled again before one is turned over.
        // The same record is dealt anew, which keeps its counts by rarity.
        return cards.Opened.Count == 0 ? throw new GameError(WebAPIErrorCode.EventContentCardShopCannotShuffle, "No card lies open.")
            : new() { CardShopElementDBs = Show(request.EventContentId, Deal(call, request.EventContentId, cards)) };
    }

    private static EventContentCardShopPurchaseResponse TurnOver(ServerCall call, EventContentCardShopPurchaseRequest request)
    {
        var (id, slot) = (request.EventContentId, request.SlotNumber);
        var cards = Cards(call, id);
        // The slot is checked against the deal before it serves as an index.
        if (slot < 0 || slot >= cards.Dealt.Count || !Rows.TryGetCardShopExcelByUniqueId(cards.Dealt[slot], out var card))
            throw new GameError(WebAPIErrorCode.EventContentElementDoesNotExist, $"There is no card {slot}.");
        if (cards.Opened.Contains(slot))
            throw new GameError(WebAPIErrorCode.EventContentElementAlreadyPurchased, $"The card {slot} lies open.");
        // Each card of a deal costs more than the one before.
        call.Ledger.Pay(PriceOf(Rows.GetCardShopGoodsId(id), cards.Opened.Count));
        call.Change(Books.Event(id));
        // Added after the payment, because the price is taken from the number of open cards: the
        // first card is step 0, the third step 2.
        cards.Opened.Add(slot);
        // Deal reads this count to decide which weights hold.
        cards.Counts[card.Rarity] = cards.Counts.GetValueOrDefault(card.Rarity) + 1;
        // Keeps what the ledger gave for the card, so that the shop's list can show it again until
        // the next deal.
        cards.Rewards[card.UniqueId] = call.Ledger.Give(card.RewardParcelInfos);
        return new()
        {
            CardShopElementDB = new() { EventContentId = id, SlotNumber = slot, CardShopElementId = card.UniqueId },
            CardShopPurchaseHistoryDBs = [.. cards.Counts.Select(count =>
                new CardShopPurchaseHistoryDB { EventContentId = id, Rarity = count.Key, PurchaseCount = count.Value })],
        };
    }

    /// <summary>
    /// Goods without a step length have a fixed price and the step is ignored. For others the
    /// amount worked out for the step replaces the listed amount in each part of the price; it
    /// isn't added to it.
    /// </summary>
    private static List<ParcelInfo> PriceOf(long goodsId, long step)
    {
        var shop = DataManager.Need<ShopData>();
        if (!shop.TryGetValue(goodsId, out var goods) || !shop.TryGetValueGoodsCost(goodsId, out var cost))
            throw new GameError(WebAPIErrorCode.ShopGoodsNotFound, $"There are no goods {goodsId}.");
        return goods.ConsumeExtraStepLength == 0 ? cost.ParcelInfos
            : [.. cost.ParcelInfos.Select(parcel => new ParcelInfo(parcel.Key, ShopData.GetCurrentStepConsumeExtraAmount(goods, step)))];
    }

    // Fortunes.

    private static EventContentFortuneGachaPurchaseResponse DrawFortune(ServerCall call, EventContentFortuneGachaPurchaseRequest request)
    {
        // From here on the season's own id is used for the rows, the book and the missions, so
        // that they agree.
        var id = EventSeasons.Rewardable(call, request.EventContentId, EventContentType.FortuneGachaShop).EventContentId;
        if (!Rows.TryGetFortuneGachaShopInfo(id, out var rows) || !Rows.TryGetFortuneGachaModifyInfo(id, out var rules))
            throw new GameError(WebAPIErrorCode.EventContentElementDoesNotExist, $"The event {id} has no fortunes.");
        // The draw is paid before the fortune is known, so the first row's price holds for
        // whichever comes. Step 0 is passed, as this price doesn't climb with the draws.
        call.Ledger.Pay(PriceOf(rows[0].CostGoodsId, 0));
        var book = call.Change(Books.Event(id));
        // The weights are asked for the draw now being made, hence the 1 added: after 9 draws
        // without the wanted grade, this is the tenth.
        var picked = GachaService.PickOne([.. rows.Where(static row => !row.IsLegacy).Select(row => KeyValuePair.Create(row.UniqueId,
            (long)GachaService.GetModifiedFortuneGachaProb(book.Fortunes + 1, rules.ProbModifyStartCount, row)))], call.Random);
        // A pick that matches no row, as when nothing can be drawn, ends here and not in a null
        // further down.
        var fortune = rows.Find(row => row.UniqueId == picked)
            ?? throw new GameError(WebAPIErrorCode.EventContentElementDoesNotExist, "No fortune can come.");
        // The count starts over when the wanted grade comes, and with it the shift in the weights;
        // another grade brings it one further.
        book.Fortunes = fortune.Grade == rules.TargetGrade ? 0 : book.Fortunes + 1;
        call.Ledger.Give(fortune.RewardParcelInfos);
        call.Deeds.Add(MissionCompleteConditionType.Reset_FortuneGachaCount, 1, 0, id);
        // The same draw counts for both missions; this one also carries the grade, so that it can
        // be told apart by it.
        call.Deeds.Add(MissionCompleteConditionType.Reset_FortuneGachaCountByGrade, 1, fortune.Grade, id);
        return new() { FortuneGachaShopUniqueId = fortune.UniqueId };
    }
}
