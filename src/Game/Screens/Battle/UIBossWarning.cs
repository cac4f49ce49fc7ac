namespace Zorv.Screens;

/// <summary>Announces over the whole screen that a boss has come, and goes by itself.</summary>
public sealed class UIBossWarning : UIBase
{
    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
    }

    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        UIManager.Instance.Close(this);
    }
}

/// <summary>Stands for a moment between the lobby of one event and that of another. No way back leads to it.</summary>
public sealed class UIBridge : UIBase
{
    public override bool HasBGM => false;

    public override void OnClosed()
    {
        UIManager.Instance.UIStack.Remove(this);
        base.OnClosed();
    }
}
