/*
 * Runs the cafe: who visits, greeting, inviting, gifts, earnings and rank. Welcome draws new
 * visitors when their time is over, and Open runs it for a cafe that was never set up. Handlers
 * change the stored cafe but answer with Shown, a new CafeDB that has the furniture added.
 * Earnings are worked out on such a furnished cafe, so KeepTill has to carry the results back to
 * the book. Whatever alters comfort or rank must call KeepEarnings first.
 */
namespace Zorv.LocalServer;

/// <summary>The cafe: its visitors, what they get, what it earns.</summary>
internal static class CafeCalls
{
    public static void Register(GameServer server)
    {
        server.On<CafeGetInfoRequest, CafeGetInfoResponse>(static (call, _) =>
        {
            // Only this request renews the guests of a cafe already set up; the others go through
            // Open and leave them standing.
            Welcome(call);
            return new() { CafeDB = Shown(call) };
        });
        server.On<CafeAckRequest, CafeAckResponse>(static (call, _) =>
        {
            // Open comes first, since setting up a cafe can raise IsNew again.
            Open(call);
            call.Change(Books.Cafe).IsNew = false;
            return new() { CafeDB = Shown(call) };
        });
        server.On<CafeInteractWithCharacterRequest, CafeInteractWithCharacterResponse>(Greet);
        server.On<CafeSummonCharacterRequest, CafeSummonCharacterResponse>(Invite);
        server.On<CafeGiveGiftRequest, CafeGiveGiftResponse>(GiveGift);
        server.On<CafeReceiveCurrencyRequest, CafeReceiveCurrencyResponse>(Collect);
        server.On<CafeRankUpRequest, CafeRankUpResponse>(RankUp);
    }

    /// <summary>
    /// The cafe as the player sees it. Guests whose time is over stay until the player asks for the cafe anew: they stand in the room.
    /// </summary>
    private static CafeDB Open(ServerCall call)
    {
        var cafe = call.Read(Books.Cafe);
        // Welcome fills these times and they are not emptied here, so an empty dictionary marks a
        // cafe that was never set up.
        if (cafe.UpdateTimeDict.Count == 0)
            Welcome(call);
        return cafe;
    }

    /// <summary>Visitors change at 04:00 and at 16:00.</summary>
    private static void Welcome(ServerCall call)
    {
        var cafe = call.Read(Books.Cafe);
        // A cafe without visitors is drawn for again at each request, whatever the time of its
        // last update.
        if (cafe.CafeVisitCharacterDBs.Count > 0 && !CafeService.IsCafeResetTime(call.Now, cafe.LastUpdate))
            return;
        call.Change(Books.Cafe);
        // What a cafe earns grows from the day on which it opened.
        foreach (var type in new[] { CurrencyTypes.ActionPoint, CurrencyTypes.Gold })
        {
            // TryAdd leaves existing amounts and times alone, so a change of visitors doesn't
            // touch what was earned.
            cafe.CurrencyDict.TryAdd(type, 0);
            cafe.UpdateTimeDict.TryAdd(type, call.Now);
        }
        cafe.CafeVisitCharacterDBs = Visitors(call, cafe);
        cafe.LastUpdate = call.Now;
        cafe.IsNew = cafe.CafeVisitCharacterDBs.Count > 0;
    }

