/*
 * Loads a page from the web or from the application's own folder and lays it out as copies of
 * template widgets. OnLoadWebview clears what was there and starts CoLoad, which has PageReader
 * turn the HTML into blocks, and Lay places these one below another. The copies and downloaded
 * textures are listed as they are made, so that Clear can destroy them before the next page, on
 * hiding and on destruction.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// Shows the operator's pages inside a screen. Its template holds a sample of each kind of paragraph; a page that isn't plain enough
/// shows its title and a way to the browser.
/// </summary>
public sealed class UIPopupWebView : Behaviour
{
    /// <summary>
    /// 1,048,576 bytes, the limit that is set on a download.
    /// </summary>
    private const long Largest = 1 << 20;
    private const float Gap = 26;

    [Bind] public ScrollView scrollView = null!;
    [Bind] public SceneObject content = null!;
    [Bind] public Label heading = null!;
    [Bind] public Label smallHeading = null!;
    [Bind] public Label text = null!;
    [Bind] public Label item = null!;
    [Bind] public Widget rule = null!;
    [Bind] public Picture picture = null!;
    [Bind] public ZorvButton link = null!;
    [Bind(Optional = true)] public SceneObject? waiting;

    private readonly List<SceneObject> shown = [];
    /// <summary>
    /// Destroyed in Clear apart from the copies that show them, because destroying a widget's
    /// object doesn't by itself stand for its texture.
    /// </summary>
    private readonly List<Texture> pictures = [];
    private Routine? loading;

    /// <summary>
    /// What was last asked for, even if it couldn't be loaded or the loading was never started.
    /// </summary>
    public string Address { get; private set; } = "";

    protected override void OnCreate()
    {
        foreach (var sample in Samples)
            sample.SetActive(false);
    }

    private SceneObject[] Samples =>
        [heading.SceneObject, smallHeading.SceneObject, text.SceneObject, item.SceneObject, rule.SceneObject, picture.SceneObject,
            link.SceneObject];

    public void Show() => SceneObject.SetActive(true);

    public void Hide()
    {
        Clear();
        SceneObject.SetActive(false);
    }

    public void OnButtonClose() => Hide();

    protected override void OnDestroy() => Clear();

    private void Clear()
    {
        // Stopped before the lists are emptied, or a running Lay could add parts of the old page
        // to the new one.
        StopRoutine(loading);
        loading = null;
        foreach (var part in shown)
            Destroy(part);
        shown.Clear();
        foreach (var texture in pictures)
            Destroy(texture);
        pictures.Clear();
    }

    /// <summary>A name without "http" is a page delivered with the application, and stays inside the folder of such pages.</summary>
    public void OnLoadWebview(string? url, bool clearCache)
    {
        // Comes first because loading starts only while the object is active. Under an inactive
        // parent the page is cleared and Address set, but nothing loads.
        Show();
        Clear();
        Address = url ?? "";
        if (SceneObject.ActiveInHierarchy)
            loading = StartRoutine(CoLoad(Address));
    }

    private IEnumerator CoLoad(string url)
    {
        if (waiting != null)
            waiting.SetActive(true);
        string? html = null;
        Uri page;
        // Spaces would not belong in an address, so "a b" is sent as "a%20b". A name that starts
        // with http but forms no absolute address is looked up as a local page.
        if (url.StartsWith("http", StringComparison.OrdinalIgnoreCase)
            && Uri.TryCreate(url.Replace(" ", "%20", StringComparison.Ordinal), UriKind.Absolute, out var address))
        {
            page = address;
            using var call = new WebCall(address.AbsoluteUri) { MaxBytes = Largest }.Send();
            yield return call;
            if (call.IsSuccess)
                html = call.Text;
        }
        else
        {
            // The reader wants a page address, and a local file has none of its own.
            page = new Uri("http://localhost/");
            html = ReadLocal(url);
        }
        if (waiting != null)
            waiting.SetActive(false);
        // Three outcomes: no HTML gives one line of text saying so, a readable page gives its
        // blocks, and null from the reader gives the title with a link.
        var blocks = html == null ? [new PageBlock(PageBlockKind.Text, ScreenLooks.Localize("UI_Page_Missing"))]
            : PageReader.Read(html, page, out var title) ?? Foreign(title, url);
        yield return Lay(blocks);
    }

    private static List<PageBlock> Foreign(string title, string url) =>
        [new(PageBlockKind.Heading, title == "" ? url : title), new(PageBlockKind.Link, ScreenLooks.Localize("UI_Page_Browser"), url)];

    private static string? ReadLocal(string name)
    {
        var folder = Path.GetFullPath(Path.Combine(Folders.BuiltIn, "pages")) + Path.DirectorySeparatorChar;
        // The full path resolves "..", so "../a.html" lands outside the folder and gives null. The
        // separator at the folder's end keeps a neighbour such as "pages2" from matching. An empty
        // name gives the folder itself, which is no file, so null again.
        var file = Path.GetFullPath(Path.Combine(folder, name));
        return file.StartsWith(folder, StringComparison.Ordinal) && File.Exists(file) ? File.ReadAllText(file) : null;
    }

    private IEnumerator Lay(List<PageBlock> blocks)
    {
        // Distance from the top to the next part. Parts of height 40, 100 and 30 are placed at 0,
        // -66 and -192, with the gap of 26 after each.
        var at = 0f;
        foreach (var block in blocks)
        {
            Widget part;
            switch (block.Kind)
            {
                case PageBlockKind.Rule:
                    part = Add(rule);
                    break;
                case PageBlockKind.Picture:
                    Texture? loaded = null;
                    // Each picture is waited for, since its height decides where the next part
                    // goes. One that fails is left out and takes no space.
                    yield return WebPicture.CoLoad(block.Address, texture => loaded = texture);
                    if (loaded == null)
                        continue;
                    pictures.Add(loaded);
                    var drawn = Add(picture);
                    drawn.Texture = loaded;
                    // Keeps the picture's proportions at the template's width: 600 wide with a
                    // texture of 1200 by 400 gives a height of 200.
                    drawn.Height = drawn.Width * loaded.Height / loaded.Width;
                    part = drawn;
                    break;
                case PageBlockKind.Link:
                    part = Add(link.GetComponent<Widget>()!);
                    var button = part.GetComponent<ZorvButton>()!;
                    button.SetButtonLabel(block.Text);
                    // The loop variable is new in each round, so each button opens its own
                    // address.
                    button.onClick.Set(() => Machine.OpenLink(block.Address));
                    break;
                default:
                    var label = Add(block.Kind switch
                    {
                        PageBlockKind.Heading => heading,
                        PageBlockKind.SmallHeading => smallHeading,
                        PageBlockKind.Item => item,
                        _ => text
                    });
                    // Page text is shown as written, so markup is off before the text is set.
                    label.HasMarkup = false;
                    label.Text = block.Kind == PageBlockKind.Item ? "・" + block.Text : block.Text;
                    part = label;
                    break;
            }
            // Labels grow when they are drawn first, so their height is asked of them.
            if (part is Label grown)
                grown.Height = grown.PrintedSize.Y;
            part.Transform.LocalPosition = new Vector3(part.Transform.LocalPosition.X, -at, 0);
            at += part.Height + Gap;
        }
        // The parts have changed the size of the content, so the bounds are measured anew before
        // the view returns to the top.
        scrollView.InvalidateBounds();
        scrollView.ResetPosition();
    }

    /// <summary>
    /// Templates are inactive, so the copy has to be switched on; entering it in shown is what lets
    /// Clear remove it.
    /// </summary>
    private T Add<T>(T sample) where T : Widget
    {
        var part = SceneObject.Instantiate(sample, content.Transform);
        part.SceneObject.SetActive(true);
        shown.Add(part.SceneObject);
        return part;
    }
}
