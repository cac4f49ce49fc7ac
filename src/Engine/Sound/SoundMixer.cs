using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>Groups that sources play through, and snapshots of their levels. All levels are decibels; -80 is silence.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class SoundMixer : Asset
{
    public const float Silence = -80;

    private readonly Dictionary<string, float> parameters = [];
    private Dictionary<string, float> from = [], to = [];
    private float blendStart, blendLength;

    /// <summary>Where sources look for the group that they name.</summary>
    public static SoundMixer? Main { get; set; }

    [JsonProperty]
    public override string Name { get; set; } = "";

    [JsonProperty]
    public List<SoundGroup> Groups { get; private set; } = [];

    /// <summary>Levels of groups by snapshot; a group that a snapshot leaves out has its own level there.</summary>
    [JsonProperty]
    public Dictionary<string, Dictionary<string, float>> Snapshots { get; private set; } = [];

    /// <summary>The snapshot that was asked for last.</summary>
    public string Snapshot { get; private set; } = "";

    public static SoundMixer Read(string text)
    {
        var mixer = DataText.Read<SoundMixer>(text);
        foreach (var group in mixer.Groups)
        {
            group.Mixer = mixer;
            if (group.ParentName == "")
                continue;
            group.Parent = mixer.Groups.Find(other => other.Name == group.ParentName)
                ?? throw new FormatException($"{mixer.Name}: '{group.Name}' has no parent '{group.ParentName}'.");
            for (var at = group.Parent; at != null; at = at.Parent)
                if (at == group)
                    throw new FormatException($"{mixer.Name}: '{group.Name}' is its own parent.");
        }
        return mixer;
    }

    public string Write() => DataText.Write(this);

    public SoundGroup? FindGroup(string name) => Groups.Find(group => group.Name == name);

    /// <summary>Every group whose path contains the text.</summary>
    public List<SoundGroup> FindGroups(string part) => Groups.FindAll(group => group.Path.Contains(part, StringComparison.Ordinal));

    /// <summary>Adds to the level of the group that names this parameter. False when none does.</summary>
    public bool SetFloat(string parameter, float decibels)
    {
        if (!Knows(parameter))
            return false;
        if (parameters.TryGetValue(parameter, out var before) && before == decibels)
            return true;
        parameters[parameter] = decibels;
        Groups.ForEach(static group => group.GainFrame = -1);
        return true;
    }

    public bool GetFloat(string parameter, out float decibels)
    {
        decibels = parameters.GetValueOrDefault(parameter);
        return Knows(parameter);
    }

    /// <summary>Asked in each frame.</summary>
    private bool Knows(string parameter)
    {
        foreach (var group in Groups)
            if (group.Parameter == parameter)
                return true;
        return false;
    }

    /// <summary>Moves to a snapshot's levels over real seconds. False for an unknown one.</summary>
    public bool TransitionTo(string snapshot, float seconds)
    {
        if (!Snapshots.TryGetValue(snapshot, out var levels))
            return false;
        from = Groups.ToDictionary(static group => group.Name, LevelOf);
        to = levels;
        Snapshot = snapshot;
        blendStart = Time.UnscaledNow;
        blendLength = seconds;
        return true;
    }

    /// <summary>Of the group and all around it; worked out once a frame.</summary>
    internal float GainOf(SoundGroup group)
    {
        if (group.GainFrame == Time.FrameCount)
            return group.Gain;
        group.GainFrame = Time.FrameCount;
        var gain = ToGain(LevelOf(group)) * (group.Parameter != "" && parameters.TryGetValue(group.Parameter, out var own) ? ToGain(own)
            : 1);
        return group.Gain = gain * (group.Parent == null ? 1 : GainOf(group.Parent));
    }

    internal static float ToGain(float decibels) => decibels <= Silence ? 0 : MathF.Pow(10, decibels / 20);

    private float LevelOf(SoundGroup group)
    {
        var end = to.GetValueOrDefault(group.Name, group.Level);
        var gone = Time.UnscaledNow - blendStart;
        return gone >= blendLength || !from.TryGetValue(group.Name, out var start) ? end : start + (end - start) * (gone / blendLength);
    }
}

public sealed class SoundGroup
{
    internal float Gain;
    internal int GainFrame = -1;

    public string Name { get; set; } = "";

    [JsonProperty("parent")]
    public string ParentName { get; set; } = "";

    public float Level { get; set; }

    /// <summary>The name under which programs change the level.</summary>
    public string Parameter { get; set; } = "";

    [JsonIgnore]
    public SoundGroup? Parent { get; internal set; }

    [JsonIgnore]
    public SoundMixer Mixer { get; internal set; } = null!;

    [JsonIgnore]
    public string Path => Parent == null ? Name : $"{Parent.Path}/{Name}";
}
