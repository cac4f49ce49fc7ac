using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class OpenerTests : ScreenTest
{
    [Fact]
    public void A_shortcut_opens_its_screen_or_steers_the_open_one()
    {
        Screens.Add("ui/UISchoolDungeonStageSelect", "ui",
            "screen UISchoolDungeonStageSelect:UIShortcutTarget  IsAddStack\n  plain ground  size=400x400\n");
        UIOpenerBase shortcut = new SchoolDungeonStageUIOpener(31, new ParcelKeyPair(ParcelType.Item, 7), 12);
        shortcut.OpenUI();
        Assert.True(World.Until(() => Manager.Get("UISchoolDungeonStageSelect") is { IsAnimationEnd: true }, 5),
            string.Join("; ", World.Lines));
        var screen = (UIShortcutTarget)Manager.Get("UISchoolDungeonStageSelect")!;
        Assert.Equal(["data 31", "opened", "shortcut 31"], screen.Heard);
        Assert.Equal((new ParcelKeyPair(ParcelType.Item, 7), 12), (TooltipTargetParcel.Parcel, TooltipTargetParcel.TargetCount));

        new SchoolDungeonStageUIOpener(32, ParcelKeyPair.Empty, 0).OpenUI();
        Assert.Equal(["data 32", "shortcut 32"], screen.Heard[3..]);
        Assert.Equal(ParcelType.None, TooltipTargetParcel.Parcel.Type);
    }

    [Fact]
    public void A_shortcut_to_a_screen_that_is_missing_blocks_nobody()
    {
        UIOpenerBase.OpenUI("");
        UIOpenerBase.OpenUI("UINowhere");
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput, 3), UIManager.CanInputLayer.GetInputLayerString());

        // Nor does one to a screen that can't be set up.
        Screens.Add("ui/UIShortcutTarget", "ui", "screen UIShortcutTarget\n  plain ground  size=400x400\n");
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        new LostOpener().OpenUI();
        Assert.True(World.Until(() => Manager.IsLoaded<UIShortcutTarget>() && UIManager.CanInputLayer.CanInput, 3),
            UIManager.CanInputLayer.GetInputLayerString());
    }

    private sealed class LostOpener() : UIOpenerBase(0)
    {
        public override void OpenUI() =>
            SetUpAndOpen<UIShortcutTarget>(static _ => throw new InvalidOperationException("There is nothing to show."));
    }

    [Theory]
    [InlineData(false, null, 0, true, "the sub-event never took over")]
    [InlineData(false, false, 0, true, "it did not either")]
    [InlineData(false, true, 1, false, "it took over an hour ago")]
    [InlineData(false, true, 30, true, "it took over yesterday")]
    [InlineData(true, true, 1, true, "the sub-event is on")]
    [InlineData(true, null, 0, false, "the sub-event is off")]
    public void An_event_and_its_sub_event_take_turns(bool isSub, bool? isChanged, int hoursAgo, bool isOn, string why)
    {
        var now = new DateTime(2026, 3, 5, 12, 0, 0);
        var change = isChanged is bool flag ? new EventContentChangeDB { ChangeFlag = flag, LastUpdateDate = now.AddHours(-hoursAgo) }
            : null;
        Assert.True(isOn == EventStageUIOpener.IsOn(isSub, change, now), why);
    }
}

public sealed class UIShortcutTarget : UIFirst
{
    public void SetData(long stageId) => Heard.Add($"data {stageId}");

    public void SetData(SchoolDungeonType type) => Heard.Add($"data {type}");

    public void ApplyShortcut(long stageId) => Heard.Add($"shortcut {stageId}");
}
