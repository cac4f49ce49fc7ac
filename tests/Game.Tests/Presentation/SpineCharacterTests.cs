/*
 * Runs animated characters on a small skeleton built in memory and checks what is seen after a
 * counted number of simulated frames. Most checks read two things: the picture in the eyes slot
 * and the clip name on a numbered track. Characters are built on an inactive node, then given
 * calls for gestures, faces, speech, scenario fades or touches, while the shared world advances
 * the time. Idle lies on track 0, and gestures, faces and blinks are laid over it on higher
 * tracks. The world is made anew for each test and disposed after it.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Presentation;

/// <summary>A face with two eyes' worth of pictures is enough to see what a character does.</summary>
[Collection(World.Collection)]
public sealed class SpineCharacterTests : IDisposable
{
    private readonly World world = new();
    /// <summary>
    /// Clips made without pictures carry no slot keys, so Idle, Other, Wave, Hold and the voices
    /// leave the eyes as they are. A change of the eyes therefore comes from a numbered face or a
    /// blink. The slot starts at "open", and each picture named in a clip has to be among the
    /// skin's attachments as well.
    /// </summary>
    private readonly SkeletonData skeleton = new()
    {
        Name = "Face",
        Bones = [new() { Name = "root" }, new() { Name = "head", Parent = 0 }],
        Slots = [new() { Name = "eyes", Bone = 1, Attachment = "open" }],
        Regions = [new() { Name = "open" }, new() { Name = "shut" }, new() { Name = "wide" }],
        Skins = [new() { Attachments = [new() { Name = "open" }, new() { Name = "shut" }, new() { Name = "wide" }] }],
        Clips =
        [
            new() { Name = "Dummy" }, Clip("Idle", 2), Clip("Other", 2), Clip("Wave", 1), Clip("Hold", 1),
            Clip("Blink", 0.2f, "shut", "open"), Clip("01", 0.1f, "open"),
            Clip("02", 0.1f, "wide"), Clip("03", 0.1f, "shut"), Clip("Blink_02", 0.2f, "shut", "wide"), Clip("Voice", 0.5f),
            Clip("CALLNAME1", 0.5f),
        ],
    };

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Spreads the pictures over nine tenths of the clip. "Blink" with 0.2 s shows "shut" at 0 and
    /// "open" at 0.18 s, so the last picture is reached before the clip ends. A single picture is
    /// keyed at 0 alone.
    /// </summary>
    private static SkeletonClip Clip(string name, float duration, params string[] eyes) => new()
    {
        Name = name,
        Duration = duration,
        Slots = eyes.Length == 0 ? []
            : [new() { Slot = 0, Attachments = [.. eyes.Select((eye, i) => new AttachmentKey(i * duration * 0.9f, eye))] }],
    };

    /// <summary>
    /// Blinks lie on track 2, above the face on track 1, and pause at random between 1 and 1.5.
    /// Seven seconds therefore hold no more than seven blinks, which is the upper bound the tests
    /// use.
    /// </summary>
    private static SpineClip Blink(string name) => new()
    {
        ClipName = name,
        PlayMode = SpineClip.BehaviorType.MaskedRandomTiming,
        Track = 2,
        Loop = true,
        UseDefaultIntroMix = false,
        RandomDelayMin = 1,
        RandomDelayMax = 1.5f,
        RandomTimingIntroDelayMode = SpineClip.PreDelayType.Random,
    };

    /// <summary>
    /// A face with blinks plays once and brings them along through SyncPlayClipObjects; one without
    /// them loops instead. The difference matters for "03", which is the looping kind.
    /// </summary>
    private static SpineClip Face(string name, params SpineClip[] blinks) => new()
    {
        ClipName = name,
        PlayMode = SpineClip.BehaviorType.Masked,
        Track = 1,
        UseDefaultIntroMix = false,
        Loop = blinks.Length == 0,
        SyncPlayClipObjects = blinks,
    };

    /// <summary>
    /// One instance serves all tests, so no test may change it. FinishMask lets the gesture give
    /// its track back when the clip has run its one second.
    /// </summary>
    private static readonly SpineClip Wave = new()
    {
        ClipName = "Wave",
        PlayMode = SpineClip.BehaviorType.Masked,
        Track = 3,
        FinishMode = SpineClip.FinishType.FinishMask,
    };

    /// <summary>
    /// The node stays inactive until the skeleton data and the clip pool are set, so that the
    /// components find both when they are switched on. Activating earlier would start the character
    /// without clips.
    /// </summary>
    private T Make<T>(SpineClipPool pool) where T : SpineBase, new()
    {
        var node = new SceneObject("she");
        node.SetActive(false);
        node.AddComponent<SkeletonPlayer>().Data = skeleton;
        var made = node.AddComponent<T>();
        made.ClipPool = pool;
        node.SetActive(true);
        return made;
    }

    /// <summary>
    /// Faces "01" and "02" differ in how their blinks end: "Blink" opens to "open", "Blink_02" to
    /// "wide". The eyes after a blink thus tell which face it belongs to.
    /// </summary>
    private PortraitSpineCharacter Portrait() => Make<PortraitSpineCharacter>(new()
    {
        IdleClipPool = [new() { ClipName = "Idle", Loop = true }],
        Clips = [Face("01", Blink("Blink")), Face("02", Blink("Blink_02")), Face("03"), Wave,
            new() { ClipName = "Other", Loop = true, IsTrackMainIdle = true }],
    });

    /// <summary>
    /// Reads the picture as the skeleton holds it now, so a frame may have to pass before a change
    /// of clips is seen here.
    /// </summary>
    private static string Eyes(SpineBase who) => who.SkeletonAnimation!.Skeleton!.Slots[0].Attachment!.Name;

    /// <summary>
    /// Gives null for a track on which nothing plays, which is how tests see that a gesture or
    /// voice has ended.
    /// </summary>
    private static string? Playing(SpineBase who, int track) => who.SkeletonAnimation!.Tracks![track]?.Clip.Name;

    /// <summary>How often her eyes shut in so many seconds.</summary>
    private int CountBlinks(SpineBase who, float seconds)
    {
        var (count, before) = (0, Eyes(who));
        for (var i = 0; i < seconds * 60; i++)
        {
            world.Frames(1);
            // Counts the step from any other picture to "shut", not the frames spent shut. A blink
            // keeps the eyes shut for about 0.18 s, some eleven frames, and would otherwise count
            // as often.
            if (Eyes(who) == "shut" && before != "shut")
                count++;
            before = Eyes(who);
        }
        return count;
    }

    /// <summary>
    /// Sets a gesture that ends by itself against a looping one that has to be sent away.
    /// </summary>
    [Fact]
    public void A_gesture_ends_and_leaves_her_idle()
    {
        var she = Make<SpineBase>(new()
        {
            IdleClipPool = [new() { ClipName = "Idle", Loop = true }],
            Clips = [Wave, new() { ClipName = "Hold", Loop = true, PlayMode = SpineClip.BehaviorType.Masked, Track = 4 }]
        });
        Assert.True(she.IsIdle(false));
        // The clip is called "Wave" in the pool, so playing has to find names whatever their case.
        she.PlaySpineAnimation("WAVE", false);
        world.Frames(10);
        Assert.Equal(("Idle", "Wave", false), (Playing(she, 0), Playing(she, 3), she.IsIdle(true)));
        Assert.True(world.Until(() => she.IsIdle(false), 2));
        // "hold" loops and lasts one second. After 200 frames, more than three rounds, she still
        // isn't idle, and it takes ReturnToIdle to clear track 4.
        she.PlaySpineAnimation("hold", false);
        world.Frames(200);
        Assert.False(she.IsIdle(true));
        she.ReturnToIdle();
        world.Frames(60);
        Assert.Equal((true, null), (she.IsIdle(false), Playing(she, 4)));
        // HasClip, unlike PlaySpineAnimation, is asked with the lower-case name: "wave" is found
        // and "Wave" is not.
        Assert.Equal((false, true), (she.HasClip("Wave"), she.HasClip("wave")));
    }

    /// <summary>
    /// "Gone" and "Lost" name clips the skeleton lacks, and two clips name each other as the next.
    /// Idle and Wave have to play all the same.
    /// </summary>
    [Fact]
    public void Faults_in_her_clips_cost_only_those_clips()
    {
        SpineClip one = new()
        {
            ClipName = "Wave",
            PlayMode = SpineClip.BehaviorType.Masked,
            Track = 3,
            FinishMode = SpineClip.FinishType.PlayNext
        },
            two = new()
            {
                ClipName = "Hold",
                PlayMode = SpineClip.BehaviorType.Masked,
                Track = 3,
                FinishMode = SpineClip.FinishType.PlayNext,
                NextClipObject = one
            };
        // Closes the ring, which the initializers can't do, as the first clip exists before the
        // second. Code that follows NextClipObject to its end without a check would never return
        // here.
        one.NextClipObject = two;
        var she = Make<SpineBase>(
            new()
            {
                IdleClipPool = [new() { ClipName = "Idle", Loop = true }, new() { ClipName = "Other", Loop = true },
                new() { ClipName = "Gone", Track = 1 }],
                Clips = [new() { ClipName = "Lost" }, one]
            });
        she.PlaySpineAnimation("lost", false);
        she.PlaySpineAnimation("wave", false);
        world.Frames(30);
        Assert.Equal(("Idle", "Wave"), (Playing(she, 0), Playing(she, 3)));
        // The count covers all warnings of the test, so a further warning on any of these paths
        // breaks it.
        Assert.Equal(4, world.Lines.Count(static line => line.StartsWith("Warning", StringComparison.Ordinal)));
    }

    /// <summary>
    /// Both characters live in one world, so the second goes on blinking while the first is
    /// counted. Seven seconds with pauses of up to 1.5 s leave room for at least three blinks.
    /// </summary>
    [Fact]
    public void Two_of_her_blink_each_at_her_own_time_and_go_on_after_being_hidden()
    {
        PortraitSpineCharacter[] both = [Portrait(), Portrait()];
        foreach (var she in both)
        {
            she.PlayTalkAnimation("02");
            // No frame has passed yet: the new face has to be on the skeleton as soon as
            // PlayTalkAnimation returns.
            Assert.Equal("wide", Eyes(she));
        }
        foreach (var she in both)
            Assert.InRange(CountBlinks(she, 7), 3, 7);
        both[0].SceneObject.SetActive(false);
        world.Frames(30);
        both[0].SceneObject.SetActive(true);
        Assert.InRange(CountBlinks(both[0], 7), 3, 7);
        // A blink may be under way when the count ends, so the check allows a second for the eyes
        // to come back to "wide".
        Assert.True(world.Until(() => Eyes(both[0]) == "wide", 1));
    }

    /// <summary>
    /// The pool has no "01" here, so the blinks have to come from the idle clip's own
    /// SyncPlayClipObjects.
    /// </summary>
    [Fact]
    public void Back_at_idle_without_an_expression_of_its_own_she_blinks_as_the_idle_does()
    {
        var she = Make<PortraitSpineCharacter>(new()
        {
            IdleClipPool = [new() { ClipName = "Idle", Loop = true, SyncPlayClipObjects = [Blink("Blink")] }],
            Clips = [Face("02", Blink("Blink_02"))],
        });
        she.PlayTalkAnimation("02");
        Assert.True(world.Until(() => Playing(she, 2) == "Blink_02", 5));
        she.ReturnToIdle();
        Assert.True(world.Until(() => Playing(she, 2) == "Blink", 5));
        // Five seconds hold several blinks. A leftover of "02" or of "Blink_02" would show "wide"
        // in one of these frames, while "Blink" knows just "shut" and "open".
        for (var i = 0; i < 300; i++)
        {
            world.Frames(1);
            Assert.NotEqual("wide", Eyes(she));
        }
    }

    /// <summary>
    /// Voice clips name no track in the pool; they are expected on track 3, above face and blinks,
    /// without becoming the main clip.
    /// </summary>
    [Fact]
    public void Speech_finds_a_track_of_its_own()
    {
        var she = Portrait();
        she.PlayTalkAnimation("02");
        she.PlayLipsync("Voice");
        Assert.Equal(("02", "Voice"), (she.GetCurrentMainClipName(), Playing(she, 3)));
        Assert.False(she.IsIdle(true));
        // Forty frames are about 0.67 s, longer than the voice's 0.5 s.
        world.Frames(40);
        Assert.Null(Playing(she, 3));
        // A face with shut eyes lies where others blink.
        she.PlayTalkAnimation("03");
        she.PlayLipsync("CALLNAME1");
        // The second voice follows at once and has to take the place of the first on the same
        // track.
        she.PlayLipsync("Voice");
        world.Frames(5);
        // Face gives "03" track 1, yet it is found on track 2, where no blink can cover its shut
        // eyes.
        Assert.Equal(("03", "Voice", "shut"), (Playing(she, 2), Playing(she, 3), Eyes(she)));
        she.ReturnToIdle();
        world.Frames(40);
        Assert.True(she.IsIdle(true));
        Assert.Equal(("01", "open"), (she.GetCurrentMainClipName(), Eyes(she)));
    }

    /// <summary>
    /// A callback is due once: when the face is shown, or at the latest when she is hidden. A
    /// caller waiting for a face that doesn't exist is thus not left hanging.
    /// </summary>
    [Fact]
    public void Whoever_waits_for_her_face_is_answered()
    {
        var she = Portrait();
        var answers = new List<string>();
        she.PlayTalkAnimation("02");
        she.WaitForAnimation("02", () => answers.Add("shown"));
        she.WaitForAnimation("99", () => answers.Add("never"));
        world.Frames(3);
        Assert.Equal(["shown"], answers);
        she.SceneObject.SetActive(false);
        Assert.Equal(["shown", "never"], answers);
        // She is already hidden, so the answer has to come within the call itself.
        she.WaitForAnimation("02", () => answers.Add("hidden"));
        Assert.Equal(3, answers.Count);
        she.PlayUIDefaultAnimation();
        she.SceneObject.SetActive(true);
        // Shown again for 200 frames, she must not repeat an answer already given.
        world.Frames(200);
        Assert.Equal(3, answers.Count);
    }

    [Fact]
    public void Tapped_through_a_story_the_right_ones_are_seen()
    {
        Entry.Register();
        AssetLoader.Source = new FolderSource(Path.Combine(ScreenTest.Content, "builtin"));
        var she = Portrait();
        // Reads the material anew at each call, since InitForScenario may change how she is drawn.
        Color Shown() => she.InstMaterial!.GetColor("_Color");
        var dimmed = new Color(0.38f, 0.4f, 0.54f);

        she.InitForScenario("02", ScenarioCharacterShapes.None, false);
        she.SetFadeForScenario(PortraitSpineCharacter.ScenarioCharacterFade.FADE_IN);
        // Fading in starts from alpha 0 at once, with the face already set; otherwise she would
        // flash up for a frame.
        Assert.Equal((0f, "wide"), (Shown().A, Eyes(she)));
        // Six frames are 0.1 s, enough to be in the middle of the fade.
        world.Frames(6);
        Assert.InRange(Shown().A, 0.1f, 0.9f);
        // The next line comes while she still appears: somebody else speaks.
        she.SetDimmedForOtherControl();
        world.Frames(40);
        Assert.Equal(dimmed, Shown());

        // The student leaves, and speaks again before she is gone.
        she.SetFadeForScenario(PortraitSpineCharacter.ScenarioCharacterFade.FADE_OUT);
        world.Frames(6);
        she.SetDimmedForOtherControl();
        she.InitForScenario("01", ScenarioCharacterShapes.Signal | ScenarioCharacterShapes.BlackSilhouette, false);
        // Waits past the end of the fade-out that was under way. Had InitForScenario not ended it,
        // she would be switched off by now.
        world.Frames(40);
        // Dimming must not lighten a black silhouette: the colour below is still black, not the
        // dimmed one.
        she.SetDimmedForOtherControl();
        Assert.Equal((true, Color.Black, "signal"), (she.SceneObject.ActiveSelf, Shown(), she.InstMaterial!.Shader));

        // The student leaves while another one begins to speak.
        she.InitForScenario("01", ScenarioCharacterShapes.None, false);
        she.SetFadeForScenario(PortraitSpineCharacter.ScenarioCharacterFade.FADE_OUT);
        world.Frames(3);
        she.SetDimmedForOtherControl();
        world.Frames(40);
        // A finished fade-out switches her off and leaves colour and shader plain, even though she
        // was dimmed on the way.
        Assert.Equal((false, Color.White, "skeleton"), (she.SceneObject.ActiveSelf, Shown(), she.InstMaterial.Shader));
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    /// <summary>
    /// Goes through three endings of a press: let go too early, let go after a real hold, and
    /// hidden while held.
    /// </summary>
    [Fact]
    public void Held_and_left_in_the_middle_she_is_free_again()
    {
        var she = Portrait();
        var handle = new SceneObject("handle", she.Transform).AddComponent<SkeletonHandle>();
        // Inactive while BoneName is set, so that the handle looks for its bone with the name in
        // place.
        handle.SceneObject.SetActive(false);
        handle.BoneName = "head";
        handle.SceneObject.SetActive(true);
        var hold = new SceneObject("hold", she.Transform).AddComponent<SpineDragIK>();
        hold.Bone = handle.Transform;
        hold.MinLocalPos = new(-5, -5, 0);
        hold.MaxLocalPos = new(5, 5, 0);
        hold.FollowDragSpeed01 = 0.5f;
        hold.FollowReleaseSpeed01 = 0.5f;
        hold.IngClip = new SpineClip { ClipName = "Hold", Loop = true, PlayMode = SpineClip.BehaviorType.Masked, Track = 3 };
        var touch = (ITouchHandler)hold;

        // Twenty frames, a third of a second, are too short to count as a hold; the ninety below
        // are enough.
        Press(20);
        touch.OnPress(false);
        Assert.True(she.IsInteractive());

        Press(90);
        Assert.Equal(("Hold", false), (Playing(she, 3), she.IsInteractive()));
        Assert.NotEqual(Vector2.Zero, she.SkeletonAnimation!.Skeleton!.Bones[1].World.Translation);
        touch.OnPress(false);
        Assert.True(world.Until(she.IsInteractive, 2));
        Assert.True(world.Until(() => she.IsIdle(true), 2));
        Assert.Equal(Vector3.Zero, handle.Transform.LocalPosition);

        Press(90);
        // No OnPress(false) comes in this case. Hiding her has to end the hold, free her for
        // touches and put the handle back.
        she.SceneObject.SetActive(false);
        she.SceneObject.SetActive(true);
        world.Frames(40);
        Assert.Equal((true, true, Vector3.Zero), (she.IsInteractive(), she.IsIdle(true), handle.Transform.LocalPosition));

        // The touch is reported a frame before OnPress, so that the input knows it by then. The
        // release is left to the caller, as the cases differ in it.
        void Press(int frames)
        {
            world.Frames(3);
            Input.Report(0, TouchPhase.Began, new Vector2(600, 400));
            world.Frames(1);
            touch.OnPress(true);
            world.Frames(frames);
            Input.Report(0, TouchPhase.Ended, new Vector2(600, 400));
        }
    }

    [Fact]
    public void She_answers_touches_while_nobody_keeps_her_busy()
    {
        var she = Portrait();
        var touched = 0;
        she.BodyTouchCB = () => touched++;
        ITouchHandler body = new SceneObject("body", she.Transform).AddComponent<SpineCharacterBodyTouch>();
        body.OnClick();
        she.BlockInteraction(this, true);
        // The same owner blocks twice and releases once. The last click counts again, so blocks
        // are kept by owner and not added up.
        she.BlockInteraction(this, true);
        body.OnClick();
        she.BlockInteraction(this, false);
        she.PlaySpineAnimation("wave", false);
        // Refused for another reason than the click before: the block is gone, but she is still
        // waving.
        body.OnClick();
        Assert.Equal(1, touched);
        Assert.True(world.Until(() => she.IsIdle(true), 3));
        body.OnClick();
        Assert.Equal(2, touched);
    }

    /// <summary>
    /// Without a reported attitude the point rests, and hiding the node returns it and turns the
    /// attitude sensor off.
    /// </summary>
    [Fact]
    public void A_tilted_device_moves_a_point_within_its_bounds()
    {
        var point = new SceneObject("point", new SceneObject("body").Transform).Transform;
        var node = new SceneObject("tilt");
        node.SetActive(false);
        var tilt = node.AddComponent<SpineCharacterGyro>();
        tilt.Bone = point;
        tilt.OrigLocalPos = new(0, 0, 0);
        tilt.GyroSensitivity = 10;
        tilt.GyroFollowPower01 = 0.5f;
        node.SetActive(true);
        world.Frames(3);
        Assert.Equal(Vector3.Zero, point.LocalPosition);
        Input.ReportAttitude(Quaternion.Identity);
        world.Frames(3);
        Input.ReportAttitude(Quaternion.CreateFromYawPitchRoll(0.4f, 0, 0));
        world.Frames(60);
        // A yaw of 0.4 with sensitivity 10 ends at 1 and no further. The point draws near step by
        // step, hence the rounding to three places.
        Assert.Equal((1, 0), (MathF.Round(point.LocalPosition.X, 3), MathF.Round(point.LocalPosition.Y, 3)));
        node.SetActive(false);
        Assert.Equal((Vector3.Zero, false), (point.LocalPosition, Input.IsAttitudeOn));
    }

    /// <summary>
    /// The state marked IsIdle is the one shown first, and StateAfterInteraction names the one that
    /// follows a touch.
    /// </summary>
    [Fact]
    public void A_touch_leads_a_scene_from_one_state_to_the_next()
    {
        Entry.Register();
        var template = TemplateBuilder.Build("""
            node scene
              + SpineScenePlayer  SceneAnimation=scene
              + SkeletonPlayer
              node sitting
                + SpineSceneActor  StateName=sitting IsIdle StateAfterInteraction=standing IdleTracks="0 Idle loop" InteractionTracks="1 Wave;2 Blink"
              node standing
                + SpineSceneActor  StateName=standing IdleTracks="0 Other 0.3 loop"
            """, "scene.ui");
        Assert.Empty(template.Faults);
        template.Root.GetComponent<SkeletonPlayer>()!.Data = skeleton;
        var scene = template.Create().GetComponent<SpineScenePlayer>()!;
        var (sitting, standing) = (scene.Transform.Find("sitting")!.SceneObject, scene.Transform.Find("standing")!.SceneObject);
        string? Shown(int track) => scene.SceneAnimation!.Tracks![track]?.Clip.Name;
        Assert.Equal((true, false, "Idle"), (sitting.ActiveSelf, standing.ActiveSelf, Shown(0)));
        ITouchHandler actor = sitting.GetComponent<SpineSceneActor>()!;
        actor.OnClick();
        // A second touch during the interaction must neither restart it nor skip it.
        actor.OnClick();
        world.Frames(30);
        Assert.Equal(("Wave", true), (Shown(1), sitting.ActiveSelf));
        // Seventy frames in all are about 1.17 s, just past the one second of Wave, the longer of
        // the two interaction clips.
        world.Frames(40);
        Assert.Equal((false, true, "Other", null), (sitting.ActiveSelf, standing.ActiveSelf, Shown(0), Shown(1)));
    }
}
