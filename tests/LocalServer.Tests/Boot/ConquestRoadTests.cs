using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The battle for a tile. Its map comes with a later version; here the test stands in for it and for the server's half.</summary>
[Collection(World.Collection)]
public sealed class ConquestRoadTests : PlayerAtHome
{
    private const long Street = 815102, Event = 81503, Tile = 5;

    private sealed class Map : UIConquest
    {
        public override long ConquestEventContentId => Event;

        public override StageDifficulty CurrentStageDifficulty => StageDifficulty.Normal;

        public override bool IsMainStory => false;

        public override void Initialize(EventContentSeasonInfo season)
        {
        }

        public override void RefreshConquestUI()
        {
        }

        public override void DeleteConquestObjectVisual(long objectId)
        {
        }

        public override void RefreshConquestState(Action? finished) => finished?.Invoke();
    }

    [Fact]
    public void A_tile_is_fought_for_with_the_team_that_was_chosen_and_the_player_comes_home()
    {
        BattleSummary? told = null;
        game.On<ConquestConquerWithBattleStartRequest, ConquestConquerWithBattleStartResponse>(static (call, request) =>
        {
            call.Ledger.Pay([new ParcelInfo(CurrencyTypes.ActionPoint, 10)]);
            return new()
            {
                ConquestStageSaveDB = new()
                {
                    StageUniqueId = Street,
                    EventContentId = request.EventContentId,
                    TileUniqueId = request.TileUniqueId,
                    LastEnterStageEchelonNumber = request.EchelonNumber ?? 1
                },
            };
        });
        game.On<ConquestConquerWithBattleResultRequest, ConquestConquerWithBattleResultResponse>((_, request) =>
        {
            told = request.BattleSummary;
            return new()
            {
                ConquestTileDB = new()
                {
                    EventContentId = request.EventContentId,
                    TileUniqueId = request.TileUniqueId,
                    TileState = TileState.FullyConquested
                }
            };
        });
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call => StandReadyFor(call, EchelonType.Conquest));
        var map = new SceneObject(nameof(UIConquest)).AddComponent<Map>();
        ZorvAccount.Instance.ConquestContentObject.EnterConquestBattle(map, map, new ConquestTile { TileUniqueId = Tile, ConquestTilePresetId = 815011, Unit = new() { ConquestUnitId = Street } }, false);
        Await(Stands<UIFormation>);
        The<UIFormation>().Tap("ActionButton");
        Await(Stands<UIVictory>, 120);
        Assert.Equal(Street, told!.StageId);
        Assert.Equal(TileState.FullyConquested, ZorvAccount.Instance.ConquestContentObject.GetTileDB(Tile)!.TileState);
        Await(static () => The<UIVictory>().showResultButton.isColliderEnabled);
        The<UIVictory>().Tap("showResultButton");
        Await(static () => The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy);
        The<UIVictory>().Tap("confirmButton");
        Await(static () => UIManager.Instance.IsOpened<UILobby>() && !UIManager.Instance.IsOpened<UILoading>()
            && UIManager.CanInputLayer.CanInput, 60);
    }
}
