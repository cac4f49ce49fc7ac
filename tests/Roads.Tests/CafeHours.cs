/*
 * Walks into a cafe whose earnings the server has dated five hours back, takes the gold, and later
 * invites a guest after the cafe's last update was set back by a day. The popup must then tell of
 * new guests and lead to the lobby, and the next visit must open on the visitors. The steps of one
 * road are walked in pieces, so that the server's data can change while the player stands in the
 * cafe.
 */
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>What the hours bring to a cafe, seen by the player that stands in it.</summary>
[Collection(World.Collection)]
public sealed class CafeHours
{
    private static readonly TimeSpan Afternoon = TimeSpan.FromHours(5);

    [Fact]
    public void The_till_fills_and_who_invites_too_late_reads_why()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("CafeGrows"), trouble);
        var player = new Player(device, trouble);
        device.AtServer(static call =>
        {
            var hours = call.Change(Books.Cafe).UpdateTimeDict;
            foreach (var type in hours.Keys.ToArray())
                hours[type] -= Afternoon;
        });
        var steps = Road.Load("CafeGrows").Steps;
        // With the invitation at index 7, for example, steps 0 and 1 are walked before the till, 2
        // to 6 after it, and 7 and 8 once the hour has struck.
        var invitation = steps.Index().First(static step => step.Item.Field.EndsWith("inviteButton", StringComparison.Ordinal)).Index;
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. steps.Take(2), new("tap", nameof(UICafe), "cafeCurrencyStackButton", "")]));
        var gold = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);
        Assert.Null(player.Walk([new("tap", nameof(UICafeCurrencyStackPopup), "receiveButton.button", ""),
            new("tap", nameof(UIRewardPopup), "continueButton", ""), new("back", "", "", "")]));
        Assert.InRange(ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold) - gold, 1000, 5000);
        Assert.Null(player.Walk([.. steps.Skip(2).Take(invitation - 2)]));

        // The hour strikes: those that are there stay, and can be greeted.
        device.AtServer(static call => call.Change(Books.Cafe).LastUpdate -= TimeSpan.FromDays(1));
        Assert.Null(player.Walk([.. steps.Skip(invitation).Take(2), new("see", nameof(UIPopup_System), "MessageLabels[0]", "새 손님"),
            new("tap", nameof(UIPopup_System), "ConfirmButton", ""), new("see", nameof(UILobby), "", "")]));
        Assert.Null(player.Walk([new("tap", nameof(UILobby), "CafeButton", ""), new("see", nameof(UICafeVisitorPopup), "", "")]));
        Assert.Empty(player.Leftovers());
    }
}
