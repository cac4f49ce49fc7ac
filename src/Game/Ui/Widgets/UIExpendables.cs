namespace Zorv.Ui;

/// <summary>One kind of material, of which the player puts some number into something else.</summary>
public class UIExpendables : UIInputItemController
{
    [Bind(Optional = true)] public SceneObject? SelectLine;
    [Bind(Optional = true)] public Picture? texture;
    [Bind(Optional = true)] public Sprite? Bg;

    /// <summary>Null when the player has none.</summary>
    public AssetObjectBase? expendables { get; private set; }

    public ParcelKeyPair Parcel { get; set; }

    /// <summary>Of one unit.</summary>
    public virtual long GetFeedExp() => expendables?.LevelUpFeedExp ?? 0;

    public virtual void SetData(AssetObjectBase? asset, ParcelKeyPair parcel, AssetObjectBase? target)
    {
        (expendables, Parcel, InputCount) = (asset, parcel, 0);
        if (asset != null)
            (IsFillData, CanInputCount) = (true, asset.StackCount);
        if (parcel.Id >= 1)
            UIService.SetParcelTexture(texture, Bg, new ParcelInfo(parcel, 1), out _);
        else
            UIService.SetCardRarityBgSprite(Bg, Rarity.N);
        if (GetComponent<Widget>() is { } widget)
            widget.Alpha = asset != null ? 1 : 0.8f;
        if (CanInputCountLabel != null)
            CanInputCountLabel.Text = $"x{asset?.StackCount ?? 0}";
        ShowCount();
    }

    /// <summary>Tells nobody: the screen that selects for the player asks afterwards.</summary>
    public void SetInputExpendables(long count)
    {
        if (CanInputCount == 0)
            return;
        InputCount = count;
        ShowCount();
    }

    private void ShowCount()
    {
        if (InputCountLabel != null)
            InputCountLabel.Text = $"{InputCount}";
        if (SelectLine != null)
            SelectLine.SetActive(InputCount > 0);
    }
}
