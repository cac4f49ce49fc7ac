/*
 * Boots the client from its first scene against the local server, and checks that it reaches the
 * title, and from there an account, even after faults. A test usually spoils something first,
 * through refused, the server's documents, the machine's network or files on disk, then loads
 * Entry.FirstScene and calls ReachTitle. From the title on, game.Spoil replaces single answers of
 * the game protocol, and the login is driven by taps or straight through LoginTask. Popup,
 * IsAtTitle and Queue are polled while frames run, so a step must wait for its screen before it
 * taps.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the first object to the title, on the sample world and without a window.</summary>
[Collection(World.Collection)]
public sealed class BootTests : WholeClient
{
    /// <summary>Paths that the server refuses for now.</summary>
    private string refused = "";

    /// <summary>
    /// Asks refused anew on each request, so a test can close and reopen a path while the server
    /// runs. An empty text lets everything pass; otherwise any path that contains it, in the same
    /// case, is refused.
    /// </summary>
    protected override void Between(WebApplication app) => app.Use((HttpContext call, RequestDelegate next) =>
    {
        if (refused == "" || !call.Request.Path.Value!.Contains(refused, StringComparison.Ordinal))
            return next(call);
        // Some servers say so with a page, as if all were well.
        call.Response.StatusCode = refused == "management" ? StatusCodes.Status200OK : StatusCodes.Status503ServiceUnavailable;
        // The page goes out under either status, so for "management" the status looks well and
        // only the body shows that the data is missing.
        return call.Response.WriteAsync("<html>Closed</html>");
    });

    /// <summary>
    /// Null as long as there is no UIManager or no open popup, which lets waits poll it from the
    /// first frame on.
    /// </summary>
    private static UIPopup_System? Popup =>
        UIManager.IsAlive && UIManager.Instance.IsOpened<UIPopup_System>() ? UIManager.Instance.Get<UIPopup_System>() : null;

    /// <summary>
    /// The title may be open while the patch screen still lies over it; only without that screen
    /// does the start count as done.
    /// </summary>
    private static bool IsAtTitle =>
        UIManager.IsAlive && UIManager.Instance.IsOpened<UITitle>() && !UIManager.Instance.IsOpened<UIPatchDownload>();

    private string Story => string.Join("\n", world.Lines.TakeLast(12));

    /// <summary>
    /// Ends on a popup as well as on the title, so an unexpected message fails at once and with its
    /// own text, not after the full time.
    /// </summary>
    private void ReachTitle() =>
        Assert.True(world.Until(static () => IsAtTitle || Popup != null, 120) && Popup == null, $"{Popup?.MessageLabels[0].Text}\n{Story}");

    /// <summary>
    /// Each case breaks one thing, expects its message in place of the title, then repairs
    /// everything and confirms. The same run must then reach the title without the scene being
    /// loaded again.
    /// </summary>
    [Theory]
    [InlineData("no network", "네트워크에 연결할 수 없습니다.")]
    [InlineData("server off", "서버 정보를 받지 못했습니다.")]
    [InlineData("no management data", "서버의 상태를 확인하지 못했습니다.")]
    [InlineData("new client", "새로운 버전이 나왔습니다.")]
    [InlineData("strange version", "서버의 버전 정보가 올바르지 않습니다.")]
    [InlineData("broken catalog", "서버 정보를 받지 못했습니다.")]
    [InlineData("lost texts", "서버 정보를 받지 못했습니다.")]
    [InlineData("full disk", "저장 공간이 부족합니다.")]
    [InlineData("maintenance", "2026/05/01 10:00\n~ 2026/05/01 12:00")]
    public void Every_fault_has_its_message_and_its_way_on(string fault, string message)
    {
        switch (fault)
        {
            case "no network":
                Machine.Reach = static () => NetworkReach.None;
                break;
            case "server off":
                refused = "server-info";
                break;
            case "no management data":
                refused = "management";
                break;
            case "new client":
                server.Documents.LatestClientVersion = "1.1.0";
                break;
            case "strange version":
                // Two numbers where three are needed, so this is a malformed version and not a
                // newer one, unlike "1.1.0" above.
                server.Documents.LatestClientVersion = "1.1";
                break;
            case "broken catalog":
                refused = "MediaCatalog";
                break;
            case "lost texts":
                Folders.BuiltIn = CopyWithout("Table");
                break;
            case "maintenance":
                // A refused catalog alone gives the general message, as "broken catalog" shows;
                // with this status and these times set, the popup must name the hours instead.
                refused = "TableCatalog";
                server.Documents.ServerStatus = 7;
                server.Documents.Maintenance = (new(2026, 5, 1, 10, 0, 0), new(2026, 5, 1, 12, 0, 0), "Tide work");
                break;
        }
        Scenes.Load(Entry.FirstScene);
        if (fault == "full disk")
        {
            // No disk is filled: the status is sent by hand, and only once the patch screen is
            // active.
            Assert.True(world.Until(static () => UIManager.IsAlive
                && UIManager.Instance.Get<UIPatchDownload>() is { SceneObject.ActiveSelf: true }));
            MessagingSystem.Instance.TriggerMessage(new PatchStatusChangedMessage(PatchStatus.DiskFull));
        }
        Assert.True(world.Until(static () => Popup != null, 60), Story);
        Assert.Contains(message, Popup!.MessageLabels[0].Text);
        // Sixty more frames show that the start really halts at the message and does not open the
        // title behind it.
        world.Frames(60);
        Assert.False(UIManager.Instance.IsOpened<UITitle>());

        // All faults are undone whatever the case was, and before the confirmation, since that is
        // what sets the start going again.
        refused = "";
        Folders.BuiltIn = SampleWorld.Built.BuiltIn;
        Machine.Reach = static () => NetworkReach.Local;
        server.Documents.LatestClientVersion = "1.0.0";
        server.Documents.ServerStatus = 1;
        server.Documents.Maintenance = null;
        Popup.OnConfirmButtonClicked();
        ReachTitle();
    }

    /// <summary>The delivered files, beside those of this test's own player.</summary>
    private static string CopyWithout(string lost)
    {
        // Leaves out files whose relative path begins with the given text, so "Table" drops that
        // folder but would also drop a "Tables.json" beside it. The copy does not overwrite: a
        // second call with the same cache folder would throw.
        var copy = Path.Combine(Folders.Cache, "delivered");
        foreach (var file in Directory.EnumerateFiles(SampleWorld.Built.BuiltIn, "*", SearchOption.AllDirectories))
        {
            var name = Path.GetRelativePath(SampleWorld.Built.BuiltIn, file);
            if (name.StartsWith(lost, StringComparison.Ordinal))
                continue;
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(copy, name))!);
            File.Copy(file, Path.Combine(copy, name));
        }
        return copy;
    }

    /// <summary>As a process leaves a device that ends right after it got the list of assets.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_first_screens_need_no_download(bool hasNetwork)
    {
        // Only the list is unpacked, from the archive's first entry, and none of the assets it
        // names. The extraction throws if the file is there already.
        using (var zip = System.IO.Compression.ZipFile.OpenRead(Path.Combine(SampleWorld.Built.Served, "Android", "catalog_Android.zip")))
            System.IO.Compression.ZipFileExtensions.ExtractToFile(zip.Entries[0], Path.Combine(Folders.Persistent, "catalog_Remote.json"));
        if (!hasNetwork)
            Machine.Reach = static () => NetworkReach.None;
        Scenes.Load(Entry.FirstScene);
        // Without a network the start must stop at a popup first; once the network is back,
        // confirming it is enough to go on.
        if (!hasNetwork)
        {
            Assert.True(world.Until(static () => Popup != null, 60), Story);
            Machine.Reach = static () => NetworkReach.Local;
            Popup!.OnConfirmButtonClicked();
        }
        ReachTitle();
    }

    [Fact]
    public void A_second_start_fetches_nothing_but_what_was_damaged()
    {
        // A broken remnant of a save, dated two hours back; the start must have removed it by the
        // time the title stands.
        var halfSaved = Path.Combine(Folders.Persistent, "settings.json.17-3.new");
        File.WriteAllText(halfSaved, "{");
        File.SetLastWriteTimeUtc(halfSaved, DateTime.UtcNow.AddHours(-2));
        Scenes.Load(Entry.FirstScene);
        ReachTitle();
        Assert.False(File.Exists(halfSaved));
        Assert.True(GameMain.DataManagerLoaded);
        Assert.True(world.Until(static () => BGMPlayer.Instance.AudioSources!.Any(static source => source.IsPlaying)));
        Assert.Equal("Audio/BGM/Theme_01", BGMPlayer.Instance.CurBGMExcel!.Value.Path);
        Assert.Equal("ko-KR", GameSetting.LanguageCultureInfo.Name);
        Assert.Equal(ContentDocuments.GroupName, GameConfig.Instance.FindLastServer());
        Assert.True(world.Until(static () => ProhibitedWordDownLoadService.Downloading == null));
        // The bare word is masked letter by letter, two stars for two letters, while the longer
        // word that begins with it stays whole. The list has to be downloaded first, hence the
        // wait before.
        Assert.Equal("**! 바보온달", ProhibitedWordDownLoadService.Filter("바보! 바보온달"));

        // Gathers the total of each download that reports progress. It must still be empty after
        // the second start, which shows that intact files are not fetched again.
        var starts = new List<long>();
        MessagingSystem.Instance.AttachListener<DownloadProgressMessage>(message =>
        {
            starts.Add(((DownloadProgressMessage)message).TotalCount);
            return true;
        });
        var archive = Directory.EnumerateFiles(TablePatchStrategy.Folder).First(static file => !Path.HasExtension(file));
        var bytes = File.ReadAllBytes(archive);
        // As if it came in the middle of a fade.
        UIManager.Instance.FadeOutImmediately();
        AssetHost.Logout();
        // The old title is still open right after the logout, and ReachTitle would be content with
        // it, so its closing is awaited first.
        Assert.True(world.Until(static () => !IsAtTitle));
        ReachTitle();
        Assert.Empty(starts);
        Assert.True(world.Until(static () => !UIManager.Instance.FadeInOutTween.SceneObject.ActiveSelf));

        // Inverts each byte, 0x50 to 0xAF for instance. The length stays the same, so the damage
        // shows in the content and not in the size.
        File.WriteAllBytes(archive, [.. bytes.Select(static value => (byte)~value)]);
        // The list serves here only as the holder of a pause that nothing in this test resumes. If
        // the restart kept it, time would still be paused after the pair of calls below.
        TimeScaleService.Pause(starts, 0, 1);
        AssetHost.Logout();
        Assert.True(world.Until(static () => !IsAtTitle));
        ReachTitle();
        Assert.Equal(bytes, File.ReadAllBytes(archive));
        // Whatever stopped the time before is forgotten.
        TimeScaleService.Pause(this, 0, 1);
        TimeScaleService.Resume(this);
        Assert.False(TimeScaleService.IsPaused);

        // No save is asked for, so finding the value after Close and a fresh Load shows that
        // closing writes the settings.
        GameConfig.Instance.Set("Academy", "harbour");
        GameLoop.Close();
        Assert.True(GameConfig.Instance.Load());
        Assert.Equal("harbour", GameConfig.Instance.FindString("Academy"));
    }

    [Fact]
    public void Tables_that_were_loaded_ahead_count_only_while_their_archives_stay()
    {
        // Blocks the test's thread without running frames, so the loading has to finish on its own
        // in the background.
        static void LoadAhead()
        {
            TablesAhead.Begin();
            Assert.True(SpinWait.SpinUntil(static () => !TablesAhead.IsUnderWay, TimeSpan.FromSeconds(60)));
        }
        Scenes.Load(Entry.FirstScene);
        ReachTitle();
        // Kept to compare by reference: the same object means the old tables are in use, another
        // one that the new set has replaced them.
        var characters = DataManager.Get<CharacterData>();
        // The events' products join them only after everything has loaded.
        var products = DataManager.Need<ShopData>().ShopKeys.Order().ToArray();

        LoadAhead();
        // Not seen yet.
        Assert.Same(characters, DataManager.Get<CharacterData>());
        // The order matters: the tables are reset, the ones loaded ahead are taken over, the
        // shared battle definitions get ready, the loaders run, and only then does the
        // preprocessing join what depends on several tables.
        DataManager.Initialize();
        Assert.True(TablesAhead.Take());
        BattleDefinitions.LoadShared();
        Assert.True(SpinWait.SpinUntil(static () => BattleDefinitions.Current is { Effects.HasValue: true, Looks.HasValue: true },
            TimeSpan.FromSeconds(60)));
        foreach (var load in GameTables.Loaders)
            load();
        DataManager.DataPreprocessing();
        Assert.NotSame(characters, DataManager.Get<CharacterData>());
        // The same keys as after the ordinary start, so the events' products were joined here too,
        // neither lost nor doubled.
        Assert.Equal(products, DataManager.Need<ShopData>().ShopKeys.Order());
        Assert.Equal("확인", DataManager.Get<LocalizeData>()!.GetText("BUTTON_OK"));
        // What the game reads later, as it does the maps of its battles, comes from the archives themselves.
        TableService.ClearCache();
        Assert.NotNull(TableService.LoadBytes("RawData/Table/Excel/ShopExcelTable", ".bytes"));

        LoadAhead();
        // The content is untouched; a write time one minute ahead is enough for Take to turn down
        // what was loaded before.
        File.SetLastWriteTimeUtc(TablePatchStrategy.PathOf("Excel.zip"), DateTime.UtcNow.AddMinutes(1));
        Assert.False(TablesAhead.Take());
    }

    [Fact]
    public void A_new_player_comes_from_the_title_to_an_account()
    {
        GameMain.SkipCompulsoryTutorial = true;
        Scenes.Load(Entry.FirstScene);
        ReachTitle();
        Await(static () => UIManager.Instance.Get<UITitle>()!.IsAnimationEnd && UIManager.CanInputLayer.CanInput);
        var title = UIManager.Instance.Get<UITitle>()!;
        title.Tap("screenEventTrigger");
        // With one way to log in there is nothing to choose.
        Await(() => title.Shows("agreementPopup") && title.agreementPopup.HasAgreementContent);
        // Declining must lead back to the touch indicator, and a further touch must open the
        // agreement again.
        title.Tap("agreementPopup.cancelButton");
        Assert.True(title.Shows("touchToStartIndicator"));
        title.Tap("screenEventTrigger");
        Await(() => title.Shows("agreementPopup"));
        title.Tap("agreementPopup.userAgreementContentAcceptCheckBox");
        Assert.False(title.agreementPopup.confirmButton.isColliderEnabled, "one of two was accepted");
        title.Tap("agreementPopup.privacyPolicyContentAcceptCheckBox");
        title.Tap("agreementPopup.confirmButton");

        Await(IsAsked);
        Popup!.Tap("ConfirmButton");
        Await(() => title.Shows("nicknamePopup") && UIManager.CanInputLayer.CanInput);
        title.Write("nicknamePopup.nicknameInput", "Mina");
        title.Tap("nicknamePopup.confirmButton");
        NameLaterAndDownload(title);
        Await(IsHome);
        Assert.Equal("Mina", ZorvAccount.Instance.AccountInfo.Nickname);

        static bool IsAsked() => Popup is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;
    }

    /// <summary>
    /// The steps shared by both ways to an account: from the popup for the call name to the
    /// accepted download. It returns right after the last tap, so the caller still has to wait for
    /// home.
    /// </summary>
    private void NameLaterAndDownload(UITitle title)
    {
        Await(() => title.Shows("callNamePopup") && UIManager.CanInputLayer.CanInput);
        // Without a Japanese keyboard the suggestion is the way on, and comes back.
        title.Write("callNamePopup.callnameInput", "Minsu");
        title.Tap("callNamePopup.confirmButton");
        Await(() => Popup is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
        Popup!.Tap("ConfirmButton");
        var input = title.GetComponentInChildren<UITitleCallNamePopup>()!.callnameInput;
        // Confirming the popup must replace the Latin name by the suggestion; only then is the
        // field emptied, to try the other refused input.
        Await(() => input.Value == "センセイ" && UIManager.CanInputLayer.CanInput);
        title.Write("callNamePopup.callnameInput", "");
        title.Tap("callNamePopup.confirmButton");
        Await(() => Popup is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
        Popup!.Tap("ConfirmButton");
        Await(() => UIManager.Instance.IsOpened<UIPatchDownload>() && Popup is { IsAnimationEnd: true }
            && UIManager.CanInputLayer.CanInput);
        Popup!.Tap("OkButtonNormal");
    }

    /// <summary>The server's part alone: the title's own steps are done.</summary>
    [Fact]
    public void Whatever_a_server_answers_the_player_can_go_on()
    {
        // A disk that takes no settings is no reason to stay outside.
        foreach (var file in new[] { "GlobalConfig.json", "LocalConfig.json", "settings.json", nameof(DeviceOption),
            nameof(LastConnectSaveData) })
            Directory.CreateDirectory(Path.Combine(Folders.Persistent, file, "taken"));
        // Starts with a filled folder under each name that the settings would use, so none of them
        // can be written as a file.
        Scenes.Load(Entry.FirstScene);
        ReachTitle();
        Await(static () => UIManager.Instance.Get<UITitle>()!.IsAnimationEnd && UIManager.CanInputLayer.CanInput);
        var (title, login) = (UIManager.Instance.Get<UITitle>()!, TaskManager.Instance.GetTask<LoginTask>()!);
        GameConfig.Instance.Set(GameConfig.MusicMixerVolume, -20);
        // A ticket left from before; the timeout in the first case below must clear it, or later
        // logins would go on presenting it.
        login.WaitingTicket = "old";
        foreach (var (protocol, fault, message) in new (Protocol, WireFault, string)[]
        {
            (Protocol.Queuing_GetTicket, WireFault.Error(WebAPIErrorCode.GatewayWaitingTicketTimeOut), "접속 대기 시간이 지났습니다."),
            (Protocol.Account_CheckPellam, new WireFault.Other("""{"protocol":"Mail_List","packet":"{}"}"""), "Mail_List"),
        })
        {
            // Spoil is asked for each protocol: a fault takes the place of the answer, null lets
            // the server's own through. The second fault answers under another protocol's name,
            // and the popup must show that name.
            game.Spoil = asked => asked == protocol ? fault : null;
            Start();
            Await(() => Popup is { IsAnimationEnd: true } && title.Shows("touchToStartIndicator") && UIManager.CanInputLayer.CanInput);
            Assert.Contains(message, Popup!.Read("MessageLabels[0]"));
            Popup!.Tap("ConfirmButton");
        }
        Assert.Equal("", login.WaitingTicket);

        // Its count drives the queue. The first request gets 1000030 - 20 = 1000010, which less
        // the allowed 10 leaves 1000000 waiting, shown as "999999+"; the second gets 999990 and
        // shows "999980".
        var asked = new List<int>();
        game.Spoil = protocol =>
        {
            if (protocol == Protocol.Queuing_GetTicket)
                asked.Add(asked.Count);
            return protocol == Protocol.Queuing_GetTicket
                ? new WireFault.Other(JsonService.SerializePlainObject(new
                {
                    protocol = $"{protocol}",
                    packet = $$"""{"WaitingTicket":"place","TicketSequence":{{1000030 - asked.Count * 20}},"AllowedSequence":10}"""
                }))
                    : null;
        };
        Start();
        Await(static () => Queue is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
        Assert.Equal(("999999+", "place"), (Queue!.Read("waitingNumberLabel"), login.WaitingTicket));
        Await(static () => Queue?.Read("waitingNumberLabel") == "999980");
        Queue!.Tap("cancelButton");
        Assert.True(title.Shows("touchToStartIndicator"));
        title.Tap("screenEventTrigger");
        Await(static () => Queue is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
        // Cancelling and touching again took up the same place: the queue is back, and no third
        // request was needed for it.
        Assert.Equal(2, asked.Count);
        // This server has forgotten the place.
        game.Spoil = static _ => null;
        Confirm("GatewayWaitingTicketTimeOut");
        Assert.Equal((null, "", true), (Queue, login.WaitingTicket, title.Shows("touchToStartIndicator")));

        // A server that knows of no account, makes one, and seems not to.
        game.Spoil = static asked => asked == Protocol.Account_Create
            ? WireFault.Answer(Protocol.Error, new ErrorPacket { ErrorCode = WebAPIErrorCode.AccountCreateAlreadyPublisherAccoundId })
            : null;
        Start();
        // Here the message is a question: confirming it asks for a new account, whose answer is
        // then replaced by an error.
        Confirm("ERROR_ACCOUNT_FIND_FAIL");
        Await(() => title.Shows("touchToStartIndicator") && IsAsked());
        Popup!.Tap("ConfirmButton");

        // Only the answer was lost: the account is there now, without a name.
        game.Spoil = static asked => asked == Protocol.Account_Nickname ? WireFault.Error(WebAPIErrorCode.AccountNicknameWithInvalidString)
            : null;
        // No question comes this time. The account was made although its answer was spoiled, so
        // the login goes straight on to the missing name.
        Start();
        Await(() => title.Shows("nicknamePopup") && UIManager.CanInputLayer.CanInput);
        title.Write("nicknamePopup.nicknameInput", "Mina");
        title.Tap("nicknamePopup.confirmButton");
        Confirm("AccountNicknameWrongForm_Message");
        Assert.True(title.Shows("nicknamePopup"));
        GameMain.SkipTutorial = false;
        var isAskedForTutorials = false;
        // Spoils nothing and only listens: the flag stays true once the tutorials have been asked
        // for, which is checked at the end.
        game.Spoil = asked =>
        {
            isAskedForTutorials |= asked == Protocol.Account_GetTutorial;
            return null;
        };
        title.Tap("nicknamePopup.confirmButton");
        GameMain.SkipCompulsoryTutorial = true;
        NameLaterAndDownload(title);
        Await(IsHome);
        Assert.Equal((true, true), (isAskedForTutorials, login.IsLoginFinished()));
        Assert.Equal((0, ContentDocuments.GroupName),
            (GameConfig.Instance.FindNumber(GameConfig.MusicMixerVolume), GameConfig.Instance.FindLastServer()));

        // Goes around the title's touch and agreement by calling the login directly, with the
        // screen's touch turned off first as the tests drive it themselves.
        void Start()
        {
            title.ActivateScreenEvent(false);
            login.StartLoginWithAccountCheckPellam("4711", "a guest's own token");
        }

        static bool IsAsked() => Popup is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput;

        // Compares with the localized text of the key, so the check holds for whatever wording the
        // table has, and waits until the popup takes a tap.
        void Confirm(string key)
        {
            Await(IsAsked);
            Assert.Equal(ScreenLooks.Localize(key), Popup!.Read("MessageLabels[0]"));
            Popup!.Tap("ConfirmButton");
        }
    }

    [Fact]
    public void A_device_comes_in_without_a_publisher()
    {
        Scenes.Load(Entry.FirstScene);
        ReachTitle();
        TaskManager.Instance.GetTask<LoginTask>()!.StartLoginWithAccountPassCheck("this device");
        Await(static () => Popup is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput);
        Assert.Equal(ScreenLooks.Localize("ERROR_ACCOUNT_FIND_FAIL"), Popup!.Read("MessageLabels[0]"));
        Popup!.Tap("ConfirmButton");
        Await(static () => UIManager.Instance.Get<UITitle>()!.Shows("nicknamePopup") && UIManager.CanInputLayer.CanInput);
        GameConfig.Instance.SaveLocal();
        // The token is looked for as plain text, and Single demands exactly one file at the top of
        // the folder that holds it; none or two would throw. That one must be marked as secret.
        var file = Directory.GetFiles(GameMain.PersistentDataPath).Single(static path => File.ReadAllText(path).Contains("this device"));
        Assert.True(SafeFile.IsSecret(file));
    }

    /// <summary>
    /// Unlike Popup it does not ask whether UIManager is alive, so it may be used only after the
    /// start has made one.
    /// </summary>
    private static UIPopup_ServerWaitingConnection? Queue =>
        UIManager.Instance.IsOpened<UIPopup_ServerWaitingConnection>() ? UIManager.Instance.Get<UIPopup_ServerWaitingConnection>() : null;

    /// <summary>
    /// Arguments are evaluated in order, so the story is read after the wait and holds the lines
    /// from its end.
    /// </summary>
    private void Await(Func<bool> condition) => Assert.True(world.Until(condition, 20), Story);

    /// <summary>
    /// The first two numbers must agree, and the third may not be below the latest: 1.2.10 passes
    /// for 1.2.9, as numbers and not as text, while 1.3.0 is refused although it is newer. A
    /// malformed latest version has its own status, a malformed own one counts as outdated, and an
    /// empty latest demands nothing.
    /// </summary>
    [Theory]
    [InlineData("1.2.4", "1.2.3", UIPatchDownload.AppVersionStatus.NeedAppUpdate)]
    [InlineData("1.2.9", "1.2.10", UIPatchDownload.AppVersionStatus.None)]
    [InlineData("1.2.9", "1.3.0", UIPatchDownload.AppVersionStatus.NeedAppUpdate)]
    [InlineData("1.2", "1.2.0", UIPatchDownload.AppVersionStatus.InvalidVersionFormat)]
    [InlineData("1.2.0", "1.2", UIPatchDownload.AppVersionStatus.NeedAppUpdate)]
    [InlineData("", "1.2", UIPatchDownload.AppVersionStatus.None)]
    public void A_client_must_know_what_the_servers_speak(string latest, string own, UIPatchDownload.AppVersionStatus expected) =>
        Assert.Equal(expected, UIPatchDownload.CheckAppVersion(latest, own));
}
