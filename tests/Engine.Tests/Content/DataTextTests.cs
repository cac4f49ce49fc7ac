/*
 * Writes clips, skeletons and effects as text, reads them back and compares. Equal text after a
 * second `Write` shows that nothing changed on the way, but it can't show what `Write` leaves out
 * both times. Each test therefore also looks at some values of the object that was read. The
 * skeleton test goes further: it has a modifier applied while reading and a wrong bone number
 * refused.
 */
using System.Numerics;

namespace Zorv.Engine.Tests;

public class DataTextTests
{
    [Fact]
    public void A_clip_survives_its_text()
    {
        // The length isn't set; the 1 expected below comes from the last keys.
        var clip = new AnimationClip { Name = "Walk", Wrap = WrapMode.Loop }
            .Add("hips/leg", "angles", Curve.Linear((0, 0), (0.5f, 30), (1, 0)), Curve.Constant(0), Curve.Smooth((0, 1), (1, 2)))
            .Add("", "active", Curve.Steps((0, 1), (0.5f, 0)));
        clip.Events.Add(new ClipEvent { Time = 0.5f, Operation = "Step", Argument = "left" });

        var text = clip.Write();
        var back = AnimationClip.Read(text);

        Assert.Equal(text, back.Write());
        Assert.Equal(("Walk", 1, WrapMode.Loop, 2), (back.Name, back.Length, back.Wrap, back.Tracks.Count));
        // 0.49 and 0.5 lie on either side of the step from 1 to 0, so a key that shifted slightly
        // in the text would be noticed.
        foreach (var time in new[] { 0, 0.2f, 0.49f, 0.5f, 0.8f, 1 })
            for (var i = 0; i < 2; i++)
                for (var c = 0; c < clip.Tracks[i].Curves.Length; c++)
                    Assert.Equal(clip.Tracks[i].Curves[c].At(time), back.Tracks[i].Curves[c].At(time), 1e-5f);
        Assert.Equal("left", back.Events[0].Argument);
    }

    [Fact]
    public void A_skeleton_survives_its_text_and_a_broken_one_is_refused()
    {
        // Parts refer to each other by position or by name: the slot's bone 1 is "head", and
        // "closed" is looked up in the skin. The null at 0.5 must come back as null and not as an
        // empty name.
        var data = new SkeletonData
        {
            Name = "Ren",
            Pages = ["ren.png"],
            Bones = [new() { Name = "root" }, new() { Name = "head", Parent = 0, Position = new(0, 100) }],
            Slots = [new() { Name = "mouth", Bone = 1, Attachment = "closed" }],
            Skins = [new() { Attachments = [new() { Name = "closed", Size = new(20, 10) }] }],
            Clips = [new() { Name = "Talk", Duration = 1, Slots = [new() { Attachments = [new(0, "closed"), new(0.5f, null)] }],
                Events = [new(0.2f, "Talk", "hi", 3)] }],
        };
        var back = SkeletonData.Read(data.Write());
        Assert.Equal(data.Write(), back.Write());
        Assert.Equal((new Vector2(0, 100), 0), (back.Bones[1].Position, back.Bones[1].Parent));
        Assert.Equal([new(0, "closed"), new(0.5f, null)], back.Clips[0].Slots[0].Attachments!);
        Assert.Equal(new SkeletonEvent(0.2f, "Talk", "hi", 3), back.Clips[0].Events[0]);

        // Must come before the reading, which has to find the class `Blinker` from the text.
        ContentTypes.Add(typeof(Blinker).Assembly);
        data.Modifiers.Add(new Blinker { Name = "eyes", Slot = "mouth" });
        // Reading applies the modifier, so its clip follows "Talk" at index 1. `data` itself still
        // has just the one clip.
        Assert.Equal("Blink mouth", SkeletonData.Read(data.Write()).Clips[1].Name);

        // There are only the bones 0 and 1.
        data.Slots[0].Bone = 7;
        Assert.Throws<FormatException>(() => SkeletonData.Read(data.Write()));
    }

    [Fact]
    public void An_effect_survives_its_text()
    {
        var effect = new ParticleEffectData
        {
            Name = "Hit",
            Emitters = [new() { Rate = 20, Color = new(1, 0, 0, 0.2f), Bursts = [new(0.1f, 5)], EndColor = Color.Black,
                SizeOverLife = Curve.Linear((0, 1), (1, 0)) }],
        };
        var back = ParticleEffectData.Read(effect.Write());
        Assert.Equal(effect.Write(), back.Write());
        // The size falls from 1 to 0 over a life, so halfway it is 0.5.
        Assert.Equal((new ParticleBurst(0.1f, 5), Color.Black, 0.5f),
            (back.Emitters[0].Bursts[0], back.Emitters[0].EndColor!.Value, back.Emitters[0].SizeOverLife!.At(0.5f)));
    }

    /// <summary>
    /// Adds a clip named after its slot, which proves two things at once: that `Apply` was called,
    /// and that the property came through the text.
    /// </summary>
    private sealed class Blinker : SkeletonModifier
    {
        public string Slot { get; set; } = "";

        public override void Apply(SkeletonData data) => data.Clips.Add(new() { Name = $"Blink {Slot}" });
    }
}
