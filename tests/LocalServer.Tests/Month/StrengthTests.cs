using System.Globalization;
using Zorv.ContentBuilder;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// How strong students, pieces and stages are against each other, by some thousand fights. By hand, before a month is played with new
/// numbers: `-explicit only -class "*StrengthTests"`; ZORV_COUNT takes other numbers of fights.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class StrengthTests
{
    private static readonly ParallelOptions Beside = new() { MaxDegreeOfParallelism = 3 };

    public StrengthTests() => SampleBattle.LoadTables();

    private static int Count(int usual) =>
        Environment.GetEnvironmentVariable("ZORV_COUNT") is { Length: > 0 } number ? int.Parse(number, CultureInfo.InvariantCulture) : usual;

    private static List<long> Students(SquadType squad)
    {
        var rows = DataManager.Need<CharacterData>();
        return [.. rows.GetCharacterIdsByStudentAndReleaseFilter().Where(id => rows.GetCharacterData(id).SquadType == squad).Order()];
    }

    private static string NameOf(long student) => DataManager.Need<CharacterData>().GetCharacterData(student).DevName;

    private static string Share(int part, int all) => all == 0 ? "-" : $"{100 * part / all}";

    /// <summary>Each skill is read when it is first asked for, which is one thread's work.</summary>
    private static void ReadSkills()
    {
        var (all, helpers) = (Students(SquadType.Main), Students(SquadType.Support));
        foreach (var team in all.Chunk(4))
            Fight([.. all.Take(4)], [.. team], 20, 1);
        foreach (var pair in helpers.Chunk(2))
            Fight([.. all.Take(4), .. pair], [.. all.Take(4), .. pair], 20, 1);
    }

    /// <summary>Helpers from afar may stand in the lists, too; where none does, both sides have the same two.</summary>
    private static bool Fight(List<long> attackers, List<long> defenders, int level, int seed) =>
        HeadlessBattle.Run(ArenaBattleSetting.Create(Team(attackers, level, 1), Team(defenders, level, 1 + seed % 6), seed)).IsPlayerWin;

    private static ArenaUserDB Team(List<long> students, int level, int map)
    {
        List<ArenaCharacterDB> Members(IEnumerable<long> ids) => [.. ids.Select(id =>
            ArenaCharacterDB.CreateFromDB(CharacterDBFactory.Create(0, id, 5, level, 0, 0, 0, 1, 1, 1, 1, 1, false, false, false, null)))];
        var support = Students(SquadType.Support);
        var (main, helpers) = (students.Except(support).ToList(), students.Intersect(support).ToList());
        return UsualGrowth.Of(new()
        {
            TeamSettingDB = new()
            {
                LeaderCharacterId = main[0],
                MainCharacters = Members(main),
                SupportCharacters = Members(helpers.Count > 0 ? helpers : support.Take(2)),
                MapId = map,
            },
        });
    }

    /// <summary>Where one side has her and the other hasn't, her side wins about half of the fights.</summary>
    [Theory(Explicit = true)]
    [InlineData(12)]
    [InlineData(22)]
    [InlineData(34)]
    public void Each_student_is_worth_her_place(int level) => Compare(level, Students(SquadType.Main), static (random, all) =>
    {
        List<long> Draw() => [.. all.OrderBy(_ => random.Next()).Take(4)];
        return (Draw(), Draw());
    });

    /// <summary>Behind the same four, two help one side and two the other.</summary>
    [Theory(Explicit = true)]
    [InlineData(12)]
    [InlineData(22)]
    [InlineData(34)]
    public void Each_helper_is_worth_her_place(int level)
    {
        var main = Students(SquadType.Main);
        Compare(level, Students(SquadType.Support), (random, all) =>
        {
            List<long> four = [.. main.OrderBy(_ => random.Next()).Take(4)];
            List<long> Draw() => [.. four, .. all.OrderBy(_ => random.Next()).Take(2)];
            return (Draw(), Draw());
        });
    }

    private static void Compare(int level, List<long> all, Func<Random, List<long>, (List<long>, List<long>)> draw)
    {
        ReadSkills();
        var (fights, wins) = (new int[all.Count], new int[all.Count]);
        Parallel.For(0, Count(2500), Beside, i =>
        {
            var (attackers, defenders) = draw(new Random(10_000 * level + i), all);
            var hasWon = Fight(attackers, defenders, level, i);
            for (var student = 0; student < all.Count; student++)
                if (attackers.Contains(all[student]) != defenders.Contains(all[student]))
                {
                    Interlocked.Increment(ref fights[student]);
                    if (attackers.Contains(all[student]) == hasWon)
                        Interlocked.Increment(ref wins[student]);
                }
        });
        var shares = all.Select((id, i) => $"{NameOf(id)} {Share(wins[i], fights[i])}").ToList();
        Console.WriteLine($"Level {level}: {string.Join(", ", shares)}");
        for (var i = 0; i < all.Count; i++)
            Assert.True(fights[i] == 0 || wins[i] * 100 / fights[i] is >= 43 and <= 57, $"level {level}: {shares[i]} of 100");
    }

    /// <summary>By then a draw or two have brought everybody's pieces.</summary>
    private const int LevelForStars = 5;

    /// <summary>What a team of a stage's level has besides.</summary>
    internal enum Kit
    {
        None,

        /// <summary>The pieces with which an account begins, as they came.</summary>
        Given,

        /// <summary>As its opponents in the arena.</summary>
        Usual,
    }

    /// <summary>By those with whom an account begins, and the one that a map of the first region brings.</summary>
    private static bool FightStage(CampaignStageInfo stage, int seed, int above, Kit kit)
    {
        string[] team = ["Ren", "Kaya", "Mirae", stage.RecommandLevel < 6 ? "Tomo" : "Saffi", "Juno"];
        var level = (int)Math.Max(1, stage.RecommandLevel + above);
        var setting = SampleBattle.Create($"{stage.GroundId}", seed, team, level)!;
        foreach (var (place, hero) in setting.LeftTeam!.Starters.Concat(setting.LeftTeam.Supporters).Index())
            Dress(hero, place, kit);
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Input.SetAutoUse(true);
        while (!run.IsOver)
            run.Step();
        return run.Battle.BattleSummary.IsPlayerWin;
    }

    internal static void Dress(HeroSetting hero, int place, Kit kit)
    {
        var start = DataManager.GetTable<DefaultCharacterExcelTable>().Rows().FirstOrDefault(row => row.CharacterId == hero.HeroId);
        hero.Grade = Math.Max(start.IsEmpty ? hero.Grade : (int)start.StarGrade, hero.Level < LevelForStars ? 1 : kit == Kit.Usual ? 4 : 3);
        if (kit == Kit.None)
            return;
        var rows = DataManager.Need<EquipmentItemData>();
        var student = DataManager.Need<CharacterData>().GetCharacterData(hero.HeroId);
        var member = ArenaCharacterDB.CreateFromDB(CharacterDBFactory.Create(0, hero.HeroId, 5, hero.Level, 0, 0, 0, 1, 1, 1, 1, 1,
            false, false, false, null));
        if (kit == Kit.Usual)
        {
            var grown = UsualGrowth.Of(new() { TeamSettingDB = new() { MainCharacters = [member] } }).TeamSettingDB.MainCharacters[0];
            var one = HeroSettingFactory.Create(grown);
            hero.EquipmentSettings.AddRange(one.EquipmentSettings);
            foreach (var (slot, level) in one.SkillLevelTable!)
                hero.SkillLevelTable![slot] = level;
            return;
        }
        for (var slot = 0; slot < student.EquipmentSlotLength; slot++)
            if (hero.Level >= ConstData.CommonData.EquipmentSlotOpenLevel(slot)
                && rows.TryGetBaseTierEquipmentFromCategory(student.EquipmentSlot(slot), out var piece))
                hero.EquipmentSettings.Add(new(10 * place + slot + 1, piece.Id, 1, 1));
    }

    /// <summary>A newcomer's first twenty without the maps, hard ones among them: nothing but what was given is worn there.</summary>
    private const int FirstStages = 16;

    /// <summary>A player that comes so far wears and knows more than was given, on normal ways, too.</summary>
    internal const int LevelForKit = 25;

    private static Kit KitFor(CampaignStageInfo stage, int place) =>
        stage.RecommandLevel >= LevelForKit || stage.StageDifficulty == StageDifficulty.Hard && place >= FirstStages ? Kit.Usual : Kit.Given;

    /// <summary>
    /// At a stage's level a plain team wins nine of ten fights, two levels below it some six of ten; later ones ask for what is usual by
    /// then. Where a stage is too easy or too hard, its ground's `LevelMinion` is the number to change.
    /// </summary>
    [Fact(Explicit = true)]
    public void A_stage_keeps_what_its_level_promises()
    {
        ReadSkills();
        var campaign = DataManager.Need<CampaignData>();
        var stages = campaign.GetAllStage().Select(row => campaign.GetStageInfo(row.Id)).OfType<CampaignStageInfo>()
            .Where(static stage => stage.GroundId != 0).OrderBy(static stage => stage.RecommandLevel).ToList();
        foreach (var stage in stages)
            FightStage(stage, 1, 0, Kit.None);
        var count = Count(20);
        var (bare, below, even) = (new int[stages.Count], new int[stages.Count], new int[stages.Count]);
        Parallel.For(0, stages.Count * count, Beside, i =>
        {
            var (stage, seed) = (stages[i / count], i % count + 1);
            var kit = KitFor(stage, i / count);
            void Note(int[] wins, bool isWon) => Interlocked.Add(ref wins[i / count], isWon ? 1 : 0);
            Note(bare, FightStage(stage, seed, 0, Kit.None));
            Note(below, FightStage(stage, seed, -2, kit));
            Note(even, FightStage(stage, seed, 0, kit));
        });
        Console.WriteLine("Of a hundred fights, without pieces, two levels below and at the stage's level:");
        foreach (var (i, stage) in stages.Index())
            Console.WriteLine($"{stage.GetStageNumber()}{(stage.StageDifficulty == StageDifficulty.Hard ? " hard" : "")}, level "
                + $"{stage.RecommandLevel}: {Share(bare[i], count)}, {Share(below[i], count)}, {Share(even[i], count)}");
        Assert.InRange(Enumerable.Range(0, FirstStages).Average(i => 100.0 * even[i] / count), 97, 100);
        // The first region is won by everybody.
        var known = stages.Index().Where(static one => one.Item.RecommandLevel > 6).Select(static one => one.Index).ToList();
        Assert.InRange(known.Average(i => 100.0 * even[i] / count), 90, 100);
        Assert.InRange(known.Average(i => 100.0 * below[i] / count), 50, 85);
        // An average hides a single stage, and a few fights tell little of one: those that look weak are fought again.
        const int Again = 200;
        foreach (var (i, stage) in stages.Index().Where(one => even[one.Index] * 5 < count * 4))
        {
            var wins = 0;
            Parallel.For(0, Again, Beside, seed => Interlocked.Add(ref wins, FightStage(stage, 1000 + seed, 0, KitFor(stage, i)) ? 1 : 0));
            Assert.True(wins * 5 >= Again * 3, $"{stage.GetStageNumber()}, level {stage.RecommandLevel}: a team of its level wins {Share(wins, Again)} of 100");
        }
    }
}
