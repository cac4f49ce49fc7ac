using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A coin over a tile that pays at the settlement, or the sign of a base.</summary>
public sealed class UIHexaTileCalculateReward : Behaviour
{
    private const float LeapSeconds = 0.22f, FlightSeconds = 0.5f;

    /// <summary>How high the coin leaps, and how often it turns over until it is there.</summary>
    private const float Leap = 130, Turns = 2;

    private static readonly Vector3 height = new(0, 0.55f, 0);

    private ConquestTileVisual? tileVisual;
    private Camera? cam;
    private bool isFlying;

    protected override LateStage LateStage => LateStage.Followers;

    public ConquestTileVisual? TileVisual => tileVisual;

    public void SetData(ConquestTileVisual? tile, Camera stageCamera)
    {
        tileVisual = tile;
        cam = stageCamera;
        isFlying = false;
        Transform.LocalScale = Vector3.One;
        SceneObject.SetActive(tile != null);
        Place();
    }

    /// <summary>
    /// Leaps off its tile and flies in a bow to that place, where it vanishes until it is shown anew. Meanwhile it belongs to `panel`.
    /// </summary>
    public IEnumerator CoFly(Transform panel, Transform goal, float delay)
    {
        yield return new WaitSeconds(delay);
        var home = Transform.Parent;
        isFlying = true;
        Transform.SetParent(panel, keepWorld: true);
        var start = Transform.LocalPosition;
        var top = start + new Vector3(0, Leap, 0);
        for (var time = 0f; time < LeapSeconds; time += Time.Delta)
        {
            Show(start + (top - start) * TweenFunc.EaseOutQuad(time, 0, 1, LeapSeconds), 1 + 0.3f * time / LeapSeconds, time);
            yield return null;
        }
        for (var time = 0f; time < FlightSeconds; time += Time.Delta)
        {
            var end = Transform.Parent!.ToLocal(goal.Position);
            var share = TweenFunc.EaseInQuad(time, 0, 1, FlightSeconds);
            var over = new Vector3((top.X + end.X) / 2, top.Y, 0);
            Show(Vector3.Lerp(Vector3.Lerp(top, over, share), Vector3.Lerp(over, end, share), share), 1.3f - 0.6f * share, LeapSeconds + time);
            yield return null;
        }
        SceneObject.SetActive(false);
        Transform.SetParent(home, keepWorld: true);
    }

    private void Show(Vector3 place, float size, float time)
    {
        Transform.LocalPosition = place;
        var turn = MathF.Abs(MathF.Cos(time / (LeapSeconds + FlightSeconds) * Turns * MathF.PI));
        Transform.LocalScale = new Vector3(size * Math.Max(0.1f, turn), size, 1);
    }

    protected override void LateUpdate() => Place();

    private void Place()
    {
        if (tileVisual == null || cam == null || isFlying)
            return;
        var place = UIService.WorldToUIPoint(tileVisual.Transform.ToWorld(height), cam);
        if (place != Transform.Position)
            Transform.Position = place;
    }
}
