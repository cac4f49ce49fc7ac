using System.Collections;

namespace Zorv.Assets;

/// <summary>Only the player's own side speaks, and brings its music.</summary>
public interface ISideEntity
{
    public bool IsPlayerSide { get; }
}

/// <summary>What the sounds of a battle ask of the figure that makes them. The figure's component answers.</summary>
public interface IAudioEntity : ISideEntity
{
    /// <summary>Changes with every state that the figure's animation enters.</summary>
    public int AnimatorState { get; }

    public bool IsUsingExSkill { get; }

    public bool IsLivingStudent { get; }

    public long CharacterId { get; }

    /// <summary>The controller's name, and a second one for a character with two forms.</summary>
    public IReadOnlyList<string> ControllerNames { get; }
}

/// <summary>One effect on one source: its delay, its sound, and its end when the figure moves on.</summary>
public sealed class AudioSourceObject : AudioSourceBase
{
    public IAudioEntity? EntityVisual { get; set; }

    public AudioPlayInfo? AudioPlayInfo { get; set; }

    public int LastAnimatorState { get; private set; }

    public override bool CanUse => State == AudioSourceStates.None;

    public bool IsInterrupt(bool delay) =>
        EntityVisual != null && AudioPlayInfo is AudioPlayInfo info && !(delay ? info.IgnoreInterruptDelay : info.IgnoreInterruptPlay);

    private bool HasMovedOn => EntityVisual is IAudioEntity entity && (entity.AnimatorState != LastAnimatorState || entity.IsUsingExSkill);

    public override void Reset()
    {
        base.Reset();
        AudioPlayInfo = null;
        LastAnimatorState = 0;
    }

    public override IEnumerator CoProgress()
    {
        State = AudioSourceStates.Delay;
        LastAnimatorState = EntityVisual?.AnimatorState ?? 0;
        var (endsInDelay, endsInPlay) = (Delay > 0 && IsInterrupt(true), IsInterrupt(false));
        for (; Delay > 0; Delay -= Time.Delta)
        {
            if (endsInDelay && HasMovedOn)
            {
                Reset();
                yield break;
            }
            yield return null;
        }
        if (EngineSource == null || !EngineSource.SceneObject.ActiveInHierarchy)
        {
            Reset();
            yield break;
        }
        EngineSource.Priority = AudioPlayInfo?.Priority ?? 128;
        EngineSource.Volume = AudioPlayInfo?.Volume ?? EngineSource.Volume;
        EngineSource.Pitch = AudioPlayer.Pitch();
        EngineSource.Stop();
        EngineSource.Play();
        State = AudioSourceStates.Playing;
        do
            yield return null;
        while (IsUnderWay && !(endsInPlay && HasMovedOn));
        Reset();
    }
}

/// <summary>Plays effects on a character, an effect or a screen's object.</summary>
public sealed class AudioPlayer : BasePlayer<AudioSourceObject>
{
    private IAudioEntity? entity;
    private AudioUIController? audioUIController;

    /// <summary>As the game's speed wants it.</summary>
    public static Func<float> Pitch { get; set; } = static () => 1;

    public bool PlayOnEnable { get; set; }

    public List<AudioSourceData> AudioSourceDatas { get; set; } = [];

    public override SoundSource? LoadDefaultAudioSource() => SoundManager.Instance.DefaultSFXSource;

    protected override void OnCreate()
    {
        audioUIController = GetComponent<AudioUIController>();
        base.OnCreate();
    }

    public override void Initialize()
    {
        entity = GetComponent<IAudioEntity>();
        base.Initialize();
    }

    public override AudioSourceObject AddSourceObject()
    {
        var made = base.AddSourceObject();
        made.EntityVisual = entity;
        return made;
    }

    protected override void OnEnable()
    {
        AllStop();
        if (!PlayOnEnable || audioUIController is { IsPlayed: true })
            return;
        foreach (var data in AudioSourceDatas)
            PlayByAudioData(data);
    }

    public void PlayByAudioData(AudioSourceData data)
    {
        if (!data.ValidateAudioClips())
            return;
        StopGroup(data.GroupId);
        var made = GetSourceObject();
        made.AudioPlayInfo = AudioService.ConvertToAudioPlayInfo(data);
        data.SetAudioSources(made.EngineSource!);
        made.StartProgress(data.Delay);
    }

    public void PlayByAudioPlayInfo(AudioPlayInfo info)
    {
        StopGroup(info.GroupId);
        var made = GetSourceObject();
        made.EngineSource!.Clip = info.SoundClip;
        made.EngineSource.Volume = info.Volume;
        made.AudioPlayInfo = info;
        made.StartProgress(info.Delay);
    }

    private void StopGroup(int groupId)
    {
        if (FindSourceObjectOnProgress(groupId, out var obj))
            obj!.StopProgress();
    }

    public bool FindSourceObjectOnProgress(int groupId, out AudioSourceObject? obj) =>
        (obj = SourceObjects.Find(made => made.AudioPlayInfo?.GroupId == groupId
            && made.State is AudioSourceStates.Delay or AudioSourceStates.Playing)) != null;

    /// <summary>For clips: the event's argument is an `AnimationAudioEvent`. A clip that is being left no longer speaks.</summary>
    public void PlayAudio(ClipEvent ev)
    {
        if (ev.Argument is AnimationAudioEvent { AudioData: AudioSourceData data }
            && !AnimatorService.IsPrevBlendAnimationEvent(GetComponent<Animator>(), ev))
            PlayByAudioData(data);
    }

    public void StopAudio(ClipEvent ev)
    {
        if (ev.Argument is AnimationAudioEvent { AudioData: AudioSourceData data })
            StopGroup(data.GroupId);
    }
}

/// <summary>Keeps a screen's sounds from starting anew while the screen stays open. It stands after the player on their object.</summary>
public sealed class AudioUIController : Behaviour
{
    private UIBase? uiBase;

    public bool IsPlayed { get; private set; }

    protected override void OnCreate()
    {
        uiBase = SceneObject.GetComponentInParent<UIBase>();
        this.Hear<UICloseMessage>(closed => IsPlayed &= !ReferenceEquals(closed.UIBase, uiBase), evenHidden: true);
    }

    protected override void OnEnable() => IsPlayed |= uiBase != null && UIManager.Instance.IsOpened(uiBase.Name);
}
