/*
 * Checks the records that stage play leaves behind: who counts as deployed in a save, what a
 * copied save shares, which fee a new save notes, and how plays are counted against an allowance.
 * Each test writes rows into in-memory tables, loads the data classes that read them, then calls
 * the code under test. Rows must therefore be in place before the matching Load. Echelons live in
 * the ZorvAccount singleton and outlast a test, so Dispose empties them along with the tables.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

/// <summary>
/// Classes of one xUnit collection don't run in parallel with each other, which matters because the
/// loaded tables and the account are static.
/// </summary>
[Collection("Static game data")]
public sealed class StageRecordTests : IDisposable
{
    /// <summary>
    /// Noon, so that eight hours earlier is exactly 04:00, the daily reset that the play count test
    /// probes.
    /// </summary>
    private static readonly DateTime Now = new(2024, 3, 11, 12, 0, 0);
    private readonly TablesInMemory tables = new();

    /// <summary>
    /// xUnit makes a new instance for each test and each row, so this runs between rows too and no
    /// echelon reaches the next one.
    /// </summary>
    public void Dispose()
    {
        ZorvAccount.Instance.EchelonInfo.Initialize();
        tables.Dispose();
    }

    /// <summary>
    /// Fills the main slots up to four with zeros, which stand for empty slots: 11 and 12 become
    /// 11, 12, 0, 0. More than four characters would ask for an array of negative length and throw.
    /// </summary>
    private static void Deploy(EchelonType type, long number, params long[] main)
    {
        var echelon = new EchelonDB(1) { EchelonType = type, EchelonNumber = number };
        echelon.TryResetMain([.. main, .. new long[4 - main.Length]]);
        ZorvAccount.Instance.EchelonInfo.Sync(echelon);
    }

    /// <summary>
    /// All rows meet the same account and the same save contents; the content type alone decides
    /// which echelon type is looked up. Adventure echelons 1 and 3 give 11, 12, 13, while the other
    /// two types have only an echelon 1, with 21 or 31.
    /// </summary>
    [Theory]
    [InlineData(ContentType.CampaignMainStage, new long[] { 11, 12, 13 })]
    [InlineData(ContentType.EventContentMainStage, new long[] { 21 })]
    [InlineData(ContentType.StoryStrategyStage, new long[] { 31 })]
    public void Each_content_deploys_its_own_echelons(ContentType type, long[] deployed)
    {
        tables.WithConstants().With("FixedEchelonSetting",
            new { FixedEchelonID = 8L, MainCharacterID = new[] { 105L, 0L }, SupportCharacterID = new[] { 0L }, MainLeaderSlot = 0 });
        tables.Load<ConstData>();
        tables.Load<CampaignData>();
        tables.Load<EventContentData>();
        tables.Load<ScenarioData>();
        tables.Load<FixedEchelonSettingData>();
        Deploy(EchelonType.Adventure, 1, 11, 12);
        Deploy(EchelonType.Adventure, 3, 13);
        Deploy(EchelonType.Adventure, 4, 14);
        Deploy(EchelonType.EventContent, 1, 21);
        Deploy(EchelonType.StoryStrategyStage, 1, 31);
        ZorvAccount.Instance.EchelonInfo.SetFixedEchelonObject(8);

        // The record type is chosen by content type, and all three must derive from
        // CampaignMainStageSaveDB for the cast to hold.
        var save = (CampaignMainStageSaveDB)Activator.CreateInstance(ContentSaveConverter.RecordOf(type)!)!;
        // The keys are echelon numbers. No echelon 7 exists in the account, so it has to add
        // nothing rather than fail.
        save.EchelonInfos = new() { [1] = new(), [3] = new(), [7] = new() };
        // Echelon 4 exists in the account with character 14, but it has been withdrawn, so 14 must
        // not count as deployed.
        save.WithdrawInfos[4] = [14];
        Assert.Equal(deployed, save.GetDeployedServerIdList());
        Assert.True(deployed.All(save.IsDeployedCharacter));
        Assert.False(save.IsDeployedCharacter(14));

        // Once echelon 1 is a fixed one, the player's own 11 and 12 no longer count, and only 13
        // from echelon 3 remains; in the other rows the list becomes empty. Fixed characters are
        // asked for by their negated id, hence -105 for character 105, and the list of server ids
        // leaves them out.
        save.EchelonInfos[1].IsFixedEchelon = true;
        Assert.Equal(deployed.Where(id => id == 13), save.GetDeployedServerIdList());
        Assert.True(save.IsDeployedCharacter(-105));
    }

    [Fact]
    public void A_copied_map_is_played_on_alone()
    {
        var save = new EventContentMainStageSaveDB { CurrentAppearedBuffGroupId = 7, TacticClearTimeMscSum = 5, BIEchelon = "x" };
        save.EchelonInfos[1] = new() { EntityId = 1, SkillCardHand = new() { SkillCardsInHand = [new() { SkillId = 9 }] } };
        var copy = (EventContentMainStageSaveDB)save.Clone();
        // Both changes go through objects nested in the copy. If Clone shared the echelon or its
        // hand of cards, they would show up in the first save.
        copy.EchelonInfos[1].EntityId = 2;
        copy.EchelonInfos[1].SkillCardHand!.SkillCardsInHand.Clear();
        Assert.Equal(1, save.EchelonInfos[1].EntityId);
        Assert.Single(save.EchelonInfos[1].SkillCardHand!.SkillCardsInHand);
        // Counters go along with the copy, but BIEchelon does not: it is null although the source
        // had "x".
        Assert.Equal((7, 5, null), (copy.CurrentAppearedBuffGroupId, copy.TacticClearTimeMscSum, copy.BIEchelon));
    }

    [Fact]
    public void A_save_of_a_stage_holds_what_was_paid()
    {
        // The stage rows name their cost by currency id, so the Currency rows 5 and 22 have to
        // exist for the fees to be resolved.
        tables.WithConstants().With("Currency", new { ID = 5L, CurrencyType = "ActionPoint" },
            new { ID = 22L, CurrencyType = "ChaserTotalTicket" })
            .With("CampaignChapter", new { Id = 1L, Order = 1L, NormalCampaignStageId = new[] { 11L } })
            .With("CampaignStage", new
            {
                Id = 11L,
                StageNumber = "1",
                ContentType = "CampaignSubStage",
                StageEnterCostType = "Currency",
                StageEnterCostId = 5L,
                StageEnterCostAmount = 10,
                CampaignStageRewardId = 1L
            })
            .With("CampaignStageReward", new { GroupId = 1L })
            .With("WeekDungeon", new
            {
                StageId = 301L,
                StageEnterCostType = new[] { "Currency" },
                StageEnterCostId = new[] { 22L },
                StageEnterCostAmount = new[] { 1L },
                WeekDungeonType = "Blood"
            })
            .With("SchoolDungeonStage",
                new
                {
                    StageId = 401L,
                    StageEnterCostType = new[] { "Currency" },
                    StageEnterCostId = new[] { 22L },
                    StageEnterCostAmount = new[] { 2L },
                    StageEnterCostMinimumAmount = new[] { 1L }
                });
        tables.Load<ConstData>();
        tables.Load<CurrencyData>();
        tables.Load<CampaignData>().DataPreprocessing();
        tables.Load<WeekDungeonData>();
        tables.Load<SchoolDungeonData>();

        AssertPaid(ContentSaveDBFactory.CreateCampaignSub(7, 11, 2, Now), ContentType.CampaignSubStage, 11, 2, 10);
        AssertPaid(ContentSaveDBFactory.CreateWeekDungeon(WeekDungeonType.Blood, 7, 301, 3, Now, "x"), ContentType.WeekDungeon, 301, 3, 1);
        // No echelon number is passed for a school dungeon, and the save holds 1. The fee is the
        // full amount of 2, not the minimum of 1.
        AssertPaid(ContentSaveDBFactory.CreateSchoolDungeon(7, 401, Now, "x"), ContentType.SchoolDungeon, 401, 1, 2);
        // A dungeon type of None gives no save even though stage 301 exists, just as an unknown
        // stage 999 gives none. A content type without stage data, such as Raid, throws instead.
        Assert.Null(ContentSaveDBFactory.CreateWeekDungeon(WeekDungeonType.None, 7, 301, 3, Now, null));
        Assert.Null(ContentSaveDBFactory.CreateSchoolDungeon(7, 999, Now, null));
        Assert.Throws<NotSupportedException>(() => ContentSaveDBService.GetContentStageDataInfo(ContentType.Raid, 1));
        // The event save leaves its stage id at 0, even when it is handed the info of stage 11.
        Assert.Equal(0, ContentSaveDBFactory.CreateEventMain(7, DataManager.Need<CampaignData>().GetStageInfo(11)!, Now,
            null).StageUniqueId);

        // Single also demands that exactly one fee is noted. Account 7 and the time Now are the
        // same for all callers, so they are fixed here.
        static void AssertPaid(ContentSaveDB? save, ContentType type, long stage, long echelon, long amount) =>
            Assert.Equal((type, 7, stage, echelon, Now, amount),
            (save!.ContentType, save.AccountServerId, save.StageUniqueId, save.LastEnterStageEchelonNumber, save.CreateTime,
                save.StageEntranceFee!.Single().Amount));
    }

    /// <summary>Three plays an allowance, of which two more can be bought a day.</summary>
    [Theory]
    [InlineData(2, 0, 2)]
    [InlineData(3, 0, 3)]
    [InlineData(3, 1, 0)]
    [InlineData(4, 1, 1)]
    [InlineData(6, 1, 3)]
    [InlineData(9, 5, 3)]
    public void Plays_of_a_hard_stage_count_by_allowance(long played, long bought, long shown)
    {
        // The expected number is the plays made less three for each allowance bought, with at most
        // two purchases counted. Four plays after one purchase show 4 - 3 = 1; nine plays with
        // five purchases show 9 - 2 * 3 = 3.
        tables.LoadConstants(new { HardStageCount = 3, HardAdventurePlayCountRecoverDailyNumber = 2 });
        var history = new CampaignStageHistoryDB
        {
            TodayPlayCount = played,
            TodayPurchasePlayCountHardStage = bought,
            LastPlay = Now.AddHours(-8)
        };
        Assert.Equal(shown, history.PlayCountAt(Now));
        // The last play was at 04:00 sharp and still belonged to today. One tick earlier it falls
        // before the reset, so today's count is 0 whatever was played or bought.
        history.LastPlay = history.LastPlay.AddTicks(-1);
        Assert.Equal(0, history.PlayCountAt(Now));
    }

    [Fact]
    public void A_conquest_remembers_its_tile_and_its_guest()
    {
        var guest = new ClanAssistUseInfo { EchelonSlotType = 1, EchelonSlotIndex = 1 };
        // The tile supplies both 60 and 61, while the guest's slot type and index are copied into
        // the save itself.
        var save = ContentSaveDBFactory.CreateConquest(7, 50, null, 801, StageDifficulty.Hard,
            new ConquestTile { TileUniqueId = 60, ConquestTilePresetId = 61 }, ConquestTileType.Battle, [new(CurrencyTypes.Gold, 5)], guest, null, 2,
            Now, null, true);
        Assert.Equal((50, 60, 61, true, 1, 1),
            (save.StageUniqueId, save.TileUniqueId, save.TilePresetId, save.UseManageEchelon, save.EchelonSlotType, save.EchelonSlotIndex));
    }
}
