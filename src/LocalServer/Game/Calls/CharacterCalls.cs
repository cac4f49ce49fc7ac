/*
 * Handles the growth of students and their weapons, the gifts they receive and the marks for
 * favourites. A typical handler fetches the student or weapon from the ledger, checks the request
 * against the game's tables, pays, writes the new values and hands the object to the ledger's
 * Change. The checks stand before the payment, so a refused request has cost nothing. Missions are
 * told last, because they are given the values reached. Experience is first tried out without
 * touching the object, to find how much would be lost, and only then applied.
 */
namespace Zorv.LocalServer;

/// <summary>Students grow: levels, stars, skills, favour, and a weapon of their own. Every price is worked out here.</summary>
internal static class CharacterCalls
{
    public static void Register(GameServer server)
    {
        server.On<CharacterExpGrowthRequest, CharacterExpGrowthResponse>(GrowLevel);
        server.On<CharacterTranscendenceRequest, CharacterTranscendenceResponse>(GrowStar);
        server.On<CharacterSkillLevelUpdateRequest, CharacterSkillLevelUpdateResponse>(GrowSkill);
        server.On<CharacterFavorGrowthRequest, CharacterFavorGrowthResponse>(GiveGifts);
        server.On<CharacterSetFavoritesRequest, CharacterSetFavoritesResponse>(MarkFavorites);
        server.On<CharacterUnlockWeaponRequest, CharacterUnlockWeaponResponse>(UnlockWeapon);
        server.On<CharacterWeaponExpGrowthRequest, CharacterWeaponExpGrowthResponse>(GrowWeaponLevel);
        server.On<CharacterWeaponTranscendenceRequest, CharacterWeaponTranscendenceResponse>(GrowWeaponStar);
    }

    private static CharacterExpGrowthResponse GrowLevel(ServerCall call, CharacterExpGrowthRequest request)
    {
        var ledger = call.Ledger;
        var student = ledger.Member(request.TargetCharacterServerId);
        // A request without a consume part leaves chosen null, and the service's check below has
        // to judge that.
        var (chosen, items) = (request.ConsumeRequestDB?.ConsumeServerIdAndCounts, call.Read(Books.Items));
        var (error, reason) = CharacterDBService.TryGetConsumeExpSumAndOtherInfo(chosen, out var exp, out _, items);
        if (error != WebAPIErrorCode.None)
            throw new GameError(error, reason);
        // A trial run: the student stays as she is, and lost receives the experience that doesn't
        // fit under the account's level.
        if (!CharacterDBService.TryGetLevelAndExpAfterFeed(student, exp, ledger.Account.Level, out _, out _, out var lost))
            throw new GameError(WebAPIErrorCode.CharacterLevelAlreadyMax, "No student rises above the account.");
        // Some loss can be unavoidable, as items come in whole pieces. The service weighs the loss
        // against the chosen items to decide whether too many were sent.
        if (!CharacterDBService.IsValidConsumeRequest(lost, chosen, items))
            throw new GameError(WebAPIErrorCode.InvalidCharacterExpGrowthRequest, "More is given than she can use.");
        ledger.Use(request.ConsumeRequestDB);
        // Gold is owed only for experience that takes effect: with 1000 given and 200 lost, the
        // price is that of 800.
        ledger.Pay(CurrencyTypes.Gold, CharacterDBService.LevelUpCurrencyRequired(exp - lost));
        // Has to be read before the feed, which alters the student in place.
        var before = student.Level;
        // Takes the same experience and the same cap as the trial above, so the result is the one
        // that was checked and paid for.
        CharacterDBService.ApplyExpFeed(student, exp, ledger.Account.Level);
        ledger.Change(student);
        call.Levelled(student, before);
        return new();
    }

    private static CharacterTranscendenceResponse GrowStar(ServerCall call, CharacterTranscendenceRequest request)
    {
        var ledger = call.Ledger;
        var student = ledger.Member(request.TargetCharacterServerId);
        // The && binds tighter than the ||: she is refused when no recipe leads on, or when her
        // row is found and the next grade lies above its maximum. Without a row, the recipe alone
        // decides.
        if (!CharacterDBService.TryGetTranscendenceRecipeIdAndStarGrade(student, out var recipe, out var grade)
            || DataManager.Need<CharacterData>().TryGetCharacterData(student.UniqueId, out var row) && grade > row.MaxStarGrade)
            throw new GameError(WebAPIErrorCode.RecipeCraftNoData, "She has all her stars.");
        ledger.PayRecipe(recipe);
        student.StarGrade = grade;
        ledger.Change(student);
        call.Did(MissionCompleteConditionType.Reset_CharacterTranscendenceCount);
        call.Did(MissionCompleteConditionType.Reset_CharacterAtSpecificTranscendenceCount, 1, grade);
        call.Did(MissionCompleteConditionType.Reset_SpecificCharacterAtSpecificTranscendence, grade, student.UniqueId);
        // Counted after the new grade is set, so that she is included. For grade 3, students with
        // 2, 3 and 5 stars make a count of 2.
        call.Did(MissionCompleteConditionType.Reset_SpecificStarCharacterCount, call.Read(Books.Characters)
            .Count(other => other.StarGrade >= grade), grade);
        return new();
    }

