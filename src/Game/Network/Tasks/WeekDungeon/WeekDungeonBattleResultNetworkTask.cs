namespace Zorv.Network;

public sealed class WeekDungeonBattleResultResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards,
    List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

public sealed class WeekDungeonBattleResultNetworkTask : SessionTask<WeekDungeonBattleResultRequest, WeekDungeonBattleResultResponse>
{
    private List<ParcelInfo>? rewards;

    public BattleSummary? BattleSummary { get; set; }

    protected override WeekDungeonBattleResultRequest BuildRequest() =>
        new() { StageUniqueId = BattleSummary!.StageId, Summary = BattleSummary };

    protected override void Apply(WeekDungeonBattleResultResponse answer)
    {
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().SyncHistory(answer.WeekDungeonStageHistoryDB);
        SyncParcels(answer, answer.ParcelResultDB);
        Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, WeekDungeonBattleResultResponse? answer) =>
        new WeekDungeonBattleResultResponseMessage(error, rewards, UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
