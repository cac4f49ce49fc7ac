namespace Zorv.Screens;

/// <summary>The way to the map of streets that an event is about.</summary>
public class UIEventLobbyContentController_Conquest : UIEventLobbyContentController
{
    [Bind] public ZorvButton enterConquestButton = null!;
    [Bind] public SceneObject conquestReddot = null!;

    private long eventContentId;

    protected override void OnCreate() => enterConquestButton.onClick.Add(() => new ConquestUIOpener(eventContentId).OpenUI());

    public override void Initialize(long eventContentId)
    {
        this.eventContentId = eventContentId;
        conquestReddot.SetActive(ZorvAccount.Instance.ConquestContentObject.ConquestRewardEventLobbyReddot);
    }
}
