namespace Zorv.LocalServer.Tests;

// What habits do with: calls that are counted, battles that are fought, and a clock that runs.
public sealed partial class MonthTests
{
    /// <summary>To open a screen and find the button.</summary>
    private const int SecondsForScreen = 5;

    /// <summary>Loading, the result, and a look at it.</summary>
    private const int SecondsAroundBattle = 15;

    private const int GoldToKeep = 20_000;

    private readonly List<Habit> habits;
    private Type? lastCall;
    private Diary.Day today = null!;
    private Diary.Day? yesterday;
    private bool isAtChores;
    private double secondsLeft;
    private int luck;

    public MonthTests()
    {
        // Skills and grounds, which the server's tables leave to the client.
        using (SampleWorld.Tables.Use())
            ContentBuilder.SampleBattle.LoadTables();
        TableLoader.Instance.InitializeTableReader(
            new BundleLogicDataReader(new TableArchiveFolder(ContentBuilder.WorldBuilder.PackTables())));
        play.Server.Tables.Use();
        habits = [.. typeof(Habit).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Habit)) && !type.IsAbstract)
            .OrderBy(static type => type.Name, StringComparer.Ordinal).Select(static type => (Habit)Activator.CreateInstance(type)!)];
        habits.ForEach(habit => habit.Player = this);
    }

    /// <summary>The game's time.</summary>
    internal DateTime Clock => Now;

    internal static long Points => Account.GetCurrentCurrency(CurrencyTypes.ActionPoint);

    internal static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>Enough for another battle before the visit ends.</summary>
    internal bool HasTime => secondsLeft > 90;

    internal static bool IsOpen(OpenConditionContent content) =>
        content == OpenConditionContent.None || Account.OpenCondition.Check(content) is { Condition: OpenCondition.Open };

    private IEnumerable<Habit> Open() => habits.Where(static habit => IsOpen(habit.Content));

    private void Do(Action<Habit> act)
    {
        foreach (var habit in Open())
            act(habit);
    }

    /// <summary>What the player couldn't buy, raise or fight for want of it.</summary>
    internal void Lack(string what) => today.Short.Add(what);

    /// <summary>Somebody of the team has grown by it.</summary>
    internal void Step(string material) => today.Steps.Add(material);

    internal void Complain(string what) => today.Faults.Add(what);

    internal void CountArena(bool isWon)
    {
        today.ArenaFights++;
        today.ArenaWins += isWon ? 1 : 0;
    }

    /// <summary>On this evening or the one before.</summary>
    internal bool IsShortOf(string what) =>
        today.Short.Concat(yesterday?.Short ?? []).Any(one => one.StartsWith(what, StringComparison.Ordinal));

    /// <summary>Whether somebody of the team waited for it on the evening before.</summary>
    internal bool HasMissed(string material) => yesterday?.Missing.Contains(material) == true;

    /// <summary>A call as a screen sends it. A refusal is a fault of the habit, or of the game that offers what it refuses.</summary>
    internal T Do<T>(Action<T>? fill = null) where T : AbstractNetworkTask, new() => Count(typeof(T), () => Run(fill));

    /// <summary>
    /// For calls whose own class would open a screen; the account learns what was gained and paid. Null when it was refused.
    /// </summary>
    internal TResponse? Ask<TRequest, TResponse>(TRequest request)
        where TRequest : RequestPacket where TResponse : ResponsePacket => Count(typeof(TRequest), () =>
    {
        var answer = play.Ask<TRequest, TResponse>(request);
        if (answer != null)
            foreach (var part in typeof(TResponse).GetProperties())
                if (part.GetValue(answer) is ParcelResultDB result)
                    Account.SyncParcelResultDB(answer.SessionKey, answer.Protocol, result, false, null, false);
                else if (part.GetValue(answer) is AccountCurrencyDB purse)
                    Account.CurrencyInfo.SyncCurrency(purse, true);
        return answer;
    });

    private T Count<T>(Type call, Func<T> act)
    {
        if (call != lastCall)
        {
            Pass(SecondsForScreen);
            today.Chores += isAtChores ? SecondsForScreen : 0;
        }
        lastCall = call;
        var before = Diary.Holdings();
        var answer = act();
        today.Note(before, Diary.Holdings());
        today.Refuse(call, play.Notices);
        return answer;
    }

    internal string LastRefusal => today.Refusals.LastOrDefault() ?? "";

    internal void Pass(double seconds)
    {
        Now += TimeSpan.FromSeconds(seconds);
        secondsLeft -= seconds;
        today.Seconds += seconds;
    }

    /// <summary>Fought by itself, at the speed that the player has.</summary>
    internal BattleSummary Fight(BattleSetting setting)
    {
        setting.RandomSeed = (int)(Now.Ticks / 7 % 100_000) + today.Fights + 100_000 * luck;
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Battle.PlayerGroup.PlayerSkillCardManager.SetAutoUse(true);
        while (!run.IsOver)
            run.Step();
        var summary = run.Battle.BattleSummary;
        var isFast = IsOpen(OpenConditionContent.Tactic_Speed);
        Pass(SecondsAroundBattle + (double)summary.EndFrame / LogicGameTime.LogicFramePerSecond / (isFast ? 2 : 1));
        today.Fights++;
        today.Wins += summary.IsPlayerWin ? 1 : 0;
        return summary;
    }

    /// <summary>Brings the team to the account's level, as far as reports and gold go.</summary>
    internal void Grow()
    {
        today.Choices.UnionWith(NextStep.Choices());
        habits.OfType<Growth>().Single().Levels();
    }

    /// <summary>As many of each product as purse and limit allow, the first ones first. Some gold stays for everything else.</summary>
    internal void BuyAll(ShopCategoryType category, params long[] products) => BuySome(category, long.MaxValue, products);

    internal void BuySome(ShopCategoryType category, long most, params long[] products)
    {
        var offer = Ask<ShopListRequest, ShopListResponse>(new() { CategoryList = [category] })?.ShopInfos?[0].ShopProductList ?? [];
        foreach (var id in products)
        {
            if (offer.Find(product => product.ShopExcelId == id) is not ShopProductDB product
                || DataManager.Need<ShopData>().FindShopExcelData(id)?.GoodsId[0] is not long goods
                || !DataManager.Need<ShopData>().TryGetValueGoodsCost(goods, out var price))
                continue;
            var held = Diary.Holdings();
            held[new(ParcelType.Currency, (long)CurrencyTypes.Gold)] = Math.Max(0, Gold - GoldToKeep);
            var count = Math.Min(most, price.ParcelInfos.Min(cost => held.GetValueOrDefault(cost.Key) / cost.Amount));
            if (product.PurchaseCountLimit > 0)
                count = Math.Min(count, product.PurchaseCountLimit - product.PurchaseCount);
            if (count > 0)
                Do<ShopBuyMerchandiseNetworkTask>(task =>
                {
                    task.ShopUniqueId = id;
                    task.GoodsUniqueId = goods;
                    task.PurchaseCount = count;
                });
        }
    }

    // Teams.

    /// <summary>The team of the missions, the leader first.</summary>
    internal static List<CharacterObject> Team =>
        [.. Account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1)!.DB!.BattleCharacterServerIds
            .Select(static id => Account.CharacterInventory.Find(id)).OfType<CharacterObject>()];

    /// <summary>The level that the team's fighters have, and so the recommended level that they win.</summary>
    internal static double Strength => Team.Average(static one => one.Level);

    /// <summary>
    /// The best of those that aren't in one of the other teams; the numbers begin with 1. Empty when there are no fighters left.
    /// </summary>
    internal List<CharacterObject> SaveTeam(EchelonType type, int number = 1, IEnumerable<CharacterObject>? without = null)
    {
        var free = Account.CharacterInventory.All.Except(without ?? []).OrderByDescending(static one => one.Level)
            .ThenByDescending(static one => one.StarGrade).ThenBy(static one => one.UniqueId).ToList();
        List<long> Places(SquadType squad, int count)
        {
            var ids = free.Where(one => one.CharacterExcel.SquadType == squad).Take(count).Select(static one => one.ServerId).ToList();
            return [.. ids, .. Enumerable.Repeat(0L, count - ids.Count)];
        }
        var main = Places(SquadType.Main, 4);
        var support = Places(SquadType.Support, 2);
        List<CharacterObject> team =
            [.. main.Concat(support).Select(static id => Account.CharacterInventory.Find(id)).OfType<CharacterObject>()];
        if (main[0] == 0)
            return [];
        if (Account.EchelonInfo.GetEchelon(type, number)?.DB is EchelonDB now && now.MainSlotServerIds.SequenceEqual(main)
            && now.SupportSlotServerIds.SequenceEqual(support))
            return team;
        // The formation screen moves them over, too.
        foreach (var other in Account.EchelonInfo[type].Select(static echelon => echelon.DB).OfType<EchelonDB>().ToList())
            if (other.EchelonNumber != number && other.AllCharacterServerIds.Intersect(main.Concat(support)).Any())
                Save(type, other.EchelonNumber, Without(other.MainSlotServerIds), Without(other.SupportSlotServerIds));
        Save(type, number, main, support);
        return team;

        List<long> Without(List<long> slots) => slots.ConvertAll(id => main.Contains(id) || support.Contains(id) ? 0 : id);
    }

    private void Save(EchelonType type, long number, List<long> main, List<long> support) => Do<EchelonSaveNetworkTask>(task =>
        task.Request = new()
        {
            EchelonDB = new()
            {
                EchelonType = type,
                EchelonNumber = number,
                LeaderServerId = main.Find(static id => id != 0),
                MainSlotServerIds = main,
                SupportSlotServerIds = support,
            },
        });
}
