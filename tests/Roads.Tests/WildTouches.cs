using System.Numerics;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --trouble Touches [SEED]`: a player goes a part of some road, often into a fight, then touches whatever there is without any
/// sense. She still finds home, and nothing has failed.
/// </summary>
[Collection(World.Collection)]
public sealed class WildTouches
{
    private const int Seeds = 200, Touches = 200, MostOnTheWayHome = 400;

    /// <summary>The buttons behind which a fight, a song or a street begins.</summary>
    private static readonly string[] Starts = ["ActionButton", "GameStartButton", "Start02"];

    private static readonly string[] Texts = ["Mina", "가나다", "😀", "[ff0000]", "-1", "{0}%'", new('9', 300)];

    private readonly Finger finger = new();
    private Random random = new(0);

    [Fact(Explicit = true)]
    public void Lead_nobody_into_a_corner()
    {
        if (TroubleShare.Named != "Touches")
            return;
        var only = int.TryParse(TroubleShare.Only, out var given) ? given : -1;
        var share = new TroubleShare();
        for (var seed = 0; seed < Seeds; seed++)
            if (only >= 0 ? seed == only : share.Holds(seed))
                share.Tell($"Touches {seed}", FaultOf(seed));
        share.End();
    }

    private string? FaultOf(int seed)
    {
        // A seed that is named repeats what it did among all others.
        random = new Random(seed);
        finger.Forget();
        var roads = Road.Names.Select(Road.Load).Where(static road => road.After != null).ToArray();
        var road = roads[seed % roads.Length];
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        if (player.Walk(TroubleWalk.Entry) is string obstacle)
            return $"  {road.Name}: {obstacle}";
        int[] fights = [.. road.Steps.Index().Where(static step => Starts.Contains(step.Item.Field)).Select(static step => step.Index + 1)];
        var end = fights.Length > 0 && random.Next(2) == 0 ? fights[random.Next(fights.Length)] : random.Next(road.Steps.Count);
        // Some screens open where the player before her was last: the road may end early.
        player.Walk([.. road.Steps.Take(end)]);
        for (var i = 0; i < Touches; i++)
            Play(player);
        for (var i = 0; i < MostOnTheWayHome && UIManager.Instance.OpenUIList is not [UILobby]; i++)
        {
            // What was cleared is downloaded in its own time, or by a touch when it was put off; then the title waits for her.
            var isPutOff = UIManager.Instance.OpenUIList is [.., UIPatchDownload] && player.Walk([TroubleWalk.Entry[0]]) != null;
            if (isPutOff || i % 3 == 2)
                Play(player);
            // A fight ends by itself: the key would pause it, and the next time go on.
            else if (UIManager.Instance.OpenUIList is [.., var top] && top is not UIPause && UIManager.Instance.IsOpened<UIBattle>())
                player.Rest();
            else
                finger.GoBack(player);
        }
        string[] faults = [.. UIManager.Instance.OpenUIList is [UILobby] ? [] : new[] { "she doesn't find home" }, .. player.Leftovers()];
        return faults.Length == 0 ? null : $"  {road.Name}: {string.Join("\n  ", faults)}\n    "
            + $"open {Finger.Open}; before it {finger.Deeds}";
    }

    private void Play(Player player)
    {
        if (Finger.IsAskedToQuit)
        {
            finger.GoBack(player);
            return;
        }
        if (UIManager.Instance.GetOpened<UIBattle>() is UIBattle battle && random.Next(2) == 0)
        {
            PlayCard(battle);
            return;
        }
        var (one, other) = (Choose(), Choose());
        switch (random.Next(20))
        {
            case 0:
                finger.GoBack(player);
                return;
            case 1:
                Room.Drag(one, new(random.Next(Screen.Width), random.Next(Screen.Height)));
                break;
            case 2:
                // With two fingers at once.
                Input.Report(1, TouchPhase.Began, other);
                Input.Report(1, TouchPhase.Ended, other);
                Room.Touch(one);
                break;
            case 3 or 4:
                // Twice, or in the middle of what the first touch has begun.
                Room.Touch(one);
                Room.Touch(random.Next(2) == 0 ? one : other);
                break;
            default:
                Room.Touch(one);
                break;
        }
        if (InterfaceInput.Focus != null)
            Input.ReportTyped(Texts[random.Next(Texts.Length)]);
        player.Rest();
    }

    /// <summary>On a fighter or beside them all. The next deed comes in the same breath, or after a look at another window.</summary>
    private void PlayCard(UIBattle battle)
    {
        var card = random.Next(battle.SkillCards.Length);
        finger.Note($"card {card}");
        Room.Touch(ScreenDriver.MiddleOf(battle.SkillCards[card]));
        Room.Touch(new(random.Next(Screen.Width), random.Next(Screen.Height)));
        if (random.Next(10) > 0)
            return;
        GameLoop.Focus(false);
        Room.Touch(Choose());
        GameLoop.Focus(true);
    }

    /// <summary>What was touched less often sooner; anywhere, where nothing can be touched.</summary>
    private Vector2 Choose()
    {
        var places = Finger.InReach;
        if (places.Length == 0)
            return new(random.Next(Screen.Width), random.Next(Screen.Height));
        var place = places.MinBy(place => random.NextDouble() * (1 + finger.CountOf(place.Name)));
        finger.Count(place.Name);
        return place.Pixel;
    }
}
