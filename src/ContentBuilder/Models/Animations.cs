using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// The figures' clips, "Animation/Figure_Long_Idle" and so on, and the two controllers that play them by the states' names:
/// "Animation/Figure_Long" for weapons that the left hand holds ahead of the grip, "Animation/Figure_Short" for the others.
/// </summary>
public static class Animations
{
    /// <summary>States that share a movement with another one.</summary>
    private static readonly (string State, string Movement)[] shared =
    [
        ("MoveCallsign", "MoveIng"), ("MoveIngStart", "MoveIng"), ("MoveIngEnd", "MoveEnd"), ("MoveEndRootMotion", "MoveEnd"), ("MoveAttack", "MoveIng"), ("MoveLeft", "MoveIng"), ("MoveRight", "MoveIng"),
        ("RearrangeStart", "MoveIng"), ("RearrangeIdle", "Idle"), ("RearrangeReaction", "Callsign"), ("VitalReatreat", "VitalDyingIng"), ("VitalDeathGroggy", "VitalDeath"), ("AttackReadyStart", "AttackStart"), ("AttackReadyEnd", "AttackEnd"),
        ("TSSInteractIdle", "Idle"), ("TSSInteractAttack", "AttackIng"), .. Enumerable.Range(2, 9).Select(i => ($"Exs{i}", "Exs1")), .. Enumerable.Range(1, 10).Select(i => ($"PublicSkill{i}", "Exs1")),
    ];

    public static string Controller(string weapon) => Weapons.Reach(weapon) > 0 ? "Animation/Figure_Long" : "Animation/Figure_Short";

    public static void Write(Output output)
    {
        foreach (var (grip, reach) in new[] { ("Figure_Long", 0.16f), ("Figure_Short", 0.012f) })
        {
            Parallel.ForEach(Poses.All, movement =>
            {
                var clip = Poses.Clip(movement, reach);
                clip.Name = $"{grip}_{movement.Name}";
                output.Text("Animation/" + clip.Name, "clip", clip.Write());
            });
            var controller = new AnimatorController { Name = grip };
            foreach (var (state, movement) in Poses.All.Select(movement => (movement.Name, movement.Name)).Concat(shared))
            {
                if (state.StartsWith("Kneel_", StringComparison.Ordinal)) continue;
                controller.States.Add(State(state, movement));
                if (state.StartsWith("Cafe_", StringComparison.Ordinal)) continue;
                // Behind cover a state has a stance: standing as in the open, or kneeling.
                controller.States.Add(State("Normal." + state, movement));
                controller.States.Add(State("Stand." + state, movement));
                controller.States.Add(State("Kneel." + state, Poses.All.Any(each => each.Name == "Kneel_" + movement) ? "Kneel_" + movement : movement));
            }
            output.Text("Animation/" + grip, "animator", controller.Write(), [.. Poses.All.Select(movement => $"Animation/{grip}_{movement.Name}")]);

            ControllerState State(string name, string movement) => new() { Name = name, ClipName = $"{grip}_{movement}" };
        }
    }
}
