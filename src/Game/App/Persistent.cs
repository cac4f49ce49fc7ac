using System.Collections;
using System.Globalization;

namespace Zorv.App;

/// The first object. It outlives every scene, and long-lived services hang below it.
public sealed class Persistent : MonoSingleton<Persistent>
{
    public static readonly string BuildVcsStreamName = "build_r57";
    public static readonly string BuildVcsRevisionNumber = "218202";

    protected override void OnCreate() => Scenes.Keep(SceneObject);

    protected override void OnStart() => StartRoutine(GameStart());

    public IEnumerator GameStart()
    {
        Time.TargetFrameRate = 60;
        ClientVersionSetting();
        yield return GameMain.Instance.InitApp();
        Scenes.Load("EmptyScene");
        GameMain.OpenBootScreens();
    }

    public static void ClientVersionSetting() =>
        GameMain.ClientBuild_Revision = long.TryParse(BuildVcsRevisionNumber, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var revision) ? revision : 0;
}
