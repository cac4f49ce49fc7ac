/*
 * Turns the server's progress record into the two numbers that a mission shows, CurrentCount out
 * of CompleteCount, and asks for the reward. The constructor and each later Sync take the same
 * path: store the record, count its values by the mission's measure, and show a toast if one was
 * wanted and the count has moved. The stored record serves again at the claim, which needs its
 * ServerId.
 */
namespace Zorv.Accounts;

/// <summary>A mission whose reward was not claimed yet.</summary>
public sealed class MissionProgressContent : MissionContentBase
{
    private const float MillisecondsInASecond = 1000;

    /// <summary>
    /// Never null once constructed, because the constructor goes through Sync.
    /// </summary>
    private MissionProgressDB db = null!;

    public MissionProgressContent(MissionInfo info, MissionProgressDB progressDB) : base(info) => Sync(progressDB, false);

    public override void Sync(MissionProgressDB progressDB, bool showToast)
    {
        db = progressDB;
        // Set before Count and CheckToast, which both read it.
        Complete = progressDB.Complete;
        // Taken before Count overwrites it, to tell whether the number moved.
        var before = CurrentCount;
        Count(db.ProgressParameters ?? []);
        IsCountChanged = showToast && CurrentCount != before;
        if (IsCountChanged)
            CheckToast();
    }

    private void Count(Dictionary<long, long> values)
    {
        var measure = MissionMeasures.Of(CompleteConditionType);
        if (measure == MissionMeasure.None)
            return;
        var target = info.CompleteConditionCount;
        // A limit is met or not, so Within shows 0 of 1 or 1 of 1.
        CompleteCount = measure == MissionMeasure.Within ? 1 : target;
        // Min caps overshoot: values 3 and 4 under Sum with a target of 5 show 5. Within with a
        // limit of 120 and a first value of 95 yields 120, cut to 1; a value of 130 yields 0.
        CurrentCount = Math.Min(CompleteCount, measure switch
        {
            MissionMeasure.Done => Complete ? target : 0,
            MissionMeasure.Sum => values.Values.Sum(),
            MissionMeasure.Kinds => values.Count,
            MissionMeasure.KindsAtLevel => values.Values.Count(value => value >= Params.FirstOrDefault()),
            MissionMeasure.Within => values.Count > 0 && First(values) <= CompleteConditionCount ? CompleteConditionCount : 0,
            _ => values.Count == 0 && MissionMeasures.StartsAtOne(CompleteConditionType) ? 1 : First(values),
        });
    }

    /// <summary>The first that was received.</summary>
    private static long First(Dictionary<long, long> values) => values.Values.FirstOrDefault();

    private void CheckToast()
    {
        if (info.ToastDisplayType is MissionToastDisplayConditionType.Never
            || (info.ToastDisplayType == MissionToastDisplayConditionType.Complete && !Complete) || !CanShowToast)
            return;
        // The configured lifetime is in milliseconds: 2500 becomes 2.5 seconds.
        TaskManager.Instance.GetTask<ToastTask>()?.ShowMissionToast(Description, ToastImagePath ?? "",
            ConstData.CommonData.MissionToastLifeTime / MillisecondsInASecond, CurrentCount, CompleteCount);
    }

    public override void RequestMissionReward()
    {
        // Missions of mini games have their own reward task; the return keeps the general request
        // from going out as well.
        if (info is MiniGameMissionInfo ofGame)
        {
            NetworkTaskManager.Send(new MiniGameMissionRewardNetworkTask
            {
                MissionUniqueId = Id,
                ProgressServerId = db.ServerId,
                EventContentId = ofGame.EventContentId,
            });
            return;
        }
        NetworkTaskManager.Send(new MissionRewardNetworkTask
        {
            Request =
            {
                MissionUniqueId = Id,
                ProgressServerId = db.ServerId,
                EventContentId = (info as EventContentMissionInfo)?.EventContentId,
            },
        });
    }
}
