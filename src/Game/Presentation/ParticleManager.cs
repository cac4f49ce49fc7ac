using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Plays particle effects by their names below "Effect/", out of pools.</summary>
public sealed class ParticleManager : MonoSingleton<ParticleManager>
{
    private const string Folder = "Effect/";

    /// <summary>What an effect and its caller tell each other. One for each effect.</summary>
    public sealed class ParticleInterrupt
    {
        /// <summary>From the moment at which it begins to play.</summary>
        public SceneObject? Effect { get; set; }

        /// <summary>The effect is to end now.</summary>
        public bool Interrupted { get; private set; }

        /// <summary>Not because its time is over, but because somebody took its cause away.</summary>
        public bool Removed { get; private set; }

        public bool Finished { get; private set; }

        /// <summary>What it hangs from goes; it ends where it is.</summary>
        public bool TransformParentRemoved { get; private set; }

        public void Interrupt() => Interrupted = true;

        public void InterruptWithRemoved() => Interrupted = Removed = true;

        public void SetParticleFinished() => Finished = true;

        public void SetTransformParentRemoved() => TransformParentRemoved = true;
    }

    private readonly List<ParticleEffect> pauseList = [];
    private readonly List<(Routine? Routine, Transform Effect)> currentPlayingParticles = [];

    /// <summary>By the parts that were handed out to keep.</summary>
    private readonly Dictionary<ParticleEffect, (string Name, Transform Effect)> lent = [];
    private PoolContainer<string, Transform>? particlePool;

    private PoolContainer<string, Transform> Pool => particlePool ??= new PoolContainer<string, Transform>(Folder, Transform);

    public int PlayingCount => currentPlayingParticles.Count;

    /// <summary>In the world. `fixedDuration` 0 plays until the last particle is gone.</summary>
    public void PlayEffect(string name, Vector3 position, Vector3 forward, ParticleInterrupt? interrupt, float fixedDuration = 0,
        float startDelay = 0) =>
        PlayEffect(name, position, forward, Vector3.One, interrupt, fixedDuration, startDelay);

    public void PlayEffect(string name, Vector3 position, Vector3 forward, Vector3 scale, ParticleInterrupt? interrupt,
        float fixedDuration = 0, float startDelay = 0) =>
        Take(name, interrupt, effect =>
        {
            effect.Position = position;
            Face(effect, forward);
            effect.LocalScale = scale;
            Begin(effect, name, interrupt, fixedDuration, startDelay, false);
        });

    public void PlayEffect(string name, Transform target, bool isKeepDirectionUnchanged, ParticleInterrupt? interrupt, bool addChild,
        float fixedDuration = 0, float startDelay = 0) =>
        PlayEffect(name, target, isKeepDirectionUnchanged, Vector3.Zero, target.Forward, interrupt, addChild, fixedDuration, startDelay);

    /// <summary>
    /// With `addChild` it hangs from the target, `offset` away from it in the world; else it plays where the target stands, as large. One
    /// that hangs where the target is, and looks as it does, turns as the target is turned.
    /// </summary>
    public void PlayEffect(string name, Transform target, bool isKeepDirectionUnchanged, Vector3 offset, Vector3 forward,
        ParticleInterrupt? interrupt, bool addChild, float fixedDuration = 0, float startDelay = 0)
    {
        if (!addChild)
        {
            PlayEffect(name, target.Position, forward, target.WorldScale, interrupt, fixedDuration, startDelay);
            return;
        }
        var isAligned = offset == Vector3.Zero && Vector3.DistanceSquared(forward, target.Forward) < 1e-8f;
        Take(name, interrupt, effect =>
        {
            // The target may have gone while the effect was loaded.
            if (target == null)
            {
                Pool.AddObject(name, effect);
                interrupt?.SetParticleFinished();
                return;
            }
            effect.SetParent(target, keepWorld: false);
            effect.LocalScale = Vector3.One;
            effect.Position = target.Position + offset;
            if (isAligned)
                effect.LocalRotation = Quaternion.Identity;
            else
                Face(effect, forward);
            Begin(effect, name, interrupt, fixedDuration, startDelay, isKeepDirectionUnchanged);
        });
    }

    /// <summary>The caller has it until it gives it back with `Restore`.</summary>
    public void GetEffect(string name, Action<ParticleEffect> callback) => Take(name, null, effect =>
    {
        if (effect.SceneObject.GetComponentInChildren<ParticleEffect>(includeInactive: true) is not ParticleEffect part)
            return;
        lent[part] = (name, effect);
        callback(part);
    });

