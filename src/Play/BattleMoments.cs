/*
 * Registers staged battles with Shots under their names, each with a team, a stage and a coroutine
 * that brings the battle to the moment to be shown. Opening one clears the shared isThere flag,
 * notes the hero, opens a sample battle and starts the coroutine. That coroutine polls the scene
 * frame by frame, plays cards or forces events, and sees to it that the flag is raised when the
 * moment has come; Shots reads the flag through a delegate. Flag and hero are static, so one
 * moment can be under way at a time. Scene and cards are there only once the battle runs, so the
 * routines wait for it first.
 */
using System.Collections;
using System.Numerics;
using Zorv.Accounts;
using Zorv.App;
using Zorv.Assets;
using Zorv.Battles;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// Moments of a battle that only a player brings about, played by themselves: a skill that is being aimed, and what follows.
/// </summary>
internal static class BattleMoments
{
    /// <summary>
    /// The time scale for stretches that nobody needs to see. Whoever sets it has to bring the
    /// scale back to 1 before the moment is shown at normal speed.
    /// </summary>
    private const float Haste = 12;

    /// <summary>
    /// Whether the moment has come. Open clears it; a routine raises it as its last step, or an
    /// event handler does so while the routine polls it.
    /// </summary>
    private static bool isThere;

    /// <summary>
    /// The moments are passed as lambdas because an iterator runs through only once, so each
    /// opening needs a new one. The loop at the end takes the GroundCommandVisual subclasses that
    /// declare Visualize themselves. It cuts "Visual" off the type's name, and what remains must
    /// equal the name of the command's type, since CoWaitForCommand searches the stage by it.
    /// </summary>
    public static void Register()
    {
        Add("Aiming", ["Oriel", "Ren", "Mirae", "Kaya"], "Oriel", static () => CoAim());
        Add("AimingAtOne", ["Ren", "Oriel", "Mirae", "Kaya"], "Ren", static () => CoAim());
        Add("AimingForFriends", ["Ren", "Oriel", "Mirae", "Juno"], "Juno", static () => CoAim());
        // Goes past Add because team and hero depend on Shots.Who, which is to be read on opening
        // and not on registering. Distinct keeps the chosen one from standing in the team twice:
        // Kaya gives Kaya, Ren, Mirae, Juno.
        Shots.Register("Skill", static () => Open([.. new[] { Shots.Who ?? "Ren", "Ren", "Mirae", "Kaya", "Juno" }.Distinct()],
            Shots.Who ?? "Ren", static () => CoUse(), "Harbour_2", isAuto: false), static () => isThere);
        Add("Storm", ["Wen", "Ren", "Mirae", "Kaya"], "Wen", static () => CoStorm());
        Add("Double", ["Nari", "Ren", "Mirae", "Kaya"], "Nari", static () => CoStorm());
        Add("Echo", ["Sori", "Ren", "Mirae", "Kaya"], "Sori", static () => CoEcho());
        // The hero is left empty where the moment plays no card from the hand; such a routine must
        // not use Card or CoWaitForCard.
        Add("Vehicle", ["Ren", "Kaya", "Tomo", "Mirae", "Rover"], "", static () => CoRide());
        Add("Flight", ["Ren", "Kaya", "Tomo", "Mirae", "Heli"], "", static () => CoRide());
        Add("Beam", ["Isolde", "Ren", "Mirae", "Kaya"], "Isolde", static () => CoBeam());
        Add("Supply", ["Ren", "Kaya", "Tomo", "Mirae", "Rover"], "", static () => CoRide(CoWaitFor<BattleItemVisual>()));
        Add("Missile", SampleBattle.RecommendedTeam, "", static () => CoWaitFor<NonTargetDestructibleProjectileVisual>(), "Park_Festival",
            isAuto: true);
        Add("Rescue", ["Ren", "Kaya", "Tomo", "Mirae"], "", static () => CoRescue());
        Add("Lifted", ["Ren", "Kaya", "Tomo", "Mirae"], "", static () => CoFall());
        Add("Recall", ["Ren", "Kaya", "Tomo", "Mirae", "Pell"], "", static () => CoRecall());
        Add("TwoCutIns", ["Ren", "Oriel", "Mirae"], "Ren", static () => CoUseTwo());
        Add("HelpersCutIn", ["Ren", "Mirae", "Pell"], "Pell", static () => CoCallHelper());
        Add("HitAfterCutIn", ["Ren", "Mirae", "Kaya"], "Ren", static () => CoHit());
        Add("SecondPhase", ["Ren", "Saffi", "Kaya", "Mirae"], "", static () => CoWaitForPhase(), "Harbour_Boss", isAuto: true);
        // All that a stage's script can show, each by its command.
        foreach (var command in typeof(GroundCommandVisual).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(GroundCommandVisual)) && type.GetMethod("Visualize")!.DeclaringType == type))
            Add(command.Name[..^"Visual".Length], SampleBattle.RecommendedTeam, "",
                () => CoWaitForCommand(command.Name[..^"Visual".Length]), "Park_Festival", isAuto: true);
    }

    private static void Add(string name, string[] team, string who, Func<IEnumerator> moment, string stage = "Street_1",
        bool isAuto = false) => Shots.Register(name, () => Open(team, who, moment, stage, isAuto), static () => isThere);

    private static void Open(string[] team, string who, Func<IEnumerator> moment, string stage, bool isAuto)
    {
        // Flag and hero have to be set before the routine starts: a flag left from the last moment
        // would report this one at once, and Card searches by the hero's name.
        isThere = false;
        hero = who;
        BattleView.Open(SampleBattle.Create(stage, 1, team)!, isAuto);
        TaskManager.Instance.StartRoutine(moment());
    }

    /// <summary>
    /// Whose card Card looks for: "Ren" finds the action "Ren_Ex".
    /// </summary>
    private static string hero = "";

    /// <summary>
    /// Null until the battle's task exists, so the routines check it before anything else.
    /// </summary>
    private static BattleSceneHandler? Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler;

    /// <summary>
    /// Needs a running battle and throws without one; read it only after waiting for InBattle.
    /// </summary>
    private static PlayerSkillCardManager Cards => Scene!.Battle!.PlayerGroup.PlayerSkillCardManager;

    /// <summary>Fights, quickly, until her card can be played.</summary>
    private static IEnumerator CoWaitForCard()
    {
        // This wait comes first because Card and Cards reach into the battle.
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle)
            yield return null;
        TimeScaleService.Set(Haste);
        // Asks for one point more than the card costs, so a card of 3 waits for 4. It also goes on
        // waiting while the card isn't in the hand, as Card is null then.
        while (Card is not { State: SkillCardState.CoolTimeComplete } card || Cards.CurCost < card.Cost + 1)
            yield return null;
        TimeScaleService.Set(1);
    }

    /// <summary>
    /// Searches the hand anew at each use, and is null while the hero's card isn't there. CoUse
    /// takes that as a sign that the card has been played.
    /// </summary>
    private static SkillCard? Card =>
        Cards.Hand.Select(static slot => slot.SkillCard).FirstOrDefault(static card => card?.ActionName == hero + "_Ex");

    /// <summary>A finger rests on the enemies.</summary>
    private static IEnumerator CoAim()
    {
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        Scene!.StartBulletTime(Card!, isPressed: true);
        // Thirty frames of one touch: the first begins it, the rest move it, and nothing ends it,
        // so the skill is still being aimed when the flag goes up. Target is worked out again each
        // frame, so the finger follows the enemies.
        for (var i = 0; i < 30; i++)
        {
            Input.Report(0, i == 0 ? TouchPhase.Began : TouchPhase.Moved, Target);
            yield return null;
        }
        isThere = true;
    }

    /// <summary>Something that stays on the ground.</summary>
    private static IEnumerator CoStorm()
    {
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        var target = Scene!.Battle!.EnemyGroup.AliveCharacters[0];
        // Card is looked up inside the lambda, so the hero's card must still be in the hand when
        // the lambda runs.
        Scene.LogicComponent.Enter(input =>
            input.UseCard(Card!, target.PositionVisual, target.PositionVisual, new(0, 0, 1), [target], false, false, false));
        // Lasts at least 90 frames, and longer while a timeline plays or time stands still.
        // Without the minimum it could end before the timeline has even begun.
        for (var i = 0; i < 90 || SkillTimelinePlayer.IsPlayingAny || Time.Scale == 0; i++)
            yield return null;
        for (var i = 0; i < 75; i++)
            yield return null;
        isThere = true;
    }

    /// <summary>Anybody's EX skill, on its usual target; `--after` tells what one sees of it.</summary>
    private static IEnumerator CoUse()
    {
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        // Kept now, since Card turns null once the card has left the hand.
        var mine = Card!.OwnerEntity;
        // Holds the card back until an enemy is less than 8 away.
        while (!Scene!.Battle!.EnemyGroup.AliveCharacters.Any(enemy => (enemy.Position2D - mine.Position2D).Magnitude < 8))
            yield return null;
        // The skill's own rule tells which side it is for; anything but Enemy is taken as the
        // player's team.
        var rule = ((TimelineSkillActionData)NewSkillDataRepository.Instance.FindSkill(hero + "_Ex", 1)!).EssentialCandidateRule;
        var group = rule.TargetSide == TargetSideId.Enemy
            ? Scene.Battle.EnemyGroup.AliveCharacters : Scene.Battle.PlayerGroup.AliveCharacters;
        // The nearest on that side, leaving out the hero herself, so a skill for friends goes to
        // somebody else.
        var target = group.Where(one => one != mine).MinBy(one => (one.Position2D - mine.Position2D).Magnitude)!;
        Scene.LogicComponent.Enter(input =>
            input.UseCard(Card!, target.PositionVisual, target.PositionVisual, new(0, 0, 1), [target], false, false, false));
        // Waits for a first sign that the skill has started: a timeline, stopped time or the card
        // gone from the hand. Without it the next loop could find nothing playing yet and end at
        // once.
        while (!SkillTimelinePlayer.IsPlayingAny && Time.Scale > 0 && Card != null)
            yield return null;
        while (SkillTimelinePlayer.IsPlayingAny || Time.Scale == 0)
            yield return null;
        isThere = true;
    }

    private static IEnumerator CoBeam()
    {
        // Plays the card through the shared routine, then waits until a beam has reached its
        // Keeping phase.
        yield return TaskManager.Instance.StartRoutine(CoHitOneNear());
        while (!Scene!.Battle!.Beams.Any(static beam => beam.CurrentPhase == BeamPhase.Keeping))
            yield return null;
        isThere = true;
    }

    /// <summary>What an enemy suffers is being kept.</summary>
    private static IEnumerator CoEcho()
    {
        yield return TaskManager.Instance.StartRoutine(CoHitOneNear());
        while (!Scene!.Battle!.EnemyGroup.AliveCharacters.Any(static enemy => enemy.HasLogicEffect("Sori_Ex_Echo")))
            yield return null;
        // The effect has only just been put on the enemy here; 60 more frames let it run on before
        // the flag goes up.
        for (var i = 0; i < 60; i++)
            yield return null;
        isThere = true;
    }

    /// <summary>Her scene, and what it leads to.</summary>
    private static IEnumerator CoHit()
    {
        // Has to be set before the card is played, so that the cut-in is shown whatever the
        // player's option was.
        ClientSaveDataRepository.Instance.Get<ClientOption>().SkillCutIn = SkillCutIn.Always;
        yield return TaskManager.Instance.StartRoutine(CoHitOneNear());
        isThere = true;
    }

    /// <summary>
    /// Plays the hero's card on an enemy that has hardly been hurt, and leaves raising the flag to
    /// the caller, as each has something else to wait for.
    /// </summary>
    private static IEnumerator CoHitOneNear()
    {
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        // One enemy must meet both conditions at once. No frame passes between this loop and the
        // search below, so First finds somebody.
        while (!Scene!.Battle!.EnemyGroup.AliveCharacters.Any(static enemy => enemy.HitPointRate.RawValue > 9000
            && (enemy.Position2D - Card!.OwnerEntity.Position2D).Magnitude < 8))
            yield return null;
        var target = Scene!.Battle!.EnemyGroup.AliveCharacters.First(static enemy => enemy.HitPointRate.RawValue > 9000);
        Scene.LogicComponent.Enter(input =>
            input.UseCard(Card!, target.PositionVisual, target.PositionVisual, new(0, 0, 1), [target], false, false, false));
    }

    /// <summary>The team's vehicle drives ahead, with a student on its back.</summary>
    private static IEnumerator CoRide(IEnumerator? then = null)
    {
        // The order of the conditions matters: Cards may be read only when the scene is known to
        // be in battle.
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle
            || Cards.TSSSlot.SkillCard is not { State: SkillCardState.CoolTimeComplete })
            yield return null;
        // This card is played without a place or a target.
        Scene.LogicComponent.Enter(static input =>
            input.UseCard(Cards.TSSSlot.SkillCard, default, default, default, null, false, false, false));
        // Waits for a vehicle that has a target and somebody on its seat, both on the same actor.
        while (!Scene.ActorComponent.Actors.Any(static actor =>
            actor is TSSVisual { Character.HasTarget: true, CharacterSeat.ChildCount: > 0 }))
            yield return null;
        for (var i = 0; i < 60; i++)
            yield return null;
        // An iterator does nothing until it is started, so what was passed in begins only here,
        // after the ride.
        if (then != null)
            yield return TaskManager.Instance.StartRoutine(then);
        isThere = true;
    }

    /// <summary>Something is on its way or on the ground.</summary>
    private static IEnumerator CoWaitFor<T>() where T : Component
    {
        // Started without waiting for it, because it never ends; it runs alongside and taps
        // stories away that would hold up the battle.
        TaskManager.Instance.StartRoutine(CoReadStories());
        yield return TaskManager.Instance.StartRoutine(CoHurryUntil(static () => Scenes.FindAll<T>().Count > 0));
        // Comes before the flag, so that the moment is seen at normal speed.
        yield return TaskManager.Instance.StartRoutine(CoSlowDown());
        isThere = true;
    }

    /// <summary>Everybody lies down, and is fetched.</summary>
    private static IEnumerator CoRescue()
    {
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle)
            yield return null;
        // Giving up brings the whole team down without waiting for a defeat; the flag then waits
        // for the first rope that is attached.
        Scene.LogicComponent.Enter(static input => input.GiveUp());
        while (!Scene.ActorComponent.Actors.Any(static actor => actor.RopeVisual is { IsAttatched: true }))
            yield return null;
        isThere = true;
    }

    /// <summary>One falls in the middle of the fight, and the others go on.</summary>
    private static IEnumerator CoFall()
    {
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle || Scene.LogicFrame < 270)
            yield return null;
        var fallen = Scene.Battle!.PlayerGroup.AliveCharacters[0];
        // Damage as high as the hit points that are left.
        fallen.ApplyDamage(fallen.HitPoint, null, Tables.FontType.Damage);
        isThere = true;
    }

    /// <summary>One falls, and the team's helper calls her back.</summary>
    private static IEnumerator CoRecall()
    {
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle || Scene.LogicFrame < 30)
            yield return null;
        var fallen = Scene.Battle!.PlayerGroup.AliveCharacters[0];
        // Takes the hit points away and sets the Dead status by hand, where CoFall goes through
        // ApplyDamage.
        fallen.AddHitPoint(-fallen.HitPoint);
        fallen.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, fallen, false));
        // Listens before time is sped up, so that the revival can't be missed. The handler raises
        // the flag, and the loop below only watches for it.
        fallen.Revived += static (_, _) => isThere = true;
        // A third of the usual haste, a scale of 4.
        TimeScaleService.Set(Haste / 3);
        while (!isThere)
            yield return null;
        TimeScaleService.Set(1);
    }

    /// <summary>Two of the hand's cards at once.</summary>
    private static IEnumerator CoUseTwo()
    {
        // This makes sure of the hero's card only; the next loop saves up to 9, as two cards are
        // played in one go.
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        // Meanwhile the first enemies may have fallen, before the next ones come.
        while (Cards.CurCost < 9 || Scene!.Battle!.EnemyGroup.AliveCharacters.Count == 0)
            yield return null;
        ClientSaveDataRepository.Instance.Get<ClientOption>().SkillCutIn = SkillCutIn.Always;
        var target = Scene!.Battle!.EnemyGroup.AliveCharacters[0];
        // ToArray settles the choice before the first card is played, because playing changes the
        // hand that the query reads. Each lambda keeps its own card, since Card would find the
        // hero's alone.
        foreach (var card in Cards.Hand.Select(static slot => slot.SkillCard)
            .Where(static card => card is { ActionName: "Ren_Ex" or "Oriel_Ex" }).ToArray())
            Scene.LogicComponent.Enter(input =>
                input.UseCard(card!, target.PositionVisual, target.PositionVisual, new(0, 0, 1), [target], false, false, false));
        isThere = true;
    }

    /// <summary>The helper stands nowhere on the field, and fills the screen all the same.</summary>
    private static IEnumerator CoCallHelper()
    {
        yield return TaskManager.Instance.StartRoutine(CoWaitForCard());
        // Set before the card is played, as the flag goes up right after it and the cut-in is what
        // is to be seen.
        ClientSaveDataRepository.Instance.Get<ClientOption>().SkillCutIn = SkillCutIn.Always;
        var target = Scene!.Battle!.EnemyGroup.AliveCharacters[0];
        Scene.LogicComponent.Enter(input =>
            input.UseCard(Card!, target.PositionVisual, target.PositionVisual, new(0, 0, 1), [target], false, false, false));
        isThere = true;
    }

    /// <summary>The boss has lost half of his strength.</summary>
    private static IEnumerator CoWaitForPhase()
    {
        while (Scene == null || Scene.BattleState != BattleSceneState.InBattle)
            yield return null;
        // Listens as soon as the fight is on. Time isn't sped up, so the change of phase is seen
        // at normal speed without slowing down first.
        Scene.Battle!.CharacterPhaseChanged += static (_, _) => isThere = true;
        while (!isThere)
            yield return null;
    }

    /// <summary>Fights, quickly, until the stage's script has told it.</summary>
    private static IEnumerator CoWaitForCommand(string name)
    {
        // Waits for the battle only and not for InBattle, since some commands run before the
        // fighting starts.
        while (Scene?.Battle is null)
            yield return null;
        var isLesson = name == nameof(GroundCommandTutorial);
        // Forgets the finished tutorials, so that none of them counts as done when the lesson's
        // command comes.
        if (isLesson)
            ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.Clear();
        // The first may be over before anybody listens: the camera's own comes with the battle.
        var commands = Scene.Battle.Ground.Stage.AllCommands().Where(command => command.GetType().Name == name).ToList();
        // Goes on only when each of these commands has a delegate, so that the handler below is
        // added to one that is already in place.
        while (commands.Exists(static command => command.VisualizeDelegate is null))
            yield return null;
        foreach (var command in commands)
            command.VisualizeDelegate += static _ => isThere = true;
        // Where the story itself is the moment, nobody may tap it away.
        if (name != nameof(GroundCommandPlayScenario))
            TaskManager.Instance.StartRoutine(CoReadStories());
        yield return TaskManager.Instance.StartRoutine(CoHurryUntil(static () => isThere));
        // What is read stands still until somebody has read it.
        if (!isLesson)
            yield return TaskManager.Instance.StartRoutine(CoSlowDown());
    }

    /// <summary>
    /// Checks every frame, so the haste comes back whenever something has set a lower scale. A
    /// scale of 0 is left alone, because raising it would break a pause. It doesn't slow down again
    /// afterwards; that is up to the caller.
    /// </summary>
    private static IEnumerator CoHurryUntil(Func<bool> isReached)
    {
        while (!isReached())
        {
            if (Scene?.BattleState == BattleSceneState.InBattle && Time.Scale is > 0 and < Haste)
                TimeScaleService.Set(Haste);
            yield return null;
        }
    }

    /// <summary>Whatever stands still now goes on by itself.</summary>
    private static IEnumerator CoSlowDown()
    {
        // Setting the scale during a pause would end the pause, so this waits until time runs
        // again.
        while (Time.Scale == 0)
            yield return null;
        TimeScaleService.Set(1);
    }

    /// <summary>
    /// Runs without end, so it must be started and never waited for. It taps only when a story
    /// stands still.
    /// </summary>
    private static IEnumerator CoReadStories()
    {
        while (true)
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            yield return null;
        }
    }

    /// <summary>
    /// The screen position of the living enemy nearest to the field's origin, not to the team: one
    /// at (3, 4) measures 25. At least one enemy must be alive.
    /// </summary>
    private static Vector2 Target
    {
        get
        {
            var enemies = Scene!.Battle!.EnemyGroup.AliveCharacters.ToArray();
            var place = Camera.Main!.WorldToScreen(enemies.MinBy(static enemy => enemy.Position2D.SqrMagnitude)!.PositionVisual);
            return new(place.X, place.Y);
        }
    }
}
