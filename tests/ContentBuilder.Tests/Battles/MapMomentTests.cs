/*
 * Plays a strategy map turn by turn, without any battle, and checks which objects lie on it in
 * each turn.
 */
using Zorv.Accounts;
using Zorv.Data;
using Zorv.Rules;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>Strategy maps that change while they are played.</summary>
[Collection("design tables")]
public class MapMomentTests
{
    /// <summary>A team that waits for it is carried up, to the chief.</summary>
    [Fact]
    public void The_wind_on_the_hill_turns_with_the_third_turn()
    {
        SampleBattle.LoadTables();
        var stage = DataManager.Need<CampaignData>().GetStageInfo(1017105)!;
        var save = CampaignService.CreateStrategySave(0, stage, DateTime.UnixEpoch, null)!;
        var start = save.StrategyObjects.Values.First(static thing => thing.IsStart);
        // The team is placed on the start tile by hand and gets no orders afterwards.
        save.EchelonInfos[1] = new HexaUnit
        {
            EntityId = 1,
            IsPlayer = true,
            Location = start.Location,
            BuffInfos = [],
            DyingInfos = [],
            HpInfos = new() { [1] = 10000 },
        };
        var winds = new Dictionary<int, string>();
        while (save.CurrentTurn < 4)
        {
            // Keeps the ids from 700 to 799, sorted so that their order on the map doesn't matter.
            // If a turn takes several passes, the last one overwrites the others.
            winds[save.CurrentTurn] = string.Join(' ', save.StrategyObjects.Values.Select(static thing => thing.Id).Where(static id => id / 100 == 7)
                .Order());
            CampaignService.AdvancePhase(stage, CampaignService.CloneHexaTileMapAndApplyTileStates(stage, save), save, out _);
        }
        Assert.Equal(("701 702", "701 702", "703 703 704"), (winds[1], winds[2], winds[3]));
    }
}
