/*
 * Writes the rope's three clips, the animator that plays them and the node tree they move. The
 * clips shift only the node Lift, which carries hook and rope together, so its name must stay the
 * same in the clip and in the tree.
 */
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>The rope that drops for a fallen student and lifts her away.</summary>
public static class RetreatRope
{
    private const string Name = "RetreatRope", Address = "Effect/Common/" + Name;

    /// <summary>In metres: beyond what the fight's camera sees.</summary>
    private const float High = 9;

    public static void Write(Output output)
    {
        // Drops 0.12 below the resting height, then settles at 0, where Swing begins.
        Clip("OpenOut", Curve.Smooth((0, High), (0.55f, -0.12f), (0.7f, 0)));
        // Ends at the height that Gone holds, so the change of state causes no jump.
        Clip("Swing", Curve.Smooth((0, 0), (0.5f, 0.12f), (2.1f, High)));
        Clip("Gone", Curve.Constant(High));
        output.Text("Animation/" + Name, "animator", new AnimatorController
        {
            Name = Name,
            States =
            [
                new() { Name = "OpenOut", ClipName = Name + "_OpenOut" },
                new() { Name = "Swing", ClipName = Name + "_Swing", Behaviours = ["RetreatRopeSwingStateBehaviour"],
                    Transitions = [new() { To = "Gone", ExitTime = 1 }] },
                new() { Name = "Gone", ClipName = Name + "_Gone" },
            ],
        }.Write(), [.. new[] { "OpenOut", "Swing", "Gone" }.Select(static state => $"Animation/{Name}_{state}")]);
        // The rope starts at the hook's tip, 1.5 + 0.14 = 1.64. It is 18 long, so its upper end
        // stays far above High even when Lift is down at 0.
        output.Text(Address, "ui", $"""
            node {Name}
              + EvacuationRopeVisual  animator={Name} attatchPoint=Hook
              + Animator  Controller=Animation/{Name}
              node Lift
                node Hook  at=0,1.5,0
                  + LineRenderer  InWorld=false IsClosed StartWidth=0.05 EndWidth=0.05 StartColor=F2B84B EndColor=F2B84B Points=-0.16,0,0;0,0.14,0;0.16,0,0
                node Rope  at=0,1.64,0
                  + LineRenderer  InWorld=false StartWidth=0.045 EndWidth=0.045 StartColor=4A5878 EndColor=4A5878 Points=0,0,0;0,{High * 2},0

            """, "Animation/" + Name);

        // A curve that ends before 0.1 still gets a clip of that length.
        void Clip(string state, Curve height) => output.Text($"Animation/{Name}_{state}", "clip",
            new AnimationClip { Name = $"{Name}_{state}", Length = Math.Max(height.End, 0.1f) }.Add("Lift", "position", Curve.Constant(0),
                height, Curve.Constant(0)).Write());
    }
}
