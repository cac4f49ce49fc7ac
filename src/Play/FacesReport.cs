/*
 * Fights a fixed list of battles in a hidden window and prints, for each and for all together, how
 * often the students' faces could be seen. Run prepares content and tables, then hands each stage
 * to Watch, which passes frames and calls Look at intervals while the fight is on. Look measures
 * each living student against the camera, the skill cards and the other figures, and adds the
 * result to the Count that Watch returns.
 */
using System.Numerics;
using Zorv.App;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// `./play --headless --faces`: fights eight battles that fight themselves, looks at them twice a second and tells how often one sees a
/// student's face, how often she has left the picture, and how often she stands behind the cards.
/// </summary>
internal static class FacesReport
{
    /// <summary>
    /// Seconds of unscaled time: the pause between two looks, and the longest that one battle is
    /// watched. That makes about 400 looks at most, each of which counts every living student once.
    /// </summary>
    private const float Apart = 0.5f, Longest = 200;

    /// <summary>Degrees between her nose and the viewer: a little more than a profile still shows an eye.</summary>
    private const float Profile = 100;

    /// <summary>Each of the six views at least once.</summary>
    private static readonly (string Stage, BattleTypes Type)[] battles =
    [
        ("Street_1", BattleTypes.None), ("Street_3", BattleTypes.None), ("Park_1", BattleTypes.None), ("Harbour_1", BattleTypes.None),
        ("Harbour_Boss", BattleTypes.None), ("Arena_1", BattleTypes.None), ("Raid_King_1", BattleTypes.SingleRaid),
        ("Prologue_1", BattleTypes.None),
    ];

    private sealed class Count
    {
        /// <summary>
        /// Turned counts faces turned towards the viewer. The tallies overlap, as one face can be
        /// both outside and behind a card, so the shares need not add up to 100 %.
        /// </summary>
        public int All, Turned, Seen, Outside, Covered;

        public void Add(Count other)
        {
            All += other.All;
            Turned += other.Turned;
            Seen += other.Seen;
            Outside += other.Outside;
            Covered += other.Covered;
        }

        public override string ToString()
        {
            return $"{All,6}{Share(Turned)}{Share(Seen)}{Share(Outside)}{Share(Covered)}";
            // Without any looks it divides by 1 and shows 0.0 %; 7 of 40 shows 17.5 %. Nine places
            // and the sign fill the eleven columns of the headings in Run.
            string Share(int some) => $"{100.0 * some / Math.Max(1, All),9:0.0} %";
        }
    }

    public static int Run(Options options)
    {
        using var window = new Window(new WindowOptions(Entry.Title) { Width = options.Width, Height = options.Height, IsHidden = true });
        BattleView.Take(new BuiltContent());
        Folders.BuiltIn = WorldBuilder.PackBuiltIn();
        SampleBattle.LoadTables();
        Time.TargetFrameRate = 0;
        Console.WriteLine($"{"",-14}{"looks",6}{"turned",11}{"seen",11}{"outside",11}{"by cards",11}");
        var all = new Count();
        foreach (var (stage, type) in battles)
        {
            var count = Watch(stage, type, options.Seed);
            Console.WriteLine($"{stage,-14}{count}");
            all.Add(count);
        }
        Console.WriteLine($"{"all",-14}{all}");
        return 0;
    }

    private static Count Watch(string stage, BattleTypes type, int seed)
    {
        Scenes.Load(stage, () => BattleView.Open(SampleBattle.Create(stage, seed, type: type)!, isAuto: true), SceneMode.Single);
        var count = new Count();
        // A fight that reaches no end is given up after Longest, and its looks so far still count.
        for (var (begun, next) = (Time.UnscaledNow, 0f); Time.UnscaledNow < begun + Longest; Thread.Sleep(0))
        {
            SilentWalk.PassFrame();
            // Null until the battle's task exists. The test for InBattle then skips the frame, so
            // Look gets a real handler.
            var handler = TaskManager.IsAlive ? TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler as BattleSceneHandler : null;
            if (handler?.BattleState is BattleSceneState.Ending or BattleSceneState.ShowResult)
                break;
            // A skill's own scene looks from elsewhere.
            if (handler?.BattleState != BattleSceneState.InBattle || SkillTimelinePlayer.IsShowing || Camera.Main == null
                || Time.UnscaledNow < next)
                continue;
            next = Time.UnscaledNow + Apart;
            Look(handler, UIManager.Instance.GameCamera, count);
        }
        return count;
    }

