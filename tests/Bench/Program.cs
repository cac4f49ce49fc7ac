using Zorv.Bench;
using Zorv.Engine;

// One file a row; each gives its lines as they are measured.
(string Name, Func<IEnumerable<string>> Run)[] rows =
[
    ("drawing", Drawing.Run),
    ("drawing a battle", BattlePicture.Run),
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
    ("paying", Paying.Run),
    ("syncing", Syncing.Run),
    ("purchases", Purchases.Run),
    ("students and shops", Growing.Run),
    ("song", Songs.Run),
    ("streets of lanterns", Streets.Run),
    ("battle", LongBattle.Run),
    ("watching a battle", BattleScene.Run),
];

// What the developer has chosen while playing, such as a fight's speed, must not count.
var home = Directory.CreateTempSubdirectory("zorv-bench-");
Folders.Use(home.FullName);
foreach (var (name, run) in rows.Where(row => args.Length == 0
    || args.Any(arg => row.Name.Contains(arg, StringComparison.OrdinalIgnoreCase))))
{
    Console.WriteLine(name);
    foreach (var line in run())
        Console.WriteLine("  " + line);
}
home.Delete(recursive: true);
return 0;
