/*
 * Reads the command line and sends the run down one way: a tool, help, a list of names, a battle
 * report, pictures, a count of faces, a battle to watch, a scripted road or the plain game. Slow
 * preparations run as tasks beside the window's opening, and the names and letters are waited for
 * before they are needed. Folders are chosen first, then the world is made, then the window. The
 * local function Begin loads the first scene once, as soon as the world allows it. Code 2 stands
 * for arguments that make no sense, 1 for a failure.
 */
using System.Globalization;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Play;

const string Help = """
    ./play                                  opens the game
    ./play --headless --shot NAME FILE.png  draws a screen or scene into a picture, without a display; may be repeated,
                                            and --who and --after hold for those behind them
      --who Ren                             one student alone: large in Students, her scene in CutIn, her EX skill in Skill, her Memory
    ./play --shots                          lists the names; Battle_STAGE, Story_108502_5, UICampaign_1017105, UIStageSelect_107 work, too
    ./play --battle STAGE                   opens a battle to watch and to command
    ./play --headless --battle STAGE        fights it without a window and tells how it went
      --meter                               with the table of who did how much
      --aim Ringer                          the cards go to such enemies first, as a player would have it
      --seed 1  --team Ren,Mirae  --level 5  --kind SingleRaid
    ./play --headless --road FOLDER         plays from the start through a first evening and keeps pictures
      --battle 1011101                      goes on through that stage, won and lost
      --timed                               tells how long each screen of an evening takes to come
    ./play --headless --faces               watches eight battles and tells how often one sees the students' faces
    ./play --timed                          tells how long the window and the title take to come, and ends
    ./play --day "2027-01-12 19:50"         plays on that evening, with an account apart from your own
      --account FILE                        with the one that lies there; `./test -class "*MonthTests"` tells where it leaves some
      --server URL                          of the server information, in place of the built-in world's
      --log                                 also tells the terminal what goes as it should
      --language Kr|Jp
      --size 1280x720                       of the window or the picture
      --after 0.5                           seconds that a scene runs before its picture is taken; 3,8,20 takes three
    """;

// Counts only as the first argument. All that follows goes to the tool, so Options.Read never sees
// words it doesn't know.
if (args is ["--uitool", .. var words])
    return TemplateTool.Run(words);
var options = Options.Read(args);
// Null comes for a word that makes no sense, and also for `--headless` with nothing to do.
if (options == null)
{
    Console.Error.WriteLine(Help);
    return 2;
}
if (options.WantsHelp)
{
    Console.WriteLine(Help);
    return 0;
}
if (!options.IsTalkative)
    Log.Least = LogKind.Warning;
// With --road the same option names the stage that ends the road, so that case has to pass by
// here.
if (options is { Battle: not null, IsHeadless: true, Road: null })
    return BattleReport.Run(options);
// Nobody waits for this task, so it can't hold up the start. 200 << 20 is 209,715,200 bytes; once
// more than that is allocated, the runtime collects again by itself.
_ = Task.Run(static () =>
{
    LargePages.Ask();
    // A start makes 200 MB of objects, most of them pictures. Collections in between would find little, and stop all threads.
    GC.TryStartNoGCRegion(200 << 20);
});
GameMain.GivenLanguage = options.Language;
// Numbers look the same on all machines: the game's letters lack what some countries put between thousands.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
// Beside the window's opening. The first document that the game reads asks for the classes that documents may name.
_ = Task.Run(static () => WireTypes.Listed);
_ = Task.Run(ClipPlayer.Prepare);
var letters = Task.Run(Curtain.TakeLetters);
var names = Task.Run(() =>
{
    if (!options.ListsShots && options.Shots.Count == 0)
    {
        Entry.RegisterGame();
        return;
    }
    Entry.Register();
    Demo.Register();
    DrawingSheet.Register();
    EffectSheet.Register();
    BattleView.Register();
    SongView.Register();
    ShootingView.Register();
    BattleMoments.Register();
});
// Below, the names are read and added to, so the task that fills them must have ended. A plain
// game lets it run on beside the window.
if (options.ListsShots || options.Shots.Count > 0)
    names.Wait();
if (options.ListsShots)
{
    Console.WriteLine(string.Join('\n', Shots.Names));
    return 0;
}
// All names are checked before a window opens, so a misspelled last one doesn't cost the pictures
// before it. "UIStageSelect_107" may not be listed yet: PlaceView then registers it with chapter
// 107.
foreach (var name in options.Shots.Select(static shot => shot.Name))
{
    if (Shots.Names.Contains(name, StringComparer.OrdinalIgnoreCase) || PlaceView.Register(name))
        continue;
    Console.Error.WriteLine($"There is no shot '{name}'. There are: {string.Join(", ", Shots.Names)}");
    return 2;
}

