/*
 * Plays two games against one local server and checks that their players can talk in a shared
 * club. The first test hosts the server, then starts this same assembly again as a child process,
 * with the server's address in an environment variable; there the explicit test plays the second
 * player. The two processes keep step through the chat itself: greeting, sticker, answer,
 * farewell, and each waits for the other's line before it goes on. The child's exit code and
 * output carry its result back.
 */
using System.Diagnostics;
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Two whole games at one server, each a process of its own: their players are in one club, and talk.</summary>
[Collection(World.Collection)]
public sealed class TwoGamesRoadTests : PlayerAtHome
{
    /// <summary>Where the first game's servers are; only the second one is told.</summary>
    private const string Host = "ZORV_HOST";

    private const int RenUid = 4712, LongestMinutes = 5;

    /// <summary>
    /// The greeting holds markup, quotes, a backslash and a format placeholder, so a layer that
    /// interprets or escapes text would change it and fail the comparison.
    /// </summary>
    private const string Hello = "Hello, [b]all[/b], \"you\" \\n {0}", Answer = "Hello, Ren", Thanks = "I must go";

    private static UIClanScriptChatPopulator Chat => The<UIClanLobby>().clanScriptChatPopulator;

    private static List<string> Said =>
        [.. Chat.Lines.Where(static line => line.User.AccountNickname is "Mina" or "Ren").Select(static line => line.MessageType switch
        {
            IrcMessageType.Sticker => $"{line.User.AccountNickname} *{line.StickerId}",
            _ => $"{line.User.AccountNickname}: {line.Text}",
        })];

    [Fact]
    public void Lines_and_stickers_come_to_both_and_a_cut_connection_leaves_what_was_typed()
    {
        var (start, watch) = (new DateTime(2026, 3, 4, 12, 0, 0), Stopwatch.StartNew());
        game.Clock = () => start + watch.Elapsed;
        static void Grow(ServerCall call) => call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
        var ren = Found(RenUid, "Ren", Grow);
        var club = Ask<ClanAutoJoinResponse>(new ClanAutoJoinRequest(), ren).ClanDB!.ClanDBId;
        GoHome(Grow);
        HearNews();
        Ask<ClanJoinResponse>(new ClanJoinRequest { ClanDBId = club }, ZorvAccount.Instance.AccountInfo.SessionKey);
        EnterClub();

        var told = new StringBuilder();
        // With "-explicit only" the child runs the explicit test and not this one, which would
        // start yet another process.
        using var other = new Process
        {
            StartInfo = new("dotnet",
                [typeof(TwoGamesRoadTests).Assembly.Location, "-noLogo", "-explicit", "only", "-class", $"*{nameof(TwoGamesRoadTests)}"])
            {
                RedirectStandardOutput = true,
                Environment = { [Host] = server.ServerInfoUrl },
            },
        };
        other.OutputDataReceived += (_, line) => told.AppendLine(line.Data);
        other.Start();
        // The output is read while the child runs, since a redirected pipe that nobody empties can
        // block it.
        other.BeginOutputReadLine();
        try
        {
            AwaitOther(static () => Said is [.., "Ren *3"]);
            Say(Answer);
            AwaitOther(static () => Said is [.., $"Ren: {Thanks}"]);
            // The notice must come after the farewell, so one that was there before doesn't count.
            AwaitOther(static () =>
                Chat.Lines.SkipWhile(static line => line.Text != Thanks).Any(static line => line.MessageType == IrcMessageType.Notice));
        }
        finally
        {
            // This also runs after a failed wait, so no second game is left behind.
            if (!other.WaitForExit(60_000))
                other.Kill();
        }
        Assert.True(other.ExitCode == 0, $"{told}");
        Assert.Equal([$"Ren: {Hello}", "Ren *3", $"Mina: {Answer}", $"Ren: {Thanks}"], Said);

        // This text is typed but not sent, and must still stand in the field after the connection
        // is gone.
        The<UIClanLobby>().Write("clanScriptChatPopulator.chatInput", "Is anybody there?");
        game.Chat.Dispose();
        Await(Stands<UIPopup_System>);
        Assert.Equal("Is anybody there?", Chat.chatInput.Value);

        // The other game keeps to no clock of ours, and a busy machine starts it slowly. Its own waits end it.
        void AwaitOther(Func<bool> hasDone)
        {
            var patience = Stopwatch.StartNew();
            // The other game's exit ends the wait too, so a crash there leads to the exit code and
            // its output instead of five idle minutes.
            while (!world.Until(() => hasDone() || other.HasExited))
                Assert.True(patience.Elapsed.TotalMinutes < LongestMinutes, Story);
        }
    }

    /// <summary>Begun by the other test.</summary>
    [Fact(Explicit = true)]
    public void The_second_game()
    {
        // Started by hand, without the variable, the test passes and does nothing.
        if (Environment.GetEnvironmentVariable(Host) is not string url)
            return;
        ServerInfoDataRepository.GivenUrl = url;
        Scenes.Load(Entry.FirstScene);
        AwaitTitle();
        LogIn(uid: RenUid);
        HearNews();
        EnterClub();
        Say(Hello);
        Await(static () => Said is [$"Ren: {Hello}"]);
        The<UIClanLobby>().Tap("clanScriptChatPopulator.emojiPopupButton");
        Await(static () => Chat.clanChatEmojiPopup.ActiveAndEnabled);
        The<UIClanLobby>().Tap("clanScriptChatPopulator.clanChatEmojiPopup.clanEmojiElements[2].emojiObjectButton");
        The<UIClanLobby>().Tap("clanScriptChatPopulator.clanChatEmojiPopup.sendChatEmojiButton");
        Await(static () => Said is [.., $"Mina: {Answer}"], 120);
        Say(Thanks);
        Await(static () => Said is [$"Ren: {Hello}", "Ren *3", $"Mina: {Answer}", $"Ren: {Thanks}"]);
        var hasLeft = false;
        NetworkTaskManager.Send(new ClanQuitNetworkTask(), _ => hasLeft = true);
        // The process may end only after the reply, because the first game waits for the notice
        // that follows the farewell.
        Await(() => hasLeft);
    }

    private void EnterClub()
    {
        ClanInfoObject.RequestClanLobby();
        Await(static () =>
        {
            // The reward window can open at any moment of the wait and lie over the lobby, so it
            // is looked for each time the condition is asked.
            if (Stands<UIPopup_AttendanceReward>())
                The<UIPopup_AttendanceReward>().Tap("confirmButton");
            return UIManager.Instance.OpenUIList is [.., UIClanLobby { IsAnimationEnd: true }] && UIManager.CanInputLayer.CanInput
                && GameSessionManager.Instance.IrcState == IrcState.Registered && Chat.Lines.Count > 0;
        }, 60);
    }

    private static void Say(string text)
    {
        The<UIClanLobby>().Write("clanScriptChatPopulator.chatInput", text);
        The<UIClanLobby>().Tap("clanScriptChatPopulator.sendChatButton");
    }
}
