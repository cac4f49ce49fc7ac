/*
 * Sends the fought battle to be settled, then either hands the answer to ArenaTask to be watched
 * or books it at once and reopens the arena screen. Input and mission toasts are still held when
 * the call starts, so a way out gives them back, or leaves the toasts held for the watched fight.
 */
namespace Zorv.Network;

/// <summary>Settles a fight that the client has run.</summary>
public sealed class ArenaEnterBattlePart2NetworkTask : SessionTask<ArenaEnterBattlePart2Request, ArenaEnterBattlePart2Response>
{
    public ArenaEnterBattlePart2Request Req { get; set; } = new();

    protected override ArenaEnterBattlePart2Request BuildRequest() => Req;

    /// <summary>A fight that is watched brings its result behind the loading screen: rising coins would tell how it ends.</summary>
    protected override void Apply(ArenaEnterBattlePart2Response answer)
    {
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
        Account.ArenaObject.ResetLastHistoryRequestTime();
        var watches = ClientSaveDataRepository.Instance.Get<ClientOption>().ArenaBattleSkip == ToggleValue.Off;
        // When the fight can't begin, the code falls through to the unwatched way, so the result
        // is still booked.
        if (watches && BattleEntry.CanBegin(() => BattleSettingFactory.CreateArena(answer.ArenaBattleDB!)))
        {
            TaskManager.Instance.GetOrAddTask<ArenaTask>().StartBattle(answer);
            return;
        }
        Account.ArenaObject.Sync(answer);
        Account.EchelonInfo.SaveRecentBattleEchelon(EchelonType.ArenaAttack, 0);
        UIManager.Instance.Close(nameof(UIFormation));
        // Both callbacks let the toasts go; without the second, a refused screen would leave them
        // held.
        UIManager.Instance.OpenAsync<UIArena>(static screen => screen.Refresh(), static _ => HoldMissionToasts(false),
            refused: static () => HoldMissionToasts(false));
    }

    protected override void Release()
    {
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
        HoldMissionToasts(false);
    }
}
