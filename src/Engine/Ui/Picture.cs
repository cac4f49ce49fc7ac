using System.Numerics;

namespace Zorv.Engine;

/// <summary>Shows a texture of its own, given or loaded by address.</summary>
public class Picture : Widget
{
    [Authored] private Texture? texture;
    [Authored] private Vector4 uvRect = new(0, 0, 1, 1);
    [Authored] private string address = "";
    [Authored] private float incline;
    [Authored] private bool isCropped;

    private LoadOperation? load;
    private string shown = "";

    /// <summary>Writing it gives up what an address has brought.</summary>
    public override Texture? MainTexture
    {
        get => texture;
        set
        {
            Forget();
            address = "";
            Show(value);
        }
    }

    public Texture? Texture
    {
        get => texture;
        set => MainTexture = value;
    }

    /// <summary>Left, bottom, width and height of the shown part, as shares.</summary>
    public Vector4 UvRect
    {
        get => uvRect;
        set
        {
            uvRect = value;
            MarkChanged();
        }
    }

    /// <summary>Keeps the texture's shape: what doesn't fit into the box is left out.</summary>
    public bool IsCropped
    {
        get => isCropped;
        set
        {
            isCropped = value;
            MarkChanged();
        }
    }

    public float Incline
    {
        get => incline;
        set
        {
            incline = value;
            MarkChanged();
        }
    }

    /// <summary>Loaded as soon as the picture is active.</summary>
    public string Address
    {
        get => address;
        set
        {
            address = value;
            if (ActiveAndEnabled)
                Load(value, ErrorAddress, null);
        }
    }

    /// <summary>Shown when there is nothing at the address.</summary>
    public string ErrorAddress { get; set; } = "";

    /// <summary>
    /// Answers once: with the texture, with the error picture, or with null. A later call takes the place of an earlier one.
    /// </summary>
    public void Load(string wanted, string errorAddress, Action<Texture?>? done)
    {
        if (wanted == shown && load is { IsDone: true })
        {
            done?.Invoke(load.Status == LoadStatus.Succeeded ? texture : null);
            return;
        }
        address = shown = wanted;
        if (wanted != "")
        {
            Fetch(wanted, errorAddress, done);
        }
        else if (errorAddress != "")
        {
            Fetch(errorAddress, "", done);
        }
        else
        {
            load?.Release();
            load = null;
            Show(null);
            done?.Invoke(null);
        }
    }

    /// <summary>Shows nothing until the new texture is there, where `Load` keeps the one from before.</summary>
    public void LoadAnew(string wanted, string errorAddress)
    {
        Load(wanted, errorAddress, null);
        if (load is { IsDone: false })
            Show(null);
    }

    private void Fetch(string from, string otherwise, Action<Texture?>? done)
    {
        var before = load;
        var mine = load = AssetLoader.Load(from);
        before?.Release();
        mine.Completed += _ =>
        {
            if (!ReferenceEquals(mine, load) || this == null)
            {
                done?.Invoke(null);
            }
            else if (mine.Result is Texture found && found != null)
            {
                Show(found);
                done?.Invoke(found);
            }
            else if (otherwise != "" && otherwise != from)
            {
                Fetch(otherwise, "", done);
            }
            else
            {
                // What was there stays rather than nothing.
                done?.Invoke(null);
            }
        };
    }

    /// <summary>The newest request wins; the same address again loads nothing.</summary>
    public void SetTexture(string? loadingPath, string? errorPath) => Load(loadingPath ?? "", errorPath ?? "", null);

    /// <summary>The next request loads again, even for the same address.</summary>
    public void ClearTextureLoader() => shown = "";

    public void TakeNaturalSize()
    {
        if (texture != null)
            SetSize(new Vector2(texture.Width * uvRect.Z, texture.Height * uvRect.W));
    }

    private void Show(Texture? value)
    {
        if (ReferenceEquals(texture, value))
            return;
        texture = value;
        MarkChanged();
    }

    private void Forget()
    {
        load?.Release();
        load = null;
        shown = "";
    }

    protected override void OnFill(WidgetGeometry into)
    {
        if (texture == null)
            return;
        var part = isCropped ? Crop(texture) : uvRect;
        into.Add(texture, LocalBox, new Vector4(part.X, 1 - part.Y, part.X + part.Z, 1 - part.Y - part.W), Color.ToBytes());
        if (incline == 0)
            return;
        var (slope, middle) = (MathF.Tan(incline * MathF.PI / 180), LocalBox.Center.Y);
        foreach (ref var corner in into.Vertices.AsSpan(0, 4))
            corner.Position.X += slope * (corner.Position.Y - middle);
    }

    private Vector4 Crop(Texture picture)
    {
        var (wide, high) = (LocalBox.Width / Math.Max(1, picture.Width * uvRect.Z),
            LocalBox.Height / Math.Max(1, picture.Height * uvRect.W));
        var share = new Vector2(wide, high) / Math.Max(1e-6f, Math.Max(wide, high));
        return new Vector4(uvRect.X + uvRect.Z * (1 - share.X) / 2, uvRect.Y + uvRect.W * (1 - share.Y) / 2, uvRect.Z * share.X,
            uvRect.W * share.Y);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (address != shown)
            Load(address, ErrorAddress, null);
    }

    protected internal override void OnDestroy() => Forget();
}
