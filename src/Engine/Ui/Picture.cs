using System.Numerics;

namespace Zorv.Engine;

/// Shows a texture of its own, given or loaded by address.
public class Picture : Widget
{
    [Authored] private Texture? texture;
    [Authored] private Vector4 uvRect = new(0, 0, 1, 1);
    [Authored] private string address = "";
    [Authored] private float incline;

    private LoadOperation? load;
    private string shown = "";

    /// Writing it gives up what an address has brought.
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

    /// Left, bottom, width and height of the shown part, as shares.
    public Vector4 UvRect
    {
        get => uvRect;
        set
        {
            uvRect = value;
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

    /// Loaded as soon as the picture is active.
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

    /// Shown when there is nothing at the address.
    public string ErrorAddress { get; set; } = "";

    /// Answers once: with the texture, with the error picture, or with null. A later call takes the place of an earlier one.
    public void Load(string wanted, string errorAddress, Action<Texture?>? done)
    {
        if (wanted == shown && load is { IsDone: true })
        {
            done?.Invoke(texture);
            return;
        }
        address = shown = wanted;
        var before = load;
        if (wanted == "" && errorAddress == "")
        {
            load = null;
            before?.Release();
            Show(null);
            done?.Invoke(null);
            return;
        }
        var mine = load = AssetLoader.Load(wanted == "" ? errorAddress : wanted);
        before?.Release();
        mine.Completed += _ =>
        {
            if (!ReferenceEquals(mine, load) || this == null)
            {
                done?.Invoke(null);
                return;
            }
            if (mine.Result is Texture found && found != null)
            {
                Show(found);
                done?.Invoke(found);
            }
            else if (errorAddress != "" && errorAddress != wanted && wanted != "")
            {
                Load(errorAddress, "", done);
                (address, shown) = (wanted, wanted);
            }
            else
            {
                // What was there stays rather than nothing.
                done?.Invoke(null);
            }
        };
    }

    /// The newest request wins; the same address again loads nothing.
    public void SetTexture(string? loadingPath, string? errorPath) => Load(loadingPath ?? "", errorPath ?? "", null);

    /// The next request loads again, even for the same address.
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
        (load, shown) = (null, "");
    }

    protected override void OnFill(WidgetGeometry into)
    {
        if (texture == null)
            return;
        into.Add(texture, LocalBox, new Vector4(uvRect.X, 1 - uvRect.Y, uvRect.X + uvRect.Z, 1 - uvRect.Y - uvRect.W), Color.ToBytes());
        if (incline == 0)
            return;
        var (slope, middle) = (MathF.Tan(incline * MathF.PI / 180), LocalBox.Center.Y);
        foreach (ref var corner in into.Vertices.AsSpan(0, 4))
            corner.Position.X += slope * (corner.Position.Y - middle);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (address != "" && load == null)
            Load(address, ErrorAddress, null);
    }

    protected internal override void OnDestroy() => Forget();
}
