/*
 * Walks through the screens that present rewards: new lobby, new student, then the popup with the
 * sum, and the callback that reports the end. Tests fill small in-memory tables with the rows they
 * need, load them, start the presentation and wait for each screen with See before they touch it.
 * Closing one screen brings the next, so the steps follow the order in which a player meets them.
 * Other tests cover a notice above the rewards, a touch that hurries them and a popup that is
 * missing.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class RewardTests : ScreenTest
{
    private static ParcelInfo Parcel(ParcelType type, long id, long amount = 1) => new(type, id, amount);

    /// <summary>
    /// A screen counts as shown when its opening animation is over and no layer blocks input, which
    /// makes it ready for a tap or a key.
    /// </summary>
    private bool IsShown<T>() where T : UIBase => Manager.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

    private T See<T>() where T : UIBase
    {
        Assert.True(World.Until(IsShown<T>, 5),
            $"{typeof(T).Name} does not open: {UIManager.CanInputLayer.GetInputLayerString()} {string.Join("; ", World.Lines)}");
        return Manager.Get<T>()!;
    }

    [Fact]
    public void A_new_lobby_and_a_new_student_are_shown_before_the_sum_of_all()
    {
        // The tables hold just the rows that the rewards refer to. They must be filled before the
        // Load calls below read them.
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Character", new { Id = 10L, TacticEntityType = "Student" })
            .With("MemoryLobby", new { Id = 5L, RewardTextureName = "lobby" }).With("Item", new { Id = 3L, Icon = "book" });
        tables.Load<CharacterData>();
        tables.Load<MemoryLobbyData>();
        tables.Load<ItemData>();
        tables.Load<LocalizeEtcData>();
        var isFinished = false;
        // The item is given last on purpose of the order check below: the popup is expected to
        // place it between the two others.
        List<ParcelInfo> gain = [Parcel(ParcelType.MemoryLobby, 5), Parcel(ParcelType.Character, 10), Parcel(ParcelType.Item, 3, 40)];
        // The third argument names student 10 as new, which puts the mark on her screen.
        UIService.ShowRewardUI([.. gain], gain, [10], () => isFinished = true);

        var memory = See<UINewMemoryLobby>();
        Assert.True(World.Until(() => memory.Shows("closeButton"), 3), "a memory without a scene can't be left");
        memory.Tap("closeButton");
        var student = See<UIRewardConfirm>();
        Assert.True(World.Until(() => student.Shows("uiRewardConfirmResult.uiRewardConfirmBottomCharacterInfo.New"), 5),
            "She isn't marked as new.");
        // Gives her introduction 120 frames before the touch that leaves it.
        World.Frames(120);
        student.Tap("touchButton");
        var popup = See<UIRewardPopup>();
        Assert.True(World.Until(() => !popup.IsPlaying, 5));
        // The amounts were handed over as 1, 1, 40 and are shown as 1, 40, 1, so the popup sorts
        // them itself. Inactive rows are left out of the comparison.
        Assert.Equal(["x1", "x40", "x1"], popup.rewards.UIElements.Where(row => row.SceneObject.ActiveSelf)
            .Select(row => row.Read("RewardInfo.amountLabel")));
        Assert.True(popup.rewards.ScrollView.Panel.Depth > popup.GetComponent<Panel>()!.Depth, "the rewards lie behind the popup's frame");
        // The callback must wait for the continue button, however many screens have already been
        // closed.
        Assert.False(isFinished);
        popup.Tap("continueButton");
        Assert.True(World.Until(() => isFinished, 2));
        Assert.True(UIManager.CanInputLayer.CanInput, UIManager.CanInputLayer.GetInputLayerString());
    }

    /// <summary>What found no room went to the mailbox. The notice of it opens before the rewards, and stands above them.</summary>
    [Fact]
    public void The_back_key_closes_the_notice_of_a_full_bag_before_the_rewards_below_it()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Item", new { Id = 3L, Icon = "book" });
        tables.Load<ItemData>();
        tables.Load<LocalizeEtcData>();
        var isFinished = false;
        // The notice is requested before the rewards, yet it has to be the one that the first back
        // key reaches.
        Manager.OpenMessagePopup("Alert_SendToMailBox");
        UIService.ShowRewardUI([Parcel(ParcelType.Item, 3, 40)], null, null, () => isFinished = true);
        var rewards = See<UIRewardPopup>();
        Assert.True(World.Until(() => !rewards.IsPlaying && IsShown<UIPopup_System>(), 5));

        Input.ReportKey(Key.Back);
        World.Frames(30);
        // One key press closes one screen: the notice is gone, the rewards are still open and the
        // end has not been reported.
        Assert.Equal((false, true, false), (Manager.IsOpened<UIPopup_System>(), Manager.IsOpened<UIRewardPopup>(), isFinished));
        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => isFinished && UIManager.CanInputLayer.CanInput, 2));
    }

    /// <summary>The buttons of the battle's results come when the last reward lies there.</summary>
    [Fact]
    public void A_touch_beside_a_battles_rewards_brings_the_rest_of_them_at_once()
    {
        using var tables = new TablesInMemory();
        // Forty rewards take longer to appear than the five frames that pass below, so the touch
        // arrives while they are still coming.
        tables.WithConstants().With("Item", [.. Enumerable.Range(1, 40).Select(static id => new { Id = (long)id, Icon = "book" })]);
        tables.Load<ItemData>();
        tables.Load<LocalizeEtcData>();
        Manager.OpenAsync<UIRewardPopup>(popup =>
        {
            popup.Initialize([.. Enumerable.Range(1, 40).Select(static id => Parcel(ParcelType.Item, id))]);
            popup.ActivateContinue(false);
        });
        var rewards = See<UIRewardPopup>();
        World.Frames(5);
        Assert.True(rewards.IsPlaying);

        ((ITouchHandler)rewards.GetComponentInChildren<PopupClose>()!).OnClick();
        // No frame runs between the touch and this check, so the click itself must end the playing
        // and fill in all forty.
        Assert.Equal((false, 40), (rewards.IsPlaying, rewards.rewards.Count));
    }

    [Fact]
    public void A_reward_without_its_screen_holds_up_nobody()
    {
        // With the popup's definition gone, the callback must still come and input must be free
        // again.
        Screens.Remove("ui/uirewardpopup");
        var isFinished = false;
        UIService.ShowRewardUI([Parcel(ParcelType.Currency, 1)], null, null, () => isFinished = true);
        Assert.True(World.Until(() => isFinished && UIManager.CanInputLayer.CanInput, 5), UIManager.CanInputLayer.GetInputLayerString());
    }
}
