namespace Zorv.Ui;

/// <summary>One screen in a chain that presents a result.</summary>
public static class ResultStep
{
    /// <summary>
    /// `next` is the way on: the screen calls it when it has been seen. A screen that doesn't exist yet, or doesn't come, is left out.
    /// </summary>
    public static void Show<T>(Action<T> fill, Action next) where T : UIBase
    {
        if (UIManager.IsBuilt(typeof(T).Name))
            UIManager.Instance.OpenAsync(fill, refused: next);
        else
            next();
    }
}
