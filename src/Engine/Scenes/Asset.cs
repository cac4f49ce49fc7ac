namespace Zorv.Engine;

/// A loaded thing that many objects may share: a picture, a clip, a sound.
public abstract class Asset : EngineObject
{
    /// Frees what it holds outside managed memory.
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
