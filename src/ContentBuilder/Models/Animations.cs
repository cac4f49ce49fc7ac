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

    /// <summary>`Own` are a student's own versions of what all do.</summary>
    private sealed record Kind(string Name, string Grip, string Weapon = "", Movement[]? Own = null, Movement? Scene = null)
    {
        public IEnumerable<Movement> All => Poses.All.Select(Play).Concat(Scene != null ? [Scene] : []);

        public Movement Play(Movement movement) =>
            Own != null ? Array.Find(Own, own => own.Replaces == movement.Name) ?? movement : movement;
    }

    private static readonly (string Name, float Reach)[] grips = [("Figure_Long", 0.16f), ("Figure_Short", 0.012f)];

    /// <summary>
    /// Each weapon has a controller of its own: by its name the game finds how it sounds. So has each student with a stance of her own.
    /// </summary>
    private static readonly Kind[] controllers =
        [.. grips.Select(static grip => new Kind(grip.Name, grip.Name)),
            .. Weapons.Sounds.Select(static weapon => new Kind(NameOf(weapon.Kind), GripFor(weapon.Kind), weapon.Kind)),
            .. Character.All.Value.Where(static who => Stances.Of(who) != null).Select(static who =>
                new Kind($"Figure_{who.Id}", GripFor(WeaponOf(who)), WeaponOf(who), Stances.AllOf(who),
                    ExScenes.Of(who)?.Movement(who)))];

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
            var own = controllers.Where(kind => kind.Grip == grip).SelectMany(static kind => kind.Own ?? []);
            Parallel.ForEach(Poses.All.Concat(own).Distinct(), movement =>
            {
                var clip = Poses.Clip(movement, reach);
                clip.Name = $"{grip}_{movement.Name}";
                clip.Events.AddRange(Mouths.EventsOf(movement).Concat(Eyelids.EventsOf(movement)));
                var isFall = movement.Name == "VitalDeath";
                if (isFall)
                    clip.Events.AddRange(Fall(movement.Length));
                output.Text("Animation/" + clip.Name, "clip", clip.Write(), isFall ? [Dust] : []);
            });
        }
        foreach (var kind in controllers)
            output.Text("Animation/" + kind.Name, "animator", Make(kind).Write(),
                [.. kind.All.Select(movement => $"Animation/{kind.Grip}_{movement.Name}")]);
    }

    internal const string Dust = "Effect/Common/FX_Common_Crumble";

    /// <summary>
    /// Heard by bosses only: dust rises where the body meets the ground, and the shade below the feet, the figure's first child, goes.
    /// </summary>
    internal static IEnumerable<ClipEvent> Fall(float length) =>
    [
        new() { Time = 0.4f * length, Operation = "AniEvt_DisableChildRenderer", Argument = 0 },
        new() { Time = 0.7f * length, Operation = "AniEvt_InstantiateFx", Argument = "@" + Dust },
    ];

    /// <summary>All that a figure may be asked to do, and the movement that shows it.</summary>
    private static readonly (string State, string Movement)[] all =
    [
        .. Poses.All.Select(static movement => movement.Name).Where(static name => !name.StartsWith("Kneel_", StringComparison.Ordinal))
            .Select(static name => (name, name)), .. shared,
    ];

    internal static IEnumerable<string> States => all.Select(static state => state.State);

    private static AnimatorController Make(Kind kind)
    {
        var controller = Make(kind.Name, (state, stance) =>
        {
            var movement = Array.Find(all, known => known.State == state).Movement;
            var kneeling = "Kneel_" + movement;
            return ClipOf(kind, stance == "Kneel." && Poses.All.Any(each => each.Name == kneeling) ? kneeling : movement);
        });
        if (kind.Scene != null)
            controller.States.Add(new() { Name = ExScenes.State, ClipName = $"{kind.Grip}_{kind.Scene.Name}" });
        return controller;
    }

    /// <summary>Asks which clip each state plays in a stance.</summary>
    internal static AnimatorController Make(string name, Func<string, string, string> clipOf)
    {
        var controller = new AnimatorController { Name = name };
        foreach (var state in timed)
            controller.Parameters[state] = 1;
        foreach (var (state, _) in all)
        {
            // Behind cover a state has a stance: standing as in the open, or kneeling.
            var hasStance = !state.StartsWith("Cafe_", StringComparison.Ordinal) && !state.StartsWith("DiceRace_", StringComparison.Ordinal);
            foreach (var stance in hasStance ? stances : stances[..1])
                controller.States.Add(new()
                {
                    Name = stance + state,
                    ClipName = clipOf(state, stance),
                    SpeedParameter = timed.Contains(state) ? state : null
                });
        }
        return controller;
    }

    private static readonly string[] stances = ["", "Normal.", "Stand.", "Kneel."];

    private static string ClipOf(Kind kind, string movement) =>
        $"{kind.Grip}_{kind.Play(Array.Find(Poses.All, known => known.Name == movement)!).Name}";

    /// <summary>What the game's tables tell of the controllers: a row for each, with all its states.</summary>
    public static IEnumerable<Dictionary<string, object?>> Rows() => controllers.Select(static known => Row(Make(known), clip =>
    {
        var movement = known.All.Concat(Poses.All).First(movement => clip == $"{known.Grip}_{movement.Name}");
        // By it scenes find the controller's own version of a movement.
        return ($"{known.Name}_{movement.Replaces}", movement.Length, movement.IsLoop);
    }));

    internal static Dictionary<string, object?> Row(AnimatorController controller,
        Func<string, (string Name, float Length, bool IsLoop)> clipOf) => new()
        {
            ["Name"] = controller.Name,
            ["DefaultStateName"] = controller.States[0].Name,
            ["DataList"] = controller.States.Select(state =>
            {
                var cut = state.Name.LastIndexOf('.') + 1;
                var (name, length, isLoop) = clipOf(state.ClipName);
                return new Dictionary<string, object?>
                {
                    ["StateName"] = state.Name[cut..],
                    ["StatePrefix"] = $"{AnimatorController.LayerName}.{state.Name[..cut]}",
                    ["StateNameWithPrefix"] = state.Path,
                    ["SpeedParameterName"] = state.SpeedParameter,
                    ["SpeedParamter"] = 1f,
                    ["StateSpeed"] = state.Speed,
                    ["ClipName"] = name,
                    ["Length"] = length,
                    ["FrameRate"] = 30f,
                    ["IsLooping"] = isLoop,
                };
            }).ToArray(),
        };

    /// <summary>A shot is heard each time that it is fired, a magazine as it is changed, whatever the stance.</summary>
    public static IEnumerable<Dictionary<string, object?>> SoundRows() =>
        from weapon in Weapons.Sounds
        from name in controllers.Where(kind => kind.Weapon == weapon.Kind).Select(static kind => kind.Name)
            .Concat(Boss.All.Value.Where(boss => WeaponOf(boss.Who) == weapon.Kind).Select(static boss => boss.Name))
        from stance in stances
        from heard in new[] { (State: AnimatorStateName.AttackIng, weapon.Sound, Volume: 0.7f),
            (State: AnimatorStateName.Reload, Sound: "Reload", Volume: 0.5f) }
        let state = $"{AnimatorController.LayerName}.{stance}{heard.State}"
        select SoundRow(name, state, heard.Volume, heard.Sound);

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
