using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player's first evening by calls alone, through the client's own request classes.</summary>
[Collection(World.Collection)]
public sealed class FirstDayTests : PlayedByCalls
{
    /// <summary>Does something, and has a second client look whether it is told the same.</summary>
    private void Step(string what, Action act)
    {
        var refusals = play.Notices.Count;
        act();
        Assert.True(play.Notices.Count == refusals, $"{what}: {string.Join("; ", play.Notices.Skip(refusals).Select(notice => notice.Message))}");
        var played = SecondLook.Read(Account);
        Enter();
        var differences = SecondLook.Compare(played, SecondLook.Read(Account));
        Assert.True(differences.Count == 0, $"{what}:\n{string.Join("\n", differences.Take(40))}");
    }

    private static long Student(long id) => Account.CharacterInventory.All.First(student => student.UniqueId == id).ServerId;

    private static long Stack(long id) => Account.ItemInventory.All.First(item => item.UniqueId == id).ServerId;

    private static long Piece(long id) => Account.EquipmentInventory.All.First(piece => piece.UniqueId == id && !piece.IsBounded).ServerId;

    [Fact]
    public void After_each_step_of_the_first_evening_a_second_client_knows_the_same()
    {
        Enter();
        Step("nothing", static () => { });
        Step("attendance", () => Run<AttendanceRewardNetworkTask>(static task => task.Req.DayByBookUniqueId = Account.Attendance.AttendanceBookRewards.ToDictionary(static book => book.UniqueId, static _ => 1L)));
        Step("mail", () => Run<MailReceivingNetworkTask>(static task => task.Request.MailServerIds = Account.MailBox.UnreadMails.ConvertAll(static mail => mail.ServerId)));
        Step("a draw", () => Run<ShopBuyGacha3NetworkTask>(static task => (task.ShopUniqueId, task.MerchandiseUniqueId) = (1, 10010)));
        Assert.True(Account.CharacterInventory.All.Count() > 5);

        Step("a stage", () =>
        {
            const long first = 1011101;
            Run<CampaignEnterSubStageNetworkTask>(static task => (task.StageInfo, task.EchelonNumber) = (DataManager.Need<CampaignData>().GetStageInfo(first), 1));
            Run<CampaignSubStageResultNetworkTask>(static task => task.Summary = StageTests.Fought(first, Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!));
        });
        Step("a sweep", () => Run<ContentSweepNetworkTask>(static task => (task.Content, task.StageId, task.Count) = (ContentType.CampaignExtraStage, 1011101, 4)));
        Assert.True(Account.AccountInfo.Level > 2);

        Step("growing", () => Run<CharacterExpNetworkTask>(static task => (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (Student(10001), new() { [Stack(10)] = 5 })));
        Step("a gift", () => Run<CharacterFavorNetworkTask>(static task => (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (Student(10001), new() { [Stack(500)] = 1 })));
        Step("a favourite", () => Run<CharacterSetFavoritesNetworkTask>(static task => task.ActivateByServerIds[Student(10003)] = true));
        Step("equipping", () => Run<EquipmentEquipNetworkTask>(static task => (task.CharacterId, task.Slot, task.EquipServerId) = (Student(10001), 0, Piece(1000))));
        Step("a better hat", () => Run<EquipmentLevelUpNetworkTask>(static task =>
            (task.TargetServerId, task.Ingredients) = (Account.EquipmentInventory.All.First(static piece => piece.IsBounded).ServerId, new() { [Piece(1)] = 2 })));
        Step("a shop", () => Run<ShopBuyMerchandiseNetworkTask>(static task => (task.ShopUniqueId, task.GoodsUniqueId, task.PurchaseCount) = (1, 20001, 2)));
        Step("a craft", () =>
        {
            // Until it begins, only the workshop's screen knows of it.
            Run<CraftUpdateNodeQualityNetworkTask>(static task => (task.NodeType, task.ConsumedServerIdAndCount) = (CraftNodeTier.Base, new() { [Stack(103)] = 10 }));
            Run<CraftSelectNodeNetworkTask>(static task => task.CraftNodeIndex = 2);
            Run<CraftBeginProcessNetworkTask>();
        });
        Step("a craft done at once", () =>
        {
            Run<CraftCompleteProcessNetworkTask>();
            Run<CraftRewardNetworkTask>();
        });
        Step("a friend", () => Run<FriendAcceptNetworkTask>(static task => task.TargetId = Account.FriendInfoObject.GetFriendDBs(FriendTab.RequestReceived)![0].AccountId));
        Step("missions", () => Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All));
    }
}
