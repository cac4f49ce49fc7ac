/*
 * Compares what the game tells a player with what headless battles do: skill texts, level texts,
 * the armour of a ground, growth values and school bonuses. For skills, `Watch` records a
 * student's hits over several seeded battles, `Facts` turns them into the numbers a text should
 * name, and `Numbers` reads the numbers the text does name; both must be the same set. Time is
 * counted in logic frames and becomes seconds only in the compared strings. Every test loads the
 * tables first, because the lookups and the battles rest on them.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Zorv.Battles;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>What a skill's text, the formation and a growth preview promise against what happens in a battle, for every student.</summary>
[Collection("design tables")]
public sealed partial class PromisedEffectTests
{
    private const int Second = LogicGameTime.LogicFramePerSecond;

    /// <summary>
    /// The switch in the growth test treats whatever it doesn't name as `HealPower`, so a new type
    /// here needs its own arm there.
    /// </summary>
    private static readonly StatType[] Grown = [StatType.AttackPower, StatType.DefensePower, StatType.MaxHP, StatType.HealPower];

    /// <summary>How a text names the occasions on which skills act by themselves.</summary>
    private static readonly Dictionary<PassiveTriggerEvent, string> Occasions = new()
    {
        [PassiveTriggerEvent.Immediate] = "언제나",
        [PassiveTriggerEvent.BattleEntity_Reload] = "재장전할",
        [PassiveTriggerEvent.BattleEntity_KillEnemy] = "쓰러뜨릴",
        [PassiveTriggerEvent.BattleEntity_CoverStart] = "엄폐할",
        [PassiveTriggerEvent.BattleEntity_AttackCritical] = "치명타를",
        [PassiveTriggerEvent.BattleEntity_UseSkillEnd] = "쓸",
        [PassiveTriggerEvent.BattleEntity_Attacked] = "공격을 받을",
    };

    /// <summary>`Time` counts every frame, those too in which the battle's own clock rests.</summary>
    private sealed record Hit(int Time, LogicEffect Effect);

    public static TheoryData<string> Students
    {
        get
        {
            // The cases are gathered before a test body runs, so the tables must be loaded here
            // too.
            SampleBattle.LoadTables();
            var characters = DataManager.Need<CharacterData>();
            return [.. characters.GetCharacterIdsByStudentAndReleaseFilter().Select(id => characters.GetCharacterData(id).DevName)];
        }
    }

    /// <summary>
    /// Endings of skill groups: with the student's name and an underscore before them they give the
    /// group to look up.
    /// </summary>
    private static readonly string[] Slots = ["Ex", "Public", "Passive", "ExtraPassive"];

    /// <summary>
    /// Cuts off the last part of the effect's name, so `Ren_Ex_Damage` would belong to `Ren_Ex`. A
    /// name without an underscore would fail here, but `Watch` keeps only those that begin with the
    /// student's name and one.
    /// </summary>
    private static bool IsOf(string group, Hit hit) => hit.Effect.GroupId[..hit.Effect.GroupId.LastIndexOf('_')] == group;

    private static CharacterExcel Row(string name) => DataManager.Need<CharacterData>().GetCharacterData(name);

    private static BattleSetting Grow(BattleSetting setting)
    {
        // Changes the given setting itself, and must do so before a battle is built from it.
        foreach (var hero in setting.LeftTeam!.Starters.Concat(setting.LeftTeam.Supporters))
            hero.Grade = 5;
        return setting;
    }

    private const int FewestBattles = 3, MostBattles = 12;

    /// <summary>
    /// All that her skills do in a few battles, beside friends of either kind. What waits for a rare moment gets some more.
    /// </summary>
    private static List<Hit> Watch(string student)
    {
        // Without the student, or she would stand in her own team twice.
        string[] friends = [.. SampleBattle.RecommendedTeam.Where(name => name != student)];
        string[] team = [student, .. friends.Where(static name => Row(name).SquadType == SquadType.Main).Take(3),
            .. friends.Where(static name => Row(name).SquadType == SquadType.Support).Take(1)];
        string[] grounds = ["Street_2", "Harbour_1", "Harbour_2"];
        var hits = new List<Hit>();
        // Shared by all battles of this call and captured by the handler below, so each hit gets
        // the value of the moment it lands.
        var time = 0;
        bool IsSeen(string slot) => hits.Exists(hit => IsOf($"{student}_{slot}", hit));
        // `&&` binds tighter than `||`: the first three battles are always fought, and further
        // ones, up to the twelfth, only while some slot has not been seen.
        for (var seed = 1; seed <= FewestBattles || seed <= MostBattles && !Slots.All(IsSeen); seed++)
        {
            // The seed picks the ground as well: 1 gives `Harbour_1`, 2 `Harbour_2`, 3 `Street_2`,
            // and 4 starts again.
            var run = new HeadlessBattle(Grow(SampleBattle.Create(grounds[seed % grounds.Length], seed, team)!));
            // Attached before `Start`, so that effects of the very first moment are recorded too.
            // Misses and the friends' effects are left out.
            run.Battle.LogicEffectProcessor.LogicEffectHit += (_, args) =>
            {
                if (args.IsHit && args.Effect.GroupId.StartsWith(student + "_", StringComparison.Ordinal))
                    hits.Add(new Hit(time, args.Effect));
            };
            run.Start();
            run.Input.SetAutoUse(true);
            // The first half holds for every time from 0 up; it is there to count one for each
            // call of the condition.
            run.StepWhile(battle => time++ >= 0 && battle.GameState != BattleLogicState.Finished);
            // Far from the next battle's.
            time += 1000 * Second;
        }
        return hits;
    }

    [Theory]
    [MemberData(nameof(Students))]
    public void A_skill_does_what_its_text_says(string student)
    {
        SampleBattle.LoadTables();
        var hits = Watch(student);
        var texts = DataManager.GetTable<LocalizeSkillExcelTable>().Rows().ToDictionary(static row => row.Key);
        foreach (var group in Slots.Select(slot => $"{student}_{slot}"))
        {
            var text = texts[DataManager.Need<SkillData>().GetData(group, 1).LocalizeSkillId];
            // Both languages must name the same numbers; `Numbers` has already turned the Japanese
            // units into the Korean ones.
            Assert.Equal(Numbers(text.DescriptionKr), Numbers(text.DescriptionJp));
            var definition = NewSkillDataRepository.Instance.FindSkill(group, 1);
            var mine = hits.FindAll(hit => IsOf(group, hit));
            // Every friend stood until the end: none could be called back.
            if (mine.Count == 0 && text.DescriptionKr.Contains("쓰러진"))
                continue;
            Assert.True(mine.Count > 0, $"{group} never did anything");
            // Both sides are distinct and sorted, so neither order nor repetition in the text
            // matters. `Facts` runs lazily: its own assertions about the time between uses are
            // made while this line joins its results.
            Assert.Equal($"{group}: {string.Join(' ', Facts(definition!, mine).Distinct().Order())}",
                $"{group}: {string.Join(' ', Numbers(text.DescriptionKr))}");
            // A changed stat must be called in the text by the same name that the stat has
            // elsewhere.
            foreach (var change in mine.Select(static hit => hit.Effect).OfType<StatChangeEffect>())
                Assert.Contains(Text($"STAT_NAME_{change.StatType}"), text.DescriptionKr);
            if (definition is PassiveSkillData passive)
            {
                // An event that has no entry in `Occasions` fails the test here, so a new trigger
                // needs a word there first.
                Assert.Contains(Occasions[passive.TriggerCondition!.Event], text.DescriptionKr);
                // Hits only on herself ask for the word for "self". Otherwise one hit on her own
                // side is enough to ask for "all allies", and only hits on none of them ask for
                // "enemy".
                Assert.Contains(mine.TrueForAll(static hit => hit.Effect.Target == hit.Effect.Invoker) ? "자신"
                    : mine.Exists(static hit => hit.Effect.Target?.GroupTag == hit.Effect.Invoker?.GroupTag) ? "아군 모두" : "적", text.DescriptionKr);
            }
        }
    }

    /// <summary>A level is paid for: it brings something, and its text tells what.</summary>
    [Theory]
    [MemberData(nameof(Students))]
    public void Each_level_of_a_skill_tells_something_new(string student)
    {
        SampleBattle.LoadTables();
        var texts = DataManager.GetTable<LocalizeSkillExcelTable>().Rows().ToDictionary(static row => row.Key, static row => row.DescriptionKr);
        // There is one row for each level of a group. The texts are compared, not their keys, so
        // five levels with two texts that read the same give 4 instead of 5 and fail.
        foreach (var skill in DataManager.GetTable<SkillExcelTable>().Rows()
            .Where(row => row.GroupId.StartsWith(student + "_", StringComparison.Ordinal) && !row.GroupId.EndsWith("_Normal", StringComparison.Ordinal))
            .GroupBy(static row => row.GroupId))
            Assert.Equal(skill.Count(), skill.DistinctBy(row => texts[row.LocalizeSkillId]).Count());
    }

    /// <summary>By it a team that forms itself chooses its bullets.</summary>
    [Fact]
    public void Grounds_tell_the_armour_that_is_worn_there()
    {
        SampleBattle.LoadTables();
        var characters = DataManager.Need<CharacterData>();
        var factors = characters.GetBulletArmorDamageFactor("default");
        BulletType[] bullets = [BulletType.Pierce, BulletType.Explosion, BulletType.Mystic, BulletType.Sonic];
        foreach (var ground in DataManager.GetTable<GroundExcelTable>().Rows().Where(static row => row.StageFileNameLength > 0))
        {
            // One entry for each spawn point, so an enemy who appears three times weighs three
            // times. Missing sections or groups count as empty.
            var enemies = (GroundFactory.LoadStage(ground.StageFileName(0)).Sections ?? [])
                .SelectMany(static section => section.EnemySpawnPointGroupList ?? []).SelectMany(static group => group.SpawnPoints)
                .OfType<SpawnPoint>().Select(point => characters.GetCharacterData(point.SpawnData.SpawnTemplateId!)).ToList();
            // Hit points divided by the damage rate: an enemy costs half the effort with a bullet
            // of twice the rate. The cast keeps the fraction, which a division of whole numbers
            // would lose.
            double Effort(BulletType bullet) => enemies.Sum(enemy => BattleEntityStatFactory.CreateCharacterStat(enemy.Id, ground.LevelMinion, 1)
                [StatType.MaxHP] / (double)factors[(bullet, enemy.ArmorType)].DamageRate);
            var advised = bullets.MaxBy(bullet => factors[(bullet, ground.EnemyArmorType)].DamageRate);
            // Leaves the advised bullet a fifth more effort than the best one: against 100, 120
            // passes and 121 fails. A ground without enemies passes with 0 against 0.
            Assert.True(Effort(advised) <= 1.2 * bullets.Min(Effort), $"{ground.Id}: few wear {ground.EnemyArmorType}");
        }
    }

    private static string Text(string key) => DataManager.Need<LocalizeData>().GetText(key);

    /// <summary>Shares, seconds, times and people, in either language.</summary>
    private static IEnumerable<string> Numbers(string text) =>
        Number().Matches(text).Select(static match => match.Groups[1].Value + match.Groups[2].Value switch
        {
            "秒" => "초",
            "回" => "번",
            "人" => "명",
            var unit => unit,
        }).Where(static number => number is not ("1명" or "1번")).Distinct().Order();

    /// <summary>
    /// The unit must follow the number directly: "12.5%" is read, a number without one of these
    /// units is not. `Numbers` joins both groups again and drops a single person or a single time,
    /// which are not checked.
    /// </summary>
    [GeneratedRegex(@"([\d.]+)(%|초|번|명|秒|回|人)")]
    private static partial Regex Number();

    /// <summary>
    /// Rates are in ten-thousandths: 12550 becomes "125.5%", and 5000 "50%". The invariant culture
    /// keeps the point that the texts use.
    /// </summary>
    private static string Share(long rate) => (rate / 100.0).ToString("0.#", CultureInfo.InvariantCulture) + "%";

    /// <summary>
    /// Needs the division in `double`: one and a half times `Second` must become "1.5초" and not
    /// "1초".
    /// </summary>
    private static string Seconds(long frames) => (frames / (double)Second).ToString("0.#", CultureInfo.InvariantCulture) + "초";

    /// <summary>Every number that the text should name, as it was seen.</summary>
    private static IEnumerable<string> Facts(SkillLogicData definition, List<Hit> hits)
    {
        // The first hit of each effect speaks for all its later ones. An effect of a type without
        // a case adds nothing, so a number that its text names would be missing in the comparison.
        foreach (var effect in hits.Select(static hit => hit.Effect).DistinctBy(static effect => effect.GroupId))
            switch (effect)
            {
                // Told by what gathered it.
                case DamageEffect { IsAccumulatedDamage: true } or HealEffect { IsAccumulatedHeal: true }:
                    break;
                case DamageEffect damage:
                    yield return Share(damage.BonusRateFirst.RawValue);
                    // A second share is named only if another stat adds to the damage.
                    if (damage.ExtraStatDamageAddSource != ExtraStatType.None)
                        yield return Share(damage.ExtraStatDamageAddRate.RawValue);
                    break;
                case DamageByHitEffect answer:
                    yield return Share(answer.Value.BonusRateFirst.RawValue);
                    yield return Seconds(answer.DurationFrame);
                    break;
                case HealByHitEffect answer:
                    yield return Share(answer.Value.BonusRate.RawValue);
                    yield return Seconds(answer.DurationFrame);
                    break;
                case StackDamageEffect charge:
                    yield return $"{charge.Value.ActuateStackCount}번";
                    yield return Seconds((int)charge.Value.DurationFrame);
                    break;
                case DamageTransferEffect shared:
                    yield return Seconds(shared.DurationFrame);
                    break;
                case HealConvertDamageEffect turned:
                    yield return Share(turned.TransferRatio.RawValue);
                    yield return Seconds(turned.Duration);
                    break;
                case DamagedMultiplierbyDamageOverTimeEffect worse:
                    yield return Share(worse.AddRate);
                    // The argument is a string that holds frames, so it is parsed before it can
                    // become seconds.
                    yield return Seconds(int.Parse(worse.RemoveConditionArgument, CultureInfo.InvariantCulture));
                    break;
                case BulletArmorDamageFactorChangeEffect change:
                    yield return Share(change.AddDamageRate);
                    yield return Seconds(change.EndConditionArgument);
                    break;
                case CostRegenBanEffect ban:
                    yield return Seconds(ban.DurationFrame);
                    break;
                // An immunity of `int.MaxValue` frames has no end to tell, and adds no number.
                case ImmuneEffect { DurationFrame: < int.MaxValue } immunity:
                    yield return Seconds(immunity.DurationFrame);
                    break;
                case DummyEffect mark:
                    yield return Seconds(mark.EndConditionArgument);
                    break;
                case ShieldHealEffect mended:
                    yield return Share(mended.BonusRate.RawValue);
                    break;
                case ShieldHealOverTimeEffect mending:
                    yield return Share(mending.BonusRate.RawValue);
                    yield return Seconds(mending.DurationFrame);
                    yield return Seconds(mending.PeriodFrame);
                    break;
                case AccumulateEffect gathered:
                    yield return Share(gathered.AccumulateRate.RawValue);
                    yield return Seconds(gathered.DurationFrame);
                    break;
                case DamageOverTimeEffect lasting:
                    yield return Share(lasting.Value.BonusRateFirst.RawValue);
                    yield return Seconds(lasting.DurationFrame);
                    yield return Seconds(lasting.PeriodFrame);
                    // The growing kind is a lasting damage too, so it gets the same three numbers
                    // and then its rate of change.
                    if (lasting is ChangeDamageOverTimeEffect growing)
                        yield return Share(growing.ChangeDamageRate);
                    break;
                case HealOverTimeEffect lasting:
                    yield return Share(lasting.Value.BonusRate.RawValue);
                    yield return Seconds(lasting.DurationFrame);
                    yield return Seconds(lasting.PeriodFrame);
                    break;
                case DamagedLimitEffect limit:
                    yield return Share(limit.LimitHPRate.RawValue);
                    break;
                case HealEffect heal:
                    yield return Share(heal.BonusRate.RawValue);
                    break;
                case ShieldEffect shield:
                    yield return Share(shield.CasterCoefficientAmount.RawValue);
                    yield return Seconds(shield.DurationFrame);
                    break;
                case StatusAddEffect status:
                    yield return Seconds(status.DurationFrame);
                    break;
                case StatChangeEffect change:
                    // Texts name a loss without its sign: -2000 is told as "20%".
                    yield return Share(Math.Abs(change.TargetCoefficientAmount + change.BaseAmount));
                    // For another end condition the argument is not read as a duration, and no
                    // seconds are expected.
                    if (change.EndCondition == EndCondition.Duration)
                        yield return Seconds(int.Parse(change.EndConditionArgumentFirst, CultureInfo.InvariantCulture));
                    break;
            }
        if (definition is PassiveSkillData { CoolTimeNotTrigger: > 0 } passive)
            yield return Seconds(passive.CoolTimeNotTrigger);
        // What follows is about active use, so a passive skill ends here.
        if (definition is not TimelineSkillActionData action)
            yield break;
        // Needs at least one hit, which the test has asserted before it calls this.
        var uses = Uses(hits);
        var rule = action.AutoUseRule;
        if (rule.ConditionType == AutoUseConditionType.Interval)
        {
            var every = int.Parse(rule.ConditionArgument!, CultureInfo.InvariantCulture);
            // The first may have waited for an enemy to come near.
            Assert.All(uses.Zip(uses.Skip(2)), three => Assert.True(three.Second[0].Time - three.First[0].Time > every));
            yield return Seconds(every);
        }
        else if (rule.ConditionType == AutoUseConditionType.HpUnder && definition.GroupName.EndsWith("_Public", StringComparison.Ordinal))
        {
            // Here neighbours are compared, as no two uses may come closer together than the cool
            // time.
            Assert.All(uses.Zip(uses.Skip(1)), two => Assert.True(two.Second[0].Time - two.First[0].Time >= rule.CoolTimeNotTrigger));
            yield return Share(long.Parse(rule.ConditionArgument!, CultureInfo.InvariantCulture));
            yield return Seconds(rule.CoolTimeNotTrigger);
        }
        // The most hits that one target took in one use: three on one enemy and one on another
        // give 3.
        var times = uses.Max(static use => use.GroupBy(static hit => hit.Effect.Target).Max(static target => target.Count()));
        // The order of these branches decides which number is expected: a skill for several
        // targets tells how many people it reached, and is not asked for times or duration.
        if (action.EssentialCandidateRule.MaxTargetCount > 1)
            yield return $"{uses.Max(static use => use.Count)}명";
        else if (hits[0].Effect is DamageEffect && action.MainEntityData is null or LevelTargetSkillEntityData)
        {
            if (times > 1)
                yield return $"{times}번";
        }
        else if (action.EntityTimeline!.Select(static step => step.Entity).OfType<LevelAuraEntityData>().FirstOrDefault() is LevelAuraEntityData storm)
        {
            yield return Seconds(storm.Duration);
            // Gaps are taken for each target within one use, so that neither other targets nor the
            // pause between uses mix in. Hits at 10, 40 and 70 give 30 twice.
            var gaps = uses.SelectMany(static use => use.GroupBy(static hit => hit.Effect.Target))
                .SelectMany(static target => target.Zip(target.Skip(1), static (one, next) => next.Time - one.Time));
            // `Single` also asserts: it fails if the gaps differ, or if no target was hit twice.
            yield return Seconds(gaps.Distinct().Single());
        }
        else if (action.EntityTimeline!.Select(static step => step.Entity).OfType<LevelAreaEntityData>()
            .FirstOrDefault(static area => area.Duration > Second) is LevelAreaEntityData ground)
            yield return Seconds(ground.Duration);
    }

    /// <summary>Hits of one use come within a second of each other. What a lasting effect does later bears its name, but is of another type.</summary>
    private static List<List<Hit>> Uses(List<Hit> hits)
    {
        var uses = new List<List<Hit>>();
        // Follows the first effect only, by name and type. Each hit is measured against the last
        // one of the current use, not its first: hits at 0, 0.8 and 1.6 seconds are one use.
        foreach (var hit in hits.Where(hit => hit.Effect.GroupId == hits[0].Effect.GroupId && hit.Effect.GetType() == hits[0].Effect.GetType()))
            if (uses.Count > 0 && hit.Time - uses[^1][^1].Time <= Second)
                uses[^1].Add(hit);
            else
                uses.Add([hit]);
        return uses;
    }

    /// <summary>A number on the student's page is hers in the battle, at each level and with each star.</summary>
    [Theory]
    [MemberData(nameof(Students))]
    public void She_fights_with_the_values_that_her_growth_has_shown(string student)
    {
        SampleBattle.LoadTables();
        var (row, characters) = (Row(student), DataManager.Need<CharacterData>());
        var stats = characters.GetStatData(row.Id);
        // A supporter gets Ren beside her in the team, and is then found as the first of
        // `Supporters`.
        string[] team = row.SquadType == SquadType.Main ? [student] : ["Ren", student];
        foreach (var level in new[] { 1, 17, 60, 100 })
            for (var grade = 1; grade <= 5; grade++)
            {
                var setting = SampleBattle.Create("Harbour_1", 1, team, level)!;
                // Must come before the battle is built, since it is built from this setting.
                foreach (var hero in setting.LeftTeam!.Starters.Concat(setting.LeftTeam.Supporters))
                    hero.Grade = grade;
                var side = new HeadlessBattle(setting).Battle.PlayerGroup;
                // The battle is never started, so the values are those it was built with, before
                // any skill can change them.
                BattleEntity fighter = row.SquadType == SquadType.Main ? side.ActiveCharacters[0] : side.Supporters[0];
                foreach (var type in Grown)
                {
                    var (first, last) = type switch
                    {
                        StatType.AttackPower => (stats.AttackPower1, stats.AttackPower100),
                        StatType.DefensePower => (stats.DefensePower1, stats.DefensePower100),
                        StatType.MaxHP => (stats.MaxHP1, stats.MaxHP100),
                        _ => (stats.HealPower1, stats.HealPower100),
                    };
                    // Level, star and type stand on both sides, so that a failure tells which of
                    // the combinations was wrong.
                    Assert.Equal($"{level} {grade} {type}: {StatService.StatPerLevel(first, last, row.Id, level, grade, type)}",
                        $"{level} {grade} {type}: {fighter.DefaultStat[type]}");
                }
            }
    }

    [Theory]
    [InlineData(33001, "Ren")]
    [InlineData(33001, "Ren", "Mirae")]
    [InlineData(33001, "Tomo", "Isolde", "Pell")]
    [InlineData(33101, "Saffi", "Juno", "Mirae")]
    [InlineData(33201, "Kaya", "Tomo")]
    public void Favoured_schools_strengthen_a_team_as_the_formation_shows(int stage, params string[] team)
    {
        SampleBattle.LoadTables();
        var shown = SkillService.GetWeekDungeonGroupBuffs(stage)!;
        // The same team on the same ground twice; only the stage id differs, and 0 serves as the
        // battle to measure against.
        var (favoured, plain) = (Begin(stage), Begin(0));
        foreach (var school in shown.GroupBy(static buff => buff.School))
        {
            var members = team.Count(name => Row(name).School == school.Key);
            // The row must match the number of members exactly: two of a school look for the row
            // for 2, not for the highest that they reach.
            var promised = school.FirstOrDefault(buff => buff.StudentCount == members).Amount.ToDouble();
            var stat = school.Key switch
            {
                School.Brightwater => StatType.AttackPower,
                School.Highcourt => StatType.DefensePower,
                _ => StatType.MaxHP,
            };
            // Fighters are paired by place, so both battles must line them up alike. The tolerance
            // is one and a half points of the stat: at 300 it is 0.005, so a promised 0.2 allows
            // 361 in place of 360.
            foreach (var (one, other) in favoured.ActiveCharacters.Zip(plain.ActiveCharacters))
                Assert.Equal(promised, one.CurrentStat[stat] / (double)other.CurrentStat[stat] - 1, 1.5 / other.CurrentStat[stat]);
        }

        PlayerGroup Begin(int stageId)
        {
            var setting = SampleBattle.Create("Harbour_1", 1, team, 30, BattleTypes.WeekDungeonChaserA)!;
            // Set between creating the setting and building the battle from it. The stats are read
            // only after `Start` and two frames.
            setting.StageId = stageId;
            var run = new HeadlessBattle(setting);
            run.Start();
            run.Step();
            run.Step();
            return run.Battle.PlayerGroup;
        }
    }
}
