namespace Zorv.Ui;

public abstract class UIMessage(UIBase uiBase) : BaseMessage
{
    public UIBase UIBase { get; } = uiBase;
}

/// <summary>A screen that is being opened exists and is about to load.</summary>
public sealed class UIOpenStartMessege(UIBase uiBase) : UIMessage(uiBase);

/// <summary>A screen is shown.</summary>
public sealed class UIOpenMessage(UIBase uiBase) : UIMessage(uiBase);

/// <summary>A screen's opening animation is over.</summary>
public sealed class UIEndOpenAnimationMessage(UIBase uiBase) : UIMessage(uiBase);

public sealed class UICloseMessage(UIBase uiBase) : UIMessage(uiBase);
