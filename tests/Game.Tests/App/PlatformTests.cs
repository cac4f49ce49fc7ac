/*
 * Checks how the desktop stands in for the publisher's account services, and how the client keeps
 * the server's time. Requests go to DesktopAccounts by method name; answers are queued as JSON in
 * NativeCallBack, handed out as frames pass, and reach the service's events and its last result
 * code. A test therefore has to run world.Frames before it looks at an answer. World supplies the
 * folders, frames and collected lines, and the shared collection keeps its users from running side
 * by side.
 */
using Newtonsoft.Json.Linq;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>The publisher's accounts as a desktop has them.</summary>
[Collection(World.Collection)]
public sealed class PlatformTests : IDisposable
{
    /// <summary>
    /// Fields are initialised before the constructor body, so the world already exists when the
    /// callback is set up.
    /// </summary>
    private readonly World world = new();
    private readonly PlatformServicePellam service = new();

    public PlatformTests() => NativeCallBack.Instance.Init();

    public void Dispose() => world.Dispose();

    private static string Account => Path.Combine(Folders.Persistent, "guest-account.json");

    [Fact]
    public void A_guest_is_made_once_and_kept_for_its_user_alone()
    {
        var accounts = new DesktopAccounts();
        var answers = new List<RetLogin>();
        service.LoginResponded += answers.Add;
        // A new installation has nothing to choose from.
        accounts.Call("SDKInit");
        accounts.Call("QuickLogin");
        // A second object has nothing in memory and must find the guest on disk. Same id and
        // token, but new only the first time.
        new DesktopAccounts().Call("QuickLogin");
        // Answers come one a frame, so the frames have to cover the calls made before.
        world.Frames(4);
        Assert.Equal(2, answers.Count);
        Assert.Equal((answers[0].UID, answers[0].ACCESS_TOKEN, true, false),
            (answers[1].UID, answers[1].ACCESS_TOKEN, answers[0].IS_NEW, answers[1].IS_NEW));
        Assert.True(long.Parse(answers[1].UID) > 0);
        Assert.Equal((LoginMethod.Device, answers[1].UID), (service.CachedLoginMethod, service.CachedUid));
        // The file holds the login token, so only its owner may read or write it. Windows has no
        // such mode, and asking for it there would throw.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Account));

        // The account outlives its place on the title.
        accounts.Call("SDKClearAccount");
        world.Frames(2);
        Assert.False(service.HasCachedLogin);
        accounts.Call("QuickLogin");
        world.Frames(2);
        // After clearing, a quick login is refused rather than quietly using the account, although
        // the file still holds it.
        Assert.Equal((int)ResultCode.UID_OR_TOKEN_INVALIDCERT, service.LastResultCode);
        Assert.Contains(answers[1].UID, File.ReadAllText(Account));
        // The token must not turn up in any line that the world has collected.
        Assert.DoesNotContain(world.Lines, line => line.Contains(answers[1].ACCESS_TOKEN));

        // Unless it is deleted: the next login is another player's.
        accounts.Call("SDKDeleteAccount");
        // This call, unlike the quick login, may make a new guest when none is stored.
        accounts.Call("SDKLogin", 0, "", "", false);
        world.Frames(3);
        Assert.True(answers[^1].IS_NEW);
        Assert.NotEqual(answers[1].UID, answers[^1].UID);
    }

    [Theory]
    [InlineData("first gone", false)]
    [InlineData("second gone", false)]
    [InlineData("first changed", false)]
    [InlineData("second empty", false)]
    [InlineData("both changed", true)]
    public void A_damaged_key_is_replaced_by_its_copy_and_a_lost_one_only_by_choice(string damage, bool isLost)
    {
        var answers = new List<RetLogin>();
        service.LoginResponded += answers.Add;
        new DesktopAccounts().Call("SDKLogin", 0, "", "", false);
        // The account is kept twice, in the persistent folder and in the folder above it under the
        // same name.
        string[] files = [Account, Path.Combine(Path.GetDirectoryName(Folders.Persistent)!, Path.GetFileName(Account))];
        // The ranges pick the first file, the second or both, as the row's first word says.
        foreach (var file in damage.StartsWith("both") ? files : damage.StartsWith("first") ? files[..1] : files[1..])
        {
            if (damage.EndsWith("gone"))
                File.Delete(file);
            else
                File.WriteAllText(file, damage.EndsWith("empty") ? "" : File.ReadAllText(file).Replace("\"Token\":\"", "\"Token\":\"0"));
        }
        // A new object is needed here, since the old one could answer from memory without reading
        // the damaged files.
        var accounts = new DesktopAccounts();
        accounts.Call("SDKLogin", 0, "", "", false);
        world.Frames(3);
        // The answer to the very first login is still queued at this point, so both arrive in
        // these frames and answers[0] is the undamaged account.
        Assert.Equal(!isLost, answers[^1].UID == answers[0].UID);
        Assert.Equal(isLost ? (int)ResultCode.ERROR_REBORN_FAILED_NO_DELETE : 0, answers[^1].RESULT_CODE);
        if (!isLost)
        {
            // The intact file has been written over the damaged one, so there are two equal copies
            // again.
            Assert.Equal(File.ReadAllText(files[0]), File.ReadAllText(files[1]));
            return;
        }
        // With both copies lost, the first login only reported an error. Repeating it is the
        // player's choice: now a new guest is made, and the old files are kept under another name
        // instead of being overwritten.
        accounts.Call("SDKLogin", 0, "", "", false);
        world.Frames(3);
        Assert.Equal((0, true), (answers[^1].RESULT_CODE, answers[^1].IS_NEW));
        Assert.All(files, static file => Assert.True(File.Exists(file + ".damaged")));
    }

