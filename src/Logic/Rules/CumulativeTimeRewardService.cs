namespace Zorv.Rules;

public static class CumulativeTimeRewardService
{
    /// <summary>The rewards for time played that run now.</summary>
    public static CumulativeTimeRewardInfo? FindActiveEvent(DateTime serverTime) =>
        DataManager.Get<CumulativeTimeRewardData>()?.AllInfo.FirstOrDefault(info =>
            TimeService.Between(serverTime, info.StartDate, info.EndDate));
}
