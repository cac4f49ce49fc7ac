namespace Zorv.Presentation;

/// <summary>
/// A drawn character that moves: idle clips on her base tracks, faces and gestures over them, blinks at random moments.
/// </summary>
public partial class SpineBase : Behaviour
{
    private const int maxTrackEntryCount = 20;
    private const string DummyClipName = "Dummy";
    private const float AmbientFade = 0.5f;

    private readonly Dictionary<SpineClip, SpineClipState?> states = [];
    private SkeletonPlayer? skeletonAnimation;
    private SkeletonClip? dummyClip;
    private bool hasTables;

    /// <summary>What she can play.</summary>
    public SpineClipPool? ClipPool;

    /// <summary>A clip of the skeleton that plays where the pool has no idle.</summary>
    public string IdleName = "";

    public AmbientAudioEvent? ambientEvent;

    /// <summary>By track.</summary>
    protected Dictionary<int, SpineClip> IdleClipTable { get; } = [];

    /// <summary>By track, with what goes along with the idles.</summary>
    protected Dictionary<int, SpineClip> IdleClipIncludingSyncsTable { get; } = [];

    /// <summary>By name in lower case.</summary>
    protected Dictionary<string, SpineClip> SpineClipTable { get; } = [];

    public SkeletonPlayer? SkeletonAnimation =>
        skeletonAnimation != null ? skeletonAnimation : skeletonAnimation = GetComponentInChildren<SkeletonPlayer>(includeInactive: true);

    protected SkeletonTracks? Tracks => SkeletonAnimation is SkeletonPlayer player && player.Initialize() ? player.Tracks : null;

    /// <summary>Done once, as soon as she is active.</summary>
    public Action? OnetimeActionOnEnable { get; set; }

    /// <summary>Each time that she appears she begins anew.</summary>
    public bool ReInitializeOnEnable { get; set; }

    public bool ReInitializeOnEnableOnce { get; set; }

    public bool IsInitialized { get; private set; }

    public AudioPlayer AudioPlayer => SceneObject.GetOrAddComponent<AudioPlayer>();

    protected override void OnCreate()
    {
        if (SkeletonAnimation is SkeletonPlayer player && player.Initialize())
            player.ClipName = "";
    }

    protected override void OnEnable()
    {
        if (ambientEvent != null)
            AmbientAudioPlayer.Instance.Play(ambientEvent);
        if (IsInitialized && !ReInitializeOnEnable && !ReInitializeOnEnableOnce)
        {
            GoOn();
        }
        else
        {
            ReInitializeOnEnableOnce = false;
            interrupted.Clear();
            BuildTables();
            PlayBaseClips();
            IsInitialized = true;
        }
        var action = OnetimeActionOnEnable;
        OnetimeActionOnEnable = null;
        action?.Invoke();
    }

    protected override void OnDisable()
    {
        Interrupt();
        if (ambientEvent != null && AmbientAudioPlayer.IsAlive)
            AmbientAudioPlayer.Instance.Stop(AmbientFade);
    }

    /// <summary>The first clip of a name wins, as does the first idle of a track. What the skeleton doesn't have is left out.</summary>
    private void BuildTables()
    {
        hasTables = true;
        IdleClipTable.Clear();
        IdleClipIncludingSyncsTable.Clear();
        SpineClipTable.Clear();
        states.Clear();
        dummyClip = SkeletonAnimation?.Data?.FindClip(DummyClipName);
        foreach (var idle in ClipPool?.IdleClipPool ?? [])
        {
            if (StateOf(idle) == null)
                continue;
            if (!IdleClipTable.TryAdd(idle.Track, idle))
            {
                Log.Warning($"'{Name}' has two idle clips on track {idle.Track}; '{idle.ClipName}' is left out.");
                continue;
            }
            IdleClipIncludingSyncsTable[idle.Track] = idle;
            SpineClipTable.TryAdd(idle.ClipName.ToLowerInvariant(), idle);
            foreach (var sync in idle.SyncPlayClipObjects)
                IdleClipIncludingSyncsTable.TryAdd(sync.Track, sync);
        }
        foreach (var clip in ClipPool?.Clips ?? [])
            if (StateOf(clip) != null)
                SpineClipTable.TryAdd(clip.ClipName.ToLowerInvariant(), clip);
    }

    /// <summary>Null, and one warning, for a clip that her skeleton doesn't have.</summary>
    protected SpineClipState? StateOf(SpineClip? clip)
    {
        if (clip == null || SkeletonAnimation?.Data is not SkeletonData data)
            return null;
        if (states.TryGetValue(clip, out var state))
            return state;
        if (data.FindClip(clip.ClipName) is SkeletonClip found)
            state = new SpineClipState(clip, found, data.DefaultMix);
        else
            Log.Warning($"The skeleton of '{Name}' has no clip '{clip.ClipName}'.");
        return states[clip] = state;
    }

    private void PlayBaseClips()
    {
        if (IdleClipTable.Count > 0)
            foreach (var idle in IdleClipTable.Values)
                PlaySpineClip(idle);
        else
            PlayIdleName();
        PlaySpineClip(ClipPool?.StartClip);
    }

    private void PlayIdleName()
    {
        if (IdleName != "" && SkeletonAnimation is SkeletonPlayer player)
            player.ClipName = IdleName;
    }

