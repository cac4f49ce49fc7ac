using System.Numerics;

namespace Zorv.Accounts;

// Where a piece stands: in cells of its floor or wall, y upwards. Its position is the middle of its footprint.
public sealed partial class FurnitureObject
{
    private const float SamePlace = 9.99999944e-11f;

    public FurnitureLocation Location { get; set; }

    /// <summary>0, 90, 180 or 270.</summary>
    public float RotationDegree { get; set; }

    public Vector2 Position { get; set; }

    public float Width => HasRow ? FurnitureExcel.SizeWidth : 0;

    public float Height => HasRow ? FurnitureExcel.SizeHeight : 0;

    public float OtherSize => HasRow ? FurnitureExcel.OtherSize : 0;

    private bool IsPlaced => Location is FurnitureLocation.Floor or FurnitureLocation.WallLeft or FurnitureLocation.WallRight;

    /// <summary>Only what stands on the floor lies across when it is turned.</summary>
    private bool LiesAcross => Location == FurnitureLocation.Floor && RotationDegree is 90 or 270;

    public float CurrentWidth => LiesAcross ? Height : Width;

    public float CurrentHeight => LiesAcross ? Width : Height;

    private Vector2 HalfSize => new Vector2(CurrentWidth, -CurrentHeight) / 2;

    public Vector2 LeftTop => IsPlaced ? Position - HalfSize : new(float.NegativeInfinity);

    public Vector2 RightBottom => IsPlaced ? Position + HalfSize : new(float.NegativeInfinity);

    public bool CanRotate => HasRow && (Category == FurnitureCategory.Furnitures || Category == FurnitureCategory.Decorations
        && SubCategory is FurnitureSubCategory.Prop or FurnitureSubCategory.HomeAppliance or FurnitureSubCategory.FloorDecoration
        or FurnitureSubCategory.DecorationEtc);

    /// <summary>A quarter further. Its corner comes to lie on a cell's again, and it stays on its ground.</summary>
    public void Rotate(Vector2 terrainMax)
    {
        if (!CanRotate)
            return;
        RotationDegree = (RotationDegree + 90) % 360;
        var shift = Fraction(LeftTop);
        Position += RotationDegree < 180 ? shift : -shift;
        Position -= Outside(terrainMax, Vector2.Zero);
    }

    /// <summary>To the nearest cells on its ground.</summary>
    public void MoveTo(Vector2 targetPos, Vector2 max)
    {
        Position = new(MathHelper.RoundHalf(targetPos.X), MathHelper.RoundHalf(targetPos.Y));
        // A piece of one cell stands in the middle of it.
        var corner = Fraction(LeftTop);
        var shift = new Vector2(CurrentWidth > 1 ? corner.X : -0.5f, CurrentHeight > 1 ? corner.Y : -0.5f);
        Position -= Outside(max, shift);
    }

    private static Vector2 Fraction(Vector2 corner) => new(corner.X - MathF.Truncate(corner.X), corner.Y - MathF.Truncate(corner.Y));

    /// <summary>How far it reaches over the edges; `inside` for an axis on which it doesn't.</summary>
    private Vector2 Outside(Vector2 max, Vector2 inside)
    {
        var (leftTop, rightBottom, over) = (LeftTop, RightBottom, inside);
        if (leftTop.X < 0)
            over.X = leftTop.X;
        if (leftTop.Y > max.Y)
            over.Y = leftTop.Y - max.Y;
        if (rightBottom.X > max.X)
            over.X = rightBottom.X - max.X;
        if (rightBottom.Y < 0)
            over.Y = rightBottom.Y;
        return over;
    }

    /// <summary>Carpets and what stands on them don't hinder each other.</summary>
    public bool CanOverlap(FurnitureObject otherObject) =>
        !IsInterior && !otherObject.IsInterior
        && (SubCategory == otherObject.SubCategory || !IsFloorDecoration && !otherObject.IsFloorDecoration);

    public bool IsOverlapped(FurnitureObject otherObject)
    {
        if (!CanOverlap(otherObject))
            return false;
        if (Vector2.DistanceSquared(Position, otherObject.Position) < SamePlace)
            return true;
        return Meet(LeftTop.X, RightBottom.X, otherObject.LeftTop.X, otherObject.RightBottom.X)
            && Meet(RightBottom.Y, LeftTop.Y, otherObject.RightBottom.Y, otherObject.LeftTop.Y);

        static bool Meet(float from1, float to1, float from2, float to2) => from1 <= from2 ? from2 < to1 : from1 < to2;
    }

    public bool IsInTerrain(Vector2 terrainMax) => IsInterior
        || LeftTop.X >= 0 && RightBottom.X >= 0 && LeftTop.Y >= 0 && RightBottom.Y >= 0
        && LeftTop.X <= terrainMax.X && RightBottom.X <= terrainMax.X && LeftTop.Y <= terrainMax.Y && RightBottom.Y <= terrainMax.Y;
}
