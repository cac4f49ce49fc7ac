/*
 * Takes the calls that turn items into something else: listing with expiry, opening one kind of
 * item singly or in bulk, exchanging select tickets, auto synthesis and crafting. A handler looks
 * up the game data that governs the request, throws a GameError when the two don't fit, takes the
 * cost through call.Ledger, and only then gives or mails the result. Open and Exchange both pay
 * through Use, which refuses an item whose time is over. The stock itself lives in the player's
 * books and the ledger; this class keeps no state between calls.
 */
namespace Zorv.LocalServer;

/// <summary>Boxes are opened, tickets exchanged, recipes made, and what has come together in plenty turns into something better.</summary>
internal static class ItemCalls
{
    public static void Register(GameServer server)
    {
        // An initializer assigns in written order, so Expire has taken the outdated items out
        // before the list is read. Keep that order, or the answer may list items that are gone.
        server.On<ItemListRequest, ItemListResponse>(static (call, _) =>
            new() { ExpiryItemDBs = Expire(call), ItemDBs = call.Read(Books.Items) });
        server.On<ItemConsumeRequest, ItemConsumeResponse>(static (call, request) =>
        {
            var contents = Open(call, request.TargetItemServerId, request.ConsumeCount);
            call.Ledger.Give(contents);
            return new() { UsedItemDB = call.Ledger.FindItem(request.TargetItemServerId) };
        });
        server.On<ItemBulkConsumeRequest, ItemBulkConsumeResponse>(static (call, request) =>
        {
            // The contents go through Draw once more before mailing, and the same list is put into
            // the answer, so that the client is told just what the mail holds.
            var contents = call.Ledger.Draw(Open(call, request.TargetItemServerId, request.ConsumeCount), 1);
            call.Send(MailType.System, contents);
            return new() { UsedItemDB = call.Ledger.FindItem(request.TargetItemServerId), ParcelInfosInMailBox = contents };
        });
        server.On<ItemSelectTicketRequest, ItemSelectTicketResponse>(Exchange);
        server.On<ItemAutoSynthRequest, ItemAutoSynthResponse>(Synthesize);
        server.On<RecipeCraftRequest, RecipeCraftResponse>(Craft);
    }

    /// <summary>What its time is over is told once. Some of it turns into something else, which comes by mail.</summary>
    private static List<ItemDB> Expire(ServerCall call)
    {
        // The matches are gathered into a list of their own first, because the loop removes from
        // the book that the query walks.
        var expired = call.Read(Books.Items).Where(item => IsExpired(item.UniqueId, call.Now)).ToList();
        foreach (var item in expired)
        {
            call.Change(Books.Items).Remove(item);
            // The replacement counts for each piece of the stack: an amount of 2 for a stack of 5
            // comes as 10, in one mail for that stack. An item without a replacement just goes.
            if (DataManager.Need<ItemData>().TryGetExpiryChangeParcelInfo(item.UniqueId, out var instead))
                call.Send(MailType.ExpiryChangeItem, [new ParcelInfo(instead.Key, instead.Amount * item.StackCount)]);
        }
        return expired;
    }

    /// <summary>
    /// Takes the item's UniqueId, not the server id of a stack. An item without a row, or with a
    /// date that can't be parsed, doesn't expire. The end itself is already too late, as the
    /// comparison includes it.
    /// </summary>
    public static bool IsExpired(long item, DateTime now) =>
        DataManager.Need<ItemData>().TryGetData(item, out var row) && TimeService.TryParse(row.ExpirationDateTime, out var end)
        && end <= now;

    /// <summary>Uses up the item, and tells what it turns into.</summary>
    private static List<ParcelInfo> Open(ServerCall call, long serverId, long count)
    {
        var item = call.Ledger.Item(serverId);
        // Recipe results belong to Exchange, where the player chooses. The refusal comes before
        // Use, so it costs nothing.
        if (!DataManager.Need<ItemData>().TryGetUsingResult(item.UniqueId, out var result)
            || result.Key.Type is ParcelType.FavorExp or ParcelType.Recipe)
            throw new GameError(WebAPIErrorCode.ItemNotUsingType, "The item isn't used by itself.");
        Use(call, item, count);
        // A fixed result becomes a single parcel: an amount of 3, opened 4 times, gives 12. A
        // gacha group is drawn count times instead, and each drawn amount is multiplied by the
        // row's, where 0 counts as 1.
        if (result.Key.Type != ParcelType.GachaGroup)
            return [new ParcelInfo(result.Key, result.Amount * count)];
        // The row's amount is that of each possible result, not a number of draws.
        return call.Ledger.Draw([new ParcelInfo(result.Key, 1)], count)
            .ConvertAll(drawn => new ParcelInfo(drawn.Key, drawn.Amount * Math.Max(1, result.Amount)));
    }

