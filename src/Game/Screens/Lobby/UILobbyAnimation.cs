using System.Collections;

namespace Zorv.Screens;

/// <summary>Sweeps over the lobby while the work screen comes up behind it.</summary>
public sealed class UILobbyAnimation : UIBase
{
    [Bind] public UILobbyAnimationElement defaultLobbyAnimation = null!;

    private readonly PseudoRandom pseudoRandom = new();
    private UILobbyAnimationElement? loaded;
    private string loadedPath = "";

    /// <summary>The work screen shows the one that belongs to the sweep. 0 for its usual one.</summary>
    private long workSpineId;

    /// <summary>Above every other screen.</summary>
    public override bool IgnoreSetPanelDepth => true;

    private UILobbyAnimationElement Target => loaded != null ? loaded : defaultLobbyAnimation;

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        var path = Pick();
        if (path != loadedPath)
        {
            if (loaded != null)
                Destroy(loaded.SceneObject);
            loaded = null;
            loadedPath = path;
            var load = new Answer<UILobbyAnimationElement?>(done => ResourceService.LoadAsync(path, done));
            yield return load;
            loaded = load.Value == null ? null : SceneObject.Instantiate(load.Value, Transform);
        }
        defaultLobbyAnimation.SceneObject.SetActive(loaded == null);
    }

    /// <summary>The stories that the player knows bring their own. Empty for the usual one.</summary>
    private string Pick()
    {
        workSpineId = 0;
        ScenarioResourceInfoExcel[] rows = [.. DataManager.Get<ScenarioResourceData>()?.GetAvailableExcels() ?? []];
        var total = rows.Sum(static row => row.Ratio);
        if (total < 1)
            return "";
        var left = pseudoRandom.Next(0, total);
        var picked = rows.First(row => (left -= row.Ratio) < 0);
        workSpineId = picked.Id;
        return picked.LobbyAniPath == "UI/UILobbyAnimation" ? "" : picked.LobbyAniPath;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.StartRoutine(CoPlay());
    }

    /// <summary>The sweep clears away whether the work screen has come or not.</summary>
    private IEnumerator CoPlay()
    {
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            // The screen is made while the sweep covers the lobby.
            var sweep = UIManager.Instance.StartRoutine(Target.CoPlay(Target.Open));
            yield return new Answer<UIWork?>(UIManager.Instance.GetAsync);
            yield return sweep;
            // The work screen chooses its scene while it loads.
            yield return UIManager.Instance.Open<UIWork>(beforeLoading: work => work.TargetSpineId = workSpineId);
        }
        yield return Target.CoPlay(Target.Close);
        UIManager.Instance.Close(this);
    }
}

/// <summary>One way to sweep: over the window, and off it again.</summary>
public sealed class UILobbyAnimationElement : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? Open;
    [Bind(Optional = true)] public ClipPlayer? Close;

    public IEnumerator CoPlay(ClipPlayer? half)
    {
        if (half is not { Clip: AnimationClip clip } player)
            yield break;
        player.Play();
        yield return new WaitRealSeconds(clip.Length);
    }
}
