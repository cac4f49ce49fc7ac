/*
 * Drives `ResourcePatcher` in a test world against a local content server and compares what was
 * requested, what was told and what lies on the device. The server's first step notes each path in
 * `asked` and lets `trouble` answer instead of the content. `Start` walks through a whole patch
 * and empties `asked` and `told` first, so the checks after it see the last run only. A typical
 * test starts once, changes the published folder or the device's files, and starts again. The
 * voice pack test goes through `TTSService` instead, with `Ask` turning its callbacks into
 * results.
 */
using System.Collections;
using System.Collections.Concurrent;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A device, a server and what goes wrong between them.</summary>
[Collection(World.Collection)]
public sealed class PatcherTests : IAsyncLifetime
{
    /// <summary>
    /// The patcher, the messages and the host's settings are static, so the tests share one
    /// collection, whose members xUnit doesn't run in parallel.
    /// </summary>
    private readonly World world = new();
    private readonly PublishedContent published = new();
    /// <summary>
    /// Requests are noted on the server's threads while the test reads on its own.
    /// </summary>
    private readonly ConcurrentQueue<string> asked = [];
    private readonly List<PatchStatusChangedMessage> told = [];
    private ContentServer server = null!;

    /// <summary>Answers in the server's place when it returns true.</summary>
    private Func<HttpContext, Task<bool>> trouble = _ => Task.FromResult(false);

    private static ResourcePatcher Patcher => ResourcePatcher.Instance;

    public async ValueTask InitializeAsync()
    {
        published.Bundle("ui.bundle", "screens", isEarly: true).Bundle("notes.bundle", new string('n', 300_000))
            .Media("Audio/BGM/Theme.ogg", "music")
            .Table("Excel.zip", ("table/excel/goldexceltable.bytes", "gold")).Table("Module.zip", ("ground/module/modules.json", "{}"))
            .Table("Battle.zip", ("table/battle/effects.json", "[]")).Table("LevelSkill.zip", ("table/levelskill/7.bytes", "seven"));
        published.Publish();
        server = await ContentServer.Start(published.Folder, 0, app => app.Use(async (context, next) =>
        {
            // `/content/Android/notes.bundle` is noted as `Android/notes.bundle`. This happens
            // before `trouble` is asked, so a request that gets a broken answer counts as well.
            asked.Enqueue(context.Request.Path.Value![("/content/".Length)..]);
            if (!await trouble(context)) await next(context);
        }));
    }

    /// <summary>
    /// The folder goes last, since the server reads from it until it is disposed.
    /// </summary>
    public async ValueTask DisposeAsync()
    {
        world.Dispose();
        await server.DisposeAsync();
        Directory.Delete(published.Folder, true);
    }

    /// <summary>
    /// Built on each use, because the server's root is known only after `InitializeAsync`.
    /// </summary>
    private ServerInfoConnectionGroupData Group => new() { Name = "Test", AddressablesCatalogUrlRoot = server.Root + "/content" };

    /// <summary>
    /// Nothing moves a routine but the world's frames, so `Until` has to step them until the
    /// routine is done. One that doesn't end in time fails the test.
    /// </summary>
    private void Run(IEnumerator routine)
    {
        var running = Patcher.StartRoutine(routine)!;
        Assert.True(world.Until(() => running.IsDone, 60));
    }

