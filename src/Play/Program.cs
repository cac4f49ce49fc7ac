using Zorv.App;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Play;

const string Help = """
    ./play                                  opens the game
    ./play --headless --shot NAME FILE.png  draws a screen or scene into a picture, without a display
    ./play --shots                          lists the names
      --size 1280x720                       of the window or the picture
      --after 0.5                           seconds that a scene runs before its picture is taken
    """;

var options = Options.Read(args);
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
Entry.Register();
Demo.Register();
if (options.ListsShots)
{
    Console.WriteLine(string.Join('\n', Shots.Names));
    return 0;
}
if (options.Shot != null && !Shots.Names.Contains(options.Shot, StringComparer.OrdinalIgnoreCase))
{
    Console.Error.WriteLine($"There is no shot '{options.Shot}'. There are: {string.Join(", ", Shots.Names)}");
    return 2;
}

try
{
    AssetLoader.Source = new BuiltContent();
    using var window = new Window(new WindowOptions(Entry.Title) { Width = options.Width, Height = options.Height, IsHidden = options.IsHeadless });
    if (options.Shot != null)
        return Photographer.Take(window, options) ? 0 : 1;
    Scenes.Load(Entry.FirstScene);
    window.Run();
    return 0;
}
catch (PlatformNotSupportedException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
