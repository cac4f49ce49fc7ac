/*
 * Plays short battles and watches the scene instead of the rules: actors, ropes, animator states,
 * particles, icons, voices and sounds. A test starts a battle with Begin, or with BeginTrial when
 * it needs a skill whose visuals it defines itself, then polls with Await until the scene shows
 * what it wants. Make turns effect data into an effect on Fighter, and Send pushes it into the
 * running battle. Effects reach their visuals by name, so the group passed to Send must equal the
 * LogicEffectName given to BeginTrial. Shown and Playing then look for the resulting particles by
 * part of their name.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>What one sees and hears of the fighters: how they stand and fall, what lasts on them, their weapons and voices.</summary>
[Collection(World.Collection)]
public sealed class ShownBattleTests : WatchedBattle
{
    /// <summary>
    /// Follows one actor who is being lifted on a rope and revives it in mid-air, then gives the
    /// battle up to see that the remaining students are lifted out of sight too.
    /// </summary>
    [Fact]
    public void Whoever_falls_is_lifted_away_and_whoever_is_revived_fights_on()
    {
        Begin("Harbour_3", ["Ren", "Kaya", "Tomo", "Mirae"], level: 1);
        Await(static () => Scene.ActorComponent.Actors.Any(static actor => actor.RopeVisual is { IsAttatched: true }), 200);
        var first = Scene.ActorComponent.Actors.First(static actor => actor.RopeVisual is { IsAttatched: true });
        var height = first.Transform.Position.Y;
        // The revival must come while she is clearly off the ground. Otherwise the height check
        // below would pass even if nothing had put her back down.
        Await(() => first.Transform.Position.Y > height + 1);
        first.Character!.Revive();
        Assert.True(first.RopeVisual == null && first.Transform.Parent is null && first.IsVisible);
        Assert.InRange(first.Transform.Position.Y, -0.1f, 0.5f);

        Scene.LogicComponent.Enter(static input => input.GiveUp());
        // The && binds tighter than the ||: an actor passes if it is no student, or if it is
        // hidden and its rope is gone as well. A student still hanging on a rope keeps the wait
        // going.
        Await(static () => Scene.ActorComponent.Actors.All(static actor =>
            actor.Character is not { TacticEntityType: TacticEntityType.Student } || !actor.IsVisible && actor.RopeVisual == null), 60);
    }

    [Fact]
    public void After_the_last_shot_weapons_are_lowered_before_anybody_stands_at_ease()
    {
        Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true);
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // Their weapons are up: one that reloads has lowered hers.
        var shooting = Scene.ActorComponent.Actors.Where(static actor =>
            actor.Character is { Alive: true, CurrentAction: NewNormalAttackAction }
            && actor.AnimationController!.LastAnimatorState != AnimatorStateName.Reload).ToArray();
        // Assert.All passes on an empty array, so without this the test could succeed with nobody
        // shooting.
        Assert.True(shooting.Length > 1);
        // Keeps, for each shooter, the latest progress seen in AttackEnd. Each poll overwrites it,
        // so what remains is how far the lowering had come just before Idle. A shooter who skipped
        // AttackEnd has no entry, reads as 0 and fails the 0.9 bound.
        var lowered = new Dictionary<CharacterVisual, float>();
        Await(() =>
        {
            foreach (var actor in shooting)
                if (actor.AnimationController!.LastAnimatorState == AnimatorStateName.AttackEnd)
                    lowered[actor] = actor.Animator!.Current.NormalizedTime;
            return Array.TrueForAll(shooting, static actor => actor.AnimationController!.LastAnimatorState == AnimatorStateName.Idle);
        }, 2);
        Assert.All(shooting, actor => Assert.True(lowered.GetValueOrDefault(actor) >= 0.9f, actor.Name));
    }

    /// <summary>Stands for a skill whose effects look as the test says.</summary>
    private const int Trial = 4711;

    /// <summary>
    /// Looked up anew at each use, so it is whoever stands first among the living at that moment.
    /// Tests that compare before and after rely on her staying alive.
    /// </summary>
    private static Battles.Character Fighter => Scene.Battle!.PlayerGroup.AliveCharacters[0];

    /// <summary>
    /// The tables are built and the skill is registered before Begin, so the looks are known when
    /// the battle loads. The wait for a few logic frames lets the fight run before a test pushes
    /// anything.
    /// </summary>
    private void BeginTrial(LogicEffectVisual looks)
    {
        var skill = new SkillVisualData { SkillIdToBind = Trial, LogicEffectVisuals = [looks] };
        skill.BuildTables();
        VisualEffectDataRepository.Instance.Add(Trial, skill);
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
    }

    private static void Send(LogicEffectData data, string group) => Scene.Battle!.Push(Make(data, group));

    /// <summary>
    /// Builds an effect that lands on Fighter. The group serves as both GroupId and TemplateId.
    /// Only the first of the three characters in the source can be replaced through from; left
    /// null, Fighter is the origin of her own effect.
    /// </summary>
    private static LogicEffect Make(LogicEffectData data, string group, Battles.Character? from = null)
    {
        data.GroupId = group;
        data.TemplateId = group;
        data.Level = 1;
        data.ApplyRate = 10000;
        var (fighter, place) = (Fighter, Fighter.Position2D);
        return data.ToLogicEffectValue()
            .CreateEffect(new EffectSource(from ?? fighter, fighter, fighter, "Trial", Trial, SkillSlot.NormalAttack01, 0, place, place,
                Vec2.Zero, null))!;
    }

    private static VisualEffectData Effect(string name, float seconds = 0) =>
        new() { PrefabPath = $"Common/FX_Common_{name}", DurationSecond = seconds };

    /// <summary>
    /// Searches the loaded scenes, not just Fighter, and matches part of the name because Effect
    /// puts a prefix before it. The query is lazy: each enumeration looks at the scene again.
    /// Effects that are no longer alive are left out.
    /// </summary>
    private static IEnumerable<ParticleEffect> Shown(string name) =>
        Scenes.FindAll<ParticleEffect>().Where(effect => effect.Name.Contains(name) && effect.IsAlive);

    private static bool Playing(string name) => Shown(name).Any();

    /// <summary>
    /// Three checks in one battle: a stack that changes its picture as it grows, a stun renewed
    /// without a frame in between, and two hiding effects of different length that overlap.
    /// </summary>
    [Fact]
    public void What_piles_up_shows_how_much_there_is_a_renewed_stun_goes_on_and_the_last_of_two_fogs_lifts()
    {
        BeginTrial(new()
        {
            LogicEffectName = "Charge",
            StackCountEffectList = [new() { StackCount = 1, StackEffect = Effect("Burn_Loop") },
                new() { StackCount = 2, StackEffect = Effect("Gust_Loop") }]
        });
        Send(new StackDamageEffectData { StackCountGroupId = "Spark", Duration = 60_000 }, "Charge");
        // Each round sends one more hit of the group that the stack counts. The first must show
        // Burn_Loop (count 1), the second Gust_Loop (count 2), and the third neither, since the
        // stack is then over.
        foreach (var shown in new[] { "Burn_Loop", "Gust_Loop", "" })
        {
            // A single point that can't turn critical barely hurts Fighter, who is needed for the
            // rest of the test.
            Send(new DamageEffectData { Category = LogicEffectCategory.Attack, CriticalCheck = DamageCriticalType.Never, Amount = 1 },
                "Spark");
            Await(() => Playing("Burn_Loop") == (shown == "Burn_Loop") && Playing("Gust_Loop") == (shown == "Gust_Loop"), 2);
        }

        var statuses = Fighter.StatusProcessor!;
        statuses.Add(Stun());
        Await(static () => Playing("Stun_Loop"), 2);
        var stars = Shown("Stun_Loop").Single();
        // Removed and added again with no frame between. The particle object must be the same one
        // after ten frames; a new one would mean the stars had visibly started over.
        statuses.Remove(HeroStatus.Stunned);
        statuses.Add(Stun());
        world.Frames(10);
        Assert.Same(stars, Shown("Stun_Loop").Single());
        statuses.Remove(HeroStatus.Stunned);
        Await(static () => !Playing("Stun_Loop"), 2);

        Send(new HideCharacterEffectData { EndConditionArgument = 500 }, "Fog");
        // The shorter fog ends first and must not reveal her. The range of 44 to 47 frames fits
        // the longer value: 1500 over 45 frames is about 33 a frame, at which 500 would give only
        // 15.
        Send(new HideCharacterEffectData { EndConditionArgument = 1500 }, "Thick fog");
        var figure = Scene.ActorComponent.FindActor(Fighter.EntityId)!;
        Await(() => !figure.IsVisible, 1);
        var hidden = Scene.LogicFrame;
        Await(() => figure.IsVisible, 3);
        Assert.InRange(Scene.LogicFrame - hidden, 44, 47);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        // Gives a fresh effect on each call, because the status is added twice. The cast holds
        // since StatusAddEffectData is what goes in.
        static StatusParams Stun() =>
            new((StatusAddEffect)Make(new StatusAddEffectData
            {
                TargetStatus = HeroStatus.Stunned,
                Duration = 60_000,
                CommonVisualId = "Stun"
            }, "Stun"));
    }

    [Fact]
    public void An_effect_that_lasts_shows_whether_it_ended_or_was_taken_away()
    {
        BeginTrial(new()
        {
            LogicEffectName = "Cheer",
            LoopEffect = Effect("Burn_Loop"),
            EndEffect = Effect("Gust_Loop", 1),
            RemovedEffect = Effect("Retreat_Loop", 1)
        });
        // The first round lets the effect run out after its 2000, which must show EndEffect. The
        // second dispels it early, which must show RemovedEffect. The loop has to stop in both.
        foreach (var isTakenAway in new[] { false, true })
        {
            Send(new StatChangeEffectData
            {
                Category = LogicEffectCategory.Buff,
                StatType = StatType.AttackPower,
                BaseAmount = 1,
                Dispellable = true,
                EndCondition = EndCondition.Duration,
                EndConditionArgumentFirst = "2000",
                RemoveCondition = EndCondition.None,
            }, "Cheer");
            Await(static () => Playing("Burn_Loop"), 2);
            Assert.False(Playing("Gust_Loop") || Playing("Retreat_Loop"));
            if (isTakenAway)
                Fighter.Dispel(LogicEffectCategory.Buff, 99, Fighter.StatusProcessor);
            var (end, other) = isTakenAway ? ("Retreat_Loop", "Gust_Loop") : ("Gust_Loop", "Retreat_Loop");
            // For a picture both may be seen.
            Await(() => Playing(end) && !Playing("Burn_Loop"), 4);
            Assert.False(Playing(other));
            // The closing effect must be gone before the next round, which begins by asserting
            // that neither of them plays.
            Await(() => !Playing(end), 4);
        }
    }

    /// <summary>Else what a healer does would not be seen.</summary>
    [Fact]
    public void An_icon_breaks_when_its_effect_is_dispelled_and_is_gone_when_it_has_run_out()
    {
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
        var icons = Scene.ActorComponent.FindActor(Fighter.EntityId)!.HPBar!.BuffIcons!.buffIconContents;
        // The stun that is to be dispelled gets 60,000 so that it can't run out first and blur the
        // two cases. The other gets 1000 and is left alone.
        foreach (var isDispelled in new[] { false, true })
        {
            Fighter.StatusProcessor!.Add(new((StatusAddEffect)Make(new StatusAddEffectData
            {
                Category = LogicEffectCategory.CrowdControl,
                TargetStatus = HeroStatus.Stunned,
                Duration = isDispelled ? 60_000 : 1000,
                CommonVisualId = "Stun",
                Dispellable = true,
            }, "Stun")));
            Await(() => Array.Exists(icons, IsShown), 2);
            var icon = Array.Find(icons, IsShown)!;
            if (isDispelled)
                Fighter.Dispel(LogicEffectCategory.CrowdControl, 1, Fighter.StatusProcessor);
            var hasBroken = false;
            // The breaking piece is active only for part of the time, so every poll adds to
            // hasBroken with |= until the icon is gone. Comparing with isDispelled checks both
            // ways: it must break when dispelled and must not when it ran out.
            Await(() =>
            {
                hasBroken |= icon.iconPieceRemove[0].SceneObject.ActiveInHierarchy;
                return !IsShown(icon);
            }, 3);
            Assert.Equal(isDispelled, hasBroken);
        }

        static bool IsShown(BuffIconContent icon) => icon.SceneObject.ActiveInHierarchy && icon.iconSprite.SpriteName == "Buff_Stun";
    }

    /// <summary>Whether she aims at somebody or at a place, and also from afar.</summary>
    [Fact]
    public void Students_bring_music_to_their_great_skills()
    {
        Begin("Harbour_2", ["Ren", "Tomo", "Mirae", "Oriel", "Juno", "Pell"], level: 12, isAuto: true);
        var heard = new HashSet<string>();
        // Names count only while a mixer is alive. The wait also ends with the battle, so that too
        // few pieces fail with the list of those heard instead of a mere timeout.
        Await(() =>
        {
            if (Scenes.FindAll<EXSKillBGMController>().Any(static mixer => mixer.IsAlive))
                heard.UnionWith(Scenes.FindAll<EXSkillBGMPlay>().Select(static piece => piece.Name));
            return heard.Count >= 5 || Scene.Battle!.GameState == BattleLogicState.Finished;
        }, 300);
        Assert.True(heard.Count >= 5, string.Join(", ", heard));
    }

    /// <summary>Voices are downloaded, so she is given some.</summary>
    [Fact]
    public void A_student_thanks_a_friend_for_help_and_cheers_herself_up()
    {
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
        var she = Scene.ActorComponent.FindActor(Fighter.EntityId)!.AudioController!;
        // 4800 samples at 48,000 a second are a tenth of a second, short enough for both waits
        // below.
        var clip = SoundClip.FromSamples("line", 1, 48000, new short[4800]);
        VoicePlayInfo thanks = new() { SoundClip = clip, Volume = 1 }, cheer = new() { SoundClip = clip, Volume = 1 };
        // The tables are keyed by this hash, so the text must be the CommonVisualId of the effect
        // pushed below.
        var name = XXHashService.CalculateHash("Up_AttackPower");
        she.LogicEffectVoices![name] = [thanks];
        she.LogicEffectSelfVoices![name] = [cheer];
        // The same buff comes first from the second student and then from Fighter herself. Only
        // the origin differs, and it decides which of the two tables the line is taken from.
        foreach (var (from, line) in new[] { (Scene.Battle!.PlayerGroup.AliveCharacters[1], thanks), (Fighter, cheer) })
        {
            Scene.Battle!.Push(Make(new StatChangeEffectData
            {
                CommonVisualId = "Up_AttackPower",
                Category = LogicEffectCategory.Buff,
                StatType = StatType.AttackPower,
                BaseAmount = 1,
                EndCondition = EndCondition.Duration,
                EndConditionArgumentFirst = "100",
                RemoveCondition = EndCondition.None,
            }, "Cheer", from));
            Await(() => she.VoicePlayer!.SourceObjects.Exists(source => source.VoicePlayInfo == line), 2);
            // Silence first, so that the second line isn't held up by the first.
            Await(() => !she.VoicePlayer!.IsPlaying(), 2);
        }
    }

    [Fact]
    public void Each_weapon_is_heard_as_it_is()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        var heard = new HashSet<string>();
        // A shot is brief, so names are gathered on every poll over 500 logic frames. Sources
        // without a clip add an empty name, which does no harm because Superset only asks that
        // both shots are among those heard.
        Await(() =>
        {
            heard.UnionWith(Scenes.FindAll<SoundSource>().Where(static source => source.IsPlaying)
                .Select(static source => source.Clip?.Name ?? ""));
            return Scene.LogicFrame > 500;
        });
        Assert.Superset(new HashSet<string> { "audio/sfx_common/shot_hg", "audio/sfx_common/shot_ar" }, heard);
    }
}
