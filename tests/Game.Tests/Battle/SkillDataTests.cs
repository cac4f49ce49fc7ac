/*
 * Checks the skill and effect data from JSON text to battle values. One sound attack in JSON
 * serves as the common sample: it is read, written, stored, damaged at the end and altered in
 * single places to see what SkillDataChecks reports. Reflection covers the data classes as a
 * group, so a newly added class is tested without being listed here. The remaining tests turn
 * definitions into effect values and evaluate condition formulas that have no source or target.
 */
using System.Collections;

namespace Zorv.Game.Tests.Battles;

public class SkillDataTests
{
    /// <summary>
    /// Several tests cut or replace parts of this text. It must end in a single closing bracket
    /// after a brace, because TrimEnd is used to append another item, and it must keep the snippets
    /// that Silent_mistakes_are_named replaces. It must also stay free of mistakes, since each of
    /// those cases expects exactly one.
    /// </summary>
    private const string Attack = """
        [{"$type":"Zorv.Logic.Data.NormalAttackSkillActionData, Tessaline","SkillId":1169785201,"GroupName":"RenNormal","MaxLevel":1,
        "EssentialCandidateRule":{"TargetSide":"Enemy","TargetingType":"Target","ApplyEntityType":"Character","MaxTargetCount":1},
        "AnimationFrames":[{"Key":"AttackIngDuration","Frame":12}],
        "ShotFrames":[{"Frame":3,"Entity":{"$type":"Zorv.Logic.Data.LevelNormalAttackBulletEntityData, Tessaline","EntityName":"Shot","Speed":3000,
        "Abilities":[{"$type":"Zorv.Logic.Data.LevelOneTimeAbilityData, Tessaline","LogicEffectGroupIds":["RenDamage"]}]}}],
        "PhaseData":{"OnEnterNormalAttack":[{"Condition":"BulletEmpty","NextPhase":"Reload"},{"NextPhase":"AttackStart"}],
        "AfterReload":[{"NextPhase":"AttackIng"}],"AfterAttackStart":[{"NextPhase":"AttackIng"}],"AfterAttackIng":[{"NextPhase":"ExitNormalAttack"}]}}]
        """;

    /// <summary>
    /// The group id matches the one the shot's ability refers to; without this entry the sample
    /// would fail the check for missing effects.
    /// </summary>
    private static readonly LogicEffectContainer Damage = new()
    {
        GroupId = "RenDamage",
        Level = 1,
        EffectData = new DamageEffectData { ApplyDefense = true, DefensePenetrationRate = 10000 },
    };

    /// <summary>
    /// IsSubclassOf looks through all levels of inheritance but leaves out the root itself, so the
    /// result holds concrete descendants only.
    /// </summary>
    private static IEnumerable<Type> Definitions(Type root) =>
        root.Assembly.GetTypes().Where(type => !type.IsAbstract && type.IsSubclassOf(root));

