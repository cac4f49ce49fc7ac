namespace Zorv.LipSync;

/// <summary>Tells, for the expression after which it is named, which mouths speech shows. It adds nothing by itself.</summary>
public sealed class SpineLipsyncApplier : SkeletonModifier
{
    public SpineNameSetting NameSetting { get; set; }

    public override void Apply(SkeletonData data)
    {
    }
}

/// <summary>Mouth shapes as text, and the two mouths that show them.</summary>
public readonly record struct MouthAnimationData(string closedShapeName, string openedShapeName, string animationJson);

/// <summary>Brings ready mouth clips along and adds them whenever the skeleton is read.</summary>
public sealed class LipsyncApplyer : SkeletonModifier
{
    /// <summary>Its mouths serve clips that name none of their own.</summary>
    public SpineNameSetting DefaultNameSetting { get; set; }

    public Dictionary<string, MouthAnimationData> Animations { get; set; } = [];

    public void AddAnimation(string name, IEnumerable<TimedValue<MouthShape>> shapes, string closedName = "", string openedName = "") =>
        Animations.Add(name, new(
        closedName == "" ? DefaultNameSetting.closedShapeName : closedName,
        openedName == "" ? DefaultNameSetting.openedShapeName : openedName,
        JsonListHelper.ToJson(shapes.Select(MouthSegmentData.FromTimedMouth))));

    /// <summary>A clip that can't be made is left out; the skeleton and the other clips don't suffer from it.</summary>
    public override void Apply(SkeletonData data)
    {
        foreach (var (name, clip) in Animations)
        {
            if (string.IsNullOrEmpty(name))
                Log.Warning($"Ignore invalid name {name}.");
            else if (data.FindClip(name) != null)
                Log.Message($"Skeleton already has a animation {name}. Skip importing.");
            else if (string.IsNullOrEmpty(clip.animationJson))
                Log.Error($"There is no builded animation {name}. Build it in inspector.");
            else
                Add(data, name, clip);
        }
    }

    private void Add(SkeletonData data, string name, MouthAnimationData clip)
    {
        try
        {
            var mouth = new SpineMouthInfo(data,
                DefaultNameSetting with { closedShapeName = clip.closedShapeName, openedShapeName = clip.openedShapeName });
            var shapes = JsonListHelper.FromJson<MouthSegmentData>(clip.animationJson).ConvertAll(static segment => segment.ToTimedMouth());
            SpineProcess.AddMouthAnimation(data, shapes, name, mouth);
        }
        catch (Exception error)
        {
            Log.Error($"The mouth clip '{name}' of {data.Name}", error);
        }
    }
}
