using System.Collections;

namespace Zorv.Screens;

/// <summary>The way to the map of streets that an event is about. Behind its close only what the land has earned can still be fetched.</summary>
public class UIEventLobbyContentController_Conquest : UIEventLobbyContentController
{
    [Bind] public ZorvButton enterConquestButton = null!, collectButton = null!;
    [Bind] public SceneObject conquestReddot = null!;

    private long eventContentId;
    private bool isOver;

    private static bool HasEarned => ZorvAccount.Instance.ConquestContentObject.ConquestRewardEventLobbyReddot;

    protected override void OnCreate()
    {
        enterConquestButton.onClick.Add(() => new ConquestUIOpener(eventContentId).OpenUI());
        collectButton.onClick.Add(() =>
        {
            if (DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.Conquest, out var season)
                && ZorvAccount.Instance.EventContentInfo.CheckCloseTime(season))
                StartRoutine(CoCollect());
        });
    }

    public override void Initialize(long eventContentId)
    {
        this.eventContentId = eventContentId;
        ShowWay();
    }

    public override void SetActiveContent(bool active)
    {
        isOver = !active;
        ShowWay();
    }

    private void ShowWay()
    {
        conquestReddot.SetActive(HasEarned);
        enterConquestButton.SceneObject.SetActive(!isOver || !HasEarned);
        collectButton.SceneObject.SetActive(isOver && HasEarned);
    }

    /// <summary>One full gauge at a time, as on the map. The server tells whether there is another.</summary>
    private IEnumerator CoCollect()
    {
        yield return NetworkTaskManager.Send(new ConquestReceiveRewardsNetworkTask { EventContentId = eventContentId });
        yield return NetworkTaskManager.Send(new ConquestCheckNetworkTask { EventContentId = eventContentId });
        ShowWay();
    }
}
