using System.Diagnostics;
using Zorv.Bench;
using Zorv.Engine;

// One file a row; each gives its lines as they are measured.
(string Name, Func<IEnumerable<string>> Run)[] rows =
[
    ("drawing", Drawing.Run),
    ("drawing a battle", BattlePicture.Run),
    ("drawing a battle and other scenes", ScenePictures.Run),
    ("battle interface", BattleHud.Run),
    ("screens", Screens.Run),
    ("lobby", Lobby.Run),
    ("cafe", Cafe.Run),
    ("school", School.Run),
    ("clubs", Clubs.Run),
    ("arena and raids", Contests.Run),
    ("events", Events.Run),
    ("maps", Maps.Run),
    ("conquests", Conquests.Run),
    ("board", Boards.Run),
    ("formation", Formations.Run),
    ("living characters", Living.Run),
    ("stories", Stories.Run),
    ("arithmetic", Arithmetic.Run),
    ("table reading", TableReading.Run),
    ("world loading", WorldLoading.Run),
    ("game start", GameStart.Run),
    ("evening", Evening.Run),
    ("accessors", Accessors.Run),
    ("patching", Patching.Run),
    ("game calls", GameCalls.Run),
    ("screens' calls", ScreenCalls.Run),
    ("paying", Paying.Run),
    ("syncing", Syncing.Run),
    ("purchases", Purchases.Run),
    ("students and shops", Growing.Run),
    ("song", Songs.Run),
    ("streets of lanterns", Streets.Run),
    ("battle", LongBattle.Run),
    ("watching a battle", BattleScene.Run),
];

if (args is ["--row", var only])
{
    // What the developer has chosen while playing, such as a fight's speed, must not count.
    var home = Directory.CreateTempSubdirectory("zorv-bench-");
    Folders.Use(home.FullName);
    // The game only logs an error in a load or a routine, and what is measured behind one means nothing.
    var errors = 0;
    Log.Written += (kind, text, error) =>
    {
        if (kind != LogKind.Error)
            return;
        Interlocked.Increment(ref errors);
        Console.WriteLine($"  ERROR: {text} {error}");
    };
    foreach (var line in Array.Find(rows, row => row.Name == only).Run())
        Console.WriteLine("  " + line);
    home.Delete(recursive: true);
    return errors == 0 ? 0 : 1;
}

// Each row is a process of its own: what one leaves in the account, the tables or the heap would change what the next one measures.
var failed = new List<string>();
foreach (var (name, _) in rows.Where(row => args.Length == 0
    || args.Any(arg => row.Name.Contains(arg, StringComparison.OrdinalIgnoreCase))))
{
    Console.WriteLine(name);
    using var row = Process.Start("dotnet", [Environment.GetCommandLineArgs()[0], "--row", name]);
    row.WaitForExit();
    if (row.ExitCode != 0)
        failed.Add(name);
}
if (failed.Count > 0)
    Console.WriteLine($"Errors in: {string.Join(", ", failed)}");
return failed.Count == 0 ? 0 : 1;
