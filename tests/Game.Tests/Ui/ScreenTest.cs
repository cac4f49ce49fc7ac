/*
 * Gives each screen test a running game without a window. The constructor builds a World, makes
 * TestScreens the source of assets, resets the shared account, settings and input layer, and runs
 * one frame, so that a test starts with Manager ready. TestScreens answers from memory, from its
 * own copy of files read once from disk, so a test can change entries without changing those of
 * the next. Open then runs the world until a screen stands still and takes input. The small
 * screens at the end note what is called on them, and UISlow can hold up its loading or throw on
 * request.
 */
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>The game's screens on their real templates, with screens of the test beside them, in a world without a window.</summary>
public abstract class ScreenTest : IDisposable
{
    protected readonly World World = new();
    protected readonly TestScreens Screens = new();

    protected ScreenTest()
    {
        Screen.Resize(1280, 720);
        // No server and no wire: but for what is being loaded, all happens on this thread.
        World.WorksAlone = static () => true;
        Entry.Register();
        ContentTypes.Add(typeof(ScreenTest).Assembly);
        // From here on, assets come from this test's own copy of the files, and what it adds
        // through Screens is found by the loader.
        AssetLoader.Source = Screens;
        // Another player than the last, of whom other tests have left this and that: what is open to her decides what screens ask for.
        ZorvAccount.Instance.Enter(-1);
        // Passing through -1 makes 0 a change of player even when the test before ended as 0.
        ZorvAccount.Instance.Enter(0);
        ZorvAccount.Instance.Initialize();
        ZorvAccount.Instance.AccountInfo.AccountDB = null;
        CampaignTask.ActivatedTask?.SetStageInfo(null);
        // Nor has this device any settings: with them, screens open their guides at a first visit.
        GameConfig.Instance.Load();
        // The input layer is static and outlives a test: a block left on it would keep Open
        // waiting until it fails.
        UIManager.CanInputLayer.ForceTouchOn();
        Manager = UIManager.Instance;
        World.Frames(1);
    }

    protected UIManager Manager { get; }

    /// <summary>The folder of the sample content's sources.</summary>
    public static string Content { get; } = Find();

    /// <summary>
    /// Climbs from the folder of the binaries to the nearest one that holds content/ui/screens.
    /// Above the root Parent is null, which ends the loop and throws; as this runs in a static
    /// initializer, tests see it inside a TypeInitializationException.
    /// </summary>
    private static string Find()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (Directory.Exists(Path.Combine(folder.FullName, "content", "ui", "screens")))
                return Path.Combine(folder.FullName, "content");
        throw new DirectoryNotFoundException("content");
    }

    /// <summary>
    /// A derived class undoes its own changes first and calls this last, while the World still
    /// exists for it.
    /// </summary>
    public virtual void Dispose()
    {
        UIManager.CanInputLayer.ForceTouchOn();
        World.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Hands fill on to the manager, then runs frames until the screen's animation has ended and
    /// input is let through, so a test can tap at once. The message is built after the wait and
    /// shows the input layer as it stands then.
    /// </summary>
    protected T Open<T>(Action<T>? fill = null) where T : UIBase
    {
        Manager.OpenAsync<T>(fill == null ? null : screen => fill(screen));
        Assert.True(World.Until(() => Manager.Get<T>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 5),
            $"{typeof(T).Name} does not open: {UIManager.CanInputLayer.GetInputLayerString()} {string.Join("; ", World.Lines)}");
        return Manager.Get<T>()!;
    }

    /// <summary>Touches a widget in its middle, as a person would: whatever covers it gets the touch.</summary>
    protected static void Tap(Component target) => ScreenDriver.TapMiddle(target);

    /// <summary>
    /// One string in the order of UIStack, so that a single assertion compares both which screens
    /// are there and their order.
    /// </summary>
    protected string Stack => string.Join(" ", Manager.UIStack.Select(screen => screen.Name));

    protected sealed class TestScreens : AssetSource
    {
        /// <summary>
        /// Has to stand above Usual: static fields are set in the order of the text, and ReadAll
        /// needs the folder.
        /// </summary>
        private static readonly string Folder = Path.Combine(Content, "ui");

        /// <summary>Hundreds of files, which are read once for all tests.</summary>
        private static readonly Dictionary<string, (string Kind, string Text)> Usual = ReadAll();

        private readonly Dictionary<string, (string Kind, string Text)> files = new(Usual);

        /// <summary>
        /// Turns paths into lower-case addresses without an extension: screens/shop/Main.ui becomes
        /// ui/shop/main, and parts/Row.ui becomes ui/parts/row. Screens are searched in subfolders
        /// too, parts only in their own folder.
        /// </summary>
        private static Dictionary<string, (string Kind, string Text)> ReadAll()
        {
            var all = new Dictionary<string, (string Kind, string Text)>();
            var screens = Path.Combine(Folder, "screens");
            foreach (var file in Directory.EnumerateFiles(screens, "*.ui", SearchOption.AllDirectories))
                Take("ui/" + Path.ChangeExtension(Path.GetRelativePath(screens, file), null).Replace('\\', '/'), "ui", file);
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Folder, "parts"), "*.ui"))
                Take("ui/parts/" + Path.GetFileNameWithoutExtension(file), "ui", file);
            Take("ui/styles", "txt", Path.Combine(Folder, "styles"));
            Take("ui/texts", "txt", Path.Combine(Folder, "texts"));
            return all;

            void Take(string address, string kind, string file) => all[address.ToLowerInvariant()] = (kind, File.ReadAllText(file));
        }

        /// <summary>
        /// Replaces an entry that has the same address, so a test can put its own template over a
        /// real one.
        /// </summary>
        public void Add(string address, string kind, string text) => files[address.ToLowerInvariant()] = (kind, text);

        public void Remove(string address) => files.Remove(address);

        public IEnumerable<string> Addresses => files.Keys;

        /// <summary>
        /// Asks the disk and not the dictionary, so templates a test has added do not count.
        /// </summary>
        public static bool HasTemplate(string screen) => File.Exists(Path.Combine(Folder, "screens", screen + ".ui"));

        /// <summary>
        /// Keys are in lower case and compared exactly, so an address is found only in lower case.
        /// An unknown one gives null rather than an exception.
        /// </summary>
        public override AssetEntry? Find(string address) =>
            files.TryGetValue(address, out var file) ? new(address, file.Kind, address) : null;

        public override IEnumerable<AssetEntry> WithLabel(string label) => [];

        /// <summary>
        /// Looks the text up again by address, so an entry replaced since Find is read with its new
        /// text, and one removed since then throws.
        /// </summary>
        public override byte[] Read(AssetEntry entry) => Encoding.UTF8.GetBytes(files[entry.Address].Text);
    }
}

