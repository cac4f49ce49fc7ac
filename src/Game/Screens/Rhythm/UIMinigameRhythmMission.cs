using System.Collections;

namespace Zorv.Screens;

/// <summary>The goals of the stage of songs.</summary>
public sealed class UIMinigameRhythmMission : UIEventMission
{
    private SceneObject? bgPrefab;

    public override EventContentMissionObject EventMissionObject => ZorvAccount.Instance.EventContentMiniGameMission;

    protected override DialogCategory SpineChatDialogCategory => DialogCategory.UIEventMiniGameMission;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<MiniGameMissionRewardResponseMessage>(message => OnRewarded(message.MisisonId, message.ParcelResult));
        this.Hear<MiniGameMissionMultipleRewardResponseMessage>(message => OnRewarded(message.ParcelResult));
    }

    public override IEnumerator Co_Loading()
    {
        if (seasonInfo != null && bgPrefab == null && seasonInfo.MinigameMissionBgPrefabName != "")
        {
            var load = new Answer<Template?>(done => ResourceService.LoadAsync(seasonInfo.MinigameMissionBgPrefabName, done));
            yield return load;
            bgPrefab = load.Value?.Create(Transform);
            bgPrefab?.SetLayerOfTree(SceneObject.Layer);
        }
        yield return base.Co_Loading();
    }

    protected override bool TryGetSpineDialogOffsetExcel(out EventContentSpineDialogOffsetExcel excel) =>
        FindSpineDialogOffset(EventContentType.MiniGameRhythmMission, out excel);

    /// <summary>What never ends has no days to count.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        remainDateLabel.Transform.Parent?.SceneObject.SetActive(seasonInfo.CloseTime - ServerClock.Now < TimeSpan.FromDays(366));
    }

    public override void SampleLoading()
    {
        SetData(RhythmSample.Season);
        SampleEvent.FillMissions(seasonInfo.EventContentId, EventMissionObject, DataManager.Need<MiniGameData>().MissionInfos
            .Where(mission => mission.EventContentId == seasonInfo.EventContentId));
    }
}
