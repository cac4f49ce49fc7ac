using System.Collections;

namespace Zorv.Screens;

/// <summary>The place in which a lobby character stands: the common room, or the scene of one memory.</summary>
public sealed class UILobbyContainer : SpineChatDialogContainer
{
    private const string FirstFace = "01", SecondFace = "S2_01";

    /// <summary>The view behind her; she is drawn directly above it.</summary>
    [Bind(Optional = true)] public Picture? BGTexture;
    [Bind(Optional = true)] public SceneObject? SpineParent;
    [Bind(Optional = true)] public SpineCharacterBodyTouch? bodyTouch;

    /// <summary>The template from which it was made.</summary>
    public string ContainerPath { get; set; } = "";

    /// <summary>
    /// Fetches the place and all that is seen in it. What is made of it afterwards stands whole in its first picture: its view never comes
    /// before the student.
    /// </summary>
    public static IEnumerator CoFetch(LobbySpineLoadInfo info)
    {
        var place = new Answer<UILobbyContainer?>(done => ResourceService.LoadAsync(info.ContainerPath, done));
        List<IWaitable> parts = [];
        if (!info.Memory)
        {
            parts.Add(Fetch(RoomView.Address));
            if (DataManager.Get<CharacterData>() is CharacterData characters
                && characters.TryGetCharacterData(info.CharacterId, out var row))
                parts.Add(Fetch(row.SpineResourceName));
        }
        yield return place;
        if (place.Value is UILobbyContainer template && template != null)
        {
            parts.Add(Fetch(template.AssetReference));
            foreach (var picture in template.GetComponentsInChildren<Picture>(includeInactive: true))
                parts.Add(Fetch(picture.Address));
        }
        foreach (var part in parts)
            yield return part;
    }

    private static Answer<object?> Fetch(string address) => new(done => ResourceService.LoadAsync(address, done));

    /// <summary>Empty without a template.</summary>
    public static UILobbyContainer Create(UILobbyContainer? template, UIBase screen)
    {
        var made = template != null ? SceneObject.Instantiate(template, screen.Transform)
            : new SceneObject("Container", screen.Transform).AddComponent<UILobbyContainer>();
        made.SceneObject.SetActive(true);
        // The screen manager has given the screen its band of depths before the container came.
        var band = screen.GetComponent<Panel>() is Panel own ? own.Depth - own.Depth % 100 : 0;
        foreach (var panel in made.GetComponentsInChildren<Panel>(includeInactive: true))
            panel.Depth = band + panel.Depth % 100;
        return made;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        SceneObject.GetOrAddComponent<SafeAreaScaler>();
        SceneObject.GetOrAddComponent<UIPlaceExtender>();
    }

    public void Init(LobbySpineLoadInfo info, SpineCharacter? spineCharacter, bool isEnter)
    {
        ContainerPath = info.ContainerPath;
        if (SpineCharacter != null && SpineCharacter != spineCharacter)
        {
            SpineCharacter.SceneObject.SetActive(false);
            Destroy(SpineCharacter.SceneObject);
        }
        SpineCharacter = spineCharacter;
        CharacterId = info.CharacterId;
        DialogCategory = info.Memory ? DialogCategory.UILobbySpecial
            : info.SpineIndex == 1 ? DialogCategory.UILobby2 : DialogCategory.UILobby;
        if (bodyTouch != null)
            bodyTouch.SpineCharacter = spineCharacter;
        if (spineCharacter == null)
            return;
        if (!info.Memory && spineCharacter is PortraitSpineCharacter portrait)
        {
            portrait.ClipToPlayOnIdle = info.SpineIndex == 1 ? SecondFace : FirstFace;
            portrait.ReturnToIdle();
            // The student's face is right now: she needn't wait behind the view while her greeting is read already.
            if (BGTexture != null && portrait.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
                order.TargetWidget = BGTexture;
        }
        if (ChatDialog != null)
            ChatDialog.Init(DialogCategory, CharacterId, isEnter ? DialogCondition.Enter : DialogCondition.Idle, spineCharacter);
        ConnectSpineCharacterCallbacks();
    }

    public void ResetSpineLayer()
    {
        if (SpineCharacter != null)
            SetLayerRecursive(SpineCharacter.Transform);
    }

    /// <summary>The interface draws her between its widgets. What belongs to the picture's finish keeps its place.</summary>
    public static void SetLayerRecursive(Transform transform)
    {
        if (transform.SceneObject.Layer != Layer.PostProcessing)
            transform.SceneObject.Layer = Layer.UI;
        for (var i = 0; i < transform.ChildCount; i++)
            SetLayerRecursive(transform.GetChild(i));
    }
}