    /// <summary>The way from the first catalog to the last stored one, as the patch screen goes it. False when a catalog failed.</summary>
    private bool Start()
    {
        asked.Clear();
        told.Clear();
        // A patcher still alive would bring its lists from the last run along. With it gone, the
        // new run has to rely on what is on the disk, as after a restart of the game.
        if (ResourcePatcher.IsAlive) EngineObject.DestroyNow(Patcher.SceneObject);
        Patcher.Initialize(Group);
        MessagingSystem.Instance.AttachListener<PatchStatusChangedMessage>(Listen);
        var isPatched = true;
        // One failure sticks, whatever the later catalogs report. All four are still tried before
        // `Start` gives up.
        void Need(PatchStatus status) => isPatched &= status is PatchStatus.DownloadCatalogSuccess or PatchStatus.NoNeedToDownloadCatalog;
        Run(Patcher.UpdateTableCatalog(Need));
        Run(Patcher.UpdateMediaCatalog(Need));
        Run(Patcher.UpdateAssetBundleCatalog(Need));
        // The stored hash has to be loaded before the update, which decides by it whether the
        // catalog is fetched.
        Patcher.LoadAddressableCatalogHash();
        Run(Patcher.UpdateAddressableCatalog(Need));
        if (!isPatched) return false;
        // From here on the patcher works with the stored catalogs, so this is reached only when
        // none of them failed.
        Patcher.Initialize();
        Run(Patcher.DownloadPrologueBundles());
        // Table bundles that fail their check are fetched again, three times at most. The loop
        // ends early once the check returns null or an empty list.
        for (var i = 0; i < 3 && Patcher.TablePrologCRC() is { Count: > 0 } failed; i++) Run(Patcher.DownloadBundles(failed, true, 1));
        Patcher.MapTableRawdataPathToBundleName();
        Patcher.DecompressSkillData();
        Patcher.DeleteDeprecatedBundles();
        Run(Patcher.DownloadBundles());
        Run(Patcher.BuildDownloadFailedList(null));
        // The list of bundles is stored only when nothing failed, so it doesn't vouch for a file
        // that never came. `Start` returns true either way; a test that cares about single files
        // looks at `DownloadFailed`.
        if (!Patcher.DownloadFailed.Any()) Patcher.WriteBundleCatalogFile();
        return true;
    }

    private bool Listen(BaseMessage message)
    {
        told.Add((PatchStatusChangedMessage)message);
        return true;
    }

    /// <summary>
    /// Leaves the archives, bundles and media, sorted because downloads may arrive in any order. A
    /// path that was asked for twice is listed twice, which shows a second try.
    /// </summary>
    private string[] Files => [.. asked.Where(path => !path.EndsWith(".hash") && !path.EndsWith(".json")).Order()];

    private static string Local(string path) => Path.Combine(Folders.Persistent, path);

    /// <summary>
    /// The folder's name is spelled this way on the device too. Another spelling would look beside
    /// the real files.
    /// </summary>
    private static string Notes => Local("AssetBundls/notes.bundle");

    [Fact]
    public void A_device_patches_itself_and_then_asks_for_hashes_only()
    {
        Assert.True(Start());
        Assert.Equal(["Android/catalog_Android.zip", "Android/early-ui.bundle", "Android/notes.bundle",
            "MediaResources/Audio/BGM/Theme.ogg",
            "TableBundles/Battle.zip", "TableBundles/Excel.zip", "TableBundles/LevelSkill.zip", "TableBundles/Module.zip"], Files);
        // Media are found without their ending and in any case: `audio/bgm/THEME` leads to
        // `Audio/BGM/Theme.ogg`.
        Assert.Equal("music", File.ReadAllText(Patcher.GetMediaPath("audio/bgm/THEME")));
        Assert.Equal("gold"u8.ToArray(), new BundleLogicDataReader().ReadBinary("RawData/Table/Excel/GoldExcelTable", "bytes"));
        Assert.Equal("seven", File.ReadAllText(Local("LevelSkill/7.bytes")));

        // Nothing changed, so there is one request for each of the four catalogs' hashes. The two
        // rounds of downloads have nothing to fetch, yet each still tells its start and its end.
        Assert.True(Start());
        Assert.Equal(4, asked.Count);
        Assert.All(asked, path => Assert.EndsWith(".hash", path));
        Assert.Equal(["DownloadStart", "DownloadComplete", "DownloadStart", "DownloadComplete"],
            told.Select(message => message.Status.ToString()));
    }

    [Fact]
    public void What_changed_is_fetched_and_what_left_is_deleted()
    {
        Start();
        published.Bundle("notes.bundle", "shorter").Table("Excel.zip", ("table/excel/goldexceltable.bytes", "more gold")).Publish();
        // No catalog lists this file. The publishing above matters for it as well, since the
        // clean-up goes by a new catalog.
        File.WriteAllText(Local("AssetBundls/old.bundle"), "left over");
        Assert.True(Start());
        Assert.Equal(["Android/notes.bundle", "TableBundles/Excel.zip"], Files);
        Assert.Equal("shorter", File.ReadAllText(Notes));
        Assert.False(File.Exists(Local("AssetBundls/old.bundle")));
        Assert.Equal("more gold"u8.ToArray(), new BundleLogicDataReader().ReadBinary("RawData/Table/Excel/GoldExcelTable", "bytes"));
    }