    // Playing by name.

    /// <summary>Without such a clip in her pool, the skeleton's own of that name when `fallback` is on.</summary>
    public void PlaySpineAnimation(string clipName, bool fallback)
    {
        if (SkeletonAnimation is not SkeletonPlayer player || string.IsNullOrWhiteSpace(clipName))
            return;
        if (SpineClipTable.TryGetValue(clipName.ToLowerInvariant(), out var clip))
            PlaySpineClip(clip);
        else if (fallback)
            player.ClipName = clipName;
    }

    /// <summary>As `PlaySpineAnimation`, after what plays there now.</summary>
    public void EnqueueSpineAnimation(string clipName, bool fallback)
    {
        if (string.IsNullOrWhiteSpace(clipName))
            return;
        if (SpineClipTable.TryGetValue(clipName.ToLowerInvariant(), out var clip))
            EnqueueSpineClip(clip, 0);
        else if (fallback)
            Tracks?.Queue(0, clipName, false);
    }

    public virtual void PlayTalkAnimation(string clipName, bool fallback = true)
    {
    }

    /// <summary>Names are known in lower case only.</summary>
    public bool HasClip(string clipName)
    {
        if (!hasTables)
            BuildTables();
        return SpineClipTable.ContainsKey(clipName);
    }

    /// <summary>Names are known in lower case only.</summary>
    public bool TryGetDurationOfClip(string clipName, out float duration, out bool loop)
    {
        var state = SpineClipTable.TryGetValue(clipName, out var clip) ? StateOf(clip) : null;
        duration = state?.ClipDuration ?? 0;
        loop = state?.Settings.Loop ?? false;
        return state != null;
    }

    /// <summary>Now, or as soon as she is active.</summary>
    protected void RunOnEnableOnce(Action? action)
    {
        if (action == null)
            return;
        if (SceneObject.ActiveInHierarchy)
            action();
        else
            OnetimeActionOnEnable = action;
    }

    // Idle or not.

    /// <summary>Back to the idle clips; everything else fades out. A negative time takes the skeleton's own.</summary>
    public virtual void ReturnToIdle(float mixDuration = -1, bool keepIdleSyncClips = true)
    {
        if (Tracks is not SkeletonTracks tracks)
            return;
        if (IdleClipTable.Count == 0)
        {
            PlayIdleName();
            return;
        }
        var kept = new HashSet<int>();
        foreach (var (track, idle) in IdleClipTable)
        {
            kept.Add(track);
            if (tracks[track] is not TrackEntry entry || entry.Clip != StateOf(idle)?.Clip)
                PlaySpineClip(idle);
            else if (keepIdleSyncClips)
                kept.UnionWith(PlaySyncClipsIfNotPlaying(idle));
            else
                foreach (var sync in idle.SyncPlayClipObjects)
                    StopRandomTiming(sync);
        }
        for (var i = 0; i < tracks.Count; i++)
            if (!kept.Contains(i) && tracks[i] != null)
                tracks.SetEmpty(i, mixDuration < 0 ? tracks.DefaultMix : mixDuration);
    }

    /// <summary>
    /// Another expression's blinks may lie where the idle's belong: they end. Only what blinks at its own time already is left alone.
    /// </summary>
    private IEnumerable<int> PlaySyncClipsIfNotPlaying(SpineClip clip)
    {
        foreach (var sync in clip.SyncPlayClipObjects)
        {
            foreach (var other in ClipsWithRandomTiming.Where(other => other != sync && other.Track == sync.Track).ToArray())
                StopRandomTiming(other);
            if (Tracks![sync.Track] == null || sync.PlayMode != SpineClip.BehaviorType.MaskedRandomTiming || !IsRandomTimingRunning(sync))
                PlaySpineClip(sync);
        }
        return clip.SyncPlayClipObjects.Select(static sync => sync.Track);
    }

    /// <summary>Without any fading.</summary>
    public void SkipToIdleImmediately()
    {
        StopAllTracks(0);
        if (IdleClipTable.Count > 0)
            foreach (var idle in IdleClipTable.Values)
                EnqueueSpineClip(idle, 0);
        else
            PlayIdleName();
    }

    /// <summary>Whether a clip that goes along with an idle one counts as idle, too.</summary>
    public virtual bool IsIdle(bool idleSyncClipIsConsideredIdle)
    {
        if (Tracks is not SkeletonTracks tracks)
            return true;
        var idles = idleSyncClipIsConsideredIdle ? IdleClipIncludingSyncsTable : IdleClipTable;
        for (var i = 0; i < tracks.Count; i++)
            if (!IsTrackEntryNullOrEmpty(tracks[i], true)
                && !(idles.TryGetValue(i, out var idle) && StateOf(idle)?.Clip == tracks[i]!.Clip))
                return false;
        return true;
    }

    protected static bool IsTrackEntryNullOrEmpty(TrackEntry? entry, bool finishedIsEmpty) =>
        entry is not { IsEmpty: false } || finishedIsEmpty && entry is { Loop: false, IsComplete: true };

    protected SpineClip? GetIdleClipOfBaseTrack(int track) => IdleClipTable.GetValueOrDefault(track);

    protected bool IsBaseTrack(int track) => IdleClipTable.ContainsKey(track);
}