public class UIFirst : UIBase
{
    public List<string> Heard = [];
    public SwipeDir? Swiped;

    public override void OnOpened(bool isBack)
    {
        // Noted before the base call, so the entry is there even if the base throws.
        Heard.Add(isBack ? "back" : "opened");
        base.OnOpened(isBack);
    }

    public override void OnClosed()
    {
        Heard.Add("closed");
        base.OnClosed();
    }

    public override void Swipe(SwipeDir swipe) => Swiped = swipe;
}

/// <summary>
/// These types add nothing of their own: the manager finds screens by type, so a test that stacks
/// several needs several types.
/// </summary>
public sealed class UISecond : UIFirst;

public sealed class UIThird : UIFirst;

public sealed class UILobby : UIFirst;

public sealed class UICafe : UIFirst;

/// <summary>Loads until it is told that it is ready.</summary>
public sealed class UISlow : UIFirst
{
    public bool IsLoading, IsReady, FailsToOpen, FailsToClose;

    public override void OnOpened(bool isBack)
    {
        // Throws before the base is called, so Heard gets no "opened" for a failed opening.
        if (FailsToOpen)
            throw new InvalidOperationException("on purpose");
        base.OnOpened(isBack);
    }

    public override void OnClosed()
    {
        if (FailsToClose)
            throw new InvalidOperationException("on purpose");
        base.OnClosed();
    }

    public override System.Collections.IEnumerator Co_Loading()
    {
        // The base's loading is yielded first, so IsLoading tells a test that only the wait for
        // IsReady is left. It stays true afterwards.
        yield return base.Co_Loading();
        IsLoading = true;
        while (!IsReady)
            yield return null;
    }
}

public sealed class UINumberRow : ScrollViewElement<int>
{
    [Bind] public Label number = null!;

    public override void SetData(int item) => number.Text = $"{item}";
}

public sealed class UINumberList : ScrollViewController<int>;

public sealed class UINameRow : ScrollViewElement<string>
{
    [Bind] public Label name = null!;

    public override void SetData(string item) => name.Text = item;
}

public sealed class UINameList : ScrollViewController<string>;

public enum Fruit
{
    Apple,
    Pear,
    Plum,
}

public sealed class UIFruitTabs : TabController<Fruit>;

public sealed class UIControls : UIFirst
{
    [Bind] public ZorvButton go = null!;
    [Bind] public UINumberList numbers = null!;
    [Bind] public UIFruitTabs fruit = null!;
    public int Clicks;

    public void Go() => Clicks++;
}
