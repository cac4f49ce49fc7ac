/*
 * Puts sample conquest data or a sample server answer into the running game and reads the labels
 * that follow from it. The first test goes through the step tabs of an event's conquest panel, the
 * second through the counter of the operation popup.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Land to be taken, and what its screens say of it.</summary>
[Collection(World.Collection)]
public sealed class ConquestScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>The flood only comes over the second step as a whole.</summary>
    [Fact]
    public void Only_land_that_was_flooded_has_been_defended()
    {
        var id = SampleEvent.Season(EventContentType.Stage, SampleEvent.Quay)!.EventContentId;
        // The three steps have 9 of 9 tiles taken, so they differ in the two flags of step 1
        // alone, and these must decide between the two texts expected below.
        ZorvAccount.Instance.ConquestContentObject.SyncEventLobbyConquestControllerInfo(new()
        {
            ConquestSummary = new(id, StageDifficulty.Normal, Enumerable.Range(0, 3).ToDictionary(static step => step,
                static step => new ConquestStepSummary
                {
                    AllTileCount = 9,
                    ConqueredTileCount = 9,
                    IsStepOpen = true,
                    IsErosionPhaseStart = step == 1,
                    HasPhaseComplete = step == 1,
                })),
        });
        var panel = SceneObject.Instantiate(
            ResourceService.LoadSync<UIEventLobbyContentController_Conquest_822>("ui/uiassetobject/uieventlobby_list_conquest_822")!,
            Open<UIEventLobby>().contentControllerRoot);
        panel.Initialize(id);
        var said = new List<string>();
        for (var step = 0; step < 3; step++)
        {
            panel.stepTabController.SetTab(step);
            // Text can be read from a hidden label too, so its being in view is checked first.
            Assert.True(panel.removeCompleteLabel.SceneObject.ActiveInHierarchy);
            said.Add(panel.removeCompleteLabel.Text);
        }
        Assert.Equal(["모두 되찾았습니다.", "침식에서 모두 지켜 냈습니다.", "모두 되찾았습니다."], said);
    }

    /// <summary>What was spent may be no currency.</summary>
    [Fact]
    public void After_work_the_next_is_counted_anew()
    {
        var popup = Open<UIPopup_Conquest_Operation>(static popup => popup.SampleLoading());
        Tap(popup.plusButton);
        Assert.Equal("2", popup.countLabel.Text);
        // The answer is raised by hand, with no server; it must put the counter back from 2 to 1.
        MessagingSystem.Instance.TriggerMessage(new ConquestManageBaseResponseMessage(new(), 1, 0));
        Assert.Equal("1", popup.countLabel.Text);
    }
}
