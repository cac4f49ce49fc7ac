/*
 * Lays out a character's tags as labels that wrap into rows. SetTags first has CreateTagUIs bring
 * the pool up to the number of tags, then SetTagUIs fills, places and shows that many elements and
 * hides the rest. Elements are reused and never removed from the pool. SetTagUIs relies on the
 * pool being large enough, so it can't be called with more tags than there are elements.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>A tag of a character, with how many share it.</summary>
public sealed class UITagElement : Behaviour
{
    public int tagBgWidthDelta = 50;
    [Bind(Optional = true)] public Label? tagLabel;
    [Bind(Optional = true)] public Sprite? tagBg;

    public Label? TagLabel => tagLabel != null ? tagLabel : tagLabel = GetComponentInChildren<Label>(includeInactive: true);

    public Sprite? TagBg => tagBg != null ? tagBg : tagBg = GetComponentInChildren<Sprite>(includeInactive: true);

    public float Width => TagBg?.Width ?? TagLabel?.Width ?? 0;

    public float Height => TagBg?.Height ?? TagLabel?.Height ?? 0;

    public void SetTag(Tag tag, int count)
    {
        if (TagLabel is not Label label)
            return;
        var name = DataManager.Get<LocalizeEtcData>()?.GetName(DataManager.Need<TagData>().LocalizeStringId(tag)) ?? "";
        label.Overflow = Overflow.Grow;
        label.Text = count < 2 ? $"#{name}" : $"#{name}x{count}";
        // Read after the text is set, so the background follows the new name: a label 120 wide
        // gets one of 170 with the default delta.
        if (TagBg is Sprite back)
            back.Width = tagBgWidthDelta + label.Width;
        Name = $"{tag}_{count}";
    }

    public void SetPosition(float x, float y) => Transform.LocalPosition = new Vector3(x, y, 0);
}

/// <summary>Tags in rows, from the left.</summary>
public sealed class UITagGrid : Behaviour
{
    [Bind] public Transform tagStartPos = null!;
    [Bind] public UITagElement tagPrefab = null!;
    public int spaceBeteenTags = 1, totalWidth = 1500;

    private readonly List<UITagElement> tagUIs = [];

    public void SetTags(IReadOnlyDictionary<Tag, int>? tagDictionary)
    {
        CreateTagUIs(tagDictionary?.Count ?? 0);
        SetTagUIs(tagDictionary);
    }

    public void CreateTagUIs(int totalTagCount)
    {
        if (totalTagCount < 1 || tagUIs.Count >= totalTagCount)
            return;
        // Elements already placed under the grid are used first; the template is left out, as it
        // is only copied.
        if (tagUIs.Count == 0)
            tagUIs.AddRange(GetComponentsInChildren<UITagElement>(includeInactive: true)
                .Where(element => !ReferenceEquals(element, tagPrefab)));
        while (tagUIs.Count < totalTagCount)
            tagUIs.Add(Utility.InstanceWithTemplate(tagPrefab, tagStartPos));
    }

    /// <summary>The grid stays hidden after it had no tags: its screen shows it again.</summary>
    public void SetTagUIs(IReadOnlyDictionary<Tag, int>? tagDictionary)
    {
        if (tagDictionary is not { Count: > 0 })
        {
            SceneObject.SetActive(false);
            return;
        }
        var (height, x, row, i) = (tagUIs[0].Height, 0f, 0, 0);
        foreach (var (tag, count) in tagDictionary)
        {
            var element = tagUIs[i];
            element.SceneObject.SetActive(true);
            element.SetTag(tag, count);
            element.SetPosition(x, -row * height);
            x += element.Width + spaceBeteenTags;
            // Wraps an element that passes totalWidth, though the first stays in row 0 however
            // wide. With gaps of 1 and widths 800, 600 and 200, x runs 801, 1402, 1603, so the
            // third moves to the next row and x becomes 201.
            if (i++ > 0 && x > totalWidth)
            {
                element.SetPosition(0, -++row * height);
                x = element.Width + spaceBeteenTags;
            }
        }
        for (; i < tagUIs.Count; i++)
            tagUIs[i].SceneObject.SetActive(false);
    }
}
