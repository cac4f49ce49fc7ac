namespace Zorv.Engine;

/// <summary>A loaded thing that many objects may share: a picture, a clip, a sound.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Frees what it holds outside managed memory.</summary>
    protected virtual void Release()
    {
    }

    internal override void Remove()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        Release();
    }
}

/// <summary>
/// An asset that holds memory of the graphics card or another device. It is freed when it is destroyed, or on the main
/// thread after nothing refers to it any more.
/// </summary>
public abstract class DeviceAsset : Asset
{
    private int number;
    private IGraphicsDevice? owner;

    /// <summary>What the graphics device calls it: 0 until it is made there, and again after another device took over.</summary>
    private protected int DeviceNumber
    {
        get => ReferenceEquals(owner, Graphics.Device) ? number : 0;
        set => (number, owner) = (value, Graphics.Device);
    }

    ~DeviceAsset()
    {
        if (!IsDestroyed)
            MainThread.Post(Remove);
    }

    internal override void Remove()
    {
        base.Remove();
        GC.SuppressFinalize(this);
    }
}
