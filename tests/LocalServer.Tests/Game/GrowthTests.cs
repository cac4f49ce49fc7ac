/*
 * Checks through the server's own calls that levels, stars, skills, weapons, equipment, gifts and
 * recruiting change a student by the price paid, and that wrong requests are refused with the
 * expected code. Each test starts from Grown, a guest with a raised account and plenty of gold,
 * and puts further materials in the bag with Give. Ask sends a call that must succeed, and Refusal
 * returns the code of one that must not. Where a test computes the expected result itself, it does
 * so inside Tables.Use, because the static services and DataManager read the tables in use.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Students and what they carry grow by exactly what was paid for.</summary>
public sealed class GrowthTests
{
    /// <summary>
    /// Table ids, not server ids. Juno's number is also used below as the id of an item.
    /// </summary>
    private const long Ren = 10001, Juno = 10003, Report = 10, Hat = 1000, Stone = 1;

    /// <summary>
    /// Requests name a stack by its server id, which this finds from the table id. Single throws
    /// when the guest has no such stack or more than one.
    /// </summary>
    private static long StackOf(Guest guest, long item) => guest.Items.Single(stack => stack.UniqueId == item).ServerId;

    /// <summary>No student rises above the account.</summary>
    private static Guest Grown(int level = 20)
    {
        var guest = new Guest();
        guest.Do(call =>
        {
            // The level is written both to the account and to the purse, so that the two agree.
            call.Ledger.Change(call.Ledger.Account).Level = level;
            call.Change(Books.Purse).AccountLevel = level;
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.Gold, 5_000_000)]);
        });
        return guest;
    }

    /// <summary>
    /// The student is read before feeding and is a separate copy parsed from an answer, so the
    /// preview starts from the same state as the server did.
    /// </summary>
    [Fact]
    public void Reports_and_gold_become_levels_as_the_preview_says_and_waste_is_refused()
    {
        using var guest = Grown();
        guest.Give(ParcelType.Item, Report, 400);
        var (student, gold, stack) = (guest.Student(Ren), guest.Gold, StackOf(guest, Report));
        var request = new CharacterExpGrowthRequest
        {
            TargetCharacterServerId = student.ServerId,
            ConsumeRequestDB = new(new Dictionary<long, long> { [stack] = 12 })
        };
        var answer = guest.Ask<CharacterExpGrowthResponse>(request);
        using (guest.Server.Tables.Use())
        {
            // Twelve reports at 50 experience each make the 600, and 20 is the account level set
            // by Grown.
            Assert.True(CharacterDBService.TryGetLevelAndExpAfterFeed(student, 600, 20, out var level, out var exp, out _));
            Assert.Equal((level, exp), (answer.CharacterDB!.Level, answer.CharacterDB.Exp));
            Assert.True(level > 1);
            Assert.Equal(gold - CharacterDBService.LevelUpCurrencyRequired(600),
                answer.AccountCurrencyDB!.CurrencyDict[CurrencyTypes.Gold]);
        }
        // 400 were given and 12 used, so 408 means that the guest began with 20.
        Assert.Equal(408, answer.ConsumeResultDB!.UsedServerIdAndRemainingCounts![stack]);
        // A fresh list call must show the same student as the answer did, so the growth was stored
        // and not just reported.
        Assert.Equal(JsonService.SerializePlainObject(answer.CharacterDB), JsonService.SerializePlainObject(guest.Student(Ren)));

        // With the account one level above the student, 400 reports bring far more than can be
        // used. The stack of 408 covers them, so waste is the only ground for refusal.
        guest.Do(call => call.Ledger.Change(call.Ledger.Account).Level = answer.CharacterDB.Level + 1);
        Assert.Equal(WebAPIErrorCode.InvalidCharacterExpGrowthRequest,
            guest.Refusal(new CharacterExpGrowthRequest
            {
                TargetCharacterServerId = student.ServerId,
                ConsumeRequestDB = new(new Dictionary<long, long> { [stack] = 400 })
            }));
        // One more than the stack holds. This many would be wasteful too, so the expected code
        // shows that the count is judged before the waste.
        Assert.Equal(WebAPIErrorCode.ItemInsufficientStackCount,
            guest.Refusal(new CharacterExpGrowthRequest
            {
                TargetCharacterServerId = student.ServerId,
                ConsumeRequestDB = new(new Dictionary<long, long> { [stack] = 409 })
            }));
        Assert.Equal(WebAPIErrorCode.ItemInvalidConsumeRequest,
            guest.Refusal(new CharacterExpGrowthRequest
            {
                TargetCharacterServerId = student.ServerId,
                ConsumeRequestDB = new(new Dictionary<long, long> { [stack] = -5 })
            }));
    }

    [Fact]
    public void Stars_skills_and_her_own_weapon_come_one_step_at_a_time()
    {
        using var guest = Grown();
        var student = guest.Student(Juno);
        var star = new CharacterTranscendenceRequest { TargetCharacterServerId = student.ServerId };
        // Both refusals come before any materials are given: the star lacks its price, and the
        // weapon isn't available at her present stars.
        Assert.Equal(WebAPIErrorCode.AccountItemCannotAffordCost, guest.Refusal(star));
        Assert.Equal(WebAPIErrorCode.CharacterWeaponUnlockConditionFail,
            guest.Refusal(new CharacterUnlockWeaponRequest { TargetCharacterServerId = student.ServerId }));
        // Enough for all steps that follow, so the skill refusals below are about the step asked
        // for and not about an empty bag.
        foreach (var (item, count) in new[] { (Juno, 900L), (9001L, 900L), (100L, 900L), (101L, 900L), (102L, 900L) })
            guest.Give(ParcelType.Item, item, count);
        // One call per star, each answered with the next grade: a student of three stars takes two
        // calls, for 4 and 5.
        for (var grade = student.StarGrade + 1; grade <= 5; grade++)
            Assert.Equal(grade, guest.Ask<CharacterTranscendenceResponse>(
                new CharacterTranscendenceRequest { TargetCharacterServerId = student.ServerId }).CharacterDB!.StarGrade);
        // Five is the last grade. Any refusal will do here, whatever its code.
        Assert.NotEqual(WebAPIErrorCode.None,
            guest.Refusal(new CharacterTranscendenceRequest { TargetCharacterServerId = student.ServerId }));

        CharacterSkillLevelUpdateRequest Skill(int level) =>
            new() { TargetCharacterDBId = student.ServerId, SkillSlot = SkillSlot.ExSkill01, Level = level };
        // The level asked for must be the very next one: 3 skips a step, 2 is granted, and 2 again
        // is no longer a step up.
        Assert.Equal(WebAPIErrorCode.CannotLevelUpSkill, guest.Refusal(Skill(3)));
        Assert.Equal(2, guest.Ask<CharacterSkillLevelUpdateResponse>(Skill(2)).CharacterDB!.ExSkillLevel);
        Assert.Equal(WebAPIErrorCode.CannotLevelUpSkill, guest.Refusal(Skill(2)));

        var weapon = guest.Ask<CharacterUnlockWeaponResponse>(
            new CharacterUnlockWeaponRequest { TargetCharacterServerId = student.ServerId }).WeaponDB!;
        Assert.Equal(student.ServerId, weapon.BoundCharacterServerId);
        Assert.Equal(WebAPIErrorCode.CharacterWeaponAlreadyUnlocked,
            guest.Refusal(new CharacterUnlockWeaponRequest { TargetCharacterServerId = student.ServerId }));
        long part;
        // The part is looked up by the rule that the server's tables give, so the test doesn't
        // depend on a fixed id.
        using (guest.Server.Tables.Use())
            part = DataManager.Need<EquipmentItemData>().EquipmentExcels.First(row =>
                WeaponDBService.IsUsableItemForWeaponExpGrowth(row.Id)).Id;
        guest.Give(ParcelType.Equipment, part, 50);
        // Counted after the gift, so pieces the guest may have had before don't disturb the
        // comparison with five fewer.
        var parts = guest.Equipment.Single(piece => piece.UniqueId == part).StackCount;
        var grown = guest.Ask<CharacterWeaponExpGrowthResponse>(
            new CharacterWeaponExpGrowthRequest
            {
                TargetCharacterServerId = student.ServerId,
                ConsumeUniqueIdAndCounts = new() { [part] = 5 }
            });
        // Either sign of growth counts, since five parts may raise a level or only add experience.
        Assert.True(Assert.Single(grown.ParcelResultDB!.WeaponDBs!) is { Level: > 1 } or { Exp: > 0 });
        Assert.Equal(parts - 5, guest.Equipment.Single(piece => piece.UniqueId == part).StackCount);
        Assert.Equal(WebAPIErrorCode.CharacterWeaponExpGrowthNotValidItem,
            guest.Refusal(new CharacterWeaponExpGrowthRequest
            {
                TargetCharacterServerId = student.ServerId,
                ConsumeUniqueIdAndCounts = new() { [Hat] = 1 }
            }));
    }

    [Fact]
    public void A_hat_leaves_its_stack_grows_on_her_head_and_keeps_its_number()
    {
        using var guest = Grown();
        guest.Give(ParcelType.Equipment, Hat, 3);
        guest.Give(ParcelType.Equipment, Stone, 2000);
        foreach (var item in new[] { 103L, 104L })
            guest.Give(ParcelType.Item, item, 500);
        int slot;
        // IndexOf gives -1 if she has no place for a hat, which the next assertion would catch.
        // The other hat test relies on the same slot 0.
        using (guest.Server.Tables.Use())
            slot = Array.IndexOf(DataManager.Need<CharacterData>().GetCharacterData(Ren).GetEquipmentSlotArray(), EquipmentCategory.Hat);
        Assert.Equal(0, slot);
        var (student, stack) = (guest.Student(Ren).ServerId, guest.Equipment.Single(piece => piece.UniqueId == Hat));
        var worn = guest.Ask<EquipmentItemEquipResponse>(new EquipmentItemEquipRequest
        {
            CharacterServerId = student,
            SlotIndex = slot,
            EquipmentServerId = stack.ServerId
        });
        var hat = worn.CharacterDB!.EquipmentServerIds[slot];
        // Putting on one hat splits the stack: the old row keeps its server id with one fewer and
        // no owner, and the worn hat gets a new server id, a count of 1 and its wearer. The rows
        // are expected in this order.
        Assert.Equal([(stack.ServerId, stack.StackCount - 1, 0L), (hat, 1, student)],
            worn.EquipmentDBs!.Select(piece => (piece.ServerId, piece.StackCount, piece.BoundCharacterServerId)));
        Assert.Equal(WebAPIErrorCode.EquipmentAlreadyEquiped,
            guest.Refusal(new EquipmentItemEquipRequest
            {
                CharacterServerId = guest.Student(Juno).ServerId,
                SlotIndex = slot,
                EquipmentServerId = hat
            }));

        var stones = guest.Equipment.Single(piece => piece.UniqueId == Stone);
        // The hat is still far from its last level, so the tier can't be raised yet.
        Assert.Equal(WebAPIErrorCode.EquipmentCannotTierUp,
            guest.Refusal(new EquipmentItemTierUpRequest { TargetEquipmentServerId = hat }));
        var once = guest.Ask<EquipmentItemLevelUpResponse>(new EquipmentItemLevelUpRequest
        {
            TargetServerId = hat,
            ConsumeRequestDB = new(new Dictionary<long, long> { [stones.ServerId] = 1 })
        });
        Assert.Equal((hat, stones.StackCount - 1),
            (once.EquipmentDB!.ServerId, once.ConsumeResultDB!.UsedServerIdAndRemainingCounts![stones.ServerId]));

        // Up to its last level, into the next tier and on from there, in one plan.
        long need, unit;
        using (guest.Server.Tables.Use())
        {
            // Measured on the hat after its first stone, so need is only the experience still
            // missing to the last level of this tier.
            Assert.True(EquipmentDBService.TryGetRequierdExpCurToMaxLevel(once.EquipmentDB, out need));
            Assert.True(DataManager.Need<EquipmentItemData>().TryGetEquipmentStatExcel(Stone, out var row));
            unit = row.LevelUpFeedExp;
        }
        ConsumeRequestDB Feed(long count) => new(new Dictionary<long, long> { [stones.ServerId] = count });
        // The first feed is for the present tier and the second for the next. The division rounds
        // up: a need of 100 with stones of 30 takes 129 / 30 = 4 stones.
        EquipmentBatchGrowthRequest Plan(long tier) =>
            new()
            {
                EquipmentBatchGrowthRequestDBs = [new() { TargetServerId = hat, AfterTier = tier, AfterLevel = 99,
                ConsumeRequestDBs = [Feed((need + unit - 1) / unit), Feed(2)] }]
            };
        // The same stones don't reach to a third tier. The refused plan must leave hat and stones
        // as they were, because Plan(2) then uses the same counts.
        Assert.NotEqual(WebAPIErrorCode.None, guest.Refusal(Plan(3)));
        // A null entry must be refused with a proper code; Refusal lets an internal server error
        // through, which would fail the test.
        Assert.Equal(WebAPIErrorCode.InvalidPacket,
            guest.Refusal(new EquipmentBatchGrowthRequest { EquipmentBatchGrowthRequestDBs = [null!] }));
        var grown = Assert.Single(guest.Ask<EquipmentBatchGrowthResponse>(Plan(2)).EquipmentDBs!);
        // The next tier has the next table id, 1001 after 1000, while server id and wearer stay
        // the same.
        Assert.Equal((hat, 1001L, 2, student), (grown.ServerId, grown.UniqueId, grown.Tier, grown.BoundCharacterServerId));
        Assert.True(grown.Level < 20 && grown is { Level: > 1 } or { Exp: > 0 });

        // A request without an equipment id takes the hat off. It stays in the bag under its own
        // server id, bound to nobody.
        var bare = guest.Ask<EquipmentItemEquipResponse>(new EquipmentItemEquipRequest { CharacterServerId = student, SlotIndex = slot });
        Assert.Equal(0, bare.CharacterDB!.EquipmentServerIds[slot]);
        Assert.Equal(0, guest.Equipment.Single(piece => piece.ServerId == hat).BoundCharacterServerId);
    }

    /// <summary>
    /// In each case a plan is made with EquipmentGrowthPlan, sent as a request and compared with
    /// what the server makes of it. Steps above 0 go that many steps; 0 grows as far as stones and
    /// gold allow.
    /// </summary>
    [Theory]
    [InlineData(2000, 1, 2, "a tier more, with all its levels")]
    [InlineData(40, 0, 1, "as far as the stones go")]
    [InlineData(2000, 0, 3, "as far as anything goes")]
    public void What_is_planned_for_a_hat_is_what_becomes_of_it(long stones, int steps, int leastTier, string why)
    {
        using var guest = Grown();
        guest.Give(ParcelType.Equipment, Hat, 1);
        guest.Give(ParcelType.Equipment, Stone, stones);
        foreach (var item in new[] { 103L, 104L })
            guest.Give(ParcelType.Item, item, 500);
        var worn = guest.Ask<EquipmentItemEquipResponse>(new EquipmentItemEquipRequest
        {
            CharacterServerId = guest.Student(Ren).ServerId,
            SlotIndex = 0,
            EquipmentServerId = guest.Equipment.First(piece => piece.UniqueId == Hat).ServerId
        });
        // The answer holds both the rest of the stack and the worn hat, so the hat is picked by
        // the id in her slot.
        var hat = worn.EquipmentDBs!.Single(piece => piece.ServerId == worn.CharacterDB!.EquipmentServerIds[0]);
        var stack = guest.Equipment.Single(piece => piece.UniqueId == Stone);
        EquipmentBatchGrowthRequestDB request;
        EquipmentDB target;
        long price;
        using (guest.Server.Tables.Use())
        {
            var plan = new EquipmentGrowthPlan(new EquipmentObject(hat), new EquipmentExpPool([new EquipmentObject(stack)]));
            if (steps > 0)
                plan.Step(steps);
            else
                plan.GrowToMost(guest.Gold, static _ => true);
            // The plan knows only how many stones each part takes; the callback turns that count
            // into an entry for the one stack.
            request = plan.ToRequest((_, count) => new() { [stack.ServerId] = count })!;
            target = plan.Target;
            price = plan.Gold;
            // The plan must feed exactly what it needs, without waste or shortfall.
            Assert.True(plan.FedExp == plan.NeededExp, why);
        }
        // Read before the call, since the planned price is taken from it in the comparison below.
        var gold = guest.Gold;
        var grown = Assert.Single(
            guest.Ask<EquipmentBatchGrowthResponse>(
                new EquipmentBatchGrowthRequest { EquipmentBatchGrowthRequestDBs = [request] }).EquipmentDBs!);
        Assert.True(grown.Tier >= leastTier, why);
        Assert.Equal((target.UniqueId, target.Tier, target.Level, target.Exp, gold - price),
            (grown.UniqueId, grown.Tier, grown.Level, grown.Exp, guest.Gold));
    }

    [Fact]
    public void Gifts_open_a_keepsake_and_enough_memories_call_her()
    {
        using var guest = Grown();
        var student = guest.Student(Ren);
        // Slot 4 is the right one, so this refusal is about her favour; the same request is
        // granted once her rank has been set to 10.
        Assert.Equal(WebAPIErrorCode.CharacterGearCannotUnlock,
            guest.Refusal(new CharacterGearUnlockRequest { CharacterServerId = student.ServerId, SlotIndex = 4 }));
        guest.Give(ParcelType.Item, 502, 3);
        var cake = StackOf(guest, 502);
        var given = guest.Ask<CharacterFavorGrowthResponse>(new CharacterFavorGrowthRequest
        {
            TargetCharacterDBId = student.ServerId,
            ConsumeItemDBIdsAndCounts = new() { [cake] = 2 }
        });
        Assert.True(given.CharacterDB!.FavorRank > 1 || given.CharacterDB.FavorExp > 0);
        // Three were given and two eaten, so one is left in the same stack.
        Assert.Equal([(cake, 1L)], given.ConsumeStackableItemDBResult!.Select(stack => (stack.ServerId, stack.StackCount)));
        // Sets the rank directly in the books, in place of the many gifts it would take.
        guest.Do(call => call.Ledger.Change(call.Ledger.Character(student.ServerId)).FavorRank = 10);
        Assert.Equal(WebAPIErrorCode.InvalidPacket,
            guest.Refusal(new CharacterGearUnlockRequest { CharacterServerId = student.ServerId, SlotIndex = 3 }));
        var gear = guest.Ask<CharacterGearUnlockResponse>(new CharacterGearUnlockRequest
        {
            CharacterServerId = student.ServerId,
            SlotIndex = 4
        });
        Assert.Equal(student.ServerId, gear.GearDB!.BoundCharacterServerId);

        // One number serves as recipe, ingredient, item and student.
        const long caller = 10010;
        var call = new RecipeCraftRequest { RecipeCraftUniqueId = caller, RecipeIngredientUniqueId = caller };
        Assert.Equal(WebAPIErrorCode.AccountItemCannotAffordCost, guest.Refusal(call));
        guest.Give(ParcelType.Item, caller, 240);
        var called = guest.Ask<RecipeCraftResponse>(new RecipeCraftRequest
        {
            RecipeCraftUniqueId = caller,
            RecipeIngredientUniqueId = caller
        });
        Assert.Equal([caller], called.ParcelResultDB!.CharacterDBs!.Select(who => who.UniqueId));
        Assert.Equal(WebAPIErrorCode.CharacterAlreadyHas,
            guest.Refusal(new RecipeCraftRequest { RecipeCraftUniqueId = caller, RecipeIngredientUniqueId = caller }));
        // 240 were given and one call costs 120. The second call could have been paid for, so it
        // was refused for the student already being there, and it took nothing.
        Assert.Equal(120, guest.Items.Single(stack => stack.UniqueId == caller).StackCount);

        // Her mark is turned to its opposite, and the unknown server id is passed over: it causes
        // no refusal and is missing from the answer.
        var marked = guest.Ask<CharacterSetFavoritesResponse>(
            new CharacterSetFavoritesRequest { ActivateByServerIds = new() { [student.ServerId] = !student.IsFavorite, [424242] = true } });
        Assert.Equal([student.ServerId], marked.CharacterDBs!.Select(who => who.ServerId));
        Assert.Empty(guest.Ask<CharacterSetFavoritesResponse>(new CharacterSetFavoritesRequest()).CharacterDBs ?? []);
    }
}
