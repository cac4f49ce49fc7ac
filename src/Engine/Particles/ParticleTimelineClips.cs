using System.Globalization;

namespace Zorv.Engine;

/// <summary>When an effect of a timeline clip plays: so long after the clip's start, until so long before its end.</summary>
public readonly record struct ParticleActivation(float EnableTime, float DisableTime);

/// <summary>All activations of one effect. In a template: "0.5" or "0.5 0.2", several parted by '|'.</summary>
public sealed record ParticleActivations(ParticleActivation[] Infos)
{
    internal static ParticleActivations Parse(string text) => new(
        [.. text.Split('|').Select(static part => part.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            .Select(static numbers => new ParticleActivation(Number(numbers, 0), Number(numbers, 1)))]);

    private static float Number(string[] numbers, int index) =>
        numbers.Length > index ? float.Parse(numbers[index], CultureInfo.InvariantCulture) : 0;
}

public sealed class AnimationWithParticlesTrack : TimelineTrack;

/// <summary>
/// Poses the bound object with an animation clip, and keeps the effects below it in step with the timeline, also when that jumps.
/// </summary>
public sealed class AnimationWithParticlesPlayableAsset : TimelineClip
{
    public AnimationClip? Clip { get; set; }
    public string ClipName { get; set; } = "";
    public float Speed { get; set; } = 1;

    /// <summary>0 draws one course for all plays.</summary>
    public int ParticleRandomSeed { get; set; }

    /// <summary>For the topmost effects below the object, in their order; one without an entry plays as long as the clip.</summary>
    public List<ParticleActivations> ParticleActivationInfos { get; set; } = [];

    protected internal override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track)
    {
        if (director.BoundObject(track) is not SceneObject target)
            return null;
        if (ParticleRandomSeed == 0)
            ParticleRandomSeed = Random.Shared.Next(1, 10000);
        var movement = new AnimationTimelineClip
        {
            Clip = Clip,
            ClipName = ClipName,
            Speed = Speed,
            Start = Start,
            Duration = Duration
        }.Create(director, track);
        var effects = new List<Effect>();
        Collect(target.Transform, effects);
        return new Player(movement, effects);
    }

    /// <summary>What lies below an effect belongs to it.</summary>
    private void Collect(Transform node, List<Effect> effects)
    {
        if (node.SceneObject.GetComponent<ParticleEffect>() is ParticleEffect effect)
        {
            var number = effects.Count;
            effects.Add(new Effect(effect, number < ParticleActivationInfos.Count ? ParticleActivationInfos[number].Infos : [default],
                Duration, ParticleRandomSeed));
            return;
        }
        for (var i = 0; i < node.ChildCount; i++)
            Collect(node.GetChild(i), effects);
    }

    private sealed class Player(TimelineBehaviour? movement, List<Effect> effects) : TimelineBehaviour
    {
        protected internal override void OnPlay(TimelineDirector director) => movement?.OnPlay(director);

        protected internal override void OnFrame(TimelineDirector director, float time, float weight)
        {
            movement?.OnFrame(director, time, weight);
            foreach (var effect in effects)
                effect.Show(time);
        }

        protected internal override void OnStop(TimelineDirector director)
        {
            movement?.OnStop(director);
            foreach (var effect in effects)
                effect.End();
        }
    }

    private sealed class Effect(ParticleEffect effect, ParticleActivation[] activations, float duration, int seed)
    {
        private float? last;
        private bool isResting;

        public void Show(float time)
        {
            if (effect == null || !effect.SceneObject.ActiveInHierarchy)
                return;
            float? wanted = null;
            foreach (var activation in activations)
                if (time >= activation.EnableTime && time < duration - activation.DisableTime)
                    wanted = time - activation.EnableTime;
            effect.IsManual = true;
            effect.Seed = seed;
            if (wanted is not float now)
            {
                // The effect may have begun by itself.
                if (!isResting)
                    effect.Stop(clear: true);
                isResting = true;
                last = null;
                return;
            }
            isResting = false;
            if (last is float before && now >= before)
                effect.Simulate(now - before);
            else
                effect.Simulate(now, restart: true);
            last = now;
        }

        public void End()
        {
            if (effect == null)
                return;
            effect.IsManual = false;
            effect.Stop();
            isResting = false;
            last = null;
        }
    }
}

/// <summary>Plays a copy of an effect from the clip's start until the timeline ends.</summary>
public sealed class TimeLineParticleController : TimelineClip
{
    public Template? Particle { get; set; }

    protected internal override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        Particle != null && director.BoundObject(track) is SceneObject parent ? new Player(Particle, parent) : null;

    private sealed class Player(Template particle, SceneObject parent) : TimelineBehaviour
    {
        private SceneObject? copy;

        protected internal override void OnPlay(TimelineDirector director)
        {
            if (copy != null || parent == null)
                return;
            copy = particle.Create(parent.Transform);
            copy.Name += "[ParticleController]";
            copy.SetActive(true);
            copy.GetComponentInChildren<ParticleEffect>()?.Play();
        }

        protected internal override void OnGraphStop(TimelineDirector director)
        {
            EngineObject.Destroy(copy);
            copy = null;
        }
    }
}

/// <summary>Plays the effect beside it once; its object goes with the last particle.</summary>
public sealed class ParticleDestroy : Behaviour
{
    public void PlayWithDestroy()
    {
        if (GetComponent<ParticleEffect>() is not ParticleEffect effect)
            return;
        effect.AtEnd = ParticleEnd.Destroy;
        effect.Play();
    }
}
