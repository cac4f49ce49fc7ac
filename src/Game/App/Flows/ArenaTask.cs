namespace Zorv.App;

/// <summary>Shows an arena fight that is decided already. Its result is the account's before the first shot, but not seen yet.</summary>
public sealed class ArenaTask : ITask
{
    public void Initialize()
    {
    }

    public void Release()
    {
    }

    public void StartBattle(ArenaEnterBattlePart2Response response) => BattleEntry.Start(() =>
    {
        ZorvAccount.Instance.ArenaObject.Sync(response);
        return BattleSettingFactory.CreateArena(response.ArenaBattleDB!);
    }, nameof(UIFormation));
}
