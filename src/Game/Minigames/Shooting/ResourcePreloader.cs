/*
 * Gathers the addresses of effects a run may need, loads them and releases them again in Unload.
 * Preload goes in stages, because the particle addresses stand inside the skills: it waits for the
 * skills of the player and the enemies first, then for the particles and logic effects. The pool
 * must be initialised before, or the caches asked for here are not made.
 */
using System.Collections;

namespace Zorv.MinigameShooting;

/// <summary>Loads every effect that a run can show before it begins.</summary>
public sealed class ResourcePreloader(MGSManager manager)
{
    private static readonly string[] always = ["Effect/FX_MGS_Burnning_Variant", "Effect/FX_MGS_Chill_Variant"];

    private readonly HashSet<string> particles = [], logicEffects = [];

    /// <summary>What doesn't load counts as loaded.</summary>
    public IEnumerator Preload()
    {
        foreach (var path in always.Append(ConstData.MiniGameShootingData.SpawnEffectPath ?? ""))
            AddParticle(path);
        var data = MiniGameShootingData.Load();
        var skills = new List<Answer<SkillData?>>();
        // A character that stands at many spawn points, or is also the player's, is looked up
        // once. Ids without a row are passed over.
        foreach (var id in manager.Sections.Values.SelectMany(static section => section.EnemySpawnPoints.Values).SelectMany(static wave => wave)
            .Select(static point => point.CharacterID).Append(manager.Setting.PlayerSetting.CharacterId).Distinct())
        {
            if (!data.TryGetCharacterExcel(id, out var row))
                continue;
            foreach (var address in Enumerable.Range(0, row.PublicSkillDataLength).Select(row.PublicSkillData).Append(row.NormalAttackSkillData))
                if (!string.IsNullOrEmpty(address))
                    skills.Add(Load<SkillData>(address));
        }
        // The requests for all skills are made before the first is awaited. One that brings no
        // skill adds no particles and doesn't hold up the rest.
        foreach (var skill in skills)
        {
            yield return skill;
            if (skill.Value != null)
                AddParticles(skill.Value);
        }
        logicEffects.UnionWith(data.GetGeasExcelEnumerable().Select(static row => row.GeasData ?? "").Append(manager.Setting.SectionAddLogicEffect));
        // Built only now that each skill has added its particles; ToList makes the requests for
        // both kinds before any of them is awaited.
        var pictures = particles.Where(static path => path != "").Select(Load<ParticleEffect>).ToList();
        var effects = logicEffects.Where(static path => path != "").Select(Load<LogicEffect>).ToList();
        foreach (var picture in pictures)
            yield return picture;
        foreach (var effect in effects)
            yield return effect;
    }

    private static Answer<T?> Load<T>(string address) where T : class => new(done => ResourceService.LoadAsync(address, done));

    private void AddParticle(string path)
    {
        // Skills often share an effect; Add is false for a known path, so the pool gets one cache
        // of size 1 for each address.
        if (path != "" && particles.Add(path))
            manager.ProjectilePool.CreateCache(path, 1);
    }

    private void AddParticles(SkillData skill)
    {
        AddParticle(skill.Prefab);
        AddParticle(skill.ExtinctionPrefab);
        AddParticle(skill.HitPrefab);
        if (skill is not ProjectileSkillData shots)
            return;
        AddParticle(shots.ReflectEffectPrefab);
        AddParticle(shots.ReflectProjectilePrefab);
        AddParticle(shots.PierceProjectilePrefab);
        AddParticle(shots.MixProjectilePrefab);
    }

    public void Unload()
    {
        foreach (var path in particles.Concat(logicEffects))
            ResourceService.ClearAddressLoadedHandle(path);
        // The sets must be emptied, or the next Preload would take the paths for known and create
        // no caches for them.
        particles.Clear();
        logicEffects.Clear();
    }
}
