/*
 * Registers named scenes that lay out student portraits for screenshots. Each scene pairs
 * portraits with actions that set their mood and passes both to Show, which clones them into a
 * centred grid; ShowOne instead sets a single student's 3D figures beside her portrait and faces.
 * Both begin with Empty, which closes the open interface and gives a fresh panel, and scale that
 * panel to the visible height. Register has to run before the scenes can be asked for by name.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Portraits as `./play --shot` shows them: to be looked at often, so that they stay alive.</summary>
internal static class PortraitShots
{
    /// <summary>
    /// The least number of columns; Show widens the row when the cast needs more.
    /// </summary>
    private const int Row = 5;
    /// <summary>
    /// Sizes in the panel's own units: Width and Height are the steps from one portrait to the
    /// next, and Rows is the visible height at which the panel has scale 1.
    /// </summary>
    private const float Scale = 0.8f, Width = 560, Height = 790, Waist = 30, Rows = 1665;
    private static readonly string[] Faces = ["00", "02", "03", "04", "05", "06", "07", "S2_01"];

    public static void Register()
    {
        Shots.Register("Students", static () =>
        {
            // With a name given, only she is shown. Otherwise the students are listed twice, the
            // first time merely to get one action for each.
            if (Shots.Who != null)
                ShowOne(Shots.Who);
            else
                Show(Students().Select<PortraitSpineCharacter, Action<PortraitSpineCharacter>>(static _ => static portrait =>
                    portrait.PlayUIDefaultAnimation()), Students());
        });
        Shots.Register("Faces", static () =>
            Show(Faces.Select<string, Action<PortraitSpineCharacter>>(static face => portrait => portrait.PlayTalkAnimation(face)),
                Faces.Select(static _ => Ren())));
        Shots.Register("Looks", static () => Show(
            [
                static she => she.InitForScenario("02", ScenarioCharacterShapes.None, false),
                static she => she.InitForScenario("03", ScenarioCharacterShapes.None, true),
                static she => she.InitForScenario("04", ScenarioCharacterShapes.Signal, false),
                static she => she.InitForScenario("05", ScenarioCharacterShapes.BlackSilhouette, false),
                static she => she.SetFadeForScenario(PortraitSpineCharacter.ScenarioCharacterFade.FADE_IN),
            ],
            Enumerable.Range(0, 5).Select(static _ => Ren())));
        // One line, an eighth of a second later from each to the next.
        Shots.Register("Speech", static () =>
            Show(Enumerable.Range(0, 10).Select<int, Action<PortraitSpineCharacter>>(static i => portrait =>
        {
            portrait.PlayTalkAnimation("02");
            DataManager.Need<SpineLipsyncData>().Repository!.TryPlayLipsync("02", "Ren_Lobby_1", portrait);
            // Stepped by hand and then stopped, so each portrait holds its own moment of the line:
            // the first at 0.05 s, the last, with i = 9, at 1.175 s.
            portrait.SkeletonAnimation!.Step(0.05f + i * 0.125f);
            portrait.SkeletonAnimation.Speed = 0;
        }), Enumerable.Range(0, 10).Select(static _ => Ren())));
    }

    /// <summary>
    /// An id without a row, or a portrait that doesn't load, gives null, and OfType drops it. The
    /// sequence is lazy: portraits are loaded as it is walked through, and again on a second walk.
    /// </summary>
    private static IEnumerable<PortraitSpineCharacter> Students() =>
        DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter()
        .Select(static id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row)
            ? ResourceService.LoadSync<PortraitSpineCharacter>(row.SpineResourceName) : null).OfType<PortraitSpineCharacter>();

    private static PortraitSpineCharacter Ren() => Portrait("Ren");

    private static PortraitSpineCharacter Portrait(string name) =>
        ResourceService.LoadSync<PortraitSpineCharacter>("UIs/03_Scenario/02_Character/CharacterSpine_" + name)!;

    private static Panel Empty()
    {
        // Closed first, so that no open window lies over the portraits.
        UIManager.Instance.CloseAll();
        return new SceneObject("Portraits",
            UIManager.Instance.screenRoot.Transform)
        { Layer = UIManager.Instance.screenRoot.SceneObject.Layer }.AddComponent<Panel>();
    }

    /// <summary>Her figure from both sides, her portrait, and all her faces.</summary>
    private static void ShowOne(string name)
    {
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 22;
        eye.NarrowestAspect = 16 / 9f;
        eye.Clear = CameraClear.Sky;
        eye.Transform.LocalPosition = new Vector3(0, 1, 4.9f);
        // Turned only after it has been placed, since the direction depends on where the camera
        // stands.
        eye.Transform.LookAt(new Vector3(0, 0.78f, 0));
        // Turns are in radians: 0.2 is about 11 degrees, and pi is half a turn, which shows the
        // other side.
        foreach (var (place, turn) in new[] { (-1.28f, 0.2f), (-0.64f, MathF.PI) })
        {
            var figure = FigureShots.Figure(name);
            figure.Transform.Position = new Vector3(place, 0, 0);
            figure.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, turn);
            figure.GetComponent<Animator>()!.Play("Idle", 0);
        }
        var panel = Empty();
        // Unlike in Show, the scale isn't held at 1, so a taller view enlarges the panel. Without
        // an interface root it is Rows / Rows = 1.
        panel.Transform.LocalScale = new Vector3((InterfaceRoot.Current?.VisibleHeight ?? Rows) / Rows);
        Add(1.5f, 60, -780).PlayUIDefaultAnimation();
        // Three columns, filled row by row. Face 4 has column 4 % 3 = 1 and row 4 / 3 = 1, so it
        // stands at x = 1010, y = -265; eight faces make rows of 3, 3 and 2.
        for (var i = 0; i < Faces.Length; i++)
            Add(0.5f, 700 + i % 3 * 310, 270 - i / 3 * 535).PlayTalkAnimation(Faces[i]);

        PortraitSpineCharacter Add(float size, float x, float y)
        {
            var portrait = SceneObject.Instantiate(Portrait(name), panel.Transform);
            portrait.Transform.LocalScale = new Vector3(size);
            portrait.Transform.LocalPosition = new Vector3(x, y, 0);
            return portrait;
        }
    }

    private static void Show(IEnumerable<Action<PortraitSpineCharacter>> moods, IEnumerable<PortraitSpineCharacter> who)
    {
        var panel = Empty();
        // Zip stops at the shorter sequence, so moods and portraits must be equal in number for
        // all to appear. The list is made once because it is both counted and walked through.
        var cast = moods.Zip(who).ToList();
        // Two rows of whole heads, however low the window and however many they are.
        var row = Math.Max(Row, (cast.Count + 1) / 2);
        // With 13 portraits a row holds (13 + 1) / 2 = 7, and the panel shrinks by 5/7 to keep the
        // width of five. The float comes first, so nothing is lost to integer division.
        panel.Transform.LocalScale = new Vector3(Math.Min(1, (InterfaceRoot.Current?.VisibleHeight ?? Rows) / Rows) * Row / row);
        var number = 0;
        foreach (var (mood, template) in cast)
        {
            var portrait = SceneObject.Instantiate(template, panel.Transform);
            portrait.Transform.LocalScale = new Vector3(Scale);
            // Centred around x = 0: in a row of five the columns lie at -1120, -560, 0, 560 and
            // 1120. number / row is an integer division, so the first row is at y = 30 and the
            // second at -760.
            portrait.Transform.LocalPosition = new Vector3((number % row - (row - 1) / 2f) * Width, Waist - number / row * Height, 0);
            // Applied to the clone, not the template, so the same student can appear several times
            // with different moods.
            mood(portrait);
            number++;
        }
    }
}
