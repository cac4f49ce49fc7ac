namespace Zorv.Presentation;

/// <summary>Lets water play: its two layers of light pass over each other and begin anew without a seam.</summary>
public sealed class WaterDrift : Behaviour
{
    /// <summary>Until a layer has passed once over its picture.</summary>
    private const float Seconds = 24;

    private static readonly int Drift = MaterialProperties.IdOf("_Drift");

    public Material? Water;

    protected override void Update() => Water?.Set(Drift, Time.Now / Seconds % 1);
}
