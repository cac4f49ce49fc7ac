using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --trouble Tour [SEED]`: one account walks every road, in an order that was drawn. Some of them she leaves in the middle, and
/// comes back hours, days or weeks later. Then everything is opened: on the same day, a day, a week and a month on. Whatever refuses,
/// fails, strands or leads to the title is told.
/// </summary>
[Collection(World.Collection)]
public sealed class Tour
{
    private const int Seeds = 8, MostTouches = 1500, MostBacks = 40, MostInside = 12, OftenEnough = 3;

    /// <summary>One road of so many is left in the middle.</summary>
    private const int RoadsForALeave = 4;

    /// <summary>In seconds.</summary>
    private const int LongestLogin = 60;

    private static readonly int[] Absences = [0, 1, 7, 31];

    /// <summary>In days, before she comes back to what she has left: the first is the same afternoon.</summary>
    private static readonly double[] Breaks = [0.25, 1, 7, 31];

    /// <summary>So many of them outlast no letter.</summary>
    private const int ShortBreaks = 2;

    /// <summary>What is asked of her costs nothing that she hasn't got.</summary>
    private static readonly ParcelInfo[] Purse =
        [new(CurrencyTypes.Gold, 50_000_000), new(CurrencyTypes.GemBonus, 60_000), new(CurrencyTypes.ActionPoint, 400)];

    /// <summary>The purse is full, and the player is told so.</summary>
    private static readonly string[] Expected = ["ShopCannotPurchaseActionPointLimitOver"];

    private static readonly Step[] Memory = [.. new[]
    {
        "tap UISportsDiceRace.backButton",
        "tap UIEventLobby.menuController.menuItems[4].button",
        "tap UIRecollectionList.listController.uiElements[0].playButton",
        "tap UIScenarioMode_EpisodePopup.playButton",
        "tap UIScenarioNew.menuButton",
        "tap UIScenarioNew.skipButton",
        "tap UIPopup_ScenarioSkip.confirm",
        "see UIRecollectionList",
    }.Select(Road.Read)];

    private static readonly int[] Levels = [0, 5, 30];

    /// <summary>At their own level: they begin with the first region's stages, and with letters that expire.</summary>
    private static readonly string[] Early = ["Defeat", "Map", "Post", "Stage"];

    /// <summary>Roads walk through fights. The others lead to the title, as they should.</summary>
    private static readonly string[] Avoided = ["ActionButton", "GameStartButton", "Start02", "logoutButton", "accountDeleteButton"];

    /// <summary>How a session ends: in the lobby, or in the middle of something.</summary>
    private enum Leaving { Home, Closed, Cut }

    private readonly Finger finger = new();
    private readonly HashSet<string> told = [];
    private readonly TroubleShare share = new();
    private Random random = new(0);
    private string where = "";

    /// <summary>In days, after an absence of hours: roads begin at noon.</summary>
    private double untilNoon;

    private Device device = null!;

    [Fact(Explicit = true)]
    public void One_account_does_everything()
    {
        if (TroubleShare.Named is not ("" or "Tour"))
            return;
        var only = int.TryParse(TroubleShare.Only, out var given) ? given : -1;
        for (var seed = 0; seed < Seeds || seed <= only; seed++)
            if (only >= 0 ? seed == only : share.Holds(seed))
                Go(seed);
        share.End();
    }

    private void Go(int seed)
    {
        random = new Random(seed);
        told.Clear();
        var past = Ending.Of("NewPlayer").Folder;
        var reached = -1;
        untilNoon = 0;
        var plan = Draw();
        foreach (var (at, (road, level)) in plan.Index())
        {
            where = $"Tour {seed}: {road.Name}";
            // What goes on from a road counts on its end.
            var isLeft = random.Next(RoadsForALeave) == 0 && !plan.Any(next => next.Road.After == road.Name);
            var rise = level > reached ? level : 0;
            var breaks = plan[at..].Any(static next => Early.Contains(next.Road.Name)) ? ShortBreaks : Breaks.Length;
            past = isLeft ? LeaveInTheMiddle(past, road, rise, Breaks[random.Next(breaks)])
                : Spend(past, road, rise, 0, player => Walk(player, road));
            reached = level;
        }
        foreach (var days in Absences)
        {
            where = $"Tour {seed}: {days} days on";
            Spend(past, null, 0, days, OpenAll);
        }
        if (told.Count == 0)
            share.Tell($"Tour {seed}", null);
    }

    /// <summary>Days later she begins anew.</summary>
    private string LeaveInTheMiddle(string past, Road road, int level, double days)
    {
        var deeds = random.Next(1, road.Steps.Count);
        var leaving = random.Next(2) == 0 ? Leaving.Closed : Leaving.Cut;
        where += $", left after {deeds} '{road.Steps[deeds - 1]}' ({leaving})";
        past = Spend(past, road, level, 0, player => player.Walk([.. road.Steps.Take(deeds)]), leaving);
        where += $", back {days} days later";
        return Spend(past, null, 0, days, player =>
        {
            // Some of it is done, or gone by now: only what refuses or fails on the way counts.
            player.Walk(road.Steps);
            return null;
        });
    }

    /// <summary>With the level at which each is walked. What goes on from another one follows it at once.</summary>
    private (Road Road, int Level)[] Draw()
    {
        var roads = Road.Names.Select(Road.Load).Where(static road => road.After != null).ToArray();
        random.Shuffle(roads);
        // She can be in one club.
        return [.. roads.Where(road => !roads.Any(other => other.Name == road.After))
            .DistinctBy(static road => road.Name.StartsWith("Club", StringComparison.Ordinal) ? "Club" : road.Name)
            .Select(road => (Road: road, Level: DrawLevel(road))).OrderBy(static item => item.Level)
            .ThenBy(static item => !Early.Contains(item.Road.Name))
            .SelectMany(item => WithNext(item.Road).Select(road => (road, item.Level)))];

        IEnumerable<Road> WithNext(Road road) => [road, .. roads.Where(next => next.After == road.Name).SelectMany(WithNext)];
    }

    /// <summary>A student is hurt on the map, and the fair's memories are watched: no road does either.</summary>
    private string? Walk(Player player, Road road) => road.Name switch
    {
        "Map" => MapTests.Heal(device, player) ?? player.Walk([.. road.Steps.SkipWhile(static step => step.Verb != "see")]),
        "Fair" => player.Walk([.. road.Steps, .. Memory]),
        _ => player.Walk(road.Steps),
    };

    private int DrawLevel(Road road)
    {
        if (Early.Contains(road.Name))
            return road.Level;
        var levels = Levels.Where(level => level >= road.Level).ToArray();
        return levels[random.Next(levels.Length)];
    }

    private string Spend(string past, Road? road, int level, double away, Func<Player, string?> deeds, Leaving leaving = Leaving.Home)
    {
        var trouble = new Trouble(null, default);
        GameMain.SkipCompulsoryTutorial = true;
        device = new Device(trouble, past, level, road?.Day ?? 0, road?.Luck ?? 1, untilNoon + away);
        untilNoon = Math.Ceiling(away) - away;
        device.AtServer(call => call.Ledger.Give([.. road?.Gifts ?? [], .. level > 0 ? Purse : []]));
        finger.Forget();
        var player = new Player(device, trouble)
        {
            HasBeenHere = true,
            Patience = 20,
            Settled = step =>
            {
                finger.Note($"{step}");
                Look();
            },
        };
        if ((ComeIn(player) ?? (player.ComesHome() ? deeds(player) : "she doesn't find home")) is string obstacle)
            Tell(obstacle);
        Look();
        if (leaving == Leaving.Closed)
            return device.Leave();
        if (leaving == Leaving.Cut)
        {
            var kept = device.Snapshot();
            Pasts.Keep(kept);
            device.Dispose();
            return kept;
        }
        if (!player.ComesHome())
            Tell($"she doesn't find home: open {Finger.Open}");
        foreach (var fault in player.Leftovers().Except(device.Faults))
            Tell(fault);
        return device.Leave();
    }

    /// <summary>What the game offers to go on with is accepted or declined.</summary>
    private string? ComeIn(Player player)
    {
        var obstacle = player.Walk([TroubleWalk.Entry[0]]);
        for (var waits = 0; obstacle == null && waits < LongestLogin; waits++)
        {
            player.Rest();
            if (UIManager.Instance.GetOpened<UIPopup_System>() is { IsAnimationEnd: true } popup && popup.TwoButtonRoot.ActiveInHierarchy)
            {
                var answer = random.Next(2) == 0 ? "OkButton" : "CancelButton";
                finger.Note($"'{popup.Read("MessageLabels[0]")}': {answer}");
                popup.Tap(answer);
                player.Rest();
                return null;
            }
            if (UIManager.Instance.IsOpened<UILobby>())
                return null;
        }
        return obstacle ?? $"she doesn't come in: open {Finger.Open}";
    }

    private void Look()
    {
        foreach (var fault in device.Faults.Concat(device.Refusals.Where(static refusal => !Expected.Any(refusal.Contains))))
            Tell(fault);
        if (UIManager.IsAlive && UIManager.Instance.IsOpened<UITitle>() && finger.Deeds != "")
            Tell("she is at the title again");
    }

    /// <summary>Each thing once.</summary>
    private void Tell(string fault)
    {
        if (told.Add(fault.Split('\n')[0]))
            share.Tell(where, $"  {fault}\n    after {finger.Deeds}");
    }

    /// <summary>
    /// From the lobby and from the page of all work, a little way into whatever leads on from there. What was touched least comes first.
    /// </summary>
    private string? OpenAll(Player player)
    {
        for (var (touches, backs, inside) = (0, 0, 0); touches < MostTouches && backs < MostBacks; touches++)
        {
            Look();
            var isAtStart = UIManager.Instance.OpenUIList is [UILobby] or [UIWork];
            inside = isAtStart ? 0 : inside + 1;
            var places = inside > MostInside || Finger.IsAskedToQuit || UIManager.Instance.IsOpened<UIBattle>() ? []
                : Finger.InReach.Where(place => finger.CountOf(place.Name) < OftenEnough && !Avoided.Any(place.Name.EndsWith)).ToArray();
            if (places.Length > 0)
            {
                finger.Touch(places.MinBy(place => (finger.CountOf(place.Name), finger.CountOf($"{place}"))));
                player.Rest();
                backs = 0;
            }
            else if (UIManager.Instance.OpenUIList is [UILobby])
                return null;
            else
            {
                finger.Note("back");
                player.GoBack();
                backs++;
            }
        }
        return null;
    }
}
