/*
 * Keeps one TemplatePool for each template and sends every spawn, despawn and release to the right
 * one. PoolOf makes a pool the first time its template is asked for, so callers need no setup.
 * Despawn gets only the object and therefore searches the pools for its owner. Releases go by life
 * cycle, apart from CleanupAllPool, which empties everything.
 */
using System.Numerics;

namespace Zorv.Network;

[Authored]
public sealed class PoolableTemplateSettings
{
    public SceneObject? Template;
    public int numberToSpawn;
}

/// <summary>Scene objects that come and go often are kept for the next request instead of being destroyed: one pool a template.</summary>
public sealed class TemplatePoolingSingletonComponent : MonoSingleton<TemplatePoolingSingletonComponent>
{
    private readonly Dictionary<SceneObject, TemplatePool> templateToPoolMap = [];
    private readonly Dictionary<string, SceneObject> pathToTemplateMap = [];

    public List<PoolableTemplateSettings> _templatesToPreSpawn = [];

    public Transform ObjectPoolRoot => Transform;

    protected override void OnStart()
    {
        // Entries without a template are skipped, and a template listed twice still gets one pool,
        // because PoolOf returns the existing one.
        foreach (var setting in _templatesToPreSpawn)
            if (setting.Template != null)
                CreateTemplatePool(setting.Template);
    }

    public void CreateTemplatePool(SceneObject template) => PoolOf(template);

    private TemplatePool PoolOf(SceneObject template)
    {
        if (!templateToPoolMap.TryGetValue(template, out var pool))
            templateToPoolMap[template] = pool = new TemplatePool(template);
        return pool;
    }

    /// <summary>
    /// Ignores the template's own placement: the copy starts at the origin, unrotated and at scale
    /// one. SpawnWithTemplateSetting is the variant that keeps it.
    /// </summary>
    public SceneObject? Spawn(SceneObject? template, SceneObjectLifecycle lifeCycle) =>
        template == null ? null : PoolOf(template).SpawnAndActivate(lifeCycle, Vector3.Zero, Quaternion.Identity, Vector3.One);

    public SceneObject? Spawn(string path, SceneObjectLifecycle lifeCycle) => Spawn(pathToTemplateMap.GetValueOrDefault(path), lifeCycle);

    /// <summary>Where the template stands.</summary>
    public SceneObject? SpawnWithTemplateSetting(SceneObject? template, SceneObjectLifecycle lifeCycle) => template == null ? null
        : PoolOf(template).SpawnAndActivate(lifeCycle, template.Transform.Position, template.Transform.Rotation,
            template.Transform.LocalScale);

    public SceneObject? SpawnWithTemplateSetting(string path, SceneObjectLifecycle lifeCycle) =>
        SpawnWithTemplateSetting(pathToTemplateMap.GetValueOrDefault(path), lifeCycle);

    public SceneObject? Prespawn(SceneObject? template, SceneObjectLifecycle lifeCycle) =>
        template == null ? null : PoolOf(template).Prespawn(lifeCycle, Vector3.Zero, Quaternion.Identity, Vector3.One);

    public SceneObject? Prespawn(string path, SceneObjectLifecycle lifeCycle) =>
        Prespawn(pathToTemplateMap.GetValueOrDefault(path), lifeCycle);

    /// <summary>
    /// True only when a copy in use was put to rest. Null gives false silently, and an object that
    /// no pool knows gives false with a warning.
    /// </summary>
    public bool Despawn(SceneObject? obj)
    {
        if (obj == null)
            return false;
        // Contains also finds resting copies, so a second despawn of the same object reaches its
        // pool and gets false there, without the warning.
        if (templateToPoolMap.Values.FirstOrDefault(pool => pool.Contains(obj)) is TemplatePool pool)
            return pool.Despawn(obj);
        Log.Warning($"Object {obj.Name} not managed by pool system!");
        return false;
    }

    public bool ContainsSceneObject(SceneObject? obj) => templateToPoolMap.Values.Any(pool => pool.Contains(obj));

    /// <summary>Templates without copies are forgotten.</summary>
    public bool ReleaseAll(SceneObjectLifecycle lifeCycle)
    {
        if (!ReleaseSceneObject(lifeCycle))
            return false;
        // A pool with two Game copies and three Scene copies still counts two after a Scene
        // release, so its template stays. The keys are collected in a list first, so that nothing
        // is removed from a dictionary while it is being walked.
        foreach (var template in templateToPoolMap.Where(static pair => pair.Value.Count == 0).Select(static pair => pair.Key).ToList())
        {
            templateToPoolMap.Remove(template);
            foreach (var path in pathToTemplateMap.Where(pair => pair.Value == template).Select(static pair => pair.Key).ToList())
                pathToTemplateMap.Remove(path);
        }
        return true;
    }

    /// <summary>
    /// Destroys copies in use as well as resting ones, but keeps the emptied pools. None is refused
    /// with false.
    /// </summary>
    public bool ReleaseSceneObject(SceneObjectLifecycle lifeCycle)
    {
        if (lifeCycle == SceneObjectLifecycle.None)
            return false;
        foreach (var pool in templateToPoolMap.Values)
            pool.ReleaseAll(lifeCycle);
        return true;
    }

    public void ReleaseInactiveSceneObject(SceneObjectLifecycle lifeCycle)
    {
        foreach (var pool in templateToPoolMap.Values)
            pool.ReleaseInactive(lifeCycle);
    }

    /// <summary>
    /// Copies still in use are destroyed too, so holders must not touch them afterwards.
    /// </summary>
    public void CleanupAllPool()
    {
        foreach (var pool in templateToPoolMap.Values)
            pool.Release();
        templateToPoolMap.Clear();
        pathToTemplateMap.Clear();
    }
}