    private static CharacterSkillLevelUpdateResponse GrowSkill(ServerCall call, CharacterSkillLevelUpdateRequest request)
    {
        var student = call.Ledger.Character(request.TargetCharacterDBId);
        // Levels rise one at a time: from 3 only a request for 4 gets a cost, while 3 or 5 gets
        // null.
        var cost = request.Level == CharacterDBService.GetSkillLevel(student, request.SkillSlot) + 1
            ? CharacterDBService.GetSkillLevelUpMaterialParcelInfos(student, request.SkillSlot, request.Level) : null;
        // Null stands for a wrong step as well as for a level without materials. The throw happens
        // while the argument is worked out, so nothing is paid.
        call.Ledger.Pay(cost ?? throw new GameError(WebAPIErrorCode.CannotLevelUpSkill,
            $"{request.SkillSlot} can't be raised to {request.Level}."));
        CharacterDBService.SetSkillLevel(student, request.SkillSlot, request.Level);
        call.Ledger.Change(student);
        call.Did(MissionCompleteConditionType.Achieve_CharacterSkillLevelUpCount);
        call.Did(MissionCompleteConditionType.Reset_CharacterAtSpecificSkillLevelCount, 1, request.Level);
        return new();
    }

    private static CharacterFavorGrowthResponse GiveGifts(ServerCall call, CharacterFavorGrowthRequest request)
    {
        var ledger = call.Ledger;
        var student = ledger.Character(request.TargetCharacterDBId);
        var gifts = request.ConsumeItemDBIdsAndCounts;
        // Runs before anything is used up, and takes a missing list as an empty one.
        CheckGifts(call, student, gifts?.Keys);
        if (!CharacterDBService.TryGetConsumeItemFavorExpParcelInfos(call.Read(Books.Items), student.UniqueId, gifts, out var favor, out _))
            throw new GameError(WebAPIErrorCode.ItemInvalidConsumeRequest, "These are no gifts.");
        // The keys are stacks that the player owns, not kinds of item; the counts are widened to
        // what Use takes.
        ledger.Use(gifts!.Select(static gift => KeyValuePair.Create(gift.Key, (long)gift.Value)));
        // Favour arrives as parcels through the ledger, so this method doesn't set a rank itself.
        ledger.Give(favor);
        ledger.Change(student);
        // Looked up after the use, so the answer shows what is left. Stacks that are no longer
        // found come back as null and are dropped by OfType.
        return new() { ConsumeStackableItemDBResult = [.. gifts!.Keys.Select(ledger.FindItem).OfType<ItemDB>()] };
    }

    /// <summary>Whatever isn't a gift, or comes when she can't grow fonder, would be used up for nothing.</summary>
    internal static void CheckGifts(ServerCall call, CharacterDB student, IEnumerable<long>? stacks)
    {
        // The highest rank depends on her stars. Without a known maximum this check is passed
        // over.
        if (FavorData.TryGetMaxFavorLevel(student.UniqueId, student.StarGrade, out var highest) && student.FavorRank >= highest)
            throw new GameError(WebAPIErrorCode.CharacterFavorMaxLevelExceed, "More stars come before more favour.");
        var rows = DataManager.Need<ItemData>();
        // A stack's id leads to the owned item, and that item's UniqueId to its row. A single
        // stack of another category refuses the whole request.
        foreach (var stack in stacks ?? [])
            if (rows.GetData(call.Ledger.Item(stack).UniqueId).ItemCategory != ItemCategory.Favor)
                throw new GameError(WebAPIErrorCode.ItemInvalidConsumeRequest, $"The stack {stack} is no gift.");
    }

    /// <summary>The client sends its marks whenever the list is left, changed or not.</summary>
    private static CharacterSetFavoritesResponse MarkFavorites(ServerCall call, CharacterSetFavoritesRequest request)
    {
        var students = call.Read(Books.Characters);
        // A missing map is taken as one without marks.
        var marks = CharacterDBService.FilterdCharacterFavorites(students, request.ActivateByServerIds ?? []);
        // Only the students that the service returns go through the ledger's Change, and the same
        // ones make up the answer.
        return new() { CharacterDBs = CharacterDBService.BuildCharacterFavorites(students, marks).ConvertAll(call.Ledger.Change) };
    }

