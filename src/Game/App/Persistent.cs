using System.Collections;
using System.Globalization;

namespace Zorv.App;

/// <summary>The first object. It outlives every scene, and long-lived services hang below it.</summary>
public sealed class Persistent : MonoSingleton<Persistent>
{
    public const string EmptyScene = "EmptyScene";

    /// <summary>Seconds. A download takes longer, and needs no hurry.</summary>
    private const int LongestHurry = 5;

    public static readonly string BuildVcsStreamName = "build_r57";
    public static readonly string BuildVcsRevisionNumber = "218202";

    protected override void OnCreate()
    {
        Scenes.Keep(SceneObject);
        SceneLightingLoader.RegisterCallbacksToSceneManager();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SceneLightingLoader.UnregisterCallbacksFromSceneManager();
    }

    protected override void OnStart()
    {
        var folder = Folders.Persistent;
        _ = Task.Run(() => SafeFile.Sweep(folder));
        StartRoutine(GameStart());
    }

    public IEnumerator GameStart()
    {
        Time.TargetFrameRate = 60;
        GameLoop.Hurry(LongestHurry);
        ClientVersionSetting();
        yield return GameMain.Instance.InitApp();
        Scenes.Load(EmptyScene);
        OpenBootScreens();
    }

    /// <summary>The title's film, and over it the patch screen, which leads on from there.</summary>
    public static void OpenBootScreens(Action? filmOpened = null) => UIManager.Instance.OpenAsync<UITitleVideoPlay>(null, _ =>
    {
        filmOpened?.Invoke();
        UIManager.Instance.OpenAsync<UIPatchDownload>(static screen =>
        {
            screen!.Initialize(true, false, null);
            UIManager.CanInputLayer.ForceTouchOn();
            UIManager.Instance.Close<UILoading>();
        });
    });

    public static void ClientVersionSetting() =>
        GameMain.ClientBuild_Revision = long.TryParse(BuildVcsRevisionNumber, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture,
            out var revision) ? revision : 0;
}
