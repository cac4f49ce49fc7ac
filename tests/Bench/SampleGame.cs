using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Ui;

namespace Zorv.Bench;

/// <summary>The game without a window or a server, ready to open its screens.</summary>
internal static class SampleGame
{
    public static void Begin()
    {
        GameLoop.Reset();
        Entry.Register();
        SampleBattle.LoadTables();
        AssetLoader.Source = new BuiltContent();
        ScreenLooks.Prepare();
    }
}
