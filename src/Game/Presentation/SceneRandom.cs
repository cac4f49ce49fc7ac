using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Chance in what is merely seen. No battle ever draws from it.</summary>
public static class SceneRandom
{
    private static readonly Random Source = new(20260);

    /// <summary>Without `above` itself; an empty range gives `from`.</summary>
    public static int Next(int from, int above) => above > from ? Source.Next(from, above) : from;

    public static float Next(float from, float to) => from + (to - from) * Source.NextSingle();

    public static T Pick<T>(IReadOnlyList<T> list) => list[Source.Next(list.Count)];

    public static Vector3 Between(Vector3 from, Vector3 to) => new(Next(from.X, to.X), Next(from.Y, to.Y), Next(from.Z, to.Z));

    /// <summary>Anywhere within a ball of radius 1.</summary>
    public static Vector3 InBall()
    {
        Vector3 point;
        do
            point = Between(-Vector3.One, Vector3.One);
        while (point.LengthSquared() > 1);
        return point;
    }
}