    /// <summary>Its hash still is the server's, and the file that it names now exists nowhere.</summary>
    [Theory]
    [InlineData("AssetBundls/bundleDownloadInfo.json", "notes")]
    [InlineData("TableBundles/TableCatalog.json", "Excel")]
    [InlineData("catalog_Remote.json", "note")]
    public void A_damaged_catalog_that_can_still_be_read_is_fetched_again(string catalog, string name)
    {
        Start();
        var whole = File.ReadAllText(Local(catalog));
        // `notes` becomes `Xotes`: the text still parses and has the same length, and the hash
        // stored beside it is untouched. Only a check of the catalog's own text can notice.
        File.WriteAllText(Local(catalog), whole.Replace(name, "X" + name[1..]));
        Assert.True(Start());
        Assert.Equal(whole, File.ReadAllText(Local(catalog)));
        // The catalog alone comes anew. The bundles on the device were right all along and must
        // not be fetched because of a wrong name.
        Assert.DoesNotContain(Files, static file => !file.EndsWith("catalog_Android.zip"));
        Assert.Empty(Patcher.DownloadFailed);
    }

    [Fact]
    public void A_bundle_is_read_by_its_own_list_after_another_one_took_its_place()
    {
        var file = Path.Combine(Folders.Cache, "things.bundle");
        // One source lives through all the replacements below, so whatever it remembers of the
        // archive has to be dropped when the file changes.
        var source = new BundleSource(new AssetCatalog
        {
            Assets = [.. new[] { "first", "second", "lost" }.Select(static name =>
                new AssetLine { Address = name, Kind = "txt", Bundle = "things.bundle", Entry = name + ".txt" })]
        }, Folders.Cache);
        Replace(("first", "one"), ("second", new string('2', 5000)));
        Assert.Equal("one", Read("first"));
        Assert.Equal(new string('2', 5000), Read("second"));
        Assert.Throws<FileNotFoundException>(() => Read("lost"));
        // The order, the lengths and the compression all change here. `first` was stored plainly
        // and is now compressed, so places remembered from the old archive would give wrong bytes.
        Replace(("second", "two"), ("lost", "found"), ("first", new string('1', 9000)));
        Assert.Equal(new string('1', 9000), Read("first"));
        Assert.Equal("two", Read("second"));
        Assert.Equal("found", Read("lost"));
        // A zip keeps its list of entries at the end, and the closing record alone takes 22 bytes.
        // Without the last 40 the archive can't be opened.
        File.WriteAllBytes(file, File.ReadAllBytes(file)[..^40]);
        Assert.Throws<InvalidDataException>(() => Read("second"));

        string Read(string name) => System.Text.Encoding.UTF8.GetString(source.Read(source.Find(name)!));

        void Replace(params (string Name, string Text)[] entries)
        {
            // The archive is finished under another name and then moved, so a half-written one
            // never stands at the path. The inner `using` has to end before the move, because
            // closing the zip writes its list of entries.
            using (var zip = new System.IO.Compression.ZipArchive(File.Create(file + ".new"), System.IO.Compression.ZipArchiveMode.Create))
                foreach (var (name, text) in entries)
                {
                    using var entry = new StreamWriter(zip.CreateEntry(name + ".txt", text.Length < 10
                        ? System.IO.Compression.CompressionLevel.NoCompression : System.IO.Compression.CompressionLevel.Optimal).Open());
                    entry.Write(text);
                }
            File.Move(file + ".new", file, overwrite: true);
        }
    }

