namespace Zorv.Presentation;

/// <summary>Keeps particle effects that have played, to be played again.</summary>
public sealed class ParticleManager : MonoSingleton<ParticleManager>
{
    private readonly Dictionary<string, Stack<ParticleEffect>> pool = [];

    public void Restore(ParticleEffect? effect, string prefix)
    {
        if (effect == null)
            return;
        effect.Transform.SetParent(Transform, keepWorld: false);
        effect.Stop();
        effect.SceneObject.SetActive(false);
        var key = prefix + effect.Name;
        if (!pool.TryGetValue(key, out var resting))
            pool[key] = resting = [];
        resting.Push(effect);
    }

    public void ForceDestroyAll()
    {
        foreach (var effect in pool.Values.SelectMany(static resting => resting))
            if (effect != null)
                Destroy(effect.SceneObject);
        pool.Clear();
    }
}
