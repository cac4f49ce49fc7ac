/*
 * Checks stage scripts from file to behaviour. JSON text is read into events with conditions and
 * commands, and a class outside the permitted ones must be refused. StageChecks is then run on a
 * small grid built in the test to see that unreachable places are reported. The last two tests
 * cover the gauge settings: which band a value falls into, and when a threshold fires.
 */
using Newtonsoft.Json;
using static Zorv.Battles.GroundCommandActivateConfrontationGauge;

namespace Zorv.Game.Tests.Battles;

public class StageScriptTests
{
    [Fact]
    public void A_stage_file_names_its_conditions_and_commands()
    {
        // The text mixes type names with and without a namespace and has a member the class does
        // not know; all of this must load without an error.
        var stage = JsonService.DeserializeClass<StageSaveData>("""
            {
              "Version": "1",
              "Unknown": 3,
              "Global": { "Events": [ {
                "EventName": "lost",
                "Operator": 1,
                "Conditions": [
                  { "$type": "Zorv.Logic.Battles.GroundConditionCharactersDead, Tessaline", "ConditionID": "a" },
                  { "$type": "GroundConditionWaitForSeconds, Tessaline" } ],
                "Commands": [
                  { "$type": "Zorv.Logic.Battles.GroundCommandWaitSeconds, Tessaline", "Milliseconds": 500 },
                  { "$type": "Zorv.Logic.Battles.GroundCommandEndBattle, Tessaline", "CommandID": "b" } ] } ] }
            }
            """)!;
        var lost = Assert.Single(stage.Global!.Events!);
        Assert.Equal(GroundEvent.OperatorType.OR, lost.Operator);
        Assert.Equal("a", lost.Conditions[0].ConditionID);
        Assert.Equal(500, Assert.IsType<GroundCommandWaitSeconds>(lost.Commands[0]).Milliseconds);
        // The text gives no end type for this command, so Clear is the default.
        Assert.Equal(BattleEndType.Clear, Assert.IsType<GroundCommandEndBattle>(lost.Commands[1]).BattleEndType);
    }

    /// <summary>
    /// The refusal has to be an exception from the JSON library or one derived from it; a null
    /// command in the list would not pass.
    /// </summary>
    [Fact]
    public void A_stage_file_cannot_name_any_other_class() =>
        Assert.ThrowsAny<JsonException>(() => JsonService.DeserializeClass<StageSaveData>(
            """{"Global":{"Events":[{"Commands":[{"$type":"System.IO.FileInfo, mscorlib"}]}]}}"""));

    /// <summary>Ten columns and rows, a metre apart; a wall without a gap stands in row 5.</summary>
    [Theory]
    [InlineData(1, 4, 2, 3, null)]
    [InlineData(1, 8, 2, 3, "no way leads the team from section 0 to section 1")]
    [InlineData(1, 5, 2, 3, "the team in section 1 would stand at (1, 5)")]
    [InlineData(1, 4, 2, 12, "Visor of section 1 would stand at (2, 12)")]
    public void Places_out_of_reach_are_named(float goalX, float goalY, float enemyX, float enemyY, string? expected)
    {
        // Index i becomes column i % 10 and row i / 10, so nodes 50 to 59 form the wall. The team
        // starts at (1, 1): a goal at (1, 4) is on its side, (1, 8) is beyond the wall, (1, 5) is
        // on it, and row 12 lies outside the grid.
        var nodes = Enumerable.Range(0, 100).Select(i => new GroundNode(i % 10, i / 10, new Vec3(i % 10, 0, i / 10),
            i / 10 == 5 ? GroundNodeType.NotWalkAble : GroundNodeType.WalkAble, false, i)).ToArray();
        var enemy = new SpawnPoint(EntityId.Invalid)
        {
            Position = new Vec2(enemyX, enemyY),
            SpawnData = new SpawnData { SpawnTemplateId = "Visor" }
        };
        var stage = new StageSaveData
        {
            Formations = [new() { Position = new Vec2(1, 1) }, new() { SectionIndex = 1, Position = new Vec2(goalX, goalY) }],
            Sections = [new() { SectionID = 1, EnemySpawnPointGroupList = [new() { SpawnPoints = [enemy] }] }],
        };
        var mistakes = StageChecks.Find(stage, new GroundGrid("1", nodes, 10, 10, 1, 0, 0));
        if (expected is null)
            Assert.Empty(mistakes);
        else
            Assert.StartsWith(expected, Assert.Single(mistakes));
    }

    /// <summary>
    /// Exactly on the edge at 100 the flag decides: true gives band 1, false gives band 0. Away
    /// from the edges the value alone is enough, as 99 and 250 show.
    /// </summary>
    [Theory]
    [InlineData(0, false, 0)]
    [InlineData(99, true, 0)]
    [InlineData(100, true, 1)]
    [InlineData(100, false, 0)]
    [InlineData(250, true, 2)]
    public void On_an_edge_the_gauge_is_in_the_band_it_came_from(long gauge, bool rising, int band)
    {
        var setting = new DivideGaugeMagnificationSetting
        {
            MagnificationList =
            [
                new() { GaugeBottom = 0, MagnificationValue = 10000 },
                new() { GaugeBottom = 100, MagnificationValue = 5000 },
                new() { GaugeBottom = 200, MagnificationValue = 20000 },
            ],
        };
        Assert.Equal(band, setting.GetCurrentMagnification(gauge, rising).Index);
    }

    [Fact]
    public void A_threshold_fires_each_time_it_is_passed()
    {
        var setting = new ApplySkillSetting
        {
            GaugeBarRate = 5000,
            Operator = ApplySkillSetting.ComparisonOperator.LessOrEqual,
            IsResetCondition = true
        };
        // CheckCondition remembers its last state, so the order of the values matters. Half of 100
        // is 50: the gauge fires at 50, stays silent at 40, is reset by 51 and fires again at 50.
        Assert.Equal([false, true, false, false, true],
            new long[] { 60, 50, 40, 51, 50 }.Select(gauge => setting.CheckCondition(gauge, 100)));
    }
}
