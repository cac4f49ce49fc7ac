/*
 * Spoils the server's answers in chosen ways and checks what the player is told, where the button
 * leads and that later calls still work. Play.Server.Spoil decides for each protocol whether a
 * fault replaces the answer, and null lets the true one through. Most tests send a call, let the
 * world run until it ends or a notice appears, then clear the fault and ask again. Some settings
 * are static and shared, so the tests that change the touch hook or the time limit put them back.
 */
using Microsoft.Data.Sqlite;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What can go wrong between a client and its server. Whatever the player does then, the next call goes through.</summary>
[Collection(World.Collection)]
public sealed class ErrorReactionTests
{
    /// <summary>
    /// Expected where an answer is missing or late, the two troubles after which the same call can
    /// be sent again.
    /// </summary>
    private const string Reconnect = "Popup_ReconnectOrLogout_Message";

    /// <summary>The trouble, what the player reads, and where the button leads.</summary>
    public static TheoryData<string, WireFault, string, string> Troubles => new()
    {
        { "no answer", new WireFault.Silence(), Reconnect, "again" },
        { "late answer", new WireFault.Late(TimeSpan.FromSeconds(6)), Reconnect, "again" },
        { "cut body", new WireFault.Cut(), "InternalServerError", "title" },
        { "dropped connection", new WireFault.Dropped(), "InternalServerError", "title" },
        { "server fault", new WireFault.Status(500), "InternalServerError", "title" },
        { "conflict", new WireFault.Status(409), "InternalServerError", "title" },
        { "no JSON", new WireFault.Other("<html>proxy</html>"), "InternalServerError", "title" },
        { "an answer without end",
            new WireFault.Other(((WireFault.Other)WireFault.Answer(Protocol.Item_List, new ItemListResponse())).Text + new string(' ',
                33 << 20)), "InternalServerError", "title" },
        { "no packet", new WireFault.Other("""{"protocol":"Item_List"}"""), "InternalServerError", "title" },
        { "unknown protocol", new WireFault.Other("""{"protocol":"Item_Lost","packet":"{}"}"""), "InternalServerError", "title" },
        { "another call's answer", new WireFault.Other("""{"protocol":"Mail_List","packet":"{}"}"""), "Mail_List\nInvalidProtocol", "" },
        { "session lost", WireFault.Error(WebAPIErrorCode.SessionNotFound), "SessionNotFound", "title" },
        { "client suspected", WireFault.Error(WebAPIErrorCode.ClientSuspectedAsCheater), "ClientSuspectedAsCheater", "title" },
        { "mailbox full", WireFault.Error(WebAPIErrorCode.MailBoxFull), "Popup_MailBox_Full", "mailbox" },
        { "inventory full", WireFault.Error(new InventoryFullErrorPacket { ParcelInfos = [new ParcelInfo()] }), "", "inventory" },
        { "inventory full of nothing", WireFault.Error(WebAPIErrorCode.InventoryAlreadyFull), "InventoryAlreadyFull", "" },
        { "growth refused", WireFault.Error(WebAPIErrorCode.InvalidCharacterExpGrowthRequest), "InvalidCharacterExpGrowthRequest",
            "title" },
        { "content closed", WireFault.Error(WebAPIErrorCode.OpenConditionClosed), "OpenConditionClosed", "lobby" },
        { "cafe changed", WireFault.Error(WebAPIErrorCode.CafeNotFound), "CafeNotFound", "cafe lobby" },
        { "maintenance", WireFault.Error(WebAPIErrorCode.AccountIsNotInWhiteList), "Work\n\n2026/01/02 03:04\n~ Not_Decided_Yet", "title" },
        { "contents locked", WireFault.Error(WebAPIErrorCode.ServerContentsLock), "ServerContentsLock", "lobby" },
        { "dungeon changed", WireFault.Error(WebAPIErrorCode.TimeAttackDungeonDataNotFound), "TimeAttackDungeonDataNotFound", "dungeon" },
        { "season over", WireFault.Error(WebAPIErrorCode.WorldRaidSeasonNotOpen), "WorldRaidSeasonNotOpen", "lobby" },
        { "banned", WireFault.Error(new AccountBanErrorPacket { BanReason = "cheating" }), "AccountBanned\ncheating", "" },
        { "inventory full, by its class", Named(new InventoryFullErrorPacket { ParcelInfos = [new ParcelInfo(ParcelType.Item, 5, 1)] }), "",
            "inventory" },
        { "session lost, by its class", Named(new ErrorPacket { ErrorCode = WebAPIErrorCode.SessionNotFound }), "SessionNotFound",
            "title" },
        { "anything else", WireFault.Error(WebAPIErrorCode.AccountCurrencyCannotAffordCost), "AccountCurrencyCannotAffordCost", "" },
    };