    public void Restore(ParticleEffect? effect, string prefix)
    {
        if (effect is null || !lent.Remove(effect, out var known) || effect == null)
            return;
        effect.Stop();
        Pool.AddObject(known.Name, known.Effect);
    }

    /// <summary>The effects are gone for good, and their handles never hear of it.</summary>
    public void StopCurrentPlayingParticles()
    {
        foreach (var (routine, effect) in currentPlayingParticles.ToArray())
        {
            StopRoutine(routine);
            if (effect == null)
                continue;
            effect.SetParent(null);
            Destroy(effect.SceneObject);
        }
        currentPlayingParticles.Clear();
    }

    /// <summary>All that rest and all that play in the world. What hangs from others goes with them.</summary>
    public void ForceDestroyAll()
    {
        lent.Clear();
        Pool.ForceAllDestroyChilds();
    }

    public new void OnPause(bool pause)
    {
        if (pause)
        {
            foreach (var effect in Scenes.FindAll<ParticleEffect>())
            {
                pauseList.Add(effect);
                effect.IsPaused = true;
            }
            return;
        }
        foreach (var effect in pauseList)
            if (effect != null)
                effect.IsPaused = false;
        pauseList.Clear();
    }

    private static void Face(Transform effect, Vector3 forward)
    {
        if (forward.LengthSquared() > 1e-10f)
            effect.Rotation = Angles.Look(forward);
    }

    private void Take(string name, ParticleInterrupt? interrupt, Action<Transform> place)
    {
        if (string.IsNullOrEmpty(name))
        {
            interrupt?.SetParticleFinished();
            return;
        }
        if (Pool.TryGetObject(name, out var effect))
        {
            place(effect);
            return;
        }
        // Loading outlives the scene that asked.
        Behaviour host = TaskManager.IsAlive ? TaskManager.Instance : this;
        host.StartRoutine(Load(name, interrupt, place));
    }

    /// <summary>An effect that there isn't is over at once, for a caller that waits for its end.</summary>
    private IEnumerator Load(string name, ParticleInterrupt? interrupt, Action<Transform> place)
    {
        var isThere = false;
        yield return Pool.GetObject(name, effect =>
        {
            isThere = true;
            place(effect);
        });
        if (!isThere)
            interrupt?.SetParticleFinished();
    }

    private void Begin(Transform effect, string name, ParticleInterrupt? interrupt, float fixedDuration, float startDelay,
        bool isKeepDirectionUnchanged)
    {
        // Listed first: one that ends at once takes itself off again.
        var place = currentPlayingParticles.Count;
        currentPlayingParticles.Add((null, effect));
        var routine = StartRoutine(PlayAndPool(effect, name, interrupt, fixedDuration, startDelay, isKeepDirectionUnchanged));
        if (place < currentPlayingParticles.Count && ReferenceEquals(currentPlayingParticles[place].Effect, effect))
            currentPlayingParticles[place] = (routine, effect);
    }

    private IEnumerator PlayAndPool(Transform effect, string name, ParticleInterrupt? interrupt, float fixedDuration, float startDelay,
        bool isKeepDirectionUnchanged)
    {
        try
        {
            if (startDelay > 0)
            {
                effect.SceneObject.SetActive(false);
                yield return new WaitSeconds(startDelay);
                if (effect == null)
                    yield break;
                effect.SceneObject.SetActive(true);
            }
            if (interrupt != null)
                interrupt.Effect = effect.SceneObject;
            var parts = effect.SceneObject.GetComponentsInChildren<ParticleEffect>();
            foreach (var part in parts)
                part.Play();
            if (effect.SceneObject.GetComponent<SoundSource>() is SoundSource sound)
                SoundManager.Play3DSound(sound);
            if (isKeepDirectionUnchanged)
                effect.SceneObject.AddComponent<EffectKeepDirection>();
            for (var end = Time.Now + fixedDuration; effect != null && (fixedDuration > 0 ? Time.Now <= end : IsAnyAlive(parts))
                && interrupt is not { Interrupted: true };)
            {
                if (interrupt is { TransformParentRemoved: true } && effect.Parent is Transform parent && parent != Transform)
                    effect.SetParent(Transform);
                yield return WaitEndOfFrame.Instance;
            }
        }
        finally
        {
            interrupt?.SetParticleFinished();
            var place = currentPlayingParticles.FindIndex(playing => ReferenceEquals(playing.Effect, effect));
            if (place >= 0)
                currentPlayingParticles.RemoveAt(place);
            if (this != null)
                Pool.AddObject(name, effect);
        }
    }

    private static bool IsAnyAlive(List<ParticleEffect> parts)
    {
        foreach (var part in parts)
            if (part != null && part.IsAlive)
                return true;
        return false;
    }
}
