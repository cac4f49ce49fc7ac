/*
 * Keeps a pool of dots cloned from one hidden prefab and lights the one at the current page.
 * Initialize sets how many are in use and lights the first; SetToggle then moves the light and
 * relies on that count.
 */
namespace Zorv.Screens;

/// <summary>The row of dots under pages that one leafs through.</summary>
public sealed class UILobbyBannerIndicator : Behaviour
{
    [Bind] public UILobbyBannerIndicatorToggle togglePrefab = null!;
    [Bind] public Grid toggleGrid = null!;
    [Bind(Optional = true)] public Widget? bgSprite;
    public float bgSpriteMargin = 40;

    private readonly List<UILobbyBannerIndicatorToggle> toggleList = [];
    private int toggleSize;

    protected override void OnCreate() => togglePrefab.SceneObject.SetActive(false);

    public void Initialize(int size)
    {
        toggleSize = size;
        while (toggleList.Count < size)
            toggleList.Add(SceneObject.Instantiate(togglePrefab, toggleGrid.Transform));
        // Dots beyond the size are hidden, not destroyed, so toggleList may be longer than
        // toggleSize.
        for (var i = 0; i < toggleList.Count; i++)
            toggleList[i].SceneObject.SetActive(i < size);
        toggleGrid.Reposition();
        // With a margin of 40, cells 20 wide and 5 dots the width is 140.
        if (bgSprite != null)
            bgSprite.Width = (int)(bgSpriteMargin + toggleGrid.Cell.X * size);
        SetToggle(0);
    }

    public void SetToggle(int index)
    {
        // An index out of range leaves the lit dot as it is.
        if (index < 0 || index >= toggleSize)
            return;
        for (var i = 0; i < toggleSize; i++)
            toggleList[i].SetToggle(i == index);
    }
}

public sealed class UILobbyBannerIndicatorToggle : Behaviour
{
    [Bind] public SceneObject onObject = null!, offObject = null!;

    public void SetToggle(bool on)
    {
        onObject.SetActive(on);
        offObject.SetActive(!on);
    }
}