    [Fact]
    public void A_way_in_that_a_desktop_lacks_is_refused_not_ignored()
    {
        // The refusal travels the same way as any other answer, so a caller that waits for one is
        // not left hanging.
        NoxaSDK.Instance.LoginWithApple(false);
        world.Frames(2);
        Assert.Equal((int)ResultCode.SOCIAL_ACCOUNT_NOT_LINK, service.LastResultCode);
    }

    [Fact]
    public void A_text_is_copied_where_there_is_a_window()
    {
        // Without a CopyText handler there is no clipboard, and the call returns a code other than
        // 0.
        Assert.NotEqual(0, service.CopyToClipboard("12 345"));
        var copied = "";
        Machine.CopyText = text => copied = text;
        Assert.Equal((0, 0, "12 345"), (service.CopyToClipboard("12 345"), service.LastResultCode, copied));
        // The handler is static and would otherwise stay set for the tests that follow.
        Machine.CopyText = null;
    }

    [Fact]
    public void Answers_come_one_a_frame_and_name_only_known_handlers()
    {
        var codes = new List<int>();
        service.ShareImageResponded += answer => codes.Add(answer.RESULT_CODE);
        // The first four texts are empty, lack a method, are no JSON or name an unknown method.
        // They are dropped without an exception, and so are extra fields such as "more".
        foreach (var text in new[] { "", "{}", "no json", """{"METHOD":"Release"}""",
            """{"METHOD":"OnSystemShareNotify","R_CODE":1,"more":2}""", """{"METHOD":"OnSystemShareNotify","R_CODE":2}""" })
            Assert.Equal("", NativeCallBack.CallBack(text));
        // Two frames bring only the first valid answer and the third brings the next. The dropped
        // texts do not use up a frame each, or the 1 would come later.
        world.Frames(2);
        Assert.Equal([1], codes);
        world.Frames(1);
        Assert.Equal([1, 2], codes);
        Assert.True(NativeCallBack.Instance.Alive());
    }

    [Theory]
    [InlineData(LoginMethod.MigrationCode, "", "7", 100117)]
    [InlineData(LoginMethod.PublisherPlatform, "nobody", "7", 100300)]
    [InlineData(LoginMethod.PublisherPlatform, "a@b.example", "", 100306)]
    public void What_can_be_seen_to_be_wrong_is_refused_at_once(LoginMethod method, string first, string second, int code)
    {
        // No frames run here: the code is both returned and stored at once. An empty migration
        // code, a name that is no mail address and an empty second text each have their own code.
        Assert.Equal(code, service.Login(method, first, second));
        Assert.Equal(code, service.LastResultCode);
        // A missing argument is a mistake of the caller, not of the player, so it throws instead
        // of giving a code. Assert.Throws wants exactly the named type, so the two cases must
        // differ.
        Assert.Throws<ArgumentOutOfRangeException>(() => service.Login(method, first));
        Assert.Throws<ArgumentException>(() => service.Login(LoginMethod.Amazon));
        Assert.Equal(100211, service.BindAccount(LoginMethod.Device));
    }

    [Fact]
    public void A_crash_report_is_json_whose_facts_are_texts()
    {
        var report = JObject.Parse(CrashReportService.CreateMessage("It broke", "at Somewhere"));
        Assert.Equal(["message", "stack_trace", "user", "build", "info"], report.Properties().Select(static property => property.Name));
        Assert.Equal("218202(build_r57)", (string?)report["build"]!["revision"]);
        // The system facts are a JSON text inside the JSON, so they have to be parsed a second
        // time.
        Assert.NotNull(JObject.Parse((string)report["info"]!["system"]!)["supports_render_texture_format"]);
    }
}

/// <summary>
/// Runs in the same collection because it uses World as well and the clock is a singleton.
/// </summary>
[Collection(World.Collection)]
public sealed class ClockTests
{
    [Fact]
    public void The_servers_time_goes_on_by_itself_and_requests_count_from_each_other()
    {
        using var world = new World();
        var clock = ClientTimeWatch.Instance;
        // Before any server time is known there is nothing to count from, and the result is 0.
        Assert.Equal(0, clock.ClientUpTime);
        var start = new DateTime(2026, 5, 1, 12, 0, 0);
        clock.SyncServerTimeTicks(start.Ticks);
        Assert.Equal(0, clock.ClientUpTime);
        // Ten frames of 0.25 are 2.5 seconds and are told as 2. Fourteen more are 3.5, but the
        // next reading is 4: each counts from the one before, and together they make up the full 6
        // seconds, so the half is not lost.
        world.Frames(10, 0.25f);
        Assert.Equal(2, clock.ClientUpTime);
        world.Frames(14, 0.25f);
        Assert.Equal(4, clock.ClientUpTime);
        Assert.Equal(6, (clock.CurrentTime - start).TotalSeconds, 3);
        // The moment lies 1.5 seconds before 1970 and gives -1, so fractions are cut towards zero,
        // not rounded down to -2.
        Assert.Equal(-1, ClientTimeWatch.DateTimeToUnixTimestamp(new DateTime(1969, 12, 31, 23, 59, 58, 500)));
        // One answer with a time that can't be would end whatever reads the clock.
        foreach (var nonsense in new[] { long.MaxValue, DateTime.MaxValue.Ticks, long.MinValue })
        {
            // long.MaxValue and long.MinValue are outside what a DateTime can hold.
            // DateTime.MaxValue.Ticks just fits, but overflows as soon as any time is added.
            ClientTimeWatch.TakeServerTime(nonsense);
            clock.SyncServerDateTimeByTick(start.Ticks, nonsense);
            Assert.Equal(start, clock.CurrentTime);
        }
    }
}
