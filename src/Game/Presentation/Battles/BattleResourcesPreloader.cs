/*
 * Works out from the battle's setting which assets may be shown, and asks for each path once.
 * Teams and ground put skills into a queue; reading a skill can name summoned characters, whose
 * own skills join the same queue until it is empty. What LoadAsync and LoadUI ask for is waited
 * for, while what Enqueue takes is loaded by LoadRest, one per step, without holding up the start.
 * Steps are caught singly by Try, and Run calls onComplete in a finally. In the reduced mode, much
 * of this is left out.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// Loads what a battle can show before it begins: models, covers and cards are waited for; effects and the like come one by one while it
/// runs.
/// </summary>
public sealed class BattleResourcesPreloader
{
    /// <summary>
    /// Holds both SkillToLoad values and entity data. The former compare by value, so the same
    /// group at another level or star grade counts as a new skill.
    /// </summary>
    private readonly HashSet<object> alreadyLoadedSkillEntityList = [];
    /// <summary>
    /// Shared by LoadAsync and Enqueue, so whichever names a path first decides whether it is
    /// waited for.
    /// </summary>
    private readonly HashSet<string> alreadies = [];
    private readonly Queue<(string Path, Action<string> Load)> loadDatas = [];
    private readonly Queue<SkillToLoad> skills = [];
    private readonly List<Answer> loads = [];
    private readonly BattleSetting setting;

    /// <summary>
    /// Only what the player's own can't do without: where memory is short, and in the prologue, which a new player shall not wait for.
    /// </summary>
    private readonly bool isReduced = GameMain.IsLowMemoryDevice
        || TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialPrologueBattleStateCheck() == true;

    private BattleResourcesPreloader(BattleSetting setting) => this.setting = setting;

    private readonly record struct SkillToLoad(string Group, int Level, int WeaponStarGrade, int GearTier, bool NeedLoadSkillGuide);

    /// <summary>Loads asked for and not answered yet.</summary>
    public int LoadCount => loads.Count(static load => !load.IsDone);

    /// <summary>`onComplete` comes however it ends: what can't be loaded isn't shown.</summary>
    public static void Preload(BattleSetting battleSetting, Action? onComplete) =>
        Runner.StartRoutine(new BattleResourcesPreloader(battleSetting).Run(onComplete));

    private static Behaviour Runner => GameMain.IsAlive ? GameMain.Instance : TaskManager.Instance;

    private IEnumerator Run(Action? onComplete)
    {
        try
        {
            // Stands outside Try: if it throws, the rest is skipped and the finally still calls
            // onComplete.
            LoadScreens();
            Try(LoadShared);
            Try(LoadTeams);
            yield return null;
            Try(LoadGround);
            // LoadSkill may add to this queue while it is drained, so the loop ends when no new
            // skill turns up. Teams and ground must both have been read by now.
            while (skills.TryDequeue(out var skill))
                Try(() => LoadSkill(skill));
            // Queued after the skills, so the effects that this battle's own skills name are
            // loaded first.
            if (!isReduced)
                Try(LoadCommonEffects);
            // Runs beside this routine; onComplete doesn't wait for it.
            Runner.StartRoutine(LoadRest());
            // Nothing may be added to `loads` from here on, since changing a list during its
            // foreach throws. LoadRest keeps to this by using loadDatas alone.
            foreach (var load in loads)
                yield return load;
        }
        finally
        {
            onComplete?.Invoke();
        }
    }

    /// <summary>A row that is missing costs only what it would have named.</summary>
    private static void Try(Action load)
    {
        // C# allows no `yield return` in a try that has a catch, so failures are caught here, step
        // by step, and not in Run.
        try
        {
            load();
        }
        catch (Exception error)
        {
            Log.Error("Part of a battle can't be loaded ahead", error);
        }
    }

    // Asking.

    private void LoadAsync<T>(string? path) where T : class
    {
        // Add both tests and marks the path. A blank path is dropped, so callers may pass null for
        // what a row doesn't name.
        if (string.IsNullOrWhiteSpace(path) || !alreadies.Add(path))
            return;
        ResourceService.RegisteBattleIgnoreReleaseAssets(path);
        // The callback ignores what was loaded, so an empty answer ends the wait as well.
        loads.Add(new Answer(done => ResourceService.LoadForPreload<T>(path, _ => done())));
    }

    /// <summary>Later, without a wait for it.</summary>
    private void Enqueue<T>(string folder, string? name) where T : class
    {
        // The name is tested without its folder, so a missing name can't turn into a path that is
        // just the folder. The key is the joined path, in the form that LoadAsync uses.
        if (!string.IsNullOrWhiteSpace(name) && alreadies.Add(folder + name))
            loadDatas.Enqueue((folder + name, static path => ResourceService.LoadAsync<T>(path, null)));
    }

    private IEnumerator LoadRest()
    {
        Log.Message($"LoadDatas : {loadDatas.Count}");
        while (loadDatas.TryDequeue(out var next))
        {
            // One path is asked for per step of the routine, which spreads the work out.
            next.Load(next.Path);
            yield return null;
        }
        Log.Message("LoadDatas Complete : 0");
    }

    /// <summary>Fighters take their bars and numbers from screens that open long after them.</summary>
    private void LoadScreens()
    {
        LoadUI<UIBattle>();
        LoadUI<UIHPBar>();
        LoadUI<UIDamageFloater>();
        LoadUI<UIExSkillPlayer>();
        LoadUI<UIOperator>();
    }

    private void LoadUI<T>() where T : UIBase
    {
        loads.Add(new Answer(done => UIManager.Instance.GetAsync<T>(_ => done())));
    }

    // What a battle always needs.

    private void LoadShared()
    {
        LoadAsync<SceneObject>("SkillRange/SkillRange_Indicator");
        LoadAsync<SceneObject>("UI/CanUseSkillAreaVisual Variant");
        foreach (var part in new[] { "Intro", "Loop", "Outro" })
            LoadAsync<SceneObject>("Effect/Common/FX_Common_Retreat_" + part);
        // This lookup comes last, so if the table or row throws, what is asked for above has
        // already been asked for.
        LoadAsync<SceneObject>(DataManager.Need<CharacterData>()
            .GetCombatSkinData("DyingRope", 1) is { IsEmpty: false } rope ? rope.ResourcePath : null);
    }

    private void LoadCommonEffects()
    {
        Enqueue<ParticleEffect>("Effect/", EffectPlayer.CriticalHit);
        foreach (var row in DataManager.Need<SkillData>().GetLogicEffectCommonVisualExcels())
            foreach (var path in new[] { row.ParticleEnterPath, row.ParticleLoopPath, row.ParticleEndPath, row.ParticleApplyPath })
                Enqueue<ParticleEffect>("", path);
    }

    // Teams.

    private void LoadTeams()
    {
        // The reduced mode takes the left team alone and, further down, leaves out its vehicle and
        // ground passives.
        foreach (var team in isReduced ? [setting.LeftTeam] : new[] { setting.LeftTeam, setting.RightTeam })
        {
            if (team is null)
                continue;
            foreach (var hero in team.Starters.Concat(team.Supporters))
                LoadHero(hero, "Character/");
            if (isReduced)
                continue;
            if (team.TacticalSupportSystemSetting is HeroSetting vehicle)
                LoadHero(vehicle, "Arms/");
            // Ground passives belong to no hero, so star grade and gear tier are 0 and no range
            // guide is loaded.
            foreach (var passive in team.GroundPassives ?? [])
                skills.Enqueue(new(passive.SkillGroupId ?? "", passive.SkillLevel, 0, 0, false));
        }
    }

    private void LoadHero(HeroSetting hero, string folder) =>
        LoadCharacter(hero.HeroId, hero.GetSkillLevel, hero.WeaponSetting.StarGrade, hero.GearSetting.Tier, folder);

    /// <summary>
    /// `levelOf` gives the level for a slot: a hero's own levels, the calling skill's level for a
    /// summoned character, and 1 for an enemy on the ground.
    /// </summary>
    private void LoadCharacter(long heroId, Func<SkillSlot, int> levelOf, int weaponStarGrade, int gearTier, string folder)
    {
        var characters = DataManager.Need<CharacterData>();
        var row = characters.GetCharacterData(heroId);
        // The row overrules the caller's folder, so a vehicle that a skill calls by name is still
        // looked for under "Arms/".
        if (row.TacticEntityType == TacticEntityType.Vehicle)
            folder = "Arms/";
        LoadAsync<SceneObject>(folder + row.ModelPrefabName);
        if (!isReduced)
            LoadCompany(row);
        foreach (var list in characters.GetCharacterSkillListDatas(heroId, weaponStarGrade, gearTier))
        {
            // In the reduced mode these are the character's only skills to be loaded. They are
            // also the ones that get a range guide.
            Add(SkillSlot.ExSkill01, list.ExSkillGroupIdLength, list.ExSkillGroupId, true);
            if (isReduced)
                continue;
            Add(SkillSlot.NormalAttack01, list.NormalSkillGroupIdLength, list.NormalSkillGroupId, false);
            Add(SkillSlot.LeaderSkill01, list.LeaderSkillGroupIdLength, list.LeaderSkillGroupId, false);
            Add(SkillSlot.PublicSkill01, list.PublicSkillGroupIdLength, list.PublicSkillGroupId, false);
            Add(SkillSlot.Passive01, list.PassiveSkillGroupIdLength, list.PassiveSkillGroupId, false);
            Add(SkillSlot.ExtraPassive01, list.ExtraPassiveSkillGroupIdLength, list.ExtraPassiveSkillGroupId, false);
        }

        void Add(SkillSlot first, int count, Func<int, string> group, bool needsGuide)
        {
            // The slot is counted up from the first of its kind, so the third Ex skill asks for
            // the level of ExSkill01 + 2. This needs the slots of a kind to be consecutive in the
            // enum. Empty names and "EmptySkill" are passed over, but still use up their slot.
            for (var i = 0; i < count; i++)
                if (group(i) is { Length: > 0 } name and not "EmptySkill")
                    skills.Enqueue(new(name, levelOf(first + i), weaponStarGrade, gearTier, needsGuide));
        }
    }

    /// <summary>Voice, cards, portrait, and what a vehicle leaves behind.</summary>
    private void LoadCompany(CharacterExcel row)
    {
        if (row.TacticEntityType == TacticEntityType.Student)
            foreach (var line in new[] { VoiceEvent.BattleStartTimeline, VoiceEvent.BattleVictoryTimeline })
                AudioService.CreateCommonVoicePlayInfo(line, row.ModelPrefabName, null);
        for (var i = 0; i < row.TextureSkillCardLength; i++)
            LoadAsync<Texture>(row.TextureSkillCard(i));
        LoadAsync<Texture>(row.TextureSkillCardForFormConversion);
        Enqueue<SceneObject>("", row.SpineResourceName);
        if (row.TacticEntityType == TacticEntityType.Vehicle
            && DataManager.Need<CharacterData>().GetTacticSupportSystem(row.Id) is { IsEmpty: false } support)
        {
            // An empty name must become null here, because the bare folder would pass LoadAsync's
            // test for blank paths.
            LoadAsync<SceneObject>(string.IsNullOrEmpty(support.ObstacleUniqueName) ? null : "Obstacle/New/" + support.ObstacleUniqueName);
            Enqueue<ParticleEffect>("Effect/", support.GetOnStartEffectPath);
            Enqueue<ParticleEffect>("Effect/", support.GetOnEndEffectPath);
        }
    }

    // Skills, and the characters that they call.

    private void LoadSkill(SkillToLoad skill)
    {
        // The skill is marked before it is looked up, so one without data isn't searched for
        // again, and characters who summon each other don't keep the queue going for ever.
        if (!alreadyLoadedSkillEntityList.Add(skill)
            || NewSkillDataRepository.Instance.FindSkill(skill.Group, skill.Level) is not SkillLogicData data)
            return;
        // Three kinds of skill carry entities. Another kind, or a timeline that is null, gives an
        // empty list.
        foreach (var entity in data switch
        {
            TimelineSkillActionData timeline => timeline.EntityTimeline?.Select(static item => item.Entity),
            NormalAttackSkillActionData attack => attack.ShotFrames?.Select(static item => item.Entity),
            PassiveSkillData passive => passive.EntityTimeline?.Select(static item => item.Entity),
            _ => null,
        } ?? [])
            LoadSkillEntityDataVisual(entity, skill);
        // A skill without visuals ends here, after its entities have been dealt with.
        if (EffectPlayer.FindVisual(data.SkillId) is not SkillVisualData looks)
            return;
        // A skill that needs a guide but names none gets the default one.
        if (skill.NeedLoadSkillGuide)
            Enqueue<SceneObject>("SkillRange/",
                string.IsNullOrEmpty(looks.GuidePrefabPath) ? "DefaultTargetSkillRange" : looks.GuidePrefabPath);
        foreach (var item in looks.BattleItems ?? [])
            Enqueue<SceneObject>("BattleItem/", item.Effect?.PrefabPath);
        foreach (var action in looks.ActionEffects ?? [])
            Enqueue(action.StartEffect);
        foreach (var entity in looks.EntityEffects ?? [])
        {
            Enqueue<SceneObject>("Projectile/", entity.SkillEntity?.PrefabPath);
            Enqueue(entity.FireEffect, entity.CreationEffect, entity.LoopEffectAfterCreation, entity.EndEffectAfterLoop,
                entity.SplashEffect, entity.HitFleshEffect, entity.HitMetalEffect, entity.HitStoneEffect, entity.HitWoodEffect,
                entity.MissEffect);
        }
        foreach (var effect in looks.LogicEffectVisuals ?? [])
        {
            Enqueue(effect.StartEffect, effect.LoopEffect, effect.EndEffect, effect.RemovedEffect, effect.ApplyEffect);
            // A null list becomes an empty array, which queues nothing.
            Enqueue([.. effect.StackCountEffectList?.Select(static stack => stack.StackEffect) ?? []]);
        }
    }

    private void Enqueue(params VisualEffectData?[] effects)
    {
        foreach (var effect in effects)
            Enqueue<ParticleEffect>("Effect/", effect?.PrefabPath);
    }

    /// <summary>
    /// Goes down through spawners, projectiles and summon groups to the characters and covers they
    /// bring. `skill` is carried along because a summoned character takes its level, star grade and
    /// gear tier from it. A type without a case loads nothing.
    /// </summary>
    private void LoadSkillEntityDataVisual(object? entityData, SkillToLoad skill)
    {
        // Marking the data before going deeper ends the recursion where entities refer back to one
        // another.
        if (entityData is null || !alreadyLoadedSkillEntityList.Add(entityData))
            return;
        switch (entityData)
        {
            case SkillEntitySpawnerData spawner:
                foreach (var item in spawner.EntityTimeline ?? [])
                    LoadSkillEntityDataVisual(item.Entity, skill);
                break;
            case LevelNontargetDestructibleProjectileEntityData projectile:
                LoadSkillEntityDataVisual(projectile.CharacterEntityForStat, skill);
                break;
            case SummonGroupSpawnerData summons:
                foreach (var entity in (summons.SummonGroups ?? []).SelectMany(static group => group.SummonEntities ?? []))
                    LoadSkillEntityDataVisual(entity, skill);
                break;
            case LevelCharacterEntityData { UniqueName: var name }:
                LoadByName(name, skill);
                break;
            case LevelSupporterEntityData { UniqueName: var name }:
                LoadByName(name, skill);
                break;
            case LevelObstacleEntityData { UniqueName: var cover }:
                LoadAsync<SceneObject>("Obstacle/New/" + cover);
                break;
        }
    }

    /// <summary>
    /// Each slot of the summoned character gets the calling skill's level: called by a skill of
    /// level 5, all its skills are loaded at 5.
    /// </summary>
    private void LoadByName(string name, SkillToLoad skill) =>
        LoadCharacter(DataManager.Need<CharacterData>().GetCharacterData(name).Id, _ => skill.Level, skill.WeaponStarGrade, skill.GearTier,
            "Character/");

    // The ground.

    private void LoadGround()
    {
        var text = TableService.Load("RawData/Ground/Stage/" + setting.GroundStageName, ".json");
        // The entries are read as plain objects because their type differs by kind: names are
        // strings, while skills to use are commands. An entry that fits no case is passed over.
        foreach (var (kind, entries) in GroundFactory.MakePreloadTable(GroundFactory.ParseStage(text)))
            foreach (var entry in (System.Collections.IEnumerable)entries)
                switch (kind, entry)
                {
                    // In the reduced mode an enemy costs its model alone, without skills, cards or
                    // effects.
                    case ("Tactic", string { Length: > 0 } enemy) when isReduced:
                        LoadAsync<SceneObject>("Character/" + DataManager.Need<CharacterData>().GetCharacterData(enemy).ModelPrefabName);
                        break;
                    case ("Tactic", string { Length: > 0 } enemy):
                        // Enemies are loaded at skill level 1, with star grade and gear tier 0.
                        LoadCharacter(DataManager.Need<CharacterData>().GetCharacterData(enemy).Id, static _ => 1, 0, 0, "Character/");
                        break;
                    case ("Obstacle", string { Length: > 0 } cover) when !isReduced:
                        LoadAsync<SceneObject>("Obstacle/New/" + cover);
                        break;
                    case ("UseSkill", GroundCommandUseSkill skill) when !isReduced:
                        // This goes into the queue that Run drains after LoadGround, so the order
                        // of those two steps matters.
                        skills.Enqueue(new(skill.SkillGroupId ?? "", (int)skill.SkillLevel, 0, 0, false));
                        break;
                    // The address is already a whole path and gets no folder.
                    case ("Timeline" or "UI", string { Length: > 0 } address) when !isReduced:
                        LoadAsync<SceneObject>(address);
                        break;
                }
    }
}