    /// <summary>As servers write it that name the class of each record.</summary>
    private static WireFault.Other Named(ResponsePacket error) =>
        new(JsonService.SerializePlainObject(new
        {
            protocol = $"{Protocol.Error}",
            packet = JsonService.SerializeClass(error)
            .Replace(WireTypes.Module, WireTypes.ServerModule)
        }));

    [Theory]
    [MemberData(nameof(Troubles), DisableDiscoveryEnumeration = true)]
    public async Task The_player_is_met_and_the_next_call_goes_through(string trouble, WireFault fault, string message, string leadsTo)
    {
        using var world = new World();
        await using var play = new Play(world, patience: 30);
        // The row named maintenance reads these: the start is shown to the minute, as 2026/01/02
        // 03:04, and an end at MaxValue is shown as Not_Decided_Yet.
        play.Management = new ManagementData
        {
            ServerStatus = ServerStatus.Open,
            Maintenance = new() { Text = "Work", StartDate = new(2026, 1, 2, 3, 4, 5), EndDate = DateTime.MaxValue }
        };
        play.LogIn();
        var isSpoiled = true;
        // Only the item list is spoiled, and only while the flag stands, so logging in again later
        // is not touched.
        play.Server.Spoil = protocol => isSpoiled && protocol == Protocol.Item_List ? fault : null;

        ItemListResponse? answer = null;
        // The callback fills the answer, so it stays null when the call ends without one.
        var task = NetworkTaskManager.RequestCommon<ItemListRequest, ItemListResponse>(new(), given => answer = given);
        // The variable is not assigned again: comparing the task with null turns true once the
        // task itself has ended. Some troubles end the call without a notice, others keep it
        // waiting behind one, so either ends the wait.
        Assert.True(world.Until(() => task == null || play.Notices.Count > 0, 40), trouble);
        // Joined with a bar, a second notice would show up as a difference instead of passing
        // unseen.
        Assert.Equal(message, string.Join('|', play.Notices.Select(notice => notice.Message)));
        // The fault is lifted before the button is pressed, because that button may send the same
        // call again and must then get a true answer.
        isSpoiled = false;
        // Some rows show no notice, and then there is nothing to press.
        play.Notices.FirstOrDefault()?.Ok?.Invoke();
        Assert.True(world.Until(() => task == null, 20), $"{trouble}: the call never ended");
        // Only a call that was sent again may reach its callback; in the other rows the answer
        // must have stayed null.
        Assert.Equal(leadsTo == "again", answer != null);
        // Ways are joined by a space, so "cafe lobby" means two steps in that order. A repeated
        // call is judged by its answer above, and its ways are not compared.
        Assert.Equal(leadsTo, leadsTo == "again" ? "again" : string.Join(' ', play.Ways));
        // Where the trouble has cost the session, a new login has to come before the next call.
        if (ZorvAccount.Instance.AccountInfo.SessionKey == null)
            play.LogIn();
        Assert.NotNull(play.Ask<ItemListRequest, ItemListResponse>(new()));
        Assert.False(play.IsBusy);
    }