    /// <summary>
    /// No date tells of it: a disk that fails keeps them. The sample's bundle is no archive, and its skills aren't enciphered.
    /// </summary>
    [Fact]
    public void What_could_not_be_read_is_fetched_again()
    {
        Start();
        var source = new BundleSource(
            new AssetCatalog { Assets = [new() { Address = "note", Kind = "txt", Bundle = "notes.bundle", Entry = "note.txt" }] },
            Path.GetDirectoryName(Notes)!);
        // The bundle's bytes are just what the server has, with date and length unchanged. Only
        // this failed read can make the next start fetch it.
        Assert.Throws<InvalidDataException>(() => source.Read(source.Find("note")!));
        // This file isn't in the archive, so its absence at the end shows that the folder was
        // unpacked anew. The archive itself isn't fetched for that, as `Files` shows.
        File.WriteAllText(Local("LevelSkill/stray.txt"), "left");
        // Switched on for this one read and back off before the patch, because the setting is
        // static.
        GameMain.UseDownloadTableBundles = true;
        Assert.ThrowsAny<Exception>(static () => SkillDataFile.ReadGroup(7));
        GameMain.UseDownloadTableBundles = false;
        Assert.True(Start());
        Assert.Equal(["Android/notes.bundle"], Files);
        Assert.False(File.Exists(Local("LevelSkill/stray.txt")));
    }

    [Fact]
    public void A_flipped_byte_is_fetched_again()
    {
        Start();
        Flip(Patcher.GetTablePath("Excel.zip"));
        Flip(Notes);
        // An unpacked file is mended from the archive on the device, so `LevelSkill.zip` doesn't
        // appear among the requests.
        Flip(Local("LevelSkill/7.bytes"));
        Assert.True(Start());
        Assert.Equal(["Android/notes.bundle", "TableBundles/Excel.zip"], Files);
        Assert.Equal("seven", File.ReadAllText(Local("LevelSkill/7.bytes")));
        // What a failing disk did leaves no date. Such bundles are measured when the player asks for a repair.
        var date = File.GetLastWriteTimeUtc(Notes);
        Flip(Notes);
        // With the old date and the same length, the damage is invisible to an ordinary start,
        // which therefore fetches nothing.
        File.SetLastWriteTimeUtc(Notes, date);
        Assert.True(Start());
        Assert.Empty(Files);
        // Makes the next patch measure the contents themselves. The patch takes the flag back, so
        // one repair doesn't slow down each later start.
        ResourceService.IsResourceRestore = true;
        Assert.True(Start());
        Assert.Equal(["Android/notes.bundle"], Files);
        Assert.False(ResourceService.IsResourceRestore);

        // Turns one bit of the last byte: the length stays and the checksum changes. Writing also
        // sets a new date, which a caller has to put back if the damage shall stay hidden.
        static void Flip(string path)
        {
            var bytes = File.ReadAllBytes(path);
            bytes[^1] ^= 1;
            File.WriteAllBytes(path, bytes);
        }
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("wrong")]
    [InlineData("status")]
    [InlineData("endless")]
    public void A_broken_transfer_leaves_the_old_file_and_is_told(string kind)
    {
        Start();
        var old = File.ReadAllText(Notes);
        published.Bundle("notes.bundle", new string('m', 400_000)).Publish();
        trouble = async context =>
        {
            // Other requests go on to the real content, so this one bundle is the only thing that
            // fails.
            if (!context.Request.Path.Value!.EndsWith("notes.bundle")) return false;
            context.Response.StatusCode = kind == "status" ? 500 : 200;
            // The catalog promises 400,000 bytes. `wrong` sends as many, but zeros, so only the
            // checksum can tell; `endless` sends more than promised; `cut` breaks off after
            // 100,000; `status` sends as many under an error.
            await context.Response.Body.WriteAsync(new byte[kind switch { "wrong" => 400_000, "endless" => 900_000, _ => 100_000 }]);
            if (kind == "cut") context.Abort();
            return true;
        };
        Assert.True(Start());
        // Both requests are for the same bundle: it was tried a second time before it was given
        // up.
        Assert.Equal(2, Files.Length);
        Assert.Equal(old, File.ReadAllText(Notes));
        Assert.Contains(told, message => message.Status == PatchStatus.DownloadBundleFailed && message.Url.EndsWith("notes.bundle")
            && message.StackTrace != "");
        Assert.Contains("notes.bundle", Patcher.PatchErrorkibanaLogs.ToString());
        Assert.Equal(["notes.bundle"], Patcher.DownloadFailed.Select(file => file.FileName));

        // The patcher kept no grudge against the file: once the server answers properly, an
        // ordinary start brings the new one.
        trouble = _ => Task.FromResult(false);
        Assert.True(Start());
        Assert.Equal('m', File.ReadAllText(Notes)[0]);
    }

