/*
 * Loads the whole set of tables with rows for the constants only, then checks that lookups answer
 * with zero, null, false or an empty string instead of throwing.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class GameTablesTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    [Fact]
    public void A_world_of_constants_alone_starts_and_answers()
    {
        tables.WithConstants();
        GameTables.LoadAll();
        // This pins the number of registered loaders, so adding or removing one means changing it
        // here too.
        Assert.Equal(66, GameTables.Loaders.Count);
        // The questions come after this clearing, so they also show that the loaded classes still
        // answer once it has run.
        DataManager.ClearFlatTableObject();

        var now = new DateTime(2024, 5, 1);
        Assert.Equal(0, DataManager.Need<AccountExpInfoData>().GetMaxLevel());
        Assert.Equal(0, DataManager.Need<CafeData>().MaxCafeRank);
        Assert.Null(DataManager.Need<CampaignData>().GetFirstStageInfo());
        Assert.Null(DataManager.Need<CampaignData>().GetNextMainNormalStageInfo(1));
        Assert.Equal((false, null), DataManager.Need<RaidData>().GetCurrentSeasonInfo(ContentType.Raid, now));
        Assert.Equal("", DataManager.Need<LoadingImageData>().GetRandomImagePath());
        Assert.Null(DataManager.Need<CraftData>().GetBaseNodeInfo());
        Assert.Equal(0, DataManager.Need<MissionData>().GetGuideMissionDays(1));
        Assert.Equal("", DataManager.Need<ClanChattingEmojiData>().GetEmojiPath(7));
    }
}