// The road is a new player's.
var newHome = options.Road == null ? null : Directory.CreateTempSubdirectory("zorv-road-");
// The first that applies wins: road, then account, then day. An account at /a/mina gets
// /a/mina.device.
if (newHome != null)
    Folders.Use(newHome.FullName);
// Each of these accounts has a device of its own, and the player's own account never sees another day.
else if (options.Account != null)
    Folders.Use(options.Account + ".device");
else if (options.Day != null)
    Folders.Use(Path.Combine(Path.GetDirectoryName(Folders.Persistent)!, "another day"));
try
{
    if (options.Shots.Count > 0)
        return Photographer.Run(options);
    if (options.CountsFaces)
        return FacesReport.Run(options);
    ServerInfoDataRepository.GivenUrl = options.Server ?? "";
    // Its servers get ready while the window opens.
    using var world = new LocalWorld(options.Account, options.Day);
    ResourceLoader.ReadAhead();
    // False only for --battle without --road, which is a battle to watch, as the one without a
    // window has returned above.
    var isGame = options is not { Battle: not null, Road: null };
    var isKnownDevice = DeviceOption.IsSettled;
    var hasBegun = false;
    // GoesOn asks Begin last, since that loads a scene. On a device that wasn't settled before the
    // window opened it stays false, and the beginning is left to the loop below.
    using var window = new Window(new WindowOptions(Entry.Title)
    {
        Width = options.Width,
        Height = options.Height,
        IsHidden = options.IsHeadless,
        GoesOn = () => isGame && isKnownDevice && world.HasFiles && world.Refusal == null && Begin()
    });
    // GetResult throws the task's own exception, not one wrapped around it, so the catch clauses
    // below can tell its type.
    names.GetAwaiter().GetResult();
    letters.Wait();
    var curtain = Curtain.Open();
    // Something moves before anything else is ready.
    window.Step();
    var shown = StartTimes.Now;
    while (!world.IsReady && window.Step())
        if (isGame && world.HasFiles)
            Begin();
    // The loop ends without a ready world only when the window stops stepping, which is no
    // failure.
    if (!world.IsReady)
        return 0;
    if (world.Refusal is string reason)
    {
        Console.Error.WriteLine($"The game can't keep its files: {reason}");
        // Without a display, or when only times are asked for, nobody would close the window, so
        // the terminal's line has to do.
        if (!options.IsHeadless && !options.IsTimed)
        {
            curtain.ShowFailure(reason);
            window.Run();
        }
        return 1;
    }
    world.Wait();
    if (!isGame)
        return BattleView.Watch(window, options);
    // Needed where the world was ready before the loop took a single step. Otherwise it changes
    // nothing.
    Begin();
    if (options is { Road: not null, IsTimed: true })
        return new Road(window, options.Road).Walk() && new EveningTimes(window, options.Road).Walk() ? 0 : 1;
    // Each walk needs the one before it: the first makes the account and ends in the lobby. One
    // that returns false keeps the rest from starting.
    if (options.Road != null)
        return new Road(window, options.Road).Walk() && new StoryRoad(window, options.Road).Walk()
            && new EveningRoad(window, options.Road).Walk() && new GrowthRoad(window, options.Road).Walk()
            && (options.Battle == null
                || new BattleRoad(window, options.Road, long.Parse(options.Battle, CultureInfo.InvariantCulture)).Walk()) ? 0 : 1;
    if (options.IsTimed)
        return StartTimes.Tell(window, shown) ? 0 : 1;
    window.Run();
    return 0;

    // Returns true every time, so that GoesOn can end with it. The flag is set only after the
    // scene was loaded; if that throws, the game doesn't count as begun.
    bool Begin()
    {
        if (hasBegun)
            return true;
        names.GetAwaiter().GetResult();
        Scenes.Load(Entry.FirstScene);
        return hasBegun = true;
    }
}
catch (PlatformNotSupportedException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
catch (Exception wrong) when (ContentFaults.In(wrong) is { Length: > 0 })
{
    Console.Error.WriteLine(string.Join('\n', ContentFaults.In(wrong)));
    return 1;
}
finally
{
    // The window and the world are declared inside the try, so they are disposed before their
    // folder goes. Early returns come through here, too.
    newHome?.Delete(recursive: true);
}