    [Theory]
    [InlineData("Android/bundleDownloadInfo", "{}")]
    [InlineData("Android/bundleDownloadInfo", "not a catalog")]
    [InlineData("Android/bundleDownloadInfo", """{"BundleFiles":[{"Name":"../settings.json","Size":1,"Crc":1}]}""")]
    [InlineData("TableBundles/TableCatalog", """{"Table":{"a":{"Name":"a/b.zip","Size":1,"Crc":1}}}""")]
    [InlineData("MediaResources/MediaCatalog", """{"Table":{"a":{"path":"/etc/passwd","fileName":"a","bytes":1}}}""")]
    [InlineData("MediaResources/MediaCatalog", "null")]
    public void A_wrong_catalog_changes_nothing(string path, string text)
    {
        Start();
        // The failure's report names the device, which gets its name then.
        Assert.NotEmpty(Machine.DeviceId);
        var before = Snapshot();
        // The hash is made to fit the wrong text, so the catalog passes as intact and has to be
        // refused for what it says: no entries, no JSON, or a name that leads out of its folder.
        published.Catalog(path, text);
        Assert.False(Start());
        Assert.Equal(before, Snapshot());

        // Brings the proper catalogs back. No bundle has to come again, because the refused
        // catalog touched none.
        published.Publish();
        Assert.True(Start());
        Assert.Empty(Files);
    }

    [Fact]
    public void A_full_disk_is_told_and_harms_nothing()
    {
        Start();
        var old = File.ReadAllText(Notes);
        // 2 to the power of 50 bytes is about 1.1 million gigabytes, more than the test's disk can
        // have free.
        published.Catalog("Android/bundleDownloadInfo",
            new BundleDownloadInfo { BundleFiles = [new() { Name = "notes.bundle", Size = 1L << 50, Crc = 1 }] });
        trouble = async context =>
        {
            if (!context.Request.Path.Value!.EndsWith("notes.bundle")) return false;
            // At most 100 times 131,072 bytes, about 13 MB, are sent, and fewer when the device
            // hangs up. The test doesn't have to fill a disk.
            for (var i = 0; i < 100 && !context.RequestAborted.IsCancellationRequested; i++)
                await context.Response.Body.WriteAsync(new byte[1 << 17]);
            return true;
        };
        Assert.True(Start());
        Assert.Contains(told, message => message.Status == PatchStatus.DiskFull);
        Assert.Equal(old, File.ReadAllText(Notes));
        Assert.Empty(Directory.EnumerateFiles(Local("AssetBundls"), "*.part"));
    }

    /// <summary>
    /// One line for each file with its path and checksum, sorted, so that an added, missing or
    /// altered file makes two snapshots differ.
    /// </summary>
    private static string[] Snapshot() =>
        [.. Directory.EnumerateFiles(Folders.Persistent, "*", SearchOption.AllDirectories).Order()
            .Select(file => $"{file} {CRCService.Compute(file, 4096)}")];

    [Fact]
    public void A_patch_that_ends_at_any_moment_leaves_whole_files()
    {
        Start();
        var old = File.ReadAllText(Notes);
        var fresh = new string('z', 300_000);
        published.Bundle("notes.bundle", fresh).Publish();
        // Round 0 stops the download before a frame has passed, round 11 after eleven. Wherever it
        // stops, the file has to be the old one or the new one, never a mixture or a piece.
        for (var frames = 0; frames < 12; frames++)
        {
            Patcher.Initialize(Group);
            Run(Patcher.UpdateAssetBundleCatalog(null));
            Patcher.Initialize();
            var running = Patcher.StartRoutine(Patcher.DownloadBundles())!;
            for (var i = 0; i < frames && !running.IsDone; i++) world.Frames(1);
            Patcher.StopRoutine(running);
            Assert.Contains(File.ReadAllText(Notes), new[] { old, fresh });
        }
        Assert.True(Start());
        Assert.Equal(fresh, File.ReadAllText(Notes));
    }

