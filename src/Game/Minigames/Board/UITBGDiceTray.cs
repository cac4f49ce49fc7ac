using System.Collections;
using System.Numerics;

namespace Zorv.Minigames;

/// <summary>The four dice of the team: they are thrown over the picture of what it has met, and lie there until the next throw.</summary>
public sealed class UITBGDiceTray : Behaviour
{
    /// <summary>Seconds: the first die's flight, how much longer each further one flies, and how long the result is looked at.</summary>
    private const float Flight = 0.65f, Later = 0.14f, Look = 0.45f, Pop = 0.15f;

    [Bind] public List<UITBGDie> Dices = [];
    [Bind] public Label SumLabel = null!, TargetLabel = null!;

    /// <summary>What the wanted numbers mean, and whose dice are thrown, until the first throw.</summary>
    [Bind] public Label Rule = null!;

    /// <summary>By the throw's result.</summary>
    [Bind] public List<SceneObject> Verdicts = [];

    public bool IsThrowing { get; private set; }

    public void Rest()
    {
        Lay(isThrown: false);
        Rule.Text = BoardWords.RuleOf(TBGTask.SaveDB.Player);
        for (var i = 0; i < Dices.Count; i++)
            Dices[i].Lie(Dices.Count + 2 - i);
        ShowVerdict(null);
    }

    private void Lay(bool isThrown)
    {
        SceneObject.SetActive(true);
        Rule.SceneObject.SetActive(!isThrown);
        SumLabel.SceneObject.SetActive(isThrown);
        TargetLabel.SceneObject.SetActive(isThrown);
    }

    public void Hide() => SceneObject.SetActive(false);

    public IEnumerator CoThrow(IReadOnlyList<int> faces, int target, TBGDiceRollResult result)
    {
        IsThrowing = true;
        Lay(isThrown: true);
        ShowVerdict(null);
        TargetLabel.Text = ScreenLooks.Localize("TBG_Wanted", target);
        SoundManager.Instance.PlayUISound("EVENT_DICE");
        var shown = -1;
        var end = Flight + Later * (Dices.Count - 1);
        for (var time = 0f; time < end && this != null; time += Time.Delta)
        {
            var sum = 0;
            for (var i = 0; i < Dices.Count; i++)
                sum += Dices[i].Fly(time / (Flight + Later * i), faces.ElementAtOrDefault(i));
            if (sum != shown)
                SumLabel.Text = sum == 0 ? "" : $"{sum}";
            shown = sum;
            yield return null;
        }
        if (this == null)
            yield break;
        for (var i = 0; i < Dices.Count; i++)
            Dices[i].Lie(faces.ElementAtOrDefault(i));
        SumLabel.Text = $"{faces.Sum()}";
        ShowVerdict(result);
        for (var time = 0f; time < Look && this != null; time += Time.Delta)
        {
            Verdicts[(int)result].Transform.LocalScale = new Vector3(1 + 0.6f * Math.Max(0, 1 - time / Pop));
            yield return null;
        }
        IsThrowing = false;
    }

    private void ShowVerdict(TBGDiceRollResult? result)
    {
        for (var i = 0; i < Verdicts.Count; i++)
            Verdicts[i].SetActive(i == (int?)result);
    }
}

/// <summary>A die with six faces, seen from above.</summary>
public sealed class UITBGDie : Behaviour
{
    private const float Turns = 2.25f, Height = 420, Away = 900;

    /// <summary>Which of the seven places a face fills: two columns of three, and the middle.</summary>
    private static readonly string[] faces = ["", "   x   ", "x     x", "x  x  x", "x x x x", "x xxx x", "xxx xxx"];

    [Bind] public SceneObject Body = null!;
    [Bind] public List<SceneObject> Pips = [];

    private int shown;

    public void Lie(int face)
    {
        Show(face);
        Body.Transform.LocalPosition = Vector3.Zero;
        Body.Transform.LocalEuler = Vector3.Zero;
    }

    /// <summary>One die on its way from the right edge, 0 to 1, with three bounces. Answers its number once it lies there.</summary>
    public int Fly(float way, int face)
    {
        if (way >= 1)
        {
            Lie(face);
            return face;
        }
        var left = 1 - way;
        Body.Transform.LocalPosition = new Vector3(Away * left * left, Height * left * MathF.Abs(MathF.Cos(way * MathF.PI * 2.5f)), 0);
        var turn = Turns * left * left;
        Body.Transform.LocalEuler = new Vector3(0, 0, -360 * turn);
        // Each quarter of a turn brings another face up, the last one its own.
        Show((face + 5 * (int)(turn * 4)) % 6 is var number && number == 0 ? 6 : number);
        return 0;
    }

    private void Show(int face)
    {
        if (face == shown || face < 0 || face >= faces.Length)
            return;
        shown = face;
        for (var i = 0; i < Pips.Count; i++)
            Pips[i].SetActive(i < faces[face].Length && faces[face][i] == 'x');
    }
}
