/*
 * Draws all particles of an effect from one geometry that is built anew at every draw. Write adds
 * a quad in world space for each particle, emitter by emitter; then everything is uploaded at
 * once, and each emitter's stretch is drawn with its own picture and blending. Both loops have to
 * take the emitters in the same order, as `first` only counts particles.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Draws the particles of its object's effect. `ParticleEffect` adds one by itself.</summary>
public sealed class ParticleRenderer : Renderer
{
    /// <summary>By how many times its half size a particle is drawn nearer, and the share of its distance at most.</summary>
    private const float Nearer = 1.75f, MostNearer = 0.08f;

    /// <summary>So much for rings that lie on the ground.</summary>
    private const float AboveGround = 0.12f;

    private readonly FlatGeometry geometry = new();
    private readonly PictureLoads pictures = new();
    private ParticleEffect? effect;
    private ParticleEffectData? data;

    protected override Material UsualMaterial => Material.Particle;

    protected internal override void OnCreate() => effect = GetComponent<ParticleEffect>();

    protected internal override void OnDestroy()
    {
        pictures.Release();
        DestroyNow(geometry);
    }

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        if (effect == null)
            return;
        if (!ReferenceEquals(data, effect.Data))
        {
            // Only another data object leads here. Room is made for four corners a particle, and
            // emitters without a picture are left out of the list.
            data = effect.Data;
            geometry.Reserve(effect.Emitters.Sum(static emitter => emitter.MostAtOnce) * 4);
            pictures.Ask(data?.Emitters.Select(static emitter => emitter.Picture).Where(static address => address != "") ?? []);
        }
        geometry.VertexCount = 0;
        var emitters = effect.Emitters;
        for (var i = 0; i < emitters.Count; i++)
            foreach (ref readonly var particle in emitters[i].Particles)
                Write(particle, emitters[i], view);
        if (geometry.VertexCount == 0)
            return;
        geometry.Upload(device);
        var call = new DrawCall { Material = CurrentMaterial, Overrides = Overrides, World = Matrix4x4.Identity, Tint = Color.White };
        var (first, picture) = (0, 0);
        for (var i = 0; i < emitters.Count; i++)
        {
            var emitter = emitters[i];
            // Counts only emitters with an address, as Ask got them: after "a" and "", the emitter
            // with "b" takes pictures[1].
            call.Texture = emitter.Data.Picture == "" ? Texture.White : pictures[picture++];
            call.Blend = emitter.Data.Additive ? BlendMode.Additive : null;
            // Nothing is shown until the picture is there.
            if (call.Texture is not null && emitter.Particles.Length > 0)
                geometry.DrawQuads(device, ref call, first, emitter.Particles.Length);
            // Emitters that weren't drawn count too, as their quads are in the geometry all the
            // same.
            first += emitter.Particles.Length;
        }
    }

    private void Write(in Particle particle, ParticleEmitter emitter, in ViewPoint view)
    {
        var from = emitter.Data;
        var (place, speed) = (particle.Position, particle.Velocity);
        var size = particle.Size / 2;
        if (!from.InWorld)
        {
            place = Transform.ToWorld(place);
            speed = Vector3.TransformNormal(speed, Transform.World);
            // The object's X scale serves for both sides of the quad.
            size *= Transform.WorldScale.X;
        }
        var (across, up) = (view.Right, view.Up);
        if (from.Facing == ParticleFacing.Flat)
        {
            // The emitter's turn works first, then the object's.
            var turn = Transform.Rotation * emitter.Turn;
            across = Vector3.Transform(Vector3.UnitX, turn);
            up = Vector3.Transform(Vector3.UnitY, turn);
        }
        // What hardly moves has no direction to follow; it faces the camera and is turned by its
        // Rotation below.
        if (from.Facing == ParticleFacing.Movement && speed.LengthSquared() > 1e-8f)
        {
            // The picture's upper edge leads.
            up = Vector3.Normalize(speed);
            var side = Vector3.Cross(up, view.Forward);
            // The cross product vanishes when the particle flies straight along the view.
            across = side.LengthSquared() > 1e-8f ? Vector3.Normalize(side) : view.Right;
            across = across * size;
            // The whole length becomes Size + speed * Stretch: size 0.2, speed 4 and Stretch 0.5
            // make 2.2.
            up = up * (size + speed.Length() * from.Stretch / 2);
        }
        else
        {
            var (sin, cos) = MathF.SinCos(particle.Rotation * (MathF.PI / 180));
            (across, up) = ((across * cos + up * sin) * size, (up * cos - across * sin) * size);
        }
        // What faces the camera comes towards it, or the ground and bodies would cut it in half.
        var nearer = from.Facing == ParticleFacing.Flat ? AboveGround : size * Nearer;
        // The cap keeps near particles from leaping at the camera: half size 1 asks for 1.75, but
        // at depth 5 it gets only 0.4.
        place -= view.Forward * Math.Min(nearer, Vector3.Dot(place - view.Position, view.Forward) * MostNearer);
        var frames = Math.Max(1, from.Columns * from.Rows);
        // Share 1 would lead past the last frame, hence the limit. On a sheet of 4 columns and 2
        // rows, Share 0.7 gives frame 5, whose corner is (0.25, 0.5).
        var frame = Math.Min(frames - 1, (int)(particle.Share * frames));
        var cell = new Vector2(1f / Math.Max(1, from.Columns), 1f / Math.Max(1, from.Rows));
        var corner = new Vector2(frame % Math.Max(1, from.Columns), frame / Math.Max(1, from.Columns)) * cell;
        var color = particle.Color.ToBytes();
        var corners = geometry.AddQuad();
        // Uv's Y runs downwards, so the lower corners take the cell's greater one.
        corners[0] = new QuadVertex { Position = place - across - up, Uv = corner + new Vector2(0, cell.Y), Color = color };
        corners[1] = new QuadVertex { Position = place + across - up, Uv = corner + cell, Color = color };
        corners[2] = new QuadVertex { Position = place + across + up, Uv = corner + new Vector2(cell.X, 0), Color = color };
        corners[3] = new QuadVertex { Position = place - across + up, Uv = corner, Color = color };
    }
}