    [Fact]
    public void Skill_data_is_whole_or_unpacked_again()
    {
        Start();
        // As a process leaves it that is ended while it unpacks.
        foreach (var marker in Directory.EnumerateFiles(Local("LevelSkill"), "*.dat")) File.Delete(marker);
        // The `.dat` marker deleted above is what says that unpacking was finished. Without it,
        // the files that are left don't count as whole and the archive is unpacked again.
        File.Delete(Local("LevelSkill/7.bytes"));
        Start();
        Assert.Equal("seven", File.ReadAllText(Local("LevelSkill/7.bytes")));
    }

    /// <summary>Both began before any had unpacked it; the first one's battle goes on.</summary>
    [Fact]
    public async Task Two_games_unpack_the_skill_data_at_once_while_another_reads_it()
    {
        // Each file holds its own number, so a reader notices a missing, empty or mistaken one.
        var groups = Enumerable.Range(0, 200).Select(static group => $"{group}").ToArray();
        published.Table("LevelSkill.zip", [.. groups.Select(static group => ($"table/levelskill/{group}.bytes", group))]).Publish();
        Start();
        var marker = Assert.Single(Directory.GetFiles(Local("LevelSkill"), "*.dat"));
        // Without the marker, both patchers begun below take the data for not yet unpacked.
        File.Delete(marker);
        ResourcePatcher[] games = [Begin(), Begin()];
        var folder = Local("LevelSkill");
        var (isOver, isReading) = (false, new TaskCompletionSource());
        // Reads all the files over and over while they are replaced. The first full pass sets
        // `isReading`, so unpacking doesn't begin before the reader is at work.
        var battle = Task.Run(() =>
        {
            for (; !Volatile.Read(ref isOver); isReading.TrySetResult())
                foreach (var group in groups)
                    Assert.Equal(group, File.ReadAllText(Path.Combine(folder, group + ".bytes")));
        }, TestContext.Current.CancellationToken);
        // Waits for the reader's task as well: if its first pass fails, `isReading` is never set
        // and the test would hang.
        await Task.WhenAny(isReading.Task, battle);
        Assert.All(await Task.WhenAll(games.Select(static game => Task.Run(game.DecompressSkillData))), Assert.True);
        Volatile.Write(ref isOver, true);
        // Awaiting the task brings out a check that failed on the reader's thread.
        await battle;
        Assert.Equal([marker], Directory.GetFiles(folder, "*.dat"));
        Assert.Empty(Directory.GetDirectories(Folders.Persistent, "*.part"));

        ResourcePatcher Begin()
        {
            var game = new SceneObject("Game").AddComponent<ResourcePatcher>();
            game.Initialize(Group);
            return game;
        }
    }

    [Fact]
    public void What_another_game_still_fetches_on_the_same_device_is_left_to_it()
    {
        Start();
        // The id in the name marks a download under way in another process. The clean-up must
        // spare it although no catalog lists it.
        var fetched = $"{Notes}.{Guid.NewGuid():N}.part";
        File.WriteAllText(fetched, "half");
        // Only a new catalog tells what is out of date.
        published.Bundle("notes.bundle", "new").Publish();
        Start();
        Assert.True(File.Exists(fetched));
    }

    [Fact]
    public void Without_a_server_every_catalog_says_so()
    {
        var said = new List<PatchStatus>();
        // Three groups with two catalogs each give the six failures: no group at all, a server
        // that hangs up, and a root that is refused for not using https.
        foreach (var group in new[] { null, Group,
            new ServerInfoConnectionGroupData { AddressablesCatalogUrlRoot = "http://content.example" } })
        {
            trouble = context => { context.Abort(); return Task.FromResult(true); };
            Patcher.Initialize(group);
            Run(Patcher.UpdateTableCatalog(said.Add));
            Run(Patcher.UpdateAddressableCatalog(said.Add));
        }
        Assert.Equal(Enumerable.Repeat(PatchStatus.DownloadCatalogHashFailed, 6), said);
        Assert.Contains(world.Lines, line => line.Contains("Content comes over https only."));
    }

