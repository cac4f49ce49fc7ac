/*
 * Runs the board of a dice race: it fills the nodes with what they hold and moves the player's
 * piece around the closed track. Initialize must come first, since it gathers nodes and guests and
 * places the pawn. CoMove then walks node by node and waits for the caller's routines when a lap
 * ends or the move stops on a special node. The index of the current node is shared by placing,
 * walking and highlighting, and changes only when the piece is set on a node.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// The board of a dice race: a closed track through its nodes, and the piece that runs along it. Its template lies flat; its root turns it
/// towards the camera.
/// </summary>
public sealed class DiceRaceNodeController : Behaviour
{
    [Bind] public SceneObject playerRoot = null!;

    /// <summary>Units a second.</summary>
    [Authored] public float playerSpeedMove = 6;

    [Authored] public float pieceScale = 1.5f;

    private DiceRaceNode[] nodes = [];
    private DiceRacePlayer[] guests = [];
    private DiceRacePlayer pawn = null!;
    /// <summary>
    /// Index of the node where the pawn stands, or which it is just leaving. PlaceOn clamps it and
    /// CoStep wraps it, so it stays within the nodes.
    /// </summary>
    private int at;

    /// <summary>The pawn stands on the node; each node says what it holds.</summary>
    public void Initialize(DiceRacePlayer pawn, int node, List<EventContentDiceRaceNodeInfo> infos, DiceRaceParceUnit parcelTemplate)
    {
        this.pawn = pawn;
        nodes = [.. GetComponentsInChildren<DiceRaceNode>()];
        // The pawn is left out, so that it doesn't greet itself.
        guests = [.. GetComponentsInChildren<DiceRacePlayer>().Where(player => player != pawn)];
        // Stops at the shorter of the two: nodes without an info get no parcel, and infos without
        // a node are ignored. Each node gets its own copy of the template.
        for (var i = 0; i < Math.Min(nodes.Length, infos.Count); i++)
            nodes[i].SetNodeData(infos[i], Utility.InstanceWithTemplate(parcelTemplate, parcelTemplate.Transform.Parent!));
        PlaceOn(node);
    }

    public void PlaceOn(int node)
    {
        if (nodes.Length == 0)
            return;
        // A number off the board lands on the nearest end: with 12 nodes, 15 becomes 11.
        at = Math.Clamp(node, 0, nodes.Length - 1);
        pawn.Transform.LocalPosition = PlaceOf(at);
        // Aims a tenth of the way towards the next node. The node's own place would give no
        // direction to face.
        pawn.Face(PointAt(at, 0.1f));
        ShowParcel();
    }

    private void ShowParcel()
    {
        for (var i = 0; i < nodes.Length; i++)
            nodes[i].ShowParcel(i == at);
    }

    /// <summary>
    /// Wraps around the closed track: with 12 nodes, -1 gives 11 and 13 gives 1. The length is
    /// added first because the remainder of a negative number is negative in C#.
    /// </summary>
    private Vector3 PlaceOf(int node) => nodes[(node + nodes.Length) % nodes.Length].Transform.LocalPosition;

    /// <summary>A smooth curve through all nodes: that share of the way from one to the next.</summary>
    private Vector3 PointAt(int node, float t)
    {
        var (before, from, to, after) = (PlaceOf(node - 1), PlaceOf(node), PlaceOf(node + 1), PlaceOf(node + 2));
        var (t2, t3) = (t * t, t * t * t);
        // A cubic Hermite curve whose tangent at a node is half the way between its two
        // neighbours, so the direction doesn't jump from one step to the next. It gives the first
        // node at t = 0 and the next at t = 1. For places 0, 1, 2, 3 on a line, t = 0.5 gives 1.5.
        return (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * (to - before) / 2 + (3 * t2 - 2 * t3) * to + (t3 - t2) * (after - from) / 2;
    }

    /// <summary>As many nodes on. Past the last one a lap ends; a special node has somebody that greets.</summary>
    public IEnumerator CoMove(int count, Func<IEnumerator> lapEnded, Func<IEnumerator> specialReached)
    {
        // Too few nodes for a track: the move ends at once, and neither callback runs.
        if (nodes.Length < 3)
            yield break;
        var hasFinished = false;
        for (var left = count; left > 0; left--)
        {
            pawn.Play(DiceRacePlayer.Run);
            SoundManager.Instance.PlayUISound("EVENT_STEP");
            yield return CoStep();
            // Node 0 is the finish. From node 10 of 12, a count of 4 goes 11, 0, 1, 2, and the
            // lap's end is waited for at 0 before the last two steps.
            hasFinished = at == 0;
            if (!hasFinished)
                continue;
            Greet(DiceRacePlayer.Finish);
            yield return pawn.CoPlay(DiceRacePlayer.Finish);
            yield return lapEnded();
        }
        // A move that ends on node 0 has already played its finish, so the stop animation is left
        // out.
        if (!hasFinished)
            yield return pawn.CoPlay(DiceRacePlayer.RunEnd);
        pawn.Play(DiceRacePlayer.Idle);
        // Only the node where the move stops counts; special nodes passed on the way do nothing.
        if (nodes[at].DiceRaceNodeType != EventContentDiceRaceNodeType.SpecialRewardNode)
            yield break;
        Greet(DiceRacePlayer.Reward);
        yield return specialReached();
    }

    private void Greet(string state)
    {
        // Started but not waited for, so guests play alongside the pawn.
        foreach (var guest in guests)
            guest.StartRoutine(guest.CoGreet(state));
    }

    private IEnumerator CoStep()
    {
        // The straight distance sets the pace: 3 units at a speed of 6 take half a second. Two
        // nodes in the same place give 0, which skips the loop and so the division.
        var length = Vector3.Distance(PlaceOf(at), PlaceOf(at + 1));
        for (var walked = 0f; walked < length; walked += playerSpeedMove * Time.Delta)
        {
            var place = PointAt(at, walked / length);
            // Must come before the move, as Face takes the direction from the current position to
            // the new one.
            pawn.Face(place);
            pawn.Transform.LocalPosition = place;
            yield return null;
        }
        // The loop ends short of the node, so the pawn is set on it exactly. After the last index
        // the count goes back to 0.
        at = (at + 1) % nodes.Length;
        pawn.Transform.LocalPosition = PlaceOf(at);
        ShowParcel();
    }
}

public sealed class DiceRaceNode : Behaviour
{
    private DiceRaceParceUnit? diceRaceParceUnit;

    public EventContentDiceRaceNodeType DiceRaceNodeType { get; private set; }

    public void SetNodeData(EventContentDiceRaceNodeInfo info, DiceRaceParceUnit parcel)
    {
        DiceRaceNodeType = info.NodeType;
        diceRaceParceUnit = parcel;
        parcel.SetData(info, Transform);
    }

    /// <summary>
    /// Nodes that got no info have no parcel and skip this.
    /// </summary>
    public void ShowParcel(bool isHere) => diceRaceParceUnit?.Highlight(isHere);
}

/// <summary>What a node brings, floating above it. The one of the node where the piece stands is larger.</summary>
public sealed class DiceRaceParceUnit : Behaviour
{
    private static readonly Vector3 besideHead = new(150, 15, 0);

    [Bind] public SceneObject itemObject = null!, plusObject = null!;
    [Bind] public Picture itemTexture = null!;
    [Bind] public Label itemAmount = null!, plusAmount = null!;

    public void Highlight(bool isHere)
    {
        GetComponent<TweenScale>()?.Play(isHere);
        if (GetComponent<FloatingUIPositionComponent>() is FloatingUIPositionComponent floating)
            floating.LocalPositionOffset = isHere ? besideHead : Vector3.Zero;
    }

    public void SetData(EventContentDiceRaceNodeInfo info, Transform node)
    {
        // A node that moves the piece on shows its bonus steps instead of a reward. Any other node
        // without rewards shows neither.
        var reward = info.NodeType == EventContentDiceRaceNodeType.MoveForwardNode ? null : info.Rewards.FirstOrDefault();
        // Switches the copy on, so the template itself can stay hidden.
        SceneObject.SetActive(true);
        plusObject.SetActive(info.NodeType == EventContentDiceRaceNodeType.MoveForwardNode);
        plusAmount.Text = $"+{info.BonusMove}";
        itemObject.SetActive(reward != null);
        if (reward != null)
        {
            UIService.SetParcelTexture(itemTexture, null, reward, out var shown);
            itemAmount.Text = string.Create(CultureInfo.InvariantCulture, $"x{shown.Amount}");
        }
        GetOrAddComponent<WidgetFloater>().Initialize(node, Vector3.Zero, Vector3.Zero);
    }
}

/// <summary>A figure on the board.</summary>
public sealed class DiceRacePlayer : Behaviour
{
    public const string Idle = "DiceRace_Idle", Run = "DiceRace_Run", RunEnd = "DiceRace_Run_End", Finish = "DiceRace_Finish",
        Reward = "DiceRace_Reward";

    private const float TurnRate = 14;

    protected override void OnEnable() => Play(Idle);

    /// <summary>One that doesn't know the movement goes on with what she does.</summary>
    public Animator? Play(string state) =>
        GetComponentInChildren<Animator>() is Animator animator && animator.Play(state) ? animator : null;

    public IEnumerator CoPlay(string state)
    {
        // A figure that doesn't know the state gives null and costs no time; otherwise the wait
        // lasts as long as the state now playing.
        if (Play(state) is Animator animator)
            yield return new WaitSeconds(animator.Current.Length);
    }

    public IEnumerator CoGreet(string state)
    {
        yield return CoPlay(state);
        Play(Idle);
    }

    public void Face(Vector3 place)
    {
        var way = place - Transform.LocalPosition;
        // Practically no distance means no direction, so the figure keeps its facing. Otherwise it
        // turns by a share of the remaining angle: 14 / 60, about 0.23, at 60 frames a second.
        // Shorter frames count as 1/60, and a frame of 0.1 s is capped at the full turn.
        if (way.LengthSquared() > 1e-8f)
            Transform.LocalRotation = Quaternion.Normalize(Quaternion.Slerp(Transform.LocalRotation, Angles.Look(way),
                Math.Clamp(TurnRate * Math.Max(Time.Delta, 1 / 60f), 0, 1)));
    }
}
