/*
 * Starts from a half-finished craft and lets the game's time run out twice: first the time for
 * choosing, then the work itself. The server's clock follows the game's, so both see the hours
 * pass within moments.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class CraftTests
{
    [Fact]
    public void A_craft_that_is_left_alone_chooses_begins_and_ends_by_itself()
    {
        var trouble = new Trouble(null, default);
        using var device = new Device(trouble, Ending.Of("HalfCraft").Folder);
        // Walk reads this variable anew at each call, so the next deeds must be assigned before
        // it.
        string[] deeds = ["tap UITitle.screenEventTrigger", "login", "tap UINotice.closebutton", "tap UILobby.CraftButton",
            "see UICraftDuration"];
        Walk();
        Assert.True(Until(static () => UIManager.Instance.IsOpened<UIPopup_System>(), 700),
            "nobody says that the time for choosing is over");
        deeds = ["tap UIPopup_System.ConfirmButton", "see UICraftDurationList.normalSlotList[0].immediateButton"];
        Walk();
        var slot = UIManager.Instance.Get<UICraftDurationList>()!.normalSlotList[0];
        Assert.True(Until(() => slot.IsComplete, 4000), "the work never ends");
        deeds = ["tap UICraftDurationList.normalSlotList[0].rewardButton", "tap UIRewardPopup.continueButton",
            "see UICraftDurationList.normalSlotList[0].contentReady"];
        Walk();

        static bool Until(Func<bool> isThere, float seconds)
        {
            // Steps of a tenth of a second: 700 seconds are about 7000 frames at most, and fewer
            // once the condition holds.
            for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end && !isThere();)
                GameLoop.Frame(0.1f);
            return isThere();
        }

        void Walk() => Assert.Null(new Player(device, trouble).Walk([.. deeds.Select(Road.Read)]));
    }
}