    [Fact]
    public void A_running_client_notices_new_content()
    {
        Start();
        // The running check takes its server from the host rather than from the group given to
        // `Initialize`.
        AssetHost.ConnectionGroup = () => Group;
        var said = new List<bool>();
        Run(Patcher.CheckUpdateCatalogHash(said.Add));
        published.Bundle("notes.bundle", "new").Publish();
        Run(Patcher.CheckUpdateCatalogHash(said.Add));
        Assert.Equal([false, true], said);
    }

    [Fact]
    public void Clearing_tells_its_progress()
    {
        var folder = Directory.CreateDirectory(Local("AssetBundls"));
        for (var i = 0; i < 250; i++) File.WriteAllText(Path.Combine(folder.FullName, $"{i}"), "x");
        Patcher.Initialize(null);
        var counts = new List<int>();
        MessagingSystem.Instance.AttachListener<ClearResourceMessage>(
            message => { counts.Add(((ClearResourceMessage)message).CurrentCount); return true; });
        Run(Patcher.ClearAllBundleFiles());
        // 250 files give 125 messages, counting 2, 4 and so on up to 250, so the last one tells
        // the full number.
        Assert.Equal(Enumerable.Range(1, 125).Select(i => i * 2), counts);
        Assert.Empty(folder.EnumerateFiles());

        foreach (var name in new[] { "7ClientOption.save", "7X.SAVE", "a_tts.wav", "DeviceOption", "LastConnectSaveData" })
            File.WriteAllText(Local(name), "");
        Run(Patcher.ClearAccountCache());
        // Clearing an account leaves what isn't bound to it: two of the five files stay and three
        // go.
        Assert.True(File.Exists(Local("DeviceOption")) && File.Exists(Local("7X.SAVE")));
        Assert.False(File.Exists(Local("7ClientOption.save")) || File.Exists(Local("a_tts.wav"))
            || File.Exists(Local("LastConnectSaveData")));
    }

    [Fact]
    public void A_patched_device_starts_without_knowing_its_server()
    {
        Start();
        // Without a group there is no address to ask, so the catalogs stored by the first patch
        // have to be enough.
        Patcher.Initialize(null);
        Patcher.Initialize();
        Assert.Equal("music", File.ReadAllText(Patcher.GetMediaPath("audio/bgm/theme")));
        Assert.Empty(Patcher.ToBeDownload);
    }

