/*
 * Draws a line of ink through a list of points in the paper's frame. Add appends a point and
 * TakeOver copies another stroke's points; both mark the widget as changed, so that OnFill builds
 * its shape anew. OnFill puts a dot on each point and a bar between neighbours, all made of
 * four-cornered pieces by Fill.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A line of ink on the paper that holds it. Its points are the paper's, so that the next paper can take them over.</summary>
public sealed class SignatureStroke : Widget
{
    public float Thickness = 14;

    private readonly List<Vector2> points = [];

    public IReadOnlyList<Vector2> Points => points;

    public void Add(Vector2 point)
    {
        points.Add(point);
        MarkChanged();
    }

    public void TakeOver(SignatureStroke other)
    {
        // The points are copied into this stroke's own list, so the two strokes don't share it and
        // the source can be destroyed.
        points.Clear();
        points.AddRange(other.points);
        MarkChanged();
    }

    protected override void OnFill(WidgetGeometry into)
    {
        for (var i = 0; i < points.Count; i++)
        {
            Dot(into, points[i]);
            if (i > 0)
                Line(into, points[i - 1], points[i]);
        }
    }

    private void Line(WidgetGeometry into, Vector2 from, Vector2 to)
    {
        // Points less than 0.1 apart get no bar: equal ones have no direction, and normalizing
        // their difference would give NaN. Their dots cover the place.
        if (Vector2.DistanceSquared(from, to) < 0.01f)
            return;
        var way = Vector2.Normalize(to - from);
        // At right angles to the way and half as long as the ink is thick. For a line to the right
        // with Thickness 14 it is (0, 7), which makes the bar 14 high.
        var side = new Vector2(-way.Y, way.X) * (Thickness / 2);
        Fill(into, from - side, from + side, to + side, to - side);
    }

    /// <summary>Eight corners, so that the line bends without gaps.</summary>
    private void Dot(WidgetGeometry into, Vector2 at)
    {
        // 0.414 is about the tangent of 22.5 degrees, which puts the corners on a regular octagon.
        // With Thickness 14 they lie at 7 and about 2.9 from the middle.
        var (wide, small) = (Thickness / 2, Thickness / 2 * 0.414f);
        Fill(into, at + new Vector2(-wide, -small), at + new Vector2(-wide, small), at + new Vector2(wide, small),
            at + new Vector2(wide, -small));
        Fill(into, at + new Vector2(-small, -wide), at + new Vector2(-small, wide), at + new Vector2(small, wide),
            at + new Vector2(small, -wide));
        Fill(into, at + new Vector2(-wide, -small), at + new Vector2(-small, wide), at + new Vector2(wide, small),
            at + new Vector2(small, -wide));
        Fill(into, at + new Vector2(-small, -wide), at + new Vector2(-wide, small), at + new Vector2(small, wide),
            at + new Vector2(wide, -small));
    }

    private void Fill(WidgetGeometry into, Vector2 a, Vector2 b, Vector2 c, Vector2 d)
    {
        // The four corners must follow each other around the piece. Each takes the middle of the
        // white texture, so only the widget's color shows.
        var corners = into.Add(Texture.White);
        var color = Color.ToBytes();
        corners[0] = WidgetGeometry.Corner(a.X, a.Y, 0.5f, 0.5f, color);
        corners[1] = WidgetGeometry.Corner(b.X, b.Y, 0.5f, 0.5f, color);
        corners[2] = WidgetGeometry.Corner(c.X, c.Y, 0.5f, 0.5f, color);
        corners[3] = WidgetGeometry.Corner(d.X, d.Y, 0.5f, 0.5f, color);
    }
}
