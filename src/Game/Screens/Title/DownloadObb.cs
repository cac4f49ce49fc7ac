namespace Zorv.Screens;

/// <summary>
/// Stands before the game where the application's data comes in a file of its own: without that file it asks to install anew.
/// </summary>
public sealed class DownloadObb : Behaviour
{
    private const string Expansion = ".obb", NextScene = "GameMain";

    public VideoPlayer VideoPlayer = null!;
    public Picture Reinstall = null!;

    protected override void OnCreate() => VideoPlayer.Ended += _ => OnLoopPointReached();

    protected override void OnStart() => VideoPlayer.Play();

    public void OnLoopPointReached()
    {
        VideoPlayer.SceneObject.SetActive(false);
        if (GameMain.StreamingAssetsPath.EndsWith(Expansion, StringComparison.Ordinal))
            Scenes.Load(NextScene);
        else
            Reinstall.SceneObject.SetActive(true);
    }
}
