/*
 * Follows one vehicle through a formation place: set, cleared, then offered by the editor that a
 * touch opens. The constructor adds a small layout holding the place, while the team comes from
 * the sampled formation screen and must be ready before InitUI gets it.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class VehiclePlaceTests : SampleScreenTest
{
    public VehiclePlaceTests(SampleWorld sample)
        : base(sample)
    {
        Screens.Add("ui/UIFirst", "ui", """
            screen UIFirst
              box place:TSSPosition  at=0,0 size=300x400
                + TouchArea
                + ZorvButton
                box Empty  fill
                box TSSInfo:UICharacterInfo  fill
                  use CharacterCard  name=CharacterCard at=0,30
            """);
    }

    [Fact]
    public void A_vehicle_stands_in_its_place_until_it_is_cleared_and_a_touch_opens_the_editor()
    {
        var team = Open<UIFormation>(static screen => screen.Sample()).UIEchelonInfo;
        Assert.True(World.Until(() => team.Init, 20));
        // Takes the last vehicle of the table, so at least one must exist. The server id set next
        // is how the test knows this record again.
        var record = CharacterDBFactory.CreateTSS(DataManager.Need<CharacterData>().GetVehiclesData()[^1].Id);
        record.ServerId = 7001;
        var place = Open<UIFirst>().GetComponentInChildren<TSSPosition>()!;
        place.InitUI(team);
        place.SetCharacter(new TSSObject(record));
        Assert.Equal((7001, false), (place.TSSInfo.CharacterObject!.ServerId, place.Empty.ActiveSelf));
        place.ClearCharacter();
        Assert.Equal((null, true, false), (place.TSSInfo.CharacterObject, place.Empty.ActiveSelf, place.TSSInfo.SceneObject.ActiveSelf));

        // The editor offers what the account owns, so the record must be in the inventory before
        // the tap.
        ZorvAccount.Instance.TSSInventory.Add(record);
        Tap(place);
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_Formation_CharEdit>(), 5), string.Join('\n', World.Lines));
        var editor = Manager.Get<UIPopup_Formation_CharEdit>()!;
        Assert.Equal(SquadType.None, editor.UICharacterSort.SquadType);
        // A row may hold empty slots, hence the null check on the offer.
        Assert.Contains(editor.CurrentScrollView.SelectMany(static row => row.Characters),
            static offer => offer?.Character.ServerId == 7001);
    }
}
