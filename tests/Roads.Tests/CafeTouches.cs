/*
 * Plays at random in the cafe for 500 rounds, or as many as ZORV_COUNT asks for. Each round is one
 * Play, a few frames in Pass and a Return to the cafe, so that the next one starts there. At the
 * end the furniture in the room must match the client's account, and that account must match what
 * the device leaves behind.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>Somebody small plays with the cafe: touches, drags and wheel turns without any sense.</summary>
[Collection(World.Collection)]
public sealed class CafeTouches
{
    /// <summary>Ways out of the cafe, behind which other roads lie.</summary>
    private static readonly string[] Exits = ["menuButton", "mailButton", "add", "lobbyButton", "backButton"];

    /// <summary>
    /// The same seed draws the same numbers again; without ZORV_SEED it is 1, so plain runs draw
    /// alike, too.
    /// </summary>
    private readonly Random random = new(Environment.GetEnvironmentVariable("ZORV_SEED") is string seed ? int.Parse(seed, null) : 1);

    [Fact]
    public void Leave_the_room_as_the_server_knows_it()
    {
        var count = Environment.GetEnvironmentVariable("ZORV_COUNT") is string given ? int.Parse(given, null) : 500;
        var trouble = new Trouble(null, default);
        // Not held by a using: Leave, at the end, stops the servers and disposes of the folder
        // itself.
        var device = Ending.Before(Road.Load("Cafe"), trouble);
        var player = new Player(device, trouble);
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. Road.Load("Cafe").Steps.Take(3)]));
        for (var i = 0; i < count; i++)
        {
            Play();
            Pass(random.Next(1, 12), trouble);
            Return(player);
        }
        // Play may have put the second finger down without lifting it, and a touch that still
        // lasts would reach into the comparison.
        foreach (var finger in new[] { 0, 1 })
            Input.Report(finger, TouchPhase.Ended, default);
        player.Rest();
        Return(player);
        var cafe = UIManager.Instance.GetOpened<UICafe>()!;
        cafe.InputHandler!.Abandon();
        player.Rest();
        // What stands there is what the account has, and the account is what the server has.
        var room = Room.All<FurnitureVisual>().Select(static piece => Told(piece.FurnitureObject)).Order().ToArray();
        Assert.Equal(ZorvAccount.Instance.FurnitureInventory.PlacedFurnitures.Select(Told).Order(), room);
        Assert.Empty(player.Leftovers());
        var known = Zorv.LocalServer.Tests.SecondLook.Read(ZorvAccount.Instance);
        Assert.Equal("", NextLogin.Differences(device.Leave(), known));
    }

    private static string Told(FurnitureObject piece) =>
        $"{piece.ServerId} {piece.UniqueId} {piece.Location} {piece.Position} {piece.RotationDegree}";

    private void Play()
    {
        // Of ten draws, 0 to 3 tap a button, 4 and 5 touch the room, 6 to 8 drag, and 9 turns the
        // wheel by -3 to 3 and moves the second finger. A draw of 2 while no button can be tapped
        // fails its guard and falls through to the touch.
        switch (random.Next(10))
        {
            case < 4 when Buttons() is { Length: > 0 } buttons:
                ScreenDriver.TapMiddle(buttons[random.Next(buttons.Length)]);
                break;
            case < 6:
                Room.Touch(Somewhere());
                break;
            case < 9:
                Room.Drag(Somewhere(), Somewhere());
                break;
            default:
                Input.ReportWheel(random.Next(-3, 4));
                Input.Report(1, random.Next(2) == 0 ? TouchPhase.Began : TouchPhase.Ended, Somewhere());
                break;
        }
    }

    /// <summary>
    /// One draw in three aims at a piece of furniture, since random pixels would seldom hit one; if
    /// none is found, it is a random pixel after all.
    /// </summary>
    private Vector2 Somewhere() => random.Next(3) == 0 && Room.Find("piece") is Vector2 piece ? piece
        : new(random.Next(Screen.Width), random.Next(Screen.Height));

    private static TouchArea[] Buttons() => UIManager.Instance.OpenUIList is [.., var top]
        ? [.. top.GetComponentsInChildren<TouchArea>()
            .Where(static area => area.Enabled && !Exits.Contains(area.Name) && area.GetComponentInChildren<Widget>() != null
            && InterfaceCheck.FaultOf(area) == null)] : [];

    /// <summary>Whatever else it has opened is left again, however deep it lies.</summary>
    private static void Return(Player player)
    {
        if (UIManager.Instance.IsOpened<UICafe>())
            return;
        player.Rest();
        // Going back stops at the cafe or at a lobby with nothing over it, where one more step
        // would ask to quit. Ten tries keep a screen that won't close from holding the test
        // forever.
        for (var tries = 0; tries < 10 && UIManager.Instance.OpenUIList is not ([.., UICafe] or [UILobby]); tries++)
        {
            Walk(player, new Step("back", "", "", ""));
            player.Rest();
        }
        if (!UIManager.Instance.IsOpened<UICafe>())
            Walk(player, new Step("tap", nameof(UILobby), nameof(UILobby.CafeButton), ""), new Step("see", nameof(UICafe), "", ""));
    }

    private static void Walk(Player player, params Step[] steps)
    {
        var obstacle = player.Walk(steps);
        Assert.True(obstacle == null, obstacle);
    }

    /// <summary>The servers keep to no clock of ours: a game that ran ahead of them would take them for lost.</summary>
    private static void Pass(int frames, Trouble trouble)
    {
        for (var i = 0; i < frames; i++)
        {
            var isUnderWay = trouble.IsSomethingUnderWay;
            GameLoop.Frame(isUnderWay ? 1 / 240f : 1 / 60f);
            if (isUnderWay)
                Thread.Sleep(1);
        }
    }
}
