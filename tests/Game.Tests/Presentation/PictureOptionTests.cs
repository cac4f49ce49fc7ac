/*
 * Checks how device options and the window's shape decide the drawn picture: its size, shadows,
 * smoothing and post-processing. Tests set a window size, hand options to GraphicsManager through
 * Apply or by way of the option popup, let frames pass, and read static values of RenderPipeline
 * and Lighting. Tests about saved options initialise DeviceSaveDataRepository again to stand for a
 * new start of the game. The static values outlive a single call, so the order of steps within a
 * test matters.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class PictureOptionTests : ScreenTest
{
    private static (int, int, int, int) Sizes =>
        (RenderPipeline.RenderWidth, RenderPipeline.RenderHeight, RenderPipeline.InterfacePass.PassSettings.UIRenderWidth,
            RenderPipeline.InterfacePass.PassSettings.UIRenderHeight);

    /// <summary>
    /// Fields not named here keep the defaults of a new DeviceOption, so one call does not build on
    /// the last.
    /// </summary>
    private void Apply(Resolution resolution, AntiAliasing smoothing = AntiAliasing.Off, ToggleValue post = ToggleValue.On)
    {
        GraphicsManager.Instance.ApplyOptions(new DeviceOption
        {
            Resolution = resolution,
            AntiAliasing = smoothing,
            AllowPostProcess = post
        });
        World.Frames(2);
    }

    /// <summary>
    /// The 4:3 window keeps the area rather than a side: 832 x 624 is 519,168 pixels against
    /// 518,400 for 960 x 540. The wider 2400 x 1080 keeps its short side at 540, and the upright
    /// window gives the same numbers turned round.
    /// </summary>
    [Theory]
    [InlineData(2400, 1080, 1200, 540, 1600, 720)]
    [InlineData(2048, 1536, 832, 624, 1108, 830)]
    [InlineData(1280, 720, 960, 540, 1280, 720)]
    [InlineData(1080, 2400, 540, 1200, 720, 1600)]
    public void The_game_may_be_drawn_smaller_than_the_interface(int width, int height, int gameWidth, int gameHeight, int uiWidth,
        int uiHeight)
    {
        Screen.Resize(width, height);
        Apply(Resolution.Normal);
        var (game, gameHigh, ui, uiHigh) = Sizes;
        // Even sides, one step up or down.
        Assert.InRange(game, gameWidth - 2, gameWidth + 2);
        Assert.InRange(gameHigh, gameHeight - 2, gameHeight + 2);
        Assert.InRange(ui, uiWidth - 2, uiWidth + 2);
        Assert.InRange(uiHigh, uiHeight - 2, uiHeight + 2);
    }

    [Theory]
    [InlineData(1000, 400, true, false)]
    [InlineData(1280, 720, false, false)]
    [InlineData(1000, 1000, false, true)]
    public void A_window_of_another_shape_has_its_bars_from_the_start(int width, int height, bool besides, bool above)
    {
        // The old manager goes before the resize, so the one met through Instance below finds the
        // window already in its new shape. No frame runs between that and the check.
        Manager.Release();
        World.Frames(1);
        Screen.Resize(width, height);
        var bars = UIManager.Instance.LetterBox!;
        Assert.Equal((besides, above), (bars.rightBox.SceneObject.ActiveSelf, bars.topBox.SceneObject.ActiveSelf));
    }

    [Fact]
    public void Options_reach_the_picture_at_once_and_tell_when_its_size_changes()
    {
        Screen.Resize(1920, 1080);
        var told = 0;
        GraphicsManager.Instance.OnScreenResolutionChanged += () => told++;
        Apply(Resolution.Low, AntiAliasing.High);
        Assert.Equal((1, 1024, true, true),
            (told, Lighting.ShadowResolution, RenderPipeline.HasSmoothEdges, RenderPipeline.AllowsPostProcessing));
        // Same resolution as before, so told stays at 1 while only the smoothing changes.
        Apply(Resolution.Low, AntiAliasing.Low, ToggleValue.On);
        Assert.Equal((1, false, true), (told, RenderPipeline.HasSmoothEdges, RenderPipeline.SmoothesPicture));
        // SmoothesPicture turns false although AntiAliasing is still Low, because post-processing
        // is off.
        Apply(Resolution.VeryHigh, AntiAliasing.Low, ToggleValue.Off);
        Assert.Equal((2, 2048, false, false),
            (told, Lighting.ShadowResolution, RenderPipeline.SmoothesPicture, RenderPipeline.AllowsPostProcessing));
        Assert.Equal((1920, 1080, 1920, 1080), Sizes);
    }

    [Fact]
    public void What_a_player_chooses_is_drawn_at_once_and_after_the_next_start()
    {
        Screen.Resize(1920, 1080);
        SampleBattle.LoadTables();
        DeviceSaveDataRepository.Instance.Initialize();
        ClientSaveDataRepository.Instance.Initialize();
        GraphicsManager.Instance.Initialize();
        var popup = Open<UIPopup_Option>();
        popup.TabController.SetTab(OptionTab.Graphic);
        World.Frames(2);
        Choose(OptionType.AntiAliasing, (int)AntiAliasing.High);
        Assert.True(RenderPipeline.HasSmoothEdges);
        Choose(OptionType.AllowPostProcess, (int)ToggleValue.Off);
        Assert.False(RenderPipeline.HasSmoothEdges, "anti-aliasing goes with post-processing");
        Choose(OptionType.Resolution, (int)Resolution.Low);
        Choose(OptionType.AllowPostProcess, (int)ToggleValue.On);
        Choose(OptionType.AntiAliasing, (int)AntiAliasing.Low);
        AssertChosen();
        Manager.Close<UIPopup_Option>();
        World.Frames(60);

        // Stands for a restart: the manager is destroyed and the smoothing flag cleared by hand,
        // so a true value afterwards has to come from the saved options.
        EngineObject.DestroyNow(GraphicsManager.Instance.SceneObject);
        RenderPipeline.SmoothesPicture = false;
        DeviceSaveDataRepository.Instance.Initialize();
        GraphicsManager.Instance.Initialize();
        World.Frames(2);
        AssertChosen();

        void Choose(OptionType option, int choice)
        {
            // Inactive rows are searched too, and Single throws unless exactly one has the option.
            // The enum's number serves as the toggle's index.
            var row = (UIPopup_Option_Toggle)popup.GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true)
                .Single(row => row.OptionType == option);
            row.Toggle[choice].Value = true;
            World.Frames(2);
        }

        static void AssertChosen() => Assert.Equal((480, 720, 1024, true, false),
            (RenderPipeline.RenderHeight, RenderPipeline.InterfacePass.PassSettings.UIRenderHeight, Lighting.ShadowResolution,
                RenderPipeline.SmoothesPicture, RenderPipeline.HasSmoothEdges));
    }

    [Theory]
    [InlineData("llvmpipe (LLVM 19, 256 bits)", Resolution.High, "without a card nobody had chosen the smaller picture")]
    [InlineData("Radeon", Resolution.Normal, "with one the player had")]
    [InlineData("", Resolution.Normal, "the window is not yet open, and the next start asks again")]
    public void An_older_devices_picture_is_raised_once(string device, Resolution expected, string why)
    {
        File.WriteAllText(Path.Combine(Folders.Persistent, nameof(DeviceOption)), """{"IsInitialized":true,"Resolution":2}""");
        Machine.GraphicsDevice = device;
        try
        {
            Assert.Equal(expected, Start());
            Assert.True(DeviceOption.IsSettled == (device != ""), why);
            var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
            // For the first row this undoes the raise, and the second start must not raise it
            // again.
            option.Resolution = Resolution.Normal;
            option.Save();
            Assert.True(Start() == Resolution.Normal, "a later choice stays");
        }
        finally
        {
            Machine.GraphicsDevice = "";
        }

        static Resolution Start()
        {
            // Initialising again stands for a new start, so what is returned is the stored option
            // after RaisePicture has had its say.
            DeviceSaveDataRepository.Instance.Initialize();
            var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
            option.RaisePicture();
            return option.Resolution;
        }
    }

    [Fact]
    public void Of_several_shadow_distances_the_newest_holds_until_it_is_released()
    {
        var (near, far) = (new RenderPipelineConfigData { SetShadowDistance = true, ShadowDistance = 30 },
            new RenderPipelineConfigData { SetShadowDistance = true, ShadowDistance = 70 });
        var (graphics, before) = (GraphicsManager.Instance, Lighting.ShadowDistance);
        graphics.SetPipelineConfigData(near);
        graphics.SetPipelineConfigData(far);
        Assert.Equal(70, Lighting.ShadowDistance);
        graphics.ReleasePipelineConfigData(far);
        // The second release must do nothing; if it took the top entry, near would go and 30 would
        // be lost.
        graphics.ReleasePipelineConfigData(far);
        Assert.Equal(30, Lighting.ShadowDistance);
        graphics.ReleasePipelineConfigData(near);
        Assert.Equal(before, Lighting.ShadowDistance);
    }
}