    /// <summary>Every class that a file can hold, from the skills and effects down.</summary>
    private static HashSet<Type> Reachable()
    {
        var types = new HashSet<Type>();
        var waiting = new Stack<Type>([typeof(SkillLogicData), typeof(LogicEffectContainer)]);
        while (waiting.TryPop(out var type))
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            // A collection is looked through to its element type, so a list of shots leads to the
            // class of a shot.
            if (type.IsGenericType && type.IsAssignableTo(typeof(IEnumerable)))
                waiting.Push(type.GetGenericArguments()[0]);
            else if (type.IsArray)
                waiting.Push(type.GetElementType()!);
            // Add returns false for a class already seen. That ends cycles, such as a spawner
            // whose timeline holds an entity that may again be a spawner.
            if (type.IsEnum || type == typeof(Vec2) || type.Assembly != typeof(SkillLogicData).Assembly || !types.Add(type))
                continue;
            foreach (var field in type.GetFields().Where(field => !field.IsStatic))
                waiting.Push(field.FieldType);
            // A field declared with a base class can hold any of its descendants, so these are
            // followed as well as the declared type.
            foreach (var derived in Definitions(type))
                waiting.Push(derived);
        }
        return types;
    }

    /// <summary>
    /// The names of the classes lacking the attribute are joined into one string, so a failure
    /// prints which ones to mark. The attribute may also come from a base class.
    /// </summary>
    [Fact]
    public void Files_may_name_every_class_they_hold() =>
        Assert.Equal("", string.Join(" ", Reachable()
            .Where(type => !type.IsAbstract && !type.IsDefined(typeof(WireNamespaceAttribute), true)).Select(type => type.Name).Order()));

    [Fact]
    public void What_is_written_can_be_read()
    {
        var skills = JsonService.DeserializeClass<List<SkillLogicData>>(Attack)!;
        var text = JsonService.SerializeClass(skills);
        var again = JsonService.DeserializeClass<List<SkillLogicData>>(text)!;
        // Comparing the two texts covers all written members without needing equality on the data
        // classes.
        Assert.Equal(text, JsonService.SerializeClass(again));
        var shot = Assert.Single(Assert.IsType<NormalAttackSkillActionData>(again[0]).ShotFrames!);
        // The sample gives no SpawnRate, so 10000 is the default of the class, while 3000 comes
        // from the text.
        Assert.Equal((10000, 3000), (shot.Entity!.SpawnRate, Assert.IsType<LevelNormalAttackBulletEntityData>(shot.Entity).Speed));
    }

    /// <summary>As the files of other tools name it.</summary>
    [Fact]
    public void The_look_of_a_skill_is_known_by_its_own_place() =>
        Assert.Equal(7, JsonService.DeserializeClass<Zorv.Presentation.SkillVisualData>(
            """{"$type":"Zorv.Visual.Data.SkillVisualData, Tessaline","SkillIdToBind":7}""")!.SkillIdToBind);

    [Fact]
    public void The_store_reads_spawners_within_spawners_and_finds_the_band_of_a_level()
    {
        LevelSkillEntityData entity = new LevelCircleAreaEntityData { HitFrames = [0] };
        // Each round adds a spawner object, a list and a timeline item, three levels of JSON.
        // Thirty rounds make about ninety, which a reader with a lower depth limit would refuse.
        for (var i = 0; i < 30; i++)
            entity = new SkillEntitySpawnerData { EntityTimeline = [new() { Entity = entity }] };
        // The higher band comes first, so the lookup cannot depend on the order in the file.
        SkillLogicData[] bands = [Band(10, entity), Band(5, null)];
        var store = new NewSkillDataRepository();
        Assert.True(store.Convert(JsonService.SerializeClass(bands)));
        // The band chosen is the one with the lowest MaxLevel that still reaches the level: 0 and
        // 5 give 5, 6 gives 10, and 11 is above both and gives null.
        Assert.Equal([5, 5, 10, null], new[] { 0, 5, 6, 11 }.Select(level => store.FindSkill("Deep", level)?.MaxLevel));
        Assert.Equal(SkillDataFile.KeyOf("Deep"), store.FindSkillGroupKey(7));

        static TimelineSkillActionData Band(int maxLevel, LevelSkillEntityData? entity) =>
            new() { GroupName = "Deep", SkillId = 7, MaxLevel = maxLevel, EntityTimeline = [new() { Entity = entity }] };
    }

    /// <summary>The fight goes on without it.</summary>
    [Fact]
    public void A_skill_that_has_no_file_is_none()
    {
        var store = new NewSkillDataRepository();
        // A missing file shows as null here and as false below, not as an exception, so callers
        // have to test the result.
        Assert.Null(store.FindSkill("Nowhere", 0));
        Assert.False(store.LoadLevelSkillDataGroup(SkillDataFile.KeyOf("Nowhere")));
    }

    [Fact]
    public void An_unknown_class_leaves_what_stands_before_it_and_a_broken_text_nothing()
    {
        var store = new NewSkillDataRepository();
        // Removing the closing bracket lets another item be appended to the list. The unknown
        // class makes Convert return false, yet the attack read before it stays in the store.
        Assert.False(store.Convert(Attack.TrimEnd(']') + """,{"$type":"System.Diagnostics.Process, System"}]"""));
        Assert.Equal(1, store.Count);
        store.Clear();
        // The second attempt must throw like the first, which shows that a failed read is not
        // remembered as done.
        for (var attempt = 0; attempt < 2; attempt++)
            Assert.Throws<DataException>(() =>
                store.Convert(Attack.TrimEnd(']') + """,{"$type":"Zorv.Logic.Data.PassiveSkillData, Tessaline","SkillId":"x"}]"""));
        // The sound attack stood before the broken item here too, but an exception must leave none
        // of the text's skills behind.
        Assert.Equal(0, store.Count);
    }

    /// <summary>Zeros and falsehoods must not come back as what the constructor gives.</summary>
    [Fact]
    public void Members_whose_default_is_not_zero_keep_their_zero()
    {
        // The data is sent as its base type, so the cast succeeds only if the concrete class name
        // was written and read back.
        var entity = (LevelRootMotionMoveData)Again<LevelSkillEntityData>(new LevelRootMotionMoveData
        {
            SpawnRate = 0,
            CheckSpawnPositionMovable = false
        });
        Assert.Equal((0, false), (entity.SpawnRate, entity.CheckSpawnPositionMovable));
        Assert.Equal(0, Again(new PassiveTriggerData { TriggerRate = 0 }).TriggerRate);
        // HeroSetting goes through the plain pair of methods and has constructor arguments, so its
        // zeros are checked separately.
        var hero = JsonService.DeserializePlainObject<HeroSetting>(
            JsonService.SerializePlainObject(new HeroSetting(0, 0) { InitialHPRate = BasisPoint.Zero, LineIndex = 0 }))!;
        Assert.Equal((0, 0, 0, BasisPoint.Zero), (hero.HeroId, hero.AIId, hero.LineIndex, hero.InitialHPRate));
    }

    private static T Again<T>(T data) => JsonService.DeserializeClass<T>(JsonService.SerializeClass(data))!;

    [Fact]
    public void Every_definition_makes_its_value()
    {
        foreach (var type in Definitions(typeof(LogicEffectData)))
        {
            var data = (LogicEffectData)Activator.CreateInstance(type)!;
            // These arguments are strings that are unset by default; 1000 is valid both as text
            // and as a number, so conversion gets something to work with.
            foreach (var field in type.GetFields()
                .Where(field => field.FieldType == typeof(string) && field.Name.Contains("ConditionArgument")))
                field.SetValue(data, "1000");
            Assert.NotNull(data.ToLogicEffectValue());
        }
    }

    /// <summary>
    /// A duration of 0 still lasts one frame, and 1000 ms gives 30. A negative one becomes the
    /// largest int, and the largest int stays as it is instead of being divided.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(34, 1)]
    [InlineData(1000, 30)]
    [InlineData(-1, int.MaxValue)]
    [InlineData(int.MaxValue, int.MaxValue)]
    public void Durations_become_frames(int milliseconds, int frames) =>
        Assert.Equal(frames, ((DamageOverTimeEffectValue)new DamageOverTimeEffectData
        {
            Duration =
            milliseconds
        }.ToLogicEffectValue()).DurationFrame);

    [Theory]
    [InlineData("GetHPRate() == 0 AND GetCurrentFrame() < 5", true)]
    [InlineData("[TargetSideId.Enemy] == 8", true)]
    [InlineData("[LogicEffectCategory.CrowdControl] == 5 and not HasCrowdControl()", true)]
    [InlineData("not HasLogicEffectTemplate('Mark')", true)]
    [InlineData("not HasLogicEffectTemplate()", false)]
    [InlineData("GetBossAIPhase() == -1", true)]
    [InlineData("[Misspelt] == 8", false)]
    [InlineData("Misspelt() > 1", false)]
    [InlineData("1 +", false)]
    public void Formulas_without_a_source_still_answer(string text, bool expected)
    {
        var expression = new BattleExpression(null, null, text);
        // The bracketed enum names have to be registered before evaluation, as the formulas use
        // them as values.
        expression.RegisterEnums();
        // Evaluating twice makes sure the first run, even a failed one, does not change the second
        // answer.
        Assert.Equal((expected, expected), (expression.Evaluate(), expression.Evaluate()));
    }

    [Fact]
    public void Sound_skills_pass_the_checks() =>
        Assert.Empty(SkillDataChecks.Find(JsonService.DeserializeClass<List<SkillLogicData>>(Attack)!, [Damage]));

    /// <summary>
    /// Each case changes one thing in the sample. Shortening the animation from 12 to 2 frames, for
    /// example, ends it before the shot in frame 3, and adding a condition to the last entry row
    /// leaves no row that always applies.
    /// </summary>
    [Theory]
    [InlineData("\"MaxTargetCount\":1", "\"MaxTargetCount\":0", "finds nobody")]
    [InlineData("\"Frame\":12", "\"Frame\":2", "before the last shot")]
    [InlineData("RenDamage", "RenDamge", "no logic effect 'RenDamge'")]
    [InlineData("\"Shot\"", "\"Shot1\"", "ends in a digit")]
    [InlineData("{\"NextPhase\":\"AttackStart\"}", "{\"Condition\":\"IsWeaponMounted\",\"NextPhase\":\"AttackStart\"}", "can stick")]
    [InlineData("\"OnEnterNormalAttack\":", "\"AfterSearchNewTarget\":[{\"NextPhase\":\"SearchNewTarget\"}],\"OnEnterNormalAttack\":",
        "without end")]
    [InlineData("\"AfterAttackStart\":", "\"AfterAttackEnter\":", "AfterAttackStart has no rows")]
    [InlineData("\"NextPhase\":\"AttackIng\"", "\"NextPhase\":\"ExitNormalAttack\"", "never fires")]
    [InlineData("1169785201", "7", "not the hash")]
    public void Silent_mistakes_are_named(string sound, string wrong, string expected)
    {
        // Without this check, a snippet no longer present in the sample would make Replace do
        // nothing, and the failure would point to the wrong place.
        Assert.Contains(sound, Attack);
        // Replace changes each occurrence: the AttackIng case redirects both the row after the
        // reload and the one after the start, so that phase is no longer reached.
        var mistakes = SkillDataChecks.Find(JsonService.DeserializeClass<List<SkillLogicData>>(Attack.Replace(sound, wrong))!, [Damage]);
        Assert.Contains(expected, Assert.Single(mistakes));
    }

    [Fact]
    public void Silent_mistakes_in_effects_are_named()
    {
        // The first entry exists only at level 3, so levels 1 and 2 are each reported, which makes
        // four mistakes from three entries.
        var mistakes = SkillDataChecks.Find([],
        [
            new() { GroupId = "Gap", Level = 3, EffectData = new HealEffectData() },
            new() { GroupId = "Bare", Level = 1, EffectData = new DamageEffectData { ApplyDefense = true } },
            new() { GroupId = "Open", Level = 1, EffectData = new StatChangeEffectData { EndCondition = EndCondition.None } },
        ]);
        // A message containing its expected part is replaced by that part; any other is kept
        // whole, so a failure shows the real text.
        Assert.Equal(["level 1", "level 2", "defence stops", "no number"], mistakes.Select((mistake, i) =>
            new[] { "level 1", "level 2", "defence stops", "no number" }[i] is var part && mistake.Contains(part) ? part : mistake));
    }
}
