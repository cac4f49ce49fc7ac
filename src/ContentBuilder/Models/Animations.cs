using Zorv.Core;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// The figures' clips, "Animation/Figure_Long_Idle" and so on, and the controllers that play them by the states' names: "Figure_Long" for
/// weapons that the left hand holds ahead of the grip, "Figure_Short" for the others.
/// </summary>
public static class Animations
{
    /// <summary>States that share a movement with another one.</summary>
    private static readonly (string State, string Movement)[] shared =
    [
        ("MoveCallsign", "MoveIng"), ("MoveIngStart", "MoveIng"), ("MoveEndRootMotion", "MoveIngEnd"), ("MoveAttack", "MoveIng"),
        ("MoveLeft", "MoveIng"), ("MoveRight", "MoveIng"),
        ("RearrangeStart", "MoveIng"), ("RearrangeIdle", "Idle"), ("RearrangeReaction", "Callsign"), ("VitalReatreat", "VitalDyingIng"),
        ("VitalDeathGroggy", "VitalDeath"), ("AttackReadyStart", "AttackStart"), ("AttackReadyEnd", "AttackEnd"),
        ("TSSInteractIdle", "Idle"), ("TSSInteractAttack", "AttackIng"),
        ("DiceRace_Idle", "Idle"), ("DiceRace_Run", "MoveIng"), ("DiceRace_Run_End", "MoveIngEnd"), ("DiceRace_Finish", "VictoryStart"),
        ("DiceRace_Reward", "Callsign"), .. Enumerable.Range(2, 9).Select(i => ($"Exs{i}", "Exs1")),
        .. Enumerable.Range(1, 10).Select(i => ($"PublicSkill{i}", "Exs1")),
    ];

    /// <summary>
    /// An action of the fight lasts as long as the fight says, a walk is as fast as its walker: these play at a speed of their own.
    /// </summary>
    private static readonly string[] timed = ["AttackStart", "AttackIng", "AttackDelay", "AttackEnd", "Reload", "MoveEnd",
        "MoveEndRootMotion", "AttackReadyStart", "AttackReadyEnd", "MoveIng", "MoveJump", "MoveCallsign"];

    internal static string GripOf(string weapon) => controllers.First(known => known.Name == NameOf(weapon)).Grip;

    private sealed record Kind(string Name, string Grip, string Weapon = "", Movement? Stance = null)
    {
        public Movement Play(Movement movement) => Stance != null && movement.Name == Stances.Replaced ? Stance : movement;
    }

    private static readonly (string Name, float Reach)[] grips = [("Figure_Long", 0.16f), ("Figure_Short", 0.012f)];

    /// <summary>
    /// Each weapon has a controller of its own: by its name the game finds how it sounds. So has each student with a stance of her own.
    /// </summary>
    private static readonly Kind[] controllers =
        [.. grips.Select(static grip => new Kind(grip.Name, grip.Name)),
            .. Weapons.Sounds.Select(static weapon => new Kind(NameOf(weapon.Kind), GripFor(weapon.Kind), weapon.Kind)),
            .. Character.All.Value.Where(static who => Stances.Of(who) != null).Select(static who =>
                new Kind($"Figure_{who.Id}", GripFor(WeaponOf(who)), WeaponOf(who), Stances.Of(who)))];

    private static string GripFor(string weapon) => Weapons.Reach(weapon) > 0 ? grips[0].Name : grips[1].Name;

    private static string WeaponOf(Character who) => who.Word("weapon", "none");

    private static string NameOf(string weapon) => "Figure_" + weapon;

    public static string Controller(string weapon) =>
        "Animation/" + (controllers.Any(known => known.Name == NameOf(weapon)) ? NameOf(weapon) : grips[1].Name);

    public static string Controller(Character who) =>
        Stances.Of(who) != null ? $"Animation/Figure_{who.Id}" : Controller(WeaponOf(who));

