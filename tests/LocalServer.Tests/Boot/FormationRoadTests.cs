/*
 * Drives the team screen the way a player does and checks what it shows of the leader, the ground,
 * the cards and the cost. The screen tests go home, open UIFormation with some origin and stage,
 * and wait for a settled screen before tapping, because taps start animations and saves that
 * finish later. Team, Overlays and Editor look their screen up anew at each use, so they follow
 * whichever one stands at that moment. The rounding test at the end needs no screen and calls its
 * function directly.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What can be known of a team without changing its members.</summary>
[Collection(World.Collection)]
public sealed class FormationRoadTests : PlayerAtHome
{
    private static UIEchelonInfo Team => The<UIFormation>().UIEchelonInfo;

    /// <summary>
    /// Can be null while no such component is found under the screen, which is why OpenInfo polls
    /// it with a question mark and the code after that wait can do without one.
    /// </summary>
    private static TeamOverlays? Overlays => The<UIFormation>().GetComponentInChildren<TeamOverlays>();

    /// <summary>
    /// Standing alone is not enough: the team must also be initialised, have no save under way and
    /// accept input. A tap made earlier could be swallowed, and a comparison could meet a team that
    /// is half changed.
    /// </summary>
    private static bool IsReady() => Stands<UIFormation>() && Team is { Init: true, SavesRunning: 0 } && UIManager.CanInputLayer.CanInput;

    private void OpenInfo()
    {
        Team.Tap("InfoButton");
        Await(static () => Overlays?.infoPopup.SceneObject.ActiveSelf == true);
    }

    [Fact]
    public void A_team_gets_another_leader_and_is_looked_at_by_itself()
    {
        GoHome();
        UIManager.Instance.OpenAsync<UIFormation>(static screen =>
            screen.Init(UIFormation.From.SubStage, 1011101, null, StageTopography.Street, null, -1, false));
        Await(IsReady);
        OpenInfo();
        Assert.NotEqual("0", Overlays!.infoPopup.CostRegen.Text);
        Overlays.infoPopup.Tap("LeaderButton");
        // Empty positions hold no CharacterObject and drop out here. First throws when nobody but
        // the leader is left, so the team needs at least two members.
        var next = Team.Positions.Select(static position => position.Occupant).OfType<CharacterObject>()
            .First(static who => who.ServerId != Team.LeaderId).ServerId;
        Overlays.leaderPopup.SelectCard(next);
        Overlays.leaderPopup.Tap("OkButton");
        // IsReady could already be true before the save begins, so the stored leader is waited for
        // as well.
        Await(() => IsReady() && Team.Stored.LeaderServerId == next);

        OpenInfo();
        Overlays.infoPopup.Tap("FormationButton");
        Overlays.formationPopup.Tap("LookButton");
        var alone = Overlays.formationEdit;
        Await(() => alone.Balance.echelonInfo.Init && IsReady());
        // Compared position by position, with null for an empty one, so a member who moved to
        // another place fails this too.
        Assert.Equal(Team.Positions.Select(static position => position.Occupant?.ServerId),
            alone.Balance.echelonInfo.Positions.Select(static position => position.Occupant?.ServerId));
        Assert.DoesNotContain(Team.Positions, static position => position.CharacterPos.ActiveInHierarchy);
        alone.Tap("backButton");
        Await(() => !alone.SceneObject.ActiveSelf && IsReady());
        Assert.All(Team.Positions, static position => Assert.True(position.CharacterPos.ActiveInHierarchy));
    }

    /// <summary>The ground of its stage lies behind it, and the usual street where no fight follows.</summary>
    [Theory]
    [InlineData(UIFormation.From.SubStage, 1011104, "/Stage_Park")]
    [InlineData(UIFormation.From.SubStage, 1011202, "/Night/Stage_Street")]
    [InlineData(UIFormation.From.ArenaOffense, 6, "/Evening/Stage_Park")]
    [InlineData(UIFormation.From.WeekDungeonChaserA, 33001, "/Stage_")]
    [InlineData(UIFormation.From.Lobby, 0, "")]
    public void A_team_stands_where_it_will_fight(UIFormation.From from, long stage, string ground)
    {
        GoHome();
        // Keeps the picture that lay there when the screen reported itself open. Assert.Same
        // compares references, so a ground that is swapped for another one afterwards fails, even
        // if the last one is right.
        Texture? first = null;
        UIManager.Instance.OpenAsync<UIFormation>(screen =>
        {
            // There the opponent has chosen one of the arena's maps.
            if (from == UIFormation.From.ArenaOffense)
                screen.InitArenaOffense(new() { TeamSettingDB = new() { MapId = stage } }, static (_, _) => { }, StageTopography.Street);
            else
                screen.Init(from, stage, null, StageTopography.Street, null, -1, false);
        }, screen => first = screen.place.Texture);
        Await(static () => IsReady() && !AssetLoader.IsBusy);
        var place = The<UIFormation>().place;
        Assert.Same(place.Texture, first);
        // Every address contains the empty string, so for the Lobby row this proves nothing and
        // the width below decides: 1920 is demanded there and refused for the other rows.
        Assert.Contains(ground, place.Address, StringComparison.Ordinal);
        // Pictures of grounds are smaller than the stories' street, which also stands in for what can't be loaded.
        Assert.Equal(ground == "", place.Texture!.Width == 1920);
        place.LoadAnew("Nowhere", place.ErrorAddress);
        Await(() => !AssetLoader.IsBusy && place.Texture?.Width == 1920);
    }

    private static UIPopup_Formation_CharEdit Editor => The<UIPopup_Formation_CharEdit>();

    /// <summary>
    /// One string for each card, such as "10003 True", so comparing two arrays checks students,
    /// order and selection at once. It reads CurrentScrollView and therefore works for large and
    /// small cards alike.
    /// </summary>
    private static string[] Offered =>
        [.. Editor.CurrentScrollView.SelectMany(static row => row.Characters).OfType<FormationCharacter>()
            .Select(static offer => $"{offer.Character.ServerId} {offer.IsSelect}")];

    private void OpenEditor()
    {
        Team.OpenEchelonEdit(SquadType.Support, 0);
        Await(static () => Stands<UIPopup_Formation_CharEdit>() && UIManager.CanInputLayer.CanInput);
    }

    [Fact]
    public void Small_cards_show_the_same_students_and_are_there_again_next_time()
    {
        GoHome();
        UIManager.Instance.OpenAsync<UIFormation>(static screen =>
            screen.Init(UIFormation.From.SubStage, 1011101, null, StageTopography.Street, null, -1, false));
        Await(IsReady);
        OpenEditor();
        // Clicked before the snapshot is taken, so the small cards have to carry over an edit and
        // not just the team as it was opened.
        Editor.OnClickItem(Editor.CurrentScrollView.UIElements.OfType<UIFormationCharSlotGroup>().First().Characters[0]);
        var (offered, members) = (Offered, Editor.allCharacterServerId);
        Assert.NotEmpty(offered);
        Editor.changeScrollViewSizeToggle.Value = true;
        Assert.Equal((SquadType.Support, Editor.ScrollViewSmall), (Editor.UICharacterSort.SquadType, Editor.CurrentScrollView));
        Assert.Equal(offered, Offered);
        Assert.Equal(members, Editor.allCharacterServerId);

        // A touch on a small card does what one on a large card does.
        Await(static () => Editor.CurrentScrollView.UIElements[0].SceneObject.ActiveInHierarchy);
        Editor.OnClickItem(Editor.CurrentScrollView.UIElements.OfType<UIFormationCharSlotGroup>().First().Characters[0]);
        Assert.NotEqual(members, Editor.allCharacterServerId);
        Editor.OnBack();
        Await(IsReady);
        OpenEditor();
        Assert.True(Editor.ScrollViewSmall.SceneObject.ActiveSelf && !Editor.ScrollView.SceneObject.ActiveSelf);
        // The second click changed the members, so only the number of cards is compared.
        Assert.Equal(offered.Length, Offered.Length);
    }

    /// <summary>
    /// The totals are ten-thousandths. 1250 is 0.125, halfway between 0.12 and 0.13, and goes down
    /// to the even 0.12; 3750 is 0.375 and goes up to the even 0.38. 20000 shows as "2", without
    /// trailing zeros.
    /// </summary>
    [Theory]
    [InlineData(1250, "0.12")]
    [InlineData(3750, "0.38")]
    [InlineData(20000, "2")]
    public void Cost_regained_is_rounded_to_the_even_hundredth(long total, string shown) =>
        Assert.Equal(shown, EchelonInfoPopup.Rate(total));
}