    private static void Use(ServerCall call, ItemDB item, long count)
    {
        // Outdated items are only removed when the list is asked for, so one can run out between
        // two listings and still be in the stock here.
        if (IsExpired(item.UniqueId, call.Now))
            throw new GameError(WebAPIErrorCode.ItemOverExpirationDateTime, "The item's time is over.");
        call.Ledger.Use([KeyValuePair.Create(item.ServerId, count)]);
    }

    /// <summary>The player chooses one of the results of the ticket's recipe.</summary>
    private static ItemSelectTicketResponse Exchange(ServerCall call, ItemSelectTicketRequest request)
    {
        var ticket = call.Ledger.Item(request.TicketItemServerId);
        // The order matters: the result's id is only looked up as a recipe once its type says that
        // it is one. Whatever fails, the error is the same and the ticket isn't used yet.
        if (!DataManager.Need<ItemData>().TryGetUsingResult(ticket.UniqueId, out var result) || result.Key.Type != ParcelType.Recipe
            || !DataManager.Need<RecipeData>().TryGetCraftData(result.Key.Id, out var recipe)
            || recipe.ResultInfos.Find(choice => choice.Key.Id == request.SelectItemUniqueId) is not RecipeResultInfo chosen)
            throw new GameError(WebAPIErrorCode.ItemNotUsingType, "The ticket doesn't offer that.");
        Use(call, ticket, request.ConsumeCount);
        // Each ticket brings the choice's minimum amount, with 0 raised to 1; there is no roll. A
        // minimum of 5 and 3 tickets make 15.
        call.Ledger.Give([new ParcelInfo(chosen.Key, Math.Max(1, chosen.ResultAmountMin))], request.ConsumeCount);
        return new() { UsedItemDB = call.Ledger.FindItem(ticket.ServerId) };
    }

    /// <summary>In the order that the lobby has planned: what one rule makes may count for the next.</summary>
    private static ItemAutoSynthResponse Synthesize(ServerCall call, ItemAutoSynthRequest request)
    {
        // A request without a list is treated as one with an empty list.
        foreach (var key in request.TargetParcels ?? [])
        {
            // Counted inside the loop, since earlier keys may have added to this stock or taken
            // from it.
            var held = call.Ledger.Count(key);
            if (!DataManager.Need<ItemData>().TryGetAutoSynthInfo(key, out var rule) || held < rule.SynthStartAmount)
                throw new GameError(WebAPIErrorCode.ItemCannotAutoSynth, $"There aren't enough of {key}.");
            // At least 1, because it divides below. With 25 held, an end amount of 10 and a size
            // of 4, the plan gives (25 - 10 + 3) / 4 = 4 times, which leaves 9. With an end amount
            // of 0 it would give 7, and the stock limits that to 25 / 4 = 6.
            var size = Math.Max(1, rule.RequireParcel.Amount);
            // Rounded up as in the plan, as far as the stock goes.
            var times = Math.Min(held / size, (held - rule.SynthEndAmount + size - 1) / size);
            call.Ledger.Pay([new ParcelInfo(key, size)], times);
            call.Ledger.Give([new ParcelInfo(rule.ResultParcel.Key, Math.Max(1, rule.ResultParcel.Amount))], times);
        }
        return new();
    }

    private static RecipeCraftResponse Craft(ServerCall call, RecipeCraftRequest request)
    {
        // A recipe of any other type is refused just like an unknown id.
        if (!DataManager.Need<RecipeData>().TryGetCraftData(request.RecipeCraftUniqueId, out var recipe)
            || recipe.RecipeType != RecipeType.Craft)
            throw new GameError(WebAPIErrorCode.RecipeCraftNoData, $"There is no recipe {request.RecipeCraftUniqueId}.");
        // A student is called once; her pieces are for her stars then.
        if (recipe.ResultInfos.Exists(result => result.Key.Type == ParcelType.Character
            && call.Read(Books.Characters).Exists(student => student.UniqueId == result.Key.Id)))
            throw new GameError(WebAPIErrorCode.CharacterAlreadyHas, "She is here already.");
        // Both refusals stand above this line, so that no ingredients are paid for a craft that
        // can't be made.
        call.Ledger.PayRecipe(recipe.RecipeIngredientId);
        call.Ledger.Give(RecipeService.CreateCraftResultParcel(call.Random, recipe.ResultInfos));
        // Read after the payment, so that it includes the ingredients. Items and equipment share
        // this one record, and both fields of the answer get it.
        var consumed = call.Ledger.Consumed;
        return new() { ItemConsumeResultDB = consumed, EquipmentConsumeResultDB = consumed };
    }
}
