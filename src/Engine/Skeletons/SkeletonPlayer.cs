namespace Zorv.Engine;

/// <summary>Shows a 2D skeleton: runs its tracks and keeps the triangles that a renderer draws.</summary>
public sealed class SkeletonPlayer : Behaviour
{
    private SkeletonData? data;
    private string clipName = "";

    [Authored]
    public SkeletonData? Data
    {
        get => data;
        set
        {
            if (ReferenceEquals(data, value))
                return;
            data = value;
            Skeleton = null;
            Tracks = null;
        }
    }

    /// <summary>The skin to begin with; empty is the default one.</summary>
    public string SkinName { get; set; } = "";

    public float Speed { get; set; } = 1;

    public bool IsUnscaled { get; set; }

    /// <summary>Whether `ClipName` plays on and on.</summary>
    public bool Loop { get; set; } = true;

    /// <summary>None until `Initialize`.</summary>
    public Skeleton? Skeleton { get; private set; }

    public SkeletonTracks? Tracks { get; private set; }

    public SkeletonMesh Mesh { get; } = new();

    /// <summary>Plays on track 0; empty clears it.</summary>
    [Authored]
    public string ClipName
    {
        get => clipName;
        set
        {
            clipName = value;
            if (Tracks == null)
                return;
            if (value == "")
                Tracks.Clear(0);
            else if (Tracks.Set(0, value, Loop) == null)
                Log.Warning($"The skeleton of '{Name}' has no clip '{value}'.");
        }
    }

    /// <summary>After each frame's posing and before the triangles are made: for handles, which turn bones by hand.</summary>
    public event Action<Skeleton>? Posed;

    /// <summary>Makes the skeleton from its data; again only when asked to.</summary>
    public bool Initialize(bool again = false)
    {
        if (data == null || Skeleton != null && !again)
            return Skeleton != null;
        Skeleton = new Skeleton(data);
        Tracks = new SkeletonTracks(data);
        if (SkinName != "" && !Skeleton.SetSkin(SkinName))
            Log.Warning($"The skeleton of '{Name}' has no skin '{SkinName}'.");
        if (clipName != "")
            ClipName = clipName;
        return true;
    }

    /// <summary>Moves on by so many seconds and rebuilds the triangles.</summary>
    public void Step(float seconds)
    {
        if (!Initialize())
            return;
        Tracks!.Update(seconds * Speed);
        Tracks.Apply(Skeleton!);
        Posed?.Invoke(Skeleton!);
        Skeleton!.UpdateWorld();
        Mesh.Build(Skeleton);
    }

    protected internal override void OnCreate()
    {
        Initialize();
        SceneObject.GetOrAddComponent<SkeletonRenderer>();
    }

    /// <summary>Hidden, time stands still: each short appearance would leave its last clip fading for ever.</summary>
    protected internal override void OnDisable() => Tracks?.EndFading();

    protected internal override void Animate() => Step(IsUnscaled ? Time.UnscaledDelta : Time.Delta);
}
