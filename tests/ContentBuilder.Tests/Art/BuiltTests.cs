using Zorv.Engine;

namespace Zorv.ContentBuilder.Tests;

[Collection("design tables")]
public class BuiltTests
{
    private static readonly IReadOnlyList<BuiltAsset> assets = ArtBuilder.Build();

    /// <summary>Portraits carry components of the game.</summary>
    static BuiltTests() => App.Entry.Register();

    [Fact]
    public void What_an_asset_needs_is_built_too()
    {
        // Some of it stands ready in content/assets.
        var content = new BuiltContent();
        Assert.DoesNotContain(assets.SelectMany(asset => asset.Needs).Distinct(), need => content.Find(need.ToLowerInvariant()) == null);
    }

    /// <summary>The engine reads every text that it will be given, so that no fault waits for a player.</summary>
    [Fact]
    public void The_engine_reads_everything()
    {
        // Screens ask for the game's own widgets: its tests open each of them.
        foreach (var asset in assets.Where(static asset => !asset.File.Contains("/screens-", StringComparison.Ordinal)))
        {
            var text = asset.Kind is "png" or "ogg" ? "" : File.ReadAllText(asset.File);
            switch (asset.Kind)
            {
                case "ui":
                    var template = TemplateBuilder.Build(text, asset.Address);
                    Assert.Empty(template.Faults);
                    // Some are made of lines and colliders alone.
                    Assert.True(asset.Needs.Any() == template.Assets.Any(), asset.Address);
                    EngineObject.DestroyNow(template);
                    break;
                case "clip": Assert.NotEmpty(AnimationClip.Read(text).Tracks); break;
                case "animator": Assert.NotEmpty(AnimatorController.Read(text).States); break;
                case "skeleton":
                    var skeleton = SkeletonData.Read(text);
                    Assert.NotNull(skeleton.FindClip("Idle"));
                    Assert.True(skeleton.Regions.TrueForAll(static region => region.Uv is { Z: <= 1, W: <= 1 }),
                        $"{asset.Address} is cut at the edge of its page");
                    break;
                case "particles": Assert.NotEmpty(ParticleEffectData.Read(text).Emitters); break;
                case "mesh": Assert.NotEmpty(Mesh.Read(File.ReadAllBytes(asset.File)).Triangles); break;
            }
        }
    }
}
