/*
 * Checks how pictures and particles get their textures from the asset loader and hold on to them.
 * Pictures replaces the loader's source with one that knows a few addresses, so a test decides
 * which loads succeed. LoadNow finishes a load at once, and tests use it to have a texture ready
 * beforehand or to complete a load that a picture is still waiting for.
 */
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class PictureTests : InterfaceTest
{
    private sealed class Pictures(params string[] addresses) : AssetSource
    {
        /// <summary>
        /// One white pixel serves all addresses. Textures therefore differ by instance and not by
        /// content.
        /// </summary>
        private static readonly byte[] Dot = new PictureFile(1, 1, [255, 255, 255, 255]).ToPng();

        /// <summary>
        /// Null makes the load of that address fail, which is how gone and lost lead to the
        /// fallback.
        /// </summary>
        public override AssetEntry? Find(string address) => addresses.Contains(address) ? new AssetEntry(address, "png", "") : null;
        public override IEnumerable<AssetEntry> WithLabel(string label) => [];
        public override byte[] Read(AssetEntry entry) => Dot;
    }

    public PictureTests() => AssetLoader.Source = new Pictures("good", "error");

    [Fact]
    public void Every_request_is_answered_once_with_what_is_shown()
    {
        // Loaded first, so that the requests below can be answered without running a frame.
        var (good, error) = (AssetLoader.LoadNow("good").As<Texture>(), AssetLoader.LoadNow("error").As<Texture>());
        var picture = Add<Picture>(Screen1.Transform, default, new(10));
        var answers = new List<Texture?>();
        picture.Load("good", "", answers.Add);
        picture.Load("gone", "", answers.Add);
        picture.Load("gone", "", answers.Add);
        picture.Load("lost", "error", answers.Add);
        picture.Load("lost", "error", answers.Add);
        // A failed load without a fallback answers null, and one with a fallback answers the
        // fallback's texture. Asking again for the same address still brings an answer, hence five
        // entries for five calls.
        Assert.Equal([good, null, null, error, error], answers);

        // A request from within the answer is the newer one, even when all is there at once.
        picture.Load("gone", "error", _ => picture.Load("good", "", null));
        // The inner request must win: if the outer one wrote its result after calling back, the
        // picture would end on gone.
        Assert.Equal(("good", good), (picture.Address, picture.Texture));
        picture.Load("gone", "error", null);
        // Address keeps what was asked for even while the fallback is shown.
        Assert.Equal(("gone", error), (picture.Address, picture.Texture));
    }

    [Fact]
    public void Another_ones_face_is_gone_while_her_own_loads()
    {
        AssetLoader.Source = new Pictures("ren", "pell");
        var ren = AssetLoader.LoadNow("ren").As<Texture>();
        var picture = Add<Picture>(Screen1.Transform, default, new(10));
        picture.LoadAnew("ren", "");
        Assert.Same(ren, picture.Texture);
        picture.LoadAnew("pell", "");
        // Unlike ren, pell has not been loaded yet, so LoadAnew clears the old texture instead of
        // leaving it up during the wait.
        Assert.Null(picture.Texture);
        var pell = AssetLoader.LoadNow("pell").As<Texture>();
        // No frame runs in between: finishing the load hands the texture to the waiting picture
        // directly.
        Assert.Same(pell, picture.Texture);
    }

    /// <summary>A popup that opens again is filled before it is shown.</summary>
    [Fact]
    public void A_hidden_picture_shows_its_new_address_once_it_appears()
    {
        var picture = Add<Picture>(Screen1.Transform, default, new(10));
        picture.Address = "good";
        picture.SceneObject.SetActive(false);
        picture.Address = "error";
        picture.SceneObject.SetActive(true);
        Assert.Same(AssetLoader.LoadNow("error").As<Texture>(), picture.Texture);
    }

    [Fact]
    public void Particles_keep_a_picture_that_was_given_back_too_often()
    {
        using var device = new RecordingDevice();
        var load = AssetLoader.LoadNow("good");
        var picture = load.Result;
        new SceneObject("effect")
            .AddComponent<ParticleEffect>().Data =
                new ParticleEffectData { Emitters = [new() { Picture = "good", Loop = true, Rate = 100 }] };
        new SceneObject("camera").AddComponent<Camera>();
        Assert.True(IsDrawn());
        // Releases until the handle is invalid, which gives back more than this test took. The
        // effect must still have its picture after UnloadUnused.
        while (load.IsValid)
            load.Release();
        AssetLoader.UnloadUnused();
        Assert.True(IsDrawn());

        bool IsDrawn()
        {
            World.Frames(5);
            // Forgets the earlier calls, so that a draw from the first check cannot satisfy the
            // second one.
            device.Forget();
            RenderPipeline.Draw();
            return device.Calls.Exists(seen => ReferenceEquals(seen.Call.Texture, picture));
        }
    }
}
