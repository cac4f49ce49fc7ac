using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Lets a thing tremble for a moment, and puts it back.</summary>
public sealed class FxShake : Behaviour
{
    public float Duration = 0.15f;

    /// <summary>In metres.</summary>
    public float Strength = 0.03f;

    private Vector3 rest;
    private float left;

    public void Play()
    {
        if (left <= 0)
            rest = Transform.LocalPosition;
        left = Duration;
    }

    protected override void Update()
    {
        if (left <= 0)
            return;
        left -= Time.Delta;
        Transform.LocalPosition = left > 0 ? rest + SceneRandom.InBall() * (Strength * left / Duration) : rest;
    }

    protected override void OnDisable()
    {
        if (left > 0)
            Transform.LocalPosition = rest;
        left = 0;
    }
}