    /// <summary>
    /// Students come rather if they like what stands there, and of one person only one form. Somebody is always among them that the player can
    /// greet.
    /// </summary>
    private static Dictionary<long, CafeDB.CafeCharacterDB> Visitors(ServerCall call, CafeDB cafe)
    {
        var data = DataManager.Need<CafeData>();
        var academy = DataManager.Need<AcademyData>();
        var students = call.Read(Books.Characters);
        // Tags come from the furnished cafe because the stored one is read without its furniture.
        var tags = TagService.Extract(Furnished(call));
        // A student may come if the player owns her, if no rule speaks of her, or if her rule
        // allows visits while she isn't owned.
        var free = data.InteractableCharacters
            .Where(id => students.Exists(student => student.UniqueId == id)
                || !data.TryGetCafeVisitIgnoreInfo(id, out var rule) || rule!.CanVisitWhenUnobtained(call.Now))
            .Order().Select(id => KeyValuePair.Create(id, Attraction(id))).ToList();
        // Both ends of the range can be drawn; a rank without data brings nobody.
        var count = data.TryGetCafeRank(cafe.CafeRank, out var rank)
            ? call.Random.NextIncludeMax(rank.CharacterVisitMin, rank.CharacterVisitMax) : 0;
        var visitors = new Dictionary<long, CafeDB.CafeCharacterDB>();
        for (; count > 0 && free.Count > 0; count--)
        {
            // Just the first pick is limited to owned students, and only if one of them may come.
            // Later picks are over all who are left.
            var known = visitors.Count > 0 ? [] : free.FindAll(other => students.Exists(student => student.UniqueId == other.Key));
            var who = GachaService.PickOne(known.Count > 0 ? known : free, call.Random);
            // Removes the chosen student with her other forms, so the list can run out before the
            // count does.
            free.RemoveAll(other => PersonOf(other.Key) == PersonOf(who));
            visitors[who] = Visitor(who, students);
        }
        return visitors;

        // The weight in the draw grows with each liked tag: with a base of 10 and a bonus of 5,
        // two matching tags give 20. It is at least 1, so that everybody keeps a chance.
        long Attraction(long id) => Math.Max(1, ConstData.CommonData.CafeVisitProbabilityBase
            + (long)ConstData.CommonData.CafeVisitProbabilityTagBonus * TagService.CalcAppliedCharacterAcademyTagCount(
                academy.TryGetCharacterFavorTags(id, out var liked) ? liked : null, tags));
    }

    /// <summary>
    /// A character without a known personality counts as a person of her own.
    /// </summary>
    private static long PersonOf(long characterId) =>
        DataManager.Need<CharacterData>().TryGetPersonalityId(characterId, out var person) ? person : characterId;

    /// <summary>
    /// The server id is 0 for a student whom the player doesn't own.
    /// </summary>
    private static CafeDB.CafeCharacterDB Visitor(long id, List<CharacterDB> students) =>
        new() { UniqueId = id, ServerId = students.Find(student => student.UniqueId == id)?.ServerId ?? 0 };

    /// <summary>
    /// Builds a separate object, so that the furniture stays out of the stored cafe.
    /// </summary>
    private static CafeDB Furnished(ServerCall call) => new(call.Read(Books.Cafe)) { FurnitureDBs = call.Read(Books.Furniture) };

    internal static CafeDB Shown(ServerCall call)
    {
        Open(call);
        return Furnished(call);
    }

    /// <summary>Before comfort or rank changes.</summary>
    internal static void KeepEarnings(ServerCall call)
    {
        var cafe = Shown(call);
        if (CafeService.StoreProduction(cafe, call.Now) != null)
            KeepTill(call, cafe);
    }

    private static void KeepTill(ServerCall call, CafeDB cafe)
    {
        var stored = call.Change(Books.Cafe);
        stored.CurrencyDict = cafe.CurrencyDict;
        stored.UpdateTimeDict = cafe.UpdateTimeDict;
    }

