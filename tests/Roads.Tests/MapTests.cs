using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class MapTests
{
    /// <summary>It had found no tile within reach until the next turn, and with it a star was lost.</summary>
    [Fact]
    public void A_team_goes_on_in_the_turn_in_which_one_of_it_was_healed()
    {
        var road = Road.Load("Map");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        Walk([.. TroubleWalk.Entry, .. road.Steps.TakeWhile(static step => $"{step}" != "point UICampaign 1,-1")]);
        device.AtServer(static call =>
        {
            var health = ((CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!).EchelonInfos.Values.First().HpInfos!;
            health[health.Keys.First()] = 5000;
        });
        Walk([Road.Read("point UICampaign 1,-1"), Road.Read("see UICampaign.TurnLabel 2")]);
        player.Rest();
        var hurt = Array.FindIndex(UIManager.Instance.Get<UICampaign>()!.UICampaignSquadInfo.MainSlots,
            static slot => slot.HealObject.SceneObject.ActiveInHierarchy);
        Assert.True(hurt >= 0, "nobody is hurt");
        Walk([Road.Read($"tap UICampaign.UICampaignSquadInfo.MainSlots[{hurt}].HealObject"), Road.Read("tap UICampaign.HealPopup.ButtonOk")]);
        player.Rest();
        Walk([Road.Read("point UICampaign 0,-1"), Road.Read("see UICampaign.TurnLabel 3")]);

        void Walk(Step[] steps)
        {
            var fault = player.Walk(steps);
            Assert.True(fault == null, fault);
        }
    }
}
