namespace Zorv.Screens;

/// <summary>The room over the harbour, with what its windows show at this hour.</summary>
public sealed class RoomView : Behaviour
{
    private string shown = "";

    /// <summary>As the room's pictures are named: nothing by day.</summary>
    public static string HourOfDay => ServerClock.Now.Hour switch
    {
        >= 7 and < 17 => "",
        5 or 6 or 17 or 18 => "Dusk",
        _ => "Night",
    };

    public static string Address => "UI/Lobby/Room" + HourOfDay;

    protected override void OnEnable()
    {
        var address = Address;
        if (address == shown)
            return;
        shown = address;
        ResourceService.LoadAsync<Texture>(address, view =>
        {
            if (this != null && view != null && GetComponent<Picture>() is Picture picture)
                picture.Texture = view;
        });
    }
}
