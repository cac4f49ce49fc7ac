/*
 * Opens the work hub over a filled sample account and checks the student in it, the stage name of
 * the missions and the dots for tickets. Now and Said look the student and her words up afresh at
 * each use, so they hold good after the scene has been switched off and on. Account changes are
 * made before the hub opens or, for the stage name, before Refresh is called.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>The students in the work hub of the sample world.</summary>
[Collection(World.Collection)]
public sealed class WorkHubTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private SpineSceneActor Now => Manager.Get<UIWork>()!.GetComponentsInChildren<SpineSceneActor>().Single();

    private string Said => string.Join('|', Now.GetComponentsInChildren<DialogBox>().Select(static box => box.Text.Text));

    [Fact]
    public void Woken_by_a_touch_she_greets_and_answers()
    {
        SampleAccount.Fill();
        Manager.OpenAsync<UIWork>();
        Assert.True(World.Until(() => Manager.IsOpened<UIWork>() && UIManager.CanInputLayer.CanInput, 20), string.Join('\n', World.Lines));
        var screen = Manager.Get<UIWork>()!;
        Assert.Equal(1, screen.LoadedSpineId);
        var scene = screen.GetComponentInChildren<UIWorkNavigatorScene>()!;
        var seen = new HashSet<string>();
        // Each time the scene comes back on it picks one of several states. Up to 60 tries are
        // allowed to see three different names, and the set ignores repeats.
        for (var i = 0; i < 60 && seen.Count < 3; i++)
        {
            scene.SceneObject.SetActive(false);
            scene.SceneObject.SetActive(true);
            seen.Add(Now.StateName);
        }
        Assert.Equal(["Doze", "Look", "Stand"], seen.Order());

        scene.SetAnimation("Doze");
        // She says something in her sleep; only then is she touched, twice in a row, to show that
        // the second touch doesn't disturb the waking.
        Assert.True(World.Until(() => Said != "", 3));
        ((ITouchHandler)Now).OnClick();
        ((ITouchHandler)Now).OnClick();
        World.Frames(5);
        Assert.Equal("Startled", scene.SceneAnimation!.Tracks![1]!.Clip.Name);
        Assert.True(World.Until(() => Now.StateName == "Stand", 3));
        Assert.True(World.Until(() => Said != "", 3));
        var she = Now.GetComponentInChildren<PortraitSpineCharacter>()!;
        // Her greeting already stands while the Away track still plays, so she can't be touched
        // yet; that has to change within the next wait.
        Assert.Equal(("Away", false), (scene.SceneAnimation.Tracks[0]!.Clip.Name, she.IsInteractive()));
        Assert.True(World.Until(she.IsInteractive, 20));
        she.BodyTouch();
        Assert.False(she.IsInteractive());
    }

    /// <summary>1-5 is the last main stage before the second region, which opens with 1-6.</summary>
    [Fact]
    public void The_missions_name_the_region_that_can_be_played()
    {
        SampleAccount.Fill();
        ZorvAccount.Instance.CampaignInfo.StageHistoryDBs.Clear();
        var display = Open<UIWork>().StageNameDisplay!;
        foreach (var (won, region) in new[] { (1011105, "1"), (1011106, "2") })
        {
            // The history was emptied before, so the label depends on these entries: after 1011105
            // it names region 1, and with 1011106 added it names region 2.
            ZorvAccount.Instance.CampaignInfo.SyncHistory(new()
            {
                StageUniqueId = won,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = new DateTime(2026, 3, 1),
            }, true);
            display.Refresh();
            Assert.Contains(region, display.stageNumberLabel.Text, StringComparison.Ordinal);
        }
    }

    /// <summary>The last fight's level opened it, and the hub is the first to ask.</summary>
    [Fact]
    public void Tickets_of_a_place_that_has_just_opened_have_a_dot()
    {
        var account = SampleAccount.Fill();
        account.AccountInfo.AccountDB = new() { Level = account.AccountInfo.Level };
        account.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.SchoolDungeonTotalTicket] = 3;
        account.CurrencyInfo.DBCache.CurrencyDict[CurrencyTypes.ArenaTicket] = 5;
        Manager.OpenAsync<UIWork>();
        Assert.True(World.Until(() => Manager.IsOpened<UIWork>() && UIManager.CanInputLayer.CanInput, 20), string.Join('\n', World.Lines));
        Assert.True(Manager.Get<UIWork>()!.GetComponentInChildren<UIWorkTicketReddot>()!.SchoolDungeonReddot.SceneObject.ActiveSelf);
        Assert.True(Manager.Get<UIWork>()!.GetComponentInChildren<UIArenaRedDot>()!.redDot.SceneObject.ActiveSelf);
    }
}
