namespace Zorv.Presentation;

/// <summary>A drawn character that speaks, and that the player can touch while no screen keeps her busy.</summary>
public class SpineCharacter : SpineBase
{
    private const string TalkEvent = "Talk";

    /// <summary>Clips of the player's own name are made anew, so they never keep a track.</summary>
    private const string CallNameClip = "CALLNAME";

    private readonly HashSet<object> blockInteractionRequesters = [];
    private readonly List<Material> instMaterials = [];
    private bool awaken;

    /// <summary>Somebody touched her.</summary>
    public Action? BodyTouchCB { get; set; }

    /// <summary>The character's movement asks for a voice, by its name.</summary>
    public Action<string>? PlayVoiceCB { get; set; }

    public bool MuteVoice { get; set; }

    /// <summary>The character's own copies, so that one may be dimmed beside another.</summary>
    public IReadOnlyList<Material> InstMaterials
    {
        get
        {
            Awake();
            return instMaterials;
        }
    }

    public Material? InstMaterial => InstMaterials.FirstOrDefault();

    /// <summary>Also for callers that need her materials before she was ever shown.</summary>
    private void Awake()
    {
        if (awaken)
            return;
        awaken = true;
        if (SkeletonAnimation is not SkeletonPlayer player || !player.Initialize())
            return;
        var renderer = player.SceneObject.GetOrAddComponent<SkeletonRenderer>();
        renderer.Material = renderer.CurrentMaterial.Copy();
        instMaterials.Add(renderer.Material);
        player.Tracks!.Event += OnSkeletonEvent;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Awake();
    }

    private void OnSkeletonEvent(TrackEntry entry, SkeletonEvent item)
    {
        if (!MuteVoice && item.Name.StartsWith(TalkEvent, StringComparison.Ordinal))
            PlayVoiceCB?.Invoke(item.Text);
    }

    public override void PlayTalkAnimation(string clipName, bool fallback = true)
    {
        ReturnToIdle();
        PlaySpineAnimation(clipName, fallback);
    }

    /// <summary>On the highest track that nothing needs, above her face. The skeleton has a clip of that name.</summary>
    public void PlayLipsync(string clipName)
    {
        if (Tracks is not SkeletonTracks tracks)
            return;
        var track = Math.Max(2, tracks.Count);
        for (var i = tracks.Count - 1; i >= 2; i--)
        {
            if (ClipsWithRandomTiming.Any(clip => clip.Track == i)
                || !IsTrackEntryNullOrEmpty(tracks[i], true) && !tracks[i]!.Clip.Name.Contains(CallNameClip, StringComparison.Ordinal))
                continue;
            track = i;
            break;
        }
        // At the end her face has its own mouth again.
        if (tracks.Set(track, clipName, false) is TrackEntry entry)
            tracks.QueueEmpty(track, 0, entry.Clip.Duration);
    }

    /// <summary>The character's face, or else her movement.</summary>
    public string? GetCurrentMainClipName() => Tracks is not SkeletonTracks tracks ? null
        : tracks.Count == 0 ? SkeletonAnimation!.ClipName
        : (tracks[1] ?? tracks[0])?.Clip.Name;

    public void BodyTouch() => BodyTouchCB?.Invoke();

    /// <summary>The character answers touches again when the last requester has let go.</summary>
    public void BlockInteraction(object requester, bool block)
    {
        if (block)
            blockInteractionRequesters.Add(requester);
        else
            blockInteractionRequesters.Remove(requester);
    }

    public bool IsInteractive() => blockInteractionRequesters.Count == 0;
}
