/*
 * Checks how clips, animators and timelines move an object and call back while a manual clock
 * runs. xUnit makes a new instance for each test, so each begins with a reset world and an unmoved
 * `node`. A test adds a player, starts it, runs frames of known length and compares a position, a
 * state or a log with values worked out by hand. `Slide` makes the usual clip, while `Listener`
 * and `Note` write down what the engine calls on them. The last test counts allocated bytes
 * instead of looking at movement.
 */
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class AnimationTests : IDisposable
{
    /// <summary>
    /// Stands above `node` on purpose: field initialisers run from top to bottom, so the game loop
    /// is reset before the first object is made.
    /// </summary>
    private readonly World world = new();
    private readonly SceneObject node = new("node");

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The engine reaches these members by name: a clip's event holds "Step" and a track holds
    /// "Listener.Alpha". Renaming the class or a member therefore means changing those strings too,
    /// and the compiler won't tell.
    /// </summary>
    private sealed class Listener : Behaviour
    {
        public List<string> Calls = [];
        public float Alpha { get; set; }
        public void Step(string foot) => Calls.Add(foot);
        public void Whole(ClipEvent call) => Calls.Add(call.Clip!.Name);
    }

    /// <summary>
    /// X runs evenly from 0 to `to` within one second, so a clip to 10 stands at 3 after 0.3
    /// seconds. The empty path means the object that has the player. The length isn't set but
    /// follows from the last key at 1, and the event lies halfway, so each full pass calls `Step`
    /// once with the clip's name.
    /// </summary>
    private static AnimationClip Slide(string name, float to, WrapMode wrap = WrapMode.Once)
    {
        var clip = new AnimationClip { Name = name, Wrap = wrap }.Add("", "position", Curve.Linear((0, 0), (1, to)), Curve.Constant(0),
            Curve.Constant(0));
        clip.Events.Add(new ClipEvent { Time = 0.5f, Operation = "Step", Argument = name });
        return clip;
    }

    /// <summary>
    /// At 1.2 seconds the clip is past its end: Once and Hold both stay at 10, but only Hold still
    /// counts as playing. Loop at 2.7 is 0.7 into its third pass, hence X of 7 and events at 0.5,
    /// 1.5 and 2.5. PingPong at 1.2 is 0.2 into its way back, hence 8, and has met the event only
    /// once so far.
    /// </summary>
    [Theory]
    [InlineData(WrapMode.Once, 0.7f, 7, true, 1)]
    [InlineData(WrapMode.Once, 1.2f, 10, false, 1)]
    [InlineData(WrapMode.Hold, 1.2f, 10, true, 1)]
    [InlineData(WrapMode.Loop, 2.7f, 7, true, 3)]
    [InlineData(WrapMode.PingPong, 1.2f, 8, true, 1)]
    public void A_clip_plays_by_its_wrap_mode(WrapMode wrap, float seconds, float x, bool isPlaying, int events)
    {
        var listener = node.AddComponent<Listener>();
        var player = node.AddComponent<ClipPlayer>();
        player.Add(Slide("a", 10, wrap));
        Assert.True(player.Play("a"));
        // The cast cuts off the fraction, so without rounding a product just below a whole number
        // would lose a frame.
        world.Frames((int)MathF.Round(seconds * 10), 0.1f);
        Assert.Equal(x, node.Transform.LocalPosition.X, 0.01f);
        Assert.Equal((isPlaying, events), (player.IsPlaying(), listener.Calls.Count));
    }

    /// <summary>A track's curves are played as one; each still says what it says alone.</summary>
    [Fact]
    public void Curves_of_a_track_keep_their_values_together()
    {
        // The keys lie at different times in each curve, so none can lend its key positions to
        // another. One curve jumps because two of its keys share the time 0.3, and two begin only
        // after time 0, where their first value has to hold.
        var curves = new[]
        {
            new Curve(new CurveKey(0.1f, 2, 0, 5), new CurveKey(0.5f, -1, -3, 4), new CurveKey(2, 3, 1)),
            Curve.Steps((0, 1), (0.5f, 7), (0.9f, -2)),
            Curve.Constant(4),
            Curve.Linear((0.3f, 0), (0.3f, 1), (1.7f, 6)),
        };
        var player = new SceneObject("Figure").AddComponent<ClipPlayer>();
        player.Add(new AnimationClip { Name = "a", Length = 2.5f, Wrap = WrapMode.Hold }.Add("", "rotation", curves));
        player.Play();
        // Time runs backwards, so a player that remembers where it last looked must also find
        // earlier keys. It starts at 2.4, behind the last key at 2, and the last three steps fall
        // below zero, where Hold stays at the beginning; hence the `Math.Max` in the wanted
        // values.
        for (var time = 2.4f; time > -0.1f; time -= 0.037f)
        {
            player["a"]!.Time = time;
            player.Sample();
            var turn = player.Transform.LocalRotation;
            var wanted = curves.Select(curve => curve.At(Math.Max(0, time)));
            // The four numbers form no unit quaternion, so this holds only while the sampled
            // values reach the rotation without being normalised.
            Assert.All(wanted.Zip([turn.X, turn.Y, turn.Z, turn.W]), pair => Assert.Equal(pair.First, pair.Second, 1e-4f));
        }
    }

    /// <summary>What plays nothing is left out of the frames until something starts it.</summary>
    [Fact]
    public void An_idle_player_wakes_with_its_clip()
    {
        var player = new SceneObject("Figure").AddComponent<ClipPlayer>();
        player.Add(new AnimationClip { Name = "a", Wrap = WrapMode.Hold }.Add("", "position", Curve.Linear((0, 0), (1, 8)), Curve.Constant(0),
            Curve.Constant(0)));
        // Three frames with nothing enabled give the player time to fall idle before its clip
        // starts.
        for (var i = 0; i < 3; i++)
            GameLoop.Frame(0.1f);
        // Setting the state's flag has to wake the player just as `Play` would. A quarter of a
        // second at 8 a second then gives 2.
        player["a"]!.Enabled = true;
        GameLoop.Frame(0.25f);
        Assert.Equal(2, player.Transform.LocalPosition.X, 1e-4f);
        // Switching the component off and on must neither rewind the clip nor leave it asleep:
        // another quarter of a second brings it to 0.5 and X to 4.
        player.Enabled = false;
        player.Enabled = true;
        GameLoop.Frame(0.25f);
        Assert.Equal(4, player.Transform.LocalPosition.X, 1e-4f);
    }

    [Fact]
    public void Clips_blend_sample_and_move_fields()
    {
        var listener = node.AddComponent<Listener>();
        var player = node.AddComponent<ClipPlayer>();
        player.Add(Slide("a", 0, WrapMode.Loop));
        // Only this clip has a track for Alpha. In the middle of the fade it therefore counts in
        // full and gives 0.5; weighted like the position it would be 0.25.
        player.Add(new AnimationClip { Name = "b", Wrap = WrapMode.Loop }.Add("", "position", Curve.Constant(10), Curve.Constant(0),
            Curve.Constant(0)).Add("", "Listener.Alpha", Curve.Constant(0.5f)));
        player.Play("a");
        player.CrossFade("b", 1);
        // Half of the fade has passed, so 0 and 10 weigh the same and X is 5.
        world.Frames(5, 0.1f);
        Assert.Equal(5, node.Transform.LocalPosition.X, 0.01f);
        Assert.Equal(0.5f, listener.Alpha);
        // That makes 1.1 seconds in all, just past the fade, by when the clip faded out must have
        // stopped by itself.
        world.Frames(6, 0.1f);
        Assert.Equal((false, true), (player.IsPlaying("a"), player.IsPlaying("b")));

        player.Stop();
        player.Add(Slide("c", 10));
        var state = player["c"]!;
        state.Enabled = true;
        // The clip is one second long, so 0.3 of it is X of 3. `Sample` applies this at once,
        // without a frame.
        state.NormalizedTime = 0.3f;
        player.Sample();
        Assert.Equal(3, node.Transform.LocalPosition.X, 0.01f);
        Assert.False(player.Play("missing"));
    }

    [Fact]
    public void An_animator_follows_its_transitions()
    {
        // Idle waits for the trigger and fades for 0.2 seconds, while Attack needs no condition
        // and leaves at its end. Attack's speed comes from the parameter "Rate".
        var controller = new AnimatorController
        {
            States =
            [
                new() { Name = "Idle", Clip = Slide("idle", 0, WrapMode.Loop),
                    Transitions = [new() { To = "Attack", Duration = 0.2f, Conditions = [new("Go", AnimatorTest.On)] }] },
                new() { Name = "Attack", Clip = Slide("attack", 10), SpeedParameter = "Rate",
                    Transitions = [new() { To = "Idle", ExitTime = 1 }] },
            ],
        };
        Assert.Equal(controller.Write(), AnimatorController.Read(controller.Write()).Write());
        var log = new List<string>();
        var animator = node.AddComponent<Animator>();
        // Both listeners are added before the controller is set, so that the entry into the first
        // state is logged as well.
        animator.StateEntered += state => log.Add("+" + state.Name);
        animator.StateLeft += state => log.Add("-" + state.Name);
        animator.Controller = controller;
        animator.SetFloat("Rate", 2);
        world.Frames(1, 0.1f);
        animator.SetTrigger("Go");
        // This frame only begins the transition: Idle is still current, Attack is next, and the
        // trigger is already used up.
        world.Frames(1, 0.1f);
        Assert.True(animator.Current.IsName("Base Layer.Idle") && animator.Next.IsName("Attack") && !animator.GetBool("Go"));
        world.Frames(2, 0.1f);
        Assert.True(animator.Current.IsName("Attack"));
        // Attack has run for two frames of 0.1 at double speed, hence 0.4 of its one second and X
        // of 4. The frame that began the transition adds nothing.
        Assert.Equal(0.4f, animator.Current.NormalizedTime, 0.001f);
        Assert.Equal(4, node.Transform.LocalPosition.X, 0.01f);
        // At 0.2 a frame Attack reaches its end in the third of these frames, so there is time to
        // return to Idle.
        world.Frames(4, 0.1f);
        Assert.Equal(["+Idle", "-Idle", "+Attack", "-Attack", "+Idle"], log);

        // The key is the name of the clip, "attack", and not that of the state, "Attack".
        animator.Controller = controller.Override(new Dictionary<string, AnimationClip> { ["attack"] = Slide("other", 100) });
        animator.Play("Attack", 0.5f);
        // A step of no length carries out `Play` without moving time on. The state must keep its
        // hash although its clip was replaced.
        animator.Step(0);
        Assert.Equal(controller.Find("Attack")!.PathHash, animator.Current.PathHash);
    }

    [Fact]
    public void Root_motion_goes_on_from_where_the_object_stands()
    {
        node.Transform.LocalPosition = new(100, 0, 0);
        // Half a turn about Y makes the clip's way along +X lead towards -X. In 2.5 seconds it
        // covers 25, so 100 becomes 75; jumping back at the end of a loop or ignoring the turn
        // would give another number.
        node.Transform.LocalEuler = new(0, 180, 0);
        var animator = node.AddComponent<Animator>();
        animator.ApplyRootMotion = true;
        animator.Controller = new() { States = [new() { Name = "Walk", Clip = Slide("walk", 10, WrapMode.Loop) }] };
        world.Frames(25, 0.1f);
        Assert.Equal(75, node.Transform.LocalPosition.X, 0.01f);
    }

    /// <summary>
    /// Logs "+name" when its clip starts and "-name" when it stops, so one string shows the order
    /// of calls across tracks.
    /// </summary>
    private sealed class Note(List<string> log, string name) : TimelineClip
    {
        protected override TimelineBehaviour Create(TimelineDirector director, TimelineTrack track) => new Behaviour(log, name);

        private sealed class Behaviour(List<string> log, string name) : TimelineBehaviour
        {
            protected override void OnPlay(TimelineDirector director) => log.Add("+" + name);
            protected override void OnStop(TimelineDirector director) => log.Add("-" + name);
        }
    }

    [Fact]
    public void A_timeline_tells_its_clips_whichever_way_time_goes()
    {
        var log = new List<string>();
        var director = node.AddComponent<TimelineDirector>();
        // Clip a lasts from 0 to 1 and b, in a nested track, from 1 to 2. The muted clip covers
        // both and must leave no trace in the log.
        director.Timeline = new Timeline
        {
            Tracks =
            [
                new() { Clips = [new Note(log, "a") { Duration = 1 }],
                    Nested = [new() { Clips = [new Note(log, "b") { Start = 1, Duration = 1 }] }] },
                new() { Muted = true, Clips = [new Note(log, "muted") { Duration = 2 }] },
            ],
        };
        director.Stopped += _ => log.Add("end");
        director.Play();
        world.Frames(12, 0.1f);
        Assert.Equal("+a -a +b", string.Join(' ', log));
        // Going back from 1.2 leaves b and enters a again, which `Evaluate` reports without a
        // frame.
        director.Time = 0.5f;
        director.Evaluate();
        // Only 0.05 seconds of b remain. It must still be started and stopped before the end is
        // told, though a frame is longer than that.
        director.Time = 1.95f;
        world.Frames(2, 0.1f);
        Assert.Equal("+a -a +b -b +a -a +b -b end", string.Join(' ', log));
        Assert.Equal(DirectorState.Stopped, director.State);
    }

    /// <summary>Movement that makes garbage needs a collector in the middle of a battle.</summary>
    [Fact]
    public void Moving_things_allocate_nothing()
    {
        var clip = Slide("a", 10, WrapMode.Loop);
        // An event would call into components, which isn't movement and has no listener here.
        clip.Events.Clear();
        for (var i = 0; i < 10; i++)
        {
            var player = new SceneObject("clips").AddComponent<ClipPlayer>();
            player.Add(clip);
            player.Play("a");
            new SceneObject("animator").AddComponent<Animator>().Controller = new() { States = [new() { Name = "Idle", Clip = clip }] };
            var skeleton = new SceneObject("skeleton").AddComponent<SkeletonPlayer>();
            skeleton.Data = new()
            {
                Bones = [new() { Name = "root" }],
                Slots = [new() { Attachment = "a" }],
                Regions = [new() { Name = "a" }],
                Skins = [new() { Attachments = [new() { Name = "a", Size = new(1) }] }],
                Clips = [new() { Name = "Idle", Duration = 1, Bones = [new() { Rotation = Curve.Linear((0, 0), (1, 90)) }] }],
            };
            skeleton.ClipName = "Idle";
            var effect = new SceneObject("effect").AddComponent<ParticleEffect>();
            effect.Data = new() { Emitters = [new() { Loop = true, Rate = 50 }] };
            effect.Play();
            new SceneObject("trail").AddComponent<Trail>();
            var sound = new SceneObject("sound").AddComponent<SoundSource>();
            sound.Clip = SoundClip.FromSamples("s", 1, 48000, new short[48000]);
            sound.Loop = true;
            sound.Play();
        }
        // Over three seconds pass uncounted, so that what is set up once, such as compiled methods
        // and growing buffers, is done before the count begins.
        world.Frames(200);
        // Counts this thread alone; what other threads allocate meanwhile doesn't show.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 200; i++)
            GameLoop.Frame(1 / 60f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
