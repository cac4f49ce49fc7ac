using System.Diagnostics;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Screens;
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

    /// <summary>As a player has it after everything was loaded.</summary>
    public static void BeginWithSound()
    {
        GameLoop.Reset();
        Entry.Register();
        var content = new BuiltContent();
        AssetLoader.Source = content;
        MediaService.Unpatched = key => content.Find(key.ToLowerInvariant())?.Location;
        Folders.BuiltIn = WorldBuilder.PackBuiltIn();
        SampleBattle.LoadTables();
        ScreenShots.Begin();
    }

    /// <summary>The lobby stands, its student has greeted, and everything that was loaded late is there.</summary>
    public static void EnterLobby()
    {
        UIManager.Instance.OpenAsync<UILobby>();
        Until(static () => UIManager.Instance.GetOpened<UILobby>() is { SceneObject.ActiveSelf: true } && UIManager.CanInputLayer.CanInput);
        Pass(600);
    }

    public static void GoHome()
    {
        UIManager.Instance.ToLobby(null);
        Until(static () => UIManager.Instance.UIStack is [UILobby { IsAnimationEnd: true, Container.SpineCharacter: not null }]
            && UIManager.CanInputLayer.CanInput);
    }

    public static void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(1 / 60f);
    }

    /// <summary>Much comes from other threads.</summary>
    public static void Until(Func<bool> isThere)
    {
        for (var watch = Stopwatch.StartNew(); !isThere(); Thread.Yield())
        {
            if (watch.Elapsed.TotalSeconds > 60)
                throw new TimeoutException($"It does not come: {UIManager.CanInputLayer.GetInputLayerString()}; "
                    + string.Join(", ", UIManager.Instance.UIStack.Select(static screen => screen.Name)));
            Pass(1);
        }
    }

    /// <summary>How many frames allocate nothing while the player only looks, and what one takes.</summary>
    public static (int Silent, double Milliseconds) Rest(int frames)
    {
        var (silent, watch) = (0, Stopwatch.StartNew());
        for (var i = 0; i < frames; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.Frame(1 / 60f);
            silent += GC.GetAllocatedBytesForCurrentThread() == before ? 1 : 0;
        }
        return (silent, watch.Elapsed.TotalMilliseconds / frames);
    }

    /// <summary>What a frame costs while time hardly passes, so that nothing comes, is due or ends.</summary>
    public static (double Milliseconds, long Bytes) Still(int frames)
    {
        var (bytes, watch) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.StartNew());
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(0.00002f);
        return (watch.Elapsed.TotalMilliseconds / frames, (GC.GetAllocatedBytesForCurrentThread() - bytes) / frames);
    }

    /// <summary>What is kept while nothing loads: a large picture weighs more while it is read than all that screens may leave.</summary>
    public static long Memory()
    {
        AssetLoader.UnloadUnused();
        Pass(10);
        Until(static () => !AssetLoader.IsBusy);
        return GC.GetTotalMemory(forceFullCollection: true);
    }
}
