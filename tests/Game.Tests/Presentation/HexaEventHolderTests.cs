/*
 * Checks that holders of hexa events start with a command of their own type and hand back a
 * condition that fits them.
 */
namespace Zorv.Game.Tests;

public sealed class HexaEventHolderTests
{
    [Fact]
    public void It_begins_with_its_own_kind_and_takes_no_other()
    {
        var hide = new HexaCommandTileHideVisual();
        Assert.Empty(Assert.IsType<HexaCommandTileHide>(hide.GetCommand()).TileLocations);
        // A spawn command doesn't fit here, and null is left, not the earlier command.
        hide.SetCommand(new HexaCommandTileSpawn());
        Assert.Null(hide.GetCommand());
        var turn = new HexaConditionTurnVisual();
        turn.SetCondition(new HexaConditionTurn { TurnNumber = 3 });
        Assert.Equal(3, Assert.IsType<HexaConditionTurn>(turn.GetCondition()).TurnNumber);
    }
}
