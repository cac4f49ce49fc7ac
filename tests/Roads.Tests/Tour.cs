using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --trouble Tour [SEED]`: one account walks every road, in an order that was drawn. Then everything is opened: on the same day, a
/// day, a week and a month on. Whatever refuses, fails, strands or leads to the title is told.
/// </summary>
[Collection(World.Collection)]
public sealed class Tour
{
    private const int Seeds = 8, MostTouches = 1500, MostBacks = 40, MostInside = 12, OftenEnough = 3;

    private static readonly int[] Absences = [0, 1, 7, 31];

    /// <summary>What is asked of her costs nothing that she hasn't got.</summary>
    private static readonly ParcelInfo[] Purse =
        [new(CurrencyTypes.Gold, 50_000_000), new(CurrencyTypes.GemBonus, 60_000), new(CurrencyTypes.ActionPoint, 400)];

    /// <summary>The purse is full, and the player is told so.</summary>
    private static readonly string[] Expected = ["ShopCannotPurchaseActionPointLimitOver"];

    private static readonly int[] Levels = [0, 5, 30];

    /// <summary>At their own level: they begin with the first region's stages, and with letters that expire.</summary>
    private static readonly string[] Early = ["Defeat", "Map", "Post", "Stage"];

    /// <summary>Roads walk through fights. The others lead to the title, as they should.</summary>
    private static readonly string[] Avoided = ["ActionButton", "GameStartButton", "Start02", "logoutButton", "accountDeleteButton"];

    private readonly Finger finger = new();
    private readonly HashSet<string> told = [];
    private readonly TroubleShare share = new();
    private Random random = new(0);
    private string where = "";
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
        foreach (var (road, level) in Draw())
        {
            where = $"Tour {seed}: {road.Name}";
            past = Spend(past, road, level > reached ? level : 0, 0, player => player.Walk(road.Steps));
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

    /// <summary>With the level at which each is walked. What goes on from another one follows it at once.</summary>
    private (Road Road, int Level)[] Draw()
    {
        var roads = Road.Names.Select(Road.Load).Where(static road => road.After != null).ToArray();
        random.Shuffle(roads);
        // She can be in one club.
        return [.. roads.Where(road => !roads.Any(other => other.Name == road.After))
            .DistinctBy(static road => road.Name.StartsWith("Club", StringComparison.Ordinal) ? "Club" : road.Name)
            .Select(road => (Road: road, Level: DrawLevel(road))).OrderBy(static item => item.Level)
            .SelectMany(item => WithNext(item.Road).Select(road => (road, item.Level)))];

        IEnumerable<Road> WithNext(Road road) => [road, .. roads.Where(next => next.After == road.Name).SelectMany(WithNext)];
    }

    private int DrawLevel(Road road)
    {
        if (Early.Contains(road.Name))
            return road.Level;
        var levels = Levels.Where(level => level >= road.Level).ToArray();
        return levels[random.Next(levels.Length)];
    }

    private string Spend(string past, Road? road, int level, int away, Func<Player, string?> deeds)
    {
        var trouble = new Trouble(null, default);
        GameMain.SkipCompulsoryTutorial = true;
        device = new Device(trouble, past, level, road?.Day ?? 0, road?.Luck ?? 1, away);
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
        if ((player.Walk(TroubleWalk.Entry) ?? (player.ComesHome() ? deeds(player) : "she doesn't find home")) is string obstacle)
            Tell(obstacle);
        Look();
        if (!player.ComesHome())
            Tell($"she doesn't find home: open {Finger.Open}");
        foreach (var fault in player.Leftovers().Except(device.Faults))
            Tell(fault);
        return device.Leave();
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