    [Fact]
    public void A_voice_pack_replaces_the_last_one_when_it_is_whole()
    {
        TTSService.URI = server.Root + "/content/voices/";
        var hash = Pack("Mina");
        Assert.Equal(hash, Ask<string>(TTSService.DownloadHash));
        Assert.True(TTSService.NeedDownload(hash));
        // The clip is stored uncompressed, so the archive is slightly over 300,000 bytes, or 0.30
        // million. Counted in units of 1,048,576 it would be about 0.287 and miss the tolerance.
        Assert.Equal(0.3f, Ask<float>(TTSService.DownloadSize), 0.01f);
        Assert.True(Fetch(TTSService.CRC));
        Assert.True(TTSService.ExistTTSFile(1) && !TTSService.NeedDownload(hash) && TTSService.CheckIntergrity(TTSService.CRC));
        Assert.Equal("lips of Mina", TTSService.LoadCallNameLipsync());
        Assert.Equal(0.5f, Ask<SoundClip?>(done => TTSService.LoadTTSClip(1, done))!.Length);

        // Another player's pack comes damaged, then whole.
        var next = long.Parse(Pack("Rae"));
        // `Pack` has switched the player's name to Rae, and the pack on the device is still
        // Mina's.
        Assert.False(TTSService.ExistTTSFile(1));
        // A checksum that is off by one stands for a damaged archive. It is refused, and Mina's
        // pack has to survive it.
        Assert.False(Fetch(next + 1));
        AssetHost.CallName = () => "Mina";
        Assert.True(TTSService.ExistTTSFile(1));
        AssetHost.CallName = () => "Rae";
        Assert.True(Fetch(next) && TTSService.ExistTTSFile(1));
        AssetHost.CallName = () => "Mina";
        Assert.False(TTSService.ExistTTSFile(1));
        // None of its files is too large, but all of them would fill the disk; and nothing of it gets into the next one.
        Assert.False(Fetch(long.Parse(Pack("Vast", megabytes: 30))));
        Assert.True(Fetch(long.Parse(Pack("Rae"))));
        Assert.Equal(4, Directory.GetFiles(Path.GetDirectoryName(TTSService.ZipFilePath())!).Length);
        Assert.Empty(Directory.GetDirectories(Folders.Persistent, "*.part", SearchOption.AllDirectories));
        // Two games on one device fetch it at once.
        var (both, crc) = (new List<bool>(), long.Parse(Pack("Both")));
        // Both downloads begin before a frame passes, so neither can find the other's finished
        // pack.
        for (var i = 0; i < 2; i++)
            TTSService.DownLoadZipFile(crc, both.Add);
        Assert.True(world.Until(() => both.Count == 2));
        Assert.Equal([true, true], both);
        Assert.Equal(4, Directory.GetFiles(Path.GetDirectoryName(TTSService.ZipFilePath())!).Length);
        // Nothing was published under this name, so the hash comes back empty and the download
        // reports a failure.
        AssetHost.CallName = () => "Nobody";
        Assert.Equal("", Ask<string>(TTSService.DownloadHash));
        Assert.False(Fetch(1));
        AssetHost.CallName = () => "";
        Assert.Null(Ask<SoundClip?>(done => TTSService.LoadTTSClip(1, done)));

        bool Fetch(long crc) => Ask<bool>(done => TTSService.DownLoadZipFile(crc, done));

        // Steps the world until the callback has come. The flag is kept apart from the answer,
        // because null and false are answers too.
        T Ask<T>(Action<Action<T>> ask)
        {
            var (isAnswered, answer) = (false, default(T));
            ask(given => (isAnswered, answer) = (true, given));
            Assert.True(world.Until(() => isAnswered));
            return answer!;
        }

        // Publishes a pack and leaves `name` as the current player, which callers rely on. The
        // name has to be set first, since `ZipFilePath` depends on it. Returns the archive's
        // checksum as text, the same that goes into the `.hash` file.
        string Pack(string name, int megabytes = 0)
        {
            AssetHost.CallName = () => name;
            var file = Path.GetFileNameWithoutExtension(TTSService.ZipFilePath());
            var folder = Directory.CreateDirectory(Path.Combine(published.Folder, "voices", file)).FullName;
            using (var zip = new System.IO.Compression.ZipArchive(File.Create(Path.Combine(folder, file + ".zip")),
                System.IO.Compression.ZipArchiveMode.Create))
            {
                // 30 gives three files of 31,457,280 bytes, some 94 MB together. They are zeros
                // and shrink to very little, so the size shows only while unpacking.
                for (var i = 0; i < 3 && megabytes > 0; i++)
                    using (var filler = zip.CreateEntry($"{file}_{i}.txt").Open()) filler.Write(new byte[megabytes << 20]);
                using (var lips = new StreamWriter(zip.CreateEntry(file + ".json").Open())) lips.Write("lips of " + name);
                using var clip = new BinaryWriter(zip.CreateEntry(file + "_1.wav", System.IO.Compression.CompressionLevel.NoCompression)
                    .Open());
                // A WAV header by hand: a format part of 16 bytes, plain PCM, one channel. Then
                // follow 300,000 samples a second, 600,000 bytes a second, 2 bytes a sample and 16
                // bits. The 300,000 bytes of sound thus last half a second, the length checked
                // above.
                clip.Write([.. "RIFF"u8, 0, 0, 0, 0, .. "WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 1, 0]);
                clip.Write(300_000);
                clip.Write(600_000);
                clip.Write([2, 0, 16, 0, .. "data"u8]);
                clip.Write(300_000);
                clip.Write(new byte[300_000]);
            }
            // Measured after the `using` has closed the archive, because its last part is written
            // only then.
            var crc = $"{CRCService.Compute(Path.Combine(folder, file + ".zip"), 4096)}";
            File.WriteAllText(Path.Combine(folder, file + ".hash"), crc);
            return crc;
        }
    }
}
