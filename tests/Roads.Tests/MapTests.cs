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
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Map"), trouble);
        var player = new Player(device, trouble);
        var fault = player.Walk(TroubleWalk.Entry) ?? Heal(device, player)
            ?? player.Walk([Road.Read("point UICampaign 0,-1"), Road.Read("see UICampaign.TurnLabel 3")]);
        Assert.True(fault == null, fault);
    }

    /// <summary>On all but two maps it had marked a tile on which no team can be placed, and the places for teams took no touch.</summary>
    [Fact]
    public void The_guide_marks_a_start_of_any_map()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Map") with { Level = 11 }, trouble);
        var player = new Player(device, trouble);
        Assert.Null(player.Walk(TroubleWalk.Entry));
        // 2-5.
        BattleExit.ToStages(DataManager.Need<CampaignData>().GetStageInfo(1012105));
        var fault = player.Walk([Road.Read("tap UIStageSelect.StageGrid[4].EnterButton"), Road.Read("tap UIPopup_StageInfo_New.okButton"),
            Road.Read("point UICampaign -1,-1"), Road.Read("see UIFormation")]);
        Assert.True(fault == null, fault);
    }

    /// <summary>From the lobby to a map's second turn, in which a student is healed. Null, or why it can't be done.</summary>
    internal static string? Heal(Device device, Player player)
    {
        if (player.Walk([.. Road.Load("Map").Steps.TakeWhile(static step => $"{step}" != "point UICampaign 1,-1")]) is string obstacle)
            return obstacle;
        device.AtServer(static call =>
        {
            var health = ((CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!).EchelonInfos.Values.First().HpInfos!;
            health[health.Keys.First()] = 5000;
        });
        if (player.Walk([Road.Read("point UICampaign 1,-1"), Road.Read("see UICampaign.TurnLabel 2")]) is string later)
            return later;
        player.Rest();
        var hurt = Array.FindIndex(UIManager.Instance.Get<UICampaign>()!.UICampaignSquadInfo.MainSlots,
            static slot => slot.HealObject.SceneObject.ActiveInHierarchy);
        if (hurt < 0)
            return "nobody is hurt";
        var fault = player.Walk([Road.Read($"tap UICampaign.UICampaignSquadInfo.MainSlots[{hurt}].HealObject"),
            Road.Read("tap UICampaign.HealPopup.ButtonOk")]);
        player.Rest();
        return fault;
    }
}
