/*
 * Turns a small, simple HTML page into a flat list of blocks that can be drawn without a browser.
 * Read walks through the tags found by one regular expression, gathers the text between them, and
 * closes a block whenever a tag begins or ends a paragraph, picture, rule or link. Clean tidies
 * the gathered text and AddressOf resolves addresses against the page's own. A page that is too
 * long or has a foreign tag gives null, so a caller needs another way to show it.
 */
using System.Net;
using System.Text;
using System.Text.RegularExpressions;

namespace Zorv.Screens;

public enum PageBlockKind
{
    Heading,
    SmallHeading,
    Text,
    Item,
    Picture,
    Rule,
    Link,
}

/// <summary>One paragraph of a page. `Address` is a picture's or a link's.</summary>
public sealed record PageBlock(PageBlockKind Kind, string Text, string Address = "");

/// <summary>
/// Reads the operator's pages, which keep to headings, paragraphs, lists, pictures, rules and links. Anything that runs or lays out is no
/// page of this kind; of such a one only the title is known.
/// </summary>
public static partial class PageReader
{
    /// <summary>
    /// 262144, compared with the number of characters. A longer page is refused before it is
    /// searched, so its title stays empty.
    /// </summary>
    private const int LongestPage = 1 << 18;

    private static readonly string[] Foreign = ["script", "style", "table", "form", "iframe", "object", "svg", "canvas", "video"];

    /// <summary>
    /// Comments and doctypes match without a tag name, so they are cut out of the text and fit no
    /// case below. Quoted values are taken whole: the &gt; in title="a&gt;b" doesn't end the tag.
    /// </summary>
    [GeneratedRegex("""<!--.*?-->|<!doctype[^>]*>|<(?<end>/?)(?<tag>[a-z][a-z0-9]*)(?<rest>(?:"[^"]*"|'[^']*'|[^>"'])*)>""",
        RegexOptions.IgnoreCase | RegexOptions.Singleline)]
    private static partial Regex Tag();

    [GeneratedRegex("""\b(?:href|src)\s*=\s*(?:"(?<value>[^"]*)"|'(?<value>[^']*)'|(?<value>[^\s"'>]+))""", RegexOptions.IgnoreCase)]
    private static partial Regex Target();

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();

    /// <summary>Null for a page that isn't of this kind. Addresses are made whole from the page's own.</summary>
    public static List<PageBlock>? Read(string html, Uri page, out string title)
    {
        title = "";
        if (html.Length > LongestPage)
            return null;
        var blocks = new List<PageBlock>();
        // The kind belongs to the text being gathered, the link to the anchor that is open.
        var (text, kind, link, isHead) = (new StringBuilder(), PageBlockKind.Text, "", false);
        var at = 0;
        foreach (Match tag in Tag().Matches(html))
        {
            // Text up to this tag joins what was gathered. Tags without a case, such as b or span,
            // thus vanish while their words stay in the paragraph.
            text.Append(html, at, tag.Index - at);
            at = tag.Index + tag.Length;
            var (name, isEnd) = (tag.Groups["tag"].Value.ToLowerInvariant(), tag.Groups["end"].Value != "");
            // One such tag anywhere, even a closing one, refuses the page. A title read before it
            // is still handed out.
            if (Foreign.Contains(name))
            {
                blocks.Clear();
                return null;
            }
            switch (name)
            {
                case "title":
                    if (isEnd)
                        title = Clean(text);
                    text.Clear();
                    break;
                case "head":
                    // Flush adds no block inside the head. The title is read all the same, as its
                    // case calls Clean directly.
                    isHead = !isEnd;
                    text.Clear();
                    break;
                case "h1" or "h2" or "h3" or "p" or "li" or "div" or "ul" or "ol" or "body" or "html":
                    // Flush comes before the new kind is set, since it files the old text under
                    // the old one. From <h1>A</h1>b come a heading A and a plain text b.
                    Flush();
                    kind = isEnd ? PageBlockKind.Text
                        : name switch
                        {
                            "h1" => PageBlockKind.Heading,
                            "h2" or "h3" => PageBlockKind.SmallHeading,
                            "li" => PageBlockKind.Item,
                            _ => PageBlockKind.Text
                        };
                    break;
                case "br":
                    text.Append('\u2028');
                    break;
                case "hr":
                    Flush();
                    blocks.Add(new PageBlock(PageBlockKind.Rule, ""));
                    break;
                case "img":
                    Flush();
                    if (AddressOf(tag, page) is string picture)
                        blocks.Add(new PageBlock(PageBlockKind.Picture, "", picture));
                    break;
                case "a" when !isEnd:
                    Flush();
                    link = AddressOf(tag, page) ?? "";
                    break;
                case "a":
                    // Words become a link only together with a usable address, and are cleared
                    // either way so that they don't run into the next paragraph.
                    if (Clean(text) is { Length: > 0 } words && link != "")
                        blocks.Add(new PageBlock(PageBlockKind.Link, words, link));
                    text.Clear();
                    link = "";
                    break;
            }
        }
        // Text after the last tag has no tag to close it.
        text.Append(html, at, html.Length - at);
        Flush();
        return blocks;

        void Flush()
        {
            if (!isHead && Clean(text) is { Length: > 0 } words)
                blocks.Add(new PageBlock(kind, words));
            text.Clear();
        }
    }

    /// <summary>
    /// Entities are decoded first, so a decoded no-break space collapses like other white space.
    /// The break mark U+2028 would count as white space as well, so it is swapped for U+0001 until
    /// the runs are collapsed, then becomes a line break: "a  &amp;amp; b&lt;br&gt;c" gives "a
    /// &amp; b" and "c" on two lines.
    /// </summary>
    private static string Clean(StringBuilder text) =>
        Spaces().Replace(WebUtility.HtmlDecode(text.ToString()).Replace('\u2028', '\u0001'), " ").Replace('\u0001', '\n').Trim();

    /// <summary>
    /// Relative addresses are completed from the page's. Anything but http and https gives null, as
    /// does a tag without href or src, so javascript: or data: addresses never reach a block.
    /// </summary>
    private static string? AddressOf(Match tag, Uri page) =>
        Target().Match(tag.Groups["rest"].Value) is { Success: true } found
        && Uri.TryCreate(page, WebUtility.HtmlDecode(found.Groups["value"].Value), out var whole)
        && (whole.Scheme == Uri.UriSchemeHttp || whole.Scheme == Uri.UriSchemeHttps) ? whole.AbsoluteUri : null;
}
