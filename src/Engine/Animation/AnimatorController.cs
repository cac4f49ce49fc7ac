using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>States that play clips, and how they follow each other.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class AnimatorController : Asset
{
    public const string LayerName = "Base Layer";

    [JsonProperty]
    public override string Name { get; set; } = "";

    /// <summary>The first is the one that an animator starts in.</summary>
    [JsonProperty]
    public List<ControllerState> States { get; set; } = [];

    /// <summary>Transitions that any state may take.</summary>
    [JsonProperty]
    public List<AnimatorTransition> FromAny { get; set; } = [];

    /// <summary>Parameters and their first values; switches and triggers are 0 or 1.</summary>
    [JsonProperty]
    public Dictionary<string, float> Parameters { get; set; } = [];

    /// <summary>The controller whose clips this one replaces.</summary>
    public AnimatorController? Base { get; private init; }

    public static AnimatorController Read(string text) => DataText.Read<AnimatorController>(text);

    public string Write() => DataText.Write(this);

    /// <summary>The same states with other clips, by the names of the clips they replace.</summary>
    public AnimatorController Override(IReadOnlyDictionary<string, AnimationClip> clips, string name = "") => new()
    {
        Name = name == "" ? Name : name,
        Base = Base ?? this,
        FromAny = FromAny,
        Parameters = Parameters,
        States = States.ConvertAll(state => state.With(clips.GetValueOrDefault(state.ClipName))),
    };

    /// <summary>By name, or by a path such as "Base Layer.Idle".</summary>
    public ControllerState? Find(string path)
    {
        var name = path.AsSpan();
        if (name.StartsWith(LayerName + ".", StringComparison.Ordinal))
            name = name[(LayerName.Length + 1)..];
        foreach (var state in States)
            if (name.SequenceEqual(state.Name))
                return state;
        return null;
    }
}

public sealed class ControllerState
{
    private int hash;

    public string Name { get; set; } = "";

    [JsonProperty("clip")]
    public string ClipName { get; set; } = "";

    /// <summary>Set by the controller's loader.</summary>
    [JsonIgnore]
    public AnimationClip? Clip { get; set; }

    public float Speed { get; set; } = 1;

    /// <summary>A parameter that multiplies the speed.</summary>
    public string? SpeedParameter { get; set; }

    public List<AnimatorTransition> Transitions { get; set; } = [];

    /// <summary>Names of `StateBehaviour` classes; each animator makes its own.</summary>
    public List<string> Behaviours { get; set; } = [];

    [JsonIgnore]
    public string Path => $"{AnimatorController.LayerName}.{Name}";

    [JsonIgnore]
    public int PathHash => hash != 0 ? hash : hash = Animator.Hash(Path);

    internal ControllerState With(AnimationClip? clip)
    {
        var copy = (ControllerState)MemberwiseClone();
        if (clip != null)
        {
            copy.Clip = clip;
            copy.ClipName = clip.Name;
        }
        return copy;
    }
}

public enum AnimatorTest
{
    /// <summary>A switch that is on or, for a trigger, one that was pulled; the transition uses it up.</summary>
    On,
    Off,
    Greater,
    Less,
    Equals,
}

public readonly record struct AnimatorCondition(string Parameter, AnimatorTest Test, float Value = 0);

public sealed class AnimatorTransition
{
    public string To { get; set; } = "";

    /// <summary>The share of the state that must have played; none lets it go at once.</summary>
    public float? ExitTime { get; set; }

    /// <summary>Seconds of blending.</summary>
    public float Duration { get; set; }

    public List<AnimatorCondition> Conditions { get; set; } = [];
}

/// <summary>Attached to a state by its class name; told when an animator enters and leaves it.</summary>
public abstract class StateBehaviour
{
    internal static StateBehaviour? Make(string name)
    {
        if (ContentTypes.Find<StateBehaviour>(name) is Type type)
            return (StateBehaviour)Activator.CreateInstance(type)!;
        Log.Warning($"There is no state behaviour '{name}'.");
        return null;
    }

    public virtual void OnEnter(Animator animator, ControllerState state)
    {
    }

    public virtual void OnLeave(Animator animator, ControllerState state)
    {
    }
}
