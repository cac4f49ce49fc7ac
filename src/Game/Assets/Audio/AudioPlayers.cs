using System.Collections;

namespace Zorv.Assets;

public enum AudioSourceStates { None, Delay, Playing, FadeOut }

/// <summary>What to play as an effect.</summary>
public sealed class AudioPlayInfo
{
    public string? AddressKey;

    /// <summary>A new sound of a group ends the group's last one on the same player.</summary>
    public int GroupId;

    /// <summary>Whether the sound outlives a change of the character's animation, before it begins and after.</summary>
    public bool IgnoreInterruptDelay, IgnoreInterruptPlay;
    public float Volume;
    public float Delay;
    public int Priority;
    public string? Path;
    public SoundClip? SoundClip;
}

/// <summary>What to play as a voice. A lower priority number is the more important line.</summary>
public sealed class VoicePlayInfo
{
    public uint VoiceHash;

    /// <summary>Of several characters that would say it at once, one does.</summary>
    public bool OnlyOne;
    public float Volume;
    public float Delay;
    public string? Path;
    public int Priority;
    public SoundClip? SoundClip;
}

/// <summary>One source of a player and the life of the sound on it.</summary>
public abstract class AudioSourceBase
{
    public AudioSourceStates State { get; set; }
    public float Delay { get; set; }
    public SoundSource? EngineSource { get; set; }
    public Behaviour RoutineRunner { get; set; } = null!;
    public Routine? ProgressRoutine { get; set; }

    public abstract bool CanUse { get; }

    /// <summary>A sound that the game holds for a pause goes on later.</summary>
    protected bool IsUnderWay => EngineSource != null && (EngineSource.IsPlaying || EngineSource.IsPaused);

    public virtual void StartProgress(float delay)
    {
        Delay = delay;
        ProgressRoutine = RoutineRunner.StartRoutine(CoProgress());
    }

    /// <summary>The polite end, for a newer sound's sake.</summary>
    public virtual void StopProgress()
    {
        if (State == AudioSourceStates.FadeOut || ProgressRoutine == null)
            return;
        RoutineRunner.StopRoutine(ProgressRoutine);
        ProgressRoutine = null;
        RoutineRunner.StartRoutine(CoStop());
    }

    public virtual void Reset()
    {
        State = AudioSourceStates.None;
        Delay = 0;
        var running = ProgressRoutine;
        ProgressRoutine = null;
        if (running is { IsDone: false })
            RoutineRunner.StopRoutine(running);
        if (EngineSource != null)
            EngineSource.Stop();
    }

    public abstract IEnumerator CoProgress();

    public virtual IEnumerator CoStop()
    {
        Reset();
        yield break;
    }
}

/// <summary>A component that plays sounds on as many sources as it takes at once.</summary>
public abstract class BasePlayer<T> : Behaviour where T : AudioSourceBase, new()
{
    protected bool isInitialized;

    public SceneObject? SourceObjectParent { get; private set; }

    /// <summary>Only grows.</summary>
    public List<T> SourceObjects { get; private set; } = [];

    public SoundSource? DefaultAudioSouce { get; private set; }

    public virtual int DefaultLoadCount => 1;

    public abstract SoundSource? LoadDefaultAudioSource();

    protected override void OnCreate() => Initialize();

    protected override void OnDestroy()
    {
        SourceObjects = [];
        SourceObjectParent = null;
        DefaultAudioSouce = null;
    }

    public virtual void Initialize()
    {
        if (isInitialized)
            return;
        SourceObjects = [];
        DefaultAudioSouce = LoadDefaultAudioSource();
        CreateSourceParent();
        AddDefaultSourceObjects();
        isInitialized = true;
    }

    public void CreateSourceParent()
    {
        var name = typeof(T).Name + "Parent";
        if (Transform.Find(name) is Transform known && known != null)
        {
            SourceObjectParent = known.SceneObject;
            foreach (var old in SourceObjectParent.GetComponentsInChildren<SoundSource>(includeInactive: true))
                Destroy(old);
            return;
        }
        SourceObjectParent = new SceneObject(name, Transform);
    }

    public void AddDefaultSourceObjects()
    {
        for (var i = 0; i < DefaultLoadCount; i++)
            AddSourceObject();
    }

    public virtual T AddSourceObject()
    {
        if (SourceObjectParent == null)
            CreateSourceParent();
        if (DefaultAudioSouce == null)
            DefaultAudioSouce = LoadDefaultAudioSource();
        var source = DefaultAudioSouce == null ? new SceneObject("Source", SourceObjectParent!.Transform).AddComponent<SoundSource>()
            : SceneObject.Instantiate(DefaultAudioSouce, SourceObjectParent!.Transform);
        source.PlayOnEnable = false;
        var made = new T { EngineSource = source, RoutineRunner = this };
        SourceObjects.Add(made);
        return made;
    }

    /// <summary>A free one; a sound in progress never loses its source.</summary>
    public virtual void GetSourceObject(Action<T>? callback) => callback?.Invoke(GetSourceObject());

    public T GetSourceObject() =>
        SourceObjects.Find(static made => made.State == AudioSourceStates.None && made.Delay <= 0 && made.EngineSource != null
            && !made.EngineSource.IsPlaying) ?? AddSourceObject();

    public virtual void AllStop() => StopImmediate();

    public void StopImmediate()
    {
        foreach (var made in SourceObjects)
            made.Reset();
    }

    public void StopProcess()
    {
        foreach (var made in SourceObjects)
            made.StopProgress();
    }
}
