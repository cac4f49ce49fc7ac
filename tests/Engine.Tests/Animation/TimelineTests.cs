/*
 * Checks how a director drives its clips when something goes wrong, stops early, is muted, or
 * jumps in time. `Make` builds the usual scene of a lamp bound to a track on which one clip fails
 * and another switches the lamp on, so the lamp shows whether the director still works. The last
 * two tests build their own scenes with a manual clock, where time is set by hand and a skeleton
 * or an effect has to follow.
 */
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class TimelineTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Fails as soon as the director asks for its behaviour, before anything is played.
    /// </summary>
    private sealed class Faulty : TimelineClip
    {
        protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
            throw new InvalidOperationException("no such thing");
    }

    private (TimelineDirector Director, SceneObject Lamp) Make()
    {
        var lamp = new SceneObject("lamp");
        // The failing clip stands before the one for the lamp, so a lit lamp also proves that the
        // fault didn't keep the next clip from starting.
        var track = new TimelineTrack { Clips = [new Faulty { Duration = 1 }, new ActivationTimelineClip { Duration = 1 }] };
        var director = new SceneObject("director").AddComponent<TimelineDirector>();
        director.Timeline = new Timeline { Tracks = [track] };
        director.Bind(track, lamp);
        return (director, lamp);
    }

    [Fact]
    public void Faults_of_clips_and_listeners_keep_nobody_waiting()
    {
        var (director, lamp) = Make();
        var stopped = 0;
        director.Played += static _ => throw new InvalidOperationException("a listener");
        // Registered before the counting listener, for a plain event call would end at the first
        // exception. The count reaches 1 only if each listener is called and guarded on its own.
        director.Stopped += static _ => throw new InvalidOperationException("another");
        director.Stopped += _ => stopped++;
        director.Play();
        Assert.True(lamp.ActiveSelf);
        // The clips last one second, so the limit of 3 leaves room. `Until` moves the frames on
        // while it waits.
        Assert.True(world.Until(() => stopped == 1, 3));
        Assert.False(lamp.ActiveSelf);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Its_last_picture_may_stay(bool keeps)
    {
        var (director, lamp) = Make();
        director.Play();
        // Five frames are about 0.08 seconds, well within the lamp's clip, so the lamp is lit when
        // `Stop` comes. Only the argument decides whether it stays so.
        world.Frames(5);
        director.Stop(keeps);
        Assert.Equal((keeps, DirectorState.Stopped), (lamp.ActiveSelf, director.State));
    }

    [Fact]
    public void A_muted_track_rests_in_one_director_only()
    {
        var (first, lamp) = Make();
        var other = new SceneObject("other").AddComponent<TimelineDirector>();
        // Both directors share the very same timeline and track. A mute written into the track
        // would therefore silence the first one too.
        other.Timeline = first.Timeline;
        other.Bind(first.Timeline!.Tracks[0], lamp);
        other.Mute(first.Timeline.Tracks[0], true);
        // Switched off by hand, so that only a director that plays the track can light it. No
        // frame runs in between: `Play` itself must apply the first moment.
        lamp.SetActive(false);
        other.Play();
        Assert.False(lamp.ActiveSelf);
        first.Play();
        Assert.True(lamp.ActiveSelf);
    }

    [Fact]
    public void A_skeleton_follows_the_time_and_goes_on_alone()
    {
        var template = TemplateBuilder.Build("""
            node stage
              + SkeletonPlayer
              timeline Intro  duration=1 Clock=Manual
                track face:SkeletonTimelineTrack  bind=stage TrackIndex=2
                  clip SkeletonTimelineClip  Start=0 Duration=1 ClipName=lift Loop UseCustomMix
              timeline Loop
                track face:SkeletonTimelineTrack  bind=stage
            """, "stage.ui");
        // The builder collects its complaints in a list, so a mistake in the text would otherwise
        // show only later, as a missing component or timeline.
        Assert.Empty(template.Faults);
        var stage = template.Create();
        var player = stage.GetComponent<SkeletonPlayer>()!;
        // The arm rises by 1 a second, so its height can be read as the skeleton's time.
        player.Data = new SkeletonData
        {
            Bones = [new() { Name = "arm" }],
            Clips = [new() { Name = "lift", Duration = 4, Bones = [new() { Bone = 0, Y = Curve.Linear((0, 0), (4, 4)) }] }],
        };
        var director = stage.GetComponent<TimelineDirector>()!;
        Assert.Equal(["Intro", "Loop"], director.Timelines.Select(timeline => timeline.Name));
        director.Play();
        director.Time = 0.5f;
        // Half a second of frames must change nothing, because the clock is manual. Did the
        // skeleton also run by itself, it would stand near 1.
        world.Frames(30);
        Assert.Equal(0.5f, player.Skeleton!.Bones[0].Position.Y, 0.02f);
        director.Stop();
        // Released from the timeline, the skeleton goes on from 0.5 by its own time; 60 frames add
        // one second, which makes 1.5.
        world.Frames(60);
        Assert.Equal(1.5f, player.Skeleton.Bones[0].Position.Y, 0.05f);
    }

    [Fact]
    public void Effects_keep_in_step_with_a_timeline_that_jumps()
    {
        var figure = new SceneObject("figure");
        var effect = new SceneObject("sparks", figure.Transform).AddComponent<ParticleEffect>();
        effect.Data = new ParticleEffectData { Emitters = [new() { Rate = 10, Duration = 4, Life = new(1), Speed = new(1) }] };
        // The track is bound to the figure, not to the effect, which is found as its child. The
        // animation clip is empty, since only the particles matter here.
        var track = new TimelineTrack
        {
            Clips = [new AnimationWithParticlesPlayableAsset { Duration = 4, Clip = new AnimationClip(),
            ParticleActivationInfos = [new([new(1, 1)])] }]
        };
        var director = new SceneObject("director").AddComponent<TimelineDirector>();
        director.Timeline = new Timeline { Tracks = [track] };
        director.Clock = DirectorClock.Manual;
        director.Bind(track, figure);
        director.Play();
        Assert.Equal(0, At(0.9f));
        // Ten particles a second that live for one second leave about ten alive.
        Assert.InRange(At(2.5f), 9, 11);
        var ages = effect.Emitters[0].Particles.ToArray().Select(static particle => particle.Age).Order().ToArray();
        Assert.True(ages[0] < 0.15f && ages[^1] > 0.8f, "One long step would give them all one age.");
        // A jump backwards: 0.35 seconds after the start at 1 there should be three or four
        // particles, not those left over from 2.5.
        Assert.InRange(At(1.35f), 2, 4);
        Assert.Equal(0, At(3.5f));
        Assert.Equal(0, At(0.2f));

        // Moves straight to a time, without the frames between, and returns how many particles are
        // alive there. Successive calls build on each other, so their order is part of the test.
        int At(float time)
        {
            director.Time = time;
            director.Evaluate();
            return effect.Emitters[0].Particles.Length;
        }
    }
}
