/*
 * Checks how a skeleton is posed by clips and turned into a mesh, on a small one built in code: a
 * root, an arm 10 to its right, a picture on the arm and a triangle bound to both bones. Tracks
 * mix the clips and Apply writes the result into the skeleton; UpdateWorld must follow before a
 * mesh is built from it. The track test reads the bones' own values, so it does without that last
 * step.
 */
using System.Numerics;

namespace Zorv.Engine.Tests;

public class SkeletonTests
{
    private readonly SkeletonData data = new()
    {
        DefaultMix = 0,
        Bones = [new() { Name = "root" }, new() { Name = "arm", Parent = 0, Position = new(10, 0) }],
        Slots = [new() { Name = "hand", Bone = 1, Attachment = "open" }, new() { Name = "skin", Bone = 0, Attachment = "mesh" }],
        Regions = [new() { Name = "open", Uv = new(0, 0, 0.5f, 1) }, new() { Name = "shut", Uv = new(0.5f, 0, 1, 1) },
            new() { Name = "mesh", Uv = new(0, 0, 1, 1) }],
        Clips =
        [
            new() { Name = "lift", Duration = 1, Bones = [new() { Bone = 1, Rotation = Curve.Constant(90) }] },
            new() { Name = "push", Duration = 2, Bones = [new() { Bone = 1, X = Curve.Constant(20) }],
                Slots = [new() { Slot = 0, Attachments = [new(0, "shut")] }], Events = [new(0.5f, "Talk")] },
        ],
    };

    public SkeletonTests()
    {
        // The skin is filled in two steps, because Bind needs a skeleton made from the data to
        // work out the weights of the mesh. Check comes last, when the data is complete.
        data.Skins.Add(new() { Attachments = [new() { Name = "open", Size = new(4, 2) }, new() { Name = "shut", Size = new(2, 2) }] });
        var setup = new Skeleton(data);
        data.Skins[0].Attachments.Add(new()
        {
            Name = "mesh",
            Slot = 1,
            Uvs = [new(0, 0), new(1, 0), new(0.5f, 1)],
            Triangles = [0, 1, 2],
            Weights = [setup.Bind(new(0, 0), (0, 1)), setup.Bind(new(12, 0), (0, 0.5f), (1, 0.5f)), setup.Bind(new(12, 2), (1, 1))],
        });
        data.Check();
    }

    [Fact]
    public void Meshes_follow_their_bones_and_pictures_their_slot()
    {
        var skeleton = new Skeleton(data);
        var tracks = new SkeletonTracks(data);
        tracks.Set(0, "lift", true);
        tracks.Apply(skeleton);
        skeleton.UpdateWorld();
        var mesh = new SkeletonMesh();
        mesh.Build(skeleton);
        // The picture gives 4 vertices and 6 indices, the triangle 3 and 3.
        Assert.Equal((7, 9, 1), (mesh.VertexCount, mesh.IndexCount, mesh.Parts.Count));
        // The picture is 4 wide and 2 high and stands upright on the arm's end.
        Near(new(9, -2), mesh.Positions[0]);
        Near(new(11, 2), mesh.Positions[2]);
        Near(new(0, 0), mesh.Positions[4]);
        // Half of this vertex stays at (12, 0) with the root, and half turns with the arm to (10,
        // 2), which makes (11, 1).
        Near((new Vector2(12, 0) + new Vector2(10, 2)) / 2, mesh.Positions[5]);
        // Bound to the arm alone, 2 right and 2 up from its joint; the quarter turn makes that 2
        // left and 2 up of (10, 0).
        Near(new(8, 2), mesh.Positions[6]);
    }

    [Fact]
    public void Tracks_queue_mix_fade_and_tell()
    {
        var log = new List<string>();
        var skeleton = new Skeleton(data);
        var tracks = new SkeletonTracks(data);
        tracks.Event += (_, item) => log.Add(item.Name);
        var first = tracks.Set(0, "lift", false)!;
        first.Completed += _ => log.Add("complete");
        first.Ended += _ => log.Add("end");
        var second = tracks.Queue(0, "push", false, mix: 0.5f)!;
        second.Started += _ => log.Add("start");

        // The fade ends when the first clip does.
        Run(0.75f);
        // Push starts at 0.5, so at 0.75 the mix is half done: 90 becomes 45, and the curve's 20,
        // which is added to the arm's own 10, counts for 10.
        Assert.Equal(45, skeleton.Bones[1].Rotation, 0.01f);
        Assert.Equal(20, skeleton.Bones[1].Position.X, 0.01f);
        Run(0.3f);
        Assert.Equal((0, 30), (skeleton.Bones[1].Rotation, skeleton.Bones[1].Position.X));
        Assert.Equal("shut", skeleton.Slots[0].Attachment!.Name);
        Assert.Equal("start Talk complete end", string.Join(' ', log));

        // Fades to the setup pose: half way the added 20 is down to 10, and after the end the
        // track is empty.
        tracks.SetEmpty(0, 0.5f);
        Run(0.25f);
        Assert.Equal(20, skeleton.Bones[1].Position.X, 0.01f);
        Run(0.3f);
        Assert.Null(tracks[0]);
        Assert.Equal(10, skeleton.Bones[1].Position.X);

        // Cleared in the middle of a fade, both are over.
        var over = 0;
        foreach (var clip in new[] { "lift", "push" })
            tracks.Set(0, clip, true, mix: 0.5f)!.Disposed += _ => over++;
        tracks.Clear();
        Assert.Equal(2, over);

        // Hidden in the middle of one, only the new clip goes on.
        foreach (var clip in new[] { "lift", "push" })
            tracks.Set(0, clip, true, mix: 0.5f)!.Disposed += _ => over++;
        tracks.EndFading();
        // The count goes on from 2, so 3 means that lift alone was disposed.
        Assert.Equal((3, "push"), (over, tracks[0]!.Clip.Name));

        void Run(float seconds)
        {
            // Stops at a small remainder instead of 0, as taking off 0.05f repeatedly leaves a
            // rounding error that could cost an extra step.
            for (var left = seconds; left > 1e-4f; left -= 0.05f)
                tracks.Update(0.05f);
            tracks.Apply(skeleton);
        }
    }

    private static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 1e-3f, $"expected {expected}, got {actual}");
}
