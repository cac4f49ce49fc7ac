/*
 * Turns a stored scenario reference into an open screen: the first opener leads to a volume, the
 * second to a chapter. The volume opener keeps its id and looks the row up when OpenUI runs, while
 * the chapter opener resolves its row during construction and its OpenUI just passes on the stored
 * values. Both treat the Main type apart, with another screen or another screen name.
 */
namespace Zorv.Ui;

public sealed class ScenarioVolumeUIOpener : UIOpenerBase
{
    /// <summary>
    /// Leaves Type and ReplayType at their defaults, and OpenUI falls back on those when the id has
    /// no row.
    /// </summary>
    public ScenarioVolumeUIOpener(long scenarioModeId) : base(scenarioModeId) => ScenarioModeId = scenarioModeId;

    public ScenarioVolumeUIOpener(ScenarioModeTypes type, ScenarioModeReplayTypes replayType) : base(0) =>
        (Type, ReplayType) = (type, replayType);

    public long? ScenarioModeId { get; }
    public ScenarioModeTypes Type { get; }
    public ScenarioModeReplayTypes ReplayType { get; }

    public override void OpenUI()
    {
        // An opener built from a type has a null id and goes on to the branches below; one built
        // from an id gets there when the lookup fails.
        if (ScenarioModeId is long id && DataManager.Need<ScenarioModeData>().TryGetModeExcel(id, out var row))
        {
            if (row.ModeType == ScenarioModeTypes.Main)
            {
                // The main volume screen is opened without a callback, so the volume is put in the
                // account's history before the call.
                ZorvAccount.Instance.ScenarioHistory.LastSelectedVolumeId = row.VolumeId;
                UIManager.Instance.OpenAsync<UIScenarioMode_MainVolume>();
            }
            else
            {
                UIManager.Instance.OpenAsync<UIScenarioMode_Volume>(screen =>
                    screen.SetLastVolumeId(row.ModeType, ScenarioModeReplayTypes.None, row.VolumeId));
            }
        }
        else if (Type == ScenarioModeTypes.Main)
        {
            UIManager.Instance.OpenAsync<UIScenarioMode_MainVolume>();
        }
        else
        {
            UIManager.Instance.OpenAsync<UIScenarioMode_Volume>(screen =>
            {
                screen.Type = Type;
                screen.ReplayType = ReplayType;
            });
        }
    }
}

public sealed class ScenarioChapterUIOpener : UIOpenerBase
{
    public ScenarioChapterUIOpener(ScenarioModeExcel modeExcel, List<ParcelInfo>? totalRewards = null,
        List<ParcelInfo>? displaySequence = null, Action? cb = null)
        : this(modeExcel.IsEmpty ? 0 : modeExcel.ModeId, modeExcel, totalRewards, displaySequence, cb)
    {
    }

    public ScenarioChapterUIOpener(long scenarioModeId, List<ParcelInfo>? totalRewards = null, List<ParcelInfo>? displaySequence = null,
        Action? cb = null)
        : this(scenarioModeId, DataManager.Need<ScenarioModeData>().TryGetModeExcel(scenarioModeId, out var row) ? row : default,
            totalRewards, displaySequence, cb)
    {
    }

    /// <summary>
    /// Common end of the constructors that start from an id or a row. For an empty row Type,
    /// VolumeId and ChapterId keep their defaults; ReplayType keeps its default in either case.
    /// </summary>
    private ScenarioChapterUIOpener(long id, ScenarioModeExcel row, List<ParcelInfo>? totalRewards, List<ParcelInfo>? displaySequence,
        Action? cb) : base(id)
    {
        if (!row.IsEmpty)
        {
            Type = row.ModeType;
            VolumeId = row.VolumeId;
            ChapterId = row.ChapterId;
        }
        TotalRewards = totalRewards;
        DisplaySequence = displaySequence;
        Callback = cb;
    }

    public ScenarioChapterUIOpener(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId = 0)
        : base(0)
    {
        Type = type;
        ReplayType = replayType;
        VolumeId = volumeId;
        ChapterId = chapterId;
    }

    /// <summary>
    /// The event content id travels in VolumeId: with 812 the screen is given Type Replay, VolumeId
    /// 812 and ChapterId 0.
    /// </summary>
    public ScenarioChapterUIOpener(ScenarioModeReplayTypes replayType, long eventContentId)
        : this(ScenarioModeTypes.Replay, replayType, eventContentId)
    {
    }

    public ScenarioModeTypes Type { get; }
    public ScenarioModeReplayTypes ReplayType { get; }
    public long VolumeId { get; }
    public long ChapterId { get; }
    public List<ParcelInfo>? TotalRewards { get; }
    public List<ParcelInfo>? DisplaySequence { get; }
    public Action? Callback { get; }

    /// <summary>
    /// The place goes in through beforeLoading, the rewards through the opening callback. Callback
    /// runs after the reward sequence has been handed over, and also when there are no rewards.
    /// </summary>
    public override void OpenUI() =>
        UIManager.Instance.OpenAsync<UIScenarioMode_Chapter>(screen =>
        {
            if (TotalRewards is { Count: > 0 })
                screen.AddRewardSequence(TotalRewards, DisplaySequence);
            Callback?.Invoke();
        }, beforeLoading: screen => screen.SetData(Type, ReplayType, VolumeId, ChapterId),
            name: Type == ScenarioModeTypes.Main ? nameof(UIScenarioMode_MainChapter) : nameof(UIScenarioMode_Chapter));
}
