using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>Adds to a skeleton's data each time it is read. In text it is an object whose `kind` names its class.</summary>
[JsonConverter(typeof(KindConverter))]
public abstract class SkeletonModifier
{
    public string Name { get; set; } = "";

    public abstract void Apply(SkeletonData data);
}
