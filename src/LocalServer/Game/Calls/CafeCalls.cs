using Zorv.Accounts;
using Zorv.Rules;

namespace Zorv.LocalServer;

/// <summary>The cafe: its visitors, what they get, what it earns.</summary>
internal static class CafeCalls
{
    public static void Register(GameServer server)
    {
        server.On<CafeGetInfoRequest, CafeGetInfoResponse>(static (call, _) => new() { CafeDB = Shown(call) });
        server.On<CafeAckRequest, CafeAckResponse>(static (call, _) =>
        {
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

    /// <summary>Visitors change at 04:00 and at 16:00.</summary>
    private static CafeDB Open(ServerCall call)
    {
        var cafe = call.Read(Books.Cafe);
        if (cafe.CafeVisitCharacterDBs.Count > 0 && !CafeService.IsCafeResetTime(call.Now, cafe.LastUpdate))
            return cafe;
        call.Change(Books.Cafe);
        // What a cafe earns grows from the day on which it opened.
        foreach (var type in new[] { CurrencyTypes.ActionPoint, CurrencyTypes.Gold })
        {
            cafe.CurrencyDict.TryAdd(type, 0);
            cafe.UpdateTimeDict.TryAdd(type, call.Now);
        }
        var visitors = Visitors(call, cafe);
        cafe.CafeVisitCharacterDBs = visitors;
        cafe.LastUpdate = call.Now;
        cafe.IsNew = visitors.Count > 0;
        return cafe;
    }

    private static Dictionary<long, CafeDB.CafeCharacterDB> Visitors(ServerCall call, CafeDB cafe)
    {
        var data = DataManager.Need<CafeData>();
        var students = call.Read(Books.Characters);
        var free = data.InteractableCharacters.Where(id => students.Exists(student => student.UniqueId == id)
            || !data.TryGetCafeVisitIgnoreInfo(id, out var rule) || rule!.CanVisitWhenUnobtained(call.Now)).Order().ToList();
        var count = data.TryGetCafeRank(cafe.CafeRank, out var rank)
            ? call.Random.NextIncludeMax(rank.CharacterVisitMin, rank.CharacterVisitMax) : 0;
        var visitors = new Dictionary<long, CafeDB.CafeCharacterDB>();
        for (; count > 0 && free.Count > 0; count--)
        {
            var who = free[call.Random.Next(0, free.Count)];
            free.Remove(who);
            visitors[who] = Visitor(who, students);
        }
        return visitors;
    }

    private static CafeDB.CafeCharacterDB Visitor(long id, List<CharacterDB> students) =>
        new() { UniqueId = id, ServerId = students.Find(student => student.UniqueId == id)?.ServerId ?? 0 };

    internal static CafeDB Shown(ServerCall call) => new(Open(call)) { FurnitureDBs = call.Read(Books.Furniture) };

    private static CafeInteractWithCharacterResponse Greet(ServerCall call, CafeInteractWithCharacterRequest request)
    {
        var visitor = CafeService.GetInteractableCafeCharacter(Open(call), request.CharacterId, call.Now)
            ?? throw new GameError(WebAPIErrorCode.CafeAlreadyInteraction,
                $"The student {request.CharacterId} isn't there or was greeted not long ago.");
        var student = call.Read(Books.Characters).Find(student => student.UniqueId == request.CharacterId)
            ?? throw new GameError(WebAPIErrorCode.CharacterNotFound, $"There is no student {request.CharacterId}.");
        call.Change(Books.Cafe);
        visitor.LastInteractTime = call.Now;
        call.Ledger.Give([new ParcelInfo(ParcelType.FavorExp, student.UniqueId, CafeService.GetInteractionFavorExp(student.UniqueId))]);
        call.Did(MissionCompleteConditionType.Reset_CafeInteractionCount);
        return new() { CafeDB = Shown(call), CharacterDB = student };
    }

    private static CafeSummonCharacterResponse Invite(ServerCall call, CafeSummonCharacterRequest request)
    {
        if (CafeService.IsCafeResetTime(call.Now, call.Read(Books.Cafe).LastUpdate))
            throw new GameError(WebAPIErrorCode.CafeCanRefreshVisitCharacter, "New visitors have come.");
        var cafe = Open(call);
        var student = call.Ledger.Character(request.CharacterServerId);
        if (cafe.CafeVisitCharacterDBs.ContainsKey(student.UniqueId))
            throw new GameError(WebAPIErrorCode.CafeAlreadyVisitCharacter, $"The student {student.UniqueId} is there already.");
        if (!CafeService.CanSummonCharacterByCoolTime(cafe, call.Now))
            throw new GameError(WebAPIErrorCode.CafeCannotSummonCharacter, "Somebody was invited not long ago.");
        call.Change(Books.Cafe);
        var visitor = Visitor(student.UniqueId, [student]);
        visitor.IsSummon = true;
        cafe.CafeVisitCharacterDBs[student.UniqueId] = visitor;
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
        call.Ledger.Use(request.ConsumeRequestDB);
        // Its entries carry running totals.
        call.Ledger.Give([rewards[^1]]);
        return new();
    }

    private static CafeReceiveCurrencyResponse Collect(ServerCall call, CafeReceiveCurrencyRequest request)
    {
        var cafe = new CafeDB(Open(call)) { FurnitureDBs = call.Read(Books.Furniture) };
        var earned = CafeService.CollectProduction(cafe, call.Now, call.Ledger.Room)
            ?? throw new GameError(WebAPIErrorCode.CafeProductionEmpty, "The cafe has earned nothing yet, or nothing that fits.");
        var stored = call.Change(Books.Cafe);
        stored.CurrencyDict = cafe.CurrencyDict;
        stored.UpdateTimeDict = cafe.UpdateTimeDict;
        call.Ledger.Give(earned.CurrencyValues.Select(static value => new ParcelInfo(ParcelType.Currency, (long)value.Key, value.Value)));
        return new() { CafeDB = Shown(call) };
    }

    private static CafeRankUpResponse RankUp(ServerCall call, CafeRankUpRequest request)
    {
        var cafe = Open(call);
        if (!CafeService.TryGetRankUpAndRecipeData(cafe, out var recipe))
            throw new GameError(WebAPIErrorCode.CafeRankUpFail, $"A cafe of rank {cafe.CafeRank} has no next one.");
        call.Ledger.Pay(RecipeService.CraftCost(recipe.RecipeIngredientId));
        call.Change(Books.Cafe).CafeRank++;
        call.Did(MissionCompleteConditionType.Reset_GetCafeRank, cafe.CafeRank);
        return new() { CafeDB = Shown(call) };
    }
}
