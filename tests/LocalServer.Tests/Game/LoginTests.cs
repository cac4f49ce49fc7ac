/*
 * Runs the client's network code against a local server, one World per test with one or more Plays
 * on it. Ask sends a request and gives the response, or null when the server refuses; what the
 * player would be told gathers in play.Notices, and the server's log in world.Lines. Several tests
 * replace a handler through play.Server.On to count how often it runs. Where the client works on
 * by itself, world.Until waits for a condition. The World is declared before its Play, so it is
 * disposed after it.
 */
using System.IO.Compression;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// The tests share static state, such as ZorvAccount.Instance and NetworkHost, and xUnit doesn't
/// run tests of one collection side by side.
/// </summary>
[Collection(World.Collection)]
public sealed class LoginTests
{
    [Fact]
    public async Task A_guest_comes_in_is_named_and_found_again_after_a_restart()
    {
        using var world = new World();
        long account;
        // The block ends the first Play, so that the second one below starts anew on the same
        // folder. That is the restart.
        await using (var play = new Play(world))
        {
            account = play.LogIn()!.AccountDB!.ServerId;
            Assert.True(account > 0);
            Assert.Equal("Mina", play.Ask<AccountNicknameRequest, AccountNicknameResponse>(
                new() { Nickname = "Mina" })!.AccountDB!.Nickname);
            var question = play.Ask<ProofTokenRequestQuestionRequest, ProofTokenRequestQuestionResponse>(new())!;
            // Both protocols are asked for in one call: the currency part must be filled, while
            // Raid_Lobby must not bring a RaidLoginResponse.
            var sync = play.Ask<AccountLoginSyncRequest, AccountLoginSyncResponse>(
                new() { SyncProtocols = [Protocol.Account_CurrencySync, Protocol.Raid_Lobby] })!;
            Assert.NotNull(sync.AccountCurrencySyncResponse);
            Assert.Null(sync.RaidLoginResponse);
            var answer = ProofTokenHelper.Solve(question.Question!, question.Hint, CancellationToken.None);
            Assert.NotNull(play.Ask<ProofTokenSubmitRequest, ProofTokenSubmitResponse>(new() { Answer = answer }));
            Assert.Empty(play.Notices);
            var token = ZorvAccount.Instance.AccountInfo.SessionKey!.ZorvToken!;
            // The pattern also takes in files beside the database whose names start the same, so a
            // token left in one of those is found as well.
            Assert.DoesNotContain(Directory.EnumerateFiles(world.Folder, "accounts.db*"), file => File.ReadAllText(file).Contains(token));

            // As a killed process would leave the files.
            var left = Directory.CreateDirectory(Path.Combine(world.Folder, "killed")).FullName;
            foreach (var file in Directory.GetFiles(world.Folder, "accounts.db*"))
                File.Copy(file, Path.Combine(left, Path.GetFileName(file)));
            // The copy was taken while the server still ran, so the nickname must have reached the
            // files without an orderly shutdown.
            using var store = new AccountStore(Path.Combine(left, "accounts.db"));
            Assert.Equal("Mina", store.Read<AccountDB>(account, "account")!.Nickname);
        }
        await using (var play = new Play(world))
        {
            var again = play.LogIn()!.AccountDB!;
            Assert.Equal((account, "Mina"), (again.ServerId, again.Nickname));
            // An unknown first argument alone is refused, but together with another second
            // argument it leads to an account of its own.
            Assert.Null(play.LogIn("wrong"));
            Assert.NotEqual(account, play.LogIn("other", 5)!.AccountDB!.ServerId);
        }
        // Checked after both Plays are closed, so whatever is written on shutdown is searched too.
        Assert.DoesNotContain(Directory.EnumerateFiles(world.Folder, "accounts.db*"), file => File.ReadAllText(file).Contains(Play.Token));
    }

