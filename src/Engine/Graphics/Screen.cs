namespace Zorv.Engine;

/// <summary>The window's picture, in pixels.</summary>
public static class Screen
{
    public static int Width { get; private set; } = 1280;

    public static int Height { get; private set; } = 720;

    public static float Aspect => (float)Width / Height;

    /// <summary>The picture has another size now.</summary>
    public static event Action? Changed;

    /// <summary>Told by the window, or by a test. A minimised window keeps its last size.</summary>
    public static void Resize(int width, int height)
    {
        if (width < 1 || height < 1 || width == Width && height == Height)
            return;
        Width = width;
        Height = height;
        Changed?.Invoke();
    }
}
