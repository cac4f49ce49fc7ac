namespace Zorv.Network;

/// <summary>Settles a fight that the client has run.</summary>
public sealed class ArenaEnterBattlePart2NetworkTask : SessionTask<ArenaEnterBattlePart2Request, ArenaEnterBattlePart2Response>
{
    public ArenaEnterBattlePart2Request Req { get; set; } = new();

    protected override ArenaEnterBattlePart2Request BuildRequest() => Req;

    /// <summary>The result counts before anything of it is shown, so that none is lost where the fight can't be watched.</summary>
    protected override void Apply(ArenaEnterBattlePart2Response answer)
    {
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
        Account.ArenaObject.ResetLastHistoryRequestTime();
        Account.ArenaObject.Sync(answer);
        var watches = ClientSaveDataRepository.Instance.Get<ClientOption>().ArenaBattleSkip == ToggleValue.Off;
        if (watches && BattleEntry.CanBegin(() => BattleSettingFactory.CreateArena(answer.ArenaBattleDB!)))
        {
            TaskManager.Instance.GetOrAddTask<ArenaTask>().StartBattle(answer);
            return;
        }
        Account.EchelonInfo.SaveRecentBattleEchelon(EchelonType.ArenaAttack, 0);
        UIManager.Instance.Close(nameof(UIFormation));
        UIManager.Instance.OpenAsync<UIArena>(static screen => screen.Refresh(), static _ => HoldMissionToasts(false),
            refused: static () => HoldMissionToasts(false));
    }

    protected override void Release()
    {
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = true;
        HoldMissionToasts(false);
    }
}