    [Fact]
    public async Task A_foreign_session_is_refused_and_an_unknown_call_is_named()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.LogIn();
        // The request has no handler here, so the answer is null, and the log must name the
        // protocol.
        Assert.Null(play.Ask<AuditGachaStatisticsRequest, AuditGachaStatisticsResponse>(new()));
        Assert.Contains(world.Lines, line => line.Contains("Audit_GachaStatistics"));
        var key = ZorvAccount.Instance.AccountInfo.SessionKey!;
        // The token stays genuine and only the account id is one too high, so the server has to
        // check that the two belong together.
        ZorvAccount.Instance.AccountInfo.SessionKey = new() { AccountServerId = key.AccountServerId + 1, ZorvToken = key.ZorvToken };
        Assert.Null(play.Ask<AccountGetTutorialRequest, AccountGetTutorialResponse>(new()));
        Assert.Equal("SessionNotFound", play.Notices[^1].Message);
    }

    [Fact]
    public async Task A_list_that_is_asked_for_a_thousand_times_is_read_once()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.LogIn();
        var reads = 0;
        // Counts its runs. The sync names the same protocol 1000 times, yet the list must be built
        // once and still be in the answer.
        play.Server.On<CharacterListRequest, CharacterListResponse>((_, _) =>
        {
            reads++;
            return new();
        });
        Assert.NotNull(play.Ask<AccountLoginSyncRequest, AccountLoginSyncResponse>(
            new() { SyncProtocols = [.. Enumerable.Repeat(Protocol.Character_List, 1000)] })!.CharacterListResponse);
        Assert.Equal(1, reads);
    }

    /// <summary>Each says that it is as long as a whole battle.</summary>
    [Fact]
    public async Task Small_requests_cost_little_memory()
    {
        using var world = new World();
        await using var play = new Play(world);
        using var client = new HttpClient();
        var packet = new MemoryStream();
        // The packet starts with its unpacked length. It claims 64 << 20, or 67,108,864 bytes,
        // though only the two bytes of "{}" follow in compressed form.
        packet.Write(BitConverter.GetBytes(64 << 20));
        // Closing the gzip stream writes its last bytes, so this must end before packet.ToArray is
        // called; leaveOpen keeps the memory stream usable.
        using (var gzip = new GZipStream(packet, CompressionMode.Compress, leaveOpen: true))
            gzip.Write("{}"u8);
        var before = GC.GetTotalAllocatedBytes();
        for (var i = 0; i < 20; i++)
        {
            using var form = new FormUrlEncodedContent(new Dictionary<string, string>
            {
                ["protocol"] = ProtocolHashHelper.GetHash((int)Protocol.System_Version),
                ["encode"] = "True",
                ["packet"] = Convert.ToBase64String(packet.ToArray()),
            });
            using var answer = await client.PostAsync($"{play.Root}/api/{ProtocolPath.Path(Protocol.System_Version)}", form,
                TestContext.Current.CancellationToken);
            Assert.Contains("Error", await answer.Content.ReadAsStringAsync(TestContext.Current.CancellationToken));
        }
        // The count covers the whole process, client included. Believing the claimed length would
        // cost 20 times 64 MiB, or 1280 MiB, far above the limit of 300 MiB.
        Assert.InRange(GC.GetTotalAllocatedBytes() - before, 0, 300 << 20);
    }

    /// <summary>The server ran the call, but its answer was lost; the player tries again.</summary>
    [Fact]
    public async Task A_call_that_is_sent_again_runs_once()
    {
        using var world = new World();
        await using var play = new Play(world, patience: 30);
        play.LogIn();
        var runs = 0;
        play.Server.On<ShopBuyMerchandiseRequest, ShopBuyMerchandiseResponse>((call, _) =>
        {
            // Each run writes to the account's book and raises the count, so a repeated run would
            // end with 2 instead of 1.
            call.Change(Books.Tutorials).Add(++runs);
            return new();
        });
        // Answers are withheld until the client has shown its first notice; from then on null lets
        // them through, so the second try can succeed.
        play.Server.Spoil = _ => play.Notices.Count == 0 ? new WireFault.Silence() : null;
        ShopBuyMerchandiseResponse? answer = null;
        NetworkTaskManager.RequestCommon<ShopBuyMerchandiseRequest, ShopBuyMerchandiseResponse>(new(), given => answer = given);
        Assert.True(world.Until(() => play.Notices.Count > 0, 40));
        // Confirming the notice is what sends the call again.
        play.Notices[0].Ok!();
        Assert.True(world.Until(() => answer != null));
        Assert.Equal(1, runs);
    }

    [Fact]
    public async Task The_clock_follows_the_server()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.Server.Clock = static () => new DateTime(2031, 5, 6, 7, 8, 9);
        var clock = ClientTimeWatch.Instance;
        clock.RequestNetworkTimeSync();
        Assert.True(world.Until(() => clock.Initialized));
        // The server's clock stands still, but the client's may run on after the sync, hence the
        // minute of room.
        Assert.InRange(clock.CurrentTime, new DateTime(2031, 5, 6, 7, 8, 9), new DateTime(2031, 5, 6, 7, 9, 9));
    }

    [Fact]
    public async Task A_notice_is_fetched_once_after_it_was_announced()
    {
        using var world = new World();
        await using var play = new Play(world);
        play.LogIn();
        var toasts = new ToastTask();
        var asked = 0;
        // Counts how often the client wants the notice, then passes the wish on to the real task.
        NetworkHost.RequestNoticeToast = () =>
        {
            asked++;
            toasts.RequestNoticeToast(isDelayed: true);
        };
        play.Server.Announce(new ToastDB { Text = "Festival today" });
        // Any ordinary call will do: its answer carries the flag that a notice is waiting, and
        // that makes the client ask for it.
        play.Ask<ItemListRequest, ItemListResponse>(new());
        Assert.True(toasts.WaitForNotice);
        Assert.True(world.Until(() => !toasts.WaitForNotice));
        // A second call after the fetch must neither ask again nor find the flag still set.
        play.Ask<ItemListRequest, ItemListResponse>(new());
        Assert.Equal((1, false), (asked, SessionTask.NotificationFlag.HasFlag(ServerNotificationFlag.NewToastDetected)));
    }

    [Fact]
    public async Task The_plainest_form_is_understood_too()
    {
        using var world = new World();
        await using var play = new Play(world);
        // The request is serialized as plain JSON and sent to a written-out path, without the form
        // fields that the memory test fills in by hand.
        using var message = new Http1Message(play.Root + "/api/system/version", Protocol.System_Version,
            JsonService.SerializePlainObject(new SystemVersionRequest()), HttpMethodType.POST);
        GameSessionManager.Instance.StartRoutine(message.Send());
        Assert.True(world.Until(() => message.DownloadText.Length > 0));
        Assert.Equal(Protocol.System_Version, NetworkService.ParseProtocol(message.DownloadText));
    }
}
