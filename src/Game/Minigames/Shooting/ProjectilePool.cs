/*
 * Lends out particle effects by template address and takes them back for reuse. Initialize must
 * come first and Clear ends it; without a pool, effects are skipped and shots get a bare body.
 * One-off effects are played by a routine that returns them itself, while a shot keeps its effect
 * until it is handed to Restore.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>Shots and effects of a run, by the addresses of their templates.</summary>
public sealed class ProjectilePool(MGSManager manager)
{
    private PoolContainer<string, ParticleEffect>? pool;
    private SceneObject? parent;

    public void Initialize()
    {
        if (parent == null)
            parent = new SceneObject(nameof(ProjectilePool), manager.Transform);
        pool = new PoolContainer<string, ParticleEffect>("", parent.Transform);
    }

    public void CreateCache(string path, int size) => pool?.CreateCache(path, size);

    /// <summary>Plays once and goes back.</summary>
    public void PlayAndPool(string path, Vector3 pos, Vector3 forward) => PlayAndPool(path, pos, forward, static () => true);

    /// <summary>Belongs to what he does now, and ends with it.</summary>
    public void PlayAndPool(Character actor, string path, Vector3 pos, Vector3 forward)
    {
        // The state is noted when the effect starts; once the actor is gone, stopped or in another
        // state, the condition fails and the effect is taken back early.
        var state = actor.StateMachine!.CurState;
        PlayAndPool(path, pos, forward, () => actor != null && actor.StateMachine.CurState == state && !actor.StateMachine.IsStopped);
    }

    private void PlayAndPool(string path, Vector3 pos, Vector3 forward, Func<bool> goesOn)
    {
        if (path != "" && pool != null && pool.TryGetObject(path, out var effect))
            manager.StartRoutine(CoPlay(path, effect, pos, forward, goesOn));
    }

    private IEnumerator CoPlay(string path, ParticleEffect effect, Vector3 pos, Vector3 forward, Func<bool> goesOn)
    {
        effect.Transform.Position = pos;
        effect.Transform.Rotation = Flat.Facing(forward);
        effect.Play();
        // The effect is tested anew each frame, since it can be destroyed while the routine waits;
        // Restore then gets null and does nothing.
        while (effect != null && effect.IsAlive && goesOn())
            yield return null;
        Restore(path, effect);
    }

    /// <summary>The body of a shot. One whose picture is missing flies unseen.</summary>
    public T GetObejct<T>(string path) where T : ProjectileBase, new()
    {
        if (path == "" || pool == null || !pool.TryGetObject(path, out var effect))
            return new SceneObject(typeof(T).Name, manager.Transform).AddComponent<T>();
        effect.Play();
        // A reused effect may still carry the component from an earlier flight, so it is looked
        // for before one is added.
        return effect.GetOrAddComponent<T>();
    }

    public void Restore(ProjectileBase projectile)
    {
        // A body made without a picture has no ParticleEffect and didn't come from the pool, so it
        // is destroyed. The others go back under AddressKey, which must be the path they were
        // taken with.
        if (projectile.GetComponent<ParticleEffect>() is ParticleEffect effect)
            Restore(projectile.AddressKey, effect);
        else
            EngineObject.Destroy(projectile.SceneObject);
    }

    private void Restore(string path, ParticleEffect? effect)
    {
        if (effect == null)
            return;
        effect.Stop(clear: true);
        pool?.AddObject(path, effect);
    }

    public void Clear()
    {
        pool?.ClearAll();
        // A routine that ends after this still stops its effect, but has no pool to put it into.
        pool = null;
        EngineObject.Destroy(parent);
        parent = null;
    }
}
