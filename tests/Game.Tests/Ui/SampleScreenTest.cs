/*
 * Puts a test into the sample world: the constructor joins the test's own screens with the shared
 * built content, then loads tables and saves, and the class fixture puts tables, atlas and
 * language back once the class is done.
 */
using Zorv.ContentBuilder;

namespace Zorv.Game.Tests;

/// <summary>The sample world's tables, texts and pictures.</summary>
public sealed class SampleWorld : IDisposable
{
    public AssetSource Assets => BuiltContent.First;

    public void Dispose()
    {
        DataManager.Initialize();
        SpriteAtlas.Default = null;
        GameSetting.Language = Language.Kr;
    }
}

/// <summary>Screens in the sample world.</summary>
public abstract class SampleScreenTest : ScreenTest, IClassFixture<SampleWorld>
{
    protected SampleScreenTest(SampleWorld sample)
    {
        AssetLoader.Source = new CombinedSource(Screens, sample.Assets);
        SampleBattle.LoadTables();
        SampleAccount.LoadSaves();
        ScreenLooks.Prepare();
    }
}