    public static void Write(Output output)
    {
        Mouths.WriteMaterial(output);
        ShootingFigures.WriteControllers(output);
        foreach (var (grip, reach) in grips)
        {
            Parallel.ForEach(Poses.All.Concat(Stances.All), movement =>
            {
                var clip = Poses.Clip(movement, reach);
                clip.Name = $"{grip}_{movement.Name}";
                clip.Events.AddRange(Mouths.EventsOf(movement).Concat(Eyelids.EventsOf(movement)));
                var isFall = movement.Name == "VitalDeath";
                if (isFall)
                    clip.Events.AddRange(Fall(movement));
                output.Text("Animation/" + clip.Name, "clip", clip.Write(), isFall ? [Dust] : []);
            });
        }
        foreach (var kind in controllers)
            output.Text("Animation/" + kind.Name, "animator", Make(kind).Write(),
                [.. Poses.All.Select(movement => $"Animation/{kind.Grip}_{kind.Play(movement).Name}")]);
    }

    private const string Dust = "Effect/Common/FX_Common_Crumble";

    /// <summary>
    /// Heard by bosses only: dust rises where the body meets the ground, and the shade below the feet, the figure's first child, goes.
    /// </summary>
    private static IEnumerable<ClipEvent> Fall(Movement movement) =>
    [
        new() { Time = 0.4f * movement.Length, Operation = "AniEvt_DisableChildRenderer", Argument = 0 },
        new() { Time = 0.7f * movement.Length, Operation = "AniEvt_InstantiateFx", Argument = "@" + Dust },
    ];

    private static AnimatorController Make(Kind kind)
    {
        var controller = new AnimatorController { Name = kind.Name };
        foreach (var state in timed)
            controller.Parameters[state] = 1;
        foreach (var (state, movement) in Poses.All.Select(movement => (movement.Name, movement.Name)).Concat(shared))
        {
            if (state.StartsWith("Kneel_", StringComparison.Ordinal))
                continue;
            controller.States.Add(State("", movement));
            if (state.StartsWith("Cafe_", StringComparison.Ordinal) || state.StartsWith("DiceRace_", StringComparison.Ordinal))
                continue;
            // Behind cover a state has a stance: standing as in the open, or kneeling.
            controller.States.Add(State("Normal.", movement));
            controller.States.Add(State("Stand.", movement));
            controller.States.Add(State("Kneel.",
                Poses.All.Any(each => each.Name == "Kneel_" + movement) ? "Kneel_" + movement : movement));

            ControllerState State(string stance, string played) =>
                new() { Name = stance + state, ClipName = ClipOf(kind, played), SpeedParameter = timed.Contains(state) ? state : null };
        }
        return controller;
    }

    private static string ClipOf(Kind kind, string movement) =>
        $"{kind.Grip}_{kind.Play(Array.Find(Poses.All, known => known.Name == movement)!).Name}";

    /// <summary>What the game's tables tell of the controllers: a row for each, with all its states.</summary>
    public static IEnumerable<Dictionary<string, object?>> Rows() => controllers.Select(static known =>
    {
        var controller = Make(known);
        return new Dictionary<string, object?>
        {
            ["Name"] = known.Name,
            ["DefaultStateName"] = controller.States[0].Name,
            ["DataList"] = controller.States.Select(state =>
            {
                var cut = state.Name.LastIndexOf('.') + 1;
                var movement = Poses.All.Concat(Stances.All).First(movement => state.ClipName == $"{known.Grip}_{movement.Name}");
                return new Dictionary<string, object?>
                {
                    ["StateName"] = state.Name[cut..],
                    ["StatePrefix"] = $"{AnimatorController.LayerName}.{state.Name[..cut]}",
                    ["StateNameWithPrefix"] = state.Path,
                    ["SpeedParameterName"] = state.SpeedParameter,
                    ["SpeedParamter"] = 1f,
                    ["StateSpeed"] = state.Speed,
                    // By it scenes find the controller's own version of a movement.
                    ["ClipName"] = $"{known.Name}_{(movement == known.Stance ? Stances.Replaced : movement.Name)}",
                    ["Length"] = movement.Length,
                    ["FrameRate"] = 30f,
                    ["IsLooping"] = movement.IsLoop,
                };
            }).ToArray(),
        };
    });

