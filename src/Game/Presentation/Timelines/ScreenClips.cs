namespace Zorv.Presentation;

public sealed class TimelineOpenUIController : TimelineClip
{
    public string UIName { get; set; } = "";

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        new StartAction(() => UIManager.Instance.OpenAsync(UIName));
}

/// <summary>Hides the lobby's icons while a memorial scene plays, and gives them back at its end.</summary>
public sealed class TimeLineUILobbyController : TimelineClip
{
    public bool IsShowLobbyIcons { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) => new StartAction(Show);

    private void Show()
    {
        var screens = UIManager.Instance;
        if (screens.Get<UILobby>() is UILobby lobby && lobby != null && (screens.UIStack.Count == 0 || screens.IsTop(lobby))
            && lobby.SceneObject.ActiveInHierarchy)
            lobby.SceneObject.Call("SetActiveLobbyIcons", IsShowLobbyIcons);
        if (!IsShowLobbyIcons || !screens.IsOpened<UINewMemoryLobby>())
            return;
        var won = screens.Get<UINewMemoryLobby>()!.SceneObject;
        won.Call("PlayVoice");
        won.Call("PlayUIDIrecting");
    }
}

/// <summary>Marks where in a scene the actions of its skill stand. Authors read it; nothing plays.</summary>
public sealed class TLSkillActionTrack : TimelineTrack;

public sealed class SkillActionPlayableAsset : TimelineClip
{
    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) => null;
}
