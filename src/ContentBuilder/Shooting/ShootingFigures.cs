/*
 * Describes the animations, sounds and models of the section shooter's fighters, mostly from two
 * tables, weapons and states. WriteControllers makes an animator for each weapon, Rows and
 * SoundRows tell the game's tables about the same animators, and Write makes the figures, each
 * pointing to the animator of its weapon. The name from Controller ties all of them together, so
 * it has to be the same everywhere.
 */
using System.Text;
using Zorv.Core;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// The fighters of the section shooter, "Character/Saffi_Shooting" and so on. Each kind of weapon has a controller of its own, which tells
/// when in a movement the shot comes.
/// </summary>
public static class ShootingFigures
{
    /// <summary>
    /// Write picks the characters whose Id is in this list. A name that no character has is passed
    /// over without an error.
    /// </summary>
    public static readonly string[] Names = ["Saffi", "Isolde", "Pell", "Ragbag", "Visor", "Pailer", "Sentry", "Telly", "Lanternking"];

    /// <summary>
    /// `Aim` is the seconds from the beginning of an attack to its shot: heavy weapons are aimed first, and enemies give a warning. Enemies
    /// don't speak.
    /// </summary>
    private static readonly (string Weapon, float Aim, string Sound, string? Student)[] weapons =
    [
        ("machinegun", 0.1f, "Shot_SMG", "Saffi"), ("sniper", 0.35f, "Shot_SR", "Isolde"), ("launcher", 0.35f, "Shot_GL", "Pell"),
        ("bat", 0.45f, "Hit", null), ("rifle", 0.6f, "Shot_AR", null), ("shotgun", 0.7f, "Shot_SG", null), ("smg", 0.6f, "Shot_HG", null),
    ];

    /// <summary>A public skill is announced by its pose for so long.</summary>
    private const float Announcement = 0.9f;

    /// <summary>
    /// The first entry becomes the default state in Rows. A movement has to be the name of one in
    /// Poses.All, and states may share one, as Idle and None do.
    /// </summary>
    private static readonly (string State, string Movement)[] states =
    [
        ("Idle", "Idle"), ("Attack", "AttackIng"), ("Move", "MoveIng"), ("Die", "VitalDeath"), ("PublicSkill1", "Exs1"),
        ("PublicSkill2", "Callsign"), ("PublicSkill3", "VictoryEnd"), ("Delay", "AttackDelay"), ("None", "Idle"),
    ];

    private static string Controller(string weapon) => "Shooting_" + weapon;

    public static void WriteControllers(Output output)
    {
        // The clips are listed as what the animator refers to. Idle serves two states, so Distinct
        // leaves eight clips for nine states.
        foreach (var (weapon, _, _, _) in weapons)
            output.Text("Animation/" + Controller(weapon), "animator", Make(weapon).Write(),
                [.. states.Select(state => $"Animation/{Grip(weapon)}_{state.Movement}").Distinct()]);
    }

    /// <summary>
    /// The bat takes its clips from Figure_Short, and for the others Animations.GripOf decides.
    /// Weapons with the same grip play the same clips and differ only in their controllers.
    /// </summary>
    private static string Grip(string weapon) => weapon == "bat" ? "Figure_Short" : Animations.GripOf(weapon);

    private static AnimatorController Make(string weapon)
    {
        var controller = new AnimatorController { Name = Controller(weapon) };
        foreach (var (state, movement) in states)
        {
            // Attack and Delay each get a speed parameter named after the state, which starts at
            // 1. The other states have none.
            var speed = state is "Attack" or "Delay" ? state : null;
            if (speed != null)
                controller.Parameters[speed] = 1;
            controller.States.Add(new() { Name = state, ClipName = $"{Grip(weapon)}_{movement}", SpeedParameter = speed });
        }
        return controller;
    }