    /// <summary>A shot is heard each time that it is fired, a magazine as it is changed, whatever the stance.</summary>
    public static IEnumerable<Dictionary<string, object?>> SoundRows() =>
        from weapon in Weapons.Sounds
        from kind in controllers.Where(kind => kind.Weapon == weapon.Kind)
        from stance in new[] { "", "Normal.", "Stand.", "Kneel." }
        from heard in new[] { (State: AnimatorStateName.AttackIng, weapon.Sound, Volume: 0.7f),
            (State: AnimatorStateName.Reload, Sound: "Reload", Volume: 0.5f) }
        let state = $"{AnimatorController.LayerName}.{stance}{heard.State}"
        select SoundRow(kind.Name, state, heard.Volume, heard.Sound);

    internal static Dictionary<string, object?> SoundRow(string controller, string state, float volume, string clip) => new()
    {
        ["ControllerNameHash"] = XXHashService.CalculateHash(controller),
        ["StateNameHash"] = XXHashService.CalculateHash(state),
        ["StateName"] = state,
        ["IgnoreInterruptPlay"] = true,
        ["Volume"] = volume,
        ["AudioPriority"] = 128,
        ["AudioClipPath"] = new[] { clip },
    };

    /// <summary>
    /// In how many seconds a movement takes over from another one: more for figures that carry much. The attack has a beat of its own.
    /// </summary>
    private static readonly (AnimatorStateName To, float Seconds)[] flows =
    [
        (AnimatorStateName.Idle, 0.18f), (AnimatorStateName.MoveIng, 0.16f), (AnimatorStateName.MoveIngStart, 0.16f),
        (AnimatorStateName.MoveIngEnd, 0.1f), (AnimatorStateName.MoveEnd, 0.12f),
        (AnimatorStateName.MoveJump, 0.1f), (AnimatorStateName.Exs1, 0.12f), (AnimatorStateName.PublicSkill1, 0.12f),
        (AnimatorStateName.VitalHit, 0.06f), (AnimatorStateName.VitalDeath, 0.08f),
        (AnimatorStateName.VictoryStart, 0.18f), (AnimatorStateName.VictoryEnd, 0.09f),
    ];

    private static readonly AnimatorStateName[] left =
    [
        AnimatorStateName.Idle, AnimatorStateName.MoveIng, AnimatorStateName.MoveIngStart, AnimatorStateName.MoveIngEnd,
        AnimatorStateName.MoveEnd, AnimatorStateName.MoveJump, AnimatorStateName.AttackStart,
        AnimatorStateName.AttackIng, AnimatorStateName.AttackDelay, AnimatorStateName.AttackEnd, AnimatorStateName.Reload,
        AnimatorStateName.Exs1, AnimatorStateName.PublicSkill1, AnimatorStateName.VitalHit,
        AnimatorStateName.VictoryStart,
    ];

    public static IEnumerable<Dictionary<string, object?>> Blends()
    {
        WeaponType[] heavy = [WeaponType.RL, WeaponType.RG, WeaponType.MG, WeaponType.MT, WeaponType.Cannon, WeaponType.Vulcan,
            WeaponType.Missile];
        return Enum.GetValues<WeaponType>().Where(weapon => weapon != WeaponType.None).Select(weapon => new Dictionary<string, object?>
        {
            ["Type"] = (int)weapon,
            ["InfoList"] = left.SelectMany(_ => flows, (from, flow) => new Dictionary<string, object?>
            {
                ["From"] = (int)from,
                ["To"] = (int)flow.To,
                // The table counts in lengths of the movement that is left.
                ["Blend"] = flow.Seconds / LengthOf($"{from}") * (heavy.Contains(weapon) ? 1.4f : 1),
            }).ToArray(),
        });
    }

    private static float LengthOf(string state)
    {
        var played = Array.Find(shared, each => each.State == state).Movement ?? state;
        return Array.Find(Poses.All, movement => movement.Name == played)!.Length;
    }
}