    private static void Look(BattleSceneHandler handler, Camera camera, Count count)
    {
        // Both sides are kept, since an enemy can hide a student too. Hides reads the head bone
        // unchecked, so figures without one must stay out.
        var figures = handler.ActorComponent.Actors.Where(static actor =>
            actor != null && actor.HeadBone != null && actor.Character is { Alive: true }).ToArray();
        var cards = UIManager.Instance.Get<UIBattle>()?.SkillCards.Where(static card => card.SceneObject.ActiveInHierarchy)
            .Select(static card => card.GetComponentInChildren<Widget>()?.WorldCorners).OfType<Vector3[]>().ToArray() ?? [];
        foreach (var student in figures.Where(static actor =>
            actor.Character is { GroupTag: GroupTag.Group01, TacticEntityType: Tables.TacticEntityType.Student }))
        {
            var head = student.HeadBone!.Transform;
            var from = camera.Transform.Position;
            // Undoing the head's rotation gives the way to the viewer in the head's own axes, Z
            // ahead and X sideways. The angle leaves out the height: a viewer straight ahead gives
            // 0, X = 1 with Z = 0 gives 90, and X = 1 with Z = -0.1 about 95.7, still within
            // Profile.
            var way = Vector3.Transform(from - head.Position, Quaternion.Conjugate(head.Rotation));
            var turn = MathF.Abs(MathF.Atan2(way.X, way.Z)) * 180 / MathF.PI;
            // The eye on the viewer's side, as the sign of X picks it.
            var eye = head.Position + Vector3.Transform(new(MathF.Sign(way.X) * 0.12f, 0.15f, 0.17f), head.Rotation);
            var isTurned = turn <= Profile;
            var place = camera.WorldToViewport(eye);
            var isOutside = place is not { X: > 0 and < 1, Y: > 0 and < 1 };
            var isCovered = IsBehindCards(cards, camera.WorldToScreen(eye)) || IsBehindCards(cards, camera.WorldToScreen(student.Transform.Position));
            count.All++;
            count.Turned += isTurned ? 1 : 0;
            count.Outside += isOutside ? 1 : 0;
            count.Covered += isCovered ? 1 : 0;
            // Others are searched last, only for a face that has passed the cheaper tests.
            count.Seen += isTurned && !isOutside && !isCovered && !figures.Any(other => other != student && Hides(other, from, eye)) ? 1 : 0;
        }
    }

    /// <summary>Somebody's head or body lies on the way from the viewer to the eye.</summary>
    private static bool Hides(CharacterVisual other, Vector3 from, Vector3 eye)
    {
        var head = other.HeadBone!.Transform.Position + new Vector3(0, 0.2f, 0);
        return Lies(head, 0.23f) || Lies(Vector3.Lerp(other.Transform.Position, head, 0.5f), 0.17f);

        bool Lies(Vector3 middle, float radius)
        {
            var way = eye - from;
            // The point of the line nearest to the middle, as a share of the way from viewer to
            // eye. With the eye 10 ahead and a middle 4 ahead and 0.2 aside it is 0.4, and the
            // distance 0.2 hides the eye for a radius of 0.23 but not for 0.17. A share of 1 means
            // that the middle lies level with the eye or beyond it, where it hides nothing.
            var near = Math.Clamp(Vector3.Dot(middle - from, way) / way.LengthSquared(), 0, 1);
            return near < 1 && Vector3.Distance(from + way * near, middle) < radius;
        }
    }

    private static bool IsBehindCards(Vector3[][] cards, Vector3 place) => Array.Exists(cards, corners =>
    {
        // Corners 0 and 2 are taken as the lowest and the highest, and are brought to the screen
        // to be comparable with the place.
        var (low, high) = (InterfaceRoot.WorldToScreen(corners[0]), InterfaceRoot.WorldToScreen(corners[2]));
        return place.X > low.X && place.X < high.X && place.Y > low.Y && place.Y < high.Y;
    });
}