    private static CharacterUnlockWeaponResponse UnlockWeapon(ServerCall call, CharacterUnlockWeaponRequest request)
    {
        var student = call.Ledger.Character(request.TargetCharacterServerId);
        // A weapon shares the UniqueId of its student, which is why her id finds its row here and
        // names the parcel given below.
        if (!DataManager.Need<WeaponData>().TryGetWeaponExcel(student.UniqueId, out _))
            throw new GameError(WebAPIErrorCode.CharacterWeaponDataNotFound, "She has no weapon of her own.");
        if (!CharacterDBService.CanUnlockWeapon(student))
            throw new GameError(WebAPIErrorCode.CharacterWeaponUnlockConditionFail, "Her weapon comes with her last star.");
        // Ownership is found by the bond to this student's server id. It has its own error code,
        // apart from the one for missing stars.
        if (call.Read(Books.Weapons).Exists(weapon => weapon.BoundCharacterServerId == student.ServerId))
            throw new GameError(WebAPIErrorCode.CharacterWeaponAlreadyUnlocked, "She bears it already.");
        call.Ledger.Give([new ParcelInfo(ParcelType.CharacterWeapon, student.UniqueId, 1)]);
        return new();
    }

    private static CharacterWeaponExpGrowthResponse GrowWeaponLevel(ServerCall call, CharacterWeaponExpGrowthRequest request)
    {
        // The weapon is looked up by the server id of the student who bears it, not by its own.
        var weapon = call.Ledger.Weapon(request.TargetCharacterServerId);
        var chosen = request.ConsumeUniqueIdAndCounts;
        // The keys are kinds of equipment, not stacks. The general check must come first, since
        // the second half reads chosen without a test for null.
        if (!StockRules.IsValidRequest(chosen) || !chosen!.Keys.All(WeaponDBService.IsUsableItemForWeaponExpGrowth))
            throw new GameError(WebAPIErrorCode.CharacterWeaponExpGrowthNotValidItem, "A weapon doesn't grow with these.");
        var exp = WeaponDBService.GetTotalExpFromConsumedEquipments(weapon, chosen);
        WeaponDBService.GetLevelAndExpAfterFeed(weapon, exp, out _, out _, out var lost);
        // When lost equals exp, nothing would take effect, as with a weapon at its cap or a sum of
        // 0. The second test refuses a surplus on top of useful experience.
        if (lost == exp || !WeaponDBService.IsValidConsumeRequest(lost, weapon, chosen))
            throw new GameError(WebAPIErrorCode.InvalidCharacterWeaponExpGrowthRequest, "More is given than the weapon can use.");
        call.Ledger.Pay(chosen.Select(static part => new ParcelInfo(ParcelType.Equipment, part.Key, part.Value)));
        // As with students, gold is owed only for the part that isn't lost.
        call.Ledger.Pay(CurrencyTypes.Gold, WeaponDBService.LevelUpCurrencyRequired(exp - lost));
        var before = weapon.Level;
        WeaponDBService.ApplyExpFeed(weapon, exp);
        call.Ledger.Change(weapon);
        // Experience that doesn't reach the next level is kept, but no mission hears of it.
        if (weapon.Level == before)
            return new();
        // The first mission adds up levels gained, the second is told the level reached: from 10
        // to 13, they get 3 and 13.
        call.Did(MissionCompleteConditionType.Achieve_WeaponLevelUpCount, weapon.Level - before);
        call.Did(MissionCompleteConditionType.Reset_WeaponAtSpecificLevelUpCount, weapon.Level, weapon.UniqueId);
        return new();
    }

    private static CharacterWeaponTranscendenceResponse GrowWeaponStar(ServerCall call, CharacterWeaponTranscendenceRequest request)
    {
        var weapon = call.Ledger.Weapon(request.TargetCharacterServerId);
        // The length must be tested before Unlock is asked, as the grade is its index. With a
        // length of 5, grades 0 to 4 go on to Unlock and 5 is refused.
        if (!DataManager.Need<WeaponData>().TryGetWeaponExcel(weapon.UniqueId, out var row) || weapon.StarGrade >= row.UnlockLength
            || !row.Unlock(weapon.StarGrade))
            throw new GameError(WebAPIErrorCode.CharacterWeaponTranscendenceConditionFail, "The weapon has no further star yet.");
        // The recipe belongs to the present grade, so it has to be fetched before StarGrade goes
        // up.
        if (!WeaponDBService.TryGetCurrentTranscendenceRecipe(weapon, out var recipe))
            throw new GameError(WebAPIErrorCode.CharacterWeaponTranscendenceRecipeNotFound, "Nothing leads to the next star.");
        call.Ledger.Pay(recipe.ParcelCost);
        weapon.StarGrade++;
        call.Ledger.Change(weapon);
        call.Did(MissionCompleteConditionType.Achieve_WeaponTranscendenceCount);
        call.Did(MissionCompleteConditionType.Reset_WeaponAtSpecificTranscendenceCount, weapon.StarGrade, weapon.UniqueId);
        return new();
    }
}
