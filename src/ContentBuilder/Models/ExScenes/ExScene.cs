using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What a student does before her EX skill, and where: a movement, a place and things of her own. Seconds count from the scene's beginning;
/// her drawn eyes uncover her at 0.6, the picture to remember stands from 1.2 on, and at 1.9 the fight goes on.
/// </summary>
public sealed record ExScene
{
    public required (float Second, Pose Pose)[] Moves { get; init; }

    public required View[] Views { get; init; }

    /// <summary>The backdrop, 1024 x 576; about its inner three quarters are seen.</summary>
    public required Action<SKCanvas> Place { get; init; }

    /// <summary>The picture's points for each of the place's. What is out of focus needs fewer.</summary>
    public float Detail { get; init; } = 1;

    /// <summary>What stands beside her, flies or lies in her hands.</summary>
    public Thing[] Things { get; init; } = [];

    /// <summary>Which mouths she makes, from which second on.</summary>
    public (float Second, string Mouth)[] Says { get; init; } = [];

    public Movement Movement(Character who) =>
        new($"{ExScenes.State}_{who.Id}", CutIns.Length, false, share => Poses.Between(share * CutIns.Length, Moves))
        {
            Replaces = ExScenes.State,
        };
}

/// <summary>A moment of the camera: where it stands and what it looks at, before a figure of 1.2 metres that looks along z.</summary>
public readonly record struct View(float Time, Vector3 Eye, Vector3 Target, float Roll = 0);

public enum Hand { None, Right, Left }

/// <summary>
/// A shape, or a sprite of the fight's effects. In a hand it goes where the hand goes; in the right one it also turns with it, as a weapon
/// does, in the left one it hangs.
/// </summary>
public sealed record Thing
{
    public Action<Mason>? Shape { get; init; }

    /// <summary>Of "Effect/Sprite".</summary>
    public string Sprite { get; init; } = "";
    public SKColor Color { get; init; } = SKColors.White;

    public Hand Hand { get; init; }
    public (float Second, Vector3 At)[] Way { get; init; } = [];
    public (float Second, Vector3 Angles)[] Turns { get; init; } = [];
    public (float Second, float Size)[] Sizes { get; init; } = [(0, 1)];
}
