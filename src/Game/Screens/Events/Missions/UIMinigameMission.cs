/*
 * Turns the event mission screen into one for an event's minigame by giving it the minigame
 * mission object, dialog category and reward messages. Loading first adds the season's own
 * background, then runs the loading of the base screen. A derived screen supplies Place, under
 * which the student's offset is found.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The goals of an event's game, on a ground of its own.</summary>
public abstract class UIMinigameMission : UIEventMission
{
    private SceneObject? bgPrefab;

    public override EventContentMissionObject EventMissionObject => ZorvAccount.Instance.EventContentMiniGameMission;

    protected override DialogCategory SpineChatDialogCategory => DialogCategory.UIEventMiniGameMission;

    /// <summary>Where the student stands is told under this.</summary>
    protected abstract EventContentType Place { get; }

    protected override void OnCreate()
    {
        base.OnCreate();
        // These add to the messages the base screen hears and end in the same OnRewarded methods.
        this.Hear<MiniGameMissionRewardResponseMessage>(message => OnRewarded(message.MisisonId, message.ParcelResult));
        this.Hear<MiniGameMissionMultipleRewardResponseMessage>(message => OnRewarded(message.ParcelResult));
    }

    public override IEnumerator Co_Loading()
    {
        // The background is kept once made, so loading again does not stack a second one. If the
        // load gave nothing, the next loading tries again.
        if (seasonInfo != null && bgPrefab == null && seasonInfo.MinigameMissionBgPrefabName != "")
        {
            var load = new Answer<Template?>(done => ResourceService.LoadAsync(seasonInfo.MinigameMissionBgPrefabName, done));
            yield return load;
            bgPrefab = load.Value?.Create(Transform);
            // The new objects take the layer of the screen they are placed under.
            bgPrefab?.SetLayerOfTree(SceneObject.Layer);
        }
        yield return base.Co_Loading();
    }

    protected override bool TryGetSpineDialogOffsetExcel(out EventContentSpineDialogOffsetExcel excel) =>
        FindSpineDialogOffset(Place, out excel);

    /// <summary>For pictures.</summary>
    protected void Sample(EventContentSeasonInfo season)
    {
        SetData(season);
        // Fills the minigame mission object, not the ordinary one, with just this event's
        // missions.
        SampleEvent.FillMissions(season.EventContentId, EventMissionObject, DataManager.Need<MiniGameData>().MissionInfos
            .Where(mission => mission.EventContentId == season.EventContentId));
    }
}
