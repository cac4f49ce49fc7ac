using System.Numerics;

namespace Zorv.Engine;

/// <summary>A component that cameras see. Renderers on the interface's layers are drawn among its batches, by their queue.</summary>
public abstract class Renderer : Behaviour
{
    internal static readonly List<Renderer> Active = [];

    /// <summary>Rises when a renderer comes or goes, or when a layer or a material's queue changes.</summary>
    internal static int Grouping { get; private set; }

    internal static void Regroup() => Grouping++;

    private int place;

    /// <summary>Null takes the usual one of its kind.</summary>
    [Authored]
    public Material? Material
    {
        get => material;
        set
        {
            material = value;
            Version++;
        }
    }

    private Material? material;

    /// <summary>Values for this renderer alone, over those of its material.</summary>
    public MaterialProperties? Overrides
    {
        get => overrides;
        set
        {
            overrides = value;
            Version++;
        }
    }

    private MaterialProperties? overrides;

    /// <summary>Among renderers of one queue, lower ones are drawn first, whatever their distance.</summary>
    [Authored]
    public int SortingOrder
    {
        get => sortingOrder;
        set
        {
            sortingOrder = value;
            Version++;
        }
    }

    private int sortingOrder;

    /// <summary>Rises when its look changes.</summary>
    internal int Version { get; private protected set; }

    protected abstract Material UsualMaterial { get; }

    public Material CurrentMaterial => material != null ? material : UsualMaterial;

    /// <summary>What it is drawn with, as others may be, too. A renderer has one.</summary>
    public Material[] SharedMaterials
    {
        get => [CurrentMaterial];
        set => Material = value.Length > 0 ? value[0] : null;
    }

    /// <summary>
    /// A copy for this renderer alone, made when it is first asked for. Its first user destroys it when its values are of no more use.
    /// </summary>
    public Material OwnMaterial
    {
        get
        {
            if (ownMaterial != null && ReferenceEquals(ownMaterial, material))
                return ownMaterial;
            var source = CurrentMaterial;
            ownMaterial = source.Copy();
            ownMaterial.Name = source.Name + Engine.Material.InstanceMark;
            Material = ownMaterial;
            return ownMaterial;
        }
    }

    private Material? ownMaterial;

    public Material[] Materials => [OwnMaterial];

    /// <summary>Darkens what the sun doesn't reach behind it.</summary>
    [Authored]
    public bool CastsShadow { get; set; } = true;

    /// <summary>False only when nothing of it can be in there.</summary>
    internal virtual bool IsSeen(in Frustum room) => true;

    /// <summary>Solid things are drawn by its distance: what lies behind others then costs little.</summary>
    internal virtual Vector3 Middle => Transform.WorldNow.Translation;

    internal virtual void Draw(IGraphicsDevice device, in ViewPoint view)
    {
    }

    /// <summary>A copy begins with the same values and then has its own.</summary>
    protected internal override void CopiedFrom(Component original)
    {
        if (((Renderer)original).overrides is MaterialProperties values)
            (overrides = new MaterialProperties()).CopyFrom(values);
    }

    protected internal override void OnEnable()
    {
        place = Active.Count;
        Active.Add(this);
        Regroup();
    }

    protected internal override void OnDisable()
    {
        // The last one fills the gap; drawing order comes from keys, not from places.
        var last = Active[^1];
        Active[place] = last;
        last.place = place;
        Active.RemoveAt(Active.Count - 1);
        Regroup();
    }
}

/// <summary>From where a pass looks.</summary>
public readonly record struct ViewPoint(Vector3 Position, Vector3 Right, Vector3 Up, Vector3 Forward)
{
    /// <summary>How many pixels a unit takes at a distance of 1; 0 where everything is shown in full.</summary>
    public float Pixels { get; init; }

    /// <summary>A unit takes as many at any distance.</summary>
    public bool IsOrthographic { get; init; }
}