    [Fact]
    public async Task A_full_disk_is_named()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.LogIn();
        // The server throws instead of answering badly. Code 13 is SQLite's own for a full
        // database or disk, and the player must read the message kept for that case, not a general
        // one.
        play.Server.Spoil = static _ => throw new SqliteException("database or disk is full", 13);
        Assert.Null(play.Ask<ItemListRequest, ItemListResponse>(new()));
        Assert.Equal(ErrorPacket.StorageFull, Assert.Single(play.Notices).Message);
    }

    [Fact]
    public async Task What_is_told_in_passing_is_never_noticed()
    {
        using var world = new World();
        await using var play = new Play(world, patience: 3);
        play.LogIn();
        // The null in front is the round without trouble, which must be as quiet as the others.
        foreach (var fault in new[] { null, new WireFault.Silence(), new WireFault.Cut(), new WireFault.Dropped(), new WireFault.Status(500),
            new WireFault.Other("<html>proxy</html>"), WireFault.Error(WebAPIErrorCode.SessionNotFound) })
        {
            // Only the call told in passing is spoiled, so the item list beside it gets its true
            // answer.
            play.Server.Spoil = protocol => protocol == Protocol.Scenario_Select ? fault : null;
            var task = NetworkTaskManager.CreateTask<ScenarioSelectNetworkTask>();
            NetworkTaskManager.Request(task);
            // Checked right after sending, before any frame has run: a call of this kind must not
            // lock the buttons even for a moment.
            Assert.False(play.IsBusy);
            // The next call goes beside it.
            Assert.NotNull(play.Ask<ItemListRequest, ItemListResponse>(new()));
            // Waits for the task's end before looking for notices, since a late one would
            // otherwise slip into the next round.
            Assert.True(world.Until(() => task == null, 30), $"{fault}");
            Assert.True(!play.IsBusy && play.Notices.Count == 0, $"{fault}: {play.Notices.FirstOrDefault()?.Message}");
        }
    }

    [Fact]
    public async Task Calls_take_turns_and_a_failing_listener_or_handler_stops_none()
    {
        using var world = new World();
        await using var play = new Play(world);
        var order = new List<int>();
        // Throws on each session change that comes while exactly one call has been handled, which
        // is between the first handler and the second.
        bool Fail(BaseMessage message) => order.Count == 1 ? throw new InvalidOperationException("listener") : true;
        MessagingSystem.Instance.AttachListener<SessionStateChangedMessage>(Fail);
        for (var i = 0; i < 4; i++)
        {
            // The loop has one variable for all its rounds, so without this copy every handler
            // would note 4.
            var number = i;
            NetworkSender.SendRequest(new SystemVersionRequest(), (_, _, _) =>
            {
                order.Add(number);
                // The number is noted before the throw, so the third call counts as handled and
                // the fourth shows that the queue went on.
                return number == 2 ? throw new InvalidOperationException("handler") : true;
            }, null, null);
        }
        Assert.True(play.IsBusy);
        // The last handler can run before its session has left the queue, so both are waited for.
        Assert.True(world.Until(() => order.Count == 4 && GameSessionManager.Instance.SessionQueueCount == 0));
        Assert.Equal([0, 1, 2, 3], order);
        Assert.False(play.IsBusy);
    }

    [Fact]
    public async Task Logging_out_ends_the_calls_that_wait()
    {
        using var world = new World();
        await using var play = new Play(world);
        // Silence for all protocols keeps the three calls unanswered until the sessions are
        // cleared.
        play.Server.Spoil = _ => new WireFault.Silence();
        var ends = new List<TaskState>();
        for (var i = 0; i < 3; i++)
        {
            var task = NetworkTaskManager.CreateTask<CommonNetworkTask>();
            task.InitCommon<SystemVersionRequest, SystemVersionResponse>(new(), null);
            // Each task reports its final state here, so the list also shows a task that ends
            // twice or not at all.
            NetworkTaskManager.Request(task, ends.Add);
        }
        // Some frames pass first, so that the calls are under way and not merely queued in the
        // same frame.
        world.Frames(5);
        GameSessionManager.Instance.ClearAllSession();
        world.Frames(5);
        // Three entries, no more and no fewer: each call ended once, as failed.
        Assert.Equal([TaskState.Failed, TaskState.Failed, TaskState.Failed], ends);
        // With the silence lifted, a new call must get through, so clearing has left nothing
        // behind that blocks the queue.
        play.Server.Spoil = _ => null;
        Assert.NotNull(play.Ask<SystemVersionRequest, SystemVersionResponse>(new()));
    }

    [Fact]
    public async Task Refused_content_gives_the_screens_back_once_its_notice_stands()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.Server.Spoil = _ => WireFault.Error(WebAPIErrorCode.OpenConditionClosed);
        // The hook is static, so the usual one is kept and put back in the finally block even when
        // a check fails.
        var (usual, isOpen) = (AssetHost.ForceTouchOn, false);
        AssetHost.ForceTouchOn = () => isOpen = true;
        try
        {
            Assert.Null(play.Ask<SystemVersionRequest, SystemVersionResponse>(new()));
            // The notice exists by now but has not reported itself as opened, so touch must still
            // be off.
            Assert.False(isOpen);
            // Nothing else opens the notice in this test, so its callback is called by hand, as a
            // screen would do.
            Assert.Single(play.Notices).Opened!();
            Assert.True(isOpen);
        }
        finally
        {
            AssetHost.ForceTouchOn = usual;
        }
    }

    /// <summary>
    /// Reading Version throws, so this request breaks while it is being written and before anything
    /// can be sent.
    /// </summary>
    private sealed class UnwritableRequest : SystemVersionRequest
    {
        public int Version => throw new InvalidOperationException("no version");
    }

    [Fact]
    public async Task A_packet_that_cannot_be_written_fails_its_call_alone()
    {
        using var world = new World();
        await using var play = new Play(world);
        var ends = new List<TaskState>();
        var task = NetworkTaskManager.CreateTask<CommonNetworkTask>();
        task.InitCommon<UnwritableRequest, SystemVersionResponse>(new(), null);
        NetworkTaskManager.Request(task, ends.Add);
        // No answer can come for this call, so it has to end through the failure to write it.
        Assert.True(world.Until(() => task == null));
        Assert.Equal([TaskState.Failed], ends);
        Assert.NotNull(play.Ask<SystemVersionRequest, SystemVersionResponse>(new()));
        Assert.False(play.IsBusy);
    }

    /// <summary>The game's clock stands still; the exchange has a limit of its own.</summary>
    [Fact]
    public async Task A_paused_game_learns_of_a_silent_server()
    {
        using var world = new World();
        await using var play = new Play(world);
        // The limit is static, so it is kept here and put back below, or later tests would run
        // with half a second.
        var usual = WebCallMessage.LongestSeconds;
        WebCallMessage.LongestSeconds = 0.5f;
        try
        {
            play.Server.Spoil = _ => new WireFault.Silence();
            // Limits measured by the scaled clock would never run out from here on.
            Time.Scale = 0;
            NetworkSender.SendRequest(new SystemVersionRequest(), (_, _, _) => true, () => true, null);
            Assert.True(world.Until(() => play.Notices.Count > 0));
            Assert.Equal(Reconnect, play.Notices[0].Message);
            // Sent while the first notice still waits for its button.
            NetworkSender.SendRequest(new SystemVersionRequest(), (_, _, _) => true, () => true, null);
            Assert.False(play.IsBusy, "a call that waits must not lock the buttons for which it waits");
            // No frame has run since the second call was sent, so its notice has to appear at
            // once.
            Assert.Equal([Reconnect, Reconnect], play.Notices.Select(notice => notice.Message));
            // Cancelling one notice must end both calls: one logout, and an empty queue.
            play.Notices[1].Cancel!();
            Assert.Equal((1, 0), (play.Logouts, GameSessionManager.Instance.SessionQueueCount));
        }
        finally
        {
            WebCallMessage.LongestSeconds = usual;
        }
    }

    /// <summary>Another notice can take the first one's place, so that its button is never pressed.</summary>
    [Fact]
    public async Task Maintenance_is_told_once_a_login()
    {
        using var world = new World();
        await using var play = new Play(world);
        // Every call is answered with the maintenance error, so the count of notices depends only
        // on what the client remembers.
        play.Server.Spoil = _ => WireFault.Error(WebAPIErrorCode.AccountIsNotInWhiteList);
        Ask(noticesSoFar: 1);
        // Refused like the first, but the count stays at one.
        Ask(noticesSoFar: 1);
        // Logging out forgets that the player was told, so the next refusal makes a second notice.
        AssetHost.Logout();
        Ask(noticesSoFar: 2);
        play.Notices[1].Ok!();

        // The call must fail each time, whether or not it brings a new notice; the number is the
        // total since the test began.
        void Ask(int noticesSoFar)
        {
            Assert.Null(play.Ask<SystemVersionRequest, SystemVersionResponse>(new()));
            Assert.Equal(noticesSoFar, play.Notices.Count);
        }
    }
}
