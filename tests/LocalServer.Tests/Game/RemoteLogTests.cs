/*
 * Runs the client's error log against a local server and checks both ends: the reports that arrive
 * and the lines kept in log.txt. The order matters: the old file is written before Initialize
 * reads it, and the address for reports is set only after a first error. Later counts of reports
 * include the earlier ones.
 */
using log4net;
using Newtonsoft.Json.Linq;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// xUnit runs tests of one collection one after another, which they need because the settings and
/// the log are static.
/// </summary>
[Collection(World.Collection)]
public sealed class RemoteLogTests
{
    [Fact]
    public async Task Each_failure_is_told_once_and_every_line_is_kept()
    {
        using var world = new World();
        await using var play = new Play(world);
        var log = GameMain.PersistentDataPath + "/log.txt";
        File.WriteAllText(log, "the run before");
        var configuration = KibanaLoggingConfiguration.Instance;
        configuration.Initialize();
        Assert.Equal("the run before", configuration.LogBody);

        // There is no address yet, so this one must be missing from the reports below.
        Log.Error("nobody to tell yet", new InvalidOperationException("early"));
        DeviceSaveDataRepository.Instance.Initialize();
        DeviceSaveDataRepository.Instance.Get<LastConnectSaveData>().KibanaURL = play.Root + "/log";
        foreach (var text in new[] { "one", "one", "two" })
            Log.Error("A screen", new InvalidOperationException(text));
        Log.Error("no failure");
        Assert.True(world.Until(static () => LogManager.GetRepository(typeof(GameMain).Assembly).Configured));
        LogManager.GetLogger(typeof(GameMain)).Debug("a line of the framework");
        Assert.True(world.Until(() => play.Server.Reports.Count == 2));
        // Twenty more frames give a wrongly sent third report time to show up.
        world.Frames(20);
        var reports = play.Server.Reports.Select(JObject.Parse).ToList();
        // Message is itself JSON in a string, so it is parsed twice.
        Assert.Equal(["InvalidOperationException: one", "InvalidOperationException: two"],
            reports.Select(report => (string?)JObject.Parse((string)report["Message"]!)["message"]).Order());
        Assert.False(reports[0].ContainsKey("AccountId"));

        // The space is dropped on the way: 12345 is reported.
        Settings.Set(UITitle.SAVE_UID_KEY, "12 345");
        ResourcePatcher.Instance.PatchErrorkibanaLogs.Clear().Append("a lost file/");
        UIPatchDownload.SendPatchErrorkibanaLogs();
        Assert.True(world.Until(() => play.Server.Reports.Count == 3));
        var patch = JObject.Parse(play.Server.Reports.Last());
        Assert.Equal((12345, "a lost file/Device UniqueId : " + Machine.DeviceFingerprint + "/"),
            ((int?)patch["AccountId"], (string?)patch["Message"]));
        // By it a device logs in.
        Assert.DoesNotContain(play.Server.Reports, static report => report.Contains(Machine.DeviceId));
        configuration.Release();
        // Anybody can reach the address.
        using var client = new HttpClient();
        using var flood = new StringContent(new string('x', 100_000));
        using var refusal = await client.PostAsync(play.Root + "/log", flood, TestContext.Current.CancellationToken);
        Assert.Equal((413, 3), ((int)refusal.StatusCode, play.Server.Reports.Count));
        world.Frames(1);
        var lines = File.ReadAllText(log);
        Assert.Contains("Error: no failure", lines);
        // Two pieces mean the line was written exactly once.
        Assert.Equal(2, lines.Split("a line of the framework").Length);
    }
}
