using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>Values of a tree of objects over time, and calls at fixed moments.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class AnimationClip : Asset, IRefersToAssets
{
    [JsonProperty]
    public override string Name { get; set; } = "";

    /// <summary>Seconds.</summary>
    [JsonProperty]
    public float Length { get; set; }

    [JsonProperty]
    public WrapMode Wrap { get; set; }

    [JsonProperty]
    public List<ClipTrack> Tracks { get; set; } = [];

    [JsonProperty]
    public List<ClipEvent> Events { get; set; } = [];

    IReadOnlyList<AssetReference> IRefersToAssets.References =>
    [
        .. from item in Events
           where item.Argument is string { Length: > 1 } text && text[0] == '@'
           select new AssetReference(item, typeof(object), [((string)item.Argument!)[1..]], asset => item.Argument = asset),
    ];

    public static AnimationClip Read(string text) => DataText.Read<AnimationClip>(text);

    public string Write() => DataText.Write(this);

    /// <summary>Adds a track; the number of curves follows from the property.</summary>
    public AnimationClip Add(string path, string property, params Curve[] curves)
    {
        Tracks.Add(new ClipTrack { Path = path, Property = property, Curves = curves });
        Length = Math.Max(Length, curves.Max(static curve => curve.End));
        return this;
    }
}

/// <summary>
/// One animated property. Of the object's place: "position", "angles" (degrees) and "scale" with three curves, "rotation" (a
/// quaternion) with four, "active" with one. Otherwise "Component.Member" with one curve a number: 1, 2, 3 or 4.
/// </summary>
public sealed class ClipTrack
{
    /// <summary>The names from the animated object down, joined by '/'; empty for the object itself.</summary>
    public string Path { get; set; } = "";

    public string Property { get; set; } = "";

    public Curve[] Curves
    {
        get;
        set
        {
            field = value;
            isRead = false;
        }
    } = [];

    /// <summary>All curves in one; null when they can't be.</summary>
    internal TrackCurve? Whole
    {
        get
        {
            if (!isRead)
            {
                isRead = true;
                whole = TrackCurve.Of(Curves);
            }
            return whole;
        }
    }

    private TrackCurve? whole;
    private bool isRead;
}

/// <summary>Calls a public operation by name on the components beside the player.</summary>
public sealed class ClipEvent
{
    public float Time { get; set; }

    public string Operation { get; set; } = "";

    /// <summary>A number, a text or, written as "@address", an asset.</summary>
    public object? Argument { get; set; }

    /// <summary>The clip that called last; an operation may take the whole event as its argument and ask for it.</summary>
    [JsonIgnore]
    public AnimationClip? Clip { get; internal set; }
}

internal static class Clips
{
    /// <summary>Where in a clip of that length a running time stands.</summary>
    public static float Wrap(float time, float length, WrapMode wrap)
    {
        if (length <= 0)
            return 0;
        switch (wrap)
        {
            case WrapMode.Loop:
                time %= length;
                return time < 0 ? time + length : time;
            case WrapMode.PingPong:
                time = MathF.Abs(time) % (length * 2);
                return time > length ? length * 2 - time : time;
            default:
                return Math.Clamp(time, 0, length);
        }
    }
}
