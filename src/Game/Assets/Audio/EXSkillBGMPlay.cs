using System.Collections;

namespace Zorv.Assets;

/// <summary>Brings an EX skill's music along while its effect is shown.</summary>
public sealed class EXSkillBGMPlay : Behaviour
{
    private EXSkillBGMData? bgmData;

    /// <summary>Whether a battle runs.</summary>
    public static Func<bool> IsInBattle { get; set; } = static () => false;

    [Authored] public SoundClip? Clip { get; set; }
    public int Priority { get; set; } = 128;
    public bool PlayOnEnable { get; set; } = true;

    /// <summary>Otherwise only characters of the player's side bring their music.</summary>
    public bool PlayBothTeam { get; set; }
    public bool IgnoreTimeScale { get; set; } = true;

    protected override void OnEnable()
    {
        if (PlayOnEnable)
            StartRoutine(CoPlay());
    }

    protected override void OnDisable() => Stop();

    private IEnumerator CoPlay()
    {
        yield return null;
        if (Clip != null && IsInBattle() && (PlayBothTeam || SceneObject.GetComponentInParent<ISideEntity>()?.IsPlayerSide == true))
            bgmData = BGMPlayer.Instance.PlayEXSkillBGM(Clip, Priority, IgnoreTimeScale);
    }

    public void Stop()
    {
        if (bgmData != null && BGMPlayer.IsAlive)
            BGMPlayer.Instance.StopExSkillBGM(bgmData);
        bgmData = null;
    }
}