    /// <summary>What the game's tables tell of the controllers.</summary>
    public static IEnumerable<Dictionary<string, object?>> Rows() => weapons.Select(static weapon => new Dictionary<string, object?>
    {
        ["Name"] = Controller(weapon.Weapon),
        ["DefaultStateName"] = states[0].State,
        ["DataList"] = states.Select(state =>
        {
            var movement = Array.Find(Poses.All, movement => movement.Name == state.Movement)!;
            // Seconds from the start of the state to its shot event, or -1 for no event. For the
            // sniper, Attack gives 0.35 and the public skills 0.9, while Idle gives -1 and so an
            // empty list.
            var shot = state.State == "Attack" ? weapon.Aim : state.State.StartsWith("Public", StringComparison.Ordinal) ? Announcement : -1;
            return new Dictionary<string, object?>
            {
                ["StateName"] = state.State,
                ["StatePrefix"] = AnimatorController.LayerName + ".",
                ["StateNameWithPrefix"] = $"{AnimatorController.LayerName}.{state.State}",
                ["SpeedParamter"] = 1f,
                ["StateSpeed"] = 1f,
                ["ClipName"] = $"{Controller(weapon.Weapon)}_{movement.Name}",
                ["Length"] = movement.Length,
                ["FrameRate"] = 30f,
                ["IsLooping"] = movement.IsLoop,
                ["Events"] = shot < 0 ? [] : new[] { new Dictionary<string, object?> { ["Name"] = "AniEvt_Shot", ["Time"] = shot } },
            };
        }).ToArray(),
    });

    /// <summary>Every shot is heard, a skill's announcement, and a student that falls.</summary>
    public static IEnumerable<Dictionary<string, object?>> SoundRows()
    {
        // A student's weapon yields five rows: the shot, three skills and the fall. An enemy's
        // ends after four, because the fall needs a voice.
        foreach (var (weapon, _, sound, student) in weapons)
        {
            yield return Animations.SoundRow(Controller(weapon), "AniEvtShot", 0.5f, sound);
            for (var skill = 1; skill <= 3; skill++)
                yield return Animations.SoundRow(Controller(weapon), $"{AnimatorController.LayerName}.PublicSkill{skill}", 0.6f, "Skill");
            if (student == null)
                continue;
            var fall = Animations.SoundRow(Controller(weapon), $"{AnimatorController.LayerName}.Die", 1, "Defeat");
            fall["VoiceNamePrefix"] = student;
            fall["VoiceHash"] = new[] { XXHashService.CalculateHash("Defeat") };
            yield return fall;
        }
    }

    public static void Write(Output output)
    {
        foreach (var who in Character.All.Value.Where(static who => Names.Contains(who.Id)))
        {
            // The weapon has to be one of the table above, since WriteControllers makes no other
            // controllers.
            var (model, weapon) = ("Models/Figure_" + who.Id, who.Word("weapon", "none"));
            var controller = "Animation/" + Controller(weapon);
            var bones = new StringBuilder();
            Objects.Bones(bones, -1, "  ", BattleObjects.Muzzle(weapon), static _ => false);
            // The empty last line of the literal ends the sprite's line. Without it the first bone
            // would be written onto the same line. The arguments after the text repeat the assets
            // that it refers to.
            output.Text($"Character/{who.Id}_Shooting", "ui", $"""
                node {who.Id}_Shooting
                  + Character  BodyBone=Bip001 HeadBone="Bip001 Head" ShotBone=Muzzle
                  + CharacterTilePhysics
                  + MeshRenderer  Mesh={model} Texture={model}_Texture
                  + Animator  Controller={controller}
                  + CapsuleCollider  Center=0,0.6,0 Radius=0.35 Height=1.8 IsTrigger
                  node Shade  at=0,0.03,0 angles=90,0,0
                    + SpriteRenderer  Texture=Effect/Sprite/Disc Size=0.66x0.5 Color=2A2E5C80

                """ + bones, model, model + "_Texture", controller, "Effect/Sprite/Disc");
        }
    }
}
