using System.Globalization;
using System.Numerics;
using System.Text;

namespace Zorv.ContentBuilder;

/// <summary>Pieces of a ground that move by themselves, as lines of its scene.</summary>
internal sealed class TowerMotion
{
    /// <summary>A gear's axis points to the left and right of the way, or up.</summary>
    public static readonly Vector3 Standing = new(0, 90, 0), Flat = new(-90, 0, 0);

    private readonly StringBuilder text = new("  node Moving\n");
    private readonly HashSet<string> models = [];
    private int number;

    public IEnumerable<string> Needs => models.Select(static model => "Models/" + model).Append("Models/Places_Texture");

    public override string ToString() => text.ToString();

    /// <summary>Turns for ever, by one tooth in so many seconds; less than none turns it the other way.</summary>
    public void Turn(string model, Vector3 at, Vector3 angles, float size, float seconds) =>
        Add(model, at, angles, size, FormattableString.Invariant(
            $"Turn {MathF.Abs(seconds) * TowerPieces.Teeth} loop = spin(Piece,{(seconds < 0 ? -360 : 360)})"));

    /// <summary>To both sides and back, so many degrees.</summary>
    public void Swing(string model, Vector3 at, Vector3 angles, float size, float seconds, float degrees) =>
        Add(model, at, angles, size, FormattableString.Invariant(
            $"Swing {seconds} loop = key(Piece.angles,0:0/0/{-degrees},{seconds / 2}:0/0/{degrees},{seconds}:0/0/{-degrees})"));

    /// <summary>So far up and down again.</summary>
    public void Lift(string model, Vector3 at, float size, float seconds, float height) =>
        Add(model, at, default, size, FormattableString.Invariant(
            $"Lift {seconds} loop = key(Piece.position,0:0/0/0,{seconds / 2}:0/{height}/0,{seconds}:0/0/0)"));

    private void Add(string model, Vector3 at, Vector3 angles, float size, string clip)
    {
        models.Add(model);
        text.Append(CultureInfo.InvariantCulture, $"""
                node M{number++}  at={at.X:0.##},{at.Y:0.##},{at.Z:0.##} angles={angles.X:0.##},{angles.Y:0.##},{angles.Z:0.##} scale={size:0.##}
                  clips _  IsUnscaled=false PlayOnCreate
                    {clip}
                  node Piece
                    + MeshRenderer  Mesh=Models/{model} Texture=Models/Places_Texture

            """);
    }
}
