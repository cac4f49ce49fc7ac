/*
 * Plays through an account with the client's request tasks and checks after each step that the
 * client's own state matches what a fresh login receives. Step does the comparing: it runs the
 * action, reads the account, enters again, reads once more and fails on a new notice or any
 * difference. Steps therefore build on each other in order, each starting from the state the last
 * login brought. One test follows a new player, the other first has the server hand out a rich
 * stock so that later features can be afforded.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player's first evening by calls alone, through the client's own request classes.</summary>
[Collection(World.Collection)]
public sealed class FirstDayTests : PlayedByCalls
{
    /// <summary>Does something, and has a second client look whether it is told the same.</summary>
    private void Step(string what, Action act)
    {
        // Notices from earlier steps are left out by counting first; any notice added during the
        // action is taken as a refusal.
        var refusals = play.Notices.Count;
        act();
        Assert.True(play.Notices.Count == refusals,
            $"{what}: {string.Join("; ", play.Notices.Skip(refusals).Select(notice => notice.Message))}");
        // Must be read before Enter, since it holds what the client worked out from the answers
        // alone. Read after it, both sides would come from the login and could not differ.
        var played = SecondLook.Read(Account);
        Enter();
        var differences = SecondLook.Compare(played, SecondLook.Read(Account));
        Assert.True(differences.Count == 0, $"{what}:\n{string.Join("\n", differences.Take(40))}");
    }

    /// <summary>
    /// Requests name an owned student by server id, not by the catalogue id used here. First throws
    /// if the account does not own it, so a step fails at once when an earlier one did not bring
    /// what it needs.
    /// </summary>
    private static long Student(long id) => Account.CharacterInventory.All.First(student => student.UniqueId == id).ServerId;

    private static long Stack(long id) => Account.ItemInventory.All.First(item => item.UniqueId == id).ServerId;

    /// <summary>
    /// Leaves out bound pieces, so that equipment in use is never picked for equipping or as an
    /// ingredient.
    /// </summary>
    private static long Piece(long id) => Account.EquipmentInventory.All.First(piece => piece.UniqueId == id && !piece.IsBounded).ServerId;

    [Fact]
    public void After_each_step_of_the_first_evening_a_second_client_knows_the_same()
    {
        Enter();
        // A step that does nothing sets the baseline: if two logins already differed, no later
        // difference could be blamed on its step.
        Step("nothing", static () => { });
        // Claims day 1 of each attendance book the account lists.
        Step("attendance", () => Run<AttendanceRewardNetworkTask>(static task =>
            task.Req.DayByBookUniqueId = Account.Attendance.AttendanceBookRewards.ToDictionary(static book => book.UniqueId,
                static _ => 1L)));
        Step("mail", () => Run<MailReceivingNetworkTask>(static task =>
            task.Request.MailServerIds = Account.MailBox.UnreadMails.ConvertAll(static mail => mail.ServerId)));
        Step("a draw", () => Run<ShopBuyGacha3NetworkTask>(static task => (task.ShopUniqueId, task.MerchandiseUniqueId) = (1, 10010)));
        // Step shows only that both views agree, and they would also agree if the draw had brought
        // nobody, so the result is checked by itself.
        Assert.True(Account.CharacterInventory.All.Count() > 5);

        // Entering and reporting the result share one step, so no second login comes between them.
        Step("a stage", () =>
        {
            const long first = 1011101;
            Run<CampaignEnterSubStageNetworkTask>(static task =>
                (task.StageInfo, task.EchelonNumber) = (DataManager.Need<CampaignData>().GetStageInfo(first), 1));
            Run<CampaignSubStageResultNetworkTask>(static task =>
                task.Summary = StageTests.Fought(first, Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!));
        });
        // Sweeps the stage won in the step above, four times; the level check after it shows that
        // the experience reached the account.
        Step("a sweep", () => Run<ContentSweepNetworkTask>(static task =>
            (task.Content, task.StageId, task.Count) = (ContentType.CampaignExtraStage, 1011101, 4)));
        Assert.True(Account.AccountInfo.Level > 2);

        // Picks the student with the lowest level and feeds one item from stack 10; the dictionary
        // maps the stack's server id to the amount used.
        Step("growing", () => Run<CharacterExpNetworkTask>(static task =>
            (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) =
                (Account.CharacterInventory.All.MinBy(static student => student.Level)!.ServerId, new() { [Stack(10)] = 1 })));
        Step("a gift", () => Run<CharacterFavorNetworkTask>(static task =>
            (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (Student(10001), new() { [Stack(500)] = 1 })));
        Step("a favourite", () => Run<CharacterSetFavoritesNetworkTask>(static task => task.ActivateByServerIds[Student(10003)] = true));
        Step("equipping", () => Run<EquipmentEquipNetworkTask>(static task =>
            (task.CharacterId, task.Slot, task.EquipServerId) = (Student(10001), 0, Piece(1000))));
        // The target is the first bound piece, while Piece looks only among unbound ones, so the
        // hat cannot be used up as its own ingredient.
        Step("a better hat", () => Run<EquipmentLevelUpNetworkTask>(static task =>
            (task.TargetServerId, task.Ingredients) = (Account.EquipmentInventory.All.First(static piece => piece.IsBounded).ServerId,
                new() { [Piece(1)] = 2 })));
        Step("a shop", () => Run<ShopBuyMerchandiseNetworkTask>(static task =>
            (task.ShopUniqueId, task.GoodsUniqueId, task.PurchaseCount) = (1, 20001, 2)));
        Step("a craft", () =>
        {
            // Until it begins, only the workshop's screen knows of it.
            Run<CraftUpdateNodeQualityNetworkTask>(static task =>
                (task.NodeType, task.ConsumedServerIdAndCount) = (CraftNodeTier.Base, new() { [Stack(103)] = 10 }));
            Run<CraftSelectNodeNetworkTask>(static task => task.CraftNodeIndex = 2);
            Run<CraftBeginProcessNetworkTask>();
        });
        // Finishes the craft begun in the step above while the clock stands still. Completion
        // comes before the reward, and both belong to one step.
        Step("a craft done at once", () =>
        {
            Run<CraftCompleteProcessNetworkTask>();
            Run<CraftRewardNetworkTask>();
        });
        // Accepts the first request received, so the account must hold at least one by now.
        Step("a friend", () => Run<FriendAcceptNetworkTask>(static task =>
            task.TargetId = Account.FriendInfoObject.GetFriendDBs(FriendTab.RequestReceived)![0].AccountId));
        Step("missions", () => Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All));
    }

    [Fact]
    public void So_it_does_for_whoever_has_played_for_a_while()
    {
        // Stands in for the server's handler of this request and changes the ledger directly:
        // experience, currencies, 900 of each of ten items and 500 pieces of equipment 1.
        play.Server.On<CommonCheatRequest, CommonCheatResponse>(static (call, _) =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 500), new ParcelInfo(CurrencyTypes.Gold, 9_000_000),
                new ParcelInfo(CurrencyTypes.GemBonus, 9_000), new ParcelInfo(CurrencyTypes.MasterCoin, 300),
                .. new long[] { 10001, 10010, 100, 101, 102, 103, 104, 9001, 9101,
                    9102 }.Select(static item => new ParcelInfo(ParcelType.Item, item, 900)),
                    new ParcelInfo(ParcelType.Equipment, 1, 500)]);
            // Looks up the server id of student 10001 in the stored characters and changes that
            // record through the ledger. The account must already own the student, or the lookup
            // fails.
            call.Ledger.Change(call.Ledger.Character(call.Read(Books.Characters)
                .Find(static student => student.UniqueId == 10001)!.ServerId)).FavorRank = 12;
            return new();
        });
        Enter();
        play.Ask<CommonCheatRequest, CommonCheatResponse>(new());
        // Enters a second time so that the client loads the gifts; the steps that follow look up
        // stacks and students in its own account.
        Enter();
        Step("a star", () => Run<CharacterTranscendenceNetworkTask>(static task => task.TargetCharacterId = Student(10001)));
        Step("all stars", () =>
        {
            // No login happens inside a step, so the loop ends only because each answer raises the
            // grade in the client's own copy.
            while (Account.CharacterInventory.Find(Student(10001))!.StarGrade < 5)
                Run<CharacterTranscendenceNetworkTask>(static task => task.TargetCharacterId = Student(10001));
        });
        Step("a weapon", () => Run<CharacterUnlockWeaponNetworkTask>(static task => task.TargetCharacterId = Student(10001)));
        Step("a keepsake", () => Run<CharacterGearUnlockNetworkTask>(static task =>
            (task.TargetCharacterId, task.Index) = (Student(10001), 4)));
        Step("a skill", () => Run<CharacterSkillLevelUpNetworkTask>(static task =>
            task.Req = new() { TargetCharacterDBId = Student(10001), SkillSlot = SkillSlot.ExSkill01, Level = 2 }));
        Step("points", () => Run<ShopBuyAPNetworkTask>(static task => (task.ShopUniqueId, task.PurchaseCount) = (201, 2)));
        Step("pieces", () => Run<ShopBuyDoviruNetworkTask>(static task =>
            (task.ShopUniqueId, task.GoodsUniqueId, task.CharacterUniqueId, task.PurchaseCount) = (403, 24003, 10003, 3)));
        Step("another team", () => Run<EchelonSaveNetworkTask>(static task =>
        {
            // Builds a new team from the saved one and swaps its first two main slots. Both values
            // on the right are read before either is written, so no temporary is needed, and the
            // team differs only in order.
            var team = new EchelonDB(Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!);
            (team.MainSlotServerIds[0], team.MainSlotServerIds[1]) = (team.MainSlotServerIds[1], team.MainSlotServerIds[0]);
            task.Request = new() { EchelonDB = team };
        }));
        Step("a schedule", () => Run<AcademyAttendScheduleNetworkTask>(static task => task.SelectedZoneId = 101));
        Step("a cafe gift", () =>
            Run<CafeGiveGiftNetworkTask>(static task =>
                (task.CharacterUniqueId, task.ConsumeDB) = (10003, new(new Dictionary<long, long> { [Stack(500)] = 1 }))));
        // Invites the first owned student who is not visiting yet; visitors are keyed by unique
        // id, while the request wants the server id.
        Step("a guest", () => Run<CafeSummonCharacterNetworkTask>(static task =>
            task.TargetServerId = Account.CharacterInventory.All.First(static one =>
                !Account.CafeInfo.myCafeCache!.CafeVisitCharacterDBs.ContainsKey(one.UniqueId)).ServerId));
        // Visitors need not belong to the player, so the first one who is also owned is chosen.
        Step("a greeting", () => Run<CafeInteractionWithCharacterNetworkTask>(static task =>
            task.UniqueId = Account.CafeInfo.myCafeCache!.CafeVisitCharacterDBs.Keys.First(static id =>
                Account.CharacterInventory.All.Any(one => one.UniqueId == id))));
        // Three hours pass so that the cafe has earned something to collect, and the new login
        // brings the client to that time.
        Now += TimeSpan.FromHours(3);
        Enter();
        Step("the cafe's purse", () => Run<CafeReceiveCurrencyNetworkTask>());
        // Takes the first piece still in the inventory and puts it on the floor at 12, 12.
        Step("a piece of furniture", () => Run<CafeDeployFurnitureNetworkTask>(static task => task.FurnitureDBToDeploy = new()
        {
            ServerId = Account.CafeInfo.myCafeCache!.FurnitureDBs.First(static piece =>
                piece.Location == FurnitureLocation.Inventory).ServerId,
            Location = FurnitureLocation.Floor,
            PositionX = 12,
            PositionY = 12,
        }));
        // Finds the piece by the position the step above gave it, so the two steps must keep the
        // same number.
        Step("its removal", () =>
            Run<CafeRemoveFurnitureNetworkTask>(static task =>
                task.RemovedServerIds = [Account.CafeInfo.myCafeCache!.FurnitureDBs.First(static piece =>
                    piece.PositionX == 12).ServerId]));
        Step("an empty room", () => Run<CafeRemoveAllFurnitureNetworkTask>());
        Step("messages", () => Run<ChirrupReadNetworkTask>(static task =>
            (task.ServerId, task.MessageGroupId) = (Student(10001), 1000101)));
        Step("an episode", () => Run<ScenarioClearNetworkTask>(static task => task.Id = 101));
        Step("a scene", () => Run<ScenarioGroupHistoryUpdateTask>(static task =>
            (task.Id, task.Type) = (101001, ScenarioContentType.Prologue)));
        // The request holds the server id as an int while Student returns a long, hence the cast.
        Step("a face", () => Run<AccountSetRepresentCharacterIdAndCommentNetworkTask>(static task =>
            task.Req = new() { RepresentCharacterServerId = (int)Student(10003), Comment = "Rain" }));
        Step("a student's call", () =>
            Run<RecipeCraftNetworkTask>(static task => (task.CraftUniqueId, task.IngredientUniqueId) = (10010, 10010)));
        Step("a room", () => Run<TimeAttackDungeonCreateBattleNetworkTask>());
        // The room id comes from the account as read by the login after the room was made, so this
        // also shows that a second client knows of the open room.
        Step("its end", () => Run<TimeAttackDungeonGiveUpNetworkTask>(static task =>
            task.RoomId = Account.TimeAttackObject.GetOpenedRoom()!.RoomId));
    }
}