    private static CafeInteractWithCharacterResponse Greet(ServerCall call, CafeInteractWithCharacterRequest request)
    {
        // Taken from the stored cafe and not from Shown, because the time of the greeting is
        // written to this visitor below.
        var visitor = CafeService.GetInteractableCafeCharacter(Open(call), request.CharacterId, call.Now)
            ?? throw new GameError(WebAPIErrorCode.CafeAlreadyInteraction,
                $"The student {request.CharacterId} isn't there or was greeted not long ago.");
        // Visitors can be strangers, but only an owned student can be greeted, as the favour needs
        // a record to go to.
        var student = call.Read(Books.Characters).Find(student => student.UniqueId == request.CharacterId)
            ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, $"There is no student {request.CharacterId}.");
        call.Change(Books.Cafe);
        visitor.LastInteractTime = call.Now;
        call.Ledger.GiveUnseen(new ParcelInfo(ParcelType.FavorExp, student.UniqueId,
            CafeService.GetInteractionFavorExp(student.UniqueId)));
        call.Did(MissionCompleteConditionType.Reset_CafeInteractionCount);
        return new() { CafeDB = Shown(call), CharacterDB = student };
    }

    private static CafeSummonCharacterResponse Invite(ServerCall call, CafeSummonCharacterRequest request)
    {
        var cafe = Open(call);
        // The guest would be lost at the next Welcome, which replaces all visitors, so the client
        // has to ask for the cafe anew first.
        if (CafeService.IsCafeResetTime(call.Now, cafe.LastUpdate))
            throw new GameError(WebAPIErrorCode.CafeCanRefreshVisitCharacter, "New visitors have come.");
        var student = call.Ledger.Character(request.CharacterServerId);
        if (cafe.CafeVisitCharacterDBs.ContainsKey(student.UniqueId))
            throw new GameError(WebAPIErrorCode.CafeAlreadyVisitCharacter, $"The student {student.UniqueId} is there already.");
        if (!CafeService.CanSummonCharacterByCoolTime(cafe, call.Now))
            throw new GameError(WebAPIErrorCode.CafeCannotSummonCharacter, "Somebody was invited not long ago.");
        call.Change(Books.Cafe);
        var visitor = Visitor(student.UniqueId, [student]);
        visitor.IsSummon = true;
        // Another form of the same student makes room for her.
        foreach (var other in cafe.CafeVisitCharacterDBs.Keys.Where(other => PersonOf(other) == PersonOf(student.UniqueId)).ToArray())
            cafe.CafeVisitCharacterDBs.Remove(other);
        cafe.CafeVisitCharacterDBs[student.UniqueId] = visitor;
        // The wait before the next invitation counts from here.
        cafe.LastSummonDate = call.Now;
        return new() { CafeDB = Shown(call) };
    }

    private static CafeGiveGiftResponse GiveGift(ServerCall call, CafeGiveGiftRequest request)
    {
        var student = call.Read(Books.Characters).Find(student => student.UniqueId == request.CharacterUniqueId)
            ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, $"There is no student {request.CharacterUniqueId}.");
        CharacterCalls.CheckGifts(call, student, request.ConsumeRequestDB?.ConsumeServerIdAndCounts?.Keys);
        // The rule raises what it is given; the account's own record rises with the reward, and its ranks with it.
        if (!CafeService.CanGiveGiftToCharacter(student.Clone(), request.ConsumeRequestDB, call.Read(Books.Items), out var rewards, out _)
            || rewards!.Count == 0)
            throw new GameError(WebAPIErrorCode.AccountItemCannotAffordCost, $"These gifts can't be given to {request.CharacterUniqueId}.");
        // Gifts are used up only after the rule has accepted them.
        call.Ledger.Use(request.ConsumeRequestDB);
        // Its entries carry running totals.
        call.Ledger.Give([rewards[^1]]);
        return new();
    }

    private static CafeReceiveCurrencyResponse Collect(ServerCall call, CafeReceiveCurrencyRequest request)
    {
        var cafe = Shown(call);
        // The ledger's room limits what is taken out, and null means that nothing could be.
        var earned = CafeService.CollectProduction(cafe, call.Now, call.Ledger.Room)
            ?? throw new GameError(WebAPIErrorCode.CafeProductionEmpty, "The cafe has earned nothing yet, or nothing that fits.");
        // Stores the emptied till. Without this the same earnings could be collected again.
        KeepTill(call, cafe);
        call.Ledger.Give(earned.CurrencyValues.Select(static value => new ParcelInfo(ParcelType.Currency, (long)value.Key, value.Value)));
        return new() { CafeDB = Shown(call) };
    }

    private static CafeRankUpResponse RankUp(ServerCall call, CafeRankUpRequest request)
    {
        var cafe = Open(call);
        if (!CafeService.TryGetRankUpAndRecipeData(cafe, out var recipe))
            throw new GameError(WebAPIErrorCode.CafeRankUpFail, $"A cafe of rank {cafe.CafeRank} has no next one.");
        call.Ledger.Pay(RecipeService.CraftCost(recipe.RecipeIngredientId));
        // Has to stand before the rank rises: a cafe going from rank 3 to 4 is credited up to now
        // at rank 3.
        KeepEarnings(call);
        call.Change(Books.Cafe).CafeRank++;
        call.Did(MissionCompleteConditionType.Reset_GetCafeRank, cafe.CafeRank);
        return new() { CafeDB = Shown(call) };
    }
}
